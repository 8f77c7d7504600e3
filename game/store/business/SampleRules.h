#pragma once

#include <span>
#include <vector>

namespace game {
class CustomerData;
class ItemData;
}  // namespace game

/// How samples come to the player and pass between him and the customers' slots. No copy is ever made or lost
/// on the way.
namespace game::SampleRules {

/// The player gets one of each that the sales of these products, or -1, have earned.
std::vector<ItemData*> ReceiveEarned(std::span<const int> productIds);

/// Those that the player has found, in the table's order.
std::vector<ItemData*> GetFoundItemList();
/// Those of them that the player holds.
std::vector<ItemData*> GetAvailableItemList();
/// The player has no copy left, and customers have some.
bool IsItemInUse(const ItemData& item);
/// Null for an empty slot.
ItemData* GetItemInSlot(const CustomerData& customer, int slot);

/// What was in the slot goes back to the player. False, and nothing happens, unless ItemData::Ch_canUse.
bool AddItemToCustomer(CustomerData& customer, int slot, ItemData& item);
/// Back to the player. False when there was nothing to take.
bool RemoveItemFromCustomer(CustomerData& customer, int slot);
bool RemoveItemFromCustomer(CustomerData& customer, const ItemData& item);

/// The customer has its kind of bonus already, or it would take a time of day beyond 100 percent.
bool HasSameTypeItem(const CustomerData& customer, const ItemData& item);
/// Fills their free slots, one each in turn, by chance but with new kinds of bonus first.
void DeliverItems(const std::vector<CustomerData*>& customers);

}  // namespace game::SampleRules
