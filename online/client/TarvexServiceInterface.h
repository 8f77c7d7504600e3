#pragma once

#include "base/app/InterfaceBase.h"
#include "online/client/TfTarvexService.h"

namespace tarvex::framework {

/// The settings of the services, which content/services.txt gives. Without a publicHost there are none: the
/// game is offline and starts without their steps.
class TarvexServiceInterface : public InterfaceBase {
  public:
    enum class NetworkLevels { Low, Middle, High };
    enum class AdmobLocations { Top, Bottom };

    TarvexServiceInterface();

    static TfTarvexService& TS() { return TfTarvexService::GetInstance(); }
    static bool OfflineMode() { return TarvexBase::offlineMode_; }
    /// Leaves the two updates as they are.
    static void SetOfflineMode(bool offline) { TarvexBase::offlineMode_ = offline; }

    bool offlineMode = false;
    Text developHost = u"";  // empty: the public one
    Text publicHost = u"";
    NetworkLevels networkLevel = NetworkLevels::High;
    bool autoConnect = true, isUpdateAppList = true, isUpdateLineup = true;
    bool admobOn = false;
    Text admobUnitId = u"";
    AdmobLocations admobLocation = AdmobLocations::Top;
    Text analyticsId = u"";

    Text serviceHost = u"";  // of all but the game's own scripts; empty: the public one
    Text analyticsHost = u"";
    Text movedHosts = u"";  // "old>new,old>new"
    Text queryKey, textKey, supportSegment;
    int postMark;

  protected:
    void Init() override;
};

}  // namespace tarvex::framework
