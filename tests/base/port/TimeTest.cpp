/*
 * Checks calendars, durations, threads and the server clock against fixed instants, given in
 * milliseconds since 1970. The calendar tests compare fields or written dates after values out of
 * range have been carried over. The thread tests share the process-wide stop state and the clock
 * test the server function, so each sets them back before it ends. Results of other threads are
 * passed through atomics and read after a Join or a wait.
 */
#include "base/port/JSystem.h"
#include "base/port/JThread.h"
#include "base/port/time/ClockTime.h"
#include "base/port/time/TimeUtil.h"

#include <gmock/gmock.h>

#include <atomic>

using namespace tarvex;

namespace {

constexpr std::int64_t kHour = 3'600'000;
constexpr std::int64_t kDay = 24 * kHour;

// Takes months from 1, while JCalendar counts them from 0. It starts at instant 0 because Set
// takes no milliseconds, so these are 0 and two such dates can be compared.
JCalendar Tokyo(int year, int month, int day, int hour = 0, int minute = 0, int second = 0) {
    JCalendar calendar(0, JTimeZone::GetTimeZone(u"Asia/Tokyo"));
    calendar.Set(year, month - 1, day, hour, minute, second);
    return calendar;
}

TEST(JCalendar, ReadsTheFieldsOfItsZone) {
    // Tokyo is nine hours ahead, so it is already 05:00 on February 1 there, the 32nd day of the
    // year.
    const JCalendar calendar(1706731200000 /* 2024-01-31 20:00 UTC */, JTimeZone::GetTimeZone(u"Asia/Tokyo"));
    const std::pair<int, int> fields[] = {
        {JCalendar::YEAR, 2024},
        {JCalendar::MONTH, JCalendar::FEBRUARY},
        {JCalendar::DAY_OF_MONTH, 1},
        {JCalendar::DAY_OF_YEAR, 32},
        {JCalendar::DAY_OF_WEEK, JCalendar::THURSDAY},
        {JCalendar::AM_PM, JCalendar::AM},
        {JCalendar::HOUR_OF_DAY, 5},
        {JCalendar::MINUTE, 0},
    };
    for (const auto& [field, value] : fields) {
        EXPECT_EQ(calendar.Get(field), value) << field;
    }
    EXPECT_THROW(calendar.Get(3), port::NotSupportedException);
    // One millisecond before 1970 must fall into the day before, so negative times are rounded
    // down and not towards zero.
    EXPECT_EQ(JCalendar(-1, JTimeZone()).GetString(u"[YYYY]-[MM]-[DD] [HH]:[mm]:[ss].[ms]"),
              u"1969-12-31 23:59:59.999");
}

TEST(JCalendar, RollsOverWhatIsOutOfRange) {
    // Months count from 0, so 13 is February of the next year and -1 December of the last. A
    // change of month or year cuts the day to the length of the new month, but days and hours
    // carry on: February 30, 2023 becomes March 2.
    const struct {
        JCalendar from;
        int field, value;
        Text result;
    } cases[] = {
        {Tokyo(2023, 1, 31), JCalendar::MONTH, JCalendar::FEBRUARY, u"2023/2/28"},
        {Tokyo(2024, 1, 31), JCalendar::MONTH, 13, u"2025/2/28"},
        {Tokyo(2024, 1, 31), JCalendar::MONTH, -1, u"2023/12/31"},
        {Tokyo(2024, 2, 29), JCalendar::YEAR, 2023, u"2023/2/28"},
        {Tokyo(2023, 2, 1), JCalendar::DAY_OF_MONTH, 30, u"2023/3/2"},
        {Tokyo(2023, 1, 5), JCalendar::DAY_OF_YEAR, 40, u"2023/2/9"},
        {Tokyo(2023, 1, 1), JCalendar::HOUR_OF_DAY, -1, u"2022/12/31"},
    };
    // The row is const, so it is copied here for Set to change the calendar.
    for (auto [calendar, field, value, result] : cases) {
        calendar.Set(field, value);
        EXPECT_EQ(calendar.GetString(u"[YYYY]/[M]/[D]"), result);
    }
    JCalendar calendar = Tokyo(2023, 1, 1, 9, 30);
    // The half of the day changes and the date stays: 9:30 becomes 21:30.
    calendar.Set(JCalendar::AM_PM, JCalendar::PM);
    EXPECT_EQ(calendar, Tokyo(2023, 1, 1, 21, 30));
    calendar.Add(JCalendar::DAY_OF_MONTH, 5);
    EXPECT_EQ(calendar, Tokyo(2023, 1, 6, 21, 30));

    EXPECT_THROW(calendar.Set(JCalendar::YEAR, 10000), port::ArgumentOutOfRangeException);
    EXPECT_THROW(calendar.Set(JCalendar::MONTH, INT32_MIN), port::ArgumentOutOfRangeException);
    // An instant too far away can be constructed; the error comes when a field is read.
    EXPECT_THROW(JCalendar(INT64_MAX / 2, JTimeZone()).Get(JCalendar::YEAR),
                 port::ArgumentOutOfRangeException);
    // The failed calls of Set must have left the calendar as it was.
    EXPECT_EQ(calendar, Tokyo(2023, 1, 6, 21, 30));
}

TEST(JCalendar, WritesTags) {
    const JCalendar calendar = Tokyo(2007, 3, 5, 12, 8, 9);
    const std::pair<Text, Text> cases[] = {
        {u"[YYYY]/[MM]/[DD] [HH]:[mm]([wj])", u"2007/03/05 12:08(月)"},
        {u"[YY] [M] [D] [H] [hh] [h] [ap] [m] [ss] [s] [ms]", u"07 3 5 12 00 0 PM 8 09 9 000"},
        {u"[w][we][tz][tzs][tzd]", u"Mon.Mon.Asia/TokyoAsia/TokyoAsia/Tokyo"},
        {u"[date]", u"1173064089000"},
        {u"[x] [[M]] [M", u"[x] [3] [M"},
    };
    // [hh] and [h] run from 0 to 11, so noon is 00 and 0 with PM. Unknown or unclosed tags are
    // copied as they are, and in [[M]] only the inner tag is replaced.
    for (const auto& [format, text] : cases) {
        EXPECT_EQ(calendar.GetString(format), text);
    }
}

TEST(TimeUtil, WritesDurations) {
    const struct {
        std::int64_t time;
        Text text, digital, shortest;
    } cases[] = {
        {-5000, u"0秒", u"00:00:00", u"00"},
        {5000, u"5秒", u"00:00:05", u"05"},
        {65'000, u"1分と5秒", u"00:01:05", u"1:05"},
        {kHour, u"1時間", u"01:00:00", u"1:00:00"},
        {3 * kHour + 300'000, u"3時間と5分", u"03:05:00", u"3:05:00"},
        {kDay + kHour + 61'000, u"1日と1時間", u"1d 01:01:01", u"1d 01:01:01"},
    };
    // Negative times count as 0. The text names at most two units, so the minute and second after
    // 1日と1時間 are dropped. The shortest form leaves out leading zero units, but writes the clock in
    // full once there are days.
    for (const auto& [time, text, digital, shortest] : cases) {
        EXPECT_EQ(TimeUtil::GetTimeText(time), text);
        EXPECT_EQ(TimeUtil::GetTimeText(time, true), digital);
        EXPECT_EQ(TimeUtil::GetTimeDigital(time, false, false), shortest);
    }
    // The first flag forces the hours to be shown, the second only the minutes.
    EXPECT_EQ(TimeUtil::GetTimeDigital(5000, true, false), u"0:00:05");
    EXPECT_EQ(TimeUtil::GetTimeDigital(5000, false, true), u"0:05");
}

TEST(TimeUtil, RoundsTheLastUnitUp) {
    const struct {
        std::int64_t time;
        bool useDay;
        int unitMax;
        bool fig;
        Text text;
    } cases[] = {
        {2 * kDay - 30'000, true, 2, false, u"2日"},    {kDay - 30'000, true, 2, false, u"24時間"},
        {kHour - 20'000, true, 1, false, u"1時間"},     {0, true, 2, false, u"0秒"},
        {kHour + 300'000, true, 2, true, u"1時間05分"}, {2 * kDay + kHour, false, 2, false, u"49時間"},
        {kHour + 5000, true, 4, false, u"1時間5秒"},
    };
    // 1 day 23:59:30 in two units rounds up to 2日, and 59:40 in one unit to 1時間, but 23:59:30
    // gives 24時間 and not a day. Units that are zero are skipped, as the minutes in 1時間5秒. With fig
    // set, the second unit is filled to two places with the given character.
    for (const auto& [time, useDay, unitMax, fig, text] : cases) {
        EXPECT_EQ(TimeUtil::GetTimeTextUnit(time, useDay, unitMax, fig, u'0'), text);
    }
}

TEST(TimeUtil, FindsTheInstantOfALocalDate) {
    // No zone is passed, so the date is local time nine hours ahead of UTC: 05:00 is 20:00 UTC on
    // the day before.
    EXPECT_EQ(TimeUtil::GetCalendarTime(2024, 2, 1, 5, 0, 0, 7), 1706731200007);
    EXPECT_EQ(TimeUtil::GetCalendarTime(2023, 2, 30, 0, 0, 0, 0),
              TimeUtil::GetCalendarTime(2023, 3, 2, 0, 0, 0, 0));
}

TEST(TimeElements, CarryPartsOutOfRange) {
    // Carried from the smallest part up: 1001 ms is 1 s and 1 ms, 61 minutes are 1 hour and 1
    // minute, and 26 hours are a day and 2 hours.
    const TimeElements parts(1, 25, 61, 0, 1001);
    EXPECT_EQ(parts.Days(), 2);
    EXPECT_EQ(parts.Hour(), 2);
    EXPECT_EQ(parts.Minute(), 1);
    EXPECT_EQ(parts.Second(), 1);
    EXPECT_EQ(parts.Milisecond(), 1);
    EXPECT_EQ(parts.GetTime(), 2 * kDay + 2 * kHour + 61'001);
    // The constructor keeps the sign and cuts towards zero, while GetTimeElements turns a negative
    // time into 0.
    EXPECT_EQ(TimeElements(-1500).Second(), -1);
    EXPECT_EQ(TimeUtil::GetTimeElements(-1500).GetTime(), 0);
}

TEST(Calendar, RollsOverAndFindsWeekdays) {
    const auto expectDate = [](const Calendar& date, int year, int month, int day) {
        EXPECT_EQ(date.Year(), year);
        EXPECT_EQ(date.Month(), month);
        EXPECT_EQ(date.Day(), day);
    };
    Calendar date(2023, 13, 31, 5);
    expectDate(date, 2024, 1, 31);
    // Weekdays count from Sunday as 0, and January 31, 2024 is a Wednesday.
    EXPECT_EQ(date.DeyOfWeek(), 3);
    date.SetDeyOfWeek(3);
    expectDate(date, 2024, 1, 31);
    // It moves forward to the next such weekday, here over six days and the end of the month, and
    // not back to January 30. The same weekday moves nothing.
    date.SetDeyOfWeek(2);
    expectDate(date, 2024, 2, 6);
    EXPECT_EQ(date.GetTime(), TimeUtil::GetCalendarTime(2024, 2, 6, 5, 0, 0, 0));
    expectDate(TimeUtil::GetCalendar(1706731200000), 2024, 2, 1);
}

TEST(JThread, RunsOnceAndCanBeInterrupted) {
    std::atomic<bool> interrupted = false;
    const JThread thread([&] {
        try {
            JThread::Sleep(600'000);
        } catch (const InterruptedException&) {
            interrupted = true;
        }
    });
    thread.Start();
    EXPECT_THROW(thread.Start(), port::InvalidOperationException);
    EXPECT_FALSE(JThread::IsCurrentThread(thread));
    // Nothing waits for the sleep to begin, so an interrupt that comes first must still end the
    // later Sleep.
    thread.Interrupt();
    thread.Join();
    EXPECT_TRUE(interrupted);

    EXPECT_EQ(JThread::CurrentThread(), JThread::CurrentThread());
    EXPECT_FALSE(JThread::IsCurrentThread(JThread()));
    JThread().Start();
}

TEST(JThread, StopsWithItsApplicationAndRunsInTheNext) {
    const auto sleep = [](std::atomic<bool>& passed) {
        // The parameter is itself a reference, so the thread's body refers to the caller's flag,
        // which is still there after this lambda has returned.
        return JThread([&] {
            JThread::Sleep(1);
            passed = true;
        });
    };
    std::atomic<bool> late = false, next = false;
    const JThread old([] { JThread::Sleep(600'000); }), tooLate = sleep(late), anew = sleep(next);
    old.Start();
    EXPECT_TRUE(JThread::StopAll(10'000));
    EXPECT_TRUE(JThread::IsStopping());
    // A thread started while everything is stopping must not get past its Sleep, so late stays
    // false. AllowAll lifts this for the next one.
    tooLate.Start();
    tooLate.Join();
    JThread::AllowAll();
    anew.Start();
    anew.Join();
    EXPECT_FALSE(late);
    EXPECT_TRUE(next);
}

TEST(ClockTime, FollowsTheServer) {
    std::atomic<int> calls = 0;
    ClockTime::SetServer([&] {
        ++calls;
        throw port::IOException(u"404 not found");
    });
    // The server is not asked before a time has been set. Until then the clock follows the
    // system's.
    ClockTime::UpdateServerTime();
    EXPECT_EQ(calls, 0);
    EXPECT_NEAR(static_cast<double>(ClockTime::GetTime()), static_cast<double>(JSystem::CurrentTimeMillis()),
                60'000);

    ClockTime::SetTime(1000 * kDay);
    EXPECT_GE(ClockTime::GetTime(), 1000 * kDay);
    EXPECT_LT(ClockTime::GetTime(), 1001 * kDay);
    ClockTime::UpdateServerTime();
    // The question may run on another thread, so wait until it has been put before counting.
    while (calls == 0) {
        JThread::Yield();
    }
    // The pauses give the failure time to be noted. After it, further updates must not ask again.
    for (int i = 0; i < 20; ++i) {
        JThread::Sleep(1);
        ClockTime::UpdateServerTime();
    }
    EXPECT_EQ(calls, 1) << "it knows no such question";
    // The server function refers to the local counter, so it must be removed before the test ends.
    ClockTime::SetServer(nullptr);
}

TEST(Calendar, CarriesAPartThatIsSetAndKeepsTheOthers) {
    TimeElements time(1, 1, 1, 1, 1);
    // Hour 25 replaces the 1 and carries: one day and 25 hours are two days and one hour.
    time.SetHour(25);
    EXPECT_EQ(time.GetTime(), TimeElements(2, 1, 1, 1, 1).GetTime());

    Calendar date(2024, 1, 5, 7);
    // January 32 becomes Thursday, February 1, and the hour stays.
    date.SetDay(32);
    EXPECT_EQ(std::tuple(date.Month(), date.Day(), date.Hour(), date.DeyOfWeek()), std::tuple(2, 1, 7, 4));

    JCalendar instant(42'000, JTimeZone());
    // Set without seconds leaves those of the former instant, 42 of them.
    instant.Set(2024, 0, 5, 7, 30);
    EXPECT_EQ(instant.Get(JCalendar::SECOND), 42);
}

}  // namespace
