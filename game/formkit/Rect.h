#pragma once

#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "game/formkit/Kit.h"

namespace MyFormEditor {

class Stream;

struct Pos {
    int x = 0, y = 0;

    constexpr Pos() = default;
    constexpr Pos(int x, int y) : x(x), y(y) {}
    constexpr Pos(float x, float y) : x(ToInt(x)), y(ToInt(y)) {}

    void SaveOrLoad(Stream stream);
    friend constexpr bool operator==(const Pos&, const Pos&) = default;
};

/// With a negative size it extends to the left of x, or upwards from y.
struct Rect {
    int x = 0, y = 0, width = 0, height = 0;

    constexpr int GetX() const { return width < 0 ? x + width : x; }
    constexpr int GetY() const { return height < 0 ? y + height : y; }
    constexpr int GetWidth() const { return width < 0 ? -width : width; }
    constexpr int GetHeight() const { return height < 0 ? -height : height; }

    /// Strictly inside: the edges are no hit, and neither is anything with a negative size.
    constexpr bool IsHit(int px, int py) const {
        return x < px && px < x + width && y < py && py < y + height;
    }
    /// By whole pixels.
    constexpr bool Contains(int px, int py) const {
        return GetX() <= px && px < GetX() + GetWidth() && GetY() <= py && py < GetY() + GetHeight();
    }

    /// From (x, y) as the bottom right pixel to (x, y) as the top left one, and back.
    constexpr Rect ToUpLeftAnchor() const { return {x - width + 1, y - height + 1, width, height}; }
    constexpr Rect ToDownRightAnchor() const { return {x + width - 1, y + height - 1, width, height}; }

    constexpr Rect Moved(int dx, int dy) const { return {x + dx, y + dy, width, height}; }
    constexpr Rect Grown(int left, int top, int right, int bottom) const {
        return {x - left, y - top, width + left + right, height + top + bottom};
    }

    void Serialize(port::OutputStream& stream) const;
    void Deserialize(port::InputStream& stream);
    friend constexpr bool operator==(const Rect&, const Rect&) = default;
};

}  // namespace MyFormEditor
