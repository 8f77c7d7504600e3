/*
 * Checks single map chips: their stack of layers, the cost of stepping to a neighbour, the groups
 * that may pass, obstacles inside a cell, and surface light. For steps, a helper loads a map of
 * two cells and asks the left chip about the way to the right, so both models take part in each
 * answer. Model builds the route data for these cases, with the same cost in each direction.
 */
#include "framework/map/TfMapChip.h"

#include "tests/support/MapFixture.h"

namespace tarvex::framework {
namespace {

class TfMapChipTest : public MapTest {
  protected:
    /// The step from a chip with the first model to one with the second.
    TfMapChip::RouteCost Step(int from, int to) {
        legend_['a'] = {{from, 0}};
        legend_['b'] = {{to, 0}};
        return Load({"ab"})->GetMapchip(0, 0)->GetRouteCost(Dir::RIGHT);
    }
    int Model(Cost cost, int ok, int no) {
        ModelCore& core = AddModel({1, 1}, RouteType::Custom);
        core.SetRoute({}, ok, no);
        FrameSet::Costs costs;
        costs.fill(cost);
        // The grid is three by three for a model of one cell. Filling it evenly makes the result
        // independent of the entry that is read.
        Structure(core.Id()).frames[0].route = Grid<FrameSet::Costs>(3, 3, costs);
        return core.Id();
    }
};

TEST_F(TfMapChipTest, KeepsItsPlaceAndLayers) {
    const auto map = Load({"...", "..."});
    // The floor comes first among the numbers, before the column and the row.
    TfMapChip chip(map.Get(), 2, 5, 7);
    EXPECT_EQ(chip.Xi(), 5);
    EXPECT_EQ(chip.Yi(), 7);
    EXPECT_EQ(chip.Floor(), 2);
    chip.PushLayer(0, 0);
    chip.PushLayer(1, 2);
    EXPECT_EQ(chip.ModelId(), 1);
    EXPECT_EQ(chip.Layers()[1].ModelId(), 0);
    chip.PopLayer();
    chip.PopLayer();
    // One pop more than there are layers: an empty chip stays empty and answers -1.
    chip.PopLayer();
    EXPECT_EQ(chip.ModelId(), -1);
    // On a chip without layers this makes the first one, hence the length of 1.
    chip.SetModelId(1, 3);
    EXPECT_EQ(chip.Length(), 1);
    EXPECT_EQ(chip.ToString(), u"(5,7) [1]model1");
}

TEST_F(TfMapChipTest, CostsWhatBothSidesAskFor) {
    const int move = Model(Cost::Move, 3, 50), half = Model(Cost::Harf, 3, 50),
              weak = Model(Cost::Weak, 3, 50);
    const int stop = Model(Cost::Stop, 3, 70), costly = Model(Cost::Weak, 30000, 50);
    // With 3 as the cost of a free step, Harf on one side gives 30, and Weak against Harf gives
    // 60. Where a side stops, its own 70 is the answer whichever way the step goes. The cost of
    // 30000 would grow too large and is capped at 32767.
    const struct {
        int from, to, cost;
        bool ok;
    } cases[] = {{move, move, 3, true},      {move, half, 30, true},  {half, move, 30, true},
                 {weak, half, 60, true},     {move, stop, 70, false}, {stop, move, 70, false},
                 {move, costly, 32767, true}};
    for (const auto& c : cases) {
        const auto step = Step(c.from, c.to);
        EXPECT_EQ(step.Cost, c.cost) << c.from << c.to;
        EXPECT_EQ(step.OK(), c.ok) << c.from << c.to;
    }
    EXPECT_EQ(Step(move, stop).ProhibitCost, 70);
    // The layers below decide where the top one doesn't.
    const int nothing = Model(Cost::None, 1, 10);
    // Makes the top layer a space in each frame, so that the layer below it still counts.
    Folder().Core(nothing)->spaceFrames_ = {-1};
    legend_['a'] = {{nothing, 0}, {half, 0}};
    const auto map = Load({"a."});
    EXPECT_EQ(map->GetMapchip(0, 0)->GetRouteCost(Dir::RIGHT).Cost, 30);
    EXPECT_FALSE(map->GetMapchip(0, 0)->CheckRoute(Dir::UP));
    // Upwards lies the edge of the map, where no neighbour can name a cost.
    EXPECT_EQ(map->GetMapchip(0, 0)->GetRouteCost(Dir::UP).Cost, 1000);
}

TEST_F(TfMapChipTest, LetsGroupsThrough) {
    const int staff = Model(Cost::Move, 1, 50), cell = Model(Cost::Move, 1, 50);
    Folder().Core(staff)->SetRoute(std::vector{2, 3}, 1, 50);
    Structure(cell).frames[0].groups = Grid<std::vector<int>>(1, 1, {5});
    // The groups come from the chip that is entered, whether they are set on the model or on the
    // cell. Leaving such a chip for plain ground asks for none.
    EXPECT_EQ(Step(ground_, staff).Groups, PassGroups({2, 3}));
    EXPECT_EQ(Step(ground_, cell).Groups, PassGroups({5}));
    EXPECT_TRUE(Step(staff, ground_).Groups.IsEmpty());
}

TEST_F(TfMapChipTest, KnowsWhatIsBlockedInIt) {
    const int house = AddHouse({2, 1}).Id();
    // Each cell has three by three parts, so two cells need six columns. Column 4 is part 4 - 3 =
    // 1 of the second cell, which is why only the chip at 2,0 is blocked in its middle.
    Grid<bool> blocked(6, 3);
    blocked[1][4] = true;
    Structure(house).frames[0].obstacle = blocked;
    legend_['h'] = {{house, 0}, {ground_, 0}};
    const auto map = Load({"..h"});
    EXPECT_FALSE(map->GetMapchip(0, 0)->GetObstacle());
    EXPECT_FALSE(map->GetMapchip(1, 0)->GetObstacle().IsBlocked(1, 1));
    EXPECT_TRUE(map->GetMapchip(2, 0)->GetObstacle().IsBlocked(1, 1));
}

TEST_F(TfMapChipTest, AddsTheLightOfItsModel) {
    TfMapChip chip;
    EXPECT_EQ(chip.GetSurfaceColor(0xFF0000), -1);
    chip.SurfaceColor = Color(16, 32, 48);
    // Each channel is added on its own and capped: 240 + 16 gives 255, not 256, and doesn't spill
    // into the next one.
    EXPECT_EQ(Color(chip.GetSurfaceColor(0xF00000)), Color(255, 32, 48));
}

}  // namespace
}  // namespace tarvex::framework
