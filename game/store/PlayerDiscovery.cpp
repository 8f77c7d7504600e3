// What the player has found and holds.

#include "base/text/Language.h"
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/shell/GamePad.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Screens.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/business/CompetitionManager.h"
#include "game/store/business/PeddlerManager.h"
#include "game/store/goals/AchievementManager.h"
#include "game/store/map/MapManager.h"

#include <cmath>

namespace game {
namespace {

/// True when it wasn't found before. Ids come from scripts, so they are checked.
bool MarkFound(std::vector<bool>& flags, int id) {
    // Refers to the flag itself, so the old state must be copied before the write. Read
    // afterwards, nothing would ever be new.
    auto found = port::At(flags, id);
    const bool isNew = !found;
    found = true;
    return isNew;
}

/// The product types that a model sells.
std::span<const int> SellTypesOf(const ChipModel& model) {
    // The stored count is held to the size of the array: a negative one gives an empty span, one
    // that is too large gives the whole array.
    return std::span(model.sellProductType_)
        .first(std::clamp<int>(model.sellTypeNum_, 0, std::ssize(model.sellProductType_)));
}

// Applies a percentage to an item's reward and rounds to a whole number. In the default rounding
// mode halves go to the even neighbour: 25 at 130 percent is 3250 hundredths, or 32.5, and gives
// 32, while 25 at 150 percent is 37.5 and gives 38.
int TradeAtGrade(int itemId, int percent) {
    // Widened before the multiplication, since the product could overflow an int.
    const std::int64_t hundredths = std::int64_t{Data::itemData[itemId].reward_num_} * percent;
    return ToInt(std::nearbyint(static_cast<float>(hundredths) / 100));
}

}  // namespace

// --- Finds -------------------------------------------------------------------------------------------------

void PlayerData::DiscoverItem(int id, bool /*notice*/) {
    MarkFound(item_find, id);
}

void PlayerData::DiscoverArea(int id, bool /*notice*/) {
    MarkFound(area_find, id);
}

void PlayerData::DiscoverResidence(int id, bool /*notice*/) {
    MarkFound(residence_find, id);
}

void PlayerData::DiscoverLayout(int id, bool /*notice*/) {
    MarkFound(layout_find_, id);
}

void PlayerData::DiscoverPromote(int id, bool /*notice*/) {
    MarkFound(pr_find_, id);
    // The new mark is set again on a repeated call too, but only if the table has a row for the
    // id.
    if (PromoteData* promotion = Data::promoteData.Find(id)) promotion->SetNew(true);
}

void PlayerData::DiscoverType(int id, bool notice) {
    MarkFound(type_find_, id);
    // Neither the new mark nor the popup asks whether the type was found before, so a second call
    // shows both again.
    Data::typeData[id].SetNew(true);
    if (notice) MainScreen::ShowInfo(PopupData::NEW_TYPE, Data::typeData[id].name_);
}

void PlayerData::DiscoverCustomerGroup(int id, bool notice) {
    MarkFound(customerGroup_find_, id);
    if (!notice) return;
    // A group is announced under the nickname of the customer its row points to.
    const CustomerData& leader = Data::customerData[Data::customerGroupData[id].customer_];
    MainScreen::ShowInfo(PopupData::NEW_GROUP, Language::LT(leader.nickName_));
}

void PlayerData::DiscoverClerk(int clerkId, bool notice) {
    MarkFound(clerk_find, clerkId);
    if (notice) MainScreen::ShowInfo(PopupData::NEW_CLERK, Language::LT(Data::clerkData[clerkId].nickName_));
}

void PlayerData::DiscoverSpRack(int id, bool notice) {
    MarkFound(spRack_find, id);
    if (notice) MainScreen::ShowInfo(PopupData::SP_RACK, Data::spRackData[id].name_);
}

void PlayerData::DiscoverCustomer(int customerId) {
    MarkFound(customer_find, customerId);
    CustomerData& customer = Data::customerData[customerId];
    // Runs on a repeated discovery as well, as does the new flag below.
    customer.SetMonthlyCustomerComeLeft();
    customer.SetFlag2(CustomerData::FLAG2_NEW);
}

void PlayerData::DiscoverRegularReward(int id, bool /*notice*/) {
    MarkFound(regularReward_find_, id);
    RegularRewardData& reward = Data::regularRewardData[id];
    // Discovering a reward again fills its remaining number back up to the full availableNum_.
    reward.availableNumLeft_ = reward.availableNum_;
}

void PlayerData::DiscoverProduct(int productId, int /*startCount*/, bool /*notice*/) {
    // The marks are set on the first find only, so a later call cannot bring back one that has
    // been cleared. GetNewAvailableProductNum counts by the first of them.
    if (MarkFound(product_find, productId))
        Data::productData[productId].SetFlag2(ProductData::FLAG2_NEW_PRODUCT |
                                              ProductData::FLAG2_NEW_TYPE_LVUP);
}

void PlayerData::DiscoverMenu(int id, bool notice, bool newGame) {
    // Everything below happens once per entry; a second call leaves without even a popup.
    if (!MarkFound(menu_find, id)) return;
    const MenuData& entry = Data::menuData[id];
    // Info and system entries are now found, but they get no mark and no popup.
    if (entry.category_ == MenuData::CATEGORY_INFO || entry.category_ == MenuData::CATEGORY_SYSTEM) return;
    // The % binds tighter than the shift, so id 35 sets bit 3.
    flg_newMark |= 1 << id % 32;
    Trace(u"Show New mark ", id);
    // The first action entry also brings in the ACTION menu itself. MarkFound must stand before
    // !newGame: the other way round, a new game would skip the call and leave ACTION unfound, not
    // just unmarked.
    if (entry.category_ == MenuData::CATEGORY_ACTION && MarkFound(menu_find, MenuData::ACTION) && !newGame)
        flg_newMark |= 1 << MenuData::ACTION;
    if (id == MenuData::ACHIEVEMENT) AchievementManager::GetInstance().CheckNewAchievement(true);
    if (notice) {
        MainScreen::ShowInfo(PopupData::NEW_MENU, entry.titleName_);
        // This flag and the screen below depend on notice, so a silent discovery skips both.
        if (id == MenuData::ALLIANCE) flg_game.Set(GAME_CAN_NEGOTIATE_ALLIANCE);
        if (id == MenuData::MARZEL) screens::Open(screens::MarzelItem{});
    }
    GamePad::UpdateMenuNew();
    if (id == MenuData::CONPE) CompetitionManager::GetInstance().CheckNewCompetition();
}

// An amount of -1 stands for the model's own starting number. Stock is added on the first find
// only; for a model already found, AddChipModelMaxStock does the adding.
void PlayerData::DiscoverChipModel(int chipId, bool /*notice*/, int amount) {
    ChipModel& model = Data::chipModel[chipId];
    if (!MarkFound(chipModel_find, chipId)) return Trace(u"chipId ", chipId, u" is already found");
    chipModel_stock[chipId] += amount == -1 ? model.init_buildable_num_ : amount;
    model.new_ = true;
    if (model.type_ != ChipModel::TYPE_SHELF) return;
    // A shelf opens up the product types it sells. Ch_ProductUnlock needs these flags besides the
    // product's own, so without this step found products would stay out of GetProductList.
    for (const int type : SellTypesOf(model)) {
        if (MarkFound(shelfType_find, type))
            Trace(u"[DiscoverChipModel] Sell product type ", Data::typeData[type].name_, u" unlock ");
    }
}

void PlayerData::DiscoverRegiEquipment(int equipId, bool /*notice*/) {
    if (!MarkFound(regi_equip_find, equipId)) return Trace(u"equip Id  ", equipId, u" is already found");
    const RegiEquipmentData& equipment = Data::regiEquipmentData[equipId];
    // The starting value goes into all of the lists, not just that of the current store.
    for (std::vector<int>& held : regi_equip_process)
        held[equipId] = equipment.initProcess_;
    // Only equipment that sells exactly one product type unlocks it, which is why reading the
    // first entry is enough.
    if (equipment.sellProductTypeNum_ != 1) return;
    const int type = port::At(equipment.sellProductType_, 0);
    if (type != -1 && MarkFound(shelfType_find, type))
        Trace(u"[DiscoverRegiEquipment] Sell product type ", Data::typeData[type].name_, u" unlock ");
}

// --- The shop and what is held -----------------------------------------------------------------------------

void PlayerData::ReceiveItem(int itemId, int count) {
    // The item must be marked as found, since GetTotalItemNum leaves unfound items out of its
    // totals.
    DiscoverItem(itemId);
    int& held = item_procession[itemId];
    // The addition stops at the int limits instead of wrapping, and the clamp then sets the real
    // range. A negative count takes items away: 5 held and a count of -8 gives -3, which becomes
    // 0.
    held = std::clamp(port::SaturatingAdd(held, count), 0, ItemData::MAX_PROCESSION);
}

void PlayerData::SetFlgItemStore(int itemId) {
    MarkFound(item_store, itemId);
    Data::itemData[itemId].SetFlag2(ItemData::FLAG2_NEW_MARZEL);
}

void PlayerData::Ch_NewMarzelItem() {
    for (const ItemData& item : Data::itemData) {
        // These two values are markers, not ranks, and must not reach the comparison with the rank
        // below.
        const bool byRank =
            item.requireRank_ != ItemData::STORE_NONE && item.requireRank_ != ItemData::STORE_UNLOCK_FIRST;
        // Items already in the store are passed over, otherwise their new mark would come back on
        // each check.
        if (!item_store[item.id_] && byRank && S::Rank() >= item.requireRank_) SetFlgItemStore(item.id_);
    }
}

void PlayerData::SetFlgSpRack(int spRackId) {
    MarkFound(spRack_store, spRackId);
}

int PlayerData::GetMarzelMoneyTrade() const {
    // The business grade is the index into the multiplier table, so it must lie within that table.
    return TradeAtGrade(ItemData::MONEY, Define::ECONOMY_MARZEL_TRADE_MONEY_MULTIPLIER[GetBusinessGrade()]);
}

int PlayerData::GetMarzelIdeaTrade() const {
    return TradeAtGrade(ItemData::IDEA, Define::ECONOMY_MARZEL_TRADE_IDEA_MULTIPLIER[GetBusinessGrade()]);
}

int PlayerData::GetTotalItemNum(int itemId, int itemType, const Building* building) const {
    using Kind = ItemData::ITEMTYPE;
    // A given id returns the number held, found or not, and ignores the other two arguments.
    if (itemId != -1) return port::At(item_procession, itemId);
    // A building limits the total to product items that it accepts, whatever itemType says.
    const int kind = building ? Kind::FOR_PRODUCT : itemType;
    if (kind != Kind::FOR_PRODUCT && kind != Kind::FOR_CUSTOMER) return 0;
    int total = 0;
    for (const ItemData& item : Data::itemData) {
        if (item_find[item.id_] && item.itemType_ == kind && (!building || building->CanApplyItem(item)))
            total += item_procession[item.id_];
    }
    return total;
}

bool PlayerData::IsCanAddChipMaxStock(int chipId) const {
    const int held = port::At(chipModel_stock, chipId);
    // Unlimited stock is a marker value, not a number, so it has to be caught before the
    // comparison with the maximum.
    if (held == ChipModel::BULID_UNLIMIT) return false;
    // Facilities have no upper limit; AddChipModelMaxStock makes the same exception.
    return Data::chipModel[chipId].type_ == ChipModel::TYPE_FACILITY || held < GetMaxChipModelStock(chipId);
}

int PlayerData::GetMaxChipModelStock(int chipId) const {
    const int held = port::At(chipModel_stock, chipId);
    return held == ChipModel::BULID_UNLIMIT ? held : Data::chipModel[chipId].max_buildable_num_;
}

void PlayerData::AddChipModelMaxStock(int chipId, int amount) {
    // An unfound model is discovered with the same amount. There -1 means the model's starting
    // number, whereas for a found model, below, it means 1.
    if (!port::At(chipModel_find, chipId)) return DiscoverChipModel(chipId, false, amount);
    int& held = chipModel_stock[chipId];
    if (held == ChipModel::BULID_UNLIMIT) return Trace(u"This chip stock is unlimit ");
    Accumulate(held, amount == -1 ? 1 : amount);
    const ChipModel& model = Data::chipModel[chipId];
    // A shelf with 4 held, 3 added and a maximum of 5 ends at 5, while a facility would keep 7.
    if (model.type_ != ChipModel::TYPE_FACILITY) held = std::min(held, model.max_buildable_num_);
}

bool PlayerData::ChChipExist(int chipId) {
    // Looks through the buildings of all maps, not only the current one, and stops at the first
    // match.
    return std::ranges::any_of(MapManager::GetInstance().maps_(), [&](const Ref<GameMap>& map) {
        return std::ranges::any_of(map->AllBuildings(),
                                   [&](const auto& b) { return b->ModelId() == chipId; });
    });
}

void PlayerData::AddPeddlerItemMaxStock(int itemId, int amount) {
    PeddlerData& good = Data::peddlerData[itemId];
    // Buying past the good's maximum leaves the stock at that maximum.
    peddlerItem_maxStock[itemId] = std::min(peddlerItem_maxStock[itemId] + amount, good.maxPurchase_);
    good.SetFlag2(PeddlerData::FLAG2_ON_PEDDLER_SELL | PeddlerData::FLAG2_NEW_PEDDLER, false);
    if (itemId == PeddlerData::MOP) PeddlerManager::GetInstance().flag_.Set(PeddlerManager::FLAG_MOP_BOUGHT);
    if (itemId == PeddlerData::POLISHER)
        PeddlerManager::GetInstance().flag_.Set(PeddlerManager::FLAG_POLISHER_BOUGHT);
    // Restarts the good's waiting time from its own row, now that it is off sale.
    pedderItem_reappear_hour[itemId] = good.reappear_delay_hour_;
}

bool PlayerData::IsCleanMiniGameReleased() {
    return S::CleanMiniGameReleased() == 1;
}

void PlayerData::ReleaseCleanMiniGame() {
    // Without this check a second release would hand out another play.
    if (IsCleanMiniGameReleased()) return;
    S::CleanMiniGameReleased = 1;
    ++S::CleanMiniGameRemainingNum;
}

void PlayerData::EndHireClerk() {
    hire_mapId_ = hire_areaId_ = hire_task_ = hire_company_ = -1;
    now_hiring = false;
}

// --- Products ----------------------------------------------------------------------------------------------

bool PlayerData::Ch_ProductUnlock(int productId) const {
    // Being found is not enough: a shelf or a piece of register equipment must also have unlocked
    // the product's type.
    return port::At(product_find, productId) && port::At(shelfType_find, Data::productData[productId].type_);
}

int PlayerData::GetTotalProductType() {
    // Counts rows of the type table by category, whether or not the player has found them.
    return std::ranges::count(Data::typeData, TypeData::IDEA_CATEGORY_PRODUCT, &TypeData::ideaCategory_);
}

std::vector<ProductData*> PlayerData::GetProductList(bool /*caller*/) const {
    // The sort setting is one above the type it shows, so 4 lists type 3. A value outside 1 to 15
    // lists all types.
    const bool filtered = sort_productList >= 1 && sort_productList <= 15;
    std::vector<ProductData*> list;
    for (ProductData& product : Data::productData) {
        if (Ch_ProductUnlock(product.id_) && (!filtered || product.type_ == sort_productList - 1))
            list.push_back(&product);
    }
    // Products with equal names keep their table order. The list holds pointers into the table,
    // not copies.
    std::ranges::stable_sort(list, {}, [](const ProductData* product) { return product->name_.View(); });
    return list;
}

int PlayerData::GetSellableProductNum(int mapId, const ChipModel& model, bool excludeNowSelling) const {
    return std::ranges::count_if(Data::productData, [&](const ProductData& product) {
        // The product must be found, be of a type the model sells and suit its temperature. The
        // mask has one bit per temperature, so temperature 2 tests the value 4. If asked, products
        // already on sale in that store are left out.
        return product_find[product.id_] &&
               IListExtension::IndexOf(model.sellProductType_, product.type_) != -1 &&
               (model.flag_temperature_ & 1 << product.temperature_) != 0 &&
               !(excludeNowSelling && IListExtension::IndexOf(port::At(sellProduct_, mapId), &product) != -1);
    });
}

int PlayerData::GetNewAvailableProductNum(const ChipModel& model) const {
    int count = 0;
    for (const ProductData& product : Data::productData) {
        // Adds how often the product's type occurs among the model's sell types, so a product the
        // model doesn't sell adds 0.
        if (product_find[product.id_] && product.Check2(ProductData::FLAG2_NEW_PRODUCT))
            count += std::ranges::count(SellTypesOf(model), product.type_);
    }
    return count;
}

}  // namespace game
