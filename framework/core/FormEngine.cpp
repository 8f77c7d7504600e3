/*
 * Makes a form of the given style and attaches this engine before pushing it onto the stack.
 */
#include "framework/core/FormEngine.h"

#include "framework/core/FormManager.h"
#include "framework/core/TfFormBase.h"

namespace tarvex::framework {

void FormEngine::ShowForm(FormStyles style) {
    const auto form = Make<TfFormBase>(style);
    form->SetEngine(Self(this));
    FormManager::GetInstance().Push(form);
}

}  // namespace tarvex::framework
