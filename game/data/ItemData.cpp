/*
 * Tracks the copies of an item that a product's sales earn and who holds them, then turns the
 * item's effects into numbers and texts. Init sets the three linked values: maxProcession_ counts
 * the copies, rewardLeft_ those still to be earned, and inUseCustomerId_ has a slot for each, -1
 * when free. The texts build on GetBonusValue, so they include the extra for a product at its top
 * level.
 */
#include "game/data/ItemData.h"

#include "base/text/Language.h"
#include "game/data/Data.h"
#include "game/shell/Util.h"

namespace game {

// --- Samples and who has them ------------------------------------------------------------------------------

int ItemData::GetMaxProcession() const {
    const ProductData* product = Data::productData.Find(product_);
    if (!product || product->soldReward_ == -1) return 0;
    // Thresholds of {100, 500, -1} give 2. Ch_ItemReward indexes the same list from the front, so
    // any -1 has to stand at the end.
    return static_cast<int>(
        std::ranges::count_if(product->rewardSoldRequire_, [](int sold) { return sold != -1; }));
}

void ItemData::Init() {
    maxProcession_ = rewardLeft_ = itemType_ == ITEMTYPE::FOR_CUSTOMER ? GetMaxProcession() : 0;
    inUseCustomerId_.assign(maxProcession_, -1);
}

void ItemData::NewGame() {
    BaseData::NewGame();
    Init();
}

/// The table may have gained or lost thresholds since the save: the copies that were earned stay.
void ItemData::OnDeserialized() {
    // Must be read before Init overwrites both numbers. With 3 copies and 1 left, 2 were earned;
    // if the table now has 4, then 2 are left, and if it has 1, none.
    const int earned = maxProcession_ - rewardLeft_;
    std::vector<int> users = std::move(inUseCustomerId_);
    Init();
    rewardLeft_ -= std::clamp(earned, 0, maxProcession_);
    if (rewardLeft_ == 0) SetRewardReady(false);
    // Makes both lists equally long, or the transform would write past the end of
    // inUseCustomerId_.
    users.resize(maxProcession_, -1);
    std::ranges::transform(users, inUseCustomerId_.begin(),
                           [](int id) { return Data::customerData.IdOrNone(id); });
}

void ItemData::Ch_ItemReward() {
    // Also shields the lookup below, which throws for an item without a product; such an item has
    // no copies left to earn.
    if (rewardLeft_ <= 0) return;
    const ProductData& product = Data::productData[product_];
    // The number of copies earned so far is the index of the next threshold: with 3 in total and 2
    // left, it is index 1.
    if (product.overall_sell_count_ >= port::At(product.rewardSoldRequire_, maxProcession_ - rewardLeft_))
        SetRewardReady(true);
}

void ItemData::RegistCustomerId(int customerId) {
    // Takes the first free slot and does nothing when there is none. A customer may fill several,
    // and UnRegistCustomerId frees one at a time.
    if (const int free = IListExtension::IndexOf(inUseCustomerId_, -1); free >= 0)
        inUseCustomerId_[free] = customerId;
}

void ItemData::UnRegistCustomerId(int customerId) {
    if (const int copy = IListExtension::IndexOf(inUseCustomerId_, customerId); copy >= 0)
        inUseCustomerId_[copy] = -1;
}

std::vector<int> ItemData::GetRegisteredCustomerIds() const {
    std::vector<int> users = inUseCustomerId_;
    std::erase(users, -1);
    return users;
}

// --- What a sample does ------------------------------------------------------------------------------------

bool ItemData::IsMaxLv() const {
    const ProductData* product = Data::productData.Find(product_);
    return product && product->isMaxLv();
}

// The kinds are indexes into this list, so its order has to match theirs.
std::array<int, ItemData::MAX> ItemData::CustomerParams() const {
    return {appearRateAdd_,
            enterRateAdd_,
            assetLv_,
            speedLv_,
            buyNumAdd_,
            stopDropGarbage_,
            notCareGarbage_,
            notCareQueue_,
            rivalEnterMinusRate_,
            customerGroupAppearRateAdd_,
            allTimeCanAppearRate_,
            midnightCanAppearRate_,
            morningCanAppearRate_,
            noonCanAppearRate_,
            eveningCanAppearRate_,
            nightCanAppearRate_};
}

int ItemData::GetBonusValue(int kind) const {
    // The extra is added even where the kind's own value is 0, so ask for a kind that the item
    // has. Switches are left as they are.
    return port::At(CustomerParams(), kind) + (IsMaxLv() && !IsSwitchParam(kind) ? maxLvAdd_ : 0);
}

CoutomerBonusInfo ItemData::GetCustomerBonusInfo() const {
    const auto params = CustomerParams();
    for (int kind = 0; itemType_ == ITEMTYPE::FOR_CUSTOMER && kind < MAX; kind++) {
        // The first kind in use wins. Values other than switches may be negative, so they are
        // compared with 0 for inequality.
        if (IsSwitchParam(kind) ? params[kind] > 0 : params[kind] != 0)
            return {kind, parameterText_, GetBonusValue(kind)};
    }
    return {};
}

Text ItemData::GetCustomerBonusParamText(int kind) const {
    if (kind < 0 || IsSwitchParam(kind)) return u"";
    const int value = GetBonusValue(kind);
    if (IsLevelParam(kind)) return Concat(u"+", value);
    if (kind == BUY_NUM_ADD) return Language::LT(u"<0>個", value);
    // A negative number brings its own sign: -5 gives -5%, 5 gives +5%.
    return value < 0 ? Concat(value, u"%") : Concat(u"+", value, u"%");
}

Text ItemData::GetItemExplainForCustomer(int kind, int previous) const {
    if (kind == APPEAR_RATE || kind == ENTER_RATE)
        return Language::LT(explain_, Concat(GetBonusValue(kind), u"%"));
    if (IsLevelParam(kind)) {
        constexpr std::u16string_view kGrades = u"EDCBAS";  // by which the customers' cards show the levels
        // A previous level of 1 and a bonus of 2 make 3, shown as B. The clamp keeps the index
        // within the letters as long as MAX_BONUS_LV is at most 5.
        const int level = std::clamp(previous + GetBonusValue(kind), 0, MAX_BONUS_LV);
        return Language::LT(explain_, Text(kGrades.substr(static_cast<std::size_t>(level), 1)));
    }
    return Language::LT(explain_, GetCustomerBonusParamText(kind));
}

}  // namespace game
