#pragma once

#include <cstdint>
#include <functional>

/// The time that the system trusts: the device's clock until the server told its own, from then on the
/// server's, which runs on whatever the player does to the device's clock. From any thread.
namespace tarvex::ClockTime {

/// UTC, milliseconds since 1970.
std::int64_t GetTime();
void SetTime(std::int64_t time);

/// How to ask the server, on a worker; it calls SetTime or throws. An error whose message contains "404"
/// means that the server doesn't tell the time.
void SetServer(std::function<void()> connectTime);
/// Asks the server again, until it answers. Does nothing before the first SetTime and while it is being
/// asked.
void UpdateServerTime();
/// Ends that.
void Destroy();

}  // namespace tarvex::ClockTime
