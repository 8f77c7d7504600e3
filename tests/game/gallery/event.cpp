/*
 * Shows talks, event messages, the peddler, news and the weather. ShowMessage, ShowWeather and
 * ShowPeddler each open one kind of screen, and the samples differ mainly in the id or the key
 * press they add. Rank, stock, current PR and forecast data are set before the screen that shows
 * them is opened.
 */
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/screens/event/SubFormEvent.h"
#include "game/screens/event/SubFormNews.h"
#include "game/screens/event/SubFormNewsArrival.h"
#include "game/screens/event/SubFormPeddler.h"
#include "game/screens/event/SubFormPeddlerConfirm.h"
#include "game/screens/event/SubFormPrTime.h"
#include "game/screens/event/SubFormTalk.h"
#include "game/screens/event/SubFormWeatherBg.h"
#include "game/screens/event/SubFormWeatherForecast.h"
#include "game/state/S.h"
#include "game/store/business/PRManager.h"
#include "tests/game/gallery/Gallery.h"

namespace game::gallery {
namespace {

// Passes the store's name along with the message id. The money variant passes an amount instead,
// so it opens its screen itself.
void ShowMessage(support::Game& game, support::ScreenDriver& screen, int id) {
    screen.Open<SubFormEventSub>(id, S::strName());
    game.Frames(30);
}

void ShowWeather(support::Game& game, support::ScreenDriver& screen, int weather) {
    // The flag belongs to the opened screen, so it is set after Open, and the 80 frames then run
    // with that weather on.
    screen.Open<SubFormWeatherBgSub>()->showWeather_[weather] = true;
    game.Frames(80);
}

void ShowPeddler(support::ScreenDriver& screen) {
    // The rank is raised before the peddler's items and models are set up, so that both are set up
    // at rank 30.
    S::Rank = 30;
    PeddlerManager::GetInstance().InitPeddlerItem();
    PeddlerManager::GetInstance().InitPeddlerChipModel();
    screen.Open<SubFormPeddlerSub>();
}

}  // namespace

// clang-format off
SAMPLE(Talk) { screen.Open<SubFormTalkSub>(screens::Talk{2}); game.Frames(90); }
VARIANT(Talk, clerk) { screen.Open<SubFormTalkSub>(screens::Talk{34, nullptr, TalkData::TYPE_CLERK, 1}); game.Frames(90); }

SAMPLE(Event) { ShowMessage(game, screen, EventMsgData::FEVER); }
VARIANT(Event, money) { screen.Open<SubFormEventSub>(EventMsgData::PLUS_MONEY, 150000, false); game.Frames(30); }
VARIANT(Event, sad) { ShowMessage(game, screen, EventMsgData::SORROW); }
VARIANT(Event, win) { ShowMessage(game, screen, EventMsgData::COMPE_WIN); }
VARIANT(Event, tv) { ShowMessage(game, screen, 14); }
VARIANT(Event, lightning) { ShowMessage(game, screen, 16); }
VARIANT(Event, picture) { ShowMessage(game, screen, 27); }
// The jump comes after the 30 frames of ShowMessage, so the sample ends on the award frame itself.
VARIANT(Event, award) { ShowMessage(game, screen, 40); screen.Top().GotoTimeLineFrame(SubFormEvent::Sales_award); }

SAMPLE(Peddler) { ShowPeddler(screen); }
VARIANT(Peddler, points) { ShowPeddler(screen); screen.PressSoft(SoftLabel::KIRIKAE); }
// Opens without the setup in ShowPeddler, so this sample gives the peddler no goods.
VARIANT(Peddler, empty) { screen.Open<SubFormPeddlerSub>(); }

SAMPLE(PrTime) { PRManager::GetInstance().SetCurrentPR(2); screen.Open<SubFormPrTimeSub>(); }
SAMPLE(News) { screen.Open<SubFormNewsSub>(1, S::strName()); }
SAMPLE(NewsArrival) { screen.Open<SubFormNewsArrivalSub>(); game.Frames(60); }
SAMPLE(WeatherBg) { ShowWeather(game, screen, SubFormWeatherBg::RAIN); }
VARIANT(WeatherBg, snow) { ShowWeather(game, screen, SubFormWeatherBg::SNOW); }
// clang-format on

VARIANT(PeddlerConfirm, bought) {
    const auto confirm = screen.Open<SubFormPeddlerConfirmSub>();
    // The popup state is written straight into the screen, with no purchase made. No frames run
    // afterwards in this sample, so the values stay as set.
    confirm->showPopup_ = confirm->showArrow_ = true;
    confirm->popupAlpha_ = 255;
}

SAMPLE(WeatherForecast) {
    PlayerData::GetInstance().nextWeather_ = PlayerData::WEATHER_CLOUD;
    for (int id = 0; id < 6; ++id) {
        PlayerData::GetInstance().customer_find[id] = true;
        // Visits this month rise by two with each id: 3, 5, 7, 9, 11 and 13.
        Data::customerData[id].monthly_enterStore_[S::Month()] = 3 + 2 * id;
    }
    screen.Open<SubFormWeatherForecastSub>();
}

}  // namespace game::gallery
