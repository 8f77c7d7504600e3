/*
 * Packs a colour into a single int and converts it to and from the four floats of ColorF. Set
 * clamps and packs the components, the getters shift them out again, and SetByte swaps one of them
 * in place. The packed int is also the stored form and the value of the implicit conversion to
 * int.
 */
#pragma once

#include "base/port/Core.h"
#include "base/types/Fields.h"

#include <algorithm>
#include <cstdint>

namespace tarvex {

/// Four components of 0 to 1, as the drawing layer takes them.
struct ColorF {
    float r = 0, g = 0, b = 0, a = 0;

    friend constexpr bool operator==(const ColorF&, const ColorF&) noexcept = default;
};

/// A colour in one ARGB number: alpha in the top byte, then red, green and blue.
class Color {
  public:
    constexpr Color() noexcept = default;
    constexpr Color(int argb) noexcept : color_(argb) {}
    constexpr Color(std::uint32_t argb) noexcept : color_(static_cast<int>(argb)) {}
    /// The components are clamped to 0..255.
    constexpr Color(int r, int g, int b, int a = 255) noexcept { Set(r, g, b, a); }
    // Goes by way of Set, so components outside 0 to 1 end up at 0 or 255.
    constexpr Color(const ColorF& c) noexcept : Color(Byte(c.r), Byte(c.g), Byte(c.b), Byte(c.a)) {}

    constexpr void Set(int r, int g, int b, int a = 255) noexcept {
        // An alpha of 128 or more sets the sign bit, so such colours are negative numbers: opaque
        // red is 0xFFFF0000, or -65536.
        color_ = Clamp(a) << 24 | Clamp(r) << 16 | Clamp(g) << 8 | Clamp(b);
    }

    // Shifting a negative number brings in ones from the left; the mask removes them.
    constexpr int A() const noexcept { return color_ >> 24 & 0xFF; }
    constexpr int R() const noexcept { return color_ >> 16 & 0xFF; }
    constexpr int G() const noexcept { return color_ >> 8 & 0xFF; }
    constexpr int B() const noexcept { return color_ & 0xFF; }
    /// These store the low 8 bits without clamping.
    constexpr void SetA(int value) noexcept { SetByte(24, value); }
    constexpr void SetR(int value) noexcept { SetByte(16, value); }
    constexpr void SetG(int value) noexcept { SetByte(8, value); }
    constexpr void SetB(int value) noexcept { SetByte(0, value); }

    constexpr int GetArgb() const noexcept { return color_; }
    constexpr operator int() const noexcept { return color_; }
    constexpr ColorF GetColor() const noexcept {
        return {static_cast<float>(R()) / 255, static_cast<float>(G()) / 255, static_cast<float>(B()) / 255,
                static_cast<float>(A()) / 255};
    }
    constexpr operator ColorF() const noexcept { return GetColor(); }

    void Serialize(OutputStream& stream) const { stream.WriteNumber(color_); }
    void Deserialize(InputStream& stream) { color_ = stream.ReadNumber<int>(); }

    Text ToString() const { return Concat(u"ARGB(", A(), u",", R(), u",", G(), u",", B(), u")"); }

  private:
    static constexpr int Clamp(int value) noexcept { return std::clamp(value, 0, 255); }
    // The small addition lifts products that land just below a whole number, so that a component
    // from GetColor gives the same byte again. 0.5 makes 127.501 and so 127.
    static constexpr int Byte(float c) noexcept { return ToInt(c * 255 + 0.001f); }
    constexpr void SetByte(int shift, int value) noexcept {
        // Clears the old byte, then puts in the low 8 bits of the value: 256 stores 0, and -1
        // stores 255.
        color_ = (color_ & ~(0xFF << shift)) | (value & 0xFF) << shift;
    }

    int color_ = 0;
};

}  // namespace tarvex
