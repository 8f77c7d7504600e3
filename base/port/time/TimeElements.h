/*
 * Holds a duration as a single count of milliseconds, from which the parts are computed by
 * division and remainder. Setters shift that count, so setting one part can change the larger ones
 * too, and carrying needs no step of its own.
 */
#pragma once

#include <cstdint>

namespace tarvex {

/// A duration in parts. Parts out of range carry: 25 hours are a day and an hour. A negative duration has
/// negative parts.
class TimeElements {
  public:
    constexpr explicit TimeElements(std::int64_t millis = 0) noexcept : millis_(millis) {}
    constexpr TimeElements(std::int64_t days, std::int64_t hour, std::int64_t minute, std::int64_t second,
                           std::int64_t milisecond) noexcept
        : millis_(days * kDay + hour * kHour + minute * kMinute + second * kSecond + milisecond) {}

    // Division truncates towards zero and a remainder takes the sign of the dividend, so -90'000
    // reads as -1 minute and -30 seconds.
    constexpr std::int64_t Days() const noexcept { return millis_ / kDay; }
    constexpr int Hour() const noexcept { return static_cast<int>(millis_ % kDay / kHour); }
    constexpr int Minute() const noexcept { return static_cast<int>(millis_ % kHour / kMinute); }
    constexpr int Second() const noexcept { return static_cast<int>(millis_ % kMinute / kSecond); }
    constexpr int Milisecond() const noexcept { return static_cast<int>(millis_ % kSecond); }

    // The setters add the difference from the present part: two hours after SetHour(25) are 25
    // hours, read as a day and an hour.
    constexpr void SetDays(std::int64_t value) noexcept { millis_ += (value - Days()) * kDay; }
    constexpr void SetHour(std::int64_t value) noexcept { millis_ += (value - Hour()) * kHour; }
    constexpr void SetMinute(std::int64_t value) noexcept { millis_ += (value - Minute()) * kMinute; }
    constexpr void SetSecond(std::int64_t value) noexcept { millis_ += (value - Second()) * kSecond; }
    constexpr void SetMilisecond(std::int64_t value) noexcept { millis_ += value - Milisecond(); }

    constexpr std::int64_t GetTime() const noexcept { return millis_; }

  private:
    static constexpr std::int64_t kSecond = 1000, kMinute = 60 * kSecond, kHour = 60 * kMinute;
    static constexpr std::int64_t kDay = 24 * kHour;

    std::int64_t millis_;
};

}  // namespace tarvex
