/*
 * Words a partner's texts and runs the countdown that makes a won partner open to negotiation
 * again. StartRevivalTimer sets the countdown, and Update takes one off at each step.
 */
#include "game/data/AllianceData.h"

#include "base/text/Language.h"
#include "game/data/Define.h"

namespace game {

Text AllianceData::Worded(const Text& source) const {
    // Both texts are translated before the swap, so a translation has to keep "<r>" for the word
    // to appear.
    return Language::LT(source).Replace(u"<r>", Language::LT(altWord_));
}

Text AllianceData::GetTalkText(TalkType type) const {
    switch (type) {
        case TalkType::Find:
            return Worded(findTalk_);
        case TalkType::Success:
            return Worded(successTalk_);
        case TalkType::Fail:
            return Worded(failTalk_);
    }
    return u"";
}

void AllianceData::StartRevivalTimer() {
    // A countdown under way is left alone, so a second call can't lengthen the wait.
    if (IsNoLimitNumberOfExecution() && remainingTimeFrameUntilRevive_ <= 0)
        remainingTimeFrameUntilRevive_ = revivalTime_ * Define::HOUR_FRAMES;
}

void AllianceData::Update() {
    if (remainingTimeFrameUntilRevive_ > 0) remainingTimeFrameUntilRevive_--;
    // Idle is -1, so the gauge is reset once only: a timer of 1 drops to 0 and goes on in the same
    // call, then becomes -1.
    if (remainingTimeFrameUntilRevive_ != 0) return;
    currentValue_ = 1;
    remainingTimeFrameUntilRevive_ = -1;
}

void AllianceData::NewGame() {
    // This sets the gauge to 0, so its starting value has to come after.
    BaseData::NewGame();
    currentValue_ = gaugeInit_;
}

void AllianceData::OnDeserialized() {
    currentValue_ = std::max(currentValue_, 0);
}

}  // namespace game
