/*
 * Maps a number linearly from one range onto another, with EndOfRange settling an empty first
 * range before the whole-number or float formula divides by its width.
 */
#include "game/shell/Util.h"

#include <limits>
#include <optional>

namespace game {
namespace {

/// The result where no calculation is needed.
template <class T>
std::optional<T> EndOfRange(T x, T c1min, T c1max, T c2min, T c2max, bool limit) noexcept {
    if (c1min == c1max) return c2min;
    if (!limit) return {};
    const bool rising = c1min < c1max;
    // A falling first range turns the comparisons round: with 10 to 0, x = 12 lies before the
    // start and gives c2min.
    if (rising ? x < c1min : x > c1min) return c2min;
    if (rising ? x > c1max : x < c1max) return c2max;
    return {};
}

template <class T>
T MapWhole(T x, T c1min, T c1max, T c2min, T c2max, bool limit) noexcept {
    if (const auto end = EndOfRange(x, c1min, c1max, c2min, c2max, limit)) return *end;
    __extension__ using Wide = __int128;
    // Multiplying before dividing keeps the fraction until the end, where it is cut off: 1 from
    // 0..3 onto 10..0 gives 10 - 3 = 7.
    const Wide mapped = c2min + (Wide{c2max} - c2min) * (Wide{x} - c1min) / (Wide{c1max} - c1min);
    // Without the limit the result can leave the range of T, so it is clamped before the cast.
    return static_cast<T>(
        std::clamp<Wide>(mapped, std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
}

}  // namespace

int Util::RateConvert(int x, int c1min, int c1max, int c2min, int c2max, bool limit) noexcept {
    return MapWhole(x, c1min, c1max, c2min, c2max, limit);
}

std::int64_t Util::RateConvert(std::int64_t x, std::int64_t c1min, std::int64_t c1max, std::int64_t c2min,
                               std::int64_t c2max, bool limit) noexcept {
    return MapWhole(x, c1min, c1max, c2min, c2max, limit);
}

float Util::RateConvert(float x, float c1min, float c1max, float c2min, float c2max, bool limit) noexcept {
    if (const auto end = EndOfRange(x, c1min, c1max, c2min, c2max, limit)) return *end;
    const float mapped = c2min + (c2max - c2min) * (x - c1min) / (c1max - c1min);
    // An end returned above skips this step; -0.5 worked out here comes back as -1.5.
    return mapped < 0 ? mapped - 1 : mapped;
}

}  // namespace game
