#pragma once

#include "base/bridge/PluginBase.h"

/// Adverts of the phone: a banner over the game, and full-screen ones. Whoever asked for one holds it.
namespace tarvex::AdMobPlugin {

/// The identifier itself, or that of the player's language in a text such as "@ja one @en another".
Text SelectAdUnitId(const Text& ids);
/// Null without adverts. Size and location are codes of the advert service.
Ref<PlatformObject> CreateAdMobView(int size, const Text& adUnitId, int location);
/// Loads it and shows it.
inline void Start(const Ref<PlatformObject>& banner) {
    PluginBase::Call(banner, u"start");
}
inline bool IsStart(const Ref<PlatformObject>& banner) {
    return PluginBase::Call<bool>(banner, u"isStart");
}
inline bool IsLoad(const Ref<PlatformObject>& banner) {
    return PluginBase::Call<bool>(banner, u"isLoad");
}
/// There is only one to take from the screen; let go of its object then.
void RemoveAdMobView();
// Only other platforms need these.
inline void SetWeakOmit(bool /*omit*/) {}
inline void ResetAdMobView() {}

/// Null when it can't be loaded.
Ref<PlatformObject> LoadInterstitialAd(const Text& adUnitId);
/// -1 without one, 0 while it loads, 1 loaded, 2 shown, 3 closed, 10 failed.
inline int GetInterstitialAdState(const Ref<PlatformObject>& advert) {
    return PluginBase::Call<int>(advert, u"getState", {}, -1);
}
inline void ShowInterstitialAd(const Ref<PlatformObject>& advert) {
    PluginBase::Call(advert, u"show");
}

}  // namespace tarvex::AdMobPlugin
