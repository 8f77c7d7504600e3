/*
 * Checks the offsets that device::UtcOffset gives for zone names, then the virtual clock. Once
 * UseVirtual() has set a start, Advance() moves ticks, wall time and local time together. Sleep()
 * on the test's own thread moves the clock itself, while a worker's sleep ends as another thread
 * advances the time. The mode is shared, so the test goes back to the real clock at its end.
 */
#include "host/Clock.h"

#include "host/Device.h"

#include <gtest/gtest.h>

#include <thread>

namespace host {
namespace {

TEST(Device, KnowsTheStandardOffsetOfZones) {
    // Offsets are in milliseconds: 5 h 45 min for Kathmandu is 20700000. Names are case-sensitive,
    // and an unknown one gives 0, just as Dublin does.
    constexpr std::pair<const char*, int> kCases[] = {
        {"Asia/Tokyo", 32400000},
        {"JST", 32400000},
        {"Europe/Dublin", 0},
        {"America/Caracas", -16200000},
        {"Asia/Kathmandu", 20700000},
        {"Pacific/Apia", 46800000},
        {"Etc/GMT+12", -43200000},
        {"NZ-CHAT", 45900000},
        {"Mideast/Riyadh87", 11220000},
        {"America/Santiago", -14400000},
        {"SystemV/YST9YDT", -32400000},
        {"asia/tokyo", 0},
        {"", 0},
    };
    for (const auto& [zone, offset] : kCases)
        EXPECT_EQ(device::UtcOffset(zone), offset) << zone;
    EXPECT_EQ(device::ZoneCount(), 623u);
}

TEST(Clock, TheVirtualOneMovesOnlyWhenTold) {
    const std::int64_t start = 951782400'000 - 9 * 3600'000 + 5;  // 2000-02-29 00:00 in Tokyo
    clock::UseVirtual(start);
    EXPECT_EQ(clock::NowMs(), start);
    const std::int64_t ticks = clock::Ticks();
    clock::Advance(clock::kTicksPerSecond / 60);
    EXPECT_EQ(clock::Ticks(), ticks + clock::kTicksPerSecond / 60);
    // A sixtieth of a second is 16.67 ms, cut to 16; with the 5 ms of the start, local.ms becomes
    // 21.
    EXPECT_EQ(clock::NowMs(), start + 16);
    const clock::LocalTime local = clock::Local();
    EXPECT_EQ(local.month * 100 + local.day, 229);
    EXPECT_EQ(local.hour * 100 + local.minute, 0);
    EXPECT_EQ(local.weekday, 2);
    EXPECT_EQ(local.ms, 21);

    EXPECT_TRUE(clock::Sleep(3600'000));
    EXPECT_EQ(clock::NowMs(), start + 16 + 3600'000);

    // A worker's hour passes with the clock's.
    std::jthread worker([] { EXPECT_TRUE(clock::Sleep(3600'000)); });
    // About eleven and a half days, and joined before any thread advances the clock, so only the
    // stop request can end it.
    std::jthread stopped([](std::stop_token stop) { EXPECT_FALSE(clock::Sleep(1'000'000'000, stop)); });
    stopped.request_stop();
    stopped.join();
    // It may not have begun to sleep yet.
    std::jthread time([](std::stop_token stop) {
        while (!stop.stop_requested()) {
            // Six of these steps make up the worker's hour.
            clock::Advance(clock::kTicksPerSecond * 600);
            std::this_thread::yield();
        }
    });
    worker.join();
    time.request_stop();
    // Joined before UseReal(), so that no late Advance() meets the real clock.
    time.join();
    clock::UseReal();
}

}  // namespace
}  // namespace host
