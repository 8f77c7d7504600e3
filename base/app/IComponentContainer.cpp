/*
 * Looks up components by name, exact type or both. The lookups hand a predicate to Find, which
 * walks the list from index 0 and returns the first match, or null if there is none.
 */
#include "base/app/IComponentContainer.h"

#include "base/app/UIComponent.h"

namespace tarvex {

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
    // Compares the exact dynamic type: asking for a base class does not find an object of a class
    // derived from it.
    return Find([&](const Ref<UIComponent>& component) { return typeid(*component.Get()) == type; });
}

Ref<UIComponent> IComponentContainer::GetComponent(const std::type_info& type, const Text& name) const {
    return Find([&](const Ref<UIComponent>& component) {
        return component->Name == name && typeid(*component.Get()) == type;
    });
}

std::vector<Ref<UIComponent>> IComponentContainer::GetComponents(const std::type_info& type) const {
    std::vector<Ref<UIComponent>> found;
    // The predicate answers false each time, which keeps Find going to the end and collects the
    // matches in list order.
    Find([&](const Ref<UIComponent>& component) {
        if (typeid(*component.Get()) == type) found.push_back(component);
        return false;
    });
    return found;
}

}  // namespace tarvex
