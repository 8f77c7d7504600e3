#pragma once

#include "base/app/forms/UIComponent.h"
#include "base/port/Core.h"

#include <cstdint>

namespace tarvex::framework {

/// The base of the framework's components. It begins as large as the game view, and enabled.
class ComponentBase : public UIComponent {
  public:
    explicit ComponentBase(Text name);

    Text ClassName() const override { return u"ComponentBase"; }

    /// The component whose code runs, else the current form; null when there is neither.
    static IComponentContainer* CurrentContainer();

    /// For components that a screen only draws, by a name: `make` runs on the first draw. The component is
    /// then drawn where the caller says, and nowhere else.
    template <class T, class MakeComponent>
    static Ref<T> FindOrCreate(const Text& name, MakeComponent make) {
        IComponentContainer& container = Checked(CurrentContainer());
        if (Ref<T> found = container.GetComponent<T>(name)) return found;
        return container.AddComponent(Ref<T>(make()), tarvex::DisplayModes::Manual);
    }
    /// Null when it was never drawn.
    template <class T>
    static Ref<T> FindDrawn(const Text& name) {
        const IComponentContainer* container = CurrentContainer();
        return container ? container->GetComponent<T>(name) : nullptr;
    }
};

/// Milliseconds between draws, at most 100: animations don't jump after a pause.
/// Nothing in this game uses it.
class StepClock {
  public:
    std::int64_t Next();

  private:
    std::int64_t lastTime_ = 0;
};

}  // namespace tarvex::framework
