/*
 * Lays out the long texts of the tables in the windows that show them and checks that they fit, in
 * Japanese and in English. The language is put in force before the test body runs. A table is then
 * walked row by row, and a column's text is translated, cut into pages and measured against its
 * box. A page fails if it stands too high or had to be shrunk too far.
 */
#include "base/graphics/text/TextLayout.h"
#include "base/text/LanguageState.h"
#include "tests/game/content/Tables.h"

namespace game {
namespace {

/// Where a screen shows a column.
struct TextBox {
    int width, height, fontSize, lineSpace;
};

class TextFitTest : public TablesTest, public testing::WithParamInterface<int> {
  protected:
    TextFitTest() {
        tarvex::Language::Register();  // finds the folder of the language's tables
        Speak(GetParam());
    }
    // The language is static, so without this the next test would start in the one chosen here.
    ~TextFitTest() override { tarvex::Language::InitStaticFields(); }

    static void Speak(int language) {
        tarvex::Language::Change([&](tarvex::Language::LanguageState& state) {
            state.priorityLanguage = language;
            // IsJapanese answers for the language set on the line above, so the order matters.
            // Japanese is the language of the source texts and gets no tables.
            if (!state.IsJapanese()) tarvex::Language::LoadTables();
        });
    }

    /// Japanese is never made smaller to fit, and English shouldn't have to be by much.
    static void ExpectFits(const Text& source, const TextBox& box) {
        const Text longName = tarvex::Language::TranslateText(u"いれたてコーヒー", true);
        // Both marks end a page, so "a|b<np>c" is measured as three pages.
        const Text text = tarvex::Language::TranslateText(source, true).Replace(u"|", u"<np>");
        for (const Text& page : text.Split(u"<np>")) {
            tarvex::TextLayout layout;
            layout.SetSize(box.width, box.height);
            layout.SetFontSize(box.fontSize);
            layout.SetLineSpace(box.lineSpace);
            // The placeholders are filled with a long name, since the bare template could measure
            // shorter than what is shown.
            layout.SetText(
                page.Replace(u"<0>", longName).Replace(u"<name>", longName).Replace(u"<r>", longName));
            EXPECT_LE(layout.GetHeight(), box.height + 1) << page.ToUtf8();
            // In whole numbers: a box of size 12 accepts 9 and up, one of size 11 accepts 8.
            EXPECT_GE(layout.GetRenderingFontSize(), box.fontSize * 3 / 4) << page.ToUtf8();
        }
    }

    static void ExpectFits(const auto& table, auto column, const TextBox& box) {
        for (const auto& row : table)
            ExpectFits(row.*column, box);
    }
};

TEST_P(TextFitTest, LongTextsFitTheirWindows) {
    const Text cola = GetParam() == tarvex::Language::JAPANESE ? Text(u"コーラ") : Text(u"Cola");
    // Stops here if the wrong language is in force, as the checks below would then measure other
    // texts.
    ASSERT_EQ(tarvex::Language::TranslateText(u"コーラ", true), cola);
    constexpr TextBox kTalk{200, 70, 12, 5}, kCard{208, 38, 10, 2};
    ExpectFits(Data::talkData, &TalkData::text, kTalk);
    for (const auto column :
         {&AllianceData::findTalk_, &AllianceData::successTalk_, &AllianceData::failTalk_})
        ExpectFits(Data::allianceData, column, kTalk);
    ExpectFits(Data::eventMsgData, &EventMsgData::text_, {180, 70, 12, 2});
    ExpectFits(Data::newsData, &NewsData::text_, {155, 120, 11, 5});
    ExpectFits(Data::manualData, &ManualData::text_, {195, 183, 12, 5});
    ExpectFits(Data::commentData, &CommentData::text_, kCard);
    ExpectFits(Data::dreamData, &DreamData::explain_, {178, 21, 10, 0});
    ExpectFits(Data::areaData, &AreaData::explain_, {190, 26, 12, 0});
    for (const AchievementData& achievement : Data::achievementData)
        ExpectFits(achievement.getExplainText(), {122, 16, 9, 1});
}

INSTANTIATE_TEST_SUITE_P(Languages, TextFitTest,
                         testing::Values(tarvex::Language::JAPANESE, tarvex::Language::ENGLISH));

}  // namespace
}  // namespace game
