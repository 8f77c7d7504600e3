#pragma once

namespace tarvex {

/// Units that the soft keys take at each side of the base viewport, or below it together with what has to be
/// seen above. The scale of the screen leaves this room in a window of any shape; without it they may lie
/// over the viewport.
struct KeyRoom {
    static inline int beside = 0, below = 0;
};

}  // namespace tarvex
