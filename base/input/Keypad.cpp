/*
 * Turns key events into a state that stays readable for a whole step. The event methods mostly
 * write to the work fields; DecideKeyState moves these into the decided fields and appends the
 * state to a ring of 60 steps. CheckKeyRepeat and CheckKeyDouble look back through that ring.
 */
#include "base/input/Keypad.h"

#include "base/app/forms/UIComponent.h"
#include "base/input/Keys.h"

#include <utility>

namespace tarvex {

int Keypad::History(int steps) const noexcept {
    // The index is the next slot to write, so 1 step back is the newest. From 0 this gives -1,
    // which the next line turns into 59.
    const int index = (keyBufIndex_ - steps) % KEYBUFFER_SIZE;
    return keyBuffer_[static_cast<std::size_t>(index < 0 ? index + KEYBUFFER_SIZE : index)];
}

void Keypad::DecideKeyState() {
    // hostKeys_ is shared by all keypads; hostKeyWork_ tells which of its keys reached this one.
    const int released = hostKeyWork_ & ~hostKeys_;
    hostKeyWork_ &= ~released;
    keyStateWork_ &= ~released;

    const int suppressed = std::exchange(keyPulseInvalid_, 0);
    const int previous = keyState_;
    keyState_ = std::exchange(keyEventState_, 0) | keyStateWork_;
    keyStateWork_ &= ~(Keys::Soft1 | Keys::Soft2);  // these are held for one step
    // Going from state 1 to 3 gives pulse 2. Suppression lasts one step; after that a held key is
    // in previous.
    keyPulse_ = keyState_ & ~previous & ~suppressed;
    keyBack_ = std::exchange(keyBackWork_, false);
    physicalInput_ = std::exchange(physicalInputWork_, false);
    keyBuffer_[static_cast<std::size_t>(keyBufIndex_)] = keyState_;
    keyBufIndex_ = (keyBufIndex_ + 1) % KEYBUFFER_SIZE;
}

void Keypad::ClearKeyBuffer() {
    keyBuffer_.fill(0);
    keyBufIndex_ = 0;
    keyEventState_ = keyStateWork_ = hostKeyWork_ = keyState_ = keyPulse_ = 0;
}

// --- Queries -----------------------------------------------------------------------------------------------

bool Keypad::CheckKeyState(int key) const noexcept {
    return key == Keys::Back ? keyBack_ : (key & keyState_) != 0;
}

bool Keypad::CheckKeyPulse(int key) {
    const bool pressed = GetKeyPulse(key);
    // Back contains bit 0, so clearing its mask would also take away a press of Num0.
    if (key != Keys::Back) keyPulse_ &= ~key;
    return pressed;
}

bool Keypad::GetKeyPulse(int key) {
    return key == Keys::Back ? std::exchange(keyBack_, false) : (key & keyPulse_) != 0;
}

bool Keypad::CheckKeyRepeat(int key, int interval) const {
    if (key == Keys::Back || InvalidKeyRepeat) return CheckKeyState(key);
    if ((key & History(1)) == 0) return false;
    if ((key & History(2)) == 0) return true;
    // With interval 5 this checks steps 3 to 6: a key held alone answers true on its first step,
    // then again from the sixth on.
    for (int i = 3; i < interval + 2; ++i) {
        const int held = History(i);
        if ((held & ~key) != 0 || held == 0) return false;
    }
    return true;
}

bool Keypad::CheckKeyDouble(int key, int interval) const {
    if (key == Keys::Back || (key & History(1)) == 0 || (key & History(2)) != 0) return false;
    for (int i = 3; i <= interval + 2; ++i) {
        // The nearest earlier step with any key decides; another key in it breaks the double
        // press.
        if (const int held = History(i)) return (held & ~key) == 0;
    }
    return false;
}

// --- Events ------------------------------------------------------------------------------------------------

void Keypad::KeyDown(int key, bool pulse, bool physical) noexcept {
    // Keeps the press for the next step even if KeyUp comes before it.
    keyEventState_ |= key;
    keyStateWork_ |= key;
    if (pulse) {
        keyPulseInvalid_ &= ~key;
    } else {
        keyPulseInvalid_ |= key;
    }
    physicalInputWork_ = physical;
}

void Keypad::KeyUp(int key, bool physical) noexcept {
    keyStateWork_ &= ~key;
    // Otherwise a later release on the keyboard would also end a KeyDown made since.
    hostKeyWork_ &= ~key;
    physicalInputWork_ = physical;
}

void Keypad::KeyClick(int key, bool physical) noexcept {
    keyEventState_ |= key;
    physicalInputWork_ = physical;
}

void Keypad::KeyClickImmediate(int key, bool physical) noexcept {
    keyPulse_ |= key;
    physicalInput_ = physical;
}

void Keypad::HostKeyDown(int key, bool physical) noexcept {
    hostKeys_ |= key;
    hostKeyWork_ |= key;
    keyStateWork_ |= key;
    physicalInputWork_ = physical;
}

// --- Owner -------------------------------------------------------------------------------------------------

Ref<const UIComponent> Keypad::Owner() const {
    return component_ ? Lock(component_->weak_from_this()) : nullptr;
}

Text Keypad::ToString() const {
    return Concat(u"[", component_ ? component_->ClassName() : Text(u"default"), u"] ", keyPulse_);
}

}  // namespace tarvex
