#pragma once

#include <cstdint>
#include <stop_token>

/// Time. A headless run has a virtual clock that only the frame loop and sleeping on the UI thread move, so
/// that the same run gives the same times.
namespace host::clock {

/// UTC, milliseconds since 1970. May jump back when the player sets the device's clock.
std::int64_t NowMs();
/// Milliseconds since the program started; never goes back. For intervals and animations.
std::int64_t MonotonicMs();
/// The same in nanoseconds.
std::int64_t Ticks();
inline constexpr std::int64_t kTicksPerSecond = 1'000'000'000;

struct LocalTime {
    int year, month, day;  // month 1..12
    int hour, minute, second, ms;
    int weekday;  // 0 = Sunday
};
/// The wall clock in the device's zone.
LocalTime Local();

/// Sleeps; false when it was woken by the stop token before the time was over. On the UI thread of a headless
/// run it moves the clock instead; other threads of such a run wait until the clock got there, at most the
/// real time.
bool Sleep(std::int64_t ms, std::stop_token stop = {});

/// Switches to the virtual clock, which starts at `startMs` (UTC). The calling thread is the UI thread.
void UseVirtual(std::int64_t startMs);
void UseReal();
bool IsVirtual();
/// Moves the virtual clock; without one it does nothing.
void Advance(std::int64_t ticks);

}  // namespace host::clock
