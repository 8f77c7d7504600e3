#include "game/screens/boot/TitleForm.h"

#include "base/graphics/Graphics.h"
#include "framework/core/TfTitleFormEngine.h"
#include "game/shell/Screens.h"

namespace game {

bool TitleForm::Init() {
    MyFormBase::Init();
    subFormTitle_ = screens::Create(screens::Title{});
    if (subFormTitle_) subFormTitle_->Init();
    ChangeState(STATE_MAIN);
    return true;
}

bool TitleForm::Update() {
    MyFormBase::Update();
    if (subFormTitle_) subFormTitle_->Update();
    return true;
}

void TitleForm::Draw(Graphics& g) {
    MyFormBase::Draw(g);
    if (subFormTitle_ && (IsTop() || drawTitle_)) subFormTitle_->Draw(g);
    if (IsTop())
        GetEngine<TfTitleFormEngine>()->DrawLanguageButtonIfNeeded(
            g, Graphics::ANCHOR_TOP | Graphics::ANCHOR_RIGHT);
}

bool TitleForm::Finish() {
    if (subFormTitle_) subFormTitle_->Finish();
    return MyFormBase::Finish();
}

}  // namespace game
