/*
 * Records what the player has found in the flag lists of PlayerData and starts what follows from a
 * find: new marks, first stock, information bars. The functions go through MarkFound, whose answer
 * lets some of them act on the first find only, while others ignore it and repeat their effects at
 * each call. Finds can lead to further finds, as a shelf opens the product types that it sells.
 * The last functions change or sum what is held, and rely on the same flags.
 */
#include "game/store/Finds.h"

#include "base/text/Language.h"
#include "game/data/Data.h"
#include "game/shell/GamePad.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Screens.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/Shorthand.h"
#include "game/store/business/CompetitionManager.h"
#include "game/store/goals/AchievementManager.h"

namespace game {
namespace {

/// True when it wasn't found before. Ids come from scripts, so they are checked.
bool MarkFound(std::vector<bool>& flags, int id) {
    // An element of vector<bool> is reached through a proxy, and `auto` keeps that link to the
    // list. With `bool` the assignment below would change only a copy.
    auto found = port::At(flags, id);
    const bool isNew = !found;
    found = true;
    return isNew;
}

}  // namespace

void Finds::DiscoverItem(int id, bool /*notice*/) {
    MarkFound(Player().item_find, id);
}

void Finds::DiscoverArea(int id, bool /*notice*/) {
    MarkFound(Player().area_find, id);
}

void Finds::DiscoverResidence(int id, bool /*notice*/) {
    MarkFound(Player().residence_find, id);
}

void Finds::DiscoverLayout(int id, bool /*notice*/) {
    MarkFound(Player().layout_find_, id);
}

void Finds::DiscoverPromote(int id, bool /*notice*/) {
    MarkFound(Player().pr_find_, id);
    // Find may give null for an id without a row, so the flag is set even where there is no
    // promotion to mark.
    if (PromoteData* promotion = Data::promoteData.Find(id)) promotion->SetNew(true);
}

void Finds::DiscoverType(int id, bool notice) {
    MarkFound(Player().type_find_, id);
    Data::typeData[id].SetNew(true);
    if (notice) MainScreen::ShowInfo(PopupData::NEW_TYPE, Data::typeData[id].name_);
}

void Finds::DiscoverCustomerGroup(int id, bool notice) {
    MarkFound(Player().customerGroup_find_, id);
    if (!notice) return;
    // A group is announced by the nickname of the customer that its row points to.
    const CustomerData& leader = Data::customerData[Data::customerGroupData[id].customer_];
    MainScreen::ShowInfo(PopupData::NEW_GROUP, Language::LT(leader.nickName_));
}

void Finds::DiscoverClerk(int clerkId, bool notice) {
    MarkFound(Player().clerk_find, clerkId);
    if (notice) MainScreen::ShowInfo(PopupData::NEW_CLERK, Language::LT(Data::clerkData[clerkId].nickName_));
}

void Finds::DiscoverSpRack(int id, bool notice) {
    MarkFound(Player().spRack_find, id);
    if (notice) MainScreen::ShowInfo(PopupData::SP_RACK, Data::spRackData[id].name_);
}

void Finds::DiscoverCustomer(int customerId) {
    MarkFound(Player().customer_find, customerId);
    CustomerData& customer = Data::customerData[customerId];
    customer.SetMonthlyCustomerComeLeft();
    customer.SetFlag2(CustomerData::FLAG2_NEW);
}

void Finds::DiscoverRegularReward(int id, bool /*notice*/) {
    MarkFound(Player().regularReward_find_, id);
    RegularRewardData& reward = Data::regularRewardData[id];
    // Not tied to the first find: a repeated call fills the number left up again.
    reward.availableNumLeft_ = reward.availableNum_;
}

void Finds::DiscoverProduct(int productId, int /*startCount*/, bool /*notice*/) {
    // Only the first find sets the marks, so a product that is found again doesn't turn new once
    // more.
    if (MarkFound(Player().product_find, productId))
        Data::productData[productId].SetFlag2(ProductData::FLAG2_NEW_PRODUCT |
                                              ProductData::FLAG2_NEW_TYPE_LVUP);
}

void Finds::DiscoverMenu(int id, bool notice, bool newGame) {
    PlayerData& player = Player();
    // All that follows happens once for each entry. Info and system entries are found too, but get
    // neither a mark nor a bar.
    if (!MarkFound(player.menu_find, id)) return;
    const MenuData& entry = Data::menuData[id];
    if (entry.category_ == MenuData::CATEGORY_INFO || entry.category_ == MenuData::CATEGORY_SYSTEM) return;
    // The remainder is taken before the shift: id 35 sets bit 3.
    player.flg_newMark |= 1 << id % 32;
    Trace(u"Show New mark ", id);
    // The first action entry also brings the action menu itself. MarkFound stands before the test
    // of newGame, so that menu is found in a new game too, only without its mark.
    if (entry.category_ == MenuData::CATEGORY_ACTION && MarkFound(player.menu_find, MenuData::ACTION) &&
        !newGame)
        player.flg_newMark |= 1 << MenuData::ACTION;
    if (id == MenuData::ACHIEVEMENT) AchievementManager::GetInstance().CheckNewAchievement(true);
    if (notice) {
        MainScreen::ShowInfo(PopupData::NEW_MENU, entry.titleName_);
        if (id == MenuData::ALLIANCE) player.flg_game.Set(PlayerData::GAME_CAN_NEGOTIATE_ALLIANCE);
        if (id == MenuData::MARZEL) screens::Open(screens::MarzelItem{});
    }
    GamePad::UpdateMenuNew();
    if (id == MenuData::CONPE) CompetitionManager::GetInstance().CheckNewCompetition();
}

void Finds::DiscoverChipModel(int chipId, bool /*notice*/, int amount) {
    PlayerData& player = Player();
    ChipModel& model = Data::chipModel[chipId];
    // A second find adds no stock. More of a known model comes through AddChipModelMaxStock.
    if (!MarkFound(player.chipModel_find, chipId)) return Trace(u"chipId ", chipId, u" is already found");
    player.chipModel_stock[chipId] += amount == -1 ? model.init_buildable_num_ : amount;
    model.new_ = true;
    // Only shelves open product types; other models are done here.
    if (model.type_ != ChipModel::TYPE_SHELF) return;
    for (const int type : model.SellTypes()) {
        if (MarkFound(player.shelfType_find, type))
            Trace(u"[DiscoverChipModel] Sell product type ", Data::typeData[type].name_, u" unlock ");
    }
}

void Finds::DiscoverRegiEquipment(int equipId, bool /*notice*/) {
    PlayerData& player = Player();
    if (!MarkFound(player.regi_equip_find, equipId))
        return Trace(u"equip Id  ", equipId, u" is already found");
    const RegiEquipmentData& equipment = Data::regiEquipmentData[equipId];
    // Each list of the player gets the starting value at this equipment's index, replacing what
    // stood there.
    for (std::vector<int>& held : player.regi_equip_process)
        held[equipId] = equipment.initProcess_;
    // Only equipment for exactly one product type opens that type; -1 in its first place stands
    // for no type.
    if (equipment.sellProductTypeNum_ != 1) return;
    const int type = port::At(equipment.sellProductType_, 0);
    if (type != -1 && MarkFound(player.shelfType_find, type))
        Trace(u"[DiscoverRegiEquipment] Sell product type ", Data::typeData[type].name_, u" unlock ");
}

// --- What is held ------------------------------------------------------------------------------------------

void Finds::ReceiveItem(int itemId, int count) {
    // Comes first because it checks the id, which the next line uses as a plain index.
    DiscoverItem(itemId);
    int& held = Player().item_procession[itemId];
    // The sum saturates before it is clamped, as a wrapped sum would land at the wrong end. A
    // negative count takes away, but not below none: 5 held and -8 give 0.
    held = std::clamp(port::SaturatingAdd(held, count), 0, ItemData::MAX_PROCESSION);
}

void Finds::SetFlgItemStore(int itemId) {
    MarkFound(Player().item_store, itemId);
    Data::itemData[itemId].SetFlag2(ItemData::FLAG2_NEW_MARZEL);
}

void Finds::Ch_NewMarzelItem() {
    for (const ItemData& item : Data::itemData) {
        // Both constants are markers and not ranks, so they must be kept out of the comparison
        // with the rank.
        const bool byRank =
            item.requireRank_ != ItemData::STORE_NONE && item.requireRank_ != ItemData::STORE_UNLOCK_FIRST;
        // Items already in the store are skipped, or each call would mark them as new again.
        if (!Player().item_store[item.id_] && byRank && S::Rank() >= item.requireRank_)
            SetFlgItemStore(item.id_);
    }
}

void Finds::SetFlgSpRack(int spRackId) {
    MarkFound(Player().spRack_store, spRackId);
}

void Finds::AddChipModelMaxStock(int chipId, int amount) {
    // For a model not yet found, -1 is passed on and means its starting number. For a known one it
    // means one more.
    if (!port::At(Player().chipModel_find, chipId)) return DiscoverChipModel(chipId, false, amount);
    int& held = Player().chipModel_stock[chipId];
    // The unlimited stock is a marker value; adding to it would turn it into an ordinary number.
    if (held == ChipModel::BULID_UNLIMIT) return Trace(u"This chip stock is unlimit ");
    Accumulate(held, amount == -1 ? 1 : amount);
    const ChipModel& model = Data::chipModel[chipId];
    // Facilities may go beyond the model's maximum, other types are cut to it.
    if (model.type_ != ChipModel::TYPE_FACILITY) held = std::min(held, model.max_buildable_num_);
}

int Finds::GetTotalItemNum(int itemId, int itemType, const Building* building) {
    PlayerData& player = Player();
    using Kind = ItemData::ITEMTYPE;
    // The arguments rank in this order: an item id decides alone, then a building, which implies
    // items for products, and only then itemType.
    if (itemId != -1) return port::At(player.item_procession, itemId);
    const int kind = building ? Kind::FOR_PRODUCT : itemType;
    // Other kinds give 0, and so does the default -1 when there is no building.
    if (kind != Kind::FOR_PRODUCT && kind != Kind::FOR_CUSTOMER) return 0;
    int total = 0;
    for (const ItemData& item : Data::itemData) {
        if (player.item_find[item.id_] && item.itemType_ == kind &&
            (!building || building->CanApplyItem(item)))
            total += player.item_procession[item.id_];
    }
    return total;
}

}  // namespace game
