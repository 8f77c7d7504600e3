/*
 * Keeps the part of a world that is seen: its top left corner, its zoom and the moves it makes by
 * itself. Sizes in the world are worked out from Viewport and zoom_, and the setters end in
 * SetPosition(PointF), which holds the view inside the border. Update first fits the zoom to the
 * screen's pixels, then follows an object, goes to a point or lets a fling run on, and restricts
 * the view last. SetTrackPoint and SetFollowTarget only prepare what later Updates carry out. The
 * overloads with two floats also centre the world's cursor, while those with a PointF leave it
 * alone.
 */
#include "framework/world/Camera.h"

#include "base/app/IApplication.h"
#include "base/io/StreamUtil.h"
#include "base/types/Graph.h"
#include "base/types/TarvexMath.h"
#include "framework/world/WorldComponent.h"
#include "framework/world/WorldMap.h"
#include "framework/world/surfaces/TfGameView.h"

#include <algorithm>
#include <utility>

namespace tarvex::framework {
namespace {

/// The view's corner on one axis: an open side is no number and holds nothing back.
float StayInside(float position, float first, float last) noexcept {
    // Only NaN differs from itself, so the test skips an open side. The far limit comes second and
    // wins where the two cross: limits of 0 and -180 give -180.
    if (first == first) position = static_cast<float>(ToInt(std::max(position, first)));
    if (last == last) position = static_cast<float>(ToInt(std::min(position, last)));
    return position;
}

/// The same for the view as wide as on the screen, which lies in the middle of a narrower border.
float Restrict(float position, float first, float last, int size) noexcept {
    const auto extent = static_cast<float>(size);
    // A comparison with NaN is false, so an open side sets no limit. A border from 0 to 300 under
    // a view of 480 gives 0 + 150 - 240 = -90, which leaves 90 on either side.
    if (last - first < extent)
        return static_cast<float>(ToInt(first + (last - first) * 0.5f - static_cast<float>(size / 2)));
    if (position < first) position = static_cast<float>(ToInt(first));
    if (last < position + extent) position = static_cast<float>(ToInt(last - extent));
    return position;
}

/// Of the picture's, at zoom 100 and the screen's own resolution.
int PixelsAUnit() noexcept {
    const TfGameView* view = TfGameView::GetInstance();
    const IApplication* app = IApplication::GetCurrentApp();
    // The 0.01 lifts a quotient that float division left just short of a whole number. The result
    // is at least 1, since ZoomOf divides by it.
    return view && app ? std::max(ToInt(view->GetScaleRatio() / app->GetResolutionScaleRatio() + 0.01f), 1)
                       : 1;
}

/// The zoom at which a unit of the world takes so many pixels.
int ZoomOf(int pixels, int pixelsAUnit) noexcept {
    // Half the divisor is added to round to the nearest percent: 2 pixels at 3 a unit give (200 +
    // 1) / 3 = 67.
    return (100 * pixels + pixelsAUnit / 2) / pixelsAUnit;
}

}  // namespace

Camera::Camera(WorldComponent& world) : World(&world) {
    const Size size = TfGameView::GameSize();
    Viewport = {0, 0, size.Width, size.Height};
}

// --- What is seen ---------------------------------------------------------------------------------------

void Camera::SetPosition(const PointF& position) {
    const RectangleF& border = World->GetBorder();
    const auto width = static_cast<float>(GetGameWidth()), height = static_cast<float>(GetGameHeight());
    // The far limit is the border less what is seen at this zoom: with the right side at 1000 and
    // 480 seen, X ends at 520.
    position_ = {StayInside(position.X, border.left, border.right - width),
                 StayInside(position.Y, border.top, border.bottom - height), position_.H};
    RestrictBorder();
}

// Update calls this after each step as well, so a border or Viewport that has changed takes effect
// even if nothing moves the view.
void Camera::RestrictBorder() {
    const RectangleF& border = World->GetBorder();
    position_.X = Restrict(position_.X, border.left, border.right, Viewport.Width);
    position_.Y = Restrict(position_.Y, border.top, border.bottom, Viewport.Height);
}

PointF Camera::Center() const {
    return {position_.X + static_cast<float>(GetGameWidth() / 2),
            position_.Y + static_cast<float>(GetGameHeight() / 2)};
}

/// The percent are rounded. Where they mean whole pixels, these count.
Camera::Fraction Camera::GetFraction() const noexcept {
    // At 3 pixels a unit, zoom 67 gives (201 + 50) / 100 = 2 pixels, which lead back to 67, so the
    // exact 2/3 is used. Zoom 75 gives 2 pixels too, but they mean 67, so it stays 75/100. ToWorld
    // can divide by the view's part because zoom_ stays above 0.
    const int pixelsAUnit = PixelsAUnit(), pixels = (pixelsAUnit * zoom_ + 50) / 100;
    return ZoomOf(pixels, pixelsAUnit) == zoom_ ? Fraction{pixels, pixelsAUnit} : Fraction{zoom_, 100};
}

float Camera::Ratio() const noexcept {
    const Fraction fraction = GetFraction();
    return static_cast<float>(fraction.view) / static_cast<float>(fraction.world);
}

int Camera::ToWorld(int units) const noexcept {
    const Fraction fraction = GetFraction();
    // Multiplying first keeps the loss of the integer division below one unit: 480 at 2/3 gives
    // 1440 / 2 = 720.
    return units * fraction.world / fraction.view;
}

void Camera::SetCenter(const PointF& center) {
    SetPosition(PointF(center.X - static_cast<float>(GetGameWidth() / 2),
                       center.Y - static_cast<float>(GetGameHeight() / 2)));
}

void Camera::SetPosition(float x, float y) {
    SetPosition(PointF(x, y));
    // Placed after the border has limited the view, the cursor ends in the real centre and not in
    // the one asked for.
    CenterCursor(World->Cursor().H);
}

void Camera::SetCenter(float x, float y) {
    SetCenter(PointF(x, y));
    CenterCursor(World->Cursor().H);
}

void Camera::CenterCursor(int h) {
    World->PlaceCursor(
        {ToInt(position_.X) + GetGameWidth() / 2, ToInt(position_.Y) + GetGameHeight() / 2, h});
}

void Camera::SetZoom(int zoom, const PointF& about) {
    zoom = std::max(std::min(zoom, GetScaleMax()), GetScaleMin());
    if (zoom == zoom_) return;
    // The old size must be read before zoom_ changes. If the width goes from 480 to 240, the
    // growth is -240, and half of it moves the corner by +120, so the middle stays. SetPosition
    // gets two floats here, so a change of zoom also centres the cursor.
    const int width = GetGameWidth(), height = GetGameHeight();
    zoom_ = zoom;
    FitPinchScale();
    const auto moved = [](float position, int growth, float share) {
        return static_cast<float>(ToInt(position) - ToInt(static_cast<float>(growth) * share));
    };
    SetPosition(moved(position_.X, GetGameWidth() - width, about.X),
                moved(position_.Y, GetGameHeight() - height, about.Y));
}

/// A window of another size shows the same zoom by other pixels. The smallest one counts as it is.
void Camera::KeepPixelsWhole() {
    const int pixelsAUnit = PixelsAUnit(), pixels = (pixelsAUnit * zoom_ + 50) / 100;
    // Goes on only when the pixels a unit have changed; the initial 0 differs from what
    // PixelsAUnit can give, so the first step counts as a change. Zoom 67 at 2 pixels a unit means
    // (134 + 50) / 100 = 1 pixel and becomes zoom 50.
    if (std::exchange(pixelsAUnit_, pixelsAUnit) == pixelsAUnit) return;
    if (zoom_ > GetScaleMin() && pixelsAUnit * zoom_ >= 100) SetZoom(ZoomOf(pixels, pixelsAUnit));
}

int Camera::GetNextZoom(int zoom, bool larger) noexcept {
    const int pixelsAUnit = PixelsAUnit();
    int pixels = 0;
    // At 3 pixels a unit, zoom 100 goes up to 4 pixels, 133, or down to 2 pixels, 67. Downwards
    // the result can be 0, which SetZoom raises to the lower limit.
    while (larger ? ZoomOf(pixels, pixelsAUnit) <= zoom : ZoomOf(pixels + 1, pixelsAUnit) < zoom)
        ++pixels;
    return ZoomOf(pixels, pixelsAUnit);
}

/// Fingers go on from the zoom that is shown.
void Camera::FitPinchScale() noexcept {
    // The reverse of what Pinch does with the value: zoom 150 is stored as 190, and zoom 100 as
    // 120, the middle of the range from 100 to 140 that has no effect.
    pinchScaleValue_ = zoom_ + (zoom_ > 100    ? PINCH_SACLE_PADDING
                                : zoom_ == 100 ? PINCH_SACLE_PADDING / 2
                                               : 0);
}

bool Camera::CheckHitPoint(float x, float y) const {
    return TarvexMath::CheckHitPointRect(x, y, position_.X, position_.Y, static_cast<float>(GetGameWidth()),
                                         static_cast<float>(GetGameHeight()));
}

bool Camera::CheckHitRect(float x, float y, float width, float height) const {
    return TarvexMath::CheckHitRect(x, y, width, height, position_.X, position_.Y,
                                    static_cast<float>(GetGameWidth()), static_cast<float>(GetGameHeight()));
}

// --- How it moves ---------------------------------------------------------------------------------------

void Camera::SetTrackPoint(int x, int y, int length, int easing, OnTrackFinishedDelegate onTrackFinished) {
    // A new point during such a move keeps the start and the steps already counted, so the easing
    // isn't begun again; the earlier callback is replaced without a call.
    if (trackMode_ != TrackMode::Point) {
        trackMode_ = TrackMode::Point;
        trackBegin_ = Center();
        trackFrame_ = 0;
    }
    trackPoint_ = PointF(Point(x, y));
    trackLength_ = length;
    trackEasing_ = easing;
    onTrackFinished_ = std::move(onTrackFinished);
}

void Camera::SetFollowTarget(const Ref<WorldObject>& target, float speed, int captureLength,
                             int captureEasing, const Point& offset) {
    if (!target) {
        trackMode_ = TrackMode::None;
        return;
    }
    trackMode_ = TrackMode::Object;
    followObject_ = target;
    // FollowObject divides by the speed, so 0, a negative number or NaN becomes 1, which covers
    // the whole way in one step.
    followSpeed_ = speed > 0 ? speed : 1;
    followOffset_ = offset;
    trackBegin_ = Center();
    trackFrame_ = 0;
    trackLength_ = captureLength;
    trackEasing_ = captureEasing;
    followCaptured_ = false;
}

void Camera::Update() {
    KeepPixelsWhole();
    switch (trackMode_) {
        case TrackMode::Object:
            // The mode is Object only after SetFollowTarget has stored a target that isn't null,
            // so this can be dereferenced.
            FollowObject(*followObject_);
            break;
        case TrackMode::Point:
            TrackPoint();
            break;
        case TrackMode::None:
            if (IsFlung()) {
                const Point step = Fling(Friction);
                SetPosition(position_.X + static_cast<float>(step.X),
                            position_.Y + static_cast<float>(step.Y));
            }
            break;
    }
    RestrictBorder();
}

/// Between where it began and a point, as far as the steps since then lead.
Point Camera::EaseTo(const PointF& target) const {
    const auto at = [this](float from, float to) {
        return ToInt(Graph::Easing(from, to, trackLength_, trackFrame_, trackEasing_));
    };
    return {at(trackBegin_.X, target.X), at(trackBegin_.Y, target.Y)};
}

void Camera::FollowObject(const WorldObject& object) {
    const WorldMap* map = World->GetMap();
    const PointF& at = object.Position;
    const int floor = map ? map->GetFloorHeight(at.X, at.Y) : 0;
    trackFrame_++;
    // Heights raise the point on the screen, so they are taken from Y: Y 200 with H 10 above a
    // floor of 5 and no offset gives 185.
    const PointF target(
        at.X + static_cast<float>(followOffset_.X),
        at.Y + static_cast<float>(followOffset_.Y) - at.H - static_cast<float>(followOffset_.H + floor));
    if (!followCaptured_) {
        const Point center = EaseTo(target);
        World->PlaceCursor(center);
        SetCenter(PointF(center));
        // A length of 10 is passed at the 11th step, which then also runs the part below.
        followCaptured_ = trackLength_ < trackFrame_;
    }
    if (!followCaptured_) return;
    // With a speed of 4 and 100 left it goes 25. A rest too small for a whole pixel leaves the
    // view and the cursor still.
    const int dx = ToInt((target.X - static_cast<float>(GetGameWidth() / 2) - position_.X) / followSpeed_);
    const int dy = ToInt((target.Y - static_cast<float>(GetGameHeight() / 2) - position_.Y) / followSpeed_);
    if (dx != 0 || dy != 0)
        SetPosition(position_.X + static_cast<float>(dx), position_.Y + static_cast<float>(dy));
}

void Camera::TrackPoint() {
    trackFrame_++;
    SetCenter(PointF(EaseTo(trackPoint_)));
    World->PlaceCursor(Point(Center()));
    if (trackLength_ >= trackFrame_) return;
    // The mode is cleared before the callback, so that a SetTrackPoint in it starts afresh from
    // the present centre.
    trackMode_ = TrackMode::None;
    const OnTrackFinishedDelegate finished = onTrackFinished_;  // it may set another point
    if (finished) finished();
}

/// One step of the movement that a released finger has left, which is slower afterwards.
Point Camera::Fling(float friction) {
    const auto slow = [friction](float speed) {
        // Speeds under 0.5 become 0, which ends the fling: 10 at a friction of 0.57 falls to about
        // 0.34 at the sixth step.
        speed *= friction;
        return std::abs(speed) < 0.5f ? 0 : speed;
    };
    flingDecimal_ += flingSpeed_;
    flingSpeed_ = {slow(flingSpeed_.X), slow(flingSpeed_.Y)};
    const Point step(flingDecimal_);
    // What the whole step leaves over is kept for the next one, so slow flings lose no way.
    flingDecimal_ -= PointF(step);
    return step;
}

// --- Its record -----------------------------------------------------------------------------------------

void Camera::Serialize(OutputStream& stream) const {
    // Deserialize reads the same values in the same order, so both must change together.
    StreamUtil::WriteValue<PointF>(stream, position_);
    StreamUtil::WriteValue<Rect>(stream, Viewport);
    StreamUtil::WriteFloat(stream, Friction);
    StreamUtil::WriteInt(stream, zoom_);
}

void Camera::Deserialize(InputStream& stream) {
    position_ = StreamUtil::ReadValue<PointF>(stream);
    StreamUtil::ReadValue<Rect>(stream);  // that of the present screen stays
    // NaN and infinity fail this comparison, and the present friction stays.
    if (const float friction = StreamUtil::ReadFloat(stream); std::abs(friction) < 1e9f) Friction = friction;
    if (!(std::abs(position_.X) + std::abs(position_.Y) < 1e9f)) position_ = {};  // NaN too
    const int zoom = StreamUtil::ReadInt(stream);
    // Not by the present limits, which the owner may set afterwards.
    constexpr int kLeastSoundZoom = 10, kMostSoundZoom = 1000;
    zoom_ = zoom >= kLeastSoundZoom && zoom <= kMostSoundZoom ? zoom : 100;
    // Makes the next Update fit the loaded zoom to this screen's pixels.
    pixelsAUnit_ = 0;
    FitPinchScale();
    trackMode_ = TrackMode::None;
    followObject_ = nullptr;
    flingSpeed_ = flingDecimal_ = {};
}

}  // namespace tarvex::framework
