/*
 * Runs the report shown over the game before a month ends. GetMiddleWindowMode tells when it is
 * due, Regist_middleWindow opens it, and Update then advances a step count kept in PlayerData. The
 * stage and its panel follow from that count alone, so a tap merely moves the count forward. At
 * the limit the window closes, resets itself and goes on to a rival battle if one is flagged.
 */
#include "game/store/goals/MiddleWindowManager.h"

#include "base/input/Canvas.h"
#include "base/port/Config.h"
#include "game/data/SaveStream.h"
#include "game/data/SoundDefine.h"
#include "game/player/AppData.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Screens.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/Shorthand.h"

namespace game {
namespace {

// Step counts within the report. They must ascend, as the search for the next tap mark relies on
// it.
constexpr auto& kReportMarks = PlayerData::middleWindow_animeTime;
constexpr int kShowProfitAt = kReportMarks[0], kInterimAt = kReportMarks[1], kForecastAt = kReportMarks[4],
              kReportEnd = kReportMarks[6];
/// A tap jumps to the next.
constexpr int kTapMarks[] = {kShowProfitAt,   kInterimAt,      kReportMarks[3],
                             kReportMarks[4], kReportMarks[5], kReportEnd};
constexpr int kStepsAfterReport = 10;  // until the month ends

}  // namespace

MiddleWindowManager& MiddleWindowManager::GetInstance() {
    static MiddleWindowManager instance;
    return instance;
}

bool MiddleWindowManager::Ch_DrawMiddleWindow() {
    MainScreen* main = MainScreen::Current();
    // With another form on top the report pauses: Update returns before it counts the step.
    return Player().flg_game.Has(PlayerData::GAME_SHOW_MIDDLE_WINDOW) && main &&
           AppData::IsTopForm(&main->Form()) && main->IsState(MainScreen::STATE_MAIN);
}

int MiddleWindowManager::GetMiddleWindowMode() {
    if (Ch_DrawMiddleWindow()) return -1;
    max_middleWindowCnt_ = kReportEnd;
    // True in a single step of the month. Were kReportEnd 200 and MONTH_FRAME 3000, it would be
    // step 2790, so a step without this call would skip the report.
    if ((S::ElapsedTime + kReportEnd + kStepsAfterReport) % CElapsedTime::MONTH_FRAME != 0) return -1;
    Player().flg_initMiddleWindow = true;
    return PlayerData::MIDDLEWINDOW_MODE_REPORT;
}

void MiddleWindowManager::Update_priMiddleWindow() {
    Player().ChangeWeather();
    Player().SetBusinessValue_middleWindow();
    People().ClerkSalaryPayment();
}

void MiddleWindowManager::Regist_middleWindow() {
    PlayerData& player = Player();
    Update_priMiddleWindow();
    player.flg_game.Set(PlayerData::GAME_SHOW_MIDDLE_WINDOW);
    player.flg_game.Clear(PlayerData::GAME_SHOW_BEST_PROFIT);
    player.cnt_middleWindow = frame_ = 0;
    phase_ = PHASE::PRODUCT_RANKING;
    panel_ = nullptr;
    // Lets the first GetFigures of this report take fresh figures.
    figures_.reset();
}

MonthFigures MiddleWindowManager::GetFigures() {
    const MonthFigures now = FiguresOf(S::Month);
    if (!Player().flg_game.Has(PlayerData::GAME_SHOW_MIDDLE_WINDOW)) return now;
    // The first call while the report is open fixes the figures for the later panels. Outside it
    // nothing is kept.
    if (!figures_) figures_ = now;
    return *figures_;
}

bool MiddleWindowManager::Update() {
    if (!Ch_DrawMiddleWindow()) return false;
    PlayerData& player = Player();
    // Wraps to 0 before the int can overflow.
    frame_ = (frame_ + 1) % INT32_MAX;
    if (panel_) panel_->UpdatePanel();
    // 0 means that no limit is set. With a rival battle flagged it stays 0, so the count is past
    // it and the window closes in this very step.
    if (max_middleWindowCnt_ == 0) {
        if (!player.flg_game.Has(PlayerData::GAME_SHOW_RIVAL_BATTLE)) max_middleWindowCnt_ = kReportEnd;
        Trace(u"max_middleWindowCnt ", max_middleWindowCnt_);
    }
    player.cnt_middleWindow++;
    // Comes before the comparison, so a tap that jumps to the end closes the window in the same
    // step.
    SkipOnKey();
    if (player.cnt_middleWindow < max_middleWindowCnt_)
        UpdatePhase();
    else
        Close();
    return true;
}

void MiddleWindowManager::SkipOnKey() const {
    Canvas& canvas = Canvas::GetInstance();
    int& count = Player().cnt_middleWindow;
    const bool pressed =
        canvas.CheckKeyPulse(Keys::Select) || (Config::DEBUG_CMD && canvas.CheckKeyState(Keys::Num6));
    if (!pressed || count > max_middleWindowCnt_) return;
    if (MainScreen* main = MainScreen::Current()) main->ForgetTouch();  // it was meant for the report
    Trace(u"PUSH");
    AppData::PlaySe(SoundDefine::MiddleWindowNext);
    // Strictly greater, so a tap exactly on a mark still moves on: with marks at 10 and 20, a
    // count of 10 goes to 20.
    if (const auto next = std::ranges::upper_bound(kTapMarks, count); next != std::end(kTapMarks))
        count = *next;
}

void MiddleWindowManager::UpdatePhase() {
    const int count = Player().cnt_middleWindow;
    const PHASE phase = count >= kForecastAt  ? PHASE::WEATHER
                        : count >= kInterimAt ? PHASE::PROFIT
                                              : PHASE::PRODUCT_RANKING;
    // exchange gives back the old phase. On a change the old panel must go, or the new stage would
    // keep showing it.
    if (std::exchange(phase_, phase) != phase) panel_ = nullptr;
    if (const auto& make = MakePanel[static_cast<int>(phase_)]; !panel_ && make) {
        panel_ = make();
        // A new panel needs an update before its first drawing, and the one in Update came too
        // early for it.
        panel_->UpdatePanel();
    }
    if (panel_ && phase_ == PHASE::PRODUCT_RANKING && count >= kShowProfitAt) panel_->SetShowProfit(true);
}

void MiddleWindowManager::Close() {
    Trace(u"COUNTDOWN MIDDLE WINDOW IS OVER");
    PlayerData& player = Player();
    player.flg_game.Clear(PlayerData::GAME_SHOW_MIDDLE_WINDOW, PlayerData::GAME_SHOW_BEST_PROFIT);
    player.cnt_middleWindow = 0;
    // Clears this object but not the player's flags, so the rival battle can still be asked for
    // below.
    Reset();
    if (player.flg_game.Has(PlayerData::GAME_SHOW_RIVAL_BATTLE)) screens::Open(screens::Rivalbattle{});
}

void MiddleWindowManager::Draw(Graphics& g) {
    if (panel_ && Ch_DrawMiddleWindow()) panel_->DrawPanel(g);
}

void MiddleWindowManager::Serialize(OutputStream& stream) const {
    WriteValues(stream, max_middleWindowCnt_, frame_);
}

/// The phase follows from the player's count with the next update.
void MiddleWindowManager::Deserialize(InputStream& stream) {
    ReadValues(stream, max_middleWindowCnt_, frame_);
    // A saved limit beyond the last mark would keep the window open after its final stage.
    max_middleWindowCnt_ = std::clamp(max_middleWindowCnt_, 0, kReportEnd);
}

}  // namespace game
