/*
 * Looks up UI components by name, by exact class or by both. Each search goes through the virtual
 * Find, so a container that overrides it widens them all.
 */
#include "base/app/forms/IComponentContainer.h"

#include "base/app/forms/UIComponent.h"

namespace tarvex {
namespace {

// Gives the class of the object itself, so a derived component doesn't match its base class.
const std::type_info& TypeOf(const UIComponent& component) {
    return typeid(component);
}

}  // namespace

std::weak_ptr<IComponentContainer> IComponentContainer::WeakContainer() {
    // The empty deleter leaves the container alone. self_ ends with it, and the weak pointers
    // handed out then expire.
    if (!self_) self_.reset(this, [](IComponentContainer*) {});
    return self_;
}

Ref<UIComponent> IComponentContainer::Find(const Match& match) const {
    for (int i = 0; i < Components.Size(); ++i) {
        if (match(Components[i])) return Components[i];
    }
    return nullptr;
}

Ref<UIComponent> IComponentContainer::GetComponent(const Text& name) const {
    return Find([&](const Ref<UIComponent>& component) { return component->Name == name; });
}

Ref<UIComponent> IComponentContainer::GetComponent(const std::type_info& type) const {
    return Find([&](const Ref<UIComponent>& component) { return TypeOf(*component) == type; });
}

Ref<UIComponent> IComponentContainer::GetComponent(const std::type_info& type, const Text& name) const {
    return Find([&](const Ref<UIComponent>& component) {
        return component->Name == name && TypeOf(*component) == type;
    });
}

std::vector<Ref<UIComponent>> IComponentContainer::GetComponents(const std::type_info& type) const {
    std::vector<Ref<UIComponent>> found;
    // The match is always false, so Find walks through everything.
    Find([&](const Ref<UIComponent>& component) {
        if (TypeOf(*component) == type) found.push_back(component);
        return false;
    });
    return found;
}

}  // namespace tarvex
