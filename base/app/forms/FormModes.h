#pragma once

namespace tarvex {

/// Where a form is in its life, and in its frame.
struct FormModes {
    static constexpr int MODE_INIT = 0;       // pushed
    static constexpr int MODE_PREUPDATE = 1;  // touches and keys come before the next update
    static constexpr int MODE_UPDATE = 2;
    static constexpr int MODE_DRAW = 3;    // updated
    static constexpr int MODE_FINISH = 4;  // popped
};

}  // namespace tarvex
