#pragma once

#include "base/types/Masked.h"

#include <string>

namespace tarvex {

/// A text whose characters never stand in memory as themselves. Like Text it may be null. It converts to and
/// from Text; search, cut and compare its plain Value().
class XString {
  public:
    using Plain = Text;

    XString() noexcept = default;
    template <std::convertible_to<Text> T>
    requires(!std::same_as<std::remove_cvref_t<T>, XString>) XString(T&& text) { Set(std::forward<T>(text)); }

    Text Value() const;
    operator Text() const { return Value(); }
    Text ToString() const { return Value(); }

    bool IsNull() const noexcept { return mask_ == 0; }
    explicit operator bool() const noexcept { return !IsNull(); }
    int Length() const noexcept { return static_cast<int>(value_.size()); }
    /// Unmasks this unit only; throws IndexOutOfRangeException outside the text.
    char16_t CharAt(int index) const { return static_cast<char16_t>(port::At(value_, index) ^ mask_); }
    char16_t operator[](int index) const { return CharAt(index); }

    template <std::convertible_to<Text> T>
    friend bool operator==(const XString& a, const T& b) {
        return a.Value() == Text(b);
    }

  private:
    void Set(const Text& text);

    std::u16string value_;
    char16_t mask_ = 0;  // 0 for a null text
};

using SecureString = XString;

}  // namespace tarvex

template <>
struct std::hash<tarvex::XString> {
    std::size_t operator()(const tarvex::XString& text) const { return std::hash<port::Text>()(text); }
};
