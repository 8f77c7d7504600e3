#pragma once

#include "base/port/Core.h"
#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "base/types/Point.h"
#include "base/types/Rect.h"

#include <cstdint>
#include <functional>
#include <utility>
#include <vector>

namespace tarvex {
struct TouchEvent;
}

namespace tarvex::framework {

class WorldComponent;
class WorldObject;

/// The view of a world: which part of it is seen, and how large. It is dragged, flung and pinched, follows an
/// object or goes to a point, and moves the world's cursor. World positions are pixels at zoom 100.
class Camera {
  public:
    enum class TrackMode { None, Point, Object };
    /// x, y, dx and dy are those in the world.
    using OnTouchEvent = std::function<void(TouchEvent& e)>;
    using OnTrackFinishedDelegate = std::function<void()>;

    /// What MoveCursor did.
    struct MoveCursorResult {
        bool IsMove = false;  // the cursor has moved, or a fling goes on
        // A finger near that edge of the screen moves it
        bool TouchScreenUp = false, TouchScreenRight = false, TouchScreenDown = false,
             TouchScreenLeft = false;
        Rect Screen;
    };

    /// The world owns it.
    explicit Camera(WorldComponent& world);
    Camera(const Camera&) = delete;
    Camera& operator=(const Camera&) = delete;

    // --- What is seen -----------------------------------------------------------------------------------

    WorldComponent* World;  // that it shows
    Rect Viewport;          // on the screen, in units; the world keeps it up to date

    /// The top left corner. Setting it keeps the view inside the world's border; H stays.
    const PointF& Position() const noexcept { return position_; }
    void SetPosition(const PointF& position);
    PointF Center() const;
    void SetCenter(const PointF& center);
    /// These put the world's cursor into the centre, too.
    void SetPosition(float x, float y);
    void SetCenter(float x, float y);

    /// In percent. Setting it keeps what is seen at `about`: (0, 0) is the view's top left corner, (1, 1) the
    /// opposite one.
    int Zoom() const noexcept { return zoom_; }
    void SetZoom(int zoom, const PointF& about = {0.5f, 0.5f});
    int GetScaleMin() const noexcept { return zoomMin_ > 0 ? zoomMin_ : 50; }
    int GetScaleMax() const noexcept { return zoomMax_ > 0 ? zoomMax_ : 200; }
    /// The smallest and the largest.
    std::pair<int, int> GetScaleRange() const noexcept { return {GetScaleMin(), GetScaleMax()}; }
    /// 0 for the usual one.
    void SetZoomMin(int ratio) noexcept { zoomMin_ = ratio; }
    void SetZoomMax(int ratio) noexcept { zoomMax_ = ratio; }

    /// Units of the view for one of the world.
    float Ratio() const noexcept;
    /// Units of the view in those of the world.
    int ToWorld(int units) const noexcept;
    /// The size of the part of the world that is seen.
    int GetGameWidth() const noexcept { return ToWorld(Viewport.Width); }
    int GetGameHeight() const noexcept { return ToWorld(Viewport.Height); }
    void RestrictBorder();

    /// A point or a rectangle of the world is seen.
    bool CheckHitPoint(float x, float y) const;
    bool CheckHitRect(float x, float y, float width, float height) const;

    // --- How it moves -----------------------------------------------------------------------------------

    /// Each step of the world, paused or not.
    void Update();
    /// The centre gets there in so many steps.
    void SetTrackPoint(int x, int y, int length, int easing,
                       OnTrackFinishedDelegate onTrackFinished = nullptr);
    /// Goes to the object in `captureLength` steps and stays with it: each step it goes 1 / speed of the way
    /// that is left. Null ends it.
    void SetFollowTarget(const Ref<WorldObject>& target, float speed, int captureLength, int captureEasing,
                         const Point& offset = {});
    bool IsTrackingPoint() const noexcept { return trackMode_ == TrackMode::Point; }
    bool IsFollowingTarget() const noexcept { return trackMode_ == TrackMode::Object; }
    /// Null when it follows none.
    Ref<WorldObject> FollowTarget() const { return IsFollowingTarget() ? followObject_ : nullptr; }

    // --- Touches ----------------------------------------------------------------------------------------

    bool TouchEnable = true;
    bool SwipeEnable = true;          // a drag moves it; else the cursor follows the finger
    bool ClickEnable = true;          // a click presses SELECT
    bool MoveToTouchEnable = false;   // a click brings the point into the centre
    bool CursorToTouchEnable = true;  // the cursor goes where a finger went down
    float Friction = 0.57f;           // what is left of a fling after each step
    OnTouchEvent TouchEventHandler;

    /// An event of the world's touch area.
    void TouchCamera(TouchEvent& e);
    /// Presses that area.
    void TouchDown();
    /// As a finger would, by units of the screen.
    void TouchDragCamera(float dx, float dy);
    bool IsTouch() const noexcept { return isTouch_; }

    /// By keys, a stick or a finger near the edges of the screen, faster while it goes on. Once a frame: a
    /// second call gives the same result.
    MoveCursorResult MoveCursor(const Rect& screen, bool keyEnable);

    void Serialize(OutputStream& stream) const;
    /// What it followed is forgotten.
    void Deserialize(InputStream& stream);

  private:
    static constexpr int PINCH_SACLE_PADDING = 40;  // how far fingers pinch without effect at zoom 100
    struct Step {
        int x, y;
    };
    struct Fraction {
        int view, world;
    };

    Point EaseTo(const PointF& target) const;
    void FollowObject(const WorldObject& object);
    void TrackPoint();
    bool IsFlung() const noexcept { return flingSpeed_.X != 0 || flingSpeed_.Y != 0; }
    Point Fling(float friction);
    void CenterCursor(int h);

    bool IsTapLocked(const TouchEvent& e);
    void Press(const TouchEvent& e, const Point& at);
    void Drag(const Step& step);
    void Record(const Step& step);
    void Pinch(const TouchEvent& e);
    void TurnWheel(const TouchEvent& e);
    void FitPinchScale() noexcept;
    void KeepPixelsWhole();
    Fraction GetFraction() const noexcept;
    /// The next one with whole pixels.
    static int GetNextZoom(int zoom, bool larger) noexcept;
    PointF GetShare(const Point& at) const;

    Point GetCursorStep(bool up, bool right, bool down, bool left) const;
    void StepByEdge(const Point& step);
    void StepByKey(const Point& step);
    void GoOn();

    PointF position_;
    int zoomMin_ = 0, zoomMax_ = 0, zoom_ = 100;
    int pixelsAUnit_ = 0;  // at the last step; 0: the zoom comes from a record

    TrackMode trackMode_ = TrackMode::None;
    PointF trackBegin_, trackPoint_;
    int trackFrame_ = 0, trackLength_ = 0, trackEasing_ = 0;
    OnTrackFinishedDelegate onTrackFinished_;
    Ref<WorldObject> followObject_;
    Point followOffset_;
    float followSpeed_ = 1;
    bool followCaptured_ = false;

    bool isTouch_ = false, touchDragCamera_ = false;
    Point down_;                        // where the finger went down
    bool tapLock_ = false;              // until it has moved
    bool tapLockCancel_ = false;        // the next touch starts without
    bool touchCursorRevision_ = false;  // the cursor isn't in the centre
    int pinchScaleValue_ = 100 + PINCH_SACLE_PADDING / 2;
    float wheelTurn_ = 0;  // less than a notch, of a wheel without them
    PointF flingSpeed_, flingDecimal_;
    std::vector<Step> steps_;  // of the drag, the newest first
    bool dragged_ = false;     // in this frame

    int cursorPressCnt_ = 0, lastMoveCursorFrame_ = -1;
    MoveCursorResult lastMoveCursor_;
};

}  // namespace tarvex::framework
