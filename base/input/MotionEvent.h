#pragma once

#include <vector>

namespace tarvex {

/// What the fingers on the screen did in a frame, from the canvas to the surfaces.
struct MotionEvent {
    static constexpr int ACTION_DOWN = 0, ACTION_UP = 1, ACTION_MOVE = 2, ACTION_CANCEL = 3;

    struct Pointer {
        int id = 0;
        float x = 0, y = 0;    // pixels from the top left
        float dx = 0, dy = 0;  // since the last frame, y upward
        float dt = 0;          // seconds
        int action = ACTION_MOVE;

        bool IsDown() const noexcept { return action == ACTION_DOWN || action == ACTION_MOVE; }
    };

    /// All that are down, resting ones too, and those that have just been lifted.
    std::vector<Pointer> pointers;
};

}  // namespace tarvex
