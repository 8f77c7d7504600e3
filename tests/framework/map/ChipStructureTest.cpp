/*
 * Checks how the per-frame tables of a map model are read from the folder's files, chosen by frame
 * number, and turned or mirrored. A test describes models through AddModel and Structure(id), then
 * LoadFolder writes them out and reads them back, so edits to a source structure have to come
 * before that call. The assertions look at the loaded sets through GetFrameSet, with Costs turning
 * the route of one cell into a short word. Damaged files, structures without sets and the packed
 * text of a rotation come last.
 */
#include "framework/map/models/ChipStructure.h"

#include "tests/support/MapFixture.h"

namespace tarvex::framework {
namespace {

class ChipStructureTest : public MapTest {
  protected:
    void LoadFolder() {
        WriteFiles();
        Folder().Load(JarInflater(name_));
    }
    /// The cost of each direction from a cell of the footprint; the ring around it has -1.
    static std::string Costs(const FrameSet& set, int x, int y) {
        std::string costs;
        // The table is one cell larger than the footprint on every side, so cell (0, 0) lies at
        // (1, 1). Letters come out in the order up, right, down, left, and each is picked by its
        // enum value, so reordering Cost would break them.
        for (const Cost cost : set.Route.At(x + 1, y + 1))
            costs += "SMHNW"[static_cast<int>(cost)];
        return costs;
    }
};

TEST_F(ChipStructureTest, MakesRoutesByType) {
    const int stop = AddModel({1, 1}, RouteType::Stop).Id(), wide = AddModel({2, 1}, RouteType::Stop).Id();
    const int move = AddModel({1, 1}, RouteType::Move).Id(),
              custom = AddModel({1, 1}, RouteType::Custom).Id();
    Grid<FrameSet::Costs> route(3, 3);
    route[1][1] = {Cost::Weak, Cost::Stop, Cost::Move, Cost::None};
    Structure(custom).frames[0].route = route;
    LoadFolder();
    const auto set = [&](int id) -> const FrameSet& { return *Folder().Structure(id)->GetFrameSet(0); };

    EXPECT_EQ(Costs(set(stop), 0, 0), "MMMM");
    EXPECT_EQ(Costs(set(stop), 0, -1), "SSNS");  // only onto the model
    EXPECT_EQ(Costs(set(stop), -1, -1), "SSSS");
    // The way between two cells of one model costs Harf: to the right from the first cell, to the
    // left from the second.
    EXPECT_EQ(Costs(set(wide), 0, 0), "MHMM");
    EXPECT_EQ(Costs(set(wide), 1, 0), "MMMH");
    EXPECT_EQ(Costs(set(move), -1, 0), "SMSS");
    EXPECT_EQ(Costs(set(custom), 0, 0), "WSMN");
}

TEST_F(ChipStructureTest, KeepsItsTablesWhenTheModelHasAnotherSize) {
    const int id = AddModel({2, 1}, RouteType::Move).Id();
    MapFiles::Structure& source = Structure(id);
    // The file claims three cells where the model has two, so its heights of 7 must not arrive.
    source.size = {3, 1};
    source.frames[0].height = Grid<int>(3, 1, 7);
    source.frames[0].ranges = {{4, 9}};
    source.frames[0].nodes = {{.Id = 0, .Pos = {1, 2, 3}}, {.Id = 2, .Pos = {4, 5, 6}}};
    LoadFolder();
    const FrameSet& set = *Folder().Structure(id)->GetFrameSet(4);
    EXPECT_EQ(set.Height, Grid<int>(2, 1, 0));
    EXPECT_EQ(Costs(set, 1, 0), "MMMM");
    EXPECT_TRUE(set.Obstacle);
    // Nodes are stored at their Id, so Ids 0 and 2 make three entries, with an empty node in
    // between.
    ASSERT_EQ(set.UsageNodes()[0].size(), 3);
    EXPECT_EQ(set.UsageNodes()[0][1].Pos, Point());
    EXPECT_EQ(set.UsageNodes()[0][2].Pos, Point(4, 5, 6));
}

TEST_F(ChipStructureTest, ChoosesAndTurnsFrameSets) {
    // Drawn to the right from frame 4 on, made for the view from above; three directions, so that it is
    // turned and not mirrored.
    const ChipRotation rotation{{0, 4, 8, -1}, -1};
    const int id = AddModel({3, 2}, RouteType::Custom, {}, rotation).Id();
    auto& frames = Structure(id).frames;
    frames.resize(3);
    Grid<int> height(3, 2);
    int next = 0;
    for (int& cell : height)
        cell = next++;
    Grid<FrameSet::Costs> route(5, 4);
    route[1][1] = {Cost::Move, Cost::Harf, Cost::Weak, Cost::None};
    // Obstacles have three subcells per cell each way, 9 by 6 for 3 by 2 cells; borders have one
    // more column and row than the cells, 4 by 3.
    Grid<bool> obstacle(9, 6);
    obstacle[0][2] = true;
    Grid<FrameSet::Walls> borders(4, 3);
    borders[0][1] = {true, false};
    frames[0] = {.ranges = {{100, 200}},
                 .route = route,
                 .height = height,
                 .obstacle = obstacle,
                 .borders = borders,
                 .nodes = {{.Pos = {10, 20, 5}, .Dir = Dir::RIGHT, .Chara = 3}}};
    frames[0].objects.emplace_back().Id = 9;
    frames[1].ranges = {{2, 3}};
    frames[2].ranges = {{3, 3}};
    LoadFolder();
    ChipStructure& structure = *Folder().Structure(id);

    // Frames 0 and 1 lie in no range, so the first set serves them although its own range is 100
    // to 200. Frame 3 lies in both later ranges and must not get the set of frame 2.
    const FrameSet* plain = structure.GetFrameSet(0);
    EXPECT_EQ(plain->Height, height);
    EXPECT_EQ(plain->Objects.size(), 1);
    EXPECT_FALSE(structure.GetFrameSet(2)->Obstacle);
    EXPECT_NE(structure.GetFrameSet(2), structure.GetFrameSet(3));
    EXPECT_EQ(structure.GetFrameSet(1), plain);

    // The mirrored form swaps x and y: cell (2, 1) goes to (1, 2), up trades with left and right
    // with down, so MHWN reads NWHM.
    const FrameSet* flip = structure.GetFrameSet(10000);
    EXPECT_EQ(flip, structure.GetFrameSet(10001));
    EXPECT_TRUE(flip->Height.IsSize(2, 3));
    EXPECT_EQ(flip->Height[2][1], height[1][2]);
    EXPECT_EQ(Costs(*flip, 0, 0), "NWHM");
    EXPECT_TRUE(flip->Obstacle[2][0]);
    EXPECT_EQ(flip->Borders[1][0], (FrameSet::Walls{false, true}));
    const auto& node = flip->UsageNodes()[0][0];
    // Swapping x and y keeps the screen height and mirrors about x = 32, the middle of a cell: 64
    // - 10 = 54.
    EXPECT_EQ(node.Pos, Point(2 * 32 - 10, 20, 5));
    EXPECT_EQ(node.Dir, Dir::DOWN);
    EXPECT_EQ(flip->Objects.size(), 1);

    // Frame 4 is one quarter turn: (x, y) goes to (1 - y, x), and each cost moves on by one
    // direction, which makes NMHW of MHWN. Objects are dropped here, while the mirrored form keeps
    // them.
    const FrameSet* turned = structure.GetFrameSet(4);
    EXPECT_TRUE(turned->Height.IsSize(2, 3));
    EXPECT_EQ(turned->Height[0][1], height[0][0]);
    EXPECT_EQ(turned->Height[2][0], height[1][2]);
    EXPECT_EQ(Costs(*turned, 1, 0), "NMHW");
    EXPECT_EQ(turned->Objects.size(), 0);
    // Another set of the structure has turned forms of its own.
    EXPECT_FALSE(structure.GetFrameSet(8)->Height.IsSize(2, 3));
    EXPECT_EQ(structure.GetFrameSet(8)->Height[1][2], height[0][0]);
}

TEST_F(ChipStructureTest, MirrorsWhatIsDrawnInTwoDirections) {
    const int id = AddModel({2, 1}, RouteType::Move, {}, ChipRotation{{0, 4, -1, -1}, -1}).Id();
    LoadFolder();
    ChipStructure& structure = *Folder().Structure(id);
    EXPECT_FALSE(structure.IsFlip(3));
    EXPECT_TRUE(structure.IsFlip(4) && structure.IsFlip(10000));
    EXPECT_TRUE(structure.GetFrameSet(4)->Height.IsSize(1, 2));
}

TEST_F(ChipStructureTest, ClonesAFrameSetWithoutMirroringItsNodes) {
    const int id = AddModel({2, 1}, RouteType::Move).Id();
    Structure(id).frames[0].nodes = {{.Pos = {5, 6, 7}, .Dir = Dir::RIGHT, .Chara = 3}};
    LoadFolder();
    const FrameSet& source = *Folder().Structure(id)->Frames()[0];
    const auto copy = source.Clone();
    EXPECT_EQ(copy->Route, source.Route);
    const ChipStructure::ChipNode& node = copy->UsageNodes()[0][0];
    EXPECT_EQ(node.Pos, Point(5, 6, 7));
    EXPECT_EQ(node.Dir, Dir::RIGHT);
    EXPECT_EQ(node.Chara, -1);
}

TEST(GetRotateLocationTest, TurnsCells) {
    // A rotation of -1 has to wrap round to three quarter turns.
    const struct {
        int rot;
        Location to;
    } cases[] = {{0, {0, 0}}, {1, {1, 0}}, {2, {2, 1}}, {3, {0, 2}}, {-1, {0, 2}}};
    for (const auto& c : cases)
        EXPECT_EQ(ChipStructure::GetRotateLocation(c.rot, {0, 0}, 3, 2), c.to) << c.rot;
}

TEST_F(ChipStructureTest, LeavesTheFolderUnreadAfterDamage) {
    WriteFiles();
    Bytes damaged = MapFiles::WriteStructures(structures_);
    // The reader runs out of bytes before the end. A failed load must leave nothing half read,
    // since the same folder is loaded again below.
    damaged.resize(damaged.size() - 3);
    Write("chip.sys", damaged);
    EXPECT_THROW(Folder().Load(JarInflater(name_)), EOFException);
    EXPECT_TRUE(Folder().Structures.empty());
    WriteFiles();
    Folder().Load(JarInflater(name_));
    EXPECT_EQ(Folder().Structures.size(), 2);
}

TEST_F(ChipStructureTest, MayHaveNoFrameSets) {
    for (MapFiles::Structure& structure : structures_)
        structure.frames.clear();
    LoadFolder();
    EXPECT_EQ(Folder().Structures.size(), 2);
}

TEST(ChipRotationTest, StandsInATable) {
    EXPECT_EQ(ChipRotation().Pack(), u"////////////AA==");
    const ChipRotation rotation{{0, 4, -1, 12}, 2};
    ChipRotation read;
    read.UnPack(rotation.Pack());
    EXPECT_EQ(read.Frames, rotation.Frames);
    EXPECT_EQ(read.Priority, 2);
    EXPECT_THROW(read.UnPack(u"AAAA"), port::FormatException);
    std::optional<ChipRotation> none;
    Cell<std::optional<ChipRotation>>::Parse(u"", none);
    EXPECT_FALSE(none);
}

}  // namespace
}  // namespace tarvex::framework
