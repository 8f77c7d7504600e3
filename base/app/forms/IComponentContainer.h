#pragma once

#include "base/port/Core.h"
#include "base/port/Vector.h"

#include <concepts>
#include <functional>
#include <memory>
#include <typeinfo>
#include <vector>

namespace tarvex {

class UIComponent;

/// When a component is drawn and updated: with what holds it; above and after all forms; or drawn only where
/// its owner draws it.
enum class DisplayModes { Form, Float, Manual };

/// What holds UI components: a form or another component. A component lives as long as one container holds
/// it.
class IComponentContainer {
  public:
    /// In the order in which they were added.
    Vector<Ref<UIComponent>> Components;

    template <std::derived_from<UIComponent> T>
    Ref<T> AddComponent(const Ref<T>& component, DisplayModes mode, int layer = 0) {
        Attach(component, mode, layer);
        return component;
    }
    /// With the component's own display mode and layer.
    template <std::derived_from<UIComponent> T>
    Ref<T> AddComponent(const Ref<T>& component) {
        return AddComponent(component, component->DefaultDisplayMode, component->DefaultLayer);
    }
    /// Gives up one hold; with the last one the component is disposed.
    virtual void RemoveComponent(const Ref<UIComponent>& component) = 0;

    /// The first one that is a T. A form also looks at the floating components of the other forms.
    template <class T>
    Ref<T> GetComponent() const {
        return As<T>(Find([](const Ref<UIComponent>& component) { return bool(As<T>(component)); }));
    }
    template <class T>
    Ref<T> GetComponent(const Text& name) const {
        return As<T>(
            Find([&name](const auto& component) { return component->Name == name && As<T>(component); }));
    }
    template <class T>
    std::vector<Ref<T>> GetComponents() const {
        std::vector<Ref<T>> found;
        Find([&found](const Ref<UIComponent>& component) {
            if (Ref<T> match = As<T>(component)) found.push_back(std::move(match));
            return false;
        });
        return found;
    }
    Ref<UIComponent> GetComponent(const Text& name) const;
    /// Of exactly this class: `GetComponent(typeid(ToastComponent))`.
    Ref<UIComponent> GetComponent(const std::type_info& type) const;
    Ref<UIComponent> GetComponent(const std::type_info& type, const Text& name) const;
    std::vector<Ref<UIComponent>> GetComponents(const std::type_info& type) const;

    /// For components, which may outlive what holds them.
    std::weak_ptr<IComponentContainer> WeakContainer();

  protected:
    IComponentContainer() = default;
    IComponentContainer(const IComponentContainer&) = delete;
    IComponentContainer& operator=(const IComponentContainer&) = delete;
    ~IComponentContainer() = default;

    using Match = std::function<bool(const Ref<UIComponent>&)>;
    virtual void Attach(const Ref<UIComponent>& component, DisplayModes mode, int layer) = 0;
    virtual Ref<UIComponent> Find(const Match& match) const;

  private:
    std::shared_ptr<IComponentContainer> self_;  // owns nothing; ends with this
};

}  // namespace tarvex
