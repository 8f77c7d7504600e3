#pragma once

#include "game/screens/base/SubFormEx.h"

#include <array>
#include <vector>

namespace game {

class AreaData;
class Clerk;

class SubFormAreaGoal : public SubFormEx {
  public:
    /// The goal is open, reached, or missed at the end of a year.
    enum TimeLineEventId { Page1, Page2, Page3 };
    struct Season {
        int seasonSebFrame_ = 0;
        int seasonAlpha_ = 0;
        bool isSeasonWin_ = false, isSeasonLose_ = false;
    };

    SubFormAreaGoal();

    virtual void OnDrawClerk(const OnDrawData& /*data*/) {}

    Text areaName_ = u"0", requireSales_ = u"0", annualSales_ = u"0";
    std::array<bool, 2> showCondition_{};  // by AreaData::GOAL
    std::array<int, 2> goalSebFrame_{};
    std::array<Season, 4> seasons_{};
    bool showWinNum_ = false, isAnnualBattleEnd_ = false;
};

/// The goal of the current store's area. The showing at the end of a year starts the rival's new one.
class SubFormAreaGoalSub : public SubFormAreaGoal {
  public:
    explicit SubFormAreaGoalSub(bool isYearEnd = false, bool isLastYears = false);

    bool Update() override;
    void Draw(Graphics& g) override;
    void OnFinish() override;
    void OnDrawClerk(const OnDrawData& data) override;

    std::vector<Ref<Clerk>> clerk_l;  // the best, who cheer

  private:
    /// Not at the start, when other screens may still lie above it.
    void FirstUpdate();
    void ShowGoal(const AreaData& area);
    void ShowBattle();

    bool isYearEnd_, isLastYears_, isFirstUpdated_ = false;
    int mapId_, areaId_;
};

}  // namespace game
