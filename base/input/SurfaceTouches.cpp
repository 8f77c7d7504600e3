// The touch cycle of a surface: from what the fingers did to the events of its areas.

#include "base/app/forms/FormManagerBase.h"
#include "base/input/Canvas.h"
#include "base/input/SurfaceBase.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <utility>

namespace tarvex {
namespace {

/// A finger that moved less, in units of the surface, has clicked.
constexpr int kClickDistance = 15;

std::vector<TouchPoint>::iterator Find(std::vector<TouchPoint>& points, std::int64_t key) {
    return std::ranges::find(points, key, &TouchPoint::key);
}

// Start and drag base begin at the same place; AddDragEvent later moves just the base.
TouchPoint MakePoint(const Ref<TouchComponent>& c, const Point& p) {
    const auto x = static_cast<float>(p.X), y = static_cast<float>(p.Y);
    return {c->GetKey(), x, y, x, y, c};
}

/// The cell that lies `distance` from the start of the grid. A run of cells may count as one.
int CellAt(float distance, int size, int cells, const std::vector<int>& grid) {
    // A size of 300 with 10 cells puts a distance of 90 in cell 3. One cell or fewer gives 0 and
    // avoids a division by zero.
    int cell = cells > 1 ? ToInt(distance / (static_cast<float>(size) / static_cast<float>(cells))) : 0;
    if (grid.size() >= 8) {
        // With start 2 and length 3, cells 2 to 4 count as 2 and cell 5 becomes 3.
        const int start = grid[6], length = grid[7];
        if (cell >= start + length) {
            cell -= length - 1;
        } else if (cell > start) {
            cell = start;
        }
    }
    return std::max(std::min(cell, cells - 1), 0);
}

}  // namespace

// --- What the fingers did ----------------------------------------------------------------------------------

void SurfaceBase::OnReceiveTouchEvent(const MotionEvent& evt) {
    // From DoBegin to EndCycle the records must not change under the running cycle, so events wait
    // in delay_ and are replayed at its end.
    if (lock_) {
        delay_.push_back(evt);
        return;
    }
    TrackPinch(evt);
    const MotionEvent::Pointer* finger = FindFinger(evt);
    if (!finger) return;
    MotionEventRecord record(*finger);
    record.y += static_cast<float>(GetTouchOffset());
    // All events between two cycles shrink to the first and the last record. A quick tap shows as
    // a start_ that went down and a last_ that went up.
    if (start_.IsEmpty()) start_ = record;
    last_ = record;
}

/// The first one that went down. While it holds an area, others only pinch.
const MotionEvent::Pointer* SurfaceBase::FindFinger(const MotionEvent& evt) {
    const auto& fingers = evt.pointers;
    // The second test covers the cycle in which the finger went down, when startTouchList_ may
    // have no entry yet.
    const bool holds = !startTouchList_.empty() || start_.action == MotionEvent::ACTION_DOWN;
    auto finger = std::ranges::find(fingers, finger_, &MotionEvent::Pointer::id);
    if (finger == fingers.end() || !holds) {
        const auto down = std::ranges::find(fingers, MotionEvent::ACTION_DOWN, &MotionEvent::Pointer::action);
        if (down != fingers.end()) finger = down;
    }
    const bool found = finger != fingers.end();
    // A lifted finger is forgotten here but still returned, so that its release gets recorded. The
    // pointer leads into evt and lives no longer than it.
    finger_ = found && finger->IsDown() ? finger->id : -1;
    return found ? &*finger : nullptr;
}

int SurfaceBase::PinchDistance() const {
    // -1 means fewer than two fingers, since 0 is a real distance. Offsets of 30 and 40 give 50.
    const auto& [a, b] = pinchPointer_;
    if (a.id == -1 || b.id == -1) return -1;
    return ToInt(std::hypot(static_cast<double>(a.x - b.x), static_cast<double>(a.y - b.y)));
}

/// Between the two fingers that have been down for longest.
void SurfaceBase::TrackPinch(const MotionEvent& evt) {
    const std::array<PinchPointer, 2> last = pinchPointer_;
    const int before = PinchDistance(), offset = GetTouchOffset();
    pinchPointer_ = {};
    auto place = pinchPointer_.begin();
    for (const MotionEvent::Pointer& finger : evt.pointers) {
        if (place == pinchPointer_.end()) break;
        if (finger.IsDown()) *place++ = {ToInt(finger.x), ToInt(finger.y) + offset, finger.id};
    }
    const int now = PinchDistance();
    // Changes add up until AddPinchEvents uses them: 200 growing to 230 adds 30. It takes the same
    // two fingers in the same order, because the jump to another finger would look like a pinch.
    if (now != -1 && before != -1 && last[0].id == pinchPointer_[0].id && last[1].id == pinchPointer_[1].id) {
        pinchDistance_ += now - before;
        return;
    }
    pinchDistance_ = 0;
    if (now == -1) return;
    pinchStart_ = true;
    std::ranges::transform(pinchPointer_, pinchStartPoint_.begin(),
                           [](const PinchPointer& finger) { return Point(finger.x, finger.y); });
}

void SurfaceBase::TouchDown(int componentId) {
    // Waits for ProcessTouchDown; an unknown id leaves an earlier request standing.
    if (const Ref<TouchComponent> c = GetComponentId(componentId)) touchDownComponent_ = c;
}

void SurfaceBase::ClearTouchEvent() {
    // DoEnd counts this down and drops the events of the next two cycles.
    if (!IsPad()) invalidTouchFrames_ = 2;
}

// Takes TYPE_CLICK from the touches already begun; their drags and TYPE_UP still come.
void SurfaceBase::ForgetClicks() {
    for (TouchPoint& start : startTouchList_) {
        start.clicks = false;
    }
}

// --- The begin of a cycle ----------------------------------------------------------------------------------

void SurfaceBase::DoBegin() {
    lock_ = true;
    // Cleared before CancelStale, which puts the first events of the cycle into the list.
    touchEvents_.clear();
    taskBuffer_.clear();
    CancelStale(startTouchList_);
    CancelStale(lastTouchList_);
    SortByPriority(components_);
    if (last_.IsEmpty()) return;
    const Point p = ToLocal(last_.x, last_.y);
    lastTouchX = p.X;
    lastTouchY = p.Y;
}

/// Another screen: none of the areas is there any more.
void SurfaceBase::CancelStale(std::vector<TouchPoint>& points) {
    // One area still present keeps the whole list; single areas that vanished just drop out in
    // UpdateTouchLists, without TYPE_CANCEL.
    const bool known = std::ranges::any_of(
        components_, [&](const Ref<TouchComponent>& c) { return Find(points, c->GetKey()) != points.end(); });
    if (known) return;
    for (auto point = points.rbegin(); point != points.rend(); ++point) {
        touchEvents_.push_back(CreateTouchEvent(TouchEvent::TYPE_CANCEL, point->component));
    }
    points.clear();
}

void SurfaceBase::ProcessTouchDown() {
    // Taken out, so a request counts once. It acts as if a finger had gone down on the area, with
    // its start at the last finger position or at 0, 0.
    const Ref<TouchComponent> c = std::exchange(touchDownComponent_, nullptr);
    if (!c) return;
    AddTask(TouchEvent::TYPE_ENTER, c);
    AddTask(TouchEvent::TYPE_DOWN, c);
    touchDownComponentId_ = c->id;
    startTouchList_.push_back(MakePoint(c, last_.IsEmpty() ? Point(0, 0) : ToLocal(last_.x, last_.y)));
}

// --- The events of one area --------------------------------------------------------------------------------

TouchEvent SurfaceBase::CreateTouchEvent(int type, Ref<TouchComponent> component) {
    TouchEvent e;
    e.type = type;
    e.component = std::move(component);
    return e;
}

void SurfaceBase::AddTask(int type, const Ref<TouchComponent>& c, int dx, int dy) {
    TouchEvent& e = taskBuffer_.emplace_back();
    e.type = type;
    e.dx = dx;
    e.dy = dy;
    e.component = c;
}

// Fills taskBuffer_ for one area and returns true to stop the manager's walk. An area with
// FLAG_THROUGH gets its tasks and still returns false, so the areas below are asked too.
bool SurfaceBase::DoEvent(const Ref<TouchComponent>& c) {
    if (last_.IsEmpty()) return false;
    const Point p = ToLocal(last_.x, last_.y);
    if (!c->Contains(p.X, p.Y)) return false;
    // A finger that slid over from another area means nothing to one with FLAG_SAME_ID; going down
    // on it still counts.
    const bool wentDownElsewhere = touchDownComponentId_ != -1 && touchDownComponentId_ != c->id;
    if (last_.action != MotionEvent::ACTION_DOWN && wentDownElsewhere && c->Check(TouchOption::FLAG_SAME_ID))
        return false;

    const std::size_t first = taskBuffer_.size();
    switch (last_.action) {
        case MotionEvent::ACTION_DOWN:
            AddDownEvents(c, p);
            break;
        case MotionEvent::ACTION_MOVE:
            AddMoveEvents(c, p);
            break;
        case MotionEvent::ACTION_UP:
            AddUpEvents(c, p);
            break;
        default:
            break;
    }
    AddPinchEvents(c, first);
    return !c->Check(TouchOption::FLAG_THROUGH);
}

bool SurfaceBase::BeganOn(const TouchComponent& c) const {
    const Point p = ToLocal(start_.x, start_.y);
    return start_.action == MotionEvent::ACTION_DOWN && c.Contains(p.X, p.Y);
}

void SurfaceBase::PutStartPoint(const Ref<TouchComponent>& c, const Point& p) {
    touchDownComponentId_ = c->id;
    const auto old = Find(startTouchList_, c->GetKey());
    if (old != startTouchList_.end()) startTouchList_.erase(old);
    startTouchList_.push_back(MakePoint(c, p));
}

void SurfaceBase::AddDownEvents(const Ref<TouchComponent>& c, const Point& p) {
    if (CheckTouch(c->id, c->value)) return;
    AddTask(TouchEvent::TYPE_ENTER, c);
    if (CheckFirstTouch(c->id, c->value)) return;
    AddTask(TouchEvent::TYPE_DOWN, c);
    // Without this entry AddMoveEvents would report TYPE_MOVE instead of a drag, and AddUpEvents
    // no click.
    PutStartPoint(c, p);
}

void SurfaceBase::AddMoveEvents(const Ref<TouchComponent>& c, const Point& p) {
    if (CheckTouch(c->id, c->value)) {
        const auto start = Find(startTouchList_, c->GetKey());
        if (start != startTouchList_.end()) {
            AddDragEvent(c, *start, p);
        } else {
            // The finger slid in from outside and so has no start here.
            AddTask(TouchEvent::TYPE_MOVE, c);
        }
        return;
    }
    AddTask(TouchEvent::TYPE_ENTER, c);
    // Down and move can fall into one cycle: going down at 100 and moving to 108 gives TYPE_ENTER,
    // TYPE_DOWN and a TYPE_DRAG of 8.
    if (!BeganOn(*c)) return;
    const Point began = ToLocal(start_.x, start_.y);
    AddTask(TouchEvent::TYPE_DOWN, c);
    AddTask(TouchEvent::TYPE_DRAG, c, p.X - began.X, p.Y - began.Y);
    PutStartPoint(c, p);
}

void SurfaceBase::AddUpEvents(const Ref<TouchComponent>& c, const Point& p) {
    if (CheckTouch(c->id, c->value)) {
        const auto start = Find(startTouchList_, c->GetKey());
        if (start != startTouchList_.end()) {
            const float dx = start->x - static_cast<float>(p.X), dy = start->y - static_cast<float>(p.Y);
            // Squares spare the root: 9 and 11 give 202, less than 225, and click; 9 and 12 give
            // exactly 225 and drag.
            if (dx * dx + dy * dy < kClickDistance * kClickDistance) {
                if (start->clicks) AddTask(TouchEvent::TYPE_CLICK, c);
            } else {
                AddDragEvent(c, *start, p);
            }
        }
        AddTask(TouchEvent::TYPE_UP, c);
        return;
    }
    // Slid on and lifted within one cycle. LeaveAreas knows only the areas of the cycle before, so
    // TYPE_LEAVE is added by hand.
    if (!BeganOn(*c)) {
        for (const int type : {TouchEvent::TYPE_ENTER, TouchEvent::TYPE_UP, TouchEvent::TYPE_LEAVE}) {
            AddTask(type, c);
        }
        return;
    }
    // A whole tap within one cycle. It clicks however far the finger moved inside the area, and
    // needs no start point since the touch is already over.
    for (const int type : {TouchEvent::TYPE_DOWN, TouchEvent::TYPE_CLICK, TouchEvent::TYPE_UP,
                           TouchEvent::TYPE_LEAVE, TouchEvent::TYPE_LOST}) {
        AddTask(type, c);
    }
    touchDownComponentId_ = c->id;
}

/// By whole steps of a grid, by cells, or freely.
void SurfaceBase::AddDragEvent(const Ref<TouchComponent>& c, TouchPoint& start, const Point& p) {
    const auto x = static_cast<float>(p.X), y = static_cast<float>(p.Y);
    if (const Ref<TouchOption>& option = c->option) {
        const float w = option->dragGridW, h = option->dragGridH;
        // A width or height of 0 turns the steps off on that axis.
        const int stepsX = w > 0 ? ToInt((x - start.dragBaseX) / w) : 0;
        const int stepsY = h > 0 ? ToInt((y - start.dragBaseY) / h) : 0;
        if (stepsX != 0 || stepsY != 0) {
            AddTask(TouchEvent::TYPE_GRID_DRAG, c, stepsX, stepsY);
            // The base moves by whole steps only, so the rest carries over: with w at 40, a move
            // of 90 gives 2 steps and leaves 10, and 30 more give the next step.
            start.dragBaseX += w * static_cast<float>(stepsX);
            start.dragBaseY += h * static_cast<float>(stepsY);
            return;
        }
        const std::vector<int>& grid = option->dragCell;
        // The six numbers are the origin, the size and the cell counts; the event then carries
        // cell indices in dx and dy, not distances.
        if (grid.size() >= 6) {
            AddTask(TouchEvent::TYPE_CELL_DRAG, c,
                    CellAt(x - static_cast<float>(grid[0]), grid[2], grid[4], grid),
                    CellAt(y - static_cast<float>(grid[1]), grid[3], grid[5], grid));
            return;
        }
    }
    AddTask(TouchEvent::TYPE_DRAG, c, ToInt(x - start.x), ToInt(y - start.y));
}

/// Of the area that holds both points where the fingers began. They follow what lies on the area.
void SurfaceBase::AddPinchEvents(const Ref<TouchComponent>& c, std::size_t first) {
    const double scale = static_cast<double>(scaleRatio_) / 100;
    const int distance = ToInt(pinchDistance_ / scale);
    if (distance == 0) return;
    for (const Point& begin : pinchStartPoint_) {
        const Point p = ToLocal(static_cast<float>(begin.X), static_cast<float>(begin.Y));
        if (!c->Contains(p.X, p.Y)) return;
    }
    // In front of the first event that isn't positive, so the area hears of the pinch before the
    // finger leaves it.
    const auto place = std::find_if(taskBuffer_.begin() + static_cast<std::ptrdiff_t>(first),
                                    taskBuffer_.end(), [](const TouchEvent& e) { return !e.IsPositive(); });
    TouchEvent e = CreateTouchEvent(TouchEvent::TYPE_PINCH, c);
    e.pinchPointBegin_ = pinchStartPoint_;
    std::ranges::transform(pinchPointer_, e.pinchPointNow_.begin(),
                           [](const PinchPointer& finger) { return Point(finger.x, finger.y); });
    e.pinch = distance;
    // What is less than a unit stays for the next cycle: at a ratio of 300, 10 pixels give 3
    // units, take off 9 and leave 1.
    pinchDistance_ -= distance * scale;
    const auto pinch = taskBuffer_.insert(place, e);
    // Inserting at the pinch puts TYPE_PINCH_START right before it, at most once for each pair of
    // fingers.
    if (!std::exchange(pinchStart_, false)) return;
    e.type = TouchEvent::TYPE_PINCH_START;
    e.pinch = 0;
    taskBuffer_.insert(pinch, std::move(e));
}

bool SurfaceBase::DoWheel(const Ref<TouchComponent>& c, const WheelTurn& wheel) {
    const Point p = ToLocal(wheel.x, wheel.y);
    if (!c->Check(TouchOption::FLAG_WHEEL) || !c->Contains(p.X, p.Y)) return false;
    TouchEvent e = CreateTouchEvent(TouchEvent::TYPE_WHEEL, c);
    e.x = p.X;
    e.y = p.Y;
    e.wheel = wheel.notches;
    // Straight into touchEvents_, since DoEnd passes taskBuffer_ on only if there was a finger
    // event, which a wheel doesn't need.
    touchEvents_.push_back(std::move(e));
    return true;
}

// --- The end of a cycle ------------------------------------------------------------------------------------

void SurfaceBase::DoEnd() {
    // Covers the early return too; without EndCycle the surface would stay locked and keep
    // collecting touches in delay_.
    const Finally end([this] { EndCycle(); });
    if (invalidTouchFrames_ > 0) {
        // Nobody hears of the fingers that are down now, nor that they are lifted.
        --invalidTouchFrames_;
        last_.Clear();
        touchEvents_.clear();
        startTouchList_.clear();
        lastTouchList_.clear();
        touch_ = false;
        return;
    }
    // An index, because the list grows and would invalidate an iterator. Before it lie the
    // TYPE_CANCEL and TYPE_WHEEL events.
    const std::size_t first = touchEvents_.size();
    if (!last_.IsEmpty()) {
        // LeaveAreas needs the lastTouchList_ of the cycle before, which UpdateTouchLists
        // replaces. With no finger event both are skipped, so a resting finger keeps its areas and
        // they go on getting TYPE_ON.
        LeaveAreas();
        UpdateTouchLists();
    }
    AddOnEvents(first);
    PlaceEvents();
    DeliverEvents();
}

void SurfaceBase::LeaveAreas() {
    for (auto point = lastTouchList_.rbegin(); point != lastTouchList_.rend(); ++point) {
        // The last event of the area tells whether the finger is still there.
        const auto last = std::find_if(taskBuffer_.rbegin(), taskBuffer_.rend(), [&](const TouchEvent& e) {
            return e.component->GetKey() == point->key && e.type != TouchEvent::TYPE_PINCH &&
                   e.type != TouchEvent::TYPE_PINCH_START;
        });
        if (last != taskBuffer_.rend() && last->IsPositive()) continue;
        const Ref<TouchComponent> c = GetComponent(point->Id(), point->Value());
        if (!c) continue;
        // The base() of the reverse iterator lies just behind the last event of the area, so
        // TYPE_LEAVE follows it directly, and TYPE_LOST comes next if the touch had begun there.
        auto place = last == taskBuffer_.rend() ? taskBuffer_.end() : last.base();
        place = taskBuffer_.insert(place, CreateTouchEvent(TouchEvent::TYPE_LEAVE, c));
        if (Find(startTouchList_, point->key) != startTouchList_.end())
            taskBuffer_.insert(std::next(place), CreateTouchEvent(TouchEvent::TYPE_LOST, c));
    }
}

void SurfaceBase::UpdateTouchLists() {
    const Point p = ToLocal(last_.x, last_.y);
    lastTouchList_.clear();
    for (const Ref<TouchComponent>& c : components_) {
        if (std::ranges::any_of(taskBuffer_,
                                [&](const TouchEvent& e) { return e.component == c && e.IsPositive(); }))
            lastTouchList_.push_back(MakePoint(c, p));
    }
    // A finger that slides off loses its start; when it comes back it gives TYPE_MOVE, no drag or
    // click.
    std::erase_if(startTouchList_, [this](const TouchPoint& start) {
        return Find(lastTouchList_, start.key) == lastTouchList_.end();
    });
    std::ranges::move(taskBuffer_, std::back_inserter(touchEvents_));
    taskBuffer_.clear();
    touch_ = last_.action == MotionEvent::ACTION_DOWN || last_.action == MotionEvent::ACTION_MOVE;
    if (!touch_) {
        lastTouchList_.clear();
        startTouchList_.clear();
    }
}

void SurfaceBase::AddOnEvents(std::size_t first) {
    auto place = std::find_if(touchEvents_.begin() + static_cast<std::ptrdiff_t>(first), touchEvents_.end(),
                              [](const TouchEvent& e) { return e.IsPositive(); });
    // Behind the first positive event, or at the end: TYPE_ENTER, TYPE_DOWN becomes TYPE_ENTER,
    // TYPE_ON, TYPE_DOWN. Each insert goes before the previous one, so the areas come out in
    // reverse list order.
    if (place != touchEvents_.end()) ++place;
    for (const TouchPoint& point : lastTouchList_) {
        const Ref<TouchComponent> c = GetComponent(point.Id(), point.Value());
        place = touchEvents_.insert(place, CreateTouchEvent(TouchEvent::TYPE_ON, c ? c : point.component));
    }
}

void SurfaceBase::PlaceEvents() {
    const MotionEventRecord& record = last_.IsEmpty() ? last2_ : last_;
    if (record.IsEmpty()) return;
    const Point p = ToLocal(record.x, record.y);
    for (TouchEvent& e : touchEvents_) {
        if (e.type == TouchEvent::TYPE_CANCEL || e.type == TouchEvent::TYPE_WHEEL) continue;
        e.x = p.X;
        e.y = p.Y;
        e.speedX = record.dt > 0 ? record.dx / record.dt : 0;
        e.speedY = record.dt > 0 ? record.dy / record.dt : 0;
    }
}

/// The events stay in the list until it's their turn: the handlers look for those to come.
void SurfaceBase::DeliverEvents() {
    if (touchEvents_.empty()) return;
    // Fetched once, so a hook that a handler registers or removes counts from the next cycle.
    const OnTouchEventDelegate hook = FindHook();
    while (!touchEvents_.empty()) {
        TouchEvent e = std::move(touchEvents_.front());
        touchEvents_.erase(touchEvents_.begin());
        // The area's own handler takes precedence; neither hook nor OnTouchEvent sees the event.
        if (e.component && e.component->option && e.component->option->onTouchEvent) {
            e.component->option->onTouchEvent(e);
            continue;
        }
        if (hook && !hook(e)) continue;
        if (touchCancelOnce && e.type != TouchEvent::TYPE_WHEEL) {
            // Everything else is dropped up to the next of these three, which ends the state and
            // is itself delivered.
            if (e.type != TouchEvent::TYPE_DOWN && e.type != TouchEvent::TYPE_LEAVE &&
                e.type != TouchEvent::TYPE_CANCEL)
                continue;
            touchCancelOnce = false;
        }
        OnTouchEvent(e);
    }
}

void SurfaceBase::EndCycle() {
    if (!last_.IsEmpty()) last2_ = last_;
    start_.Clear();
    last_.Clear();
    // Unlocked before the replay, or the events would go straight back into delay_. The records
    // are cleared by then, so the replayed ones count for the next cycle.
    lock_ = false;
    for (const MotionEvent& evt : std::exchange(delay_, {})) {
        OnReceiveTouchEvent(evt);
    }

    // It outlives the release by one cycle.
    if (std::exchange(delayEraseTouchDownComponentId_, false)) {
        touchDownComponentId_ = -1;
    } else {
        // One cycle finds the id set and no finger and raises the flag; the next one erases the
        // id.
        delayEraseTouchDownComponentId_ = touchDownComponentId_ != -1 && !Canvas::IsFingerTouch();
    }
}

// --- Forms that see the events first -----------------------------------------------------------------------

void SurfaceBase::RegistTouchEventHook(const Ref<FormBase>& form, OnTouchEventDelegate method) {
    touchEventHooks_.push_back({form, std::move(method)});
}

void SurfaceBase::UnregistTouchEventHook(const FormBase* form) {
    std::erase_if(touchEventHooks_, [form](const TouchEventHook& hook) {
        const Ref<FormBase> owner = Lock(hook.form_);
        return !owner || owner == form;
    });
}

SurfaceBase::OnTouchEventDelegate SurfaceBase::FindHook() {
    std::erase_if(touchEventHooks_, [](const TouchEventHook& hook) {
        const Ref<FormBase> form = Lock(hook.form_);
        return !form || form->GetProcessMode() == FormManagerBase::MODE_FINISH;
    });
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    const Ref<FormBase> top = forms ? forms->GetTopForm() : nullptr;
    // Only a hook of the top form counts, the latest registered first; with none, DeliverEvents
    // passes the events on unfiltered.
    for (auto hook = touchEventHooks_.rbegin(); top && hook != touchEventHooks_.rend(); ++hook) {
        if (Lock(hook->form_) == top) return hook->method_;
    }
    return nullptr;
}

}  // namespace tarvex
