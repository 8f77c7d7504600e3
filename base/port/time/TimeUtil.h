#pragma once

#include "base/port/time/Calendar.h"
#include "base/port/time/TimeElements.h"

#include <cstdint>

/// Times are in milliseconds; a negative duration counts as 0.
namespace tarvex::TimeUtil {

/// The zone of calendar questions; a null one means the device's.
JTimeZone TimeZone();
void SetTimeZone(const JTimeZone& zone);

/// Added to the clock for the game; saved with it.
inline std::int64_t TimeOffset = 0;

/// The clock of the game's logic: UTC since 1970.
std::int64_t GetTimeMillis();
/// Since the first call.
float GetTimeMillisF();

/// "3時間と5分" in the player's language, or digital: "1d 02:03:04".
Text GetTimeText(std::int64_t time, bool digital = false);
/// "1:05", "05"; hour and minute force these fields to be shown.
Text GetTimeDigital(std::int64_t time, bool hour, bool minute);
/// At most unitMax units, the last one rounded up: "2日". Later units are filled to two characters with fig.
Text GetTimeTextUnit(std::int64_t time, bool useDay, int unitMax, bool fig, char16_t fill);

TimeElements GetTimeElements(std::int64_t time);
/// An instant, seen in TimeZone().
Calendar GetCalendar(std::int64_t time);
inline Calendar GetCalendar() {
    return GetCalendar(GetTimeMillis());
}
/// The instant of a local date and time; month is 1..12.
std::int64_t GetCalendarTime(int year, int month, int day, int hour, int minute, int second, int ms);

}  // namespace tarvex::TimeUtil
