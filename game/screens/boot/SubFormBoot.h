#pragma once

#include "game/screens/base/SubFormEx.h"

namespace game {

class SubFormBoot : public SubFormEx {
  public:
    SubFormBoot();

    float GetGauge() const { return static_cast<float>(progress_) / 100; }

    int progress_ = 0;  // percent
};

/// The loading screen. Only the package "boot" is there while it is shown.
class SubFormBootSub : public SubFormBoot {
  public:
    void Draw(Graphics& g) override;
};

}  // namespace game
