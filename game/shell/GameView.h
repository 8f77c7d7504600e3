#pragma once

#include "base/input/Canvas.h"
#include "framework/world/surfaces/TfGameView.h"
#include "game/Prelude.h"

namespace game {

/// The surface on which the game's screens are drawn. The framework's own serves the game as it is.
struct GameView {
    /// Kinds of touch values, after the framework's. The widget kit's lists and custom keys go on from here.
    static constexpr int VALUE_SLOT_BUTTON = 15 << 16, VALUE_TREASURE_BUTTON = 16 << 16;
    static constexpr int VALUE_NO_PRODUCT_SET_BUTTON = 17 << 16, VALUE_MINIGAME_PEMKO = 18 << 16;
    static constexpr int VALUE_GARBAGE_BUTTON = 19 << 16;

    /// Null before it is made.
    static TfGameView* GetInstance() noexcept { return TfGameView::GetInstance(); }
    static int GetGameWidth() { return TfGameView::GameSize().Width; }
    static int GetGameHeight() { return TfGameView::GameSize().Height; }

    /// A bar or a window that lies there: touches don't reach what is under it. A click may press a key.
    static void Cover(Graphics& g, const Rect& area, int key = 0) {
        TfGameView::AddTouch(&g, TfGameView::ID_DLGCMD, RectF(area), TfGameView::VALUE_DUMMY,
                             TouchOption::Create()
                                 ->DenyFlag(TouchOption::FLAG_TOUCH_LIGHT | TouchOption::FLAG_SAME_ID)
                                 ->Margin(0, 0, 0, 0)
                                 ->OnTouchEvent([key](TouchEvent& e) {
                                     if (key != 0 && e.type == TouchEvent::TYPE_CLICK)
                                         Canvas::GetInstance().KeyClick(key);
                                 }));
    }
};

}  // namespace game
