/*
 * Turns optional arrays and lists of numbers into bytes and back, in two ways of marking an absent
 * list. The fixed-width functions go through WriteNumbers and ReadNumbers, where a count of -1
 * means none. The others put a boolean in front and leave the elements to StreamUtil, SaveStream
 * or ReadFlagged. The nested arrays have no mark for none. The stream doesn't record the widths,
 * so each read must repeat the choices of its write.
 */
#include "game/data/StreamUtil2.h"

#include "base/io/StreamUtil.h"

namespace game::StreamUtil2 {
namespace {

// Widens to 64 bits whatever the width, so that ReadNumbers can check the range before it narrows.
// A width other than 1, 2 or 8 means 4 bytes.
std::int64_t ReadCount(InputStream& stream, int width) {
    switch (width) {
        case 1:
            return StreamUtil::ReadByte(stream);
        case 2:
            return StreamUtil::ReadShort(stream);
        case 8:
            return StreamUtil::ReadLong(stream);
        default:
            return StreamUtil::ReadInt(stream);
    }
}

template <class Stored>
void WriteNumbers(OutputStream& stream, const std::optional<Ints>& array, int width) {
    // None becomes -1 and an empty array becomes 0, so the two stay distinct when read back.
    StreamUtil::WriteCount(stream, array ? std::ssize(*array) : -1, width);
    if (!array) return;
    // The cast keeps the low bits, so callers must pass values that fit: 200 stored as a signed
    // byte comes back as -56.
    for (const int value : *array)
        stream.WriteNumber(static_cast<Stored>(value));
}

template <class Stored, class Element = int>
std::optional<std::vector<Element>> ReadNumbers(InputStream& stream, int width) {
    const std::int64_t count = ReadCount(stream, width);
    if (count == -1) return std::nullopt;
    // -1 has been handled above, so other negative counts are errors. The upper bound also keeps
    // the product below within 64 bits.
    if (count < 0 || count > INT32_MAX)
        throw port::OverflowException(u"Arithmetic operation resulted in an overflow.");
    // The block is taken in one piece before the array is allocated: 3 shorts take 6 bytes.
    InputStream numbers(stream.Take(count * std::int64_t{sizeof(Stored)}));
    std::vector<Element> array(count);
    for (Element& element : array)
        element = numbers.ReadNumber<Stored>();
    return array;
}

template <class List>
void WriteFlagged(OutputStream& stream, const std::optional<List>& list) {
    StreamUtil::WriteBoolean(stream, list.has_value());
    if (list) StreamUtil::WriteArray(stream, *list);
}

template <class List>
List ReadWhole(InputStream& stream) {
    List list;
    SaveStream::Read(stream, list);
    return list;
}

}  // namespace

void WriteIntArrayAsByteArray(OutputStream& stream, const std::optional<Ints>& array, int arrayLengthBytes) {
    WriteNumbers<std::int8_t>(stream, array, arrayLengthBytes);
}
void WriteIntArrayAsShortArray(OutputStream& stream, const std::optional<Ints>& array, int arrayLengthBytes) {
    WriteNumbers<std::int16_t>(stream, array, arrayLengthBytes);
}
void WriteIntArray(OutputStream& stream, const std::optional<Ints>& array, int arrayLengthBytes) {
    WriteNumbers<std::int32_t>(stream, array, arrayLengthBytes);
}

// Keeps the elements as signed bytes, while the short and int readers widen them to int.
std::optional<std::vector<std::int8_t>> ReadIntArrayFromByteArray(InputStream& stream, int arrayLengthBytes) {
    return ReadNumbers<std::int8_t, std::int8_t>(stream, arrayLengthBytes);
}
std::optional<Ints> ReadIntArrayFromShortArray(InputStream& stream, int arrayLengthBytes) {
    return ReadNumbers<std::int16_t>(stream, arrayLengthBytes);
}
std::optional<Ints> ReadIntArray(InputStream& stream, int arrayLengthBytes) {
    return ReadNumbers<std::int32_t>(stream, arrayLengthBytes);
}

void WriteDoubleIntArray(OutputStream& stream, const std::vector<Ints>& array) {
    SaveStream::Write(stream, array);
}
void WriteTripleIntArray(OutputStream& stream, const std::vector<std::vector<Ints>>& array) {
    SaveStream::Write(stream, array);
}
std::vector<Ints> ReadDoubleIntArray(InputStream& stream) {
    return ReadWhole<std::vector<Ints>>(stream);
}
std::vector<std::vector<Ints>> ReadTripleIntArray(InputStream& stream) {
    return ReadWhole<std::vector<std::vector<Ints>>>(stream);
}

void WriteLongArray(OutputStream& stream, const std::optional<std::vector<std::int64_t>>& array) {
    WriteFlagged(stream, array);
}
void WriteIntList(OutputStream& stream, const std::optional<Ints>& list) {
    WriteFlagged(stream, list);
}
void WriteList(OutputStream& stream, const std::optional<std::vector<std::optional<Ints>>>& list) {
    WriteFlagged(stream, list);
}

std::optional<std::vector<std::int64_t>> ReadLongArray(InputStream& stream) {
    // Unlike ReadIntList, this doesn't first ask whether bytes remain, so the flag must be in the
    // stream.
    if (!StreamUtil::ReadBoolean(stream)) return std::nullopt;
    return ReadWhole<std::vector<std::int64_t>>(stream);
}
std::optional<Ints> ReadIntList(InputStream& stream) {
    return ReadFlagged<Ints>(stream, StreamUtil::ReadInt);
}
std::optional<std::vector<std::optional<Ints>>> ReadIntArrayList(InputStream& stream) {
    // The inner arrays carry a 4-byte count, where -1 makes an entry that is none.
    return ReadFlagged<std::vector<std::optional<Ints>>>(stream,
                                                         [](InputStream& in) { return ReadIntArray(in, 4); });
}

}  // namespace game::StreamUtil2
