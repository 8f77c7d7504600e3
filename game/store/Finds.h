#pragma once

namespace game {

class Building;

/// What the player finds and gets. PlayerData keeps it.
namespace Finds {

// With `notice` some of them put up an information bar.
void DiscoverItem(int id, bool notice = false);
void DiscoverArea(int id, bool notice = false);
void DiscoverResidence(int id, bool notice = false);
void DiscoverLayout(int id, bool notice = false);
void DiscoverPromote(int id, bool notice = false);
void DiscoverType(int id, bool notice = false);
void DiscoverCustomerGroup(int id, bool notice = false);
void DiscoverClerk(int clerkId, bool notice = false);
void DiscoverSpRack(int id, bool notice = false);
void DiscoverCustomer(int customerId);
void DiscoverRegularReward(int id, bool notice = false);
void DiscoverProduct(int productId, int startCount = 0, bool notice = false);
void DiscoverMenu(int id, bool notice = false, bool newGame = false);
/// Amount -1: the model's starting number.
void DiscoverChipModel(int chipId, bool notice = false, int amount = -1);
void DiscoverRegiEquipment(int equipId, bool notice = false);

/// As many as one can hold.
void ReceiveItem(int itemId, int count);
void SetFlgItemStore(int itemId);
/// Offers what the rank allows.
void Ch_NewMarzelItem();
void SetFlgSpRack(int spRackId);
void AddChipModelMaxStock(int chipId, int amount = -1);
/// Held of one item; for -1 of those that fit the building; without one of a kind of items.
int GetTotalItemNum(int itemId, int itemType = -1, const Building* building = nullptr);

}  // namespace Finds
}  // namespace game
