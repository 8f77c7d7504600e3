/*
 * Holds a rectangle as a corner and an extent and derives the right and bottom edges from them on
 * demand. Moving the left or top edge therefore shifts the whole rectangle, while moving the right
 * or bottom one resizes it. Scaling goes through the common type of field and factor, and the
 * result is built from the four fields without the empty flag.
 */
#pragma once

#include "base/types/Point.h"

namespace tarvex {

/// The top-left corner and an extent, which may be zero or negative. Y grows downward.
template <class T>
struct BasicRect : ValueType<BasicRect<T>> {
    T X = 0, Y = 0, Width = 0, Height = 0;

    static const BasicRect Null;

    constexpr BasicRect() noexcept = default;
    constexpr BasicRect(T x, T y, T width, T height) noexcept : X(x), Y(y), Width(width), Height(height) {}
    template <class U>
    requires(!std::same_as<T, U>) constexpr explicit(std::integral<T>)
        BasicRect(const BasicRect<U>& other) noexcept
        : BasicRect(ConvertComponent<T>(other.X), ConvertComponent<T>(other.Y),
                    ConvertComponent<T>(other.Width), ConvertComponent<T>(other.Height)) {
        // The flag is kept in both directions, also toward int, where a point drops it.
        this->empty_ = other.IsEmpty();
    }

    // Leaves empty_ as it was.
    constexpr void Set(T x, T y, T width, T height) noexcept { X = x, Y = y, Width = width, Height = height; }
    constexpr auto Fields() const noexcept { return std::tie(X, Y, Width, Height); }
    constexpr auto Fields() noexcept { return std::tie(X, Y, Width, Height); }

    constexpr T Left() const noexcept { return X; }
    constexpr T Top() const noexcept { return Y; }
    constexpr T Right() const noexcept { return X + Width; }
    constexpr T Bottom() const noexcept { return Y + Height; }
    // Width stays, so the right edge moves along: with X 10 and Width 20, SetLeft(15) puts it at
    // 35.
    constexpr void SetLeft(T left) noexcept { X = left; }
    constexpr void SetTop(T top) noexcept { Y = top; }
    /// Moves the right or bottom edge; the opposite one stays.
    constexpr void SetRight(T right) noexcept { Width = right - X; }
    // A bottom above Y gives a negative Height, which is kept as it is.
    constexpr void SetBottom(T bottom) noexcept { Height = bottom - Y; }
    // Halves of int extents are cut toward zero: X 10 with Width 5 gives 12.
    constexpr Vec3<T> Center() const noexcept { return {X + Width / 2, Y + Height / 2, 0}; }

    /// The left and top edges lie inside, the right and bottom ones outside.
    constexpr bool Contains(T x, T y) const noexcept {
        // With a zero or negative extent no number passes both comparisons, so such a rectangle
        // contains nothing.
        return !this->IsEmpty() && X <= x && x < Right() && Y <= y && y < Bottom();
    }

    Text ToString() const {
        return this->IsEmpty() ? Text(u"null")
                               : Concat(u"( X:", X, u" Y:", Y, u" Width:", Width, u" Height:", Height, u" )");
    }

    /// Scales all four fields; a float factor gives a float rectangle.
    template <Number N>
    friend constexpr BasicRect<Mixed<T, N>> operator*(const BasicRect& a, N n) noexcept {
        using R = Mixed<T, N>;
        const R f = static_cast<R>(n);
        return {static_cast<R>(a.X) * f, static_cast<R>(a.Y) * f, static_cast<R>(a.Width) * f,
                static_cast<R>(a.Height) * f};
    }
    template <Number N>
    friend constexpr BasicRect<Mixed<T, N>> operator/(const BasicRect& a, N n) {
        using R = Mixed<T, N>;
        const R f = static_cast<R>(n);
        // Both operands reach DivideComponent as R, so an int rectangle over a float isn't divided
        // in whole numbers.
        return {DivideComponent(static_cast<R>(a.X), f), DivideComponent(static_cast<R>(a.Y), f),
                DivideComponent(static_cast<R>(a.Width), f), DivideComponent(static_cast<R>(a.Height), f)};
    }
};

template <class T>
inline constexpr BasicRect<T> BasicRect<T>::Null = BasicRect<T>::EmptyValue();

using Rect = BasicRect<int>;
using RectF = BasicRect<float>;

}  // namespace tarvex
