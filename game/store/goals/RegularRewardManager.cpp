/*
 * Lets the player choose a reward once enough regular customers have queued up for a bonus.
 * Ch_RegularBonus unlocks rewards whose terms now hold and opens the choice if there is something
 * to offer. Choose runs the reward's script, takes the served customers off the queue and checks
 * whether it is long enough for another round. The queue and the discovered rewards are kept in
 * PlayerData.
 */
#include "game/store/goals/RegularRewardManager.h"

#include "framework/core/TfFormBase.h"
#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/shell/Screens.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/store/Finds.h"
#include "game/store/Shorthand.h"

namespace game {
namespace {

/// The player sells it already.
bool IsKnownProduct(const RegularRewardData& reward) {
    // One product line in the script that the player already has is enough to rule out the whole
    // reward.
    return std::ranges::any_of(reward.execScript_, [](const ScriptEvent::Line& line) {
        return ScriptEvent::GetScriptType(line) == ScriptType::Product &&
               port::At(Player().product_find, port::At(line, 1));
    });
}

}  // namespace

RegularRewardManager& RegularRewardManager::GetInstance() {
    static RegularRewardManager instance;
    return instance;
}

void RegularRewardManager::NewGame() {
    Player().regularReward_find_.assign(Data::regularRewardData.Size(), false);
    for (const RegularRewardData& reward : Data::regularRewardData) {
        if (reward.Check(RegularRewardData::FLAG_ENABLE) && reward.Check(RegularRewardData::FLAG_INIT))
            Finds::DiscoverRegularReward(reward.id_);
    }
}

void RegularRewardManager::Ch_AvailableRegularReward() {
    for (const RegularRewardData& reward : Data::regularRewardData) {
        if (!reward.Check(RegularRewardData::FLAG_ENABLE) ||
            port::At(Player().regularReward_find_, reward.id_) || reward.isCompleted_ ||
            !ScriptEvent::CheckTerm(reward.termsScript_))
            continue;
        Finds::DiscoverRegularReward(reward.id_);
        Trace(u"Regular reward condition passed, unlock ID ", reward.id_);
    }
}

std::vector<RegularRewardData*> RegularRewardManager::GetAvailableRewards() {
    std::vector<RegularRewardData*> rewards;
    for (RegularRewardData& reward : Data::regularRewardData) {
        if (reward.IsAvailable() && !IsKnownProduct(reward)) rewards.push_back(&reward);
    }
    // Ordered by UTF-16 code units, not by a language's alphabet. Equal names keep the data's
    // order.
    std::ranges::stable_sort(rewards, {}, [](auto* reward) { return std::u16string_view(reward->name_); });
    return rewards;
}

void RegularRewardManager::Choose(int id) {
    {
        // Holds back Ch_RegularBonus while the script runs, in case it leads there. The block ends
        // before the call below, which would otherwise return at once, and the flag is cleared
        // even if the script throws.
        isGranting_ = true;
        const port::Finally granted([this] { isGranting_ = false; });
        ExecuteScript(id);
    }
    RemoveRegularBonusQueue();
    Ch_RegularBonus();
}

void RegularRewardManager::ExecuteScript(int id) {
    RegularRewardData& reward = Data::regularRewardData[id];
    ScriptEvent::ExecuteScript(reward.execScript_);
    // A count of 0 or less is left as it is.
    if (reward.availableNumLeft_ > 0) reward.availableNumLeft_--;
    reward.CompleteEvent();
}

void RegularRewardManager::RegistRegularBonusQueue(int customerId) {
    std::vector<int>& queue = Player().customer_regularBonus_queue_l_;
    // A customer who is already waiting isn't queued twice.
    if (IListExtension::IndexOf(queue, customerId) < 0) queue.push_back(customerId);
}

void RegularRewardManager::RemoveRegularBonusQueue() {
    std::vector<int>& queue = Player().customer_regularBonus_queue_l_;
    // Serves at most one bonus's worth from the front: with 5 per bonus, a queue of 7 keeps 2, and
    // one of 3 is emptied.
    const auto end = queue.begin() + Lib::Min(std::ssize(queue), CUSTOMERS_PER_BONUS);
    for (const int id : std::span(queue.begin(), end))
        Data::customerData[id].SetFlag2(CustomerData::FLAG2_FINISH_REGULAR_BONUS);
    queue.erase(queue.begin(), end);
    // Otherwise the screen just answered, if still usable, would block the next one.
    notice_.reset();
}

void RegularRewardManager::Ch_RegularBonus() {
    if (isGranting_ || std::ssize(Player().customer_regularBonus_queue_l_) < CUSTOMERS_PER_BONUS) return;
    // A choice is still open, so no second one is laid over it.
    if (const auto notice = notice_.lock(); notice && notice->CheckUsable()) return;
    Ch_AvailableRegularReward();
    // With nothing to offer, the queue stays as it is and the next call tries again.
    if (!GetAvailableRewards().empty()) notice_ = screens::Open(screens::Satisfaction{});
}

}  // namespace game
