// The simulation's clock: what happens in each step, and what is due in it.
#include "game/turn/Simulation.h"

#include "framework/world/WorldComponent.h"
#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/player/Gains.h"
#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Screens.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/StoreRank.h"
#include "game/store/Topics.h"
#include "game/store/business/AllianceManager.h"
#include "game/store/business/CustomerGroupManager.h"
#include "game/store/business/RivalManager.h"
#include "game/store/business/SaleRankingManager.h"
#include "game/store/business/TypeDevelopManager.h"
#include "game/store/goals/MiddleWindowManager.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/HumanManager.h"
#include "game/turn/News.h"
#include "game/turn/PlayerTime.h"
#include "game/turn/SecondGameManager.h"

#include <numeric>

namespace game {
namespace {

// The ending belongs to the end of year kLastYear alone, while the record is also written at the
// end of later years.
constexpr int kShareHour = 4, kLastYear = 10;

/// True the first time after the flag's owner has cleared it.
bool Once(bool& done) noexcept {
    return !std::exchange(done, true);
}

void BeginHour(PlayerData& player) {
    Trace(u"UPDATE HOUR");
    PlayerTime::Update_hour();
    // Once is evaluated only when the hour fits, so the flag isn't used up at another hour.
    if (CElapsedTime::GetHour() == kShareHour && Once(player.flg_initAreaShare)) {
        MapManager::GetAreaShareMoney();
        player.flg_game.Clear(PlayerData::GAME_ANNUAL_SALES_REGISTERED);
    }
}

void ReachEnding() {
    // A score equal to the high score takes the better branch of the test: against 1,000, a score
    // of 900 runs ENDING0 and one of 1,000 runs ENDING1.
    ScriptEvent::ExecEvent(S::Score < S::System::Highscore ? EventData::ENDING0 : EventData::ENDING1,
                           AppData::CommaSeparate(HumanManager::GetInstance().GetTotalCustomerCome()));
    S::System::GameEnding = 1;
    S::StopRecordHiscore = 1;
    S::System::OpenHighspeed = 1;
}

/// Each screen comes right above the main one, so they are shown in the order in which they are opened.
void EndYear(PlayerData& player) {
    // The total is stored before the screen with the annual points opens. The parts are summed as
    // double, because of the 0.0, and converted once at the end.
    const auto score = StoreRank::GetAnnualScore();
    player.annualHighScore_ = ToLong(std::accumulate(score.begin(), score.end(), 0.0));

    ScriptEvent::ExecEvent(EventData::BEFORE_ANNUAL_REPORT, S::strName());
    screens::Open(screens::AnnualPoints{});
    // Asked once and kept, so that the event and the ranking screen can't disagree.
    const bool awards = SaleRankingManager::GetInstance().Ch_canAppear();
    ScriptEvent::ExecEvent(awards ? EventData::BEFORE_ANNUAL_REPORT1 : EventData::BEFORE_ANNUAL_REPORT2,
                           S::strName());
    if (awards) screens::Open(screens::SalesRanking{});

    if (CElapsedTime::GetYear() == kLastYear) ReachEnding();
    // Year 9 ends here. Year 10 has had its ending and goes on, and year 11 goes on without an
    // ending.
    if (CElapsedTime::GetYear() < kLastYear) return;
    SecondGameManager& record = SecondGameManager::GetInstance();
    // Written now, so that a record exists even if no further step follows, and once more in the
    // next step through isDueAgain_.
    record.CreateSecondGameParam();
    record.isDueAgain_ = true;
}

Simulation::Turned TurnCalendar(PlayerData& player) {
    Simulation::Turned turned;
    if (CElapsedTime::isUpdateWeek()) PlayerTime::Update_week();
    turned.hour = CElapsedTime::isUpdateHour();
    if (turned.hour) BeginHour(player);
    turned.year = CElapsedTime::isUpdateYear();
    if (turned.year) PlayerTime::Update_year();
    if (CElapsedTime::isUpdateMonth()) {
        Trace(u"PLAYER DATA UPDATE MONTH ");
        PlayerTime::Update_month();
        player.flg_initMiddleWindow = false;
    }
    // Step has already used up this step's flag, so what is set here counts for the next one. At
    // the turn from year 10 to 11 it becomes true; a turn to an earlier year clears it.
    if (turned.year) SecondGameManager::GetInstance().isDueAgain_ = CElapsedTime::GetYear() > kLastYear;
    const int hour = CElapsedTime::GetHour();
    // Tied to the turning of the hour, since otherwise every step within hour 7, 14 or 21 would
    // ask for a save.
    turned.isSaveDue = turned.hour && (hour == 7 || hour == 14 || hour == 21);
    return turned;
}

void DoWhatIsDue(PlayerData& player) {
    MiddleWindowManager& window = MiddleWindowManager::GetInstance();
    // With mode -1 nothing is registered, and the question comes up again in the next step while
    // the flag is still false.
    if (!player.flg_initMiddleWindow && window.GetMiddleWindowMode() != -1) window.Regist_middleWindow();
    // Once must stand last in these conditions. It sets the flag as soon as it is evaluated, so
    // asked first it would mark the report as done before it was due.
    if (PlayerTime::ChAnnualReport() && Once(player.flg_initAnnualReport)) EndYear(player);
    if (PlayerTime::Ch_seasonRanking() && Once(player.flg_initSeasonRanking))
        screens::Open(screens::SeasonRanking{});
    if (PlayerTime::Ch_ClerkShiftStart() && Once(player.flg_initClerkShiftStart))
        HumanManager::GetInstance().UpdateClerkStartShift(S::CurrentMapId, -1);
}

}  // namespace

// Runs one step in a fixed order: delayed events, the objects of the world, the managers, the
// calendar, then what has become due. Both early returns come before the clock moves, so no time
// passes in such a step and no hour, year or save is reported.
Simulation::Turned Simulation::Step() {
    const Temporarily passing(CElapsedTime::IsPassing, true);
    // First, so that nothing else opens between two windows of one event.
    if (ScriptEvent::UpdateDelayEvents()) return {};
    MapManager::GetInstance().world_->StepObjects();
    // Only an existing main screen can stop the step; without one the simulation carries on.
    if (MainScreen* main = MainScreen::Current(); main && !main->FollowWorld()) return {.isStopped = true};
    Topics::UpdateMapTopicAnimation();
    SecondGameManager& record = SecondGameManager::GetInstance();
    // The flag is taken back before the record is written, so one request leads to one record.
    // EndYear may set it again later in this same step, for the next.
    if (std::exchange(record.isDueAgain_, false)) record.CreateSecondGameParam();
    Gains::Step();
    // The clock moves before the managers and the calendar, which thus work with the new time.
    CElapsedTime::Update();
    MapManager::GetInstance().Update();
    AllianceManager::GetInstance().Update();
    CustomerGroupManager::GetInstance().Update();
    TypeDevelopManager::GetInstance().Update();
    PlayerData& player = PlayerData::GetInstance();
    PlayerTime::Update(CElapsedTime::WEEK_FRAME);
    // The calendar goes first because a new month clears flg_initMiddleWindow, which DoWhatIsDue
    // then looks at in the same step.
    const Turned turned = TurnCalendar(player);
    DoWhatIsDue(player);
    RivalManager::GetInstance().Update(CElapsedTime::WEEK_FRAME);
    News::Tell();
    return turned;
}

}  // namespace game
