/*
 * Gives the array types names of their own over the generic Write and Read, and fits what was read
 * to the length that the caller expects.
 */
#include "game/data/SaveStream.h"

namespace game {

void SaveStream::WriteIntArray(OutputStream& stream, std::span<const int> array) {
    Write(stream, array);
}

void SaveStream::WriteIntArray2D(OutputStream& stream, const std::vector<std::vector<int>>& array) {
    Write(stream, array);
}

void SaveStream::WriteBooleanArray(OutputStream& stream, const std::vector<bool>& array) {
    Write(stream, array);
}

std::vector<int> SaveStream::ReadIntArray(InputStream& stream, int length) {
    std::vector<int> array;
    Read(stream, array);
    // Comes after the whole list is read. With 5 expected, 3 stored values gain two zeros, and 8
    // lose their last three while the stream still stands behind all 8.
    array.resize(length);
    return array;
}

std::vector<std::vector<int>> SaveStream::ReadIntArray2D(InputStream& stream, int length1, int length2) {
    std::vector<std::vector<int>> array;
    Read(stream, array);
    // Rows added here are empty until the loop below fills them with zeros.
    array.resize(length1);
    for (std::vector<int>& row : array)
        row.resize(length2);
    return array;
}

std::vector<bool> SaveStream::ReadBooleanArray(InputStream& stream, int length) {
    std::vector<bool> array;
    Read(stream, array);
    array.resize(length);
    return array;
}

int SaveStream::ReadLength(InputStream& stream, int leastBytesEach) {
    const int count = ReadCount(stream, leastBytesEach);
    // A count of 0 passes as an empty list; only a negative one is refused.
    if (count < 0) throw port::FormatException(u"a saved list is absent");
    return count;
}

}  // namespace game
