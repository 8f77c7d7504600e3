#pragma once

#include "base/port/time/JCalendar.h"

namespace tarvex {

/// A date and time without a zone. Values out of range roll over: 32 January is 1 February.
/// Nothing in this game uses it.
class Calendar {
  public:
    explicit Calendar(JCalendar calendar) : fields_(std::move(calendar)) {}
    Calendar(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, int milisecond = 0);

    int Year() const { return fields_.Get(JCalendar::YEAR); }
    /// From 1.
    int Month() const { return fields_.Get(JCalendar::MONTH) + 1; }
    int Day() const { return fields_.Get(JCalendar::DAY_OF_MONTH); }
    int Hour() const { return fields_.Get(JCalendar::HOUR_OF_DAY); }
    int Minute() const { return fields_.Get(JCalendar::MINUTE); }
    int Second() const { return fields_.Get(JCalendar::SECOND); }
    int Milisecond() const { return fields_.Get(JCalendar::MILLISECOND); }
    /// 0 = Sunday.
    int DeyOfWeek() const { return fields_.Get(JCalendar::DAY_OF_WEEK) - 1; }

    void SetYear(int value) { SetDate(value, Month(), Day()); }
    void SetMonth(int value) { SetDate(Year(), value, Day()); }
    void SetDay(int value) { fields_.Set(JCalendar::DAY_OF_MONTH, value); }
    void SetHour(int value) { fields_.Set(JCalendar::HOUR_OF_DAY, value); }
    void SetMinute(int value) { fields_.Set(JCalendar::MINUTE, value); }
    void SetSecond(int value) { fields_.Set(JCalendar::SECOND, value); }
    void SetMilisecond(int value) { fields_.Set(JCalendar::MILLISECOND, value); }
    /// Goes on to the next day of the week that is asked for, or stays on it.
    void SetDeyOfWeek(int day) { SetDay(Day() + (day + 7 - DeyOfWeek()) % 7); }

    /// The instant of this date in TimeUtil::TimeZone().
    std::int64_t GetTime() const;

  private:
    void SetDate(int year, int month, int day);

    JCalendar fields_;
};

}  // namespace tarvex
