#pragma once

#include <cstdint>
#include <vector>

namespace game {

class ItemData;

/// The shop that trades one currency for another and sells items. An item is bought so many times; each
/// time gives its units.
namespace ItemShop {

/// New ones first, then by currency and price.
std::vector<ItemData*> GetOffer();
/// Something on offer is new.
bool GetMenuState();
void ClearNewMarks();

/// The two exchanges follow the economy.
int GetUnits(const ItemData& item);
/// What the player has of what it gives.
std::int64_t GetHeld(const ItemData& item);
/// As many times as there is room for; the last may give less than its units.
int GetMaxCount(const ItemData& item);
std::int64_t GetGain(const ItemData& item, int count);
std::int64_t GetCost(const ItemData& item, int count);
bool CanPay(const ItemData& item, int count);
/// The event that tells why it can't be bought, or -1.
int GetRefusal(const ItemData& item, int count);
void Buy(const ItemData& item, int count);

}  // namespace ItemShop
}  // namespace game
