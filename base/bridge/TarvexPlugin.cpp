/*
 * Answers questions about the device, its display and its bars, from Android where there is one
 * and otherwise from the host or with a fixed value. What stays the same is collected into
 * DeviceFacts; sizes and the scale ratio are cached in screen, which belongs to the UI thread, so
 * the getters that read it go there first. Init replaces the facts and empties screen.
 * ResetResolution, ResetAppSize and UpdateAppSize keep the cached sizes in step with the display.
 * Pixel counts from Android go through Scaled to match the resolution that is drawn.
 */
#include "base/bridge/TarvexPlugin.h"

#include "base/app/IApplication.h"
#include "base/app/OnlineServices.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/bridge/AndroidJavaPlugin.h"
#include "base/input/FepPanel.h"
#include "base/port/Config.h"
#include "base/port/JSystem.h"
#include "base/port/Log.h"
#include "base/types/Size.h"
#include "host/Device.h"
#include "host/Display.h"

#include <algorithm>

namespace tarvex {
namespace {

constexpr std::u16string_view kConfig = u"tarvex.android.plugin.Config";

bool OnAndroid() {
    return AndroidPlugin::GetInstance() != nullptr;
}

/// Pixels of the display in those that are drawn.
int Scaled(int pixels) {
    // Without an app the ratio counts as 100 and the number stays; at a ratio of 50, 1080 becomes
    // 540.
    const IApplication* app = IApplication::GetCurrentApp();
    return ToInt(static_cast<float>(pixels) * (app ? app->GetResolutionScaleRatio() : 100) / 100 + 0.01f);
}

// --- What never changes

struct DeviceFacts {
    // The members are initialised in this order, and it matters: hasStatusBar reads sdk, and
    // statusBarPosition reads hasStatusBar. The last arguments are the answers without Android.
    int sdk = PluginBase::GetStatic<int>(u"android.os.Build$VERSION", u"SDK_INT", host::device::kSdk);
    Text release = PluginBase::GetStatic<Text>(u"android.os.Build$VERSION", u"RELEASE",
                                               Text::FromUtf8(host::device::kRelease));
    Text model =
        PluginBase::GetStatic<Text>(u"android.os.Build", u"MODEL", Text::FromUtf8(host::device::kModel));
    Text package =
        TarvexPlugin::Utility<Text>(u"getPackageName", {}, Text::FromUtf8(host::device::kPackageName));
    bool tablet = TarvexPlugin::Utility<bool>(u"isTablet", {}, host::device::kTablet);
    int systemBarHeight = Scaled(TarvexPlugin::Utility<int>(u"getSystemBarHeight"));
    // Later versions draw over it.
    bool hasStatusBar = OnAndroid() && sdk <= 25;
    int statusBarPosition = hasStatusBar ? TarvexPlugin::Utility<int>(u"getStatusBarPosition") : 0;
};

/// Asked for at the start, on the UI thread.
DeviceFacts& Device() {
    static DeviceFacts facts;
    return facts;
}

// --- What the resolution changes. UI thread.

struct Screen {
    // Size::Null marks a size that is not known yet and is asked for at the next use.
    Size size = Size::Null;  // without a text panel
    Size app = Size::Null;   // that of Android
    std::optional<int> statusBarHeight;
    struct {
        Size request = Size::Null, app;
        int frame = -1;
        float length = 1, ratio = 0;
    } scale;
} screen;

Size ScreenSize() {
    // While a panel covers the screen the last size is kept; otherwise the display is measured on
    // each call.
    if (!screen.size || !FepPanel::CoversScreen())
        screen.size = {host::display::Width(), host::display::Height()};
    return screen.size;
}

bool IsPortrait() {
    return ScreenSize().Width < ScreenSize().Height;
}

Size AppSize() {
    if (!OnAndroid()) return ScreenSize();
    if (!screen.app) {
        // Here the height comes from the display and is not scaled, while the width still comes
        // from Android.
        const bool wholeHeight = Config::BUILD_TYPE == Config::BUILDTYPE_SUGO && Device().sdk >= 26;
        screen.app = {
            Scaled(TarvexPlugin::Utility<int>(u"getAppWidth")),
            wholeHeight ? host::display::Height() : Scaled(TarvexPlugin::Utility<int>(u"getAppHeight"))};
    }
    return screen.app;
}

float FindScaleRatio(int width, int height) {
    if (OnAndroid()) {
        const int banner = Config::ADMOB_ENABLE ? OnlineServices::GetInstance().GetAdHeight() : 0;
        const auto ratio = TarvexPlugin::Utility<float>(u"getScaleRatio", {width, height, 0, -banner});
        const IApplication* app = IApplication::GetCurrentApp();
        return app ? ratio * app->GetResolutionScaleRatio() / 100 : ratio;
    }
    const Size size = AppSize();
    // A percentage at which the request fits both ways: 960 x 640 on 1920 x 1080 gives 200 and
    // 168.75, so 168.75. Sides below 1 count as 1 to avoid a division by zero.
    return std::min(static_cast<float>(size.Width * 100) / static_cast<float>(std::max(width, 1)),
                    static_cast<float>(size.Height * 100) / static_cast<float>(std::max(height, 1)));
}

}  // namespace

void TarvexPlugin::Init(int language, bool log) {
    PluginBase::CallStatic(kConfig, u"init", {language, log});
    SetParam(u"ENGINE_VERSION", Text::FromUtf8(host::device::kEngineVersion));
    port::JavaPlugin::SetInstance(OnAndroid() ? &AndroidJavaPlugin::GetInstance() : nullptr);
    screen = {};
    // The braces do not blank the record: they build a new one, whose initialisers ask Android
    // again.
    Device() = {};
}

void TarvexPlugin::Finish() {
    PluginBase::CallStatic(kConfig, u"finish");
}

void TarvexPlugin::LogAndroidOnly(const Text& text) {
    if (OnAndroid()) Log::Info(text);
}

// --- Device

int TarvexPlugin::GetSDK() {
    return Device().sdk;
}

Text TarvexPlugin::GetRelease() {
    return Device().release;
}

Text TarvexPlugin::GetReleaseNumber() {
    port::TextBuilder number;
    // Keeps digits and dots, so 8.1-beta gives 8.1; a release that has neither, such as Q, counts
    // as 7.0.
    for (const char16_t c : Device().release) {
        if ((c >= u'0' && c <= u'9') || c == u'.') number.Add(c);
    }
    return number.Length() > 0 ? number.Build() : Text(u"7.0");
}

int TarvexPlugin::GetEngineVarsion() {
    int number = 0;
    for (const char c : host::device::kEngineVersion) {
        if (c == '.') continue;
        // Dots are dropped and the first other character ends the number: 1.2.3f4 gives 123.
        if (c < '0' || c > '9') break;
        number = number * 10 + (c - '0');
    }
    return number;
}

Text TarvexPlugin::GetPackageName() {
    return Device().package;
}

Text TarvexPlugin::GetModel() {
    return Device().model;
}

bool TarvexPlugin::IsTablet() {
    return Device().tablet;
}

TarvexPlugin::BatteryInfo TarvexPlugin::GetBatteryInfo() {
    const host::device::Battery battery = host::device::GetBattery();
    // The fallback has the same order as the answer is read in, status first and level second.
    const auto info =
        Utility<std::vector<std::int64_t>>(u"getBatteryInfo", {}, {battery.status, battery.level});
    return {static_cast<int>(port::At(info, 0)), static_cast<int>(port::At(info, 1))};
}

void TarvexPlugin::Vibrator(std::span<const std::int64_t> pattern) {
    Utility(u"vibrator", {std::vector<std::int64_t>(pattern.begin(), pattern.end())});
}

bool TarvexPlugin::SupportsDepth24() {
    if (!OnAndroid()) return true;
    constexpr std::u16string_view kGl = u"android.opengl.GLES20";
    const auto extensions = PluginBase::CallStatic<Text>(kGl, u"glGetString",
                                                         {PluginBase::GetStatic<int>(kGl, u"GL_EXTENSIONS")});
    // The extensions come as one long text; a null one counts as no support.
    return extensions && extensions.ToLower().Contains(u"gl_oes_depth24");
}

bool TarvexPlugin::SetClockTime(std::int64_t time, int precision) {
    if (!OnAndroid()) return false;
    const auto note = [](std::u16string_view step) {
        LogAndroidOnly(Concat(u"[TarvexPlugin.SetClockTime] ", step));
    };
    note(u"1");
    RunOnUiThread([&] {
        note(u"[RunOnUiThread] 1-1");
        note(u"[RunOnUiThread] 1-2");
        Utility(u"setClockTime", {time, precision});
        note(u"[RunOnUiThread] 1-3");
    });
    note(u"2");
    // True tells that Android was asked, not that the clock has changed.
    return true;
}

std::int64_t TarvexPlugin::GetClockTime() {
    return Utility<std::int64_t>(u"getClockTime", {}, JSystem::CurrentTimeMillis());
}

std::int64_t TarvexPlugin::GetSerialNumberForUser() {
    if (!OnAndroid() || GetSDK() <= 16) return 0;  // older ones have one user
    return RunOnUiThread([] {
        using Object = Ref<PlatformObject>;
        // Call skips a null object, so a null along this chain ends in the result 0.
        const auto context = PluginBase::Call<Object>(AndroidPlugin::GetInstance()->CurrentActivity(),
                                                      u"getApplicationContext");
        const auto users = PluginBase::Call<Object>(
            context, u"getSystemService",
            {PluginBase::GetStatic<Text>(u"android.content.Context", u"USER_SERVICE")});
        return PluginBase::Call<std::int64_t>(
            users, u"getSerialNumberForUser",
            {PluginBase::CallStatic(u"android.os.Process", u"myUserHandle")});
    });
}

// --- Screen

int TarvexPlugin::GetWidth() {
    return RunOnUiThread([] { return ScreenSize().Width; });
}

int TarvexPlugin::GetHeight() {
    return RunOnUiThread([] { return ScreenSize().Height; });
}

int TarvexPlugin::GetAppWidth() {
    return RunOnUiThread([] { return AppSize().Width; });
}

int TarvexPlugin::GetAppHeight() {
    return RunOnUiThread([] { return AppSize().Height; });
}

void TarvexPlugin::UpdateAppSize() {
    Size& app = screen.app;
    // Turns the cached size instead of asking Android: 1080 x 2160 becomes 2160 x 1080 once the
    // display is wide. It does not switch threads, so call it on the UI thread.
    if (app && IsPortrait() != (app.Width < app.Height)) std::swap(app.Width, app.Height);
}

void TarvexPlugin::ResetAppSize() {
    RunOnUiThread([] {
        screen.app = Size::Null;
        // Asks again at once, unlike ResetResolution, which leaves that to the next use.
        AppSize();
    });
}

void TarvexPlugin::ResetResolution() {
    screen.app = Size::Null;
    screen.statusBarHeight.reset();
}

float TarvexPlugin::GetScaleRatio(int width, int height) {
    return RunOnUiThread([&] {
        auto& scale = screen.scale;
        const auto length = static_cast<float>(Config::LANDSCAPE_GAME ? height : width);
        // Under a text panel the last ratio is stretched, not measured: 200 found for a length of
        // 400 gives 150 for 300.
        if (FepPanel::CoversScreen() && scale.ratio > 0) return scale.ratio * (length / scale.length);
        const Size request(width, height), app = AppSize();
        const int frame = IApplication::TotalFrames();
        // The frame is part of the key: a request repeated within a frame reuses the ratio, and
        // the next frame measures it anew.
        if (request != scale.request || app != scale.app || frame != scale.frame)
            scale = {request, app, frame, length, FindScaleRatio(width, height)};
        return scale.ratio;
    });
}

Size TarvexPlugin::GetSteamScreenSize() {
    // A screen wider than 2.5 times its height is cut in width if the limit is on: 3000 x 1000
    // gives 2500 x 1000. One narrower than 4:3 loses height: 1000 x 1000 gives 1000 x 750, while
    // 1920 x 1080 stays.
    const int width = GetWidth(), height = GetHeight(), widest = height * 250 / 100;
    if (widest < width && IApplication::IsScreenLimit()) return {widest, height};
    return {width, width < height * 100 / 75 ? width * 75 / 100 : height};
}

int TarvexPlugin::GetSystemBarHeight() {
    return Device().systemBarHeight;
}

int TarvexPlugin::GetStatusBarHeight() {
    if (!Device().hasStatusBar) return 0;
    return RunOnUiThread([] {
        auto& height = screen.statusBarHeight;
        // An optional, so that a height of 0 is remembered too and not asked for again.
        if (!height) height = std::max(Scaled(Utility<int>(u"getStatusBarHeight")), 0);
        return *height;
    });
}

int TarvexPlugin::GetStatusBarPosition() {
    return Device().statusBarPosition;
}

bool TarvexPlugin::IsFullscreen() {
    return RunOnUiThread([] { return host::display::FullScreen(); });
}

void TarvexPlugin::Fullscreen(bool enable) {
    // With this setting on, requests to change the mode are ignored.
    if (Config::FULLSCREEN) return;
    RunOnUiThread([=] {
        host::display::SetFullScreen(enable);
        Utility(u"fullscreen", {enable});
    });
}

bool TarvexPlugin::IsBezelless() {
    if (Device().model == u"CPH1851") return true;
    if (!Config::ENGINE_EDITOR) return false;
    constexpr int kImitatedPixels = 2436 * 1125;
    return RunOnUiThread([] {
        const FormManagerBase* forms = FormManagerBase::GetInstance();
        // Comparing the product accepts both orientations of 2436 x 1125.
        return ScreenSize().Width * ScreenSize().Height == kImitatedPixels &&
               !(forms && forms->IsCapturing());
    });
}

std::optional<Padding> TarvexPlugin::GetSafeArea(bool /*asymmetrical*/) {
    if (!IsBezelless()) return std::nullopt;
    // A square screen takes the second set, as IsPortrait wants the height to be greater;
    // GetSensorHousing treats it as upright.
    return RunOnUiThread([] { return IsPortrait() ? Padding(0, 44, 0, 34) : Padding(44, 0, 44, 21); });
}

Alignment TarvexPlugin::GetSensorHousing() {
    if (!IsBezelless()) return Alignment::None;
    return RunOnUiThread([] {
        if (ScreenSize().Height >= ScreenSize().Width) return Alignment::Top;
        if (Config::ENGINE_EDITOR) return sensorHousingAlignment_;
        return host::display::GetOrientation() == host::display::Orientation::LandscapeLeft
                   ? Alignment::Left
                   : Alignment::Right;
    });
}

}  // namespace tarvex
