/*
 * Sets numbers as rows of equal cells, with glyphs from a sheet or from the columns of an image.
 * The cell count is worked out first, because the anchor needs the full width before the first
 * glyph is placed. Then each character goes through the same cell walker, which decides on place
 * and visibility, while the caller's function draws the glyph.
 */
#include "game/formkit/NumImage.h"

#include "base/graphics/Graphics.h"
#include "base/graphics/TextPlaces.h"
#include "base/resources/ResourceManager.h"
#include "game/formkit/Rect.h"
#include "game/formkit/SebImage.h"

#include <algorithm>
#include <charconv>

namespace MyFormEditor::NumImage {
namespace {

// Has to agree with the place of '-' in kSigns below.
constexpr int kMinusFrame = 11;

int FrameOf(char16_t c, int decimalPoint) {
    constexpr std::u16string_view kSigns = u"/-+%,";  // from frame 10 on
    if (const std::size_t sign = kSigns.find(c); sign != kSigns.npos) return 10 + static_cast<int>(sign);
    // Digits give 0 to 9 and letters count from 'a' as 0; ':' follows '9' and so shares frame 10
    // with '/'.
    return c == u'.' ? decimalPoint : c - (c < u'a' ? u'0' : u'a');
}

/// Walks along the cells of a number.
class Cells {
  public:
    Cells(const Graphics& g, const NumLook& look, int cellW, int cellH, int count, int x, int y)
        : look_(look),
          w_(ToInt((look.w == -1 ? cellW : look.w) * look.scale)),
          h_(ToInt((look.h == -1 ? cellH : look.h) * look.scale)),
          width_(count * Step() - look.padding) {
        const tarvex::Point start = Graphics::GetAnchorPosition(x, y, width_, h_, look.anchor);
        at_ = {start.X, start.Y};
        tarvex::TextPlaces::Note(g, at_.x, at_.y, width_, h_);
    }

    int Width() const { return width_; }

    /// Calls draw(x, y) for the next character, unless it isn't seen.
    void Put(char16_t c, auto draw) {
        // Counts characters, not cells: commas and blanks use up an entry of plusYs and
        // isVisibleChars too.
        const std::size_t i = index_++;
        if (c != u' ' && (i >= look_.isVisibleChars.size() || look_.isVisibleChars[i])) {
            const Pos nudge = NudgeOf(c);
            draw(at_.x + nudge.x, at_.y + nudge.y + (i < look_.plusYs.size() ? look_.plusYs[i] : 0));
        }
        // A comma leaves the place to the next character, which is why CountCells leaves it out:
        // "1,234" takes 4 cells.
        if (c != u',') at_.x += Step();
    }

  private:
    int Step() const { return look_.padding + w_; }
    Pos NudgeOf(char16_t c) const {
        // For a cell 8 wide and 12 high without padding, reach is 10: a comma moves 5 left and 3
        // down, a point 2 left.
        const int reach = Step() + w_ / 4;
        if (c == u',') return {-(reach / 2), h_ / 4};
        return {c == u'.' ? -(reach / 4) : c == u'/' ? 1 : 0, 0};
    }

    // Only a reference, so the look has to outlive the cells.
    const NumLook& look_;
    int w_, h_, width_;
    Pos at_;
    std::size_t index_ = 0;
};

int CountCells(const Text& text) {
    return text.Length() - static_cast<int>(std::ranges::count(text, u','));
}

/// Sets the frames of a sheet into cells.
struct Typesetter {
    Graphics& g;
    const ResourceManager& rm;
    int sebId;
    const Seb& seb;
    const NumLook& look;
    Cells cells;

    void Put(char16_t c, int frame, int image) {
        cells.Put(c, [&](int x, int y) {
            // A frame the sheet lacks draws nothing but keeps its cell.
            if (frame < 0 || frame >= seb.GetMaxFrame()) return;
            ResourceManagerExtension::DrawSebImg(rm, g, x, y, sebId, frame,
                                                 {.img = image, .layer = look.lineNo, .scale = look.scale});
        });
    }
    // Passing '0' for the character keeps commas and points from being nudged or losing their
    // cell, which matches a count by plain length.
    void PutPlain(const Text& text) {
        for (const char16_t c : text)
            Put(c == u' ' ? c : u'0', c - u'0', -1);
    }
};

// Callers check with FindSeb first, as the sheet is dereferenced here.
Typesetter Begin(Graphics& g, const ResourceManager& rm, int seb, int count, int x, int y,
                 const NumLook& look) {
    const Seb& sheet = *rm.seb[seb];
    const tarvex::Sprite first = sheet.GetSprite(0, 0);
    return {g, rm, seb, sheet, look, Cells(g, look, first.W, first.H, count, x, y)};
}

}  // namespace

int Draw(Graphics& g, const ResourceManager& rm, int seb, const Text& header, std::int64_t value,
         const Text& footer, int x, int y, const NumLook& look) {
    // The longest value, the lowest 64-bit one, takes 20 characters. No terminator is written, so
    // the end pointer gives the length.
    char buffer[24];
    const std::string_view digits(buffer, std::to_chars(buffer, std::end(buffer), value).ptr);
    const int count = header.Length() + static_cast<int>(digits.size()) + footer.Length();
    if (!ResourceManagerExtension::FindSeb(rm, seb)) return count;
    Typesetter line = Begin(g, rm, seb, count, x, y, look);
    line.PutPlain(header);
    for (const char digit : digits)
        line.Put(u'0', digit == '-' ? kMinusFrame : digit - '0', look.imageId);
    line.PutPlain(footer);
    return count;
}

int Draw(Graphics& g, const ResourceManager& rm, int seb, const Text& value, int x, int y,
         const NumLook& look) {
    if (!ResourceManagerExtension::FindSeb(rm, seb)) return 0;
    Typesetter line = Begin(g, rm, seb, CountCells(value), x, y, look);
    for (const char16_t c : value)
        line.Put(c, FrameOf(c, look.decimalPoint), look.imageId);
    return line.cells.Width();
}

int DrawImage(Graphics& g, const ResourceManager& rm, int imageId, const Text& value, int x, int y,
              int splitNum, const NumLook& look) {
    const Ref<Image>& image = ResourceManagerExtension::FindImage(rm, imageId);
    if (!image || splitNum < 1) return 0;
    const int w = look.w == -1 ? image->GetWidth() / splitNum : look.w;
    const int h = look.h == -1 ? image->GetHeight() : look.h;
    Cells cells(g, look, w, h, CountCells(value), x, y);
    for (const char16_t c : value) {
        // A point gets column -1: its cell stays empty.
        const int column = FrameOf(c, -1);
        cells.Put(c, [&](int left, int top) {
            // The source cell is unscaled: 120 pixels in 12 columns put '3' at x = 30.
            if (column >= 0 && column < splitNum)
                g.DrawScaledImage(image, left, top, w * look.scale, h * look.scale, column * w, 0, w, h);
        });
    }
    return cells.Width();
}

}  // namespace MyFormEditor::NumImage
