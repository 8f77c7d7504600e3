/*
 * Runs a negotiation from the choice of methods to its result. While it waits, the player fills
 * the slots, whose ids are kept in PlayerData. An attempt then goes through the phases Travel,
 * Present, React and Gauge, the last three repeating for each filled slot, and on to Curtain, Reel
 * and Result. Update moves this along by steps, which Enter counts afresh for every phase, while
 * the time line plays the pictures and is sent to the matching frame. A win closes the screen with
 * AppData::Yes, and a failure leads back to the choice.
 */
#include "game/screens/alliance/SubFormAllianceChallenge.h"

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/PlayerData.h"
#include "game/screens/alliance/SubFormAllianceNegotiationList.h"
#include "game/screens/base/Screen.h"
#include "game/screens/clerk/SubFormLevelUp.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/store/business/AllianceManager.h"

namespace game {
namespace {

constexpr Color kTooDear{136, 16, 32};  // on the green button

AllianceManager& Alliances() {
    return AllianceManager::GetInstance();
}

}  // namespace

SubFormAllianceChallengeSub::SubFormAllianceChallengeSub(int allianceId, int tutorialId)
    : alliance_(Data::allianceData[allianceId]), tutorialId_(tutorialId) {}

// Null stands for an empty slot, and likewise for an index past the end, which nowPanel_ reaches
// after the last slot.
const AllianceNegotiationData* SubFormAllianceChallengeSub::MethodIn(int slot) {
    const auto& slots = PlayerData::GetInstance().negotiation_id_;
    return slot < std::ssize(slots) ? Data::allianceNegotiationData.Find(slots[slot]) : nullptr;
}

// The current slot must hold a method, since the result of MethodIn is used without a test.
bool SubFormAllianceChallengeSub::IsLiked() const {
    return Alliances().SastisfyJudge(alliance_.id_, MethodIn(nowPanel_)->id_) == AllianceManager::JUDGE_LIKE;
}

bool SubFormAllianceChallengeSub::Init() {
    Trace(u"Alliance : ", alliance_.id_);
    selectAlliance_ = alliance_.GetName();
    message_ = alliance_.GetMessage();
    // A partner without an area gives a negative id, which would be no frame of the picture, so
    // the first one is shown.
    regionframe_ = std::max(Alliances().GetAreaId(alliance_.id_), 0);
    // Writes back what was chosen last time. An id that no longer leads to a method becomes
    // NEGOTIATION_ID_NONE, and the covers of the filled slots slide open as the screen starts.
    for (int slot = 0; slot < std::ssize(rows_); ++slot)
        FillSlot(slot, MethodIn(slot) ? MethodIn(slot)->id_ : AllianceManager::NEGOTIATION_ID_NONE);
    // This has to be read before PrepareAttempt starts the music of the negotiation, or OnFinish
    // would have nothing to go back to.
    prevBgmId_ = AppData::GetPlayingBgm();
    keyFocus_.IsShowFinger = false;
    PrepareAttempt();
    return SubFormAllianceChallenge::Init();
}

bool SubFormAllianceChallengeSub::Update() {
    // The key for going back is offered only while the player chooses.
    defaultSoftId2_ = IsWaiting() ? SoftLabel::MODORU : SoftLabel::NONE;
    SubFormAllianceChallenge::Update();
    // Both the base class and a step can finish the screen, the latter through Settle. Hence the
    // two tests: after that, neither the reel nor the display may be touched.
    if (!IsFinished()) RunSteps();
    if (IsFinished()) return true;
    // The reel moves once per update, outside RunSteps, so holding the screen does not make it
    // faster.
    if (IsOnTimeLineFrame(SLOT)) reel_.Step();
    if (mpoint_index == Phase::React && anim_frame_ == 0)  // a hurried frame may pass it by
        AppData::PlaySe(IsLiked() ? SoundDefine::AllianceLike : SoundDefine::AllianceNegotiate);
    UpdateDisplay();
    return true;
}

void SubFormAllianceChallengeSub::OnFinish() {
    // Leaving in the middle of an attempt still has its price. After a settled win result_ is Yes,
    // and after a failure the phase is Wait again, so neither is charged a second time.
    const bool isBrokenOff = !IsWaiting() && result_ != AppData::Yes;
    if (isBrokenOff && nowPanel_ > 0) {  // else nothing has been presented yet
        // From the curtain on the reel exists, and it is played to its end unseen. At a rate of
        // 100 all its cells win, which agrees with Decide. In Phase::Result the outcome has
        // already been set by ShowResult.
        if (mpoint_index == Phase::Curtain || mpoint_index == Phase::Reel) isSuccess_ = reel_.RunOut();
        TakeOutcome();
    }
    if (prevBgmId_ == -1) AppData::StopBgm();
    AppData::PlayBgm(prevBgmId_);
    alliance_.SetFlag2(AllianceData::FLAG2_NEW, false);
}

// --- Choosing ----------------------------------------------------------------------------------------------

void SubFormAllianceChallengeSub::PrepareAttempt() {
    AppData::PlayBgm(SoundDefine::BgmAllianceChallenge);
    GotoTimeLineFrame(WAIT);
    Enter(Phase::Wait);
    nowPanel_ = 0;
    canListTouch_ = true;
    panelResultText_ = u"";
    // RaiseGauge writes its gains to currentValue_, so a new attempt starts from the value stored
    // there, not from zero.
    SetGauge(alliance_.currentValue_);
    // Money may have been spent on the attempt before, so the colour of the price is worked out
    // again.
    UpdateRequireCost();
    UpdateDisplay();
}

void SubFormAllianceChallengeSub::FillSlot(int slot, int negotiationId) {
    // The id is stored first because MethodIn reads it from there.
    PlayerData::GetInstance().negotiation_id_[slot] = negotiationId;
    const AllianceNegotiationData* method = MethodIn(slot);
    Trace(u"Index ", slot, u" NegotiationId ", negotiationId, u" OffSet ",
          method ? Alliances().GetNegotiationOffsetValue(alliance_.id_, negotiationId) : 0);
    Row& row = rows_[slot];
    // The cover moves if there is a method to reveal or if it is open and has to close. An empty
    // slot that is already covered stays still.
    if (method || row.panelPosY_ != 0) blockPanel_cnt_[slot] = BLOCK_ANIM;
    row.showNegotiationCost_ = method != nullptr;
    row.favoriteStarVisibles_ = method && negotiationId == alliance_.favoriteNegotiation_;
    row.negotialtionName_ = method ? method->name_ : Text(u"");
    if (!method) return;  // the old picture stays until the cover is over it
    row.negotiationSebFrame_ = method->iconFrame_;
    row.negotiationCost_ = YEN(method->requireMoney_);
}

void SubFormAllianceChallengeSub::TakeChoice(int result) {
    // The list closes with -1 when nothing was picked, and the slot keeps its method.
    if (result == -1) return;
    const bool removes = result == SubFormAllianceNegotiationListSub::REMOVE_RESULT;
    FillSlot(selectIndex_, removes ? AllianceManager::NEGOTIATION_ID_NONE : result);
    UpdateRequireCost();
}

void SubFormAllianceChallengeSub::UpdateRequireCost() {
    totalRequireCost_ = Alliances().CalcRequireCost(alliance_.id_);
    negotiationText_ = LT(u"<0> で交渉", YEN(totalRequireCost_));
    // The button stays visible when the money is short; the dark red warns the player, and OnTouch
    // makes the actual demand.
    negotiationTextColor_ = AppData::CheckMoney(totalRequireCost_) ? layout::kBlack : kTooDear;
}

// Shows a value without storing it, so RaiseGauge can pass every stage in between.
void SubFormAllianceChallengeSub::SetGauge(int value) {
    gauge_ = AllianceManager::GetGauge(alliance_, value);
    successRate_ = Concat(AllianceManager::GetShownRate(alliance_, value), u" ");
}

void SubFormAllianceChallengeSub::SlideCovers() {
    for (int slot = 0; slot < std::ssize(rows_); ++slot) {
        if (blockPanel_cnt_[slot] == 0) continue;
        // The count falls to 0, so the last step puts the cover at exactly PANEL_SIZE for a filled
        // slot and at 0 for an empty one. Multiplying before dividing keeps the stages between,
        // which whole numbers would otherwise lose.
        const int left = --blockPanel_cnt_[slot] * PANEL_SIZE / BLOCK_ANIM;
        rows_[slot].panelPosY_ = MethodIn(slot) ? PANEL_SIZE - left : left;
    }
}

void SubFormAllianceChallengeSub::UpdateDisplay() {
    constexpr int kHeartsFromRate = 80;
    showHeart_ = Alliances().CalcSuccessRate(alliance_.id_) >= kHeartsFromRate;
    // On the way the time line hides it, and its place stays empty.
    showNegotiationButton_ =
        mpoint_index <= Phase::Travel && std::ranges::any_of(rows_, &Row::showNegotiationCost_);
    // The slot being presented is drawn at about half strength, 128 of 255, as its icon is on its
    // way to the partner.
    for (int slot = 0; slot < std::ssize(rows_); ++slot)
        rows_[slot].negotiationAlpha_ = IsPresenting() && slot == nowPanel_ ? 128 : 255;
}

// --- Input -------------------------------------------------------------------------------------------------

bool SubFormAllianceChallengeSub::OnTouchEvent(TouchEvent& e) {
    // Keeps isTouch_ in step with whether the large button over the stage is held down, which
    // RunSteps reads.
    SubFormLevelUpSub::UpdateTouchState(e, Key::USER1, [&](bool held) { isTouch_ = held; });
    return SubFormAllianceChallenge::OnTouchEvent(e);
}

bool SubFormAllianceChallengeSub::OnClick(Key::ID keyId) {
    if (keyId == Key::SELECT) StopReel();
    SubFormAllianceChallenge::OnClick(keyId);
    return false;
}

bool SubFormAllianceChallengeSub::OnTouch(Key::ID keyId) {
    Trace(u"OnTouch keyId = ", keyId);
    if (keyId == Key::USER1) StopReel();
    // The demand for money comes last, so it is made just when the attempt would otherwise start.
    if (keyId == Key::_0 && IsWaiting() && showNegotiationButton_ && AppData::DemandMoney(totalRequireCost_))
        StartAttempt();
    return false;
}

void SubFormAllianceChallengeSub::OnChangeSelectScrollList(int id) {
    Trace(u"Change ", id);
    // During an attempt the cursor's index is frozen, and it is back on the same slot afterwards.
    if (IsWaiting()) changeIndex_ = id;
}

bool SubFormAllianceChallengeSub::OnSelectedScrollList(int id) {
    Trace(u"Select ", id);
    // A slot cannot be changed while a cover is still sliding, as FillSlot would restart the
    // movement halfway.
    if (dialog_ || !IsWaiting() || std::ranges::max(blockPanel_cnt_) > 0) return false;
    selectIndex_ = changeIndex_ = id;
    AppData::PlaySe(SoundDefine::ClickAndOpen);
    const int chosen = PlayerData::GetInstance().negotiation_id_[id];
    // The answer arrives after the list has closed, so TakeChoice relies on selectIndex_ to know
    // which slot it is for.
    Push(Make<SubFormAllianceNegotiationListSub>(alliance_.id_, chosen),
         [this](TfFormBase& picker) { TakeChoice(picker.result_); });
    return false;
}

// --- The attempt -------------------------------------------------------------------------------------------

void SubFormAllianceChallengeSub::StartAttempt() {
    AppData::PlaySe(SoundDefine::Decide);
    // Clearing isTouch_ keeps a touch from before the start from hurrying the journey.
    canListTouch_ = isTouch_ = false;
    Enter(Phase::Travel);
    GotoTimeLineFrame(MOVE);
    int& attempts = PlayerData::GetInstance().alliance_nego_num;
    attempts = port::SaturatingAdd(attempts, 1);
}

/// Holding the screen hurries all but the time line, the reel and the result.
void SubFormAllianceChallengeSub::RunSteps() {
    // Four steps at once while held. The result is left out, so Settle cannot be followed by
    // further steps in the same frame.
    const int steps = isTouch_ && !IsWaiting() && mpoint_index != Phase::Result ? 4 : 1;
    const int timeLineFrame = currentTimeLineFrameId_;
    for (int i = 0; i < steps; ++i) {
        Update1Frame();
        // Once the time line plays or has been sent elsewhere, the remaining steps are dropped, so
        // that they do not eat into the section that has just begun.
        if (isPlayTimeLine_ || currentTimeLineFrameId_ != timeLineFrame) return;
    }
}

void SubFormAllianceChallengeSub::Update1Frame() {
    step_ = (step_ + 1) % std::numeric_limits<int>::max();
    SlideCovers();
    switch (mpoint_index) {
        case Phase::Wait:
            return;
        case Phase::Travel:
            return Travel();
        case Phase::Present:
        case Phase::React:
        case Phase::Gauge:
            return StepPresentation();
        case Phase::Curtain:
            return Decide();
        case Phase::Reel:
            // The reel is moved by Update; this merely waits for it.
            if (!reel_.IsAtRest()) return;
            Trace(u"SLOT DONE !", reel_.HasWon());
            return ShowResult(reel_.HasWon());
        case Phase::Result:
            if (++anim_frame_ == RESULT_ANIM) Settle();
            return;
    }
}

// The one place where the phase changes. The counter starts again even if the phase stays the
// same, which Travel needs for its second half.
void SubFormAllianceChallengeSub::Enter(Phase phase) {
    mpoint_index = phase;
    anim_frame_ = 0;
    showGaugeIcon_ = phase == Phase::Gauge;
}

void SubFormAllianceChallengeSub::Travel() {
    // The journey has two parts in a single phase, told apart by the time line: MOVE_FRAME steps
    // on the way, then ARRIVE_FRAME steps at the partner's. The first leads to ARRIVAL and the
    // second to START and the first slot.
    const bool isOnTheWay = IsOnTimeLineFrame(MOVE);
    if (++anim_frame_ < (isOnTheWay ? MOVE_FRAME : ARRIVE_FRAME)) return;
    GotoTimeLineFrame(isOnTheWay ? ARRIVAL : START);
    Enter(isOnTheWay ? Phase::Travel : Phase::Present);
}

void SubFormAllianceChallengeSub::StepPresentation() {
    const AllianceNegotiationData* method = MethodIn(nowPanel_);
    // An empty slot is passed over at once, without a sound or an animation.
    if (!method) return NextSlot(false);
    ++anim_frame_;
    if (mpoint_index == Phase::Gauge) return RaiseGauge();
    if (mpoint_index == Phase::React) {
        if (anim_frame_ < CHARA_ANIM) return;
        Enter(Phase::Gauge);
        // The icon and the partner's comment change together as the gauge starts, after CHARA_ANIM
        // steps of reaction.
        gaugeIconFrame_ = IsLiked() ? 3 : 1;
        // The text stays under the stage until the next method replaces it or NextSlot clears it.
        panelResultText_ = method->resultComment_;
    } else if (anim_frame_ == 1) {
        panelResultText_ = method->inProgressComment_;
        AppData::PlaySe(SoundDefine::AlliancePresent);
    } else if (anim_frame_ == PANEL_ANIM) {
        BeginReaction();
    }
}

void SubFormAllianceChallengeSub::BeginReaction() {
    constexpr std::array kLikedRemarks{16, 7, 11};
    constexpr std::array kPlainRemarks{18, 20};
    Enter(Phase::React);
    // The numbers are ids of remarks, and one is drawn at random from the list that fits his
    // opinion. It is kept in a field because drawing it anew in every frame would make the balloon
    // flicker.
    alli_fukiId = IsLiked() ? IListExtension::Random(kLikedRemarks) : IListExtension::Random(kPlainRemarks);
}

void SubFormAllianceChallengeSub::RaiseGauge() {
    const int gain = Alliances().GetNegotiationOffsetValue(alliance_.id_, MethodIn(nowPanel_)->id_);
    // The share of the gain grows with the steps, starting from a currentValue_ that stays
    // unchanged until the end. A gain of 12 has added 6 halfway and all 12 at GAUGE_ANIM. The
    // clamp holds it between empty and full.
    const int value =
        AppData::Clamp(alliance_.currentValue_ + gain * anim_frame_ / GAUGE_ANIM, 0, alliance_.gaugeMax_);
    const bool isFull = value >= alliance_.gaugeMax_;
    SetGauge(value);
    // The exchange sets the flag and returns its old value, so the sound is played when the gauge
    // first becomes full and not at every step after that.
    if (isFull && !std::exchange(showWinningEffect_, true)) AppData::PlaySe(SoundDefine::AllianceGaugeFull);
    if (anim_frame_ < GAUGE_ANIM) return;
    alliance_.currentValue_ = value;
    // A full gauge ends the presentation early, and the methods left over are not presented.
    NextSlot(isFull);
}

void SubFormAllianceChallengeSub::NextSlot(bool isGaugeFull) {
    // nowPanel_ now counts the slots that have been dealt with. If the first of three fills the
    // gauge it stands at 1, and TakeOutcome hands that number to Pay.
    if (++nowPanel_ < std::ssize(rows_) && !isGaugeFull) return Enter(Phase::Present);
    Enter(Phase::Curtain);
    // The reel is made after the last gain has been stored, so its number of winning cells matches
    // the final rate.
    reel_ = NegotiationReel(Alliances().CalcSuccessRate(alliance_.id_));
    panelResultText_ = u"";
    AppData::GetInstance().PlayJingle(SoundDefine::AllianceDrumroll);
    GotoTimeLineFrame(CURTAIN_DOWN, true);
}

void SubFormAllianceChallengeSub::Decide() {
    if (!IsOnTimeLineFrame(DECISION)) return;
    // A certain success needs no reel, so the time line goes from DECISION straight to the result.
    if (Alliances().CalcSuccessRate(alliance_.id_) >= 100) return ShowResult(true);
    Enter(Phase::Reel);
    GotoTimeLineFrame(SLOT);
}

void SubFormAllianceChallengeSub::StopReel() {
    // Reached by the key and by touch alike. Once the reel is braking a second press is ignored,
    // as another Stop would choose a new distance.
    if (mpoint_index != Phase::Reel || !reel_.IsSpinning()) return;
    AppData::PlaySe(SoundDefine::SlotButton);
    reel_.Stop();
}

void SubFormAllianceChallengeSub::ShowResult(bool success) {
    // Set at the start of the result, not at its end, so that OnFinish knows the outcome if the
    // player leaves during the animation.
    isSuccess_ = success;
    Enter(Phase::Result);
    AppData::GetInstance().PlayJingle(success ? SoundDefine::JingleAllianceWin
                                              : SoundDefine::JingleAllianceLose);
    GotoTimeLineFrame(success ? SUCCESS : FAIL, true);
}

/// Only the methods that were presented are paid for.
void SubFormAllianceChallengeSub::TakeOutcome() {
    Alliances().Pay(alliance_.id_, nowPanel_);
    if (!isSuccess_) return;
    Alliances().Conclude(alliance_.id_);
    // Tells the list behind this screen to close too, and keeps OnFinish from taking the same
    // outcome again.
    result_ = AppData::Yes;
}

void SubFormAllianceChallengeSub::Settle() {
    TakeOutcome();
    if (isSuccess_) {
        Pop(false);
        return;
    }
    // A failure does not close the screen: its story is told, then everything is set back to the
    // choice with the slots still filled.
    TellFailure();
    PrepareAttempt();
    ++alliance_.NegotiationChallengeCount;
}

void SubFormAllianceChallengeSub::TellFailure() {
    // The explanation is given at the first failure only, as a talk, or as an event when a
    // tutorial is running.
    if (PlayerData::GetInstance().FirstTime(PlayerData::EVENT_ACT_INIT_ALLIANCE_FAIL)) {
        if (tutorialId_ == -1) {
            screens::OpenOnTop(screens::Talk{TalkData::INIT_ALLIANCE_FAIL, u""});
        } else {
            ScriptEvent::ExecEvent(EventData::INIT_ALLIANCE_NEGOTIATION_FAIL);
        }
    }
    // The partner's own script follows every failure, including the first.
    Alliances().ExecuteFailScript(alliance_.id_);
}

}  // namespace game
