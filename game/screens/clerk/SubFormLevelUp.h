#pragma once

#include "game/screens/base/SubFormEx.h"
#include "game/screens/clerk/ClerkRow.h"

namespace game {

/// The clerks of one store file past from the right, and a line of text scrolls in for each.
struct GrowthWalk {
    static constexpr int BG_WIDTH = 218, BG_HEIGHT = 96, WALK_DISTANT = 254, CLERK_GAP = 36, JUMP_WIDTH = 50,
                         JUMP_HEIGHT = 24;
    static constexpr int kSteps = 80, kStepsBetween = kSteps * CLERK_GAP / WALK_DISTANT, kLines = 6;
    /// A clerk is told of from here on.
    static constexpr int kTellX = (BG_WIDTH + JUMP_WIDTH) / 2;

    static constexpr int GetSteps(int clerks) { return kSteps + kStepsBetween * (clerks - 1); }
    /// False when the last has passed.
    bool Step();
    int GetX(int clerk) const {
        return WALK_DISTANT - (WALK_DISTANT + CLERK_GAP) * step / kSteps + CLERK_GAP * clerk;
    }

    int clerks = 0;
    int step = 0, scrolled = 0, wait = 0;
};

class SubFormLevelUp : public SubFormEx {
  public:
    enum TimeLineEventId { ANIME, LIST };
    static constexpr int kList = 25;
    struct Growth {
        int mapId_ = 0, addLv_ = 0;
        Text addExp_, shift_, line_;
        Color color_;
    };

    SubFormLevelUp();

    bool IsWalking() const { return !IsOnTimeLineFrame(LIST); }
    // By the lines in view
    Text GetLine(int line) const {
        return RowOfLine(line) == -1 ? Text(u"") : growths_[RowOfLine(line)].line_;
    }
    Color GetLineColor(int line) const {
        return RowOfLine(line) == -1 ? Color() : growths_[RowOfLine(line)].color_;
    }
    // By row
    Text GetAddExp(int row) const { return growths_[row].addExp_; }
    Text GetShift(int row) const { return growths_[row].shift_; }
    int GetNumImgId(int row) const;
    void OnDrawClerk(const OnDrawData& d);
    void OnDrawClerkAvatar(const OnDrawData& d);

    std::vector<ClerkRow> rows_;   // store by store
    std::vector<Growth> growths_;  // one for each
    GrowthWalk walk_;
    int firstWalker_ = 0;  // its row
    Text levelText_, season_, salary_;
    bool showSeasonSalaryText_ = false;

  private:
    /// -1 for none.
    int RowOfLine(int line) const;
};

/// What the clerks have gained since the last report, which closing this one forgets.
class SubFormLevelUpSub : public SubFormLevelUp {
  public:
    SubFormLevelUpSub(bool isAllMap, bool fromMiniGame) : isAllMap_(isAllMap), isOnlyShiftIn_(fromMiniGame) {}

    /// Tells when the area of that key begins and ceases to be held.
    static void UpdateTouchState(const TouchEvent& e, Key::ID keyId,
                                 const std::function<void(bool)>& SetState);

    bool Init() override;
    bool Update() override;
    bool OnTouchEvent(TouchEvent& e) override;
    void OnHold(Key::ID keyId) override { isKeyHeld_ = isKeyHeld_ || keyId == Key::SELECT; }
    bool OnClick(Key::ID keyId) override;
    bool OnSelectedScrollList(int /*id*/) override { return false; }
    void OnFinish() override;

  private:
    void InitClerkList(int mapId);
    void InitSalary();
    /// Of the store after the one that has walked.
    void StartNextWalk();
    void Walk();

    bool isAllMap_, isOnlyShiftIn_;
    bool isFirstUpdated_ = false, isTouch_ = false, isKeyHeld_ = false;
    int prevBgmId_ = -1, touchCount_ = 0;
};

}  // namespace game
