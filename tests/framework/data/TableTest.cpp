/*
 * Tests the way from table text to live records and saved bytes. Cells are parsed into typed
 * values and nested lists, lines fill the slots of their ids, chosen fields are saved and read
 * back, and registered tables load and start over together. A record class describes its file and
 * fields in Describe, and its one table outlives a test, so the fixture loads the same text before
 * and after. LoadAll has to be followed by UpdateInitialValues, because SetInitialValues goes by
 * the state taken there.
 */
#include "base/app/forms/FormManagerBase.h"
#include "base/io/JarWriter.h"
#include "base/port/Config.h"
#include "framework/data/DataManager.h"

#include <gmock/gmock.h>

#include <string>
#include <string_view>

namespace tarvex::framework {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

Bytes ToBytes(std::string_view text) {
    return Bytes(text.begin(), text.end());
}

// --- Cells -------------------------------------------------------------------------------------------------

template <class T>
T Read(const Text& cell) {
    T value{};
    Cell<T>::Parse(cell, value);
    return value;
}

TEST(CellTest, ReadsEachKindOfValue) {
    EXPECT_TRUE(Read<bool>(u"1"));
    EXPECT_FALSE(Read<bool>(u"2"));
    // A number above the signed range wraps: 65535 has all 16 bits set and reads as -1.
    EXPECT_EQ(-1, Read<std::int16_t>(u"65535"));
    EXPECT_EQ(-5, Read<XInt>(u" -5 "));
    EXPECT_EQ(5'000'000'000, Read<std::int64_t>(u"5000000000"));
    // The cell goes through float precision even for a double, so the expected value is the
    // widened 0.1f and not 0.1.
    EXPECT_EQ(double{0.1f}, Read<double>(u"0.1"));
    EXPECT_EQ(FixedFloat::Parse(u"1.25"), Read<FixedFloat>(u"1.25"));
    EXPECT_THROW(Read<int>(u""), port::Exception);
    EXPECT_THROW(Read<bool>(u""), port::Exception);
}

// A percent sign counts as an escape only before two hex digits, so "100%" and "%4g" stay as
// written. The digits give one character, as %e3 becomes U+00E3. Lists are split before decoding,
// which is why the %2C in the first element doesn't divide it.
TEST(CellTest, DecodesEscapesInsideTheirElement) {
    const struct {
        Text cell, text;
    } cases[] = {
        {u"a%2Cb", u"a,b"}, {u"100%", u"100%"}, {u"%4g", u"%4g"}, {u"%41%", u"A%"}, {u"%e3", u"\u00E3"}};
    for (const auto& [cell, text] : cases)
        EXPECT_EQ(text, Read<Text>(cell));
    EXPECT_THAT(Read<std::vector<Text>>(u"a%2Cb,,c"), ElementsAre(Text(u"a,b"), Text(u""), Text(u"c")));
}

// A comma divides the innermost list, & the one around it and @ the third level. Nothing between
// two & signs is an empty list, but nothing between two commas is still an element: an empty Text,
// or an error for int.
TEST(CellTest, SplitsListsByLevel) {
    using Lists = std::vector<std::vector<int>>;
    EXPECT_EQ((Lists{{1, 2}, {}, {3}}), Read<Lists>(u"1,2&&3"));
    EXPECT_EQ((std::vector<Lists>{{{1}, {2}}, {{3}}}), Read<std::vector<Lists>>(u"1&2@3"));
    EXPECT_THAT(Read<std::vector<int>>(u""), IsEmpty());
    EXPECT_THROW(Read<std::vector<int>>(u"1,,2"), port::Exception);
}

// ReadStrings splits by the same separators but leaves %2C as it stands, so a later decoding can't
// take it for a comma. Reading moves the pointer on, here past the only cell.
TEST(CellTest, MayBeSplitWithoutBeingDecoded) {
    DataPointer p(u"a%2Cb,c&&d");
    EXPECT_EQ((std::vector<std::vector<Text>>{{u"a%2Cb", u"c"}, {}, {u"d"}}), p.ReadStrings<2>());
    EXPECT_EQ(u"[EOL]", p.ToString());
}

// --- Tables ------------------------------------------------------------------------------------------------

class Item : public TableData<Item> {
  public:
    // FieldOrder fills fields by position, so moving an entry in the field list changes which cell
    // it gets. The number 5 is the block, which no other registered table may use. level_ and
    // owners_ are the fields that the saving test expects back.
    static DataClass Describe() {
        return {u"data.ItemData",
                {u"items.txt", DataLoad::FieldOrder, 5, {u"level_", u"owners_"}},
                {DataFieldOf<&Item::price_>(u"price_"), DataFieldOf<&Item::tags_>(u"tags_"),
                 DataFieldOf<&Item::level_>(u"level_"), DataFieldOf<&Item::owners_>(u"owners_"),
                 DataFieldOf<&Item::note_>(u"note_")}};
    }

    int price_ = 0;
    std::vector<Text> tags_;
    XInt level_;
    std::vector<XInt> owners_;
    Text note_;
};

// The text starts with a UTF-8 byte order mark, which must not become part of the first column
// name. The lines are out of id order, leave gaps at 1, 3 and 4, use one name twice and omit the
// tags cell of record 0.
constexpr std::string_view kItems =
    "\xEF\xBB\xBF@id\t@sort\t@name\t@flag\tprice\ttags\n"
    "2\t10\t傘\t3\t500\ta,b\n"
    "0\t20\t茶\t0\t120\n"
    "5\t30\t傘\t8\t80\tc\n";

class TableTest : public testing::Test {
  protected:
    TableTest() { Load(kItems); }
    ~TableTest() override { Load(kItems); }  // the shops, once registered, look at them in each new game

    static void Load(std::string_view text) {
        Item::Table().LoadAll(ToBytes(text));
        Item::Table().UpdateInitialValues();
    }
    // Gives an empty text when the loading succeeds, so a test that expects a message fails then.
    // After an error in LoadAll the initial values are not updated.
    static std::string ErrorOf(std::string_view text) {
        try {
            Load(text);
        } catch (const port::Exception& error) {
            return error.Message().ToUtf8();
        }
        return "";
    }
};

// The highest id, 5, makes six slots; the unused ones give null and are skipped when iterating.
// Check tests a bit mask: flag 3 contains 2 but not 4. Of the two records called 傘 the lookup
// gives id 2, and an unknown name throws even with a default.
TEST_F(TableTest, RecordsStandInTheSlotsOfTheirIds) {
    EXPECT_EQ(6, Item::data().Size());
    EXPECT_EQ(nullptr, Item::Get(1));
    EXPECT_EQ(nullptr, Item::Get(-1));
    std::vector<int> ids;
    for (const Item* item : Item::data())
        ids.push_back(item->id_);
    EXPECT_THAT(ids, ElementsAre(0, 2, 5));
    EXPECT_EQ(500, Item::Get(2)->price_);
    EXPECT_THAT(Item::Get(2)->tags_, ElementsAre(Text(u"a"), Text(u"b")));
    EXPECT_THAT(Item::Get(0)->tags_, IsEmpty());
    EXPECT_TRUE(Item::Get(2)->Check(2));
    EXPECT_FALSE(Item::Get(2)->Check(4));

    EXPECT_EQ(2, Item::Table().GetId(u"傘"));
    EXPECT_EQ(4, Item::Table().GetId(u"", 4));
    EXPECT_THROW(Item::Table().GetId(u"靴", 4), port::ArgumentException);
}

TEST_F(TableTest, AnErrorNamesTheFileTheLineAndTheColumn) {
    const std::string header = "@id\t@sort\t@name\t@flag\tprice\n1\t0\ta\t0\t5\n";
    EXPECT_THAT(ErrorOf(header + "2\t0\tb\t0\tcheap\n"), HasSubstr("items.txt line 3, column 5"));
    EXPECT_EQ(nullptr, Item::Table().Find(1)) << "nothing stays of a table that failed";
    EXPECT_THAT(ErrorOf(header + "-1\t0\tb\t0\t5\n"), HasSubstr("items.txt line 3"));
    EXPECT_THAT(ErrorOf(header + "2000000000\t0\tb\t0\t5\n"), HasSubstr("items.txt line 3"));
    EXPECT_THAT(ErrorOf("1\t0\ta\t0\t5\n"), HasSubstr("ヘッダ"));
}

// Cells are matched by order: the second is logged as sort_ though its column is called @name.
// After the two @ columns come the fields in the order of Describe, and the eighth cell has no
// field left, so only its text is shown. The arrow marks the cell being read when the error came.
TEST_F(TableTest, TheLogShowsTheCellsOfALineThatFails) {
    const Temporarily print(Config::PRINT, true);
    testing::internal::CaptureStderr();
    ErrorOf("@id\t@name\tprice\n2\t9\tcheap\ta\t1\t\tb\tmore\n");
    EXPECT_THAT(
        testing::internal::GetCapturedStderr(),
        HasSubstr("ItemData Read\n[0] 2 = id_\n[1] 9 = sort_\n[2] cheap <-- now! ( int32 ItemData.price_ )\n"
                  "[3] a = tags_\n[4] 1 = level_\n[5]  = owners_\n[6] b = note_\n[7] more\n"));
    EXPECT_THROW(Make<Item>()->Load(u"2"), port::FormatException) << "without a header";
}

// level_ and note_ have no cells in kItems, so they return to their values after loading, while
// price_ keeps the 1 set during play.
TEST_F(TableTest, ANewGamePutsBackWhatNoLineFilled) {
    Item& item = *Item::Get(2);
    item.level_ = 7;
    item.note_ = u"sold";
    item.new_ = true;
    item.price_ = 1;
    Item::Table().SetInitialValues(item);
    EXPECT_EQ(0, item.level_);
    EXPECT_FALSE(item.note_);
    EXPECT_FALSE(item.new_);
    EXPECT_EQ(1, item.price_);  // its column fills it

    Load("@id\t@sort\t@name\t@flag\tprice\n0\t0\ta\t0\n1\t0\tb\t0\t0\n");
    Item::Get(0)->price_ = 7;
    Item::Table().SetInitialValues(*Item::Get(0));
    EXPECT_EQ(0, Item::Get(0)->price_);  // the first line has no such column
}

// level_ already holds 3 when UpdateInitialValues runs, so it no longer counts as unfilled.
// SetInitialValues then leaves the 7 alone and brings back neither 3 nor 0.
TEST_F(TableTest, ANewGameLeavesWhatWasSetAfterTheLoading) {
    Item::Table().LoadAll(ToBytes(kItems));
    for (Item* item : Item::data())
        item->level_ = 3;
    Item::Table().UpdateInitialValues();
    Item& item = *Item::Get(2);
    item.level_ = 7;
    Item::Table().SetInitialValues(item);
    EXPECT_EQ(7, item.level_);
}

// The second text has only id 0, so DeserializeAll must enlarge the table and make record 5 again
// before it can fill its fields. Saving again gives as many bytes as before.
TEST_F(TableTest, SavedFieldsComeBackAlsoIntoASmallerTable) {
    Item::Get(5)->level_ = 7;
    Item::Get(5)->owners_ = {XInt(1), XInt(2)};
    Item::Get(5)->new_ = true;
    const Bytes saved = Item::Table().SerializeAll();

    Load("@id\t@sort\t@name\t@flag\tprice\n0\t0\ta\t0\t5\n");
    Item::Table().DeserializeAll(saved);
    ASSERT_TRUE(Item::Get(5));
    EXPECT_EQ(5, Item::Get(5)->id_);
    EXPECT_EQ(7, Item::Get(5)->level_);
    EXPECT_THAT(ToArray<int>(Item::Get(5)->owners_), ElementsAre(1, 2));
    EXPECT_TRUE(Item::Get(5)->new_);
    EXPECT_EQ(saved.size(), Item::Table().SerializeAll().size());

    // Data cut off at any of these lengths must throw instead of passing as a shorter save.
    for (std::size_t length = 11; length < saved.size(); length += 7)
        EXPECT_THROW(Item::Table().DeserializeAll(Bytes(saved.begin(), saved.begin() + length)),
                     port::Exception);
}

// Builds a save by hand: six slots, three fields as pairs of type and name, then the values of
// record 2. The values must follow the order of the pairs, after a leading boolean that has no
// pair. color_ is unknown to Item, yet its text must be read to reach note_. An int64 fits into
// the XInt level_, and saved text is not decoded like a cell, so %25 stays.
TEST_F(TableTest, SavedFieldsMayHaveChangedTheirTypeOrBeGone) {
    ByteArrayOutputStream blob, stream;
    StreamUtil::WriteBoolean(blob, false);
    StreamUtil::WriteLong(blob, 9);
    StreamUtil::WriteString(blob, u"gone");
    StreamUtil::WriteString(blob, u"100%25");
    StreamUtil::WriteInt(stream, 6);
    StreamUtil::WriteInt(stream, 3);
    for (const Text& text :
         {Text(u"int64"), Text(u"level_"), Text(u"text"), Text(u"color_"), Text(u"XString"), Text(u"note_")})
        StreamUtil::WriteString(stream, text);
    StreamUtil::WriteInt(stream, 1);
    StreamUtil::WriteInt(stream, 2);
    StreamUtil::WriteBytes(stream, blob.View());
    Item::Table().DeserializeAll(stream.ToByteArray());
    EXPECT_EQ(9, Item::Get(2)->level_);
    EXPECT_EQ(u"100%25", Item::Get(2)->note_);
}

// The four zero bytes are the size as an int; no field list follows, and reading must stop there
// too.
TEST_F(TableTest, ATableWithoutRecordsSavesItsSizeAlone) {
    Load("@id\t@sort\t@name\t@flag\n");
    EXPECT_THAT(Item::Table().SerializeAll(), ElementsAre(0, 0, 0, 0));
    Item::Table().DeserializeAll(Item::Table().SerializeAll());
    EXPECT_EQ(0, Item::data().Size());
}

// --- All tables --------------------------------------------------------------------------------------------

class Shop : public TableData<Shop> {
  public:
    // FieldName matches columns by their header, so the file may hold an unknown column before
    // size.
    static DataClass Describe() {
        return {u"data.Shop",
                {u"shops.txt", DataLoad::FieldName, 6, {}},
                {DataFieldOf<&Shop::size>(u"size"), DataFieldOf<&Shop::items_>(u"items_")}};
    }
    static void OnLoadAll() { itemsSeen = Item::data().Size(); }
    // Needs Item 2 to exist, as the pointer is used without a check.
    void OnNewGame() override { items_ = Item::Get(2)->level_; }

    static inline int itemsSeen = 0;
    int size = 0, items_ = 0;
};

class TwinShop : public TableData<TwinShop> {
  public:
    static DataClass Describe() { return {u"data.TwinShop", {u"", DataLoad::None, 6, {}}, {}}; }
};

TEST_F(TableTest, AllTablesLoadFromOneArchiveAndStartOverTogether) {
    DataManager::Regist<Shop>();
    DataManager::Regist<Item>();
    EXPECT_THROW(DataManager::Regist<TwinShop>(), port::ArgumentException);  // the same block
    EXPECT_EQ(&Item::Table(), DataManager::Find(u"data.ItemData"));
    EXPECT_EQ(&Shop::Table(), DataManager::FindBlock(6));

    JarWriter archive;
    archive.Add(u"items.txt", ToBytes(kItems));
    archive.Add(u"shops.txt", ToBytes("@id\tunknown\tsize\n3\tx\t40\n"));
    DataManager::LoadAllData(archive.Build());
    EXPECT_EQ(40, Shop::Get(3)->size);
    EXPECT_EQ(6, Shop::itemsSeen);

    Item::Get(2)->level_ = 9;
    Shop::Get(3)->items_ = 5;
    // items_ becomes 0 only if Item 2 has its level_ put back from 9 before Shop copies it in
    // OnNewGame.
    DataManager::NewGame();
    EXPECT_EQ(0, Shop::Get(3)->items_);
}

}  // namespace
}  // namespace tarvex::framework
