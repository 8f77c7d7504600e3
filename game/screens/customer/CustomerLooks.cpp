/*
 * Turns customer and store data into values and pictures for the customer screens. It picks sprite
 * frames, gathers a customer's chances of appearing and entering a store, and draws those chances
 * as bars per time of day.
 */
#include "game/screens/customer/CustomerLooks.h"

#include "base/types/Graph.h"
#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "game/state/Helpers.h"
#include "game/store/people/Customer.h"
#include "game/store/people/HumanManager.h"

namespace game {

int GetRoomFrame(const CustomerData& customer) {
    return port::At(Data::jobData[customer.baseJob_].roomFrame_, customer.GetConditionCompletedNum());
}

int GetLevelFrame(int level) {
    // Level -1 gives frame 0 and level 0 gives frame 1; anything above the maximum stays on the
    // last frame.
    return std::clamp(level + 1, 0, ItemData::MAX_BONUS_LV + 1);
}

SamplePicture::SamplePicture(const ItemData* item) {
    if (const ProductData* product = item ? Data::productData.Find(item->product_) : nullptr) {
        img = product->img_;
        frame = product->GetSebFrame();
    }
}

CustomerChances::CustomerChances(const CustomerData& customer, int mapId) {
    const HumanManager& people = HumanManager::GetInstance();
    const HumanManager::EnterStoreRateInfo info = people.GetEnterStoreRateInfo(mapId, customer.id_);
    points = info.points_;
    bonus = info.bonus_;
    appear = people.GetAppearRate(customer.id_);
    crowded = (info.reason_ & HumanManager::ReasonsForNotEnterStore::Crowded) != 0;
    // A crowded store shows the original rate from the info record, not the current rate of
    // entering.
    enter = crowded ? info.originalRate_ : people.GetEnterStoreRate(mapId, customer.id_);
    if (!crowded)
        Trace(u"[UpdateCustomerInfo] rate = ", enter, u", GetEnterStoreRateInfo.rate = ", info.rate_, u", ",
              enter == info.rate_);
    if (const ProductData* liked = Data::productData.Find(customer.GetEnterRateUpProductId()))
        likedProductImg = liked->img_;
    for (int zone = 0; zone < kTimeZones; ++zone)
        byTimeZone[zone] = people.GetTimeZoneAppearRate(customer.id_, zone);
}

int CustomerChances::GetStore(const Customer* person) {
    // Without a person, the current map stands in for the store.
    return person ? person->mapId_ : S::CurrentMapId();
}

void DrawAppearGauge(Graphics& g, int x, int y, int barWidth, int height,
                     const CustomerChances::ByTimeZone& values, const CustomerChances::ByTimeZone* prevValues,
                     int frame) {
    constexpr int kStep = 17, kGrowFrames = 10, kPeriod = 30;
    constexpr Color kAlways{110, 200, 110}, kSometimes{45, 150, 240};
    for (int zone = 0; zone < CustomerChances::kTimeZones; ++zone) {
        // The bar moves from the old value to the new one in frames 0 to 9, rests until frame 29
        // and then starts over.
        const int value = prevValues ? Graph::Easing((*prevValues)[zone], values[zone], kGrowFrames,
                                                     std::min(frame % kPeriod, kGrowFrames))
                                     : values[zone];
        // Adding 50 rounds to the nearest pixel: height 17 at 50 percent gives 9, while 2 percent
        // gives 0 and draws nothing.
        if (const int bar = (height * value + 50) / 100; bar > 0)
            g.FillRect(x + kStep * zone, y + height - bar, barWidth, bar,
                       value == 100 ? kAlways : kSometimes);
    }
}

}  // namespace game
