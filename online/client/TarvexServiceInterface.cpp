/*
 * Carries the settings of the services from named fields into the static variables that the rest
 * of the program reads. The constructor ties each name to a field and to a setter for its target.
 * Init then works on the fields together, because some hosts stand in for others, and decides
 * whether the game is offline. The object itself can be short-lived, since the results stay in the
 * statics.
 */
#include "online/client/TarvexServiceInterface.h"

#include "base/app/ActionReplay.h"
#include "base/port/Config.h"
#include "base/port/strings/Encoding.h"
#include "base/port/strings/StringUtil.h"
#include "online/http/AnalyticsTracker.h"
#include "online/http/Servers.h"

namespace tarvex::framework {
namespace {

/// With its scheme and without a "/" at its end.
Text AsBaseAddress(const Text& host) {
    if (host.IsEmpty()) return u"";
    const Text url = host.Contains(u"://") ? host : u"https://" + host;
    return Http::GetHttpsUrl(url.Substring(0, url.Length() - url.EndsWith(u"/")));
}

void SetKey(Bytes& key, const Text& base64) {
    // Text that does not decode, or decodes to nothing, leaves the key as it was.
    if (const std::optional<Bytes> bytes = Base64::Decode(base64); bytes && !bytes->empty()) key = *bytes;
}

void SetMovedHosts(const Text& list) {
    Servers::HTTP_TO_HTTPS.clear();
    for (const Text& pair : StringUtil::Split(list, u",")) {
        const std::vector<Text> hosts = StringUtil::Split(pair, u">", true);
        // An entry that does not split into exactly two hosts is skipped. The list replaces the
        // former one.
        if (hosts.size() == 2) Servers::HTTP_TO_HTTPS.emplace_back(hosts[0], hosts[1]);
    }
}

}  // namespace

// These four begin with what Servers already holds, so their defaults are not repeated here.
TarvexServiceInterface::TarvexServiceInterface()
    : InterfaceBase(u"TarvexServiceInterface"),
      queryKey(Base64::Encode(Servers::QueryKey)),
      textKey(Base64::Encode(Servers::TextKey)),
      supportSegment(Servers::SupportSegment),
      postMark(Servers::PostMark) {
    // The setter keeps a reference to its target, which must therefore outlive this object. Enums
    // are stored as their number.
    const auto route = [this]<class Field>(Text name, Field& field, auto& target) {
        Add<Field>(std::move(name), field, [&target](const Field& value) {
            if constexpr (std::is_enum_v<Field>)
                target = static_cast<int>(value);
            else
                target = value;
        });
    };
    route(u"offlineMode", offlineMode, TarvexBase::offlineMode_);
    route(u"isUpdateAppList", isUpdateAppList, TarvexBase::IsUpdateAppList);
    route(u"isUpdateLineup", isUpdateLineup, TarvexBase::IsUpdateLineup);
    route(u"developHost", developHost, TfTarvexService::DefaultDevHost);
    route(u"publicHost", publicHost, TfTarvexService::DefaultPubHost);
    route(u"networkLevel", networkLevel, TfTarvexService::DefaultNetworkLevel);
    route(u"autoConnect", autoConnect, TfTarvexService::DefaultAutoConnect);
    route(u"admobLocation", admobLocation, Config::AD_LOCATION);
    route(u"admobOn", admobOn, Config::ADMOB_ENABLE);
    route(u"admobUnitId", admobUnitId, Config::AD_UNIT_ID);
    route(u"analyticsId", analyticsId, AnalyticsTracker::PropertyId);
    route(u"serviceHost", serviceHost, Servers::Base);
    route(u"analyticsHost", analyticsHost, Servers::Analytics);
    route(u"supportSegment", supportSegment, Servers::SupportSegment);
    route(u"postMark", postMark, Servers::PostMark);
    Add<Text>(u"movedHosts", movedHosts, SetMovedHosts);
    Add<Text>(u"queryKey", queryKey, [](const Text& key) { SetKey(Servers::QueryKey, key); });
    Add<Text>(u"textKey", textKey, [](const Text& key) { SetKey(Servers::TextKey, key); });
}

void TarvexServiceInterface::Init() {
    InterfaceBase::Init();
    if (developHost.IsEmpty()) TfTarvexService::DefaultDevHost = publicHost;
    Servers::Analytics = AsBaseAddress(analyticsHost);
    // Without a publicHost a serviceHost is ignored, and the base is empty.
    Servers::Base = AsBaseAddress(publicHost.IsEmpty() || serviceHost.IsEmpty() ? publicHost : serviceHost);
    if (Servers::Exist()) {
        Config::SERVER = Servers::Base;
    } else {
        // This is the base's setter; the one of this class changes the flag alone.
        TarvexBase::SetOfflineMode(true);
        TfTarvexService::DefaultAutoConnect = false;
    }
    Config::Init(ActionReplay::Mode() != ActionReplay::Modes::None);
}

}  // namespace tarvex::framework
