/*
 * Builds a zoneless calendar from plain numbers and turns its fields back into an instant in the
 * zone of TimeUtil.
 */
#include "base/port/time/Calendar.h"

#include "base/port/time/TimeUtil.h"

namespace tarvex {

Calendar::Calendar(int year, int month, int day, int hour, int minute, int second, int milisecond)
    : fields_(0, JTimeZone()) {
    fields_.Set(year, month - 1, day, hour, minute, second);
    SetMilisecond(milisecond);
}

// Rebuilding lets 31 January 2024 with month 2 roll over to 2 March; setting the month alone would
// cut it to 29 February.
void Calendar::SetDate(int year, int month, int day) {
    *this = Calendar(year, month, day, Hour(), Minute(), Second(), Milisecond());
}

std::int64_t Calendar::GetTime() const {
    return TimeUtil::GetCalendarTime(Year(), Month(), Day(), Hour(), Minute(), Second(), Milisecond());
}

}  // namespace tarvex
