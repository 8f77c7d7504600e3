/*
 * Checks how texts are numbered and joined for translation, and how the packed content answers
 * when it is asked for a language. The first test works on plain strings, while the others open
 * the packed content through a fixture.
 */
#include "tools/pack/Texts.h"

#include "base/io/AssetReader.h"
#include "tests/base/text/Fixture.h"
#include "tests/support/PackedContent.h"

#include <gmock/gmock.h>

namespace tarvex::Language {
namespace {

TEST(TextsTest, ReleasedTextsKeepTheirNumbers) {
    const pack::TextFiles files =
        pack::JoinTexts({{"なし", "Pear", ""}, {"りんご", "Apple", ""}, {"なし", "None", ""}},
                        "3,text,0-1,りんご\n7,text,1-1,みかん\n");

    // なし comes twice, and its first translation stays. りんご keeps its 3 although its position has
    // changed, and なし gets 7 + 1 = 8.
    EXPECT_EQ(files.english, "なし\tPear\nりんご\tApple\n");
    // The number of the text that is gone isn't given again.
    EXPECT_THAT(files.japaneseTemplate, testing::StartsWith("3,text,1-1,りんご\n8,text,0-1,なし\n9,lib."));
    EXPECT_THAT(files.englishTemplate, testing::StartsWith("3,text,1-1,Apple\n8,text,0-1,Pear\n9,lib."));
}

class PackedTextsTest : public LanguageTest {
  protected:
    PackedTextsTest() {
        // This setting outlives the fixture, so the destructor has to take it back for the tests
        // that follow.
        AssetReader::SetSecurity(true);
        host::assets::Open(support::PackedContent());
        InitStaticFields();
        Init();
    }
    ~PackedTextsTest() override { AssetReader::SetSecurity(false); }
};

TEST_F(PackedTextsTest, OffersJapaneseAndEnglish) {
    std::vector<Text> files;
    for (const LanguagePackFile& offered : GetSystemLanguagePackFiles())
        files.push_back(offered.file);
    EXPECT_THAT(files, testing::UnorderedElementsAre(Text(TARVEX_JAPANESE), Text(TARVEX_ENGLISH)));
}

TEST_F(PackedTextsTest, AnOlderPartialPackStillFindsItsTexts) {
    ASSERT_TRUE(SetLanguagePack(u"fr.csv", host::files::Read(FRENCH_PACK).value(), false));
    EXPECT_EQ(TranslateText(u"エラー", true), u"Erreur");
    EXPECT_EQ(TranslateText(u"スキップ", true), u"Passer");
    // The pack has no line for this one, so the English text takes its place.
    EXPECT_EQ(TranslateText(u"肉まん", true), u"Pork Bun");
}

}  // namespace
}  // namespace tarvex::Language
