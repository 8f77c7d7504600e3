/*
 * Checks small helpers that the screens build on: mapping one range onto another, easing curves,
 * the layout of stored data and the change between scenes. The first three work on plain values,
 * whereas the transition needs a running game whose frames are played one by one.
 */
#include "game/shell/Easing.h"
#include "game/shell/TransitionSystem.h"
#include "game/shell/Util.h"
#include "game/state/S.h"
#include "tests/support/game/GameFixture.h"

#include <limits>

namespace game {
namespace {

TEST(UtilTest, MapsOneRangeOntoAnother) {
    // The ranges may run backwards, and a value outside is held at the end unless the limit is
    // off. An empty source range gives the start of the target instead of dividing by zero, and
    // the last case has a product beyond 32 bits.
    const struct {
        int x, c1min, c1max, c2min, c2max;
        bool limit;
        int expected;
    } cases[] = {
        {5, 0, 10, 0, 100, true, 50},    {15, 0, 10, 0, 100, true, 100},
        {15, 0, 10, 0, 100, false, 150}, {15, 10, 0, 0, 100, true, 0},
        {-1, 10, 0, 0, 100, true, 100},  {3, 4, 4, 7, 9, true, 7},
        {1, 0, 3, 0, -10, true, -3},     {999'999, 0, 1'000'000, 0, 2'000'000'000, true, 1'999'998'000}};
    for (const auto& c : cases)
        EXPECT_EQ(c.expected, Util::RateConvert(c.x, c.c1min, c.c1max, c.c2min, c.c2max, c.limit)) << c.x;

    // Half of the range is asked for, but 15 times the target's width would overflow 64 bits.
    constexpr std::int64_t kMost = std::numeric_limits<std::int64_t>::max();
    EXPECT_EQ(kMost / 2, Util::RateConvert(std::int64_t{15}, std::int64_t{0}, std::int64_t{30},
                                           std::int64_t{0}, kMost, true));
    EXPECT_FLOAT_EQ(-6, Util::RateConvert(1.f, 0.f, 2.f, 0.f, -10.f, true));
}

TEST(EasingTest, CurvesBeginAndEndWhereTheyAreTold) {
    using namespace Easing;  // NOLINT
    for (const auto curve :
         {Linear, InQuad, OutQuad, InCubic, InQuart, OutQuint, OutSine, InBounce, OutBounce}) {
        EXPECT_EQ(10, curve(0, 45, 200, 10));
        EXPECT_EQ(200, curve(45, 45, 200, 10));
    }
    // Here the duration is that of one half: at 45 the curve is midway, (10 + 200) / 2 = 105, and
    // it ends at 90.
    EXPECT_EQ(105, InOutCubic(45, 45, 200, 10));
    EXPECT_EQ(200, InOutCubic(90, 45, 200, 10));
}

TEST(SaveDataTest, KeepsItsStoredLayout) {
    // These positions are part of stored games, so a shifted index must stop the build.
    static_assert(SaveData::SAVEI_CLEANLINESS_RECORD_COUNT == 44 && SaveData::SAVEI_BUILDING_UID == 0 &&
                  SaveData::SAVEL_ELAPSED_TIME == 9 && SaveData::SAVEB_PROMOTEDATA == 36);
    static_assert(SystemData::SYSSAVES_SAVE1_MONEY == 2 && SystemData::SYSSAVES_SAVE1_NAME == 0 &&
                  SystemData::SYSSAVEB_SHELF_TEMPLATE_SPRACK_NUM == 20);
    EXPECT_EQ(500'000, SaveData().lngs[SaveData::SAVEL_MONEY]);
    EXPECT_THROW(S::Rank(), Exception);
}

TEST(TransitionTest, ChangesTheSceneOnceAndPlaysOnAboveTheNewOne) {
    support::Game game;
    const auto scene = Make<TfFormBase>(FormStyles::Action);
    int calls = 0;
    TransitionSystem::MakeTransition(
        TransitionSystem::CIRCLE,
        [&] {
            ++calls;
            FormManager::GetInstance().ChangeCurrentForm(scene);
        },
        true, Color(0, 0, 0));

    ASSERT_TRUE(game.Until([&] { return calls > 0; }));
    // The scene has been changed by now, but the transition still covers it.
    game.Frames(3);
    EXPECT_EQ(u"TransitionForm", game.Top()->ClassName());
    game.Frames(TransitionSystem::HALF_FRAMES);
    EXPECT_EQ(scene, game.Top());
    EXPECT_EQ(1, calls);
}

}  // namespace
}  // namespace game
