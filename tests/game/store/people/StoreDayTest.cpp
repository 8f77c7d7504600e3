// Whole days in the real store.
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "game/store/business/GarbageManager.h"
#include "game/store/business/RivalManager.h"
#include "game/store/business/VehicleManager.h"
#include "game/store/people/BreakRoom.h"
#include "tests/support/game/GameFixture.h"
#include "tests/support/game/StoreKit.h"

#include <map>
#include <random>
#include <set>

namespace game {
namespace {

namespace store = support::store;

// A month in the game lasts a single day, so the length of a month serves as that of a day.
constexpr int kDay = CElapsedTime::MONTH_FRAME, kHour = CElapsedTime::HOUR_FRAME;

/// Looks at everybody after each step, as somebody with a notebook at the door would.
struct Onlooker {
    // What was known of a person at the last look. The task starts at -1, so a newcomer is not
    // taken for somebody who has been standing still.
    struct Seen {
        PointF position;
        int task = -1, stillFor = 0, age = 0;
        int basketPrice = 0, basketUnits = 0;
    };
    std::map<int, Seen> people;
    std::set<int> tasks, clerksAtWork, vehicles;
    int paid = 0, units = 0, payers = 0, unpaid = 0, longestQueue = 0;
    int longestStill = 0, longestVisit = 0;
    std::string stillest, walledIn;

    // Builds the new list from those who are visible now and carries over what was known of them.
    // Whoever is missing from it has left, and counts as unpaid if there was still something in
    // the basket. It has to be called after every step, or changes in between go unseen.
    void Look() {
        std::map<int, Seen> now;
        for (const Ref<Human>& human : HumanManager::GetInstance().GetAllHumanInMap(S::CurrentMapId)) {
            if (!human->isInvisible() && human->type_ != Human::TYPE_RIVALCLERK)
                Note(*human, now[human->id_] = people[human->id_]);
        }
        for (const auto& [id, seen] : people)
            unpaid += !now.contains(id) && seen.basketUnits > 0;
        people = std::move(now);
        longestQueue =
            std::max(longestQueue, MapManager::GetInstance().GetMaxRegisterQueueNum(S::CurrentMapId));
    }

    // Notices a payment from outside: a basket that had goods at the last look is empty now. With
    // 3 units for 900 before and none now, 900 is added to the money, 3 to the units and 1 to the
    // payers. The comparison must come before the basket is noted again.
    void Note(const Customer& customer, Seen& seen) {
        longestVisit = std::max(longestVisit, ++seen.age);
        if (seen.basketUnits > 0 && customer.inChip_buyList.empty()) {
            paid += seen.basketPrice;
            units += seen.basketUnits;
            payers++;
        }
        seen.basketPrice = customer.GetSumIncome();
        seen.basketUnits = customer.inChip_buyIndex();
    }

    void Note(const Human& human, Seen& seen) {
        const int task = human.task_->Current();
        tasks.insert(task);
        // The description stays once it is set, so a test can ask at the end whether anybody was
        // ever walled in.
        if (human.flag_move_.Has(Human::FLAG_MOVE_IMPOSSIBLE, Human::FLAG_MOVE_IMPOSSIBLE_PAYMENT))
            walledIn = store::Describe(human);
        if (const auto* vehicle = dynamic_cast<const Vehicle*>(&human))
            vehicles.insert(vehicle->vehicleType_);
        if (const auto* clerk = dynamic_cast<const Clerk*>(&human); clerk && task == HumanTask::ID_CASHIER)
            clerksAtWork.insert(clerk->cl_data_id);
        if (const auto* customer = dynamic_cast<const Customer*>(&human)) Note(*customer, seen);
        // Counts the looks without a change of place or task. Both old values are needed here, so
        // they are replaced only afterwards.
        seen.stillFor = seen.position == human.Position && seen.task == task ? seen.stillFor + 1 : 0;
        seen.position = human.Position;
        seen.task = task;
        if (seen.stillFor > longestStill) {
            longestStill = seen.stillFor;
            stillest = store::Describe(human);
        }
    }
};

class StoreDayTest : public testing::TestWithParam<int> {
  protected:
    // The game is a member and therefore already there, with its seed, when this body runs.
    StoreDayTest() {
        game.NewStockedGame();
        for (const int facility : {store::kBench, store::kVendingMachine})
            store::PlaceAnywhere(facility);
        for (Building* shelf : MapManager::GetInstance().GetShelfList(S::CurrentMapId))
            store::SellAnything(*shelf);
    }

    /// A guest comes every so many steps, beside those who come by themselves.
    void Run(int steps, int guestEvery = 0) {
        // The first guest comes at step 0, so 1111 steps with one every 100 bring 12. With no
        // interval the first test stops the modulo by zero.
        for (int i = 0; i < steps; ++i) {
            if (guestEvery > 0 && i % guestEvery == 0) store::Invite(Util::Random(20));
            game.Steps(1);
            seen.Look();
            // A failure here leaves only this function, so a caller who must not go on has to
            // check for it.
            ASSERT_EQ(store::FindGhost(), "") << "at " << S::ElapsedTime();
        }
    }

    // The same money is added up in separate places: the monthly report, the product sales, the
    // records of products and those of customers. Each must equal what was seen being paid, and
    // nobody may have left with goods.
    void ExpectBooksToMatch() const {
        const PlayerData& player = PlayerData::GetInstance();
        int byProducts = 0, byCustomers = 0;
        for (const ProductData& product : Data::productData)
            byProducts += Util::Sum(product.monthly_sales_);
        for (const CustomerData& customer : Data::customerData)
            byCustomers += Util::Sum(customer.monthly_buy_);
        EXPECT_EQ(
            player.GetMonthlyReportInfo(PlayerData::REPORTTYPE_PRODUCT, PlayerData::REPORT_PLUS, -1, -1),
            seen.paid);
        EXPECT_EQ(player.GetProductSales(-1, -1), seen.paid);
        EXPECT_EQ(player.GetSellProductNum(-1, -1), seen.units);
        EXPECT_EQ(byProducts, seen.paid);
        EXPECT_EQ(byCustomers, seen.paid);
        EXPECT_EQ(seen.unpaid, 0);
    }

    void ExpectAllToLeave() {
        // Only those present now must be gone after eight hours. Later arrivals may still be
        // inside.
        const auto present =
            HumanManager::GetInstance().GetCustomerList(S::CurrentMapId, Human::STORE_TYPE::BOTH, false);
        Run(8 * kHour);
        for (const Ref<Customer>& customer : present)
            EXPECT_TRUE(customer->IsDisposed()) << store::Describe(*customer);
    }

    support::Game game{{.seed = GetParam()}};
    Onlooker seen;
};

TEST_P(StoreDayTest, CustomersPayForWhatTheyTakeAndClerksWorkTheirShifts) {
    // Two whole days let each shift come round, with guests added so that queues form.
    Run(2 * kDay, 200);

    ExpectBooksToMatch();
    EXPECT_GT(seen.payers, 40);
    EXPECT_GE(seen.longestQueue, 2);
    EXPECT_EQ(seen.clerksAtWork.size(), 4u);
    EXPECT_THAT(seen.tasks,
                testing::IsSupersetOf({HumanTask::ID_BUY_ITEM, HumanTask::ID_BUILDING_LINE,
                                       HumanTask::ID_PAYMENT, HumanTask::ID_TOILET, HumanTask::ID_STOCK,
                                       HumanTask::ID_CLEAN, HumanTask::ID_SERVICE, HumanTask::ID_DELIVERY}));
    EXPECT_EQ(seen.walledIn, "");
    EXPECT_GE(seen.vehicles.size(), 4u);
    // Standing still for a whole hour in the same task is taken as being stuck.
    EXPECT_LT(seen.longestStill, kHour) << seen.stillest;
    EXPECT_LT(seen.longestVisit, 8 * kHour);
    for (const Ref<Clerk>& clerk : HumanManager::GetInstance().GetClerkList(S::CurrentMapId)) {
        // Clerks must be visible exactly when they are on shift, so both directions are checked at
        // once.
        EXPECT_EQ(clerk->isInvisible(), !clerk->IsInShift()) << store::Describe(*clerk);
        EXPECT_GT(clerk->cl_data_->cl_totalExp_, 0);
        EXPECT_GE(clerk->workMonth_, 1);
    }
}

TEST_P(StoreDayTest, NobodyIsLeftBehindByBuildingMovingAndDemolishing) {
    // The plan of building has its own dice with the same seed, so it doesn't use up the game's
    // random numbers.
    std::mt19937 dice(static_cast<unsigned>(GetParam()));
    // Gives 0 to n - 1, and n must not be zero. That is why the list of extras is tested for being
    // empty before it is rolled for.
    const auto roll = [&](int n) { return static_cast<int>(dice() % static_cast<unsigned>(n)); };
    const auto isExtra = [](const Building& b) {
        return !b.IsRival() && (b.IsShelf() || b.Type() == ChipModel::TYPE_FACILITY);
    };
    const Rect lot = store::Map().Lot.Range();
    const auto byAge = [](const Building* a, const Building* b) { return a->uId_ < b->uId_; };
    std::map<Building*, Location, decltype(byAge)> fixtures(byAge);  // in the same order in each run
    // Registers and the building types from the break room upwards are kept with their first
    // places, as they are only moved, never demolished.
    for (Building* b : store::Map().FindBuildings([](const Building& b) {
             return !b.IsRival() && (b.IsRegister() || b.Type() >= ChipModel::TYPE_BREAK_ROOM);
         }))
        fixtures[b] = {b->xi_, b->yi_};

    for (int round = 0; round < 150; ++round) {
        const Location cell(lot.X + roll(lot.Width), lot.Y + roll(lot.Height));
        const std::vector<Building*> extras = store::Map().FindBuildings(isExtra);
        Building* extra = extras.empty()
                              ? nullptr
                              : extras[static_cast<std::size_t>(roll(static_cast<int>(extras.size())))];
        // Of ten numbers, 0 to 4 build, 5 and 6 demolish, 7 and 8 move an extra and 9 moves one of
        // the first three fixtures. Without any extra, all ten build.
        if (const int what = roll(10); what < 5 || !extra) {
            constexpr int kModels[] = {store::kShelf,   store::kShelf,  store::kBigShelf,
                                       store::kBaskets, store::kCopier, store::kEatIn};
            Building* built = store::Place(kModels[roll(6)], cell, roll(4));
            // Building may fail on the chosen cell, so there may be nothing to fill.
            if (built && built->IsShelf()) store::SellAnything(*built);
        } else if (what < 7) {
            store::Demolish(*extra);
        } else {
            store::Move(what < 9 ? *extra : *std::next(fixtures.begin(), roll(3))->first, cell);
        }
        ASSERT_NO_FATAL_FAILURE(Run(20 + roll(150), 120));
    }

    // Those who were walled in get their way back.
    for (Building* extra : store::Map().FindBuildings(isExtra))
        store::Demolish(*extra);
    // One pass may not do, as a fixture can still stand on another's old place. Once that one has
    // moved off, a later pass succeeds.
    for (int pass = 0; pass < 3; ++pass) {
        for (const auto& [fixture, home] : fixtures)
            store::Move(*fixture, home);
    }
    // Everybody has to leave before the books are compared, since goods carried off unpaid show
    // only at the exit.
    ExpectAllToLeave();
    ExpectBooksToMatch();
    EXPECT_GT(seen.payers, 10);
    for (const Ref<Clerk>& clerk : HumanManager::GetInstance().GetClerkList(S::CurrentMapId))
        EXPECT_FALSE(clerk->flag_move_.Has(Human::FLAG_MOVE_IMPOSSIBLE)) << store::Describe(*clerk);
}

TEST_P(StoreDayTest, VisitsGoOnAfterLoading) {
    for (int round = 0; round < 6; ++round) {
        ASSERT_NO_FATAL_FAILURE(Run(1111, 100));
        // Everybody's saved form by id. Comparing the bytes covers each value that is written,
        // without naming any.
        const auto snapshot = [] {
            std::map<int, Bytes> records;
            for (const Ref<Human>& human : HumanManager::Everybody()) {
                ByteArrayOutputStream stream;
                human->Serialize(stream);
                records[human->id_].assign(stream.View().begin(), stream.View().end());
            }
            return records;
        };
        const auto before = snapshot();
        game.Save();
        // Loaded straight into the running game for the comparison. The full loading follows, and
        // the visits go on from there.
        AppData::LoadGame(0);
        EXPECT_EQ(snapshot(), before);
        game.Load();
        // The onlooker keeps his notes across the loading, so a person lost by it with goods in
        // the basket would count as unpaid.
        seen.Look();
    }
    ExpectAllToLeave();
    ExpectBooksToMatch();
    EXPECT_GT(seen.payers, 10);
}

TEST_P(StoreDayTest, EveryTownHasItsWays) {
    PlayerData& player = PlayerData::GetInstance();
    for (AreaData& area : Data::areaData) {
        // Each seed takes a third of them.
        if (area.id_ == 0 || area.id_ % 3 != GetParam() % 3) continue;
        SCOPED_TRACE(area.id_);
        MapManager::GetInstance().MoveStore(area);
        ASSERT_EQ(player.GetAreaId(S::CurrentMapId), area.id_);
        // A rival is opened only where the town doesn't bring one, because its sales are checked
        // below.
        if (!RivalManager::GetInstance().IsOpenOnMap(S::CurrentMapId))
            RivalManager::GetInstance().Appear(S::CurrentMapId, 1, false);
        const Rect lot = store::Map().Lot.Range();
        for (const int xi : {lot.Right() - 2, lot.Right() - 3})
            store::SellAnything(Checked(store::Place(store::kShelf, {xi, lot.Bottom() - 3})));

        // The notes start afresh in each town, or people left behind in the last one would be
        // counted as gone without paying.
        seen = {};
        ASSERT_NO_FATAL_FAILURE(Run(kDay, 200));
        EXPECT_EQ(seen.walledIn, "");
        EXPECT_EQ(seen.unpaid, 0);
        EXPECT_GT(seen.payers, 5);
        EXPECT_GT(RivalManager::GetInstance().GetRivalSales(-1, S::CurrentMapId), 0);
        EXPECT_EQ(seen.clerksAtWork.size(), 4u);
        EXPECT_TRUE(seen.tasks.contains(HumanTask::ID_DELIVERY));
        EXPECT_LT(seen.longestStill, kHour) << seen.stillest;
    }
}

// The seeds leave 2, 0 and 1 when divided by three, so together they cover every town but the one
// with id 0. Another set has to keep all three remainders.
INSTANTIATE_TEST_SUITE_P(Seeds, StoreDayTest, testing::Values(2, 3, 10));

}  // namespace
}  // namespace game
