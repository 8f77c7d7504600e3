#include "base/port/JRandom.h"

#include "base/port/JSystem.h"

#include <atomic>

namespace port {
namespace {

std::atomic<std::int64_t> runSeed_ = 0;
std::atomic<bool> isRunSeeded_ = false;

}  // namespace

JRandom::JRandom() : JRandom(isRunSeeded_ ? runSeed_++ : JSystem::CurrentTimeMillis()) {}

void JRandom::SetSeed(std::int64_t seed) {
    state_ = fix_ ? 0 : static_cast<std::uint32_t>(seed);
}

void JRandom::SeedRun(std::int64_t seed) {
    // Generators take one number after the other: those of neighbouring seeds must not be the same ones.
    runSeed_ = seed * 0x9E3779B1;
    isRunSeeded_ = true;
}

std::int32_t JRandom::NextInt() {
    std::int32_t value;
    do {  // SplitMix64
        std::uint64_t bits = state_ += 0x9E3779B97F4A7C15;
        bits = (bits ^ bits >> 30) * 0xBF58476D1CE4E5B9;
        bits = (bits ^ bits >> 27) * 0x94D049BB133111EB;
        value = static_cast<std::int32_t>((bits ^ bits >> 31) >> 33);
    } while (value == INT32_MAX);
    return value;
}

std::int32_t JRandom::NextInt(std::int32_t n) {
    return Remainder(NextInt(), n);
}

}  // namespace port
