/*
 * Works out how large the base viewport is drawn and changes the resolution of the screen. Ratios
 * are percentages, and sizes are either current pixels or, in GetWidth2 and GetHeight2, those at a
 * resolution of 100. A change is asynchronous: SetResolutionScaleRatio records it in change_ and
 * asks the display, and UpdateResolution must be called until the new size has arrived or the time
 * is up. Until then the old ratio stays in force.
 */
#include "base/app/ScreenScale.h"

#include "base/app/KeyRoom.h"
#include "base/bridge/DisplayMetrics.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/port/Config.h"
#include "base/port/Core.h"
#include "base/port/UiThread.h"
#include "host/Clock.h"
#include "host/Display.h"

#include <algorithm>
#include <cmath>

namespace tarvex {
namespace {

// Side of the square base viewport, in units.
constexpr int kBase = 240;
/// A screen that never takes the size asked for must not stay dark.
constexpr std::int64_t kChangeMs = 2000;

Size ScreenSize() {
    return {host::display::Width(), host::display::Height()};
}

/// The soft keys get room at both sides of the base viewport or below it, wherever it costs less. So in a
/// window that is nearly square everything is smaller than the viewport alone would let it be.
float ShareBesideKeys(float width, float height) {
    // The largest scale at which the viewport and the given key room both fit.
    const auto fit = [&](int keysBeside, int keysBelow) {
        return std::min(width / static_cast<float>(kBase + 2 * keysBeside),
                        height / static_cast<float>(kBase + keysBelow));
    };
    const float alone = fit(0, 0);
    // With 60 units beside and 120 below, a 480 x 480 window fits 480 / 360 = 1.33 instead of 2, a
    // share of 0.67. At 960 x 480 the keys fit beside at the full 2, so the share is 1. An empty
    // window also gives 1, which avoids dividing by zero.
    return alone > 0 ? std::max(fit(KeyRoom::beside, 0), fit(0, KeyRoom::below)) / alone : 1;
}

/// The pictures are made of pixels and look right where each of them takes a whole number of the screen's. In
/// a small window the letters need every pixel.
float WholePixels(float ratio) {
    constexpr float kLeast = 2, kRounding = 0.001f;
    // The small addition keeps a ratio such as 299.95 from falling to 200. 250 becomes 200, while
    // 150 is under the least and stays as it is.
    const float whole = std::floor(ratio / 100 + kRounding);
    return whole < kLeast ? ratio : 100 * whole;
}

}  // namespace

float ScreenScale::GetScaleRatio(bool forceAuto) const {
    const float resolution = resolutionScaleRatio_ / 100;  // as much is seen at any
    // NaN marks that no ratio is fixed. A fixed one is not rounded to whole pixels.
    if (!forceAuto && !std::isnan(fixedScaleRatio_)) return fixedScaleRatio_ * resolution;
    const float fitting = TarvexPlugin::GetScaleRatio(kBase, kBase) *
                          ShareBesideKeys(static_cast<float>(GetWidth()), static_cast<float>(GetHeight()));
    // Rounding is done in pixels of the full resolution: a fitting ratio of 125 at resolution 50
    // is 250 there, becomes 200, and returns as 100.
    return WholePixels(fitting / resolution) * resolution;
}

void ScreenScale::SetResolutionScaleRatio(float scaleRatio) {
    // Written as a negation so that NaN is refused too.
    if (!(scaleRatio > 0)) throw port::ArgumentOutOfRangeException(Concat(u"resolution ", scaleRatio));
    // During a change the comparison is with its target, so repeating the request doesn't restart
    // the waiting time.
    if (scaleRatio == (change_.pending ? change_.scaleRatio : resolutionScaleRatio_)) return;
    const auto scaled = [&](int pixels) {
        // Goes back to the size at 100 first: 540 pixels at 50 are 1080, and a new ratio of 75
        // makes 810. The result is at least one pixel.
        const float native = static_cast<float>(pixels * 100) / resolutionScaleRatio_;
        return std::max(ToInt(scaleRatio * native / 100 + 0.01f), 1);
    };
    const Size now = ScreenSize();
    // Must be filled before the display is asked, since UpdateResolution reads it right
    // afterwards.
    change_ = {true, {scaled(now.Width), scaled(now.Height)}, scaleRatio, 0, host::clock::MonotonicMs()};
    RunOnUiThread(
        [&] {
            host::display::SetResolution(change_.size.Width, change_.size.Height,
                                         host::display::FullScreen());
            UpdateResolution();
        },
        true);
}

void ScreenScale::UpdateResolution() {
    TarvexPlugin::UpdateAppSize();
    if (!change_.pending) return;
    const Size now = ScreenSize();
    const bool arrived = now.Width == change_.size.Width && now.Height == change_.size.Height;
    // Keeps waiting for the size; after kChangeMs whatever the screen has is accepted.
    if (!arrived && host::clock::MonotonicMs() - change_.since < kChangeMs) return;
    // If another size came, the ratio is corrected by the width: 50 was to give 540, but 1080 is
    // there, so it becomes 100.
    resolutionScaleRatio_ =
        arrived ? change_.scaleRatio
                : change_.scaleRatio * static_cast<float>(now.Width) / static_cast<float>(change_.size.Width);
    change_.pending = false;
    change_.wait = 10;
    DisplayMetrics::Update();
    TarvexPlugin::ResetResolution();
}

float ScreenScale::GetHalfResolutionScaleRatio() const {
    const int side = std::min(GetWidth2(), GetHeight2());
    if (side <= 0) return 100;
    // Half the shorter side in multiples of kBase, rounded up. For 1080 that is 225, then 3 units,
    // or 720 pixels, a ratio of 66.7. A side of 200 would need 120 and is capped at 100.
    const int units = (side * 100 / (2 * kBase) + 99) / 100;
    return std::min(static_cast<float>(units * kBase * 100) / static_cast<float>(side), 100.0f);
}

int ScreenScale::GetWidth() const {
    return TarvexPlugin::GetAppWidth();
}

int ScreenScale::GetHeight() const {
    return TarvexPlugin::GetAppHeight();
}

int ScreenScale::GetWidth2() const {
    // Undoes the resolution: 540 pixels at 50 give 1080. The 0.01 makes up for float results just
    // below a whole number.
    return ToInt(static_cast<float>(GetWidth() * 100) / resolutionScaleRatio_ + 0.01f);
}

int ScreenScale::GetHeight2() const {
    return ToInt(static_cast<float>(GetHeight() * 100) / resolutionScaleRatio_ + 0.01f);
}

bool ScreenScale::IsSide() const {
    if (Config::ENGINE_EDITOR) return true;
    const int orientation = GetOrientation();
    // The odd quarter turns are the sideways ones.
    return orientation == 1 || orientation == 3;
}

bool ScreenScale::IsTablet() const {
    return TarvexPlugin::IsTablet();
}

int ScreenScale::GetSystemBarHeight() const {
    return TarvexPlugin::GetSystemBarHeight();
}

int ScreenScale::GetOrientation() const {
    if (Config::APPLI_TYPE == Config::APPLITYPE_STEAM) return 1;
    // A negative orientation from the display counts as 0.
    return std::max(static_cast<int>(host::display::GetOrientation()), 0);
}

void ScreenScale::SetOrientation(int orientation) {
    // Accepts degrees or quarter turns: 270 and 3 both mean 3. Other values, such as -1 or 45,
    // switch to automatic.
    const int quarter =
        orientation == 90 || orientation == 180 || orientation == 270 ? orientation / 90 : orientation;
    autoOrientation_ = quarter < 0 || quarter > 3;
    host::display::SetOrientation(autoOrientation_ ? host::display::Orientation::Automatic
                                                   : static_cast<host::display::Orientation>(quarter));
}

}  // namespace tarvex
