/*
 * Plays the development of a product type from the choice in the list to the new products it
 * brings, by touch and by key. The fixture starts a stocked game with 100 ideas and remembers its
 * main screen, which the tests compare with the top form to see that the rest has closed. Starting
 * a development pays the ideas and sets lvUpTimeLeft_; once the time has run out the level rises,
 * the scene plays and the product notice follows. The other tests enter this course at single
 * points, with levels, times and finds written straight into the tables.
 */
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/SubFormDialog.h"
#include "game/screens/develop/SubFormDev.h"
#include "game/screens/develop/SubFormDevGetFacility.h"
#include "game/screens/develop/SubFormDevGetProduct.h"
#include "game/screens/develop/SubFormDevLevelUp.h"
#include "game/screens/develop/SubFormDevelopment.h"
#include "game/screens/develop/SubFormDevlist.h"
#include "game/screens/stock/SubFormTypeLevelup.h"
#include "game/shell/MainScreen.h"
#include "game/state/S.h"
#include "game/turn/SaveManager.h"
#include "tests/support/game/ScreenDriver.h"

namespace game {
namespace {

class DevelopmentTest : public support::ScreenFixture {
  protected:
    static constexpr int kTypes = 11;
    static constexpr Key::ID kDevelop = Key::USER3;

    void SetUp() override {
        game.NewStockedGame();
        S::Idea = 100;
        // Taken after the new game has begun and before a test opens anything, so that it is the
        // form that has to be on top again in the end.
        main = game.Top();
    }
    static TypeData& Meals() { return Data::typeData[TypeData::FOOD]; }
    Ref<SubFormDevelopmentSub> OpenMeals() {
        // The page is opened without a type, so this stored choice decides that it shows the
        // meals.
        PlayerData::GetInstance().sort_developList = TypeData::FOOD;
        return screen.Open<SubFormDevelopmentSub>(nullptr);
    }

    Ref<TfFormBase> main;
};

TEST_F(DevelopmentTest, ATypeIsDevelopedFromTheIdeaToItsProducts) {
    const auto list = screen.Open<SubFormDevlistSub>();
    screen.ChooseRow(kTypes, 0);
    EXPECT_FALSE(Meals().isNew());
    screen.TapButton(kDevelop);
    screen.TapButton(Key::_0);
    game.Frames(60);
    screen.TapButton(Key::_1);
    screen.Settle();
    EXPECT_EQ(game.Top(), list);
    // The cost is indexed by the level before the rise, so going from 0 to 1 pays entry 0.
    EXPECT_EQ(S::Idea(), 100 - Meals().levelUp_cost_[0]);
    EXPECT_TRUE(screen.Shows(u"開発中"));
    // Three running developments fill the rooms, as the test of refusals shows, so a single one
    // leaves two.
    EXPECT_TRUE(screen.Shows(u"開発室が2つ空いています"));
    screen.Back();

    // Stops 5 steps short, so that the last ones run under Until and the scene is caught as it
    // appears.
    game.Steps(Meals().lvUpTimeLeft_ - 5);
    ASSERT_TRUE(game.Until([&] { return Meals().lv_ == 1; }, 10));
    const auto scene = game.Top<SubFormDevSub>();
    ASSERT_TRUE(scene);
    ASSERT_TRUE(game.Until([&] { return scene->IsOnTimeLineFrame(SubFormDev::SUCCESS); }));
    EXPECT_TRUE(screen.Shows(u"開発に成功しました！"));
    ASSERT_TRUE(game.Until([&] { return bool(game.Top<SubFormDevGetProductSub>()); }));

    const auto products = game.Top<SubFormDevGetProductSub>();
    screen.Settle();
    EXPECT_FALSE(products->rows_.empty());
    EXPECT_EQ(products->rows_.size(), scene->icons_.size());
    // Showing the notice marks its products as found, so asking again yields none.
    EXPECT_THAT(SubFormDevGetProductSub::GetProductList(Meals()), testing::IsEmpty()) << "all are found now";
    screen.Tap(44);
    EXPECT_EQ(game.Top(), products) << "an early tap only confirms it";
    screen.Tap(44);
    EXPECT_NE(game.Top(), products);
}

TEST_F(DevelopmentTest, GoingBackStartsItOnlyAfterTheStartButton) {
    const auto page = OpenMeals();
    screen.Keys("return return");
    ASSERT_TRUE(game.Top<SubFormTypeLevelupSub>());
    if (screen.Top().result_ != 0) screen.TapButton(Key::_0);
    game.Frames(60);
    // The start button has been used by now, so leaving must not undo the development.
    screen.Back();
    screen.Settle();
    EXPECT_GT(Meals().lvUpTimeLeft_, 0);

    // Back to the state before the start. This time the question is left without the button, and
    // neither ideas nor time may change.
    Meals().lvUpTimeLeft_ = 0;
    S::Idea = 100;
    const auto again = OpenMeals();
    screen.TapButton(kDevelop);
    screen.Back();
    EXPECT_EQ(game.Top(), again);
    EXPECT_EQ(S::Idea(), 100);
    EXPECT_EQ(Meals().lvUpTimeLeft_, 0);
}

TEST_F(DevelopmentTest, WhatHasStartedGoesOnThoughTheWindowClosesOnItsNotice) {
    OpenMeals();
    screen.TapButton(kDevelop);
    screen.TapButton(Key::_0);
    // Saved while the notice is still open. The payment and the running time must both be in that
    // save, or loading would lose the ideas or give the level for free.
    SaveManager::GetInstance()->SaveForEnd();
    game.Load(2);
    EXPECT_EQ(S::Idea(), 100 - Meals().levelUp_cost_[0]);
    EXPECT_GT(Meals().lvUpTimeLeft_, 0);
}

TEST_F(DevelopmentTest, TheButtonRefusesWhatCannotBeDeveloped) {
    // Returns the class name of whatever the button opened, or an empty text if the page stayed on
    // top, and closes the screens so that each case starts alike.
    const auto press = [&] {
        const auto page = OpenMeals();
        screen.TapButton(kDevelop);
        const Text answer = game.Top() == page ? Text(u"") : game.Top()->ClassName();
        game.CloseScreens();
        return answer;
    };
    Meals().lvUpTimeLeft_ = 1000;
    EXPECT_EQ(press(), u"");
    Meals().lvUpTimeLeft_ = 0;
    // The costs are indexed by level, so a level of size + 1 lies beyond the last one and nothing
    // is left to develop.
    Meals().lv_ = std::ssize(Meals().levelUp_cost_) + 1;
    EXPECT_EQ(press(), u"");
    Meals().lv_ = 1;
    S::Idea = 0;
    EXPECT_EQ(press(), u"SubFormTalk");
    // Ideas are still 0 here, so both reasons to refuse apply. The dialog in place of the talk
    // shows that full rooms are checked first.
    for (int id = 1; id <= 3; ++id)
        Data::typeData[id].lvUpTimeLeft_ = 1000;
    EXPECT_THAT(press().ToUtf8(), testing::StartsWith("SubFormDialog"));
    EXPECT_EQ(Meals().lvUpTimeLeft_, 0);
}

TEST_F(DevelopmentTest, ThePageIsRememberedAndUnfoundTypesStayShut) {
    OpenMeals();
    screen.TapButton(Key::_9);
    // Stored as soon as the page turns, before it is left.
    EXPECT_EQ(PlayerData::GetInstance().sort_developList, TypeData::DRINK);
    screen.Back();

    const auto list = screen.Open<SubFormDevlistSub>();
    EXPECT_EQ(std::ssize(list->rows_), Data::typeData.Size() - 2);
    screen.ChooseRow(kTypes, std::ssize(list->rows_) - 1);
    EXPECT_EQ(game.Top(), list);
    screen.Back();

    PlayerData::GetInstance().type_find_.assign(Data::typeData.Size(), false);
    // With no type found there is nothing to show, and the form has to close by itself within a
    // few frames.
    main->Push(Make<SubFormDevelopmentSub>(nullptr));
    game.Frames(5);
    EXPECT_EQ(game.Top(), main);
}

TEST_F(DevelopmentTest, AFingerHurriesTheSceneAndATapEndsItsSuccess) {
    const auto scene = screen.Open<SubFormDevSub>(TypeData::FOOD, nullptr);
    // The drag moves by a single pixel and serves to keep the finger down for 48 frames, which is
    // enough to reach the success. After a short tap even 60 frames are not.
    game.Drag({100, 100}, {101, 100}, 48);
    ASSERT_TRUE(scene->IsOnTimeLineFrame(SubFormDev::SUCCESS) || scene->IsFinished());
    game.CloseScreens();

    const auto second = screen.Open<SubFormDevSub>(TypeData::FOOD, nullptr);
    game.Tap({100, 100});
    game.Frames(60);
    EXPECT_TRUE(second->IsOnTimeLineFrame(SubFormDev::DEVELOP)) << "lifting the finger slows it again";
    ASSERT_TRUE(game.Until([&] { return second->IsOnTimeLineFrame(SubFormDev::SUCCESS); }));
    game.Tap({100, 100});
    game.Frames(2);
    EXPECT_EQ(game.Top(), main);
}

TEST_F(DevelopmentTest, ItsNoticesCloseByTouchAndByKey) {
    for (const bool byKey : {false, true}) {
        // The notices are made anew in each round, as a closed one cannot show whether the other
        // way of closing works.
        for (const Ref<SubFormEx>& notice : std::vector<Ref<SubFormEx>>{
                 Make<SubFormDevGetFacilitySub>(SubFormDevGetFacilitySub::FACILITY_REGIEQUIP, 1),
                 Make<SubFormDevLevelUpSub>(), Make<SubFormDevGetProductSub>(TypeData::INDOOR_FACILITY)}) {
            screen.Open(notice);
            game.Frames(60);
            if (byKey) {
                screen.Keys("return");
            } else {
                screen.Tap(44);
            }
            EXPECT_EQ(game.Top(), main) << notice->ClassName().ToUtf8() << byKey;
            // Brings the main screen back even if a notice failed to close, so that the next one
            // is judged on its own.
            game.CloseScreens();
        }
    }
}

TEST_F(DevelopmentTest, MoreNewProductsThanCellsCanBeTouchedAndLeft) {
    for (int id = 0; id < 12; ++id) {
        // A product counts as new when its type and level match and it is not yet found. Twelve of
        // them are more than the cells in view, so row 11 must be scrolled to before it can be
        // touched.
        Data::productData[id].type_ = TypeData::FOOD;
        Data::productData[id].type_level_ = Meals().lv_;
        PlayerData::GetInstance().product_find[id] = false;
    }
    for (const bool byKey : {false, true}) {
        const auto products = screen.Open<SubFormDevGetProductSub>(TypeData::FOOD);
        game.Frames(70);
        screen.ChooseRow(55, 11);
        EXPECT_THAT(screen.OutOfReach(), testing::IsEmpty());
        EXPECT_EQ(game.Top(), products);
        if (byKey) {
            screen.PressSoft(SoftLabel::NEXT);
        } else {
            screen.Tap(44);
        }
        EXPECT_NE(game.Top(), products) << byKey;
        game.CloseScreens();
    }
}

TEST_F(DevelopmentTest, NewProductsTakeTwoEarlyKeysAndAreThenToldByTemperature) {
    constexpr int kRoom = 0, kFrozen = 2;
    Meals().lv_ = 50;
    // Products 0 to 3 get these temperatures, one at room temperature and three frozen. The room
    // one is third, so the bars below follow neither its place nor the larger number.
    for (int id = 0; const int temperature : {kFrozen, kFrozen, kRoom, kFrozen}) {
        ProductData& product = Data::productData[id++];
        product.type_ = TypeData::FOOD;
        product.type_level_ = Meals().lv_;
        product.temperature_ = temperature;
        PlayerData::GetInstance().product_find[product.id_] = false;
    }
    // Messages left from the start of the game would otherwise stand before the two awaited ones.
    AppData::GetInstance().frmGame_->ClearInfoBars();
    screen.Keys("home");  // keys are used, so that the focus shows as it opens
    const auto products = screen.Open<SubFormDevGetProductSub>(TypeData::FOOD);
    screen.Keys("return");
    ASSERT_EQ(game.Top(), products);
    screen.Keys("return");
    ASSERT_EQ(game.Top(), main);
    for (const Text& bar : {Text(u"常温の新商品 1種"), Text(u"冷凍の新商品 3種")})
        EXPECT_TRUE(game.Until([&] { return screen.Shows(bar); }, 200)) << bar.ToUtf8();
}

TEST_F(DevelopmentTest, AProductCellDoesNothingAndDoubleTapsPayOnce) {
    Meals().lv_ = 1;
    const auto page = OpenMeals();
    screen.ChooseRow(12, 0);
    ASSERT_EQ(game.Top(), page);
    for (const int button : {146, 4}) {
        // Read before the first tap, which may already replace the form the button belongs to. The
        // second tap then falls on whatever has opened.
        const Rect at = screen.Top().GetRect(button);
        for (int tap = 0; tap < 2; ++tap)
            game.Tap({at.X + 50, at.Y + 15});
        game.Frames(60);
    }
    if (game.Top<SubFormTypeLevelupSub>()) screen.Back();
    screen.Settle();
    EXPECT_EQ(game.Top(), main);
    // From level 1 the cost is entry 1, and it is missing once: a second payment would leave 100
    // less twice that cost.
    EXPECT_EQ(S::Idea(), 100 - Meals().levelUp_cost_[1]);
}

}  // namespace
}  // namespace game
