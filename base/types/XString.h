/*
 * Keeps texts and byte arrays XORed with a mask drawn at construction and unmasks them into copies
 * on demand. MaskedUnits holds the units and the mask; the classes built on it add conversions and
 * operators that work on the plain copies. A mask of 0 means null, which tells it from empty. Two
 * equal values may have different masks, so masked units must not be compared or hashed directly.
 */
#pragma once

#include "base/port/Bytes.h"
#include "base/port/strings/JString.h"
#include "base/types/Masked.h"

#include <algorithm>
#include <span>
#include <vector>

namespace tarvex {

/// Characters or bytes that never stand in memory as themselves. Null differs from empty.
template <class Unit>
class MaskedUnits {
  public:
    MaskedUnits() noexcept = default;
    explicit MaskedUnits(std::span<const Unit> plain)
        : units_(plain.begin(), plain.end()), mask_(static_cast<Unit>(XConfig::NextMask())) {
        Turn(units_);
    }

    bool IsNull() const noexcept { return mask_ == 0; }
    explicit operator bool() const noexcept { return !IsNull(); }
    int Length() const noexcept { return static_cast<int>(units_.size()); }
    /// Unmasks this unit only; throws IndexOutOfRangeException outside.
    Unit operator[](int index) const { return Generate(port::At(units_, index)); }
    /// Masks a unit, or unmasks it.
    Unit Generate(Unit unit) const noexcept { return static_cast<Unit>(unit ^ mask_); }

  protected:
    std::vector<Unit> PlainUnits() const {
        std::vector<Unit> plain = units_;
        Turn(plain);
        return plain;
    }

  private:
    // XOR with one mask undoes itself, so this both masks and unmasks: 0x41 under the mask 0x23
    // becomes 0x62, and 0x62 becomes 0x41 again.
    void Turn(std::vector<Unit>& units) const noexcept {
        for (Unit& unit : units)
            unit = Generate(unit);
    }

    std::vector<Unit> units_;
    Unit mask_ = 0;  // never 0 unless null
};

// Keeps XString itself out of the converting constructor, which would otherwise beat the copy
// constructor for a non-const XString and go through a plain Text.
template <class T, class Self>
concept TextOtherThan = !std::same_as<std::remove_cvref_t<T>, Self> && std::convertible_to<T, Text>;

/// A masked text, at first null. It converts to and from Text; search, cut and compare its plain Value().
class XString : public MaskedUnits<char16_t> {
  public:
    using Plain = Text;

    XString() noexcept = default;
    template <TextOtherThan<XString> T>
    XString(T&& text) : XString(Text(std::forward<T>(text)), 0) {}

    Text Value() const {
        const std::vector<char16_t> plain = PlainUnits();
        return IsNull() ? Text() : Text(std::u16string_view(plain.data(), plain.size()));
    }
    operator Text() const { return Value(); }
    Text ToString() const { return Value(); }

    template <std::convertible_to<Text> T>
    friend bool operator==(const XString& a, const T& b) {
        return a.Value() == Text(b);
    }
    friend Text operator+(const XString& a, const XString& b) { return a.Value() + b.Value(); }
    friend Text operator+(const XString& a, const Text& b) { return a.Value() + b; }
    friend Text operator+(const Text& a, const XString& b) { return a + b.Value(); }
    template <std::size_t N>
    friend Text operator+(const XString& a, const char16_t (&b)[N]) {
        return Concat(a.Value(), b);
    }
    template <std::size_t N>
    friend Text operator+(const char16_t (&a)[N], const XString& b) {
        return Concat(a, b.Value());
    }

  private:
    // The unused int sets this apart from the public template, which hands its Text over to it. A
    // null text takes no mask and so stays null.
    XString(const Text& text, int) : MaskedUnits(text ? MaskedUnits(std::span(text)) : MaskedUnits()) {}
};

/// The same, but it starts as the empty text.
class SecureString : public XString {
  public:
    using XString::XString;
    SecureString() : XString(u"") {}
    SecureString(XString text) noexcept : XString(std::move(text)) {}

    bool RegionMatches(bool ignoreCase, int offset, const Text& other, int otherOffset, int length) const {
        return StringEx::RegionMatches(Value(), ignoreCase, offset, other, otherOffset, length);
    }

    // Fits two SecureStrings exactly. The template of XString would fit one side better and its
    // reversed form the other, which is ambiguous.
    template <std::same_as<SecureString> T>
    friend bool operator==(const T& a, const T& b) {
        return a.Value() == b.Value();
    }
};

/// Masked bytes, at first empty.
class SecureByteArray : public MaskedUnits<std::uint8_t> {
  public:
    // Draws a mask even for no bytes, which makes it empty; the nullptr constructor below leaves
    // the mask at 0.
    SecureByteArray() : MaskedUnits(ByteView()) {}
    SecureByteArray(std::nullptr_t) noexcept {}
    SecureByteArray(ByteView plain) : MaskedUnits(plain) {}
    SecureByteArray(const Bytes& plain) : MaskedUnits(ByteView(plain)) {}

    Bytes ToArray() const { return PlainUnits(); }
    operator Bytes() const { return ToArray(); }

    friend bool operator==(const SecureByteArray& a, const SecureByteArray& b) {
        // ToArray gives no bytes for null and for empty alike, so the null state is compared too.
        return a.IsNull() == b.IsNull() && a.ToArray() == b.ToArray();
    }
};

}  // namespace tarvex

template <>
struct std::hash<tarvex::XString> {
    // Converts to plain Text first, so equal texts under different masks get equal hashes.
    std::size_t operator()(const tarvex::XString& text) const { return std::hash<port::Text>()(text); }
};
template <>
struct std::hash<tarvex::SecureString> : std::hash<tarvex::XString> {};
