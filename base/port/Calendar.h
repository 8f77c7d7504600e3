#pragma once

#include "base/port/JCalendar.h"

namespace tarvex {

/// A date and time in plain fields. Values out of range roll over: 32 January is 1 February.
struct Calendar {
    int Year, Month, Day;  // months from 1
    int Hour, Minute, Second, Milisecond;
    int DeyOfWeek;  // 0 = Sunday

    explicit Calendar(const JCalendar& calendar);
    Calendar(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, int milisecond = 0);

    /// Goes on to the next day of the week that is asked for, or stays on it.
    void SetDeyOfWeek(int day);
    /// The instant of this date in TimeUtil::TimeZone().
    std::int64_t GetTime() const;
};

}  // namespace tarvex
