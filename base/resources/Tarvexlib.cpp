/*
 * Holds the library's package of images and sheets and draws windows, marks and a spinner from it.
 * Load fills the one shared package and Dispose empties it, and each drawing function looks up its
 * sheet anew. Where the sheet is missing, window parts become plain round rectangles and the
 * spinner a ring of dots, while other marks are left out. So drawing may be called before Load,
 * after a failed one and after Dispose.
 */
#include "base/resources/Tarvexlib.h"

#include "base/graphics/Graphics.h"
#include "base/port/Log.h"
#include "base/resources/Image.h"
#include "base/resources/ResourceManager.h"
#include "base/resources/Seb.h"
#include "host/Clock.h"

#include <cmath>
#include <memory>
#include <numbers>

namespace tarvex {
namespace {

std::unique_ptr<ResourceManager> package;

template <class T>
Ref<T> Find(const std::vector<Ref<T>>& list, int index) {
    // An index out of range, such as -1, gives null just like an empty entry.
    return index >= 0 && index < static_cast<int>(list.size()) ? list[static_cast<std::size_t>(index)]
                                                               : nullptr;
}

}  // namespace

// The pointer is only lent: the next Load or Dispose destroys what it points to.
ResourceManager* Tarvexlib::GetResource() noexcept {
    return package.get();
}

void Tarvexlib::Load() {
    package = nullptr;
    try {
        // Filled aside and moved into place at the end, so a failure halfway leaves no package
        // instead of an incomplete one.
        auto loaded = std::make_unique<ResourceManager>();
        loaded->LoadLibrary(u"tarvexlib");
        for (const Ref<Image>& image : loaded->img) {
            if (image) image->SetExpiration(true, 40);
        }
        package = std::move(loaded);
    } catch (const std::exception& e) {
        Log::Info(u"tarvexlib", e);
    }
}

void Tarvexlib::Dispose() {
    package = nullptr;
}

Ref<Image> Tarvexlib::GetImage(int index) {
    return package ? Find(package->img, index) : nullptr;
}

Ref<Seb> Tarvexlib::GetSeb(int index) {
    return package ? Find(package->seb, index) : nullptr;
}

// --- Windows ---------------------------------------------------------------------------------------------

void Tarvexlib::DrawWindow(Graphics& g, float x, float y, float width, float height) {
    if (const Ref<Seb> window = GetSeb(WINDOW)) {
        // An inner area of 200 x 50 at 100, 100 gets a box of 216 x 66 at 92, 92. The title bar
        // follows because it lies on top of the box.
        window->DrawRectLayer(g, x - 8, y - 8, width + 16, height + 16, 0, 0);
        window->DrawHorizontalLayer(g, x, y, width, 0, 9);
        return;
    }
    g.FillRoundRect(x - 8, y - 8, width + 16, height + 16, 6, Graphics::GetColorOfRGB(22, 94, 104));
    // Starts 5 outside the area where the first one starts 8 outside, so a rim 3 wide stays
    // visible.
    g.FillRoundRect(x - 5, y - 5, width + 10, height + 10, 4, Graphics::GetColorOfRGB(247, 236, 208));
    g.FillRoundRect(x, y, width, 21, 4, Graphics::GetColorOfRGB(28, 140, 136));
}

void Tarvexlib::DrawBar(Graphics& g, float x, float y, float width, Bar bar) {
    if (const Ref<Seb> window = GetSeb(WINDOW)) {
        // The value of Bar is the frame of the sheet, so the enum and the sheet must change
        // together.
        window->DrawHorizontalLayer(g, x, y, width, static_cast<int>(bar), 0);
        return;
    }
    const int color = bar == Bar::Normal     ? Graphics::GetColorOfRGB(229, 206, 160)
                      : bar == Bar::Selected ? Graphics::GetColorOfRGB(255, 248, 226)
                                             : Graphics::GetColorOfRGB(250, 214, 120);
    g.FillRoundRect(x, y, width, 16, 4, color);
}

void Tarvexlib::DrawBox(Graphics& g, const RectF& area, Box box) {
    if (const Ref<Seb> window = GetSeb(WINDOW)) {
        // Box holds frame numbers as well, 4 to 6.
        window->DrawRectLayer(g, area.X, area.Y, area.Width, area.Height, static_cast<int>(box), 0);
        return;
    }
    const int color = box == Box::Panel    ? Graphics::WHITE
                      : box == Box::Button ? Graphics::GetColorOfRGB(255, 206, 64)
                                           : Graphics::GetColorOfRGB(216, 158, 40);
    g.FillRoundRect(area.X, area.Y, area.Width, area.Height, 4, color);
}

// --- Marks -----------------------------------------------------------------------------------------------

void Tarvexlib::DrawSeb(Graphics& g, float x, float y, int seb) {
    // GetSeb is null without a package too, so this test also guards the use of package.
    if (GetSeb(seb)) package->DrawSeb(g, x, y, seb);
}

void Tarvexlib::DrawSeb(Graphics& g, float x, float y, int seb, int frame, int layer) {
    if (GetSeb(seb)) package->DrawSeb(g, x, y, seb, frame, layer);
}

void Tarvexlib::DrawConnectingAnim(Graphics& g, float x, float y, bool background) {
    if (background) DrawSeb(g, x, y, CONNECTING_BG);
    // A monotonic clock keeps the spinner from jumping when the system time is changed.
    DrawSpinner(g, x, y, 1, host::clock::MonotonicMs());
}

void Tarvexlib::DrawSpinner(Graphics& g, float x, float y, float scale, std::int64_t time) {
    constexpr int kSteps = 12, kDegrees = 360 / kSteps;
    // One turn takes 1200 ms: time 1350 gives 13 % 12 = 1, which is 30 degrees.
    const auto step = static_cast<int>(time / 100 % kSteps);
    if (GetSeb(CONNECTING_ANIM)) {
        g.PushMatrix(Matrix::Scale(scale, scale));
        g.PushMatrix(Matrix::Rotate(static_cast<float>(step * kDegrees)));
        // Takes both matrices off on leaving, even when drawing throws, or they would distort
        // whatever is drawn next.
        const Finally pop([&] {
            g.PopMatrix();
            g.PopMatrix();
        });
        DrawSeb(g, x, y, CONNECTING_ANIM);
        return;
    }
    // Dots in a circle, with a tail that fades.
    const float radius = 40 * scale, size = 14 * scale;
    // Dot 0 is the head, at the current step, and each further one lies 30 degrees behind it. The
    // opacity falls by 20 a dot, from 255 to 255 - 11 * 20 = 35. Taking off size / 2 centres a dot
    // on the circle.
    for (int i = 0; i < kSteps; ++i) {
        const float angle = static_cast<float>((step - i) * kDegrees) * std::numbers::pi_v<float> / 180;
        g.FillArc(x + radius * std::cos(angle) - size / 2, y + radius * std::sin(angle) - size / 2, size,
                  size, 0, 360, Graphics::GetColorOfRGB(255, 255, 255, 255 - i * 20));
    }
}

void Tarvexlib::DrawNewText(Graphics& g, float x, float y, int frame, float scale) {
    if (scale != 1) g.PushMatrix(Matrix::Scale(scale, scale));
    const Finally pop([&] {
        // Must test the same condition as the push above, so that pushes and pops stay in balance.
        if (scale != 1) g.PopMatrix();
    });
    // Callers may simply count up: frame 35 shows frame 3.
    DrawSeb(g, x, y, NEW_TEXT, frame % 16);
}

}  // namespace tarvex
