/*
 * Draws a one-line speech balloon, laid out anew for each draw around an anchor at (0, 0). On the
 * screen Draw goes straight to DrawNow; for an image, Queue leaves a copy among the image's tasks,
 * and that copy calls DrawNow later. DrawNow measures the text, asks the area what may be seen,
 * and then draws box, text and sides in that order within the clip.
 */
#include "base/graphics/Balloon.h"

#include "base/graphics/Graphics.h"
#include "base/graphics/text/TextLayout.h"
#include "base/resources/Image.h"
#include "base/resources/Tarvexlib.h"
#include "base/text/Language.h"

#include <algorithm>

namespace tarvex {

/// Sizes in the balloon's own units; its anchor is (0, 0).
struct Balloon::Layout {
    int fontSize, textWidth, textHeight;
    int left, top, right, bottom;                              // of the box
    int cornerWidth, cornerHeight, rightCorner, bottomCorner;  // of its parts
    float textLeft, textRight, textTop;
};

/// A balloon on an image.
struct Balloon::Queued final : ImageTasks::Balloon {
    Queued(const tarvex::Balloon& shown, const PointF& place) : balloon(shown) {
        X = place.X;
        Y = place.Y;
    }
    void Draw(Graphics& g, float x, float y, float scale) override {
        balloon.DrawNow(g, x, y, {X, Y}, scale, transform);
    }
    void AddMask(int x, int y, int width, int height) override { balloon.AddMask(x, y, width, height); }

    tarvex::Balloon balloon;
};

Balloon::Balloon(tarvex::Text text, int color)
    : TextColor(color), Seb(Tarvexlib::GetSeb(Tarvexlib::BALLOON)), text_(std::move(text)) {}

// Queue copies through here, so the text of a balloon on an image isn't shrunk to a greatest
// width. Plain assignment does keep WidthMax.
Balloon::Balloon(const Balloon& other) {
    *this = other;
    WidthMax = 0;
}

Text Balloon::Text() const {
    return Language::LT(text_, u"");
}

void Balloon::SetSpace(int left, int right, int top, int bottom, BalloonRender render) {
    left_ = {nullptr, 0, left};
    right_ = {nullptr, 0, right};
    topSpace_ = top;
    bottomSpace_ = bottom;
    render_ = std::move(render);
}

void Balloon::SetSpace(Ref<tarvex::Seb> leftSeb, int leftFrame, Ref<tarvex::Seb> rightSeb, int rightFrame,
                       int top, int bottom, BalloonRender render) {
    // One unit more than the picture keeps it off the text: a picture 12 wide reserves 13.
    const auto width = [](const Ref<tarvex::Seb>& seb, int frame) {
        return seb ? seb->GetBoundingRect(frame).Width + 1 : 0;
    };
    // This call resets both sides to no picture, so the pictures have to be stored after it. It
    // also reads the widths before the references are moved away.
    SetSpace(width(leftSeb, leftFrame), width(rightSeb, rightFrame), top, bottom, std::move(render));
    left_.seb = std::move(leftSeb);
    left_.frame = leftFrame;
    right_.seb = std::move(rightSeb);
    right_.frame = rightFrame;
}

void Balloon::AddMask(int x, int y, int width, int height) {
    area_.AddMask(static_cast<float>(x), static_cast<float>(y), static_cast<float>(width),
                  static_cast<float>(height));
}

void Balloon::SetClip(int x, int y, int width, int height) {
    area_.SetClip(static_cast<float>(x), static_cast<float>(y), static_cast<float>(width),
                  static_cast<float>(height));
}

// Frame counts only draws that had somewhere to go. A queued copy keeps the count it was made
// with, however often its image is drawn.
void Balloon::Draw(Graphics& g, float x, float y, const host::gpu::Matrix& m) {
    if (g.IsGUI())
        DrawNow(g, x, y, {x, y}, 1, m);
    else if (g.GetTarget())
        Queue(g, x, y);
    else
        return;
    Frame++;
}

void Balloon::Queue(Graphics& g, float x, float y) const {
    const auto task = Make<Queued>(*this, g.GetTransPoint(x, y));
    const PointF scale = g.GetTransScale();
    // The balloon scales evenly in both directions, so under an uneven transformation the smaller
    // factor counts: 2 by 3 gives 2.
    task->balloon.Scale *= std::min(scale.X, scale.Y);
    BalloonArea& area = task->balloon.area_;
    // Has to come before the SetClip calls below: their rectangles already are in the target's
    // coordinates and would otherwise be mapped a second time.
    area.MapToTarget(g);
    if (g.IsClipEnable()) {
        const RectF clip = g.GetRenderRect();
        area.SetClip(clip.X, clip.Y, clip.Width, clip.Height);
    } else if (const RectF* clip = g.GetImageClip()) {
        const RectangleF r = g.GetTransRect(clip->X, clip->Y, clip->Width, clip->Height);
        area.SetClip(r.left, r.top, r.Width(), r.Height());
    }
    g.GetTarget()->Tasks.balloons.push_back(task);
}

void Balloon::DrawNow(Graphics& g, float x, float y, const PointF& anchor, float scale,
                      const host::gpu::Matrix& m) const {
    const tarvex::Text text = Text();
    g.PushMatrix(Matrix::Scale(Scale * scale, Scale * scale));
    g.BeginLocalCoordination(x, y);
    g.PushFont();
    // Undoes the three steps above in reverse order, on the early return as well. popClip is
    // declared later and so runs first, while the balloon's coordinates still hold.
    const Finally restore([&] {
        g.PopFont();
        g.EndLocalCoordination();
        g.PopMatrix();
    });
    const Layout layout = Measure(g, text, Scale * scale);

    // The box ends at -2; with a tail, 2 more units take it down to the anchor at 0.
    const RectangleF box(Rectangle(layout.left, layout.top, layout.right, layout.bottom + (isTail_ ? 2 : 0)));
    const std::optional<RectangleF> area = area_.Find(box, anchor, Scale, m);
    if (!area) return;
    g.ClipRect(area->left, area->top, area->Width(), area->Height(), true);
    const Finally popClip([&] { g.PopClip(); });
    if (Seb) DrawBox(g, layout);
    DrawText(g, layout, text);
    DrawSides(g, layout);
}

/// Sets the font as well.
Balloon::Layout Balloon::Measure(Graphics& g, const tarvex::Text& text, float scale) const {
    Layout l{};
    l.fontSize = FontSize;
    Font font = g.GetFont();
    const auto measure = [&] {
        font.SetSize(l.fontSize);
        return font.StringWidth(text);
    };
    l.textWidth = measure();
    // Goes down one size at a time until the text is no wider than WidthMax times the scale. It
    // stops at 5, even if the text is still too wide then.
    while (WidthMax > 0 && l.fontSize > 5 &&
           scale * static_cast<float>(WidthMax) < static_cast<float>(l.textWidth)) {
        l.fontSize--;
        l.textWidth = measure();
    }
    g.SetFont(font);
    l.textHeight = font.GetHeight();

    // Without a Seb the corner sizes stay 0 and the layout is made of text and spaces alone.
    if (Seb) {
        const Rect corner = Seb->GetBoundingRect(0);
        l.cornerWidth = corner.Width;
        l.cornerHeight = corner.Height;
        l.rightCorner = Seb->GetBoundingRect(2).Width;
        l.bottomCorner = Seb->GetBoundingRect(6).Height;
    }
    // The letters reach a little into the corners.
    const int inner = std::max((l.textWidth - 3) / 2 * 2, 0);
    // The inner width is the text's less 3, rounded down to an even number and never below 0: a
    // text of 30 gives 26. The height comes from corners and spaces only, so a taller font doesn't
    // enlarge the box.
    const int width = l.rightCorner + inner + l.cornerWidth + left_.space + right_.space;
    const int height = l.cornerHeight + l.bottomCorner + topSpace_ + bottomSpace_;
    l.bottom = -2;
    l.top = l.bottom - height;
    // With a width of 40, left is -21 and right is 19, so the box sits one unit left of the
    // anchor's middle.
    l.left = -(width / 2) - 1;
    l.right = l.left + width;

    // What the inner width lacks, shared between both sides: 30 against 26 gives 2, so the text
    // begins 2 units inside the left corner.
    const float overlap = static_cast<float>(l.textWidth - inner) * 0.5f;
    l.textLeft = static_cast<float>(l.left + l.cornerWidth) - overlap;
    l.textRight = static_cast<float>(l.right - l.rightCorner - right_.space) + overlap;
    l.textTop = static_cast<float>(l.top + 4 + topSpace_);
    return l;
}

void Balloon::DrawBox(Graphics& g, const Layout& l) const {
    const int innerLeft = l.left + l.cornerWidth, innerRight = l.right - l.rightCorner;
    const int innerTop = l.top + l.cornerHeight, innerBottom = l.bottom - l.bottomCorner;
    // The height left between the corners is just the top and bottom space. Without any, the
    // middle row, frames 3 to 5, draws nothing.
    const int width = innerRight - innerLeft, height = innerBottom - innerTop;
    const auto corner = [&](int x, int y, int frame) {
        Seb->Draw(g, static_cast<float>(x), static_cast<float>(y), frame);
    };
    const auto fill = [&](int x, int y, int w, int h, int frame) {
        DrawRepeat(g, static_cast<float>(x), static_cast<float>(y), w, h, *Seb, frame);
    };
    corner(l.left, l.top, 0);
    fill(innerLeft, l.top, width, -1, 1);
    corner(innerRight, l.top, 2);
    fill(l.left, innerTop, -1, height, 3);
    fill(innerLeft, innerTop, width, height, 4);
    fill(innerRight, innerTop, -1, height, 5);
    corner(l.left, innerBottom, 6);
    fill(innerLeft, innerBottom, width, -1, 7);
    corner(innerRight, innerBottom, 8);
    // Comes last, over the bottom edge that it interrupts.
    if (isTail_) corner(-5, -6, 9);
}

void Balloon::DrawText(Graphics& g, const Layout& l, const tarvex::Text& text) const {
    const float x = l.textLeft + static_cast<float>(left_.space);
    // Half the difference to size 9 moves smaller letters down, so that they stay near the middle
    // of the line: size 7 starts 1 unit lower.
    const float y = l.textTop + static_cast<float>(9 - l.fontSize) * 0.5f;
    const auto draw = [&](float top, int color) {
        if (text.Contains(u"<"))
            g.DrawString2(text, x, top, Graphics::kDefaultAnchor, color);
        else
            g.DrawString(text, x, top, Graphics::kDefaultAnchor, color);
    };
    if (isShadow_) {
        // Lasts for this block only; the text itself is drawn after it ends, on top of its two
        // shadows.
        const TextLayout::Silhouette silhouette(shadowColor_);
        draw(y + 0.5f, shadowColor_);
        draw(y + 0.25f, shadowColor_);
    }
    draw(y, TextColor);
}

void Balloon::DrawSides(Graphics& g, const Layout& l) const {
    g.SetColor(TextColor);
    const auto picture = [&](const Side& side, float x) {
        if (!side.seb) return;
        const Rect r = side.seb->GetBoundingRect(side.frame);
        // Taking off the bounding rectangle's origin puts the picture's visible edge, not its
        // drawing point, at x. Vertically it is centred on the text: 13 high beside a text height
        // of 9, it starts 2 above the text's top.
        side.seb->Draw(
            g, x - static_cast<float>(r.X),
            l.textTop - static_cast<float>(r.Y) + static_cast<float>(l.textHeight - r.Height) * 0.5f,
            side.frame);
    };
    picture(left_, l.textLeft);
    picture(right_, l.textRight + 1);
    if (!render_) return;
    const auto top = static_cast<float>(l.top + l.cornerHeight - 4);
    const auto bottom = static_cast<float>(l.bottom - l.bottomCorner + 5);
    render_(g, l.textTop, {l.textLeft, top, l.textLeft + static_cast<float>(left_.space), bottom},
            {l.textRight, top, l.textRight + static_cast<float>(right_.space), bottom}, Frame);
}

void Balloon::DrawRepeat(Graphics& g, float x, float y, int width, int height, const tarvex::Seb& seb,
                         int frame) {
    const Sprite tile = seb.GetSprite(frame, 0);
    // A tile without width or height would keep the loops below from ever advancing.
    if (!tile.IsImage() || tile.W < 1 || tile.H < 1) return;
    const Ref<Image> image = seb.GetImage(tile.TexId);
    if (width == -1) width = tile.W;
    if (height == -1) height = tile.H;
    for (int dy = 0; dy < height; dy += tile.H) {
        for (int dx = 0; dx < width; dx += tile.W) {
            // The last column and row are cut to fit: a width of 20 with tiles of 8 takes 8, 8 and
            // 4.
            g.DrawImage(image, x + static_cast<float>(dx), y + static_cast<float>(dy), tile.U, tile.V,
                        std::min(tile.W, width - dx), std::min(tile.H, height - dy));
        }
    }
}

}  // namespace tarvex
