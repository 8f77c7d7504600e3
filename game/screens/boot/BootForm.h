#pragma once

#include "game/screens/base/MyFormBase.h"

namespace game {

class SubFormBootSub;

/// The first form: it has the packages, the tables and the atlas loaded behind the loading screen, and then
/// gives way to the title.
class BootForm : public MyFormBase {
  public:
    BootForm() : MyFormBase(FormStyles::Boot) {}

    Text ClassName() const override { return u"BootForm"; }
    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;
    bool Finish() override;
    bool IsArriving() const override { return true; }

  private:
    Ref<SubFormBootSub> subFormBoot_;
};

}  // namespace game
