#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class ClerkData;
class Clerk;

class SubFormClerkCard : public SubFormEx {
  public:
    SubFormClerkCard();

    virtual void OnDrawClerk(const OnDrawData&) {}
    int GetLevelX2Y() const { return -12 - frame_ / 4 % 3; }

    Text title_, shift_, salary_, levelUpCostText_, explain_, debugText_;
    std::array<Text, 3> parameters_;  // stamina, will, develop
    Color auraColor_{0, 0, 0};        // of the last two
    float expGauge_ = 0;
    int clerkLv_ = 0, lvMultiple_ = 1, weatherFrame_ = 0;
    bool showMaxLevel_ = false, showTrophy_ = false, showWeather_ = false, showDebug_ = false;
    bool showButton_ = false, showLevelUp_ = false, showLevelX2_ = false;
};

/// One clerk a page: to be renamed, trained and given a plan. Only one who is in this store can be trained.
/// Its result is the last page, or -1 when none was turned.
class SubFormClerkCardSub : public SubFormClerkCard {
  public:
    SubFormClerkCardSub(std::vector<int> clerkIds, int index);
    SubFormClerkCardSub(std::vector<Ref<Clerk>> human_l, int index);
    explicit SubFormClerkCardSub(const Ref<Clerk>& human) : SubFormClerkCardSub(std::vector{human}, 0) {}

    /// The levels that a clerk of this one can still reach.
    static int GetLvPotential(int currentLevel);

    bool Init() override;
    bool Update() override;
    void UpdatePage() override;
    bool OnClick(Key::ID keyId) override;
    void OnFinish() override { CompleteLevelUps(); }
    void OnDrawClerk(const OnDrawData& d) override;

  private:
    static constexpr int kLevelUpFrames = 64;

    ClerkData& Record() const;
    bool IsLevelingUp() const { return batchesLeft_ > 0; }
    void UpdateClerk();
    void SetMultiple(int levels);
    void StepMultiple(int step);
    void BuyLevels();
    void StartLevelUp();
    void AnimateLevelUp();
    void FixLevelUp();
    void CompleteLevelUps();
    void AskName();

    std::vector<int> clerkIds_;
    std::vector<Ref<Clerk>> human_l_;  // null for one who isn't here
    int currentClerkId_ = -1;
    Ref<Clerk> currentHuman_;
    int lvCommonMultiple_ = 1;  // the player's last choice, for the next clerk
    int batchesLeft_ = 0;       // of lvMultiple_ levels: paid, and not given yet
    int anim_frame_ = 0;
    float orgGauge_ = 0;
};

}  // namespace game
