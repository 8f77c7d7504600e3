#pragma once

#include <cstdint>

namespace game {
class AreaData;
}

/// What a player who looks ahead can spend.
namespace game::playthrough::purse {

/// Where the store is to go once its goal is met; null in the last area.
const AreaData* NextArea();
bool IsTruckDue();
/// What the night's bills will leave: the truck, wages and upkeep.
std::int64_t FreeMoney();
/// What exceeds the reserve as well, which from autumn on holds what a move takes.
std::int64_t SpareMoney();
std::int64_t SpareIdeas();

}  // namespace game::playthrough::purse
