#include "game/shell/Screens.h"

#include "base/port/Log.h"
#include "framework/core/FormManager.h"
#include "framework/core/TfFormBase.h"
#include "game/shell/MainScreen.h"

namespace game::screens {

Ref<TfFormBase> Missing(const Text& name) {
    Log::Info(Concat(u"No screen is registered as ", name));
    return nullptr;
}

Ref<TfFormBase> CreateByName(const Text& name) {
    const auto maker = byName.find(name);
    return maker == byName.end() ? Missing(name) : maker->second();
}

Ref<TfFormBase> Push(Ref<TfFormBase> form, bool isAskedFor) {
    MainScreen* main = MainScreen::Current();
    if (!main || !form) return nullptr;
    form->opensByItself_ = !isAskedFor;
    main->Form().Push(form);
    return form;
}

Ref<TfFormBase> PushOnTop(Ref<TfFormBase> form, bool isAskedFor) {
    if (!form) return form;
    form->opensByItself_ = !isAskedFor;
    FormManager& forms = FormManager::GetInstance();
    forms.Push(forms.GetCurrentForm(), form);
    return form;
}

Ref<TfFormBase> PushAboveAll(Ref<TfFormBase> form) {
    if (!form) return form;
    form->opensByItself_ = true;
    FormManager::GetInstance().Push(form);
    return form;
}

}  // namespace game::screens
