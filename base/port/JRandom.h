#pragma once

#include "base/port/Everywhere.h"

#include <cstdint>

namespace port {

/// The same seed gives the same sequence in every build.
class JRandom {
  public:
    /// Seeded by the clock, or from the run's own seed when there is one.
    JRandom();
    explicit JRandom(std::int64_t seed) { SetSeed(seed); }

    /// The low 32 bits count.
    void SetSeed(std::int64_t seed);

    /// From 0 up to, not including, 2147483647.
    std::int32_t NextInt();
    /// 0..n-1; throws DivideByZeroException for 0.
    std::int32_t NextInt(std::int32_t n);
    /// No larger than NextInt's.
    std::int64_t NextLong() { return NextInt(); }

    /// Makes what is seeded by the clock depend on this seed instead.
    static void SeedRun(std::int64_t seed);

    /// Every seed counts as 0, for the replay of a recorded game.
    static inline bool fix_ = false;

  private:
    std::uint64_t state_;
};

}  // namespace port

EVERYWHERE(using port::JRandom);
