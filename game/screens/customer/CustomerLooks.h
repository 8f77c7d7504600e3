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
class Customer;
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
    static int GetStore(const Customer* person);

    int appear = 0;
    int enter = 0;  // as it would be without a queue at the registers
    // What the customer thinks of the store, by the conditions; -1 point: not a condition of this customer's
    std::array<int, 5> points{}, bonus{};
    bool crowded = false;
    int likedProductImg = -1;  // of a product on sale that brings the customer in
    ByTimeZone byTimeZone{};
};

/// A bar for each time of day. With earlier values, the bars grow from those again and again.
void DrawAppearGauge(Graphics& g, int x, int y, int barWidth, int height,
                     const CustomerChances::ByTimeZone& values,
                     const CustomerChances::ByTimeZone* prevValues = nullptr, int frame = 0);

}  // namespace game
