#pragma once

#include "base/port/Core.h"
#include "base/types/Masked.h"

#include <concepts>
#include <cstdint>
#include <string_view>
#include <variant>

namespace tarvex::framework {

struct Contents;

/// What a formula computes with. The default is false. Operators and conversions that make no sense throw,
/// with the values in the message.
class FormulaValue {
  public:
    enum class Type : std::uint8_t { Boolean, Integer, Single, String, Contents };

    FormulaValue() noexcept = default;
    template <std::same_as<bool> Bool>  // no pointers
    FormulaValue(Bool value) noexcept : value_(value) {}
    template <std::integral N>
    requires(!std::same_as<N, bool>) FormulaValue(N value)
    noexcept : value_(static_cast<std::int64_t>(value)) {}
    template <std::integral N>
    FormulaValue(const Masked<N>& value) noexcept : FormulaValue(value.Value()) {}
    FormulaValue(float value) noexcept : value_(value) {}
    FormulaValue(Text value) noexcept : value_(std::move(value)) {}
    template <std::size_t N>
    FormulaValue(const char16_t (&literal)[N]) noexcept : value_(Text(literal)) {}
    /// Not evaluated yet.
    FormulaValue(Ref<const Contents> element) noexcept : value_(std::move(element)) {}

    Type Kind() const noexcept { return static_cast<Type>(value_.index()); }
    /// Null for an evaluated value.
    const Contents* Element() const noexcept {
        const auto* element = std::get_if<Ref<const Contents>>(&value_);
        return element ? element->Get() : nullptr;
    }

    bool ToBoolean() const;
    int ToInt() const;
    std::int64_t ToLong() const;
    float ToFloat() const;
    Text ToString() const;
    explicit operator bool() const { return ToBoolean(); }

    // A text compares by its text with anything on its right; on the right of a number it is always
    // different.
    friend bool operator==(const FormulaValue& a, const FormulaValue& b);
    friend bool operator>(const FormulaValue& a, const FormulaValue& b);
    friend bool operator<(const FormulaValue& a, const FormulaValue& b);
    friend bool operator>=(const FormulaValue& a, const FormulaValue& b) { return a > b || a == b; }
    friend bool operator<=(const FormulaValue& a, const FormulaValue& b) { return a < b || a == b; }

    // Integers wrap. + also joins texts.
    friend FormulaValue operator+(const FormulaValue& a, const FormulaValue& b);
    friend FormulaValue operator-(const FormulaValue& a, const FormulaValue& b);
    friend FormulaValue operator*(const FormulaValue& a, const FormulaValue& b);
    friend FormulaValue operator/(const FormulaValue& a, const FormulaValue& b);
    friend FormulaValue operator%(const FormulaValue& a, const FormulaValue& b);

  private:
    template <class T>
    T To(std::u16string_view type) const;

    std::variant<bool, std::int64_t, float, Text, Ref<const Contents>> value_;  // in the order of Type
};

}  // namespace tarvex::framework
