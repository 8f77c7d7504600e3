#pragma once

#include <vector>

namespace tarvex {

/// What the fingers on the screen did in a frame, from the canvas to the surfaces.
struct MotionEvent {
    static constexpr int ACTION_DOWN = 0, ACTION_UP = 1, ACTION_MOVE = 2, ACTION_CANCEL = 3;
    static constexpr int ACTION_OUTSIDE = 4;
    /// Further fingers; from bit 8 on, one bit for each finger's id.
    static constexpr int ACTION_POINTER_DOWN = 5, ACTION_POINTER_UP = 6;
    static constexpr int ACTION_POINTER_1_DOWN = 5, ACTION_POINTER_2_DOWN = 261, ACTION_POINTER_3_DOWN = 517;
    static constexpr int ACTION_POINTER_1_UP = 6, ACTION_POINTER_2_UP = 262, ACTION_POINTER_3_UP = 518;

    struct Pointer {
        int id = 0;
        float x = 0, y = 0;    // pixels from the top left
        float dx = 0, dy = 0;  // since the last frame, y upward
        float dt = 0;          // seconds
    };

    int action = -1;
    std::vector<Pointer> pointers;
    bool isMousePointer = false;

    /// The finger that the event is mainly about; zeros when there is none.
    Pointer First() const { return pointers.empty() ? Pointer() : pointers.front(); }
};

}  // namespace tarvex
