/*
 * Decides which product subtype is in demand in each shift and rewards sales that meet it.
 * UpdateWeek rolls once for each promoted slot of the previous month and stores a demand id under
 * the same index, which is later read as the shift. UpdateHour then marks the shelves of the
 * current store that offer the wanted subtype. The reward methods compare what was sold with the
 * demand of the present shift and pay ideas only if that demand has the idea effect.
 */
#include "game/store/business/DemandManager.h"

#include "game/data/Data.h"
#include "game/data/SaveStream.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/business/PRManager.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/Customer.h"

namespace game {
namespace {

/// The chance that promoting a product in a slot raises a demand, so many months from now.
int DemandRate(int period, int slot, int monthsAhead) {
    const PRManager& promotions = PRManager::GetInstance();
    const PromoteData* promotion = Data::promoteData.Find(promotions.GetSelectedPR(period));
    const ProductData* product = Data::productData.Find(port::At(promotions.productIds[period], slot));
    const SubTypeData* kind = product ? Data::subTypeData.Find(product->subType_) : nullptr;
    // Without both a promotion and a product with a known subtype there is no chance at all.
    if (!promotion || !kind) return 0;
    // Three rates are added up: 20 from the promotion, 10 from the subtype's time zone and 5 from
    // its season give 35. The slot also serves as the time zone, while monthsAhead moves only the
    // season.
    return port::At(promotion->demandOccure_rate_, slot) + port::At(kind->demandOccureRateTiimeZone_, slot) +
           port::At(kind->demandOccureRateSeason_, CElapsedTime::GetSeasonId(monthsAhead));
}

bool IsOfSubType(int productId, int subType) {
    // The tests for -1 come first, so a missing product never indexes productData and a missing
    // demand matches nothing.
    return subType != -1 && productId != -1 && Data::productData[productId].subType_ == subType;
}

}  // namespace

DemandManager& DemandManager::GetInstance() {
    static DemandManager instance;
    return instance;
}

void DemandManager::UpdateWeek() {
    const PRManager& promotions = PRManager::GetInstance();
    const auto& promoted = promotions.productIds[PRManager::MONTH::PREVIOUS];
    Trace(u"Previous PrId = ", promotions.GetSelectedPR(PRManager::MONTH::PREVIOUS), u" productId ",
          promoted[0], u" , ", promoted[1], u" , ", promoted[2], u" , ", promoted[3]);
    for (int slot = 0; slot < PRManager::kSlots; ++slot) {
        // A slot without a promoted product keeps the demand it already has; the others are reset
        // before the roll.
        if (promoted[slot] == -1) continue;
        demandId_[slot] = DEMAND_NONE;
        if (!Util::Hits(DemandRate(PRManager::MONTH::PREVIOUS, slot, 0))) continue;
        const auto fitting = RecordsOf(Data::demandData, [&](const DemandData& demand) {
            return IsOfSubType(promoted[slot], demand.subType_);
        });
        // If no demand fits the product's subtype, a successful roll still leaves DEMAND_NONE.
        if (!fitting.empty()) demandId_[slot] = IListExtension::Random(fitting)->id_;
    }
}

void DemandManager::UpdateHour() {
    UpdateMapShelfDemand(S::CurrentMapId);
    // Counts the hours in which some demand was active.
    if (DemandedSubType() != -1) ++S::DemandUpCount;
}

int DemandManager::GetCurrentDemandId(int shift) const {
    return port::At(demandId_, shift == -1 ? CElapsedTime::GetShift() : shift);
}

int DemandManager::DemandedSubType() const {
    const DemandData* demand = Data::demandData.Find(GetCurrentDemandId());
    return demand ? demand->subType_ : -1;
}

int DemandManager::GetNextMonthDemandOccureRate(int productIndex) const {
    // Forecasts the roll that UpdateWeek makes next month: this month's promotion will then be the
    // previous one, and the season is taken one month ahead to match.
    return DemandRate(PRManager::MONTH::CURRENT, productIndex, 1);
}

void DemandManager::UpdateMapShelfDemand(int mapId) {
    for (Building* shelf : MapManager::GetInstance().GetShelfList(mapId)) {
        // Only the call for all stores skips closed ones; a store named by its id is updated even
        // when closed.
        if (mapId != -1 || PlayerData::GetInstance().IsOpen(shelf->MapId())) UpdateShelfDemandFlag(*shelf);
    }
}

void DemandManager::UpdateShelfDemandFlag(Building& shelf) {
    const int subType = DemandedSubType();
    // Cleared first, so that a shelf loses its mark when its products change or the demand ends.
    shelf.flag_.Clear(Building::FLAG_HAS_DEMAND_PRODUCT);
    if (std::ranges::any_of(shelf.sellProductId, [&](int product) { return IsOfSubType(product, subType); }))
        shelf.flag_.Set(Building::FLAG_HAS_DEMAND_PRODUCT);
}

bool DemandManager::PaysIdeas() const {
    const DemandData* demand = Data::demandData.Find(GetCurrentDemandId());
    return demand && demand->effect_ == DemandData::EFFECT_IDEA;
}

int DemandManager::GetDemandReward(int productId) {
    if (!PaysIdeas() || !IsOfSubType(productId, DemandedSubType())) return 0;
    AppData::AddIdea(1, true);
    return 1;
}

/// The first product in demand, and all that it has bought after that.
void DemandManager::GetDemandReward(const Customer& human) {
    if (GetCurrentDemandId() == DEMAND_NONE) return;
    const std::vector<int> bought = human.GetUniqueBoughtProductList();
    // Counts from the first match to the end of the list: if the second of four products is the
    // first in demand, that makes 3 ideas, whatever the last two are. Without a match find_if
    // returns the end and the count is 0.
    const auto ideas = bought.end() - std::ranges::find_if(bought, [&](int product) {
                           return IsOfSubType(product, DemandedSubType());
                       });
    Trace(u"> ", Checked(human.c_data_).name_, u" Get demand reward");
    if (ideas > 0 && PaysIdeas()) AppData::AddIdea(ideas, true);
}

void DemandManager::Serialize(OutputStream& stream) const {
    WriteValues(stream, demandId_);
}

void DemandManager::Deserialize(InputStream& stream) {
    ReadValues(stream, demandId_);
    for (int& id : demandId_)
        id = Data::demandData.IdOrNone(id);
}

}  // namespace game
