/*
 * Checks what a map asks to be drawn, in which order and at which depth, mostly without looking at
 * pixels. NotingMap replaces the drawing of a chip by a line of text, and the helpers of
 * MapRendering load such a map, run one pass and return its lines. A hook called during the
 * dynamic pass lets tests remove a building or throw in the middle of it. Later tests cover
 * allocations, touches behind buildings, balloons, and how the picture of a person is cut into
 * pieces of different depth at walls.
 */
#include "framework/engine/TarvexEngine.h"
#include "framework/map/SebEx.h"
#include "framework/world/BalloonObject.h"
#include "framework/world/TfFukidashi.h"
#include "tests/framework/map/Blocks.h"
#include "tests/support/CountAllocations.h"

namespace tarvex::framework {
namespace {

using testing::ElementsAre;
using Looks = ModelCore::Flags;

/// Notes what it is asked to draw: model, frame, height of the ground and of the floor, and depth offset.
struct NotingMap : TestMap {
    std::vector<std::string> statics, dynamics;
    std::function<void()> onRender;

    using TfMap::OnDynamicRender;
    using TfMap::OnStaticRender;

  protected:
    void OnStaticRenderMapChip(Graphics& g, TestChip&, TestModel& model, int frame, int ground, int floor,
                               TestBuilding* building) override {
        Note(statics, g, model, frame, ground, floor, building);
    }
    void OnDynamicRenderMapChip(Graphics& g, TestChip&, TestModel& model, int frame, int ground, int floor,
                                TestBuilding* building) override {
        Note(dynamics, g, model, frame, ground, floor, building);
        // The note is written first, so it is there even if the hook throws.
        if (onRender) onRender();
    }

  private:
    static void Note(std::vector<std::string>& notes, const Graphics& g, const TestModel& model, int frame,
                     int ground, int floor, const TestBuilding* building) {
        // Depth offsets are tenths. The extra half step keeps float error from changing the number
        // when ToInt cuts it off: -0.5 becomes -5.5 and then -5.
        notes.push_back(Concat(building ? u"building " : u"", model.id_, u":", frame, u" ", ground, u"/",
                               floor, u" ", ToInt(g.GetDepthOffset() * 10 - 0.5f))
                            .ToUtf8());
    }
};

class MapRendering : public Blocks {
  protected:
    /// Of one floor height.
    ModelCore& Add(int height, bool space, const Size& size = {1, 1}) {
        // The entry -1 makes the model let the ground show through in all frames; an empty list
        // makes it hide what lies below.
        ModelCore& core = AddModel(size, RouteType::Move, space ? std::vector{-1} : std::vector<int>());
        Structure(core.Id()).frames[0].height = Grid<int>(size.Width, size.Height, height);
        return core;
    }
    Ref<NotingMap> LoadNoting(const std::vector<std::string_view>& rows) {
        WriteFiles();
        WriteMap("test", rows);
        auto map = Make<NotingMap>();
        map->Load(name_, u"test");
        return map;
    }
    // Runs one pass and returns only its own notes; anything from an earlier pass is cleared
    // first.
    std::vector<std::string> Statics(NotingMap& map) {
        map.statics.clear();
        map.OnStaticRender(graphics_);
        return map.statics;
    }
    std::vector<std::string> Dynamics(NotingMap& map) {
        map.dynamics.clear();
        map.OnDynamicRender(graphics_);
        return map.dynamics;
    }

    Graphics graphics_;
};

TEST_F(MapRendering, DrawsEachCellDownToTheFirstModelThatHidesTheRest) {
    const int ground = Add(4, false).Id(), carpet = Add(3, true).Id();  // 2, 3
    const int house = Add(5, false, {2, 1}).Id();                       // 4
    const int arcade = Add(0, true, {2, 1}).Id();                       // 5
    for (const int id : {house, arcade})
        Folder().Core(id)->SetFlag(Looks::Building, true);
    // Each flag takes a model out of one pass only. It still counts as a layer there: the carpet
    // pushes the ground to -2 even where it is not drawn, and the house hides its ground even when
    // it is missing itself.
    Folder().Core(carpet)->SetFlag(Looks::NonStatics, true);
    Folder().Core(house)->SetFlag(Looks::NonDynamics, true);
    legend_['.'] = {{ground, 1}};
    legend_['c'] = {{carpet, 2}, {ground, 1}};
    legend_['-'] = {{ground, 1}, {carpet, 2}};  // never seen
    legend_['H'] = {{house, 0}, {ground, 1}};
    legend_['A'] = {{arcade, 0}, {ground, 1}};
    const auto map = LoadNoting({".c-", "..H", "..A"});

    // Notes come cell by cell, row by row, with the offset growing by a tenth per layer from the
    // top. A building is noted once, at its front cell, so (1, 1) under the house gives nothing,
    // while (1, 2) under the arcade gives its ground. The arcade stands on the ground, 4/4; the
    // house hides its ground and starts from 0, 0/5.
    EXPECT_THAT(Statics(*map), ElementsAre("2:1 0/4 -1",                         //
                                           "2:1 0/4 -2", "2:1 0/4 -1",           //
                                           "2:1 0/4 -1", "building 4:0 0/5 -1",  //
                                           "2:1 0/4 -1", "2:1 0/4 -2", "building 5:0 4/4 -1", "2:1 0/4 -2"));
    // The carpet lies on a ground of 4 and is 3 high itself, hence 4/7.
    EXPECT_THAT(Dynamics(*map), ElementsAre("2:1 0/4 -1", "3:2 4/7 -1", "2:1 0/4 -2", "2:1 0/4 -1",  //
                                            "2:1 0/4 -1",                                            //
                                            "2:1 0/4 -1", "2:1 0/4 -2", "building 5:0 4/4 -1", "2:1 0/4 -2"));
    EXPECT_EQ(graphics_.GetDepthOffset(), 0);

    // A new frame shows at once, a new layer after its report.
    map->Buildings()[0]->frame_ = 1;
    EXPECT_EQ(Statics(*map)[4], "building 4:1 0/5 -1");
    map->Build(carpet, 0, 0, 7, true);
    EXPECT_EQ(Dynamics(*map)[0], "3:7 4/7 -1");
}

TEST_F(MapRendering, ShowsTheGroundOfWhatIsBeingBuiltIfItsModelSaysSo) {
    const int ground = Add(4, false).Id();
    ModelCore& house = Add(5, false, {2, 1});
    house.SetFlag(Looks::Building, true);
    house.SetFlag(Looks::NonDynamics, true);
    house.SetBuildInfo(100, false);
    legend_['.'] = {{ground, 0}};
    const auto map = LoadNoting({"..."});
    map->Build(house.Id(), 1, 0, 0, false);
    ASSERT_TRUE(map->Buildings()[0]->IsConstructing());
    // The building covers cells 0 and 1, so only the ground of cell 2 is left. The unfinished
    // house itself moves to the dynamic pass, even though its model is marked NonDynamics.
    EXPECT_THAT(Statics(*map), ElementsAre("2:0 0/4 -1"));
    EXPECT_EQ(Dynamics(*map).size(), 2U);
    house.SetFlag(Looks::ShowConstructGround, true);
    // The flag is set on the model, so the map has to be told to build its list of chips anew.
    map->MapChanged();
    // Now the ground of all three cells is drawn.
    EXPECT_EQ(Statics(*map).size(), 3U);
}

TEST_F(MapRendering, HoldsABuildingThatIsRemovedWhileItIsDrawn) {
    legend_['H'] = {{AddHouse().Id(), 0}, {ground_, 0}};
    const auto map = LoadNoting({".H"});
    world_->Add(map);
    const Weak<TfBuilding> house = map->AllBuildings()[0];

    // The hook runs for every chip, so it destructs only while there is a building. The ground of
    // cell 0 is drawn first, so the house is gone from the map before its own turn comes.
    map->onRender = [&] {
        if (!map->AllBuildings().empty()) map->Destruct(*map->GetMapchip(1, 0));
    };
    EXPECT_THAT(Dynamics(*map).back(), testing::StartsWith("building"));
    // The removed building is held until the map's next update; only then may the weak pointer
    // expire.
    map->Update();
    EXPECT_TRUE(house.expired());
}

TEST_F(MapRendering, DrawsAnAddedChipUntilTheNextChange) {
    const auto map = LoadNoting({".."});
    map->AddRenderChip(true,
                       {map->GetMapchip(0, 0), Folder().Core(ground_)->chipModel_, 3, 1, 2, nullptr, -0.5f});
    EXPECT_THAT(Statics(*map), testing::SizeIs(3));
    EXPECT_THAT(map->statics.back(), testing::EndsWith(":3 1/2 -5"));
    map->MapChanged();
    EXPECT_THAT(Statics(*map), testing::SizeIs(2));
}

TEST_F(MapRendering, ALargeLayerGivesItsChipsTheDepthsOfABuilding) {
    const int house = AddBlock({2, 2}, 20, Graphics::GREEN).Id();
    legend_['H'] = {{house, 0}, {ground_, 0}};
    const auto built = Load({"...", "..H"}), plain = Load({"...", "..."});
    // The same model is put on the cell as a plain layer, without a building, so the depths have
    // to be worked out by hand afterwards.
    plain->GetMapchip(2, 1)->PushLayer(house, 0);
    TfMap::UpdateDepthMap(*plain, plain->GetMapchips());
    ForCells(plain->WholeMap(), [&](int xi, int yi) {
        const TfMapChip::DepthInfo &depth = plain->GetMapchip(xi, yi)->Depth,
                                   &expected = built->GetMapchip(xi, yi)->Depth;
        // Two by two cells ending at (2, 1) cover columns 1 and 2, so column 0 stays empty.
        EXPECT_EQ(depth.IsEmpty(), xi == 0);
        EXPECT_EQ(Point(depth.Left, depth.Right), Point(expected.Left, expected.Right));
    });
}

TEST_F(MapRendering, MirrorsWhatBelongsToATurnedBuilding) {
    ModelCore& core = AddModel({1, 1}, RouteType::Move, {}, ChipRotation{{0, 4, -1, -1}, -1});
    core.SetFlag(Looks::Building, true);
    const auto map = Load({"."});
    map->Build(core.Id(), 0, 0, 0, true);
    TestBuilding& building = *map->Buildings()[0];
    const auto rotate = [&](int frame) {
        float x = 1;
        // Both x and frame are changed in place, so the lambda returns what became of them.
        SebEx::Rotate(building, x, frame);
        return Point(ToInt(x), frame);
    };
    EXPECT_EQ(rotate(2), Point(1, 2));
    // Frame 4 is the second of two drawn directions, which counts as mirrored. Mirroring adds
    // 10000 to a plain frame and takes it from a mirrored one, so 2 becomes 10002 and back.
    building.SetFrame(4, false);
    EXPECT_EQ(rotate(2), Point(65, 10002));
    EXPECT_EQ(rotate(10002), Point(65, 2));
}

TEST_F(MapRendering, EndsAPassThatFails) {
    const auto map = LoadNoting({".."});
    map->onRender = [] { throw port::InvalidOperationException(u"test"); };
    EXPECT_THROW(map->OnDynamicRender(graphics_), port::InvalidOperationException);
    // An offset left over from the broken pass would shift whatever is drawn next with the same
    // graphics.
    EXPECT_EQ(graphics_.GetDepthOffset(), 0);
}

struct OpenMap : BlockMap {
    using TfMap::OnDynamicRender;
};

TEST_F(MapRendering, ASteadyMapNeedsNoMemory) {
    legend_['.'] = {{AddBlock({1, 1}, 0, Graphics::WHITE, false).Id(), 0}};
    const int house = AddBlock({2, 2}, 20, Graphics::GREEN).Id();
    ChipObject object;
    object.Offset = Point(0, 0, 20);
    Structure(house).frames[0].objects = {object};
    legend_['H'] = {{house, 0}, legend_['.'][0]};
    WriteFiles();
    WriteMap("test", {"....", "..H.", "....", ".H.."});
    const auto map = Make<OpenMap>();
    map->dynamic = true;
    map->Load(name_, u"test");
    for (const ShadeStyles style : {ShadeStyles::Surface, ShadeStyles::Point}) {
        map->style = style;
        const auto frame = [&] {
            graphics_.ResetRender();
            graphics_.BeginGLRender(true);
            map->OnDynamicRender(graphics_);
            graphics_.EndGLRender(true);
        };
        // Two frames may still allocate while buffers grow to their size; from the third on
        // nothing may. The warm-up is repeated for each style.
        frame();
        frame();
        EXPECT_EQ(support::CountAllocations(frame), 0);
    }
}

TEST_F(MapRendering, HidesTouchesBehindBuildings) {
    using Styles = ChipStructure::BlindStyles;
    const int house = AddHouse({2, 2}).Id();
    legend_['H'] = {{house, 0}, {ground_, 0}};
    const auto map = Load({"....", "....", "..H.", "...."});
    TestBuilding& building = *map->Buildings()[0];
    ChipStructure& structure = *building.Core()->Structure();
    // Points on the map's plane, in cells
    const auto blind = [&](float x, float y) {
        // Turns plane coordinates into pixels: x + y runs down the screen, x - y across it. Cells
        // (2, 2) for x and y thus give (32, 64).
        return building.CheckBlindArea(32 + (x - y) * 32, (x + y) * 16);
    };
    const struct {
        Styles style;
        Rect area;  // from and to, in percent
        bool back, middleLeft, front, outside;
    } kCases[] = {
        {Styles::None, {}, false, false, false, false},
        {Styles::All, {}, true, true, true, false},
        {Styles::Half, {}, true, false, false, false},
        {Styles::Custom, {0, 0, 100, 100}, true, true, true, false},
        {Styles::Custom, {0, 50, 50, 100}, false, true, false, false},
        {Styles::Custom, {50, 50, 100, 100}, false, false, true, false},
    };
    for (const auto& test : kCases) {
        SCOPED_TRACE(static_cast<int>(test.style));
        structure.BlindStyle = test.style;
        structure.BlindX = test.area.X, structure.BlindY = test.area.Y;
        structure.BlindW = test.area.Width, structure.BlindH = test.area.Height;
        EXPECT_EQ(blind(1.3f, 1.3f), test.back);
        EXPECT_EQ(blind(1.3f, 2.8f), test.middleLeft);
        EXPECT_EQ(blind(2.7f, 2.7f), test.front);
        EXPECT_EQ(blind(3.5f, 2), test.outside);
    }
}

TEST_F(MapRendering, BuildingsSpeakByPriority) {
    TarvexEngine::Types::Fukidashi.SetDefault<TfFukidashi>();
    const int low = TfFukidashi::Regist(u"low", Balloon::Blue, BalloonStyles::Normal, 0);
    const int high = TfFukidashi::Regist(u"high", Balloon::Blue, BalloonStyles::Normal, 2);
    legend_['H'] = {{AddHouse().Id(), 0}, {ground_, 0}};
    const auto map = Load({"H."});
    TestBuilding& house = *map->Buildings()[0];
    // A building can only speak once its map belongs to a world.
    EXPECT_THROW(house.SetFukidashi(u"nobody hears it", 10), port::InvalidOperationException);
    world_->Add(map);
    EXPECT_TRUE(house.SetFukidashi(Point(1, 2, 3), u"text", 10));
    // The offset counts from the middle of the cell, (32, 16).
    EXPECT_EQ(house.FukidashiObject()->Position, PointF(33, 18, 3));
    EXPECT_TRUE(house.SetFukidashi(high, 10));
    // A waiting balloon gives way only to one that is not below its priority; low and plain text
    // are both refused and the high one stays.
    EXPECT_FALSE(house.SetFukidashi(low, 10));
    EXPECT_FALSE(house.SetFukidashi(u"text", 10));
    EXPECT_EQ(house.FukidashiObject()->balloonId_, high);
    map->IgnoreFukidashi = true;
    EXPECT_FALSE(house.SetFukidashi(high, 10));
    // An id of -1 takes the balloon away and works even while the map ignores new ones.
    EXPECT_TRUE(house.SetFukidashi(-1, 10));
    EXPECT_EQ(house.FukidashiObject(), nullptr);
}

/// Parts of a person that reach over the neighbouring cells lie before or behind the walls there.
TEST_F(MapRendering, CutsPeopleAtWalls) {
    struct Wall {
        int xi, yi, dir;
    };
    constexpr Wall kLeft{1, 3, Dir::UP}, kRight{3, 1, Dir::LEFT}, kBelow{2, 2, Dir::DOWN};
    const struct {
        const char* name;
        PointF pos;
        float reach;
        std::vector<Wall> walls;
        // The outer edges get 100 pixels of room: 32 - 10 - 100 = -78 and 32 + 10 + 100 = 142.
        // Inner cuts are exact, at the cell's sides 0 and 64 or, for the two cells before it, at
        // its middle 32. A smaller depth puts a piece behind the wall, such as 57 against 63. At
        // the edge of the map there are no neighbours, so nothing is cut.
        std::string pieces;  // depth, and from where to where
    } kCases[] = {
        {"inside its cell", {32, 80}, 10, {kLeft, kRight}, "63: -78..142 "},
        {"no walls", {32, 80}, 40, {}, "63: -108..172 "},
        {"a wall to the left", {32, 80}, 40, {kLeft}, "57: -108..0 63: 0..172 "},
        {"and one to the right", {32, 80}, 40, {kLeft, kRight}, "57: -108..0 57: 64..172 63: 0..64 "},
        {"over the cells before it", {32, 92}, 8, {}, "75: -76..32 75: 32..140 "},
        {"a wall before it", {32, 92}, 8, {kBelow}, "75: 32..140 66: -76..32 "},
        {"at the edge of the map", {32, 10}, 40, {kLeft}, "5: -108..172 "},
    };
    for (const auto& test : kCases) {
        const auto map = Load({"....", "....", "....", "...."});
        for (const Wall& wall : test.walls)
            map->GetMapchip(wall.xi, wall.yi)->SetBorder(wall.dir, true);
        const auto person = Make<Pole>(map.Get());
        person->Position = test.pos;
        std::string pieces;
        for (const auto& [depth, clip] :
             person->GetRenderPartition(RectF(-test.reach, -50, 2 * test.reach, 50))) {
            pieces +=
                Concat(ToInt(depth), u": ", ToInt(clip.Left()), u"..", ToInt(clip.Right()), u" ").ToUtf8();
            // The person reaches 50 up from the feet; with 100 of room on both ends the clip
            // starts 150 above and is 250 high.
            EXPECT_EQ(clip.Top(), test.pos.Y - 150);
            EXPECT_EQ(clip.Height, 250);
        }
        EXPECT_EQ(pieces, test.pieces) << test.name;
    }
}

/// What can be walked into, such as a shelf from its front, may have people standing before it.
TEST_F(MapRendering, HidesPeopleBehindWhatTheyCannotWalkInto) {
    const int solid = AddHouse().Id(), open = AddHouse().Id();
    Structure(solid).type = RouteType::Stop;
    legend_['S'] = {{solid, 0}, {ground_, 0}};
    legend_['o'] = {{open, 0}, {ground_, 0}};
    const auto depthsBefore = [&](std::string_view left, std::string_view right) {
        // The person stands in (2, 2). Cell (2, 3) in the last row lies down to the left on the
        // screen, cell (3, 2) in the row above it down to the right.
        const auto map = Load({"....", "....", right, left});
        const auto person = Make<Pole>(map.Get());
        person->Position = {32, 92};
        std::vector<int> depths;
        for (const RenderPartition& piece : person->GetRenderPartition(8))
            depths.push_back(ToInt(piece.Depth));
        return depths;
    };
    EXPECT_THAT(depthsBefore("..o.", "...o"), ElementsAre(75, 75));
    // The right piece comes first. It keeps 75 before the open model, while the left one falls
    // back to 66 behind the solid one. With both solid the pieces agree and become one.
    EXPECT_THAT(depthsBefore("..S.", "...o"), ElementsAre(75, 66));
    EXPECT_THAT(depthsBefore("..S.", "...S"), ElementsAre(66));
}

}  // namespace
}  // namespace tarvex::framework
