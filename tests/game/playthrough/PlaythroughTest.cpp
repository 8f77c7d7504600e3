// The whole game, played from the title by touches and keys. PLAY_SEED tries another seed.
#include "base/port/JRandom.h"
#include "framework/world/WorldComponent.h"
#include "game/events/ScriptEvent.h"
#include "game/player/PlayerData.h"
#include "game/screens/main/GameForm.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/S.h"
#include "game/store/StoreFigures.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/Human.h"
#include "game/store/people/HumanManager.h"
#include "host/Files.h"
#include "tests/game/playthrough/AutoPlayer.h"

#include <sys/wait.h>
#include <unistd.h>

namespace game::playthrough {
namespace {

using namespace testing;
using Style = AutoPlayer::Style;
using Year = Chronicle::Year;
using Folder = std::filesystem::path;

/// PLAY_ALONE=1 plays them under the sanitizers too.
bool YearsTakeTooLong() {
#ifdef __SANITIZE_ADDRESS__
    return !std::getenv("PLAY_ALONE");
#else
    return false;
#endif
}

int Seed() {
    const char* seed = std::getenv("PLAY_SEED");
    return seed ? std::atoi(seed) : 1;
}

/// One run of the program. At its end it prints the figures of the years.
struct Sitting {
    Sitting(Style style, const std::string& name, const Folder& data = "")
        : game({.english = true, .seed = Seed(), .data = data.string()}),
          player(game, style, name),
          name_(name) {}
    ~Sitting() {
        EXPECT_THAT(player.hands.screen.record.TakeFaults(), IsEmpty());
        if (!player.chronicle.years.empty())
            std::printf("%s:\n%s", name_.c_str(), player.chronicle.Table().c_str());
    }

    void Begin(int slot = 0) {
        player.StartGame(slot);
        player.FollowTutorial();
        EXPECT_EQ(
            4, std::ranges::count(Data::tutorialData, TutorialData::COMPLETE, &TutorialData::tutorialState_));
    }

    support::Game game;
    AutoPlayer player;
    std::string name_;
};

/// A process has only one run of the program. This one runs beside the test until it goes out of scope.
class OtherProcess {
  public:
    explicit OtherProcess(const std::function<void()>& play) {
        std::fflush(stdout);
        child_ = fork();
        if (child_ != 0) return;
        {
            const support::TempFolder own;  // for its scripts of input
            std::filesystem::current_path(own.Path());
            EXPECT_NO_THROW(play());
        }
        std::fflush(stdout);
        _exit(Test::HasFailure());
    }
    OtherProcess(const OtherProcess&) = delete;
    ~OtherProcess() {
        int status = -1;
        waitpid(child_, &status, 0);
        EXPECT_EQ(0, status);
    }

  private:
    pid_t child_;
};

// --- What is expected --------------------------------------------------------------------------------------

auto Between(std::int64_t least, std::int64_t most) {
    return AllOf(Ge(least), Le(most));
}

constexpr struct Mark {
    int year, leastRank, mostRank;
    std::int64_t leastSales, mostSales;
} kFirstYear{1, 9, 17, 500'000, 1'300'000}, kFifthYear{5, 28, 44, 4'000'000, 10'000'000},
    kTenthYear{10, 52, 75, 20'000'000, 50'000'000};
constexpr int kLeastScore = 10'000, kMostScore = 17'000;

void ExpectMark(const Chronicle& chronicle, const Mark& mark) {
    SCOPED_TRACE("year " + std::to_string(mark.year));
    const Year& year = chronicle.years.at(mark.year - 1);
    EXPECT_THAT(year.rank, Between(mark.leastRank, mark.mostRank));
    EXPECT_THAT(year.sales, Between(mark.leastSales, mark.mostSales));
}

void ExpectACareer(const Chronicle& chronicle) {
    const std::vector<Year>& years = chronicle.years;
    ASSERT_EQ(10, std::ssize(years));
    for (const Mark& mark : {kFirstYear, kFifthYear, kTenthYear})
        ExpectMark(chronicle, mark);
    for (std::size_t i = 0; i < years.size(); ++i) {
        SCOPED_TRACE("year " + std::to_string(i + 1));
        EXPECT_THAT(years[i].visitsADay, Between(40, 300));
        EXPECT_GE(years[i].lowestMoney, -200'000);
        EXPECT_GT(years[i].moneyWanted, years[i].money) << "money has nothing left to buy";
        EXPECT_GT(years[i].ideasWanted, years[i].ideas) << "ideas have nothing left to buy";
        EXPECT_GE(years[i].finds - (i == 0 ? 0 : years[i - 1].finds), 5) << "little is new";
    }

    const Year& last = years.back();
    EXPECT_GE(last.stores, 6);
    EXPECT_GE(last.rivalsBeaten, 5);
    EXPECT_GE(last.types, 15);
    EXPECT_GE(last.regulars, 50);
    EXPECT_GE(last.contests, 8);
    EXPECT_GE(last.grandPrix, 1);
    EXPECT_THAT(last.score, Between(kLeastScore, kMostScore));
    EXPECT_GT(chronicle.daysWithFees, 0);
    EXPECT_EQ(0, PlayerData::GetInstance().competition_lose_num_) << "the jury's sum was another";
    EXPECT_THAT(chronicle.screens,
                IsSupersetOf({Pair("SeasonRanking", 40), Pair("AnnualPoints", 10), Pair("Ending", 1)}));
}

void ExpectEveryScreen(const Chronicle& chronicle) {
    const std::vector<std::string> unseen = chronicle.UnseenScreens();
    std::printf("Never seen: %s\n", PrintToString(unseen).c_str());
    const std::set<std::string> excused{
        // Drawn as parts of others
        "Boot", "Title", "StatusBar", "WeatherBg", "WeatherForecast", "InterimReport", "ProductSalesRanking",
        // Of a game that goes on, and of a second one
        "SlotSelect", "SecondGameSelect", "CustomerSetRegular",
        // No script of today's tables gives a register's equipment
        "GetReward",
        // Only with a server
        "Review",
        // Only the developers' menu leads there
        "DevGetFacility", "DevLevelUp", "CustomerRecommended", "SalesEvent", "PeddlerConfirm", "Share"};
    for (const std::string& screen : unseen)
        EXPECT_TRUE(excused.contains(screen)) << screen << " never opened";
    EXPECT_TRUE(chronicle.sawRivalArrive);
    EXPECT_GE(PlayerData::GetInstance().total_fever_, 1);
}

/// They weren't only opened.
void ExpectPastimesToPay() {
    const auto customers = [](auto test) { return std::ranges::count_if(Data::customerData, test); };
    EXPECT_GE(customers([](auto& c) { return c.Check2(CustomerData::FLAG2_MINIGAME_PERFECT); }), 1);
    EXPECT_GE(customers([](auto& c) { return c.equipItemId_.front() != -1; }), 5) << "too few hold a sample";
    EXPECT_GT(S::System::CleanMiniGameBestExp(), 0);
    EXPECT_EQ(1, PlayerData::GetInstance().peddlerItem_maxStock.at(PeddlerData::MOP));
    EXPECT_THAT(MapManager::GetInstance().GetCashRegisterList(-1),
                Contains(Field(&Building::isClose_, Contains(true))));
}

// --- A break at noon, in the fifth year --------------------------------------------------------------------

/// Around a save or a load. What a load is meant to set anew is made alike for this hour: chance, the beat of
/// the events' checks, the patience at the registers, the size of the crowd, the economy's correction, the
/// store's totals, the street by which people will leave, and what the camera shows. The mouse, about which
/// the wheel zooms, ends in one place.
void TakeBreak(AutoPlayer& player, const std::function<void()>& saveOrLoad) {
    static constexpr int kCrowd = 25, kEnd = CElapsedTime::MONTH_FRAME + 13 * CElapsedTime::HOUR_FRAME;
    const port::Temporarily steer(
        player.hands.onStep, std::function<void()>([] {
            if (!MapManager::GetInstance().world_) return;
            const int now = static_cast<int>(S::ElapsedTime());
            JRandom::SeedRun(now);
            Util::SetRandomSeed(now);
            GameForm::GetInstance().loopCounter_ = now;
            if (Hands::IsPlaying()) StoreFigures::UpdateMapParameter();
            PlayerData::GetInstance().map_maxAppearCustomer_.fill(kCrowd);
            PlayerData::GetInstance().business_revise = 0;
            for (const Ref<Human>& human : HumanManager::Everybody())
                human->spawnPoint_.reset();
            MapManager::GetInstance().SetCameraCenterStore();
            for (Building* counter : MapManager::GetInstance().GetCashRegisterList(S::CurrentMapId))
                counter->noClerkAttendFrame_ = 0;
        }));
    saveOrLoad();
    player.hands.ReturnToStore();
    player.hands.game.Frames(2);
    player.hands.TrySoftKey(TfSoftLabel::MENU);  // the next time it opens without a column
    while (S::ElapsedTime() < kEnd) {
        player.hands.ReturnToStore();
        player.hands.game.Frames();
    }
    player.hands.game.Input("1 click right 240 400");
    player.hands.game.Frames(4);
}

void PlayUntilBreak(Sitting& sitting, const Folder& notes) {
    sitting.Begin();
    sitting.player.PlayUntil(5, 1, 12);
    TakeBreak(sitting.player, [&] { sitting.player.Save(); });
    host::files::Copy(host::files::DataFolder(), notes.string());
    sitting.player.memory.Write(notes / "memory");
}

void PlayToTheEnd(Sitting& sitting) {
    sitting.player.PlayUntil(11, 0, 1);
    S::GameNumber = 0;  // the twin has gone on from the older of two saves, and counts as a later game
    sitting.player.Save();
}

bool HaveTheSameSave(const Folder& one, const Folder& other) {
    const auto save = host::files::Read((one / "rs/0001").string());
    return save && save == host::files::Read((other / "rs/0001").string());
}

// --- The tests ---------------------------------------------------------------------------------------------

TEST(Playthrough, TheTutorialAndTheFirstYear) {
    Sitting sitting(Style::Careful, "first-year");
    sitting.Begin();
    sitting.player.PlayUntil(2);
    EXPECT_TRUE(PlayerData::GetInstance().flg_game.Has(PlayerData::GAME_COMPLETE_ALL_TUTORIAL));
    ExpectMark(sitting.player.chronicle, kFirstYear);
}

/// Until eleven only the first customers and their first payment interrupt a new player.
TEST(Playthrough, TheFirstDayLeavesTimeToPlay) {
    constexpr int kHour = CElapsedTime::HOUR_FRAME, kSpeaksOfRegister = 80;
    Sitting sitting(Style::Careful, "first-day");
    std::vector<int> visits, interruptions;
    sitting.player.hands.onScreen = [&, tell = sitting.player.hands.onScreen](const std::string& screen) {
        tell(screen);
        if (!MapManager::GetInstance().world_ || !support::Game::Top()->opensByItself_) return;
        constexpr int kAtOnce = 20;
        const int now = static_cast<int>(S::ElapsedTime());
        if (interruptions.empty() || now - interruptions.back() > kAtOnce) interruptions.push_back(now);
        if (screen == "FirstVisit") visits.push_back(now);
    };
    sitting.Begin();
    EXPECT_TRUE(ScriptEvent::CheckAlreadyEvent(kSpeaksOfRegister)) << "the lesson has lost its words";
    const auto isEarly = [](int time) { return time > 8 * kHour + kHour / 4 && time < 11 * kHour; };
    EXPECT_THAT(std::ranges::count_if(interruptions, isEarly), Between(1, 4)) << PrintToString(interruptions);

    sitting.player.PlayUntil(1, 1);
    EXPECT_GE(visits.size(), 6u);
    for (std::size_t i = 3; i < visits.size(); ++i)
        EXPECT_GT(visits[i] - visits[i - 3], kHour) << "four first visits within an hour";
}

TEST(Playthrough, AnIdlePlayerGetsNowhere) {
    Sitting sitting(Style::Idle, "idle");
    sitting.Begin();
    sitting.player.PlayUntil(3);
    const std::vector<Year>& years = sitting.player.chronicle.years;
    EXPECT_EQ(0, PlayerData::GetInstance().CurrentArea().id_);
    EXPECT_LT(years.at(0).sales, kFirstYear.leastSales / 4);
    EXPECT_LT(years.at(1).sales, 2 * kFirstYear.leastSales / 4);  // a careful player's have doubled by then
}

TEST(Playthrough, ACarelessPlayerGetsOnAndStaysFarBehind) {
    if (YearsTakeTooLong()) GTEST_SKIP();
    Sitting sitting(Style::Careless, "careless");
    sitting.Begin();
    sitting.player.PlayUntil(11);
    const Year& last = sitting.player.chronicle.years.at(9);
    EXPECT_THAT(last.stores, Between(3, 5));
    EXPECT_LT(last.rank, kTenthYear.leastRank);
    EXPECT_LT(last.sales, kTenthYear.leastSales / 2);
    EXPECT_LT(last.score, kLeastScore * 2 / 3);
}

/// A twin with the same seed ends the program in the fifth year, and goes on from its save. PLAY_ALONE=1 does
/// without it, for tuning.
TEST(Playthrough, TenYearsTwiceAndASecondGame) {
    if (YearsTakeTooLong()) GTEST_SKIP();
    const support::TempFolder temp;
    const Folder& root = temp.Path();
    {
        const OtherProcess careful([&] {
            Sitting sitting(Style::Careful, "careful", root / "careful");
            PlayUntilBreak(sitting, root / "careful-break");
            PlayToTheEnd(sitting);
            ExpectACareer(sitting.player.chronicle);
            ExpectEveryScreen(sitting.player.chronicle);
            ExpectPastimesToPay();
        });
        if (std::getenv("PLAY_ALONE")) return;
        OtherProcess([&] {
            Sitting sitting(Style::Careful, "twin", root / "twin");
            PlayUntilBreak(sitting, root / "twin-break");
            sitting.player.chronicle.years.clear();
        });
        OtherProcess([&] {
            Sitting sitting(Style::Careful, "twin", root / "twin");
            sitting.player.memory.Read(root / "twin-break/memory");
            TakeBreak(sitting.player, [&] { sitting.player.ContinueGame(); });
            PlayToTheEnd(sitting);
            sitting.player.chronicle.years.clear();
        });
    }
    EXPECT_TRUE(HaveTheSameSave(root / "careful-break", root / "twin-break"))
        << "the seed isn't all that decides";
    EXPECT_TRUE(HaveTheSameSave(root / "careful", root / "twin")) << "the load has changed the game";

    Sitting second(Style::Careful, "second", root / "careful");
    second.Begin(1);
    EXPECT_THAT(second.player.chronicle.screens,
                IsSupersetOf({Pair("SecondGameSelect", 1), Pair("CustomerSetRegular", 1)}));
    EXPECT_GE(PlayerData::GetInstance().GetTotalRegularCustomer(), 1);
    second.player.PlayUntil(1, 1);
}

}  // namespace
}  // namespace game::playthrough
