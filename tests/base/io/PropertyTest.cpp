/*
 * Checks Property, a table of five lists (nested tables, ints, longs, texts and byte arrays), and
 * its masked twin XProperty. Both write the same bytes, so each test stores one table, loads the
 * bytes into another and compares. Other tests load into lists that already have a length, and
 * load data that is cut, altered or nested too deeply.
 */
#include "base/io/Property.h"
#include "base/io/RecordStore.h"

#include <gtest/gtest.h>

using namespace tarvex;

namespace {

// Holds the awkward cases of each kind: an empty child, a negative int, a long beyond 32 bits, and
// null as well as empty for texts and byte arrays.
Property Sample() {
    Property inner;
    inner.ints = {5, 6};
    return {
        {inner, {}}, {7, -7}, {1LL << 40}, {u"店", nullptr, u""}, {Bytes{1, 2, 3}, std::nullopt, Bytes{}}};
}

TEST(Property, StoredForm) {
    // The number of kinds, 5, then for each kind its number and a count of 0: 4 + 5 * 8 = 44
    // bytes.
    const Bytes empty{0, 0, 0, 5, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0,
                      0, 2, 0, 0, 0, 0, 0, 0, 0, 3, 0, 0, 0, 0, 0, 0, 0, 4, 0, 0, 0, 0};
    EXPECT_EQ(Property().ToByteArray(), empty);
    Property ints;
    ints.ints = {7};
    EXPECT_EQ(ints.ToByteArray().size(), 48u);
    // The int lies behind 4 bytes for the kinds, 8 for the empty kind 0 and 8 for the number and
    // count of kind 1. It fills bytes 20 to 23.
    EXPECT_EQ(ints.ToByteArray()[23], 7);
}

TEST(Property, PlainAndMaskedTablesReadEachOther) {
    const Bytes stored = Sample().ToByteArray();
    const XProperty masked = Sample();
    EXPECT_EQ(masked.ToByteArray(), stored);
    XProperty loaded;
    loaded.Load(stored);
    EXPECT_EQ(loaded.ToProperty().ToByteArray(), stored);
    EXPECT_EQ(loaded.ints[1], -7);
    EXPECT_EQ(loaded.strs[0], u"店");
    EXPECT_TRUE(loaded.strs[1] == nullptr);
    EXPECT_FALSE(loaded.bins[1]);
    loaded.DisposeBin();
    // The three entries remain, but each is now an empty array, even the one that was absent.
    EXPECT_EQ(loaded.bins, std::vector<std::optional<Bytes>>(3, Bytes()));
}

TEST(Property, LoadingFillsTheListsThatAreThere) {
    XProperty table;
    table.ints = {10, 20, 30};
    table.lngs = {0};
    table.pros.resize(1);
    table.pros[0].ints = {1, 2, 3};
    table.Load(Sample().ToByteArray());
    // Lists that already have elements keep their length: two stored ints replace the first two
    // and 30 stays. Of the two stored children only the first is loaded. Empty lists, as in the
    // test before, take the stored length.
    EXPECT_EQ(ToArray<int>(table.ints), (std::vector<int>{7, -7, 30}));
    ASSERT_EQ(table.Size(PropertyBase::TYPE_PRO), 1);
    EXPECT_EQ(ToArray<int>(table.pros[0].ints), (std::vector<int>{5, 6, 3}));
    EXPECT_EQ(table.lngs[0], 1LL << 40);
    EXPECT_EQ(table.Size(5) + table.Size(-1), 0);
}

TEST(Property, DamagedDataEndsInAnError) {
    const Bytes stored = Sample().ToByteArray();
    for (std::size_t length = 0; length < stored.size(); length++)
        EXPECT_THROW(Property().Load(ByteView(stored).first(length)), port::IOException) << length;
    for (std::size_t i = 0; i < stored.size(); i++) {
        for (const int flip : {1, 0x80, 0xFF}) {
            Bytes damaged = stored;
            damaged[i] = static_cast<std::uint8_t>(damaged[i] ^ flip);
            try {
                Property().Load(damaged);
            } catch (const Exception&) {
            }
        }
    }
    // One kind with the number 9, which doesn't exist. The next case is a child whose length is
    // -1.
    EXPECT_THROW(Property().Load(Bytes{0, 0, 0, 1, 0, 0, 0, 9, 0, 0, 0, 1}), IllegalFileException);
    EXPECT_THROW(Property().Load(Bytes{0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 1, 255, 255, 255, 255}), Exception)
        << "a child without data";

    Property nested;
    // Wraps the table in another one 200 times, so reading has to stop at a limit of depth.
    for (int depth = 0; depth < 200; depth++) {
        Property outer;
        outer.pros.push_back(std::move(nested));
        nested = std::move(outer);
    }
    EXPECT_THROW(Property().Load(nested.ToByteArray()), IllegalFileException);
}

TEST(Property, OldDataMayEndBetweenKinds) {
    const Bytes stored = Sample().ToByteArray();
    // Takes off the whole last kind: 8 bytes for its number and count, 4 + 3 for the first array,
    // 4 for the absent one and 4 for the empty one. The data still announces five kinds, which
    // only the old loader accepts.
    const Bytes cut(stored.begin(), stored.end() - 8 - 4 - 3 - 4 - 4);
    Property table;
    table.Load_iOS_OLD(cut);
    EXPECT_EQ(table.strs.size(), 3u);
    EXPECT_THROW(Property().Load(cut), port::EOFException);
}

}  // namespace
