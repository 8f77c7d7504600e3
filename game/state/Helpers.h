// Small things that the whole simulation and its screens keep needing.
#pragma once

#include "base/port/Config.h"
#include "base/port/Log.h"
#include "framework/map/TfMapChip.h"
#include "game/Prelude.h"

#include <algorithm>
#include <limits>
#include <vector>

namespace game {

/// One more; a counter starts again at 0 and never turns negative.
constexpr void Tick(int& counter) noexcept {
    counter = counter >= std::numeric_limits<int>::max() - 1 ? 0 : counter + 1;
}

template <class List, class T>
bool Contains(const List& list, const T& value) {
    return std::ranges::find(list, value) != std::end(list);
}

/// The records of a table that pass a test.
template <class Table, class Test>
auto RecordsOf(const Table& table, Test test) {
    std::vector<decltype(&*table.begin())> records;
    for (auto& record : table) {
        if (test(record)) records.push_back(&record);
    }
    return records;
}

/// A line of the developer's log. Its parts are worked out even while that is off: guard costly ones by
/// Config::PRINT.
template <class... Parts>
void Trace(const Parts&... parts) {
    if (Config::PRINT) Log::Info(Concat(parts...));
}

/// Where something is shown on a chip, by an offset for each rotation of what stands there.
inline Point PointOn(const TfMapChip& chip, const Point (&offsets)[4]) {
    const int rotation = chip.GetRotation();
    return Point(chip.X(), chip.Y()) + (rotation >= 0 && rotation < 4 ? offsets[rotation] : Point());
}

}  // namespace game
