#pragma once

#include "base/io/Codec.h"
#include "base/io/Sealed.h"
#include "base/io/StreamUtil.h"
#include "base/port/Core.h"
#include "base/port/InputStream.h"
#include "framework/map/Grid.h"

#include <cstdint>

namespace tarvex::framework {

/// What the map's files and saves say is believed only within these limits.
inline constexpr int kMaxMapSize = 4096;  // cells have 12 bits for each direction

/// A number from `from` to `to`; throws IllegalFileException for any other.
inline int Within(int value, int from, int to) {
    if (value < from || value > to)
        throw IllegalFileException(Concat(value, u" in place of ", from, u"..", to));
    return value;
}

/// One of the members from 0 to `last`.
template <class Enum>
Enum ReadEnum(InputStream& stream, Enum last) {
    return static_cast<Enum>(Within(StreamUtil::ReadInt(stream), 0, static_cast<int>(last)));
}

/// The length of a list that is always there. One that grows while it is read ends with the stream at the
/// latest; for one that is made first, say how many bytes each of its things takes at least.
inline int ReadLength(InputStream& stream, int leastBytes = 1) {
    return Within(ReadCount(stream, leastBytes), 0, stream.Available());
}

/// read() for each cell, row by row.
template <class T, class Read>
Grid<T> ReadGrid(InputStream& stream, int width, int height, int leastBytes, Read read) {
    Within(width, 0, kMaxMapSize);
    Within(height, 0, stream.Available() / leastBytes / std::max(width, 1));
    Grid<T> grid(width, height);
    for (auto& cell : grid)
        cell = read();
    return grid;
}

}  // namespace tarvex::framework
