// The economy, the weather and the fever.

#include "game/data/Data.h"
#include "game/data/Define.h"
#include "game/data/EventData.h"
#include "game/data/SoundDefine.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/state/Sums.h"

namespace game {
namespace {

// Moves the economy, the weather and the fever along and keeps their state in PlayerData. The
// economy is a value from 0 to 100, cut into grades of 25, that drifts by businessAdd_ a call
// towards a drawn goal. The weather is drawn one step ahead by ChangeWeather and takes effect with
// SetNowWeather. Fever points gather through AddFeverPoint until UpdateFever starts the fever,
// which then runs for a fixed number of frames.
constexpr int kGradeBand = 25;
/// The first years know neither a slump nor a bubble.
constexpr int kCalmLow = 26, kCalmHigh = 74;

int RunningMonthNumber() {
    return S::Year() * kMonths + CElapsedTime::GetMonth() + 1;
}

int DrawBusinessGrade(int revise) {
    const auto& rates =
        S::Year() > 4 ? Define::BUSINESS_RATE_AFTER_5TH_YEAR : Define::BUSINESS_RATE_BEFORE_5TH_YEAR;
    const int draw = Util::Random(revise + 100);
    // The first rate above the draw gives the grade, so the rates act as rising limits: with 20
    // and 60 a draw of 35 would take index 1. A draw beyond the last limit falls back to
    // BUSINESS_LOW.
    const auto grade = std::ranges::find_if(rates, [&](int rate) { return rate > draw; });
    return grade == rates.end() ? PlayerData::BUSINESS_LOW : static_cast<int>(grade - rates.begin());
}

int TradeAtGrade(int itemId, int percent) {
    const std::int64_t hundredths = std::int64_t{Data::itemData[itemId].reward_num_} * percent;
    // By default nearbyint rounds a half to the even number: 5 at 50 percent is 2.5 and gives 2, 7
    // at 50 percent is 3.5 and gives 4.
    return ToInt(std::nearbyint(static_cast<float>(hundredths) / 100));
}

}  // namespace

// --- The economy -------------------------------------------------------------------------------------------

void PlayerData::Update_business() {
    const int moved = businessValue_ + businessAdd_;
    businessValue_ =
        RunningMonthNumber() > 20 ? std::clamp(moved, 0, 100) : std::clamp(moved, kCalmLow, kCalmHigh);
    // The value has hit a limit, so the drift ends until a new goal is drawn. In the calm time 70
    // with a drift of 8 would be 78, becomes 74 and stays there.
    if (businessValue_ != moved) businessAdd_ = 0;
    const int grade = GetBusinessGrade();
    if (grade != BUSINESS_NORMAL) businessNotNormalCnt_++;
    if (--businessWeek_ > 0) return;

    constexpr int kRevise[] = {10, 0, -3, -7};
    // The shift of the draw builds up as long as the grade is not normal, and is dropped once it
    // is.
    business_revise = grade == BUSINESS_NORMAL ? 0 : business_revise + kRevise[grade];
    // Set before the drift is worked out below, which divides by it; it is at least 2.
    businessWeek_ = 2 + Util::Random(2);
    int next = DrawBusinessGrade(business_revise);
    // After three calls off the normal grade the drawn one is overruled, so the economy heads back
    // to normal.
    if (businessNotNormalCnt_ >= 3) {
        businessNotNormalCnt_ = 0;
        next = BUSINESS_NORMAL;
    }
    businessGoalValue_ = next * kGradeBand + Util::Random(kGradeBand);
    // The division drops the remainder, so the goal may be missed slightly: from 55 to 80 in 3
    // weeks is 8 a week and ends at 79.
    businessAdd_ = (businessGoalValue_ - businessValue_) / businessWeek_;
}

int PlayerData::GetBusinessGrade() const {
    // A value of 100 would be grade 4, which the clamp turns into BUSINESS_BUBBLE.
    return std::clamp(businessValue_ / kGradeBand, BUSINESS_LOW, BUSINESS_BUBBLE);
}

void PlayerData::ChangeBusiness(int business) {
    // Goes to the top of the grade's band: grade 2 gives 74.
    businessValue_ = std::clamp((business + 1) * kGradeBand - 1, 0, 100);
}

void PlayerData::SetBusinessValue_middleWindow() {
    const int month = RunningMonthNumber();
    // A forecast for display that leaves businessValue_ alone. Its limits open separately, the
    // lower one after month 15 and the upper one after month 31.
    businessValueMiddleWindow_ =
        std::clamp(businessValue_ + businessAdd_, month > 15 ? 0 : kCalmLow, month > 31 ? 100 : kCalmHigh);
}

int PlayerData::GetMarzelMoneyTrade() const {
    return TradeAtGrade(ItemData::MONEY, Define::ECONOMY_MARZEL_TRADE_MONEY_MULTIPLIER[GetBusinessGrade()]);
}

int PlayerData::GetMarzelIdeaTrade() const {
    return TradeAtGrade(ItemData::IDEA, Define::ECONOMY_MARZEL_TRADE_IDEA_MULTIPLIER[GetBusinessGrade()]);
}

// --- The weather -------------------------------------------------------------------------------------------

void PlayerData::ChangeWeather() {
    auto& weights = nowWeather_point_;
    int draw = Util::Random(SaturatedInt(SumOf(weights))), drawn = WEATHER_SUNNY;
    // Walks through the weights until the draw fits: with 5, 3 and 2 a draw of 6 passes the first,
    // leaves 1 and stops at the second.
    while (drawn < WEATHER_RAIN && draw >= weights[drawn])
        draw -= weights[drawn++];
    // What has come is less likely to come again.
    for (int weather = WEATHER_SUNNY; weather <= WEATHER_RAIN; weather++)
        weights[weather] += NOWWEATHER_RATE[weather] * (weather == drawn ? -2 : 1);
    // A weight of at least 1 keeps this weather possible in later draws.
    weights[drawn] = std::max(weights[drawn], 1);

    const bool winter = CElapsedTime::GetSeasonId() == CElapsedTime::SEASON_ID::WINTER;
    // Snow replaces rain only after the weights are settled, so it counts there as rain.
    if (drawn == WEATHER_RAIN && winter && Util::Hits(50)) drawn = WEATHER_SNOW;
    nextWeather_ = S::Year() <= 2 ? std::min(drawn, WEATHER_CLOUD) : drawn;
    Trace(u"[WEATHER] Now weather point ", weights[0], u" : ", weights[1], u" : ", weights[2]);
    Trace(u"NEXT WEATHER [ ", nextWeather_, u" ]");
}

void PlayerData::SetNowWeather() {
    Trace(u"NOW WEATHER [ ", nextWeather_, u" ]");
    nowWeather_ = nextWeather_;
    if (MainScreen* screen = MainScreen::Current()) screen->UpdateCurrentWeather();
}

// --- The fever ---------------------------------------------------------------------------------------------

int PlayerData::GetMaxFeverValue() const {
    // Each past fever raises the goal by 100, from 100 up to 1000: after three it is 400.
    return (std::clamp(total_fever_, 0, 9) + 1) * 100;
}

void PlayerData::UpdateFever() {
    if (!flg_fever) {
        const bool full = std::max(fever_value_, fever_current_value_) >= GetMaxFeverValue();
        // A full gauge waits here until no delayed events are left.
        if (full && AppData::GetInstance().delayEvents_.empty()) StartFever();
    } else if (--fever_frame_ <= 0) {
        // Ends the fever track, and the higher total_fever_ below makes the next fever harder to
        // reach.
        AppData::StopBgm();
        flg_fever = false;
        fever_value_ = fever_current_value_ = 0;
        Accumulate(total_fever_, 1);
    }
}

void PlayerData::StartFever() {
    flg_fever = true;
    fever_value_ = GetMaxFeverValue();
    fever_frame_ = FEVER_MAX_FRAME;
    AppData::PlayBgm(SoundDefine::BgmFever);
    if (FirstTime(EVENT_ACT_INIT_FEVER)) ScriptEvent::Tell(EventData::INIT_FEVER);
}

int PlayerData::AddFeverPoint(int id, int value) {
    if (flg_fever || id < FEVERID_REGULAR || id > FEVERID_SLOT || id == FEVERID_NEWSTORE) return 0;
    const std::int64_t max = GetMaxFeverValue();
    std::int64_t points = value;
    // Closing a store ignores the value and costs a fifth of the maximum, 80 of 400. For an event
    // or the slot the value is a percentage: 10 of 400 gives 40 points.
    if (id == FEVERID_CLOSESTORE) points = -max * 20 / 100;
    if (id == FEVERID_EVENT || id == FEVERID_SLOT) points = value * max / 100;
    fever_current_value_ = static_cast<int>(std::clamp<std::int64_t>(fever_current_value_ + points, 0, max));
    if (points == 0) return 0;
    fever_showAddPoint_ = true;
    fever_addPoint_frame_ = 0;
    // Tells the points before the clamp: 40 points at 390 of 400 fill the gauge to 400 but are
    // still returned and shown as 40.
    return fever_addPoint_ = SaturatedInt(points);
}

}  // namespace game
