/*
 * Checks how the text lists of a package are read: splitting a file into lines, giving each line
 * an index, merging a language pack into a base list, and reading the options after a file name.
 * These are plain functions on text, so no fixture or package is needed. Malformed numbers and
 * numbers out of range are told apart by their exceptions.
 */
#include "base/resources/ResourceList.h"

#include <gmock/gmock.h>

namespace tarvex::ResourceList {
namespace {

using testing::ElementsAre;

std::vector<int> IndexesOf(const std::vector<Text>& lines) {
    std::vector<Entry> entries;
    for (const Text& line : lines)
        entries.push_back(ParseLine(line));
    return AssignIndexes(entries);
}

TEST(ResourceList, GivesIndexes) {
    // A line without a number takes the lowest free index, not the one after its predecessor:
    // after 5 come 0 and 1.
    EXPECT_THAT(IndexesOf({u"5\ta.png", u"b.png", u"c.png"}), ElementsAre(5, 0, 1));
    // The third line skips 1, which is taken, and the empty line uses up an index too.
    EXPECT_THAT(IndexesOf({u"a", u"1\tb", u"c", u""}), ElementsAre(0, 1, 2, 3));
    // Explicit numbers may repeat.
    EXPECT_THAT(IndexesOf({u"0\ta", u"0\tb"}), ElementsAre(0, 0));
    EXPECT_THROW(ParseLine(u"x\ta"), port::FormatException);
    for (const Text& line : {Text(u"-1\ta"), Text(u"2000000\ta")})
        EXPECT_THROW(ParseLine(line), port::ArgumentOutOfRangeException);
}

TEST(ResourceList, ReadsLines) {
    // The byte order mark, the outer spaces and both kinds of line end go away, but the inner tab
    // stays. Empty lines are kept, also the one after the last line end, because they count for
    // the indexes.
    const std::string_view file = "\xEF\xBB\xBF 1\ta.png \r\n\r\nb.png\n";
    EXPECT_THAT(Read({reinterpret_cast<const std::uint8_t*>(file.data()), file.size()}),
                ElementsAre(Text(u"1\ta.png"), Text(u""), Text(u"b.png"), Text(u"")));
}

TEST(ResourceList, ALanguagePackReplacesLines) {
    std::vector<Text> pack{u"3\tlogo_en.png", u""};
    // The base line with number 3 gives way to that of the pack. The others are appended behind
    // the pack's own lines, and no second empty line is added.
    AddMissing(pack, {u"0\ta.png", u"3\tlogo.png", u"b.png", u""});
    EXPECT_THAT(pack, ElementsAre(Text(u"3\tlogo_en.png"), Text(u""), Text(u"0\ta.png"), Text(u"b.png")));
}

TEST(ResourceList, ReadsTheOptionsOfImages) {
    const ImageOptions all = ParseImage(u"a.png, bi,565,Q-2,@1,e480x320,foo.PAL,bin", false);
    EXPECT_EQ(all.file, u"a.png");
    EXPECT_EQ(all.filter, Image::Filter::Bilinear);
    EXPECT_EQ(all.format, Image::Format::RGB565);
    EXPECT_EQ(all.renderQueue, -2);
    EXPECT_EQ(all.atlasId, 1);
    // With false as second argument the size marked with e is ignored, yet not reported as
    // unknown; with true it counts.
    EXPECT_EQ(all.standardWidth, 0);
    EXPECT_EQ(all.paletteFile, u"foo.PAL");
    EXPECT_TRUE(all.bin && !all.res && !all.hasUnknown);
    EXPECT_EQ(ParseImage(u"a.png,e480x320", true).standardWidth, 480);
    // Both kinds of slash end a folder, and a size without e counts with false as well.
    EXPECT_EQ(ParseImage(u"..\\b/a.png,480x320", false).standardHeight, 320);
    EXPECT_EQ(ParseImage(u"..\\b/a.png,@", false).file, u"a.png");
    EXPECT_EQ(ParseImage(u"a.png", false).atlasId, -1);
    // Without a sign after the q this is an unknown option and no error.
    EXPECT_TRUE(ParseImage(u"a.png,q3", false).hasUnknown);
    for (const Text& entry : {Text(u"a.png,q+x"), Text(u"a.png,4x"), Text(u"a.png,@z")})
        EXPECT_THROW(ParseImage(entry, false), port::FormatException) << entry.ToUtf8();
    for (const Text& entry : {Text(u"a.png,@-2"), Text(u"a.png,@64")})
        EXPECT_THROW(ParseImage(entry, false), port::ArgumentOutOfRangeException) << entry.ToUtf8();
}

TEST(ResourceList, ReadsTheOptionsOfSheets) {
    // The unknown option is passed over.
    const SebOptions options = ParseSeb(u"a.seb,c12,v,other");
    EXPECT_EQ(options.file, u"a.seb");
    EXPECT_EQ(options.cacheSize, 12);
    EXPECT_TRUE(options.reverseV && !options.reverseU);
    EXPECT_THROW(ParseSeb(u"a.seb,cx"), port::FormatException);
    EXPECT_THROW(ParseSeb(u"a.seb,,u"), port::IndexOutOfRangeException);
}

}  // namespace
}  // namespace tarvex::ResourceList
