/*
 * Checks the route search on small maps drawn as strings, one character to a cell: the cost of
 * single routes, the flood that finds cells and buildings, corrections of single steps, route
 * groups and obstacles inside a cell. The fixture fills legend_ with models and Load turns the
 * rows into a map, so a test adds its own models and characters before it calls Load. The RouteMap
 * of a map keeps the state of its last search, which Get and a continued Update read. A run over
 * random maps compares it with a plain search.
 */
#include "framework/route/RouteMap.h"

#include "base/port/JRandom.h"
#include "tests/framework/route/People.h"
#include "tests/framework/route/PlainSearch.h"

#include <string>

namespace tarvex::framework {
namespace {

using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::IsEmpty;
using testing::SizeIs;
using Layer = RouteMap::CorrectLayer;
using Pass = RouteMap::CorrectPass;

// A -1 swallows the other numbers of the list, so {3, -1, 9} equals Everyone(). Against a set of
// groups one in common is enough: {2} takes {1, 2} because of the 2, but not {0, 1}. An empty
// RouteGroup prints as nothing and still contains even -1.
TEST(RouteGroupTest, HoldsGroupsAsBits) {
    EXPECT_EQ(RouteGroup({3, -1, 9}), RouteGroup::Everyone());
    EXPECT_EQ(RouteGroup({0, 3}).ToString(), u"0,3");
    EXPECT_EQ(RouteGroup().ToString(), u"");
    EXPECT_TRUE(RouteGroup().Contains(-1));
    EXPECT_TRUE(RouteGroup().Contains(PassGroups()));
    EXPECT_FALSE(RouteGroup({2}).Contains(PassGroups{0, 1}));
    EXPECT_TRUE(RouteGroup({2}).Contains(PassGroups{1, 2}));
}

class RouteMapTest : public MapTest {
  protected:
    RouteMapTest() {
        shop_ = AddHouse({2, 2}).Id();
        // So an S at (4, 2) covers the cells (3, 1) to (4, 2), whatever the rows show at the other
        // three.
        legend_['S'] = {{shop_, 0}, {ground_, 0}};  // its lower right corner
        stall_ = AddHouse().Id();
        legend_['s'] = {{stall_, 0}, {ground_, 0}};
        const int staff = AddModel({1, 1}, RouteType::Move).Id();
        Structure(staff).passing = true;
        // Group 1 may step on this cell and group 0 may not. A search for a null person passes it
        // too.
        Folder().Core(staff)->SetRoute(std::vector{1}, 1, 1000);
        legend_['1'] = {{staff, 0}};
    }

    static std::vector<Location> Cells(std::initializer_list<std::pair<int, int>> cells) {
        std::vector<Location> list;
        for (const auto& [xi, yi] : cells)
            list.emplace_back(xi, yi);
        return list;
    }

    int shop_, stall_;
};

TEST_F(RouteMapTest, FindsTheWayAroundWalls) {
    const auto map = Load({"..#..",  //
                           ".##..",  //
                           "....."});
    RouteMap& route = *map->Route;
    // The last argument is the direction at the start. With -1 there is none, so the first step
    // down counts as no turn.
    EXPECT_EQ(route.GetRoute(nullptr, 0, 0, 3, 0, -1),
              Cells({{0, 0}, {0, 1}, {0, 2}, {1, 2}, {2, 2}, {3, 2}, {3, 1}, {3, 0}}));
    // Seven steps of 10 + 1, and two turns
    EXPECT_EQ(route.Get(3, 0).Cost, 79);
    EXPECT_EQ(route.Get(3, 0).Dist, 7);
    // A start that is also the goal gives that one cell. Without goals, or with either end off the
    // map, the route is empty.
    EXPECT_EQ(route.GetRoute(nullptr, 1, 2, 1, 2, -1), Cells({{1, 2}}));
    EXPECT_THAT(route.GetRoute(nullptr, 0, 0, std::vector<Location>(), -1), IsEmpty());
    EXPECT_THAT(route.GetRoute(nullptr, 0, 0, 5, 0, -1), IsEmpty());
    EXPECT_THAT(route.GetRoute(nullptr, -1, 0, 3, 0, -1), IsEmpty());
    // The first step the other way costs one more.
    route.Update(nullptr, 0, 2, 4, 2, Dir::UP);
    // Four steps of 11 make 44, and turning from UP to the right adds 1.
    EXPECT_EQ(route.Get(4, 2).Cost, 45);
    // A wall is only dear.
    EXPECT_EQ(route.GetRoute(nullptr, 0, 0, 2, 0, -1), Cells({{0, 0}, {1, 0}, {2, 0}}));
    // This shuts column 2, which each way from the left side to the right has to cross.
    route.CheckRouteMethod = [](const TfMapChip& chip) { return chip.Xi() != 2; };
    EXPECT_THAT(route.GetRoute(nullptr, 0, 0, 3, 0, -1), IsEmpty());
}

TEST_F(RouteMapTest, CorrectsSteps) {
    const auto map = Load({"...", "...", "..."});
    RouteMap& route = *map->Route;
    // Without a direction the correction is laid on the four steps that lead into the cell, not on
    // those that lead out of it.
    route.SetCollectCost(Layer::Local, 1, 1, {Pass::NG, 100});
    for (int dir = 0; dir < Dir::END; ++dir) {
        const int xi = 1 + Dir::CELL_OFFSET[dir][0], yi = 1 + Dir::CELL_OFFSET[dir][1];
        // (dir + 2) % 4 is the opposite direction, so this asks for the step from the neighbour
        // back to the centre.
        EXPECT_EQ(route.GetCollectCost(Layer::Local, xi, yi, (dir + 2) % 4).Pass, Pass::NG);
        EXPECT_FALSE(route.CheckPassNeighbor(xi, yi, 1, 1));
        EXPECT_TRUE(route.CheckPassNeighbor(1, 1, xi, yi));
    }
    // Cells that touch only at a corner are no neighbours, and asking for such a step throws
    // instead of answering false.
    EXPECT_THROW(route.CheckPassNeighbor(0, 0, 1, 1), Exception);
    // With the centre shut the route goes round by an outer row: five cells instead of three.
    EXPECT_THAT(route.GetRoute(nullptr, 0, 1, 2, 1, -1), SizeIs(5));
    EXPECT_FALSE(route.GetWay(0, 1)[1][1]);

    // The local layer decides where it says anything; both values by themselves.
    route.ResetCollectCost(Layer::Local);
    route.SetCollectCost(Layer::Global, 0, 1, Dir::RIGHT, {Pass::NG, 700});
    route.SetCollectCost(Layer::Local, 0, 1, Dir::RIGHT, {Pass::None, 50});
    // The local None leaves the decision open, so the NG of the global layer still holds, although
    // the local layer has a cost of its own. An OK there overrules it.
    EXPECT_FALSE(route.CheckPassNeighbor(0, 1, 1, 1));
    route.SetCollectCost(Layer::Local, 0, 1, Dir::RIGHT, {Pass::OK, 100});
    EXPECT_TRUE(route.CheckPassNeighbor(0, 1, 1, 1));

    // Switched off before the Reset, to show that Reset leaves the switch as it is while the step
    // reads as a default Correction.
    route.SetCollectEnable(Layer::Global, false);
    route.Reset();
    EXPECT_EQ(route.GetCollectCost(Layer::Global, 0, 1, Dir::RIGHT), RouteMap::Correction());
    EXPECT_FALSE(route.IsCollectEnable(Layer::Global));
}

TEST_F(RouteMapTest, FindsTheSameRoutesAsThePlainSearch) {
    const int best = AddHouse().Id();
    Structure(best).inPriority = true;
    legend_['b'] = {{best, 0}, {ground_, 0}};
    const int mud = AddModel({1, 1}, RouteType::Move).Id();
    Structure(mud).passing = true;
    Folder().Core(mud)->SetRoute({}, 3, 1000);
    legend_['m'] = {{mud, 0}};
    const int ice = AddModel({1, 1}, RouteType::Move).Id();
    Structure(ice).passing = true;
    Folder().Core(ice)->SetRoute({}, 0, 50);
    legend_['i'] = {{ice, 0}};

    // A fixed seed, so that a failing round comes back on the next run.
    JRandom random(1);
    int found = 0;
    for (int round = 0; round < 60; ++round) {
        const int size = 4 + random.NextInt(14);
        // Repeated characters set the odds: "...#" makes about a quarter of the cells walls, and
        // "....mi#1" leaves half of them open ground.
        const std::string_view ground = round % 3 == 0 ? "...#" : round % 3 == 1 ? "....mi#1" : "....1#sb";
        std::vector<std::string> rows;
        for (int y = 0; y < size; ++y) {
            rows.emplace_back();
            for (int x = 0; x < size; ++x)
                rows.back() +=
                    ground[static_cast<std::size_t>(random.NextInt(static_cast<int>(ground.size())))];
        }
        // Rows and columns start at 1 because a shop reaches one cell up and one to the left. Rows
        // 3 apart keep the shops off each other: those at y = 1 and y = 4 cover the rows 0 to 1
        // and 3 to 4.
        for (int y = 1; y < size && round % 2; y += 3)  // shops, which cover other cells
            rows[static_cast<std::size_t>(y)][static_cast<std::size_t>(1 + random.NextInt(size - 1))] = 'S';
        const auto map = Load({rows.begin(), rows.end()});
        // Every fifth round lays corrections on both layers by turns. The cast takes -1, 0 or 1,
        // and the cost is a multiple of 50 up to 200.
        for (int i = 0; i < size && round % 5 == 0; ++i)
            map->Route->SetCollectCost(i % 2 ? Layer::Global : Layer::Local, random.NextInt(size),
                                       random.NextInt(size), random.NextInt(4),
                                       {static_cast<Pass>(random.NextInt(3) - 1), 50 * random.NextInt(5)});
        PlainSearch plain(*map, RouteGroup::Everyone());
        for (int i = 0; i < 40; ++i) {
            const int xi = random.NextInt(size), yi = random.NextInt(size), dir = random.NextInt(5) - 1;
            std::vector<Location> goals;
            // Gives 1, 2, 3 or 5 goals, most often a single one. They may repeat or lie on the
            // start.
            for (int n = 1 + random.NextInt(3) * random.NextInt(3); n > 0; --n)
                goals.emplace_back(random.NextInt(size), random.NextInt(size));
            const std::vector<Location> route = map->Route->GetRoute(nullptr, xi, yi, goals, dir);
            // The same cells are asked for, not just the same cost, so both searches have to
            // settle ties alike. A new order of neighbours in one of them can fail here.
            ASSERT_EQ(route, plain.GetRoute(xi, yi, goals, dir)) << testing::PrintToString(rows);
            found += route.size() > 2;
        }
    }
    // Of 2400 searches more than 1000 have to give a real route, or the comparison could hold on
    // empty ones alone.
    EXPECT_GT(found, 1000);
}

TEST_F(RouteMapTest, FloodsWhatCanBeReached) {
    const auto map = Load({"..s..",  //
                           ".####",  //
                           "...1."});
    RouteMap& route = *map->Route;
    // Writes the grid row by row into one string, so that it compares with a map of 3 rows of 5
    // characters joined together.
    const auto reached = [&](int xi, int yi) {
        std::string cells;
        for (const auto cell : route.GetWay(xi, yi))
            cells += cell ? 'o' : '.';
        return cells;
    };
    // Nobody walks through a stall, but out of it.
    EXPECT_EQ(reached(0, 0),
              "oo..."
              "o...."
              "ooooo");
    EXPECT_EQ(reached(2, 0),
              "ooooo"
              "o...."
              "ooooo");
    route.SeekMax = 3;  // the second ring is the last
    EXPECT_EQ(reached(0, 0),
              "oo..."
              "o...."
              "o....");
    // A start below the map reaches nothing, but the grid still has the size of the map.
    EXPECT_EQ(reached(0, 3), std::string(15, '.'));
}

TEST_F(RouteMapTest, AFloodEndsWithAnAnswerAndGoesOnFromThere) {
    const auto map = Load({"......"});
    RouteMap& route = *map->Route;
    std::vector<int> asked;
    // Called for the cells in the order of the flood. Returning a value ends the flood and becomes
    // the answer of Update; an empty any lets it go on. The wanted column comes in through args.
    const auto check = [&](const MapObject*, int xi, int, int dist, std::span<const int> args) {
        asked.push_back(xi);
        return xi == args[0] ? std::any(dist) : std::any();
    };
    const auto flood = [&](int wanted, bool initialize) {
        asked.clear();
        const std::any answer = route.Update(nullptr, 1, 0, check, std::array{wanted}, initialize);
        return answer.has_value() ? std::any_cast<int>(answer) : -1;
    };
    EXPECT_EQ(flood(2, false), -1);  // there is none to go on with
    EXPECT_EQ(flood(2, true), 1);
    EXPECT_THAT(asked, ElementsAre(1, 2));
    EXPECT_EQ(flood(4, false), 3);
    // The cell that gave the last answer is asked again, then the flood goes on with its old
    // distances: 0 lies 1 step from the start, 3 lies 2 and 4 lies 3.
    EXPECT_THAT(asked, ElementsAre(2, 0, 3, 4));
    EXPECT_EQ(Size(route.Width(), route.Height()), Size(6, 1));

    // Another search in between takes away what the flood could go on with, so no cell is asked.
    route.GetRoute(nullptr, 0, 0, 5, 0, -1);
    EXPECT_EQ(flood(5, false), -1);
    EXPECT_THAT(asked, IsEmpty());
}

TEST_F(RouteMapTest, GoesByTheRouteGroupsThatItIsGiven) {
    const auto map = Load({"..1.s"});
    RouteMap& route = *map->Route;
    const std::vector chips{map->GetMapchip(3, 0)};
    for (const int group : {0, 1}) {
        // The cell in column 2 is the only way to the chip and the stall behind it, so group 0
        // finds neither.
        const std::size_t found = group == 1 ? 1 : 0;
        EXPECT_THAT(route.GetPassableBuildings(nullptr, 0, 0, {group}, map->AllBuildings(), 99),
                    SizeIs(found));
        EXPECT_THAT(route.GetPassableMapchips(nullptr, 0, 0, {group}, chips, 99), SizeIs(found));
        EXPECT_EQ(map->GetMapchip(1, 0)->CheckRoute(Dir::RIGHT, {group}), group == 1);
    }
    EXPECT_TRUE(map->GetMapchip(1, 0)->CheckRoute(Dir::RIGHT, RouteGroup()));

    // The last argument is no model.
    EXPECT_FALSE(route.CheckPassableBuilding(nullptr, 3, 0, 7, std::array{shop_, stall_}).has_value());
    // Only the numbers before the last are models. Here stall_ is one, and the stall stands right
    // beside column 3.
    const std::any stall = route.CheckPassableBuilding(nullptr, 3, 0, 7, std::array{stall_, 99});
    EXPECT_EQ(std::any_cast<RouteMap::PassBuildingResult>(stall).Building, map->Buildings()[0]);

    // Larger than the map of 5 by 1. GetWay writes only the cells of the map: the stall turns
    // false, while column 5 and the second row keep their true.
    Grid<bool> way(6, 2, true);
    route.GetWay(0, 0, way);
    EXPECT_TRUE(way[0][3] && !way[0][4] && way[0][5] && way[1][4]);
}

TEST_F(RouteMapTest, FindsTheNearestBuildingOfAModel) {
    const auto map = Load({"....s",  //
                           "..#..",  //
                           "..S.s"});
    RouteMap& route = *map->Route;
    // Packs model and distance into one number: stall_ * 100 + 5 is a stall at distance 5, and -1
    // means none found.
    const auto find = [&](int xi, int yi, std::vector<int> models, int seekMax) {
        const auto result = route.GetPassableBuilding(nullptr, xi, yi, models, seekMax);
        return result ? result.Building->ModelId() * 100 + result.Distance : -1;
    };
    EXPECT_EQ(route.GetPassableBuilding(nullptr, 0, 2, std::nullopt, 99).Building->ModelId(), shop_);
    EXPECT_EQ(find(0, 2, {}, 99), -1);
    // A -1 in the list takes any model, as nullopt does, while an empty list takes none. The
    // distance is 0 because the start already touches the shop.
    EXPECT_EQ(find(0, 2, {-1}, 99), shop_ * 100);
    EXPECT_EQ(find(0, 2, {stall_}, 99), stall_ * 100 + 5);
    // The distance counts to the cell beside the building, here (3, 0) after 5 steps. The stall
    // itself would be the 6th, and seekMax has to be greater than that: 7 finds it, 6 does not.
    EXPECT_EQ(find(0, 2, {stall_}, 7), stall_ * 100 + 5);
    EXPECT_EQ(find(0, 2, {stall_}, 6), -1);
    EXPECT_EQ(find(0, 2, {wall_}, 99), -1);
}

TEST_F(RouteMapTest, ListsBuildingsByTheirDistance) {
    const auto map = Load({"s....",  //
                           "..#..",  //
                           "....S",  //
                           "..###",  //
                           "s.#s#"});
    const auto& all = map->AllBuildings();
    ASSERT_THAT(all, SizeIs(4));
    RouteMap& route = *map->Route;
    const auto list = route.GetNearBuildings(nullptr, 0, 2, all, 99);
    ASSERT_THAT(list, SizeIs(4));
    // Both stalls are a step away: the later one comes first.
    EXPECT_EQ(list[0].Building, map->GetMapchip(0, 4)->GetBuilding());
    EXPECT_EQ(list[0].Neighbor, map->GetMapchip(0, 3));
    EXPECT_EQ(list[0].Dir, Dir::DOWN);
    EXPECT_EQ(list[0].Distance, 1);
    EXPECT_EQ(list[1].Building, map->GetMapchip(0, 0)->GetBuilding());
    EXPECT_EQ(list[2].Building, map->GetMapchip(4, 2)->GetBuilding());
    // Chip is the cell of the shop that the way ends at, not the corner it was put down by. The
    // cell before it, (2, 2), is 2 steps away.
    EXPECT_EQ(list[2].Chip, map->GetMapchip(3, 2));
    EXPECT_EQ(list[2].Distance, 2);
    EXPECT_EQ(list[3].Building, map->GetMapchip(3, 4)->GetBuilding());
    // Walls shut this stall in. It is still listed, with the distance straight across the grid: 3
    // columns and 2 rows make 5. GetPassableBuildings leaves it out.
    EXPECT_FALSE(list[3].Pass);
    EXPECT_EQ(list[3].Distance, 5);
    EXPECT_THAT(route.GetPassableBuildings(nullptr, 0, 2, map->Buildings(), 99), SizeIs(3));
    EXPECT_THAT(route.GetNearBuildings(nullptr, 0, 2, std::vector<TfBuilding*>(), 99), IsEmpty());

    const std::vector chips{map->GetMapchip(2, 4), map->GetMapchip(0, 2), map->GetMapchip(2, 2)};
    const auto chipList = route.GetNearMapchips(nullptr, 0, 2, chips, 99);
    EXPECT_EQ(chipList[0].Chip, chips[2]);
    // For chips too the distance ends one cell before: (1, 2) is 1 step away. The wall at (2, 4)
    // drops out of the passable ones below.
    EXPECT_EQ(chipList[0].Distance, 1);
    EXPECT_THAT(route.GetPassableMapchips(nullptr, 0, 2, chips, 99), SizeIs(2));
}

TEST_F(RouteMapTest, GoesAroundWhatStandsInACell) {
    const int shelf = AddModel({1, 1}, RouteType::Move).Id();
    Structure(shelf).passing = true;
    // A cell is split into 3 by 3 parts, row first. Only the top row of the shelf stays free, so a
    // straight line through the middle would be blocked.
    Grid<bool> obstacle(3, 3);
    obstacle[1][0] = obstacle[1][1] = obstacle[1][2] = true;
    obstacle[2][0] = obstacle[2][1] = obstacle[2][2] = true;
    Structure(shelf).frames[0].obstacle = obstacle;
    legend_['o'] = {{shelf, 0}};
    const auto map = Load({".o.."});
    const auto centre = [&](int xi, int px, int py) { return map->GetGridCenter({xi, 0}, {px, py}); };

    const PointF from = centre(0, 1, 1);
    const auto route = map->Route->GetObstacleRoute(nullptr, from.X, from.Y, {3, 0}, -1);
    ASSERT_GT(route.size(), 2u);
    EXPECT_EQ(route.front(), from);
    EXPECT_EQ(map->GetCellLocation(route.back()), Location(3, 0));
    // Checks each point by the part of the cell it falls into, so the route may take any line that
    // keeps off the shelf.
    for (const PointF& point : route) {
        const auto [cell, part] = map->GetGridLocation(point);
        EXPECT_FALSE(map->GetMapchip(cell.Xi, cell.Yi)->GetObstacle().IsBlocked(part.Xi, part.Yi));
    }

    // A goal in the cell of the start gives back the start point alone, and one off the map gives
    // nothing.
    EXPECT_THAT(map->Route->GetObstacleRoute(nullptr, from.X, from.Y, {0, 0}, -1), ElementsAre(from));
    EXPECT_THAT(map->Route->GetObstacleRoute(nullptr, from.X, from.Y, {9, 0}, -1), IsEmpty());
}

class RoutesOfPeople : public PeopleTest {};

TEST_F(RoutesOfPeople, CostMoreWhereSomebodyStands) {
    legend_['S'] = {{AddHouse({2, 2}).Id(), 0}, {ground_, 0}};
    Open({"....",  //
          "....",  //
          "..S."});
    const TfBuilding& shop = *map_->GetMapchip(2, 2)->GetBuilding();
    const auto cost = [&] {
        // Searches anew at each call, since the people are counted when the search runs.
        map_->Route->Update(nullptr, 0, 2, 2, 2, -1);
        return map_->Route->Get(2, 2).Cost;
    };
    EXPECT_EQ(cost(), 22);
    const auto person = AddPerson(1, 2);
    EXPECT_EQ(cost(), 22);  // on its way
    person->LastPosition = person->Position;
    // Equal positions mean that the person stands still, which makes its cell dearer by 10: 22
    // becomes 32. An invisible one costs nothing.
    EXPECT_EQ(cost(), 32);
    person->SetVisible(false);
    EXPECT_EQ(cost(), 22);

    person->Position = Center(3, 0);
    // From (3, 0) the nearest of the four cells of the shop is its upper right one.
    EXPECT_EQ(map_->Route->GetNearMapchip(*person, shop), map_->GetMapchip(2, 1));
}

TEST_F(RoutesOfPeople, KeepToTheirGroups) {
    const int staff = AddModel({1, 1}, RouteType::Move).Id();
    Structure(staff).passing = true;
    Folder().Core(staff)->SetRoute(std::vector{1}, 1, 1000);
    legend_['1'] = {{staff, 0}};
    Open({"...",  //
          ".1#",  //
          "..."});
    const auto person = AddPerson(1, 0);
    // Cells less one are steps: 4 around by the left column, since the wall shuts the right one,
    // and 2 straight through the staff cell. The group of the person is read at each search.
    const auto steps = [&] { return map_->Route->GetRoute(person.Get(), 1, 0, 1, 2, -1).size() - 1; };
    EXPECT_EQ(steps(), 4u);
    person->routeGroup_ = {1};
    EXPECT_EQ(steps(), 2u);
}

}  // namespace
}  // namespace tarvex::framework
