// Lines of text: plain ones are drawn here, those with tags by the text layout.

#include "base/graphics/Graphics.h"

#include "base/graphics/DrawingWatch.h"
#include "base/graphics/TextPlaces.h"
#include "base/graphics/text/TextFormat.h"
#include "base/graphics/text/TextImages.h"
#include "base/graphics/text/TextLayout.h"
#include "base/port/Config.h"
#include "base/port/Profiler.h"
#include "base/resources/Image.h"
#include "base/text/Language.h"

#include <algorithm>
#include <cmath>

namespace tarvex {

namespace {

constexpr PointF kOutline[] = {{-1, -1}, {0, -1}, {1, -1}, {-1, 0}, {1, 0}, {-1, 1}, {0, 1}, {1, 1}};
constexpr PointF kShadow[] = {{1, 0}, {0, 1}, {1, 1}};

// Shared by the Graphics objects of a thread, while the fallback autoTextLayout_ belongs to the
// object.
thread_local StateStack<bool> autoTextLayouts;

// Returns a reference to the argument or to a static, so the result must not outlive the argument.
const Text& OrNull(const Text& text) {
    static constexpr Text kNull = u"null";
    return text ? text : kNull;
}

}  // namespace

// Reaches beyond this object: the thread's layout stack and the static settings of Font and
// TextLayout are reset too.
void Graphics::ResetText() {
    fontStack_.Clear();
    autoTextLayouts.Clear();
    Font::ClearLocalizeSettings();
    fontScaleOffsetEnable_ = true;
    TextLayout::SetPictographVisible(true);
    useFontTextureStack_.Clear();
    useFontTexture_ = DefaultUseFontTexture;
    font_.Init();
}

// PopFont also comes through here, so a restored font has its size adjusted again.
void Graphics::SetFont(const Font& font) {
    font_ = font;
    font_.AdjustFontSize();
}

void Graphics::PushFont(int fontSize) {
    Font font = font_;
    font.SetSize(fontSize);
    PushFont(font);
}

void Graphics::PopFont() {
    if (const auto saved = fontStack_.Pop()) SetFont(*saved);
}

void Graphics::PushAutoTextLayout(bool enable) {
    autoTextLayouts.Push(enable);
}

bool Graphics::PopAutoTextLayout() {
    // An empty stack is no error, the object's own setting is returned.
    return autoTextLayouts.Pop().value_or(autoTextLayout_);
}

bool Graphics::PeekAutoTextLayout() {
    return autoTextLayouts.Top().value_or(autoTextLayout_);
}

bool Graphics::IsTagged(const Text& text) {
    // Decides whether text needs the layout. A line break alone does so only if lineSpacing_ is
    // not 0, and a "<" only while automatic layout is on.
    return (text.Contains(u"<") && PeekAutoTextLayout()) || (lineSpacing_ != 0 && text.Contains(u"\n"));
}

// --- Plain text --------------------------------------------------------------------------------------------

Graphics::PlainText Graphics::PlacePlain(const Text& text, int anchor) const {
    if (DrawingWatch::OnText) DrawingWatch::OnText(text);
    // The width is measured on the converted text, since that is what gets drawn. The unconverted
    // text is kept for the queue in DrawPlain.
    PlainText plain{Language::UnicodeToChanakya(text), anchor, 0, 0, text};
    if ((anchor & (ANCHOR_CENTER | ANCHOR_RIGHT)) != 0) {
        const float width = font_.PlainWidth(plain.text);
        plain.offsetX = (anchor & ANCHOR_CENTER) != 0 ? width * -0.5f : -width;
    }
    const int height = font_.GetHeight();
    // Middle wins over bottom if both are set. Top text moves down by half of what the font scale
    // took away: height 20 at scale 50 gives (40 - 20) / 2 = 10.
    if ((anchor & ANCHOR_MIDDLE) != 0)
        plain.offsetY = static_cast<float>(height) * -0.5f;
    else if ((anchor & ANCHOR_BOTTOM) != 0)
        plain.offsetY = static_cast<float>(-height);
    else if (fontScaleOffsetEnable_)
        plain.offsetY = static_cast<float>((height * 100 / font_.GetFontScale() - height) / 2);
    return plain;
}

// Works the strength of the render mode into the colour: OP_REPL darkens it, OP_ADD fades its
// alpha, and other modes leave it alone. A strength above 255 counts as 255.
ColorF Graphics::TextColor(int argb) const noexcept {
    ColorF color = ArgbToColor(argb);
    const float ratio = static_cast<float>(std::min(renderMode_.src, 255)) / 255;
    if (renderMode_.op == OP_REPL) {
        color.r *= ratio;
        color.g *= ratio;
        color.b *= ratio;
    } else if (renderMode_.op == OP_ADD) {
        color.a *= ratio;
    }
    return color;
}

void Graphics::DrawPlain(const PlainText& text, float x, float y, int color) {
    if (!isGUI_ && !render_) return;
    const auto height = static_cast<float>(font_.GetHeight());
    const RenderMatrix matrix(*this, x, y);

    // Letters keep their shape and stand upright, whatever the matrix does: they take the smaller scale.
    const PointF scale = GetTransScale();
    // The small addition keeps a product that rounding left just below a whole number from losing
    // a pixel.
    const int size = ToInt(std::min(scale.X, scale.Y) * height + 0.001f);
    if (size < 1) return;
    // Centres the smaller letters in the taller line. With scales 1 and 2 and height 20 the line
    // has 40 pixels and the letters 20, so y moves by 5 units, which are 10 pixels.
    if (scale.X < scale.Y) y += height * (1 - scale.X / scale.Y) * 0.5f;
    if (TextPlaces::AreNoted())
        TextPlaces::Note(*this, x + text.offsetX, y + text.offsetY, font_.PlainWidth(text.text), height);

    const float shiftX = textShift_.X * scale.X, shiftY = textShift_.Y * scale.Y;
    if (!isGUI_) {
        // Outside the GUI the text is only queued, with position, size and colour already worked
        // out in pixels. The anchor goes along in place of the offsets, which are not applied
        // here.
        Font font = font_;
        font.SetHeight(size);
        const PointF p = GetTransPoint(x, y);
        render_->Tasks.texts.push_back(
            {text.source, p.X + shiftX, p.Y + shiftY, text.anchor, Color(TextColor(color)), font});
        return;
    }
    if (Config::COUNT_ENABLE) Config::drawStringCount_++;
    host::fonts::Style style = font_.GetHostStyle();
    style.size = size;
    const ColorF c = TextColor(color);
    style.color = {c.r, c.g, c.b, c.a};
    if (useFontTexture_) {
        style.outline = textOutline_ * scale.X;
        DrawTextImage(style, text.text, x + text.offsetX + textShift_.X, y + text.offsetY + textShift_.Y);
        return;
    }
    // On whole pixels letters are sharp. Their outlines lie evenly around them.
    const PointF p = GetTransPoint(x, y);
    // The shift is added after rounding: around a letter at 10.4, shifts of -0.5 and 0.5 give 9.5
    // and 10.5, evenly about 10.
    DrawLabel(style, text.text, std::round(p.X + text.offsetX * scale.X) + shiftX,
              std::round(p.Y + text.offsetY * scale.Y) + shiftY);
}

void Graphics::DrawTextImage(const host::fonts::Style& style, const Text& text, float x, float y) {
    const Ref<Image> image = TextImages::Get(style, text);
    if (!image) return;
    const int alpha = ToInt(style.color.a * 255 + 0.001f);
    // The text's alpha is applied through the render mode, which is popped again on every way out.
    PushRenderMode(OP_ADD, alpha, 255 - alpha);
    const Finally pop([this] { PopRenderMode(); });

    const PointF scale = GetTransScale();
    // The image has a border for the outline, so it starts that much further up and left. Dividing
    // by the scale turns pixels into local units, so one image pixel covers one target pixel: at
    // scale 2 a border of 2 is 1 unit.
    const float border = std::ceil(style.outline);
    Quad quad;
    GetTransRectGL(x - border / scale.X, y - border / scale.Y,
                   static_cast<float>(image->GetWidth()) / scale.X,
                   static_cast<float>(image->GetHeight()) / scale.Y, quad);
    quad[0].u = quad[3].u = quad[2].v = quad[3].v = 0;
    quad[1].u = quad[2].u = quad[0].v = quad[1].v = 1;
    SendBitmap(image, image->GetAlphaType(), renderQueue_, quad);
}

// Repeats draw behind the real text, which the caller draws afterwards. It works only by changing
// textOutline_ or textShift_, so draw has to end in code that reads them. With font textures one
// stroked draw makes the outline. Otherwise copies lie in rings: outlineQuality_ 1 and
// outlineWidth_ 2 give distances 1 and 2, with 16 draws for an outline or 6 for a shadow.
template <class Draw>
void Graphics::DrawAround(Surroundings around, Draw draw) {
    if (around == Surroundings::None) return;
    if (around == Surroundings::Outline && useFontTexture_) {
        const Temporarily outline(textOutline_, outlineWidth_);
        draw();
        return;
    }
    using Offsets = std::span<const PointF>;
    const Offsets offsets = around == Surroundings::Outline ? Offsets(kOutline) : Offsets(kShadow);
    const int rings = outlineQuality_ + 1;
    const PointF outer = textShift_;
    for (int i = 1; i <= rings; i++) {
        const float distance = outlineWidth_ * static_cast<float>(i) / static_cast<float>(rings);
        for (const PointF& offset : offsets) {
            // Added to the shift already in force, so nested calls add up.
            const Temporarily shift(textShift_, outer + offset * distance);
            draw();
        }
    }
}

void Graphics::DrawPlainStringBold(const Text& text, float x, float y, int anchor, int color,
                                   int borderColor) {
    const PlainText plain = PlacePlain(text, anchor);
    DrawAround(Surroundings::Outline, [&] { DrawPlain(plain, x, y, borderColor); });
    DrawPlain(plain, x, y, color);
}

// --- Translated text ---------------------------------------------------------------------------------------

void Graphics::DrawString(const TextFormat* lf, const Text& text, float x, float y, int anchor,
                          OptionalColor color) {
    // Translation comes first because the translated text decides whether the layout is needed.
    const Text translated = Language::TranslateText(OrNull(text));
    if (IsTagged(translated)) return DrawString2(nullptr, translated, x, y, anchor, color);
    const auto sample = Profiler::BeginSample(u"DrawString");
    const TextPlacement placement(font_, lf, x, y, anchor);
    DrawPlainString(translated, x, y, anchor, color.value_or(color_));
}

void Graphics::DrawString2(const TextFormat* lf, const Text& text, float x, float y, int anchor,
                           OptionalColor color) {
    TextLayout::Draw(lf, *this, OrNull(text), x, y, color.value_or(color_), anchor);
}

void Graphics::DrawString(Surroundings around, const TextFormat* lf, const Text& text, float x, float y,
                          int color, int anchor) {
    const Text translated = Language::TranslateText(OrNull(text));
    if (IsTagged(translated)) return DrawString2(around, lf, translated, x, y, color, anchor);
    const TextPlacement placement(font_, lf, x, y, anchor);
    const TextPlacement localized(font_, nullptr, x, y, anchor);  // also a size that the format names
    // Measured after both placements, as it depends on font_ and anchor. Here color is for the
    // surroundings, and the text itself takes color_.
    const PlainText plain = PlacePlain(translated, anchor);
    DrawAround(around, [&] { DrawPlain(plain, x, y, color); });
    DrawPlain(plain, x, y, color_);
}

void Graphics::DrawString2(Surroundings around, const TextFormat* lf, const Text& text, float x, float y,
                           int color, int anchor) {
    // The format is applied once here, so the calls below pass nullptr instead of applying it
    // again for each copy.
    const TextPlacement placement(font_, lf, x, y, anchor);
    {
        // Ends with this block, before the final draw, so that the text on top is not drawn as a
        // silhouette.
        const TextLayout::Silhouette silhouette(color);
        DrawAround(around, [&] { DrawString2(nullptr, text, x, y, anchor); });
    }
    DrawString2(nullptr, text, x, y, anchor);
}

void Graphics::DrawText(Surroundings around, const TextFormat* lf, const Text& text, float x, float y,
                        float width, int color, int anchor) {
    int boxAnchor = anchor;
    // The box is one line high. Without a vertical anchor y stays its top edge and the text is
    // centred inside. The shifts below therefore test the given anchor and not boxAnchor.
    if ((anchor & (ANCHOR_TOP | ANCHOR_MIDDLE | ANCHOR_BOTTOM)) == 0) boxAnchor |= ANCHOR_MIDDLE;
    const TextPlacement placement(font_, lf, x, y, boxAnchor);
    const int height = font_.GetHeight();
    if ((anchor & ANCHOR_MIDDLE) != 0)
        y -= static_cast<float>(height / 2);
    else if ((anchor & ANCHOR_BOTTOM) != 0)
        y -= static_cast<float>(height);

    const auto draw = [&](int argb) {
        TextLayout::Draw(*this, OrNull(text), x, y, width, static_cast<float>(height), argb, lineSpacing_,
                         boxAnchor);
    };
    {
        const TextLayout::Silhouette silhouette;
        DrawAround(around, [&] { draw(color); });
    }
    draw(color_);
}

void Graphics::DrawStringBold(const TextFormat* lf, const Text& text, float x, float y, int color,
                              int anchor) {
    DrawString(Surroundings::Outline, lf, text, x, y, color, anchor);
}
// Unlike DrawStringBold, this goes to the layout without translating or looking for tags.
void Graphics::DrawStringBold2(const TextFormat* lf, const Text& text, float x, float y, int color,
                               int anchor) {
    DrawString2(Surroundings::Outline, lf, text, x, y, color, anchor);
}
void Graphics::DrawStringShadow(const TextFormat* lf, const Text& text, float x, float y, int color,
                                int anchor) {
    DrawString(Surroundings::Shadow, lf, text, x, y, color, anchor);
}
void Graphics::DrawStringShadow2(const TextFormat* lf, const Text& text, float x, float y, int color,
                                 int anchor) {
    DrawString2(Surroundings::Shadow, lf, text, x, y, color, anchor);
}
void Graphics::DrawText(const TextFormat* lf, const Text& text, float x, float y, float width, int anchor) {
    // The colour 0 is never used, because DrawAround returns at once for None.
    DrawText(Surroundings::None, lf, text, x, y, width, 0, anchor);
}
void Graphics::DrawTextBold(const TextFormat* lf, const Text& text, float x, float y, float width, int color,
                            int anchor) {
    DrawText(Surroundings::Outline, lf, text, x, y, width, color, anchor);
}
void Graphics::DrawTextShadow(const TextFormat* lf, const Text& text, float x, float y, float width,
                              int color, int anchor) {
    DrawText(Surroundings::Shadow, lf, text, x, y, width, color, anchor);
}

}  // namespace tarvex
