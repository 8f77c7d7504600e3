/*
 * Lays out texts with tags in a TextLayout and checks line breaks, alignment, typing and
 * pictographs. A test sets size and text, then either flushes the layout to see the whole text at
 * once or calls Frame to watch it being typed. Measurements are compared with Font::PlainWidth or
 * with multiples of 12, the usual size of a Japanese letter; drawings are judged by their bounds
 * or single pixels. Pictographs and replaced words are registered on the class rather than on a
 * layout, so they outlast the text that uses them.
 */
#include "base/port/Config.h"
#include "base/text/TypedText.h"
#include "tests/base/graphics/TextPicture.h"

namespace tarvex {

using G = Graphics;

// One layout serves a whole test, so settings such as its anchor or text format stay in force for
// later calls of Set.
class TextLayouts : public TextPictureTest {
  protected:
    TextLayouts() { layout_.SetColor(G::WHITE); }

    // Flush ends the typing at once; without it a new text has no letters typed yet and would
    // measure 0. The default of -1 sets no limit on width or height.
    void Set(const Text& text, float width = -1, float height = -1) {
        layout_.SetSize(width, height);
        layout_.SetText(text);
        layout_.Flush();
    }
    void Draw(int scrollV = 0) {
        TextPictureTest::Draw([&](G& g) { layout_.Draw(g, 10, 10, scrollV); });
    }
    /// Rows in which something is drawn, in units of the line height.
    int Lines() const { return (layout_.GetHeight() + 11) / 12; }

    TextLayout layout_{false, false};
};

TEST_F(TextLayouts, BreakLines) {
    struct Row {
        Text text;
        float width;
        int lines, textWidth;
    };
    // Five letters need 60; a width of 36 holds three, so the widest line has 36. Both the br tag
    // and a newline break, a lone carriage return doesn't, and an empty text has no lines at all.
    const Row japanese[] = {
        {u"あいうえお", -1, 1, 60},
        {u"あいうえお", 36, 2, 36},
        {u"あい<br>うえ\nお", 100, 3, 24},
        {u"あい うえお", 40, 2, 40},
        {u"", 30, 0, 0},
        {u"あ\rい", 100, 1, 24},
    };
    for (const Row& row : japanese) {
        Set(row.text, row.width);
        EXPECT_EQ(Lines(), row.lines) << row.text.ToUtf8();
        EXPECT_LE(layout_.GetTextWidth(), row.textWidth) << row.text.ToUtf8();
        // The allowance of 5 covers spaces, which are narrower than a letter and of no fixed width
        // here.
        EXPECT_GE(layout_.GetTextWidth(), row.textWidth - 5) << row.text.ToUtf8();
    }
    // Four characters need 48, yet the text stays on one line of 36, because the full stop may
    // stand beyond the edge.
    layout_.SetTextFormat(true);
    Set(u"あいう。", 36);
    EXPECT_EQ(Lines(), 1);

    SetLanguage(Language::TARVEX_ENGLISH);
    const float words = Font().PlainWidth(u"one two");
    Set(u"one two three", words + 5);
    // The first line is exactly as wide as its two words; the space before the break isn't
    // counted.
    EXPECT_EQ(layout_.GetTextWidthF(), words);
    EXPECT_EQ(Lines(), 2);
    Set(u"incomprehensibilities", 50);
    EXPECT_GE(Lines(), 3);

    // The line holds the word without its last letter, so it must be split. What is left continues
    // with the next words on the second line instead of taking a line of its own.
    const float longWord = Font().PlainWidth(u"Congratulation");
    Set(u"<co=FFFFFF>Congratulations, one two", longWord);
    EXPECT_EQ(Lines(), 2) << "the rest of a word that is too long begins a line of whole words";
    TextLayout::AddPictograph(u"box", MakeBoxes({{G::RED, {0, 0, 24, 12}}}), 0, 1, 0, 0, 0, 100, false);
    // The word with its picture needs 24 more than its letters, but 20 are available, so all of it
    // moves to the next line rather than breaking beside the picture.
    Set(u"pay +<pic=box>100", Font().PlainWidth(u"pay +100") + 20);
    EXPECT_EQ(layout_.GetTextWidthF(), Font().PlainWidth(u"+100") + 24) << "the picture is part of its word";
}

TEST_F(TextLayouts, BreakJapaneseWhereItReadsWell) {
    const struct {
        Text text;
        int width;               // in letters
        std::vector<int> lines;  // how many letters each has
        float height = -1;
    } rows[] = {
        {u"人をタップすると、くわしい画面が開きます。", 11, {11, 10}},
        {u"人をタップすると、くわしい画面が開きます。", 12, {9, 12}},
        {u"新しく売り場を設置できるようになりました！", 15, {7, 14}},
        {u"あしたは、もっといい。", 10, {5, 6}},
        {u"これは「とてもいいお店」です", 11, {3, 11}},
        {u"ああああああああ", 4, {4, 4}},
        {u"お店に来た人の数です。<br>あと少し", 8, {7, 4, 4}},
        {u"さて店長、そろそろ品出しの時間です。", 17, {5, 13}},
        {u"四十か国を探した答えがここにあった。", 16, {8, 10}},
        {u"どちらも「あきない」でございます。", 16, {4, 13}},
        {u"お茶と水、どうぞ", 4, {4, 4}, 24},
        {u"お茶と水、どうぞ", 4, {3, 2, 3}, 48},
    };
    for (const auto& row : rows) {
        layout_.SetSize(static_cast<float>(row.width * 12), row.height);
        layout_.SetText(row.text);
        std::vector<int> lines;
        // The text isn't flushed, so its lines can be watched growing. StringWidth gives the typed
        // part of the current line, and a count of one letter marks a new line. This needs letters
        // 12 wide and one letter for each Frame; a line whose first step showed two would be
        // missed.
        while (!layout_.IsEnd()) {
            layout_.Frame();  // types one letter
            const int letters = layout_.StringWidth() / 12;
            if (letters == 1) lines.push_back(0);
            lines.back() = letters;
        }
        EXPECT_EQ(lines, row.lines) << row.text.ToUtf8();
    }
}

TEST_F(TextLayouts, BreakEnglishWhereItReadsWell) {
    SetLanguage(Language::TARVEX_ENGLISH);
    // The box is exactly as wide as the first text, so filling lines greedily would break right
    // after it. The longest line shows where the break really came: after a sentence or a comma,
    // or earlier so that "well" isn't left alone. In the last row the greedy break is kept.
    const struct {
        Text whole;  // that just fits
        Text text, longest;
    } rows[] = {
        {u"Now then, boss. Those shelves won't stock",
         u"Now then, boss. Those shelves won't stock themselves.", u"Those shelves won't stock themselves."},
        {u"You can start anew, and carry things", u"You can start anew, and carry things over.",
         u"and carry things over."},
        {u"Nothing here ends", u"Nothing here ends well", u"Nothing here"},
        {u"Nobody knows why", u"Nobody knows why it is so", u"Nobody knows why"},
    };
    for (const auto& row : rows) {
        Set(row.text, Font().PlainWidth(row.whole));
        EXPECT_EQ(Lines(), 2) << row.text.ToUtf8();
        EXPECT_EQ(layout_.GetTextWidthF(), Font().PlainWidth(row.longest)) << row.text.ToUtf8();
    }
}

TEST_F(TextLayouts, KeepWordsWholeThatJustFit) {
    SetLanguage(Language::TARVEX_ENGLISH);
    const Finally reset([] { Font::SetScreenScale(100); });
    // These scales give widths with fractions. A text in a box of exactly its own measured width
    // must still fit, so measuring and breaking have to agree; adding one word at a time tries
    // many different sums.
    for (const float scale : {133.0f, 150.0f, 225.0f}) {
        Font::SetScreenScale(scale);
        Text text = u"Please";
        for (const char16_t* word : {u" check", u" your", u" connection", u" and", u" try", u" again"}) {
            text = text + Text(std::u16string_view(word));
            Set(text, Font().PlainWidth(text));
            EXPECT_EQ(Lines(), 1) << text.ToUtf8() << " at " << scale;
        }
    }
}

TEST_F(TextLayouts, AlignInTheBox) {
    const auto draw = [&](const Text& text) {
        Set(text, 100, 60);
        Draw();
        return Around();
    };
    const Rect at = draw(u"凸");
    // A letter of 12 in a box of 100 by 60 leaves 88 and 48 free. Right and bottom use all of
    // that, centre and middle half of it: 44 and 24.
    const struct {
        Text tag;
        int dx, dy;
    } rows[] = {{u"<po=c>凸", 44, 0}, {u"<po=rb>凸", 88, 48}, {u"<po=m>凸", 0, 24}};
    for (const auto& row : rows)
        EXPECT_EQ(draw(row.tag), Rect(at.X + row.dx, at.Y + row.dy, at.Width, at.Height)) << row.tag.ToUtf8();
    layout_.SetAnchor(G::ANCHOR_RIGHT | G::ANCHOR_BOTTOM);
    layout_.SetLineSpace(3);
    // Two lines with a space of 3 are 12 + 3 + 12 = 27 high and start 15 higher than a single line
    // would. The anchor comes from the layout this time, as the text has no position tag.
    EXPECT_EQ(draw(u"凸<br>凸"), Rect(at.X + 88, at.Y + 48 - 15, at.Width, at.Height + 15));
}

TEST_F(TextLayouts, ReadTags) {
    const auto colors = [&](const Text& text) {
        Set(text);
        Draw();
        // The squares cover x 10 to 22 and 22 to 34, so these points lie near their middles.
        return std::pair(At(16, 17), At(28, 17));
    };
    const int white = G::WHITE;
    EXPECT_EQ(colors(u"<co=00B0F0>■</co>■"), std::pair(G::GetColorOfRGB(0, 0xB0, 0xF0), white));
    EXPECT_EQ(colors(u"<co=255, 0,0>■<co=0070C0FF>■").first, G::RED);
    EXPECT_EQ(At(28, 17), G::GetColorOfRGB(0x70, 0xC0, 0xFF));
    // Three parts with commas are decimal, but a single value is hexadecimal however short it is:
    // 255 is read as 0x000255, which gives 0, 2 and 0x55.
    EXPECT_EQ(colors(u"<co=255>■").first, G::GetColorOfRGB(0, 2, 0x55));
    EXPECT_THROW(Set(u"<co=1,x,2>■"), port::FormatException);
    // A text that can't be read leaves the previous one in place.
    EXPECT_EQ(layout_.GetText(), u"<co=255>■");

    struct Row {
        Text text, same;
    };
    // The second text has the width that the first should have. Known tags take no room, unknown
    // ones and a lone closing tag are shown as they stand, and a bracket followed by 40 digits
    // loses just its "<". A picture that isn't registered leaves nothing.
    const Row rows[] = {
        {u"a<st=0>b</st>", u"ab"},
        {u"a<bo=FF0000>b</bo>c", u"abc"},
        {u"a<nothing>b", u"a<nothing>b"},
        {u"</po>", u"</po>"},
        {u"a < b", u"a < b"},
        {u"a<0123456789012345678901234567890123456789>b", u"a0123456789012345678901234567890123456789>b"},
        {u"a<pic=unknown>b", u"ab"},
    };
    for (const Row& row : rows) {
        Set(row.text);
        EXPECT_EQ(layout_.GetTextWidthF(), Font().PlainWidth(row.same)) << row.text.ToUtf8();
    }
    Set(u"ab<si=24>凸</si>");
    EXPECT_EQ(layout_.GetTextWidthF(), Font().PlainWidth(u"ab") + 24);
    EXPECT_EQ(layout_.GetHeight(), 24);
    Set(u"凸<br><si=8>凸");
    // The small letter sits in the middle of a 12 high line, so it begins 2 below the line's top:
    // 12 + 2 + 8 = 22.
    EXPECT_EQ(layout_.GetHeight(), 22) << "in the middle of a line of the usual height";

    // RemoveTag keeps the btn tag. The two functions below it take out one kind of tag each, and
    // the colour version removes the closing tag as well.
    EXPECT_EQ(TextLayout::RemoveTag(u"<co=0,1,2>a</co><pic=x>b<br>c<btn=1>"), u"abc<btn=1>");
    EXPECT_EQ(TextLayout::RemoveColorTag(u"<co=FF>a</co><si=5>"), u"a<si=5>");
    EXPECT_EQ(TextLayout::RemovePositionTag(u"<po=c>a<co=FF>"), u"a<co=FF>");
}

TEST_F(TextLayouts, ShowATypedTagAsItIs) {
    for (const Text& typed : std::vector<Text>{u"I <3 Tea", u"<co=255,0,0>A<br>B", u"<pic=idea>",
                                               u"<x and a tag far away, very far>"}) {
        // AsTyped keeps brackets in a typed text from being read, while the colour tag around it
        // still works: the width is that of the typed characters alone, and a typed br doesn't
        // break the line.
        Set(Concat(u"<co=FF0000>", AsTyped(typed), u"</co>"));
        EXPECT_EQ(layout_.GetTextWidthF(), Font().PlainWidth(typed)) << typed.ToUtf8();
        EXPECT_EQ(Lines(), 1);
    }
}

TEST_F(TextLayouts, ShrinkToFit) {
    TextLayout fitted(true, false);
    fitted.SetFontSize(24);
    fitted.SetSize(100, 30);
    fitted.SetText(u"あいうえおかきくけこ");
    EXPECT_EQ(fitted.GetRenderingRequestFontSize(), 24);
    // At size 15, six letters fit across 100 and two lines are 30 high. At 16 two lines would need
    // 32, so 15 is the limit.
    EXPECT_LE(fitted.GetRenderingFontSize(), 15);
    EXPECT_LE(fitted.GetHeight(), 31);
    fitted.SetText(u"あ");
    // The size is sought afresh from the requested 24 for a new text, not from the last result. In
    // a box that nothing fits, the search ends at 1.
    EXPECT_EQ(fitted.GetRenderingFontSize(), 24);
    fitted.SetSize(1, 1);
    fitted.SetText(u"あいうえおかきくけこ");  // can't
    EXPECT_EQ(fitted.GetRenderingFontSize(), 1);
}

TEST_F(TextLayouts, TypeThemselvesOut) {
    // Moves the clock on and raises checkCount_ together, as a passing frame would.
    const auto advance = [](int ms) {
        host::clock::Advance(host::clock::kTicksPerSecond * ms / 1000);
        Config::checkCount_++;
    };
    layout_.SetText(u"あいうえおかきくけこ");
    EXPECT_EQ(layout_.StringWidth(), 0);
    layout_.Frame();
    EXPECT_EQ(layout_.StringWidth(), 12);
    layout_.Frame();
    EXPECT_EQ(layout_.StringWidth(), 24) << "a second step in one frame";
    // Two letters are typed and eight remain. They aren't finished after 350 ms but are after 400,
    // which agrees with 50 ms a letter.
    advance(350);
    layout_.Frame();
    EXPECT_FALSE(layout_.IsEnd());
    advance(50);
    layout_.Frame();
    EXPECT_TRUE(layout_.IsEnd());
    EXPECT_EQ(layout_.GetNextHeight(), 12);

    layout_.Reset();
    EXPECT_FALSE(layout_.IsEnd());
    layout_.Flush();
    advance(10);
    layout_.Frame();
    EXPECT_TRUE(layout_.IsEnd());

    SetLanguage(Language::TARVEX_ENGLISH);
    layout_.SetSpeed(1000);
    // GetSpeed gives the value adjusted to the language, not the one that was set: half as much
    // again in English.
    EXPECT_EQ(layout_.GetSpeed(), 1500);
}

TEST_F(TextLayouts, BlinkAndScroll) {
    Set(u"<bl=2>凸");
    std::string shown;
    for (int i = 0; i < 6; i++) {
        // Drawing comes before Frame, so the first mark shows the state at the start: two frames
        // visible, then two hidden.
        Draw();
        shown += Count() > 0 ? 'x' : '.';
        layout_.Frame();
    }
    EXPECT_EQ(shown, "xx..xx");

    Set(u"凸<br>凹", 100, 12);
    // Scrolled by one line in a box one line high, the second letter stands where a first line
    // would, and the first is cut off. It must match the same letter drawn alone.
    Draw(12);
    const Rect second = Around();
    Set(u"凹", 100, 12);
    Draw();
    EXPECT_EQ(second, Around());
}

TEST_F(TextLayouts, ShowPictographs) {
    const Ref<Seb> boxes = MakeBoxes({{G::RED, {0, 0, 12, 12}}, {G::BLUE, {0, 0, 12, 12}}});
    TextLayout::AddPictograph(u"box", boxes, 0, 1, 0, 0, 2, 100, false);
    Set(u"凸<pic=box>凸");
    // The picture is 12 wide and takes 14, with the two spare columns after it: it covers x 22 to
    // 33, and x 35 is still black.
    EXPECT_EQ(layout_.GetTextWidth(), 12 + 14 + 12);
    Draw();
    EXPECT_EQ(At(23, 12), G::RED);
    EXPECT_EQ(At(33, 20), G::RED);
    EXPECT_EQ(At(35, 12), G::BLACK);

    // The picture grows with the text size, from 12 to 24, and the number after its name picks the
    // second, blue box.
    Set(u"<si=24><pic=box,1>");
    Draw();
    EXPECT_EQ(Around(), Rect(10, 10, 24, 24));
    EXPECT_EQ(At(20, 20), G::BLUE);

    Set(u"<pic=box,∞,2>");
    std::string frames;
    for (int i = 0; i < 6; i++) {
        Draw();
        frames += At(15, 15) == G::RED ? 'r' : 'b';
    }
    // The box changes after two draws. Draws are what count, not calls of Frame, and the count
    // wasn't restarted by the new text, so the first two red ones are already used up.
    EXPECT_EQ(frames, "bbrrbb") << "two draws came before";

    TextPictureTest::Draw([&](G& g) {
        TextLayout::SetPictographVisible(false);
        layout_.Draw(g, 10, 10);
    });
    EXPECT_EQ(Count(), 0);
    Draw();
    EXPECT_GT(Count(), 0) << "each paint begins with them";

    // The failed Set leaves the earlier picture tag in the layout. Once the picture is removed,
    // that same text draws nothing, so pictures are looked up when drawing.
    EXPECT_THROW(Set(u"<pic=box,first>"), port::FormatException);
    TextLayout::RemovePictograph(u"box");
    Draw();
    EXPECT_EQ(Count(), 0);
    EXPECT_NO_THROW(Set(u"<pic=box,first>")) << "the values of an unknown picture aren't read";
}

TEST_F(TextLayouts, FollowTheLanguage) {
    G::SetAutoTextLayout(true);
    const Text text = u"<co=FFFFFF>りんご</co>";
    const auto draw = [&] {
        TextPictureTest::Draw([&](G& g) { g.DrawString(text, 10, 10); });
        return Around().Width;
    };
    // The layout gets its text before the language changes and isn't set again, so the last check
    // shows that it translates later on.
    Set(u"りんご");
    EXPECT_LE(draw(), 36);
    SetLanguage(Language::TARVEX_ENGLISH);
    EXPECT_GT(Font().StringWidth(u"りんご"), 60);
    EXPECT_LE(draw(), 36) << "the table has no such text with tags";
    Draw();
    EXPECT_GT(Around().Width, 60) << "a layout made before";
}

TEST_F(TextLayouts, ReplaceWords) {
    // An empty word could match anywhere; the results below contain no x, so it is ignored.
    TextLayout::SetReplaceWord(u"", u"x");
    TextLayout::SetReplaceWord(u"店", u"デパート");
    // The table is shared, so the entry is neutralised by replacing the word with itself.
    const Finally reset([] { TextLayout::SetReplaceWord(u"店", u"店"); });
    EXPECT_EQ(TextLayout::Replace(u"<0>の店", u"私"), u"私のデパート");
    Set(u"店");
    EXPECT_EQ(layout_.GetTextWidth(), 48);
    // The new word contains the old one, so a second pass would lengthen it again. A width of 24
    // means two letters.
    TextLayout::SetReplaceWord(u"店", u"本店");
    EXPECT_NEAR(TextLayout::StringWidthF(Font(), u"店"), 24, 1) << "once";
}

TEST_F(TextLayouts, TypeWholeLettersAndMeasurePicturesByTheirSprites) {
    TextLayout::AddPictograph(u"box", MakeBoxes({{G::RED, {0, 0, 8, 8}}}), 0, 1, 0, 0, 2, 100, false);
    Set(u"<pic=box>");
    // StringWidth counts the 8 of the sprite without the 2 of extra space.
    EXPECT_EQ(layout_.StringWidth(), 8);
    Set(u"<btn=1>");
    EXPECT_EQ(layout_.StringWidth(), 12);

    // This letter lies outside the basic plane and takes two UTF-16 units. Typing one unit at a
    // time would show half a letter, so after each step the picture must be empty or complete. The
    // limit of 100 keeps the loop from running on if the typing doesn't end.
    Set(u"𠮷");
    Draw();
    const int whole = Count();
    layout_.SetText(u"𠮷");
    layout_.SetSpeed(200);
    for (int i = 0; i < 100 && !layout_.IsEnd(); i++) {
        layout_.Frame();
        Draw();
        EXPECT_TRUE(Count() == 0 || Count() == whole) << i;
    }
    EXPECT_TRUE(layout_.IsEnd());
}

}  // namespace tarvex
