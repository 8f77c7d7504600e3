// What the game view draws: the forms, the frames around what is marked, and the developers' overlays.

#include "base/app/IApplication.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/graphics/Graphics.h"
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/resources/Image.h"
#include "framework/core/R.h"
#include "framework/world/WorldComponent.h"
#include "framework/world/surfaces/TfGamePad.h"
#include "framework/world/surfaces/TfGameView.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace tarvex::framework {
namespace {

namespace System = R::Framework::System;

constexpr int kCorner = 4;  // half of what the corners of a marker take

}  // namespace

// The forms are drawn clipped and scaled to the view. The inner block ends before the rest, so
// that the overlays start at scale 100 and without the clip, and reckon in pixels themselves.
void TfGameView::Draw(Graphics& g) {
    FormManagerBase& forms = Checked(FormManagerBase::GetInstance());
    {
        const Finally restore([&, font = g.GetFont()] {
            g.SetFont(font);
            g.Scale(100);
            g.ClearRenderRect();
        });
        g.SetRenderRect(GetX(), GetY(), GetWidth(), GetHeight());
        g.Scale(GetScaleRatio());
        g.SetFont(font_);
        forms.Draw(g);
    }
    // Has to follow the forms: a hint drawn just now carries the number of this frame. Asked
    // earlier, it would still carry the last one and count as left.
    UpdateOnceButtons();
    if (!forms.IsPause()) DrawOverlays(g);
}

// --- Frames around what is marked --------------------------------------------------------------------------

void TfGameView::DrawDelayPaints(Graphics& g) {
    const IApplication* app = IApplication::GetCurrentApp();
    const float ratio = (app ? app->GetScaleRatio() : GetScaleRatio()) / 100;
    // Pixels to units of the scaled screen. The 0.01 helps a quotient that falls just short of a
    // whole number: 30 pixels at a ratio of 1.5 must give 20, not 19.
    const auto units = [&](int pixels) {
        return static_cast<float>(ToInt(static_cast<float>(pixels) / ratio + 0.01f));
    };
    g.PushOrigin(units(GetX()), units(GetY()), false);
    g.PushImageExpand(0.05f);
    // Undoes the pushes in reverse order, and also resets the render mode that the loop leaves
    // behind.
    const Finally restore([&, scale = g.GetScale()] {
        g.SetRenderMode();
        g.PopImageExpand();
        g.Scale(scale);
        g.PopOrigin();
    });
    // The buffer is emptied as it is taken, so each paint is drawn once and has to be asked for
    // again in the next frame.
    for (const DelayPaint& paint : std::exchange(delayPaintBuffer_, {})) {
        g.Scale(paint.scale);
        Rect r = paint.area;
        int pace = 2;  // frames a step
        if (paint.kind == Markers::Assembled) {
            // A large one is drawn in first; with the line after this block, 100 x 40 becomes 88 x
            // 40, moved 6 to the right. Small ones lose only 4 in width and gain 6 in height.
            if (r.Width > 30 && r.Height > 30) {
                r = {r.X + 4, r.Y + 3, r.Width - 8, r.Height - 6};
                pace = 3;
            }
            r = {r.X + 2, r.Y - 3, r.Width - 4, r.Height + 6};
        } else {
            r = {r.X - 2, r.Y - 3, r.Width + 4, r.Height + 6};
        }
        // It fades while a second frame grows out of it.
        const int step = markComponentFrame_ / pace % 6;
        // Steps 0 to 5 give an alpha of 255 (256 is capped), 224, 192, 160, 128 and 96.
        g.SetRenderMode(Graphics::OP_ADD, std::min(255, 256 - 32 * step));
        for (const int grown : {0, step}) {
            DrawMarker(g, static_cast<float>(r.X - grown), static_cast<float>(r.Y - grown),
                       static_cast<float>(r.Width + 2 * grown), static_cast<float>(r.Height + 2 * grown));
            // At step 0 both frames are the same; a second one would be added on top and shine
            // twice as bright.
            if (step == 0) break;
        }
        // Goes back to 0 before the counter could overflow.
        markComponentFrame_ = (markComponentFrame_ + 1) % std::numeric_limits<int>::max();
    }
}

void TfGameView::DrawMarker(Graphics& g, float x, float y, float width, float height) {
    const Ref<Seb>& seb = System::Get(System::MARKER);
    // The corners alone take 8 units, so a smaller marker is drawn as if it were that large, and
    // they don't overlap.
    constexpr float kLeast = 2 * kCorner;
    const float right = x + std::max(width, kLeast), bottom = y + std::max(height, kLeast);
    seb->Draw(g, x, y, 0);
    seb->Draw(g, right, y, 1);
    seb->Draw(g, right, bottom, 2);
    seb->Draw(g, x, bottom, 3);

    // Frames 4 to 7 are the left, right, top and bottom edges. They fill what the corners leave: a
    // width of 50 leaves 42. When nothing is left, the edge is skipped.
    const auto drawEdge = [&](int frame, float left, float top, bool vertical) {
        const Sprite edge = seb->GetSprite(frame, 0);
        const Ref<Image> image = edge.IsImage() ? seb->GetImage(edge.TexId) : nullptr;
        const float length = (vertical ? height : width) - kLeast;
        if (!image || length <= 0) return;
        // A short edge shows only a part of its picture instead of squeezing it; a longer one
        // stretches the whole. With a picture 16 long, a length of 12 takes 12 of it, and 42 takes
        // all 16.
        const int cut = std::min(vertical ? edge.H : edge.W, ToInt(length));
        const int sourceWidth = vertical ? edge.W : cut, sourceHeight = vertical ? cut : edge.H;
        // The image is drawn directly, not through the sheet, so the sprite's own shift has to be
        // added by hand.
        g.DrawScaledImage(
            image, left + static_cast<float>(edge.TransX), top + static_cast<float>(edge.TransY),
            vertical ? static_cast<float>(edge.W) : length, vertical ? length : static_cast<float>(edge.H),
            edge.U, edge.V, sourceWidth, sourceHeight);
    };
    drawEdge(4, x, y, true);
    drawEdge(5, right, y, true);
    drawEdge(6, x, y, false);
    drawEdge(7, x, bottom, false);
}

// --- For developers ----------------------------------------------------------------------------------------

void TfGameView::DrawOverlays(Graphics& g) {
    // The overlays' own draw calls stay out of the log.
    const Temporarily logging(Log::IsLoggingDrawCall, false);
    const TfGamePad* pad = TfGamePad::GetInstance();
    const float scale = GetScaleRatio() / 100;
    const auto x = static_cast<float>(GetX()), y = static_cast<float>(GetY());
    if (pad && pad->visibleTouchRange_) {
        g.SetColor(Graphics::RED);
        // A cross through the last touch, which is kept in view units and therefore multiplied by
        // the scale.
        g.FillRect(x, y + scale * static_cast<float>(lastTouchY), static_cast<float>(GetWidth()), 1);
        g.FillRect(x + scale * static_cast<float>(lastTouchX), y, 1, static_cast<float>(GetHeight()));
    }
    if (!Config::SHOW_FPS) return;

    // At a view scale of 180 one unit is one pixel: the font is then 12 and a box 14 high.
    const float unit = scale / 1.8f;
    PointF corner(x, y, 0);
    if (IsBezelless()) {
        const Padding safe = GetBezellessSafeArea();
        // Moves the boxes out of the cut-off corners of the screen, to a whole pixel.
        corner = {static_cast<float>(ToInt(scale * static_cast<float>(safe.Left))),
                  static_cast<float>(ToInt(scale * static_cast<float>(safe.Top))), 0};
    }
    g.PushFont();
    const Finally pop([&] { g.PopFont(); });
    Font font = g.GetFont();
    font.SetSize(ToInt(12 * unit), false);
    g.SetFont(font);
    const auto drawBox = [&](const Text& text, float dx, float dy, float width) {
        const float left = corner.X + dx * unit, top = corner.Y + dy * unit;
        g.FillRect(left, top, width * unit, 14 * unit, Graphics::GetColorOfRGB(0, 0, 0, 128));
        g.DrawString(text, left + unit, corner.Y + unit, Graphics::kDefaultAnchor, Graphics::WHITE);
    };
    const FormManagerBase& forms = *FormManagerBase::GetInstance();
    drawBox(ToText(forms.GetFps()), 0, 0, 15);
    // From here on only the zoom is left, and it needs a visible pad and a world in the down form.
    if (!pad || pad->hide_ || Config::PTW) return;
    const Ref<FormBase> form = forms.GetDownForm();
    if (const Ref<WorldComponent> world = form ? form->GetComponent<WorldComponent>() : nullptr)
        drawBox(Concat(u"[", world->Camera.Zoom(), u"%]"), 18, 1, 38);
}

}  // namespace tarvex::framework
