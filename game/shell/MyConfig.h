#pragma once

#include "base/port/Config.h"

namespace game {

/// The build that this game is.
struct MyConfig : tarvex::Config {
    static constexpr bool ENGINE_EDITOR = false, DEBUG = false, DEBUG_CMD = false, SHOW_DEBUG = false,
                          SHOW_FPS = false;
    static constexpr bool GUI_INPUTPANEL = true, FORM_LANGUAGESELECT = true;
    static constexpr int TOUCH_EFFECT_FPS = 30;
};

}  // namespace game
