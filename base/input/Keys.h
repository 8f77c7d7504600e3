/*
 * Gives each key a bit in an int, so that sets are combined with | and tested with &. Game
 * controller buttons are the exception: they reuse low bits beside a group bit and must be
 * compared as whole masks. Keys wraps such a mask, and KeyMasks repeats the values as plain int
 * constants next to the bit numbers.
 */
#pragma once

namespace tarvex {

/// A set of keys, one bit each. Forms ask for these and never for a key of the keyboard. Converts to int,
/// the form in which masks are kept and combined.
class Keys {
  public:
    enum Mask : int {
        // All bits are set, so this is not an empty set: & with any key gives a nonzero result.
        // Compare with == to recognise it.
        None = -1,
        Num0 = 1 << 0,
        Num1 = 1 << 1,
        Num2 = 1 << 2,
        Num3 = 1 << 3,
        Num4 = 1 << 4,
        Num5 = 1 << 5,
        Num6 = 1 << 6,
        Num7 = 1 << 7,
        Num8 = 1 << 8,
        Num9 = 1 << 9,
        Asterisk = 1 << 10,
        Pound = 1 << 11,
        Left = 1 << 16,
        Up = 1 << 17,
        Right = 1 << 18,
        Down = 1 << 19,
        Select = 1 << 20,
        Soft1 = 1 << 21,
        Soft2 = 1 << 22,
        Soft3 = 1 << 23,
        Soft4 = 1 << 24,
        User1 = 1 << 25,
        User2 = 1 << 26,
        User3 = 1 << 27,
        User4 = 1 << 28,
        User5 = 1 << 29,
        User6 = 1 << 30,
        // Bit 31 alone, the lowest int. It is written as a subtraction because 2147483648 does not
        // fit an int.
        BBack = -2147483647 - 1,
        // The value is 32768 | 1 and overlaps Num0, so code must compare with == before it masks.
        Back = 32769,  // no bit: asks for the back key
        // Buttons of a game controller: a group's bit and one of the bits 0 to 9.
        A = 4096 | 1,
        B = 4096 | 2,
        X = 4096 | 4,
        Y = 4096 | 8,
        L = 4096 | 16,
        R = 4096 | 32,
        ZL = 4096 | 64,
        ZR = 4096 | 128,
        Plus = 4096 | 256,
        Minus = 4096 | 512,
        // This group reuses the low bits of the first one, so masks of both groups should not be
        // joined: A | LStickRight is 12291, which also contains all bits of B and of LStickLeft.
        LStickLeft = 8192 | 1,
        LStickRight = 8192 | 2,
        LStickUp = 8192 | 4,
        LStickDown = 8192 | 8,
        RStickLeft = 8192 | 16,
        RStickRight = 8192 | 32,
        RStickUp = 8192 | 64,
        RStickDown = 8192 | 128,
    };

    // Without an argument the mask is None, thus -1 and not 0.
    constexpr Keys(Mask mask = None) noexcept : mask_(mask) {}
    // Explicit, so that a plain number does not become a key set unnoticed. The value is taken
    // unchecked, as a combined mask need not be a named one.
    constexpr explicit Keys(int mask) noexcept : mask_(mask) {}
    constexpr operator int() const noexcept { return mask_; }

  private:
    int mask_;
};

/// The same under the names that the canvas offers. The mask of key number k is 1 << k.
struct KeyMasks {
    static constexpr int KEYID_0 = 0, KEYID_1 = 1, KEYID_2 = 2, KEYID_3 = 3, KEYID_4 = 4;
    static constexpr int KEYID_5 = 5, KEYID_6 = 6, KEYID_7 = 7, KEYID_8 = 8, KEYID_9 = 9;
    // Numbers 12 and 13 are the group bits: 1 << 12 is 4096 and 1 << 13 is 8192.
    static constexpr int KEYID_ASTERISK = 10, KEYID_POUND = 11, KEYID_GAMEPAD1 = 12, KEYID_GAMEPAD2 = 13;
    static constexpr int KEYID_LEFT = 16, KEYID_UP = 17, KEYID_RIGHT = 18, KEYID_DOWN = 19, KEYID_SELECT = 20;
    static constexpr int KEYID_SOFT1 = 21, KEYID_SOFT2 = 22, KEYID_SOFT3 = 23, KEYID_SOFT4 = 24;
    static constexpr int KEYID_USER1 = 25, KEYID_USER2 = 26, KEYID_USER3 = 27, KEYID_USER4 = 28;
    static constexpr int KEYID_USER5 = 29, KEYID_USER6 = 30, KEYID_B_BACK = 31;

    static constexpr int KEY_0 = Keys::Num0, KEY_1 = Keys::Num1, KEY_2 = Keys::Num2, KEY_3 = Keys::Num3;
    static constexpr int KEY_4 = Keys::Num4, KEY_5 = Keys::Num5, KEY_6 = Keys::Num6, KEY_7 = Keys::Num7;
    static constexpr int KEY_8 = Keys::Num8, KEY_9 = Keys::Num9;
    static constexpr int KEY_ASTERISK = Keys::Asterisk, KEY_POUND = Keys::Pound;
    // KEY_GAMEPAD is 12288. A nonzero & with it tells that a mask has a group bit, but not which
    // button is meant.
    static constexpr int KEY_GAMEPAD1 = 4096, KEY_GAMEPAD2 = 8192, KEY_GAMEPAD = KEY_GAMEPAD1 | KEY_GAMEPAD2;
    static constexpr int KEY_LEFT = Keys::Left, KEY_UP = Keys::Up, KEY_RIGHT = Keys::Right;
    static constexpr int KEY_DOWN = Keys::Down, KEY_SELECT = Keys::Select;
    static constexpr int KEY_SOFT1 = Keys::Soft1, KEY_SOFT2 = Keys::Soft2, KEY_SOFT3 = Keys::Soft3;
    static constexpr int KEY_SOFT4 = Keys::Soft4;
    static constexpr int KEY_USER1 = Keys::User1, KEY_USER2 = Keys::User2, KEY_USER3 = Keys::User3;
    static constexpr int KEY_USER4 = Keys::User4, KEY_USER5 = Keys::User5, KEY_USER6 = Keys::User6;
    static constexpr int KEY_B_BACK = Keys::BBack, KEY_BACK = Keys::Back;
    // KEY_A & KEY_B is 4096, not 0, so a test for one button needs (key & mask) == mask.
    static constexpr int KEY_A = Keys::A, KEY_B = Keys::B, KEY_X = Keys::X, KEY_Y = Keys::Y;
    static constexpr int KEY_L = Keys::L, KEY_R = Keys::R, KEY_ZL = Keys::ZL, KEY_ZR = Keys::ZR;
    static constexpr int KEY_PLUS = Keys::Plus, KEY_MINUS = Keys::Minus;
    static constexpr int KEY_LSTICK_LEFT = Keys::LStickLeft, KEY_LSTICK_RIGHT = Keys::LStickRight;
    static constexpr int KEY_LSTICK_UP = Keys::LStickUp, KEY_LSTICK_DOWN = Keys::LStickDown;
    static constexpr int KEY_RSTICK_LEFT = Keys::RStickLeft, KEY_RSTICK_RIGHT = Keys::RStickRight;
    static constexpr int KEY_RSTICK_UP = Keys::RStickUp, KEY_RSTICK_DOWN = Keys::RStickDown;
};

}  // namespace tarvex
