/*
 * Runs the store's main screen in a simulated game and checks what time, touches, keys, saving and
 * building do to it. A test starts a game, often replaces the factories of some screens so that
 * their opening is only noted, gives input through `game`, lets frames run and then looks at the
 * global state. MainScreenTest has the helpers for noting screens and tapping map points, and
 * BuildTest adds a cell to build on and the way a player confirms a place. The frames between
 * input and check matter, since camera, events and screens move on with them.
 */
#include "base/app/IApplication.h"
#include "base/io/RecordStore.h"
#include "framework/world/WorldComponent.h"
#include "game/data/Data.h"
#include "game/data/ScriptType.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/SubFormDialog.h"
#include "game/screens/main/GameForm.h"
#include "game/shell/GamePad.h"
#include "game/shell/GameView.h"
#include "game/shell/Screens.h"
#include "game/state/CElapsedTime.h"
#include "game/store/business/GarbageManager.h"
#include "game/store/business/RivalManager.h"
#include "game/store/goals/MiddleWindowManager.h"
#include "game/store/map/Construction.h"
#include "game/store/map/GameMap.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/Human.h"
#include "game/store/people/HumanManager.h"
#include "game/turn/SaveManager.h"
#include "host/Clock.h"
#include "tests/support/game/GameFixture.h"
#include "tests/support/game/StoreKit.h"

namespace game {
namespace {

using namespace testing;

class MainScreenTest : public support::GameFixture {
  protected:
    static GameForm& Main() { return GameForm::GetInstance(); }

    /// From now on such screens are only noted.
    template <class... Screens>
    void Note() {
        ((screens::factory<Screens> =
              [this](const Screens&) {
                  opened.emplace_back(Screens::NAME.View());
                  return Ref<TfFormBase>();
              }),
         ...);
    }

    /// Brings the point into the middle of the view, and taps it.
    void TapWorld(const Point& at) {
        // In the middle of the view the point is clear of the bars at the edges, which keep the
        // touches on them.
        GameForm::GetCamera().SetCenter(at.X, at.Y);
        game.Frames(2);
        game.CloseScreens();  // what is told at a first time
        game.Frames(2);
        // Worked out last, because the place in the view depends on where the camera stands after
        // the frames above.
        game.Tap(game.ToView(at));
    }

    // Names in the order in which the screens were asked for. A second Note doesn't empty the
    // list, so a test that calls it twice counts on from what is there.
    std::vector<std::u16string> opened;
};

TEST_F(MainScreenTest, RunsAtThreeSpeeds) {
    game.NewQuietGame();
    // Each row holds the speed, the steps per frame and the frame rate. Speed 1 gets faster
    // through the rate alone, 40 instead of 30, while speed 2 does two steps in each frame: ten
    // frames make 10, 10 and 20 steps.
    for (const auto [speed, steps, rate] : {std::array{0, 1, 30}, {1, 1, 40}, {2, 2, 30}}) {
        S::System::GameSpeed = speed;
        const std::int64_t before = S::ElapsedTime;
        game.Frames(10);
        EXPECT_EQ(10 * steps, S::ElapsedTime - before);
        EXPECT_EQ(rate, FormManager::GetInstance().FrameRate);
    }
    // While something is being demolished the clock stands, so ten frames add nothing.
    const std::int64_t before = S::ElapsedTime;
    Main().DestructMode();
    game.Frames(10);
    EXPECT_EQ(before, S::ElapsedTime());
}

TEST_F(MainScreenTest, AYearHasItsReportsInOrderAndSavesThreeTimesADay) {
    game.NewStockedGame();
    Note<screens::SeasonRanking, screens::AnnualPoints>();
    const support::store::Opened<screens::EventText> messages;
    std::set<int> saved;
    while (S::Year == 1) {
        // Goes about an hour at a time, short enough that no automatic save is overwritten by the
        // next before its date has been collected. The last part is run as frames.
        game.Steps(CElapsedTime::HOUR_FRAME - 2);
        game.Frames(2);
        game.CloseScreens();
        // A save is written over some time. Finishing it here makes its date visible in this
        // round.
        if (SaveManager::GetInstance()->IsWriting()) SaveManager::GetInstance()->Finish();
        saved.insert(S::System::Auto1Date);
    }
    // The yearly points come between the third and the fourth season ranking.
    EXPECT_THAT(opened, ElementsAre(u"SeasonRanking", u"SeasonRanking", u"SeasonRanking", u"AnnualPoints",
                                    u"SeasonRanking"));
    // The date is -1 until the first automatic save, which is no save to be counted.
    saved.erase(-1);
    // The last two digits go through 07, 14 and 21, and those before them from 100 to 103. The
    // first group has no 07, so the year makes eleven saves and not twelve.
    EXPECT_THAT(saved,
                ElementsAre(10014, 10021, 10107, 10114, 10121, 10207, 10214, 10221, 10307, 10314, 10321));
    EXPECT_EQ(-1, S::System::Save1Date());
    EXPECT_GT(PlayerData::GetInstance().GetLastYearAnnualSales(0), 0);
    EXPECT_EQ(1, std::ranges::count(messages, int{EventMsgData::FEVER}, &screens::EventText::id));
}

TEST_F(MainScreenTest, OnlyARecordIsPraisedAtTheEnd) {
    constexpr int kPraise = 133, kFarewell = 132;
    for (const bool isRecord : {true, false}) {
        const support::store::Opened<screens::Talk> talks;
        game.NewQuietGame();
        // As the highscore, -1 is beaten by a score of zero or more, while INT64_MAX can't be
        // exceeded, so the outcome doesn't hang on what the simulation earns.
        S::Score = isRecord ? -1 : INT64_MAX;
        S::System::Highscore = S::Score();
        S::Year = 10;
        // Begins two hours before the tenth year ends, so that the steps below cross the end.
        S::ElapsedTime = CElapsedTime::YEAR_FRAME - 2 * CElapsedTime::HOUR_FRAME;
        game.Steps(200);
        const auto told = [&](int id) { return std::ranges::count(talks, id, &screens::Talk::talkId); };
        EXPECT_EQ(1, told(kFarewell));
        // The bool compares as 1 or 0: one praise for a record, none otherwise.
        EXPECT_EQ(isRecord, told(kPraise));
    }
}

TEST_F(MainScreenTest, TapsOpenWhatTheyHit) {
    game.NewStockedGame(1);
    Note<screens::ChipProductSetting, screens::Instock, screens::BuildRegi2, screens::Slot>();
    const MapManager& maps = MapManager::GetInstance();
    Building& shelf = *maps.GetShelfList(0).front();

    // The shelf keeps what was done to it from tap to tap, which shows what goes first: stocked it
    // opens its setting, empty with no restock left the purchase, and with a slot on offer the
    // slot, though it is still empty.
    TapWorld(shelf.GetMapChip()->GetCenter());
    std::ranges::fill(shelf.stock, 0);
    shelf.monthly_restockLeft_ = 0;
    TapWorld(shelf.GetMapChip()->GetCenter());
    shelf.flag_.Set(Building::FLAG_SLOT_AVAILABLE);
    TapWorld(shelf.GetMapChip()->GetCenter());
    TapWorld(maps.GetCashRegisterList(0).front()->GetMapChip()->GetCenter());
    EXPECT_THAT(opened, ElementsAre(u"ChipProductSetting", u"Instock", u"Slot", u"BuildRegi2"));
}

/// A block of shelves without an aisle: of those behind, little more than the top is seen.
TEST_F(MainScreenTest, ATapOpensTheShelfThatIsSeenThere) {
    game.NewQuietGame();
    std::vector<const Building*> chosen, shelves;
    // Keeps the shelf that was asked for, not just the screen's name. The lambda refers to the
    // local list, so it is good only until this test returns.
    screens::factory<screens::ChipProductSetting> = [&](const screens::ChipProductSetting& screen) {
        chosen.push_back(screen.mapChip->GetBuilding());
        return Ref<TfFormBase>();
    };
    const Rect lot = GameForm::Map().Lot.Range();
    for (int cell = 0; cell < 9; ++cell) {
        // Fills a block of three by three, row by row: cell 5 goes to column 2 of row 1. The
        // places start 3 cells in from the left of the lot and 1 from the top.
        Building* shelf = support::store::Place(support::store::kBigShelf,
                                                {lot.Left() + 3 + cell % 3, lot.Top() + 1 + cell / 3});
        // A cell on which the big shelf doesn't fit gives null and is passed over. The assertion
        // below makes sure that enough of them stand to hide each other.
        if (!shelf) continue;
        support::store::SellAnything(*shelf);
        shelves.push_back(shelf);
    }
    ASSERT_GT(shelves.size(), 5u);
    for (const int zoom : {100, 170}) {
        GameForm::GetCamera().SetZoom(zoom);
        chosen.clear();
        for (const Building* shelf : shelves) {
            const Rect picture = shelf->Model()->GetSeb()->GetPixelRect(shelf->GetFrame());
            const Point cell = shelf->GetMapChip()->GetCenter();
            // Aims 12 units below the upper edge of the shelf's picture, the strip that the
            // shelves before it leave in sight.
            TapWorld({cell.X, cell.Y - GameMap::STEP_Y + picture.Y + 12});
        }
        // Compares pointers in order, so each tap must have opened its own shelf, once, and no
        // neighbour.
        EXPECT_EQ(shelves, chosen) << zoom;
    }
}

TEST_F(MainScreenTest, ATapFollowsAPersonAndTheSoftKeyOpensTheCard) {
    game.NewStockedGame();
    Note<screens::CustomerCard>();
    Ref<Customer> customer;
    ASSERT_TRUE(game.Until(
        [&] {
            game.CloseScreens();
            // Keeps the last customer of the list. With an empty list the pointer stays null and
            // the wait goes on.
            for (const Ref<Customer>& human :
                 HumanManager::GetInstance().GetCustomerList(0, Human::STORE_TYPE::BOTH, true))
                customer = human;
            return customer != nullptr;
        },
        4000));
    // With the world halted, the customer can't walk away between the aiming and the tap.
    customer->World->IsPlaying = false;
    TapWorld(Point(customer->Position) - Point(0, 20));  // the face
    EXPECT_EQ(customer, GameForm::GetCamera().FollowTarget());
    EXPECT_FALSE(Checked(GameForm::SavedCursorChip()).GetBuilding()) << "the bar tells of the customer";
    EXPECT_FALSE(Soft::SAVE.IsShow());
    EXPECT_TRUE(game.PressSoft(Soft::DETAIL));
    EXPECT_THAT(opened, ElementsAre(u"CustomerCard"));

    Note<screens::ChipProductSetting>();
    const MapChip& shelf = *MapManager::GetInstance().GetShelfList(0).front()->GetMapChip();
    customer->Position.X = static_cast<float>(shelf.GetCenter().X);
    customer->Position.Y = static_cast<float>(shelf.GetCenter().Y + 10);
    game.Frames(10);
    // Tapped directly, as TapWorld would centre the camera, which has to go on following the
    // customer here.
    game.Tap(game.ToView(shelf.GetCenter()));
    EXPECT_EQ(&shelf, GameForm::SavedCursorChip()) << "though the customer stands before it";
    EXPECT_EQ(customer, GameForm::GetCamera().FollowTarget());
    game.Drag({100, 300}, {140, 330});
    EXPECT_FALSE(GameForm::GetCamera().FollowTarget());
}

TEST_F(MainScreenTest, BarsKeepTheTouchesOnThem) {
    game.NewQuietGame();
    Note<screens::ChipProductSetting>();
    Building& shelf = support::store::PlaceAnywhere(support::store::kShelf);
    support::store::SellAnything(shelf);
    game.Frames(5);
    game.CloseScreens();
    const Point at = shelf.GetMapChip()->GetCenter();
    // Moves the camera so that the shelf lies at height y of the view, and taps it there. At zoom
    // 200 a map unit covers two of the view, hence y / 2: for y = 300 the camera's upper edge goes
    // 150 units above the shelf. The assertion confirms the result to within 3.
    const auto tapUnder = [&](int y) {
        Camera& camera = GameForm::GetCamera();
        camera.SetPosition(at.X - 30.0f, at.Y - y / 2.0f);
        game.Frames(2);
        ASSERT_LT(std::abs(game.ToView(at).Y - y), 3) << y;
        game.Tap(game.ToView(at));
    };
    GameForm::GetCamera().SetZoom(200);
    Main().ClearInfoBars();
    // The shelf lies under the first line of the bar, so the tap belongs to the bar. Twelve units
    // above the bar's edge the same shelf opens.
    tapUnder(Main().bottomBar_.Top() + BottomBar::LINE_HEIGHT / 2);
    EXPECT_THAT(opened, IsEmpty());
    tapUnder(Main().bottomBar_.Top() - 12);
    EXPECT_EQ(1u, opened.size());
    // In the wide window the shelf is put near the upper edge, where again nothing must open, so
    // the count stays at 1.
    game.Resize(854, 480);
    tapUnder(10);
    EXPECT_EQ(1u, opened.size());
}

TEST_F(MainScreenTest, TheViewStaysWhereItWas) {
    game.NewStockedGame(1);
    const Camera& camera = GameForm::GetCamera();
    GameForm::GetCamera().SetZoom(150);
    GameForm::GetCamera().SetPosition(9999, -9999);
    game.Frames(2);
    game.CloseScreens();
    // Read back and not assumed to be 9999, so the test holds whatever limits the camera sets to
    // its position. The assertion below makes sure that the view really lies outside the lot.
    const PointF away = camera.Position();
    const Location seen = GameForm::Map().GetCellLocation(camera.Center());
    ASSERT_FALSE(GameForm::Map().CheckLot(seen.Xi, seen.Yi));
    game.Save();
    // Moves the view away, so that a load that restored nothing would be noticed.
    GameForm::GetCamera().SetPosition(0, 0);
    game.Load();
    game.Frames(3);
    EXPECT_EQ(std::tuple(away, 150),
              std::tuple(GameForm::GetCamera().Position(), GameForm::GetCamera().Zoom()));

    const Ref<Customer> customer = support::store::Invite();
    const Rect lot = GameForm::Map().Lot.Range();
    customer->Position = PointF(GameForm::Map().GetCellCenter(lot.Left(), lot.Top()));
    GameForm::GetCamera().SetFollowTarget(customer, 1, 0, 0);
    game.Frames(3);
    const PointF last = GameForm::GetCamera().Position();
    // When the person who is followed goes, the camera must let go of them and stay where it is,
    // with no jump back.
    customer->Dispose();
    game.Frames(30);
    EXPECT_FALSE(GameForm::GetCamera().FollowTarget());
    EXPECT_EQ(last, GameForm::GetCamera().Position());
}

TEST_F(MainScreenTest, WhatWasTouchedIsLitUntilTheViewMoves) {
    game.NewStockedGame(1);
    Note<screens::ChipProductSetting>();
    TapWorld(MapManager::GetInstance().GetShelfList(0).front()->GetMapChip()->GetCenter());
    EXPECT_TRUE(Main().selectTouchCamera_);
    game.Drag({100, 300}, {140, 330});
    EXPECT_FALSE(Main().selectTouchCamera_);
}

/// What the bar names is what the key opens, whichever part of it the cursor is on.
TEST_F(MainScreenTest, KeysOpenWhatIsSelected) {
    game.NewStockedGame(1);
    Note<screens::ChipProductSetting>();
    game.Frames(5);
    game.CloseScreens();
    const MapChip& shelf = *MapManager::GetInstance().GetShelfList(0).front()->GetMapChip();
    // Lies 30 units above the middle of the shelf's cell, so the cursor is on the upper part of
    // the picture. One arrow key must not lose the shelf.
    const Point at = shelf.GetCenter() - Point(3, 30);
    GameForm::GetCamera().SetCenter(at.X, at.Y);
    game.Frames(2);
    game.Key("right");
    game.Frames(2);
    EXPECT_EQ(&shelf, GameForm::SavedCursorChip());
    game.Key("return");
    EXPECT_EQ(1u, opened.size());

    game.Save();
    game.Load();
    Note<screens::ChipProductSetting>();
    game.Frames(5);
    game.CloseScreens();
    game.Frames(2);
    // No arrow key is pressed this time, so what was selected has to be found again after the
    // load.
    game.Key("return");
    EXPECT_EQ(2u, opened.size());
}

TEST_F(MainScreenTest, TheMenuDoesNotComeBetweenTheWindowsOfAnEvent) {
    constexpr int kNewsletter = 103, kTestedEachStep = 108;
    game.NewQuietGame();
    Note<screens::GameMenu>();
    EventData& event = Data::eventData[kTestedEachStep];
    // A condition that the game meets from the start, so the event is due at the next look.
    event.termsScript_ = {{static_cast<int>(ScriptType::Lap), 0, COMPARA_OVER}};
    // Borrows the actions of the newsletter, which open windows of their own.
    event.execsScript_ = Data::eventData[kNewsletter].execsScript_;
    event.isExecuted_ = false;
    // The press is taken, but it falls together with the event. The event runs, and the menu must
    // not be asked for between its windows.
    EXPECT_TRUE(game.PressSoft(TfSoftLabel::MENU));
    EXPECT_TRUE(event.isExecuted_);
    EXPECT_THAT(opened, IsEmpty());
}

TEST_F(MainScreenTest, APaperIsReadBeforeTheNextEventBegins) {
    game.NewQuietGame();
    EventData &first = Data::eventData[103], &second = Data::eventData[110];
    // Both events are due at the same moment, so the only thing that can hold back the second is
    // the paper of the first.
    for (EventData* newsletter : {&first, &second}) {
        newsletter->termsScript_ = {{static_cast<int>(ScriptType::Lap), 0, COMPARA_OVER}};
        newsletter->isExecuted_ = false;
    }
    std::vector<bool> hasNextBegun;
    // Notes, at the moment when the paper is opened, whether the second event has run. Looking
    // afterwards would be too late, as it may begin once the paper is gone.
    screens::factory<screens::News> = [&](const screens::News&) {
        hasNextBegun.push_back(second.isExecuted_);
        return Ref<TfFormBase>();
    };
    ASSERT_TRUE(game.Until([&] { return first.isExecuted_; }));
    EXPECT_FALSE(second.isExecuted_);
    ASSERT_TRUE(game.Until([&] {
        game.CloseScreens();
        return !hasNextBegun.empty();
    }));
    EXPECT_FALSE(hasNextBegun.front());
}

/// In whichever frame it opens between the press and what that would do.
TEST_F(MainScreenTest, AScreenThatOpensByItselfEndsTheTapUnderIt) {
    game.NewStockedGame(1);
    // The expectation sits in the factory, so it is checked at the very moment a shelf's screen is
    // asked for: the store must then be on top, with no screen that opened by itself over it.
    screens::factory<screens::ChipProductSetting> = [](const screens::ChipProductSetting&) {
        EXPECT_TRUE(AppData::IsTopForm(&Main()));
        return Ref<TfFormBase>();
    };
    const Ref<Human> customer = support::store::Invite();
    ASSERT_TRUE(game.Until([&] { return customer->IsInStore(); }, 4000));
    customer->World->IsPlaying = false;
    const Building& shelf = *MapManager::GetInstance().GetShelfList(0).front();
    for (const Point at : {Point(customer->Position) - Point(0, 20), shelf.GetMapChip()->GetCenter()}) {
        for (int frame = 0; frame < 6; ++frame) {
            game.CloseScreens();
            // Each round starts without a followed person, so that what is seen below comes from
            // this tap.
            GameForm::GetCamera().SetFollowTarget(nullptr, 1, 0, 0);
            GameForm::GetCamera().SetCenter(at.X, at.Y);
            game.Frames(20);
            S::Rank = 0;
            // Moves the rank-up against the tap by one frame a round, from 59 down to 54, so that
            // it falls into different frames between press and effect.
            S::FrameToRankUp = 59 - frame;
            game.TapAtOnce(game.ToView(at));
            game.Frames(4);
            EXPECT_FALSE(game.Top<GameForm>()) << frame;
            // Whether the tap got through first may differ with the round. What counts is that it
            // doesn't change later: closing the screen and pressing a key must not carry out a tap
            // that was cut off.
            const bool isFollowed = GameForm::GetCamera().FollowTarget() != nullptr;
            game.CloseScreens();
            game.Frames(20);
            game.Key("return");
            EXPECT_EQ(isFollowed, GameForm::GetCamera().FollowTarget() != nullptr) << frame;
        }
    }
}

TEST_F(MainScreenTest, ATapOnTheDaysReportLeadsOnAndIsNotForTheStore) {
    game.NewStockedGame(1);
    S::ElapsedTime = CElapsedTime::MONTH_FRAME - CElapsedTime::HOUR_FRAME;
    ASSERT_TRUE(game.Until(
        [&] {
            game.CloseScreens();
            return MiddleWindowManager::Ch_DrawMiddleWindow();
        },
        2000));
    game.Frames(5);
    // A reference, so that each look below reads the present count and not a copy.
    const int& count = PlayerData::GetInstance().cnt_middleWindow;
    for (const Point& at : {Point(120, 180), Point(20, 300)}) {  // on it and beside it
        const int before = count;
        game.Tap(at);
        // The tap must move the report on by at least ten counts. The touched chip stays null,
        // which shows that the store under the report didn't get the tap.
        EXPECT_GT(count, before + 9);
        EXPECT_EQ(Main().TouchedChip(), nullptr);
        game.Frames(10);
    }
}

TEST_F(MainScreenTest, LitterIsPickedUpByATap) {
    game.NewStockedGame();
    std::vector<MapChip*> litter;
    ASSERT_TRUE(game.Until([&] {
        game.Steps(20);
        litter = GameForm::Map().GetGarbagChip(GarbageManager::GARBAGE_FIND_TYPE::GARBAGE);
        return !litter.empty();
    }));
    // Halts the world, so that it is the tap that removes the litter and nobody in the store.
    GameForm::World().IsPlaying = false;
    TapWorld(litter.front()->GetCenter());
    EXPECT_FALSE(litter.front()->HasGarbage());
}

TEST_F(MainScreenTest, TripsOfTheCameraAlwaysEnd) {
    game.NewQuietGame();
    // Waits for at most 100 frames for the normal state, so a trip that hangs makes the test fail
    // and not stop.
    const auto ends = [&] { return game.Until([] { return Main().InState(GameForm::STATE_MAIN); }, 100); };
    Camera& camera = GameForm::GetCamera();

    // The second trip begins while the first is still under way. The camera must arrive all the
    // same and accept touches again.
    Main().StartMoveCamera(*GameForm::Map().Mapchip(20, 20));
    Main().StartMoveCamera(*GameForm::Map().Mapchip(22, 20));
    EXPECT_TRUE(ends());
    EXPECT_TRUE(camera.TouchEnable);

    Main().ChangeState(GameForm::STATE_PLAYER_STORE_EXPAND);  // though nothing was earned
    EXPECT_TRUE(ends());

    const PointF start = camera.Position();
    const Rect lot = GameForm::Map().Lot.Range();
    MapManager::AreaExpandLvUp(0);
    Main().ChangeState(GameForm::STATE_PLAYER_STORE_EXPAND);
    // After 25 frames the camera is on its way, but the lot still has its old size. The larger one
    // takes effect later in the trip, and at the end the camera is back where it started.
    game.Frames(25);
    EXPECT_NE(start, camera.Position());
    EXPECT_EQ(lot, GameForm::Map().Lot.Range());
    EXPECT_TRUE(ends());
    EXPECT_NE(lot, GameForm::Map().Lot.Range());
    EXPECT_EQ(start, camera.Position());
}

TEST_F(MainScreenTest, AFeverIsAnnouncedOnceAtAnySpeed) {
    game.NewQuietGame();
    Note<screens::EventText>();
    PlayerData::GetInstance().flg_eventAct.Set(PlayerData::EVENT_ACT_INIT_FEVER);
    // At this speed more than one step can fall into a frame, so an announcement tied to a single
    // step could be passed over or come twice.
    S::System::GameSpeed = AppData::GAME_SPEED_HIGH;
    PlayerData::GetInstance().StartFever();
    game.Frames(80);
    EXPECT_EQ(1u, opened.size());
}

TEST_F(MainScreenTest, AFeverOfTheDaysLastHoursIsNotAnnouncedOnTheNext) {
    game.NewQuietGame();
    Note<screens::EventText>();
    PlayerData::GetInstance().flg_eventAct.Set(PlayerData::EVENT_ACT_INIT_FEVER);
    // The fever starts 100 steps before the month ends and 200 steps are run, so the change of
    // month falls in the middle. By then the announcement is out of date.
    S::ElapsedTime = CElapsedTime::MONTH_FRAME - 100;
    PlayerData::GetInstance().StartFever();
    game.Steps(200);
    EXPECT_EQ(1, S::Month());
    EXPECT_THAT(opened, IsEmpty());
}

TEST_F(MainScreenTest, BarsWaitForRoomAndSurviveASave) {
    game.NewQuietGame();
    const InfoBarController& bars = Main().infoBarController_;
    const auto shown = [&] { return std::ranges::count_if(bars.Bars(), std::not_fn(&InfoBar::IsWaiting)); };
    Main().ClearInfoBars();
    // Four bars and the notice make five, of which three have room at first. The others must wait
    // and not be dropped, also across a save and a load.
    for (const int row :
         {PopupData::NEW_MENU, PopupData::NEW_TYPE, PopupData::NEW_CLERK, PopupData::AREA_SALES})
        Main().AddInfoBar(row, u"x");
    Main().AddNotice(PopupData::NOTICE_DELIVERY, 0, 0, 4, -1, u"");
    game.Frames(30);
    EXPECT_EQ(3, shown());

    game.Save();
    game.Load();
    EXPECT_EQ(5u, bars.Bars().size());
    EXPECT_EQ(3, shown());

    Main().DeleteInfoBar(PopupData::AREA_SALES, nullptr);
    game.Frames(2);
    // Four bars are left, and now they are all shown, one more than before: the freed room goes to
    // those that waited.
    EXPECT_EQ(4, shown());
    EXPECT_TRUE(game.Until([&] { return bars.Bars().empty(); }, 200));
}

TEST_F(MainScreenTest, TheWheelZoomsWhereverTheMapIsSeen) {
    game.NewQuietGame();
    game.Resize(1280, 720);
    const Camera& camera = GameForm::GetCamera();
    // One point near each edge of the window, to find places where something lies over the map and
    // would keep the wheel for itself.
    for (const std::string at : {"10 360", "640 100", "640 690", "1270 600"}) {
        // A notch is worth about 33: from 100 one turn gives 133, two more 200, four back 67 and
        // one up 100. So each point starts from the same zoom as the one before.
        for (const auto& [turn, zoom] : {std::pair(1, 133), {2, 200}, {-4, 67}, {1, 100}}) {
            game.Input("1 move " + at + "\n2 wheel " + std::to_string(turn));
            game.Frames(4);
            EXPECT_EQ(zoom, camera.Zoom()) << at;
        }
    }
}

TEST_F(MainScreenTest, AFingerThatRestsIsPartOfAPinch) {
    game.NewQuietGame();
    const Camera& camera = GameForm::GetCamera();
    // The first finger rests while the second goes from 40 to 160 pixels away. These 120 pixels
    // are the 60 units of the remark below, and 60 - 20 = 40 is added to the zoom of 100.
    game.Input(
        "1 press 200 400\n2 press 240 400 1\n4 move 300 400 1\n5 move 360 400 1\n6 release 1\n8 release\n");
    game.Frames(12);
    EXPECT_EQ(140, camera.Zoom());  // 60 units, less the 20 without effect
    EXPECT_EQ(&Main(), game.Top().Get()) << "it was no tap";

    const PointF before = camera.Position();
    // The fingers hardly move, and then they are lifted one after the other. The finger that is
    // left must not pull the map to itself.
    game.Input("1 press 100 300\n2 press 400 600 1\n3 move 404 600 1\n5 release 1\n7 release\n");
    game.Frames(20);
    EXPECT_LT((Point(camera.Position()) - Point(before)).Length(), 10);
}

TEST_F(MainScreenTest, EndingTheGameSavesWhatStandsOnTheMap) {
    using AtEnd = SaveRecorderBase::AtEnd;
    SaveManager& saves = *SaveManager::GetInstance();
    EXPECT_EQ(AtEnd::NoGame, saves.SaveForEnd()) << "the title";
    game.NewQuietGame();
    game.Frames(5);
    S::Money = 123;
    // The record written here is the one that Load(2) reads, as the loads below show.
    EXPECT_EQ(AtEnd::Saved, saves.SaveForEnd());
    S::Money = 456;
    ASSERT_TRUE(game.PressSoft(Soft::MENU));
    game.Frames(10);
    S::Money = 789;
    EXPECT_EQ(AtEnd::Saved, saves.SaveForEnd());
    game.Load(2);
    EXPECT_EQ(789, S::Money) << "what was done in the menu";

    ASSERT_TRUE(game.PressSoft(Soft::MENU));
    game.Frames(10);
    S::Money = 789;
    game.CloseScreens();
    game.Frames(3);
    Main().Push(u"!");
    // Under a screen that the player didn't open, the save must keep the state from before it. So
    // 789, which was set in the menu, comes back and not the 1.
    game.Top()->opensByItself_ = true;
    game.Frames(3);
    S::Money = 1;
    saves.SaveForEnd();
    game.Load(2);
    EXPECT_EQ(789, S::Money) << "what was done in a screen that has closed";

    // With a change of state pending the same holds: the save falls back to the last state at
    // rest, again 789.
    Main().ChangeState(GameForm::STATE_RIVAL_EXPAND);  // the change is still to come
    S::Money = 1;
    saves.SaveForEnd();
    game.Load(2);
    EXPECT_EQ(789, S::Money);

    S::CleanMiniGameRemainingNum = 1;
    game.Frames(10);
    S::Money = 456;
    Main().NoteDeed();
    GameForm::GetCamera().SetZoom(100);
    // The sign hangs 38 units above the middle of the break room. The player opens this screen, so
    // unlike the dialog above, what happens in it must be saved.
    TapWorld(GameForm::Map().GetBreakRoomList().front()->GetMapChip()->GetCenter() + Point(0, -38));
    ASSERT_FALSE(Main().IsTop());
    S::Money = 123;  // in the screen that the sign has opened
    saves.SaveForEnd();
    game.Load(2);
    EXPECT_EQ(123, S::Money);
}

TEST_F(MainScreenTest, ClosingTheWindowKeepsWhatWasDoneInScreens) {
    game.NewStockedGame();
    game.Save();
    ASSERT_TRUE(game.PressSoft(Soft::MENU));
    game.Frames(10);
    // A second screen on top of the menu, so closing has to save from two screens deep.
    game.Top()->Push(screens::Create(screens::ClerkList{}));
    game.Frames(10);
    S::Money = 789;
    EXPECT_TRUE(IApplication::GetCurrentApp()->HostClose());
    // Reads the money from the summary of the record, without loading the game.
    EXPECT_EQ(789, SaveSummary::Read(2)->money);
}

TEST_F(MainScreenTest, AGameThatIsOnlyLookedAtIsSavedUnlessThereIsANewerOne) {
    SaveManager& saves = *SaveManager::GetInstance();
    game.NewStockedGame();
    game.Save();
    game.Load();
    game.Steps(60);
    EXPECT_EQ(SaveRecorderBase::AtEnd::Saved, saves.SaveForEnd());
    // The bytes of the record that saving at the end has left. Each case below is measured against
    // them.
    const Bytes newer = RecordStore::ReadRecord(0, 3);
    ASSERT_FALSE(newer.empty());
    // Does something while the menu is open and then closes all screens, as a visit by the player
    // would.
    const auto inMenu = [&](const std::function<void()>& act) {
        ASSERT_TRUE(game.PressSoft(Soft::MENU));
        game.Frames(20);
        act();
        game.CloseScreens();
    };
    const auto nothing = [] {};
    // Each case has a name, whether it counts as play and so may replace the newer record, and the
    // act itself. Looking around and sales that were earned earlier don't count; time, spending,
    // naming and building do.
    const std::tuple<const char*, bool, std::function<void()>> cases[] = {
        {"a glance", false, nothing},
        {"the camera", false,
         [&] {
             game.Drag({60, 60}, {100, 90});
         }},
        {"screens, while earlier sales are counted up", false,
         [&] {
             AppData::AddMoney(100, true);
             AppData::AddIdea(3, true);
             inMenu([&] { game.Key("return"); });
             game.Frames(3);
             inMenu(nothing);
         }},
        {"an hour", true, [&] { game.Steps(CElapsedTime::HOUR_FRAME); }},
        {"spending", true, [&] { inMenu([] { AppData::SubMoney(100); }); }},
        {"a name", true, [&] { inMenu([] { S::strName = u"Corner"; }); }},
        {"building", true,
         [&] {
             Main().DestructMode();
             game.Frames(3);
             GameForm::Map().Destruct(*MapManager::GetInstance().GetShelfList(0).front()->GetMapChip(),
                                      false);
         }},
        {"what a screen did that had opened by itself", true,
         [&] {
             Main().Push(u"!");
             game.Frames(3);
             game.CloseScreens();
         }},
    };
    for (const auto& [what, isPlay, act] : cases) {
        SCOPED_TRACE(what);
        // Puts the newer record back before each case, or a save made by the case before would
        // hide whether this one writes. Loading comes after it, so that the act starts from the
        // older game.
        RecordStore::WriteRecord(0, 3, newer);
        game.Load();
        game.Frames(5);
        act();
        game.Frames(3);
        // The result is Saved even when the record is left alone, so only the comparison of the
        // bytes tells the cases apart.
        EXPECT_EQ(SaveRecorderBase::AtEnd::Saved, saves.SaveForEnd());
        EXPECT_EQ(isPlay, RecordStore::ReadRecord(0, 3) != newer);
    }
}

TEST_F(MainScreenTest, ARivalArrivesThoughTheGameIsSavedJustThen) {
    constexpr int kFirstRival = 156, kHour = 17, kAtLeast = 1;
    RivalManager& rivals = RivalManager::GetInstance();
    game.NewStockedGame();
    const int here = S::CurrentMapId;
    EventData& event = Data::eventData[kFirstRival];
    event.isExecuted_ = false;
    // An hour of at least 0 holds at any time of day, so the rival is due at once.
    const Temporarily due(event.termsScript_, Script{{kHour, 0, kAtLeast}});
    ASSERT_TRUE(game.Until([&] {
        game.CloseScreens();  // others have news, too
        return Main().IsState(GameForm::STATE_RIVAL_APPEAR);
    }));
    // The save is asked for in the state in which the rival is just appearing. It may be put off
    // but must come, and the game loaded from it has to contain the opened store.
    AppData::AutoSave();
    ASSERT_TRUE(game.Until([&] {
        game.CloseScreens();
        return S::System::Auto1Date != -1;
    }));
    game.Load(2);
    EXPECT_TRUE(event.isExecuted_ && rivals.IsOpenOnMap(here));

    // A save that has caught him on his way
    const std::size_t clerks = HumanManager::GetInstance().GetRivalClerkList(here).size();
    // Builds the state of such a save by hand: the rival's id is already set for the area, but his
    // store isn't open. Loading must finish the arrival with as many clerks as before.
    rivals.CloseRivalStore(here);
    rivals.rivals_[PlayerData::GetInstance().GetAreaId(here)][RivalManager::RIVAL::ID] = 1;
    game.Save();
    game.Load();
    EXPECT_TRUE(rivals.IsOpenOnMap(here));
    EXPECT_EQ(clerks, HumanManager::GetInstance().GetRivalClerkList(here).size());
    // A month of play on top, to show that the restored rival can take part in it.
    game.Steps(CElapsedTime::MONTH_FRAME);
}

TEST_F(MainScreenTest, TheWindowMayChangeAtAnyMoment) {
    game.Resize(854, 480);  // at the title
    EXPECT_EQ(GamePad::Styles::Overlap, GamePad::CurrentStyle());
    game.Resize(480, 854);
    game.NewStockedGame();
    game.Resize(854, 480);
    EXPECT_EQ(GamePad::Styles::Overlap, GamePad::CurrentStyle());
    EXPECT_GT(GameForm::GetCamera().GetGameWidth(), GameForm::GetCamera().GetGameHeight());
    // Changes the window while the save screen is open, so a form that isn't on top must take on
    // the new size as well.
    ASSERT_TRUE(game.PressSoft(Soft::SAVE));
    game.Resize(480, 854);
    EXPECT_EQ(GamePad::Styles::Plain, GamePad::CurrentStyle());
    EXPECT_LT(GameForm::GetCamera().GetGameWidth(), GameForm::GetCamera().GetGameHeight());

    game.Resize(960, 1050);  // half a desktop: what the keys below leave is wider than high
    // Looks at four frames in a row, because a style that depends on the room left by the keys
    // could switch to and fro from frame to frame.
    for (int frame = 0; frame < 4; ++frame) {
        game.Frames();
        EXPECT_EQ(GamePad::Styles::Plain, GamePad::CurrentStyle()) << frame;
    }
}

TEST_F(MainScreenTest, TheRestockButtonFillsTheShelves) {
    game.NewStockedGame(2);
    const auto shelves = MapManager::GetInstance().GetShelfList(0);
    for (Building* shelf : shelves)
        std::ranges::fill(shelf->stock, 0);
    ASSERT_TRUE(game.Until([&] {
        game.CloseScreens();
        return GameForm::Map().hasRestockableShelf();
    }));
    game.Frames(3);
    game.CloseScreens();
    game.Frames(3);
    ASSERT_TRUE(game.TapValue(TfGameView::KEYID_USER3));
    for (const Building* shelf : shelves) {
        EXPECT_GT(shelf->stock[0], 0);
        // No clerk may stay in charge of a shelf that the button has already filled.
        EXPECT_EQ(-1, shelf->inChargeClerkId_);
    }
    // With nothing left to restock the button is gone, so there is nothing to tap.
    EXPECT_FALSE(game.TapValue(TfGameView::KEYID_USER3));

    Building& shelf = *shelves.front();
    std::ranges::fill(shelf.stock, 0);
    // Leaves an allowance for the month, so that the shelf is one that can be restocked, this time
    // with the key.
    shelf.monthly_restockLeft_ = 100;
    game.Frames();
    game.Key("tab");
    EXPECT_GT(shelf.stock[0], 0);

    std::ranges::fill(shelf.stock, 0);
    shelf.monthly_restockLeft_ = 100;
    game.Frames();
    Main().ReplaceMode(shelf.GetMapChip());
    game.Frames(3);
    // The button lies over the map while a shelf is being moved. Its tap must fill the shelf but
    // leave the cursor on this cell.
    const Location cell = Main().builder_.GetCursorLocation();
    EXPECT_TRUE(game.TapValue(TfGameView::KEYID_USER3));
    EXPECT_GT(shelf.stock[0], 0);
    game.Frames(20);
    EXPECT_EQ(cell, Main().builder_.GetCursorLocation()) << "the tap went on to what is being moved";

    std::ranges::fill(shelf.stock, 0);
    shelf.monthly_restockLeft_ = 100;
    game.Frames();
    Main().Push(SubFormDialogOKSub::MakeOKDialog(u"!"));
    game.Frames(20);
    // The result isn't checked, as it doesn't matter whether the tap lands. What counts is that
    // the stock under the window stays at 0.
    game.TapValue(TfGameView::KEYID_USER3);
    EXPECT_EQ(shelf.stock[0], 0) << "under a window";
}

TEST_F(MainScreenTest, SignsAreTappedAtAnyZoom) {
    game.NewStockedGame(1);
    Note<screens::ChipProductSetting, screens::Slot, screens::ClerkMission>();
    game.Frames(10);
    Building& shelf = *MapManager::GetInstance().GetShelfList(0).front();
    // The shift is in map units and is converted after zooming, so the same sign is hit at 60, 100
    // or 150.
    const auto tapSign = [&](int zoom, const MapChip& chip, const Point& shift) {
        GameForm::GetCamera().SetZoom(zoom);
        TapWorld(chip.GetCenter() + shift);
    };
    shelf.flag_.Set(Building::FLAG_SLOT_AVAILABLE);
    tapSign(60, *shelf.GetMapChip(), {10, -38});
    EXPECT_FALSE(shelf.flag_.Has(Building::FLAG_SLOT_AVAILABLE));
    shelf.InitSellProduct(-1);
    tapSign(150, *shelf.GetMapChip(), {10, -20});
    S::CleanMiniGameRemainingNum = 1;
    tapSign(100, *GameForm::Map().GetBreakRoomList().front()->GetMapChip(), {0, -38});
    EXPECT_THAT(opened, ElementsAre(u"Slot", u"ChipProductSetting", u"ClerkMission"));
}

// --- Building ----------------------------------------------------------------------------------------------

class BuildTest : public MainScreenTest {
  protected:
    void SetUp() override {
        game.NewQuietGame();
        // A newly placed shelf asks for its products. That is only noted here, as a real screen
        // would cover the map and take the next taps.
        Note<screens::ChipSelectProduct, screens::Build>();
        game.Frames(10);
        const Rect lot = GameForm::Map().Lot.Range();
        // The tests count on this cell and its neighbours to the right and below being empty in a
        // quiet game.
        free = {lot.Left() + 4, lot.Top() + 2};
    }
    static Builder& Hand() { return Main().builder_; }
    static Building* At(const Location& cell) {
        return GameForm::Map().GetBuildingFromLocation(cell.Xi, cell.Yi);
    }

    /// As the player does: a tap takes the cursor there, and the next one confirms.
    void Choose(const Location& cell) {
        const Point at = GameForm::Map().GetCellCenter(cell);
        // If the cursor is already on the cell, the first tap would confirm and the second would
        // do something more, so it is left out.
        if (Hand().GetCursorLocation() != cell) game.Tap(game.ToView(at));
        // Gives the view time to come to the cursor. The place of the second tap is worked out
        // anew after that.
        game.Frames(20);
        ASSERT_EQ(cell, Hand().GetCursorLocation());
        game.Tap(game.ToView(at));
    }

    ChipModel& shelf = Data::chipModel[440];
    Location free;
};

TEST_F(BuildTest, AShelfIsTurnedPlacedMovedAndDemolished) {
    const std::int64_t ideas = S::Idea;
    Main().BuildMode(&shelf);
    game.Frames(2);
    const bool showsEmpty = Main().showShelvesEmptyNum_;
    // While building, this key switches the numbers of empty shelves instead of opening anything.
    game.Key("tab");
    EXPECT_NE(showsEmpty, Main().showShelvesEmptyNum_);
    const int facing = shelf.Core->GetRotation(Hand().buildFrame_);
    ASSERT_TRUE(game.PressSoft(Soft::ROTATE));
    Choose(free);
    ASSERT_TRUE(At(free));
    // A turn adds one quarter and starts again after the fourth: from 3 it goes to 0.
    EXPECT_EQ((facing + 1) % 4, At(free)->GetRotation());
    EXPECT_EQ(ideas - shelf.build_price_, S::Idea());
    EXPECT_THAT(opened, ElementsAre(u"ChipSelectProduct"));

    // The id shows that the shelf was moved and not built anew, and the unchanged ideas show that
    // moving costs nothing.
    const std::int64_t uid = At(free)->uId_;
    const Location other = free + Location(1, 1);
    Main().ReplaceMode(nullptr);
    Choose(free);
    Choose(other);
    EXPECT_FALSE(At(free));
    ASSERT_TRUE(At(other));
    EXPECT_EQ(uid, At(other)->uId_);
    EXPECT_EQ(ideas - shelf.build_price_, S::Idea());
    ASSERT_TRUE(game.PressSoft(Soft::MODORU));

    Main().DestructMode();
    Choose(other);
    EXPECT_FALSE(At(other));
    ASSERT_TRUE(game.PressSoft(Soft::MODORU));
    EXPECT_TRUE(Main().InState(GameForm::STATE_MAIN));
}

/// Where the top of a low thing was, the shelf behind it is seen.
TEST_F(BuildTest, OneClickTooManyDemolishesNothingElse) {
    const Location before = free + Location(1, 1);
    ASSERT_TRUE(support::store::Place(shelf.id_, free));
    ASSERT_TRUE(support::store::Place(420, before));
    // A point 20 units above the middle of the low thing. When that is gone, the same point shows
    // the shelf behind it, so further clicks would hit the shelf.
    const Point top = GameForm::Map().GetCellCenter(before) - Point(0, 20);
    Main().DestructMode();
    for (int click = 0; click < 3; ++click) {
        game.Tap(game.ToView(top));
        game.Frames(20);
    }
    EXPECT_FALSE(At(before));
    EXPECT_TRUE(At(free));
    // With the 20 frames of the last round this makes 50 since the last click. A click after 20
    // frames still belonged to the series, while this one is taken as meant.
    game.Frames(30);
    game.Tap(game.ToView(top));
    game.Frames(2);
    EXPECT_FALSE(At(free)) << "a later click means it";
}

TEST_F(BuildTest, ANewShelfIsSavedThoughTheWindowClosesOnTheChoiceOfItsProducts) {
    // Takes the place of the noting from SetUp. Here the screen has to come up for real, which the
    // assertion that the store isn't on top confirms.
    const support::store::Opened<screens::ChipSelectProduct> choices{true};
    Main().BuildMode(&shelf);
    Choose(free);
    ASSERT_FALSE(Main().IsTop());
    SaveManager::GetInstance()->SaveForEnd();
    game.Load(2);
    EXPECT_TRUE(At(free));
}

TEST_F(BuildTest, ALongSessionIsSavedThoughTheGamesClockStands) {
    const auto isSavedInFiveMinutes = [&] {
        // Reset before each wait, so that any other value means a new save.
        S::System::Auto1Date = -1;
        // Moves the clock of the host on by 300 seconds. The game's own clock stands while
        // building, so it can't bring about this save.
        host::clock::Advance(300 * host::clock::kTicksPerSecond);
        return game.Until([] { return S::System::Auto1Date != -1; }, 60);
    };
    Main().BuildMode(&shelf);
    Choose(free);
    ASSERT_TRUE(At(free));
    Main().DestructMode();
    EXPECT_TRUE(isSavedInFiveMinutes());
    EXPECT_FALSE(isSavedInFiveMinutes()) << "nothing has been done since";
    // Demolishes the shelf, which is a new deed, so the next five minutes save again and the
    // loaded game has an empty cell.
    Choose(free);
    EXPECT_TRUE(isSavedInFiveMinutes());
    game.Load(2);
    EXPECT_FALSE(At(free));
}

TEST_F(BuildTest, WhenNoneAreLeftAPressSaysSo) {
    const support::store::Opened<screens::Talk> talks;
    ChipModel& baskets = Data::chipModel[420];
    const Location other = free + Location(0, 1);
    // Just one in stock: the first choice uses it up, and the two that follow must both be
    // refused.
    PlayerData::GetInstance().chipModel_stock[baskets.id_] = 1;
    Main().BuildMode(&baskets);
    Choose(free);
    ASSERT_TRUE(At(free));
    // Here two reasons apply, as the cell is taken and the stock is empty. The taken place is told
    // first, and no talk about the stock may open.
    Choose(free);
    EXPECT_TRUE(game.Top<SubFormDialogOKSub>()) << "first it says that the place is taken";
    EXPECT_TRUE(talks.empty());
    game.CloseScreens();
    Choose(other);
    EXPECT_FALSE(At(other));
    EXPECT_EQ(1u, talks.size());
}

TEST_F(BuildTest, OfRegistersAndBreakRoomsTheLastStays) {
    const MapManager& maps = MapManager::GetInstance();
    Building& first = *maps.GetCashRegisterList(0).front();
    Building& second = support::store::PlaceAnywhere(ChipModel::ID_2MASK_REGISTER);
    const Building& room =
        support::store::PlaceAnywhere(GameForm::Map().GetBreakRoomList().front()->ModelId());
    // The first register is wholly closed. When it becomes the last one, its lanes must be opened,
    // or the store could take no money.
    first.isClose_ = {true, true, true, true};
    second.isClose_ = {false, false, true, false};
    ASSERT_EQ(2u, maps.GetCashRegisterList(0).size());

    Main().DestructMode();
    // The first register comes last. By then the second is gone, so the press on it must be
    // refused. Of the two break rooms the one placed here goes and the other stays.
    for (const Location cell : {second.RightBottom(), room.RightBottom(), first.RightBottom()}) {
        const Point at = GameForm::Map().GetCellCenter(cell);
        GameForm::GetCamera().SetCenter(at.X, at.Y);
        game.Frames(2);
        game.Press(Canvas::KEY_SELECT);
        game.CloseScreens();
    }
    EXPECT_THAT(maps.GetCashRegisterList(0), ElementsAre(&first));
    EXPECT_EQ(1u, GameForm::Map().GetBreakRoomList().size());
    EXPECT_THAT(first.isClose_, testing::Each(false));
}

TEST_F(BuildTest, EveryCellOfTheStoreCanBeReachedInAnyWindowAndZoom) {
    const Rect lot = GameForm::Map().Lot.Range();
    Main().BuildMode(&shelf);
    for (const Size window :
         {Size(480, 854), Size(854, 480), Size(400, 1000), Size(1280, 400), Size(700, 700)}) {
        game.Resize(window.Width, window.Height);
        // 1 and 999 ask for the extremes of the zoom, and the message prints what the camera made
        // of them.
        for (const int zoom : {1, 100, 999}) {
            GameForm::GetCamera().SetZoom(zoom);
            // The four corners are the hardest cells to bring under the cursor. Right and Bottom
            // lie just outside the lot, hence the - 1.
            for (const Location cell :
                 {Location(lot.X, lot.Y), Location(lot.Right() - 1, lot.Y), Location(lot.X, lot.Bottom() - 1),
                  Location(lot.Right() - 1, lot.Bottom() - 1)}) {
                game.Frames(2);
                const Point at = GameForm::Map().GetCellCenter(cell);
                GameForm::GetCamera().SetCenter(at.X, at.Y);
                game.Frames(2);
                EXPECT_TRUE(cell == Hand().GetCursorLocation())
                    << window.Width << "x" << window.Height << " at " << GameForm::GetCamera().Zoom();
            }
        }
    }
}

TEST_F(BuildTest, TheCursorKeepsItsCellWhenTheWindowChanges) {
    const Point at = GameForm::Map().GetCellCenter(free);
    GameForm::GetCamera().SetCenter(at.X, at.Y);
    Main().BuildMode(&shelf);
    // The sizes follow each other without centring in between, so a small shift at one of them
    // would be carried on to the next.
    for (const Size window : {Size(1280, 400), Size(240, 240), Size(260, 1000), Size(480, 854)}) {
        game.Resize(window.Width, window.Height);
        EXPECT_EQ(free, Hand().GetCursorLocation()) << window.Width;
    }
}

TEST_F(BuildTest, ARangeIsLaidAndTakenUp) {
    ChipModel& flowers = Data::chipModel[549];
    // Sets the flags by hand, so that the model is laid as a range, fits indoors and can be taken
    // up again.
    flowers.flag_ =
        ChipModel::FLAG_CONTINUE | ChipModel::FLAG_INDOOR | ChipModel::FLAG_WALK | ChipModel::FLAG_DESTRUCT;
    flowers.build_price_ = 2;
    const Location first = free, last = first + Location(1, 0);
    const auto planted = [&](const Location& cell) {
        return GameForm::Map().Mapchip(cell.Xi, cell.Yi)->Model() == &flowers;
    };
    const std::int64_t ideas = S::Idea;

    Main().BuildMode(&flowers);
    // The first choice only marks where the range begins. The second lays both cells and charges 2
    // for each, 4 in all.
    Choose(first);
    EXPECT_FALSE(planted(first));
    Choose(last);
    EXPECT_TRUE(planted(first) && planted(last));
    EXPECT_EQ(ideas - 4, S::Idea());

    Main().DestructMode();
    // Taking up needs two choices as well, here from the other end, and gives no ideas back.
    Choose(last);
    EXPECT_TRUE(planted(last));
    Choose(first);
    EXPECT_FALSE(planted(first) || planted(last));
    EXPECT_EQ(ideas - 4, S::Idea());
}

TEST_F(BuildTest, TheGroundBeforeTheStoreIsPavedUnderItsWalls) {
    GameMap& map = GameForm::Map();
    const Rect lot = map.Lot.Range();
    // Bottom lies just outside the lot, so these three cells are the front wall.
    const Location first(lot.Right() - 3, lot.Bottom()), last = first + Location(2, 0);
    ChipModel& bricks = Data::chipModel[31];
    const auto paved = [&] {
        int cells = 0;
        map.ForMapChips({first.Xi, first.Yi, 3, 1}, [&](const MapChip& chip) {
            EXPECT_EQ(chip.Type(), ChipModel::TYPE_WALL);
            // Looks for the bricks among all layers of the cell, because the wall stays on top and
            // its type must not change.
            cells += chip.FindLayer([&](const ChipModel& model) { return &model == &bricks; }) != nullptr;
        });
        return cells;
    };
    // Just enough for three cells at 1 each, so the sum ends at 0.
    S::Idea = 3;
    Main().BuildMode(&bricks);
    Choose(first);
    Choose(last);
    EXPECT_EQ(std::pair(paved(), S::Idea()), std::pair(3, std::int64_t{0}));
    // Works the lot out anew from the ground. Bricks under the wall must not make it a row larger.
    map.UpdateLot();
    EXPECT_EQ(map.Lot.Range(), lot) << "its ground marks the lot";

    Main().DestructMode();
    Choose(last);
    Choose(first);
    EXPECT_EQ(paved(), 0);
    map.UpdateLot();
    EXPECT_EQ(map.Lot.Range(), lot);

    Main().BuildMode(&bricks);
    // One choice in the store only begins a range and is accepted without a word. The second ends
    // it, and as none of its cells can be paved, a message has to come.
    Choose(free);
    EXPECT_TRUE(game.Top<GameForm>());
    Choose(free);
    EXPECT_FALSE(game.Top<GameForm>()) << "nobody says that no cell of the range can be paved";
}

TEST_F(BuildTest, AHeldBuildingGoesWithADragAndIsPutDownByATap) {
    Building& building = Checked(support::store::Place(shelf.id_, free));
    Main().ReplaceMode(nullptr);
    Choose(free);
    ASSERT_EQ(&shelf, GameForm::Held());
    const Location other = free + Location(1, 1);
    const auto seen = [&](const Location& cell) { return game.ToView(GameForm::Map().GetCellCenter(cell)); };
    // The drag moves the cursor to the other cell, but the building stays on its old one until the
    // tap confirms.
    game.Drag(seen(free), seen(other), 30);
    EXPECT_EQ(other, Hand().GetCursorLocation());
    game.Frames(20);  // the view comes to it
    EXPECT_EQ(other, Hand().GetCursorLocation());
    EXPECT_EQ(&building, At(free));
    game.Tap(seen(other));
    EXPECT_EQ(&building, At(other));

    Main().BuildMode(&shelf);
    const Location middle = Hand().GetCursorLocation();
    // For a new building the drag moves the map instead. Pulling it down by two cells brings a
    // cell further up under the cursor, so its Yi gets smaller.
    game.Drag(seen(middle), seen(middle + Location(0, 2)), 30);
    EXPECT_GT(middle.Yi, Hand().GetCursorLocation().Yi) << "a new one stays in the middle of the view";
}

TEST_F(BuildTest, ADragAtAnEdgeScrollsFasterAndFaster) {
    Main().ReplaceMode(Checked(support::store::Place(shelf.id_, free)).GetMapChip());
    const Rect lot = GameForm::Map().Lot.Range();
    // The lower left corner of the lot leaves the longest way to scroll up and to the right.
    const Point start = GameForm::Map().GetCellCenter(lot.Left(), lot.Bottom() - 1);
    GameForm::GetCamera().SetZoom(200);
    GameForm::GetCamera().SetCenter(start.X, start.Y);
    game.Frames(2);

    std::vector<Point> steps;
    // The finger goes from the middle to the upper right corner and isn't lifted, so the scrolling
    // goes on by itself.
    game.Input("1 press 240 352\n3 move 470 10");
    for (PointF before = GameForm::GetCamera().Position(); steps.size() < 25;) {
        game.Frames();
        const PointF now = GameForm::GetCamera().Position();
        // Takes the old position out and puts the new one in, so each entry is the way of one
        // frame. Frames without movement are left out and don't shift the indices below.
        if (now != before) steps.emplace_back(now - std::exchange(before, now));
    }
    const auto held = [&] { return game.ToView(GameForm::Map().GetCellCenter(Hand().GetCursorLocation())); };
    EXPECT_TRUE(Hand().IsDragging());
    // The fourth move is 4 to the right and 2 up. The fifth doubles that, it still holds at the
    // 21st, and the 22nd goes to 10 and 5. The direction stays two to one throughout.
    EXPECT_EQ(Point(4, -2), steps[3]);
    EXPECT_EQ(Point(8, -4), steps[4]);
    EXPECT_EQ(Point(8, -4), steps[20]);
    EXPECT_EQ(Point(10, -5), steps[21]);
    EXPECT_LT((held() - Point(265, 5)).Length(), 60);  // still at the finger
}

TEST_F(BuildTest, TheWheelOnlyZooms) {
    const Point at = GameForm::Map().GetCellCenter(free);
    GameForm::GetCamera().SetCenter(at.X, at.Y);
    Main().BuildMode(&shelf);
    for (const int turn : {1, 1, -1, -9, 1}) {
        const int zoom = GameForm::GetCamera().Zoom();
        game.Input("1 move 240 360\n2 wheel " + std::to_string(turn));
        game.Frames(40);
        // The product is positive when the zoom went the way of the wheel: a fall of 50 at a turn
        // of -9 gives 450. The sizes of the steps aren't tested here.
        EXPECT_GT((GameForm::GetCamera().Zoom() - zoom) * turn, 0) << zoom;
        EXPECT_EQ(free, Hand().GetCursorLocation());
    }
    // Wheel events over the map must not pass for a tap that confirms.
    EXPECT_FALSE(At(free));
}

TEST_F(BuildTest, TheCursorBeginsInTheMiddleOfTheViewWhateverStandsThere) {
    const MapChip& desk = *MapManager::GetInstance().GetCashRegisterList(0).front()->GetMapChip();
    GameForm::GetCamera().SetCenter(desk.GetCenter().X, desk.GetCenter().Y);
    Main().BuildMode(&shelf);
    game.Frames(20);
    // The cursor starts on the desk, though nothing can be built there. The refusal then leaves
    // the shelf in hand.
    EXPECT_EQ(desk.GetLocation(), Hand().GetCursorLocation());
    game.Key("return");
    EXPECT_TRUE(game.Top<SubFormDialogOKSub>()) << "it says that nothing can be built there";
    game.CloseScreens();
    EXPECT_EQ(&shelf, GameForm::Held());
}

TEST_F(BuildTest, KeysAlonePlaceAShelf) {
    Main().BuildMode(&shelf);
    game.Frames(2);
    const Point to = GameForm::Map().GetCellCenter(free);
    // Stops after 60 keys if the cell isn't reached, and then the last check fails.
    for (int i = 0; i < 60 && Hand().GetCursorLocation() != free; ++i) {
        const Point way = to - GameForm::World().Cursor();
        // Goes sideways when the way across is more than twice the way up or down: (50, 20) gives
        // right, (30, 20) down.
        game.Key(std::abs(way.X) > 2 * std::abs(way.Y) ? (way.X > 0 ? "right" : "left")
                 : way.Y > 0                           ? "down"
                                                       : "up");
    }
    game.Key("return");
    EXPECT_TRUE(At(free));
}

TEST_F(BuildTest, NothingStandsInTheWayOfTheStore) {
    const GameMap& map = GameForm::Map();
    const Building& door = *map.entrances_.front();
    const ChipModel& bin = Data::chipModel[ChipModel::ID_OUTDOOR_TRASH_CAN];
    // Asks the rule itself, without any input. A shelf is refused on both sides of the door, on
    // the clerks' floor, on the break room and outside the map. The outdoor bin is the opposite
    // case: refused in the store and on the door, but fitting two cells beside it.
    const struct {
        const ChipModel& model;
        Location cell;
        bool fits;
    } cases[] = {{shelf, free, true},
                 {shelf, {door.xi_, door.yi_ - 1}, false},
                 {shelf, {door.xi_, door.yi_ + 1}, false},
                 {shelf, map.clerkfloorList_.front()->GetLocation(), false},
                 {shelf, map.GetBreakRoomList().front()->RightBottom(), false},
                 {shelf, {-1, 0}, false},
                 {bin, free, false},
                 {bin, door.RightBottom(), false},
                 {bin, {door.xi_ - 2, door.yi_}, true}};
    for (const auto& c : cases)
        EXPECT_EQ(c.fits, Construction::IsBuildPossible(c.model, c.cell, c.model.frame_))
            << c.model.id_ << " at " << c.cell.Xi << "," << c.cell.Yi;
}

TEST_F(BuildTest, RefusalsChangeNothing) {
    // True if the press has left the number of buildings as it was. Closing the screens clears
    // away the message of a refusal, so the next call starts from the store again.
    const auto refused = [&](const Location& cell) {
        const Point at = GameForm::Map().GetCellCenter(cell);
        GameForm::GetCamera().SetCenter(at.X, at.Y);
        const std::size_t buildings = GameForm::Map().AllBuildings().size();
        game.Press(Canvas::KEY_SELECT);
        game.CloseScreens();
        return buildings == GameForm::Map().AllBuildings().size();
    };
    Main().DestructMode();
    EXPECT_TRUE(refused(MapManager::GetInstance().GetCashRegisterList(0).front()->RightBottom()));
    EXPECT_TRUE(refused(GameForm::Map().GetBreakRoomList().front()->RightBottom()));

    S::Idea = 0;
    Main().BuildMode(&shelf);
    EXPECT_TRUE(refused(free));
    PlayerData::GetInstance().flg_game.Set(PlayerData::GAME_TUTORIAL);  // in which it is free
    // The same press on the same cell now succeeds, so it was the lack of ideas that stopped it
    // before. Nothing is charged, and the ideas stay at 0 and don't fall below.
    EXPECT_FALSE(refused(free));
    EXPECT_EQ(0, S::Idea());
}

}  // namespace
}  // namespace game
