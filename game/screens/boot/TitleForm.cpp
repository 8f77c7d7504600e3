#include "game/screens/boot/TitleForm.h"

#include "base/graphics/Graphics.h"
#include "framework/core/engines/TfTitleFormEngine.h"
#include "game/screens/boot/SubFormTitle.h"

namespace game {

bool TitleForm::Init() {
    MyFormBase::Init();
    subFormTitle_ = Make<SubFormTitleSub>();
    subFormTitle_->host_ = this;
    subFormTitle_->Init();
    GetEngine<TfTitleFormEngine>()->AllowReboot = true;
    ChangeState(STATE_MAIN);
    return true;
}

bool TitleForm::Update() {
    MyFormBase::Update();
    drawTitle_ = true;  // under the list of languages too; the save slots take it back
    subFormTitle_->Update();
    return true;
}

void TitleForm::Draw(Graphics& g) {
    MyFormBase::Draw(g);
    if (IsTop() || drawTitle_) subFormTitle_->Draw(g);
    if (IsTop())
        GetEngine<TfTitleFormEngine>()->DrawLanguageButtonIfNeeded(
            g, Graphics::ANCHOR_TOP | Graphics::ANCHOR_RIGHT);
}

bool TitleForm::Finish() {
    subFormTitle_->Finish();
    return MyFormBase::Finish();
}

}  // namespace game
