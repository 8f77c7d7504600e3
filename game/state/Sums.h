// Money and counters stay at the ends of their range instead of wrapping.
#pragma once

#include "base/port/Numbers.h"

#include <algorithm>
#include <cstdint>
#include <limits>
#include <type_traits>

namespace game {

constexpr int SaturatedInt(std::int64_t value) noexcept {
    return static_cast<int>(
        std::clamp<std::int64_t>(value, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

template <std::signed_integral T>
constexpr void Accumulate(T& total, std::type_identity_t<T> amount) noexcept {
    total = port::SaturatingAdd(total, amount);
}

/// fn(i) for one index, or for -1 for all below `count`.
template <class Fn>
void ForOneOrAll(int index, int count, Fn fn) {
    for (int i = 0; i < count; i++) {
        if (index == -1 || index == i) fn(i);
    }
}

/// value(i) of one index, or for -1 the sum over all below `count`. Throws for any other index.
template <class Value>
std::int64_t SumOver(int index, int count, Value value) {
    if (index < -1 || index >= count)
        throw port::IndexOutOfRangeException(port::Concat(index, u" of ", count));
    if (index != -1) return value(index);
    std::int64_t sum = 0;
    for (int i = 0; i < count; i++)
        Accumulate(sum, value(i));
    return sum;
}

/// The same over the entries of a list.
template <class List>
std::int64_t SumOf(const List& list, int index = -1) {
    return SumOver(index, static_cast<int>(std::size(list)), [&](int i) { return list[i]; });
}

}  // namespace game
