#pragma once

#include "host/Input.h"

/// The keyboard and the mouse wheel of this frame. Codes are those of host::input::key.
namespace tarvex::KInput {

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

/// First thing in every frame.
inline void Update() {
    anyKey = host::input::IsAnyHeld();
}

inline constexpr float kWheelStep = 0.1f;
/// How far it turned in this frame; above 0 away from the player.
inline float GetMouseWheel() {
    return host::input::Wheel().y * kWheelStep;
}
constexpr bool IsMouseWheelMove() noexcept {
    return false;
}

}  // namespace tarvex::KInput
