#pragma once

#include "game/screens/base/MyFormBase.h"

namespace game {

class SubFormTitleSub;

/// Holds the title screen, its soft keys and the button for the language.
class TitleForm : public MyFormBase {
  public:
    static constexpr FormState STATE_MAIN{0, u"STATE_MAIN", u"game.TitleForm", TfSoftLabel::SITE,
                                          TfSoftLabel::SYURYOU};

    TitleForm() : MyFormBase(FormStyles::Title) {}

    Text ClassName() const override { return u"TitleForm"; }
    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;
    bool Finish() override;
    bool IsArriving() const override;

    bool drawTitle_ = false;  // under another form too

  private:
    Ref<SubFormTitleSub> subFormTitle_;
};

}  // namespace game
