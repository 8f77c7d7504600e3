/*
 * Opens web pages in a custom tab of the player's browser. Create prepares the tab, LoadUrl
 * launches it and Dispose lets go of it, with the shared references touched on the UI thread
 * alone. Without a prepared tab LoadUrl does nothing.
 */
#include "base/bridge/WebBoxPlugin.h"

namespace tarvex {
namespace {

using Object = Ref<PlatformObject>;

Object activity, tab;  // UI thread

}  // namespace

bool WebBoxPlugin::Create() {
    AndroidPlugin* android = AndroidPlugin::GetInstance();
    if (!android) return false;
    // The lambda refers to locals of Create, so it must have run before RunOnUiThread returns.
    RunOnUiThread([&] {
        activity = android->CurrentActivity();
        const Object builder = android->New(u"android.support.customtabs.CustomTabsIntent$Builder", {});
        builder->Call(u"setShowTitle", {false});
        tab = PluginBase::Call<Object>(builder, u"build");
        const auto browser = android->CallStatic(u"org.chromium.customtabsclient.shared.CustomTabsHelper",
                                                 u"getPackageNameToUse", {activity});
        // Ties the finished intent to the browser found above.
        PluginBase::Get<Object>(tab, u"intent")->Call(u"setPackage", {browser});
    });
    return true;
}

void WebBoxPlugin::LoadUrl(const Text& url) {
    RunOnUiThread([&] {
        if (!tab) return;
        tab->Call(u"launchUrl", {activity, PluginBase::CallStatic(u"android.net.Uri", u"parse", {url})});
    });
}

void WebBoxPlugin::Dispose() {
    RunOnUiThread([] { activity = tab = nullptr; });
}

}  // namespace tarvex
