/*
 * Sizes, places and paints a speech balloon around a translated text. SetText stores the text and
 * drops what was measured, Update advances the typing, and Draw does the rest: it measures, places
 * the frame by the anchor, may shift or clip it, then paints frame, tail, text and the side rooms
 * in that order. Once the Init with a box size has run, a MyTextLayout takes over the measuring
 * and painting of the text. The frame is measured for the whole text in plain mode, so it doesn't
 * grow while the text is typed.
 */
#include "game/formkit/MyBalloon.h"

#include "base/graphics/Graphics.h"
#include "base/resources/Tarvexlib.h"
#include "base/text/Language.h"
#include "framework/world/surfaces/TfGameView.h"
#include "game/formkit/Shape.h"
#include "game/resid/Res.h"
#include "resid/form_editor.h"

#include <algorithm>

namespace MyFormEditor {
namespace {

// Returns what to add to the frame's x, 0 if it fits. With the origin at 0, a frame at -10 whose
// tail is at 20 moves by 11, to 1. With the tail at 5 it moves by 7, to -3, so that 8 remain
// between its edge and the tail.
float ShiftOntoScreen(const Graphics& g, const tarvex::RectF& frame, float tailX) {
    constexpr float kTailRoom = 8;
    const float left = 1.0f - g.GetOriginX(),
                right = left + tarvex::framework::TfGameView::GameSize().Width - 2;
    if (frame.X < left) return std::max(std::min(left, tailX - kTailRoom) - frame.X, 0.0f);
    return std::min(std::max(right, tailX + kTailRoom) - frame.Right(), 0.0f);
}

}  // namespace

using tarvex::RectangleF;
using tarvex::RectF;

MyBalloon::MyBalloon(const Text& text, int color)
    : TextColor(color), Seb(tarvex::Tarvexlib::GetSeb(tarvex::Tarvexlib::BALLOON)) {
    SetText(text);
}

void MyBalloon::Init(int width, int height, int size) {
    isShadow_ = false;
    textLayout_.emplace();
    // The layout is new and empty; forgetting the last text makes the next Draw fill it.
    laidOut_ = nullptr;
    textLayout_->SetFontSize(size);
    textLayout_->SetLineSpace(0);
    textLayout_->SetSize(width, height);
    textLayout_->isShadow = true;
}

void MyBalloon::SetText(const Text& source) {
    // Compares the untranslated source, so setting the same text before each paint neither
    // translates again nor restarts the typing.
    if (source == source_) return;
    source_ = source;
    text_ = tarvex::Language::LT(source ? source : Text(u""));
    // Line breaks come as <br> or as a newline; both count as one line beyond the first.
    addLineNum_ = static_cast<int>(std::ranges::count(text_.Replace(u"<br>", u"\n"), u'\n'));
    frameCounter_ = 0;
    // A requested size of 0 no longer matches FontSize, which makes GetMeasure measure the new
    // text.
    measure_ = {};
}

void MyBalloon::Update() {
    frameCounter_ = std::min(frameCounter_ + 1, LastFrame());
}

Text MyBalloon::GetShownText() const {
    if (!IsDispOneByOne || IsFinishedOneByOne()) return text_;
    int end = 0;
    bool inTag = false;
    // A character is due every WAIT_FRAME updates, and those of a tag cost nothing, so no tag is
    // cut in half by the count. For "a<br>b", a counter of 2 shows "a" and one of 4 shows
    // everything.
    for (int left = frameCounter_ / WAIT_FRAME; left > 0 && end < text_.Length(); ++end) {
        const char16_t c = text_[end];
        if (!inTag && c != u'<' && c != u'>') --left;
        inTag = c == u'<' || (inTag && c != u'>');
    }
    return text_.Substring(0, end);
}

void MyBalloon::SetSpace(int left, int right, int top, int bottom, BalloonRender render) {
    space_ = {left, right, top, bottom};
    // Pictures from an earlier call would otherwise still be drawn in the new room.
    leftPicture_ = rightPicture_ = {};
    render_ = std::move(render);
}

void MyBalloon::SetSpace(Ref<tarvex::Seb> leftSeb, int leftFrame, Ref<tarvex::Seb> rightSeb, int rightFrame,
                         int top, int bottom, BalloonRender render) {
    leftPicture_ = {std::move(leftSeb), leftFrame};
    rightPicture_ = {std::move(rightSeb), rightFrame};
    // Width reads the pictures, so they must be set before this.
    space_ = {leftPicture_.Width(), rightPicture_.Width(), top, bottom};
    render_ = std::move(render);
}

int MyBalloon::Picture::Width() const {
    return seb ? seb->GetBoundingRect(frame).Width + 1 : 0;
}

void MyBalloon::Picture::Draw(Graphics& g, float x, float y) const {
    if (!seb) return;
    const tarvex::Rect bounds = seb->GetBoundingRect(frame);
    // Taking off the bounds' corner puts the visible part at x. It is centred on a text line: 13
    // high beside a font of 9, it starts 2 above y. That relies on the font Draw has pushed.
    seb->Draw(g, x - bounds.X, y - bounds.Y + (g.GetFont().GetHeight() - bounds.Height) * 0.5f, frame);
}

// --- Drawing -----------------------------------------------------------------------------------------------

const MyBalloon::Measure& MyBalloon::GetMeasure(const Graphics& g) {
    constexpr int kSmallest = 5;
    const int widthMax = ToInt(WidthMax * Scale);
    // The result holds until the font size, the scaled width limit or the text changes.
    if (measure_.requestedSize == FontSize && measure_.widthMax == widthMax) return measure_;
    tarvex::Font font = g.GetFont();
    // Goes down one size at a time until the text fits. If 9 was asked for and 7 fits, fontSize
    // becomes 7 while requestedSize stays 9, so the next call finds its result again. At kSmallest
    // it gives up and the text may be wider than the limit.
    for (int size = FontSize;; --size) {
        font.SetSize(size);
        measure_ = {FontSize, widthMax, size, font.StringWidth2(text_)};
        if (widthMax <= 0 || measure_.width <= widthMax || size <= kSmallest) return measure_;
    }
}

MyBalloon::Caps MyBalloon::GetCaps() const {
    // Without a sheet the caps are 0 and add nothing to the size of the frame.
    if (!Seb) return {};
    const tarvex::Rect left = Seb->GetBoundingRect(0);
    return {left.Width, Seb->GetBoundingRect(2).Width, left.Height};
}

// Turns the anchor point into the frame's corner. Beside the point, the frame is centred on its
// height; otherwise it keeps 4 away from it. Anchored at the bottom with y at 100 and a height of
// 20, it spans 76 to 96. A left or right anchor above or below the point also reckons with the
// caps and side rooms.
RectF MyBalloon::Place(float x, float y, int anchor, int width, int height, const Caps& caps) const {
    const bool beside = (anchor & Graphics::ANCHOR_MIDDLE) != 0;
    if (anchor & Graphics::ANCHOR_CENTER) {
        x -= width / 2;
    } else if (anchor & Graphics::ANCHOR_LEFT) {
        x += beside ? caps.left - 1 : -space_.left - caps.left;
    } else {
        x += (beside ? 3 - caps.right : space_.right + caps.right + 2) - width;
    }
    y += beside ? -(height / 2) : anchor & Graphics::ANCHOR_TOP ? 4 : -height - 4;
    return RectF(x, y, width, height);
}

void MyBalloon::Draw(Graphics& g, float x, float y, int anchor, const Margins& margins,
                     const host::gpu::Matrix& matrix) {
    const Measure& measure = GetMeasure(g);
    g.PushFont(measure.fontSize);
    g.PushClip();
    // Runs on every way out, also when no free area is found, so the font and clip stacks stay
    // balanced. Frame therefore counts such a draw too.
    const Finally pop([&] {
        g.PopClip();
        g.PopFont();
        ++Frame;
    });
    const Caps caps = GetCaps();
    const Text shown = GetShownText();
    // The text's share is made even: a width of 40 gives 37 / 2 * 2 = 36. The max covers an empty
    // text.
    int width =
        space_.left + caps.left + std::max((measure.width - 3) / 2 * 2, 0) + caps.right + space_.right;
    int height = caps.height + g.GetFont().GetHeight() * (addLineNum_ + 1) - 1;
    if (textLayout_) {
        // Laying out is repeated only when typing or SetText has changed what is shown.
        if (laidOut_ != shown) textLayout_->SetText(laidOut_ = shown);
        width = caps.left + textLayout_->GetTextWidth() + caps.right;
        height = textLayout_->GetLineHeight() + caps.height / 2 + 4;
    }
    RectF frame = Place(x, y, anchor, width, height + space_.top + space_.bottom, caps);
    // A balloon beside its point stays there, as its place depends on the tail at its side.
    if (IsKeptOnScreen && !(anchor & Graphics::ANCHOR_MIDDLE)) frame.X += ShiftOntoScreen(g, frame, x);
    if (area_) {
        // RectangleF takes edges, not a size. The 2 at the bottom make room for the tail.
        const RectangleF box(frame.X, frame.Y, frame.Right(), frame.Bottom() + (isTail_ ? 2 : 0));
        const std::optional<RectangleF> free = area_->Find(box, {0, 0}, 1, matrix);
        if (!free) return;
        g.ClipRect(free->left, free->top, free->Width(), free->Height(), false);
    }
    if (Seb) DrawFrame(g, frame, x, y, anchor, margins);
    if (textLayout_) {
        textLayout_->SetColor(TextColor);
        textLayout_->Draw(g, frame.X + caps.left, frame.Y + 4, Color(0, 0, 0, 128));
    } else {
        // What the text leaves free, caps included, is halved to centre it between the side rooms.
        // While typing, the full width still counts, so the first characters don't move.
        const float free = frame.Width - space_.left - space_.right - measure.width;
        DrawPlainText(g, shown, frame.X + space_.left + free / 2,
                      frame.Y + space_.top + (caps.height - 1) / 2);
    }
    DrawSpaces(g, frame, caps);
}

void MyBalloon::DrawFrame(Graphics& g, const RectF& frame, float x, float y, int anchor,
                          const Margins& m) const {
    // Margins widen the painted frame alone; text and side rooms keep their place.
    Shape::DrawNineSlice(g, Res::GetImage(Res::RESFORMEDITOR_IMG::NINE_SLICE_00), frame.X - m.left,
                         frame.Y - m.top, frame.Width + m.left + m.right, frame.Height + m.top + m.bottom);
    if (!isTail_) return;
    struct Tail {
        int u, dx, dy;
    };
    constexpr Tail kLeft{0, 1, -4}, kRight{8, -6, -4}, kUp{16, -4, 0}, kDown{24, -4, -7};
    const bool left = anchor & Graphics::ANCHOR_LEFT, right = anchor & Graphics::ANCHOR_RIGHT;
    const bool top = anchor & Graphics::ANCHOR_TOP, bottom = anchor & Graphics::ANCHOR_BOTTOM;
    // A middle anchor needs a tail at the side, any other one above or below. Bottom and centre
    // picks kDown: without margins and with the point at (50, 100), the piece is drawn at (46,
    // 93).
    const Tail tail = anchor & Graphics::ANCHOR_MIDDLE ? (left ? kLeft : kRight) : (top ? kUp : kDown);
    // The tail follows the margin on its own side, so it stays attached to the widened frame.
    x += tail.dx + (left ? -m.left : right ? m.right : (m.right - m.left) / 2);
    y += tail.dy + (top ? -m.top : bottom ? m.bottom : (m.bottom - m.top) / 2);
    g.DrawImage(Res::GetImage(Res::RESFORMEDITOR_IMG::NINE_SLICE), x, y, tail.u, 0, 8, 8);
}

void MyBalloon::DrawPlainText(Graphics& g, const Text& text, float x, float y) const {
    const auto draw = [&](float top) {
        tarvex::TextLayout::Draw(g, text, x, top, TextColor, Graphics::kDefaultAnchor);
    };
    if (isShadow_) {
        // The silhouette lasts to the end of this block, so the last draw puts the text in its own
        // colour on top.
        const tarvex::TextLayout::Silhouette shadow(shadowColor_);
        draw(y + 0.5f);
        draw(y + 0.25f);
    }
    draw(y);
}

void MyBalloon::DrawSpaces(Graphics& g, const RectF& frame, const Caps& caps) const {
    const float y = frame.Y + (textLayout_ ? 0 : space_.top);
    // The right room starts half a cap inside the frame's edge, and its picture one further on.
    const float left = frame.X, right = frame.Right() - caps.right / 2 - space_.right;
    leftPicture_.Draw(g, left, y);
    rightPicture_.Draw(g, right + 1, y);
    if (!render_) return;
    const float top = frame.Y + caps.height - 4, bottom = frame.Bottom() - 3;
    render_(g, y, {left, top, left + space_.left, bottom}, {right, top, right + space_.right, bottom}, Frame);
}

void MyBalloon::DrawRepeat(Graphics& g, float x, float y, int width, int height, const tarvex::Seb& seb,
                           int frame) {
    const tarvex::Sprite s = seb.GetSprite(frame, 0);
    // Besides a layer without an image, this keeps out a size below 1, with which the loops would
    // never advance.
    if (!s.IsImage() || s.W < 1 || s.H < 1) return;
    if (width == -1) width = s.W;
    if (height == -1) height = s.H;
    for (int top = 0; top < height; top += s.H) {
        for (int left = 0; left < width; left += s.W) {
            // The last tile is cropped: a width of 20 with tiles of 8 gives 8, 8 and 4.
            g.DrawImage(seb.GetImage(s.TexId), x + left, y + top, s.U, s.V, std::min(s.W, width - left),
                        std::min(s.H, height - top));
        }
    }
}

}  // namespace MyFormEditor
