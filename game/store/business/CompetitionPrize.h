#pragma once

#include "game/Prelude.h"

namespace game {

class ChipModel;
class CompeRewardData;
class RegiEquipmentData;

/// One of the things that a contest gives.
struct CompetitionPrize {
    /// `kind`: CompeRewardData::REWARD_TYPE_*
    static CompetitionPrize ForWinning(const CompeRewardData& reward, int kind);
    static CompetitionPrize ForTakingPart(const CompeRewardData& reward, int kind);
    /// The one that the contest advertises.
    static CompetitionPrize Main(const CompeRewardData& reward);

    void Grant() const;

    int kind = -1;
    int amount = 0;
    // Of REWARD_TYPE_CHIP; at most one of them
    const ChipModel* model = nullptr;
    const RegiEquipmentData* equipment = nullptr;
    bool isForTakingPart = false;  // once a month
};

}  // namespace game
