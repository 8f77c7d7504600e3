#pragma once

#include "game/screens/base/SubFormEx.h"
#include "game/screens/hire/CleaningWorld.h"

#include <vector>

namespace game {

class Clerk;

class SubFormClerkMission : public SubFormEx {
  public:
    enum TimeLineEventId { START, GAME, END, MAX_ID };

    SubFormClerkMission();

    virtual void OnDrawBox(const OnDrawData& /*data*/) {}

    int remainingClerksNum_ = 0, collectedGarbageNum_ = 0, distance_ = 0, bgFrame_ = 0;
    int bestDistance_ = 0, bestExp_ = 0, skipExp_ = 0, additionExp_ = 1;
    float remainingTimeGauge_ = 0;  // a run has no limit of time
    Text clerkName_ = u"0";
    bool callingPemkoVisible_ = false, additionExpVisible_ = false, speedUpVisible_ = false;
    int startButtonAlpha_ = 255;
    bool startButtonTouchable_ = false;
};

/// The cleaning training: the clerks on shift run one after the other, and each gets all the experience that
/// they pick up.
class SubFormClerkMissionSub : public SubFormClerkMission {
  public:
    /// A test runs any five clerks and pays nothing.
    explicit SubFormClerkMissionSub(bool test = false) : test_(test) {}

    bool Init() override;
    bool Update() override;
    bool OnTouch(Key::ID keyId) override;
    void OnFinish() override;
    void OnDrawBox(const OnDrawData& data) override;

    CleaningWorld world_;

  private:
    void UpdateStart();
    void UpdateGame();
    void UpdateEnd();
    void Enter(TimeLineEventId phase);
    void ShowWorld();
    void OnMissionFinish(bool skip);
    /// False when there is none, or none any more.
    bool TakeExp(bool skip);

    bool test_;
    std::vector<Weak<Clerk>> srcClerks_;
    int soundFrame_ = 0;  // since the phase began
    bool canExit_ = false, expGotten_ = false;
};

}  // namespace game
