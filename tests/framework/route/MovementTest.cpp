/*
 * Tests how a single person gets along on small maps: finding a way, keeping clear of obstacles,
 * going to buildings, following others, opening doors and going on after loading. Tasks are put
 * into task_ first and take effect only when Frames or Walk moves the world on. The maps are drawn
 * as rows of letters that legend_ turns into models, so the fixture has to fill in its own letters
 * before Open. Results are read from the person's position and from what Person and DoorMap noted.
 */
#include "base/io/StreamUtil.h"
#include "tests/framework/route/People.h"

namespace tarvex::framework {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Movement : public PeopleTest {
  protected:
    Movement() {
        shop_ = AddHouse({2, 1}).Id();
        legend_['S'] = {{shop_, 0}, {ground_, 0}};
        // Only its lower side is open.
        const int stand = AddModel({1, 1}, RouteType::Move).Id();
        Structure(stand).passing = true;
        // Cells have 3 by 3 parts; filling the first six blocks the upper two rows and leaves the
        // row with Yi 2.
        auto& obstacle = Structure(stand).frames[0].obstacle = Grid<bool>(3, 3);
        std::fill_n(obstacle[0], 6, true);
        legend_['o'] = {{stand, 0}};
    }

    int shop_;
};

TEST_F(Movement, FindsItsWay) {
    const struct {
        const char* name;
        std::vector<std::string_view> rows;
        Location from, to;
        // The cell where it starts counts too, so a way of four steps has 5 and staying in place
        // has 1.
        std::size_t cells;  // that it comes through
    } kCases[] = {
        {"straight", {"....."}, {0, 0}, {4, 0}, 5},
        {"around one corner", {"...", "##.", "##."}, {0, 0}, {2, 2}, 5},
        {"around walls", {".....", ".###.", "....."}, {2, 0}, {2, 2}, 7},
        {"up and down", {"..#...", "#.#.#.", "#...#."}, {0, 0}, {5, 2}, 12},
        {"to its own place", {"."}, {0, 0}, {0, 0}, 1},
        {"through cells with obstacles", {"....", ".oo.", "...."}, {0, 1}, {3, 1}, 4},
        {"around a corner with obstacles", {"..o.", "##o.", "##.."}, {0, 0}, {3, 2}, 6},
    };
    for (const auto& c : kCases) {
        SCOPED_TRACE(c.name);
        Open(c.rows);
        const auto person = AddPerson(c.from.Xi, c.from.Yi);
        // A little beside the centre, to see that the walk ends at the exact point and not just in
        // the right cell.
        const PointF goal = Center(c.to.Xi, c.to.Yi) + PointF(3, 1);
        person->task_->AddRoute(Point(goal), true);
        EXPECT_EQ(person->GetTargetPoint(), goal);
        const std::vector<Location> cells = Walk(*person);
        EXPECT_EQ(cells.size(), c.cells);
        for (const Location& cell : cells)
            EXPECT_NE(map_->GetMapchip(cell.Xi, cell.Yi)->ModelId(), wall_);
        EXPECT_EQ(person->Position, goal);
    }
}

TEST_F(Movement, StaysInTheFreePartsOfCells) {
    Open({".ooo."});
    const auto person = AddPerson(0, 0);
    person->task_->AddRoute(Point(Center(4, 0)), true);
    int inside = 0;
    while (!person->task_->Empty()) {
        Frames(1);
        const TfMap::GridCell at = map_->GetGridLocation(person->Position);
        // Only the middle stand is looked at: it has a stand on either side, so the person can't
        // change rows there on its way in or out.
        if (at.Cell.Xi != 2) continue;
        ++inside;
        EXPECT_EQ(at.Part.Yi, 2);
    }
    // Without this the test would also pass if the person never came through that cell.
    EXPECT_GT(inside, 0);
}

TEST_F(Movement, WalksToBuildings) {
    Open({"......",  //
          "...S..",  // covers (2, 1) too
          "......"});
    const Ref<TfBuilding> shop = Self(map_->GetMapchip(3, 1)->GetBuilding());
    const auto person = AddPerson(0, 1);
    person->task_->AddRoute(shop.Get());
    Walk(*person);
    // The shop covers (2, 1) and (3, 1). Coming from the left, the person is done at the first of
    // its cells.
    EXPECT_EQ(person->GetLocation(), Location(2, 1));
    EXPECT_EQ(person->GetBuilding(), shop);

    // Where it was there is something else now: it goes to that place.
    person->task_->AddRoute(shop.Get());
    // The task was added while the shop still stood, so it keeps the place to go to. The Ref in
    // this test keeps the object itself alive for the checks below.
    map_->Destruct(*map_->GetMapchip(3, 1));
    Walk(*person);
    EXPECT_EQ(person->GetLocation(), Location(3, 1));

    // A building that is gone is refused at once, as is none at all, and a refused call leaves no
    // task behind.
    EXPECT_THROW(person->task_->AddRoute(shop.Get()), Exception);
    EXPECT_THROW(person->task_->AddQueue(nullptr, 0, -1), Exception);
    EXPECT_TRUE(person->task_->Empty());
}

TEST_F(Movement, GoesOnWithItsNextTaskWhenThereIsNoWay) {
    Open({"..."});
    const auto person = AddPerson(0, 0);
    // This point lies outside the map, so there is no way. The person stays where it is, and the
    // task ends within the same frame, along with the two that follow it.
    person->task_->AddRoute(-500, -500, true);
    person->task_->AddDir(Dir::DOWN);
    person->task_->AddRouteGroup(std::array{2, 3});
    person->task_->Add(Make<Task>(Id(99)));
    Frames(1);
    EXPECT_EQ(person->Position, Center(0, 0));
    EXPECT_EQ(person->dir_, Dir::DOWN);
    EXPECT_EQ(person->routeGroup_, RouteGroup({2, 3}));
    // Nobody knows that one.
    Frames(3);
    // A task with an unknown id is neither dropped nor skipped: it stays at the front.
    EXPECT_EQ(person->task_->FirstId(), Id(99));
    // Without a way the route consists of the target alone.
    EXPECT_EQ(person->GetRoute(-500, -500), std::vector{Point(-500, -500)});
}

TEST_F(Movement, TellsWhenItPassesChips) {
    Open({"....."});
    const auto person = AddPerson(0, 0);
    TfMapChip* const chips[] = {map_->GetMapchip(1, 0), map_->GetMapchip(2, 0)};
    person->AddPassageHook(chips, 0, {1, 2});
    // The number before the arguments is a delay in frames. This one is set off in the same frame
    // as the hook without a delay and calls two frames later, although the person has left the
    // chips by then.
    person->AddPassageHook(chips, 2, {3});
    Frames(1);
    EXPECT_THAT(person->hooks, IsEmpty());
    // Setting the position jumps over (1, 0); one of the chips is enough to set off both hooks.
    person->Position = Center(2, 0);
    Frames(1);
    EXPECT_THAT(person->hooks, ElementsAre(1, 2));
    person->Position = Center(4, 0);
    Frames(1);
    EXPECT_THAT(person->hooks, ElementsAre(1, 2));
    Frames(1);
    EXPECT_THAT(person->hooks, ElementsAre(1, 2, 3));
}

TEST_F(Movement, FollowsOthers) {
    Open({".........."});
    const auto leader = AddPerson(0, 0), follower = AddPerson(0, 0);
    follower->task_->AddTrace(leader.Get());
    // The trace is a task too, so the leader has no tracer before the first update.
    Frames(1);
    EXPECT_EQ(leader->GetTracer(), follower);
    leader->task_->AddRoute(Point(Center(9, 0)), true);
    Frames(60);
    const float behind = (leader->Position - follower->Position).Length();
    // The follower keeps a distance of 4 to 12 frames of walking: close behind, but not in the
    // same place.
    EXPECT_GT(behind, leader->GetMoveSpeed() * 4);
    EXPECT_LT(behind, leader->GetMoveSpeed() * 12);
    follower->task_->AddTrace(nullptr);
    Frames(1);
    EXPECT_EQ(leader->GetTracersNum(), 0);
}

TEST_F(Movement, OpensDoorsOnItsWay) {
    Open({".....", "....."});
    // The door stands between the third and the fourth cell of the upper row and lies across the
    // way.
    const PointF middle = (Center(2, 0) + Center(3, 0)) / 2;
    const std::int64_t door =
        map_->AddDoor(nullptr, middle - PointF(-16, 8), middle + PointF(-16, 8), 10, u"door");
    const auto person = AddPerson(0, 0), other = AddPerson(0, 1);
    person->task_->AddRoute(Point(Center(4, 0)), true);
    // This one stops before the line of the door. DoorMap doesn't note who passes, so a call for
    // it would disturb the row of frame numbers checked below.
    other->task_->AddRoute(Point(Center(2, 1)), true);  // up to its side
    Walk(*person);
    ASSERT_GT(map_->doorFrames.size(), 3U);
    // There is one call per frame while the door is passed, counted from 0 without a gap.
    for (std::size_t i = 0; i < map_->doorFrames.size(); ++i)
        EXPECT_EQ(map_->doorFrames[i], static_cast<int>(i));

    map_->doorFrames.clear();
    person->task_->AddRoute(Point(Center(0, 0)), true);
    // The route was already added with the door in place, so the person has to cope with its
    // removal on the way.
    map_->RemoveDoor(door);
    Walk(*person);
    EXPECT_THAT(map_->doorFrames, IsEmpty());
}

TEST_F(Movement, GoesOnAfterLoading) {
    Open({"......", ".S....", "......"});
    const std::int64_t door = map_->AddDoor(nullptr, Center(2, 2), Center(3, 2), 10, u"");
    const auto person = AddPerson(2, 2);
    person->SetStay(*map_->GetMapchip(1, 1)->GetBuilding(), 0, 0);
    // Having a place in the shop moves the person there, so it is put back to where its walk
    // begins.
    person->Position = Center(2, 2);
    person->task_->AddRoute(Point(Center(5, 0)), true);
    Frames(5);

    OutputStream out;
    person->SerializeLocal(out);
    const Bytes saved = std::move(out).ToByteArray();
    const auto load = [&] {
        const auto copy = world_->Add(Make<Person>());
        // The copy was made without a map and has to get it before its data is read.
        copy->OnLoading(map_);
        InputStream in{ByteView(saved)};
        copy->DeserializeLocal(in);
        // Everything written has to be read again; bytes left over would be taken for the next
        // object's data.
        EXPECT_EQ(in.Available(), 0);
        return copy;
    };
    const auto copy = load();
    EXPECT_FALSE(copy->targetBuild_);
    // Links to other objects are only filled in here, after all of them have been read. Before
    // this call targetBuild_ is empty, and saving the copy would not give the same bytes.
    StreamUtil::ExecuteFinalDeserialize();
    EXPECT_EQ(copy->targetBuild_, person->targetBuild_);
    OutputStream again;
    copy->SerializeLocal(again);
    EXPECT_EQ(std::move(again).ToByteArray(), saved);
    Walk(*copy);
    EXPECT_EQ(copy->Position, Center(5, 0));

    // What is gone meanwhile is left out.
    map_->Destruct(*map_->GetMapchip(1, 1));
    map_->RemoveDoor(door);
    const auto later = load();
    StreamUtil::ExecuteFinalDeserialize();
    EXPECT_FALSE(later->targetBuild_);
    Walk(*later);
    EXPECT_EQ(later->Position, Center(5, 0));
}

}  // namespace
}  // namespace tarvex::framework
