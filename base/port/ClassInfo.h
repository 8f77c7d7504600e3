#pragma once

#include "base/port/Ref.h"

#include <memory>
#include <vector>

namespace port {

/// Identity of a C++ type within this run, comparable and usable as a key. Never stored.
using TypeKey = const void*;
template <class T>
inline constexpr char kTypeKeyOf = 0;
template <class T>
constexpr TypeKey KeyOf() noexcept {
    return &kTypeKeyOf<std::remove_cv_t<T>>;
}

/// One field of a class under Base: its stored name, its type and the way to it.
template <class Base>
struct Field {
    Text name;
    TypeKey type;
    void* (*address)(Base& object);

    /// Throws InvalidCastException when the field is no T.
    template <class T>
    T& Of(Base& object) const {
        if (type != KeyOf<T>()) throw InvalidCastException(name);
        return *static_cast<T*>(address(object));
    }
};

template <class>
struct MemberOf;
template <class Owner, class T>
struct MemberOf<T Owner::*> {
    using Class = Owner;
    using Type = T;
};

/// `FieldOf<Record, &ShopRecord::price_>(u"price")`
template <class Base, auto Member>
Field<Base> FieldOf(Text name) {
    using Owner = typename MemberOf<decltype(Member)>::Class;
    return {std::move(name), KeyOf<typename MemberOf<decltype(Member)>::Type>(),
            [](Base& object) -> void* { return &(static_cast<Owner&>(object).*Member); }};
}

/// What is made or found by name at run time: the full name as stored, a factory and the fields.
template <class Base>
struct ClassInfo {
    Text name;
    TypeKey type;
    Ref<Base> (*create)();  // null for a class that nobody makes by name
    std::vector<Field<Base>> fields;

    template <class T>
    static ClassInfo Of(Text name, std::vector<Field<Base>> fields = {}) {
        ClassInfo info{std::move(name), KeyOf<T>(), nullptr, std::move(fields)};
        if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>)
            info.create = []() -> Ref<Base> { return Make<T>(); };
        return info;
    }

    const Field<Base>* FindField(const Text& fieldName) const noexcept {
        for (const Field<Base>& field : fields) {
            if (field.name == fieldName) return &field;
        }
        return nullptr;
    }
};

/// A closed set of classes that are known by name. Filled once, by an explicit function at start-up.
template <class Base>
class ClassRegistry {
  public:
    /// Throws ArgumentException when the name or the type is taken.
    const ClassInfo<Base>& Add(ClassInfo<Base> info) {
        if (Find(info.name) || Find(info.type))
            throw ArgumentException(Concat(u"class registered twice: ", info.name));
        return *classes_.emplace_back(std::make_unique<const ClassInfo<Base>>(std::move(info)));
    }

    const ClassInfo<Base>* Find(const Text& name) const noexcept {
        return FindIf([&](const ClassInfo<Base>& info) { return info.name == name; });
    }
    const ClassInfo<Base>* Find(TypeKey type) const noexcept {
        return FindIf([&](const ClassInfo<Base>& info) { return info.type == type; });
    }

    /// Throws ArgumentException, naming the class, when it is unknown or can't be made.
    Ref<Base> Create(const Text& name) const {
        const ClassInfo<Base>* info = Find(name);
        if (!info || !info->create)
            throw ArgumentException(
                Concat(info ? Text(u"class can't be created: ") : u"クラスが見つかりません:", name));
        return info->create();
    }

  private:
    template <class Test>
    const ClassInfo<Base>* FindIf(Test test) const noexcept {
        for (const auto& info : classes_) {
            if (test(*info)) return info.get();
        }
        return nullptr;
    }

    std::vector<std::unique_ptr<const ClassInfo<Base>>> classes_;
};

}  // namespace port
