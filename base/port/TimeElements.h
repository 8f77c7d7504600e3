#pragma once

#include <cstdint>

namespace tarvex {

/// A duration in parts. Parts out of range carry: 25 hours are a day and an hour. A negative duration has
/// negative parts.
struct TimeElements {
    std::int64_t Days;
    int Hour, Minute, Second, Milisecond;

    constexpr explicit TimeElements(std::int64_t millis = 0) noexcept
        : Days(millis / 86'400'000),
          Hour(static_cast<int>(millis / 3'600'000 % 24)),
          Minute(static_cast<int>(millis / 60'000 % 60)),
          Second(static_cast<int>(millis / 1000 % 60)),
          Milisecond(static_cast<int>(millis % 1000)) {}
    constexpr TimeElements(std::int64_t days, std::int64_t hour, std::int64_t minute, std::int64_t second,
                           std::int64_t milisecond) noexcept
        : TimeElements((((days * 24 + hour) * 60 + minute) * 60 + second) * 1000 + milisecond) {}

    constexpr std::int64_t GetTime() const noexcept {
        return (((Days * 24 + Hour) * 60 + Minute) * 60 + Second) * 1000 + Milisecond;
    }
};

}  // namespace tarvex
