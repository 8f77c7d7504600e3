/*
 * Holds a surface's touch areas, answers questions about areas, fingers and events, and converts
 * between pixels and units. OnDraw sets graphics_ and calls Draw; while registration is open,
 * AddTouchComponent fills components_ with areas from a pool. CheckTouch and its relatives search
 * the lists of fingers, the GetTouchEvent methods those events still to be delivered. The
 * conversions rest on the surface's corner and on scaleRatio_, a percentage, and while something
 * is drawn the size in units follows the scale of graphics_.
 */
#include "base/input/SurfaceBase.h"

#include "base/app/IApplication.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/app/forms/UIComponent.h"
#include "base/bridge/DisplayMetrics.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "host/Display.h"

#include <algorithm>
#include <utility>

namespace tarvex {
namespace {

/// In inches a 320th: a finger means the point a little above the one that it touches.
constexpr float kTouchOffset = -18;

template <class Match>
int IndexOf(const std::vector<TouchPoint>& points, Match match) {
    const auto found = std::ranges::find_if(points, match);
    return found == points.end() ? -1 : static_cast<int>(found - points.begin());
}

// Returns a pointer into the vector, so a handler can change the event itself; it must not be kept
// once events are added or removed. Events without a component never match.
template <class Match>
TouchEvent* FirstEvent(std::vector<TouchEvent>& events, int type, Match match) {
    for (TouchEvent& e : events) {
        if (e.component && match(*e.component) && (type == -1 || e.type == type)) return &e;
    }
    return nullptr;
}

template <class Match>
std::vector<TouchEvent> AllEvents(const std::vector<TouchEvent>& events, int type, Match match) {
    std::vector<TouchEvent> found;
    std::ranges::copy_if(events, std::back_inserter(found), [&](const TouchEvent& e) {
        return e.component && match(*e.component) && (type == -1 || e.type == type);
    });
    return found;
}

auto OfId(int id) {
    return [id](const TouchComponent& c) { return c.id == id; };
}
auto OfKey(std::int64_t key) {
    return [key](const TouchComponent& c) { return c.GetKey() == key; };
}
auto OfFlag(int flag) {
    return [flag](const TouchComponent& c) { return c.Check(flag); };
}

}  // namespace

SurfaceBase::SurfaceBase() = default;
SurfaceBase::~SurfaceBase() = default;

/// Pictures overlap a little to hide seams, but by less than a pixel, so that those of the art stay whole.
void SurfaceBase::OnDraw(Graphics& g) {
    constexpr float kOverlap = 0.7f;  // at both sides together
    windows_.clear();
    const Temporarily drawing(graphics_, &g);
    // The overlap is turned from pixels into units: at a scale of 250 it is 0.7 * 100 / 250 =
    // 0.28. A smaller expansion that is already set stays.
    g.PushImageExpand(std::min(Graphics::GetImageExpand(), kOverlap * 100 / scaleRatio_));
    // Runs even if Draw throws. The windows hold plain pointers to g, so none may outlast the
    // drawing, not even one that was begun and never ended.
    const Finally end([&] {
        g.PopImageExpand();
        windows_.clear();
    });
    Draw(g);
}

// --- Touch areas -------------------------------------------------------------------------------------------

void SurfaceBase::BeginTouchRegist(Graphics& /*g*/) {
    registTouch_ = true;
}

void SurfaceBase::EndTouchRegist(Graphics& /*g*/) {
    registTouch_ = false;
}

bool SurfaceBase::registTouch() const {
    const Graphics* g = Graphics::GetCurrent();
    return registTouch_ || (g && !g->IsGUI());
}

bool SurfaceBase::CanForceRegistTouch() const {
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    // Without a form manager the form is null, which an override has to expect.
    return CanForceRegistTouch(forms ? forms->GetCurrentForm() : nullptr);
}

Ref<TouchComponent> SurfaceBase::AddTouchComponent(int id, int x, int y, int width, int height, int value,
                                                   Ref<TouchOption> option) {
    if (!registTouch()) return nullptr;
    // The pool lends an object again once nobody else holds it, with its old contents, hence the
    // reset. An area that components_ or a TouchPoint still refers to isn't lent.
    const Ref<TouchComponent> c = componentBuffer_.Take();
    *c = TouchComponent();
    c->id = id;
    c->x = x;
    c->y = y;
    c->width = width;
    c->height = height;
    c->value = value;
    c->option = std::move(option);
    // A weak reference, so that an area doesn't keep its component alive. SearchTouchId compares
    // it with the component whose code runs.
    if (UIComponent::Current) c->component = UIComponent::Current->weak_from_this();
    return AddTouchComponent(c);
}

Ref<TouchComponent> SurfaceBase::AddTouchComponent(const Ref<TouchComponent>& c) {
    if (!registTouch()) return nullptr;
    c->surface_ = this;
    // The caller gets the area even when the surface refuses it here, so a result that isn't null
    // doesn't prove that it was registered.
    if (CanRegistComponent()) components_.push_back(c);
    return c;
}

bool SurfaceBase::ExistTouchComponent(const TouchComponent& c) const {
    // Compares id and value, not the object: another area with the same pair counts too.
    return GetComponent(c.id, c.value) != nullptr;
}

const Ref<TouchComponent>& SurfaceBase::GetComponent(int index) const {
    return port::At(components_, index);
}

Ref<TouchComponent> SurfaceBase::GetComponent(int id, int value) const {
    for (const Ref<TouchComponent>& c : components_) {
        if (c->id == id && c->value == value) return c;
    }
    return nullptr;
}

Ref<TouchComponent> SurfaceBase::GetComponentId(int id) const {
    for (const Ref<TouchComponent>& c : components_) {
        if (c->id == id) return c;
    }
    return nullptr;
}

// --- Queries -----------------------------------------------------------------------------------------------

int SurfaceBase::SearchTouchKey(const std::vector<TouchPoint>& list, std::int64_t key) {
    return IndexOf(list, [key](const TouchPoint& point) { return point.key == key; });
}

// The same id may occur in several components, so the area's own must be the current one. Outside
// of any component both sides are null, and areas registered without one match. Each point with
// that id needs its area set.
int SurfaceBase::SearchTouchId(const std::vector<TouchPoint>& list, int id) {
    return IndexOf(list, [id](const TouchPoint& point) {
        return point.Id() == id && Lock(point.component->component) == UIComponent::Current;
    });
}

bool SurfaceBase::CheckTouch(int id, int value) const {
    return CheckTouchKey(lastTouchList_, TouchComponent::GetKey(id, value));
}

bool SurfaceBase::CheckTouch(int id) const {
    return CheckTouchId(lastTouchList_, id);
}

// Looks where fingers went down, while CheckTouch looks at where they were when the last cycle
// ended. A finger that has slid off the area is still found here, but not there.
bool SurfaceBase::CheckFirstTouch(int id, int value) const {
    return CheckTouchKey(startTouchList_, TouchComponent::GetKey(id, value));
}

bool SurfaceBase::CheckFirstTouch(int id) const {
    return CheckTouchId(startTouchList_, id);
}

TouchEvent* SurfaceBase::GetTouchEventId(int id, int type) {
    return FirstEvent(touchEvents_, type, OfId(id));
}

TouchEvent* SurfaceBase::GetTouchEventKey(std::int64_t key, int type) {
    return FirstEvent(touchEvents_, type, OfKey(key));
}

TouchEvent* SurfaceBase::GetTouchEventFlag(int flag, int type) {
    return FirstEvent(touchEvents_, type, OfFlag(flag));
}

// Gives copies, which stay valid when touchEvents_ changes; setting a field in one doesn't change
// the event that is delivered.
std::vector<TouchEvent> SurfaceBase::GetTouchEventsId(int id, int type) const {
    return AllEvents(touchEvents_, type, OfId(id));
}

std::vector<TouchEvent> SurfaceBase::GetTouchEventsKey(std::int64_t key, int type) const {
    return AllEvents(touchEvents_, type, OfKey(key));
}

std::vector<TouchEvent> SurfaceBase::GetTouchEventsFlag(int flag, int type) const {
    return AllEvents(touchEvents_, type, OfFlag(flag));
}

// --- Place and scale ---------------------------------------------------------------------------------------

int SurfaceBase::GetGameWidth() const {
    return ToUnits(width_);
}

int SurfaceBase::GetGameHeight() const {
    return ToUnits(height_);
}

int SurfaceBase::ToUnits(int pixels) const {
    // 1080 pixels at a scale of 250 are 432 units. The 0.01 lifts a quotient that float arithmetic
    // leaves just below a whole number.
    const int units = ToInt(static_cast<float>(pixels) * 100 / scaleRatio_ + 0.01f);
    // Inside a window the drawing scale is smaller and more units fit: at 200 instead of 250, 432
    // becomes 432 * 100 / 80 = 540.
    const float scale = graphics_ ? graphics_->GetScale() : scaleRatio_;
    if (scale == scaleRatio_) return units;
    return ToInt(static_cast<float>(units) * 100 / (scale * 100 / scaleRatio_));
}

void SurfaceBase::BeginWindow(Graphics& g) {
    const Size viewport = port::Checked(IApplication::GetCurrentApp()).GetViewport();
    BeginWindow(g, viewport.Width, viewport.Height);
}

void SurfaceBase::BeginWindow(Graphics& g, int viewWidth, int viewHeight) {
    // The tighter side decides, and 100 keeps a small viewport from being enlarged. A surface of
    // 432 by 768 with a viewport of 480 by 800 gives 90 and 96, so 90, and a scale of 250 becomes
    // 225.
    const int scale = std::min({port::Divide(GetGameWidth() * 100, viewWidth),
                                port::Divide(GetGameHeight() * 100, viewHeight), 100});
    // Nothing is pushed then, which is why EndWindow has to accept an empty list.
    if (scale == 100) return;
    windows_.push_back({&g, g.GetScale()});
    g.Scale(scaleRatio_ * static_cast<float>(scale) / 100);
}

void SurfaceBase::EndWindow() {
    if (windows_.empty()) return;
    const Window window = windows_.back();
    windows_.pop_back();
    window.g->Scale(window.scale);
}

int SurfaceBase::GetTouchOffset() const {
    const IApplication* app = IApplication::GetCurrentApp();
    // Negative, so that the point moves up: -18 pixels at an XDPI of 320 and a resolution ratio of
    // 100, -27 at 480.
    const int offset =
        app && app->TouchOffset
            ? ToInt(DisplayMetrics::XDPI * kTouchOffset / 320 * app->GetResolutionScaleRatio() / 100)
            : 0;
    const Canvas& canvas = Canvas::GetInstance();
    const bool underBar = !canvas.IsFullscreen() && canvas.GetStatusBarPosition() == 0;
    return underBar ? offset - canvas.GetStatusBarHeight() : offset;
}

Point SurfaceBase::ToLocal(float x, float y) const noexcept {
    const double scale = static_cast<double>(scaleRatio_) / 100;
    return {ToInt((static_cast<double>(x) - x_) / scale), ToInt((static_cast<double>(y) - y_) / scale)};
}

// The offset is added here and not in ToLocal, because the y of a MotionEventRecord already
// contains it.
Point SurfaceBase::ScreenTouchToLocal(int x, int y) const {
    return ToLocal(static_cast<float>(x), static_cast<float>(y + GetTouchOffset()));
}

// Undoes ScreenTouchToLocal, but only to the nearest unit: at a scale of 250 and with the surface
// at 0, x = 501 becomes 160 and comes back as 500.
Point SurfaceBase::LocalTouchToScreen(int x, int y) const {
    const double scale = static_cast<double>(scaleRatio_) / 100;
    return {ToInt(x * scale + x_), ToInt(y * scale + y_ - GetTouchOffset())};
}

bool SurfaceBase::IsBezelless() const {
    return TarvexPlugin::IsBezelless() && y_ + height_ >= Canvas::GetInstance().GetHeight2();
}

Alignment SurfaceBase::GetSensorHousing() const {
    return IsBezelless() ? TarvexPlugin::GetSensorHousing() : Alignment::None;
}

Padding SurfaceBase::GetBezellessSafeArea() const {
    const std::optional<Padding> insets = IsBezelless() ? TarvexPlugin::GetSafeArea() : std::nullopt;
    if (!insets) return Padding(0);
    // Counts each step of an inset as three pixels: at a scale of 250, 30 gives 30 * 300 / 250 =
    // 36 units.
    const auto units = [this](int inset) { return ToInt(static_cast<float>(inset * 300) / scaleRatio_); };
    const auto side = [&](Alignment housing, int inset) {
        // Only the side with the sensor housing gets a margin, less 14: an inset of 44 counts as
        // 30, and one below 14 as 0.
        return GetSensorHousing() == housing ? units(std::max(inset - 14, 0)) : 0;
    };
    const bool wide = host::display::Width() > host::display::Height();
    return {side(Alignment::Left, insets->Left), 0, side(Alignment::Right, insets->Right),
            wide ? units(insets->Bottom) : 0};
}

}  // namespace tarvex
