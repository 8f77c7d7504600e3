#pragma once

#include "game/screens/base/ReportPanel.h"
#include "game/screens/report/Figures.h"

namespace game {

class AreaData;

class SubFormInterimReport : public SubFormEx {
  public:
    SubFormInterimReport();

    virtual void OnDrawGraph(const OnDrawData&) {}
    Text GetProfitText() const { return Comma(profit_); }
    int GetNumImgId() const;

    std::int64_t profit_ = 0;
    bool showNewRecord_ = false, showProfit_ = false, showRivalWinGoal_ = false;
    Text goalSalesLeftText_, goalRivalWinLeftText_, currency_;
};

/// The second panel of the month's report: the profit among those of the months before, and what is left
/// of the area's goals. Its first update records the best profit.
class SubFormInterimReportSub final : public ReportPanel<SubFormInterimReport, 6> {
  public:
    bool Update() override;
    void OnDrawGraph(const OnDrawData& data) override;

    std::vector<report::Bar> bars_;  // the last is this month's, which grows

  private:
    void ReadFigures();
    void ReadBars();
    void ReadGoals(const AreaData& area);

    bool isInit = false;
    int fullHeight_ = 0;  // of that bar
};

}  // namespace game
