#pragma once

#include "host/Input.h"

/// The keyboard and the mouse wheel of this frame. Codes are those of host::input::key.
namespace tarvex::KInput {

/// First thing in every frame.
void Update();

inline bool GetKey(int code) {
    return host::input::IsKeyHeld(code);
}
inline bool GetKeyDown(int code) {
    return host::input::IsKeyPressed(code);
}
inline bool GetKeyUp(int code) {
    return host::input::IsKeyReleased(code);
}

/// A key or a mouse button is held.
inline bool anyKey = false;
inline constexpr bool anyJoystick = false;

/// Steps of this frame.
float GetMouseWheel();
bool IsMouseWheelMove();

}  // namespace tarvex::KInput
