// The whole game, played from the title by touches and keys. PLAY_SEED tries another seed.
#include "game/player/PlayerData.h"
#include "game/save/S.h"
#include "tests/game/playthrough/AutoPlayer.h"

#include <sys/wait.h>
#include <unistd.h>

#include <fstream>

namespace game::playthrough {
namespace {

using namespace testing;
using Style = AutoPlayer::Style;

int Seed() {
    const char* seed = std::getenv("PLAY_SEED");
    return seed ? std::atoi(seed) : 1;
}

/// One run of the program, up to the end of the tutorial.
struct Sitting {
    explicit Sitting(Style style, const std::string& data = "", int slot = 0)
        : game({.english = true, .seed = Seed(), .data = data}), player(game, style) {
        player.StartGame(slot);
        player.FollowTutorial();
    }
    ~Sitting() { EXPECT_THAT(player.hands.screen.record.TakeFaults(), IsEmpty()); }

    support::Game game;
    AutoPlayer player;
};

/// A process has only one run of the program.
void InAnotherProcess(const std::function<void()>& play) {
    std::fflush(stdout);
    const pid_t child = fork();
    if (child == 0) {
        EXPECT_NO_THROW(play());
        std::fflush(stdout);
        _exit(Test::HasFailure());
    }
    int status = -1;
    waitpid(child, &status, 0);
    EXPECT_EQ(0, status);
}

auto Between(std::int64_t least, std::int64_t most) {
    return AllOf(Ge(least), Le(most));
}

void ExpectACareer(Chronicle& chronicle) {
    const struct {
        int year, leastRank, mostRank;
        std::int64_t leastSales, mostSales;
    } marks[] = {{1, 9, 17, 500'000, 1'300'000},
                 {5, 28, 44, 4'000'000, 10'000'000},
                 {10, 52, 75, 20'000'000, 50'000'000}};
    ASSERT_THAT(chronicle.years, SizeIs(10));
    for (const auto& mark : marks) {
        SCOPED_TRACE("year " + std::to_string(mark.year));
        const Chronicle::Year& year = chronicle.years[mark.year - 1];
        EXPECT_THAT(year.rank, Between(mark.leastRank, mark.mostRank));
        EXPECT_THAT(year.sales, Between(mark.leastSales, mark.mostSales));
        EXPECT_THAT(year.visitsADay, Between(40, 300));
    }
    const auto finds = [&](int year) {
        const Chronicle::Year& then = chronicle.years[year - 1];
        return then.products + then.stores + then.regulars + then.achievements;
    };
    for (int year = 2; year <= 10; ++year)
        EXPECT_GT(finds(year), finds(year - 1)) << "nothing new came in year " << year;

    const Chronicle::Year& last = chronicle.years.back();
    EXPECT_GE(last.stores, 6);
    EXPECT_GE(last.rivalsBeaten, 5);
    EXPECT_GE(last.types, 15);
    EXPECT_GE(last.regulars, 25);
    EXPECT_GE(last.contests, 5);
    EXPECT_THAT(last.score, Between(10'000, 17'000));
    EXPECT_THAT(chronicle.years, Each(Field(&Chronicle::Year::money, Gt(0))));
    EXPECT_EQ(40, chronicle.screens["SeasonRanking"]);
    EXPECT_EQ(10, chronicle.screens["AnnualPoints"]);
    EXPECT_EQ(1, chronicle.screens["Ending"]);
}

TEST(Playthrough, TheTutorialLeadsIntoADayThatTheSeedDecides) {
    const support::TempFolder notes;
    const auto playADay = [] {
        Sitting s(Style::Careful);
        EXPECT_EQ(
            4, std::ranges::count(Data::tutorialData, TutorialData::COMPLETE, &TutorialData::tutorialState_));
        s.player.PlayUntil(1, 1);
        EXPECT_GE(S::Rank(), 2);
        EXPECT_EQ(1, s.player.chronicle.screens["SeasonRanking"]);
        return S::Money() * 1000 + S::Idea();
    };
    InAnotherProcess([&] { std::ofstream(notes.Path() / "wealth") << playADay(); });
    std::int64_t before = 0;
    std::ifstream(notes.Path() / "wealth") >> before;
    EXPECT_EQ(before, playADay());
}

TEST(Playthrough, AnIdlePlayerGetsNowhere) {
    Sitting s(Style::Idle);
    s.player.PlayUntil(3);
    for (const Chronicle::Year& year : s.player.chronicle.years) {
        EXPECT_EQ(0, year.area);
        EXPECT_LT(year.sales, 250'000);
    }
}

TEST(Playthrough, TenYearsAndASecondGame) {
    const support::TempFolder data;
    InAnotherProcess([&] {
        Sitting first(Style::Careful, data.Path().string());
        first.player.PlayUntil(11);
        first.player.Save();
        std::printf("Lowest money: %ld\n", first.player.chronicle.lowestMoney);
        std::printf("Never seen:%s\n", first.player.chronicle.UnseenScreens().c_str());
        ExpectACareer(first.player.chronicle);
    });

    Sitting second(Style::Careful, data.Path().string(), 1);
    EXPECT_EQ(1, second.player.chronicle.screens["CustomerSetRegular"]);
    EXPECT_GE(PlayerData::GetInstance().GetTotalRegularCustomer(), 1);
    second.player.PlayUntil(1, 1);
}

}  // namespace
}  // namespace game::playthrough
