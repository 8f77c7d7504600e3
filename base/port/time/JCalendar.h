#pragma once

#include "base/port/Core.h"
#include "base/port/Everywhere.h"

#include <compare>
#include <cstdint>

namespace port {

/// A zone with its standard offset from UTC; summer time is never applied. A null one has no id.
class JTimeZone {
  public:
    JTimeZone() = default;
    /// Null for a null id; an id that the device doesn't know counts as UTC.
    static JTimeZone GetTimeZone(const Text& id);
    static JTimeZone GetDefault();

    const Text& GetID() const noexcept { return id_; }
    std::int64_t UtcOffset() const noexcept { return utcOffset_; }  // in milliseconds
    explicit operator bool() const noexcept { return !id_.IsNull(); }

  private:
    Text id_;
    std::int64_t utcOffset_ = 0;
};

/// An instant and the zone in which its fields are read and set. Setting a field shifts the instant by the
/// difference, so values out of range roll over: 32 January is 1 February. Years 1 to 9999.
class JCalendar {
  public:
    enum Field {
        YEAR = 1,
        MONTH = 2,  // 0 = January
        DATE = 5,
        DAY_OF_MONTH = 5,
        DAY_OF_YEAR = 6,
        DAY_OF_WEEK = 7,  // 1 = Sunday
        AM_PM = 9,
        HOUR = 10,  // 0..11
        HOUR_OF_DAY = 11,
        MINUTE = 12,
        SECOND = 13,
        MILLISECOND = 14,
    };
    enum { SUNDAY = 1, MONDAY, TUESDAY, WEDNESDAY, THURSDAY, FRIDAY, SATURDAY };
    enum { JANUARY, FEBRUARY, MARCH, APRIL, MAY, JUNE, JULY, AUGUST, SEPTEMBER, OCTOBER, NOVEMBER, DECEMBER };
    enum { AM, PM };

    /// The current instant by the device's clock.
    static JCalendar GetInstance(const JTimeZone& zone = JTimeZone::GetDefault());
    JCalendar(std::int64_t millis, JTimeZone zone) : millis_(millis), zone_(std::move(zone)) {}

    /// These throw NotSupportedException for another field.
    int Get(int field) const;
    void Set(int field, int value);
    void Add(int field, int value) { Set(field, Get(field) + value); }
    void Set(int year, int month, int date);
    void Set(int year, int month, int date, int hourOfDay, int minute);
    void Set(int year, int month, int date, int hourOfDay, int minute, int second);
    /// Back to the start of the year 1.
    void Clear();

    /// Milliseconds since 1970 UTC.
    std::int64_t GetTimeInMillis() const noexcept { return millis_; }
    void SetTimeInMillis(std::int64_t millis) noexcept { millis_ = millis; }
    const JTimeZone& GetTimeZone() const noexcept { return zone_; }
    void SetTimeZone(JTimeZone zone) noexcept { zone_ = std::move(zone); }

    bool After(const JCalendar& when) const noexcept { return millis_ > when.millis_; }
    bool Before(const JCalendar& when) const noexcept { return millis_ < when.millis_; }
    friend bool operator==(const JCalendar& a, const JCalendar& b) noexcept { return a.millis_ == b.millis_; }

    /// "[YYYY]/[MM]/[DD] [HH]:[mm]([wj])" gives "2024/03/05 07:08(火)".
    Text GetString(const Text& format) const;

  private:
    std::int64_t millis_;
    JTimeZone zone_;
};

}  // namespace port

EVERYWHERE(using port::JTimeZone);
EVERYWHERE(using port::JCalendar);
