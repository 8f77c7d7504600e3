#pragma once

#include "base/port/Core.h"

#include <array>

namespace tarvex {

class UIComponent;

/// Which keys are held, newly pressed, repeated or pressed twice. Key events collect between the steps of the
/// forms; DecideKeyState fixes what all queries of the next step answer. One keypad belongs to the canvas,
/// one to each component.
class Keypad {
  public:
    static constexpr int KEYBUFFER_SIZE = 60;

    explicit Keypad(const UIComponent* component = nullptr) noexcept : component_(component) {}
    Keypad(const Keypad&) = delete;
    Keypad& operator=(const Keypad&) = delete;

    void DecideKeyState();
    void ClearKeyBuffer();

    // Queries. Masks of Keys; KEY_BACK asks for the back key.

    int GetKeyState() const noexcept { return keyState_; }
    int GetKeypadState() const noexcept { return keyStateWork_; }
    bool CheckKeyState(int key) const noexcept;
    /// Newly pressed. The first takes the press away, so that it is reported once.
    bool CheckKeyPulse(int key);
    bool GetKeyPulse(int key);
    /// On the press, and on every step once the key has been held alone for the interval.
    bool CheckKeyRepeat(int key, int interval) const;
    bool CheckKeyDouble(int key, int interval) const;
    bool IsPhysicalInput() const noexcept { return physicalInput_; }
    static constexpr bool GetJoystickPress(int /*index*/) noexcept { return false; }
    static constexpr bool GetJoystickDown(int /*index*/) noexcept { return false; }

    /// While it is on, keys repeat without a pause.
    static inline bool InvalidKeyRepeat = false;

    // What happened since the last step. `physical`: it came from a device and not from the program.

    void KeyDown(int key, bool pulse, bool physical) noexcept;
    void KeyUp(int key, bool physical) noexcept;
    /// Held for exactly the next step.
    void KeyClick(int key, bool physical) noexcept;
    /// Newly pressed in this step already.
    void KeyClickImmediate(int key, bool physical) noexcept;
    /// A key of the keyboard. When it is released, each keypad that it had reached hears of it in its next
    /// step, also where the keys go elsewhere by then.
    void HostKeyDown(int key, bool physical) noexcept;
    static void HostKeyUp(int key) noexcept { hostKeys_ &= ~key; }
    void KeyBack() noexcept { keyBackWork_ = true; }

    /// Null for the canvas's own. Whoever goes on using the keypad holds it.
    Ref<const UIComponent> Owner() const;
    Text ToString() const;

  private:
    /// The decided state of so many steps ago; 1 is the present one.
    int History(int steps) const noexcept;

    const UIComponent* component_;  // the owner; null for the canvas
    int keyBufIndex_ = 0;
    std::array<int, KEYBUFFER_SIZE> keyBuffer_{};
    int keyStateWork_ = 0, keyState_ = 0, keyPulse_ = 0, keyPulseInvalid_ = 0, keyEventState_ = 0;
    int hostKeyWork_ = 0;             // those of keyStateWork_ that the keyboard holds
    static inline int hostKeys_ = 0;  // down on the keyboard
    bool keyBack_ = false, keyBackWork_ = false;
    bool physicalInputWork_ = false, physicalInput_ = false;
};

}  // namespace tarvex
