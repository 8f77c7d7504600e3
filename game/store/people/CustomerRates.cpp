// How likely a customer is to come by and to come in.
#include "game/store/people/HumanManager.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/store/Topics.h"
#include "game/store/map/MapManager.h"

namespace game {
namespace {

// Works out, in percent, how likely a customer is to turn up and then to enter a store. Turning up
// draws on the customer's own data, its job's time zones, the store's charm, liked products on
// sale, business and weather. For entering, GetEnterStoreRateInfo scores five conditions, and
// these values are their indices in points_ and bonus_. A condition that is fully met adds a bonus
// to the customer's base rate, then empty shelves and long queues take penalties off.
// GetEnterStoreRate hands out the result with a lower limit, along with the reasons against
// entering.
enum EnterCondition { kLikedProduct, kTopic, kCharm, kWill, kCleanliness };

// The -1 test comes first, so an empty liked slot is never looked up in the product table.
bool IsOnSale(int mapId, int productId) {
    return productId != -1 && Contains(port::At(PlayerData::GetInstance().sellProduct_, mapId),
                                       Data::productData.Find(productId));
}

// Either exemption is enough: an area that does not mind queues, or an item bonus. A customer
// whose area is -1 has no area exemption, and that test must stay ahead of the lookup.
bool MindsQueues(const CustomerData& customer) {
    const bool patientArea = customer.area_ != -1 &&
                             port::At(MapManager::GetInstance().customerAreaNotCareRegiQueue, customer.area_);
    return !patientArea && customer.itemBonus_[ItemData::NOT_CARE_QUEUE] == 0;
}

}  // namespace

int HumanManager::GetAppearRate(int customerId) const {
    const CustomerData& customer = Data::customerData[customerId];
    return std::clamp(customer.baseAppearRate_ + customer.itemBonus_[ItemData::APPEAR_RATE], 0, 100);
}

int HumanManager::GetTimeZoneAppearRate(int customerId, int timezone) const {
    const CustomerData& customer = Data::customerData[customerId];
    // The time zone is also an offset into the item bonuses, so those entries must follow
    // MIDNIGHT_CAN_APPEAR_RATE one after another in the order of the time zones.
    const int rate = port::At(Data::jobData[customer.baseJob_].appearRate_, timezone) +
                     customer.itemBonus_[ItemData::ALLTIME_CAN_APPEAR_RATE] +
                     port::At(customer.itemBonus_, ItemData::MIDNIGHT_CAN_APPEAR_RATE + timezone);
    return std::clamp(rate, 0, 100);
}

int HumanManager::GetAppearRate(int mapId, int customerId, bool /*hasMoney*/) const {
    const CustomerData& customer = Data::customerData[customerId];
    const PlayerData& player = PlayerData::GetInstance();
    // Charm between 0 and the area's maximum is mapped onto the range between the two APPEAR_RATE
    // entries.
    int rate = Util::RateConvert(MapManager::GetInstance().GetSellingProductCharm(-1, mapId), 0,
                                 Data::areaData[player.GetAreaId(mapId)].charmMax_, Define::APPEAR_RATE[0],
                                 Define::APPEAR_RATE[1], true);
    for (int slot = 0; slot < std::ssize(customer.likeProductId_); ++slot) {
        // The bonus depends on the slot, so the order of the liked products matters and the rate
        // table needs an entry for each slot.
        if (IsOnSale(mapId, customer.likeProductId_[slot])) rate += port::At(Define::LIKE_PRODUCT_RATE, slot);
    }
    const int business = port::At(Define::BUSINESS_APPEAR_CHANCE_BONUS, player.GetBusinessGrade());
    const int weather = port::At(Define::WEATHER_APPEAR_CHANCE_BONUS, player.nowWeather_);
    // The inner clamp comes before the bonuses, so surplus charm cannot hide bad weather: 130 with
    // a weather bonus of -20 ends at 80, where a single clamp would give 100.
    rate = std::clamp(std::clamp(rate, 0, 100) + business + weather +
                          (player.flg_fever ? Define::FEVER_APPEAR_CHANCE_BONUS : 0),
                      0, 100);
    Trace(u"id ", customerId, u" ", customer.name_, u" 景気ﾎﾞｰﾅｽ: ", business, u" 天気ﾎﾞｰﾅｽ: ", weather,
          u" 出現確率 : ", rate, u" %");
    return rate;
}

// Scales from 0 to 5 with the share of liked products on sale: 2 out of 4 give 10 / 4 = 2.5. Empty
// slots still count in the divisor, and an empty list returns 0 before any division.
float HumanManager::GetAppearAverage(int mapId, int customerId) const {
    const std::vector<int>& liked = Data::customerData[customerId].likeProductId_;
    const auto onSale = std::ranges::count_if(liked, [&](int product) { return IsOnSale(mapId, product); });
    return liked.empty() ? 0 : static_cast<float>(5 * onSale) / static_cast<float>(liked.size());
}

// --- Coming in -------------------------------------------------------------------------------------------

void HumanManager::EnterStoreRateInfo::SetPoint(int index, int norma, int current) {
    // What asks for nothing is always met.
    const std::int64_t percent = norma == 0 ? 100 : std::int64_t{current} * 100 / norma;
    // A negative norma means the condition does not apply: -1 points and no bonus. Otherwise 30
    // against a norma of 40 scores 75, and 50 against 40 makes 125, cut to 100. The 64-bit product
    // keeps a large current value from overflowing.
    const int points = norma < 0 ? -1 : static_cast<int>(std::clamp<std::int64_t>(percent, 0, 100));
    port::At(points_, index) = points;
    // The bonus is all or nothing; 99 points earn none of it.
    port::At(bonus_, index) = points == 100 ? customer_->enterCondition_offset_ : 0;
}

void HumanManager::EnterStoreRateInfo::SetPoint100(int index) {
    SetPoint(index, 100, 100);
}

HumanManager::EnterStoreRateInfo HumanManager::GetEnterStoreRateInfo(int mapId, int customerId) const {
    CustomerData& customer = Data::customerData[customerId];
    const PlayerData& player = PlayerData::GetInstance();
    const MapManager& maps = MapManager::GetInstance();
    EnterStoreRateInfo info(customer);

    const bool findsLiked =
        std::ranges::any_of(customer.likeProductId_, [&](int id) { return IsOnSale(mapId, id); });
    info.SetPoint(kLikedProduct, customer.enterCondition_likeProduct_, findsLiked ? 1 : 0);
    info.SetPoint(kTopic, customer.enterCondition_topic_, Topics::GetMapTopic(mapId));
    info.SetPoint(kCharm, customer.enterCondition_charm_, maps.GetTotalShelfCharm(mapId, true));
    info.SetPoint(kWill, customer.enterCondition_clerkWill_, GetClerkTotalWill(mapId));
    info.SetPoint(kCleanliness, customer.enterCondition_dirtiness_,
                  maps.GetMap(mapId).garbageManager_->getMapCleanPercent());
    // A condition that does not apply stays at -1, so the item cannot earn a bonus for it. This
    // must come before the next test, so that a customer who ignores garbage is not given the
    // Dirty reason either.
    if (info.points_[kCleanliness] != -1 && customer.itemBonus_[ItemData::NOT_CARE_GARBAGE] == 1)
        info.SetPoint100(kCleanliness);
    if (info.points_[kCleanliness] != -1 && info.points_[kCleanliness] < 100)
        info.reason_ |= ReasonsForNotEnterStore::Dirty;

    const int own = customer.baseEnterRate_ + customer.itemBonus_[ItemData::ENTER_RATE] +
                    Util::Sum(info.bonus_) +
                    (customer.IsRegular() ? Define::CUSTOMER_REGULAR_BONUS_ENTER_STORE_RATE : 0);
    // The customer's own share is capped before the player's offset is added, so 120 with an
    // offset of -10 gives 90, not 100. originalRate_ keeps the value from before the penalties
    // below.
    info.rate_ = info.originalRate_ =
        std::min(std::min(own, 100) + player.customerEnterStoreRateOffset_, 100);

    const auto deter = [&](int reason, int penalty) {
        info.reason_ |= reason;
        info.rate_ = std::max(info.rate_ - penalty, 0);
    };
    if (maps.GetSellingProductNum(-1, mapId, true) == 0)
        deter(ReasonsForNotEnterStore::NoProduct, Define::STORE_ENTER_RATE_MINUS_NO_PRODUCT);
    if (maps.GetMaxRegisterQueueNum(mapId) > Define::REGISTER_QUEUE_OVER && MindsQueues(customer))
        deter(ReasonsForNotEnterStore::Crowded, Define::STORE_ENTER_RATE_MINUS_REGI_CROWED);
    return info;
}

// The minimum applies even after both penalties, and reason still reports what put the customer
// off.
int HumanManager::GetEnterStoreRate(int mapId, int customerId, int& reason) const {
    const EnterStoreRateInfo info = GetEnterStoreRateInfo(mapId, customerId);
    reason = info.reason_;
    return std::max(info.rate_, Define::MIN_ENTER_STORE_RATE);
}

int HumanManager::GetEnterStoreRate(int mapId, int customerId) const {
    int reason = 0;
    return GetEnterStoreRate(mapId, customerId, reason);
}

/// The better off its samples make a customer, the likelier it does.
bool HumanManager::BringsMoney(const CustomerData& customerData, int roll) {
    const auto& byEconomy = Define::BUSINESS_MONEY_BONUS;
    // Sample levels 0 to 5 map onto 0 to 50 minus the bonus of grade 0. If that bonus is 10, level
    // 5 gives 40, and at grade 0 the threshold below becomes 50 - 40 - 10 = 0.
    const int bySamples =
        Util::RateConvert(customerData.itemBonus_[ItemData::ASSETLV], 0, 5, 0, 50 - byEconomy[0], true);
    return roll >= 50 - bySamples - port::At(byEconomy, PlayerData::GetInstance().GetBusinessGrade());
}

}  // namespace game
