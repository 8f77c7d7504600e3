#pragma once

#include "base/bridge/PluginBase.h"

/// Web pages over the game on Android: in a tab of the player's browser.
namespace tarvex::WebBoxPlugin {

/// False without such tabs.
bool Create();
void LoadUrl(const Text& url);
void Dispose();
// A tab is the browser's own matter.
inline void SetViewRect(int /*x*/, int /*y*/, int /*width*/, int /*height*/) {}
inline void SetVisible(bool /*visible*/) {}
constexpr bool Visible() {
    return true;
}
inline void SetJavaScriptEnabled(bool /*enabled*/) {}
inline void OpenAuthWebView(const Text& /*url*/) {}

}  // namespace tarvex::WebBoxPlugin

/// The older way: a view of its own.
namespace tarvex::WebBoxPluginOld {

inline constexpr std::u16string_view kWebBox = u"plugin.WebBox";

inline bool Create() {
    if (!AndroidPlugin::GetInstance()) return false;
    PluginBase::CallStatic(kWebBox, u"create");
    return true;
}
/// Pixels.
inline void SetViewRect(int x, int y, int width, int height) {
    PluginBase::CallStatic(kWebBox, u"setViewRect", {x, y, width, height});
}
inline void LoadUrl(const Text& url) {
    PluginBase::CallStatic(kWebBox, u"loadUrl", {url});
}
inline void SetVisible(bool visible) {
    PluginBase::CallStatic(kWebBox, u"setVisible", {visible});
}
inline bool Visible() {
    return PluginBase::CallStatic<bool>(kWebBox, u"visible");
}
inline void Dispose() {
    PluginBase::CallStatic(kWebBox, u"dispose");
}
using WebBoxPlugin::OpenAuthWebView;
using WebBoxPlugin::SetJavaScriptEnabled;

}  // namespace tarvex::WebBoxPluginOld
