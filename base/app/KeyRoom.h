#pragma once

namespace tarvex {

/// Units that the soft keys take at each side of the base viewport, or below it. The scale of the screen
/// leaves them this room in a window of any shape; without it they may lie over the viewport.
struct KeyRoom {
    static inline int beside = 0, below = 0;
};

}  // namespace tarvex
