#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class SubFormRivalbattle : public SubFormEx {
  public:
    using Marks = std::array<int, 3>;  // their alphas

    SubFormRivalbattle();
    virtual void OnDrawBiniko(const OnDrawData&) {}
    virtual void OnDrawRivalClerk(const OnDrawData&) {}

    Text playerName_, storeSalesText_, rivalSalesText_;
    Marks storeResultAlpha_{}, rivalResultAlpha_{};
    int winLosePosY_ = 0, winLoseAlpha_ = 0, binikoPosX_ = -60, rivalPosX_ = 60, rivalFrame_ = 0;
    bool showWin_ = false, showStoreSales_ = false, showRivalSales_ = false;
};

/// One round of the battle of sales. It is decided as it opens, and counts as it closes.
class SubFormRivalbattleSub : public SubFormRivalbattle {
  public:
    /// By the frames at which they begin.
    enum ANIM { MOVE_IN = 20, PLAYER_SALES = 40, RIVAL_SALES = 60, RESULT = 120 };

    bool Init() override;
    bool Update() override;
    bool OnClick(Key::ID keyId) override;
    void OnDrawBiniko(const OnDrawData& data) override;
    void OnDrawRivalClerk(const OnDrawData& data) override;

    bool isWin_ = false;
    int anim_cnt_ = 0;

  private:
    void ShowResult();

    std::vector<int> rivalClerkId_;
    int storeResultIndex = 0, rivalResultIndex = 0;  // rounds won before
    bool isResultShown_ = false;
};

}  // namespace game
