/*
 * Wraps a form's own Init, Update, Draw and Finish in the work that forms share, and lets the
 * attached engine answer touches and soft keys before the form does. An update first runs the
 * handlers of dialogs that have closed; if one of them changed what is on top or closed this form,
 * page turning and the form's own Update are left out. The soft keys and the touch guide are
 * brought up to date in either case. Touches on the page arrows are only recorded when they
 * arrive, and the next update turns them into a step.
 */
#include "framework/core/TfFormBase.h"

#include "base/app/IApplication.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/app/forms/UIComponent.h"
#include "base/graphics/Graphics.h"
#include "base/input/SurfaceBase.h"
#include "base/input/TouchEvent.h"
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/resources/Tarvexlib.h"
#include "base/text/Language.h"
#include "framework/core/EngineTypes.h"
#include "framework/core/FormManager.h"
#include "framework/core/GameScreen.h"
#include "framework/core/ServiceHub.h"
#include "framework/data/BaseData.h"
#include "framework/data/ScriptEngine.h"
#include "host/Clock.h"

#include <algorithm>
#include <iterator>
#include <limits>
#include <utility>

namespace tarvex::framework {
namespace {

constexpr int kPageLeft = 123, kPageRight = 124;  // touch areas
constexpr std::int64_t kPageHoldMs = 500;

Ref<FormEngine> MakeEngine(FormStyles style) {
    using Engines = EngineTypes::FormEngine;
    switch (style) {
        case FormStyles::Boot:
            return Engines::Boot.Create();
        case FormStyles::Title:
            return Engines::Title.Create();
        case FormStyles::Game:
            return Engines::Game.Create();
        case FormStyles::Action:
            return Engines::Action.Create();
        // Dialog, FullDialog and Popup share this engine.
        default:
            return Engines::Dialog.Create();
    }
}

void CountUp(int& counter) {
    // Goes back to 0 instead of reaching the largest int, so a counter can't overflow into
    // negative numbers.
    counter = (counter + 1) % std::numeric_limits<int>::max();
}

int KindOfValue(int type) {
    // The kind is in the upper bits and the lower 16 are cleared: 0x20003 becomes 0x20000.
    return type & ~0xFFFF;
}

/// Runs the access and notes which value it was about when it fails.
template <class Access>
auto OnTouchValue(int type, Access access) {
    try {
        return access();
    } catch (const std::exception& error) {
        Log::Info(GameScreen::GetInstance().NameOfTouchValue(type), error);
        throw;
    }
}

bool IsFinishing(const FormBase& form) {
    return form.GetProcessMode() == FormManagerBase::MODE_FINISH;
}

}  // namespace

TfFormBase::TfFormBase(FormStyles style, int id) : FormBase(id) {
    SetFormStyle(style);
}

TfFormBase::~TfFormBase() {
    // Whoever else holds it may outlive the form.
    if (engine_ && engine_->Form == this) engine_->Form = nullptr;
}

Text TfFormBase::ToString() const {
    return Concat(ClassName(), u" type=", type_.ToString(), u",state=", state_.ToString());
}

// --- Style, type and state ---------------------------------------------------------------------------------

void TfFormBase::SetFormStyle(FormStyles style) {
    FormStyle = style;
    BindEngine(MakeEngine(style));
}

void TfFormBase::BindEngine(const Ref<FormEngine>& engine) {
    engine_ = engine;
    if (engine_) engine_->Form = this;
}

void TfFormBase::ChangeState(const FormState& state) {
    if (state_ == state) return;
    // The new state is in place before the hook runs, so OnChangeState reads it from state_ and
    // gets the old one as its argument.
    const FormState before = std::exchange(state_, state);
    OnChangeState(before);
}

const FormState* TfFormBase::CurrentSetting() const noexcept {
    if (state_ != Id::Empty) return &state_;
    // The pointer leads to the member itself, so it shows later changes and is good only as long
    // as the form.
    return type_ != Id::Empty ? &type_ : nullptr;
}

// --- Opening and closing -----------------------------------------------------------------------------------

bool TfFormBase::Push(const Ref<TfFormBase>& form, OnDialogResultDelegate method) {
    if (!form) return false;
    TfFormBase* owner = this;
    if (formManager_ && IsFinishing(*this)) {
        owner = nullptr;
        // Searches downwards for the nearest form that isn't finishing. When form 2 pushes while 2
        // and 1 are both finishing, form 0 becomes the owner.
        for (int i = formManager_->GetFormIndex(Self(this)) - 1; i >= 0 && !owner; i--) {
            const Ref<TfFormBase> below = As<TfFormBase>(formManager_->GetForm(i));
            if (below && !IsFinishing(*below)) owner = below.Get();
        }
        // The handler speaks of this form, which nobody else may hold by then.
        method = [self = Self(this), method = std::move(method)](TfFormBase& closed) { method(closed); };
    }
    // Without an owner the form still opens, but no handler is kept.
    if (owner) {
        auto& table = owner->onDialogResultTable_;
        // One entry for each form: pushing it again replaces the earlier handler, which would
        // otherwise run as well.
        std::erase_if(table, [&](const DialogResult& result) { return result.form == form; });
        table.push_back({form, std::move(method)});
        owner->dialog_ = form;
    }
    return Push(form);
}

bool TfFormBase::Pop(int result) {
    result_ = result;
    return Pop();
}

bool TfFormBase::HandleDialogResults() {
    // They leave the table first, so that each runs once whatever it throws.
    const auto first =
        std::stable_partition(onDialogResultTable_.begin(), onDialogResultTable_.end(),
                              [](const DialogResult& result) { return !IsFinishing(*result.form); });
    // A list of its own also lets a handler push new dialogs into the table during the loop, and
    // holds the closed forms until all handlers have run.
    const std::vector<DialogResult> closed(std::make_move_iterator(first),
                                           std::make_move_iterator(onDialogResultTable_.end()));
    onDialogResultTable_.erase(first, onDialogResultTable_.end());
    // Compared with the value after the handlers, since a form that was already covered may go on
    // with its update.
    const bool top = IsTop();
    for (const DialogResult& result : closed) {
        result.method(*result.form);
        // A handler that opened another dialog has already put that one here, and it must stay.
        if (dialog_ == result.form) dialog_ = nullptr;
    }
    return IsTop() == top && !IsFinishing(*this);
}

// --- Queries -----------------------------------------------------------------------------------------------

bool TfFormBase::IsTop() const {
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    return forms && forms->GetTopForm() == this;
}

bool TfFormBase::IsActive() const {
    // IsTop comes first because it is true only when there is a form manager, which the last call
    // relies on.
    return IsTop() && app_().Focus() && !FormManagerBase::GetInstance()->IsWait();
}

bool TfFormBase::CanRotatateScreen() const {
    return !Config::LANDSCAPE_GAME;
}

bool TfFormBase::Jp() {
    return Language::Japanese();
}

bool TfFormBase::En() {
    return Language::English();
}

Alignment TfFormBase::GetSensorHousing() {
    const SurfaceBase* view = GameScreen::GetInstance().GetView();
    return view ? view->GetSensorHousing() : Alignment::None;
}

IApplication& TfFormBase::app_() {
    return Checked(IApplication::GetCurrentApp());
}

// --- Steps -------------------------------------------------------------------------------------------------

bool TfFormBase::DoInit() {
    result_ = -1;
    Canvas::GetInstance().DecideKeyState();
    GameScreen::GetInstance().RemoveTouchEffects();
    return Init();
}

bool TfFormBase::DoUpdate() {
    // Keys buffered before the first update were meant for something else and mustn't reach this
    // form.
    if (!std::exchange(updated_, true)) Canvas::GetInstance().ClearKeyBuffer();
    bool result = true;
    // When a handler changed the forms, the result stays true without Update having been asked.
    if (onDialogResultTable_.empty() || HandleDialogResults()) {
        TurnPage();
        result = UpdateForm();
    }
    UpdateSoftLabel();
    GameScreen::GetInstance().UpdateTouchGuide();
    return result;
}

void TfFormBase::TurnPage() {
    if (!windowPage_) return;
    const std::int64_t now = host::clock::MonotonicMs();
    // A fresh press turns once, and an arrow held for more than 500 ms turns in every update:
    // pressed at 1000, it turns in the next update and again from 1501 on.
    const auto turns = [now](WindowPage::Arrow& arrow) {
        return std::exchange(arrow.down_, false) || (arrow.begin_ != 0 && now - arrow.begin_ > kPageHoldMs);
    };
    // Both arrows are asked before choosing, so that neither keeps an old press for the next
    // update. The right one wins when both turn.
    const bool left = turns(windowPage_->left_), right = turns(windowPage_->right_);
    windowPage_->add_ = right ? 1 : left ? -1 : 0;
}

bool TfFormBase::UpdateForm() {
    Canvas& canvas = Canvas::GetInstance();
    // With the form editor in use, key 4 doesn't speed up dialogs.
    const bool editsDialog = Config::USE_FORMEDITOR && !CheckMainWindow();
    if (!Config::DEBUG || !(canvas.IsGameSkip() || (!editsDialog && canvas.CheckKeyState(Canvas::KEY_4)))) {
        CountUp(frame_);
        return Update();
    }
    // A developer lets a second pass in each frame.
    const Finally end([&] { canvas.InvalidJoystick = false; });
    bool result = true;
    for (int i = 0; i < FormManager::GetInstance().FrameRate && CheckUsable(); i++) {
        CountUp(frame_);
        result = Update();
        // A form that has opened another or is no longer on top mustn't run its remaining passes.
        if (!IsTop()) break;
        // Marks the joystick invalid for the passes after the first.
        canvas.InvalidJoystick = true;
    }
    return result;
}

void TfFormBase::DoDraw(Graphics& g) {
    CountUp(draw_);
    SurfaceBase* view = GameScreen::GetInstance().GetView();
    {
        // Nothing that is drawn during a job can be touched.
        const bool off = ThreadState() != ThreadController::States::None && view && view->registTouch();
        if (off) view->SetTouchRegistEnable(false);
        const Finally end([&] {
            if (off) view->SetTouchRegistEnable(true);
        });
        Draw(g);
    }
    if (Thread && Thread->IsDrawing() && view)
        Tarvexlib::DrawConnectingAnim(g, static_cast<float>(view->GetGameWidth() / 2),
                                      static_cast<float>(view->GetGameHeight() / 2), false);
}

bool TfFormBase::DoFinish() {
    GameScreen::GetInstance().RemoveTouchEffects();
    BaseData::FormClosed(*this);
    for (int i = Components.Size(); --i >= 0;) {
        // Removing one component may take others with it: if the list shrinks from 5 to 3, index 3
        // no longer exists and is passed over.
        if (i < Components.Size()) RemoveComponent(Components[i]);
    }
    // Emptied before the call, so that the script is handed over only once.
    if (const Ref<DelayScript> script = std::exchange(script_, nullptr))
        ScriptEngine::GetInstance().Execute(script);
    return Finish();
}

// --- Touches -----------------------------------------------------------------------------------------------

int TfFormBase::DoGetTouchValue(int type, int index) {
    const int kind = KindOfValue(type);
    if (kind == GameScreen::VALUE_DUMMY) return 0;
    return OnTouchValue(kind, [&] {
        const TouchValue value = engine_ ? engine_->GetTouchValue(kind, index) : TouchValue::Empty;
        // The form is asked only when the engine's answer isn't active.
        return value.Active ? value.Value : GetTouchValue(kind, index);
    });
}

void TfFormBase::DoSetTouchValue(int type, int value) {
    const int kind = KindOfValue(type);
    if (kind == GameScreen::VALUE_DUMMY) return;
    OnTouchValue(kind, [&] {
        // The engine returns false for a value it doesn't take, which then goes to the form.
        if (!engine_ || !engine_->SetTouchValue(kind, value)) SetTouchValue(kind, value);
    });
}

bool TfFormBase::DoTouchEvent(TouchEvent& e) {
    // If the engine returns false, the form's own handler isn't called.
    return (!engine_ || engine_->OnTouchEvent(e)) && OnTouchEvent(e);
}

void TfFormBase::OnTouchPagePress(const TouchEvent& e) {
    const int id = e.component->id;
    if (id != kPageLeft && id != kPageRight) return;
    const bool right = id == kPageRight;
    const int key = right ? Canvas::KEY_RIGHT : Canvas::KEY_LEFT;
    // Without a window page the arrows work purely as keys; with one, TurnPage does the turning
    // and the key is pressed only on request.
    const bool pressesKey = !windowPage_ || windowPage_->keyEnable_;
    WindowPage::Arrow* arrow = nullptr;
    if (windowPage_) arrow = right ? &windowPage_->right_ : &windowPage_->left_;
    switch (e.type) {
        case TouchEvent::TYPE_DOWN:
            if (pressesKey) Canvas::GetInstance().KeyDown(key, true);
            if (arrow) *arrow = {host::clock::MonotonicMs(), true};
            break;
        case TouchEvent::TYPE_LEAVE:
        case TouchEvent::TYPE_CANCEL:
            if (pressesKey) Canvas::GetInstance().KeyUp(key);
            // down_ stays set, so a tap that begins and ends between two updates still turns one
            // page.
            if (arrow) arrow->begin_ = 0;
            break;
        case TouchEvent::TYPE_CLICK:
            // Only the effect: the page was already turned by the press.
            GameScreen::GetInstance().AddPageEffect(e, right);
            break;
        default:
            break;
    }
}

// --- Soft keys ---------------------------------------------------------------------------------------------

void TfFormBase::UpdateSoftLabel() {
    using States = ThreadController::States;
    int left = TfSoftLabel::NONE, right = TfSoftLabel::NONE, middle = TfSoftLabel::EMPTY;
    const Ref<ThreadController> engineThread = engine_ ? engine_->Thread : nullptr;
    // During a job of the form or its engine, the labels of the state are hidden, and only the
    // right key may show one, if the running job can be interrupted.
    if (ThreadState() != States::None || (engineThread && engineThread->State() != States::None)) {
        // The form's own job goes first while it is running; otherwise the engine's counts.
        const Ref<ThreadController>& job = ThreadState() == States::Running ? Thread : engineThread;
        if (job && job->State() == States::Running && job->Mode().setting.Interruption)
            right = TfSoftLabel::MODORU;
    } else {
        if (const FormState* setting = CurrentSetting()) {
            left = setting->SoftL;
            right = setting->SoftR;
        }
        if (engine_ && !engine_->CustomSoft) {
            // The engine replaces only what it fills in: if it sets just the right label, the left
            // one remains that of the state or type.
            std::optional<int> engineLeft, engineRight;
            engine_->GetSoftLabels(engineLeft, engineRight);
            left = engineLeft.value_or(left);
            right = engineRight.value_or(right);
        }
    }
    // Runs during jobs too, and can replace any label chosen above.
    OnUpdateSoftLabel(left, right, middle);
    // The maker's web site is one of the services.
    if (left == TfSoftLabel::SITE && ServiceHub::GetInstance().OfflineMode()) left = TfSoftLabel::NONE;
    SetSoftLabel(left, right, middle);
}

void TfFormBase::SetSoftLabel(int left, int right, int soft3, int soft4) {
    FormBase::SetSoftLabel(TfSoftLabel::Get(left).Name, TfSoftLabel::Get(right).Name,
                           TfSoftLabel::Get(soft3).Name, TfSoftLabel::Get(soft4).Name);
}

}  // namespace tarvex::framework
