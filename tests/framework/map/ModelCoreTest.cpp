/*
 * Checks what a model answers about itself: direction and size for a frame, the frames in which it
 * counts as space, its sheet, and the usage places read from its structure file. The first tests
 * need only AddModel. The places need a full round through the files, since the model sees the
 * fixture's structure only after WriteFiles and Folder().Load.
 */
#include "framework/map/models/ModelCore.h"

#include "tests/support/MapFixture.h"

namespace tarvex::framework {
namespace {

class ModelCoreTest : public MapTest {};

TEST_F(ModelCoreTest, KnowsItsDirections) {
    const struct {
        std::array<int, 4> frames;
        int frame, rotation, base;
    } cases[] = {
        {{0, 4, -1, -1}, 5, 1, 0},
        {{0, 4, -1, -1}, 3, 0, 0},
        {{4, 8, 12, 16}, 2, -1, -1},
        {{3, 3, -1, -1}, 3, 0, 2},  // a direction without pictures takes part
    };
    // The expected directions agree with taking the greatest start that isn't above the frame, the
    // first one on a tie. Frame 5 passes the start at 4 and gives 1, while frame 2 lies below all
    // of 4, 8, 12 and 16 and gives -1. The base agrees with the same search for frame 0, where a
    // start of -1 can win.
    for (const auto& c : cases) {
        const ModelCore& core = AddModel({2, 1}, RouteType::Move, {}, ChipRotation{c.frames, -1});
        EXPECT_EQ(core.GetRotation(c.frame), c.rotation);
        EXPECT_EQ(core.GetRotationBase(), c.base);
    }
    const ModelCore& core = AddModel({2, 1}, RouteType::Move, {}, ChipRotation{{0, 4, -1, -1}, -1});
    EXPECT_EQ(core.GetRotationNum(), 2);
    EXPECT_EQ(core.GetSize(3), Size(2, 1));
    EXPECT_EQ(core.GetSize(5), Size(1, 2));
    // Here 10000 counts as a frame past 4, so the size is turned. CheckSpace, in contrast, treats
    // 10005 like 5.
    EXPECT_EQ(core.GetSize(10000), Size(1, 2));
    const ModelCore& fixed = AddModel({2, 1}, RouteType::Move);
    EXPECT_EQ(fixed.GetRotation(0), -1);
    EXPECT_EQ(fixed.GetSize(5), Size(2, 1));
}

TEST_F(ModelCoreTest, IsASpaceInSomeFrames) {
    const ModelCore& some = AddModel({1, 1}, RouteType::Move, {3, 5});
    EXPECT_TRUE(some.CheckSpace(3) && some.CheckSpace(10005));
    EXPECT_FALSE(some.CheckSpace(4));
    // A single -1 in the list stands for each frame that the sheet has.
    const ModelCore& all = AddModel({1, 1}, RouteType::Move, {-1});
    EXPECT_TRUE(all.CheckSpace(19));
    EXPECT_FALSE(all.CheckSpace(20));  // the sheet has no such frame
    ModelCore& none = AddModel({1, 1}, RouteType::Move);
    EXPECT_FALSE(none.CheckSpace(0));
    // Without a sheet the model is a space in any case, even with an empty list.
    none.seb_ = -1;
    EXPECT_TRUE(none.CheckSpace(7));
}

TEST_F(ModelCoreTest, FindsItsSheetAndPlaces) {
    ModelCore& core = AddModel({1, 3}, RouteType::Move);
    EXPECT_TRUE(core.Check(ModelCore::Flags::Building));
    EXPECT_FALSE(AddModel({1, 1}, RouteType::Move).Check(ModelCore::Flags::Building));
    core.seb_ = 1000;
    EXPECT_EQ(core.GetSeb(), package_.seb[0].Get());
    // A number that leads to no sheet can end in two ways: 2003 gives null, a plain 4 throws.
    EXPECT_EQ(core.GetSeb(2003), nullptr);
    core.seb_ = 4;
    EXPECT_THROW(core.GetSeb(), port::IndexOutOfRangeException);
    core.seb_ = 0;

    EXPECT_EQ(core.GetNodeGroupNum(0), 0);  // the structures aren't loaded
    auto& source = Structure(core.Id());
    source.frames[0].nodes = {{.Id = 0}, {.Id = 1}, {.Id = 2, .Dir = 3}};
    source.frames[0].queues = {{.Group = 0, .Interval = 7}};
    source.usageCapacity = 2;
    WriteFiles();
    Folder().Load(JarInflater(name_));
    EXPECT_EQ(core.GetUsageNodeNum(0, 0), 3);
    EXPECT_EQ(core.GetUsageNodeNum(0, 1), 0);
    EXPECT_EQ(core.GetUsageCapacity(0, 0), 2);
    EXPECT_EQ(core.GetUsageNode(0, 0, 2)->Dir, 3);
    EXPECT_EQ(core.GetUsageNode(0, 0, 3), nullptr);
    EXPECT_EQ(core.GetQueueData(0, 0)->Interval, 7);
    EXPECT_EQ(core.GetQueueData(0, 1), nullptr);
    // The capacity never exceeds the number of nodes: 2 stays 2 with three nodes, but 5 is cut to
    // 3.
    core.Structure()->UsageCapacity = 5;
    EXPECT_EQ(core.GetUsageCapacity(0, 0), 3);
}

}  // namespace
}  // namespace tarvex::framework
