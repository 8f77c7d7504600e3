/*
 * Owns the title sub form and passes Init, Update, Draw and Finish on to it. With another form
 * above, the title is still drawn while drawTitle_ is set, and Update sets it anew on every pass.
 */
#include "game/screens/boot/TitleForm.h"

#include "base/graphics/Graphics.h"
#include "framework/engine/TfTitleFormEngine.h"
#include "game/screens/boot/SubFormTitle.h"
#include "host/Display.h"

namespace game {

bool TitleForm::Init() {
    MyFormBase::Init();
    host::display::SetTitle(LT(u"ほしぞら商会").ToUtf8());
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
    // Under another form the title may still show, but this button doesn't.
    if (IsTop())
        GetEngine<TfTitleFormEngine>()->DrawLanguageButtonIfNeeded(
            g, Graphics::ANCHOR_TOP | Graphics::ANCHOR_RIGHT);
}

// Arriving lasts for as long as the title's time line plays.
bool TitleForm::IsArriving() const {
    return subFormTitle_->isPlayTimeLine_;
}

bool TitleForm::Finish() {
    subFormTitle_->Finish();
    return MyFormBase::Finish();
}

}  // namespace game
