#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class SubFormManual : public SubFormEx {
  public:
    SubFormManual();

    Text manualText_, appName_;
    bool showCreditImg_ = false;
};

/// The pages of the manual, and a last one about the game.
class SubFormManualSub : public SubFormManual {
  public:
    SubFormManualSub();

    bool OnClick(Key::ID keyId) override;
    void UpdatePage() override;

  private:
    void ShowPage();
};

}  // namespace game
