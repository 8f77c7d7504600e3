#pragma once

#include "framework/widgets/TfUtil.h"
#include "game/Prelude.h"

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <iterator>
#include <utility>

namespace game {

/// The game's chance and arithmetic. All chance is drawn from the framework's one sequence.
class Util : public TfUtil {
  public:
    /// 0 to n - 1; 0 when there is nothing to choose from.
    static int Random(int n) { return n > 0 ? TfUtil::Random(n) : 0; }
    static std::int64_t Random(std::int64_t n) { return n > 0 ? TfUtil::Random(n) : 0; }
    static bool Hits(int percent) { return Random(100) < percent; }

    /// Maps x from the first range onto the second; an empty first range gives c2min. With the limit, what
    /// lies beyond an end gives that end.
    static int RateConvert(int x, int c1min, int c1max, int c2min, int c2max, bool limit) noexcept;
    static std::int64_t RateConvert(std::int64_t x, std::int64_t c1min, std::int64_t c1max,
                                    std::int64_t c2min, std::int64_t c2max, bool limit) noexcept;
    /// A negative result is lowered by 1.
    static float RateConvert(float x, float c1min, float c1max, float c2min, float c2max,
                             bool limit) noexcept;

    /// Speed and acceleration of a move that comes to rest after `distance` in t frames.
    static float SetVStop(float distance, int t) noexcept { return 2 * distance / static_cast<float>(t - 1); }
    static float SetAStop(float distance, int t) noexcept {
        return -2 * distance / static_cast<float>(t * (t - 1));
    }
};

namespace Lib {

template <class A, class B>
constexpr std::common_type_t<A, B> Max(A a, B b) noexcept {
    return std::max<std::common_type_t<A, B>>(a, b);
}
template <class A, class B>
constexpr std::common_type_t<A, B> Min(A a, B b) noexcept {
    return std::min<std::common_type_t<A, B>>(a, b);
}
template <class List>
constexpr bool CheckLength(const List& list, std::int64_t index) noexcept {
    return index >= 0 && index < std::ssize(list);
}

}  // namespace Lib

namespace MyExtensions {

template <class List>
void Shuffle(List& list) {
    for (int n = static_cast<int>(std::ssize(list)); n > 1; --n)
        std::iter_swap(std::begin(list) + Util::Random(n), std::begin(list) + (n - 1));
}

}  // namespace MyExtensions

namespace IListExtension {

/// Any of its elements. Throws for an empty list.
template <class List>
auto Random(const List& source) {
    if (std::empty(source)) throw port::ArgumentException(u"source length is 0.");
    return std::begin(source)[Util::Random(static_cast<int>(std::ssize(source)))];
}

/// -1 when it isn't there.
template <class List, class T>
int IndexOf(const List& list, const T& value) {
    const auto found = std::ranges::find(list, value);
    return found == std::end(list) ? -1 : static_cast<int>(found - std::begin(list));
}

}  // namespace IListExtension

}  // namespace game
