/*
 * Plays the event screens of a running game through taps, keys and stepped frames, and checks what
 * is shown, paid or received. Typically a case opens a screen over the main one, drives it and
 * expects the main screen on top again, so a screen without a way out fails its test. Text layout
 * is checked apart from this, on screens that are built but not opened. The peddler cases first
 * place an offer in the new game, then follow the chain of screens that a purchase sets off.
 */
#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/formkit/MyTextLayout.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Element.h"
#include "game/screens/base/SubFormDialog.h"
#include "game/screens/event/SubFormEvent.h"
#include "game/screens/event/SubFormNews.h"
#include "game/screens/event/SubFormNewsArrival.h"
#include "game/screens/event/SubFormPeddler.h"
#include "game/screens/event/SubFormTalk.h"
#include "game/screens/event/SubFormWeatherBg.h"
#include "game/screens/event/SubFormWeatherForecast.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "game/store/Finds.h"
#include "game/store/business/PeddlerManager.h"
#include "tests/support/game/ScreenDriver.h"

namespace game {
namespace {

using testing::ElementsAre;

// googletest builds the fixture anew for each test, so each one starts in a new game of its own.
class EventScreens : public support::ScreenFixture {
  protected:
    EventScreens() { game.NewQuietGame(); }

    static PlayerData& Player() { return PlayerData::GetInstance(); }
    // With the game form on top, everything that a test opened has been closed.
    bool IsOnMainScreen() const { return game.Top() == AppData::GetInstance().gameForm_; }
    void TapAnywhere() {
        game.Tap({120, 200});
        game.Frames(3);
    }
};

// --- Talks -------------------------------------------------------------------------------------------------

TEST_F(EventScreens, TalksAreCutIntoPages) {
    // args fills the numbered marks from a tab-separated list and word fills the r mark; without
    // them the marks stay as written. A br mark touching an np mark is swallowed on either side.
    // Plain spaces and line feeds at a page's edge go, but a wide space stays. An np mark at the
    // very end still opens an empty page, while an empty text gives no page at all.
    const struct {
        Text text, args, word;
        std::vector<Text> pages;
    } cases[] = {
        {u"a<br><np><br>b<np><br>c<br><np>d<np>e", nullptr, nullptr, {u"a", u"b", u"c", u"d", u"e"}},
        {u"a<br>b<np>", nullptr, nullptr, {u"a<br>b", u""}},
        {u" a\n<np>　b", nullptr, nullptr, {u"a", u"　b"}},
        {u"<0><np><1> <r>", u"x\ty", u"z", {u"x", u"y z"}},
        {u"<0><r>", nullptr, nullptr, {u"<0><r>"}},
        {u"<name>!", nullptr, nullptr, {S::strName() + u"!"}},
        {u"", nullptr, nullptr, {}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(SubFormTalkSub::BuildPages({c.text}, c.args, c.word), c.pages) << c.text.ToUtf8();
}

TEST_F(EventScreens, ATapOrTheSelectKeyCompletesAPageAndTheNextTurnsIt) {
    // Both inputs run the same script: talk 2 has three pages, each taking one press to finish the
    // typing and one to turn, so the sixth press closes it.
    for (const bool byKey : {false, true}) {
        const auto press = [&] {
            byKey ? game.Key("return") : game.Tap({120, 200});
            game.Frames(3);
        };
        const auto talk = screen.Open<SubFormTalkSub>(screens::Talk{2});
        for (int page = 0; page < 3; ++page) {
            ASSERT_EQ(talk->page_, page);
            ASSERT_FALSE(talk->GetText(6).IsEnd());
            press();
            ASSERT_EQ(talk->page_, page);
            ASSERT_TRUE(talk->GetText(6).IsEnd());
            ASSERT_EQ(game.Top(), talk);
            press();
        }
        EXPECT_TRUE(IsOnMainScreen());
    }
}

TEST_F(EventScreens, WhatIsNotInTheTablesLeavesAWayOut) {
    // A talk or an event without a record closes without any input. The newsletter gets a page key
    // and its close button before the check.
    screen.Open<SubFormTalkSub>(screens::Talk{-1});
    EXPECT_TRUE(IsOnMainScreen());
    screen.Open<SubFormEventSub>(999, 5, false);
    EXPECT_TRUE(IsOnMainScreen());
    screen.Open<SubFormNewsSub>(999, nullptr);
    screen.Keys("right");
    screen.TapButton(Key::_0);
    EXPECT_TRUE(IsOnMainScreen());
    for (const Text& name :
         std::vector<Text>{u"MapSelect", u"Talk", u"Event", u"WeatherBg", u"WeatherForecast"})
        EXPECT_FALSE(screens::byName.contains(name)) << name.ToUtf8();
}

using EventTexts = testing::TestWithParam<bool>;
// Bool() runs the test once with false and once with true, and the parameter becomes the game's
// english setting.
INSTANTIATE_TEST_SUITE_P(English, EventTexts, testing::Bool());

TEST_P(EventTexts, EveryPageFitsItsBoxInAReadableSize) {
    constexpr int kWidestBalloon = 206;
    support::Game game({.english = GetParam()});
    game.NewQuietGame();
    // Lays the page out with the element's own font, box and line spacing. The layout can shrink
    // its font to fit, so the size used for a lone letter is read first as the norm: with a norm
    // of 10, a page rendered at 9 passes and one at 8 fails. The height may exceed the box by one
    // line space.
    const auto expectFit = [&](const Text& page, const SubFormEx& screen, int uid) {
        const layout::Element& box = screen.GetElement(uid);
        TextLayout text;
        text.SetFontSize(box.pen.size);
        text.SetSize(box.place.w, box.place.h);
        text.SetLineSpace(box.lineSpace);
        text.SetText(u"a");
        const int usualSize = text.GetRenderingFontSize();
        text.SetText(page);
        EXPECT_LE(text.GetHeight(), box.place.h + box.lineSpace) << page.ToUtf8();
        EXPECT_GE(text.GetRenderingFontSize(), usualSize - 1) << page.ToUtf8();
    };
    // The screen needs no opening, as textAry_ is already filled once it is made.
    const auto expectTalkFits = [&](const screens::Talk& arguments) {
        const auto talk = Make<SubFormTalkSub>(arguments);
        for (const Text& page : talk->textAry_)
            expectFit(page, *talk, 6);
    };
    for (const TalkData& record : Data::talkData)
        expectTalkFits({record.id_, S::strName()});
    // A partner's talks are handed over as ready texts instead of a record id. The balloon message
    // has a limit on its width alone.
    for (const AllianceData& partner : Data::allianceData) {
        using enum AllianceData::TalkType;
        expectTalkFits(
            {.texts = {partner.GetTalkText(Find), partner.GetTalkText(Success), partner.GetTalkText(Fail)}});
        TextLayout balloon;
        balloon.SetFontSize(9);
        balloon.SetText(partner.GetMessage());
        EXPECT_LE(balloon.GetTextWidth(), kWidestBalloon) << partner.GetMessage().ToUtf8();
    }
    for (const NewsData& record : Data::newsData) {
        const auto news = Make<SubFormNewsSub>(record.id_, S::strName());
        for (const Text& page : news->textAry_)
            expectFit(page, *news, 7);
    }
    for (const EventMsgData& record : Data::eventMsgData) {
        const auto message = Make<SubFormEventSub>(record.id_, S::strName());
        expectFit(message->message_, *message, 9);
    }
}

// --- Event messages ----------------------------------------------------------------------------------------

TEST_F(EventScreens, AMessagePaysOnceWhenItCloses) {
    // held reads the balance the message touches, amount is what it is given and change is what
    // must arrive. The first amount does not fit into 32 bits, so narrowing it on the way would
    // show. SORROW gets 700 and must leave the money alone.
    const struct {
        int id;
        std::function<std::int64_t()> held;
        std::int64_t amount, change;
    } cases[] = {
        {EventMsgData::PLUS_MONEY, [] { return S::Money(); }, 5'000'000'000, 5'000'000'000},
        {EventMsgData::MINUS_MONEY, [] { return S::Money(); }, 700, -700},
        {EventMsgData::SORROW, [] { return S::Money(); }, 700, 0},
        {EventMsgData::GET_IDEA, [] { return S::Idea(); }, 7, 7},
        {EventMsgData::RIVAL_WIN, [] { return S::Kpoint(); }, 5, 5},
        {EventMsgData::GET_KNOWLEDGE, [] { return S::Knowledge(); }, 3, 3},
    };
    for (const auto& c : cases) {
        const std::int64_t before = c.held();
        const auto message = screen.Open<SubFormEventSub>(c.id, c.amount, false);
        EXPECT_EQ(c.held(), before);
        screen.Back();
        // The close and this direct call together may pay just once. For MINUS_MONEY a second
        // payment would make the change -1400 instead of -700.
        message->OnFinish();
        game.Frames(90);  // the status bar counts it up
        EXPECT_EQ(c.held() - before, c.change) << c.id;
    }
    const std::int64_t money = S::Money;
    // Here the argument is a text. It must not be taken for an amount, so even MINUS_MONEY leaves
    // the money as it was.
    screen.Open<SubFormEventSub>(EventMsgData::MINUS_MONEY, u"1");
    screen.Keys("return");
    EXPECT_TRUE(IsOnMainScreen());
    EXPECT_EQ(S::Money(), money);
}

TEST_F(EventScreens, EveryMessagePlaysAndClosesByTaps) {
    for (const EventMsgData& record : Data::eventMsgData) {
        const auto message = screen.Open<SubFormEventSub>(record.id_, S::strName());
        EXPECT_EQ(message->GetCurrentFrameEvent(), SubFormEventSub::GetTimelineEventId(record.type_));
        TapAnywhere();
        // The first tap may already have closed the message, and another would then land on the
        // main screen.
        if (game.Top() == message) TapAnywhere();
        ASSERT_TRUE(IsOnMainScreen()) << record.id_;
    }
}

TEST_F(EventScreens, TheFirstTapOnlyCompletesAMessage) {
    // Sixty characters keep the text typing until the tap arrives; if it were complete by then,
    // the tap would close the message.
    const auto message = screen.Open<SubFormEventSub>(EventMsgData::FEVER, Text(std::u16string(60, u'x')));
    TapAnywhere();
    EXPECT_EQ(game.Top(), message);
    EXPECT_TRUE(message->GetText(9).IsEnd());
}

// --- The newsletter ----------------------------------------------------------------------------------------

TEST_F(EventScreens, TheNewsletterTurnsByButtonArrowsAndKeys) {
    // This newsletter has two pages, counted from 1. The buttons lead to 2 and back to 1, and the
    // arrow keys do the same, with left going to 2 and right returning.
    const auto news = screen.Open<SubFormNewsSub>(1, nullptr);
    ASSERT_EQ(news->totalPage_, 2);
    std::vector<int> pages;
    for (const Key::ID key : {Key::_9, Key::_8}) {
        screen.TapButton(key);
        pages.push_back(news->currentPage_);
    }
    for (const char* key : {"left", "right"}) {
        screen.Keys(key);
        pages.push_back(news->currentPage_);
    }
    EXPECT_THAT(pages, ElementsAre(2, 1, 2, 1));
    screen.Keys("return");
    EXPECT_TRUE(screen.Shows(u"閉じる"));
    screen.TapButton(Key::_0);
    EXPECT_TRUE(IsOnMainScreen());
}

TEST_F(EventScreens, TheNewsletterArrivesBeforeItIsRead) {
    constexpr int kFirstIssue = 103;
    // Clears the mark of an earlier run so that the event is carried out again.
    Data::eventData[kFirstIssue].isExecuted_ = false;
    ScriptEvent::ExecEvent(kFirstIssue);
    screen.Settle();
    ASSERT_TRUE(game.Top<SubFormNewsArrivalSub>());
    // The arrival notice has to play before a tap closes it, hence the 60 frames. The newsletter
    // must then follow within 20.
    game.Frames(60);
    TapAnywhere();
    EXPECT_TRUE(game.Until([&] { return !!game.Top<SubFormNewsSub>(); }, 20));
}

// --- Notices -----------------------------------------------------------------------------------------------

TEST_F(EventScreens, NoticesCloseByATapOrTheSelectKeyOnceTheyHavePlayed) {
    // Gives back a maker, not a screen, because each case opens a fresh one twice. The inner
    // lambda copies name, since the parameter refers to a temporary that is gone by the time the
    // maker is called.
    const auto named = [](const Text& name) { return [name] { return screens::byName.at(name)(); }; };
    // waits marks the notices that an early tap does not close, so that they need another tap
    // after they have played.
    const struct {
        std::function<Ref<TfFormBase>()> make;
        bool waits;
    } cases[] = {
        {named(u"NewOpen"), true},
        {named(u"NewsArrival"), true},
        {named(u"PrTime"), false},
        {[] { return screens::Create(screens::NewAlliance{0}); }, true},  // the first tap skips
        {[] { return screens::Create(screens::NewCompetition{0}); }, true},
        {[] { return screens::Create(screens::NewAreaClerk{S::CurrentMapId}); }, false},
        {[] { return screens::Create(screens::NewAreaClerk{3}); }, false},  // without staff
    };
    const auto closes = [&] { return game.Until([&] { return IsOnMainScreen(); }, 35); };  // it may fade out
    Data::compeData[0].subType_ = -1;
    for (const auto& c : cases) {
        const auto notice = screen.Open(c.make());
        SCOPED_TRACE(notice->ClassName().ToUtf8());
        TapAnywhere();
        // A waiting notice must stay up for all 35 frames here. Its second tap comes 93 frames
        // after the first: 3 in TapAnywhere, 35 in closes and 55 below.
        ASSERT_EQ(closes(), !c.waits);
        if (c.waits) {
            game.Frames(55);
            TapAnywhere();
        }
        ASSERT_TRUE(closes());

        // The second round opens a new screen, gives it 100 frames to play and uses the key alone.
        screen.Open(c.make());
        game.Frames(100);
        screen.Keys("return");
        if (!closes()) screen.Keys("return");  // the first one showed the focus
        ASSERT_TRUE(closes());
    }
}

TEST_F(EventScreens, TheSelectKeyClosesNothingThatIsStillToBeShown) {
    for (const auto& notice :
         {screens::Create(screens::NewAlliance{0}), screens::byName.at(u"NewsArrival")()}) {
        screen.Open(notice);
        // While no focus rectangle is listed, the select key has nothing to press, so the key is
        // sent in exactly that state.
        ASSERT_TRUE(game.Until([&] { return screen.Top().keyFocus_.ListKeyFocusRects().empty(); }));
        screen.Keys("return");
        EXPECT_EQ(game.Top(), notice);
        game.CloseScreens();
    }
}

TEST_F(EventScreens, TheKeyboardSkipsTheAnnouncementOfAContest) {
    screen.Open(screens::Create(screens::NewCompetition{0}));
    // Without this key, the tap after opening would leave the announcement waiting, as the notices
    // test shows. Once it is skipped, the same tap closes the screen within three frames.
    screen.Keys("1");
    TapAnywhere();
    EXPECT_TRUE(IsOnMainScreen());
}

TEST_F(EventScreens, TheWayToTheContestEndsByItselfOrByItsSoftKey) {
    screen.Open(screens::byName.at(u"Nomination")());
    // The tap must not cut the sequence short: the screen outlasts the next 60 frames and goes by
    // itself within 60 more. The second opening ends sooner, through the GO soft key.
    TapAnywhere();
    EXPECT_FALSE(game.Until([&] { return IsOnMainScreen(); }, 60));
    EXPECT_TRUE(game.Until([&] { return IsOnMainScreen(); }, 60));
    screen.Open(screens::byName.at(u"Nomination")());
    ASSERT_TRUE(game.PressSoft(SoftLabel::SoftButton(SoftLabel::GO)));
    EXPECT_TRUE(game.Until([&] { return IsOnMainScreen(); }, 40));
}

// --- The weather -------------------------------------------------------------------------------------------

TEST_F(EventScreens, TheForecastWeatherFallsOverTheMap) {
    Player().nextWeather_ = PlayerData::WEATHER_RAIN;
    // The flags expected below are those for season 0, so the season is asserted first.
    ASSERT_EQ(CElapsedTime::GetSeasonId(), 0);
    // The overlay is made but not opened, so the test calls UpdateCurrentWeather itself after each
    // change.
    const auto overlay = Make<SubFormWeatherBgSub>();
    overlay->UpdateCurrentWeather();
    EXPECT_THAT(overlay->showWeather_, ElementsAre(true, false, false, false));
    // nextWeather_ is a mere forecast until this call makes it current: flag 0 is on before it and
    // flag 2 after it.
    Player().SetNowWeather();
    game.Frames(40);
    overlay->UpdateCurrentWeather();
    EXPECT_THAT(overlay->showWeather_, ElementsAre(false, false, true, false));

    MiddleWindowManager& report = MiddleWindowManager::GetInstance();
    report.Regist_middleWindow();
    // Moves the counter straight to a later stage of the report instead of playing up to it.
    Player().cnt_middleWindow = PlayerData::middleWindow_animeTime[4];
    Player().nextWeather_ = PlayerData::WEATHER_SNOW;
    game.Frames(3);
    EXPECT_TRUE(screen.Shows(u"明日は雪のようです"));
}

// --- The peddler -------------------------------------------------------------------------------------------

class Peddler : public EventScreens {
  protected:
    // The base constructor has started the new game before this body runs, so the offer lands in
    // that game. price is read after the base is built too.
    Peddler() { PeddlerManager::GetInstance().SetFlgPeddler(PeddlerManager::TYPE::ITEM, PeddlerData::MOP); }

    // Picks a row, expects the question and answers it. A failed ASSERT leaves just this helper;
    // the calling test runs on.
    void Answer(bool yes, int row = 0) {
        screen.ChooseRow(6, row);
        ASSERT_TRUE(game.Top<SubFormDialogSub>());
        screen.TapButton(yes ? Key::_0 : Key::_1);
    }
    /// The screens that follow, each closed as it comes.
    std::vector<std::string> Sequel() {
        // Settling before each look gives the next screen time to open. The limit of five names
        // ends the loop if screens keep coming.
        std::vector<std::string> names;
        for (screen.Settle(); !IsOnMainScreen() && names.size() < 5; screen.Settle()) {
            names.push_back(game.Top()->ClassName().ToUtf8());
            screen.Top().Final();
        }
        return names;
    }
    static int Mops() { return Player().peddlerItem_maxStock[PeddlerData::MOP]; }

    const int price = Data::peddlerData[PeddlerData::MOP].store_price_;
};

TEST_F(Peddler, SellsOneThingForMoneyAndLeaves) {
    // One more than the price, so that an exact charge leaves 1. The refusal comes first and must
    // change nothing, with the shop still ready for the yes.
    S::Money = price + 1;
    screen.Open<SubFormPeddlerSub>();
    Answer(false);
    EXPECT_EQ(Mops(), 0);
    Answer(true);
    EXPECT_EQ(S::Money(), 1);
    EXPECT_EQ(Mops(), 1);
    EXPECT_THAT(Sequel(), ElementsAre("SubFormCleanUp", "SubFormTalk"));
    EXPECT_THAT(PeddlerManager::GetOffer(), testing::IsEmpty());
}

TEST_F(Peddler, SellsAChipModelForPoints) {
    const auto model =
        std::ranges::find_if(Data::chipModel, [](const ChipModel& m) { return m.buyable_rank_ != -1; });
    // At this price the model costs 2 points, so the 3 points set below become 1.
    model->buy_price_ = 30001;
    // Adds to the mop offered by the fixture instead of replacing it, which puts the model in row
    // 1.
    PeddlerManager::GetInstance().SetFlgPeddler(PeddlerManager::TYPE::CHIPMODEL, model->id_);
    const std::int64_t money = S::Money;
    S::Kpoint = 3;
    screen.Open<SubFormPeddlerSub>();
    // After this soft key the purchase takes points. Without it, as in the later test of a known
    // model, it takes money.
    screen.PressSoft(SoftLabel::KIRIKAE);
    Answer(true, 1);
    EXPECT_EQ(S::Kpoint(), 1);
    EXPECT_EQ(S::Money(), money);
    EXPECT_THAT(Sequel(), ElementsAre("SubFormNewChipModel", "SubFormTalk"));
    EXPECT_TRUE(Player().chipModel_find[model->id_]);
    EXPECT_EQ(Player().chipModel_stock[model->id_], 1);
    EXPECT_EQ(Player().peddlerChipModel_buyNum_[model->id_], 1);
}

TEST_F(Peddler, NoLongerOffersAModelWhoseStockHasFilledUp) {
    const auto model = std::ranges::find_if(Data::chipModel, [](const ChipModel& m) {
        return m.type_ != ChipModel::TYPE_FACILITY && Player().IsCanAddChipMaxStock(m.id_);
    });
    ASSERT_NE(model, Data::chipModel.end());
    PeddlerManager::GetInstance().SetFlgPeddler(PeddlerManager::TYPE::CHIPMODEL, model->id_);
    EXPECT_EQ(PeddlerManager::GetOffer().size(), 2u);
    // The offer is worked out on each call: with the stock at its maximum the model drops out and
    // the mop remains, though no flag was set again.
    Player().chipModel_stock[model->id_] = Player().GetMaxChipModelStock(model->id_);
    EXPECT_EQ(PeddlerManager::GetOffer().size(), 1u);
}

TEST_F(Peddler, AddsOneUnitOfAKnownModelHoweverOftenThePlayerTaps) {
    // A max_purchase_ above 1 leaves room for a second unit beside the one handed out below.
    const auto model = std::ranges::find_if(
        Data::chipModel, [](const ChipModel& m) { return m.buyable_rank_ != -1 && m.max_purchase_ > 1; });
    Finds::DiscoverChipModel(model->id_, false, 1);
    PeddlerManager::GetInstance().SetFlgPeddler(PeddlerManager::TYPE::CHIPMODEL, model->id_);
    // Enough for two, so a second charge would go through and be noticed; a single purchase leaves
    // one price.
    S::Money = 2 * model->buy_price_;
    screen.Open<SubFormPeddlerSub>();
    Answer(true, 1);
    // The taps come every three frames without settling, so they also hit screens that are just
    // opening or closing.
    for (int taps = 0; taps < 30 && !IsOnMainScreen(); ++taps)
        TapAnywhere();
    EXPECT_TRUE(IsOnMainScreen());
    EXPECT_EQ(S::Money(), model->buy_price_);
    EXPECT_EQ(Player().chipModel_stock[model->id_], 2);
}

TEST_F(Peddler, WithNothingToSellOnlyTakesHisLeave) {
    // Takes the mop off sale after the fixture has offered it, so the shop opens without its first
    // soft key and leaving leads straight to the talk.
    Data::peddlerData[PeddlerData::MOP].SetFlag2(PeddlerData::FLAG2_ON_PEDDLER_SELL, false);
    const auto shop = screen.Open<SubFormPeddlerSub>();
    EXPECT_EQ(shop->softId1_, SoftLabel::NONE);
    screen.Back();
    EXPECT_THAT(Sequel(), ElementsAre("SubFormTalk"));
}

TEST_F(Peddler, RefusesThePoorAndStays) {
    S::Money = price - 1;
    const auto shop = screen.Open<SubFormPeddlerSub>();
    Answer(true);
    screen.Settle();
    // The refusal is a talk laid over the shop. Closing it must bring back the same shop object,
    // with money and stock untouched.
    ASSERT_TRUE(game.Top<SubFormTalk>());
    screen.Top().Final();
    screen.Settle();
    ASSERT_EQ(game.Top(), shop);
    EXPECT_EQ(S::Money(), price - 1);
    EXPECT_EQ(Mops(), 0);
    screen.Back();
    EXPECT_THAT(Sequel(), ElementsAre("SubFormTalk"));
}

}  // namespace
}  // namespace game
