#pragma once

#include "base/graphics/Font.h"
#include "base/port/Core.h"
#include "base/types/Color.h"
#include "base/types/Matrix.h"

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

namespace tarvex {

class Graphics;
class Seb;
class TextFormat;

/// A picture within texts, named by the tag <pic=key>. Offsets and margin in twelfths of the font's height.
struct Pictograph {
    Text Key;
    Ref<tarvex::Seb> Seb;
    int Frame = 0;  // -1: one after the other
    int Wait = 1;   // draws for each of them
    int X = 0, Y = 0, Margin = 0;
    int Scale = 100;           // percent
    bool EnableColor = false;  // takes the colour of the text
    Matrix Transform;
};

/// A text with tags, broken into lines and fitted into a box. It can type itself out.
///
/// <co=00B0F0> or <co=0,176,240> colour, <si=16> font size, <st=1> bold or <st=2> italic, <bl=15> blinks,
/// <bo=FFFFFF> outline; each ends with </co> and the like. <po=rb> aligns (l c r, t m b), <br> breaks the
/// line, <pic=key,frame,wait,x,y> shows a pictograph (frame ∞: all of them in turn) and <btn=frame,layer> a
/// button of the controller. Other tags are text.
class TextLayout {
  public:
    /// Texts that are too large for the box are drawn smaller, unless they are in Japanese.
    TextLayout();
    /// With localizeFontEnable, translated texts are drawn a little smaller anyway.
    TextLayout(bool autoScale, bool localizeFontEnable);
    ~TextLayout();
    /// Back to an empty text in the first settings.
    void Init() { *this = TextLayout(autoScale_, localizeFontEnable_); }

    /// Typing starts anew. Throws FormatException for a picture tag with a part that is no number; the text
    /// before it stays on the screen.
    void SetText(const Text& text);
    /// In the words of this device, not yet translated.
    Text GetText() const;

    // These take effect with the next text.
    void SetSize(float width, float height) noexcept;  // -1: no limit
    void SetColor(int argb) noexcept { color_ = argb; }
    void SetColor(int r, int g, int b, int a = 255) noexcept { color_ = Color(r, g, b, a); }
    int GetColor() const noexcept { return color_; }
    void SetFontSize(int size);
    void SetFont(const Font& font);
    const Font& GetFont() const noexcept { return font_; }
    void SetAnchor(int anchor) noexcept { anchor_ = anchor; }  // Graphics::ANCHOR_*
    int GetAnchor() const noexcept { return anchor_; }
    void SetLineSpace(int pixels) noexcept { lineSpace_ = pixels; }
    int GetLineSpace() const noexcept { return lineSpace_; }
    /// "、" and "。" that don't fit at the end of a line are left out.
    void SetTextFormat(bool enable) noexcept { format_ = enable; }
    void SetLocalizeFontEnable(bool enable) noexcept { localizeFontEnable_ = enable; }
    /// Letters are always measured in the size that they have on the screen.
    void SetGraphicsScale(float /*percent*/) noexcept {}

    // --- The text as it is laid out ----------------------------------------------------------------------

    int GetHeight() const noexcept;
    int GetTextWidth() const noexcept { return ToInt(textWidth_ + 0.9f); }
    float GetTextWidthF() const noexcept { return textWidth_; }
    /// The size that was asked for, and the one that it took to fit the box; -1 without a text.
    int GetRenderingRequestFontSize() const noexcept { return blocks_.empty() ? -1 : requestFontSize_; }
    int GetRenderingFontSize() const noexcept { return blocks_.empty() ? -1 : blocks_[0].font.GetHeight(); }
    int GetRenderingWidth() const noexcept { return ToInt(width_); }
    int GetRenderingHeight() const noexcept { return ToInt(height_); }
    float GetRenderingWidthF() const noexcept { return width_; }
    float GetRenderingHeightF() const noexcept { return height_; }
    int GetLineHeight() const;
    int GetLineStep() const { return GetLineHeight() + lineSpace_; }
    /// Cuts the box to whole lines.
    void AdjustSize();

    // --- Drawing and typing ------------------------------------------------------------------------------

    /// What has been typed so far, moved up by scrollV inside the box.
    void Draw(Graphics& g, float dx, float dy, int scrollV = 0);
    /// Types on, by the time that has passed. A second call in the same frame counts 50 ms.
    void Frame();
    /// All of it at once.
    void Flush();
    /// From nothing again.
    void Reset() noexcept;
    bool IsEnd() const noexcept { return pos_ >= length_ * 1000; }
    /// 1000 is 20 characters a second in Japanese and 30 in other languages.
    void SetSpeed(int speed);
    int GetSpeed() const noexcept { return speed_; }
    /// How far down the typed text reaches, for windows that scroll.
    int GetNextHeight() const;
    /// From the first letter to the end of what has been typed.
    int StringWidth() const;

    // --- Texts without a layout of their own. Kept while they are on the screen. -------------------------

    /// Lines break only with a line space above 0. The format may be null.
    static void Draw(const TextFormat* lf, Graphics& g, const Text& text, float x, float y, float width,
                     float height, int color, int lineSpace, int anchor);
    static void Draw(Graphics& g, const Text& text, float x, float y, float width, float height, int color,
                     int lineSpace, int anchor) {
        Draw(nullptr, g, text, x, y, width, height, color, lineSpace, anchor);
    }
    /// Without a box, in the line space of all texts.
    static void Draw(const TextFormat* lf, Graphics& g, const Text& text, float x, float y, int color,
                     int anchor);
    static void Draw(Graphics& g, const Text& text, float x, float y, int color, int anchor) {
        Draw(nullptr, g, text, x, y, color, anchor);
    }
    /// At most about 1000.
    static float StringWidthF(const TextFormat* lf, const Font& font, const Text& text);
    static float StringWidthF(const Font& font, const Text& text) {
        return StringWidthF(nullptr, font, text);
    }
    static int StringWidth(const TextFormat* lf, const Font& font, const Text& text) {
        return ToInt(StringWidthF(lf, font, text) + 0.01f);
    }
    static int StringWidth(const Font& font, const Text& text) { return StringWidth(nullptr, font, text); }
    /// The language or its fonts have changed: all texts are laid out anew when they are next drawn.
    static void ClearCache();
    /// How many texts are kept at least.
    static void SetCacheSize(int size);

    // --- Tags and words ----------------------------------------------------------------------------------

    /// Stands for a word in all texts.
    static void SetReplaceWord(const Text& from, const Text& to);
    /// Fills the placeholders <0>, <1>… with the TAB-separated arguments, if any, and replaces the words.
    static Text Replace(const Text& text, const Text& args);
    static Text RemoveTag(const Text& text);
    static Text RemovePositionTag(const Text& text);
    static Text RemoveColorTag(const Text& text);

    /// Adds the pictograph or changes the one of that key.
    static Pictograph& AddPictograph(const Text& key, const Ref<Seb>& seb, int frame, int wait, int x, int y,
                                     int margin, int scale, bool enableColor);
    /// Null when there is none.
    static Ref<Pictograph> GetPictograph(const Text& key);
    static void RemovePictograph(const Text& key);
    static void ClearPictographs();
    static void SetPictographVisible(bool visible) noexcept { pictographVisible_ = visible; }
    static bool IsPictographVisible() noexcept { return pictographVisible_; }
    /// While it lives, texts are drawn without pictographs and, given a colour, in that alone: as the outline
    /// or the shadow of themselves.
    class [[nodiscard]] Silhouette {
      public:
        explicit Silhouette(std::optional<int> color = {})
            : visible_(pictographVisible_, false), color_(onlyColor_, color) {}

      private:
        Temporarily<bool> visible_;
        Temporarily<std::optional<int>> color_;
    };

    /// Draws a button of the player's controller.
    static inline void (*DrawButton)(Graphics& g, float x, float y, int frame, int layer) = nullptr;

    // For developers: outlines around all boxes, or red ones around texts that had to get smaller than the
    // given size (-1: than their own).
    static void SetRenderRectVisible(bool visible) noexcept { renderRectVisible_ = visible; }
    static bool GetRenderRectVisible() noexcept { return renderRectVisible_; }
    void SetTextCheckSize(int size) noexcept;

  private:
    /// A run of text, a pictograph or a button in one font and colour.
    struct TextBlock {
        enum class Kinds { Text, Pictograph, Button };
        Kinds kind = Kinds::Text;
        Font font;
        int color = 0;
        int blink = 0, blinkCount = 0;   // frames shown and hidden in turn; 0: steady
        std::optional<int> borderColor;  // of an outline
        tarvex::Text text;
        float x = 0, y = 0, width = 0;
        Weak<Pictograph> pictograph;
        std::array<std::optional<int>, 5> params;  // the tag's values

        /// What typing counts: letters, or one for a picture.
        int Units() const noexcept { return kind == Kinds::Text ? text.Length() : 1; }
    };
    class Maker;
    static constexpr int kStep = 50;  // milliseconds

    void SetReplacedText(const Text& text);
    void MakeTextBlocks();
    bool IsTooLarge() const noexcept;
    Font GetLineFont() const;
    Font Localize(Font font) const;
    int GetTypedPosition(int timeOffset) const;

    /// The first units of a block. The text was moved up by `scroll` already.
    void DrawBlock(Graphics& g, const TextBlock& block, float x, float y, float scroll, int units) const;
    void DrawPictograph(Graphics& g, const TextBlock& block, float x, float y, float scroll) const;
    void DrawBox(Graphics& g, float x, float y) const;
    bool IsInBox(float top, float bottom) const noexcept;

    struct Cache;
    static TextLayout& Find(const Text& text, float width, float height, int color, int lineSpace, int anchor,
                            int fontSize);

    std::vector<TextBlock> blocks_;  // in reading order
    Font font_;
    int color_;
    Text text_ = u"";
    int length_ = 0;                  // in units of typing
    float width_ = -1, height_ = -1;  // the box
    int lineSpace_, anchor_;
    float textWidth_ = 0;
    bool format_ = false, autoScale_, multiLine_ = true, localizeFontEnable_;
    bool overArea_ = false;  // the text reaches beyond the box
    int requestFontSize_ = -1;
    int textCheckSize_ = 0;
    int stamp_ = 0;  // the state of languages and fonts that it was laid out in

    int pos_ = 0;  // what has been typed, in thousandths
    int speed_ = 1000;
    std::optional<std::int64_t> beginTime_;
    int timeOffset_ = 0;
    int lastFrame_ = -1;
    int draw_ = 0;  // draws so far, for animated pictographs

    static inline bool renderRectVisible_ = false, pictographVisible_ = true;
    static inline std::optional<int> onlyColor_;
    static inline int currentStamp_ = 1;
};

}  // namespace tarvex
