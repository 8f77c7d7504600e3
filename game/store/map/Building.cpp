/*
 * Sets a building up and answers for its slots, its names and its shifts. Once it is placed,
 * Init() gives it an id and a name, and InitParameter() sizes the slot vectors by the layout's
 * columns times its rows before SetParamData() fills them from the product table. The layout comes
 * from the model for a shelf and from the equipment for a register, with a fixed one for the
 * two-cell register. What SetParamData() works out is stored, so it has to run again when
 * products, racks or the look change.
 */
#include "game/store/map/Building.h"

#include "base/text/Language.h"
#include "game/data/Data.h"
#include "game/resid/Resource.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/StoreFigures.h"
#include "game/store/map/GameMap.h"
#include "game/store/people/Entrance.h"

#include <limits>

namespace game {

GameMap* Building::map_() const noexcept {
    // The cast is unchecked: a Building may only stand on a GameMap. Null stays null, which
    // MapId() relies on.
    return static_cast<GameMap*>(Map);
}

int Building::MapId() const noexcept {
    return Map ? map_()->MapId() : -1;
}

MapChip* Building::GetMapChip() const {
    return Mapchips.Width() > 0 ? static_cast<MapChip*>(Mapchip()) : nullptr;
}

ResourceManager* Building::GetResource() {
    return Resource::chip.Get();
}

bool Building::IsClosedNow() const {
    return isClose_[CElapsedTime::GetShift()];
}

// --- Setting it up -----------------------------------------------------------------------------------------

void Building::Init(TfMap* map, int xi, int yi) {
    TfBuilding::Init(map, xi, yi);
    // A save brings the ids of its buildings along, and a map from a file hands them out when it is complete.
    if (!map->IsLoading()) TakeUid();
}

bool Building::SetModelId(int id, int frame) {
    const bool changed = TfBuilding::SetModelId(id, frame);
    // Comes after the base call, because IsEntrance() reads the type of the new model. A change
    // from one kind of door to the other keeps the Entrance object and its state.
    if (IsEntrance() != static_cast<bool>(entrance_)) entrance_ = IsEntrance() ? Make<Entrance>() : nullptr;
    return changed;
}

void Building::TakeUid() {
    // An id is given once and kept. Temporary maps take none, so they don't use up the counter.
    if (uId_ != -1 || map_()->isTmp_) return;
    uId_ = S::BuildingUid;
    // The remainder takes the counter from the maximum less one back to 0, so it never overflows
    // into negative numbers, where -1 means no id.
    S::BuildingUid = (uId_ + 1) % std::numeric_limits<std::int64_t>::max();
}

void Building::Init() {
    TakeUid();
    inChargeClerkId_ = -1;
    userSpace.fill(USER_NONE);
    if (Model()) altName_ = Model()->name_;
    InitParameter();
}

void Building::InitParameter() {
    // Has to come first, as the vectors below take their size from totalSellProduct_. The product
    // ids in turn must be in place before SetParamData() looks them up.
    UpdateTotalSellProduct();
    for (auto* values : {&charm, &quality, &income, &purchase, &stock_max, &stock, &product_setting_cnt_})
        values->assign(totalSellProduct_, 0);
    sellProductId.assign(totalSellProduct_, -1);
    isNowProductSetting_.assign(totalSellProduct_, false);
    spRackIdList_ = {};
    SetInitPurchase();
    SetParamData(true);
    isClose_ = {};
}

void Building::UpdateTotalSellProduct() {
    totalSellProduct_ = GetSellProductColumn() * GetSellProductRow();
    if (totalSellProduct_ != 0) Trace(u"Total sell product num  = ", totalSellProduct_);
}

// With -1 it calls itself for each slot. The exchange writes -1 and yields the product that was
// there, so a slot that is already empty is left as it is. Bonuses of the whole building stay
// until the next SetParamData().
void Building::InitSellProduct(int slot) {
    if (slot == -1) {
        for (int each = 0; each < totalSellProduct_; each++)
            InitSellProduct(each);
    } else if (std::exchange(port::At(sellProductId, slot), -1) != -1) {
        for (auto* values : {&charm, &quality, &income, &purchase, &stock_max, &stock, &product_setting_cnt_})
            (*values)[slot] = 0;
        isNowProductSetting_[slot] = false;
    }
}

void Building::SetInitPurchase() {
    // Both numbers start equal: the first order counts as delivered already. The register proper,
    // with equipment 0, matches neither branch and keeps what it has.
    if (equipmentId_ > 0)
        monthly_restockLeft_ = monthly_purchase_ = Data::regiEquipmentData[equipmentId_].init_purchase_;
    else if (equipmentId_ == -1 && (IsShelf() || IsTwoCellRegister()))
        monthly_restockLeft_ = monthly_purchase_ = Model()->init_purchase_;
}

void Building::SetParamData(bool mapUpdate) {
    bonus_num = 0;
    for (int slot = 0; slot < totalSellProduct_; slot++) {
        // A slot whose id finds no product gets zeros. Its stock isn't touched here, only the
        // limit for it.
        const ProductData* product = Data::productData.Find(sellProductId[slot]);
        charm[slot] = product ? product->GetCharm() : 0;
        quality[slot] = product ? product->GetQuality() : 0;
        income[slot] = product ? product->GetIncome() : 0;
        purchase[slot] = product ? product->GetPurchase() : 0;
        stock_max[slot] = product ? GetMaxStock() : 0;
    }

    // The column is a parameter, so one loop serves charm, quality and income. Negative values
    // count as 0: racks of 5, -3 and 4 give 9.
    const auto rackBonus = [&](int SpRackData::*column) {
        int total = 0;
        for (const std::vector<int>& row : spRackIdList_) {
            for (const int rackId : row)
                total += std::max(Data::spRackData[rackId].*column, 0);
        }
        return total;
    };
    // Each of the kRows entries receives the total of the building and not that of its row;
    // RackBonusOf() in BuildingCharm.cpp divides accordingly.
    spCharmSum_.fill(rackBonus(&SpRackData::charm_));
    spQualitySum_.fill(rackBonus(&SpRackData::quality_));
    spIncomeSum_.fill(rackBonus(&SpRackData::income_));

    // altTypeId_ is set by UpdateShelfAppearance(), which must have run for the products of now if
    // these two bonuses are to match them.
    const TypeData* look = Data::typeData.Find(altTypeId_);
    bonusAltShelfCharm_ = look ? look->bonusCharm_ : 0;
    bonusAltShelfQuality_ = look ? look->bonusQuality_ : 0;

    if (mapUpdate && (IsShelf() || IsRegister()) && !map_()->isTmp_) {
        Trace(u"[Builing.SetParamData] ----- MapId ", MapId());
        StoreFigures::UpdateMapSellingProduct(MapId());
        StoreFigures::UpdateMapShelfTotalCharm(MapId());
    }
}

// --- Its slots ---------------------------------------------------------------------------------------------

const ShelfTypeData* Building::SlotLayout() const {
    if (!Model()) return nullptr;
    if (!IsRegister()) return Data::shelfTypeData.Find(Model()->shelfType_);
    // An ordinary register has slots through its equipment only: with id 0 or -1 GetShelfType()
    // gives null, and columns and rows become 0. The two-cell register has its fixed layout here
    // whatever its equipment.
    return IsTwoCellRegister() ? &Data::shelfTypeData[ShelfTypeData::TWO_CELL_REGISTER] : GetShelfType();
}

int Building::GetSellProductColumn() const {
    const ShelfTypeData* layout = SlotLayout();
    return layout ? layout->column_ : 0;
}

int Building::GetSellProductRow() const {
    const ShelfTypeData* layout = SlotLayout();
    return layout ? layout->row_ : 0;
}

ShelfTypeData* Building::GetShelfType() const {
    if (equipmentId_ > 0) return Data::shelfTypeData.Find(Data::regiEquipmentData[equipmentId_].shelfTypeId_);
    if (IsTwoCellRegister()) return &Data::shelfTypeData[ShelfTypeData::TWO_CELL_REGISTER];
    return IsShelf() ? Data::shelfTypeData.Find(Model()->shelfType_) : nullptr;
}

int Building::GetMaxStock() const {
    if (!Model() || equipmentId_ == 0) return 0;
    return equipmentId_ == -1 ? Model()->sellMaxStock_ : Data::regiEquipmentData[equipmentId_].maxStock_;
}

// --- Its names ---------------------------------------------------------------------------------------------

Text Building::GetAltName() const {
    // altName_ starts as the model's untranslated name, so equality means that no other name was
    // given, and only then is it translated.
    return altName_ == Model()->name_ ? Language::LT(altName_) : altName_;
}

Text Building::GetBuildingName() const {
    const Text name = Language::LT(Model()->name_);
    if (Type() == ChipModel::TYPE_ALLIANCE) return name;
    // Numbers are kept from 0 and shown from 1: the first of its model, with number 0, shows 1. A
    // name of its own stands without a number.
    return GetAltName() == name ? Concat(name, Language::LT(u"#<0>", building_number + 1)) : altName_;
}

Text Building::GetRegiEquimentName() const {
    if (equipmentId_ == -1) return u"";
    return Concat(Language::LT(u"<0>台目", equipment_number_ + 1),
                  Language::LT(Data::regiEquipmentData[equipmentId_].name_));
}

Text Building::GetRewardText() const {
    return Model()->GetRewardText();
}

Text Building::GetUseTypeText() const {
    return Model()->GetUseTypeText();
}

int Building::GetUpkeep() const {
    return Model()->maintenanceCost_;
}

PointF Building::GetFukidashiPosition() const {
    return TfBuilding::GetFukidashiPosition() + PointF(0, 0, 25);
}

}  // namespace game
