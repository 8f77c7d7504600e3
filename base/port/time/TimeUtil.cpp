/*
 * Supplies the game's clock and zone, and turns durations into text and local dates into instants.
 * The clock is ClockTime plus TimeOffset, while calendar fields are read and set in the zone kept
 * in timezone_. Text with a limited number of units takes three steps: whole seconds are split
 * into units, the small ones are dropped with rounding, and what remains is translated.
 */
#include "base/port/time/TimeUtil.h"

#include "base/port/strings/Localisation.h"
#include "base/port/strings/StringUtil.h"
#include "base/port/time/ClockTime.h"
#include "host/Clock.h"

#include <algorithm>

namespace tarvex {
namespace {

// Null until TimeZone first looks up the device's zone, and again after a null one is set.
JTimeZone timezone_;

Text Pad2(std::int64_t value) {
    return StringUtil::Format(value, 2, u'0');
}

Text Translated(const Text& text, std::int64_t number) {
    return GetLocalisation().LT(text, ToText(number));
}

/// The first unit, and the second one when there is any of it.
Text TwoUnits(const Text& first, std::int64_t count, const Text& second, int rest) {
    const Text text = Translated(first, count);
    return rest > 0 ? text + Translated(second, rest) : text;
}

/// Days, hours, minutes or seconds of a duration.
struct TimeUnit {
    Text text;
    std::int64_t seconds;  // of one
    std::int64_t count = 0;
    bool hasRest = false;  // the smaller units aren't all 0
};
using TimeUnits = std::vector<TimeUnit>;

// Without days the hours take everything: 90'061 seconds give 25 hours, 1 minute and 1 second
// instead of one of each unit.
TimeUnits SplitIntoUnits(std::int64_t seconds, bool useDay) {
    TimeUnits units{{u"<0>日", 86'400}, {u"<0>時間", 3600}, {u"<0>分", 60}, {u"<0>秒", 1}};
    if (!useDay) units.erase(units.begin());
    for (TimeUnit& unit : units) {
        unit.count = seconds / unit.seconds;
        seconds %= unit.seconds;
        unit.hasRest = seconds > 0;
    }
    return units;
}

/// Leaves `most` units from the first that isn't 0, and rounds the last of them up. That may fill the unit
/// before it; the carry goes no further.
void KeepUnits(TimeUnits& units, int most) {
    const auto isCounted = [](const TimeUnit& unit) { return unit.count > 0; };
    // Found anew each round, since a carry can make an earlier unit the first that counts. When
    // all are 0 the result lies past the end, and nothing is removed.
    const auto kept = [&] { return std::ranges::find_if(units, isCounted) - units.begin() + most; };
    while (kept() < std::ssize(units)) {
        units.erase(units.begin() + kept(), units.end());
        TimeUnit& last = units.back();
        if (!last.hasRest) return;
        ++last.count;
        if (units.size() == 1) return;
        TimeUnit& larger = units[units.size() - 2];
        // With one unit to keep, 3'599 seconds are 59 minutes and a rest, rounded up to 60; that
        // fills an hour, so the next round keeps just 1 hour.
        if (last.count * last.seconds < larger.seconds) return;
        last.count = 0;
        ++larger.count;
        // The carry has used up the rest; left true, it would round the larger unit up once more.
        larger.hasRest = false;
    }
}

}  // namespace

JTimeZone TimeUtil::TimeZone() {
    if (!timezone_) timezone_ = JTimeZone::GetDefault();
    return timezone_;
}

void TimeUtil::SetTimeZone(const JTimeZone& zone) {
    timezone_ = zone;
}

std::int64_t TimeUtil::GetTimeMillis() {
    return ClockTime::GetTime() + TimeOffset;
}

float TimeUtil::GetTimeMillisF() {
    // The first call fixes the start. Subtracting whole ticks first spends the float's precision
    // on the span alone.
    static const std::int64_t start = host::clock::Ticks();
    return static_cast<float>(host::clock::Ticks() - start) * 1000 /
           static_cast<float>(host::clock::kTicksPerSecond);
}

TimeElements TimeUtil::GetTimeElements(std::int64_t time) {
    return TimeElements(std::max<std::int64_t>(time, 0));
}

Text TimeUtil::GetTimeText(std::int64_t time, bool digital) {
    const TimeElements t = GetTimeElements(time);
    if (digital) {
        const Text clock = Concat(Pad2(t.Hour()), u":", Pad2(t.Minute()), u":", Pad2(t.Second()));
        return t.Days() > 0 ? Concat(t.Days(), u"d ", clock) : clock;
    }
    // Smaller units are cut, not rounded: 3 hours and 59 seconds give "3時間".
    if (t.Days() > 0) return TwoUnits(u"<0>日", t.Days(), u"と<0>時間", t.Hour());
    if (t.Hour() > 0) return TwoUnits(u"<0>時間", t.Hour(), u"と<0>分", t.Minute());
    if (t.Minute() > 0) return TwoUnits(u"<0>分", t.Minute(), u"と<0>秒", t.Second());
    return Translated(u"<0>秒", t.Second());
}

Text TimeUtil::GetTimeDigital(std::int64_t time, bool hour, bool minute) {
    const TimeElements t = GetTimeElements(time);
    if (t.Days() > 0) return GetTimeText(time, true);
    // Forcing the hour shows the minutes too: five seconds give "0:00:05".
    if (t.Hour() > 0 || hour) return Concat(t.Hour(), u":", Pad2(t.Minute()), u":", Pad2(t.Second()));
    if (t.Minute() > 0 || minute) return Concat(t.Minute(), u":", Pad2(t.Second()));
    return Pad2(t.Second());
}

Text TimeUtil::GetTimeTextUnit(std::int64_t time, bool useDay, int unitMax, bool fig, char16_t fill) {
    TimeUnits units = SplitIntoUnits(std::max<std::int64_t>(time, 0) / 1000, useDay);
    KeepUnits(units, std::max(unitMax, 1));
    TextBuilder text;
    for (const TimeUnit& unit : units) {
        const bool follows = text.Length() > 0, filled = follows && fig;
        // A unit of 0 shows only as a filled one after a larger unit, or as the seconds when
        // nothing came before them.
        if (unit.count == 0 && !filled && (follows || unit.seconds > 1)) continue;
        if (follows && !GetLocalisation().Japanese()) text.Add(u' ');
        text.Add(GetLocalisation().LT(unit.text, ToText(unit.count).PadLeft(filled ? 2 : 0, fill)));
    }
    return text.Build();
}

Calendar TimeUtil::GetCalendar(std::int64_t time) {
    return Calendar(JCalendar(std::max<std::int64_t>(time, 0), TimeZone()));
}

std::int64_t TimeUtil::GetCalendarTime(int year, int month, int day, int hour, int minute, int second,
                                       int ms) {
    // The present is only a starting point: the calls below overwrite every field from year to
    // millisecond.
    JCalendar calendar(GetTimeMillis(), TimeZone());
    calendar.Set(year, month - 1, day, hour, minute, second);
    calendar.Set(JCalendar::MILLISECOND, ms);
    return calendar.GetTimeInMillis();
}

}  // namespace tarvex
