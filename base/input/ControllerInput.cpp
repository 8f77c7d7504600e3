#include "base/input/ControllerInput.h"

#include "base/input/Canvas.h"

#include <algorithm>

namespace tarvex {

void ControllerInput::ChangeControllerType() {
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

void ControllerInput::SetScreenPointer(float x, float y) {
    screenPointer_ = {x, y};
    SetScreenCursor(x, y);
}

void ControllerInput::SetScreenCursor(float x, float y) {
    const Canvas& canvas = Canvas::GetInstance();
    constexpr float kEdge = SIDE_LIMIT;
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
