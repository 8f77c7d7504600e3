/*
 * Lets products be tried out in the slots of one shelf, with the result shown on the shelf before
 * it is paid for. origin_ keeps the slots as they were, slots_ as they are now; With and
 * WithTemplate work on copies, and Apply writes such a copy to the shelf. The price comes from
 * comparing slots_ with origin_. Commit pays, Cancel writes origin_ back, and Finish comes last,
 * because it first undoes unpaid changes and then brings demand, charm and the map up to date.
 */
#include "game/store/map/ShelfEdit.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/state/Helpers.h"
#include "game/store/Topics.h"
#include "game/store/business/DemandManager.h"
#include "game/store/business/PatternManager.h"
#include "game/store/business/SpRackManager.h"
#include "game/store/map/MapManager.h"
#include "game/store/map/MyEffect.h"

namespace game {

ShelfEdit::ShelfEdit(Building& shelf) : shelf_(Self(&shelf)), originSpRacks_(shelf.spRackIdList_) {
    for (int i = 0; i < shelf.GetTotalSellProduct(); ++i) {
        origin_.push_back({shelf.sellProductId[i], shelf.stock[i], shelf.stock_max[i],
                           shelf.product_setting_cnt_[i], shelf.isNowProductSetting_[i],
                           shelf.sellProductId[i]});
    }
    // Holds looks in slots_, so this copy must come before the loop; otherwise products of this
    // very shelf could land in otherShelfIds_.
    slots_ = origin_;
    for (const ProductData* product : MapManager::GetInstance().GetSellingProductList(-1, shelf.MapId())) {
        if (!Holds(product->id_)) otherShelfIds_.push_back(product->id_);
    }
}

// --- Questions ---------------------------------------------------------------------------------------------

int ShelfEdit::Find(const Slots& slots, int productId) {
    const auto at = std::ranges::find(slots, productId, &SellProduct::productId_);
    // Empty slots carry -1 too, so without the first test a search for -1 would find an empty slot
    // and Holds(-1) would be true.
    return productId == -1 || at == slots.end() ? -1 : static_cast<int>(at - slots.begin());
}

bool ShelfEdit::IsOnOtherShelf(int productId) const {
    return Contains(otherShelfIds_, productId);
}

bool ShelfEdit::CanSell(const ProductData& product) const {
    const ChipModel& model = *shelf_->Model();
    return port::At(PlayerData::GetInstance().product_find, product.id_) &&
           Contains(model.sellProductType_, product.type_) &&
           (model.flag_temperature_ >> product.temperature_ & 1) != 0;
}

bool ShelfEdit::IsChanged() const {
    return !std::ranges::equal(slots_, origin_, {}, &SellProduct::productId_, &SellProduct::productId_);
}

bool ShelfEdit::IsSwapped() const {
    // A swap carries originId_ along, while any other change leaves it in its slot. Starting from
    // A, B, replacing A with C keeps the origins A, B and gives false; swapping makes them B, A
    // and gives true.
    return !std::ranges::equal(slots_, origin_, {}, &SellProduct::originId_, &SellProduct::originId_);
}

bool ShelfEdit::TakesFromOtherShelf() const {
    return std::ranges::any_of(otherShelfIds_, [&](int id) { return Holds(id); });
}

bool ShelfEdit::LosesStock(int slot) const {
    return port::At(slots_, slot).stock_ > 0 && slots_[slot].originId_ != -1;
}

std::vector<int> ShelfEdit::GetNewSpRacks() const {
    std::vector<int> fresh;
    for (const std::vector<int>& row : shelf_->spRackIdList_) {
        for (const int id : row) {
            const auto holds = [id](const std::vector<int>& before) { return Contains(before, id); };
            if (std::ranges::none_of(originSpRacks_, holds) && !Contains(fresh, id)) fresh.push_back(id);
        }
    }
    return fresh;
}

// --- Trials ------------------------------------------------------------------------------------------------

ShelfEdit::Kind ShelfEdit::KindOf(const Slots& slots, int slot, int productId) {
    const int held = port::At(slots, slot).productId_;
    if (held == productId) return Kind::NONE;
    if (productId == -1) return Kind::REMOVE;
    if (Find(slots, productId) != -1) return Kind::SWAP;
    return held == -1 ? Kind::ADDNEW : Kind::CHANGE;
}

void ShelfEdit::Put(Slots& slots, int slot, int productId) const {
    const Kind kind = KindOf(slots, slot, productId);
    SellProduct& target = slots[slot];
    if (kind == Kind::NONE) return;
    // Whole records change places, with stock, setting progress and originId_, so a move within
    // the shelf neither refills nor loses anything.
    if (kind == Kind::SWAP) return std::swap(target, slots[Find(slots, productId)]);
    const int originId = target.originId_;
    if (kind == Kind::REMOVE) {
        target = {};
    } else if (origin_[slot].productId_ == productId) {
        target = origin_[slot];
    } else {
        // A product that began in another slot returns with the stock it had there. If A held 3 of
        // 10 in slot 0, was removed and is now put in slot 1, it gets 3, not 10: CostOf charges
        // nothing for it, so a full stock would be free.
        const int full = shelf_->GetMaxStock(), from = Find(origin_, productId);
        target = {productId, from == -1 ? full : origin_[from].stock_, full,
                  Data::productData[productId].setting_frame_, true};
    }
    target.originId_ = originId;
}

ShelfEdit::Slots ShelfEdit::With(int slot, int productId) const {
    Slots slots = slots_;
    Put(slots, slot, productId);
    return slots;
}

ShelfEdit::Slots ShelfEdit::WithTemplate(std::span<const int> productIds) const {
    Slots slots = slots_;
    const int count = static_cast<int>(std::min(slots.size(), productIds.size()));
    // First those that only move, so that none of them is replaced on the way.
    for (int slot = 0; slot < count; ++slot) {
        // With A, B on the shelf and C, A in the template, this pass swaps to B, A and the next
        // replaces B with C. In a single pass C would overwrite A, which would then be set anew
        // instead of moved.
        if (Find(slots, productIds[slot]) != -1) Put(slots, slot, productIds[slot]);
    }
    for (int slot = 0; slot < count; ++slot) {
        const ProductData* product = Data::productData.Find(productIds[slot]);
        if (!product || !PlayerData::GetInstance().product_find[product->id_]) {
            Put(slots, slot, -1);
        } else if (CanSell(*product)) {
            Put(slots, slot, product->id_);
        }
    }
    return slots;
}

int ShelfEdit::GetFullCost(int productId) const {
    return shelf_->GetProductSettingPayment(Kind::CHANGE, 0, productId, true);
}

std::int64_t ShelfEdit::CostOf(const Slots& slots) const {
    std::int64_t total = 0;
    for (int slot = 0; slot < std::ssize(slots); ++slot) {
        const int id = slots[slot].productId_;
        // Find gives the first slot of a product, so duplicates count once, and -1 for an empty
        // slot, which equals no index. Going from A, B to C, A costs C alone.
        if (Find(slots, id) == slot && !IsOriginProduct(id)) total += GetFullCost(id);
    }
    // Commit passes the sum on as an int, so it has to fit one.
    return std::min<std::int64_t>(total, INT32_MAX);
}

// --- Changes -----------------------------------------------------------------------------------------------

void ShelfEdit::Write(bool showEffect) {
    for (int i = 0; i < std::ssize(slots_); ++i) {
        const SellProduct& slot = slots_[i];
        shelf_->InitSellProduct(i);
        shelf_->sellProductId[i] = slot.productId_;
        shelf_->stock[i] = slot.stock_;
        shelf_->stock_max[i] = slot.stockMax_;
        shelf_->product_setting_cnt_[i] = slot.productSettingCount_;
        shelf_->isNowProductSetting_[i] = slot.isNowProductSetting_;
    }
    SpRackManager::GetInstance().Ch_spRackMain(*shelf_, -1, showEffect);
    shelf_->UpdateShelfAppearance();
    shelf_->SetParamData(true);
}

void ShelfEdit::Apply(Slots slots, bool showEffect) {
    slots_ = std::move(slots);
    Write(showEffect);
}

void ShelfEdit::Cancel() {
    slots_ = origin_;
    Write(false);
}

void ShelfEdit::Commit() {
    const std::int64_t total = GetTotalPayment();
    Trace(u"TotalPayment >> ", total);
    shelf_->Proc_payment(static_cast<int>(total));
    isPaid_ = true;
    const MapManager& maps = MapManager::GetInstance();
    for (const SellProduct& slot : slots_) {
        if (!IsOnOtherShelf(slot.productId_)) continue;
        const std::int64_t uId = maps.GetBuildingUidFromSellProduct(slot.productId_, shelf_->uId_);
        if (Building* other = uId == -1 ? nullptr : maps.GetBuildingByUid(uId, shelf_->MapId()))
            other->RemoveSellingProduct(slot.productId_);
    }
}

void ShelfEdit::ShowSpRackEffect() {
    const int count = static_cast<int>(GetNewSpRacks().size());
    // The exchange stands first so that the flag is cleared even when there is no new rack; a
    // leftover flag would set off the effect after a later edit.
    if (!std::exchange(shelf_->showSpRackEffect_, false) || count == 0) return;
    const Point center = shelf_->GetCenter();
    MyEffect::AddSpRack2(center.X - GameMap::SIZE_W / 2, center.Y - GameMap::SIZE_H / 2,
                         shelf_->GetMapChip()->GetGroundHeight(), 0, count);
}

void ShelfEdit::Finish() {
    // Changes that cost nothing, such as swaps and removals, stay without a Commit. After a Cancel
    // the slots equal origin_ again, so IsChanged below ends the method early.
    if (!isPaid_ && GetTotalPayment() > 0) Cancel();
    ShowSpRackEffect();
    if (!IsChanged()) return;
    DemandManager::GetInstance().UpdateShelfDemandFlag(*shelf_);
    shelf_->SetPlacementCharmBonus();
    if (shelf_->isNoProductSetShelf())
        PatternManager::GetInstance().UpdateMapPatternBonus(shelf_->MapId(), shelf_.Get());
    if (std::ranges::any_of(origin_,
                            [&](auto& slot) { return slot.productId_ != -1 && !Holds(slot.productId_); }))
        Topics::UpdateMapTopic(shelf_->MapId(), PlayerData::TOPICTYPE::BUILDING_CHARM, true);
    MainScreen::RedrawMap();
}

}  // namespace game
