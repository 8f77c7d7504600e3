#pragma once

#include "base/port/Core.h"
#include "base/types/Fields.h"

#include <concepts>
#include <tuple>
#include <type_traits>

namespace tarvex {

/// What the value types share. The empty flag stands for the absence of a value: only `Null` starts with it,
/// a default value is all zeros and not empty. Set, ++ and -- keep the flag, all other operators clear it; an
/// empty value equals every other empty one and nullptr, whatever its components. The flag is never stored.
template <class Self>
class ValueType {
  public:
    constexpr bool IsEmpty() const noexcept { return empty_; }
    constexpr explicit operator bool() const noexcept { return !empty_; }

    /// Throws NullReferenceException for an empty value, before anything is written.
    void Serialize(OutputStream& stream) const {
        if (empty_) port::ThrowNullReference();
        WriteFields(stream, static_cast<const Self&>(*this).Fields());
    }
    void Deserialize(InputStream& stream) { ReadFields(stream, static_cast<Self&>(*this).Fields()); }

  protected:
    static constexpr Self EmptyValue() noexcept {
        Self value;
        value.empty_ = true;
        return value;
    }

    bool empty_ = false;
};

template <class T>
concept AnyValueType = std::derived_from<T, ValueType<T>>;

template <AnyValueType T>
constexpr bool operator==(const T& a, const T& b) noexcept {
    return a.IsEmpty() == b.IsEmpty() && (a.IsEmpty() || a.Fields() == b.Fields());
}
template <AnyValueType T>
constexpr bool operator==(const T& a, std::nullptr_t) noexcept {
    return a.IsEmpty();
}

template <class N>
concept Number = std::is_arithmetic_v<N>;

/// The component type of a result: a float operand makes it float.
template <Number T, Number N>
using Mixed = std::conditional_t<std::floating_point<N>, float, T>;

/// Between the component types; a float is truncated toward zero.
template <Number To, Number From>
constexpr To ConvertComponent(From value) noexcept {
    if constexpr (std::integral<To> && std::floating_point<From>)
        return port::Truncate<To>(value);
    else
        return static_cast<To>(value);
}

template <Number T>
constexpr T DivideComponent(T a, T b) {
    if constexpr (std::integral<T>)
        return port::Divide(a, b);
    else
        return a / b;
}

}  // namespace tarvex
