#pragma once

#include "game/screens/base/OwnMusic.h"
#include "game/screens/base/SubFormEx.h"

namespace game {

class SubFormEnding : public SubFormEx {
  public:
    enum TimeLineEventId { Idle, IdleEnd, Ceremony, Fixed, PointSe };

    SubFormEnding();

    Text score_ = u"", message_ = u"";
    Text point_ = u"";  // for the bonuses of the next game
    bool showNewRecord_ = false;
    int secretaryFrame_ = 0;
};

/// The ceremony after the tenth year, in which the high score is announced. It can't be skipped.
class SubFormEndingSub final : public SubFormEnding {
  public:
    enum class Phase { IDLE, SCORE, CEREMONY, FIXED };

    bool Update() override;
    void Draw(Graphics& g) override;
    bool OnTouch(Key::ID keyId) override;
    void OnTimeLineEvent(int eventId) override;
    void OnFinish() override;

    Phase phase_ = Phase::IDLE;
    bool isFixed_ = false;  // it is over

  private:
    void FirstUpdate();
    void StepPhase();
    void EndPhase();
    void StepScore();
    void UpdateScore(std::int64_t score);

    bool isFirstUpdated_ = false;
    OwnMusic music_;
    int phaseFrame_ = 0;
    std::int64_t highScore_ = 0;
};

}  // namespace game
