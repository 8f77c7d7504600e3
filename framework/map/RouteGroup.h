#pragma once

#include "base/port/Core.h"
#include "framework/map/PassGroups.h"

#include <cstdint>
#include <span>

namespace tarvex::framework {

/// The route groups that somebody belongs to: bit g for the group g.
class RouteGroup {
  public:
    constexpr RouteGroup() noexcept = default;
    constexpr explicit RouteGroup(std::span<const int> groups) noexcept { Add(groups); }
    constexpr RouteGroup(std::initializer_list<int> groups) noexcept { Add({groups.begin(), groups.size()}); }
    /// The first eight groups.
    static constexpr RouteGroup Everyone() noexcept { return {-1}; }

    /// -1 makes it Everyone and ends the list.
    constexpr void Add(std::span<const int> groups) noexcept {
        for (int group : groups) {
            if (group == -1) {
                group_ = 255;
                return;
            }
            group_ |= 1u << (group & 31);
        }
    }
    constexpr void Remove(std::span<const int> groups) noexcept { group_ &= ~PassGroups(groups).Bits(); }

    constexpr bool Contains(int group) const noexcept { return group == -1 || (group_ >> (group & 31) & 1); }
    /// Whether one of them is let through.
    constexpr bool Contains(const PassGroups& groups) const noexcept {
        return groups.IsEmpty() || (group_ & groups.Bits()) != 0;
    }
    constexpr bool Empty() const noexcept { return group_ == 0; }

    /// As it is saved.
    constexpr int ToInt() const noexcept { return static_cast<int>(group_); }
    static constexpr RouteGroup FromInt(int value) noexcept {
        RouteGroup group;
        group.group_ = static_cast<std::uint32_t>(value);
        return group;
    }
    /// "0,3"
    Text ToString() const;
    friend constexpr bool operator==(const RouteGroup&, const RouteGroup&) noexcept = default;

  private:
    std::uint32_t group_ = 0;
};

}  // namespace tarvex::framework
