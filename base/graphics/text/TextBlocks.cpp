// From a text with tags to blocks at their places.

#include "base/graphics/DrawingWatch.h"
#include "base/graphics/Graphics.h"
#include "base/graphics/text/TextLayout.h"
#include "base/graphics/text/TextTags.h"
#include "base/port/Profiler.h"
#include "base/port/strings/StringUtil.h"
#include "base/resources/Seb.h"
#include "base/text/Language.h"
#include "base/text/TypedText.h"

#include <algorithm>

namespace tarvex {

namespace {

// These split an anchor into its two directions, so that a tag can replace one and leave the
// other.
constexpr int kHorizontal = Graphics::ANCHOR_LEFT | Graphics::ANCHOR_CENTER | Graphics::ANCHOR_RIGHT;
constexpr int kVertical = Graphics::ANCHOR_TOP | Graphics::ANCHOR_MIDDLE | Graphics::ANCHOR_BOTTOM;

/// Sums of the same widths differ by their rounding.
constexpr float kLeeway = 0.02f;

/// Pixels that a pictograph takes.
float GetWidth(const Pictograph& picture, const std::array<std::optional<int>, 5>& params, int fontHeight) {
    const Seb& seb = *picture.Seb;
    // The second parameter takes precedence over the pictograph's own frame. A frame past the end
    // is measured as the last one, and -1 asks for a box that isn't tied to a frame.
    const int frame = params[1].value_or(picture.Frame);
    const Rect rect =
        frame == -1 ? seb.GetBoundingRect() : seb.GetBoundingRect(std::min(frame, seb.GetMaxFrame() - 1));
    auto right = static_cast<float>(rect.Right()), bottom = static_cast<float>(rect.Bottom());
    picture.Transform.MapPoints(right, bottom);
    const int units =
        (params[3].value_or(picture.X) + picture.Margin + ToInt(right + 0.9f)) * picture.Scale / 100;
    // Units are pixels in a font of height 12, so 11 units take 22 pixels at height 24. The small
    // addition keeps a product that came out just under a whole number from losing a pixel.
    return static_cast<float>(ToInt(static_cast<float>(fontHeight) / 12 * static_cast<float>(units) + 0.01f));
}

// --- Where a line may end --------------------------------------------------------------------------------

enum class Script { Hiragana, Katakana, Kanji, Latin, Other };

Script ScriptOf(char16_t c) {
    if (c >= u'ぁ' && c <= u'ゟ') return Script::Hiragana;
    if ((c >= u'゠' && c <= u'ヿ') || (c >= 0xFF66 && c <= 0xFF9F)) return Script::Katakana;
    // Either half of a surrogate pair counts as Kanji, since callers look at one unit at a time.
    if ((c >= 0x3400 && c <= 0x9FFF) || (c & 0xF800) == 0xD800) return Script::Kanji;
    // Digits and ASCII punctuation are Latin too.
    return c > u' ' && c < 0x7F ? Script::Latin : Script::Other;
}

bool IsIn(std::u16string_view letters, char16_t c) {
    return letters.find(c) != letters.npos;
}

// Twice the highest other cost of a break, yet finite, so that a line without a better place can
// still end there.
constexpr float kForbidden = 100;

/// How badly it reads when a line ends after p and the next one begins with c, in a language without blanks
/// between words. `before` is the letter before p.
float GetBreakCost(char16_t before, char16_t p, char16_t c) {
    // In Thai some vowels are written before the consonant that they follow.
    constexpr std::u16string_view kOpening = u"「『（【〈《(｢เแโใไ", kClosing = u"」』）】〉》)｣";
    constexpr std::u16string_view kNeverFirst =
        u"、。，．・：；！？!?,.ー～〜…％%々ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮ､｡ｰｧｨｩｪｫｯｬｭｮﾞﾟะาำๅๆฯ";
    const Script left = ScriptOf(p), right = ScriptOf(c);
    // This outranks what p alone would allow: after 。 a line may end for nothing, but not when 」
    // comes next.
    if (IsIn(kNeverFirst, c) || IsIn(kClosing, c) || IsIn(kOpening, p)) return kForbidden;
    if (IsIn(u"。！？!?… 　", p)) return 0;
    if (IsIn(kClosing, p)) return right == Script::Hiragana ? 4 : 0.3f;  // 「…」と
    if (p == u'、' || IsIn(kOpening, c)) return 0.3f;
    if (p == u'を') return 1;
    if (left == Script::Latin && right == Script::Latin) return 50;
    // A change from hiragana to another script often starts a new phrase, so endings that are
    // common there cost little: 1 in 私は|学校. The prefixes お and ご belong to what follows, and cost
    // more than an unknown ending.
    if (left == Script::Hiragana && right != Script::Hiragana) {
        if (IsIn(u"てばら", p)) return 0.7f;
        if (IsIn(u"がはにでもへとやかねよ", p)) return 1;
        if (IsIn(u"のたるういくな", p)) return 1.3f;  // it describes what follows
        return IsIn(u"おご", p) ? 5 : 4;              // 利き手
    }
    if (left == Script::Hiragana) {
        // Between two hiragana, p passes for a particle only when no hiragana stands before it:
        // 本は|ある costs 1.5, while a break inside a longer run of hiragana costs 6.
        const bool isParticle = IsIn(u"がはにでともへの", p) && ScriptOf(before) != Script::Hiragana;
        return !isParticle ? 6 : p == u'の' ? 2 : 1.5f;
    }
    // A hiragana after a Kanji is mostly the ending of the same word, as in 食べる, hence the high
    // cost.
    if (right == Script::Hiragana) return left == Script::Kanji ? 9 : left == Script::Katakana ? 4 : 7;
    const bool counted = p >= u'0' && p <= u'9';  // 100円
    return counted || (left == right && left != Script::Other) ? 7 : 3;
}

/// The same at a blank after p, in the other languages.
float GetWordBreakCost(char16_t p) {
    return IsIn(u".!?", p) ? 0 : IsIn(u",;:", p) ? 0.3f : 1;
}

/// How badly a paragraph reads for the room that is left in one of its lines, given the part that is filled.
/// Of two lines each may be a phrase; more of them should be filled. The last one may be short, but not a
/// single word.
float GetFillCost(float filled, bool isLast, bool isLong) {
    // A last line that is a tenth full costs 1.5, and from 0.4 on it costs nothing. Any other line
    // that is half full costs 1, or 2 when the paragraph is long.
    if (isLast) return 5 * std::max(0.4f - filled, 0.0f);
    return static_cast<float>(isLong ? 4 : 2) * std::max(1 - filled, 0.0f);
}

}  // namespace

/// Reads the text into letters and pictures, breaks them into lines and places these.
class TextLayout::Maker {
  public:
    Maker(TextLayout& layout, const Font& font)
        : layout_(layout), baseFont_(font), japaneseStyle_(Language::IsJapaneseStyleTextLayout()) {
        // Translation comes before any tag is read, so tags in the translated text count as well.
        // With <br> turned into a line feed, it needs no rule of its own.
        text_ = Language::TranslateText(Language::TranslateConsoleText(layout.text_));
        text_ = Language::UnicodeToChanakya(text_).Replace(u"<br>", u"\n");
        // This style is in force before the first tag, so styles_ is never empty.
        styles_.push_back({.font = font,
                           .color = layout.color_,
                           .horizontal = layout.anchor_ & kHorizontal,
                           .vertical = layout.anchor_ & kVertical});
    }

    // Items are measured first, lines are ranges of items, and blocks are made from lines, so the
    // order is fixed. The lists aren't emptied at the start: a Maker serves for one run, and
    // another try needs a new one.
    void Make() {
        ReadItems();
        BreakLines();
        if (isMarkFirst_) KeepMarksBack();
        PlaceLines();
        layout_.textWidth_ = textWidth_;
        layout_.blocks_ = std::move(blocks_);
    }

  private:
    /// What is in force from one tag to the next.
    struct Style {
        Font font;
        int color = 0, blink = 0;
        std::optional<int> borderColor = {};
        int horizontal = 0, vertical = 0;
        int column = 0;  // each begins at the top
    };

    /// A letter with the marks on it, a picture or the end of a paragraph.
    struct Item {
        enum class Kinds { Letter, Picture, End };
        Kinds kind;
        // The end moves on when marks are joined to the letter.
        int begin, end;  // in the text
        float width;
        // An index, because styles_ may move its elements as it grows.
        std::size_t style;
        std::size_t picture = 0;  // in pictures_
    };
    using Kinds = Item::Kinds;

    /// Items up to the next line's first are passed over.
    struct Line {
        // The end is exclusive, and the item that ends a paragraph lies outside of its line.
        std::size_t begin, end;
    };

    // --- The items ---------------------------------------------------------------------------------------

    void ReadItems() {
        for (int i = 0; i < text_.Length(); i = next_) {
            // One unit is the least that is consumed. ReadTag and ReadLetter move next_ further
            // for a whole tag or a surrogate pair.
            next_ = i + 1;
            if (text_[i] != u'<' || !ReadTag(i)) ReadLetter(i);
        }
        // Closes the last paragraph, so even an empty text has one item and one line.
        AddItem(Kinds::End, text_.Length(), 0);
    }

    /// True when nothing of it is left to be drawn as text.
    bool ReadTag(int i) {
        if (i + 1 < text_.Length() && text_[i + 1] == kTypedMark) return false;
        const int end = text_.IndexOf(u'>', i);
        if (end < 0) return false;
        // Here next_ still points just behind the "<": only that letter vanishes, and the rest is
        // read as text.
        if (end - i > TextTags::kLongest) return true;
        const Text tag = text_.Substring(i + 1, end);
        // Names that end in "=" match as a prefix, the others only as a whole, so "/color" isn't
        // taken for "/co".
        const auto rule = std::ranges::find_if(kRules, [&](const Rule& r) {
            return r.name.ends_with(u'=') ? tag.StartsWith(r.name) : tag == r.name;
        });
        // An unknown tag stays visible, as its "<" is then read like any letter.
        if (rule == std::end(kRules)) return false;
        next_ = end + 1;
        // Every known tag adds a copy, so items that were read before keep their look. A picture's
        // tag does so too, which MakeBlocks relies on.
        styles_.push_back(styles_.back());
        // Without a "=" the search gives -1 and the value is the whole tag, which such rules
        // ignore. A rule must not add a style, since that could move the one it was handed.
        rule->apply(*this, styles_.back(), tag.Substring(tag.IndexOf(u'=') + 1));
        return true;
    }

    struct Rule {
        std::u16string_view name;  // with "=" where a value follows
        void (*apply)(Maker& m, Style& style, const Text& value);
    };
    static const Rule kRules[13];

    // The style stays as it is, so the end of a size doesn't end what "st=" has set.
    static void SetFont(Style& style, Font font) {
        font.SetStyle(style.font.GetStyle());
        style.font = font;
    }

    static void SetAlignment(Style& style, std::u16string_view letters) {
        // The names stand in the order of the anchor bits: "r" has index 2, so it is the first bit
        // shifted twice. A direction without a letter in the value keeps its alignment; "rb" sets
        // both.
        const auto choose = [&](int& alignment, std::u16string_view names, int first) {
            for (std::size_t i = 0; i < names.size(); i++) {
                if (IsIn(letters, names[i])) alignment = first << i;
            }
        };
        choose(style.horizontal, u"lcr", Graphics::ANCHOR_LEFT);
        choose(style.vertical, u"tmb", Graphics::ANCHOR_TOP);
        // Counted even if the alignment stays the same, as PlaceLines goes back to the top
        // whenever the number changes.
        style.column++;
    }

    Item& AddItem(Kinds kind, int i, float width) {
        // The item ends at next_, so the caller has to move that past the letter beforehand.
        return items_.emplace_back(Item{kind, i, next_, width, styles_.size() - 1});
    }

    void ReadLetter(int i) {
        const char16_t c = text_[i];
        if (c == u'\n') {
            AddItem(Kinds::End, i, 0);
            return;
        }
        if (c == u'\r') return;
        const bool pair =
            (c & 0xFC00) == 0xD800 && i + 1 < text_.Length() && (text_[i + 1] & 0xFC00) == 0xDC00;
        if (pair) next_++;
        const float width = styles_.back().font.PlainWidth(text_.View().substr(i, pair ? 2 : 1));
        // A letter without width makes no item of its own. It is joined to the item before when
        // both units are 0x100 or above, so that no line can end between a letter and its mark.
        if (width > 0)
            AddItem(Kinds::Letter, i, width);
        else if (c >= 0x100 && i > 0 && text_[i - 1] >= 0x100 && !items_.empty())
            items_.back().end = next_;  // a mark on the letter before it
    }

    void ReadPicture(TextBlock::Kinds kind, const Text& value) {
        const std::vector<Text> parts = StringUtil::Split(value, u",");
        const Font& font = styles_.back().font;
        TextBlock picture;
        picture.kind = kind;
        const bool button = kind == TextBlock::Kinds::Button;
        const Ref<Pictograph> pictograph =
            button ? nullptr : GetPictograph(parts.empty() ? Text(u"") : parts[0]);
        // A button's values start at params[0]. A pictograph has its name there, so params[0]
        // stays unset and the others keep their index. An unknown name reads no values, and
        // surplus ones are ignored.
        const std::size_t values = button || pictograph ? std::min(parts.size(), picture.params.size()) : 0;
        for (std::size_t i = button ? 0 : 1; i < values; i++)
            picture.params[i] = TextTags::ReadParameter(parts[i]);
        if (button) {
            picture.width = static_cast<float>(font.GetHeight() + 2);
        } else if (pictograph) {
            picture.pictograph = pictograph;
            picture.width = GetWidth(*pictograph, picture.params, font.GetHeight());
        }
        // The item covers no text, as it begins and ends at next_. Its index is the size before
        // the picture is added, so these two statements can't change places.
        AddItem(Kinds::Picture, next_, picture.width).picture = pictures_.size();
        pictures_.push_back(std::move(picture));
    }

    // --- The lines ---------------------------------------------------------------------------------------

    bool Fits(float width) const { return width <= layout_.width_ + kLeeway; }
    bool IsBlank(std::size_t i) const {
        return items_[i].kind == Kinds::Letter && text_[items_[i].begin] == u' ';
    }
    /// Pictures count as a letter of no script.
    char16_t LetterAt(std::size_t i) const {
        return items_[i].kind == Kinds::Letter ? text_[items_[i].begin] : u'\0';
    }

    /// Where the box has room for more lines, so that none begins with a mark.
    void KeepMarksBack() {
        // The earlier lines are put aside, because the stricter rule may need more of them than
        // the box can hold.
        std::vector<Line> fewest = std::exchange(lines_, {});
        // From here on FindWays counts a forbidden break as a fault, which weighs more than
        // another line.
        keepsMarksBack_ = true;
        BreakLines();
        int height = 0;
        for (const Style& style : styles_)
            height = std::max(height, style.font.GetHeight());
        const auto lines = static_cast<int>(lines_.size());
        // The tallest font of the text stands for every line: three lines of 12 with a space of 2
        // need 40.
        const int needed = lines * height + (lines - 1) * layout_.lineSpace_;
        if (layout_.height_ < static_cast<float>(needed)) lines_ = std::move(fewest);
    }

    void BreakLines() {
        const bool breaks = layout_.multiLine_ && layout_.width_ != -1;
        float width = 0;
        for (std::size_t begin = 0, i = 0; i < items_.size(); i++) {
            width += items_[i].width;
            if (items_[i].kind != Kinds::End) continue;
            // A paragraph that fits, or mustn't be broken, is one line from its first item up to
            // its end.
            if (!breaks || Fits(width))
                lines_.push_back({begin, i});
            else
                BreakParagraph(begin, i);
            begin = i + 1;
            width = 0;
        }
    }

    /// To break what comes before an item.
    struct Way {
        int faults = 0;  // broken words; marks that begin a line, once they are kept back
        int lines = 0;
        float cost = 0;
        std::size_t from = 0;  // where its last line begins
        // Compared in the order of declaration: faults, then lines, then cost, with the start only
        // settling a tie. To reorder the members is to change where lines break.
        auto operator<=>(const Way&) const = default;
    };

    /// Into as few lines as can be, and of all ways to do so the one that reads best.
    void BreakParagraph(std::size_t begin, std::size_t end) {
        std::vector<Way> ways = FindWays(begin, end, false);
        // From three lines on, unfilled room costs twice as much, so the ways are weighed again.
        if (ways.back().lines > 2) ways = FindWays(begin, end, true);
        // In Japanese style a forbidden break is no fault on the first run, so it is recognised by
        // the total cost.
        isMarkFirst_ = isMarkFirst_ || (japaneseStyle_ && ways.back().cost >= kForbidden);
        const auto first = static_cast<std::ptrdiff_t>(lines_.size());
        // Each way knows only where its last line begins, so the lines come out from last to
        // first. The reversal starts at `first` to leave earlier paragraphs alone.
        for (std::size_t i = end; i > begin; i = ways[i - begin].from) {
            const std::size_t from = ways[i - begin].from;
            // A blank is dropped from the end of a line but kept at the end of the paragraph. A
            // hanging mark is dropped only where the line is too wide with it.
            const bool isLeftOut = Hangs(i - 1) && (IsBlank(i - 1) ? i < end : !Fits(WidthOf(from, i)));
            lines_.push_back({from, isLeftOut ? i - 1 : i});
        }
        std::reverse(lines_.begin() + first, lines_.end());
    }

    std::vector<Way> FindWays(std::size_t begin, std::size_t end, bool isLong) const {
        // Entry k is the best way to break the first k items, and entry 0 stands for nothing
        // broken yet. Each entry tries all starts of its last line that fit and builds on the
        // entry for that start, so they are filled in ascending order.
        std::vector<Way> ways(end - begin + 1);
        for (std::size_t i = begin + 1; i <= end; i++) {
            const float cost = i == end ? 0 : GetCostBefore(i, begin);
            const bool isFault = cost >= kForbidden && (!japaneseStyle_ || keepsMarksBack_);
            Way& best = ways[i - begin];
            // A hanging item doesn't count toward the width here, which is why BreakParagraph may
            // have to leave it out.
            float width = Hangs(i - 1) ? 0 : items_[i - 1].width;
            for (std::size_t from = i - 1;; width += items_[--from].width) {
                // A line of one item is accepted even if it is wider than the box, so every entry
                // gets a way.
                if (from < i - 1 && !Fits(width)) break;
                const Way& before = ways[from - begin];
                const float filled = width / std::max(layout_.width_, 1.0f);
                // Four items of 30 in a box of 100, with equal break costs: 3 + 1 costs 0.2 for
                // the first line and 0.5 for the last, and beats 2 + 2 at 0.8.
                const Way way{before.faults + isFault, before.lines + 1,
                              before.cost + cost + GetFillCost(filled, i == end, isLong), from};
                // No lines means that nothing has been found yet, since a real way has at least
                // one.
                if (best.lines == 0 || way < best) best = way;
                if (from == begin) break;
            }
        }
        return ways;
    }

    float GetCostBefore(std::size_t i, std::size_t begin) const {
        const char16_t before = i > begin + 1 ? LetterAt(i - 2) : u'\0';
        if (japaneseStyle_) return GetBreakCost(before, LetterAt(i - 1), LetterAt(i));
        // Only the last blank of a row is a place to break, so the next line doesn't begin with
        // one. Anything else would split a word.
        return IsBlank(i - 1) && !IsBlank(i) ? GetWordBreakCost(before) : kForbidden;
    }

    /// It takes no room at the end of a line: a blank, or a mark that is left out where there is none.
    bool Hangs(std::size_t i) const {
        return japaneseStyle_ ? layout_.format_ && IsIn(u"、。", LetterAt(i)) : IsBlank(i);
    }
    float WidthOf(std::size_t begin, std::size_t end) const {
        float width = 0;
        for (; begin < end; begin++)
            width += items_[begin].width;
        return width;
    }

    // --- Their places ------------------------------------------------------------------------------------

    void PlaceLines() {
        float top = 0;
        int column = 0;
        for (std::size_t i = 0; i < lines_.size(); i++) {
            const bool last = i + 1 == lines_.size();
            // The range reaches to the next line's first item, so items that were passed over
            // still count for height and alignment.
            const std::size_t first = blocks_.size(), next = last ? items_.size() : lines_[i + 1].begin;
            MakeBlocks(lines_[i]);
            // An empty last line is given no height, as after a closing line feed.
            if (last && first == blocks_.size()) break;

            int height = i == 0 ? baseFont_.GetHeight() : 0;
            // The end of a paragraph has the font in which the next one begins.
            const bool isParagraph = i > 0 && items_[lines_[i].begin - 1].kind == Kinds::End;
            for (std::size_t item = lines_[i].begin - (isParagraph ? 1 : 0); item < next; item++) {
                const Style& style = styles_[items_[item].style];
                height = std::max(height, style.font.GetHeight());
                // A new column starts again at the top, beside the lines that are already placed.
                if (std::exchange(column, style.column) != style.column) top = 0;
            }
            // Without a width the box is 0, so centred text has its middle at x = 0 and
            // right-aligned text ends there.
            const float width = WidthOf(lines_[i].begin, lines_[i].end), box = std::max(layout_.width_, 0.0f);
            // The last item decides, so an alignment tag in the middle of a line acts on the whole
            // line.
            const int horizontal = styles_[items_[next - 1].style].horizontal;
            float x = 0;
            if (horizontal == Graphics::ANCHOR_CENTER) x = (box - width) * 0.5f;
            if (horizontal == Graphics::ANCHOR_RIGHT) x = box - width;
            for (std::size_t each = first; each < blocks_.size(); each++) {
                TextBlock& block = blocks_[each];
                block.x = x;
                // Smaller fonts are centred in the height of the line: 12 in 16 starts 2 lower.
                block.y = top + static_cast<float>((height - block.font.GetHeight()) / 2);
                x += block.width;
            }
            textWidth_ = std::max(textWidth_, width);
            top += static_cast<float>(height + (last ? 0 : layout_.lineSpace_));
        }
        Align(top);
    }

    /// Letters between two tags or pictures go together.
    void MakeBlocks(const Line& line) {
        for (std::size_t i = line.begin, next; i < line.end; i = next) {
            const Item& item = items_[i];
            const Style& style = styles_[item.style];
            const bool isPicture = item.kind == Kinds::Picture;
            next = i + 1;
            while (!isPicture && next < line.end && items_[next].kind == Kinds::Letter &&
                   items_[next].style == item.style)
                next++;

            TextBlock& block = blocks_.emplace_back(isPicture ? pictures_[item.picture] : TextBlock());
            block.font = style.font;
            block.color = style.color;
            block.blink = style.blink;
            block.width = WidthOf(i, next);
            if (isPicture) continue;
            block.text = text_.Substring(item.begin, items_[next - 1].end);
            // What follows a picture has no outline, up to the next tag or line.
            const bool followsPicture = i > line.begin && items_[i - 1].style == item.style;
            // Letters with one style are gathered into one block, so an equal style just before
            // this block can only be that of a picture.
            if (!followsPicture) block.borderColor = style.borderColor;
        }
    }

    void Align(float text) {
        const float height = layout_.height_, box = std::max(height, 0.0f);
        // The style at the end of the text decides, and all blocks move by the same offset.
        const int vertical = styles_.back().vertical;
        float offset = 0;
        if (vertical == Graphics::ANCHOR_MIDDLE) offset = (box - text) * 0.5f;
        if (vertical == Graphics::ANCHOR_BOTTOM) offset = box - text;
        // Text that is taller than its box starts at the top rather than above it. With a height
        // of -1 there is no box, and the text may reach above 0.
        if (height != -1) offset = std::max(offset, 0.0f);
        for (TextBlock& block : blocks_)
            block.y += offset;
    }

    TextLayout& layout_;
    // What "/si" and "/st" go back to.
    const Font baseFont_;
    const bool japaneseStyle_;
    Text text_;
    int next_ = 0;  // where reading goes on

    std::vector<Style> styles_;
    std::vector<Item> items_;
    std::vector<TextBlock> pictures_;
    std::vector<Line> lines_;
    std::vector<TextBlock> blocks_;
    float textWidth_ = 0;
    bool isMarkFirst_ = false, keepsMarksBack_ = false;
};

// A closing tag returns to the layout's own value, not to that of an enclosing tag: after two
// "co=", a single "/co" ends both.
const TextLayout::Maker::Rule TextLayout::Maker::kRules[13] = {
    {u"co=", [](Maker&, Style& style, const Text& value) { style.color = TextTags::ReadColor(value); }},
    {u"/co", [](Maker& m, Style& style, const Text&) { style.color = m.layout_.color_; }},
    {u"si=",
     [](Maker&, Style& style, const Text& value) { style.font.SetSize(TextTags::ReadNumber(value)); }},
    {u"/si", [](Maker& m, Style& style, const Text&) { SetFont(style, m.baseFont_); }},
    {u"st=",
     [](Maker&, Style& style, const Text& value) { style.font.SetStyle(TextTags::ReadNumber(value)); }},
    {u"/st", [](Maker& m, Style& style, const Text&) { style.font.SetStyle(m.baseFont_.GetStyle()); }},
    {u"bl=", [](Maker&, Style& style, const Text& value) { style.blink = TextTags::ReadNumber(value); }},
    {u"/bl", [](Maker&, Style& style, const Text&) { style.blink = 0; }},
    {u"bo=", [](Maker&, Style& style, const Text& value) { style.borderColor = TextTags::ReadColor(value); }},
    {u"/bo", [](Maker&, Style& style, const Text&) { style.borderColor.reset(); }},
    {u"po=", [](Maker&, Style& style, const Text& value) { SetAlignment(style, value); }},
    {u"pic=",
     [](Maker& m, Style&, const Text& value) { m.ReadPicture(TextBlock::Kinds::Pictograph, value); }},
    {u"btn=", [](Maker& m, Style&, const Text& value) { m.ReadPicture(TextBlock::Kinds::Button, value); }},
};

// -----------------------------------------------------------------------------------------------------------

Font TextLayout::GetLineFont() const {
    Font font = font_;
    font.AdjustFontSize();
    // Only single lines follow the scale of the language pack.
    const int scale = font.GetFontScale();
    // Worked from left to right in whole numbers: a height of 24 at scale 120 becomes 20, then 16.
    if (multiLine_) font.SetSize(font.GetHeight() * 100 / scale * 100 / scale, false);
    return font;
}

Font TextLayout::Localize(Font font) const {
    if (localizeFontEnable_ && font.IsNeedLocalizeScale()) font.SetSize(font.GetLocalizeScale());
    return font;
}

bool TextLayout::IsTooLarge() const noexcept {
    if (!autoScale_ || height_ <= 0) return false;
    // Lines that are broken to the width can only be too high, by more than one pixel, and a
    // single line only too wide.
    return multiLine_ ? height_ + 1 < static_cast<float>(GetHeight()) : width_ > 0 && width_ < textWidth_;
}

void TextLayout::MakeTextBlocks() {
    const auto sample = Profiler::BeginSample(u"makeTextBlocks");
    if (DrawingWatch::OnLayout) DrawingWatch::OnLayout(text_);
    // Asked before the blocks and the length change, because a text that was at its end is put at
    // the new end below.
    const bool end = IsEnd();
    Font font = GetLineFont();
    const int requested = Localize(font).GetHeight();
    Maker(*this, Localize(font)).Make();
    // One pixel less each time, with all lines broken anew, until the text fits or the size is 1.
    for (int size = font.GetHeight() - 1; size >= 1 && IsTooLarge(); size--) {
        font.SetHeight(size);
        Maker(*this, Localize(font)).Make();
    }
    // If the text is still higher, by the pixel that IsTooLarge lets pass or because even size 1
    // doesn't fit, the box grows. This precedes the test for overArea_, which uses the new height.
    if (autoScale_ && multiLine_ && height_ > 0) height_ = std::max(height_, static_cast<float>(GetHeight()));
    requestFontSize_ = requested;
    stamp_ = currentStamp_;

    length_ = 0;
    for (const TextBlock& block : blocks_)
        length_ += block.Units();
    // The position counts thousandths of a unit.
    if (end) pos_ = length_ * 1000;
    overArea_ = width_ != -1 && height_ != -1 && std::ranges::any_of(blocks_, [this](const TextBlock& block) {
                    return block.x + block.width > width_ + kLeeway ||
                           block.y + static_cast<float>(block.font.GetHeight()) > height_;
                });
}

}  // namespace tarvex
