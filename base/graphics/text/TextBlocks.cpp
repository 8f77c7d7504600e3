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

constexpr int kHorizontal = Graphics::ANCHOR_LEFT | Graphics::ANCHOR_CENTER | Graphics::ANCHOR_RIGHT;
constexpr int kVertical = Graphics::ANCHOR_TOP | Graphics::ANCHOR_MIDDLE | Graphics::ANCHOR_BOTTOM;

/// Sums of the same widths differ by their rounding. A word that was found to fit must not lose its last
/// letter by that, so letters have more leeway.
constexpr float kWordLeeway = 0.01f, kLetterLeeway = 0.02f;

/// Pixels that a pictograph takes.
float GetWidth(const Pictograph& picture, const std::array<std::optional<int>, 5>& params, int fontHeight) {
    const Seb& seb = *picture.Seb;
    const int frame = params[1].value_or(picture.Frame);
    const Rect rect =
        frame == -1 ? seb.GetBoundingRect() : seb.GetBoundingRect(std::min(frame, seb.GetMaxFrame() - 1));
    auto right = static_cast<float>(rect.Right()), bottom = static_cast<float>(rect.Bottom());
    picture.Transform.MapPoints(right, bottom);
    const int units =
        (params[3].value_or(picture.X) + picture.Margin + ToInt(right + 0.9f)) * picture.Scale / 100;
    return static_cast<float>(ToInt(static_cast<float>(fontHeight) / 12 * static_cast<float>(units) + 0.01f));
}

}  // namespace

/// Walks through the text once, character by character.
class TextLayout::Maker {
  public:
    Maker(TextLayout& layout, const Font& font)
        : layout_(layout),
          baseFont_(font),
          font_(font),
          color_(layout.color_),
          horizontal_(layout.anchor_ & kHorizontal),
          vertical_(layout.anchor_ & kVertical),
          lineHeight_(font.GetHeight()),
          japaneseStyle_(Language::IsJapaneseStyleTextLayout()) {
        text_ = Language::TranslateText(Language::TranslateConsoleText(layout.text_));
        text_ = Language::UnicodeToChanakya(text_).Replace(u"<br>", u"\n");
        wordWrap_ = !japaneseStyle_ && layout.multiLine_ && text_.Contains(u" ");
    }

    void Make() {
        for (int i = 0; i < text_.Length(); i = next_) {
            next_ = i + 1;
            if (text_[i] != u'<' || !ReadTag(i)) PlaceLetter(i);
        }
        if (firstOfLine_ < blocks_.size()) FinishLine(0);
        Align();
        layout_.textWidth_ = textWidth_;
        layout_.blocks_ = std::move(blocks_);
    }

  private:
    /// True when nothing of it is left to be drawn as text.
    bool ReadTag(int i) {
        if (i + 1 < text_.Length() && text_[i + 1] == kTypedMark) return false;
        const int end = text_.IndexOf(u'>', i);
        if (end < 0) return false;
        if (end - i > TextTags::kLongest) {
            newBlock_ = true;
            return true;
        }
        const Text tag = text_.Substring(i + 1, end);
        const Rule* rule = FindRule(tag);
        if (!rule) return false;
        next_ = end + 1;
        newBlock_ = true;
        rule->apply(*this, tag.Substring(tag.IndexOf(u'=') + 1));
        return true;
    }

    struct Rule {
        std::u16string_view name;  // with "=" where a value follows
        void (*apply)(Maker& m, const Text& value);
    };
    static const Rule kRules[13];
    static const Rule* FindRule(std::u16string_view tag) {
        const auto rule = std::ranges::find_if(kRules, [&](const Rule& r) {
            return r.name.ends_with(u'=') ? tag.starts_with(r.name) : tag == r.name;
        });
        return rule == std::end(kRules) ? nullptr : &*rule;
    }

    void SetFont(const Font& font) {
        const int style = font_.GetStyle();
        font_ = font;
        font_.SetStyle(style);
        lineHeight_ = std::max(lineHeight_, font_.GetHeight());
    }

    void SetAlignment(std::u16string_view letters) {
        const auto choose = [&](int& alignment, std::u16string_view names, int first) {
            for (std::size_t i = 0; i < names.size(); i++) {
                if (letters.find(names[i]) != letters.npos) alignment = first << i;
            }
        };
        choose(horizontal_, u"lcr", Graphics::ANCHOR_LEFT);
        choose(vertical_, u"tmb", Graphics::ANCHOR_TOP);
        top_ = 0;
    }

    // --- Letters and pictures ----------------------------------------------------------------------------

    bool IsSecondSurrogate(int i) const {
        return i > 0 && (text_[i] & 0xFC00) == 0xDC00 && (text_[i - 1] & 0xFC00) == 0xD800;
    }

    /// It is part of the letter before it.
    bool Joins(int i) const {
        if (IsSecondSurrogate(i)) return true;
        return i > 0 && text_[i] >= 0x100 && text_[i - 1] >= 0x100 && GetAdvance(i) == 0;
    }

    float GetAdvance(int i) const {
        const char16_t c = text_[i];
        if (c == u'\n' || c == u'\r' || IsSecondSurrogate(i)) return 0;
        const bool pair = i + 1 < text_.Length() && IsSecondSurrogate(i + 1);
        return font_.PlainWidth(text_.View().substr(static_cast<std::size_t>(i), pair ? 2 : 1));
    }

    void PlaceLetter(int i) {
        const char16_t c = text_[i];
        const bool joins = Joins(i);
        float advance = joins ? 0 : GetAdvance(i);
        bool breaks = c == u'\n';
        if (!joins && Overflows(advance)) {
            breaks = !(layout_.format_ && (c == u'、' || c == u'。'));
            if (!breaks) {
                advance = 0;
                newBlock_ = true;
            }
        }
        if (c != u' ' && c != u'\n' && BreaksBeforeWord(i, 0)) breaks = true;
        if (breaks) {
            if (c == u' ' && !japaneseStyle_) advance = 0;
            FinishLine(layout_.lineSpace_);
        }
        if (advance > 0 || joins) {
            if (newBlock_) AddBlock();
            if (start_ < 0) start_ = i;
            blocks_.back().text = text_.Substring(start_, i + 1);
            Grow(advance);
        }
        if (c == u' ' && !japaneseStyle_) wordStart_ = true;
    }

    void PlacePicture(TextBlock::Kinds kind, const Text& value) {
        const std::vector<Text> parts = StringUtil::Split(value, u",");
        TextBlock picture;
        picture.kind = kind;
        const bool button = kind == TextBlock::Kinds::Button;
        const Ref<Pictograph> pictograph =
            button ? nullptr : GetPictograph(parts.empty() ? Text(u"") : parts[0]);
        const std::size_t values = button || pictograph ? std::min(parts.size(), picture.params.size()) : 0;
        for (std::size_t i = button ? 0 : 1; i < values; i++)
            picture.params[i] = TextTags::ReadParameter(parts[i]);

        float width = 0;
        if (button) {
            width = static_cast<float>(font_.GetHeight() + 2);
        } else if (pictograph) {
            picture.pictograph = pictograph;
            width = GetWidth(*pictograph, picture.params, font_.GetHeight());
        }
        const bool breaksWord = BreaksBeforeWord(next_, width);
        if (Overflows(width) || breaksWord) FinishLine(layout_.lineSpace_);
        AddBlock();
        TextBlock& block = blocks_.back();
        block.kind = kind;
        block.borderColor.reset();
        block.pictograph = picture.pictograph;
        block.params = picture.params;
        Grow(width);
        // What follows has no outline, up to the next tag or line.
        AddBlock();
        blocks_.back().borderColor.reset();
    }

    void AddBlock() {
        TextBlock& block = blocks_.emplace_back();
        block.font = font_;
        block.color = color_;
        block.blink = blink_;
        block.borderColor = borderColor_;
        newBlock_ = false;
        start_ = -1;
    }

    void Grow(float advance) {
        blocks_.back().width += advance;
        lineWidth_ += advance;
        textWidth_ = std::max(textWidth_, lineWidth_);
    }

    // --- Lines -------------------------------------------------------------------------------------------

    bool Overflows(float advance) const {
        return layout_.multiLine_ && layout_.width_ != -1 &&
               lineWidth_ + advance > layout_.width_ + kLetterLeeway;
    }

    /// At the start of a word that doesn't fit. `from` is where its letters begin, after a picture as wide as
    /// that.
    bool BreaksBeforeWord(int from, float width) {
        if (!wordWrap_ || !std::exchange(wordStart_, false)) return false;
        int i = from;
        while (i < text_.Length() && text_[i] != u' ' && text_[i] != u'\n') {
            if (const int end = SkipTag(i); end > i) {
                i = end;
            } else {
                width += GetAdvance(i++);
            }
        }
        if (i == from || layout_.width_ == -1 || lineWidth_ + width <= layout_.width_ + kWordLeeway)
            return false;
        // Nothing helps a first word that is wider than the box: from here on lines break anywhere.
        if (from == 0) wordWrap_ = false;
        return from != 0;
    }

    int SkipTag(int i) const {
        if (text_[i] != u'<') return i;
        const int end = text_.IndexOf(u'>', i);
        return end > i && FindRule(text_.View().substr(i + 1, end - i - 1)) ? end + 1 : i;
    }

    void FinishLine(int space) {
        const float box = std::max(layout_.width_, 0.0f);
        float x = 0;
        if (horizontal_ == Graphics::ANCHOR_CENTER) x = (box - lineWidth_) * 0.5f;
        if (horizontal_ == Graphics::ANCHOR_RIGHT) x = box - lineWidth_;
        for (; firstOfLine_ < blocks_.size(); firstOfLine_++) {
            TextBlock& block = blocks_[firstOfLine_];
            block.x = x;
            block.y = static_cast<float>(top_ + (lineHeight_ - block.font.GetHeight()) / 2);
            x += block.width;
        }
        top_ += lineHeight_ + space;
        lineHeight_ = font_.GetHeight();
        lineWidth_ = 0;
        newBlock_ = true;
    }

    void Align() {
        const float height = layout_.height_, box = std::max(height, 0.0f);
        const auto text = static_cast<float>(top_);
        float offset = 0;
        if (vertical_ == Graphics::ANCHOR_MIDDLE) offset = (box - text) * 0.5f;
        if (vertical_ == Graphics::ANCHOR_BOTTOM) offset = box - text;
        if (height != -1) offset = std::max(offset, 0.0f);
        for (TextBlock& block : blocks_)
            block.y += offset;
    }

    TextLayout& layout_;
    const Font baseFont_;
    Text text_;
    int next_ = 0;  // where reading goes on

    // In force for what comes next.
    Font font_;
    int color_, blink_ = 0;
    std::optional<int> borderColor_;
    int horizontal_, vertical_;

    std::vector<TextBlock> blocks_;
    int start_ = -1;  // of the last block's letters
    bool newBlock_ = true;
    std::size_t firstOfLine_ = 0;
    int top_ = 0, lineHeight_;
    float lineWidth_ = 0, textWidth_ = 0;
    const bool japaneseStyle_;
    bool wordWrap_ = false, wordStart_ = true;
};

const TextLayout::Maker::Rule TextLayout::Maker::kRules[13] = {
    {u"co=", [](Maker& m, const Text& value) { m.color_ = TextTags::ReadColor(value); }},
    {u"/co", [](Maker& m, const Text&) { m.color_ = m.layout_.color_; }},
    {u"si=",
     [](Maker& m, const Text& value) {
         Font font = m.font_;
         font.SetSize(TextTags::ReadNumber(value));
         m.SetFont(font);
     }},
    {u"/si", [](Maker& m, const Text&) { m.SetFont(m.baseFont_); }},
    {u"st=", [](Maker& m, const Text& value) { m.font_.SetStyle(TextTags::ReadNumber(value)); }},
    {u"/st", [](Maker& m, const Text&) { m.font_.SetStyle(m.baseFont_.GetStyle()); }},
    {u"bl=", [](Maker& m, const Text& value) { m.blink_ = TextTags::ReadNumber(value); }},
    {u"/bl", [](Maker& m, const Text&) { m.blink_ = 0; }},
    {u"bo=", [](Maker& m, const Text& value) { m.borderColor_ = TextTags::ReadColor(value); }},
    {u"/bo", [](Maker& m, const Text&) { m.borderColor_.reset(); }},
    {u"po=", [](Maker& m, const Text& value) { m.SetAlignment(value); }},
    {u"pic=", [](Maker& m, const Text& value) { m.PlacePicture(TextBlock::Kinds::Pictograph, value); }},
    {u"btn=", [](Maker& m, const Text& value) { m.PlacePicture(TextBlock::Kinds::Button, value); }},
};

// -----------------------------------------------------------------------------------------------------------

Font TextLayout::GetLineFont() const {
    Font font = font_;
    font.AdjustFontSize();
    // Only single lines follow the scale of the language pack.
    if (multiLine_) font.SetHeight(font.GetHeight() * 100 / font.GetFontScale());
    return font;
}

Font TextLayout::Localize(Font font) const {
    if (localizeFontEnable_ && font.IsNeedLocalizeScale()) font.SetSize(font.GetLocalizeScale());
    return font;
}

bool TextLayout::IsTooLarge() const noexcept {
    if (!autoScale_ || height_ <= 0) return false;
    return multiLine_ ? height_ + 1 < static_cast<float>(GetHeight()) : width_ > 0 && width_ < textWidth_;
}

void TextLayout::MakeTextBlocks() {
    const auto sample = Profiler::BeginSample(u"makeTextBlocks");
    if (DrawingWatch::OnLayout) DrawingWatch::OnLayout(text_);
    const bool end = IsEnd();
    Font font = GetLineFont();
    const int requested = Localize(font).GetHeight();
    Maker(*this, Localize(font)).Make();
    for (int size = font.GetHeight() - 1; size >= 1 && IsTooLarge(); size--) {
        font.SetHeight(size);
        Maker(*this, Localize(font)).Make();
    }
    if (autoScale_ && multiLine_ && height_ > 0) height_ = std::max(height_, static_cast<float>(GetHeight()));
    requestFontSize_ = requested;
    stamp_ = currentStamp_;

    length_ = 0;
    for (const TextBlock& block : blocks_)
        length_ += block.Units();
    if (end) pos_ = length_ * 1000;
    overArea_ = width_ != -1 && height_ != -1 && std::ranges::any_of(blocks_, [this](const TextBlock& block) {
                    return block.x + block.width > width_ + kLetterLeeway ||
                           block.y + static_cast<float>(block.font.GetHeight()) > height_;
                });
}

}  // namespace tarvex
