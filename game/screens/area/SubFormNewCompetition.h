/*
 * Declares the contest notice, whose base holds what the layout displays and whose Sub class
 * handles skipping.
 */
#pragma once

#include "game/screens/base/Notice.h"

namespace game {

class CompeData;

class SubFormNewCompetition : public SubFormEx {
  public:
    enum TimeLineEventId { STOP };

    SubFormNewCompetition();

    bool HasIcon() const { return iconSebFrame_ >= 0; }

    Text compeName_;
    // Any negative value means no icon; 0 is a valid frame.
    int iconSebFrame_ = -1;
};

/// A contest has become open to the player.
class SubFormNewCompetitionSub final : public Notice<SubFormNewCompetition> {
  public:
    static constexpr int TOTAL_SPAN = 90;

    explicit SubFormNewCompetitionSub(const CompeData& compe);

    bool OnTouch(Key::ID keyId) override;
    // STOP is the single event in the layout, so the id needs no check.
    void OnTimeLineEvent(int /*eventId*/) override { isFixed_ = true; }
};

}  // namespace game
