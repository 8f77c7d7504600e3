/*
 * Sells levels for K points, teaches through the cleaning drill and checks the plan for level-up
 * points. Buy takes the price and changes no level itself; the caller then runs Raise with the
 * same number of levels as often as Buy returned. Price and doubling both depend on the current
 * level, so Buy has to come before Raise. FinishDrill gives experience instead and leaves it to
 * HumanManager to turn that into levels.
 */
#include "game/store/people/ClerkTraining.h"

#include "game/data/ClerkData.h"
#include "game/data/EventData.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/Util.h"
#include "game/state/S.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"

#include <numeric>

namespace game::ClerkTraining {

bool IsDoubled(const ClerkData& clerk) {
    // With one level left there is no room for a second helping, so at least two must be missing.
    return PlayerData::GetInstance().IsWet() && clerk.lv_ < ClerkData::MAX_LV - 1;
}

int GetLimit(const ClerkData& clerk) {
    const int room = ClerkData::MAX_LV - clerk.lv_;
    // Half the room is rounded up: with 7 levels missing, 4 can be bought, and Raise stops the
    // second helping at the cap. A clerk at the cap still gets 1, which GetCost prices at 0.
    return std::max(IsDoubled(clerk) ? (room + 1) / 2 : room, 1);
}

int GetCost(const ClerkData& clerk, int levels) {
    int cost = 0;
    // Every level has its own price, between the two ends of lvUpCost_, and levels beyond the cap
    // are not charged.
    for (int lv = clerk.lv_; lv < std::min(clerk.lv_ + levels, ClerkData::MAX_LV); ++lv) {
        cost += Util::RateConvert(lv, 0, ClerkData::MAX_LV + 1, port::At(clerk.lvUpCost_, 0),
                                  port::At(clerk.lvUpCost_, 1), true);
    }
    return cost;
}

int Buy(const ClerkData& clerk, int levels) {
    AppData::SubKPoint(GetCost(clerk, levels));
    return IsDoubled(clerk) ? 2 : 1;
}

void Raise(Clerk& clerk, int levels) {
    ClerkData& record = Checked(clerk.cl_data_);
    for (; levels > 0 && record.lv_ < ClerkData::MAX_LV; --levels) {
        // The whole requirement of the level is added before LevelUp, so experience gathered
        // earlier isn't used to pay for it.
        clerk.AddExp(record.GetRequireExp());
        record.LevelUp(false, clerk.HasAura());
    }
    ScriptEvent::ExecEvent(EventData::CLERK_TRAINED);
}

void FinishDrill(std::span<const Weak<Clerk>> clerks, int exp) {
    S::CleanMiniGameRemainingNum = std::max(S::CleanMiniGameRemainingNum - 1, 0);
    // A clerk may have gone since the drill began; its weak reference then locks to null and is
    // passed over.
    for (const Weak<Clerk>& remembered : clerks) {
        if (const auto clerk = remembered.lock()) clerk->AddExp(exp);
    }
    HumanManager::GetInstance().UpdateClerkLv(false);
}

int GetPointLeft(const ClerkData& clerk) {
    const auto& plan = clerk.preLvUpAddParam_;
    return clerk.GetLevelUpPoint() - std::accumulate(plan.begin(), plan.end(), 0);
}

bool HasRoom(const ClerkData& clerk, int param) {
    // The comparison is strict because the question is whether one more point fits: a value of 98
    // plus 1 planned has no room under a cap of 99.
    return clerk.GetPlainParam(param) + clerk.preLvUpAddParam_[param] < ClerkData::PARAM_MAX[param];
}

}  // namespace game::ClerkTraining
