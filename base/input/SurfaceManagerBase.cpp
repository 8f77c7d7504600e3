/*
 * Makes several surfaces act as one screen: it paints them in list order and hands touches, wheel
 * turns and keys to them from the top down. A touch cycle begins every surface, pools their areas
 * in components_, sorts the pool by priority and offers the touch to one area after another until
 * one takes it. The collected events reach the handlers when the surfaces end their cycle, so the
 * surface list may change at that point. The safe area is static state that UpdateAutoSafeArea has
 * to fill before Draw can show the band.
 */
#include "base/input/SurfaceManagerBase.h"

#include "base/app/IApplication.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/input/developer/CutOut.h"
#include "base/port/Config.h"
#include "base/port/Profiler.h"
#include "base/resources/Image.h"
#include "base/resources/Tarvexlib.h"
#include "host/Display.h"

#include <algorithm>
#include <array>
#include <limits>
#include <utility>

namespace tarvex {
namespace {

/// The surfaces that lie on top come first.
template <class Action>
void ForEachFromTop(const std::vector<Ref<SurfaceBase>>& surfaces, Action action) {
    for (auto surface = surfaces.rbegin(); surface != surfaces.rend(); ++surface) {
        action(**surface);
    }
}

}  // namespace

// The centring is added to the present location, so AdjustSurfaceLayout has to set every position
// anew on each call; otherwise the offsets would pile up. A window 1920 wide and an app 1280 wide
// give 960 - 640 = 320.
void SurfaceManagerBase::DoAdjustSurfaceLayout() {
    AdjustSurfaceLayout();
    if (Config::APPLI_TYPE != Config::APPLITYPE_STEAM) return;
    // The middle of the window
    const int dx = host::display::Width() / 2 - TarvexPlugin::GetAppWidth() / 2;
    const int dy = host::display::Height() / 2 - TarvexPlugin::GetAppHeight() / 2;
    for (const Ref<SurfaceBase>& surface : surfaceList_.List())
        surface->SetLocation(surface->GetX() + dx, surface->GetY() + dy);
}

Rect SurfaceManagerBase::GetBoundingRect() const {
    // With no surface the start values below would stay, and right - left would overflow.
    if (surfaceList_.IsEmpty()) return {0, 0, 0, 0};
    // Such extreme start values give way to the first surface. Spans of -20 to 30 and 10 to 110
    // give left -20 and width 130.
    int left = std::numeric_limits<int>::max(), top = left, right = -left, bottom = right;
    for (const Ref<SurfaceBase>& surface : surfaceList_.List()) {
        left = std::min(left, surface->GetX());
        top = std::min(top, surface->GetY());
        right = std::max(right, surface->GetX() + surface->GetWidth());
        bottom = std::max(bottom, surface->GetY() + surface->GetHeight());
    }
    return {left, top, right - left, bottom - top};
}

// --- Each paint --------------------------------------------------------------------------------------------

void SurfaceManagerBase::ClearTouchComponent() {
    for (const Ref<SurfaceBase>& surface : surfaceList_.List()) {
        surface->ClearTouchComponent();
    }
}

void SurfaceManagerBase::BeginTouchRegist(Graphics& g) {
    ForEachFromTop(surfaceList_.List(), [&](SurfaceBase& surface) { surface.BeginTouchRegist(g); });
}

void SurfaceManagerBase::EndTouchRegist(Graphics& g) {
    ForEachFromTop(surfaceList_.List(), [&](SurfaceBase& surface) { surface.EndTouchRegist(g); });
}

void SurfaceManagerBase::Draw(Graphics& g) {
    for (int i = 0; i < surfaceList_.Size(); ++i) {
        // The copied reference keeps the surface alive should OnDraw take it off the list; the
        // size is read anew each turn for the same reason.
        const Ref<SurfaceBase> surface = surfaceList_[i];
        const auto sample = Profiler::BeginSample(Profiler::Enabled() ? surface->ClassName() : Text());
        g.ResetRender();
        // Remembered, because OnDraw may switch the flag and a section that was begun has to be
        // ended.
        const bool section = autoGLRender_;
        if (section) g.BeginGLRender(autoGLRenderClipEnable_);
        const Temporarily current(currentSurface_, surface.Get());
        const Finally end([&] {
            if (section) g.EndGLRender(false);
        });
        surface->OnDraw(g);
    }

    // Index 3 is the bottom inset. The band is drawn after the surfaces and so covers them; at a
    // height of 2400 a band of 102 starts at 2298.
    const int band = IsDrawAutoSafeArea() ? GetAutoSafeArea(3) : 0;
    const Ref<Image> image = band > 0 ? Tarvexlib::GetImage(Tarvexlib::SAFEAREA_BG) : nullptr;
    if (image) {
        g.DrawScaledImage(image, 0, static_cast<float>(host::display::Height() - band),
                          static_cast<float>(host::display::Width()), static_cast<float>(band), 0, 0,
                          image->GetWidth(), image->GetHeight());
    }
    if (Config::ENGINE_EDITOR) DrawDeveloperAids(g);
}

void SurfaceManagerBase::DrawDeveloperAids(Graphics& g) const {
    CutOut::Draw(g);
    const Canvas& canvas = Canvas::GetInstance();
    const bool ruler = Config::DEBUG && IApplication::IsPaintModeEnable();
    if (surfaceList_.IsEmpty() || !(ruler || canvas.IsTimeSkip())) return;
    const SurfaceBase& first = *surfaceList_[0];
    g.SetRenderRect(first.GetX(), first.GetY(), first.GetWidth(), first.GetHeight());
    g.Scale(first.GetScaleRatio());
    // Keeps the scale and render rectangle of the first surface from leaking into later drawing.
    const Finally restore([&] {
        g.Scale(100);
        g.ClearRenderRect();
    });
    if (ruler) paintMode_.Draw(g, first);
    if (canvas.IsTimeSkip()) canvas.GetTimeSkip().Draw(g, first);
}

void SurfaceManagerBase::DrawComponents(Graphics& g) {
    for (const Ref<SurfaceBase>& surface : surfaceList_.List()) {
        // Areas are kept in surface units, the ratio in percent: at 150 an x of 20 becomes 30,
        // which is added to the surface's own x.
        const float scale = surface->GetScaleRatio() / 100;
        const auto scaled = [&](int units) { return ToInt(scale * static_cast<float>(units)); };
        for (int i = surface->GetComponentLength(); --i >= 0;) {
            const TouchComponent& c = *surface->GetComponent(i);
            const auto x = static_cast<float>(surface->GetX() + scaled(c.x));
            const auto y = static_cast<float>(surface->GetY() + scaled(c.y));
            const auto width = static_cast<float>(scaled(c.width));
            const auto height = static_cast<float>(scaled(c.height));
            g.SetRenderMode(Graphics::OP_ADD, 32, 223);
            g.FillRect(x, y, width, height, Graphics::GetColorOfRGB(0, 255, 255));
            g.SetRenderMode();
            g.DrawRect2(x, y, width, height, Graphics::GetColorOfRGB(255, 0, 0));
        }
    }
}

// --- The cycle ---------------------------------------------------------------------------------------------

void SurfaceManagerBase::DoEvents() {
    // Every surface locks itself here, so touches that arrive during the cycle wait until its
    // DoEnd.
    for (const Ref<SurfaceBase>& surface : surfaceList_.List()) {
        surface->DoBegin();
    }
    components_.clear();
    for (const Ref<SurfaceBase>& surface : surfaceList_.List()) {
        for (int i = 0; i < surface->GetComponentLength(); ++i) {
            components_.push_back(surface->GetComponent(i));
        }
        surface->ProcessTouchDown();
    }
    // Later entries are asked first, so the order of equals has to survive the sort.
    SortByPriority(components_);
    // Among equals, what was drawn last lies on top.
    for (auto component = components_.rbegin(); component != components_.rend(); ++component) {
        // Areas below the one that takes the touch get no tasks; if they were touched in the last
        // cycle, DoEnd treats them as left.
        if (port::Checked((*component)->surface_).DoEvent(*component)) break;
    }
    // Taken out at once, so a turn counts for one cycle and one that a handler sets off waits for
    // the next.
    const WheelTurn wheel = std::exchange(wheel_, {});
    for (auto component = components_.rbegin(); wheel.notches != 0 && component != components_.rend();
         ++component) {
        if (port::Checked((*component)->surface_).DoWheel(*component, wheel)) break;
    }
    components_.clear();
    // What the events set off may change the surfaces.
    for (int i = surfaceList_.Size(); --i >= 0;) {
        // A handler can shorten the list: if three surfaces shrink to one at index 2, index 1 is
        // skipped and 0 still ends its cycle.
        if (i >= surfaceList_.Size()) continue;
        const Ref<SurfaceBase> surface = surfaceList_[i];
        surface->DoEnd();
    }
    if (!Config::ENGINE_EDITOR) return;
    CutOut::Update();
    if (!surfaceList_.IsEmpty()) paintMode_.Update(*surfaceList_[0]);
}

// Unlike a touch, a key goes to every surface; none can hold it back.
void SurfaceManagerBase::OnKeyDown(int key) {
    ForEachFromTop(surfaceList_.List(), [&](SurfaceBase& surface) { surface.OnKeyDown(key); });
}

void SurfaceManagerBase::OnKeyUp(int key) {
    ForEachFromTop(surfaceList_.List(), [&](SurfaceBase& surface) { surface.OnKeyUp(key); });
}

void SurfaceManagerBase::OnKeyDown(int keyCode, const KeyEvent& evt) {
    ForEachFromTop(surfaceList_.List(), [&](SurfaceBase& surface) { surface.OnKeyDown(keyCode, evt); });
}

void SurfaceManagerBase::OnKeyUp(int keyCode, const KeyEvent& evt) {
    ForEachFromTop(surfaceList_.List(), [&](SurfaceBase& surface) { surface.OnKeyUp(keyCode, evt); });
}

// --- Screens without bezel ---------------------------------------------------------------------------------

bool SurfaceManagerBase::IsDrawAutoSafeArea() {
    const bool portrait = host::display::Height() >= host::display::Width();
    switch (Config::SAFEAREA_TYPE_BOTTOM) {
        case Config::SAFEAREA_B_NONE:
            return false;
        case Config::SAFEAREA_B_PORTRAIT:
            return portrait;
        case Config::SAFEAREA_B_LANDSCAPE:
            return !portrait;
        default:
            return true;
    }
}

void SurfaceManagerBase::UpdateAutoSafeArea() {
    // The value holds until the next call, so a change of screen size or insets needs another one.
    safeArea_ = IsDrawAutoSafeArea() ? TarvexPlugin::GetSafeArea() : std::nullopt;
}

int SurfaceManagerBase::GetAutoSafeArea(int safeIndex) {
    if (!safeArea_) return 0;
    const std::array<int, 4> insets{safeArea_->Left, safeArea_->Top, safeArea_->Right, safeArea_->Bottom};
    // The mask wraps the index, so 7 means 3; a bottom inset of 34 gives 102.
    return insets[static_cast<std::size_t>(safeIndex & 3)] * 3;
}

}  // namespace tarvex
