/*
 * Measures the display and keeps its size in static members for later readers. Width and height
 * are measured at the first question and then stay until Update runs or a setter replaces them. On
 * Android the sizes are scaled by the application's resolution ratio, whereas the host's are taken
 * as they are and the densities keep their defaults.
 */
#include "base/bridge/DisplayMetrics.h"

#include "base/app/IApplication.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/input/Canvas.h"
#include "base/port/strings/JNumber.h"
#include "host/Display.h"

namespace tarvex {
namespace {

using Object = Ref<PlatformObject>;

// At a ratio of 50, 1080 pixels become 540. The added 0.01 keeps a product that float rounding
// left just under a whole number from losing a pixel. Without an application the ratio is 100.
int Scaled(const Object& from, std::u16string_view field) {
    const IApplication* app = IApplication::GetCurrentApp();
    return ToInt(static_cast<float>(PluginBase::Get<int>(from, field)) *
                     (app ? app->GetResolutionScaleRatio() : 100) / 100 +
                 0.01f);
}

/// Android 4.4 and later.
bool HasRealSize() {
    const std::vector<Text> parts = TarvexPlugin::GetReleaseNumber().Split(u".");
    const auto part = [&](std::size_t i) { return i < parts.size() ? Parse<std::int32_t>(parts[i]) : 0; };
    // "4.4.2" gives 442 and "10" gives 1000, which pass; "4.3.1" gives 431, which doesn't. Missing
    // parts count as 0.
    return part(0) * 100 + part(1) * 10 + part(2) >= 440;
}

}  // namespace

int DisplayMetrics::WidthPixels() {
    if (width_ < 0) Update();
    return width_;
}

int DisplayMetrics::HeightPixels() {
    if (height_ < 0) Update();
    return height_;
}

void DisplayMetrics::Update() {
    AndroidPlugin* android = AndroidPlugin::GetInstance();
    if (!android) {
        width_ = host::display::Width();
        height_ = host::display::Height();
        return;
    }
    const auto windows = PluginBase::Call<Object>(android->CurrentActivity(), u"getWindowManager");
    const auto display = PluginBase::Call<Object>(windows, u"getDefaultDisplay");
    const Object metrics = android->New(u"android.util.DisplayMetrics", {});
    // Android fills the object that it is given, so this call must come before the fields are
    // read. The same holds for getRealSize below.
    PluginBase::Call(display, u"getMetrics", {metrics});
    Density = PluginBase::Get<float>(metrics, u"density");
    ScaledDensity = PluginBase::Get<float>(metrics, u"scaledDensity");
    DensityDPI = PluginBase::Get<int>(metrics, u"densityDpi");
    XDPI = PluginBase::Get<float>(metrics, u"xdpi");
    YDPI = PluginBase::Get<float>(metrics, u"ydpi");
    if (Canvas::GetInstance().IsFullscreen() && HasRealSize()) {
        // The metrics leave out the bar that a full screen covers.
        const Object size = android->New(u"android.graphics.Point", {});
        PluginBase::Call(display, u"getRealSize", {size});
        width_ = Scaled(size, u"x");
        height_ = Scaled(size, u"y");
    } else {
        width_ = Scaled(metrics, u"widthPixels");
        height_ = Scaled(metrics, u"heightPixels");
    }
}

}  // namespace tarvex
