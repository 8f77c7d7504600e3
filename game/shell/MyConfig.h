#pragma once

#include "base/port/Config.h"
#include "game/Prelude.h"

namespace game {

/// The build that this game is.
struct MyConfig : Config {
    static constexpr Text APPLI_TITLE = u"Corner Store";
    static constexpr int APPLI_TYPE = APPLITYPE_ANDROID, APPLI_VERSION = 115;
    static constexpr bool ENGINE_EDITOR = false, DEBUG = false, DEBUG_CMD = false, PTW = false, PRINT = false;
    static constexpr bool SHOW_DEBUG = false, SHOW_FPS = false;
    static constexpr bool GUI_INPUTPANEL = true, FORM_LANGUAGESELECT = true;
    static constexpr int TOUCH_EFFECT_FPS = 30;
    /// Their letters join, which host::fonts can't draw.
    static constexpr bool LANG_AR_ENABLE = false, LANG_HI_ENABLE = false;

    static constexpr bool LOAD_ATLAS = true, CREATE_ATLAS = false;

    /// The game's page on the maker's site.
    static Text SHARE_URL_JP() { return Concat(Config::SERVER, u"/corner-store/"); }
    static Text SHARE_URL_EN() { return Concat(SHARE_URL_JP(), u"?hl=en"); }
};

}  // namespace game
