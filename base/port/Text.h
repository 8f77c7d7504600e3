#pragma once

#include <atomic>
#include <compare>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace port {

/// Immutable, shared UTF-16 text. Copies and substrings share one buffer; a literal u"…" needs none.
/// A null text and an empty one differ, and == tells them apart. Lengths and indexes count code units,
/// comparison is by code unit.
class Text {
  public:
    constexpr Text() noexcept = default;
    constexpr Text(std::nullptr_t) noexcept {}

    /// A literal, which lives as long as the program. For a buffer of your own use the view constructor.
    template <std::size_t N>
    constexpr Text(const char16_t (&literal)[N]) noexcept
        : data_(literal), length_(static_cast<int>(N - 1)) {}
    template <std::size_t N>
    Text(char16_t (&buffer)[N]) = delete;

    explicit Text(std::u16string_view units);
    explicit Text(const std::u16string& units) : Text(std::u16string_view(units)) {}

    constexpr Text(const Text& other) noexcept
        : data_(other.data_), owner_(other.owner_), length_(other.length_) {
        if (owner_) owner_->uses.fetch_add(1, std::memory_order_relaxed);
    }
    constexpr Text(Text&& other) noexcept
        : data_(std::exchange(other.data_, nullptr)),
          owner_(std::exchange(other.owner_, nullptr)),
          length_(std::exchange(other.length_, 0)) {}
    constexpr Text& operator=(Text other) noexcept {
        std::swap(data_, other.data_);
        std::swap(owner_, other.owner_);
        std::swap(length_, other.length_);
        return *this;
    }
    constexpr ~Text() {
        if (owner_) Release();
    }

    /// Bytes that are no valid UTF-8 become U+FFFD.
    static Text FromUtf8(std::string_view bytes);
    static Text FromUtf8(const char8_t* literal) { return FromUtf8(reinterpret_cast<const char*>(literal)); }
    /// A surrogate without its partner becomes U+FFFD; a null text gives an empty string.
    std::string ToUtf8() const;

    constexpr bool IsNull() const noexcept { return data_ == nullptr; }
    /// Null or without a single unit.
    constexpr bool IsEmpty() const noexcept { return length_ == 0; }
    constexpr explicit operator bool() const noexcept { return data_ != nullptr; }
    constexpr int Length() const noexcept { return length_; }
    constexpr std::u16string_view View() const noexcept { return {data_, static_cast<std::size_t>(length_)}; }
    constexpr operator std::u16string_view() const noexcept { return View(); }
    constexpr const char16_t* begin() const noexcept { return data_; }
    constexpr const char16_t* end() const noexcept { return data_ + length_; }

    /// Throws IndexOutOfRangeException outside the text.
    char16_t operator[](int index) const;

    /// [begin, end); throws ArgumentOutOfRangeException unless 0 <= begin <= end <= Length().
    Text Substring(int begin, int end) const;
    Text Substring(int begin) const { return Substring(begin, length_); }

    int IndexOf(std::u16string_view part, int from = 0) const noexcept;
    int IndexOf(char16_t unit, int from = 0) const noexcept {
        return IndexOf(std::u16string_view(&unit, 1), from);
    }
    int LastIndexOf(std::u16string_view part) const noexcept;
    int LastIndexOf(char16_t unit) const noexcept { return LastIndexOf(std::u16string_view(&unit, 1)); }
    /// The first of any of the units, or -1.
    int IndexOfAny(std::u16string_view units, int from = 0) const noexcept;
    /// The last one at or before `from`, or -1.
    int LastIndexOfAny(std::u16string_view units, int from = INT32_MAX) const noexcept;
    bool Contains(std::u16string_view part) const noexcept { return IndexOf(part) >= 0; }
    bool StartsWith(std::u16string_view part) const noexcept { return View().starts_with(part); }
    bool EndsWith(std::u16string_view part) const noexcept { return View().ends_with(part); }

    /// Unchanged when `with` is a null text.
    Text Replace(std::u16string_view what, std::u16string_view with) const;
    /// These two throw as Substring does.
    Text Insert(int index, std::u16string_view part) const;
    Text Remove(int begin, int count) const;
    Text Remove(int begin) const { return Substring(0, begin); }
    /// Filled up to a length.
    Text PadLeft(int length, char16_t padding = u' ') const;
    Text PadRight(int length, char16_t padding = u' ') const;
    /// Without these units at the ends; without white space (Unicode blanks included) when none are given.
    Text Trim(std::u16string_view units = {}) const { return TrimStart(units).TrimEnd(units); }
    Text TrimStart(std::u16string_view units = {}) const;
    Text TrimEnd(std::u16string_view units = {}) const;
    /// The parts between the separators; always at least one.
    std::vector<Text> Split(std::u16string_view separator) const;
    /// Invariant case mapping of Latin, Greek and Cyrillic letters.
    Text ToLower() const;
    Text ToUpper() const;

    friend bool operator==(const Text& a, const Text& b) noexcept {
        return a.IsNull() == b.IsNull() &&
               (a.data_ == b.data_ ? a.length_ == b.length_ : a.View() == b.View());
    }
    friend constexpr bool operator==(const Text& a, std::nullptr_t) noexcept { return a.IsNull(); }
    /// Null sorts before empty.
    friend std::strong_ordering operator<=>(const Text& a, const Text& b) noexcept {
        if (a.IsNull() != b.IsNull())
            return a.IsNull() ? std::strong_ordering::less : std::strong_ordering::greater;
        return a.View() <=> b.View();
    }

  private:
    struct Buffer {
        std::atomic<int> uses;
    };
    friend class TextBuilder;
    static Text Allocate(std::size_t length, char16_t*& units);
    void Release() noexcept;

    const char16_t* data_ = nullptr;
    Buffer* owner_ = nullptr;
    int length_ = 0;
};

template <std::size_t N>
bool operator==(const Text& a, const char16_t (&literal)[N]) noexcept {
    return !a.IsNull() && a.View() == std::u16string_view(literal, N - 1);
}

/// Values as the game writes them: "True"/"False", floats with up to 7 significant digits, doubles with 15.
Text ToText(std::int64_t value);
Text ToText(std::uint64_t value);
Text ToText(float value);
Text ToText(double value);
Text ToText(bool value);
inline Text ToText(char16_t value) {
    return Text(std::u16string_view(&value, 1));
}
inline const Text& ToText(const Text& value) {
    return value;
}
template <std::integral T>
Text ToText(T value) {
    if constexpr (std::signed_integral<T>)
        return ToText(static_cast<std::int64_t>(value));
    else
        return ToText(static_cast<std::uint64_t>(value));
}

/// Collects a text piece by piece. A null text adds nothing.
class TextBuilder {
  public:
    TextBuilder& Add(std::u16string_view part) {
        units_.append(part);
        return *this;
    }
    template <std::size_t N>
    TextBuilder& Add(const char16_t (&literal)[N]) {
        return Add(std::u16string_view(literal, N - 1));
    }
    TextBuilder& Add(const Text& part) { return Add(part.View()); }
    TextBuilder& Add(char16_t unit) {
        units_.push_back(unit);
        return *this;
    }
    template <class T>
    requires(std::is_arithmetic_v<T> && !std::same_as<T, char16_t>) TextBuilder& Add(T value) {
        return Add(ToText(value));
    }
    template <class T>
    requires requires(const T& value) { Text(value.ToString()); }
    TextBuilder& Add(const T& value) { return Add(value.ToString()); }

    int Length() const noexcept { return static_cast<int>(units_.size()); }
    std::u16string& Units() noexcept { return units_; }
    void Clear() noexcept { units_.clear(); }
    Text Build() const { return Text(std::u16string_view(units_)); }

  private:
    std::u16string units_;
};

/// One text of all the parts: texts, literals, units and numbers.
template <class... Parts>
Text Concat(const Parts&... parts) {
    TextBuilder all;
    (all.Add(parts), ...);
    return all.Build();
}
inline Text operator+(const Text& a, const Text& b) {
    return Concat(a, b);
}

}  // namespace port

template <>
struct std::hash<port::Text> {
    std::size_t operator()(const port::Text& text) const noexcept {
        return std::hash<std::u16string_view>()(text.View());
    }
};
