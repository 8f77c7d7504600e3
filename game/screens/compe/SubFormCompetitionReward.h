/*
 * Declares the prize panel in two layers: a base with the texts, sprite numbers and flags its
 * layout reads, and a derived form that fills them on construction from the current contest's
 * reward.
 */
#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class SubFormCompetitionReward : public SubFormEx {
  public:
    SubFormCompetitionReward();

    Text winnerReward_ = u"0", paticipateReward_ = u"0", winRewardMoney_ = u"0", winRewardPoint_ = u"0";
    int winnerRegiEquipSebFrame_ = 0, winnerChipThumbImgId_ = 0, winnerLoopSebFrame_ = 0,
        paticipateSebFrame_ = 0;
    bool showWinnerChipThumb_ = false, showWinnerRegiEquip_ = false, showNoPaticipateReward_ = false;
};

/// What the current contest gives.
class SubFormCompetitionRewardSub : public SubFormCompetitionReward {
  public:
    SubFormCompetitionRewardSub();
};

}  // namespace game
