/*
 * Checks how lamps and walls colour the chips of a 6 by 6 map. Lamps are added between
 * BeginUpdate, which sets the base colour, and EndUpdate, after which the chips hold the results.
 */
#include "framework/map/LightMap.h"

#include "tests/support/MapFixture.h"

namespace tarvex::framework {
namespace {

class LightMapTest : public MapTest {
  protected:
    const Ref<TestMap> map_ = Load({"......", "......", "......", "......", "......", "......"});
    LightMap& light_ = *map_->Light;

    const TfMapChip& Chip(int xi, int yi) const { return *map_->GetMapchip(xi, yi); }
    Point LampAt(int xi, int yi) const { return map_->GetCellPosition(xi, yi) + Point(32, 0); }
};

TEST_F(LightMapTest, ShinesAsFarAsItReaches) {
    EXPECT_THROW(light_.AddPointLight({}, 0, 10), Exception);
    light_.EndUpdate();
    EXPECT_EQ(Chip(0, 0).SurfaceColor, -1);

    light_.BeginUpdate(Color(10, 20, 30));
    light_.AddPointLight(LampAt(2, 2), Color(100, 0, 250), 80);
    light_.EndUpdate();
    // Lamp and base are added per channel and capped: 30 + 250 stays at 255.
    EXPECT_EQ(Chip(2, 2).PointColor, Color(110, 20, 255));
    EXPECT_EQ(Chip(2, 2).SurfaceColor.G(), 20);
    // With only one corner lit this would be (110 + 3 * 10) / 4 = 35, so more means that
    // neighbouring corners got light too.
    EXPECT_GT(Chip(2, 2).SurfaceColor.R(), 35);  // a quarter of what its corners have
    EXPECT_LT(Chip(3, 2).PointColor.R(), Chip(2, 2).PointColor.R());
    EXPECT_EQ(Chip(5, 5).PointColor, Color(10, 20, 30));
    EXPECT_EQ(Chip(5, 5).SurfaceColor, Color(10, 20, 30));

    // Another update begins anew, also for the cells beside its area.
    light_.BeginUpdate({2, 2, 1, 1}, Color(1, 1, 1));
    light_.EndUpdate();
    EXPECT_EQ(Chip(2, 2).SurfaceColor, Color(1, 1, 1));
    EXPECT_NE(Chip(1, 1).SurfaceColor, Color(1, 1, 1));
}

TEST_F(LightMapTest, IsStoppedByWalls) {
    map_->Build(wall_, 3, 1, true);
    map_->Build(wall_, 3, 2, true);
    map_->Build(wall_, 3, 3, true);
    for (int yi = 1; yi <= 3; ++yi)
        map_->GetMapchip(3, yi)->SetBorder(Dir::LEFT, true);
    light_.BeginUpdate(0);
    light_.AddBorderLines(std::vector{wall_});
    light_.AddPointLight(LampAt(2, 2), Color(200, 200, 200), 160);
    light_.EndUpdate();
    EXPECT_GT(Chip(1, 2).PointColor.R(), 100);
    // The chip is about 72 pixels from the lamp, well within its reach of 160, so only the wall
    // can keep it dark.
    EXPECT_EQ(Chip(4, 2).PointColor.R(), 0);
}

}  // namespace
}  // namespace tarvex::framework
