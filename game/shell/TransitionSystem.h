#pragma once

#include "game/Prelude.h"

#include <functional>

namespace game {

/// Covers the screen, lets something change unseen, and uncovers it again.
struct TransitionSystem {
    enum : int { CURTAIN = 1, FALL, DIAGONAL, CIRCLE, DIAGONAL_RIGHT };
    using DelegateFunction = std::function<void()>;
    static constexpr int HALF_FRAMES = 14;

    /// Above the form that is being updated. `func` runs once, while everything is covered. With changeScene
    /// it may replace the forms, and the second half is played above the new ones.
    static void MakeTransition(int type, DelegateFunction func, bool changeScene, int baseColor);
};

}  // namespace game
