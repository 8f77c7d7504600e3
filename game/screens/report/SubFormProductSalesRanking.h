#pragma once

#include "game/screens/base/ReportPanel.h"

#include <array>

namespace game {

class SubFormProductSalesRanking : public SubFormEx {
  public:
    SubFormProductSalesRanking();

    std::array<Text, 3> productName_, productSales_;  // by rank
    Text sales_, expense_, profit_;
    bool showProfit_ = false;
    Color profitColor_{255, 255, 255};
    int monthlyNumCome_ = 0;
};

/// The first panel of the month's report: what sold best, and what all stores took and spent.
class SubFormProductSalesRankingSub final : public ReportPanel<SubFormProductSalesRanking, 3> {
  public:
    SubFormProductSalesRankingSub();

    void SetShowProfit(bool isShow) override { showProfit_ = isShow; }
};

}  // namespace game
