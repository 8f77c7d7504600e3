/*
 * Reads and shifts calendar fields by adding the zone's fixed offset to the UTC instant and
 * splitting the sum into a day and a time of day. Set takes the distance from the field's present
 * value, moves the local time by it, checks the years and converts back to UTC. Months and years
 * go through ShiftMonths because their lengths vary; the other fields have fixed lengths.
 * GetString replaces bracketed tags with values read from the calendar.
 */
#include "base/port/time/JCalendar.h"

#include "base/port/JSystem.h"
#include "base/port/JavaPlugin.h"
#include "base/port/strings/StringUtil.h"

#include <chrono>

namespace port {
namespace {

using namespace std::chrono;

constexpr std::int64_t kMinute = 60'000;
constexpr std::int64_t kHour = 60 * kMinute;
constexpr std::int64_t kDay = 24 * kHour;

constexpr std::int64_t MillisOf(year_month_day date) {
    return sys_days(date).time_since_epoch().count() * kDay;
}
constexpr std::int64_t kFirst = MillisOf(1y / January / 1);
constexpr std::int64_t kEnd = MillisOf(10000y / January / 1);

void CheckRange(std::int64_t local) {
    if (local < kFirst || local >= kEnd)
        throw ArgumentOutOfRangeException(u"a date lies in the years 1 to 9999");
}

/// An instant of a zone, read as a plain date and time of day.
struct Local {
    explicit Local(std::int64_t millis) {
        CheckRange(millis);
        // Floors instead of truncating, so that instants before 1970 keep a time of day that isn't
        // negative: -1 gives 31 December 1969 and 86'399'999.
        days = sys_days(floor<std::chrono::days>(milliseconds(millis)));
        date = days;
        time = millis - days.time_since_epoch().count() * kDay;
    }

    sys_days days;
    year_month_day date;
    std::int64_t time;
};

/// The same day of another month, or that month's last one.
std::int64_t ShiftMonths(std::int64_t local, std::int64_t shift) {
    const Local from(local);
    const std::int64_t months = static_cast<int>(from.date.year()) * std::int64_t{12} +
                                (static_cast<unsigned>(from.date.month()) - 1) + shift;
    // Month 12 is January of the year 1, and 120'000 is January of the year 10000. kEnd lies
    // outside the range, so this call throws before the year is narrowed.
    if (months < 12 || months >= 120'000) CheckRange(kEnd);
    const year_month month = year(static_cast<int>(months / 12)) / std::chrono::month(months % 12 + 1);
    const day last = (month / std::chrono::last).day();
    return MillisOf(month / std::min(from.date.day(), last)) + from.time;
}

struct Tag {
    std::u16string_view name;
    int field;      // of JCalendar
    int width = 1;  // padded with zeros
    // 0 keeps the whole value; 100 turns 2005 into 5, which the width pads to "05"
    int modulo = 0;
    int offset = 0;
};
constexpr Tag kNumberTags[] = {
    {u"[YYYY]", JCalendar::YEAR, 4},       {u"[YY]", JCalendar::YEAR, 2, 100},
    {u"[MM]", JCalendar::MONTH, 2, 0, 1},  {u"[M]", JCalendar::MONTH, 1, 0, 1},
    {u"[DD]", JCalendar::DAY_OF_MONTH, 2}, {u"[D]", JCalendar::DAY_OF_MONTH},
    {u"[HH]", JCalendar::HOUR_OF_DAY, 2},  {u"[H]", JCalendar::HOUR_OF_DAY},
    {u"[hh]", JCalendar::HOUR, 2},         {u"[h]", JCalendar::HOUR},
    {u"[mm]", JCalendar::MINUTE, 2},       {u"[m]", JCalendar::MINUTE},
    {u"[ss]", JCalendar::SECOND, 2},       {u"[s]", JCalendar::SECOND},
    {u"[ms]", JCalendar::MILLISECOND, 3},
};

/// Null for what is no tag.
Text ValueOfTag(const JCalendar& calendar, std::u16string_view name) {
    for (const Tag& tag : kNumberTags) {
        if (tag.name != name) continue;
        const int value = calendar.Get(tag.field) + tag.offset;
        return tarvex::StringUtil::Format(tag.modulo ? value % tag.modulo : value, tag.width, u'0');
    }
    static const Text kEnglish[] = {u"Sun.", u"Mon.", u"Tue.", u"Wed.", u"Thu.", u"Fri.", u"Sat."};
    static const Text kJapanese[] = {u"日", u"月", u"火", u"水", u"木", u"金", u"土"};
    if (name == u"[ap]") return calendar.Get(JCalendar::AM_PM) == JCalendar::AM ? u"AM" : u"PM";
    if (name == u"[w]" || name == u"[we]") return kEnglish[calendar.Get(JCalendar::DAY_OF_WEEK) - 1];
    if (name == u"[wj]") return kJapanese[calendar.Get(JCalendar::DAY_OF_WEEK) - 1];
    if (name == u"[tz]" || name == u"[tzs]" || name == u"[tzd]") return calendar.GetTimeZone().GetID();
    if (name == u"[date]") return ToText(calendar.GetTimeInMillis());
    return nullptr;
}

}  // namespace

JTimeZone JTimeZone::GetTimeZone(const Text& id) {
    JTimeZone zone;
    zone.id_ = id;
    zone.utcOffset_ = JavaPlugin::GetInstance().GetUtcOffset(id);
    return zone;
}

JTimeZone JTimeZone::GetDefault() {
    return GetTimeZone(JavaPlugin::GetInstance().GetDefaultTimeZone());
}

JCalendar JCalendar::GetInstance(const JTimeZone& zone) {
    return JCalendar(JSystem::CurrentTimeMillis(), zone);
}

// Throws when the local time lies outside the years 1 to 9999, which the constructor,
// SetTimeInMillis and SetTimeZone don't check.
int JCalendar::Get(int field) const {
    const Local local(millis_ + zone_.UtcOffset());
    // Drops the smaller units by division and the larger ones by remainder: 07:08:09.010 is
    // 25'689'010, and its minute is 428 % 60 = 8.
    const auto part = [&local](std::int64_t unit, int count) {
        return static_cast<int>(local.time / unit % count);
    };
    switch (field) {
        case YEAR:
            return static_cast<int>(local.date.year());
        case MONTH:
            return static_cast<int>(static_cast<unsigned>(local.date.month())) - 1;
        case DAY_OF_MONTH:
            return static_cast<int>(static_cast<unsigned>(local.date.day()));
        case DAY_OF_YEAR:
            return static_cast<int>((local.days - sys_days(local.date.year() / January / 1)).count()) + 1;
        case DAY_OF_WEEK:
            return static_cast<int>(weekday(local.days).c_encoding()) + 1;
        case AM_PM:
            return part(12 * kHour, 2);
        case HOUR:
            return part(kHour, 12);
        case HOUR_OF_DAY:
            return part(kHour, 24);
        case MINUTE:
            return part(kMinute, 60);
        case SECOND:
            return part(1000, 60);
        case MILLISECOND:
            return part(1, 1000);
        default:
            throw NotSupportedException(Concat(u"calendar field ", field));
    }
}

void JCalendar::Set(int field, int value) {
    // Get rejects an unknown field here, so the default case below sees only the day fields.
    const std::int64_t shift = std::int64_t{value} - Get(field);
    std::int64_t local = millis_ + zone_.UtcOffset();
    switch (field) {
        case YEAR:
            local = ShiftMonths(local, shift * 12);
            break;
        case MONTH:
            local = ShiftMonths(local, shift);
            break;
        case AM_PM:
            local += shift * 12 * kHour;
            break;
        // The shift is relative to the field's own range: at 15:00 HOUR reads 3, so setting it to
        // 5 adds two hours and gives 17:00.
        case HOUR:
        case HOUR_OF_DAY:
            local += shift * kHour;
            break;
        case MINUTE:
            local += shift * kMinute;
            break;
        case SECOND:
            local += shift * 1000;
            break;
        case MILLISECOND:
            local += shift;
            break;
        default:
            local += shift * kDay;
            break;
    }
    // Checked before millis_ is written, so a refused value leaves the instant as it was.
    CheckRange(local);
    millis_ = local - zone_.UtcOffset();
}

// The day comes last, once the month is settled: 31 January 2024 set to (2024, 1, 31) is first cut
// to 29 February, then moves two days on to 2 March. A day set first could roll over in the old
// month.
void JCalendar::Set(int year, int month, int date) {
    Set(YEAR, year);
    Set(MONTH, month);
    Set(DAY_OF_MONTH, date);
}

void JCalendar::Set(int year, int month, int date, int hourOfDay, int minute) {
    Set(year, month, date);
    Set(HOUR_OF_DAY, hourOfDay);
    Set(MINUTE, minute);
}

void JCalendar::Set(int year, int month, int date, int hourOfDay, int minute, int second) {
    Set(year, month, date, hourOfDay, minute);
    Set(SECOND, second);
}

void JCalendar::Clear() {
    const std::int64_t start = kFirst + zone_.UtcOffset() - JTimeZone::GetDefault().UtcOffset();
    // With zone and device both at -5 hours, start is kFirst, whose local time falls before the
    // year 1; the lower bound adds the five hours that CheckRange needs.
    millis_ = std::max(start, kFirst - zone_.UtcOffset());  // its fields stay readable west of the device
}

Text JCalendar::GetString(const Text& format) const {
    TextBuilder text;
    for (int i = 0; i < format.Length(); ++i) {
        const int end = format[i] == u'[' ? format.IndexOf(u']', i) : -1;
        // What is no tag is copied one character at a time, so in March "[[MM]" gives "[03": the
        // first bracket starts no known tag, and the scan goes on at the second.
        const Text value = end < 0 ? nullptr : ValueOfTag(*this, format.Substring(i, end + 1));
        if (value) {
            text.Add(value);
            i = end;
        } else {
            text.Add(format[i]);
        }
    }
    return text.Build();
}

}  // namespace port
