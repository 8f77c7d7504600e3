/*
 * Shows the award ceremony, the rankings, the rival store events and the store location screen.
 * Each sample writes its scores, finds or rival results into the shared game state first and opens
 * its screen afterwards. The ceremony samples go through PlayCeremonyUntil, and the rival ones
 * through OpenRivalStore.
 */
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/awards/RivalNotices.h"
#include "game/screens/awards/SubFormRivalbattle.h"
#include "game/screens/awards/SubFormSalesRanking.h"
#include "game/screens/awards/SubFormSeasonRanking.h"
#include "game/screens/awards/SubFormStoreLocation.h"
#include "game/shell/TypedName.h"
#include "game/state/S.h"
#include "game/store/Finds.h"
#include "game/store/business/RivalManager.h"
#include "tests/game/gallery/Gallery.h"

namespace game::gallery {
namespace {

// Sets the score and the special reward before opening the ceremony, then plays it by pressing
// select. Both the frame and the count of awards over must match: grandprix stops at reward3 once
// currentAnnounce_ is 2. The pair must be one that the ceremony reaches, since nothing else ends
// the loop.
void PlayCeremonyUntil(support::Game& game, support::ScreenDriver& screen, int event, int awardsOver,
                       int score = 2345) {
    PlayerData::GetInstance().annualHighScore_ = score;
    Data::specialRewardData[SpecialRewardData::SALES_OVER].SetCompleted(true);
    const auto ceremony = screen.Open<SubFormSalesRankingSub>();
    while (!ceremony->IsOnTimeLineFrame(event) || ceremony->currentAnnounce_ != awardsOver)
        game.Press(Canvas::KEY_SELECT);
    game.Frames(70);
}

void OpenRivalStore() {
    RivalManager::GetInstance().Appear(S::CurrentMapId, 0, false);
}

}  // namespace

// clang-format off
SAMPLE(SalesRanking) { PlayCeremonyUntil(game, screen, SubFormSalesRanking::reward1, 0); }
VARIANT(SalesRanking, longname) {
    S::strName = AsTyped(SubFormEx::Jp() ? Text(u"はなまるコンビニ本店") : Text(u"Blue Harbor Mart 365"));
    PlayCeremonyUntil(game, screen, SubFormSalesRanking::reward1, 0);
}
VARIANT(SalesRanking, programme) { PlayCeremonyUntil(game, screen, SubFormSalesRanking::interim, 1); }
VARIANT(SalesRanking, special) { PlayCeremonyUntil(game, screen, SubFormSalesRanking::preSpecial, 2); }
VARIANT(SalesRanking, grandprix) { PlayCeremonyUntil(game, screen, SubFormSalesRanking::reward3, 2, 12345); }
SAMPLE(RivalEvent) { OpenRivalStore(); screen.Open<SubFormRivalEventSub>(); game.Frames(60); }
SAMPLE(RivalWithdraw) { OpenRivalStore(); screen.Open<SubFormRivalWithdrawSub>(); game.Frames(90); }
VARIANT(SeasonRanking, absent) { screen.Open<SubFormSeasonRankingSub>(); }
// clang-format on

SAMPLE(SeasonRanking) {
    Finds::DiscoverProduct(0);
    Data::productData[0].season_sell_count_ = 1234;
    screen.Open<SubFormSeasonRankingSub>();
    // The wait is counted from the screen's own constant, so it follows a change to the list
    // animation, with 20 frames to spare.
    game.Frames(SubFormSeasonRankingSub::LIST_ANIM + 20);
}
SAMPLE(Rivalbattle) {
    OpenRivalStore();
    RivalManager& rivals = RivalManager::GetInstance();
    // One win and one loss are settled and two results stay NONE, in step with battleMonth_ at 2.
    rivals.winLose_ = {RivalManager::WIN, RivalManager::LOSE, RivalManager::NONE, RivalManager::NONE};
    rivals.battleMonth_ = 2;
    PlayerData::GetInstance().AddReportMonthPlus(S::CurrentMapId, 234567, PlayerData::REPORTTYPE_PRODUCT,
                                                 true);
    screen.Open<SubFormRivalbattleSub>();
    game.Frames(100);
}
SAMPLE(StoreLocation) {
    PlayerData& player = PlayerData::GetInstance();
    Finds::DiscoverArea(1);
    Finds::DiscoverArea(2);
    player.CurrentArea().SetGoalCleared(true);
    screen.Open<SubFormStoreLocationSub>(true);
}

}  // namespace game::gallery
