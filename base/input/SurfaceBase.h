#pragma once

#include "base/input/MotionEvent.h"
#include "base/input/Pool.h"
#include "base/input/TouchEvent.h"
#include "base/port/Core.h"
#include "base/port/Vector.h"
#include "base/types/Padding.h"
#include "base/types/Point.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

namespace tarvex {

class FormBase;
class Graphics;
class KeyEvent;

/// What a surface remembers of a motion event: the finger that its areas follow, y with the touch offset.
struct MotionEventRecord : MotionEvent::Pointer {
    MotionEventRecord() { Clear(); }
    explicit MotionEventRecord(const Pointer& finger) : Pointer(finger) {}

    void Clear() noexcept { action = -1; }
    bool IsEmpty() const noexcept { return action == -1; }
};

/// A turn of the mouse's wheel.
struct WheelTurn {
    float x = 0, y = 0;  // of the mouse, in pixels from the top left
    float notches = 0;   // above 0 away from the player
};

/// A finger on an area.
struct TouchPoint {
    std::int64_t key = 0;                // of the area
    float x = 0, y = 0;                  // where it was made, in units of the surface
    float dragBaseX = 0, dragBaseY = 0;  // moves on by whole steps of the area's grid
    Ref<TouchComponent> component;
    bool clicks = true;  // when it is lifted

    int Id() const noexcept { return TouchComponent::GetId(key); }
    int Value() const noexcept { return TouchComponent::GetValue(key); }
};

/// A rectangle of the screen that forms draw into and on which they register touch areas meanwhile.
///
/// The canvas hands over every motion event. Once per step of the forms the surface manager runs a cycle:
/// DoBegin and ProcessTouchDown on each surface, DoEvent for the areas of all surfaces by priority until one
/// takes the touch, DoEnd on each surface, which delivers the events. The areas are those of the last paint.
class SurfaceBase : public std::enable_shared_from_this<SurfaceBase> {
  public:
    /// True lets the event go on to the surface.
    using OnTouchEventDelegate = std::function<bool(TouchEvent&)>;

    SurfaceBase();
    SurfaceBase(const SurfaceBase&) = delete;
    SurfaceBase& operator=(const SurfaceBase&) = delete;
    virtual ~SurfaceBase();

    /// "GameView", say: of the class itself.
    virtual Text ClassName() const = 0;

    // --- What a surface is ---------------------------------------------------------------------------------

    virtual void Draw(Graphics& g) = 0;
    virtual void OnTouchEvent(TouchEvent& e) = 0;
    /// Its touch areas go when a form is initialised or finished.
    virtual bool IsGameSurface() const = 0;
    /// Shows the forms and takes the touches of the library's own ones.
    virtual bool IsGameView() const { return false; }
    /// Its touches survive a change of screens.
    virtual bool IsPad() const { return false; }
    virtual void RotateClear() = 0;
    virtual void OnKeyDown(int /*key*/) {}
    virtual void OnKeyDown(int /*keyCode*/, const KeyEvent& /*evt*/) {}
    virtual void OnKeyUp(int /*key*/) {}
    virtual void OnKeyUp(int /*keyCode*/, const KeyEvent& /*evt*/) {}
    /// 1: the wheel presses arrow keys, 2: it zooms, 0: as the forms are.
    virtual int GetMouseWheelMode() const { return 0; }

    // --- Touch areas ---------------------------------------------------------------------------------------

    virtual void BeginTouchRegist(Graphics& g);
    virtual void EndTouchRegist(Graphics& g);
    virtual void SetTouchRegistEnable(bool enable) { registTouch_ = enable; }
    /// Also while an image is painted, which keeps the areas.
    bool registTouch() const;

    virtual bool CanRegistComponent() const { return true; }
    virtual bool CanRegistTouch(const Ref<FormBase>& /*form*/) const { return true; }
    virtual bool CanRegistComponent(const Ref<FormBase>& /*form*/) const { return false; }
    /// Takes areas of a form that lies below the top one.
    virtual bool CanForceRegistTouch(const Ref<FormBase>& /*form*/) const { return false; }
    /// Asks for the form whose step runs.
    bool CanForceRegistTouch() const;

    /// In units of the surface. Null while nothing may be registered.
    Ref<TouchComponent> AddTouchComponent(int id, int x, int y, int width, int height, int value = 0,
                                          Ref<TouchOption> option = nullptr);
    Ref<TouchComponent> AddTouchComponent(const Ref<TouchComponent>& c);
    bool ExistTouchComponent(const TouchComponent& c) const;
    void ClearTouchComponent() { components_.clear(); }
    int GetComponentLength() const noexcept { return static_cast<int>(components_.size()); }
    const Ref<TouchComponent>& GetComponent(int index) const;
    /// The first with that id and value, or with that id; null when there is none.
    Ref<TouchComponent> GetComponent(int id, int value) const;
    Ref<TouchComponent> GetComponentId(int id) const;

    // --- The cycle -----------------------------------------------------------------------------------------

    virtual void OnReceiveTouchEvent(const MotionEvent& evt);
    static void OnReceiveTrackballEvent(const MotionEvent& /*evt*/) {}
    virtual void DoBegin();
    void ProcessTouchDown();
    /// True when the area took the touch and lets nothing through.
    virtual bool DoEvent(const Ref<TouchComponent>& c);
    /// True when the area took the turn of the wheel.
    bool DoWheel(const Ref<TouchComponent>& c, const WheelTurn& wheel);
    virtual void DoEnd();

    /// Presses an area from elsewhere, in the next cycle.
    void TouchDown(int componentId);
    /// The next two cycles deliver nothing.
    void ClearTouchEvent();
    /// The fingers that are down go on holding and dragging, but don't click any more.
    void ForgetClicks();
    /// Drops events until the next one of type down, leave or cancel.
    bool touchCancelOnce = false;

    /// The form sees the events before the surface, while it is the top one.
    void RegistTouchEventHook(const Ref<FormBase>& form, OnTouchEventDelegate method);
    void UnregistTouchEventHook(const FormBase* form);

    // --- Queries for touch handlers ------------------------------------------------------------------------

    bool IsTouch() const noexcept { return touch_; }
    static constexpr bool IsMultiTouchEnable() noexcept { return true; }
    /// The right and the lower edge are outside.
    static constexpr bool CheckHitPointRect(int x, int y, int left, int top, int width, int height) noexcept {
        return x >= left && y >= top && x < left + width && y < top + height;
    }
    /// A finger is on the area, or went down on it. By id alone: among those of the component whose code
    /// runs.
    bool CheckTouch(int id, int value) const;
    bool CheckTouch(int id) const;
    bool CheckFirstTouch(int id, int value) const;
    bool CheckFirstTouch(int id) const;
    /// The same in a list of fingers; the first two give the index, or -1.
    static int SearchTouchKey(const std::vector<TouchPoint>& list, std::int64_t key);
    static int SearchTouchId(const std::vector<TouchPoint>& list, int id);
    static bool CheckTouchKey(const std::vector<TouchPoint>& list, std::int64_t key) {
        return SearchTouchKey(list, key) != -1;
    }
    static bool CheckTouchId(const std::vector<TouchPoint>& list, int id) {
        return SearchTouchId(list, id) != -1;
    }

    /// Those of this cycle that are still to be delivered; type -1 is any. Null when there is none.
    TouchEvent* GetTouchEventId(int id, int type = -1);
    TouchEvent* GetTouchEventKey(std::int64_t key, int type = -1);
    TouchEvent* GetTouchEventFlag(int flag, int type = -1);
    std::vector<TouchEvent> GetTouchEventsId(int id, int type = -1) const;
    std::vector<TouchEvent> GetTouchEventsKey(std::int64_t key, int type = -1) const;
    std::vector<TouchEvent> GetTouchEventsFlag(int flag, int type = -1) const;
    static TouchEvent CreateTouchEvent(int type, Ref<TouchComponent> component = nullptr);

    int lastTouchX = 0, lastTouchY = 0;  // units of the surface

    // --- Place and scale -----------------------------------------------------------------------------------

    /// Pixels of the screen.
    int GetX() const noexcept { return x_; }
    int GetY() const noexcept { return y_; }
    int GetWidth() const noexcept { return width_; }
    int GetHeight() const noexcept { return height_; }
    void SetX(int x) noexcept { x_ = x; }
    void SetY(int y) noexcept { y_ = y; }
    void SetWidth(int width) noexcept { width_ = width; }
    void SetHeight(int height) noexcept { height_ = height; }
    void SetLocation(int x, int y) noexcept { x_ = x, y_ = y; }
    void SetSize(int width, int height) noexcept { width_ = width, height_ = height; }
    /// Percent: 100 is one pixel a unit.
    float GetScaleRatio() const noexcept { return scaleRatio_; }
    void SetScaleRatio(float scaleRatio) noexcept { scaleRatio_ = scaleRatio; }
    /// Units of the surface.
    virtual int GetGameWidth() const;
    virtual int GetGameHeight() const;

    /// Makes everything smaller when the game's viewport doesn't fit.
    void BeginWindow(Graphics& g);
    void BeginWindow(Graphics& g, int viewWidth, int viewHeight);
    void EndWindow();
    bool IsWindowMode() const noexcept { return !windows_.empty(); }

    /// Pixels between a finger's contact point and the point it means.
    int GetTouchOffset() const;
    Point ScreenTouchToLocal(int x, int y) const;
    Point LocalTouchToScreen(int x, int y) const;

    /// The screen has a cut-out and the surface reaches its bottom.
    bool IsBezelless() const;
    Alignment GetSensorHousing() const;
    Padding GetBezellessSafeArea() const;

    /// The surface manager's way to Draw.
    void OnDraw(Graphics& g);

  protected:
    /// The areas of the last paint. DoBegin puts them in the order of their priority.
    std::vector<Ref<TouchComponent>> components_;
    /// Where fingers went down, and the areas they were on when the last cycle ended.
    std::vector<TouchPoint> startTouchList_, lastTouchList_;
    /// Of this cycle, in the order of delivery.
    std::vector<TouchEvent> touchEvents_;
    Graphics* graphics_ = nullptr;  // while it draws
    bool registTouch_ = false;

    Point ToLocal(float x, float y) const noexcept;

  private:
    /// At the scale at which it is being drawn.
    int ToUnits(int pixels) const;

    /// Null: none of them is for the areas.
    const MotionEvent::Pointer* FindFinger(const MotionEvent& evt);
    void TrackPinch(const MotionEvent& evt);
    int PinchDistance() const;

    void CancelStale(std::vector<TouchPoint>& points);
    void AddTask(int type, const Ref<TouchComponent>& c, int dx = 0, int dy = 0);
    void AddMoveEvents(const Ref<TouchComponent>& c, const Point& p);
    void AddUpEvents(const Ref<TouchComponent>& c, const Point& p);
    void AddDownEvents(const Ref<TouchComponent>& c, const Point& p);
    void AddDragEvent(const Ref<TouchComponent>& c, TouchPoint& start, const Point& p);
    void AddPinchEvents(const Ref<TouchComponent>& c, std::size_t first);
    /// The touch went down on the area since the last cycle.
    bool BeganOn(const TouchComponent& c) const;
    void PutStartPoint(const Ref<TouchComponent>& c, const Point& p);

    void LeaveAreas();
    void UpdateTouchLists();
    void AddOnEvents(std::size_t first);
    void PlaceEvents();
    void DeliverEvents();
    OnTouchEventDelegate FindHook();
    void EndCycle();

    struct TouchEventHook {
        Weak<FormBase> form_;
        OnTouchEventDelegate method_;
    };
    struct PinchPointer {
        int x = 0, y = 0, id = -1;
    };
    struct Window {
        Graphics* g;
        float scale;
    };

    Pool<TouchComponent> componentBuffer_;
    int touchDownComponentId_ = -1;
    bool delayEraseTouchDownComponentId_ = false;
    Ref<TouchComponent> touchDownComponent_;
    bool touch_ = false;
    std::vector<TouchEvent> taskBuffer_;
    MotionEventRecord start_, last_, last2_;
    int finger_ = -1;                 // that the areas follow
    std::vector<MotionEvent> delay_;  // received while a cycle runs
    bool lock_ = false;               // a cycle runs
    std::array<PinchPointer, 2> pinchPointer_{};
    std::array<Point, 2> pinchStartPoint_{};
    double pinchDistance_ = 0;  // since the last event of it
    bool pinchStart_ = false;
    int x_ = 0, y_ = 0, width_ = 0, height_ = 0;
    float scaleRatio_ = 100;
    std::vector<Window> windows_;
    std::vector<TouchEventHook> touchEventHooks_;
    int invalidTouchFrames_ = 0;
};

}  // namespace tarvex
