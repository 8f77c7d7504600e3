#pragma once

#include "game/formkit/Kit.h"

#include <array>

namespace MyFormEditor {

/// A part of an image, and where it is drawn.
struct Texture {
    int image_, x_, y_, u_, v_, w_, h_;
};

/// The parts of a pad as on a phone with keys.
/// Nothing in this game uses it.
struct FormEditorGamePad {
    // clang-format off
    enum : int {
        TEX_BG_SHOW, TEX_BG_HIDE1, TEX_BG_HIDE2_TOP, TEX_BG_HIDE2_BOTTOM, TEX_BUTTON, TEX_BUTTON_L, TEX_BUTTON_H,
        TEX_SBUTTON, TEX_SBUTTON_L, TEX_SBUTTON_H, TEX_UP_L, TEX_DOWN_L, TEX_LEFT_L, TEX_RIGHT_L, TEX_SELECT_L,
        TEX_TARVEX1, TEX_TARVEX2, TEX_COPYLIGHT, TEX_COPYLIGHT_EN, TEX_PAD_ON, TEX_PAD_OFF, TEX_SOFT1_FRAME,
        TEX_SOFT2_FRAME, TEX_AM, TEX_PM, TEX_0, TEX_COLON = TEX_0 + 10, TEX_BATTERY0,
        TEX_BATTERY_CHARGE = TEX_BATTERY0 + 14,
    };
    enum ID : int {
        SOFT1, SOFT2, SOFT3, SOFT4, SOFTM, WEB, UP, DOWN, LEFT, RIGHT, SELECT, DEBUG, SKIP, DIALOG, HITTEST, SLOW,
        OPTION, LAYOUT, PAUSE, CAPTCHA, HIDE, PAD_ON, PAD_OFF, INFO, PROFILE, MAX,
    };
    // clang-format on
    struct Component {
        int left, right, top, bottom;
        int tex, texOn, texHide;  // -1: none
    };

    static const std::array<Texture, TEX_BATTERY_CHARGE + 1> TEXTURES;
    static const std::array<Component, MAX> COMPONENTS;

    static void AddTouch(Graphics& g, float x, float y, int id, int value = 0);
};

}  // namespace MyFormEditor
