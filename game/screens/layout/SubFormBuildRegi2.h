#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class Building;

class SubFormBuildRegi2 : public SubFormEx {
  public:
    SubFormBuildRegi2();

    Text regiName_ = u"";
    int regiSebFrame_ = 0;
    bool showIsClose_ = false;  // in the present shift
    int buttonAlpha_ = 255;     // of the way to the schedule
};

/// A register that was touched: it leads to its products and to the schedule of all registers.
class SubFormBuildRegi2Sub : public SubFormBuildRegi2 {
  public:
    explicit SubFormBuildRegi2Sub(Building& building, int tutorialId = -1);

    bool Init() override;
    bool OnClick(Key::ID keyId) override;

  private:
    void UpdateRegisterInfo();

    Building& building_;
    bool showTutorial_;
    bool canSchedule_ = false;
};

}  // namespace game
