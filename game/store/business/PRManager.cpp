/*
 * Keeps the chosen promotion with its product slots, and once a month raises the products' levels
 * for a fee. SetPRProduct notes the current promotion in the product; UpdateMonth later goes
 * through the slots, lets Ch_canLevelUp filter them and has PRLevelUp charge and raise each. The
 * levels live in the shared product data, so what the stores derive from them is refreshed
 * afterwards.
 */
#include "game/store/business/PRManager.h"

#include "base/io/StreamUtil.h"
#include "base/text/Language.h"
#include "game/data/Data.h"
#include "game/data/SaveStream.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/map/MapManager.h"

namespace game {

PRManager& PRManager::GetInstance() {
    static PRManager instance;
    return instance;
}

void PRManager::NewGame() {
    Reset();
}

int PRManager::GetSelectedPR(int monthType) const {
    return port::At(prId_, monthType);
}

// The product remembers the promotion it was assigned under, and PRLevelUp bills that one's fee.
// SetCurrentPR therefore has to come first when both change.
void PRManager::SetPRProduct(int index, int productId) {
    Data::productData[productId].current_pr_ = prId_[MONTH::CURRENT];
    port::At(productIds[MONTH::CURRENT], index) = productId;
}

void PRManager::RemovePRProduct(int index) {
    int& slot = port::At(productIds[MONTH::CURRENT], index);
    if (slot == -1) return Trace(u"nothing to remove");
    // The exchange empties the slot and yields the old id in one step, so the product loses its
    // link as well.
    Data::productData[std::exchange(slot, -1)].current_pr_ = -1;
}

int PRManager::GetAvailablePrProductSlotNum() const {
    return static_cast<int>(std::ranges::count(productIds[MONTH::CURRENT], -1));
}

Text PRManager::GetPRExpalin(int prId) const {
    const PromoteData& promotion = Data::promoteData[prId];
    return Language::LT(promotion.explain_, Concat(promotion.levelAdd_, u"\t", promotion.eventRatio_));
}

// --- Each month ------------------------------------------------------------------------------------------

void PRManager::UpdateWeek() {
    // The current choice is copied, not moved: it stays in force for the new month.
    prId_[MONTH::PREVIOUS] = prId_[MONTH::CURRENT];
    productIds[MONTH::PREVIOUS] = productIds[MONTH::CURRENT];
}

// An empty slot finds no product and gives false. UpdateMonth relies on this, since PRLevelUp
// looks the product up without a test.
bool PRManager::Ch_canLevelUp(int index) const {
    const ProductData* product = Data::productData.Find(port::At(productIds[MONTH::CURRENT], index));
    return product && !product->isMaxLv() && product->lv_ < S::Rank;
}

// The fee comes from the promotion stored in the product, the levels from the one chosen now. If
// either is unknown or the money is short, nothing is charged or changed.
int PRManager::PRLevelUp(int index) {
    ProductData& product = Data::productData[port::At(productIds[MONTH::CURRENT], index)];
    const PromoteData *paidFor = Data::promoteData.Find(product.current_pr_),
                      *chosen = Data::promoteData.Find(prId_[MONTH::CURRENT]);
    if (!paidFor || !chosen || !AppData::CheckMoney(paidFor->monthlyCost_)) return 0;
    flag_.Set(FLAG_PR_MONTLY_PAID);
    AppData::SubMoney(paidFor->monthlyCost_);
    PlayerData::GetInstance().AddReportMonthMinus(S::CurrentMapId, paidFor->monthlyCost_,
                                                  PlayerData::REPORTTYPE_PR, true);
    // The rank caps the rise: at rank 5, a product of level 3 under a promotion of 3 levels gains
    // only 2. The whole fee has been paid all the same.
    const int gain = std::min(S::Rank - product.lv_, chosen->levelAdd_);
    product.lv_ = std::min(product.lv_ + gain, ProductData::MAX_LV);
    return gain;
}

void PRManager::UpdateMonth() {
    Accumulate(elapsedMonth_, 1);
    // Cleared before the slots are handled, since PRLevelUp sets it again with the first payment.
    flag_.Clear(FLAG_PR_MONTLY_PAID);
    // Counts products, not levels: rises of 3 and 1 give 2. Each slot pays for itself, so one that
    // can't be afforded doesn't stop a cheaper one after it.
    int gained = 0;
    for (int slot = 0; slot < kSlots; ++slot)
        gained += Ch_canLevelUp(slot) && PRLevelUp(slot) > 0;
    if (gained == 0) return;

    MapManager& maps = MapManager::GetInstance();
    maps.UpdateMapBuildingParameter(S::CurrentMapId);
    maps.UpdateAreaGarbageCanDrop();
    maps.UpdateAreaNotCareRegiQueue();
    PlayerData& player = PlayerData::GetInstance();
    // Every store is gone through, because any of them may sell a product that has risen.
    for (int mapId = 0; mapId < CountStores(); ++mapId)
        player.sellProductMaxQuality_[mapId] = player.GetMaxSellingProductQuality(mapId);
    MainScreen::ShowInfo(PopupData::PR_LEVEL_UP,
                         Concat(Language::LT(Data::promoteData[prId_[MONTH::CURRENT]].name_), u"\t", gained));
}

// --- Its record ------------------------------------------------------------------------------------------

void PRManager::Serialize(OutputStream& stream) const {
    WriteValues(stream, prId_);
    for (const auto& products : productIds)
        WriteEach(stream, products);
    WriteValues(stream, flag_, elapsedMonth_);
}

// Must read in the order in which Serialize writes. Each id passes through IdOrNone, so that it is
// checked against the present data before it is used.
void PRManager::Deserialize(InputStream& stream) {
    ReadValues(stream, prId_);
    for (int& id : prId_)
        id = Data::promoteData.IdOrNone(id);
    for (auto& products : productIds) {
        for (int& id : products)
            id = Data::productData.IdOrNone(StreamUtil::ReadInt(stream));
    }
    ReadValues(stream, flag_, elapsedMonth_);
}

}  // namespace game
