/*
 * Turns names into screens and puts finished screens on the form stack. The three ways of pushing
 * differ in the form they push from, and each first marks whether the player asked for the screen.
 */
#include "game/shell/Screens.h"

#include "base/port/Log.h"
#include "framework/core/FormManager.h"
#include "framework/core/TfFormBase.h"
#include "game/shell/MainScreen.h"

namespace game::screens {
namespace {

// Writes to the form, so callers rule out null first. It must come before the push, so that the
// form is already marked when it arrives.
Ref<TfFormBase> Mark(Ref<TfFormBase> form, bool isAskedFor) {
    form->opensByItself_ = !isAskedFor;
    return form;
}

}  // namespace

Ref<TfFormBase> Missing(const Text& name) {
    Log::Info(Concat(u"No screen is registered as ", name));
    return nullptr;
}

Ref<TfFormBase> CreateByName(const Text& name) {
    const auto maker = byName.find(name);
    return maker == byName.end() ? Missing(name) : maker->second();
}

// Without a main screen the form is dropped and null comes back, even if the form itself was made.
Ref<TfFormBase> Push(Ref<TfFormBase> form, bool isAskedFor) {
    MainScreen* main = MainScreen::Current();
    if (!main || !form) return nullptr;
    main->Form().Push(Mark(form, isAskedFor));
    return form;
}

Ref<TfFormBase> PushOnTop(Ref<TfFormBase> form, bool isAskedFor) {
    if (!form) return form;
    FormManager& forms = FormManager::GetInstance();
    forms.Push(forms.GetCurrentForm(), Mark(form, isAskedFor));
    return form;
}

Ref<TfFormBase> PushAboveAll(Ref<TfFormBase> form) {
    if (!form) return form;
    FormManager::GetInstance().Push(Mark(form, false));
    return form;
}

}  // namespace game::screens
