/*
 * Checks a text table that is static, so a test finds what the one before it left there. Fixed ids
 * come from a jar's strtbl.txt; ids from USERHEAD upwards are handed out at run time under the tag
 * that is set at that moment. The second test compares saved bytes one by one, which pins the
 * stored layout as well as the round trip, and sets the tag back to the empty text when it is
 * done.
 */
#include "base/resources/TextTable.h"

#include "base/io/JarInflater.h"
#include "base/io/JarWriter.h"
#include "base/io/Sealed.h"
#include "tests/support/PrintText.h"

#include <gtest/gtest.h>

namespace tarvex {

constexpr int kUser = TextTable::USERHEAD;

static void LoadTexts(std::string_view file) {
    JarWriter jar;
    jar.Add(u"strtbl.txt", {reinterpret_cast<const std::uint8_t*>(file.data()), file.size()});
    TextTable::Load(JarInflater(jar.Build()));
}

TEST(TextTable, ReadsSystemTexts) {
    // Whatever follows the second TAB is text, so id 7 gives "x\ty". The later of two lines with
    // id 3 wins and keeps its \r. The last line has neither text nor line break, yet id 9 gives an
    // empty text, not null.
    LoadTexts(
        "12\tmenu\tHello\\nWorld\n"
        "7\ta\tx\ty\n"
        "3\t\tfirst\n3\t\tsecond\r\n"
        "\nno number\ta\tb\n-1\ta\tnegative\n5\tno text\n99999999999\ta\tb\n"
        "9\tlast\t");
    const struct {
        int id;
        Text text;
    } rows[] = {{12, u"Hello\nWorld"}, {7, u"x\ty"}, {3, u"second\r"}, {9, u""},         {5, nullptr},
                {-1, nullptr},         {0, nullptr}, {10, nullptr},    {999999, nullptr}};
    for (const auto& row : rows)
        EXPECT_EQ(TextTable::Get(row.id), row.text) << row.id;

    // A jar without strtbl.txt empties the table; the texts of the former jar don't stay.
    TextTable::Load(JarInflater(JarWriter().Build()));
    EXPECT_EQ(TextTable::Get(12), nullptr);
}

TEST(TextTable, KeepsAndSavesUserTexts) {
    TextTable::SetTag(u"save");
    EXPECT_EQ(TextTable::Regist(u"one"), kUser);
    EXPECT_EQ(TextTable::Regist(u"one"), kUser);
    TextTable::SetTag(u"");
    // The same text under another tag gets an id of its own.
    EXPECT_EQ(TextTable::Regist(u"one"), kUser + 1);
    TextTable::SetTag(u"save");
    EXPECT_EQ(TextTable::Regist(u"three"), kUser + 2);

    // Clears the texts of the current tag, here "save"; the "one" with the empty tag keeps its id.
    TextTable::Clear();
    EXPECT_EQ(TextTable::Get(kUser), nullptr);
    EXPECT_EQ(TextTable::Get(kUser + 1), u"one");

    OutputStream saved;
    TextTable::Serialize(saved);
    const Bytes expected = {0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 3, 'o', 'n', 'e'};
    EXPECT_EQ(saved.ToByteArray(), expected);

    // The id that Clear has freed is handed out again. Reading the saved bytes then replaces the
    // table, so "new" is gone afterwards.
    EXPECT_EQ(TextTable::Regist(u"new"), kUser);
    InputStream stream(saved.View());
    TextTable::Deserialize(stream);
    EXPECT_EQ(TextTable::Get(kUser), nullptr);
    EXPECT_EQ(TextTable::Get(kUser + 1), u"one");

    // 16 bytes of numbers and the "o": the end comes in the middle of the text.
    InputStream cut(saved.View().first(17));
    EXPECT_THROW(TextTable::Deserialize(cut), EOFException);
    Bytes negative = expected;
    // Makes the second number 0xFF000001, which is negative as a signed int.
    negative[4] = 0xFF;
    InputStream damaged{ByteView(negative)};
    EXPECT_THROW(TextTable::Deserialize(damaged), IllegalFileException);

    InputStream empty{ByteView()};
    // A stream without a single byte is no error and leaves no user texts.
    TextTable::Deserialize(empty);
    EXPECT_EQ(TextTable::Get(kUser + 1), nullptr);
    TextTable::SetTag(u"");
}

}  // namespace tarvex
