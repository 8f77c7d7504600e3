#pragma once

#include "game/screens/alliance/NegotiationReel.h"
#include "game/screens/base/SubFormEx.h"

#include <array>

namespace game {

class AllianceData;
class AllianceNegotiationData;

class SubFormAllianceChallenge : public SubFormEx {
  public:
    enum TimeLineEventId { START, SUCCESS, FAIL, WAIT, MOVE, ARRIVAL, CURTAIN_DOWN, SLOT, DECISION };
    static constexpr int kSlotList = 107, kSlotWidth = 65;
    struct Row {
        int negotiationSebFrame_ = 0, negotiationAlpha_ = 255;
        Text negotialtionName_ = u"", negotiationCost_ = u"";
        bool showNegotiationCost_ = false, favoriteStarVisibles_ = false;
        int panelPosY_ = 0;  // how far its cover has slid down
    };

    SubFormAllianceChallenge();

    virtual void OnDrawSlotText(const OnDrawData& /*data*/) {}
    virtual void OnDrawClerk(const OnDrawData& /*data*/) {}
    virtual void OnDrawAlliance(const OnDrawData& /*data*/) {}
    virtual void OnDrawFrontCursor(const OnDrawData& /*data*/) {}

    std::array<Row, 3> rows_{};
    Text selectAlliance_ = u"0", message_ = u"0", panelResultText_ = u"", successRate_ = u"0";
    int regionframe_ = 0;
    float gauge_ = 0;
    int gaugeIconFrame_ = 0;
    bool showGaugeIcon_ = false, showHeart_ = false, showWinningEffect_ = false;
    Text negotiationText_ = u"0";
    Color negotiationTextColor_{0, 0, 0};
    bool showNegotiationButton_ = false, canListTouch_ = true;
};

/// The player fills up to three slots with methods and pays for an attempt. Each method raises the partner's
/// gauge; unless that is then full, a reel decides. Its result is AppData::Yes when the partner is won.
class SubFormAllianceChallengeSub : public SubFormAllianceChallenge {
  public:
    enum class Phase { Wait, Travel, Present, React, Gauge, Curtain, Reel, Result };

    explicit SubFormAllianceChallengeSub(int allianceId, int tutorialId = -1);

    bool Init() override;
    bool Update() override;
    bool OnTouchEvent(TouchEvent& e) override;
    bool OnClick(Key::ID keyId) override;
    bool OnTouch(Key::ID keyId) override;
    void OnChangeSelectScrollList(int id) override;
    bool OnSelectedScrollList(int id) override;
    void OnFinish() override;

    void OnDrawSlotText(const OnDrawData& data) override;
    void OnDrawClerk(const OnDrawData& data) override;
    void OnDrawAlliance(const OnDrawData& data) override;
    void OnDrawFrontCursor(const OnDrawData& data) override;

    Phase GetPhase() const { return mpoint_index; }

  private:
    static constexpr int MOVE_FRAME = 30, ARRIVE_FRAME = 30, PANEL_ANIM = 30, CHARA_ANIM = 15,
                         GAUGE_ANIM = 45, RESULT_ANIM = 85, BLOCK_ANIM = 15, PANEL_SIZE = 60;

    /// Null when the slot is empty, or past the last.
    static const AllianceNegotiationData* MethodIn(int slot);
    bool IsWaiting() const { return mpoint_index == Phase::Wait; }
    bool IsReacting() const { return mpoint_index == Phase::React || mpoint_index == Phase::Gauge; }
    bool IsPresenting() const { return mpoint_index == Phase::Present || IsReacting(); }
    bool IsLiked() const;

    // Choosing
    void PrepareAttempt();
    void FillSlot(int slot, int negotiationId);
    void TakeChoice(int result);
    void UpdateRequireCost();
    void SetGauge(int value);
    void SlideCovers();
    void UpdateDisplay();

    // The attempt
    void StartAttempt();
    void RunSteps();
    void Update1Frame();
    /// There, and then onto the stage.
    void Travel();
    void Enter(Phase phase);
    void StepPresentation();
    void BeginReaction();
    void RaiseGauge();
    void NextSlot(bool isGaugeFull);
    void Decide();
    void StopReel();
    void ShowResult(bool success);
    void TakeOutcome();
    void Settle();
    void TellFailure();

    void DrawFlyingMethod(const OnDrawData& partner, int iconFrame) const;

    AllianceData& alliance_;
    int tutorialId_;
    int prevBgmId_ = -1;

    std::array<int, 3> blockPanel_cnt_{};    // steps that each cover still slides
    int selectIndex_ = 0, changeIndex_ = 0;  // the slots being filled, and under the cursor
    int totalRequireCost_ = 0;

    Phase mpoint_index = Phase::Wait;
    int nowPanel_ = 0;               // the slot being presented; afterwards, how many are paid for
    int step_ = 0, anim_frame_ = 0;  // steps so far, and in this phase
    bool isTouch_ = false, isSuccess_ = false;
    NegotiationReel reel_;
    int alli_fukiId = -1;  // what the partner says
    int clerkPosX_ = 0;    // as last drawn
};

}  // namespace game
