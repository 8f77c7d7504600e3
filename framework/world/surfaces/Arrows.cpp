// Arrows, buttons and track bars that are placed, drawn and registered in one call.

#include "base/app/IApplication.h"
#include "base/graphics/Graphics.h"
#include "base/types/Dir.h"
#include "framework/core/R.h"
#include "framework/world/surfaces/TfGamePad.h"
#include "framework/world/surfaces/TfGameView.h"

#include <utility>

namespace tarvex::framework {
namespace {

namespace System = R::Framework::System;

/// As large as the frame is drawn, placed by the anchor.
RectF PlaceBox(int sheet, int frame, float x, float y, int anchor) {
    // The frame gives the size, and the anchor turns the given point into the top left corner.
    const RectF box = TfGamePad::GetBRect(System::Get(sheet), frame);
    const PointF corner = Graphics::GetAnchorPositionF(x, y, box.Width, box.Height, anchor);
    return {corner.X, corner.Y, box.Width, box.Height};
}

/// `distance` is how far it moves from its place.
void AddArrow(Graphics& g, float x, float y, int dir, int distance, int value, int anchor,
              Ref<TouchOption> option) {
    const bool left = dir == Dir::LEFT;
    // The centre is that of the arrow at rest; `distance` is applied afterwards, to the left for a
    // left arrow and to the right for the other.
    const PointF center = PlaceBox(System::ARROW, left ? 0 : 2, x, y, anchor).Center();
    TfGameView::AddTouch(&g, left ? TfGameView::ID_PAGE_L : TfGameView::ID_PAGE_R,
                         center.X + static_cast<float>(left ? -distance : distance), center.Y, nullptr, dir,
                         value, std::move(option));
}

// Plus and minus both measure frame 0 of the sheet, so their touch areas are equally large; the id
// tells them apart.
void AddSmallButton(Graphics& g, int id, float x, float y, int value, int anchor, Ref<TouchOption> option) {
    const RectF box = PlaceBox(System::PLUS_MINUS, 0, x, y, anchor);
    TfGameView::AddTouch(&g, id, box.X, box.Y, box.Width, box.Height, value, std::move(option));
}

}  // namespace

void TfGameView::DrawArrow(Graphics& g, float x, float y, int dir, int value, bool animation, int anchor) {
    // AddArrow takes everything that isn't left for right, so another direction has to end here,
    // with nothing registered.
    if (dir != Dir::LEFT && dir != Dir::RIGHT) return;
    // 0 or 1, changing every 10 frames: frame 25 gives 2 % 2 = 0, frame 35 gives 3 % 2 = 1.
    AddArrow(g, x, y, dir, animation ? IApplication::TotalFrames() / 10 % 2 : 0, value, anchor, nullptr);
}

void TfGameView::DrawPageArrow(Graphics& g, float x, float y, int dir, int value, bool animation, int anchor,
                               TouchOption::OnTouchEventDelegate onTouchMethod) {
    if (dir != Dir::LEFT && dir != Dir::RIGHT) return;
    const Ref<TouchOption> option = TouchOption::Create(TouchOption::FLAG_MAX_PRIORITY);
    // The caller's value travels in the option, because the touch's own value carries the
    // direction; -1 stands for none.
    if (value != -1) option->ExtendValues(value);
    if (onTouchMethod) option->OnTouchEvent(std::move(onTouchMethod));
    // Its half of the view, from a little above the arrow down.
    const Size game = GameSize();
    // A view 320 wide gives 160 and 32. The wide margin comes first for a left arrow and second
    // for a right one.
    const int outer = game.Width / 2, inner = game.Width / 10;
    const bool left = dir == Dir::LEFT;
    option->Margin(left ? outer : inner, left ? inner : outer, game.Height / 2, 0);
    // The distance runs 0, 1, 2, 3 in steps of 5 frames and starts again after 20. A right arrow
    // adds bit 0 to the value.
    AddArrow(g, x, y, dir, animation ? IApplication::TotalFrames() / 5 % 4 : 0, VALUE_DUMMY | (left ? 0 : 1),
             anchor, option);
}

void TfGameView::DrawPlusButton(Graphics& g, float x, float y, int value, int anchor, Ref<TouchOption> opt) {
    AddSmallButton(g, ID_PLUS, x, y, value, anchor, std::move(opt));
}

void TfGameView::DrawMinusButton(Graphics& g, float x, float y, int value, int anchor, Ref<TouchOption> opt) {
    AddSmallButton(g, ID_MINUS, x, y, value, anchor, std::move(opt));
}

void TfGameView::DrawTrackBar(Graphics& g, float x, float y, float width, int value, int max, int anchor,
                              Ref<TouchOption> opt) {
    const float height = TfGamePad::GetBRect(System::Get(System::TRACK), 0).Height;
    const PointF corner = Graphics::GetAnchorPositionF(x, y, width, height, anchor);
    // The drag cell needs an option to live in; in one that the caller passes, it is overwritten.
    if (!opt) opt = TouchOption::Create();
    // The origin is added here, while AddTouch gets the corner without it.
    opt->dragCell = {ToInt(corner.X) + g.GetOriginX(), g.GetOriginY(), ToInt(width), 0, max + 1, 0};
    // The touch area reaches 2 units above the track and 2 below it.
    AddTouch(&g, ID_TRACKBAR, corner.X, corner.Y - 2, width, height + 4, value, std::move(opt));
}

}  // namespace tarvex::framework
