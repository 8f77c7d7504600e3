/*
 * Checks what one playthrough hands to the next. The fixture fills a game with known values and
 * has CreateSecondGameParam record them in S::System; Restart then begins a new game, registers
 * the chosen bonuses and applies the record. The order matters: the record must be taken before
 * the new game replaces the values, and the bonuses must be registered before they are applied.
 * The expected numbers are mostly percentages of what the constructor sets.
 */
#include "base/text/TypedText.h"
#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/player/Gains.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/SubFormEx.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "game/store/Finds.h"
#include "game/turn/SaveManager.h"
#include "game/turn/SecondGameManager.h"
#include "tests/support/game/GameFixture.h"
#include "tests/support/game/StoreKit.h"

namespace game {
namespace {

using B = SecondGameBonusData;

/// A playthrough has ended with something of everything.
class SecondGame : public support::GameFixture {
  protected:
    SecondGame() {
        game.NewQuietGame();
        S::Money = INT64_MAX;
        S::Idea = 1000;
        Finds::DiscoverProduct(product.id_, -1);
        product.lv_ = 50;
        Finds::DiscoverClerk(clerk.id_);
        clerk.cl_totalExp_ = 4000;
        clerk.nickName_ = u"Sam";
        clerk.initLevelUpParameter_ = {2, 2, 1};
        clerk.preLvUpAddParam_ = {3, 4, 1};
        // This flag and the regular state below make the customer one that
        // GetCarryOverRegularCustomers lists after a restart.
        customer.flag_ |= CustomerData::FLAG_CAN_TRANSFER_SECOND_GAME;
        customer.regular_info_ = CustomerData::CUSTOMER_ID_REGULAR;
        customer.dreamProductIdBought_ = {1, 2, 3, 4};
        bin.lv_ = 9;
        bin.template_[9][11] = 7;
        // Without an ending there is no second game: the last test clears this and gets no points
        // and a lap of 1.
        S::System::GameEnding = 1;
        // This comes last because it records the values as they are now. A test that changes them
        // afterwards has to call it again.
        second.CreateSecondGameParam();
    }

    /// Each with an amount of 30.
    void Restart(const std::vector<int>& bonuses) {
        AppData::NewGame(1, true);
        std::vector<B*> list;
        for (const int id : bonuses)
            list.emplace_back(&Data::secondGameBonusData[id])->bonus_ = 30;
        // The first list marks every bonus as chosen. An id given twice puts the same row in
        // twice, and its amount then counts twice.
        second.RegistSelectBonus(std::vector(list.size(), true), list);
        second.ApplySecondGameParam();
    }

    PlayerData& player = PlayerData::GetInstance();
    SecondGameManager& second = SecondGameManager::GetInstance();
    // A type level above 2 leaves lower levels of the same type for
    // KnownProductsAreNotDevelopedAgain to discover.
    ProductData& product =
        *std::ranges::find_if(Data::productData, [](const ProductData& p) { return p.type_level_ > 2; });
    ClerkData& clerk = Data::clerkData[Data::clerkData.Size() - 1];
    CustomerData& customer = Data::customerData[Data::customerData.Size() - 1];
    ChipModel& bin = Data::chipModel[ChipModel::ID_INDOOR_TRASH_CAN];
};

TEST_F(SecondGame, InheritsWhatTheYearsEndGivesAfterItsReport) {
    game.NewQuietGame();
    // The data is created anew on each call, so a comparison sees the game as it stands at that
    // moment.
    const auto inherited = [&] {
        second.CreatePreviousData();
        return std::pair(second.GetPreviousMoney(), second.GetPreviousPoint());
    };
    const auto held = [] { return std::pair(Gains::Money().total, Gains::KPoint().total); };
    const auto playUntil = [&](bool isReported) {
        // The flag alone does not end the loop. A form still on top is finished first, so the
        // values are compared with none in front.
        while (player.flg_initAnnualReport != isReported || game.Top<SubFormEx>()) {
            game.Frames(2);
            if (const Ref<SubFormEx> screen = game.Top<SubFormEx>()) screen->Finishing(true);
        }
    };
    S::System::GameSpeed = AppData::GAME_SPEED_HIGH;
    S::Year = 10;
    S::Month = 3;
    S::ElapsedTime = CElapsedTime::YEAR_FRAME - 400;
    S::Rank = 1'000'000;  // enough for the first prize
    Data::productData[0].season_sell_count_ = 1'000'000;
    const auto before = held();
    playUntil(true);
    EXPECT_EQ(S::GrandprixWinCount, 1);
    const auto prize = inherited();
    EXPECT_EQ(prize, held());
    EXPECT_GT(prize.first, before.first);
    EXPECT_GT(prize.second, before.second);
    playUntil(false);
    // The prize is already in when the flag is set, but these points arrive only by the time it is
    // cleared. What is inherited must therefore be taken again after the report.
    EXPECT_GT(inherited().second, prize.second) << "for the season's best product";
    EXPECT_EQ(inherited(), held());
}

TEST_F(SecondGame, IsLeftAloneByAGameThatBeginsWhenTheYearHasTurned) {
    S::Year = 10;
    S::ElapsedTime = CElapsedTime::YEAR_FRAME - 1;
    game.Steps(1);
    ASSERT_EQ(S::Year(), 11);
    // The new game begins right after the year has turned. Its next step must not replace what the
    // ended game left, which was INT64_MAX.
    game.NewQuietGame();
    game.Steps(1);
    second.CreatePreviousData();
    EXPECT_EQ(second.GetPreviousMoney(), INT64_MAX);
}

TEST_F(SecondGame, AnotherFirstGameInheritsNoTemplates) {
    // With false the recorded templates are ignored and the entry is empty, -1. After Restart,
    // which passes true, the same entry is 7.
    AppData::NewGame(1, false);
    EXPECT_EQ(bin.template_[9][11], -1);
}

TEST_F(SecondGame, WithoutBonusesOnlyNamesFindsAndTemplatesComeAlong) {
    Restart({});
    EXPECT_EQ(std::tuple(S::Lap(), S::Money(), S::Idea()), std::tuple(2, 500000, 20));
    EXPECT_FALSE(player.product_find[product.id_]);
    EXPECT_EQ(std::tuple(product.lv_, clerk.cl_exp_, bin.lv_, customer.GetDreamProductBoughtNum()),
              std::tuple(0, 0, 0, 0));
    EXPECT_TRUE(player.clerk_find[clerk.id_]);
    EXPECT_EQ(clerk.nickName_, AsTyped(u"Sam"));
    EXPECT_THAT(clerk.preLvUpAddParam_, testing::ElementsAre(3, 2, 0, 0));
    EXPECT_EQ(bin.template_[9][11], 7);
    EXPECT_THAT(second.GetCarryOverRegularCustomers(), testing::ElementsAre(customer.id_));
}

TEST_F(SecondGame, TheStoreIsSetUpBeforeItsRegularsAreRewarded) {
    const support::store::Opened<screens::Event> gifts;
    AppData::NewGame(1, true);
    player.carryOverRegularCustomer_l = {&customer};
    game.Frames(10);
    customer.regular_info_ = CustomerData::CUSTOMER_ID_REGULAR;
    // Two lines use the same opcode. Merged into one notice they would show 7, so the expected 5,
    // 300, 2 proves that they stay apart and in order.
    customer.rewardExecScript_ = {{18, 5}, {1, 300}, {18, 2}};
    customer.condition_complete_.fill(true);
    customer.CheckRegular();  // who shops there already
    game.Save();
    game.Load(1);
    EXPECT_FALSE(player.carryOverRegularCustomer_l.empty());
    for (TutorialData& lesson : Data::tutorialData)
        lesson.tutorialState_ = TutorialData::COMPLETE;
    // One unfinished lesson has to hold the rewards back through all of the 100 steps below. Once
    // it is complete and INIT_SHELF has run, two steps are enough to empty the list.
    TutorialData& last = Data::tutorialData[TutorialData::TUTORIAL_REGI];
    last.tutorialState_ = TutorialData::NOT_EXECUTE;
    ScriptEvent::ExecEvent(EventData::GAME_START);
    game.Steps(100);
    EXPECT_FALSE(player.carryOverRegularCustomer_l.empty());
    last.tutorialState_ = TutorialData::COMPLETE;
    ScriptEvent::ExecEvent(EventData::INIT_SHELF);  // which has its say hours later
    game.Steps(2);
    EXPECT_TRUE(player.carryOverRegularCustomer_l.empty());
    std::vector<std::int64_t> sums;
    std::ranges::transform(gifts, std::back_inserter(sums), &screens::Event::amount);
    EXPECT_THAT(sums, testing::ElementsAre(5, 300, 2)) << "each has its own notice";
}

TEST_F(SecondGame, BonusesAddUpAndNothingOverflows) {
    Restart({B::PRODUCT_FIND, B::PRODUCT_LV, B::CLERK_EXP, B::IDEA, B::IDEA, B::MONEY, B::MONEY, B::MONEY,
             B::MONEY, B::FACILITY_LV, B::FACILITY_LV, B::CUSTOMER_DREAM});
    // Four money bonuses make 120 percent of INT64_MAX, so the sum has to stop at the limit
    // instead of wrapping. Ideas are the 20 of a new game plus twice 30 percent of 1000, which is
    // 620.
    EXPECT_EQ(std::pair(S::Money(), S::Idea()), std::pair(INT64_MAX, std::int64_t{620}));
    EXPECT_TRUE(player.product_find[product.id_]);
    // 30 percent of level 50 is 15, and of 4000 experience 1200. The two facility bonuses are
    // added before rounding: 60 percent of 9 is 5.4, so 5, while rounding each 2.7 down would give
    // 4.
    EXPECT_EQ(std::tuple(product.lv_, clerk.cl_exp_, bin.lv_), std::tuple(15, 1200, 5));
    EXPECT_TRUE(customer.isFinishDreamEvent());
}

TEST_F(SecondGame, KnownProductsAreNotDevelopedAgain) {
    TypeData& type = Data::typeData[product.type_];
    for (const ProductData& each : Data::productData) {
        if (each.type_ == type.id_ && each.type_level_ <= 2) Finds::DiscoverProduct(each.id_);
    }
    // The constructor's record was taken before these finds and does not contain them.
    second.CreateSecondGameParam();
    Restart({B::PRODUCT_FIND});
    // The type starts at the level its known products had reached. Without the bonus, as below, it
    // starts at 0.
    EXPECT_EQ(type.lv_, 2);
    Restart({});
    EXPECT_EQ(type.lv_, 0);
}

TEST_F(SecondGame, ARecordOfTablesOfOtherSizesFitsAsFarAsItGoes) {
    ByteArrayOutputStream longer;
    // The record holds all the finds first and then all the levels. A reader that trusted the size
    // of its own table would look for the levels three rows too early; read rightly, product 0
    // gets 30 percent of 10, which is 3.
    const int rows = Data::productData.Size() + 3;
    for (int i = 0; i < rows; i++)
        WriteValues(longer, true);
    for (int i = 0; i < rows; i++)
        WriteValues(longer, 10);
    S::System::binProduct = longer.ToByteArray();
    // An empty or cut record must not fail: the dreams count as none, the clerk goes by the
    // ordinary name and the template stays empty.
    S::System::binCustomerDream().clear();
    S::System::binClerkNickname().resize(7);
    S::System::binShelfTemplate().resize(1001);
    Restart({B::PRODUCT_LV, B::CUSTOMER_DREAM});
    EXPECT_EQ(Data::productData[0].lv_, 3);
    EXPECT_EQ(customer.GetDreamProductBoughtNum(), 0);
    EXPECT_EQ(clerk.nickName_, clerk.name_);
    EXPECT_TRUE(bin.IsEmptyTemplateIndex(9));
}

TEST_F(SecondGame, ThePointsFollowTheHighScore) {
    // The pairs fit 8 percent of the score, rounded down and kept within 225 and 1300: 2825 gives
    // 226, and 16249 gives 1299.92, so 1299. For INT64_MAX a plain multiplication would overflow.
    for (const auto& [score, points] :
         {std::pair<std::int64_t, int>(-1, 225), {2825, 226}, {16249, 1299}, {INT64_MAX, 1300}}) {
        S::System::Highscore = score;
        EXPECT_EQ(second.GetAvailableDataPoint(), points);
    }
    // The high score is still INT64_MAX here, so the missing ending alone takes the points away.
    S::System::GameEnding = 0;
    EXPECT_EQ(second.GetAvailableDataPoint(), 0);
    AppData::NewGame(1, true);
    EXPECT_EQ(S::Lap(), 1);
}

}  // namespace
}  // namespace game
