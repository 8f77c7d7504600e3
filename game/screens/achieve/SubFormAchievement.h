#pragma once

#include "game/screens/base/SubFormEx.h"

#include <array>
#include <vector>

namespace game {

class SubFormAchievement : public SubFormEx {
  public:
    static constexpr short kOpenList = 122, kFinishedList = 124;
    struct OpenRow {
        Text availableAchievementText_, gaugeText_, amountText_;
        int availableTrophyFrame_ = 0;
        float completeGauge_ = 0;
        bool showAchieved_ = false;

        int GetCompleteFrame() const { return showAchieved_ ? 0 : 1; }
        /// For digits of the usual size.
        bool IsLong() const { return amountText_.Length() > 7; }
        Text GetWholeText() const { return amountText_ + gaugeText_; }
    };
    struct FinishedRow {
        Text finishedAchievementText_, finishDate_;
        int finishTrophyFrame_ = 0;
    };

    SubFormAchievement();

    bool HasOpen() const { return !open_.empty(); }
    bool HasFinished() const { return !finished_.empty(); }
    /// Several rewards can be taken at once.
    bool CanCollect() const;
    int GetPlateImageId(int row) const;

    std::vector<OpenRow> open_;
    std::vector<FinishedRow> finished_;
    int prevSelected_ = -1;  // the open row that is explained
    bool showFinish_ = false, showComplete_ = false, showExplain_ = false;
    Text explainText_;
    // By grade
    std::array<int, 4> trophyAlpha_{};
    std::array<Text, 4> completeStatusTexts_;
};

/// The achievements that are open and those that are finished. The notices that it pushes pay the rewards.
class SubFormAchievementSub : public SubFormAchievement {
  public:
    SubFormAchievementSub();

    bool Init() override;
    bool Update() override;
    bool OnSelectedScrollList(int id) override;
    bool OnClick(Key::ID keyId) override;
    bool OnTouch(Key::ID keyId) override;

  private:
    void InitSummary();
    void InitUnFinishList();
    void InitFinishList();
    void UpdateUnfinishList();
    void UpdateCompleteStatusTexts();
    void CollectAll();
    void PushReward(const Ref<TfFormBase>& notice);
    void AfterCollecting();

    bool isStale_ = false;  // the rows are older than the manager's lists
};

}  // namespace game
