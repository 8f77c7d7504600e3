/*
 * Tests the two halves of the check on translations: FindShownLiterals, which picks from C++ code
 * the strings a player may see, and Check, which compares such strings with the English text
 * files. The first runs on snippets, the second on a small source tree in a temporary folder.
 */
#include "tools/english/Check.h"

#include "host/Files.h"
#include "tests/support/TempFolder.h"
#include "tools/english/Literals.h"

#include <gmock/gmock.h>

namespace english {
namespace {

using testing::ElementsAre;
using testing::StartsWith;

TEST(LiteralsTest, FindsWhatAPlayerMaySee) {
    // Neighbouring literals join even across a comment, and escapes come out decoded. The quote in
    // '"' opens no string, nor does the mark in 1'000 open a character. A "Not translated" comment
    // behind code covers its own line; one on a line by itself covers the statement that follows,
    // here two lines long.
    const struct {
        const char* code;
        std::vector<std::string> shown;
    } cases[] = {
        {"f(u\"a\" // \"no\"\n u\"b\", \"c\"); /* \"no\" */", {"ab", "c"}},
        {R"(f('"', 1'000, u"a\n\"\u3042", u'\'', "b");)", {"a\n\"あ", "b"}},
        {R"-(f(uR"x(a)"b)x");)-", {"a)\"b"}},
        {R"(Log::Info(Concat(f(), "no")), g("a"); throw port::IOException("no");)", {"a"}},
        {"f(\"a\",\n\"no\",  // Not translated: a key\n\"b\");", {"a", "b"}},
        {"// Not translated: keys\nf({\"no\",\n\"no\"});\ng(\"a\");", {"a"}},
        {"f(\"a\");\n// Nothing below is translated: for developers\ng(\"no\"); g(\"no\");", {"a"}},
    };
    for (const auto& [code, shown] : cases) {
        std::vector<std::string> found;
        for (const Literal& literal : FindShownLiterals(code))
            found.push_back(literal.text);
        EXPECT_EQ(found, shown) << code;
    }
}

TEST(EnglishTest, TellsThePlaceOfEachFault) {
    const support::TempFolder root;
    const auto write = [&](const std::string& file, std::string_view content) {
        host::files::Write((root.Path() / file).string(), content);
    };
    write("content/text/english/a.txt", "りんご\tApple\n上<br>下\tUp<br>down\n");
    write("content/text/english/b.txt",
          "りんご\tApple\nりんご\tPear\n桃\tThe 桃\n<0>個\t<1> pieces\n"
          "<pic=a>桃\t<pic=a>Peach\n<pic=a>栗<0>\t<pic=a> Chestnut<pic=b><0>\n");
    write("content/text/xls/english.lproj/softkey.txt", "買う\tBuy\n");
    // A line break in the code matches <br> here. The second line is used by the code of the map
    // alone, hence the complaint that it belongs to map.txt.
    write("content/text/english/shop.txt", "はい\tYes\n上<br>右\tUp, right\n");
    write("game/screens/map/Map.cpp", R"(f(u"上\n右", u"買う");)");
    // A literal with a tab passes if its parts have English, as 買う and りんご do. すいか has none, so
    // the whole literal is told.
    write("game/shop/Shop.cpp", R"(f(u"上\n下", u"買う\tりんご", u"はい", u"･･･");)"
                                "\n"
                                R"(f(u"りんご\tすいか");)");

    // ElementsAre wants exactly these problems in this order, so it also proves that the other
    // lines pass.
    EXPECT_THAT(Check(root.Path().string()),
                ElementsAre(StartsWith("content/text/english/b.txt:2: りんご is \"Pear\" here"),
                            StartsWith("content/text/english/b.txt:3: "),
                            StartsWith("content/text/english/b.txt:4: "),
                            StartsWith("content/text/english/b.txt:5: "),
                            "game/shop/Shop.cpp:2: no English for: りんご\\tすいか",
                            "content/text/english/shop.txt:2: 上<br>右 belongs to map.txt"));
}

}  // namespace
}  // namespace english
