#include "base/input/developer/PaintMode.h"

#include "base/app/IApplication.h"
#include "base/graphics/Graphics.h"
#include "base/input/KInput.h"
#include "base/input/SurfaceBase.h"
#include "host/Display.h"

#include <algorithm>

namespace tarvex {
namespace {

float ToUnits(const SurfaceBase& surface, auto pixels) {
    return static_cast<float>(pixels) * 100 / surface.GetScaleRatio();
}

PointF MouseOn(const SurfaceBase& surface) {
    const host::input::Position mouse = host::input::Mouse();
    return {ToUnits(surface, mouse.x - static_cast<float>(surface.GetX())),
            ToUnits(surface, static_cast<float>(host::display::Height() - surface.GetY()) - mouse.y)};
}

std::array<PointF, 4> CornersOf(const RectF& r) {
    return {{{r.X, r.Y}, {r.X + r.Width, r.Y}, {r.X + r.Width, r.Y + r.Height}, {r.X, r.Y + r.Height}}};
}

void DrawLabel(Graphics& g, const Text& text, float x, float y) {
    g.FillRect(x - 0.5f, y - 0.5f, g.StringWidthF(text) + 1, static_cast<float>(g.GetFont().GetHeight() + 1),
               Graphics::GetColorOfRGB(0, 0, 0, 150));
    g.DrawString(text, x, y, Graphics::ANCHOR_LEFT | Graphics::ANCHOR_TOP, Graphics::WHITE);
}

void DrawMeasures(Graphics& g, const Rect& rect, float bottom) {
    g.PushFont(6);
    const Finally pop([&] { g.PopFont(); });
    const auto line = static_cast<float>(g.GetFont().GetHeight());
    const RectF r(rect);
    const Text size = Concat(rect.Width, u"x", rect.Height);
    DrawLabel(g, Concat(rect.X, u",", rect.Y), r.X, std::max(r.Y - line - 1, 0.0f));
    DrawLabel(g, size, r.X + r.Width - g.StringWidthF(size), std::min(r.Y + r.Height + 1, bottom - line));
}

}  // namespace

bool PaintMode::HasMouse() {
    namespace key = host::input::key;
    return (KInput::GetKey(key::LeftShift) || KInput::GetKey(key::RightShift)) &&
           IApplication::IsPaintModeEnable();
}

Rect PaintMode::GetPaintRect(const Corners& corners) {
    const auto [left, right] = std::minmax({ToInt(corners[0].X + 0.1f), ToInt(corners[1].X + 0.1f)});
    const auto [top, bottom] = std::minmax({ToInt(corners[0].Y + 0.1f), ToInt(corners[1].Y + 0.1f)});
    return {left, top, right - left, bottom - top};
}

std::array<PointF, 4> PaintMode::GetPaintHandlePoint(const Corners& corners) {
    const RectF r(GetPaintRect(corners));
    return CornersOf({r.X - 1, r.Y - 1, r.Width + 1, r.Height + 1});
}

std::optional<PaintMode::Handle> PaintMode::GetSelectPaintPoint(const PointF& at) const {
    std::optional<Handle> nearest;
    float best = 6 * 6;
    for (std::size_t rect = 0; rect < rects_.size(); ++rect) {
        const std::array<PointF, 4> handles = GetPaintHandlePoint(rects_[rect]);
        for (std::size_t corner = 0; corner < handles.size(); ++corner) {
            const float dx = handles[corner].X - at.X, dy = handles[corner].Y - at.Y;
            if (dx * dx + dy * dy > best) continue;
            best = dx * dx + dy * dy;
            nearest = {rect, corner};
        }
    }
    return nearest;
}

void PaintMode::Grab(const Handle& handle) {
    const std::array<PointF, 4> corners = CornersOf(RectF(GetPaintRect(rects_[handle.rect])));
    rects_[handle.rect] = {corners[(handle.corner + 2) % 4], corners[handle.corner]};
    current_ = handle.rect;
}

void PaintMode::Update(const SurfaceBase& surface) {
    if (!HasMouse()) return current_.reset();
    const PointF mouse = MouseOn(surface);
    const PointF inside(std::max(std::min(mouse.X, ToUnits(surface, surface.GetWidth())), 0.0f),
                        std::max(std::min(mouse.Y, ToUnits(surface, surface.GetHeight())), 0.0f));
    if (host::input::IsMousePressed(0)) {
        if (const std::optional<Handle> handle = GetSelectPaintPoint(mouse)) return Grab(*handle);
        current_ = rects_.size();
        rects_.push_back({inside, inside});
    } else if (host::input::IsMousePressed(1) && !rects_.empty()) {
        rects_.erase(rects_.begin() + static_cast<std::ptrdiff_t>(current_.value_or(rects_.size() - 1)));
        current_.reset();
    } else if (host::input::IsMouseHeld(0) && current_) {
        rects_[*current_][1] = inside;
    } else {
        current_.reset();
    }
}

void PaintMode::Draw(Graphics& g, const SurfaceBase& surface) const {
    const std::optional<Handle> pointed = current_ ? std::nullopt : GetSelectPaintPoint(MouseOn(surface));
    for (std::size_t i = 0; i < rects_.size(); ++i) {
        const Rect rect = GetPaintRect(rects_[i]);
        const RectF r(rect);
        g.DrawRect2(r.X - 1, r.Y - 1, r.Width + 2, r.Height + 2, Graphics::GetColorOfRGB(255, 0, 0));
        const std::array<PointF, 4> handles = GetPaintHandlePoint(rects_[i]);
        for (std::size_t corner = 0; i != current_ && HasMouse() && corner < handles.size(); ++corner) {
            const int color =
                pointed == Handle{i, corner} ? Graphics::WHITE : Graphics::GetColorOfRGB(255, 150, 255);
            g.FillRect(handles[corner].X - 0.5f, handles[corner].Y - 0.5f, 2, 2, color);
        }
        DrawMeasures(g, rect, ToUnits(surface, surface.GetHeight()));
    }
}

}  // namespace tarvex
