/*
 * Checks the game-wide helpers for money, music and suspended scripts. The balance, the music
 * state and the sound player are shared, so the tests that touch them start a quiet game first and
 * set the inputs they depend on. The money-text and script tests skip that: one works from plain
 * arguments, the other from the static data tables. Script positions are pushed through a real
 * write and read, so the stored form is covered along with the lookup.
 */
#include "base/resources/SoundPlayer.h"
#include "game/data/SoundDefine.h"
#include "game/resid/Resource.h"
#include "game/screens/base/OwnMusic.h"
#include "host/Clock.h"
#include "tests/game/store/map/Stores.h"

namespace game::stores {
namespace {

using AppDataTest = support::GameFixture;

TEST_F(AppDataTest, MoneySaturatesAndMayFallBelowZero) {
    using Limits = std::numeric_limits<std::int64_t>;
    game.NewQuietGame();
    // Sums clamp at the 64-bit limits instead of wrapping: max + 1 stays max and min - 1 stays
    // min. Zero is no floor, so paying 250 out of 100 leaves -150.
    const struct {
        std::int64_t held, amount, afterAdding, afterPaying;
    } cases[] = {{100, 250, 350, -150},
                 {Limits::max(), 1, Limits::max(), Limits::max() - 1},
                 {Limits::min(), 1, Limits::min() + 1, Limits::min()},
                 {-5, Limits::min(), Limits::min(), -5}};
    for (const auto& c : cases) {
        S::Money = c.held;
        EXPECT_EQ(AppData::AddMoney(c.amount), c.afterAdding);
        // Adding has already changed the balance, so it is put back for paying to start from the
        // same amount.
        S::Money = c.held;
        EXPECT_EQ(AppData::SubMoney(c.amount), c.afterPaying);
    }
    S::Money = -150;
    EXPECT_FALSE(AppData::CheckMoney(1));
    // A cost of zero is affordable even in debt.
    EXPECT_TRUE(AppData::CheckMoney(0));
}

TEST_F(AppDataTest, AnAmountThatIsToBeCountedUpWaitsForTheStatusBar) {
    game.NewQuietGame();
    const std::int64_t before = S::Money;
    EXPECT_EQ(AppData::AddMoney(1000, true), before);
    // The queued 1000 can't be spent yet: the balance, and so the affordability check, ignores it.
    EXPECT_FALSE(AppData::CheckMoney(before + 1000));
    EXPECT_THAT(PlayerData::GetInstance().offset_money_l_, testing::ElementsAre(1000));
}

TEST_F(AppDataTest, LargeSumsAreToldInTenThousands) {
    EXPECT_EQ(AppData::GetMoneyStr(0), u"0万");
    EXPECT_EQ(AppData::GetMoneyStr(-5), u"-5万");
    // The argument already counts 万, and 10,000 of them make one 億, so 12345 splits into 1 and
    // 2,345. A zero remainder is dropped, as with 20000, but a plain 0 still prints.
    EXPECT_EQ(AppData::GetMoneyStr(12345), u"1億2,345万");
    EXPECT_EQ(AppData::GetMoneyStr(20000), u"2億");
}

TEST_F(AppDataTest, TheMusicFollowsTheEconomyTheAreaAndTheSeason) {
    game.NewQuietGame();
    const struct {
        int grade, effect, month, track;
    } cases[] = {{1, 0, 0, 4}, {2, 0, 3, 5}, {3, 1, 0, 1}, {0, 1, 0, 35}, {0, 0, 0, 6}, {2, 2, 3, 6}};
    // The last row repeats the second with only the area effect changed, and the track moves from
    // 5 to 6.
    for (const auto& c : cases) {
        Player().ChangeBusiness(c.grade);
        Player().CurrentArea().script_effect_type_ = c.effect;
        SetClock(1, c.month, 9);
        AppData::GetInstance().UpdateMainBGM();
        EXPECT_EQ(AppData::GetPlayingBgm(), c.track);
    }
}

TEST_F(AppDataTest, TheStoresMusicBeginsAnewAfterThatOfAScreen) {
    game.NewQuietGame();
    AppData::GetInstance().UpdateMainBGM();
    const int main = AppData::GetPlayingBgm();
    OwnMusic music;
    music.Play(SoundDefine::BgmMiniGame);
    EXPECT_EQ(AppData::GetPlayingBgm(), SoundDefine::BgmMiniGame);
    // Lets time pass so that a track that had merely carried on would show a position other than
    // 0.
    host::clock::Advance(7 * host::clock::kTicksPerSecond);
    music.End();
    ASSERT_EQ(AppData::GetPlayingBgm(), main);
    EXPECT_EQ(SoundPlayer::GetInstance().GetTrack(Resource::sound->sound.at(main).Get())->Position(), 0);
}

TEST_F(AppDataTest, AJingleSilencesTheMusicWhichThenFadesIn) {
    game.NewQuietGame();
    AppData& data = AppData::GetInstance();
    const int effects = SoundPlayer::GetInstance().GetVolume(SoundPlayer::TYPE_SE);
    data.ResetBgmState();
    data.PlayJingle(0, 50);
    data.UpdateBGMVolumn();
    EXPECT_EQ(SoundPlayer::GetInstance().GetVolume(SoundPlayer::TYPE_BGM), 0);
    EXPECT_EQ(SoundPlayer::GetInstance().GetVolume(SoundPlayer::TYPE_SE), effects);
    data.StopJingle();
    // The fade climbs to 51 in 15 equal steps of 3.4, cut to whole numbers: step 2 is 6.8, giving
    // 6, and step 5 is exactly 17. The sixteenth update shows that it holds there.
    for (const int step : {3, 6, 10, 13, 17, 20, 23, 27, 30, 34, 37, 40, 44, 47, 51, 51}) {
        data.UpdateBGMVolumn();
        EXPECT_EQ(data.currentVolumn_, step);
    }
    EXPECT_EQ(data.bgmState_, AppData::VOLUMN_STATE::NONE);
    EXPECT_NO_THROW(AppData::PlaySe(9999));
}

TEST_F(AppDataTest, AWaitingScriptIsFoundAgainAfterASave) {
    const SeasonEventData& season = *Data::seasonEventData.begin();
    // Ids are a base per table plus an index or id, such as 1000 + 1 for the tutorial. Both season
    // scripts share one id, so only the outcome tells them apart.
    const std::pair<const Script*, int> cases[] = {{&Data::eventData[20].execsScript_, 20},
                                                   {&Data::tutorialData[1].execScript_, 1001},
                                                   {&season.execsScriptBigSuccess_, 2000 + season.id_},
                                                   {&season.execsScriptFail_, 2000 + season.id_},
                                                   {&Data::allianceData[2].execScriptFail_, 7002},
                                                   {&Data::allianceData[2].execScriptSuccessRate100_, 10002}};
    for (const auto& [script, id] : cases) {
        DelayEvent waiting, loaded;
        const auto [delayId, outcome] = AppData::GetDelayId(*script);
        waiting.delayId_ = delayId;
        waiting.outcome_ = outcome;
        waiting.line_ = 3;
        OutputStream out;
        waiting.Serialize(out);
        InputStream in(out.View());
        loaded.Deserialize(in);
        EXPECT_EQ(loaded.delayId_, id);
        EXPECT_EQ(loaded.line_, 3);
        EXPECT_EQ(AppData::GetDelayScript(loaded.delayId_, loaded.outcome_), script);
    }
    // Scripts are recognised by address, not content, so a copy of a known one yields -1.
    EXPECT_EQ(AppData::GetDelayId(Script(Data::eventData[20].execsScript_)).id, -1);
    for (const int id : {-1, 999, 11000})
        EXPECT_EQ(AppData::GetDelayScript(id), nullptr) << id;
}

}  // namespace
}  // namespace game::stores
