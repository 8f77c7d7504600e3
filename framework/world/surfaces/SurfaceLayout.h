#pragma once

#include "base/types/Rect.h"
#include "base/types/Size.h"
#include "framework/world/surfaces/TfGamePad.h"

namespace tarvex::framework {

/// What the places of the surfaces depend on. Pixels, scales in percent.
struct ScreenFacts {
    Size screen;                 // without the safe area and the advert
    int top = 0;                 // where it begins: below an advert
    int statusBar = 0;           // 0: none is shown
    float scale = 100;           // of the view and the pad
    int viewportHeight = 240;    // of the base viewport, in units
    int keysBeside = 0;          // the room that it needs for the soft keys at each side, in units
    bool wide = false;           // the whole screen is at least as wide as high
    bool landscape = false;      // the game is always played in landscape
    bool fullPad = true;         // GameScreen::FullPad
    bool pullFullPad = false;    // the player wants it
    bool developerKeys = false;  // are shown
    bool layoutMode = false;
    TfGamePad::Styles defaultStyle = TfGamePad::Styles::Plain;
};

struct SurfaceLayout {
    TfGamePad::Styles style = TfGamePad::Styles::Plain;
    bool fullPadCapacity = false;
    TfGamePad::PlainSize plainSize = TfGamePad::PlainSize::Full;
    int padHeight = 0;  // units
    Rect view, pad;
};

/// Which style fits the screen; the pad may change it.
TfGamePad::Styles ChooseStyle(const ScreenFacts& facts);
SurfaceLayout LayOut(const ScreenFacts& facts, TfGamePad::Styles style);

}  // namespace tarvex::framework
