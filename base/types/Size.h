/*
 * Holds a width and a height over int or float, with an empty flag that survives the implicit step
 * from int to float; no conversion leads back to int.
 */
#pragma once

#include "base/types/ValueType.h"

namespace tarvex {

template <class T>
struct BasicSize : ValueType<BasicSize<T>> {
    T Width = 0, Height = 0;

    static const BasicSize Null;

    constexpr BasicSize() noexcept = default;
    constexpr BasicSize(T width, T height) noexcept : Width(width), Height(height) {}
    template <std::same_as<int> U>
    requires std::floating_point<T>
    constexpr BasicSize(const BasicSize<U>& other) noexcept
        : BasicSize(static_cast<T>(other.Width), static_cast<T>(other.Height)) {
        // A delegating constructor takes no further initialisers, so the flag has to be copied in
        // the body.
        this->empty_ = other.IsEmpty();
    }

    constexpr void Set(T width, T height) noexcept { Width = width, Height = height; }
    constexpr auto Fields() const noexcept { return std::tie(Width, Height); }
    constexpr auto Fields() noexcept { return std::tie(Width, Height); }

    Text ToString() const {
        return this->IsEmpty() ? Text(u"null") : Concat(u"( Width:", Width, u" Height:", Height, u" )");
    }
};

template <class T>
inline constexpr BasicSize<T> BasicSize<T>::Null = BasicSize<T>::EmptyValue();

using Size = BasicSize<int>;
using SizeF = BasicSize<float>;

}  // namespace tarvex
