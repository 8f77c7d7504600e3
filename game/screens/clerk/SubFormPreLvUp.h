#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class ClerkData;
class Clerk;

class SubFormPreLvUp : public SubFormEx {
  public:
    SubFormPreLvUp();

    virtual void OnDrawClerk(const OnDrawData&) {}

    int pointLeft_ = 0;
    std::array<Text, 3> currentPoint_, plusPointText_;  // stamina, will, develop
    Text explainText_;
};

/// Shares out the points of a clerk's coming levels. Each press changes the clerk's plan at once.
class SubFormPreLvUpSub : public SubFormPreLvUp {
  public:
    explicit SubFormPreLvUpSub(const Clerk& human);

    /// What a point does for that parameter, or with -2 that there is no room for one; else empty.
    static Text GetExplainText(int bonusType);

    bool Init() override;
    bool OnClick(Key::ID keyId) override;
    bool OnSelectBack() override;
    void OnDrawClerk(const OnDrawData& d) override;

  private:
    void Plan(int param, int step);
    void ShowPlan();

    ClerkData& clerk_;
    int mapId_;
};

}  // namespace game
