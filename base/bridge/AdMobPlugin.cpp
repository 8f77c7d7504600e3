/*
 * Passes requests for adverts on to two classes of the Android side and picks the advert
 * identifier for the player's language. The objects that come back stand for a banner or a
 * full-screen advert, and the caller keeps them for later calls.
 */
#include "base/bridge/AdMobPlugin.h"

#include "base/bridge/TarvexPlugin.h"
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/text/Language.h"
#include "host/Display.h"

#include <algorithm>

namespace tarvex {
namespace {

constexpr std::u16string_view kBanner = u"tarvex.android.plugin.ad.AdMobView",
                              kFullScreen = u"tarvex.android.plugin.ad.Interstitial";

}  // namespace

// For "@ja one @en another" the split gives an empty entry, "ja one " and "en another"; an English
// player gets "another". Languages other than Japanese use "en".
Text AdMobPlugin::SelectAdUnitId(const Text& ids) {
    if (ids.IndexOf(u'@') < 0) return ids;
    const auto isBlank = [](char16_t c) { return c <= u' '; };
    const Text language = Language::Japanese() ? u"ja" : u"en";
    for (const Text& entry : ids.Split(u"@")) {
        // The length is tested before the third character is read, which must be a blank after the
        // language code.
        if (!entry.StartsWith(language) || entry.Length() < 3 || !isBlank(entry[2])) continue;
        const Text id = entry.Substring(3).Trim();
        return id.Substring(0, static_cast<int>(std::ranges::find_if(id, isBlank) - id.begin()));
    }
    // Marked entries without one for this language give an empty text, not the whole list.
    return u"";
}

Ref<PlatformObject> AdMobPlugin::CreateAdMobView(int size, const Text& adUnitId, int location) {
    Log::Info(Concat(u"AdMobPlugin CreateAdMobView(", adUnitId, u")"));
    if (!AndroidPlugin::GetInstance()) return nullptr;
    return RunOnUiThread([&] {
        // The canvas lays the banner out anew when the screen has another height.
        TarvexPlugin::SetParam(u"ADMOB_SCREEN_HEIGHT", ToText(host::display::Height()));
        return PluginBase::CallStatic<Ref<PlatformObject>>(kBanner, u"createAdMobView",
                                                           {size, adUnitId, Config::FULLSCREEN, location});
    });
}

void AdMobPlugin::RemoveAdMobView() {
    PluginBase::CallStatic(kBanner, u"removeAdMobView");
}

// A failed start is logged and turned into null, so callers test the result instead of catching.
Ref<PlatformObject> AdMobPlugin::LoadInterstitialAd(const Text& adUnitId) {
    try {
        return PluginBase::CallStatic<Ref<PlatformObject>>(kFullScreen, u"startInterstitialAd", {adUnitId});
    } catch (const std::exception& error) {
        Log::Info(u"startInterstitialAd", error);
        return nullptr;
    }
}

}  // namespace tarvex
