// To look at the pictures, name a folder for them: MAIN_PICTURES=/tmp/main test_game_main
// --gtest_filter='*MainPicture*'

#include "base/port/Config.h"
#include "base/text/Language.h"
#include "framework/world/WorldComponent.h"
#include "game/player/PlayerData.h"
#include "game/screens/main/GameForm.h"
#include "game/shell/GamePad.h"
#include "game/state/S.h"
#include "game/store/AppDraw.h"
#include "game/store/business/DemandManager.h"
#include "game/store/map/GameMap.h"
#include "game/store/people/Human.h"
#include "tests/support/game/DrawingRecord.h"
#include "tests/support/game/GameFixture.h"
#include "tests/support/game/StoreKit.h"

#include <cstdlib>
#include <filesystem>

namespace game {
namespace {

/// The parameter: lying, in Japanese; else upright, in English.
class MainPictureTest : public testing::TestWithParam<bool> {
  protected:
    MainPictureTest() {
        game.NewStockedGame();
        Run(3);
    }

    // Screens are closed before each frame rather than after it, so one that opens in the last
    // frame is still there when this returns.
    void Run(int frames) {
        for (int i = 0; i < frames; ++i) {
            game.CloseScreens();
            game.Frames();
        }
    }
    /// The screen shows this text, and nothing is wrong with it.
    void Expect(const std::string& name, const Text& text = u"") {
        // Two frames let the screen take in what the test has just changed. The first TakeLetters
        // then throws away what was drawn so far, so that the check sees the letters of a single
        // frame. Each call thus moves the game on by three frames, which counts in tests that time
        // an animation.
        Run(2);
        record.TakeLetters();
        Run(1);
        // An empty text is contained in any other, so a call without one checks just the faults.
        EXPECT_THAT(record.TakeLetters().ToUtf8(), testing::HasSubstr(text.ToUtf8())) << name;
        EXPECT_THAT(record.TakeFaults(), testing::IsEmpty()) << name;
        if (const char* folder = std::getenv("MAIN_PICTURES")) {
            std::filesystem::create_directories(folder);
            // With the folder /tmp/main, the name "shelf" gives /tmp/main/lying-shelf.png in the
            // one run and /tmp/main/upright-shelf.png in the other, so the two runs don't
            // overwrite each other.
            game.Shot(std::string(folder) + (GetParam() ? "/lying-" : "/upright-") + name + ".png");
        }
    }
    static void PointAt(const Point& at) {
        S::CursorX = at.X;
        S::CursorY = at.Y;
    }
    static Building& Shelf(int index) { return *MapManager::GetInstance().GetShelfList(0).at(index); }

    // Declared before the other members, and so built first: the record and the two references
    // need a game that exists. The parameter is already known here, as the test framework sets it
    // before it builds the test. True gives 854 by 480 in Japanese, false 480 by 854 in English.
    support::Game game{
        {.english = !GetParam(), .width = GetParam() ? 854 : 480, .height = GetParam() ? 480 : 854}};
    support::DrawingRecord record;
    GameForm& main = GameForm::GetInstance();
    PlayerData& player = PlayerData::GetInstance();
};

TEST_P(MainPictureTest, TheBottomBarTellsOfWhatIsLookedAt) {
    DemandManager::GetInstance().demandId_.fill(0);
    Expect("business", Language::LT(u"需要UP"));
    PointAt(Shelf(0).GetMapChip()->GetCenter());
    Expect("shelf", Shelf(0).GetBuildingName());
    // The cursor rests on the same shelf, so its name must still be there when the bar has moved
    // on.
    Run(25);
    Expect("stock", Shelf(0).GetBuildingName());
    PointAt({});

    const Ref<Customer> customer = support::store::Invite();
    GameForm::GetCamera().SetFollowTarget(customer, 1, 6, 0);
    Expect("customer", Language::LT(customer->c_data_->nickName_));
    const Ref<Clerk> clerk = HumanManager::GetInstance().GetClerkList(0, true, true).at(0);
    GameForm::GetCamera().SetFollowTarget(clerk, 1, 6, 0);
    Expect("clerk", Language::LT(clerk->cl_data_->nickName_));
    GameForm::GetCamera().SetFollowTarget(nullptr, 1, 0, 0);

    // Whether a customer causes a log is up to the simulation, so this steps until one appears and
    // gives up after 12000 steps.
    for (int i = 0; i < 12000 && !player.CurrentBottomBarCustomerLog; ++i)
        game.Steps(1);
    Expect("log");
}

TEST_P(MainPictureTest, NoticesSignsAndTheFever) {
    // Three shelves get one condition each, so that their signs are all in the same pictures: a
    // slot on offer, no product set, and no stock.
    Shelf(0).flag_.Set(Building::FLAG_SLOT_AVAILABLE);
    Shelf(1).InitSellProduct(-1);
    std::ranges::fill(Shelf(2).stock, 0);
    S::CleanMiniGameRemainingNum = 2;
    const int notices[][3] = {{PopupData::NOTICE_ACHIEVEMENT, -1, -1},
                              {PopupData::NOTICE_REGULAR, AppDraw::CUSTOMER, 0},
                              {PopupData::NOTICE_CLERK_LEVEL, AppDraw::CLERK, 0},
                              {PopupData::NOTICE_DELIVERY, AppDraw::CLERK, 4}};
    for (const auto& [type, who, id] : notices) {
        // Bars stay from round to round unless they are cleared, and those of the last notice
        // would take the room of the next.
        main.ClearInfoBars();
        main.AddNotice(type, 0, who, id, 3, u"");
        main.AddInfoBar(PopupData::MAINTE_COST, u"12,000");
        main.AddInfoBar(PopupData::STOCK_DISPOSAL, u"12\t5");
        Run(20);
        Expect("notice" + std::to_string(type), u"12,000");
    }
    main.ClearInfoBars();

    player.dream_popup_l_.push_back({0, 0, 0});
    Run(5);
    Expect("dream", Language::LT(u"達成"));
    // Frames are run directly here, since Run and Expect would close the dialog that the popup has
    // to wait under.
    main.Push(u"!");
    game.Frames(10);
    record.TakeLetters();
    game.Frames();
    EXPECT_TRUE(record.TakeLetters().Contains(Language::LT(u"達成"))) << "it waits there";

    player.flg_eventAct.Set(PlayerData::EVENT_ACT_INIT_FEVER);
    player.StartFever();
    // With the three frames of Expect, the letters are read in the 35th frame after the start, and
    // below in the 68th (35 + 30 + 3).
    Run(32);
    Expect("fever");
    Run(30);
    Expect("in-fever");
}

TEST_P(MainPictureTest, Building) {
    ChipModel& bricks = Data::chipModel[31];
    const int models[] = {support::store::kShelf, support::store::kBench};
    for (const int id : models)
        player.chipModel_stock[id] = 9;
    main.BuildMode(&Data::chipModel[models[0]]);
    GameForm::Map().flag_.Put(GameMap::FLAG_HAS_RESOCKABLE_SHELF, true);
    Expect("place", Language::LT(u"決定"));
    Run(20);
    main.BuildMode(&Data::chipModel[models[1]]);
    Expect("outdoors", Language::LT(u"決定"));
    main.BuildMode(&bricks);
    Expect("lay");
    main.DestructMode();
    Expect("demolish");
    // Nothing is held at first. The view is centred on a shelf, which the bar then names, and the
    // select key takes it in hand, after which the screen offers to turn it.
    main.ReplaceMode(nullptr);
    const Point at = Shelf(0).GetMapChip()->GetCenter();
    GameForm::GetCamera().SetCenter(at.X, at.Y);
    Expect("pick", Shelf(0).GetBuildingName());
    game.Press(Canvas::KEY_SELECT);
    Expect("hold", Language::LT(u"回転"));
}

TEST_P(MainPictureTest, DevelopersSeeTheirFigures) {
    Config::DEBUG = true;
    player.showDebugInfo[0] = true;
    Run(2);
    // Does by hand what Expect does, but without the check for faults and without a picture.
    record.TakeLetters();
    Run(1);
    EXPECT_THAT(record.TakeLetters().ToUtf8(), testing::HasSubstr("SellProdMaxQual"));
}

// Bool() yields false and true, so each test runs once upright and once lying.
INSTANTIATE_TEST_SUITE_P(, MainPictureTest, testing::Bool());

}  // namespace
}  // namespace game
