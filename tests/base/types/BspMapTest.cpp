#include "base/types/BspMap.h"

#include <gtest/gtest.h>

#include <random>

using namespace tarvex;

namespace {

struct Box : IBspObject {
    explicit Box(std::optional<RectF> rect) : rect(rect) {}
    std::optional<RectF> GetBspRect() const override { return rect; }
    std::optional<RectF> rect;
};

using Found = std::vector<Box*>;

TEST(BspMap, FindsObjectsByTheirCells) {
    BspMap<Box> map(64, 64);
    EXPECT_TRUE(map.GetRange(0, 0, 64, 64).empty());
    Box wide(RectF(10, 10, 100, 20)), negative(RectF(-10, -10, 5, 5)), nowhere(std::nullopt);
    map.Add(wide);
    map.Add(negative);
    map.Add(nowhere);
    EXPECT_EQ(map.Count(), 2);
    EXPECT_EQ(map.GetRange(0, 0, 64, 64), Found{&wide});
    EXPECT_EQ(map.GetRange(-500, -500, 2000, 2000), (Found{&negative, &wide}));
    EXPECT_TRUE(map.GetRange(200, 0, 10, 10).empty());

    wide.rect = RectF(300, 300, 10, 10);
    map.Update(wide);
    EXPECT_TRUE(map.GetRange(0, 0, 128, 64).empty());
    EXPECT_EQ(map.GetRange(256, 256, 64, 64), Found{&wide});
    map.Add(wide);
    EXPECT_EQ(map.Count(), 2);
    map.Remove(wide);
    EXPECT_TRUE(map.GetRange(256, 256, 64, 64).empty());
    map.Update(wide);
    EXPECT_EQ(map.Count(), 2);
}

TEST(BspMap, MissesNoOverlap) {
    std::minstd_rand random;
    const auto number = [&](int from, int to) {
        return static_cast<float>(static_cast<int>(random() % static_cast<unsigned>(to - from)) + from);
    };
    BspMap<Box> map(50, 30);
    std::vector<Box> boxes(100, Box(std::nullopt));
    for (int round = 0; round < 20; round++) {
        for (Box& box : boxes) {
            box.rect = RectF(number(-400, 400), number(-400, 400), number(1, 90), number(1, 90));
            map.Update(box);
        }
        const RectF area(number(-400, 400), number(-400, 400), 70, 70);
        const Found found = map.GetRange(area.X, area.Y, area.Width, area.Height);
        for (Box& box : boxes) {
            const bool overlaps = box.rect->X < area.Right() && area.X < box.rect->Right() &&
                                  box.rect->Y < area.Bottom() && area.Y < box.rect->Bottom();
            EXPECT_LE(overlaps, std::ranges::count(found, &box));
            EXPECT_LE(std::ranges::count(found, &box), 1);
        }
    }
}

}  // namespace
