/*
 * Carries out the steps of game forms: DoMethod passes Init, Update, Draw and Finish to helpers
 * that call the form's engine before and after the form, while Resume and Suspend go to the form
 * directly. Update stops early when a job or the engine says so, Draw when the engine refuses or a
 * dialog is covered. The rest serves the frame as a whole: the developers' slow key, floating
 * components, app events and the script that goes on after a wait.
 */
#include "framework/core/FormManager.h"

#include "base/app/CommonControl.h"
#include "base/app/forms/UIComponent.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/input/SurfaceBase.h"
#include "base/port/Config.h"
#include "base/port/Profiler.h"
#include "base/resources/Tarvexlib.h"
#include "framework/core/FormEngine.h"
#include "framework/core/GameScreen.h"
#include "framework/core/TfFormBase.h"
#include "framework/data/ScriptEngine.h"

#include <limits>
#include <utility>

namespace tarvex::framework {
namespace {

constexpr int kDialogSize = 240;

Profiler::Controller Sample(const TfFormBase& form, std::u16string_view step) {
    // The name is put together only while profiling, to spare other runs a new text for each step.
    return Profiler::BeginSample(Profiler::Enabled() ? Concat(form.ClassName(), step) : Text());
}

struct ViewSize {
    int width = 0, height = 0;
};
ViewSize SizeOfView() {
    const SurfaceBase* view = GameScreen::GetInstance().GetView();
    return view ? ViewSize{view->GetGameWidth(), view->GetGameHeight()} : ViewSize{};
}

}  // namespace

FormManager::FormManager() {
    SetTargetFps(FrameRate);
}

FormManager& FormManager::GetInstance() {
    return Checked(static_cast<FormManager*>(FormManagerBase::GetInstance()));
}

// --- Steps of the forms ------------------------------------------------------------------------------------

bool FormManager::DoMethod(const Ref<FormBase>& base, CallMethodType method, Graphics* g) {
    const Ref<TfFormBase> form = As<TfFormBase>(base);
    if (!form) return FormManagerBase::DoMethod(base, method, g);
    switch (method) {
        case CallMethodType::Init:
            DoInit(*form);
            return true;
        case CallMethodType::Update:
            DoUpdate(*form);
            return true;
        case CallMethodType::Draw:
            DoDraw(form, Checked(g));
            return true;
        case CallMethodType::Resume:
            return form->DoResume();
        case CallMethodType::Suspend:
            form->Suspend();
            return true;
        case CallMethodType::Finish:
            DoFinish(*form);
            return true;
    }
    return true;
}

void FormManager::DoInit(TfFormBase& form) {
    if (const Ref<FormEngine> engine = form.Engine()) engine->PreInit();
    form.DoInit();
    // Its Init may have chosen another one.
    if (const Ref<FormEngine> engine = form.Engine()) engine->PostInit();
}

void FormManager::DoUpdate(TfFormBase& form) {
    // Before the jobs, so that a dialog can be drawn even while a job holds back its update.
    if (form.FormStyle == FormStyles::Dialog) form.untilActiveHide_ = false;
    if (const Ref<ThreadController> job = form.Thread; job && !job->Update()) return;
    const Ref<FormEngine> engine = form.Engine();
    if (engine) {
        // Counts the previous update, not this one: Frame is 0 in the first update and 1 in the
        // second. If PreUpdate refuses the third step, Frame has already gone to 2 and is still 2
        // in the fourth.
        if (std::exchange(engine->updated_, false)) engine->Frame++;
        if (const Ref<ThreadController> job = engine->Thread; job && !job->Update()) return;
        if (!engine->PreUpdate()) return;
    }
    {
        const auto sample = Sample(form, u".Update");
        // The form may have ended since the step began; PostUpdate is called all the same.
        if (form.IsAlive()) form.DoUpdate();
    }
    if (engine) {
        engine->PostUpdate();
        engine->updated_ = true;
    }
}

bool FormManager::IsDialogShown(const Ref<TfFormBase>& form) const {
    if (form->untilActiveHide_) return false;
    // Goes down from the top to the form itself. A form on top ends the loop at once; anything but
    // a popup above it hides it.
    for (int i = GetFormsNum() - 1; i >= 0 && GetForm(i) != form; i--) {
        const Ref<TfFormBase> above = As<TfFormBase>(GetForm(i));
        if (!above || above->FormStyle != FormStyles::Popup) return false;
    }
    return true;
}

void FormManager::DoDraw(const Ref<TfFormBase>& form, Graphics& g) {
    const ViewSize view = SizeOfView();
    Point origin(0, 0);
    const bool isDialog = form->FormStyle == FormStyles::Dialog;
    if (isDialog) {
        if (!IsDialogShown(form)) return;
        // Without a Position the dialog is centred: a view of 480 by 320 gives (120, 40). Offset
        // is added in both cases.
        origin = form->Position ? form->Position
                                : Point((view.width - kDialogSize) / 2, (view.height - kDialogSize) / 2);
        origin = origin + form->Offset;
    }
    const Ref<FormEngine> engine = form->Engine();
    {
        if (isDialog) g.PushOrigin(static_cast<float>(origin.X), static_cast<float>(origin.Y), true);
        // Pops on each way out of this block, also when PreDraw refuses or a step throws.
        const Finally pop([&] {
            if (isDialog) g.PopOrigin();
        });
        if (engine && !engine->PreDraw(g)) return;
        {
            const auto sample = Sample(*form, u".Draw");
            if (form->IsAlive()) form->DoDraw(g);
        }
        if (engine) engine->PostDraw(g);
    }
    // Drawn after the origin was popped, so the coordinates include it themselves. A refusal by
    // PreDraw has already left the method.
    if (engine && engine->Thread && engine->Thread->IsDrawing())
        Tarvexlib::DrawConnectingAnim(g, static_cast<float>(origin.X + view.width / 2),
                                      static_cast<float>(origin.Y + view.height / 2), false);
}

void FormManager::DoFinish(TfFormBase& form) {
    // Held from before DoFinish, so both calls go to the same engine even if the form changes its
    // own.
    const Ref<FormEngine> engine = form.Engine();
    if (engine) engine->PreFinish();
    form.DoFinish();
    if (engine) engine->PostFinish();
}

// --- The frame ---------------------------------------------------------------------------------------------

void FormManager::PreUpdate() {
    FormManagerBase::PreUpdate();
    if (!Config::DEBUG) return;
    const Ref<TfFormBase> top = As<TfFormBase>(GetTopForm());
    const bool slow =
        top && top->CheckMainWindow() && Canvas::GetInstance().CheckKeyState(Canvas::KEY_ASTERISK);
    // SetSlow is called only when the state changes, not in each frame.
    if (std::exchange(onPushAsterisk_, slow) != slow) SetSlow(slow);
}

void FormManager::Updated() {
    for (int i = 0; i < GetFormsNum(); i++) {
        const Ref<FormBase> form = GetForm(i);
        // Backward, so that a component may remove itself without another being skipped.
        for (int j = form->Components.Size(); --j >= 0;) {
            if (j >= form->Components.Size()) continue;  // one of them took others away
            const Ref<UIComponent> component = form->Components[j];
            if (component->DisplayMode == DisplayModes::Float) component->Update();
        }
    }
    // Starts again at 0 on reaching the limit: with a 32-bit int, 2147483646 + 1 leaves the
    // remainder 0, so the sum can't overflow.
    loopCounter_ = (loopCounter_ + 1) % std::numeric_limits<int>::max();
}

void FormManager::OnProcessEvent(const AppEvent& evt) {
    // Indexed by the value of AppEventType, so the order must match that enum.
    static constexpr const Id* kEvents[] = {&CommonControl::EVT_HIDDEN, &CommonControl::EVT_SLEEP,
                                            &CommonControl::EVT_BROWSER, &CommonControl::EVT_EXIT,
                                            &CommonControl::EVT_RESUME};
    CommonControl::Parameters parameters;
    if (evt.Type == AppEventType::Browser) parameters[u"url"] = port::At(evt.Args, 0);
    CommonControl::DoEvent(*kEvents[static_cast<int>(evt.Type)], 0, parameters);
}

void FormManager::SetWait(int frame) {
    FormManagerBase::SetWait(frame);
    // With the flag set, IsDialogShown would keep the waiting dialog hidden.
    if (const Ref<TfFormBase> form = As<TfFormBase>(GetCurrentForm())) form->untilActiveHide_ = false;
}

void FormManager::OnWaitFinished() {
    // Emptied before the script runs, so a new wait script that it sets isn't lost.
    if (const Ref<DelayScript> script = std::exchange(waitScript_, nullptr))
        ScriptEngine::GetInstance().Execute(script);
}

}  // namespace tarvex::framework
