/*
 * Declares the prize window: a base with the texts, frames and flags that the layout reads, and a
 * class that fills them once in its constructor and then follows the timeline.
 */
#pragma once

#include "game/screens/base/SubFormEx.h"
#include "game/store/business/CompetitionPrize.h"

namespace game {

class Clerk;

class SubFormCompetitionGetReward : public SubFormEx {
  public:
    // Ids of the events on the timeline, not frame numbers: END lies on frame 35 and START on
    // frame 0.
    enum TimeLineEventId { END, START };

    SubFormCompetitionGetReward();
    virtual void OnDrawClerks(const OnDrawData&) {}

    Text rewardText_;
    int equipmentFrame_ = 0, pictoFrame_ = 0, thumbImgId_ = 0;
    bool showEquipment_ = false, showPito_ = false, showChipThumb_ = false;
};

/// One prize of a contest, which is handed over as it closes.
class SubFormCompetitionGetRewardSub : public SubFormCompetitionGetReward {
  public:
    SubFormCompetitionGetRewardSub(bool isWinner, int compeRewardId, int rewardType);

    Text GetRewardText() const;

    bool Update() override;
    bool OnClick(Key::ID keyId) override;
    void OnDrawClerks(const OnDrawData& data) override;
    void OnFinish() override { prize_.Grant(); }

  private:
    Text GetSentence() const;

    CompetitionPrize prize_;
    // Already shuffled; at most the first four are drawn.
    std::vector<Ref<Clerk>> clerk_l;
};

}  // namespace game
