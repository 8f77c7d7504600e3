#pragma once

#include "base/input/TouchComponent.h"
#include "base/types/Point.h"

#include <array>

namespace tarvex {

/// What a finger did on a touch area in one cycle.
struct TouchEvent {
    static constexpr int TYPE_DOWN = 0, TYPE_UP = 1, TYPE_ENTER = 2, TYPE_LEAVE = 3, TYPE_MOVE = 4;
    static constexpr int TYPE_CLICK = 5;      // down and up on the same spot
    static constexpr int TYPE_LOST = 6;       // left the area on which it went down
    static constexpr int TYPE_DRAG = 7;       // dx, dy: since it went down
    static constexpr int TYPE_GRID_DRAG = 8;  // dx, dy: whole steps since the last one
    static constexpr int TYPE_CELL_DRAG = 9;  // dx, dy: column and row
    static constexpr int TYPE_CANCEL = 10;    // the area is gone
    static constexpr int TYPE_PINCH_START = 11, TYPE_PINCH = 12;
    static constexpr int TYPE_ON = 13;     // in every cycle while it rests there
    static constexpr int TYPE_WHEEL = 14;  // of the mouse, which is over the area

    int type = 0;
    int x = 0, y = 0;  // units of the surface
    int dx = 0, dy = 0;
    float speedX = 0, speedY = 0;  // pixels a second, y upward
    int pinch = 0;                 // how much farther apart the fingers are, in units of the surface
    float wheel = 0;               // notches, above 0 away from the player
    /// Both fingers, in pixels of the screen.
    std::array<Point, 2> pinchPointBegin_{}, pinchPointNow_{};
    Ref<TouchComponent> component;  // null for an event made without an area

    /// The finger is on the area.
    static constexpr bool IsPositive(int type) noexcept {
        return type == TYPE_DOWN || type == TYPE_ENTER || type == TYPE_MOVE || type == TYPE_DRAG ||
               type == TYPE_GRID_DRAG || type == TYPE_CELL_DRAG;
    }
    bool IsPositive() const noexcept { return IsPositive(type); }
    Text ToString() const;
};

}  // namespace tarvex
