#pragma once

namespace game {

/// What the main screen plays, by number in the sound package.
struct MainSounds {
    static constexpr int REFUSED = 9, FOLLOW = 11, PRESENT = 16, BUILT = 19, NOTICE = 36, BACK = 56,
                         OPEN = 57, RESTOCK = 61, SWEEP = 63, ROTATE = 63;
};

}  // namespace game
