/*
 * Spoils one thing at a time in a copy of the real content and expects FindProblems to tell the
 * place and what belongs there. RealContent reads the sources and the packed files once, WithCell
 * gives a copy with one cell changed, and ProblemsOf turns the findings into strings that the
 * matchers can search. Nothing is written to disk, so the tests share the one reading. The cases
 * rest on real ids, rows and line numbers: a change to the tables can call for a change here.
 */
#include "base/port/strings/StringUtil.h"
#include "game/data/PeopleTables.h"
#include "tests/support/PackedContent.h"
#include "tools/check_content/Content.h"

#include <gmock/gmock.h>

namespace game::check {
namespace {

// Read on the first call and kept until the program ends. It is handed out as const, so a test has
// to copy it before changing anything.
const Content& RealContent() {
    static const Content content = Content::Read(CONTENT_SOURCE, support::PackedContent());
    return content;
}

std::vector<std::string> ProblemsOf(const Content& content) {
    std::vector<std::string> problems;
    for (const Text& problem : FindProblems(content))
        problems.push_back(problem.ToUtf8());
    return problems;
}

/// The id "@id" is the header.
Content WithCell(const Text& table, const Text& id, const Text& column, const Text& value) {
    Content content = RealContent();
    // The keys of tables carry the ending, as in "Job.txt"; at() throws for a table that isn't
    // there.
    Bytes& file = content.tables.at(table + u".txt");
    std::vector<Text> lines = StringUtil::LoadStringArray(file);
    const std::vector<Text> header = lines[0].Split(u"\t");
    // The tab after the id keeps "1" from matching the row of "10". The result is used without a
    // check against the end, so a case has to name an id that the table has.
    Text& line = *std::ranges::find_if(lines, [&](const Text& text) { return text.StartsWith(id + u"\t"); });
    std::vector<Text> cells = line.Split(u"\t");
    // For a column that the header lacks, find gives the index behind the last cell, and at()
    // throws instead of writing past a row as long as the header.
    cells.at(std::ranges::find(header, column) - header.begin()) = value;
    // The value isn't escaped: the case "a\tb" relies on this to give its row one cell too many.
    line = StringUtil::Join(u"\t", cells);
    const std::string text = StringUtil::Join(u"\n", lines).ToUtf8();
    file.assign(text.begin(), text.end());
    return content;
}

TEST(CheckContent, TellsThePlaceOfAMistakeAndWhatWasExpected) {
    const struct {
        Text table, id, column, value;
        const char* problem;
    } cases[] = {
        {u"Job", u"@id", u"roomFrame", u"room", "Job.txt:1: expected the column roomFrame"},
        {u"Job", u"1", u"@id", u"0", "Job.txt:3: the id 0 stands in line 2"},
        {u"Job", u"1", u"@id", u"900", "Job.txt:1: expected a row 1"},
        {u"Job", u"1", u"jobName", u"a\tb", "Job.txt:3: expected . cells"},
        {u"Product", u"2", u"tab", u"x", "Product.txt line 4, column [0-9]+"},
        {u"Product", u"2", u"tab", u"2", "Product.txt:4: id 2, column [0-9]+ .tab.: expected 0 to 1, not 2"},
        {u"Product", u"2", u"charm", u"5", "charm.: expected 2 numbers, not 1"},
        {u"Product", u"2", u"subType", u"-1", "a row of SubType.txt, not -1"},
        {u"Product", u"2", u"img", u"5000", "an image 5000 in manifest/product.txt"},
        {u"Product", u"2", u"@name", u"だれも訳さない", "its line in text/english"},
        {u"Product", u"2", u"@name", u"a <0>", "no <0>"},
        {u"Item", u"0", u"iconFrame", u"900", "frames of sheet 20 in manifest/icon.txt, not 900"},
        {u"Event", u"20", u"termsScript", u"3,1", "a term, not opcode 3"},
        {u"Event", u"20", u"termsScript", u"19,1,6", "a comparison of 0 to 5"},
        {u"Event", u"20", u"execsScript", u"19,1,1", "an action, not opcode 19"},
        {u"Event", u"20", u"execsScript", u"61,1", "2 numbers after opcode 61"},
        {u"Event", u"20", u"execsScript", u"9,20", "no event that runs this one again"},
        {u"Event", u"20", u"execsScript", u"10,2", "a message that needs no amount"},
        {u"Event", u"20", u"onceLimit", u"0", "onceLimit.: expected 1"},
        {u"Event", u"21", u"execsScript", u"1,5", "the screen Ending"},
        {u"Ranking", u"1", u"execScript", u"8,30&1,5", "no Delay"},
        {u"SeasonEvent", u"0", u"termsScript", u"15,1,4", "every hour"},
        {u"Achievement", u"1", u"complete_type", u"8", "a figure that the game counts"},
        {u"Area", u"0", u"mapName", u"atlantis", "a map of content/maps"},
        {u"Umbrella", u"0", u"@flag", u"0", "Umbrella.txt:1: expected a row with flag 1"},
        {u"Menu", u"17", u"@flag", u"0", "something that lets the player find it"},
        {u"chips", u"472", u"sizeWidth", u"3", "as in maps/models.txt"},
        {u"chips", u"650", u"type", u"4", "id 650, .*expected 0"},
        {u"chips", u"470", u"buildTime", u"60", "buildTime.: expected 0"},
    };
    // The expected texts are regular expressions found anywhere in a problem, so the dots in
    // ".tab." stand for whatever quotes the name. Contains lets other problems stand beside the
    // expected one.
    for (const auto& [table, id, column, value, problem] : cases)
        EXPECT_THAT(ProblemsOf(WithCell(table, id, column, value)),
                    testing::Contains(testing::ContainsRegex(problem)))
            << problem;
}

TEST(CheckContent, ATableThatCannotGrowSaysWhy) {
    Content content = RealContent();
    // The new row takes MAX_ID as its id and goes behind the last one, which makes 13 rows of 12.
    // The file has to end in a newline, or the text would lengthen the last row instead of adding
    // one.
    const std::string row = std::to_string(ClerkTaskData::MAX_ID) + "\t見回り\t0\n";
    Bytes& file = content.tables.at(u"ClerkTask.txt");
    file.insert(file.end(), row.begin(), row.end());
    EXPECT_THAT(
        ProblemsOf(content),
        testing::Contains(testing::HasSubstr("12 rows, not 13: the code knows what each of them means")));
}

TEST(CheckContent, AMissingTableIsNoCrash) {
    // The loop runs over the shared content and erases from a fresh copy, so its iterator stays
    // valid and one table at a time is missing.
    for (const auto& [name, file] : RealContent().tables) {
        Content content = RealContent();
        content.tables.erase(name);
        EXPECT_THAT(ProblemsOf(content),
                    testing::Contains(testing::HasSubstr(name.ToUtf8() + ":1: the file is missing")));
    }
}

}  // namespace
}  // namespace game::check
