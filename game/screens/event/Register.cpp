/*
 * Ties the event screens to the rest of the game in three ways. Each layout class is registered
 * with its logic class under a name, request types such as screens::News are bound to a function
 * that builds the screen from the request's fields, and the weather panel gets a factory of its
 * own.
 */
#include "game/screens/base/ScreenRegistry.h"
#include "game/screens/event/SubFormEvent.h"
#include "game/screens/event/SubFormNews.h"
#include "game/screens/event/SubFormNewsArrival.h"
#include "game/screens/event/SubFormPeddler.h"
#include "game/screens/event/SubFormPeddlerConfirm.h"
#include "game/screens/event/SubFormPrTime.h"
#include "game/screens/event/SubFormTalk.h"
#include "game/screens/event/SubFormWeatherBg.h"
#include "game/screens/event/SubFormWeatherForecast.h"

namespace game {

void RegisterEventScreens(ScreenRegistry& registry) {
    registry.Add<SubFormTalk, SubFormTalkSub>(u"Talk");
    registry.Add<SubFormEvent, SubFormEventSub>(u"Event");
    registry.Add<SubFormPeddler, SubFormPeddlerSub>(u"Peddler");
    registry.Add<SubFormPeddlerConfirm, SubFormPeddlerConfirmSub>(u"PeddlerConfirm");
    registry.Add<SubFormPrTime, SubFormPrTimeSub>(u"PrTime");
    registry.Add<SubFormNews, SubFormNewsSub>(u"News");
    registry.Add<SubFormNewsArrival, SubFormNewsArrivalSub>(u"NewsArrival");
    registry.Add<SubFormWeatherBg, SubFormWeatherBgSub>(u"WeatherBg");
    registry.Add<SubFormWeatherForecast, SubFormWeatherForecastSub>(u"WeatherForecast");
    // These two are drawn by their owners: no script may push them.
    screens::byName.erase(u"WeatherBg");
    // Must stay after the Add calls, or the names would still be there.
    screens::byName.erase(u"WeatherForecast");

    registry.Opens<screens::Talk>([](auto& a) { return Make<SubFormTalkSub>(a); });
    // The amount selects the constructor that books a payment on closing; EventText below reaches
    // the one that books nothing.
    registry.Opens<screens::Event>(
        [](auto& a) { return Make<SubFormEventSub>(a.id, a.amount, a.isAchivement); });
    registry.Opens<screens::EventText>([](auto& a) { return Make<SubFormEventSub>(a.id, a.args); });
    registry.Opens<screens::News>([](auto& a) { return Make<SubFormNewsSub>(a.newsId, a.arg); });
    // The slot is the phase's numeric value.
    MiddleWindowManager::MakePanel[static_cast<int>(MiddleWindowManager::PHASE::WEATHER)] = [] {
        return Make<SubFormWeatherForecastSub>();
    };
}

}  // namespace game
