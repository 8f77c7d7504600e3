#pragma once

#include "base/port/Core.h"
#include "base/port/JRandom.h"

#include <cstdint>
#include <functional>
#include <vector>

/// Sorts and searches on every list with size() and []. A compare function returns a number below 0 when the
/// first comes first, 0 when both are equal; a change function exchanges two positions in place of the sort.
/// Ties decide what is drawn on top: the two sorts keep the order of equals as described.
namespace tarvex::ArrayUtil {

template <class T>
concept Comparison = !std::is_integral_v<T>;

/// What compares lists without a compare function; a null text comes first.
struct NaturalOrder {
    template <class T>
    std::int64_t operator()(const T& a, const T& b) const {
        return a < b ? -1 : b < a ? 1 : 0;
    }
};

struct Exchange {};  // the sort exchanges the elements itself

template <class List, class Change>
void ExchangeAt(List& list, int a, int b, Change& change) {
    using std::swap;
    if constexpr (std::is_same_v<Change, Exchange>)
        swap(list[static_cast<std::size_t>(a)], list[static_cast<std::size_t>(b)]);
    else
        change(a, b);
}

/// The length of a range, -1 meaning up to the end. Throws when it leaves the list.
template <class List>
int RangeLength(const List& list, int index, int length) {
    const auto size = static_cast<int>(std::size(list));
    if (length == -1) length = size - index;
    if (length > 0 && (index < 0 || length > size - index))
        throw port::ArgumentOutOfRangeException(Concat(u"range ", index, u"+", length, u" of ", size));
    return length;
}

/// Stable, by exchanging neighbours: for short lists.
template <class List, class Compare = NaturalOrder, class Change = Exchange>
void Sort(List& list, int index, int length, Compare compare = {}, Change change = {}) {
    const int last = index + RangeLength(list, index, length) - 1;
    for (; index < last; ++index) {
        for (int b = last; b > index; --b) {
            if (compare(list[static_cast<std::size_t>(b - 1)], list[static_cast<std::size_t>(b)]) > 0)
                ExchangeAt(list, b - 1, b, change);
        }
    }
}
template <class List, Comparison Compare = NaturalOrder, class Change = Exchange>
void Sort(List& list, Compare compare = {}, Change change = {}) {
    Sort(list, 0, -1, compare, change);
}

/// Not stable, but always the same for the same list.
template <class List, class Compare = NaturalOrder, class Change = Exchange>
void QuickSort(List& list, int index, int length, Compare compare = {}, Change change = {}) {
    length = RangeLength(list, index, length);
    if (length <= 0) return;
    const auto at = [&list](int i) -> decltype(auto) { return list[static_cast<std::size_t>(i)]; };
    std::vector<std::pair<int, int>> ranges{{index, index + length - 1}};
    while (!ranges.empty()) {
        const auto [left, right] = ranges.back();
        ranges.pop_back();

        // The pivot is the larger of the first two distinct elements, so that both parts have some.
        int other = left + 1;
        std::int64_t order = 0;
        while (other <= right && (order = compare(at(left), at(other))) == 0) {
            ++other;
        }
        if (other > right) continue;
        const auto pivot = at(order < 0 ? other : left);

        int l = left;
        int r = right;
        while (l <= r) {
            while (l <= right && compare(at(l), pivot) < 0) {
                ++l;
            }
            while (r >= left && compare(at(r), pivot) >= 0) {
                --r;
            }
            if (r < l) break;
            ExchangeAt(list, l++, r--, change);
        }
        // An inconsistent compare function must not keep a range from shrinking.
        if (l <= left || l > right) continue;
        ranges.emplace_back(l, right);
        ranges.emplace_back(left, l - 1);
    }
}
template <class List, Comparison Compare = NaturalOrder, class Change = Exchange>
void QuickSort(List& list, Compare compare = {}, Change change = {}) {
    QuickSort(list, 0, -1, compare, change);
}

/// The first position whose element matches, or -1.
template <class List, class Match>
int SearchIf(const List& list, Match match) {
    int index = 0;
    for (const auto& element : list) {
        if (match(element)) return index;
        ++index;
    }
    return -1;
}
/// The same inside a range. `compare` tells by true that an element and the key are equal, or by 0 if it
/// gives a number.
template <class List, class Key, class Compare = std::equal_to<>>
int Search(const List& list, const Key& key, int index, int length, Compare compare = {}) {
    for (const int end = index + RangeLength(list, index, length); index < end; ++index) {
        const auto answer = compare(list[static_cast<std::size_t>(index)], key);
        if (std::is_same_v<decltype(answer), const bool> ? answer != 0 : answer == 0) return index;
    }
    return -1;
}
template <class List, class Key, Comparison Compare = std::equal_to<>>
int Search(const List& list, const Key& key, Compare compare = {}) {
    return Search(list, key, 0, -1, compare);
}

template <class List>
void Change(List& list, int index1, int index2) {
    std::ranges::swap(port::At(list, index1), port::At(list, index2));
}

/// Sets every element.
template <class List, class Value>
void Init(List& list, const Value& value) {
    for (auto&& element : list)
        element = value;
}
template <class List>
List Copy(const List& list) {
    return list;
}

// These four give a new list and throw ArgumentOutOfRangeException for what leaves the old one.

/// Cut, or filled up with zeros and nulls.
template <class T>
std::vector<T> Expand(std::vector<T> list, int newLength) {
    if (newLength < 0) throw port::ArgumentOutOfRangeException(Concat(u"size ", newLength));
    list.resize(static_cast<std::size_t>(newLength));
    return list;
}
template <class T>
std::vector<T> Add(std::vector<T> list, std::type_identity_t<T> item) {
    list.push_back(std::move(item));
    return list;
}
template <class T>
std::vector<T> Insert(std::vector<T> list, int index, std::type_identity_t<T> item) {
    if (index != std::ssize(list)) RangeLength(list, index, 1);
    list.insert(list.begin() + index, std::move(item));
    return list;
}
template <class T>
std::vector<T> Remove(std::vector<T> list, int index) {
    RangeLength(list, index, 1);
    list.erase(list.begin() + index);
    return list;
}

/// Each position is exchanged with one drawn from the whole list.
template <class List>
void Shuffle(List& list) {
    JRandom random;
    Exchange exchange;
    const auto size = static_cast<int>(std::size(list));
    for (int i = 0; i < size; ++i) {
        ExchangeAt(list, i, random.NextInt(size), exchange);
    }
}

/// A list of lists…: `MakeArray<int>(2, 3)` is 2 rows of 3 zeros.
template <class T>
T MakeArray() {
    return {};
}
template <class T, class... Counts>
auto MakeArray(int count, Counts... counts) {
    if (count < 0) throw port::ArgumentOutOfRangeException(Concat(u"size ", count));
    return std::vector(static_cast<std::size_t>(count), MakeArray<T>(counts...));
}

}  // namespace tarvex::ArrayUtil
