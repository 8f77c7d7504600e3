/*
 * Draws snow, rain or seasonal leaves falling over the screen. UpdateCurrentWeather turns the
 * player's current weather and the season into four flags, and the layout's emitters read them by
 * their WEATHER_TYPE index. It has to be called again after the weather or the season changes for
 * the picture to follow.
 */
#include "game/screens/event/SubFormWeatherBg.h"

#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/state/CElapsedTime.h"

#include <numbers>

namespace game::layout::weather_bg {

using S = SubFormWeatherBg;
constexpr int kMost = 36;
// The steps below are written in degrees and stored in radians: 3 * kDegree is about 0.052.
constexpr double kDegree = std::numbers::pi / 180;

// clang-format off
constexpr EmitterStyle
  kSnow{.every = 4, .life = 120, .most = kMost, .endAlpha = 0, .step = 3 * kDegree, .swayX = 12, .swayY = 3},
  kRain{.every = 3, .life = 35, .most = kMost, .endAlpha = 29},
  kLeaves{.every = 30, .life = 100, .most = kMost, .endAlpha = 40, .step = 10.8 * kDegree, .swayX = 3, .swayY = 3};

// The first number in a sprite's braces is the id of its emitter, so a new id for an emitter has
// to go into its three sprites too.
constexpr Element kElements[] = {
  Emitter(9, {2, LT, 0, 1, kFull, 163}, kSnow).If(Var<&S::showWeather_, S::SNOW>),
    Sprite(21, {9, LT, 5, 5, 30, 30}, GameSeb::LEAF_WINTER).Layer(2),
    Sprite(34, {9, LT, 0, 3, 30, 30}, GameSeb::LEAF_WINTER).Layer(1),
    Sprite(36, {9, LT, 0, 0, 30, 30}, GameSeb::LEAF_WINTER).Layer(0),
  Emitter(5, {2, LT, 0, 1, kFull, 230}, kRain).If(Var<&S::showWeather_, S::RAIN>),
    Sprite(12, {5, LT, 8, 10, 30, 30}, GameSeb::LEAF_SUMMER).Alpha(156),
    Sprite(30, {5, LT, 5, 9, 30, 30}, GameSeb::LEAF_SUMMER),
    Sprite(32, {5, LT, 4, 9, 30, 30}, GameSeb::LEAF_SUMMER),
  Emitter(18, {2, LT, 0, 1, kFull, 230}, kLeaves).If(Var<&S::showWeather_, S::SUNNY_SPRING>),
    Sprite(20, {18, LT, 18, 16, 30, 30}, GameSeb::LEAF_SPRING).Layer(0).Every(10),
    Sprite(38, {18, LT, 18, 16, 30, 30}, GameSeb::LEAF_SPRING).Layer(1).Every(10),
    Sprite(40, {18, LT, 18, 16, 30, 30}, GameSeb::LEAF_SPRING).Layer(2).Every(10),
  Emitter(23, {2, LT, 0, 1, kFull, 211}, kLeaves).If(Var<&S::showWeather_, S::SUNNY_AUTUMN>),
    Sprite(26, {23, LT, -113, 1, 30, 30}, GameSeb::LEAF_AUTUMN).Layer(0).Every(10),
    Sprite(42, {23, LT, 10, 9, 30, 30}, GameSeb::LEAF_AUTUMN).Layer(1).Every(10),
    Sprite(44, {23, LT, -113, 1, 30, 30}, GameSeb::LEAF_AUTUMN).Layer(2).Every(10),
};
// clang-format on
constexpr Layout kLayout =
    For<S>({.name = u"SubFormWeatherBg", .elements = kElements, .blur = false, .subForm = false});

}  // namespace game::layout::weather_bg

namespace game {

SubFormWeatherBg::SubFormWeatherBg() : SubFormEx(layout::weather_bg::kLayout) {}

// Writes all four flags on each call, so nothing is left over from the weather before. Leaves need
// both sun and the right season: sunny in season 2 sets SUNNY_AUTUMN, sunny in season 1 sets none
// and nothing falls.
void SubFormWeatherBgSub::UpdateCurrentWeather() {
    constexpr int kSpring = 0, kAutumn = 2;
    const int weather = PlayerData::GetInstance().nowWeather_, season = CElapsedTime::GetSeasonId();
    showWeather_[SUNNY_SPRING] = weather == PlayerData::WEATHER_SUNNY && season == kSpring;
    showWeather_[SUNNY_AUTUMN] = weather == PlayerData::WEATHER_SUNNY && season == kAutumn;
    showWeather_[RAIN] = weather == PlayerData::WEATHER_RAIN;
    showWeather_[SNOW] = weather == PlayerData::WEATHER_SNOW;
}

}  // namespace game
