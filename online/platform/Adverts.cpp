/*
 * Runs the banner and the full-screen advert through AdMobPlugin, and draws the notices that
 * precede the latter. For a full-screen advert the order is SetAdUnitId, Load, Show. Show blocks
 * its thread until the advert is over and only sets flags and a start time; DrawLoading reads
 * these, so it must be called from elsewhere meanwhile for a notice to appear.
 */
#include "online/platform/Adverts.h"

#include "base/app/IApplication.h"
#include "base/bridge/AdMobPlugin.h"
#include "base/bridge/DisplayMetrics.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/input/SurfaceBase.h"
#include "base/input/SurfaceManagerBase.h"
#include "base/port/Config.h"
#include "base/port/JThread.h"
#include "base/port/strings/JString.h"
#include "base/text/Language.h"
#include "host/Clock.h"
#include "host/Display.h"
#include "online/http/Wire.h"

namespace tarvex {
namespace {

// Asked of the canvas at each use and not stored, since Dispose has the canvas remove the view.
const Ref<PlatformObject>& Banner() {
    return Canvas::GetInstance().GetAdMobView();
}

// The scale is a percentage: at 200, 720 pixels are 360 units.
float InUnits(const Graphics& g, int pixels) {
    return static_cast<float>(pixels) * 100 / g.GetScale();
}

void DrawNotice(Graphics& g, const RectF& box, const RectF& outline, const Text& text, const PointF& at) {
    g.SetColor(0, 0, 0, 128);
    g.FillRect(box.X, box.Y, box.Width, box.Height);
    g.SetColor(255, 255, 255);
    g.DrawRect2(outline.X, outline.Y, outline.Width, outline.Height);
    g.DrawString(text, at.X, at.Y);
}

void DrawCountDown(Graphics& g, std::int64_t seconds) {
    const Text text = Language::LT(u"広告まで <0>秒", seconds);
    int bottom = host::display::Height();
    const SurfaceManagerBase* surfaces = Canvas::GetInstance().GetSurfaceManager();
    if (surfaces && surfaces->GetSurfaceList().Size() > 0) {
        const SurfaceBase& first = *surfaces->GetSurfaceList().ElementAt(0);
        // The countdown sits at the lower edge of the first surface; without one, at that of the
        // display.
        bottom = first.GetY() + first.GetHeight();
    }
    const auto width = static_cast<float>(g.StringWidth(text) + 20);
    // The box reaches 10 units past the right edge. On 360 units with a text of 80, it is 100 wide
    // and runs from 270 to 370, while the text from 275 to 355 stays visible. It is 17 high with 5
    // left free below.
    const RectF box(InUnits(g, host::display::Width()) - width + 10, InUnits(g, bottom) - 17 - 5, width,
                    17.f);
    DrawNotice(g, box, box, text, {box.X + 5, box.Y + 4});
}

void DrawLoadingNotice(Graphics& g) {
    const Text base = Language::LT(u"広告読み込み中"), dots = u"...";
    // Measured with all three dots, so that box and text stay in place while the dots change.
    const int width = g.StringWidth(base + dots), height = g.GetFont().GetHeight();
    const float x = InUnits(g, host::display::Width()) / 2 - static_cast<float>(width / 2);
    const float y = InUnits(g, host::display::Height()) / 2 - static_cast<float>(height / 2);
    const auto around = [&](float side, float top) {
        return RectF(x - side, y - top, static_cast<float>(width) + 2 * side,
                     static_cast<float>(height) + 2 * top);
    };
    // One more dot every 200 ms, from none to three, then again from none: at 500 ms there are
    // two.
    const auto count = static_cast<int>(host::clock::MonotonicMs() / 200 % 4);
    DrawNotice(g, around(12, 2), around(13, 3), base + dots.Substring(0, count), {x, y});
}

}  // namespace

void AdMobView::Start() {
    AdMobPlugin::Start(Banner());
}

bool AdMobView::IsStart() {
    return AdMobPlugin::IsStart(Banner());
}

bool AdMobView::IsLoad() {
    return AdMobPlugin::IsLoad(Banner());
}

void AdMobView::Dispose() {
    Canvas::GetInstance().RemoveAdMobView();
}

int AdMobView::GetAdHeight() {
    // A smart banner is asked for its height each time, and is 0 without a view. For other sizes
    // it is worked out once, -1 meaning not yet: density 2 gives 100 pixels, with or without a
    // view.
    if (Config::AD_SIZE == AdSize::SMART_BANNER)
        adHeight_ = Banner() ? PluginBase::Call<int>(Banner(), u"getAdHeight") : 0;
    else if (adHeight_ == -1)
        adHeight_ = ToInt(DisplayMetrics::Density * 50);
    const float ratio = Checked(IApplication::GetCurrentApp()).GetResolutionScaleRatio();
    // The 0.01 lifts a product that rounding has left just under a whole number, such as 99.995,
    // past it before the conversion.
    return ToInt(ratio * static_cast<float>(adHeight_) / 100 + 0.01f);
}

void AdMobView::SetAdmobPosition(int pos) {
    TarvexPlugin::PutPreference(u"ADMOB_POSITION", StringEx::GetBytes(ToText(pos)));
    Dispose();
}

void InterstitialAd::SetAdUnitId(const Text& adUnitId) {
    adUnitId_ = AdMobPlugin::SelectAdUnitId(adUnitId);
}

bool InterstitialAd::Load() {
    if (!adUnitId_) throw port::ArgumentException(u"広告IDが未設定");
    object_ = AdMobPlugin::LoadInterstitialAd(adUnitId_);
    // True means that there is an object to ask, not that the advert has arrived; GetState tells
    // that.
    return object_ != nullptr;
}

InterstitialAd::State InterstitialAd::GetState() const {
    return object_ ? State(AdMobPlugin::GetInterstitialAdState(object_)) : State::None;
}

bool InterstitialAd::IsLoaded() const {
    const State state = GetState();
    // An advert on display counts as loaded too.
    return state == State::Loaded || state == State::Show;
}

void InterstitialAd::Show() {
    if (!object_) return;
    // Clears both flags however Show is left, also by an exception, so that no notice stays on the
    // screen.
    const Finally end([] { showLoading_ = showCountDown_ = false; });
    const std::int64_t start = host::clock::MonotonicMs();
    // Ends as soon as the state is no longer Load, whatever it has become, or after 20 seconds.
    while (GetState() == State::Load && host::clock::MonotonicMs() - start <= 20'000) {
        showLoading_ = true;
        JThread::Sleep(10);
    }
    showLoading_ = false;
    if (isEnabledCountDown_) {
        // Set before the flag, so that a drawing that sees the flag doesn't count from an earlier
        // start.
        showCountBegin_ = host::clock::MonotonicMs();
        showCountDown_ = true;
        JThread::Sleep(COUNTDOWN_MILISECOND);
        showCountDown_ = false;
    }
    AdMobPlugin::ShowInterstitialAd(object_);
    while (GetState() == State::Show)
        JThread::Sleep(10);
    Dispose();
}

void InterstitialAd::DrawLoading(Graphics& g) {
    // The countdown goes before the loading notice and chooses the font below as well.
    const bool counts = isEnabledCountDown_ && showCountDown_;
    if (!counts && !showLoading_) return;
    // Read before the scale is changed, so that the caller's own can be put back after drawing.
    const float scale = g.GetScale();
    g.Scale(Checked(IApplication::GetCurrentApp()).GetScaleRatio());
    g.PushFont(counts ? 9 : 10);
    const Finally restore([&] {
        g.PopFont();
        g.Scale(scale);
    });
    Wire::Try(u"advert", [&] {
        if (!counts) return DrawLoadingNotice(g);
        const std::int64_t left = showCountBegin_ + COUNTDOWN_MILISECOND - host::clock::MonotonicMs();
        // Whole seconds, rounded down: 2700 ms left shows 2, and the last second shows 0. The
        // lower limit covers a frame drawn after the time is up but before Show clears the flag.
        DrawCountDown(g, std::max<std::int64_t>(left / 1000, 0));
    });
}

}  // namespace tarvex
