#pragma once

#include "base/app/LanguageSelectForm.h"
#include "framework/core/TfFormBase.h"
#include "game/demo/ChipModel.h"

namespace game::demo {

class Store;

/// The player drags and zooms the store, touches people, and places and removes shelves.
class StoreForm : public TfFormBase {
  public:
    static constexpr FormState STATE_MAIN{0, u"STATE_MAIN", u"StoreForm", TfSoftLabel::MENU,
                                          TfSoftLabel::SYURYOU};

    StoreForm() : TfFormBase(FormStyles::Game) {}

    Text ClassName() const override { return u"StoreForm"; }
    bool Init() override;
    bool Update() override;
    void Draw(Graphics& g) override;
    bool ProcessEvent(const AppEvent& evt) override;

  private:
    void Touch(const Point& at);
    void ChooseLanguage();
    void TakeLanguage();
    void AskToQuit();

    Ref<Store> store_;
    Ref<LanguageSelectForm> languages_;  // while the player chooses
};

}  // namespace game::demo
