/*
 * Keeps a rectangle as four edges, in whole numbers or in floats, which makes moving and
 * intersecting it plain work on each edge. ToRect changes to a corner and a size.
 */
#pragma once

#include "base/types/Rect.h"

namespace tarvex {

/// A rectangle by its edges; y grows downward. Nothing orders the edges, so its size may be negative.
template <class T>
struct BasicRectangle {
    T left = 0, top = 0, right = 0, bottom = 0;

    constexpr BasicRectangle() noexcept = default;
    constexpr BasicRectangle(T left, T top, T right, T bottom) noexcept
        : left(left), top(top), right(right), bottom(bottom) {}

    constexpr void Set(T newLeft, T newTop, T newRight, T newBottom) noexcept {
        *this = {newLeft, newTop, newRight, newBottom};
    }
    constexpr T Width() const noexcept { return right - left; }
    // Negative where y grows upwards: a top of 10 and a bottom of 4 give -6.
    constexpr T Height() const noexcept { return bottom - top; }
    RectF ToRect() const noexcept {
        return {static_cast<float>(left), static_cast<float>(top), static_cast<float>(Width()),
                static_cast<float>(Height())};
    }

    friend constexpr bool operator==(const BasicRectangle&, const BasicRectangle&) noexcept = default;
};

using Rectangle = BasicRectangle<int>;

struct RectangleF : BasicRectangle<float> {
    using BasicRectangle::BasicRectangle;
    // Not explicit, so whole-number rectangles can be passed where floats are wanted. Beyond 2^24
    // a float no longer holds each whole number, and edges get rounded.
    constexpr RectangleF(const Rectangle& r) noexcept
        : BasicRectangle(static_cast<float>(r.left), static_cast<float>(r.top), static_cast<float>(r.right),
                         static_cast<float>(r.bottom)) {}
};

}  // namespace tarvex
