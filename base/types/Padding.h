#pragma once

#include "base/types/Size.h"

namespace tarvex {

/// A side of the screen.
enum class Alignment : int { None = 0, Left = 1, Top = 2, Right = 3, Bottom = 4 };

/// Four independent insets.
template <class T>
struct BasicPadding : ValueType<BasicPadding<T>> {
    T Left = 0, Top = 0, Right = 0, Bottom = 0;

    static const BasicPadding Null;

    constexpr BasicPadding() noexcept = default;
    constexpr explicit BasicPadding(T all) noexcept : BasicPadding(all, all, all, all) {}
    constexpr BasicPadding(T left, T top, T right, T bottom) noexcept
        : Left(left), Top(top), Right(right), Bottom(bottom) {}
    template <class U>
    requires(!std::same_as<T, U>) constexpr explicit(std::integral<T>)
        BasicPadding(const BasicPadding<U>& other) noexcept
        : BasicPadding(ConvertComponent<T>(other.Left), ConvertComponent<T>(other.Top),
                       ConvertComponent<T>(other.Right), ConvertComponent<T>(other.Bottom)) {
        this->empty_ = other.IsEmpty();
    }

    constexpr void Set(T all) noexcept { Set(all, all, all, all); }
    constexpr void Set(T left, T top, T right, T bottom) noexcept {
        Left = left, Top = top, Right = right, Bottom = bottom;
    }
    constexpr auto Fields() const noexcept { return std::tie(Left, Top, Right, Bottom); }
    constexpr auto Fields() noexcept { return std::tie(Left, Top, Right, Bottom); }

    /// What the insets take away from an area.
    constexpr BasicSize<T> Size() const noexcept { return {Left + Right, Top + Bottom}; }

    Text ToString() const {
        return this->IsEmpty()
                   ? Text(u"null")
                   : Concat(u"( Left:", Left, u" Top:", Top, u" Right:", Right, u" Bottom:", Bottom, u" )");
    }
};

template <class T>
inline constexpr BasicPadding<T> BasicPadding<T>::Null = BasicPadding<T>::EmptyValue();

using Padding = BasicPadding<int>;
using PaddingF = BasicPadding<float>;

}  // namespace tarvex
