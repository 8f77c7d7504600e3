#pragma once

#include "game/shell/Prelude.h"

namespace tarvex::framework {
class TfFormBase;
}

namespace game {

/// Every three new regulars let the player choose a reward. Their queue is kept in PlayerData.
class RegularRewardManager {
  public:
    static constexpr int CUSTOMERS_PER_BONUS = 3;

    static RegularRewardManager& GetInstance();
    void Reset() { notice_.reset(); }
    bool Init() { return true; }
    void NewGame();

    /// Discovers those whose terms hold.
    void Ch_AvailableRegularReward();
    /// Takes the reward.
    void ExecuteScript(int id);

    void RegistRegularBonusQueue(int customerId);
    /// Once the reward for the first three has been taken.
    void RemoveRegularBonusQueue();
    /// Opens the notice when three are waiting, unless it is open for them already.
    void Ch_RegularBonus();

  private:
    RegularRewardManager() = default;

    Weak<TfFormBase> notice_;
};

}  // namespace game
