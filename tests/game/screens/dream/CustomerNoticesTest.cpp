/*
 * Checks the notices that tell the player about customers: first visits, favourites, fulfilled
 * dreams, new regulars, their bonus, new residents and the choice of regulars for a second game.
 * Some tests let the game run until a notice comes up by itself, while others open the form
 * directly to try its buttons, taps and keys. Progress is shared through flags on the customers
 * and a queue of regulars in PlayerData, from which three at a time lead to one choice of a
 * reward. Many rewards are scripts that pay only after their message has been read, so the tests
 * look at the state before and after it.
 */
#include "base/text/TypedText.h"
#include "framework/world/surfaces/TfGameView.h"
#include "game/data/ScriptType.h"
#include "game/player/PlayerData.h"
#include "game/screens/area/SubFormMapSelect.h"
#include "game/screens/dream/Nickname.h"
#include "game/screens/dream/SubFormCustomerDream.h"
#include "game/screens/dream/SubFormCustomerRegularBonus.h"
#include "game/screens/dream/SubFormCustomerSetRegular.h"
#include "game/screens/dream/SubFormCustomerVisit.h"
#include "game/screens/dream/SubFormFirstVisit.h"
#include "game/screens/dream/SubFormRegularUp.h"
#include "game/screens/dream/SubFormSatisfaction.h"
#include "game/screens/dream/SubFormTownNewCustomer.h"
#include "game/screens/event/SubFormEvent.h"
#include "game/screens/event/SubFormTalk.h"
#include "game/state/S.h"
#include "game/store/Finds.h"
#include "game/store/StoreFigures.h"
#include "game/store/goals/RegularRewardManager.h"
#include "game/turn/SaveManager.h"
#include "game/turn/SecondGameManager.h"
#include "tests/support/game/ScreenDriver.h"
#include "tests/support/game/StoreKit.h"

namespace game {
namespace {

using testing::ElementsAre;

class CustomerNotices : public support::ScreenFixture {
  protected:
    void SetUp() override { game.NewStockedGame(); }
    // A point at the left edge, away from the buttons, so that the tap only moves a notice on.
    void TapAnywhere() { game.Tap({10, 300}); }
    /// Customer 0 keeps coming, and other notices are closed, until it has come true.
    bool ShopUntil(const std::function<bool()>& condition) {
        // Open notices hold the game up, so they are closed on the way. Customer 0 is invited
        // again at frames 0, 600, 1200 and so on, ten times at most. The condition is checked
        // before anything is closed.
        for (int frame = 0; frame < 6000 && !condition(); ++frame) {
            if (game.Top<SubFormEx>()) game.CloseScreens();
            if (frame % 600 == 0) support::store::Invite(0);
            game.Frames();
        }
        // Asked once more, so that a condition met in the very last frame still counts.
        return condition();
    }
    /// In play, while others are closed.
    template <class Notice>
    Ref<Notice> NextNotice() {
        // The wanted notice ends the loop before the line that closes others can reach it. If it
        // never comes, the result is empty after 6000 frames.
        for (int frame = 0; frame < 6000 && !game.Top<Notice>(); ++frame) {
            if (game.Top<SubFormEx>()) game.CloseScreens();
            game.Frames();
        }
        screen.Settle();
        return game.Top<Notice>();
    }
    static PlayerData& Player() { return PlayerData::GetInstance(); }
    static std::vector<int>& Queue() { return Player().customer_regularBonus_queue_l_; }
    static void QueueRegulars(const std::vector<int>& ids) {
        // Assigns the queue and then runs over the queue itself, so the body must not add to it or
        // remove from it. The flag goes with the place in the queue, as the customers have been
        // put there by hand.
        for (const int id : Queue() = ids) {
            Data::customerData[id].regular_info_ = CustomerData::CUSTOMER_ID_REGULAR;
            Data::customerData[id].SetFlag2(CustomerData::FLAG2_ALREADY_REGULAR_BONUS_QUEUE);
        }
    }
};

TEST_F(CustomerNotices, AFirstVisitComesUpFromPlayAndLeadsToTheDreams) {
    // Clears earlier visits, so that customer 0 is the first and the notice counts 1.
    for (CustomerData& customer : Data::customerData)
        customer.SetFlag2(CustomerData::FLAG2_FIRST_VISIT, false);
    support::store::Invite(0);
    const auto notice = NextNotice<SubFormFirstVisitSub>();
    EXPECT_EQ(notice->visitedCustomerNum_, 1);
    EXPECT_THAT(screen.OutOfReach(), testing::IsEmpty());

    screen.TapButton(Key::USER3);
    EXPECT_EQ(screen.Top().subFormName_, u"SubFormCustomerDreamList");
    // The dream list was opened over the notice, which has to be there again afterwards and ends
    // only with the tap.
    screen.Back();
    EXPECT_FALSE(notice->IsFinished());
    TapAnywhere();
    EXPECT_TRUE(notice->IsFinished());

    const auto again = screen.Open<SubFormFirstVisitSub>(0);
    screen.Keys("return return");
    EXPECT_TRUE(again->IsFinished()) << "the select key only goes on";
}

TEST_F(CustomerNotices, AFingerHasRoomAroundAButtonWhereTheMouseGoesOn) {
    const auto notice = screen.Open<SubFormFirstVisitSub>(0);
    const auto area = Checked(TfGameView::GetInstance()).GetComponent(Key::KeyIds[Key::KEYCLICK], Key::USER3);
    // Five pixels below the top of the area that takes touches. A finger there still hits the
    // button, while the mouse counts it as beside it and goes on.
    const tarvex::Point above(area->x + area->width / 2, area->y + 5);
    game.Tap(above);
    EXPECT_EQ(screen.Top().subFormName_, u"SubFormCustomerDreamList");
    game.Frames(20);
    screen.Back();
    // Moving the mouse makes it the device in use, so the same point is now judged without the
    // extra room.
    support::Game::Input("1 move 0 0");
    game.Frames(3);
    game.Tap(above);
    EXPECT_TRUE(notice->IsFinished());
}

TEST_F(CustomerNotices, EachFirstVisitHasANoticeOfItsOwn) {
    for (CustomerData& customer : Data::customerData)
        customer.SetFlag2(CustomerData::FLAG2_FIRST_VISIT, false);
    // Both are marked as visited and still to be told of at the same time, which could be mistaken
    // for one notice with two visitors.
    for (const int id : {3, 4})
        Data::customerData[id].SetFlag2(CustomerData::FLAG2_FIRST_VISIT | CustomerData::FLAG2_TELLS_VISIT |
                                        CustomerData::FLAG2_LIKE_PRODUCT_FOUND);
    for (const int id : {3, 4}) {
        const auto notice = NextNotice<SubFormFirstVisitSub>();
        EXPECT_EQ(notice->customerName_, Data::customerData[id].nickName_);
        // Customer 3 is told of as number 1 and customer 4 as number 2, though both flags were set
        // from the start.
        EXPECT_EQ(notice->visitedCustomerNum_, id - 2) << "without those who are still to be told of";
        TapAnywhere();
        EXPECT_TRUE(notice->IsFinished());
    }
}

TEST_F(CustomerNotices, WhoeverFindsAFavouriteSaysSoAndPaysByAMessage) {
    // Marks the favourites of all customers as found and then takes the mark from customer 0, so
    // that the message can only be theirs.
    for (CustomerData& each : Data::customerData)
        each.SetFlag2(CustomerData::FLAG2_LIKE_PRODUCT_FOUND);
    CustomerData& customer = Data::customerData[0];
    customer.SetFlag2(CustomerData::FLAG2_FIRST_VISIT);
    customer.SetFlag2(CustomerData::FLAG2_LIKE_PRODUCT_FOUND, false);
    // A product that is on sale now, so that the customer can find it without any change to the
    // store.
    customer.likeProductId_[0] = MapManager::GetInstance().GetSellingProductList().at(0)->id_;
    StoreFigures::UpdateMapSellingProduct(-1);
    // The script pays 8 ideas, and the wait at the end checks just that sum.
    customer.likeExecScript_ = {{static_cast<int>(ScriptType::Idea), 8}};
    const std::int64_t ideas = S::Idea();
    ASSERT_TRUE(game.Until([&] { return !!game.Top<SubFormEx>(); }));
    std::set<Text> seen;
    // Collects the names of the forms while return is pressed. A set is enough, because others may
    // come between and their order does not matter here.
    for (int press = 0; press < 20 && game.Top<SubFormEx>(); ++press) {
        seen.insert(screen.Top().subFormName_);
        game.Frames(20);
        game.Key("return");
    }
    EXPECT_THAT(seen, testing::IsSupersetOf({Text(u"SubFormEvent"), Text(u"SubFormTalk")}));
    EXPECT_TRUE(game.Until([&] { return S::Idea() == ideas + 8; }));
}

TEST_F(CustomerNotices, TheThirdRegularIsCelebratedOnLeavingAndThenBringsTheBonus) {
    // Two are waiting already, so customer 0 makes the three that a bonus needs.
    QueueRegulars({1, 2});
    CustomerData& customer = Data::customerData[0];
    // With the conditions met, the customer can become a regular in the course of play. The empty
    // script keeps a reward of their own out of the sequence checked below.
    customer.condition_complete_.fill(true);
    customer.rewardExecScript_ = {};
    ASSERT_TRUE(ShopUntil([&] { return customer.IsRegular(); }));
    const std::size_t rewards = RegularRewardManager::GetAvailableRewards().size();
    std::vector<Text> seen;
    // The queue empties when the bonus has been chosen, which ends the loop.
    for (int press = 0; press < 80 && !Queue().empty(); ++press) {
        const auto top = game.Top<SubFormEx>();
        // A name is added only when it differs from the last one, so a form that needs several
        // presses appears once in the sequence.
        if (top && (seen.empty() || seen.back() != top->subFormName_)) seen.push_back(top->subFormName_);
        game.Frames(20);
        game.Key("return");
    }
    EXPECT_EQ(seen, (std::vector<Text>{u"SubFormTalk", u"SubFormRegularUp", u"SubFormSatisfaction",
                                       u"SubFormCustomerRegularBonus"}));
    EXPECT_EQ(RegularRewardManager::GetAvailableRewards().size(), rewards - 1);
}

TEST_F(CustomerNotices, TheBonusIsOfferedAgainAfterTheProgramEndedInItsChoice) {
    QueueRegulars({0, 1, 2});
    // Marks the regular as still to be told of, so that the notices start from play and lead up to
    // the choice.
    Data::customerData[0].SetFlag2(CustomerData::FLAG2_TELLS_REGULAR);
    Data::customerData[0].rewardExecScript_ = {};
    for (int time = 0; time < 2; ++time) {
        for (int press = 0; press < 40 && !game.Top<SubFormCustomerRegularBonusSub>(); ++press)
            game.Frames(20), game.Key("return");
        ASSERT_TRUE(game.Top<SubFormCustomerRegularBonusSub>());
        // Saved while the choice is open. The three must still be queued after loading, and the
        // second round checks that the way to the choice can be gone again.
        SaveManager::GetInstance()->SaveForEnd();
        game.Load(2);
        EXPECT_EQ(Queue().size(), 3u);
    }
}

TEST_F(CustomerNotices, TheFourthDreamAndANewResidentComeUpFromPlay) {
    CustomerData& customer = Data::customerData[0];
    // Three dreams have a product and only the first is missing, so the next one fulfilled is the
    // fourth.
    customer.dreamProductIdBought_ = {-1, 0, 0, 0};
    std::vector<int>& wanted = Data::dreamData[customer.dream_[0]].dreamProduct_;
    wanted.clear();
    // Each product on sale is made to fulfil the dream, so it does not depend on what the customer
    // happens to buy.
    for (const ProductData* product : MapManager::GetInstance().GetSellingProductList())
        wanted.push_back(product->id_);
    ASSERT_TRUE(ShopUntil([&] { return customer.isFinishDreamEvent(); }));
    for (int press = 0; press < 60 && game.Top<SubFormEx>(); ++press)
        game.Frames(20), game.Key("return");
    ASSERT_FALSE(game.Top<SubFormEx>());

    // Customer 40 is unknown and has no home, but their condition is met. That is what the call
    // below looks for to announce a new resident.
    Player().customer_find[40] = false;
    Data::customerData[40].area_ = -1;
    Data::customerData[40].SetFlag2(CustomerData::FLAG2_DISCOVER_CONDITION_COMPLETED);
    HumanManager::GetInstance().Ch_newComer();
    game.Frames(30);
    ASSERT_TRUE(game.Top<SubFormTownNewCustomerSub>());
    screen.Keys("return return");
    EXPECT_FALSE(game.Top<SubFormTownNewCustomerSub>());
}

TEST_F(CustomerNotices, OnlyATypedNameBecomesTheNickname) {
    CustomerData& customer = Data::customerData[0];
    screen.Open<SubFormFirstVisitSub>(0);
    // Four answers that must change nothing: no text, a text without \b, \b alone, and the present
    // name with \b.
    for (const Text& answer : {Text(), Text(u"Left alone"), Text(u"\b"), customer.nickName_ + u"\b"})
        EXPECT_FALSE(ChangeNickname(customer, answer));
    EXPECT_FALSE(customer.Check2(CustomerData::FLAG2_CHANGE_NAME));

    screen.TapButton(Key::USER2);
    game.Frames(10);
    // Empties the field first, as the typed text would otherwise be added to the old name.
    for (int i = 0; i < 14; ++i)
        game.Key("backspace");
    game.Input("1 text Momo");
    game.Frames(3);
    game.Key("return");
    screen.Settle();
    EXPECT_EQ(customer.nickName_, AsTyped(u"Momo"));
    EXPECT_TRUE(screen.Shows(u"Momoが初来店"));
}

TEST_F(CustomerNotices, NamingByTouchAloneShowsNoFocus) {
    const auto visit = screen.Open<SubFormFirstVisitSub>(0);
    screen.TapButton(Key::USER2);
    game.Frames(10);
    game.Tap({175, 247});
    game.Frames(20);
    // Typing is usually a matter of keys, but here the name was opened and confirmed by touch, so
    // the focus must stay hidden.
    EXPECT_FALSE(visit->keyFocus_.IsVisible);
}

TEST_F(CustomerNotices, ARegularNeedsTwoTapsAndNewResidentsOne) {
    const auto regular = screen.Open<SubFormRegularUpSub>(100000);
    TapAnywhere();
    EXPECT_FALSE(regular->IsFinished());
    screen.Keys("return");
    EXPECT_TRUE(regular->IsFinished());

    // Opened without the driver, so that a tap can come after only 3 frames, while the notice is
    // still moving. It must be ignored, and 20 frames later a tap ends the notice.
    const auto town = port::As<SubFormEx>(screens::Open(screens::TownNewCustomer{{3, 4}}));
    game.Frames(3);
    TapAnywhere();
    EXPECT_FALSE(town->IsFinished()) << "it is still rising";
    game.Frames(20);
    TapAnywhere();
    EXPECT_TRUE(town->IsFinished());
}

TEST_F(CustomerNotices, AWonCustomerIsFoundAndWalksThrough) {
    Player().customer_find[40] = false;
    const auto visit = screen.Open<SubFormCustomerVisitSub>(40);
    // The customer is found as soon as the form opens, not when it is left, so the find cannot be
    // missed by closing early.
    EXPECT_TRUE(Player().customer_find[40]);
    game.Frames(150);
    EXPECT_TRUE(visit->IsOnTimeLineFrame(SubFormCelebration::Reward));
    screen.PressSoft(SoftLabel::NEXT);
    EXPECT_TRUE(game.Until([&] { return visit->IsFinished(); }, 100));
}

TEST_F(CustomerNotices, DreamProductsTakeTurnsEvenAfterAnEarlyTapAndTheRewardComesOnce) {
    std::set<int> ids, images, shown;
    for (const ProductData* product : MapManager::GetInstance().GetSellingProductList()) {
        // Takes the first five products with their images. The images are compared later, because
        // the scene shows those and not the ids.
        if (ids.size() < 5) ids.insert(product->id_), images.insert(product->img_);
    }
    ASSERT_EQ(ids.size(), 5u);
    CustomerData& customer = Data::customerData[0];
    customer.dream_ = {0, 100000};
    Data::dreamData[0].dreamProduct_.assign(ids.begin(), ids.end());
    // An entry of -1 stands for no product and must not appear among the images shown.
    Data::dreamData[0].dreamProduct_.push_back(-1);
    customer.dreamTalkId_ = 2;
    // The reward puts item 5 on sale, which can be read from item_store before and after the
    // message.
    customer.execScript_ = {{static_cast<int>(ScriptType::ItemStartSell), 5}};

    const auto dream = port::As<SubFormCustomerDreamSub>(screens::Open(screens::CustomerDream{0}));
    ASSERT_TRUE(game.Until([&] { return dream->currentTimeLineFrameId_ >= 6; }));
    TapAnywhere();
    // Gathers what the visible panels show over 150 frames. The five images must all turn up,
    // although the tap before has hurried the scene.
    for (int frame = 0; frame < 150; ++frame, game.Frames()) {
        for (const auto& place : dream->places_) {
            if (place.showPanel) shown.insert(place.productImgIds_);
        }
    }
    EXPECT_EQ(shown, images);
    EXPECT_FALSE(Player().item_store[5]);
    // More taps than needed, which must lead to one message and not to several rewards.
    for (int tap = 0; tap < 4; ++tap)
        TapAnywhere();
    ASSERT_TRUE(game.Until([&] { return dream->IsFinished(); }));
    game.Frames(2);
    EXPECT_TRUE(game.Top<SubFormTalkSub>());
    EXPECT_TRUE(Player().item_store[5]);
}

TEST_F(CustomerNotices, EachThreeRegularsChooseOneReward) {
    // Seven regulars make two groups of three and leave one over, so customer 6 stays in the queue
    // and brings no further notice.
    QueueRegulars({0, 1, 2, 3, 4, 5, 6});
    for (RegularRewardData& reward : Data::regularRewardData)
        reward.execScript_ = {};
    RegularRewardManager::GetInstance().Ch_RegularBonus();
    for (const bool byKeys : {false, true}) {
        screen.Settle();
        ASSERT_TRUE(game.Top<SubFormSatisfactionSub>());
        screen.TapButton(Key::USER1);
        const auto choice = game.Top<SubFormCustomerRegularBonusSub>();
        ASSERT_TRUE(choice);
        RegularRewardManager::GetInstance().Ch_RegularBonus();  // no second notice for the same three
        // Escape must not close the choice, because the reward is still to be chosen.
        screen.Keys("escape");
        // The first reward is chosen by touch and the second by keys alone. Return then confirms,
        // pressed no more often than needed.
        if (!byKeys) screen.ChooseRow(4, 0);
        for (int press = 0; press < 3 && !choice->IsFinished(); ++press)
            screen.Keys("return");
        EXPECT_TRUE(choice->IsFinished());
    }
    game.Frames(5);
    EXPECT_THAT(Queue(), ElementsAre(6));
    EXPECT_EQ(std::ranges::count_if(Data::regularRewardData, &RegularRewardData::isCompleted_), 2);
    EXPECT_FALSE(game.Top<SubFormSatisfactionSub>());
}

TEST_F(CustomerNotices, AllRewardsThatAreLeftAreOfferedAndASumIsPaidByItsMessage) {
    for (const RegularRewardData& reward : Data::regularRewardData)
        Finds::DiscoverRegularReward(reward.id_);
    QueueRegulars({0, 1, 2});
    const auto offered = RegularRewardManager::GetAvailableRewards();
    const auto isSum = [](const RegularRewardData* reward) { return reward->name_ == u"アイデア"; };
    // Several rewards share this name, and each of them has to be offered, so they are counted and
    // not just looked for.
    EXPECT_EQ(std::ranges::count_if(offered, isSum),
              std::ranges::count(Data::regularRewardData, Text(u"アイデア"), &RegularRewardData::name_));
    const auto smallest = std::ranges::find_if(offered, isSum);
    const std::int64_t ideas = S::Idea();
    screen.Open<SubFormCustomerRegularBonusSub>();
    screen.ChooseRow(4, static_cast<int>(smallest - offered.begin()));
    ASSERT_TRUE(game.Until([&] { return !!game.Top<SubFormEventSub>(); }));
    // Choosing only opens the message. The sum is the second value of the first script entry and
    // is added when the message has been read.
    EXPECT_EQ(S::Idea(), ideas);
    screen.Settle();
    screen.Keys("return return");
    EXPECT_TRUE(game.Until([&] { return S::Idea() == ideas + (*smallest)->execScript_[0][1]; }));
    EXPECT_EQ(RegularRewardManager::GetAvailableRewards().size(), offered.size() - 1);
}

TEST_F(CustomerNotices, WithoutRewardsNoNoticeComesAndTheChoiceCanBeLeft) {
    QueueRegulars({0, 1, 2});
    for (RegularRewardData& reward : Data::regularRewardData)
        reward.CompleteEvent();
    RegularRewardManager::GetInstance().Ch_RegularBonus();
    game.Frames(3);
    EXPECT_FALSE(game.Top<SubFormSatisfactionSub>());
    // Opened by hand, since no notice leads here any more. With nothing to choose, going back has
    // to work, and the three keep their place in the queue.
    const auto choice = screen.Open<SubFormCustomerRegularBonusSub>();
    screen.Back();
    EXPECT_TRUE(choice->IsFinished());
    EXPECT_EQ(Queue().size(), 3u);
}

TEST_F(CustomerNotices, OnlyTheRegularsChosenLastAreCarriedOver) {
    for (const int id : {20, 21, 22, 23}) {
        Data::customerData[id].regular_info_ = CustomerData::CUSTOMER_ID_REGULAR;
        // Customer 20 is a regular without the right to be carried over, the other three have it.
        // Their row can be seen but not chosen.
        Data::customerData[id].flag_ =
            CustomerData::FLAG_ENABLE | (id == 20 ? 0 : CustomerData::FLAG_CAN_TRANSFER_SECOND_GAME);
    }
    Data::customerData[20].nickName_ = u"Momo";
    SecondGameManager& last = SecondGameManager::GetInstance();
    // Must come before the new game, which replaces the state it is taken from. Applying it comes
    // after, and the two places are set last.
    last.CreateSecondGameParam();
    game.NewQuietGame();
    last.ApplySecondGameParam();
    last.carryOverBonus_[SecondGameBonusData::CUSTOMER_REGULAR_NUM] = 2;
    const auto regulars = [] {
        std::vector<int> ids;
        for (const CustomerData& customer : Data::customerData) {
            if (customer.IsRegular() && Player().customer_find[customer.id_]) ids.push_back(customer.id_);
        }
        return ids;
    };

    const auto beneath = screen.Open<SubFormRegularUpSub>();  // keeps the game from running
    const auto first = screen.Open<SubFormCustomerSetRegularSub>();
    // The first press leads to a second page, from which going back returns to the first and does
    // not leave the form.
    screen.TapButton(Key::USER1);
    screen.Back();
    ASSERT_FALSE(first->IsFinished()) << "back to the first page";
    screen.TapButton(Key::USER1);
    screen.TapButton(Key::USER1);
    ASSERT_TRUE(game.Top<SubFormMapSelectSub>());
    // Without a choice by the player, the two places go to the first who may come, 21 and 22,
    // passing over 20.
    EXPECT_THAT(regulars(), ElementsAre(21, 22));
    screen.Back();

    screen.Open<SubFormCustomerSetRegularSub>();
    // Rows 0 to 3 are customers 20 to 23, and 21 and 22 start out chosen. Row 3 finds both places
    // taken, row 1 frees one, row 0 is locked, and row 3 then succeeds, leaving 22 and 23.
    for (const int row : {3, 1, 0, 3})  // no place, taken back, locked, chosen
        screen.TapRow(6, row);
    screen.TapButton(Key::USER1);
    screen.TapButton(Key::USER1);
    // Customer 21 was made a regular by the first choice and must not be one any more, so a new
    // choice replaces the old one.
    EXPECT_THAT(regulars(), ElementsAre(22, 23));
    EXPECT_EQ(Player().carryOverRegularCustomer_l.size(), 2u);
    // The name is carried over even for a customer who cannot come along as a regular.
    EXPECT_EQ(Data::customerData[20].nickName_, AsTyped(u"Momo"));
    screen.Back();

    screen.Open<SubFormCustomerSetRegularSub>();
    screen.Back();
    // Leaving the form without confirming gives up the earlier choice too, so no regular remains.
    EXPECT_EQ(Player().GetTotalRegularCustomer(), 0);
}

}  // namespace
}  // namespace game
