/*
 * Drives the map manager directly and checks what the stores, their rivals, the people, the area
 * shares, the sky and the effects look like afterwards. The fixture makes a quiet game for each
 * test, and a test then raises, closes or switches stores and reads the result from the shared
 * managers and the player's data. Where time matters, it is moved by game steps or frames, or the
 * clock is set by hand and the one update in question is called. Sizes are counted in cells, and
 * one helper checks that a store is complete, so it is called again after each change of size.
 */
#include "game/store/Topics.h"
#include "game/store/business/RivalManager.h"
#include "game/store/map/MyEffect.h"
#include "game/store/people/BreakRoom.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/Customer.h"
#include "game/store/people/HumanManager.h"
#include "tests/game/store/map/Stores.h"

#include <set>

namespace game::stores {
namespace {

class StoresTest : public support::GameFixture {
  protected:
    StoresTest() { game.NewQuietGame(); }
};

int Cells(const Rect& area) {
    return area.Width * area.Height;
}

/// People can come in, pay, rest and leave, and every cell of the lot is a floor.
void ExpectWorkingStore(const GameMap& map) {
    // The helper is called from several tests and for several stores, so the id goes into the
    // message of whatever fails below.
    SCOPED_TRACE("store " + std::to_string(map.MapId()));
    EXPECT_FALSE(map.entrances_.empty());
    for (const Building* door : map.entrances_)
        EXPECT_TRUE(door->entrance_ && !door->IsDisposed && map.CheckLotBorder(door->xi_, door->yi_));
    // The two lists together must be as long as the lot has cells. A lot of 8 by 6 needs 48
    // entries, so a floor cell that is lost or listed in both shifts the sum.
    EXPECT_EQ(std::ssize(map.floorList_) + std::ssize(map.clerkfloorList_), Cells(map.Lot.Range()));
    EXPECT_FALSE(Maps().GetCashRegisterList(map.MapId()).empty());
    EXPECT_EQ(map.breakRoom_.size(), 1);
    EXPECT_NE(map.GetSpawnPointIn(), nullptr);
    EXPECT_FALSE(map.vehicleStop_.empty());
}

TEST_F(StoresTest, EveryStoreWorksAtEachSize) {
    // The set lives outside the loop, so an id that two stores share fails just like one used
    // twice in the same store.
    std::set<std::int64_t> uids;
    for (const Ref<GameMap>& map : Maps().maps_()) {
        const int mapId = map->MapId();
        ExpectWorkingStore(*map);
        // Levels begin at 1 because the size at the start has been checked just above.
        for (int level = 1; level <= Player().area_expand_maxLv_[mapId]; level++) {
            // This has to be a copy taken before the level goes up, as the growth is measured
            // against it.
            const Rect before = map->Lot.Range();
            MapManager::AreaExpandLvUp(mapId);
            Maps().UnlockExpandChip(mapId);
            EXPECT_GT(Cells(map->Lot.Range()), Cells(before));
            // The bottom edge stays where it is, so a lot may grow upwards or sideways but not
            // down.
            EXPECT_EQ(map->Lot.Range().Bottom(), before.Bottom());
            ExpectWorkingStore(*map);
        }
        EXPECT_TRUE(map->expandFloor_.empty());
        // At its last level the lot is one cell smaller than the store's rectangle each way: a
        // rectangle of 20 by 15 gives 19 * 14 = 266 cells.
        EXPECT_EQ(Cells(map->Lot.Range()), (map->storeRect.Width - 1) * (map->storeRect.Height - 1));
        for (const Building* building : map->Buildings())
            EXPECT_TRUE(uids.insert(building->uId_).second);
    }
}

TEST_F(StoresTest, NoStripThatWasEarnedStaysLocked) {
    // The level is raised twice without unlocking the chips, unlike in the test above. Saving and
    // loading must then open the strips that the level has earned.
    MapManager::AreaExpandLvUp(0);
    MapManager::AreaExpandLvUp(0);
    game.Save();
    game.Load();
    EXPECT_EQ(Shown().GetMaxExpandLevel(false), 0);
    ExpectWorkingStore(Shown());
}

TEST_F(StoresTest, ARivalOpensGrowsAndLeavesAnEmptyPlot) {
    RivalManager& rivals = RivalManager::GetInstance();
    for (const Ref<GameMap>& map : Maps().maps_()) {
        // The player's buildings are counted before the rival comes. The same count is wanted
        // later, which shows that the rival's buildings stay out of it.
        const int mapId = map->MapId(), own = Maps().GetTotalBuilding(-1, mapId);
        SCOPED_TRACE(mapId);
        Maps().ChangeMap(mapId, true, true);
        // The second round opens a rival on the plot that the first one left behind.
        for (int opening = 0; opening < 2; opening++) {
            rivals.Appear(mapId, 0, false);
            // Copied because the rival's rectangle grows below, while this first size is needed
            // again after the closing.
            const Rect first = map->rivalRect;
            EXPECT_FALSE(map->rival_entrances_.empty());
            EXPECT_EQ(std::ssize(map->rival_floorList_) + std::ssize(map->rival_clerkfloorList_),
                      Cells(first));
            EXPECT_EQ(map->FindBuildings([](const Building& b) { return b.IsRival() && b.IsCashRegister(); })
                          .size(),
                      1);
            Maps().UnlockRivalExpandChip(mapId);
            EXPECT_GT(Cells(map->rivalRect), Cells(first));
            EXPECT_EQ(Maps().GetTotalBuilding(-1, mapId), own);
            game.Steps(20);

            rivals.CloseRivalStore(mapId);
            // After closing, the cells of the first size still belong to the rival, and the
            // topmost layer of each is the closed floor.
            map->ForMapChips(first, [](const MapChip& chip) {
                EXPECT_TRUE(chip.isRival());
                EXPECT_EQ(chip.Layers().back().ModelId(), ChipModel::ID_RIVAL_FLOOR_CLOSE);
            });
        }
    }
}

TEST_F(StoresTest, ChangingStoresSendsPeopleHomeAndAClosedOneIsRefused) {
    HumanManager& people = HumanManager::GetInstance();
    const auto customers = [&] { return people.GetCustomerList(0, Human::STORE_TYPE::BOTH, false).size(); };
    game.Steps(200);
    // Without customers at the start, the count of zero after the change would prove nothing.
    ASSERT_GT(customers(), 0);
    Maps().ChangeMap(3, true, true);
    EXPECT_EQ(customers(), 0);
    EXPECT_TRUE(people.GetClerkList(0, false, true).empty());
    for (const Ref<GameMap>& map : Maps().maps_())
        EXPECT_EQ(map->Visible(), map->MapId() == 3);
    // Store 0 is no longer shown, so its spawn countdown and a door caught in the middle of its
    // movement must both stand still through ten steps.
    const int countdown = Maps().spawnFrame_[0];
    Building& door = *Maps().GetMap(0).entrances_[0];
    door.entrance_frame_ = 30;
    game.Steps(10);
    EXPECT_EQ(door.entrance_frame_, 30);
    EXPECT_EQ(Maps().spawnFrame_[0], countdown);

    // Store 3 is the one shown here, so the shelf goes there and gives the closing something to
    // remove.
    Place(kSmallShelf, 1, 2);
    Maps().ChangeMap(0, true, true);
    Maps().CloseStore(3);
    EXPECT_EQ(Maps().GetTotalShelf(3), 0);
    EXPECT_EQ(MapManager::GetBuildableMapIndex(), 3);
    // A closed store can't be entered: the call leaves store 0 as the current one.
    Maps().ChangeMap(3, false, false);
    EXPECT_EQ(S::CurrentMapId(), 0);

    // The store is given an area again and rebuilt from that area's data before it is entered once
    // more.
    Player().map_owed_areaId_[3] = 3;
    Maps().UpdateAreaData(3, Data::areaData[3], false);
    ExpectWorkingStore(Maps().GetMap(3));
    Maps().ChangeMap(3, true, true);
    game.Frames(3);
    EXPECT_EQ(S::CurrentMapId(), 3);
}

TEST_F(StoresTest, CustomersComeSoonerWithTheTopicAndNoMoreOftenThanTheyMay) {
    AreaData& area = Player().CurrentArea();
    Topics::ResetMapTopic(0);
    EXPECT_EQ(MapManager::GetRespawnTime(0, area), area.base_appearRate_[1]);
    // Twice the maximum gives the first rate and nothing beyond it, so a topic above its limit has
    // no further effect.
    Topics::SetMapTopic(0, PlayerData::TOPICTYPE::OTHER, 2 * area.topicMax_);
    EXPECT_EQ(MapManager::GetRespawnTime(0, area), area.base_appearRate_[0]);
    area.DecreaseAppearRate(5);
    EXPECT_EQ(MapManager::GetRespawnTime(0, area), area.base_appearRate_[3]);

    // Every customer has two visits left this month. The 300 tries below are meant to run into
    // that limit, and a try that brings nobody is not counted.
    for (CustomerData& customer : Data::customerData)
        std::ranges::fill(customer.monthly_canComeLeft_, 2);
    std::map<int, int> visits;
    for (int i = 0; i < 300; i++) {
        if (const Customer* visitor = MapManager::Appear(0)) visits[visitor->c_data_id]++;
    }
    EXPECT_GT(visits.size(), 1);
    for (const auto& [id, count] : visits) {
        EXPECT_TRUE(Player().customer_find[id]);
        EXPECT_LE(count, 2);
    }
}

TEST_F(StoresTest, TheCountOfCustomersIsThatOfThoseInThePlayersStore) {
    // Replaces the quiet game of the fixture. With a rival open as well, counting only the
    // player's store makes a difference.
    game.NewStockedGame();
    RivalManager::GetInstance().Appear(0, 0, false);
    int most = 0;
    for (int step = 0; step < 6 * CElapsedTime::HOUR_FRAME; step++) {
        game.Steps(1);
        const int inside =
            std::ssize(HumanManager::GetInstance().GetCustomerList(0, Human::STORE_TYPE::PLAYERONLY, true));
        ASSERT_EQ(Player().customerInStore_[0], inside) << step;
        most = std::max(most, inside);
    }
    // Guards against a run in which both counts were zero throughout.
    EXPECT_GT(most, 0);

    Maps().ChangeMap(1, true, true);
    game.Steps(1);
    EXPECT_EQ(Player().customerInStore_[0], 0);
}

TEST_F(StoresTest, ClearedAreasPayTheirSharesHoweverLarge) {
    for (const int areaId : {0, 1, 2}) {
        Data::areaData[areaId].SetGoalCleared(true);
        // Two billion still fits an int, but its product with a percentage does not. One percent
        // is 20,000,000, so shares of 5 and 10 percent would give 300,000,000.
        Player().annual_sales_[areaId] = 2'000'000'000;
    }
    const std::int64_t expected =
        20'000'000LL * (Data::areaData[1].annualSalesPercent_ + Data::areaData[2].annualSalesPercent_);
    SetClock(2, 2, 4);
    MapManager::GetAreaShareMoney();
    EXPECT_THAT(Player().offset_money_l_, testing::ElementsAre(expected));
    EXPECT_EQ(MapManager::GetAnnualSharesSales(-1), expected);
    EXPECT_EQ(MapManager::GetAnnualSharesSales(0), 0) << "the store that is shown pays none";
}

TEST_F(StoresTest, TheSkyDarkensInTheLastHourOfTheDay) {
    const auto after = [](int hour, int steps) {
        SetClock(1, 0, hour);
        for (; steps > 0; steps--)
            Maps().UpdateSky();
        return std::pair(Player().sky_frame_cnt, GameMap::IsNight());
    };
    // The counter carries over from one line to the next, so their order matters: 0 rises to 100,
    // hour 19 jumps to 540, and at hour 5 a hundred steps bring it down to 540 - 100 = 440.
    EXPECT_EQ(after(17, 5), std::pair(0, false));
    EXPECT_EQ(after(18, 100), std::pair(100, false));
    EXPECT_EQ(after(19, 1), std::pair(540, true));
    EXPECT_EQ(after(5, 100), std::pair(440, true));
    EXPECT_EQ(after(6, 1), std::pair(0, false));
}

TEST_F(StoresTest, EveryEffectIsDrawnAndEndsInTime) {
    const Point at = Shown().entrances_[0]->GetCenter();
    Human& clerk = *HumanManager::GetInstance().GetClerkList(0).at(0);
    for (const int quality : {AppData::PRIORITY_DRAW, AppData::PRIORITY_PERFORMANCE}) {
        S::System::Quality = quality;
        // The references keep the effects readable after they have ended and left the world.
        const Ref<MyEffect> effects[] = {
            MyEffect::AddSurplus(at.X, at.Y, 0, 1234, 0, true),
            MyEffect::AddProductIcon(at.X, at.Y, 0, 10, 0, 2, 0),
            MyEffect::AddKpoint(at.X, at.Y, 0, 0, 3, 0),
            MyEffect::AddIdea(at.X, at.Y, 0, 2, 3, 0),
            MyEffect::AddItem(at.X, at.Y, 0, 0, 2, 1, -1),
            MyEffect::AddBestSales(at.X, at.Y, 0, 0),
            MyEffect::AddKirakira(at.X, at.Y, 0),
            MyEffect::AddDestruct(at.X, at.Y, 0),
            MyEffect::AddSmoke(at.X, at.Y, 0),
            MyEffect::AddRestock(at.X, at.Y, 0),
            MyEffect::AddHuman(clerk),
            MyEffect::AddGauge(at.X, at.Y, 0, 2, 30, 20, 0, 100, 0),
            MyEffect::AddNumber(at.X, at.Y, 0, -7, 2, 0),
            MyEffect::AddSpRack(at.X, at.Y, 0, 0, 0),
            MyEffect::AddSpRack2(at.X, at.Y, 0, 0, 2),
            MyEffect::AddCharmBonus(at.X, at.Y, 0, 0, 0),
            MyEffect::AddStoreTap(at.X, at.Y, 0, 0, 0, 0, 0, true),
            Maps().world_->Add(MyEffect::MakeBlowBuilding(at.X, at.Y, 0, Data::chipModel[kSmallShelf], 0))};
        // Two looks are taken, after 39 frames and after 79. By the first the surplus is gone
        // while the icon is still there, and by the second nothing may be left.
        game.Frames(39);
        EXPECT_TRUE(effects[0]->IsDisposed());
        EXPECT_FALSE(effects[1]->IsDisposed()) << "its wait comes first";
        game.Frames(40);
        for (const Ref<MyEffect>& effect : effects)
            EXPECT_TRUE(effect->IsDisposed()) << static_cast<int>(effect->Type);
    }
}

}  // namespace
}  // namespace game::stores
