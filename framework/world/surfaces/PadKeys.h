#pragma once

// What the sources of the pad know of its keys.

#include "base/port/Core.h"
#include "framework/world/surfaces/TfGamePad.h"

#include <array>

namespace tarvex::framework::PadKeys {

/// How a key looks, and by how much its touch area is larger than its picture.
struct Key {
    int left, right, top, bottom;
    /// A set of three frames of the sheet BUTTON (off, normal, pressed), or 100 and a frame of FULLPAD.
    int image;

    constexpr bool IsButton() const noexcept { return image < 100; }
    constexpr int Frame() const noexcept { return IsButton() ? 3 * image : image - 100; }
};

inline constexpr int SOFT = 0, DEVELOPER = 1, SKIP = 2, PULL = 3;  // sets
inline constexpr Key kDeveloper{1, 1, 0, 0, DEVELOPER};

/// From TfGamePad::ID_SOFT1 on.
inline constexpr std::array<Key, 27> kKeys{{
    {10, -2, 10, 10, SOFT},  // the left one
    {-1, 10, 10, 10, SOFT},  // the right one
    {10, -2, 10, 10, SOFT},  // the third
    {-1, 10, 10, 10, SOFT},  // the fourth
    {10, 10, 10, 10, SOFT},  // the third or the fourth, alone
    {10, -2, 10, 10, SOFT},  // to the web site
    kDeveloper,
    kDeveloper,
    kDeveloper,
    kDeveloper,
    kDeveloper,
    kDeveloper,
    kDeveloper,
    kDeveloper,
    kDeveloper,
    kDeveloper,
    kDeveloper,
    kDeveloper,
    kDeveloper,
    {-5, -5, -5, -5, 101},      // up
    {-5, -5, -5, -5, 103},      // down
    {-5, -5, -5, -5, 104},      // left
    {-5, -5, -5, -5, 102},      // right
    {-15, -15, -15, -15, 105},  // select
    {0, 0, 0, 0, PULL},         // pulls out the full pad
    {5, 5, 5, 5, SKIP},
    {1, 1, 0, 0, DEVELOPER},  // the small one that does the same
}};

inline const Key& Get(int id) {
    return port::At(kKeys, id - TfGamePad::ID_SOFT1);
}

constexpr bool IsArrow(int id) noexcept {
    return id >= TfGamePad::ID_UP && id <= TfGamePad::ID_RIGHT;
}
constexpr bool IsPull(int id) noexcept {
    return id == TfGamePad::ID_PAD || id == TfGamePad::ID_PAD_MINI;
}

/// A soft key with that label leads to the web site.
bool IsWebName(const Text& label, bool ignoreCase = false);

}  // namespace tarvex::framework::PadKeys
