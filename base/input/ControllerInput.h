#pragma once

#include "base/port/Core.h"

#include <array>
#include <optional>

namespace tarvex {

class Graphics;

/// What screens ask of game controllers and of the cursor that one can move. No controller is read: buttons
/// are never pressed, and the cursor only keeps its place.
class ControllerInput {
  public:
    static constexpr int JOYSTICK_INDEX_A = 0, JOYSTICK_INDEX_B = 1, JOYSTICK_INDEX_X = 2,
                         JOYSTICK_INDEX_Y = 3;
    static constexpr int JOYSTICK_INDEX_StickL = 4, JOYSTICK_INDEX_StickR = 5, JOYSTICK_INDEX_L = 6;
    static constexpr int JOYSTICK_INDEX_R = 7, JOYSTICK_INDEX_ZL = 8, JOYSTICK_INDEX_ZR = 9;
    static constexpr int JOYSTICK_INDEX_Plus = 10, JOYSTICK_INDEX_Minus = 11, JOYSTICK_INDEX_Left = 12;
    static constexpr int JOYSTICK_INDEX_Up = 13, JOYSTICK_INDEX_Right = 14, JOYSTICK_INDEX_Down = 15;
    static constexpr int JOYSTICK_INDEX_StickLLeft = 16, JOYSTICK_INDEX_StickLUp = 17;
    static constexpr int JOYSTICK_INDEX_StickLRight = 18, JOYSTICK_INDEX_StickLDown = 19;
    static constexpr int JOYSTICK_INDEX_StickRLeft = 20, JOYSTICK_INDEX_StickRUp = 21;
    static constexpr int JOYSTICK_INDEX_StickRRight = 22, JOYSTICK_INDEX_StickRDown = 23;
    static constexpr int JOYSTICK_INDEX_MAX = 24, JOYSTICK_INDEX_LeftSL = 24, JOYSTICK_INDEX_LeftSR = 25;
    static constexpr int JOYSTICK_INDEX_RightSL = 26, JOYSTICK_INDEX_RightSR = 27, JOYSTICK_INDEX_Dpad = 28;
    static constexpr int JOYSTICK_INDEX_Lanalog = 29, JOYSTICK_INDEX_Ranalog = 30;

    static constexpr int JOYSTICK_BUTTON_OFF = 0, JOYSTICK_BUTTON_SWITCH = 1, JOYSTICK_BUTTON_PS4 = 2;
    static constexpr int JOYSTICK_BUTTON_MAX = 3;
    static constexpr int CONTROLLER_TYPE_JOYSTICK = 0, CONTROLLER_TYPE_REMOTECONTROLLER = 1;
    static constexpr int CONTROLLER_TYPE_SCREENCURSOR = 2, CONTROLLER_TYPE_MAX = 3;
    static constexpr int SIDE_LIMIT = 8, SCREENCURSOR_RESUME_MAX = 12;

    struct Pointer {
        float x = 0, y = 0, strength = 0;
    };
    struct Cursor {
        float x = 0, y = 0;
    };

    bool InvalidJoystick = false;
    static constexpr bool IsJoystickEnable() noexcept { return false; }

    /// The next type: the controller or the cursor.
    void ChangeControllerType();
    bool IsJoystick() const noexcept { return ControllerType() == CONTROLLER_TYPE_JOYSTICK; }
    bool IsRemocon() const noexcept { return ControllerType() == CONTROLLER_TYPE_REMOTECONTROLLER; }
    bool IsScreenCursor() const noexcept { return ControllerType() == CONTROLLER_TYPE_SCREENCURSOR; }
    bool IsPointingMode() const noexcept { return !IsJoystick(); }

    // Buttons and sticks
    void InitJoystick() noexcept;
    bool GetJoystickPress(int /*index*/) { return ReadJoystick(); }
    bool GetJoystickDown(int /*index*/) { return ReadJoystick(); }
    bool GetJoystickUp(int /*index*/) { return ReadJoystick(); }
    bool GetJoystickHoldDown(int /*index*/, int /*frame*/) { return ReadJoystick(); }
    bool GetJoystickAnalogPress(int /*index*/, bool /*asobi*/) { return ReadJoystick(); }
    static constexpr int GetJoystickPressCount(int /*index*/) noexcept { return 0; }
    static constexpr float GetJoystickAnalog(int /*index*/, bool /*asobi*/) noexcept { return 0; }
    void SetJoystickAsobi(float asobi) noexcept { joystickPointerAsobi_ = asobi; }
    /// None inside the dead zone, when that is asked for.
    std::optional<Pointer> GetJoystickPointer(bool enableAsobi) const;
    int GetJoystick2Keycode(int index) const;
    void SetJoystickKeyCode(int ZL, int ZR) noexcept { assignedKeyCodeZL_ = ZL, assignedKeyCodeZR_ = ZR; }
    void SetJoystickKeyReverse(bool r) noexcept { joystickKeyReverse_ = r; }
    int GetJoystickKeyOK() const noexcept { return joystickKeyReverse_ ? 1 : 0; }
    int GetJoystickKeyCancel() const noexcept { return joystickKeyReverse_ ? 0 : 1; }
    /// Holds it back until two frames after all is released.
    void SetInputGuardJoystick() noexcept { inputGuardJoystick_ = true; }

    // Hints that show which button does what
    void ChangeJoystickButtonType();
    int GetJoystickButtonType() const noexcept { return joystickButtonType_; }
    void SetJoystickButtonDraw(int /*button*/, int /*x*/, int /*y*/, int /*registerID*/, int /*scale*/) {}
    void ResetJoystickButtonDraw() {}
    void RaiseJoystickButtonDraw() {}

    // The cursor, in pixels of the screen
    void InitScreenCursor() noexcept;
    /// It has no picture: only its frames are counted.
    void DrawScreenCursor(Graphics& /*g*/) noexcept {
        screenCursorDrawFrame_ = (screenCursorDrawFrame_ + 1) % 192;
    }
    void SetScreenPointer(float x, float y);
    void SetScreenCursor(float x, float y);
    void JumpScreenCursor(float x, float y);
    /// None while the controller's own keys are in use.
    std::optional<Cursor> GetScreenCursor() const;

  protected:
    ControllerInput() = default;
    /// The button that a key mask means; -1 for a key of the keyboard.
    static int GetJoystickIndex(int key) noexcept;
    int ControllerType() const noexcept {
        return CONTROLLER_TABLE[static_cast<std::size_t>(controllerIndex_)];
    }

    static constexpr std::array<const char16_t*, 3> CONTROLLER_TYPE_NAMES{u"JoyStick", u"RemoteController",
                                                                          u"ScreenCusror"};
    static constexpr std::array<int, 2> CONTROLLER_TABLE{CONTROLLER_TYPE_JOYSTICK,
                                                         CONTROLLER_TYPE_SCREENCURSOR};

  private:
    bool CheckJoystickGuard();
    bool ReadJoystick() { return !InvalidJoystick && !CheckJoystickGuard() && IsJoystickEnable(); }

    bool inputGuardJoystick_ = false;
    int inputGuardJoystickAppFrame_ = 0;  // when that guard ended
    int controllerIndex_ = 0;
    int assignedKeyCodeZL_ = 256, assignedKeyCodeZR_ = 260;
    bool joystickKeyReverse_ = false;
    static constexpr float kAsobi = 0.1f;
    float joystickPointerAsobi_ = kAsobi;
    Pointer joystickPointer_;
    int joystickButtonType_ = JOYSTICK_BUTTON_SWITCH;
    Cursor screenPointer_, screenCursor_;
    int screenCursorResumptionFrame_ = 0, screenCursorDrawFrame_ = 0;
};

}  // namespace tarvex
