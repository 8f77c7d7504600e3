/*
 * Describes the partners and the ways to negotiate with them. A partner's gauge, challenge count,
 * revival timer and flags change in a game and are saved, while its texts, costs and scripts come
 * from the table. The completed flag and the timer together decide whether it can be challenged. A
 * way to negotiate has no state of its own, so a save keeps nothing of it.
 */
#pragma once

#include "game/data/BaseData.h"

namespace game {

struct AllianceState : Flag2State {
    int currentValue_ = 0;  // of the gauge
    int NegotiationChallengeCount = 0;
    // In steps. Above 0 it is counting, at 0 the next Update resets the gauge, and -1 is idle.
    int remainingTimeFrameUntilRevive_ = -1;

    // The order is that of the save, with the inherited flag2_ last. A new field goes after it, or
    // older values would be read into the wrong fields.
    static auto Saved(auto& s) {
        return std::tie(s.currentValue_, s.NegotiationChallengeCount, s.remainingTimeFrameUntilRevive_,
                        s.flag2_);
    }
};

/// A partner to be won by negotiation.
class AllianceData : public BaseData<AllianceData, AllianceState> {
  public:
    // Tested with Check; the FLAG2 bits below are kept in flag2_ and tested with Check2, so equal
    // numbers don't clash.
    static constexpr int FLAG_INIT = 1, FLAG_NOT_LOCAL = 2, FLAG_IMPORTANT = 4;
    static constexpr int FLAG2_FOUND = 1, FLAG2_COMPLETED = 2, FLAG2_NEW = 4, FLAG2_BOOST = 8,
                         FLAG2_PRECONSTRUCTING = 16, FLAG2_CONSTRUCTING = 32, FLAG2_POSTCONSTRUCTING = 64;
    enum class TalkType { Find, Success, Fail };

    static DataClass Describe();

    Text message_;
    Text altWord_;  // fills "<r>"
    Text hint_, findTalk_, successTalk_, failTalk_;
    int eventCustomerId_ = -1;
    int alliFrame_ = 0;
    int chip_ = -1;        // the sheet of its building's model, not the model's id
    int appearArea_ = -1;  // -1: any
    int gaugeInit_ = 0, gaugeMax_ = 1;
    int favoriteNegotiation_ = 0, negotiateCost_ = 0;
    int revivalTime_ = -1;  // in hours; -1: it can be won once only
    Script termsScript_, execScriptSuccess_, execScriptSuccessRate100_, execScriptFail_;

    bool isFound() const { return Check2(FLAG2_FOUND); }
    void SetFound(bool on) { SetFlag2(FLAG2_FOUND, on); }
    bool isCompleted() const { return Check2(FLAG2_COMPLETED); }
    void SetCompleted(bool on) { SetFlag2(FLAG2_COMPLETED, on); }
    bool isNew() const { return Check2(FLAG2_NEW); }
    bool isPreConstructing() const { return Check2(FLAG2_PRECONSTRUCTING); }
    bool isConstructing() const { return Check2(FLAG2_CONSTRUCTING); }
    bool isPostConstructing() const { return Check2(FLAG2_POSTCONSTRUCTING); }
    // A partner that may appear in any area never counts as local, whatever its flags.
    bool isApparentlyLocal() const { return appearArea_ != -1 && !Check(FLAG_NOT_LOCAL); }

    Text GetName() const { return Worded(name_); }
    Text GetMessage() const { return Worded(message_); }
    Text GetTalkText(TalkType type) const;

    bool IsNoLimitNumberOfExecution() const { return revivalTime_ != -1; }
    // A completed partner with a revival time is barred only while the timer is above 0. With the
    // timer still at -1 it could be challenged at once, so StartRevivalTimer has to be called for
    // the wait to hold.
    bool CanChallenge() const {
        return !isCompleted() || (IsNoLimitNumberOfExecution() && remainingTimeFrameUntilRevive_ <= 0);
    }
    void StartRevivalTimer();
    /// Once a step.
    void Update();

    // Hides BaseData's version, as the gauge begins at gaugeInit_, which differs by row, and not
    // at the state's default of 0.
    void NewGame();
    void OnDeserialized();

  private:
    Text Worded(const Text& source) const;
};

/// A way to negotiate.
class AllianceNegotiationData : public BaseData<AllianceNegotiationData> {
  public:
    static constexpr int REMOVE_SEBFRAME = 9;

    static DataClass Describe();

    int iconFrame_ = 0;
    // The default of -1 lets even a topic of 0 pass.
    int requireTopic_ = -1;  // the topic must be greater
    int requireMoney_ = 0;
    int plusValue_ = 0, favoritePlusValue_ = 0, addValue_ = 0;
    Text inProgressComment_, resultComment_;
};

}  // namespace game
