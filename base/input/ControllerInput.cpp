/*
 * Answers what screens ask about game controllers and a movable cursor, and turns key masks into
 * button numbers. GetScreenCursor gives a place only while ControllerType is not the joystick.
 * SetScreenPointer and JumpScreenCursor both go through SetScreenCursor, which bounds the place by
 * the canvas size.
 */
#include "base/input/ControllerInput.h"

#include "base/app/IApplication.h"
#include "base/input/Canvas.h"
#include "base/input/KInput.h"

#include <algorithm>
#include <utility>

namespace tarvex {

void ControllerInput::InitJoystick() noexcept {
    joystickPointerAsobi_ = kAsobi;
    joystickPointer_ = {};
    joystickButtonType_ = JOYSTICK_BUTTON_SWITCH;
}

int ControllerInput::GetJoystickIndex(int key) noexcept {
    static constexpr std::pair<int, int> KEY_TO_JOYSTICK[] = {
        {Keys::A, JOYSTICK_INDEX_A},
        {Keys::B, JOYSTICK_INDEX_B},
        {Keys::X, JOYSTICK_INDEX_X},
        {Keys::Y, JOYSTICK_INDEX_Y},
        {Keys::L, JOYSTICK_INDEX_L},
        {Keys::R, JOYSTICK_INDEX_R},
        {Keys::ZL, JOYSTICK_INDEX_ZL},
        {Keys::ZR, JOYSTICK_INDEX_ZR},
        {Keys::Plus, JOYSTICK_INDEX_Plus},
        {Keys::Minus, JOYSTICK_INDEX_Minus},
        {Keys::Left, JOYSTICK_INDEX_Left},
        {Keys::Up, JOYSTICK_INDEX_Up},
        {Keys::Right, JOYSTICK_INDEX_Right},
        {Keys::Down, JOYSTICK_INDEX_Down},
        {Keys::LStickLeft, JOYSTICK_INDEX_StickLLeft},
        {Keys::LStickUp, JOYSTICK_INDEX_StickLUp},
        {Keys::LStickRight, JOYSTICK_INDEX_StickLRight},
        {Keys::LStickDown, JOYSTICK_INDEX_StickLDown},
        {Keys::RStickLeft, JOYSTICK_INDEX_StickRLeft},
        {Keys::RStickUp, JOYSTICK_INDEX_StickRUp},
        {Keys::RStickRight, JOYSTICK_INDEX_StickRRight},
        {Keys::RStickDown, JOYSTICK_INDEX_StickRDown},
    };
    if ((key & KeyMasks::KEY_GAMEPAD) == 0) return -1;
    // A row matches only with all its bits, since the buttons of a group share one. X is 4100:
    // masked with A (4097) it leaves 4096, so the search goes on. Of several buttons the first row
    // wins.
    for (const auto& [mask, index] : KEY_TO_JOYSTICK)
        if ((key & mask) == mask) return index;
    return -1;
}

bool ControllerInput::CheckJoystickGuard() {
    if (inputGuardJoystick_ && KInput::anyJoystick) return true;
    // The guard falls during a query, and that frame is noted. If it is frame 100, queries in 100
    // and 101 are held back and those in 102 pass.
    if (std::exchange(inputGuardJoystick_, false)) inputGuardJoystickAppFrame_ = IApplication::TotalFrames();
    return IApplication::TotalFrames() - inputGuardJoystickAppFrame_ < 2;
}

void ControllerInput::ChangeControllerType() {
    // The index is a place in CONTROLLER_TABLE, not a type: place 1 holds type 2.
    controllerIndex_ = (controllerIndex_ + 1) % static_cast<int>(CONTROLLER_TABLE.size());
    joystickPointer_ = {};
}

std::optional<ControllerInput::Pointer> ControllerInput::GetJoystickPointer(bool enableAsobi) const {
    if (enableAsobi && joystickPointer_.strength < joystickPointerAsobi_) return std::nullopt;
    return joystickPointer_;
}

int ControllerInput::GetJoystick2Keycode(int index) const {
    if (index == JOYSTICK_INDEX_ZR) return assignedKeyCodeZR_;
    return index == JOYSTICK_INDEX_ZL ? assignedKeyCodeZL_ : 0;
}

void ControllerInput::ChangeJoystickButtonType() {
    joystickButtonType_ = (joystickButtonType_ + 1) % JOYSTICK_BUTTON_MAX;
}

void ControllerInput::InitScreenCursor() noexcept {
    screenPointer_ = screenCursor_ = {};
    screenCursorResumptionFrame_ = screenCursorDrawFrame_ = 0;
}

void ControllerInput::SetScreenPointer(float x, float y) {
    // The pointer keeps the place as given; only the cursor is bounded.
    screenPointer_ = {x, y};
    SetScreenCursor(x, y);
}

void ControllerInput::SetScreenCursor(float x, float y) {
    const Canvas& canvas = Canvas::GetInstance();
    constexpr float kEdge = SIDE_LIMIT;
    // With a width of 240, x stays within 8 to 232, so 300 becomes 232. The upper bound is applied
    // last and wins on a canvas narrower than both margins.
    screenCursor_ = {std::min(std::max(x, kEdge), static_cast<float>(canvas.GetWidth()) - kEdge),
                     std::min(std::max(y, kEdge), static_cast<float>(canvas.GetHeight()) - kEdge)};
}

void ControllerInput::JumpScreenCursor(float x, float y) {
    SetScreenCursor(x, y);
    screenCursorResumptionFrame_ = SCREENCURSOR_RESUME_MAX;
}

std::optional<ControllerInput::Cursor> ControllerInput::GetScreenCursor() const {
    if (IsJoystick()) return std::nullopt;
    return screenCursor_;
}

}  // namespace tarvex
