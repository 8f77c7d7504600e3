#pragma once

#include "host/Input.h"

namespace tarvex {

/// A key of the keyboard went down or up. Codes are those of host::input::key.
class KeyEvent {
  public:
    static constexpr int KEYCODE_HOME = host::input::key::Home;
    static constexpr int KEYCODE_BACK = host::input::key::Escape;
    static constexpr int KEYCODE_FOCUS = 311;
    static constexpr int ACTION_DOWN = 0, ACTION_UP = 1;

    constexpr KeyEvent(int action, int keyCode) noexcept : action_(action), keyCode_(keyCode) {}

    constexpr int GetAction() const noexcept { return action_; }
    constexpr int GetKeyCode() const noexcept { return keyCode_; }
    constexpr int GetRepeatCount() const noexcept { return 0; }

  private:
    int action_, keyCode_;
};

}  // namespace tarvex
