#pragma once

#include "base/port/Core.h"
#include "framework/world/surfaces/ComponentBase.h"

#include <cstdint>

namespace tarvex::framework {

/// A line of text that rises over the topmost form and is gone after two seconds.
class ToastComponent : public ComponentBase {
  public:
    enum Colors : int {
        Red = static_cast<int>(0xFFFF1E1E),
        Blue = static_cast<int>(0xFF1E1EFF),
        Aqua = static_cast<int>(0xFF1EFFFF),
    };

    ToastComponent(Text message, int color);

    Text ClassName() const override { return u"ToastComponent"; }

    static bool Add(const Text& message, int color = Aqua) { return Add(GetToastForm(), message, color); }
    /// Always true.
    static bool Add(const Ref<FormBase>& form, const Text& message, int color = Aqua);
    /// Not while the form shows the same text.
    static bool TryAdd(const Text& message, int color = Aqua) {
        return TryAdd(GetToastForm(), message, color);
    }
    static bool TryAdd(const Ref<FormBase>& form, const Text& message, int color = Aqua);
    /// The topmost one that isn't about to close.
    static Ref<FormBase> GetToastForm();
    static void Clear();

  protected:
    void OnDraw(Graphics& g, float x, float y, float width, float height) override;
    void OnUpdate() override;

  private:
    int color_;
    std::int64_t time_, lastTime_;
};

}  // namespace tarvex::framework
