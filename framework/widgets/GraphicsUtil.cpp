/*
 * Draws numbers from the frames of an image sheet, fills rectangles with gradients and lets a band
 * of light run over images. Numbers are measured first, since the anchor needs the full width, and
 * then drawn glyph by glyph. For integers both passes go through ForEachGlyph, so they agree on
 * order, commas and sign. The changes to matrix, coordinates and render mode are taken back by
 * Finally objects, also on an early return. Shines without a frame of their own share one counter
 * in NextShineFrame.
 */
#include "framework/widgets/GraphicsUtil.h"

#include "base/app/IApplication.h"
#include "base/graphics/Graphics.h"
#include "base/port/JSystem.h"
#include "base/resources/Image.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <utility>

namespace tarvex::framework {
namespace {

constexpr int kMinus = 45;  // the frame, if the sheet has it

// Digits give 0 to 9 and small letters 10 to 35. Anything else is counted from '0' too and can hit
// a letter's frame: 'A' gives 17, just as 'h' does.
int GlyphOf(char16_t c) noexcept {
    return c >= u'a' && c <= u'z' ? c - u'a' + 10 : c - u'0';
}

/// The digits, without the sign.
struct Number {
    std::array<int, 20> digits{};
    int count = 0;

    explicit Number(std::int64_t value) noexcept {
        do {
            // The sign is dropped digit by digit, because the lowest 64-bit value has no positive
            // counterpart. The loop runs at least once, so 0 has one digit; the largest values
            // have 19, which fits the array.
            digits[static_cast<std::size_t>(count++)] = std::abs(static_cast<int>(value % 10));
            value /= 10;
        } while (value != 0);
        std::reverse(digits.begin(), digits.begin() + count);
    }
    bool HasCommaAfter(int place) const noexcept {
        // In 1234567 the digits at places 0 and 3 have 6 and 3 digits behind them and get a comma;
        // the last has none behind it and gets none.
        const int rest = count - 1 - place;
        return rest > 0 && rest % 3 == 0;
    }
};

/// Goes through all that a number consists of, in the order in which it is drawn.
template <class Glyph, class Blank, class Minus>
void ForEachGlyph(const Seb& seb, const Text& header, std::int64_t value, const Text& footer, int commaFrame,
                  Glyph glyph, Blank blank, Minus minus) {
    const auto draw = [&](const Text& text) {
        for (const char16_t c : text.View())
            c == u' ' ? blank() : glyph(GlyphOf(c));
    };
    draw(header);
    // The sign comes after the header, directly before the digits. Sheets that don't reach beyond
    // this frame leave it to the caller's minus.
    if (value < 0) seb.GetMaxFrame() > kMinus ? glyph(kMinus) : minus();
    const Number number(value);
    for (int i = 0; i < number.count; i++) {
        glyph(number.digits[static_cast<std::size_t>(i)]);
        if (commaFrame != -1 && number.HasCommaAfter(i)) glyph(commaFrame);
    }
    draw(footer);
}

/// How far something of that size lies from the point where it is anchored.
PointF AnchorOffset(float width, int height, int anchor) noexcept {
    // Centre wins over right and middle over bottom if both bits are set. The height is halved as
    // an integer, so 9 gives -4, while a width of 9 gives -4.5.
    return {(anchor & Graphics::ANCHOR_CENTER) != 0  ? -width * 0.5f
            : (anchor & Graphics::ANCHOR_RIGHT) != 0 ? -width
                                                     : 0,
            static_cast<float>((anchor & Graphics::ANCHOR_MIDDLE) != 0   ? -(height / 2)
                               : (anchor & Graphics::ANCHOR_BOTTOM) != 0 ? -height
                                                                         : 0)};
}

float Total(float width, float padding) noexcept {
    // Each glyph adds its padding, the last one too, which is taken off here: two digits 8 wide
    // with a padding of 1 add up to 18 and give 17.1.
    return width > 0 ? width - padding + 0.1f : width;
}

/// All shines that count by themselves run together.
int NextShineFrame() {
    static int shineFrame = 0, lastFrame = 0;
    static std::int64_t lastTime = 0;
    const int frame = IApplication::TotalFrames();
    const std::int64_t now = JSystem::CurrentTimeMillis();
    // The time is renewed with every call, so the count starts over only after more than a second
    // without any call. Several calls in the same frame get the same number.
    if (now - std::exchange(lastTime, now) > 1000) {
        shineFrame = 0;
    } else if (frame != lastFrame) {
        shineFrame++;
    }
    lastFrame = frame;
    return shineFrame;
}

}  // namespace

// --- Numbers -----------------------------------------------------------------------------------------------

float GraphicsUtil::GetNumWidth(const Graphics& g, const Ref<Seb>& seb, const Text& header,
                                std::int64_t value, const Text& footer, float padding, int commaFrame) {
    float width = 0;
    ForEachGlyph(
        *seb, header, value, footer, commaFrame,
        [&](int frame) { width += static_cast<float>(seb->GetBRect(frame).Right()) + padding; },
        [&] { width += 1; }, [&] { width += g.StringWidthF(u"-") + padding; });
    return Total(width, padding);
}

void GraphicsUtil::DrawNumImage(Graphics& g, const Ref<Seb>& seb, const Text& header, std::int64_t value,
                                const Text& footer, float x, float y, float padding, int commaFrame,
                                int anchor) {
    const float width = GetNumWidth(g, seb, header, value, footer, padding, commaFrame);
    // Holds the offset of the next glyph from x and y. Each callback moves it on by just what
    // GetNumWidth added for that glyph; otherwise the number would miss its anchor.
    PointF at = AnchorOffset(width, seb->GetBRect().Bottom(), anchor);
    g.PushMatrix();
    const Finally pop([&] { g.PopMatrix(); });
    const auto minus = [&] {
        const auto draw = [&](float offset, int color) {
            g.SetMatrix(Matrix::Translate(at.X + offset, at.Y + offset));
            g.SetColor(color);
            g.DrawString(u"-", x + offset, y + offset);
        };
        // White goes first, so that the black sign lies over its own light edge.
        draw(1, Graphics::WHITE);
        draw(0, Graphics::BLACK);
        at.X += g.StringWidthF(u"-") + padding;
    };
    ForEachGlyph(
        *seb, header, value, footer, commaFrame,
        [&](int frame) {
            g.SetMatrix(Matrix::Translate(at.X, at.Y));
            seb->Draw(g, x, y, frame);
            at.X += static_cast<float>(seb->GetBRect(frame).Right()) + padding;
        },
        [&] { at.X += 1; }, minus);
}

// Draws digits and small letters from a text and returns the width. There is no special case for a
// sign or for commas: whatever isn't a blank is looked up through GlyphOf.
int GraphicsUtil::DrawNumImage(Graphics& g, const Ref<Seb>& seb, const Text& value, float x, float y,
                               float padding, int anchor) {
    // A blank is as wide as a digit.
    const auto advance = [&](char16_t c) {
        return static_cast<float>(seb->GetBRect(c == u' ' ? 0 : GlyphOf(c)).Right()) + padding;
    };
    float width = 0;
    for (const char16_t c : value.View())
        width += advance(c);
    width = Total(width, padding);
    PointF at = AnchorOffset(width, seb->GetBRect(0).Bottom(), anchor);
    g.PushMatrix();
    const Finally pop([&] { g.PopMatrix(); });
    for (const char16_t c : value.View()) {
        if (c != u' ') {
            g.SetMatrix(Matrix::Translate(at.X, at.Y));
            seb->Draw(g, x, y, GlyphOf(c));
        }
        at.X += advance(c);
    }
    return ToInt(width);
}

// --- Areas and light ---------------------------------------------------------------------------------------

void GraphicsUtil::FillGradientRect(Graphics& g, int x, int y, int w, int h, int colLT, int colRT, int colRB,
                                    int colLB) {
    const auto left = static_cast<float>(x), top = static_cast<float>(y);
    const auto right = static_cast<float>(x + w), bottom = static_cast<float>(y + h);
    const std::array vertices{left, top, 0.0f, right, top, 0.0f, right, bottom, 0.0f, left, bottom, 0.0f};
    const std::array colors{colLT, colRT, colRB, colLB};
    // Two triangles that share the diagonal from the top left to the bottom right. The corners run
    // from the top left over the right side, and the colours have to follow the same order.
    constexpr std::array kIndices{0, 1, 2, 0, 2, 3};
    g.DrawPolygons(nullptr, vertices, {}, colors, kIndices);
}

void GraphicsUtil::DrawShine(Graphics& g, float x, float y, const Ref<Seb>& seb, int frame, float shineScale,
                             int interval, float rapid, int shineFrame, int shineLayerBits) {
    if (shineFrame == -1) shineFrame = NextShineFrame();
    g.BeginLocalCoordination(x, y);
    const Finally end([&] { g.EndLocalCoordination(); });
    seb->Draw(g, 0, 0, frame);
    // A negative frame other than -1 draws the image without a shine. An interval below 1 ends
    // here too, before it could divide by zero.
    if (shineFrame < 0 || interval < 1) return;

    const int step = std::max(seb->GetBoundingRect(frame).Width / 20, 2);
    const int speed = ToInt(static_cast<float>(step) * rapid);
    const int band = ToInt(static_cast<float>(speed) * shineScale);
    int line = 0;
    for (const Sprite sprite : seb->GetSprites(frame)) {
        // Each sprite has its bit, and the count goes on for those that are skipped. From the 33rd
        // sprite on the bits repeat, which keeps the shift below 32.
        const bool shines = (shineLayerBits >> (line++ & 31) & 1) != 0;
        if (!shines || !sprite.IsImage()) continue;
        const int head = shineFrame % interval * speed, right = std::min(head, sprite.W - 1);
        // With a speed of 5, a band of 20 and a sprite 100 wide, frame 10 has its head at 50 and
        // lights 20 columns from 30. At frame 3 the head is at 15 and the span 15 - 5 = 10, so the
        // band grows as it comes in. From frame 24 on it has left the sprite, and nothing is added
        // until the interval starts again.
        const int left = std::max(head - band, 0), span = right - std::abs(head - band);
        if (span < 1) continue;
        // Brightest in the middle
        const struct {
            int offset, width, light;
        } strips[] = {{0, span, 64}, {span / 8, span * 6 / 8, 64}, {span / 4, span * 2 / 4, 128}};
        // The strips lie over each other: a span of 20 gives 20 columns from 0, 15 from 2 and 10
        // from 5, so the light adds up to 64, 128 and 256 towards the middle.
        for (const auto& strip : strips) {
            const int from = left + strip.offset;
            g.PushRenderMode(Graphics::OP_ADD, strip.light, 255);
            const Finally pop([&] { g.PopRenderMode(); });
            g.DrawImage(seb->GetImage(sprite.TexId), static_cast<float>(sprite.TransX + from),
                        static_cast<float>(sprite.TransY), sprite.U + from, sprite.V, strip.width, sprite.H);
        }
    }
}

}  // namespace tarvex::framework
