#pragma once

#include "game/screens/base/ReportPanel.h"

namespace game {

class SubFormWeatherForecast : public SubFormEx {
  public:
    static constexpr int WEATHER_MOVE_X = 41;

    struct Row {
        int customerId_ = -1;
        Text rankText_, customerName_, enterNumText_;
    };

    SubFormWeatherForecast();

    virtual void OnDrawCustomer(const OnDrawData&) {}

    int nowWeatherSebFrame_ = 0, nextWeatherSebFrame_ = 0, weatherPosX_ = 0;
    Text weatherText_;
    std::vector<Row> rows_;
};

/// The last panel of the month's report: tomorrow's weather, and who came most often.
class SubFormWeatherForecastSub final : public ReportPanel<SubFormWeatherForecast, 3> {
  public:
    SubFormWeatherForecastSub();

    bool Update() override;
    void OnDrawCustomer(const OnDrawData& data) override;

  private:
    void CreateCustomerList();
};

}  // namespace game
