// What a building does by itself, and what follows from where it stands and what it sells.

#include "framework/core/FormManager.h"
#include "game/data/Data.h"
#include "game/data/SoundDefine.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/resid/Res.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/Topics.h"
#include "game/store/business/PatternManager.h"
#include "game/store/goals/SlotManager.h"
#include "game/store/map/GameMap.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/Entrance.h"
#include "game/store/people/HumanManager.h"
#include "resid/effect.h"

namespace game {
namespace {

/// Steps: 15 seconds at normal speed. The measured one would let the machine decide who serves.
constexpr int kCashierPatience = 15 * 30;

/// The points by which the map's waste falls through this building, unless another of its model sees to that.
int OwnDisposalDecrease(const Building& building) {
    const auto& models = Define::DISPOSAL_NUM_DECREASE_RATE_BY_CHIP_MODELS;
    const auto entry = std::ranges::find(models, building.ModelId(), &Define::DisposalDecrease::model);
    if (entry == models.end() || building.map_()->isTmp_) return 0;
    // Only the sole building of its model counts, so a second one adds nothing, and removing one
    // of two takes nothing away. The building skips itself, so it doesn't matter whether the map
    // still lists it.
    const bool alone = std::ranges::none_of(building.Map->AllBuildings(), [&](const Ref<TfBuilding>& other) {
        return other != &building && other->ModelId() == entry->model;
    });
    return alone ? entry->points : 0;
}

std::vector<int> CountSlotsBy(const Building& building, int ProductData::*column, int rows) {
    std::vector<int> counts(rows);
    // The column's value is used as an index, so rows has to be the size of the table that the
    // column refers to.
    for (const ProductData* product : building.GetSellingProductList())
        port::At(counts, product->*column)++;
    return counts;
}

}  // namespace

// --- Each step ---------------------------------------------------------------------------------------------

void Building::OnUpdate() {
    // The door and its counter come before the two returns below, so they go on even while the
    // game's time stands still.
    if (entrance_) entrance_->Update();
    if (entrance_frame_ > 0) entrance_frame_--;
    // Most buildings are scenery.
    if (totalSellProduct_ == 0 && effect_cnt_ == 0 && noClerkAttendFrame_ == 0) return;
    if (!CElapsedTime::IsPassing) return;
    UpdateProductSetting();
    WatchCashier();
}

/// The slots are set one after the other, then an effect plays, and then the change counts.
void Building::UpdateProductSetting() {
    // Only the first slot with frames left counts down in a step, so the times add up: slots of 30
    // and 20 frames take 50 steps.
    const auto running = std::ranges::find_if(product_setting_cnt_, [](int frames) { return frames > 0; });
    if (running != product_setting_cnt_.end()) {
        --*running;
        // True in the step in which the last counter reaches 0. The block below then takes the
        // flag up at once, without waiting for the next step.
        if (!IsNowProductSetting()) {
            flag_.Set(FLAG_INIT_PRODUCT_SETTING_EFFECT);
            AppData::PlaySe(SoundDefine::Restock);
        }
    }
    if (flag_.Has(FLAG_INIT_PRODUCT_SETTING_EFFECT)) {
        Trace(u"START EFFECT");
        flag_.Clear(FLAG_INIT_PRODUCT_SETTING_EFFECT);
        // The marks of all slots go together, only now that the last one is done;
        // GetTotalProductSettingFrame() needs them until then.
        isNowProductSetting_.assign(totalSellProduct_, false);
        MainScreen::RedrawMap();
        const bool facesAway = GetRotation() == Dir::UP || GetRotation() == Dir::LEFT;
        effect_cnt_ = Res::GetSeb(facesAway ? Res::RESEFFECT_SEB::STANDBYCHIP_EFFECT_L
                                            : Res::RESEFFECT_SEB::STANDBYCHIP_EFFECT_D)
                          ->GetMaxFrame();
    }
    // Counts the first frame in the very step that starts the effect. The order inside matters:
    // the check for the slot machine reads GetCharm(-1), which includes the pattern bonus, so that
    // bonus is brought up to date first.
    if (effect_cnt_ > 0 && --effect_cnt_ == 0) {
        PatternManager::GetInstance().UpdateMapPatternBonus(MapId(), this);
        SlotManager::GetInstance().Ch_IsSlotActivate(*this);
        Topics::UpdateMapTopic(MapId(), PlayerData::TOPICTYPE::BUILDING_CHARM, true);
    }
}

/// A cashier who doesn't come makes way for another.
void Building::WatchCashier() {
    if (!IsRegister() || noClerkAttendFrame_ < kCashierPatience) return;
    // Returns without resetting the count, so a register that has waited long enough on another
    // map is dealt with as soon as that map is the current one.
    if (GetMapChip()->isRival() || MapId() != S::CurrentMapId()) return;
    if (inChargeClerkId_ != -1) {
        Trace(u">>[NO_CLERK_ATTEND] Try let's other clerk to do the cashier task at Xi ", xi_, u" Yi ", yi_);
        // The clerk may not be found any more; the register is freed below all the same.
        if (const Ref<Clerk> clerk = HumanManager::GetInstance().GetClerk(inChargeClerkId_)) {
            clerk->ClearTask();
            clerk->InitChangeClerkTask();
        }
    }
    inChargeClerkId_ = -1;
    // The wait starts anew, even if nobody was in charge, which gives the next cashier the full
    // 450 steps.
    noClerkAttendFrame_ = 0;
}

bool Building::IsNowProductSetting() const noexcept {
    return std::ranges::any_of(product_setting_cnt_, [](int frames) { return frames > 0; });
}

int Building::GetTotalProductSettingFrame() const {
    int frames = 0;
    for (int slot = 0; slot < totalSellProduct_; slot++) {
        const ProductData* product = Data::productData.Find(sellProductId[slot]);
        // Adds up the products' full setting times and not the frames left. Slots that are done
        // still count while others are being set, so the total can serve as the whole against
        // which progress is measured.
        if (product && isNowProductSetting_[slot]) frames += product->setting_frame_;
    }
    return frames;
}

// --- Coming and going --------------------------------------------------------------------------------------

void Building::OnBuildEnd() {
    if (Check(ChipModel::FLAG_BACKGROUND)) return;
    if (const int points = OwnDisposalDecrease(*this)) S::StockDisposalDownRate += points;
    if (!Map->IsUpdating()) Map->UpdateDepthMap();
}

void Building::OnDestructEnd() {
    map_()->Forget(*this);
    if (const int points = OwnDisposalDecrease(*this))
        S::StockDisposalDownRate = std::max(S::StockDisposalDownRate() - points, 0);
}

// --- Its place ---------------------------------------------------------------------------------------------

void Building::SetPlacementCharmBonus() {
    if (!Check(ChipModel::FLAG_INDOOR) || IsRival()) return;
    // Reads the stored corner, so SetBuildingLeftTopLocation() must have run since the last move
    // or turn. A shelf without products is treated as standing outdoors, wherever it is.
    const int location = isNoProductSetShelf() ? ChipModel::OUTDOOR : map_()->GetBuildLocation(Lxi_, Tyi_);
    // Only locations up to CENTER have an entry in the model's list; those beyond it give no
    // bonus.
    bonusBuildCharm_ = location <= ChipModel::CENTER ? port::At(Model()->charm_up_, location) : 0;
}

int Building::GetChipLeftXi() const {
    // Only a building turned RIGHT asks its footprint; otherwise the anchor's own column is taken
    // as the left one. GetChipTopYi() does the same for rows with DOWN.
    return GetRotation() == Dir::RIGHT ? Footprint().Left() : xi_;
}

int Building::GetChipTopYi() const {
    return GetRotation() == Dir::DOWN ? Footprint().Top() : yi_;
}

void Building::SetBuildingLeftTopLocation() {
    Lxi_ = GetChipLeftXi();
    Tyi_ = GetChipTopYi();
}

std::vector<Building*> Building::GetSurroundBuildingList(int range) const {
    std::vector<Building*> list;
    map_()->ForMapChips(Grow({xi_, yi_, 1, 1}, range), [&](const MapChip& chip) {
        // Works by cell, so a neighbour that covers two cells in range is listed twice, and
        // whoever adds up over the list counts it twice.
        if (chip.GetBuilding() && Map->CheckLot(chip.Xi(), chip.Yi())) list.push_back(chip.GetBuilding());
    });
    return list;
}

// --- Its look ----------------------------------------------------------------------------------------------

bool Building::UpdateShelfAppearance() {
    const int before = altImgId_;
    if (const ShelfTypeData* shelf = GetShelfType()) {
        const std::vector<int> counts = GetSummaryProductType();
        // Empty slots don't spoil a look: with six slots, two of them empty, four products of the
        // look's type are enough.
        const int products = totalSellProduct_ - CountEmptySellProduct();
        for (const ShelfTypeData::Look& look : shelf->Looks()) {
            // Without the test for 0 products, an empty shelf would match the first look, as its
            // count of 0 equals 0. The first look that fits wins, so their order decides.
            if (look.img == -1 || products == 0 || port::At(counts, look.productType) != products) continue;
            altImgId_ = look.img;
            altSebId_ = look.seb;
            // A look without a frame leaves the earlier altFrame_ in place.
            if (look.frame != -1) altFrame_ = look.frame;
            altTypeId_ = look.productType;
            return altImgId_ != before;
        }
    }
    // Nothing fits any more, so all four go back to -1 together; a leftover altTypeId_ would keep
    // its bonus alive in SetParamData().
    altImgId_ = altSebId_ = altFrame_ = altTypeId_ = -1;
    return before != -1;
}

std::vector<int> Building::GetSummaryProductType() const {
    return CountSlotsBy(*this, &ProductData::type_, Data::typeData.Size());
}

std::vector<int> Building::GetSummaryProductSubType() const {
    return CountSlotsBy(*this, &ProductData::subType_, Data::subTypeData.Size());
}

}  // namespace game
