#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class SubFormWeatherBg : public SubFormEx {
  public:
    enum WEATHER_TYPE { SUNNY_SPRING, SUNNY_AUTUMN, RAIN, SNOW, MAX };

    SubFormWeatherBg();

    std::array<bool, MAX> showWeather_{};
};

/// What falls over the map. The main screen updates and draws it; it is never pushed.
class SubFormWeatherBgSub final : public SubFormWeatherBg {
  public:
    void UpdateCurrentWeather();
};

}  // namespace game
