/*
 * Shows network errors in a dialog, and wraps the text input panel in a form whose result stays
 * readable after it closes.
 */
#include "game/screens/online/Forms.h"

#include "base/app/dialogs/MainPanel.h"
#include "base/text/Language.h"
#include "framework/core/FormManager.h"
#include "game/screens/base/SubForm.h"

namespace game {

void HttpForm::ShowError(const Text& error) {
    FormManager::GetInstance().Push(SubForm::MakeDialog(Language::LT(error), u"OK"));
}

// Only builds the form; the caller has to push it.
Ref<KeyboardForm> KeyboardForm::MakeKeyboardForm(int inputID, const Text& title, const Text& text,
                                                 int maxLength) {
    const auto form = Make<KeyboardForm>();
    form->inputID_ = inputID;
    form->title_ = title;
    form->text_ = text;
    form->maxLength_ = maxLength;
    return form;
}

bool KeyboardForm::Init() {
    SetSoftLabel(TfSoftLabel::EMPTY, TfSoftLabel::EMPTY);
    return MyFormBase::Init();
}

bool KeyboardForm::Update() {
    // Update keeps being called while the panel is up, so the flag lets it open just once.
    if (std::exchange(started_, true)) return true;
    // The callback holds a Ref to the form, which keeps it alive until the panel answers. A null
    // text means that the player went back. The results are set before Pop, so they are ready when
    // the form closes.
    Make<MainPanel>(title_, text_, maxLength_, FepPanel::TextBox::KANA, nullptr)
        ->Show(canvas_(), [self = Self(this)](const Text& typed) {
            self->isChange_ = !typed.IsNull();
            self->resultText_ = typed ? typed : self->text_;
            self->Pop();
        });
    return true;
}

}  // namespace game
