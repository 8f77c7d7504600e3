#pragma once

#include "base/port/Core.h"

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

    constexpr MaskedBits32() noexcept = default;
    explicit MaskedBits32(Bits bits) noexcept : cell_(Hide(bits)) {}
    MaskedBits32(const MaskedBits32& other) noexcept : cell_(other.cell_.load(std::memory_order_relaxed)) {}
    MaskedBits32& operator=(const MaskedBits32& other) noexcept {
        cell_.store(other.cell_.load(std::memory_order_relaxed), std::memory_order_relaxed);
        return *this;
    }

    Bits Load() const noexcept { return Show(cell_.load(std::memory_order_relaxed)); }
    void Store(Bits bits) noexcept { cell_.store(Hide(bits), std::memory_order_relaxed); }
    template <class Change>
    Bits Update(Change change) noexcept {
        std::uint64_t cell = cell_.load(std::memory_order_relaxed);
        for (;;) {
            const Bits bits = change(Show(cell));
            if (cell_.compare_exchange_weak(cell, Hide(bits), std::memory_order_relaxed)) return bits;
        }
    }

  private:
    static Bits Show(std::uint64_t cell) noexcept { return static_cast<Bits>(cell ^ (cell >> 32)); }
    static std::uint64_t Hide(Bits bits) noexcept {
        const std::uint32_t mask = XConfig::NextMask();
        return std::uint64_t{mask} << 32 | (mask ^ bits);
    }

    std::atomic<std::uint64_t> cell_{0};
};

/// 64 bits, of which the lower half is masked. turn_ is odd while somebody writes; whoever reads meanwhile
/// tries again.
class MaskedBits64 {
  public:
    using Bits = std::uint64_t;

    constexpr MaskedBits64() noexcept = default;
    explicit MaskedBits64(Bits bits) noexcept : MaskedBits64(Hide(bits)) {}
    MaskedBits64(const MaskedBits64& other) noexcept : MaskedBits64(other.Read()) {}
    MaskedBits64& operator=(const MaskedBits64& other) noexcept {
        const Cell cell = other.Read();
        End(Begin(), cell);
        return *this;
    }

    Bits Load() const noexcept { return Show(Read()); }
    void Store(Bits bits) noexcept {
        const Cell cell = Hide(bits);
        End(Begin(), cell);
    }
    template <class Change>
    Bits Update(Change change) noexcept {
        const std::uint32_t turn = Begin();
        const Bits bits = change(Show({bits_.load(kRelaxed), mask_.load(kRelaxed)}));
        End(turn, Hide(bits));
        return bits;
    }

  private:
    struct Cell {
        Bits bits;
        std::uint32_t mask;
    };
    static constexpr auto kRelaxed = std::memory_order_relaxed;

    explicit MaskedBits64(const Cell& cell) noexcept : bits_(cell.bits), mask_(cell.mask) {}
    static Bits Show(const Cell& cell) noexcept { return cell.bits ^ cell.mask; }
    static Cell Hide(Bits bits) noexcept {
        const std::uint32_t mask = XConfig::NextMask();
        return {bits ^ mask, mask};
    }

    Cell Read() const noexcept {
        for (;;) {
            const std::uint32_t turn = turn_.load(std::memory_order_acquire);
            const Cell cell{bits_.load(std::memory_order_acquire), mask_.load(std::memory_order_acquire)};
            if (turn % 2 == 0 && turn_.load(kRelaxed) == turn) [[likely]]
                return cell;
            WaitForTurn();
        }
    }
    std::uint32_t Begin() noexcept {
        std::uint32_t turn = turn_.load(kRelaxed);
        while (turn % 2 != 0 ||
               !turn_.compare_exchange_weak(turn, turn + 1, std::memory_order_acquire, kRelaxed))
            turn = WaitForTurn();
        return turn + 2;
    }
    void End(std::uint32_t turn, const Cell& cell) noexcept {
        bits_.store(cell.bits, std::memory_order_release);
        mask_.store(cell.mask, std::memory_order_release);
        turn_.store(turn, std::memory_order_release);
    }
    std::uint32_t WaitForTurn() const noexcept;

    std::atomic<Bits> bits_{0};
    std::atomic<std::uint32_t> mask_{0};
    std::atomic<std::uint32_t> turn_{0};
};

/// A number that never stands in memory as itself: it is masked anew at every write. It converts to and from
/// its plain type and follows that type's rules. Several threads may use one number at once, and no change by
/// an operator such as += is lost.
template <class T>
class Masked {
  public:
    using Plain = T;

    constexpr Masked() noexcept = default;
    template <class N>
    requires std::is_arithmetic_v<N>
    explicit(std::floating_point<N>&& std::integral<T>) Masked(N value) noexcept
        : cell_(ToBits(Convert(value))) {}
    template <class U>
    requires(!std::same_as<T, U>) explicit(std::floating_point<U> ? std::integral<T> || sizeof(U) > sizeof(T)
                                                                  : std::integral<T> && sizeof(U) > sizeof(T))
        Masked(const Masked<U>& other) noexcept
        : Masked(Convert(other.Value())) {}

    T Value() const noexcept { return FromBits(cell_.Load()); }
    operator T() const noexcept { return Value(); }
    Text ToString() const { return ToText(Value()); }

    template <class N>
    requires(std::is_arithmetic_v<N> && (std::integral<N> || std::floating_point<T>)) Masked& operator=(
        N value) noexcept {
        cell_.Store(ToBits(Convert(value)));
        return *this;
    }

    template <class N>
    Masked& operator+=(const N& n) noexcept {
        return Change([](T a, auto b) { return a + b; }, n), *this;
    }
    template <class N>
    Masked& operator-=(const N& n) noexcept {
        return Change([](T a, auto b) { return a - b; }, n), *this;
    }
    template <class N>
    Masked& operator*=(const N& n) noexcept {
        return Change([](T a, auto b) { return a * b; }, n), *this;
    }
    /// Throws DivideByZeroException when integers are divided by zero.
    template <class N>
    Masked& operator/=(const N& n) {
        if constexpr (std::integral<T> && std::integral<decltype(Unmask(n))>) {
            const std::int64_t by = Unmask(n);
            if (by == 0) port::Divide(1, 0);
            return Change([](T a, std::int64_t b) { return port::Divide<std::int64_t>(a, b); }, by), *this;
        } else {
            return Change([](T a, auto b) { return a / b; }, n), *this;
        }
    }
    template <class N>
    Masked& operator|=(const N& n) noexcept {
        return Change([](T a, auto b) { return a | b; }, n), *this;
    }
    template <class N>
    Masked& operator&=(const N& n) noexcept {
        return Change([](T a, auto b) { return a & b; }, n), *this;
    }
    Masked& operator++() noexcept { return *this += 1; }
    Masked& operator--() noexcept { return *this -= 1; }
    T operator++(int) noexcept {
        return static_cast<T>(Change([](T a, int b) { return a + b; }, 1) - 1);
    }
    T operator--(int) noexcept {
        return static_cast<T>(Change([](T a, int b) { return a - b; }, 1) + 1);
    }

  private:
    using Cell = std::conditional_t<sizeof(T) <= 4, MaskedBits32, MaskedBits64>;
    using Bits = typename Cell::Bits;

    static Bits ToBits(T value) noexcept {
        if constexpr (std::floating_point<T>)
            return std::bit_cast<Bits>(value);
        else
            return static_cast<Bits>(value);
    }
    static T FromBits(Bits bits) noexcept {
        if constexpr (std::floating_point<T>)
            return std::bit_cast<T>(bits);
        else
            return static_cast<T>(bits);
    }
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
    template <class N>
    static auto Unmask(const N& n) noexcept {
        if constexpr (requires { typename N::Plain; })
            return n.Value();
        else
            return n;
    }
    template <class Operation, class N>
    T Change(Operation operation, const N& n) noexcept {
        const auto plain = Unmask(n);
        return FromBits(
            cell_.Update([&](Bits bits) { return ToBits(Convert(operation(FromBits(bits), plain))); }));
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
