/*
 * Moves copies of items between the player's stock in item_procession and the slots of customers.
 * AddItemToCustomer and RemoveItemFromCustomer change the slot, the item's list of customers, the
 * stock and the customer's bonus together, so slots shouldn't be written elsewhere. DeliverItems
 * hands out the stock through them, choosing with PickItemFor.
 */
#include "game/store/business/SampleRules.h"

#include "framework/widgets/TfUtil.h"
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/state/Helpers.h"
#include "game/store/people/HumanManager.h"

namespace game::SampleRules {
namespace {

// Returns a reference, so that callers can count the stock up and down in place.
int& HeldCopies(const ItemData& item) {
    return port::At(PlayerData::GetInstance().item_procession, item.id_);
}

/// -1 when no slot has it.
int FindSlot(const CustomerData& customer, int itemId) {
    // Searching for -1 gives the first empty slot, which DeliverItems relies on.
    const auto slot = std::ranges::find(customer.equipItemId_, itemId);
    return slot == customer.equipItemId_.end() ? -1 : static_cast<int>(slot - customer.equipItemId_.begin());
}

/// Null when the player holds none.
ItemData* PickItemFor(const CustomerData& customer) {
    constexpr int kLots = 1000;
    ItemData* best = nullptr;
    int bestLot = 2 * kLots;
    for (ItemData* item : GetAvailableItemList()) {
        // The lowest lot wins. A kind of bonus that the customer has already costs 1000 extra, so
        // a new kind with 400 beats a known one with 1000 + 20.
        const int lot = TfUtil::Random(kLots) + (HasSameTypeItem(customer, *item) ? kLots : 0);
        if (lot < bestLot) best = item, bestLot = lot;
    }
    return best;
}

}  // namespace

std::vector<ItemData*> ReceiveEarned(std::span<const int> productIds) {
    std::vector<ItemData*> items;
    for (const int productId : productIds) {
        ItemData* item =
            productId == -1 ? nullptr : Data::itemData.Find(Data::productData[productId].soldReward_);
        // Two products with the same reward yield one copy, not two.
        if (item && item->isRewardReady() && !Contains(items, item)) items.push_back(item);
    }
    for (ItemData* item : items)
        item->GetItemReward(1);
    return items;
}

std::vector<ItemData*> GetFoundItemList() {
    return RecordsOf(Data::itemData, [](const ItemData& item) -> bool {
        return item.itemType_ == ItemData::ITEMTYPE::FOR_CUSTOMER &&
               PlayerData::GetInstance().item_find.at(item.id_);
    });
}

std::vector<ItemData*> GetAvailableItemList() {
    std::vector<ItemData*> items = GetFoundItemList();
    std::erase_if(items, [](const ItemData* item) { return HeldCopies(*item) < 1; });
    return items;
}

bool IsItemInUse(const ItemData& item) {
    return HeldCopies(item) < 1 && !item.GetRegisteredCustomerIds().empty();
}

// Slot -1 gives null, so a failed FindSlot can be passed straight on.
ItemData* GetItemInSlot(const CustomerData& customer, int slot) {
    return slot == -1 ? nullptr : Data::itemData.Find(port::At(customer.equipItemId_, slot));
}

// The stock isn't checked here, so the caller must make sure that the player holds a copy, as
// DeliverItems does by picking from GetAvailableItemList.
bool AddItemToCustomer(CustomerData& customer, int slot, ItemData& item) {
    if (!item.Ch_canUse(customer.id_)) return false;
    if (const ItemData* old = GetItemInSlot(customer, slot)) {
        Trace(u"Change Item.. from ID ", old->id_, u" to ID ", item.id_);
        RemoveItemFromCustomer(customer, slot);
    }
    port::At(customer.equipItemId_, slot) = item.id_;
    item.RegistCustomerId(customer.id_);
    --HeldCopies(item);
    customer.UpdateItemBonus();
    return true;
}

bool RemoveItemFromCustomer(CustomerData& customer, int slot) {
    ItemData* item = GetItemInSlot(customer, slot);
    if (!item) return false;
    item->UnRegistCustomerId(customer.id_);
    ++HeldCopies(*item);
    customer.equipItemId_[slot] = -1;
    customer.UpdateItemBonus();
    return true;
}

bool RemoveItemFromCustomer(CustomerData& customer, const ItemData& item) {
    return RemoveItemFromCustomer(customer, FindSlot(customer, item.id_));
}

bool HasSameTypeItem(const CustomerData& customer, const ItemData& item) {
    const int kind = item.GetCustomerBonusType();
    // Kinds from MIDNIGHT_CAN_APPEAR_RATE on are taken as times of day, and the distance is the
    // zone. A rate of 90 with a bonus of 20 makes 110 and counts as taken; 80 with 20 makes 100
    // and still fits.
    if (const int zone = kind - ItemData::MIDNIGHT_CAN_APPEAR_RATE; zone >= 0) {
        const int rate = HumanManager::GetInstance().GetTimeZoneAppearRate(customer.id_, zone);
        if (rate + item.CustomerParams()[kind] > 100) return true;
    }
    for (int slot = 0; slot < customer.GetDreamProductBoughtNum(); ++slot) {
        const ItemData* held = GetItemInSlot(customer, slot);
        if (held && held->GetCustomerBonusType() == kind) return true;
    }
    return false;
}

void DeliverItems(const std::vector<CustomerData*>& customers) {
    constexpr int kPasses = 4;
    // Each pass gives a customer at most one item, so nobody gets more than four in a call. An
    // empty stock ends all passes at once, and an item that the customer can't use just costs him
    // that turn.
    for (int pass = 0; pass < kPasses; ++pass) {
        for (CustomerData* customer : customers) {
            if (customer->GetVacantItemSlotNum() < 1) continue;
            ItemData* item = PickItemFor(*customer);
            if (!item) return;
            AddItemToCustomer(*customer, FindSlot(*customer, -1), *item);
        }
    }
}

}  // namespace game::SampleRules
