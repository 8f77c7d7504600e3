// What several of the customers' screens show in the same way.
#pragma once

#include "game/Prelude.h"

#include <array>
#include <vector>

namespace tarvex {
class Graphics;
}

namespace game {

class CustomerData;
class Human;
class ItemData;

using CustomerList = std::vector<CustomerData*>;

/// The room gets richer with each condition that is met.
int GetRoomFrame(const CustomerData& customer);
/// Of the sheet of grades.
int GetLevelFrame(int level);

/// The product that a sample is of; without one, the empty box.
struct SamplePicture {
    explicit SamplePicture(const ItemData* item = nullptr);

    int img = -1, frame = 0;
};

/// A customer's chances in percent in one store.
struct CustomerChances {
    static constexpr int kTimeZones = 5;
    using ByTimeZone = std::array<int, kTimeZones>;

    CustomerChances() = default;
    CustomerChances(const CustomerData& customer, int mapId);
    /// The store of the person, or else the one that is shown.
    static int GetStore(const Human* person);

    int appear = 0;
    int enter = 0;  // as it would be without a queue at the registers
    bool crowded = false;
    int likedProductImg = -1;  // of a product on sale that brings the customer in
    ByTimeZone byTimeZone{};
};

/// A bar for each time of day. With earlier values, the bars grow from those again and again.
void DrawAppearGauge(Graphics& g, int x, int y, int barWidth, int height,
                     const CustomerChances::ByTimeZone& values,
                     const CustomerChances::ByTimeZone* prevValues = nullptr, int frame = 0);

}  // namespace game

// The lines of a table for the panel of those bars, with uids from `uid` to `uid` + 11. The layout class S
// has timeAppearRate_ and OnDrawAppearGauge.
// clang-format off
#define APPEAR_GAUGE_ZONE(uid, zone) \
    Sprite(uid + 2 + zone, {uid, LT, 4 + 17 * zone, 19, 12, 12}, IconSeb::ICON_TIME).Frame(zone), \
    TextBox(uid + 7 + zone, {uid, LT, 1 + 17 * zone, 8, 18, 10}, u"<0>", {7, Tone("white+1")}).Outline(kBlack).Args(Var<&S::timeAppearRate_, zone>)
#define APPEAR_GAUGE(uid, parent, x, y, alpha) \
    Box(uid, {parent, LT, x, y, 90, 32}, kWhite).Lines(Tone("cream-1")).Alpha(alpha), \
    Hook(uid + 1, {uid, LT, 5, 2, 10, 17}, Call<&S::OnDrawAppearGauge>), \
    APPEAR_GAUGE_ZONE(uid, 0), APPEAR_GAUGE_ZONE(uid, 1), APPEAR_GAUGE_ZONE(uid, 2), APPEAR_GAUGE_ZONE(uid, 3), APPEAR_GAUGE_ZONE(uid, 4)
// clang-format on
