#pragma once

#include "game/formkit/Rect.h"

#include <array>
#include <functional>

namespace tarvex {
class TouchOption;
}
namespace tarvex::framework {
struct TouchSender;
}

namespace game {

/// Keys of screens beyond those of the pad. In the row of a list, the row's number is added.
enum class CUSTOM_KEY_ID : int {
    CONFIG1_L = 8,
    CONFIG1_R,
    CONFIG2_L,
    CONFIG2_R,
    CONFIG3_L,
    CONFIG3_R,
    CONFIG4_L,
    CONFIG4_R,
    CONFIG5_L,
    CONFIG5_R,
    PURCHASE = 22,
    LOG,
    CONFIG2_M = 25,
    MAX = 100,  // none
};

}  // namespace game

namespace MyFormEditor {

using game::CUSTOM_KEY_ID;

/// The keys of the screens. A button is a touch area that presses one.
struct Key {
    // clang-format off
    enum ID : int {
        _0, _1, _2, _3, _4, _5, _6, _7, _8, _9, ASTERISK, POUND,
        LEFT = 16, UP, RIGHT, DOWN, SELECT, SOFT1, SOFT2, SOFT3, SOFT4, USER1, USER2, USER3, BACK,
        CUSTOM, SCROLL_LIST_DRAG, SCROLL_LIST,
        MAX,  // none
    };
    // clang-format on
    /// When a touch presses the key: on a click, while it is down, or as it is lifted.
    enum STATE : int { KEYCLICK = 5, KEYPRESS, KEYDOWN, KEYUP, KEYENTER, STATE_MAX };
    static constexpr STATE kStates[] = {KEYCLICK, KEYPRESS, KEYDOWN, KEYUP, KEYENTER};

    /// Kinds of touch values beside the game view's: a row of a list, a custom key.
    static constexpr int VALUE_KEY_SCROLL_LIST = 0x140000, VALUE_KEY_CUSTOM = 0x150000;

    /// The canvas's mask; 0 for a key that can't be pressed.
    static constexpr int MaskOf(ID id) { return id <= POUND || (id >= LEFT && id <= BACK) ? 1 << id : 0; }
    static constexpr bool IsDirection(ID id) { return id >= LEFT && id <= DOWN; }
    static constexpr bool IsDirectionOrSelect(ID id) { return id >= LEFT && id <= SELECT; }

    /// The id of the touch areas of each state.
    static inline std::array<int, STATE_MAX> KeyIds{};
    /// For this paint; null while the screen takes no touches.
    static Ref<TouchComponent> AddTouch(Graphics& g, const Rect& area, int value, STATE state = KEYCLICK,
                                        Ref<tarvex::TouchOption> option = nullptr);
    /// A picture with room for a finger around it. The mouse gets that only where the picture is small, or
    /// where much room on all sides means that one may press anywhere.
    static Rect WithRoom(const Rect& picture, int left, int top, int right, int bottom);
    /// The whole screen, whatever the drawing origin is.
    static void AddScreenTouch(Graphics& g, int value);

    /// What a touch does in each state. A value with a kind goes to the form in place of a key.
    using Handler = void (*)(const tarvex::framework::TouchSender& sender, TouchEvent& e);
    static std::array<Handler, STATE_MAX> FUNC_ONTOUCH;
    static void OnTouchKeyClick(const tarvex::framework::TouchSender& sender, TouchEvent& e);
    static void OnTouchKeyDown(const tarvex::framework::TouchSender& sender, TouchEvent& e);
    static void OnTouchKeyUp(const tarvex::framework::TouchSender& sender, TouchEvent& e);
    /// Also for a finger that comes from elsewhere.
    static void OnTouchKeyEnter(const tarvex::framework::TouchSender& sender, TouchEvent& e);
    /// As OnTouchKeyDown, with the key that the area's option names, if it names one.
    static void OnTouchMappedKeyDown(const tarvex::framework::TouchSender& sender, TouchEvent& e);
};

}  // namespace MyFormEditor
