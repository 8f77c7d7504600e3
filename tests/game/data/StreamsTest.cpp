/*
 * Writes values into a byte stream and reads them back, to pin down the formats of SaveStream and
 * StreamUtil2 and how they treat lengths that don't match, impossible counts and absent lists.
 * Written supplies the bytes. The formats carry no field names, so reads have to follow the order
 * of the writes, and a reader that takes too few or too many bytes spoils what comes after.
 */
#include "game/data/StreamUtil2.h"

#include <gmock/gmock.h>

#include "base/types/Point.h"

namespace game {
namespace {

using Ints = std::vector<int>;

template <class Write>
Bytes Written(Write write) {
    ByteArrayOutputStream stream;
    write(stream);
    return std::move(stream).ToByteArray();
}

TEST(SaveStream, ArraysOfAnotherLengthKeepTheStreamInStep) {
    InputStream stream(Written([](OutputStream& out) {
        SaveStream::WriteIntArray(out, Ints{1, 2, 3, 4, 5});
        SaveStream::WriteIntArray2D(out, {{1, 2, 3}, {4}, {5, 6}});
        SaveStream::WriteBooleanArray(out, {true});
        WriteValues(out, Ints{7, 8, 9}, Ints{7}, 42);
    }));
    // Surplus elements are dropped and lacking ones become 0 or false, yet the saved length is
    // consumed in full; otherwise the 42 at the end would be misread.
    EXPECT_EQ(SaveStream::ReadIntArray(stream, 3), (Ints{1, 2, 3}));
    EXPECT_EQ(SaveStream::ReadIntArray2D(stream, 2, 2), (std::vector<Ints>{{1, 2}, {4, 0}}));
    EXPECT_EQ(SaveStream::ReadBooleanArray(stream, 2), (std::vector{true, false}));
    // shorter starts at -1 so that the 0 expected in it proves to be written, not left over.
    std::array<int, 2> longer{}, shorter{-1, -1};
    int last = 0;
    ReadValues(stream, longer, shorter, last);
    EXPECT_EQ(longer, (std::array{7, 8}));
    EXPECT_EQ(shorter, (std::array{7, 0}));
    EXPECT_EQ(last, 42);
}

TEST(SaveStream, ACountIsCheckedBeforeAnythingIsMade) {
    // -1 marks an absent array in StreamUtil2, so -2 is tried. INT32_MAX is a count that the
    // single value after it can't back, and it must be refused before memory is taken for it.
    for (const int count : {-2, INT32_MAX}) {
        const Bytes bytes = Written([&](OutputStream& out) { WriteValues(out, count, 1); });
        InputStream first{ByteView(bytes)}, second{ByteView(bytes)};
        EXPECT_THROW(SaveStream::ReadIntArray(first, 3), Exception);
        EXPECT_THROW(StreamUtil2::ReadIntArray(second, 4), Exception);
    }
}

TEST(StreamUtil2, NarrowCountsAndElements) {
    using namespace StreamUtil2;
    EXPECT_EQ(Written([](OutputStream& out) { WriteIntArray(out, std::nullopt, 1); }), Bytes{0xFF});
    const Bytes bytes = Written([](OutputStream& out) {
        WriteIntArrayAsByteArray(out, Ints{1, 200, -1}, 2);
    });
    // A two-byte count, high byte first, then one byte for each element: 200 is stored as 0xC8 and
    // read back signed as -56.
    EXPECT_EQ(bytes, (Bytes{0, 3, 1, 0xC8, 0xFF}));
    InputStream stream{ByteView(bytes)};
    EXPECT_EQ(ReadIntArrayFromByteArray(stream, 2), (std::vector<std::int8_t>{1, -56, -1}));

    ByteArrayOutputStream out;
    EXPECT_THROW(WriteIntArray(out, Ints(127), 1), port::ArgumentException);
    // The length is checked before the first byte goes out, so a refused array leaves no
    // half-written data.
    EXPECT_EQ(out.Size(), 0);
    InputStream wide(Written([](OutputStream& o) { StreamUtil::WriteLong(o, 1LL << 31); }));
    EXPECT_THROW(ReadIntArray(wide, 8), port::OverflowException);
}

TEST(StreamUtil2, FlaggedListsComeBackAndAreAbsentAtTheEnd) {
    using namespace StreamUtil2;
    using Rows = std::vector<std::optional<Ints>>;
    InputStream stream(Written([](OutputStream& out) {
        WriteIntList(out, std::nullopt);
        WriteIntList(out, Ints{});
        WriteList(out, std::optional(Rows{Ints{5}, std::nullopt}));
        WriteQueue(out, std::optional(std::deque{Point(1, 2), Point(3, 4)}));
        WriteList(out, std::optional(Rows{Ints{6, 7}}));
        WriteLongArray(out, std::vector<std::int64_t>{1LL << 40});
    }));
    EXPECT_EQ(ReadIntList(stream), std::nullopt);
    EXPECT_EQ(ReadIntList(stream), Ints{});
    EXPECT_EQ(ReadIntArrayList(stream), (Rows{Ints{5}, std::nullopt}));
    EXPECT_EQ(ReadQueue<Point>(stream), (std::deque{Point(1, 2), Point(3, 4)}));
    EXPECT_EQ(ReadArrayList<int>(stream), (std::vector<Ints>{{6, 7}}));
    EXPECT_EQ(ReadLongArray(stream), std::vector<std::int64_t>{1LL << 40});
    // Nothing is left to read here, and that counts as an absent list instead of an error.
    EXPECT_EQ(ReadIntList(stream), std::nullopt);
}

}  // namespace
}  // namespace game
