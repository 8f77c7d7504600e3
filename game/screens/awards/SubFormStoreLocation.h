#pragma once

#include "game/screens/base/SubFormEx.h"
#include "game/store/map/MapManager.h"

namespace game {

class AreaData;

class SubFormStoreLocation : public SubFormEx {
  public:
    static constexpr int kList = 4;
    struct Row {
        Text areaName_, statusText_, annualSales_, areasize_;
        int iconSebFrame_ = -1, goal1SebFrame_ = 0, goal2SebFrame_ = 0;
        bool showLock_ = true, showButton_ = false, showGoal1_ = false, showGoal2_ = false;
        bool showNewMark_ = false, showFinger_ = false, showCleared_ = false;
    };

    SubFormStoreLocation();

    std::vector<Row> rows_;
    Text explain_;
};

/// All areas and how the player stands in them. At the end of the year it asks where to spend the next.
class SubFormStoreLocationSub : public SubFormStoreLocation {
  public:
    explicit SubFormStoreLocationSub(bool canChangeArea);

    /// Empty for an area where no store can be.
    static Text GetStatusText(bool canChange, MapManager::Status status);

    bool Init() override;
    bool OnSelectedScrollList(int id) override;
    bool OnSelectBack() override;
    void OnFinish() override;

  private:
    Text ChooseHint() const;
    Row MakeRow(const AreaData& area) const;
    Text GetAnnualSalesText(const AreaData& area) const;
    void Ask(const Ref<TfFormBase>& form);

    const AreaData* currentArea_;
    std::vector<AreaData*> area_l_;
    bool canChangeArea_;
    int prevMapId_;
};

}  // namespace game
