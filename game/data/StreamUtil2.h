#pragma once

#include "game/data/SaveStream.h"

#include <deque>
#include <optional>
#include <vector>

namespace game {

/// More encodings for arrays, lists and queues. A reader needs the width and the element type of the writer.
/// Nothing in this game uses it.
namespace StreamUtil2 {

using Ints = std::vector<int>;

/// After a count of 1, 2, 8 or else 4 bytes, -1 for none. Throws when the count doesn't fit.
void WriteIntArrayAsByteArray(OutputStream& stream, const std::optional<Ints>& array, int arrayLengthBytes);
void WriteIntArrayAsShortArray(OutputStream& stream, const std::optional<Ints>& array, int arrayLengthBytes);
void WriteIntArray(OutputStream& stream, const std::optional<Ints>& array, int arrayLengthBytes);
std::optional<std::vector<std::int8_t>> ReadIntArrayFromByteArray(InputStream& stream, int arrayLengthBytes);
std::optional<Ints> ReadIntArrayFromShortArray(InputStream& stream, int arrayLengthBytes);
std::optional<Ints> ReadIntArray(InputStream& stream, int arrayLengthBytes);

void WriteDoubleIntArray(OutputStream& stream, const std::vector<Ints>& array);
void WriteTripleIntArray(OutputStream& stream, const std::vector<std::vector<Ints>>& array);
std::vector<Ints> ReadDoubleIntArray(InputStream& stream);
std::vector<std::vector<Ints>> ReadTripleIntArray(InputStream& stream);

// The rest begin with a byte that says whether the list is there.

void WriteLongArray(OutputStream& stream, const std::optional<std::vector<std::int64_t>>& array);
void WriteIntList(OutputStream& stream, const std::optional<Ints>& list);
void WriteList(OutputStream& stream, const std::optional<std::vector<std::optional<Ints>>>& list);
std::optional<std::vector<std::int64_t>> ReadLongArray(InputStream& stream);

/// Elements that save themselves.
template <class List>
requires tarvex::Serializable<typename List::value_type>
void WriteList(OutputStream& stream, const std::optional<List>& list) {
    StreamUtil::WriteBoolean(stream, list.has_value());
    if (!list) return;
    StreamUtil::WriteInt(stream, static_cast<int>(list->size()));
    for (const auto& element : *list)
        element.Serialize(stream);
}
template <class T>
void WriteQueue(OutputStream& stream, const std::optional<std::deque<T>>& queue) {
    WriteList(stream, queue);
}

/// None at the end of the stream too, so that a list can be appended to a record of which saves exist.
template <class List, class ReadElement>
std::optional<List> ReadFlagged(InputStream& stream, ReadElement read) {
    if (stream.Available() <= 0 || !StreamUtil::ReadBoolean(stream)) return std::nullopt;
    List list;
    for (int count = SaveStream::ReadLength(stream); count > 0; count--)
        list.push_back(read(stream));
    return list;
}
std::optional<Ints> ReadIntList(InputStream& stream);
std::optional<std::vector<std::optional<Ints>>> ReadIntArrayList(InputStream& stream);

/// T saves itself or is a vector.
template <class T, class List = std::vector<T>>
std::optional<List> ReadList(InputStream& stream) {
    if constexpr (tarvex::Serializable<T>)
        return ReadFlagged<List>(stream, StreamUtil::ReadValue<T>);
    else
        return ReadFlagged<List>(stream, tarvex::ArrayCodec<T>::Read);
}
template <class T>
std::optional<std::vector<std::vector<T>>> ReadArrayList(InputStream& stream) {
    return ReadList<std::vector<T>>(stream);
}
template <class T>
std::optional<std::deque<T>> ReadQueue(InputStream& stream) {
    return ReadList<T, std::deque<T>>(stream);
}

}  // namespace StreamUtil2

}  // namespace game
