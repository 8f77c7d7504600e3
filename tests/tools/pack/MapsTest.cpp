/*
 * Packs map sources with pack::MakeMaps and either loads them as the game does or compares the
 * message of the error. The fixture writes models.txt, which says how each model is built, and a
 * test writes shop.txt, which lays the models out. Both have to be there before Pack is called,
 * and names used in a map have to stand among the models.
 */
#include "tools/pack/Maps.h"

#include "framework/map/models/ChipFolder.h"
#include "tests/support/MapFixture.h"

namespace tarvex::framework {
namespace {

using testing::HasSubstr;

class MapsTest : public MapTest {
  protected:
    MapsTest() {
        // Indented lines belong to the model or merge above them. A merge picks the frame by the
        // neighbours: the three rows of a pattern are those above, beside and below the piece,
        // which is the 1 in the middle.
        Source("models.txt",
               "view isometric 64x32 delux\n"
               "model 0 GRASS 1x1 move passing\n"
               "model 1 WALL 1x1 stop      // a comment\n"
               "  height 5\n"
               "  walls up,left\n"
               "model 2 SHELF 2x1 enter:down capacity:1\n"
               "  use 10,20 up\n"
               "  use 30,40,5 left\n"
               "  wait 1,2 down\n"
               "  line outside straight 6 right\n"
               "  blocked 010000/000000/000001\n"
               "  object 3:4 front\n"
               "merge WALL\n"
               "  000/010/000 3\n"
               "  000/011/000 4\n");
    }

    void Source(const std::string& name, std::string_view text) {
        host::files::Write((data_.Path() / "maps" / name).string(), text);
    }
    std::map<std::string, port::Bytes> Pack() {
        return pack::MakeMaps((data_.Path() / "maps").string(), "maps");
    }
    // Empty if packing succeeds. None of the expected messages is found in an empty string, so a
    // mistake that goes unnoticed fails its test.
    std::string Error() {
        try {
            Pack();
        } catch (const std::exception& error) {
            return error.what();
        }
        return "";
    }
};

TEST_F(MapsTest, MakesMapsThatLoad) {
    // The building made here has to get the number and the size that models.txt gives to SHELF, 2
    // and 2x1; otherwise the map would refer to another building.
    const int shelf = AddHouse({2, 1}).Id();
    ASSERT_EQ(shelf, 2);
    // The second grid lies over the first, and a dot leaves the cell as it is. The spaces behind
    // "grid" are there to be ignored. The number after a colon is the frame, as in SHELF:2.
    Source("shop.txt",
           "key g GRASS\n"
           "key # WALL:7 GRASS\n"
           "key S SHELF:2\n"
           "\n"
           "grid\n"
           "ggg#\n"
           "gggg\n"
           "\n"
           "grid                 \n"
           "....\n"
           ".S..\n");
    for (const auto& [file, content] : Pack())
        Write(file, content);
    const auto map = Make<TestMap>();
    map->Load(name_, u"shop");
    EXPECT_EQ(map->Width(), 4);
    ASSERT_EQ(map->Buildings().Size(), 1);
    TestBuilding& building = *map->Buildings()[0];
    EXPECT_EQ(building.frame_, 2);
    // The merge overrides the 7 of the key: with no other WALL around it, the pattern 000/010/000
    // gives frame 3.
    EXPECT_EQ(map->GetMapchip(3, 0)->Frame(), 3);  // a piece by itself
    EXPECT_EQ(map->GetMapchip(3, 0)->GetFloorHeight(), 5);
    EXPECT_TRUE(map->GetMapchip(3, 0)->GetBorder(Dir::LEFT));

    const FrameSet& set = *building.GetFrameSet();
    EXPECT_EQ(building.GetUsageNodeNum(0), 2);
    EXPECT_EQ(building.GetUsageCapacity(0), 1);
    // The third number of a "use" line is optional and ends up in the third coordinate of the
    // point.
    EXPECT_EQ(set.UsageNodes()[0][1].Pos, Point(30, 40, 5));
    EXPECT_EQ(set.QueueNodes()[0][0].Dir, Dir::DOWN);
    EXPECT_EQ(set.Queue[0].PriorityDir, Dir::RIGHT);
    EXPECT_EQ(set.Objects[0].Layer, ChipObject::Layers::Front);
    // A cell has three by three points, so a 2x1 model has three rows of six. The 1 in the first
    // row of "blocked" is the point 1,0, and the one in the last row is 5,2.
    EXPECT_TRUE(set.Obstacle.At(1, 0) && set.Obstacle.At(5, 2));
    // It is entered from below alone, and one can walk within it.
    map->Build(ground_, 1, 0, true);
    EXPECT_TRUE(set.Route.At(1, 2)[Dir::UP] == ChipStructure::Cost::Move);
    EXPECT_TRUE(set.Route.At(1, 0)[Dir::DOWN] == ChipStructure::Cost::Stop);
    EXPECT_TRUE(set.Route.At(1, 1)[Dir::RIGHT] == ChipStructure::Cost::Move);
    EXPECT_TRUE(set.Route.At(2, 1)[Dir::RIGHT] == ChipStructure::Cost::Stop);
}

TEST_F(MapsTest, TellsWhereAMistakeIs) {
    // A place is the line, and in a grid the column too, both counted from 1. A missing grid is
    // told one line past the end. The fill begins at 1 and is 3 wide, so it would reach column 3
    // of a map that has 0 to 2. SHELF fits with put at 0 0 and takes 1,0 as well, yet lies off the
    // map as the first letter of a grid: the two don't count from the same cell.
    const struct {
        const char *text, *error;
    } cases[] = {
        {"key g GRASS\ngrid\ngg\ngxg\n", "maps/shop.txt:4:3: the row has 3 cells, not 2"},
        {"key g GRASS\ngrid\ngg\ngx\n", "maps/shop.txt:4:2: there is no key x"},
        {"key g STONE\n", "maps/shop.txt:1: there is no model STONE"},
        {"key g GRASS\nkey S SHELF\ngrid\nSg\n", "maps/shop.txt:4:1: the model lies partly off the map"},
        {"key g GRASS\ngrid\ngg\ngg\n\ngrid\ngg\n", "maps/shop.txt:8: the grid has fewer rows"},
        {"key g GRASS\n", "maps/shop.txt:2: there is no grid"},
        {"map\n", "maps/shop.txt:1: nothing is known of \"map\""},
        {"size 3 3\nfill GRASS 1 1 3 1\n", "maps/shop.txt:2: this reaches beyond the map"},
        {"size 3 3\nput SHELF 0 0\nput WALL 1 0\n", "maps/shop.txt:3: line 2 has put something on 1,0"},
        {"size 3 3\nput SHELF:up 0 0\n", "maps/shop.txt:2: SHELF can't face that way"},
    };
    for (const auto& c : cases) {
        Source("shop.txt", c.text);
        EXPECT_THAT(Error(), HasSubstr(c.error));
    }
    // This replaces the models that the cases above build on, so it has to come last.
    Source("models.txt", "view isometric 64x32 delux\nmodel 1 WALL 1x1 stop\n  use 3,4 north\n");
    EXPECT_THAT(Error(), HasSubstr("maps/models.txt:3: \"north\" is none of up, right, down, left"));
}

}  // namespace
}  // namespace tarvex::framework
