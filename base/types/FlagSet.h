#pragma once

#include <concepts>

namespace tarvex {

/// The bits that one enum names, in an int that is stored as it stands. Another set's bits don't compile.
template <class Bit>
class FlagSet {
  public:
    using Plain = int;

    constexpr FlagSet() = default;
    constexpr FlagSet(Bit bit) noexcept : bits_(static_cast<int>(bit)) {}  // NOLINT
    constexpr explicit FlagSet(int bits) noexcept : bits_(bits) {}
    constexpr explicit operator int() const noexcept { return bits_; }

    /// Any of them.
    constexpr bool Has(std::same_as<Bit> auto... bits) const noexcept { return (bits_ & Mask(bits...)) != 0; }
    constexpr void Set(std::same_as<Bit> auto... bits) noexcept { bits_ |= Mask(bits...); }
    constexpr void Clear(std::same_as<Bit> auto... bits) noexcept { bits_ &= ~Mask(bits...); }
    constexpr void Put(Bit bit, bool on) noexcept { bits_ = on ? bits_ | Mask(bit) : bits_ & ~Mask(bit); }

    friend constexpr bool operator==(FlagSet, FlagSet) = default;

  private:
    static constexpr int Mask(auto... bits) noexcept { return (static_cast<int>(bits) | ...); }

    int bits_ = 0;
};

}  // namespace tarvex
