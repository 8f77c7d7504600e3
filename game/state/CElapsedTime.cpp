/*
 * Moves the frame counter in S on by one for each Update and works out hour, week, month, time
 * zone and shift from it by division. The counter restarts at 0 with each year, and S::Year
 * carries the rest. The isUpdate tests look at the present frame alone, so they hold only until
 * the next Update.
 */
#include "game/state/CElapsedTime.h"

#include "base/text/Language.h"
#include "game/data/Define.h"
#include "game/state/S.h"

#include <limits>

namespace game {
namespace {

/// Which of `count` spans of that length is running.
int RunningSpan(int frames, int count) {
    // At frame 7000 the hour is 7000 / 540 % 24 = 12 and the week 7000 / 3240 % 4 = 2.
    return static_cast<int>(S::ElapsedTime() / frames % count);
}

bool SpanBegins(int frames) {
    return S::ElapsedTime() % frames == 0;
}

}  // namespace

CElapsedTime& CElapsedTime::GetInstance() {
    static CElapsedTime clock;
    return clock;
}

bool CElapsedTime::Update() {
    S::ElapsedTime = (S::ElapsedTime() + 1) % std::numeric_limits<int>::max();
    // The year goes first: at frame 51840 the counter drops to 0, which also begins a week and a
    // month, so both are then set to 0.
    if (isUpdateYear()) {
        ++S::Year;
        S::ElapsedTime = 0;
    }
    if (isUpdateWeek()) S::Week = GetWeek();
    if (!isUpdateMonth()) return false;
    S::Month = GetMonth();
    return true;
}

bool CElapsedTime::isUpdateYear() {
    return SpanBegins(YEAR_FRAME);
}

bool CElapsedTime::isUpdateMonth() {
    return SpanBegins(MONTH_FRAME);
}

bool CElapsedTime::isUpdateWeek() {
    return SpanBegins(WEEK_FRAME);
}

bool CElapsedTime::isUpdateHour(int hour) {
    return SpanBegins(HOUR_FRAME) && (hour == -1 || hour == GetHour());
}

int CElapsedTime::GetHour() {
    return RunningSpan(HOUR_FRAME, 24);
}

int CElapsedTime::GetWeek() {
    return RunningSpan(WEEK_FRAME, 4);
}

int CElapsedTime::GetMonth() {
    return RunningSpan(MONTH_FRAME, 4);
}

int CElapsedTime::GetYear() {
    return S::Year;
}

int CElapsedTime::GetWeekLamp() {
    return RunningSpan(WEEK_FRAME / 4, 4);
}

int CElapsedTime::GetTotalFrame() {
    return static_cast<int>(S::ElapsedTime()) % YEAR_FRAME + S::Year() * YEAR_FRAME;
}

int CElapsedTime::GetSeasonId(int offset) {
    // Adding 4 keeps offsets down to -4 from going negative: -1 in spring gives (0 - 1 + 4) % 4 =
    // 3, winter.
    const int season = (GetMonth() + offset + 4) % 4;
    return season < 0 ? SEASON_ID::WINTER : season;
}

Text CElapsedTime::GetSeasonText(int seasonId) {
    static constexpr Text kNames[] = {u"春", u"夏", u"秋", u"冬"};
    return Language::LT(port::At(kNames, seasonId == -1 ? GetSeasonId() : seasonId));
}

int CElapsedTime::GetTimeZone(int time) {
    const int hour = time == -1 ? GetHour() : time;
    if (hour < 0 || hour >= 19) return TIMEZONE::NIGHT;
    if (hour >= 16) return TIMEZONE::EVENING;
    if (hour >= 11) return TIMEZONE::NOON;
    return hour >= 6 ? TIMEZONE::MORNING : TIMEZONE::MIDNIGHT;
}

Text CElapsedTime::GetTimeZoneText(int time) {
    return Define::TIMEZONE_TEXT[GetTimeZone(time)];
}

int CElapsedTime::GetShift(int time) {
    const int hour = time == -1 ? GetHour() : time;
    // A shift is six hours, so 13 / 6 = 2 is NOON; hours from 24 on stay EVENING.
    return hour < 0 ? SHIFT::EVENING : std::min(hour / 6, SHIFT::EVENING);
}

Text CElapsedTime::GetShiftText(int time) {
    return GetShiftText2(GetShift(time));
}

Text CElapsedTime::GetShiftText2(int shift) {
    // NONE is -1 and has no place in the table.
    return shift == SHIFT::NONE ? Text(u"なし") : port::At(Define::SHIFT_TEXT, shift);
}

}  // namespace game
