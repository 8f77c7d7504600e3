// Single scenes in the real store.
#include "framework/world/BalloonObject.h"
#include "game/player/PlayerData.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/JumpObj.h"
#include "game/state/S.h"
#include "game/store/Finds.h"
#include "game/store/business/GarbageManager.h"
#include "game/store/business/VehicleManager.h"
#include "game/store/people/BreakRoom.h"
#include "game/store/people/Entrance.h"
#include "tests/support/game/GameFixture.h"
#include "tests/support/game/StoreKit.h"

namespace game {
namespace {

namespace kit = support::store;

// Puts each test into a stocked store. The helpers fetch the first clerk, register or shelf, and
// throw if there is none.
class PeopleTest : public support::GameFixture {
  protected:
    PeopleTest() { game.NewStockedGame(); }

    // Asks the condition before each step and once more at the end, so a condition that already
    // holds costs no step, and one that comes true in the last step still counts. It may be asked
    // twice without a step between, so it must bear repetition.
    bool StepUntil(const std::function<bool()>& condition, int steps = 3000) {
        for (; steps > 0 && !condition(); --steps)
            game.Steps(1);
        return condition();
    }
    static HumanManager& People() { return HumanManager::GetInstance(); }
    static PlayerData& Player() { return PlayerData::GetInstance(); }
    static Ref<Clerk> OnDuty() { return People().GetClerkList(S::CurrentMapId, false, true).at(0); }
    static Building& Register() {
        return *MapManager::GetInstance().GetCashRegisterList(S::CurrentMapId).at(0);
    }
    static Building& Shelf() { return *MapManager::GetInstance().GetShelfList(S::CurrentMapId).at(0); }
    // Gives a customer with at least one product in the basket. A failure is only noted and the
    // customer is returned all the same, since a fatal check can't be used in a function that
    // returns a value.
    Ref<Customer> Shopper() {
        const Ref<Customer> customer = kit::Invite();
        EXPECT_TRUE(StepUntil([&] { return customer->inChip_buyIndex() > 0; }));
        return customer;
    }
};

TEST(EntranceTest, OpensStaysOpenAndCloses) {
    const Temporarily passing(CElapsedTime::IsPassing, true);
    Entrance door;
    door.OpenCommand();
    std::string frames;
    // The door is told to open once and closes by itself. The 68 updates are 11 of opening, 44 of
    // standing open and 13 of closing, with one digit for each.
    for (int i = 0; i < 68; ++i) {
        door.Update();
        frames += std::to_string(door.animeF);
    }
    EXPECT_EQ(frames, "12223333444" + std::string(44, '4') + "4444333322211");
    EXPECT_EQ(door.mode, Entrance::MODE_CLOSE);
}

TEST(JumpObjTest, RisesLandsAndPauses) {
    JumpObj jump(0, 30000, 5, 2);
    std::vector<int> heights;
    // The height is noted only while the jump goes on, so the update that ends it adds no entry.
    // After the first 0 the list is a mirror: up by 12, 9, 6 and 3, then down the same way.
    while (!jump.Update())
        heights.push_back(jump.py / 1000);
    EXPECT_THAT(heights, testing::ElementsAre(0, 0, 12, 21, 27, 30, 30, 27, 21, 12, 0));
    EXPECT_EQ(jump.frame, -2);
}

TEST_F(PeopleTest, IdsOfTheLivingAreSkipped) {
    const int first = kit::Invite()->id_;
    kit::Invite();
    // The counter is set back to just before two living people, and that number is freed below. If
    // the first is 12, the new one gets 11, then 12 and 13 are passed over and the counter stops
    // at 14.
    S::HumanCount = first - 1;
    for (const Ref<Human>& other : HumanManager::Everybody()) {
        if (other->id_ == first - 1) other->id_ = 1000;
    }
    EXPECT_EQ(kit::Invite()->id_, first - 1);
    EXPECT_EQ(S::HumanCount(), first + 2);
}

TEST_F(PeopleTest, TheChanceToComeInFollowsStockDirtAndQueues) {
    CustomerData& customer = Data::customerData[0];
    // A full base rate makes each deduction readable in the result, and a demand of 90 lets half
    // the cleanliness count as dirt.
    const Temporarily base(customer.baseEnterRate_, 100), picky(customer.enterCondition_dirtiness_, 90);
    using Reason = HumanManager::ReasonsForNotEnterStore;
    const auto rateAndReason = [] {
        // Starts from zero at each call, so that reasons from an earlier call can't show up again.
        int reason = 0;
        const int rate = People().GetEnterStoreRate(S::CurrentMapId, 0, reason);
        return std::pair(rate, reason);
    };
    EXPECT_EQ(rateAndReason(), std::pair(100, Reason::None));

    kit::Map().garbageManager_->cleanliness_ /= 2;
    for (Building* shelf : MapManager::GetInstance().GetShelfList(S::CurrentMapId))
        std::ranges::fill(shelf->stock, 0);
    // The reasons are bits and add up: dirt and empty shelves together bring 100 down to 20, and
    // both are named.
    EXPECT_EQ(rateAndReason(), std::pair(20, Reason::Dirty | Reason::NoProduct));

    const Temporarily homeless(customer.area_, -1);
    const Temporarily longQueue(Register().Model()->line_procession_[0], 9);
    // Six places in the queue are taken by writing a number into them, without anybody standing
    // there.
    std::fill_n(Register().GetMapChip()->procession_.begin(), 6, 77);
    EXPECT_EQ(rateAndReason(), std::pair(3, Reason::Dirty | Reason::NoProduct | Reason::Crowded));
    // For the same state the rate above is 3 and the one reported here is 0, so the two must not
    // be used for each other.
    EXPECT_EQ(People().GetEnterStoreRateInfo(S::CurrentMapId, 0).rate_, 0);
}

TEST_F(PeopleTest, RoundedChancesNeverPickAProductThatIsNotThere) {
    const Ref<Customer> customer = kit::Invite();
    // In whole percents seven equal shares are 14 each, which makes 98 and leaves 2 over. A draw
    // that falls into such a gap must still give one of the offers, whose incomes start at 100.
    std::vector<Customer::BuyProductInfo> offers;
    for (int i = 0; i < 7; ++i)
        offers.push_back({Shelf().uId_, Shelf().sellProductId[0], 100 + i, 0});
    // A gap of two in a hundred is easily missed by a few draws, but hardly by 500.
    for (int draw = 0; draw < 500; ++draw)
        ASSERT_GE(customer->GetDesireProduct(Shelf(), offers).income, 100);
}

TEST_F(PeopleTest, GoodsFromAShelfThatIsGoneArePaidAllTheSame) {
    const Ref<Customer> customer = Shopper();
    for (Building* shelf : MapManager::GetInstance().GetShelfList(S::CurrentMapId))
        kit::Demolish(*shelf);
    // Read after the shelves are gone but before paying, as the basket is emptied at the register.
    const int price = customer->GetSumIncome();
    ASSERT_TRUE(StepUntil([&] { return customer->IsDisposed(); }));
    EXPECT_EQ(customer->totalIncome_, price);
    // At least the price, not exactly, since other customers may have paid in the meantime.
    EXPECT_GE(Player().GetMonthlyReportInfo(PlayerData::REPORTTYPE_PRODUCT, PlayerData::REPORT_PLUS, -1, -1),
              price);
}

TEST_F(PeopleTest, TheFirstCelebrityIsPointedOutAsHeComes) {
    const kit::Opened<screens::Talk> talks{true};
    // The result is used without a check, so the customer data must hold at least one rare
    // customer.
    const auto star = std::ranges::find_if(
        Data::customerData, [](const CustomerData& each) { return each.Check(CustomerData::FLAG_RARE); });
    const Ref<Customer> celebrity = People().CreateCustomer(S::CurrentMapId, *star, true);
    game.Frames();
    EXPECT_EQ(talks.size(), 1u);
    EXPECT_EQ(MapManager::GetInstance().world_->Camera.FollowTarget(), celebrity);
}

TEST_F(PeopleTest, ACustomerWaitsForARegisterToOpen) {
    // Closed before the customer has filled the basket, so there is no moment at which paying
    // would work.
    Register().isClose_.fill(true);
    const Ref<Customer> customer = Shopper();
    ASSERT_TRUE(StepUntil([&] { return customer->flag_move_.Has(Human::FLAG_MOVE_IMPOSSIBLE_PAYMENT); }));
    // The player is told about it some time after the customer begins to wait, hence the extra
    // steps.
    game.Steps(300);
    EXPECT_TRUE(Player().flg_eventAct.Has(PlayerData::EVENT_ACT_INIT_CAN_NOT_PAY));
    Register().isClose_.fill(false);
    ASSERT_TRUE(StepUntil([&] { return customer->IsDisposed(); }));
    EXPECT_GT(customer->totalIncome_, 0);
}

TEST_F(PeopleTest, WhoeverIsBuiltOverStepsAsideWithinTheStore) {
    const Rect lot = kit::Map().Lot.Range();
    // The last column of the top row has the store on two sides only, so stepping aside without
    // regard to the lot could lead outside.
    const Location corner(lot.Right() - 1, lot.Y);
    // With the register closed, the customer has no payment to go to and stays available for all
    // ten rounds.
    Register().isClose_.fill(true);
    if (Building* there = kit::Map().GetBuildingFromLocation(corner.Xi, corner.Yi)) kit::Demolish(*there);
    const Building& built = Checked(kit::Place(kit::kBaskets, corner));
    const Ref<Customer> customer = Shopper();
    for (int i = 0; i < 10; ++i) {
        // The old task has to go first, or it could lead the customer away from the spot. Then he
        // is put into the middle of the building and told to wait there. One good step aside could
        // be chance, so this is done ten times.
        customer->task_->Clear();
        customer->Position = PointF(built.GetCenter());
        customer->task_->AddMoveImpossiblePayment(corner.Xi, corner.Yi);
        ASSERT_TRUE(StepUntil([&] { return customer->GetLocation() != corner; }, 101));
        const Location beside = customer->GetLocation();
        EXPECT_TRUE(kit::Map().CheckLot(beside.Xi, beside.Yi)) << kit::Describe(*customer);
    }
}

TEST_F(PeopleTest, WhoeverTakesOverTheRegisterServesTheCustomerInIt) {
    const Ref<Customer> customer = Shopper(), other = kit::Invite();
    // Waits for the middle of a payment, when the customer is linked to somebody and already shows
    // the buying motion.
    ASSERT_TRUE(
        StepUntil([&] { return Lock(customer->interactHuman_) && customer->motionId_ == MotionData::BUY; }));
    // The link is turned to another customer, who serves nobody. One step must bring it back to
    // the clerk in charge of the register.
    customer->interactHuman_ = Ref<Human>(other);
    game.Steps(1);
    EXPECT_EQ(Lock(customer->interactHuman_), People().GetClerk(Register().inChargeClerkId_));
}

TEST_F(PeopleTest, ACrowdBeyondTheLongestQueueIsServedInTheEnd) {
    std::vector<Ref<Human>> crowd;
    for (int i = 0; i < 25; ++i)
        crowd.push_back(kit::Invite(i % 4));
    // Shortened after the 25 are invited but before anybody moves, so nearly all of them have to
    // wait outside the queue.
    const Temporarily shortQueue(Register().Model()->line_procession_[0], 1);
    EXPECT_TRUE(StepUntil([&] { return std::ranges::all_of(crowd, &Human::IsDisposed); }, 8000));
    EXPECT_EQ(kit::FindGhost(), "");
}

TEST_F(PeopleTest, AClerkTakesTheRegisterAgainThatWasFreedUnderIt) {
    const Ref<Clerk> clerk = OnDuty();
    const Ref<Customer> customer = Shopper();
    ASSERT_TRUE(StepUntil([&] { return customer->task_->Current() == HumanTask::ID_PAYMENT; }));
    // As when the player restocks a register that a clerk is about to reach.
    clerk->ClearTask();
    // The order makes the odd state: releasing the work gives up the register, and writing its id
    // back leaves a clerk who is charged with it but has no task for it.
    clerk->ReleaseWork();
    clerk->inChargedBuildingUid_ = Register().uId_;
    // An empty basket is the sign that the customer has been served.
    EXPECT_TRUE(StepUntil([&] { return customer->inChip_buyList.empty(); }, 600));
}

TEST_F(PeopleTest, ACustomerWhoIsDisturbedAtTheDoorStillBecomesARegular) {
    const Ref<Customer> customer = Shopper();
    CustomerData& record = *customer->c_data_;
    // With all conditions met, only the promotion itself is left to happen.
    std::ranges::fill(record.condition_complete_, true);
    ASSERT_TRUE(StepUntil([&] { return record.Check2(CustomerData::FLAG2_PRE_REGULAR_UP); }));
    // The disturbance falls between the mark for the coming promotion and the promotion, which
    // must not be lost with the interrupted task.
    customer->Interrupt();
    EXPECT_TRUE(StepUntil([&] { return record.IsRegular(); }, 600));
}

TEST_F(PeopleTest, ATiredClerkRestsAndComesBack) {
    const Ref<Clerk> clerk = OnDuty();
    const BreakRoom& room = *kit::Map().breakRoom_.at(0);
    clerk->current_stamina_ = 0;
    ASSERT_TRUE(StepUntil([&] { return room.IsClerkInPanel(clerk->cl_data_id); }, 500));
    // The register must be free as soon as the clerk rests, so that somebody else can take it.
    EXPECT_EQ(Register().inChargeClerkId_, -1);
    ASSERT_TRUE(StepUntil([&] { return !clerk->flag_cl_.Has(Clerk::FLAG_CL_IN_BREAK); }, 500));
    // The break ends with full stamina, not merely with some, and the clerk's place in the room is
    // given up.
    EXPECT_EQ(clerk->current_stamina_, clerk->cl_data_->GetMaxStamina());
    EXPECT_TRUE(room.clerkPanels.empty());
}

TEST_F(PeopleTest, ATiredClerkWhoIsHeldUpOnTheWayRestsAllTheSame) {
    const Ref<Clerk> clerk = OnDuty();
    clerk->current_stamina_ = 0;
    // Stops while the clerk is still walking, so the break has been decided on but not begun.
    ASSERT_TRUE(StepUntil([&] { return clerk->flag_move_.Has(Human::FLAG_MOVE_TO_BREAK); }, 500));
    // As when the register has been waiting for it.
    clerk->ClearTask();
    clerk->InitChangeClerkTask();
    // Stamina was set to zero, so anything above it shows that the rest was made up for.
    EXPECT_TRUE(StepUntil([&] { return clerk->current_stamina_ > 0; }, 2000));
}

TEST_F(PeopleTest, ATiredClerkSaysSoOnceHoweverLongTheWayIsBlocked) {
    const Ref<Clerk> clerk = OnDuty();
    const auto isSayingSo = [&] {
        const auto balloon = clerk->FukidashiObject();
        return balloon && balloon->balloonId_ == FukidashiData::TIRED;
    };
    clerk->current_stamina_ = 0;
    ASSERT_TRUE(StepUntil(isSayingSo, 500));
    clerk->task_->Clear();
    // The clerk is held where it stands by a task for blocked clerks, which keeps it tired for the
    // whole wait.
    clerk->task_->AddMoveImpossibleClerk(clerk->GetLocation().Xi, clerk->GetLocation().Yi);
    // The first balloon has to vanish before the next line can tell a new one from it.
    ASSERT_TRUE(StepUntil(std::not_fn(isSayingSo), 60));
    // Runs through all 200 steps when things go well, as the balloon must not come back.
    EXPECT_FALSE(StepUntil(isSayingSo, 200));
}

TEST_F(PeopleTest, ABreakRoomHoldsTwoAndTheThirdGetsItsTurn) {
    for (const Ref<Clerk>& clerk : People().GetClerkList(S::CurrentMapId)) {
        // Everybody is put on the present shift and tired at once, so that they compete for one
        // room. The shift is started only after this.
        clerk->SetShift(CElapsedTime::GetShift());
        clerk->current_stamina_ = 0;
    }
    People().UpdateClerkStartShift(S::CurrentMapId, CElapsedTime::GetShift());
    std::size_t most = 0;
    EXPECT_TRUE(StepUntil(
        [&] {
            // The fullest moment is recorded inside the condition because that is asked before
            // every step. The wait ends when nobody's stamina is zero.
            most = std::max(most, kit::Map().breakRoom_.at(0)->clerkPanels.size());
            return std::ranges::all_of(People().GetClerkList(S::CurrentMapId), &Clerk::GetCurrentStamina);
        },
        1000));
    // Exactly two: the room was full at some time and never took a third.
    EXPECT_EQ(most, 2u);
}

TEST_F(PeopleTest, AHiredClerkWalksInAndADismissedOneWalksOut) {
    ClerkData& record =
        *std::ranges::find_if(Data::clerkData, [](const ClerkData& each) { return !each.IsInContract(); });
    Finds::DiscoverClerk(record.id_);
    const Ref<Clerk> clerk = People().CreateClerk(S::CurrentMapId, record, CElapsedTime::GetShift());
    ASSERT_TRUE(StepUntil([&] { return clerk->IsInStore(); }));
    game.Steps(100);

    // The contract ends and the dismissal is marked before the clerk is told to go.
    record.SetFlag2(ClerkData::FLAG2_INCONTRACT, false);
    record.SetFlag2(ClerkData::FLAG2_IS_DISMISSING);
    clerk->DissmissClerk();
    // Dismissal doesn't remove the clerk on the spot. The way out comes first, and the mark is
    // cleared by the time the clerk is gone.
    EXPECT_FALSE(clerk->IsDisposed());
    ASSERT_TRUE(StepUntil([&] { return clerk->IsDisposed(); }));
    EXPECT_FALSE(record.Check2(ClerkData::FLAG2_IS_DISMISSING));
    EXPECT_EQ(kit::FindGhost(), "");
}

TEST_F(PeopleTest, WhoIsHiredInspiredOrPromotedServesBetterAtOnce) {
    const int mapId = S::CurrentMapId;
    // The list is made before any contract changes, so its order holds for the whole test. It
    // needs at least three clerks without a contract.
    const std::vector<ClerkData*> others =
        RecordsOf(Data::clerkData, [](const ClerkData& each) { return !each.IsInContract(); });
    others[1]->SetFlag2(ClerkData::FLAG2_INCONTRACT);  // of another store
    People().CreateClerk(mapId, *others[2], -1);       // on the way out
    const Ref<Clerk> clerk = OnDuty();
    // Each change builds on the state the one before has left, so the order counts: the aura is
    // stopped before it is started.
    const std::function<void()> changes[] = {[&] { People().HireClerk(mapId, *others[0]); },
                                             [&] { People().CreateClerk(mapId, *others[1], -1); },
                                             [&] { People().HireClerk(mapId, *others[2]); },
                                             [&] { clerk->AuraStop(); },
                                             [&] { clerk->AuraStart(Clerk::AURA_TYPE::RAINBOW); },
                                             [&] { clerk->cl_data_->LevelUp(false, false); }};
    for (const auto& change : changes) {
        const int before = People().GetClerkTotalWill(mapId);
        change();
        // Only a difference is asked for, because the list both stops and starts an aura.
        EXPECT_NE(People().GetClerkTotalWill(mapId), before);
        // The stored total must agree with a fresh count straight after the change, without a step
        // in between.
        EXPECT_EQ(Player().clerkTotalWill_[mapId], People().GetClerkTotalWill(mapId));
    }
}

TEST_F(PeopleTest, AClerkAtHomeGathersNoTasks) {
    const Ref<Clerk> clerk = People().CreateClerk(S::CurrentMapId, Data::clerkData[0], -1);
    // Each change of shift could add another task to a clerk who is not at work. Five in a row
    // would show them piling up.
    for (int change = 0; change < 5; ++change)
        People().UpdateClerkShiftEnd();
    EXPECT_LE(clerk->task_->GetTotal(), 1);
}

TEST_F(PeopleTest, SalariesGoToThoseWhoWorkedWithOneBonusForTheNight) {
    const int dayWage = OnDuty()->cl_data_->GetSalary();
    EXPECT_EQ(People().GetClerkMonthlySalary(), dayWage);
    // The night shift is started twice, yet the bill below holds two salaries and a single bonus.
    for (int night = 0; night < 2; ++night)
        People().UpdateClerkStartShift(S::CurrentMapId, CElapsedTime::SHIFT::NIGHT);
    const int bill = dayWage + People().GetClerkList(S::CurrentMapId).at(0)->cl_data_->GetSalary() +
                     Define::CLERK_NIGHT_SHIFT_BONUS;

    const std::int64_t money = S::Money;
    People().ClerkSalaryPayment();
    EXPECT_EQ(S::Money(), money - bill);
    // The sum stays the same after paying, so asking for it again doesn't give zero.
    EXPECT_EQ(People().GetClerkMonthlySalary(), bill);
}

TEST_F(PeopleTest, ServiceFillsTheGaugeAndThePresentIsPickedUp) {
    const Ref<Customer> customer = Shopper();
    customer->Regist_getPresentGuage(customer->c_data_->GetPresentGaugeMax());
    const auto presents = [] { return std::ranges::count_if(kit::Map().floorList_, &MapChip::HasPresent); };
    // The gauge was filled in one go, so the present must be on the floor soon. Picking it up may
    // take far longer.
    ASSERT_TRUE(StepUntil([&] { return presents() > 0; }, 60));
    EXPECT_TRUE(customer->c_data_->Check2(CustomerData::FLAG2_MONTHLY_DROP_PRESENT));
    EXPECT_TRUE(StepUntil([&] { return presents() == 0; }, 6000));
}

TEST_F(PeopleTest, TheTruckFillsTheBackRoomsAndDrivesOff) {
    // With nothing on the shelf or behind it, new goods in the back room can only come from the
    // delivery.
    Shelf().monthly_restockLeft_ = 0;
    std::ranges::fill(Shelf().stock, 0);
    const Ref<Vehicle> truck = VehicleManager::GetInstance().DeliveryAppear(S::CurrentMapId);
    ASSERT_TRUE(truck);
    // Asking for the driver as a clerk must give nobody, even while the truck is here.
    EXPECT_FALSE(People().GetClerk(ClerkData::TRUCK_DRIVER));
    EXPECT_TRUE(StepUntil([&] { return Shelf().monthly_restockLeft_ > 0; }, 500));
    EXPECT_TRUE(StepUntil([&] { return truck->IsDisposed(); }, 500));
}

TEST_F(PeopleTest, OnlyAStoreWithGoodsIsToldOfItsDelivery) {
    // The store with goods comes first, since the second round takes the products off the shelves
    // and doesn't put them back.
    for (const bool hasGoods : {true, false}) {
        if (!hasGoods) {
            for (Building* shelf : MapManager::GetInstance().GetShelfList(S::CurrentMapId, true))
                std::ranges::fill(shelf->sellProductId, -1);
        }
        // Cleared in each round, or the mark from the first delivery would still be there in the
        // second.
        Player().flg_game.Clear(PlayerData::GAME_MONTHLY_DELIVERED);
        const Ref<Vehicle> truck = VehicleManager::GetInstance().DeliveryAppear(S::CurrentMapId);
        ASSERT_TRUE(StepUntil([&] { return truck->IsDisposed(); }, 1000));
        EXPECT_EQ(Player().flg_game.Has(PlayerData::GAME_MONTHLY_DELIVERED), hasGoods);
    }
}

TEST_F(PeopleTest, ASavedPersonWhoseRecordIsMissingIsDropped) {
    const Ref<Customer> customer = Shopper();
    customer->c_data_id = 9999;
    // Loading makes new people, so the lost one has to be looked for by number and not through the
    // old reference.
    const int id = customer->id_;
    game.Save();
    game.Load();
    EXPECT_FALSE(People().GetHumanFromId(-1, id));
    EXPECT_EQ(kit::FindGhost(), "");
}

TEST_F(PeopleTest, ARainyNightWithACrowdIsPainted) {
    Player().nowWeather_ = PlayerData::WEATHER_RAIN;
    game.Steps(kit::StepsUntilHour(20));
    for (int i = 0; i < 12; ++i)
        kit::Invite(i);
    // Nothing is compared here: the test passes if 60 pictures, one after each 25 steps, can be
    // painted without trouble.
    for (int i = 0; i < 60; ++i) {
        game.Steps(25);
        game.Frames();
    }
}

}  // namespace
}  // namespace game
