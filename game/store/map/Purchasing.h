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

/// Where the goods wait that were delivered.
namespace BackRoom {

/// It has goods for a shelf that is sold out.
bool CanFill(const Building& shelf);
/// All of the shown store at once; clerks who were on their way to one find other work.
void RestockShelves();

}  // namespace BackRoom
}  // namespace game
