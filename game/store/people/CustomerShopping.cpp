// What a customer buys, and how much.
#include "game/store/people/Customer.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/Sums.h"
#include "game/store/business/DemandManager.h"
#include "game/store/map/GameMap.h"
#include "game/store/map/MyEffect.h"
#include "game/store/people/HumanManager.h"

namespace game {
namespace {

// Decides which product a customer takes at a stop, how many units, and what it shows of its
// money, basket and gauges. GetBuyProduct leads: it collects the offers in stock, lets
// GetDesireProduct draw one by weight and GetBuyProductNum set the amount, then moves units from
// the building's stock into inChip_buyList. Income, basket size and the list of distinct products
// are all derived from that list, which holds one entry per unit until InitBuyList empties it.
// Fulfilled dreams are written to the customer's CustomerData instead, so emptying the basket does
// not undo them.
std::span<const Text> MoneyTexts(const Customer& customer) {
    const bool hasMoney = customer.flag_.Has(Human::FLAG_HAS_MONEY);
    using Texts = std::span<const Text>;
    switch (Checked(customer.c_data_).age_) {
        case CustomerData::AGE_MINOR:
            return hasMoney ? Texts(Define::CUSTOMER_MINOR_HAS_MONEY_TEXT)
                            : Define::CUSTOMER_MINOR_NO_MONEY_TEXT;
        case CustomerData::AGE_ADULT:
            return hasMoney ? Texts(Define::CUSTOMER_ADULT_HAS_MONEY_TEXT)
                            : Define::CUSTOMER_ADULT_NO_MONEY_TEXT;
        case CustomerData::AGE_ELDER:
            return hasMoney ? Texts(Define::CUSTOMER_ELDER_HAS_MONEY_TEXT)
                            : Define::CUSTOMER_ELDER_NO_MONEY_TEXT;
        default:
            // Any other age has no texts, so callers must cope with an empty span.
            return {};
    }
}

/// Whether the product would make the customer's dream in that slot come true.
bool FulfilsDream(const CustomerData& customer, std::size_t slot, int productId) {
    // A slot counts only while it holds a dream and nothing has been bought for it. The -1 test
    // also guards the lookup in dreamData.
    const int dream = customer.dream_[slot];
    return dream != -1 && customer.dreamProductIdBought_[slot] == -1 &&
           Contains(Data::dreamData[dream].dreamProduct_, productId);
}

bool IsDreamedOf(const CustomerData& customer, int productId) {
    for (std::size_t slot = 0; slot < customer.dream_.size(); ++slot) {
        if (FulfilsDream(customer, slot, productId)) return true;
    }
    return false;
}

void ShowTakenProduct(const Building& shelf, int productId, int count, int mapId) {
    constexpr Point kByRotation[] = {{0, 0}, {0, -20}, {30, -20}, {30, 0}};
    const Point at = PointOn(*shelf.Mapchip(), kByRotation);
    MyEffect::AddProductIcon(at.X, at.Y, 0, 8, productId, count, mapId);
}

}  // namespace

void Customer::InitBuyList() {
    inChip_buyList.clear();
}

void Customer::InitUsedChipIds() {
    usedChipIds_.fill(-1);
    usedChipNum_ = 0;
}

void Customer::ResgistUsedChipId(const Building& building) {
    // Ids beyond MAX_USED_CHIP are dropped while the counter goes on, so usedChipNum_ can exceed
    // the number of ids stored. Whoever walks the array by it must stop at the array's size.
    if (usedChipNum_ < MAX_USED_CHIP) port::At(usedChipIds_, usedChipNum_) = building.ModelId();
    usedChipNum_++;
}

// --- At a shelf ------------------------------------------------------------------------------------------

void Customer::GetBuyProduct(Building& building) {
    std::vector<BuyProductInfo> offers;
    for (int slot = 0; slot < building.GetTotalSellProduct(); ++slot) {
        const int product = building.sellProductId[slot];
        // Empty slots, sold-out slots and products already in the basket are passed over, so each
        // further loop at a shelf has to find something new.
        if (product != -1 && building.stock[slot] > 0 && !IsAlreadyBoughtProduct(product))
            offers.push_back({building.uId_, product, building.GetIncome(slot), slot});
    }
    // Planned loops cannot outnumber the offers: 3 loops with 2 offers become 2. With no offers it
    // drops to 0, which makes Task_BuyItem stop after this round, so it has to happen before the
    // early return.
    inChip_loopNum = std::min(inChip_loopNum, static_cast<int>(offers.size()));
    if (offers.empty()) {
        // Only a shelf with nothing to offer makes the customer complain; other building types are
        // passed over in silence.
        if (building.Type() != ChipModel::TYPE_SHELF) return;
        SetFukidashi2(FukidashiData::NO_PRODUCT);
        flag_.Set(FLAG_NO_PRODUCT_SHELF);
        return;
    }

    const BuyProductInfo chosen = offers.size() == 1 ? offers.front() : GetDesireProduct(building, offers);
    const int wanted = GetBuyProductNum(building, chosen);
    Trace(u">>>>> TOTAL BUY NUM ", wanted);
    // The stock stays as it is, but the caller still counts this loop as used.
    if (wanted == 0) return Trace(u"BUY NUM = 0  dont' buy anything this loop");

    // The smallest of wish, stock and room left wins: wanting 8 with 5 in stock and room for 3
    // takes 3.
    const int taken = std::min(
        {wanted, static_cast<int>(building.stock[chosen.sellIndex]), MAX_BUY_NUM - inChip_buyIndex()});
    if (taken > 0) {
        building.stock[chosen.sellIndex] -= taken;
        // The same record goes in once per unit, so 3 units add three entries and three times the
        // income.
        inChip_buyList.insert(inChip_buyList.end(), static_cast<std::size_t>(taken), chosen);
        ShowTakenProduct(building, chosen.productId, taken, mapId_);
    }
    if (const int ideas = DemandManager::GetInstance().GetDemandReward(chosen.productId); ideas > 0)
        MyEffect::AddIdea(ToInt(Position.X), ToInt(Position.Y), 0, 0, ideas, mapId_);
    if (Util::Hits(6)) SayFromSet(Data::productData[chosen.productId].fukidashiSet_);
    if (!c_data_->isFinishDreamEvent()) Ch_getDreamProduct(chosen.productId);
}

// Draws one offer with a chance in proportion to its weight. The weight is the slot's charm for
// this customer, doubled for a favourite and tripled for an open dream, so six times for both.
// Three offers of charm 10, one plain, one favourite and one dreamed of, weigh 10, 20 and 30, or
// about 17, 33 and 50 percent.
Customer::BuyProductInfo Customer::GetDesireProduct(Building& building,
                                                    std::span<const BuyProductInfo> list) const {
    const CustomerData& customer = Checked(c_data_);
    const bool regular = customer.IsRegular();
    std::vector<float> weights;
    float total = 0;
    for (const BuyProductInfo& offer : list) {
        const int product = offer.productId;
        // Compares addresses to find whether this is the product's first entry in the list. For a
        // regular, a product that fills several slots is doubled only there.
        const bool isFirstOfIts = &*std::ranges::find(list, product, &BuyProductInfo::productId) == &offer;
        auto weight = static_cast<float>(building.GetCharmCustomerBase(c_data_id, offer.sellIndex));
        // A regular goes by its liked products, other customers by their two regular products.
        if (regular ? isFirstOfIts && Ch_favoriteFood(product)
                    : product == customer.regularProductId1_ || product == customer.regularProductId2_)
            weight *= 2;
        if (IsDreamedOf(customer, product)) weight *= 3;
        weights.push_back(weight);
        total += weight;
    }

    std::size_t choice = 0;
    if (total <= 0) {
        // With no weight at all, each offer is equally likely.
        choice = static_cast<std::size_t>(Util::Random(static_cast<int>(list.size())));
    } else {
        // What the rounded percentages leave over goes to the last that has any weight.
        int draw = Util::Random(100);
        for (std::size_t i = 0; i < list.size() && draw >= 0; ++i) {
            // Skipping these keeps a weightless offer from being chosen while another has weight.
            if (weights[i] <= 0) continue;
            choice = i;
            // Shares are taken off until the draw falls below zero. With shares of 25 and 75, a
            // draw of 10 stops at the first, while 30 leaves 5 and goes on to the second.
            draw -= ToInt(Util::RateConvert(weights[i], 0.f, total, 0.f, 100.f, true));
        }
    }
    const BuyProductInfo& chosen = list[choice];
    const int columns = std::max(building.GetSellProductColumn(), 1);
    Trace(u">>>>>>>> Desire productID ", chosen.productId, u" index ", chosen.sellIndex, u" column ",
          chosen.sellIndex / columns, u" row ", chosen.sellIndex % columns);
    return chosen;
}

int Customer::GetBuyProductNum(Building& building, const BuyProductInfo& chosen) const {
    const CustomerData& customer = Checked(c_data_);
    const ProductData& product = Data::productData[chosen.productId];
    const SubTypeData& kind = Data::subTypeData[product.subType_];
    // Used as a divisor below, so it is kept at 1 or more.
    const int satisfaction = std::max(GetSatisfactoryPoint(), 1);

    // Quality 60 with a satisfaction of 20 gives 3, plus 0 to 4 at random. A demanding customer
    // thus buys fewer units from the same shelf.
    const int base = std::clamp(Util::Random(5) + building.GetQuality(-1) / satisfaction, 1, 99);
    const int economy =
        Util::Random(port::At(Define::BUSINESS_BUYNUM_BONUS, PlayerData::GetInstance().GetBusinessGrade()));
    const int boost = customer.isBoost() ? Util::Random(6) : 0;
    const int liking =
        port::At(kind.genderEffect_, customer.gender_) + port::At(kind.ageEffect_, customer.age_);
    // liking is the sum of two percentages, so dividing by 200 applies their average: 5 units with
    // 100 and 60 give 5 * 160 / 200 = 4. The division rounds down, so 1 unit with the same effects
    // becomes 0 and GetBuyProduct takes nothing.
    const int count = std::clamp(
        (base + economy + boost + customer.itemBonus_[ItemData::BUY_NUM_ADD]) * liking / 200, 0, 99);
    Trace(customer.name_, u" buy ", product.name_, u" satisfyPoint : ", satisfaction, u" : bonusEconomy ",
          economy, u" : boostBonus ", boost, u" total buy = ", count);
    return count;
}

int Customer::GetSatisfactoryPoint() const {
    // Entry 0 is for a customer with money, entry 1 for one without.
    return port::At(Checked(c_data_).satisfy_param_, flag_.Has(FLAG_HAS_MONEY) ? 0 : 1);
}

void Customer::Ch_getDreamProduct(int productId) {
    CustomerData& customer = Checked(c_data_);
    PlayerData& player = PlayerData::GetInstance();
    for (std::size_t slot = 0; slot < customer.dream_.size(); ++slot) {
        // The loop does not stop at the first match, since one product may fulfil dreams in
        // several slots.
        if (!FulfilsDream(customer, slot, productId)) continue;
        // Filling the slot makes FulfilsDream refuse it from now on, which also ends its extra
        // weight in GetDesireProduct.
        customer.dreamProductIdBought_[slot] = productId;
        player.flg_eventAct.Set(PlayerData::EVENT_ACT_INIT_CUSTOMER_DREAM_ITEM_BOUGHT);
        // The purchase that takes the count past 3 ends the dream event and shows no popup for
        // that slot.
        if (customer.GetDreamProductBoughtNum() > 3) {
            customer.SetFinishDreamEvent(true);
            customer.SetFlag2(CustomerData::FLAG2_TELLS_DREAM);
        } else {
            player.AddCustomerDreamPopup(c_data_id, static_cast<int>(slot), productId);
        }
    }
}

bool Customer::Ch_favoriteFood(int productId) const {
    return Contains(Checked(c_data_).likeProductId_, productId);
}

// --- At the register -------------------------------------------------------------------------------------

int Customer::GetBuyRegiRate(std::span<Building* const> equipments) const {
    const PlayerData& player = PlayerData::GetInstance();
    // The best single product sets the rate; more products do not add up. With nothing in stock it
    // stays 0.
    int rate = 0;
    for (const Building* equipment : equipments) {
        for (int slot = 0; slot < equipment->GetTotalSellProduct(); ++slot) {
            const int product = equipment->sellProductId[slot];
            if (product == -1 || equipment->stock[slot] == 0) continue;
            const SubTypeData& kind = Data::subTypeData[Data::productData[product].subType_];
            const int sum = port::At(kind.weatherEffect_, player.nowWeather_) +
                            port::At(kind.seasonEffect_, CElapsedTime::GetSeasonId(0)) +
                            port::At(kind.timeZoneEffect_, CElapsedTime::GetTimeZone());
            // The average of the three effects, rounded up: a sum of 200 gives 202 / 3 = 67.
            rate = std::max(rate, (sum + 2) / 3);
        }
    }
    Trace(u"[", c_data_id, u"]", Checked(c_data_).name_, u" Register buy rate = ", rate);
    return std::min(rate, 100);
}

// --- Its basket ------------------------------------------------------------------------------------------

bool Customer::IsAlreadyBoughtProduct(int productId) const noexcept {
    return std::ranges::find(inChip_buyList, productId, &BuyProductInfo::productId) != inChip_buyList.end();
}

// Keeps the order in which the products were first taken.
std::vector<int> Customer::GetUniqueBoughtProductList() const {
    std::vector<int> products;
    for (const BuyProductInfo& unit : inChip_buyList) {
        if (unit.productId != -1 && !Contains(products, unit.productId)) products.push_back(unit.productId);
    }
    return products;
}

// Uses the income noted when each unit was taken, not what the shelf would yield now.
int Customer::GetSumIncome() const noexcept {
    int sum = 0;
    for (const BuyProductInfo& unit : inChip_buyList)
        Accumulate(sum, unit.income);
    return sum;
}

float Customer::GetBuyListPercent() const {
    return Util::RateConvert(static_cast<float>(inChip_buyIndex()), 0.f, float{MAX_BUY_NUM}, 0.f, 100.f,
                             true);
}

Customer::BASKET_SIZE Customer::GetBasketSize() const {
    if (!hasBasket()) return BASKET_SIZE::NONE;
    const float percent = GetBuyListPercent();
    // The limits belong to the larger size: exactly 50 percent is MEDIUM and exactly 80 is LARGE.
    return percent < 50 ? BASKET_SIZE::SMALL : percent < 80 ? BASKET_SIZE::MEDIUM : BASKET_SIZE::LARGE;
}

// --- What it shows ---------------------------------------------------------------------------------------

void Customer::SetMoneyTextIndex() {
    const auto texts = MoneyTexts(*this);
    if (!texts.empty()) moneyTextIndex_ = Util::Random(static_cast<int>(texts.size()));
}

Text Customer::GetMoneyText() const {
    const auto texts = MoneyTexts(*this);
    // The list depends on FLAG_HAS_MONEY, which may have changed since the index was drawn, so the
    // index is checked again against the present list.
    return moneyTextIndex_ >= 0 && moneyTextIndex_ < std::ssize(texts) ? port::At(texts, moneyTextIndex_)
                                                                       : u"";
}

int Customer::GetHeartChargeValue() const {
    // The gauge is charged only in the last loop at a shelf, when the counter that Task_BuyItem
    // counts down stands at 1.
    if (!targetBuild_ || inChip_loopNum != 1) return 0;
    // The first condition wins if both flags are set. Without a flag, or with a condition other
    // than the two below, the charge is 0.
    const int condition = flag_effect_.Has(FLAG_EFFECT_HEART_GAUGE_CONDITION1)   ? c_data_->regularCondition1_
                          : flag_effect_.Has(FLAG_EFFECT_HEART_GAUGE_CONDITION2) ? c_data_->regularCondition2_
                                                                                 : -1;
    if (condition == CustomerData::CONDITION_SHELF_TOTAL_QUALITY) return Target()->GetQuality(-1);
    if (condition == CustomerData::CONDITION_SHELF_TOTAL_CHARM) return Target()->GetCharm(-1);
    return 0;
}

// 0 means that no gauge is being shown. Task_BuyItem has to test for it, since a charge of 0 would
// otherwise meet a requirement of 0.
int Customer::GetHeartRequireValue() const {
    if (flag_effect_.Has(FLAG_EFFECT_HEART_GAUGE_CONDITION1)) return Checked(c_data_).regularValue1_;
    if (flag_effect_.Has(FLAG_EFFECT_HEART_GAUGE_CONDITION2)) return Checked(c_data_).regularValue2_;
    return 0;
}

void Customer::Regist_getPresentGuage(int amount) {
    if (Checked(c_data_).flag2_ & CustomerData::FLAG2_MONTHLY_DROP_PRESENT) return;
    flag_effect_.Set(FLAG_EFFECT_PRESENT_GAUGE);
    getPresentGauge_ += amount;
    // Each new amount sets the counter back to its negative start, so gains in quick succession
    // add up in one gauge.
    cnt_getPresentGauge_ = -GET_PRESENT_GAUGE_WAIT;
}

}  // namespace game
