/*
 * Converts between plain date fields and JCalendar. The constructor from numbers passes them
 * through a JCalendar and reads them back, which brings values out of range into order and finds
 * the day of the week.
 */
#include "base/port/Calendar.h"

#include "base/port/TimeUtil.h"

namespace tarvex {
namespace {

JCalendar MakeCalendar(int year, int month, int day, int hour, int minute, int second, int milisecond) {
    JCalendar calendar(0, JTimeZone());
    // JCalendar counts months from 0, and this call has no place for milliseconds, so they are set
    // on their own.
    calendar.Set(year, month - 1, day, hour, minute, second);
    calendar.Set(JCalendar::MILLISECOND, milisecond);
    return calendar;
}

}  // namespace

Calendar::Calendar(const JCalendar& calendar)
    : Year(calendar.Get(JCalendar::YEAR)),
      Month(calendar.Get(JCalendar::MONTH) + 1),
      Day(calendar.Get(JCalendar::DAY_OF_MONTH)),
      Hour(calendar.Get(JCalendar::HOUR_OF_DAY)),
      Minute(calendar.Get(JCalendar::MINUTE)),
      Second(calendar.Get(JCalendar::SECOND)),
      Milisecond(calendar.Get(JCalendar::MILLISECOND)),
      DeyOfWeek(calendar.Get(JCalendar::DAY_OF_WEEK) - 1) {}

Calendar::Calendar(int year, int month, int day, int hour, int minute, int second, int milisecond)
    : Calendar(MakeCalendar(year, month, day, hour, minute, second, milisecond)) {}

// Adds 0 to 6 days for a day from 0 to 6: from Wednesday (3) to Monday (1) it is (1 + 7 - 3) % 7 =
// 5. Building the date anew carries the sum into the next month if needed.
void Calendar::SetDeyOfWeek(int day) {
    *this = Calendar(Year, Month, Day + (day + 7 - DeyOfWeek) % 7, Hour, Minute, Second, Milisecond);
}

std::int64_t Calendar::GetTime() const {
    return TimeUtil::GetCalendarTime(Year, Month, Day, Hour, Minute, Second, Milisecond);
}

}  // namespace tarvex
