#include "base/port/time/TimeUtil.h"

#include "base/port/strings/Localisation.h"
#include "base/port/strings/StringUtil.h"
#include "base/port/time/ClockTime.h"
#include "host/Clock.h"

#include <algorithm>

namespace tarvex {
namespace {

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
    if (t.Days() > 0) return TwoUnits(u"<0>日", t.Days(), u"と<0>時間", t.Hour());
    if (t.Hour() > 0) return TwoUnits(u"<0>時間", t.Hour(), u"と<0>分", t.Minute());
    if (t.Minute() > 0) return TwoUnits(u"<0>分", t.Minute(), u"と<0>秒", t.Second());
    return Translated(u"<0>秒", t.Second());
}

Text TimeUtil::GetTimeDigital(std::int64_t time, bool hour, bool minute) {
    const TimeElements t = GetTimeElements(time);
    if (t.Days() > 0) return GetTimeText(time, true);
    if (t.Hour() > 0 || hour) return Concat(t.Hour(), u":", Pad2(t.Minute()), u":", Pad2(t.Second()));
    if (t.Minute() > 0 || minute) return Concat(t.Minute(), u":", Pad2(t.Second()));
    return Pad2(t.Second());
}

Text TimeUtil::GetTimeTextUnit(std::int64_t time, bool useDay, int unitMax, bool fig, char16_t fill) {
    static const Text kUnits[] = {u"<0>日", u"<0>時間", u"<0>分", u"<0>秒"};
    const std::int64_t seconds[] = {useDay ? 86'400 : 0, 3600, 60, 1};
    std::int64_t counts[4] = {};
    std::int64_t remaining[4] = {};  // at each unit, before its count is taken off
    std::int64_t rest = std::max<std::int64_t>(time, 0) / 1000;
    for (int i = useDay ? 0 : 1; i < 4; ++i) {
        remaining[i] = rest;
        counts[i] = rest / seconds[i];
        rest %= seconds[i];
    }

    // Rounding the last shown unit up may fill the unit before it, and then another one is the last.
    int last = 3;
    while (true) {
        const auto first =
            std::find_if(counts, counts + 4, [](std::int64_t count) { return count > 0; }) - counts;
        const std::int64_t shown = first + std::int64_t{unitMax} - 1;
        if (first == 4 || shown < 0 || shown > 3) break;
        last = static_cast<int>(shown);
        if (counts[last] * seconds[last] >= remaining[last]) break;
        ++counts[last];
        if (last > 0 && seconds[last - 1] > 0 && counts[last] * seconds[last] >= seconds[last - 1]) {
            ++counts[last - 1];
            counts[last] = remaining[last] = 0;
        }
    }

    TextBuilder text;
    int shown = 0;
    for (int i = 0; i <= last && shown < std::max(unitMax, 1); ++i) {
        const bool filled = shown > 0 && fig;
        if (counts[i] == 0 && !filled && !(shown == 0 && i == 3)) continue;
        if (shown++ > 0 && !GetLocalisation().Japanese()) text.Add(u' ');
        text.Add(GetLocalisation().LT(kUnits[i],
                                      filled ? StringUtil::Format(counts[i], 2, fill) : ToText(counts[i])));
    }
    return text.Build();
}

Calendar TimeUtil::GetCalendar(std::int64_t time) {
    return Calendar(JCalendar(std::max<std::int64_t>(time, 0), TimeZone()));
}

std::int64_t TimeUtil::GetCalendarTime(int year, int month, int day, int hour, int minute, int second,
                                       int ms) {
    JCalendar calendar(GetTimeMillis(), TimeZone());
    calendar.Set(year, month - 1, day, hour, minute, second);
    calendar.Set(JCalendar::MILLISECOND, ms);
    return calendar.GetTimeInMillis();
}

}  // namespace tarvex
