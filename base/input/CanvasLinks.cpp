// Links to the player's browser, and views for developers.

#include "base/app/IApplication.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/bridge/AdMobPlugin.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/port/UiThread.h"
#include "base/text/Language.h"
#include "host/Display.h"
#include "host/Web.h"

#include <algorithm>
#include <utility>

namespace tarvex {
namespace {

constexpr std::u16string_view kStoreLink = u"market://details?id=";
constexpr std::u16string_view kStorePage = u"https://store.example/store/apps/details?id=";

// The first unit that fails this test, such as '&' or '#', ends the package name in
// ConvertStoreLink.
bool IsPackageUnit(char16_t c) {
    return (c >= u'a' && c <= u'z') || (c >= u'A' && c <= u'Z') || (c >= u'0' && c <= u'9') || c == u'.' ||
           c == u'_';
}

Text AddLanguage(const Text& url) {
    // The language goes before the fragment, since what follows '#' isn't part of the query. With
    // the code en, "page#top" becomes "page?_lh=en#top" and "page?a=1" becomes "page?a=1&_lh=en".
    const Text query = Concat(url.IndexOf(u'?') < 0 ? u"?" : u"&", u"_lh=", Language::GetLanguageCode());
    const int hash = url.LastIndexOf(u'#');
    return hash < 0 ? url + query : Concat(url.Substring(0, hash), query, url.Substring(hash));
}

/// Links of the phone's store become pages of the store.
Text ConvertStoreLink(const Text& url) {
    const int start = url.IndexOf(kStoreLink);
    if (start < 0) return url;
    // The link may stand anywhere in the text; whatever precedes it is dropped.
    const Text rest = url.Substring(start + static_cast<int>(kStoreLink.size()));
    // "a.b_c&x=1" yields "a.b_c". The language that OpenBrowser has added before goes the same
    // way, as it follows an '&'.
    const auto end = std::find_if_not(rest.begin(), rest.end(), IsPackageUnit);
    // Without a package name there is no page to show, so the text stays as it was.
    if (end == rest.begin()) return url;
    // %3D and %26 are '=' and '&' in encoded form. They keep the whole campaign text one value of
    // referrer instead of splitting it into parameters of the page. The PID directly follows "gm".
    return Concat(kStorePage, rest.Substring(0, static_cast<int>(end - rest.begin())),
                  u"&referrer=utm_source%3Dappli%26utm_medium%3Dhouse_ad%26utm_campaign%3Dgm", Config::PID);
}

}  // namespace

bool Canvas::OpenBrowser(const Text& url) {
    try {
        // The result comes out of the lambda, so the caller waits for it, and the references it
        // captures stay valid.
        return RunOnUiThread([&] {
            FormManagerBase::ProcessEvent(AppEventType::Browser, {url});
            // Noted before the attempt, so a browser that fails to open leaves its frame here too.
            lastOpenBrowserFrame_ = IApplication::TotalFrames();
            const Text page = ConvertStoreLink(AddLanguage(url));
            if (host::web::OpenInBrowser(page.ToUtf8())) return true;
            // Only the part before '?' is logged, which keeps the parameters out of the log.
            Log::Info(Concat(u"ブラウザの起動に失敗しました。", page.Split(u"?").front()));
            return false;
        });
    } catch (const std::exception& e) {
        // The converted page exists only inside the lambda, so this message names the address as
        // it was passed in.
        Log::Info(Concat(u"ブラウザの起動に失敗しました。", url.Split(u"?").front()), e);
        return false;
    }
}

Text Canvas::ImeOnBlock(const Text& text, int displayMode, int inputMode) {
    return TarvexPlugin::ImeOnBlock(text, displayMode, inputMode);
}

// --- The banner advert -------------------------------------------------------------------------------------

void Canvas::RemoveAdMobView() {
    // The pointer is cleared before the plugin is called, so a second call does nothing.
    if (std::exchange(admobView_, nullptr)) AdMobPlugin::RemoveAdMobView();
}

bool Canvas::UpdateAdMobView() {
    // While one change is under way no other is started; otherwise two calls could both find no
    // view and each create one.
    if (updateAdMobViewRun_ || !IApplication::GetReadyAd() || Config::ENGINE_EDITOR) return false;
    if (Config::ADMOB_ENABLE && admobView_) {
        // It has the size of the screen for which it was made.
        const Text height = TarvexPlugin::GetParam(u"ADMOB_SCREEN_HEIGHT");
        // An empty parameter says nothing about the size, so the view stays. After a removal
        // admobView_ is null, and the same call goes on to create a new view.
        if (!height.IsEmpty() && height != ToText(host::display::Height())) RemoveAdMobView();
    }
    // Nothing to do when the view exists just as the switch wants it.
    if (Config::ADMOB_ENABLE == static_cast<bool>(admobView_)) return false;
    updateAdMobViewRun_ = true;
    RunOnUiThread(
        [this] {
            // Clears the mark even if creating the view throws; else no later call could change
            // the banner.
            const Finally done([this] { updateAdMobViewRun_ = false; });
            if (Config::ADMOB_ENABLE) {
                admobView_ = AdMobPlugin::CreateAdMobView(
                    Config::AD_SIZE, AdMobPlugin::SelectAdUnitId(Config::AD_UNIT_ID), Config::AD_LOCATION);
            } else {
                RemoveAdMobView();
            }
        },
        false);
    // Says that a change was handed over, not that there is now a view.
    return true;
}

// --- For developers ----------------------------------------------------------------------------------------

void Canvas::DrawStringBG(Graphics& g, const Text& text, int x, int y, int fontSize, int textColor,
                          int bgColor, int anchor) {
    // The box needs its left edge, while DrawString applies the anchor itself. With x = 100, a
    // width of 40 and the right anchor the box runs from 60 to 100.
    const int width = g.StringWidth(text), left = (anchor & Graphics::ANCHOR_RIGHT) != 0 ? x - width : x;
    g.FillRect(static_cast<float>(left), static_cast<float>(y + 1), static_cast<float>(width),
               static_cast<float>(fontSize), bgColor);
    g.DrawString(text, static_cast<float>(x), static_cast<float>(y), anchor, textColor);
}

void Canvas::DrawDebugInfo(Graphics& g) {
    if (!Config::DEBUG) return;
    constexpr int kSize = 36, kBackground = Graphics::GetColorOfRGB(0, 0, 0, 128);
    g.PushFont(kSize);
    const Finally pop([&] { g.PopFont(); });
    const int right = GetWidth() - 8;
    DrawStringBG(g, Concat(u"Screen(", host::display::Width(), u",", host::display::Height(), u")"), right,
                 112, kSize, Graphics::WHITE, kBackground, Graphics::ANCHOR_RIGHT);
    // The names are looked up by the value of the type, so their order must follow the enum and no
    // type may lack an entry.
    const std::u16string_view type = CONTROLLER_TYPE_NAMES[static_cast<std::size_t>(ControllerType())];
    DrawStringBG(g, Text(type), right, 150, kSize, Graphics::WHITE, kBackground, Graphics::ANCHOR_RIGHT);
}

void Canvas::DrawDebugForm(Graphics& g) {
    IApplication* app = IApplication::GetCurrentApp();
    const FormManagerBase* forms = app ? app->GetFormManager() : nullptr;
    if (!Config::DEBUG || !forms) return;
    // 12 percent of the scale ratio: 200 gives a size of 24.
    const int size = ToInt(app->GetScaleRatio() * 12 / 100);
    g.PushFont(size);
    const Finally pop([&] { g.PopFont(); });
    // One line for each form, from the first down. At size 24 the third form has i = 2 and stands
    // at 112 + 2 * 26 = 164.
    for (int i = 0; i < forms->GetFormsNum(); ++i) {
        const FormBase& form = *forms->GetForm(i);
        DrawStringBG(g,
                     Concat(form.ToString(), u"    SoftKey(", form.GetLeftSoftLabel(), u",",
                            form.GetRightSoftLabel(), u")"),
                     8, 112 + i * (size + 2), size, Graphics::WHITE, Graphics::GetColorOfRGB(0, 0, 0, 128),
                     Graphics::ANCHOR_LEFT);
    }
}

}  // namespace tarvex
