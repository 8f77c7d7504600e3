#pragma once

#include "base/port/Core.h"

#include <array>
#include <vector>

/// Counts page views at an outside service. Hits wait in a queue that outlives the run, and a worker sends
/// them in order. Unless Servers::Analytics names such a service, nothing is noted or sent.
namespace tarvex::AnalyticsTracker {

enum class HitType { PageView, ScreenView, Event, Transaction, Item, Social, Exception, Timing };
inline constexpr std::array<Text, 8> HIT_TYPES{u"pageview", u"screenview", u"event",     u"transaction",
                                               u"item",     u"social",     u"exception", u"timing"};
inline constexpr Text ANALYTICS_KEY = u"_AnalyticsTracker";

/// Takes up the stored queue, or notes on the first run where the game came from. Once.
void Setup();
/// The application ends: the next Setup begins anew.
void Finish();
/// With packageName the path begins with the application's package. Dropped before Setup.
void TrackPageView(bool packageName, const Text& id, const std::vector<Text>& parts);
/// Starts the worker, unless it runs or has nothing to do.
void DispatchPageView();
void Save();

}  // namespace tarvex::AnalyticsTracker

/// The same under the game's own property.
namespace tarvex::framework::AnalyticsTracker {

inline Text PropertyId = u"";

inline void TrackPageViewId(bool packageName, const Text& id, const std::vector<Text>& parts) {
    tarvex::AnalyticsTracker::TrackPageView(packageName, id, parts);
}
inline void TrackPageView(bool packageName, const std::vector<Text>& parts) {
    TrackPageViewId(packageName, PropertyId, parts);
}
/// Its hits go with the library's.
inline void DispatchPageView() {}

}  // namespace tarvex::framework::AnalyticsTracker
