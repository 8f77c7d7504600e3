#pragma once

#include "game/Prelude.h"

#include <vector>

namespace tarvex::framework {
class TfFormBase;
}

namespace game {

class RegularRewardData;

/// Every three new regulars let the player choose a reward. Their queue is kept in PlayerData.
class RegularRewardManager {
  public:
    static constexpr int CUSTOMERS_PER_BONUS = 3;

    static RegularRewardManager& GetInstance();
    void Reset() { *this = {}; }
    bool Init() { return true; }
    void NewGame();

    /// Discovers those whose terms hold.
    void Ch_AvailableRegularReward();
    /// By name.
    static std::vector<RegularRewardData*> GetAvailableRewards();
    /// Takes the reward.
    void ExecuteScript(int id);
    /// Takes it for the first three of the queue, and sees whether three more are waiting.
    void Choose(int id);

    void RegistRegularBonusQueue(int customerId);
    /// Once the reward for the first three has been taken.
    void RemoveRegularBonusQueue();
    /// Opens the notice when three are waiting, unless it is open for them already or no reward is left.
    void Ch_RegularBonus();
    /// The screen that follows the notice stands for it.
    void HandOver(const Ref<TfFormBase>& choice) { notice_ = choice; }

  private:
    RegularRewardManager() = default;

    Weak<TfFormBase> notice_;
    bool isGranting_ = false;  // a reward may make another regular
};

}  // namespace game
