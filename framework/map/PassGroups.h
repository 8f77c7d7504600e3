#pragma once

#include "base/port/Core.h"

#include <cstdint>
#include <initializer_list>
#include <span>

namespace tarvex::framework {

/// The route groups that a step, a cell or a model lets through. Without any it lets everybody through.
class PassGroups {
  public:
    constexpr PassGroups() noexcept = default;
    constexpr PassGroups(std::span<const int> groups) noexcept {
        for (int group : groups)
            bits_ |= 1u << (group & 31);
    }
    constexpr PassGroups(std::initializer_list<int> groups) noexcept
        : PassGroups(std::span(groups.begin(), groups.size())) {}

    constexpr bool IsEmpty() const noexcept { return bits_ == 0; }
    constexpr std::uint32_t Bits() const noexcept { return bits_; }
    friend constexpr bool operator==(const PassGroups&, const PassGroups&) noexcept = default;

  private:
    std::uint32_t bits_ = 0;
};

}  // namespace tarvex::framework
