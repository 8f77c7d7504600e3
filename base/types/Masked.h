#pragma once

#include "base/port/Core.h"
#include "base/port/Unmasked.h"

#include <atomic>
#include <bit>
#include <concepts>
#include <vector>

namespace tarvex {

/// The source of the masks, one a thread.
class XConfig {
  public:
    /// Never negative.
    static int NextInt() noexcept {
        if (state_ == 0) [[unlikely]]
            state_ = Seed();
        state_ += 0x9E3779B97F4A7C15;
        return static_cast<int>(((state_ ^ (state_ >> 32)) * 0xD6E8FEB86659FD93) >> 33);
    }
    /// No larger than NextInt's.
    static std::int64_t NextLong() noexcept { return NextInt(); }
    /// A mask that always hides something.
    static std::uint32_t NextMask() noexcept { return static_cast<std::uint32_t>(NextInt()) | 0x22; }

  private:
    static std::uint64_t Seed() noexcept;

    static inline constinit thread_local std::uint64_t state_ = 0;
};

/// Up to 32 bits and their mask in one atomic word. All zero is the number 0.
class MaskedBits32 {
  public:
    using Bits = std::uint32_t;

    Bits Load() const noexcept {
        const std::uint64_t cell = cell_.load(std::memory_order_relaxed);
        return static_cast<Bits>(cell ^ (cell >> 32));
    }
    void Store(Bits bits) noexcept {
        const std::uint32_t mask = XConfig::NextMask();
        cell_.store(std::uint64_t{mask} << 32 | (mask ^ bits), std::memory_order_relaxed);
    }

  private:
    std::atomic<std::uint64_t> cell_{0};
};

/// 64 bits and their mask. Numbers that fit into 48 bits, so nearly all, share one atomic word with a mask of
/// 16 bits, which hides their lower half. Of the others the word holds the mask alone, and far_ the bits.
class MaskedBits64 {
  public:
    using Bits = std::uint64_t;

    Bits Load() const noexcept {
        const Bits cell = cell_.load(std::memory_order_relaxed);
        return IsNear(cell) ? Near(cell) : LoadFar();
    }
    void Store(Bits bits) noexcept {
        const Bits shifted = bits + kOffset;
        if (shifted > kHighest) [[unlikely]]
            return StoreFar(bits);
        const Bits mask = XConfig::NextMask() & 0xFFFF;
        cell_.store(shifted ^ (mask | mask << 16 | mask << 48), std::memory_order_relaxed);
    }

  private:
    static constexpr Bits kHighest = (Bits{1} << 48) - 1;
    static constexpr Bits kOffset = Bits{1} << 47;  // makes negative numbers positive

    static bool IsNear(Bits cell) noexcept { return cell > kHighest; }
    static Bits Near(Bits cell) noexcept {
        const Bits mask = cell >> 48;
        return ((cell & kHighest) ^ mask ^ mask << 16) - kOffset;
    }
    Bits LoadFar() const noexcept;
    void StoreFar(Bits bits) noexcept;

    std::atomic<Bits> cell_{0};
    Bits far_ = 0;
};

/// A float becomes an integer only where that is asked for.
template <class From, class To>
inline constexpr bool kDropsFraction = std::is_floating_point_v<From> ? std::is_integral_v<To> : false;
/// The same holds for a masked number that becomes a smaller one of its kind.
template <class From, class To>
inline constexpr bool kNarrows = std::is_integral_v<From> == std::is_integral_v<To>
                                     ? sizeof(From) > sizeof(To)
                                     : kDropsFraction<From, To>;
template <class N, class T>
concept AssignableNumber = port::Arithmetic<N> && !kDropsFraction<N, T>;

/// A number that never stands in memory as itself: it is masked anew at every write. It converts to and from
/// its plain type and follows that type's rules. Several threads may use one number at once: each read gives
/// a number that was written, but += and the like are a read and a write.
template <class T>
class Masked {
  public:
    using Plain = T;

    constexpr Masked() noexcept = default;
    template <port::Arithmetic N>
    explicit(kDropsFraction<N, T>) Masked(N value) noexcept {
        Set(Convert(value));
    }
    template <class U>
    explicit(kNarrows<U, T>) Masked(const Masked<U>& other) noexcept {
        Set(Convert(other.Value()));
    }
    template <port::Enumeration E>
    Masked(E value) noexcept {
        Set(port::UnmaskAs<T>(value));
    }
    Masked(const Masked& other) noexcept { Set(other.Value()); }
    Masked& operator=(const Masked& other) noexcept { return Set(other.Value()); }
    template <AssignableNumber<T> N>
    Masked& operator=(N value) noexcept {
        return Set(Convert(value));
    }

    T Value() const noexcept {
        if constexpr (std::floating_point<T>)
            return std::bit_cast<T>(cell_.Load());
        else
            return static_cast<T>(cell_.Load());
    }
    Masked& Set(T value) noexcept {
        if constexpr (std::floating_point<T>)
            cell_.Store(std::bit_cast<Bits>(value));
        else
            cell_.Store(static_cast<Bits>(value));
        return *this;
    }
    operator T() const noexcept { return Value(); }
    Text ToString() const { return ToText(+Value()); }  // a character as its code

    template <class N>
    Masked& operator+=(const N& n) noexcept {
        return Set(Convert(Value() + port::Unmask(n)));
    }
    template <class N>
    Masked& operator-=(const N& n) noexcept {
        return Set(Convert(Value() - port::Unmask(n)));
    }
    template <class N>
    Masked& operator*=(const N& n) noexcept {
        return Set(Convert(Value() * port::Unmask(n)));
    }
    /// Throws DivideByZeroException when integers are divided by zero.
    template <class N>
    Masked& operator/=(const N& n) {
        if constexpr (std::integral<T> && std::integral<decltype(port::Unmask(n))>)
            return Set(Convert(port::Divide<std::int64_t>(Value(), port::Unmask(n))));
        else
            return Set(Convert(Value() / port::Unmask(n)));
    }
    template <class N>
    Masked& operator%=(const N& n) {
        const std::int64_t value = Value(), divisor = port::Unmask(n);
        static_assert(std::integral<T> && std::integral<port::Unmasked<N>>);
        return Set(Convert(value - port::Divide(value, divisor) * divisor));
    }
    template <class N>
    Masked& operator^=(const N& n) noexcept {
        return Set(Convert(Value() ^ port::Unmask(n)));
    }
    template <class N>
    Masked& operator|=(const N& n) noexcept {
        return Set(Convert(Value() | port::Unmask(n)));
    }
    template <class N>
    Masked& operator&=(const N& n) noexcept {
        return Set(Convert(Value() & port::Unmask(n)));
    }
    /// Joined as a text: a literal isn't taken for a pointer to count on from.
    template <std::size_t N>
    friend Text operator+(const Masked& number, const char16_t (&text)[N]) {
        return Concat(number.Value(), text);
    }
    template <std::size_t N>
    friend Text operator+(const char16_t (&text)[N], const Masked& number) {
        return Concat(text, number.Value());
    }
    Masked& operator++() noexcept { return *this += 1; }
    Masked& operator--() noexcept { return *this -= 1; }
    T operator++(int) noexcept {
        const T before = Value();
        Set(Convert(before + 1));
        return before;
    }
    T operator--(int) noexcept {
        const T before = Value();
        Set(Convert(before - 1));
        return before;
    }

  private:
    using Cell = std::conditional_t<sizeof(T) <= 4, MaskedBits32, MaskedBits64>;
    using Bits = typename Cell::Bits;

    /// A float becomes a 32-bit or 64-bit integer, truncated and saturated, before it is cut to a smaller
    /// one.
    template <class N>
    static T Convert(N value) noexcept {
        if constexpr (std::floating_point<N> && std::integral<T>)
            return static_cast<T>(
                port::Truncate<std::conditional_t<sizeof(T) <= 4, std::int32_t, std::int64_t>>(value));
        else
            return static_cast<T>(value);
    }

    Cell cell_;
};

using XByte = Masked<std::int8_t>;
using XShort = Masked<std::int16_t>;
using XInt = Masked<std::int32_t>;
using XLong = Masked<std::int64_t>;
using XFloat = Masked<float>;
using XDouble = Masked<double>;

/// The names that the services' records use.
using SecureByte = XByte;
using SecureShort = XShort;
using SecureInt = XInt;
using SecureLong = XLong;
using SecureChar = Masked<char16_t>;

/// Lists between masked and plain elements, nested ones too: `ToArray<XInt>(ints)`, `ToArray<int>(masked)`.
template <class To, class From>
auto ToArray(const std::vector<From>& list) {
    if constexpr (requires { typename From::value_type; }) {
        std::vector<decltype(ToArray<To>(From()))> lists;
        lists.reserve(list.size());
        for (const From& inner : list)
            lists.push_back(ToArray<To>(inner));
        return lists;
    } else {
        return std::vector<To>(list.begin(), list.end());
    }
}

}  // namespace tarvex

template <class T>
struct std::hash<tarvex::Masked<T>> {
    std::size_t operator()(const tarvex::Masked<T>& number) const noexcept { return std::hash<T>()(number); }
};
