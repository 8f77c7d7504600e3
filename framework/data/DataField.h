#pragma once

#include "base/io/StreamUtil.h"
#include "base/port/Core.h"
#include "framework/data/Cell.h"

#include <cstdint>
#include <type_traits>
#include <vector>

namespace tarvex::framework {

class BaseData;

/// What tables and saves do with values of a type that they know only at run time.
struct ValueKind {
    port::TypeKey type;
    port::TypeKey savedAs;                         // enumerations are saved as numbers
    void (*parse)(const Text& cell, void* value);  // null: not in tables
    StreamUtil::StoredForm stored;                 // null: not in saves
    void (*assign)(void* value, const void* from);
    /// Equal, for values that may start every game alike; texts and lists only while there are none.
    bool (*same)(const void* a, const void* b);
};

template <class T>
inline constexpr bool kIsPlain =
    std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_same_v<T, FixedFloat> || requires {
    requires std::is_arithmetic_v<typename T::Plain>;
};

template <class T>
inline constexpr ValueKind kKindOf{
    port::KeyOf<T>(),
    port::KeyOf<std::conditional_t<std::is_enum_v<T>, std::int32_t, T>>(),
    [] {
        void (*parse)(const Text&, void*) = nullptr;
        if constexpr (requires(T & value) { Cell<T>::Parse(Text(), value); })
            parse = [](const Text& cell, void* value) { Cell<T>::Parse(cell, *static_cast<T*>(value)); };
        return parse;
    }(),
    StreamUtil::FormOf<T>(),
    [](void* value, const void* from) { *static_cast<T*>(value) = *static_cast<const T*>(from); },
    [](const void* a, const void* b) {
        [[maybe_unused]] const T &x = *static_cast<const T*>(a), &y = *static_cast<const T*>(b);
        if constexpr (kIsPlain<T>)
            return x == y;
        else if constexpr (requires { x.empty(); })
            return x.empty() && y.empty();
        else if constexpr (std::is_constructible_v<bool, const T&>)
            return !x && !y;
        else
            return false;
    },
};

/// One field of a class of records: by it tables fill the field, and saves write and restore it.
struct DataField : port::Field<BaseData> {
    const ValueKind* kind;
};

/// `DataFieldOf<&ChipModel::price_>(u"price_")`
template <auto Member>
DataField DataFieldOf(Text name) {
    return {port::FieldOf<BaseData, Member>(std::move(name)),
            &kKindOf<typename port::MemberOf<decltype(Member)>::Type>};
}

/// A type that saved tables may hold.
struct SavedKind {
    Text name;  // in the saves: "int32", "XInt[]". Never change one.
    port::TypeKey type;
    Text (*readText)(InputStream& stream);  // as a cell has it; null for lists

    /// Null for an unknown one.
    static const SavedKind* Find(port::TypeKey type) noexcept;
    static const SavedKind* Find(const Text& name) noexcept;

    /// Reads a saved value into a field. When the field's type has changed since, numbers and texts are
    /// converted and the rest is dropped; without a field, so is the value.
    void Read(InputStream& stream, const ValueKind* kind, void* value) const;
};

}  // namespace tarvex::framework
