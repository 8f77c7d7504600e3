/*
 * Keeps a text with its settings, types it out over time and offers static calls that draw or
 * measure a text without a layout of the caller's own. A new text first has its words replaced, is
 * then made into blocks and starts typing from nothing. Typing follows the clock: Frame turns the
 * time since beginTime_ into pos_, in thousandths of a unit. The static calls go through Find,
 * which keeps finished layouts in a cache. Changes to words or pictographs empty that cache.
 */
#include "base/graphics/text/TextLayout.h"

#include "base/graphics/Graphics.h"
#include "base/graphics/text/TextFormat.h"
#include "base/port/Config.h"
#include "base/port/Profiler.h"
#include "base/port/strings/StringUtil.h"
#include "base/resources/Seb.h"
#include "base/text/Language.h"
#include "host/Clock.h"

#include <algorithm>
#include <unordered_map>

namespace tarvex {

TextLayout::TextLayout() : TextLayout(!Language::Japanese(), true) {}

TextLayout::TextLayout(bool autoScale, bool localizeFontEnable)
    : color_(Graphics::BLACK),
      lineSpace_(Graphics::GetLineSpace()),
      anchor_(Graphics::kDefaultAnchor),
      autoScale_(autoScale),
      localizeFontEnable_(localizeFontEnable) {}

TextLayout::~TextLayout() = default;

void TextLayout::SetText(const Text& text) {
    SetReplacedText(text ? Replace(text, nullptr) : Text(u""));
}

void TextLayout::SetReplacedText(const Text& text) {
    // MakeTextBlocks takes no argument, so the new text must be in place before it runs. If it
    // throws, the old text returns and typing goes on where it was, as Reset isn't reached.
    Text before = std::exchange(text_, text);
    try {
        MakeTextBlocks();
    } catch (...) {
        text_ = std::move(before);
        throw;
    }
    Reset();
}

Text TextLayout::GetText() const {
    return Language::TranslateConsoleText(text_);
}

void TextLayout::SetSize(float width, float height) noexcept {
    width_ = width;
    height_ = height;
}

void TextLayout::SetFontSize(int size) {
    font_.SetSize(size);
}

void TextLayout::SetFont(const Font& font) {
    font_ = font;
}

void TextLayout::SetTextCheckSize(int size) noexcept {
    if (Config::DEBUG) textCheckSize_ = size;
}

int TextLayout::GetHeight() const noexcept {
    float bottom = 0;
    for (const TextBlock& block : blocks_) {
        if (!block.text.IsEmpty())
            bottom = std::max(bottom, block.y + static_cast<float>(block.font.GetHeight()));
    }
    // Takes a fraction up to the next whole unit: 20.5 gives 21.
    return ToInt(bottom + 0.9f);
}

int TextLayout::GetLineHeight() const {
    return blocks_.empty() ? Localize(GetLineFont()).GetHeight() : GetRenderingFontSize();
}

void TextLayout::AdjustSize() {
    const auto space = static_cast<float>(lineSpace_), step = static_cast<float>(GetLineStep());
    // The last line needs no space after it, hence the space added before the division and taken
    // off after it. A height of 44 with a space of 2 and a step of 14 gives 3 lines, so 40. A step
    // of 0 would divide by zero.
    if (step > 0) height_ = step * static_cast<float>(ToInt((height_ + space) / step)) - space;
}

// --- Typing ------------------------------------------------------------------------------------------------

int TextLayout::GetTypedPosition(int timeOffset) const {
    // Before the first Frame, one step counts as passed. At speed 1000, each 50 ms add 1000
    // thousandths, which is one unit.
    const std::int64_t now = host::clock::MonotonicMs(), begin = beginTime_.value_or(now - kStep);
    return static_cast<int>(
        std::clamp<std::int64_t>((now + timeOffset - begin) * speed_ / kStep, 0, length_ * 1000));
}

void TextLayout::Frame() {
    // Starts one step back, so that the first frame already shows something.
    if (!beginTime_) beginTime_ = host::clock::MonotonicMs() - kStep;
    if (std::exchange(lastFrame_, Config::checkCount_) == Config::checkCount_) timeOffset_ += kStep;
    pos_ = GetTypedPosition(timeOffset_);
    for (TextBlock& block : blocks_) {
        // With a blink of 15, the count runs from 0 to 29 and starts again.
        if (block.blink > 0) block.blinkCount = (block.blinkCount + 1) % (2 * block.blink);
    }
}

void TextLayout::Flush() {
    pos_ = length_ * 1000;
    // Moves the start back as far as typing it all would have taken, or the next Frame would
    // return to an earlier position. 40 units at speed 1000 take 2000 ms. The extra millisecond
    // makes up for what the division drops.
    const std::int64_t duration = std::int64_t{pos_} * kStep / std::max(speed_, 1);
    beginTime_ = host::clock::MonotonicMs() - duration - 1;
}

void TextLayout::Reset() noexcept {
    pos_ = timeOffset_ = 0;
    beginTime_.reset();
    // Matches no frame count, so the first Frame after this adds no extra step.
    lastFrame_ = -1;
}

void TextLayout::SetSpeed(int speed) {
    // GetSpeed returns the raised value. Passing that back in would raise it again: 1000, 1500,
    // 2250.
    speed_ = Language::Japanese() ? speed : speed * 3 / 2;
}

int TextLayout::GetNextHeight() const {
    // Asks the clock and not pos_, so the steps added by repeated calls of Frame in one frame
    // don't count here.
    int units = GetTypedPosition(0) / 1000;
    float bottom = 0;
    for (const TextBlock& block : blocks_) {
        if (units <= 0) break;
        if (block.text.IsEmpty()) continue;
        bottom = std::max(bottom, block.y + static_cast<float>(block.font.GetHeight()));
        units -= block.Units();
    }
    return ToInt(bottom);
}

namespace {

constexpr float kButtonWidth = 12;

/// That of the last sprite with a picture.
float SpriteWidth(const Ref<Pictograph>& pictograph, std::optional<int> frame) {
    if (!pictograph || !TextLayout::IsPictographVisible()) return 0;
    int width = 0;
    for (const Sprite& sprite : pictograph->Seb->GetSprites(std::max(frame.value_or(pictograph->Frame), 0))) {
        if (sprite && sprite.TexId >= 0) width = sprite.W;
    }
    return static_cast<float>(width);
}

}  // namespace

int TextLayout::StringWidth() const {
    int units = pos_ / 1000;
    float end = 0;
    for (const TextBlock& block : blocks_) {
        if (units <= 0) break;
        float width = block.width;
        if (block.kind == TextBlock::Kinds::Button)
            width = kButtonWidth;
        else if (block.kind == TextBlock::Kinds::Pictograph)
            width = SpriteWidth(Lock(block.pictograph), block.params[1]);
        else if (units < block.Units())
            width = block.font.PlainWidth(block.text.View().substr(0, static_cast<std::size_t>(units)));
        // Overwritten by each block that typing has reached, so the last of them decides. With 7
        // units typed and blocks of 5 and 4 letters, the second is measured by its first 2. In a
        // text of several lines, this is the end on the line being typed.
        end = block.x - blocks_[0].x + width;
        units -= block.Units();
    }
    return ToInt(end);
}

// --- Texts without a layout of their own -------------------------------------------------------------------

namespace {

int cacheSize = 20;

std::vector<std::pair<Text, Text>>& ReplacedWords() {
    static auto& words = *new std::vector<std::pair<Text, Text>>;
    return words;
}

std::unordered_map<Text, Ref<Pictograph>>& Pictographs() {
    static auto& pictographs = *new std::unordered_map<Text, Ref<Pictograph>>;
    return pictographs;
}

}  // namespace

struct TextLayout::Cache {
    struct Key {
        // Compared first, as the members are compared in this order: different texts are mostly
        // told apart without reading their letters.
        std::size_t hash;
        Text text;
        float width, height;
        int color, lineSpace, anchor, fontSize;
        bool localized;  // the layout makes the letters smaller

        friend bool operator==(const Key&, const Key&) = default;
    };
    Key key;
    int lastAccess;
    TextLayout layout{true, true};

    // Held by pointer, so a layout keeps its address when the list grows and the reference from
    // Find stays good.
    static std::vector<std::unique_ptr<Cache>>& All() {
        static auto& all = *new std::vector<std::unique_ptr<Cache>>;
        return all;
    }
    /// Room for one more: the text that was used least lately goes, unless it is still on the screen.
    static std::unique_ptr<Cache>& Add() {
        auto& all = All();
        if (static_cast<int>(all.size()) >= cacheSize) {
            const auto oldest =
                std::ranges::min_element(all, {}, [](const auto& c) { return c->lastAccess; });
            // In frame 100, a text last used in 98 may go, but one used in 99 stays and the list
            // grows beyond cacheSize. With a cacheSize of 0, the list may be empty and there is no
            // oldest.
            if (oldest != all.end() && (*oldest)->lastAccess < Config::checkCount_ - 1) return *oldest;
        }
        return all.emplace_back();
    }
};

// The reference is good until a later call replaces that entry or clears the cache, so use it at
// once.
TextLayout& TextLayout::Find(const Text& text, float width, float height, int color, int lineSpace,
                             int anchor, int fontSize) {
    const Text words = Replace(text ? text : Text(u""), nullptr);
    Font font;
    font.SetSize(fontSize);
    const Cache::Key key{std::hash<Text>()(words),  words, width, height, color, lineSpace, anchor, fontSize,
                         font.IsNeedLocalizeScale()};
    for (const auto& cache : Cache::All()) {
        if (cache->key == key) {
            cache->lastAccess = Config::checkCount_;
            return cache->layout;
        }
    }
    // Finished before it enters the cache: a text that throws leaves no half-made entry and pushes
    // out no other.
    auto made = std::make_unique<Cache>(Cache{key, Config::checkCount_});
    TextLayout& layout = made->layout;
    layout.SetSize(width, height);
    layout.color_ = color;
    layout.lineSpace_ = lineSpace;
    layout.anchor_ = anchor;
    layout.multiLine_ = lineSpace > 0;
    layout.SetFontSize(fontSize);
    // The words were replaced above for the key. SetText would replace them a second time.
    layout.SetReplacedText(words);
    layout.Flush();
    Cache::Add() = std::move(made);
    return layout;
}

void TextLayout::Draw(const TextFormat* lf, Graphics& g, const Text& text, float x, float y, float width,
                      float height, int color, int lineSpace, int anchor) {
    const auto sample = Profiler::BeginSample(u"TextLayout");
    if (anchor == 0) anchor = Graphics::kDefaultAnchor;
    Font font = g.GetFont();
    const bool placed = lf && !Language::Japanese();
    // Taken before the placement, which changes y itself.
    const float placedY = placed ? lf->GetY(y) : y;
    // Changes the local copy of the font, which is declared earlier and so outlives it. The copy's
    // new size goes into the key of Find.
    const TextPlacement placement(font, lf, x, y, anchor);
    if (placed) {  // on whole units
        x = std::trunc(x + 0.01f);
        // Rounds only the format's part and keeps the shift for smaller letters. With y = 10,
        // "+2.5" and a shift of 1.5, y goes from 14 to 13.5, which is 12 + 1.5. The 0.01 saves a
        // product that falls just short of a whole number.
        y += std::trunc(placedY + 0.01f) - placedY;
    }
    const bool top = (anchor & (Graphics::ANCHOR_MIDDLE | Graphics::ANCHOR_BOTTOM)) == 0;
    const auto offset = g.AllowFontScaleOffset(top);
    Find(text, width, height, color, lineSpace, anchor, font.GetSize()).Draw(g, x, y);
}

void TextLayout::Draw(const TextFormat* lf, Graphics& g, const Text& text, float x, float y, int color,
                      int anchor) {
    Draw(lf, g, text, x, y, -1, -1, color, Graphics::GetLineSpace(), anchor);
}

float TextLayout::StringWidthF(const TextFormat* lf, const Font& font, const Text& text) {
    Font sized = font;
    const TextPlacement placement(sized, lf);
    // A line space of 0 keeps the text on one line.
    return Find(text, 1000, static_cast<float>(sized.GetHeight()), Graphics::BLACK, 0,
                Graphics::kDefaultAnchor, sized.GetSize())
        .textWidth_;
}

void TextLayout::ClearCache() {
    Cache::All().clear();
    // Layouts outside the cache aren't reached by the line above. The new stamp tells them apart
    // from those made later.
    currentStamp_++;
}

void TextLayout::SetCacheSize(int size) {
    cacheSize = size;
    ClearCache();
}

// --- Words and pictographs ---------------------------------------------------------------------------------

void TextLayout::SetReplaceWord(const Text& from, const Text& to) {
    // An empty word has no place in a text where it could be replaced.
    if (from.IsEmpty()) return;
    auto& words = ReplacedWords();
    const auto found = std::ranges::find(words, from, &std::pair<Text, Text>::first);
    if (found != words.end())
        found->second = to;
    else
        words.emplace_back(from, to);
    ClearCache();
}

Text TextLayout::Replace(const Text& text, const Text& args) {
    Text result = args.IsEmpty() ? text : StringUtil::Replace(text, args);
    // In the order they were added, each on the result of the one before: with A to B and then B
    // to C, an A ends as C. The arguments are already filled in, so words within them are replaced
    // too.
    for (const auto& [from, to] : ReplacedWords())
        result = result.Replace(from, to);
    return result;
}

Pictograph& TextLayout::AddPictograph(const Text& key, const Ref<Seb>& seb, int frame, int wait, int x, int y,
                                      int margin, int scale, bool enableColor) {
    // An existing pictograph is changed in place, so blocks that point to it find the new values.
    Ref<Pictograph>& pictograph = Pictographs()[key];
    if (!pictograph) pictograph = Make<Pictograph>();
    *pictograph = {key, seb, frame, std::max(wait, 1), x, y, margin, scale, enableColor, {}};
    ClearCache();
    return *pictograph;
}

Ref<Pictograph> TextLayout::GetPictograph(const Text& key) {
    // Looks it up without adding an empty entry for an unknown key.
    const auto found = Pictographs().find(key);
    return found != Pictographs().end() ? found->second : nullptr;
}

void TextLayout::RemovePictograph(const Text& key) {
    // Blocks hold their pictograph weakly. Once the last strong reference is gone, it counts as 0
    // wide in StringWidth.
    Pictographs().erase(key);
    ClearCache();
}

void TextLayout::ClearPictographs() {
    Pictographs().clear();
    ClearCache();
}

}  // namespace tarvex
