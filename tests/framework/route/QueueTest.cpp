/*
 * Tests how people line up at a building, use it and leave it again. Each test describes the nodes
 * and lines of the till in Source, opens the map and then sends people with queue tasks. A
 * person's state is read from its fields: targetQueueIndex_ is its place in the line, or -1 when
 * it may go to the usage node itself, and the arrived flags tell when it has got there. The person
 * keeps its place after its tasks are done, until it clears the queue, is disposed of or loses the
 * building.
 */
#include "tests/framework/route/People.h"

#include <algorithm>

namespace tarvex::framework {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Type = ChipStructure::NodeType;
using Logics = ChipStructure::QueueLogics;
using Points = ChipStructure::QueuePoints;

/// A till on an open place.
class Queue : public PeopleTest {
  protected:
    Queue() {
        till_ = AddHouse().Id();
        legend_['T'] = {{till_, 0}, {ground_, 0}};
    }

    MapFiles::FrameSetSource& Source() { return Structure(till_).frames[0]; }
    // Changes to Source have to be made before this, as the map is loaded from the files written
    // here. The till stands alone at (3, 2), so people can come from all sides.
    TfBuilding& OpenTill() {
        Open({".......",  //
              ".......",  //
              "...T...",  //
              ".......",  //
              ".......",  //
              ".......",  //
              "......."});
        return *map_->GetMapchip(3, 2)->GetBuilding();
    }
    // The -1 asks for no particular node of the group.
    Ref<Person> AddCustomer(TfBuilding& till, int xi, int yi, int group = 0) {
        const auto person = AddPerson(xi, yi);
        person->task_->AddQueue(&till, group, -1);
        return person;
    }

    int till_;
};

TEST_F(Queue, LaysOutItsPlaces) {
    using Place = TfBuilding::Place;
    using Line = ChipStructure::QueueData;
    // Each is a node group; places count from the anchor.
    const struct {
        const char* name;
        int nodes;
        std::optional<Line> data;
        int first;
        std::vector<Place> places;
    } kCases[] = {
        {"nodes", 2, Line{}, 0, {{{1, 2, 3}, Dir::UP}, {{2, 2, 3}, Dir::UP}}},
        {"behind them, where the object comes from", 2, Line{}, 2, {{{57, 28}, Dir::LEFT}}},
        {"straight, 4 steps of (2, 1) apart",
         0,
         Line{0, Points::Node, Logics::Straight, 4, Dir::RIGHT},
         0,
         {{{40, 20}, Dir::LEFT}, {{48, 24}, Dir::LEFT}, {{56, 28}, Dir::LEFT}}},
        {"straight from the back of the one who is served, as far apart as on all of the map",
         0,
         Line{0, Points::Node, Logics::Straight, 0, -1},
         0,
         {{{24, 12}, Dir::RIGHT}, {{16, 8}, Dir::RIGHT}}},
        {"toward the object", 0, Line{0, Points::Node, Logics::Auto, 4, -1}, 0, {{{40, 20}, Dir::LEFT}}},
        {"no line of its own", 0, std::nullopt, 0, {{{57, 28}, Dir::LEFT}, {{57, 28}, Dir::LEFT}}},
    };
    int group = 0;
    for (const auto& c : kCases) {
        Source().nodes.push_back({Type::Usage, group, 0, {32, 16, 3}, Dir::RIGHT});
        for (int i = 0; i < c.nodes; ++i)
            Source().nodes.push_back({Type::Queue, group, i, {1 + i, 2, 3}, Dir::UP});
        // The table has 0 for each group; the real number is filled in here and has to match that
        // of the nodes. The last case adds no line at all.
        if (c.data) Source().queues.emplace_back(*c.data).Group = group;
        ++group;
    }
    TfBuilding& till = OpenTill();
    const auto person = AddPerson(6, 2);
    const Point anchor = map_->GetCellPosition(3, 2);
    group = 0;
    for (const auto& c : kCases) {
        SCOPED_TRACE(c.name);
        for (int i = 0; i < static_cast<int>(c.places.size()); ++i) {
            const Place place =
                till.GetQueuePosition(person.Get(), Point(person->Position), group, c.first + i);
            const Place& expected = c.places[static_cast<std::size_t>(i)];
            // Positions come back in map coordinates, so the anchor of the till's cell is taken
            // off. The height of a node, here 3, is kept.
            EXPECT_EQ(place.Pos - anchor, expected.Pos) << i;
            EXPECT_EQ(place.Dir, expected.Dir) << i;
        }
        ++group;
    }
    EXPECT_EQ(till.GetUsageHeight(0, 0), 3);
    // Around the building
    ASSERT_EQ(till.OuterQueueLocations().size(), 4U);
    const Place left = till.GetOuterQueuePosition(nullptr, {}, 0, 1, 5);
    EXPECT_EQ(PointF(left.Pos), Center(2, 2));
    EXPECT_EQ(left.Dir, Dir::RIGHT);
}

TEST_F(Queue, ServesEverybodyOneAfterTheOther) {
    const struct {
        const char* name;
        int usageNodes, queueNodes;
        Points point;
        Logics logic;
        int seats;
    } kCases[] = {
        {"a line", 1, 0, Points::Node, Logics::Meandering, 1},
        {"a straight line", 1, 0, Points::Outside, Logics::Straight, 1},
        {"places around the building", 1, 1, Points::Outside, Logics::Auto, 1},
        {"two at a time", 2, 2, Points::Outside, Logics::Auto, 1},
        {"more than there are places", 1, 1, Points::Node, Logics::Auto, 3},
    };
    int group = 0;
    for (const auto& c : kCases) {
        for (int i = 0; i < c.usageNodes; ++i)
            Source().nodes.push_back({Type::Usage, group, i, {32, 10 + 10 * i}, Dir::UP});
        for (int i = 0; i < c.queueNodes; ++i)
            Source().nodes.push_back({Type::Queue, group, i, {20, 10 + 10 * i}, Dir::RIGHT});
        Source().queues.push_back({group++, c.point, c.logic, 4, -1});
    }
    TfBuilding& till = OpenTill();
    group = 0;
    for (const auto& c : kCases) {
        SCOPED_TRACE(c.name);
        std::vector<Ref<Person>> people;
        for (int i = 0; i < 12; ++i) {
            // They start in turn from the top and the bottom row, spread over the columns, so they
            // reach the till at different times.
            people.push_back(AddCustomer(till, i % 7, i % 2 * 6, group));
            people.back()->seats = c.seats;
            people.back()->task_->AddWait(15);
        }
        std::size_t served = 0;
        // The limit ends the loop when the line is stuck; the count below then fails.
        for (int frame = 0; served < people.size() && frame < 3000; ++frame) {
            Frames(1);
            // Even a person who needs more seats than there are is let in alone, but never more
            // people than there are usage nodes.
            EXPECT_LE(till.GetStayNum(group, true), c.usageNodes);
            for (const auto& person : people) {
                // An empty task list means that it has queued and waited its 15 frames at the
                // usage node. Those already served stay in the list and are left out here.
                if (!person->task_->Empty() || person->IsDisposed()) continue;
                EXPECT_EQ(PointF(till.GetUsagePosition(group, person->targetNodeId_).Pos), person->Position);
                // This frees the usage node. Without it the person would keep its place, and the
                // next one would never be let in.
                person->Dispose();
                ++served;
            }
        }
        EXPECT_EQ(served, people.size());
        ++group;
    }
}

TEST_F(Queue, LetsTheNearerOneGoFirst) {
    Source().nodes = {{Type::Usage, 0, 0, {32, 16}, Dir::UP}, {Type::Queue, 0, 0, {32, 26}, Dir::UP}};
    Source().queues = {{}};
    TfBuilding& till = OpenTill();
    const auto slow = AddCustomer(till, 0, 6);
    Frames(1);
    const auto quick = AddCustomer(till, 3, 3);
    Frames(1);
    // The first to come may go to the usage node, and the second gets the first place in the line,
    // although it is much nearer.
    EXPECT_EQ(slow->targetQueueIndex_, -1);
    EXPECT_EQ(quick->targetQueueIndex_, 0);
    EXPECT_EQ(till.GetQueueObject(0), slow.Get());
    Frames(20);
    // While both are still walking, the nearer one is let past: they have changed places.
    EXPECT_EQ(slow->targetQueueIndex_, 0);
    EXPECT_EQ(quick->targetQueueIndex_, -1);
    Walk(*quick);
    EXPECT_TRUE(quick->targetNodeArrived_);
    EXPECT_EQ(till.GetStayObject(0, true), quick.Get());
    Frames(200);
    EXPECT_TRUE(slow->targetQueueArrived_);
    // It has reached its place in the line, but the task goes on until it has been at the usage
    // node.
    EXPECT_FALSE(slow->task_->Empty());
    quick->ClearQueue();
    Walk(*slow);
    EXPECT_TRUE(slow->targetNodeArrived_);
}

TEST_F(Queue, KnowsWhoIsThereAndWhoWillCome) {
    Source().nodes = {{Type::Usage, 0, 0, {32, 16}, Dir::UP},
                      {Type::Usage, 0, 1, {32, 16}, Dir::LEFT},
                      {Type::Usage, 1, 0, {32, 16}, Dir::UP}};
    Structure(till_).usageCapacity = 2;
    TfBuilding& till = OpenTill();
    const auto a = AddPerson(0, 0), b = AddPerson(0, 0), c = AddPerson(0, 0), d = AddPerson(0, 0);
    // Group 0 has two nodes, so the first two get one each and the third is refused. Being let in
    // also moves the person to the node and turns it the way the node says.
    EXPECT_TRUE(a->SetStay(till, 0));
    EXPECT_TRUE(b->SetStay(till, 0));
    EXPECT_FALSE(c->SetStay(till, 0));
    EXPECT_EQ(b->targetNodeId_, 1);
    EXPECT_EQ(b->dir_, Dir::LEFT);
    EXPECT_EQ(b->GetLocation(), Location(3, 2));

    // All groups together have two places.
    c->StartQueue(till, 1, -1, false);
    // The only node of group 1 is free, but a and b fill the two places of the whole till, so c
    // has to wait.
    EXPECT_EQ(c->targetQueueIndex_, 0);
    // The queue task comes after a long wait, so d only plans to come. It is counted only when the
    // last argument asks for such people: 1 without d, 2 with it.
    d->task_->AddWait(1000);
    d->task_->AddQueue(&till, 1, -1);
    EXPECT_EQ(till.GetQueueNum(1, true), 1);
    EXPECT_EQ(till.GetQueueNum(1, true, true), 2);
    // Group -1 means all groups. Without those who stay, c alone is left.
    EXPECT_EQ(till.GetQueueNum(-1, false), 1);
    EXPECT_EQ(till.GetQueueNum(true, false, false), 3);
    EXPECT_EQ(till.GetStayNum(true, false), 2);
    EXPECT_THAT(till.GetQueueObjects(-1, true), ElementsAre(a.Get(), b.Get(), c.Get()));
    EXPECT_EQ(till.GetLastQueueIndex(0), 0);
    EXPECT_EQ(till.GetLastQueueIndex(2), -1);

    EXPECT_EQ(d->GetQueue().Target, &till);
    EXPECT_EQ(d->GetQueue().GroupId, 1);
    // An empty list of groups accepts any group. d wants group 1, so 0 and 2 don't match, while a
    // is in group 0.
    EXPECT_TRUE(d->GetQueue(till, {}));
    EXPECT_FALSE(d->GetQueue(till, std::array{0, 2}));
    EXPECT_TRUE(a->GetQueue(till, std::array{0, 2}));
    d->task_->Clear();
    EXPECT_THAT(d->GetQueues(), IsEmpty());

    // Those who only wait don't keep anybody from going first.
    a->ClearQueue();
    b->ClearQueue();
    // c is still waiting in group 1, yet d goes straight to node 1 of group 0, because the two
    // places are free again.
    d->StartQueue(till, 0, 1, true);
    EXPECT_EQ(d->targetQueueIndex_, -1);
    EXPECT_EQ(d->targetNodeId_, 1);
}

TEST_F(Queue, HasALayoutWithoutAPlaceToUseItAndMovesWithTheBuilding) {
    Source().queues.resize(1);
    TfBuilding& till = OpenTill();
    EXPECT_TRUE(till.GetQueueData(0));
    map_->Replace(3, 2, 5, 5, -1);
    // The places around the building follow it: the first one is now the cell above (5, 5).
    EXPECT_EQ(till.OuterQueueLocations().front().Cell, Location(5, 4));
}

TEST_F(Queue, EndsWithTheBuilding) {
    Source().nodes = {{Type::Usage, 0, 0, {32, 16}, Dir::UP}};
    Source().queues = {{}};
    TfBuilding& till = OpenTill();
    const auto staying = AddPerson(3, 2), coming = AddCustomer(till, 0, 0), later = AddPerson(0, 0);
    staying->SetStay(till, 0);
    staying->task_->AddWait(1000);
    later->task_->AddWait(10);
    later->task_->AddQueue(&till, 0, -1);
    Frames(2);
    // staying holds the only usage node, so coming waits, while later has not yet begun to queue.
    EXPECT_EQ(coming->targetQueueIndex_, 0);

    // It moves: they begin anew, or find it where it is now.
    map_->Replace(3, 2, 5, 5, -1);
    EXPECT_TRUE(staying->task_->Empty());
    EXPECT_TRUE(coming->task_->Empty());
    EXPECT_FALSE(coming->targetBuild_);
    // Its queue task had not begun when the till moved, so it was kept, and the target is looked
    // up when the task starts. It also finds the node free, since staying has lost its place.
    Walk(*later);
    EXPECT_EQ(later->GetLocation(), Location(5, 5));

    // coming lines up behind later, which still holds the node, so the removal below meets one who
    // waits and one who stays.
    coming->task_->AddQueue(&till, 0, -1);
    Frames(2);
    map_->Destruct(*map_->GetMapchip(5, 5));
    Frames(1);
    for (const auto& person : {coming, later}) {
        EXPECT_FALSE(person->targetBuild_);
        EXPECT_TRUE(person->task_->Empty());
    }
}

}  // namespace
}  // namespace tarvex::framework
