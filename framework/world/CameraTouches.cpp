// How fingers and keys move the camera and the world's cursor.

#include "base/app/IApplication.h"
#include "base/input/Canvas.h"
#include "base/input/TouchEvent.h"
#include "framework/world/Camera.h"
#include "framework/world/WorldComponent.h"
#include "framework/world/WorldMap.h"
#include "framework/world/surfaces/TfGameView.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <utility>

namespace tarvex::framework {
namespace {

constexpr int kSteps = 5;        // of a drag that are remembered
constexpr int kTapDistance = 3;  // a finger that moved less taps
constexpr int kCursorSize = 6;

/// The minimum wins. An open side is no number.
float Clamp(float value, float first, float last) noexcept {
    // Unlike StayInside, this rounds nothing and applies the near limit last: limits of 0 and -180
    // give 0.
    if (last == last) value = std::min(value, last);
    if (first == first) value = std::max(value, first);
    return value;
}

}  // namespace

// --- Touches --------------------------------------------------------------------------------------------

void Camera::TouchCamera(TouchEvent& e) {
    if (e.type == TouchEvent::TYPE_WHEEL) return TurnWheel(e);
    // A drag that is held back ends here, before the handler and Drag. It leaves steps_ empty, so
    // a later click still counts as one.
    if (e.type == TouchEvent::TYPE_GRID_DRAG && IsTapLocked(e)) return;
    const Point at(ToInt(position_.X + static_cast<float>(ToWorld(e.x - Viewport.X))),
                   ToInt(position_.Y + static_cast<float>(ToWorld(e.y - Viewport.Y))));
    const Step step{ToWorld(e.dx), ToWorld(e.dy)};
    if (TouchEventHandler) {
        // The handler gets a copy, because Press, IsTapLocked and Pinch go on with the event in
        // units of the screen.
        TouchEvent inWorld = e;
        inWorld.x = at.X;
        inWorld.y = at.Y;
        inWorld.dx = step.x;
        inWorld.dy = step.y;
        TouchEventHandler(inWorld);
    }
    if (!SwipeEnable) World->PlaceCursor(at);

    switch (e.type) {
        case TouchEvent::TYPE_DOWN:
            Press(e, at);
            break;
        case TouchEvent::TYPE_UP:
            // The world goes on the way it was dragged.
            if (!steps_.empty() && touchDragCamera_) {
                // steps_.front() is the newest step, and Drag moves the view against the finger.
                // If the release itself has no movement after a step of 8, the speed is -8, so the
                // view goes on the same way.
                flingSpeed_ = PointF(Point(step.x - steps_.front().x, step.y - steps_.front().y));
                flingDecimal_ = {};
            }
            touchDragCamera_ = false;
            break;
        case TouchEvent::TYPE_LEAVE:
        case TouchEvent::TYPE_CANCEL:
            isTouch_ = false;
            break;
        case TouchEvent::TYPE_CLICK:
            // Steps from a drag or a pinch stay in the list until the next Press, so the click
            // that ends such a touch does nothing.
            if (!steps_.empty()) break;
            if (ClickEnable) {
                Canvas::GetInstance().KeyClick(Canvas::KEY_SELECT);
            } else if (MoveToTouchEnable) {
                SetTrackPoint(at.X, at.Y, 6, 0);
            }
            break;
        case TouchEvent::TYPE_GRID_DRAG:
            Drag(step);
            break;
        case TouchEvent::TYPE_PINCH:
            Pinch(e);
            break;
        // The added zero step becomes the newest one, from which the release takes its speed. With
        // an empty list nothing is added, so a finger that only rests can still click.
        case TouchEvent::TYPE_ON:
            // It comes in every frame, after the drag if there is one. A finger that rests leaves no fling.
            if (!std::exchange(dragged_, false) && !steps_.empty()) Record({0, 0});
            break;
        default:
            break;
    }
}

/// Until the finger has moved, its trembling doesn't drag the camera.
bool Camera::IsTapLocked(const TouchEvent& e) {
    if (!tapLock_) return false;
    const WorldMap* map = World->GetMap();
    const auto cellAt = [&](int x, int y) {
        const PointF at =
            World->GetWorldPosition(static_cast<float>(x - Viewport.X), static_cast<float>(y - Viewport.Y));
        return map->GetCellLocation(at.X, at.Y, true);
    };
    // Moving 3 units on an axis still counts as trembling, 4 don't, and entering another cell of
    // the map opens the lock sooner. Without a map, cellAt isn't called. Once open, the lock stays
    // so until the next Press.
    tapLock_ = std::abs(down_.X - e.x) <= kTapDistance && std::abs(down_.Y - e.y) <= kTapDistance &&
               (!map || cellAt(down_.X, down_.Y) == cellAt(e.x, e.y));
    return tapLock_;
}

void Camera::Press(const TouchEvent& e, const Point& at) {
    steps_.clear();
    dragged_ = false;
    // A finger that goes down stops a running fling.
    flingSpeed_ = {};
    touchDragCamera_ = SwipeEnable;
    down_ = {e.x, e.y};
    // TouchDown can ask for a touch without the lock; the request is used up here.
    tapLock_ = !std::exchange(tapLockCancel_, false);
    if (CursorToTouchEnable) World->PlaceCursor(at);
    touchCursorRevision_ = true;
    isTouch_ = true;
}

void Camera::Drag(const Step& step) {
    // Dragging ends following an object, but not the way to a point, which Update continues.
    if (trackMode_ == TrackMode::Object) trackMode_ = TrackMode::None;
    dragged_ = true;
    if (touchDragCamera_) {
        SetPosition(position_.X - static_cast<float>(step.x), position_.Y - static_cast<float>(step.y));
        // SetPosition with two floats has already centred the cursor and kept its H; the first
        // step of a touch also sets H to 0.
        if (std::exchange(touchCursorRevision_, false)) CenterCursor(0);
    }
    Record(step);
}

void Camera::Record(const Step& step) {
    // The oldest step is at the back and makes room, so the list never exceeds kSteps.
    if (steps_.size() == kSteps) steps_.pop_back();
    steps_.insert(steps_.begin(), step);
}

PointF Camera::GetShare(const Point& at) const {
    const auto share = [](int way, int size) {
        // A point 120 into a view of 480 gives 0.25. A size of 0 counts as 1 to avoid a division
        // by zero.
        return static_cast<float>(way) / static_cast<float>(std::max(size, 1));
    };
    return {share(at.X - Viewport.X, Viewport.Width), share(at.Y - Viewport.Y, Viewport.Height)};
}

/// At zoom 100 the fingers move a while without effect.
void Camera::Pinch(const TouchEvent& e) {
    const int scale =
        std::max(std::min(pinchScaleValue_ + e.pinch, GetScaleMax() + PINCH_SACLE_PADDING), GetScaleMin());
    // From 120, a pinch of 10 gives 130 and still shows zoom 100, while one of 30 gives 150 and
    // shows 110.
    SetZoom(scale > 100 ? std::max(scale - PINCH_SACLE_PADDING, 100) : scale);
    // Must follow SetZoom, whose FitPinchScale would put the value back to 120 on reaching zoom
    // 100 and lose how far the fingers have come.
    pinchScaleValue_ = scale;
    // A finger that stays down after the pinch neither drags the view nor leaves a fling.
    touchDragCamera_ = false;
    if (steps_.empty()) Record({0, 0});  // it was no click
}

void Camera::TurnWheel(const TouchEvent& e) {
    wheelTurn_ += e.wheel;
    const int notches = ToInt(wheelTurn_);
    wheelTurn_ -= static_cast<float>(notches);
    int zoom = zoom_;
    // Ends as soon as the zoom passes a limit; SetZoom then brings it back to that limit. The
    // share passed there keeps the point under the pointer in place, whereas Pinch zooms about the
    // middle.
    for (int i = std::abs(notches); i > 0 && zoom >= GetScaleMin() && zoom <= GetScaleMax(); --i)
        zoom = GetNextZoom(zoom, notches > 0);
    SetZoom(zoom, GetShare({e.x, e.y}));
}

void Camera::TouchDown() {
    if (TfGameView* view = TfGameView::GetInstance()) view->TouchDown(TfGameView::TID_CAMERA);
    tapLockCancel_ = true;
    isTouch_ = true;
}

void Camera::TouchDragCamera(float dx, float dy) {
    touchDragCamera_ = true;
    if (trackMode_ == TrackMode::Object) trackMode_ = TrackMode::None;
    // Turns units of the screen into those of the world: at zoom 200, 10 become 5. The step is
    // recorded in world units too, like those from Drag.
    dx /= Ratio();
    dy /= Ratio();
    SetPosition(position_.X - dx, position_.Y - dy);
    CenterCursor(0);
    touchCursorRevision_ = false;
    Record({ToInt(dx), ToInt(dy)});
}

// --- The cursor -----------------------------------------------------------------------------------------

Camera::MoveCursorResult Camera::MoveCursor(const Rect& screen, bool keyEnable) {
    const int frame = IApplication::TotalFrames();
    // A second call in the same frame gets the stored result even if it passes another screen or
    // keyEnable; otherwise the cursor would move twice.
    if (std::exchange(lastMoveCursorFrame_, frame) == frame) return lastMoveCursor_;

    MoveCursorResult result;
    result.Screen = screen;
    bool up = false, right = false, down = false, left = false;
    if (keyEnable) {
        Canvas& canvas = Canvas::GetInstance();
        up = canvas.CheckKeyState(Canvas::KEY_UP);
        right = canvas.CheckKeyState(Canvas::KEY_RIGHT);
        down = canvas.CheckKeyState(Canvas::KEY_DOWN);
        left = canvas.CheckKeyState(Canvas::KEY_LEFT);
    }
    const TfGameView* view = TfGameView::GetInstance();
    // The edges count only while no direction key is down and drags don't move the view. On a
    // screen from 0 to 320, up is below 24 and down above 296.
    if (!up && !right && !down && !left && !SwipeEnable && view) {
        constexpr int kEdge = 24;
        up = result.TouchScreenUp = view->lastTouchY < screen.Y + kEdge;
        right = result.TouchScreenRight = view->lastTouchX > screen.Right() - kEdge;
        down = result.TouchScreenDown = view->lastTouchY > screen.Bottom() - kEdge;
        left = result.TouchScreenLeft = view->lastTouchX < screen.X + kEdge;
    }

    const bool byEdge =
        result.TouchScreenUp || result.TouchScreenRight || result.TouchScreenDown || result.TouchScreenLeft;
    const Point before = World->Cursor();
    const Point step = GetCursorStep(up, right, down, left);
    if (step.X == 0 && step.Y == 0) {
        cursorPressCnt_ = 0;
        if (IsFlung()) {
            GoOn();
            // Reported as a move even if the border has stopped the cursor.
            result.IsMove = true;
            return lastMoveCursor_ = result;
        }
    } else {
        cursorPressCnt_++;
        if (byEdge) {
            StepByEdge(step);
        } else {
            StepByKey(step);
        }
        flingSpeed_ = {};
    }
    const Point& now = World->Cursor();
    result.IsMove = now.X != before.X || now.Y != before.Y;
    // Pushing against a border without moving the cursor doesn't end the following.
    if (result.IsMove && trackMode_ == TrackMode::Object) trackMode_ = TrackMode::None;
    return lastMoveCursor_ = result;
}

/// Faster the longer it goes on.
Point Camera::GetCursorStep(bool up, bool right, bool down, bool left) const {
    // The count rises only after this, so the first 4 calls go 3, the next 17 go 6 and later ones
    // 12. Diagonals go twice as far across as up or down, such as 4 and 2. Of opposite directions,
    // right and up win.
    const int straight = cursorPressCnt_ < 4 ? 3 : cursorPressCnt_ <= 20 ? 6 : 12;
    const int diagonal = cursorPressCnt_ < 4 ? 4 : cursorPressCnt_ <= 20 ? 8 : 10;
    if ((up || down) && (right || left))
        return {right ? diagonal : -diagonal, (up ? -diagonal : diagonal) / 2};
    if (up || down) return {0, up ? -straight : straight};
    if (right || left) return {right ? straight : -straight, 0};
    return {0, 0};
}

/// The cursor and the view move together. Of the border, whole units count.
void Camera::StepByEdge(const Point& step) {
    RectangleF border = World->GetBorder();
    for (float* side : {&border.left, &border.top, &border.right, &border.bottom})
        *side = std::trunc(*side);
    const Point& cursor = World->Cursor();
    const PointF move(step);
    World->PlaceCursor(
        {ToInt(Clamp(static_cast<float>(cursor.X) + move.X, border.left, border.right - kCursorSize)),
         ToInt(Clamp(static_cast<float>(cursor.Y) + move.Y, border.top, border.bottom - kCursorSize)),
         cursor.H});
    const auto width = static_cast<float>(GetGameWidth()), height = static_cast<float>(GetGameHeight());
    // Written directly, because SetPosition with two floats would pull the cursor back into the
    // centre.
    position_.X = Clamp(position_.X + move.X, border.left, border.right - width);
    // Here the far limit wins, unlike for X. The position must be the first argument, as std::max
    // and std::min return that one when the comparison with NaN is false.
    position_.Y = std::min(std::max(position_.Y + move.Y, border.top), border.bottom - height);
}

void Camera::StepByKey(const Point& step) {
    // After a touch has put the cursor elsewhere, the first key step starts from the middle of the
    // view.
    if (std::exchange(touchCursorRevision_, false)) CenterCursor(World->Cursor().H);
    const Point& cursor = World->Cursor();
    World->SetCursor(cursor.X + step.X, cursor.Y + step.Y);
}

/// While nobody moves the cursor, a fling does.
void Camera::GoOn() {
    // Update draws on the same speed and remainder, so each of the two shortens the fling for the
    // other. A speed of 9 falls to 6 and then 4 here, whatever Friction says.
    const Point step = Fling(1 / 1.5f);
    if (SwipeEnable) {
        const PointF center = Center();
        SetCenter(center.X + static_cast<float>(step.X), center.Y + static_cast<float>(step.Y));
    } else {
        const Point& cursor = World->Cursor();
        World->SetCursor(cursor.X + step.X, cursor.Y + step.Y);
    }
}

}  // namespace tarvex::framework
