#pragma once

#include <cstdint>

namespace game {

class Building;

/// How much the nightly truck brings: what was sold and a little more, or what was set for each shelf.
struct PurchaseMode {
    enum : int { Auto, Manual };
};

/// A delivery at once for a shelf that has run dry, at one and a half times the price.
namespace EmergencyPurchase {

inline constexpr int kUnits = 100;

std::int64_t GetPrice(const Building& shelf);
/// The caller has seen to it that the money suffices.
void Buy(Building& shelf);

}  // namespace EmergencyPurchase
}  // namespace game
