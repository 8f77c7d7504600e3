/*
 * Does decimal arithmetic on a 64-bit count of hundredths, so that adding and comparing two such
 * numbers is exact. The operators with a FixedFloat on the left return through FromValue or each
 * other and keep the hundredths; those with a plain number on the left give that number's type.
 * The compound operators build on the first group. Text conversion lives in the .cpp file.
 */
#pragma once

#include "base/types/ValueType.h"

#include <optional>

namespace tarvex {

/// A number with exactly two decimal places, kept in hundredths. With an integer or a float on the left the
/// result is of that type, else a FixedFloat; what doesn't fit into two places is cut off.
class FixedFloat {
  public:
    constexpr FixedFloat() noexcept = default;
    // Widened before multiplying, so that a large int doesn't overflow.
    constexpr FixedFloat(std::integral auto whole) noexcept : value_(std::int64_t{whole} * 100) {}
    constexpr FixedFloat(float value) noexcept : value_(Hundredths(value)) {}
    /// The whole part and the hundredths; negative when one of them is.
    constexpr FixedFloat(int whole, int hundredths) noexcept
        : value_(Magnitude(whole) * 100 + Magnitude(hundredths) % 100) {
        // The parts are joined without signs first, so (-1, 5) is -1.05 and (0, -5) is -0.05.
        // Hundredths above 99 lose their upper digits: 150 counts as 50.
        if (whole < 0 || hundredths < 0) value_ = -value_;
    }
    // Takes the raw count: FromValue(5) is 0.05, while FixedFloat(5) is 5.00.
    static constexpr FixedFloat FromValue(std::int64_t hundredths) noexcept {
        FixedFloat number;
        number.value_ = hundredths;
        return number;
    }

    /// The number times 100.
    constexpr std::int64_t Value() const noexcept { return value_; }
    // Division cuts toward zero, so -1.05 has the integer part -1, and Decimal gives -5.
    constexpr int Integer() const noexcept { return static_cast<int>(value_ / 100); }
    /// The hundredths, with the sign of the number.
    constexpr int Decimal() const noexcept { return static_cast<int>(value_ % 100); }
    /// These keep the other part; the sign becomes that of the argument.
    constexpr void SetInteger(int whole) noexcept {
        // -1.05 with a new whole part of 3 becomes 300 + 5, or 3.05.
        const std::int64_t size = Magnitude(whole) * 100 + Magnitude(value_) % 100;
        value_ = whole < 0 ? -size : size;
    }
    constexpr void SetDecimal(int hundredths) noexcept {
        const std::int64_t size = Magnitude(value_) / 100 * 100 + Magnitude(hundredths);
        value_ = hundredths < 0 ? -size : size;
    }
    constexpr explicit operator int() const noexcept { return Integer(); }
    constexpr operator float() const noexcept { return static_cast<float>(value_) / 100; }

    /// "-0.05"
    Text ToString() const;
    /// The digits behind the point are hundredths: "1.5" is 1.05. Throws FormatException or
    /// OverflowException.
    static FixedFloat Parse(const Text& text);
    // Empty whenever Parse throws an Exception.
    static std::optional<FixedFloat> TryParse(const Text& text);

    void Serialize(OutputStream& stream) const { stream.WriteNumber(value_); }
    void Deserialize(InputStream& stream) { value_ = stream.ReadNumber<std::int64_t>(); }

    friend constexpr FixedFloat operator+(FixedFloat a, FixedFloat b) noexcept {
        return FromValue(a.value_ + b.value_);
    }
    friend constexpr FixedFloat operator-(FixedFloat a, FixedFloat b) noexcept {
        return FromValue(a.value_ - b.value_);
    }
    friend constexpr FixedFloat operator*(FixedFloat a, FixedFloat b) noexcept {
        // Two counts of hundredths multiply to ten-thousandths, hence the division. 1.50 * 0.25 is
        // 150 * 25 / 100 = 37, or 0.37.
        return FromValue(a.value_ * b.value_ / 100);
    }
    friend constexpr FixedFloat operator/(FixedFloat a, FixedFloat b) {
        // Scaled up first, or the quotient would lose its hundredths: 1.00 / 3.00 is 10000 / 300 =
        // 33, or 0.33.
        return FromValue(port::Divide(a.value_ * 100, b.value_));
    }
    constexpr FixedFloat operator-() const noexcept { return FromValue(-value_); }

    template <Number N>
    friend constexpr FixedFloat operator+(FixedFloat a, N n) noexcept {
        // For an integer Wide leads to the constructor for whole units, for a floating-point
        // number to the one that uses Hundredths.
        return a + FixedFloat(Wide(n));
    }
    template <Number N>
    friend constexpr FixedFloat operator-(FixedFloat a, N n) noexcept {
        return a - FixedFloat(Wide(n));
    }
    template <Number N>
    friend constexpr FixedFloat operator*(FixedFloat a, N n) noexcept {
        // A plain factor isn't in hundredths, so nothing has to be divided out: 1.05 * 3 is 315,
        // or 3.15. With 0.5f it is 52.5, cut to 0.52.
        if constexpr (std::integral<N>)
            return FromValue(a.value_ * n);
        else
            return FromValue(ToLong(static_cast<float>(a.value_) * static_cast<float>(n)));
    }
    template <Number N>
    friend constexpr FixedFloat operator/(FixedFloat a, N n) {
        if constexpr (std::integral<N>)
            return FromValue(port::Divide(a.value_, n));
        else
            return FromValue(ToLong(static_cast<float>(a.value_) / static_cast<float>(n)));
    }

    template <Number N>
    friend constexpr N operator+(N n, FixedFloat b) noexcept {
        // With an integer on the left only the whole part of b counts: 2 + 1.75 is 3, whereas 1.75
        // + 2 is 3.75.
        return static_cast<N>(n + b.As<N>());
    }
    template <Number N>
    friend constexpr N operator-(N n, FixedFloat b) noexcept {
        return static_cast<N>(n - b.As<N>());
    }
    template <Number N>
    friend constexpr N operator*(N n, FixedFloat b) noexcept {
        // Unlike + and -, this uses the hundredths of b and cuts only at the end: 3 * 1.75 is 3 *
        // 175 / 100 = 5.
        if constexpr (std::integral<N>)
            return static_cast<N>(n * b.value_ / 100);
        else
            return static_cast<N>(static_cast<float>(b.value_) * n / 100);
    }
    template <Number N>
    friend constexpr N operator/(N n, FixedFloat b) {
        // Here too the hundredths count: 10 / 2.50 is 1000 / 250 = 4.
        if constexpr (std::integral<N>)
            return static_cast<N>(port::Divide(std::int64_t{n} * 100, b.value_));
        else
            return static_cast<N>(n * 100 / static_cast<float>(b.value_));
    }

    template <class N>
    constexpr FixedFloat& operator+=(const N& n) noexcept {
        // The FixedFloat stands on the left, so the hundredths survive even with an integer
        // argument.
        return *this = *this + n;
    }
    template <class N>
    constexpr FixedFloat& operator-=(const N& n) noexcept {
        return *this = *this - n;
    }
    template <class N>
    constexpr FixedFloat& operator*=(const N& n) noexcept {
        return *this = *this * n;
    }
    template <class N>
    constexpr FixedFloat& operator/=(const N& n) {
        return *this = *this / n;
    }
    /// By one whole unit.
    constexpr FixedFloat& operator++() noexcept { return *this += 1; }
    constexpr FixedFloat& operator--() noexcept { return *this -= 1; }

    friend constexpr bool operator==(FixedFloat, FixedFloat) noexcept = default;
    friend constexpr auto operator<=>(FixedFloat, FixedFloat) noexcept = default;
    /// With a float in hundredths as they are, not rounded: 1.05 isn't the float 1.05.
    template <Number N>
    friend constexpr bool operator==(FixedFloat a, N n) noexcept {
        // As a float, 1.05 times 100 falls just short of 105 and is cut to 104, which is why the
        // two differ.
        if constexpr (std::integral<N>)
            return a == FixedFloat(n);
        else
            return a.value_ == ToLong(static_cast<float>(n) * 100);
    }
    // A partial ordering, as a float may be NaN, which is neither less, equal nor greater.
    template <Number N>
    friend constexpr std::partial_ordering operator<=>(FixedFloat a, N n) noexcept {
        if constexpr (std::integral<N>)
            return a <=> FixedFloat(n);
        else
            return static_cast<float>(a.value_) <=> static_cast<float>(n) * 100;
    }

  private:
    // The parameter has 64 bits, so even the lowest int can be negated.
    static constexpr std::int64_t Magnitude(std::int64_t value) noexcept {
        return value < 0 ? -value : value;
    }
    /// A float such as 1.05 lies a little below its hundredth.
    static constexpr std::int64_t Hundredths(float value) noexcept {
        // The tenth of a hundredth, added away from zero, makes up for that: 1.05f gives about
        // 105.1 and so 105. It is no rounding: 1.057 gives 105.8 and is still 105.
        return ToLong(value * 100 + (value < 0 ? -0.1f : 0.1f));
    }
    template <Number N>
    static constexpr std::conditional_t<std::integral<N>, std::int64_t, float> Wide(N n) noexcept {
        return n;
    }
    // What + and - use when the plain number is on the left: the whole part for integers, the full
    // value for floats.
    template <Number N>
    constexpr auto As() const noexcept {
        if constexpr (std::integral<N>)
            return Integer();
        else
            return static_cast<float>(*this);
    }

    std::int64_t value_ = 0;
};

}  // namespace tarvex

// Goes by the hundredths, just as == between two FixedFloats does, so equal numbers have equal
// hashes.
template <>
struct std::hash<tarvex::FixedFloat> {
    std::size_t operator()(tarvex::FixedFloat number) const noexcept {
        return std::hash<std::int64_t>()(number.Value());
    }
};
