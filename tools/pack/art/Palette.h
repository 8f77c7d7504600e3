#pragma once

#include "host/Bitmap.h"
#include "tools/pack/Source.h"

#include <algorithm>
#include <array>
#include <optional>
#include <span>

namespace pack {

/// Every picture is made of these ramps. Shading steps along a ramp and never multiplies.
// clang-format off
enum class Ramp : std::int8_t {
    None = -1,
    White, Steel, Ink, Cream, Wood, Brown, Red, Orange, Yellow, Lime, Green, Teal, Sky, Blue, Purple, Pink, Skin
};
// clang-format on
inline constexpr int kRamps = 17;
/// From 0, the outline, over 3, the base, to 5, the glint.
inline constexpr int kTones = 6;

/// What things throw on the ground.
inline constexpr host::Pixel kShadow{36, 34, 80, 64};

/// One colour of the palette, or none.
struct Ink {
    Ramp ramp = Ramp::None;
    std::int8_t tone = 0;

    constexpr Ink() = default;
    constexpr Ink(Ramp of, int at)
        : ramp(of), tone(static_cast<std::int8_t>(std::clamp(at, 0, kTones - 1))) {}

    constexpr explicit operator bool() const { return ramp != Ramp::None; }
    /// Only outlines have tone 0: shading stops above it, and leaves them alone.
    constexpr Ink Shaded(int steps) const { return tone == 0 ? *this : Ink(ramp, std::max(1, tone + steps)); }
    host::Pixel ToPixel() const;
    friend constexpr bool operator==(Ink, Ink) = default;
};

/// What a thing is made of: "red", or "red-1" with all tones one step darker.
struct Colour {
    Ramp ramp = Ramp::White;
    int shift = 0;

    /// The outline stays what it is.
    constexpr Ink operator[](int tone) const { return {ramp, tone <= 0 ? 0 : std::max(1, tone + shift)}; }
    friend constexpr bool operator==(Colour, Colour) = default;
};

std::optional<Colour> FindColour(std::string_view word);
Colour ReadColour(const Line& line, std::string_view word);
/// "red/cream+1"
std::vector<Colour> ReadColours(const Line& line, std::string_view word);

/// What the letters of a grid mean.
class Letters {
  public:
    Letters() = default;
    /// The usual ones, each set from outline to glint: 012345 the first colour, oabcde the second, OABCDE the
    /// third, nuvwxW white, mpqrst steel; k is ink.
    explicit Letters(std::span<const Colour> colours);

    Ink& operator[](char letter) { return inks_[letter & 127]; }
    Ink operator[](char letter) const { return inks_[letter & 127]; }

  private:
    std::array<Ink, 128> inks_;
};

}  // namespace pack
