#pragma once

#include "game/Prelude.h"

#include <vector>

namespace tarvex::framework {
class TfFormBase;
}

namespace game {

class AchievementData;

/// An achievement is revealed by its conditions, completed by its figure, and finished by taking its reward.
class AchievementManager {
  public:
    enum class TermsCheckMode { AppearOnly, CompleteOnly, AppearAndComplete };

    static AchievementManager& GetInstance();
    void Reset() { *this = {}; }

    /// Nothing until the player has their menu.
    void Update(bool showInfoBar, TermsCheckMode checkMode);
    void CheckNewAchievement(bool showBar);
    void CheckCompleteAchievement(bool showBar);
    /// Marks it finished.
    void UpdateAfterCompleted(int id);
    /// The screen that hands it out, for the caller to push. Null when there is nothing to get.
    Ref<TfFormBase> GetCompleteReward(int id) const;

    void CreateUnFinishAchievementList();
    void CreateFinishAchievementList();
    /// -1: of all difficulties.
    int GetTotalFinishAchievement(int difficulty = -1) const;
    /// In the open list as it was last made.
    int GetCompletableNum();
    int GetCompletePercent(int difficulty) const;

    std::vector<AchievementData*> available_archievement_l;  // the completed ones first
    std::vector<AchievementData*> finish_achievement_l;      // the latest first

  private:
    AchievementManager() = default;
};

}  // namespace game
