// The life of a screen: opening, staying with its time line, closing.
#include "game/screens/base/SubFormEx.h"

#include "base/types/Graph.h"
#include "framework/core/FormManager.h"
#include "game/data/SoundDefine.h"
#include "game/formkit/FormEditorInitialize.h"
#include "game/formkit/MyMath.h"
#include "game/formkit/Sound.h"
#include "game/formkit/effects/BlurControl.h"
#include "game/formkit/effects/ButtonEffect.h"
#include "game/player/AppData.h"
#include "game/screens/base/View.h"
#include "game/shell/GameView.h"
#include "game/turn/TutorialManager.h"
#include "host/Input.h"

#include <algorithm>
#include <limits>

namespace game {
namespace {

bool Has(const layout::Layout& table, layout::Kind kind) {
    return std::ranges::count(table.elements, kind, &layout::Element::kind) > 0;
}

// Key::MAX means that the table names no key. Then a table with arrows gets the usual one, and a
// table without them keeps MAX.
Key::ID PageKey(const layout::Layout& table, Key::ID named, Key::ID usual) {
    return named == Key::MAX && Has(table, layout::Kind::Arrows) ? usual : named;
}

}  // namespace

SubFormEx::SubFormEx(const layout::Layout& layout)
    : subFormName_(std::u16string_view(layout.name)),
      loopCounterEx_(layout.counter),
      bgmId_(layout.bgm),
      isUseScreenFadeIn_(layout.fadeIn),
      isUseScreenFadeOut_(layout.fadeOut),
      isUseFinishProduction_(layout.finishStep),
      isUseBlur_(layout.blur),
      isSubForm_(layout.subForm),
      isExistWindow_(Has(layout, layout::Kind::Window)),
      defaultSoftId1_(layout.left),
      defaultSoftId2_(layout.right),
      keyIdPageLeft_(PageKey(layout, layout.pageLeft, Key::_9)),
      keyIdPageRight_(PageKey(layout, layout.pageRight, Key::_8)),
      isPlayTimeLine_(layout.frames > 0),
      layout_(layout),
      elements_(std::make_unique<layout::View>(*this)) {
    MyFormEditor::FormEditorInitialize::Init();
    MyFormEditor::FormEditorInitialize::InitPictograms();
    SetFormStyle(FormStyles::Popup);
    // Needed before Init, which asks formMan_ for the current form.
    FindServices();
    keyFocus_.FirstFocusUid = layout.firstFocus;
}

// Defined here because the unique_ptr needs the complete layout::View to delete it, and View.h is
// included in this file.
SubFormEx::~SubFormEx() = default;

// May run again on the same screen: SubForm::Init is called the first time only, while the time
// line's event, the page, the soft labels and the lists are set up each time.
bool SubFormEx::Init() {
    MyFormEditor::FormEditorInitialize::InitPictograms();
    // The manager is shared, so a module inside another screen must not clear the effects of its
    // host.
    if (!isModule_) MyFormEditor::ButtonEffectManager::GetInstance().Clear();
    if (!std::exchange(isDoneInit, true)) SubForm::Init();
    // Both frame numbers are made equal, so that AdvanceTimeLine doesn't take the starting frame
    // for a new one and run its event a second time.
    MoveTimeLineTo(oldCurrentTimeLineFrameId_ = currentTimeLineFrameId_);
    UpdateEvent(FindEventAt(currentTimeLineFrameId_));
    OnChangedPage(pageNum_);
    if (const Ref<FormBase> current = formMan_->GetCurrentForm()) {
        // Remembered before this screen sets its own labels below; Final gives them back.
        oldSoftLabelLeft_ = current->GetLeftSoftLabel();
        oldSoftLabelRight_ = current->GetRightSoftLabel();
    }
    SetSoftLabel(defaultSoftId1_, defaultSoftId2_);
    InitScrollList();
    return true;
}

// --- Each frame --------------------------------------------------------------------------------------------

bool SubFormEx::Update() {
    if (isFinished_) return true;
    if (const layout::Jingle& jingle = layout_.jingle; frame_ == jingle.at)
        AppData::GetInstance().PlayJingle(jingle.sound, jingle.percent);
    // The exchange makes the music start once. A screen that sets bgmId_ later gets that music at
    // its next update.
    if (bgmId_ >= 0) MyFormEditor::Sound::PlayBgm(std::exchange(bgmId_, -1), true);
    const layout::KeyFrame* key = elements_->GetScreenKeyFrame();
    // SoftLabel::MAX in a key frame means that it says nothing about the labels, and both defaults
    // apply.
    const bool says = key && key->left != SoftLabel::MAX;
    SetSoftLabel(says ? key->left : defaultSoftId1_, says ? key->right : defaultSoftId2_);
    bScrollListStay_ = elements_->Update();
    // -1 means that nothing is waited for. An event with a wait of 3 counts 2, 1, 0 over the next
    // three updates, and as UpdateState comes below, the time line moves on in the third of them.
    if (waitFrameCounter_ != -1 && --waitFrameCounter_ == 0) {
        isPlayTimeLine_ = true;
        waitFrameCounter_ = -1;
    }
    // The exchange stores the new size and yields the old one, so the flag is true only in the
    // update that notices the change.
    IsChangedScreenSize = std::exchange(updatedSize_, TfGameView::GameSize()) != TfGameView::GameSize();
    UpdateState();
    isTouchEnableByLayoutText_ = isTouchEnableEx_;
    // Clicks are dropped after UpdateState has had its chance to use them, so none carries over
    // into the next frame.
    clickedRow_ = -1;
    clickedCustomKey_.reset();
    return true;
}

// Runs from HIDE over FADE_IN to STAY, and through FADE_OUT when closing is to be seen. Finishing
// sets FADE_OUT, and the screen is really closed here once the wait is over.
void SubFormEx::UpdateState() {
    switch (GetState()) {
        case STATE::HIDE:
            subFormState_.Set(isUseScreenFadeIn_ ? STATE::FADE_IN : STATE::STAY);
            // Without a fade the first frame already counts as staying, so input and time line
            // don't begin one frame late.
            if (!isUseScreenFadeIn_) Stay();
            break;
        case STATE::FADE_IN:
            // A mouse press cuts the opening short.
            if (subFormState_.Wait(START_SCREEN_EFFECT_FRAME) || host::input::IsMousePressed(0))
                subFormState_.Set(STATE::STAY);
            break;
        case STATE::STAY:
            Stay();
            break;
        case STATE::FADE_OUT:
            if (subFormState_.Wait(FINISH_SCREEN_EFFECT_FRAME)) Finishing(true);
            break;
    }
}

void SubFormEx::Stay() {
    // The flag is only set when there is a handler, so one that is attached later still gets its
    // START, once.
    if (onEvent_ && !std::exchange(isStartSent_, true)) {
        onEvent_(subFormName_, *this, EVENT_ID::START);
        OnStart();
    }
    if (auto* blur = MyFormEditor::BlurControl::GetInstance(); blur && isUseBlur_) blur->UpdateMainBlur();
    if (isPlayTimeLine_) AdvanceTimeLine();
    // Returns to 0 just below the largest int instead of overflowing.
    loopCounterEx_ = loopCounterEx_ == std::numeric_limits<int>::max() - 1 ? 0 : loopCounterEx_ + 1;
    if (bEnd_) Final(true);
    if (IsStandalone() && !IsClosing()) UpdateInput();
    UpdateButtonEffect();
    // Asked again because the input handled above may have closed the screen; the shared work of
    // SubForm::Update must not run for it then.
    if (!IsStandalone() || IsClosing()) return;
    MyFormEditor::ButtonEffectManager::GetInstance().Frame();
    if (isSubForm_) touchEffectManager_.Update();
    SubForm::Update();
    if (TutorialManager::IsRunning() && IsTop() && !IsClosing() && MayEndTutorial())
        TutorialManager::GetInstance().Update();
}

// Goes through all forms of the manager, not just this one: as long as one of them has a living
// dialog, the tutorial isn't updated.
bool SubFormEx::MayEndTutorial() const {
    const FormManager& forms = FormManager::GetInstance();
    for (int i = 0; i < forms.GetFormsNum(); ++i) {
        const auto opener = As<TfFormBase>(forms.GetForm(i));
        if (opener && opener->dialog_ && opener->dialog_->IsAlive()) return false;
    }
    return true;
}

void SubFormEx::UpdateButtonEffect() {
    if (!IsOpenEffect()) return buttonEffect_.reset();
    // Starts five frames late: at counter 5 the effect is at frame 0, at 8 it is at 3. Until then
    // it is held at its first frame.
    buttonEffect_ = {.frame_ = std::max(loopCounterEx_ - 5, 0)};
    ButtonEffectOpen(*buttonEffect_);
}

void SubFormEx::WindowEffectOpen(EffectData& effect) {
    effect.scale_ = Graph::Easing(98, 100, 3, effect.frame_, 5);
}

// Full opacity and size: unless a screen overrides this, its window has no closing movement of its
// own.
void SubFormEx::WindowEffectClose(EffectData& effect) {
    effect.alpha_ = 255;
    effect.scale_ = 100;
}

void SubFormEx::ButtonEffectOpen(EffectData& effect) {
    effect.addY_ = Graph::Easing(6, 0, 4, effect.frame_, 100);
    effect.alpha_ = Graph::Easing(200, 255, 4, effect.frame_, 100);
}

// Each row goes by its own frame_, so rows can be at different points of the movement. Position
// and opacity use the same length.
void SubFormEx::ScrollListEffectOpen(std::span<EffectData> effects) {
    for (EffectData& row : effects) {
        row.addY_ = ToInt(
            MyFormEditor::MyMath::GetPosByCosMaxToMinSpeed(ScrollList::kOpeningFrames, row.frame_, 16, 0));
        row.alpha_ = Graph::Easing(200, 255, ScrollList::kOpeningFrames, row.frame_, 100);
    }
}

void SubFormEx::ImageEffectOpen(EffectData& effect) {
    effect.addX_ = MyFormEditor::MyMath::GetPosByCos(14, effect.frame_, effect.width_, 0);
}

// --- The time line -----------------------------------------------------------------------------------------

const SubFormEx::MyFrameEvent* SubFormEx::FindEvent(int eventId) const {
    return eventId == -1 ? nullptr : layout::detail::FindEvent(layout_, eventId);
}

const SubFormEx::MyFrameEvent* SubFormEx::FindEventAt(int frame) const {
    const auto event = std::ranges::find(layout_.events, frame, &MyFrameEvent::frame);
    return event == layout_.events.end() ? nullptr : &*event;
}

int SubFormEx::GetTimeLineFrame(int eventId) const {
    const MyFrameEvent* event = FindEvent(eventId);
    return event ? event->frame : -1;
}

int SubFormEx::GetCurrentFrameEvent() const {
    const MyFrameEvent* event = FindEventAt(currentTimeLineFrameId_);
    return event ? event->id : -1;
}

// The whole and the fractional position must change together. AdvanceTimeLine derives the first
// from the second and would otherwise jump back to the old place.
void SubFormEx::MoveTimeLineTo(int frame) {
    currentTimeLineFrameId_ = frame;
    fCurrentTimeLineFrameId_ = static_cast<float>(frame);
}

// The position is kept as a float, so speeds that aren't whole numbers add up over the frames.
void SubFormEx::AdvanceTimeLine() {
    const int length = std::max(layout_.frames, 1), before = currentTimeLineFrameId_;
    fCurrentTimeLineFrameId_ += TimeLineFramePlusValue;
    currentTimeLineFrameId_ = ToInt(fCurrentTimeLineFrameId_);
    if (std::abs(TimeLineFramePlusValue) == 1) {
        // After the last frame it starts over: with 30 frames, 29 + 1 becomes 0, and the event of
        // frame 0 is run by the next lines.
        if (currentTimeLineFrameId_ >= length) MoveTimeLineTo(0);
        if (currentTimeLineFrameId_ != oldCurrentTimeLineFrameId_)
            UpdateEvent(FindEventAt(currentTimeLineFrameId_));
        oldCurrentTimeLineFrameId_ = currentTimeLineFrameId_;
        return;
    }
    // At other speeds no event on the way is left out, and one that stops holds the time line on its frame.
    const int target = currentTimeLineFrameId_;
    // From 4 at speed 3 the target is 7, and the events of 5, 6 and 7 are run in turn. The second
    // condition ends the loop when an event's hook has moved the time line itself.
    for (int frame = before + 1; frame <= target && currentTimeLineFrameId_ == target; ++frame) {
        if (frame >= length) {
            MoveTimeLineTo(0);
            break;
        }
        if (UpdateEvent(FindEventAt(frame))) break;
        if (!isPlayTimeLine_ && currentTimeLineFrameId_ == target) {
            // A stop or wait on frame 5 of that example sets the position back from 7 to 5, so
            // that playing resumes right behind the event.
            MoveTimeLineTo(frame);
            break;
        }
    }
    oldCurrentTimeLineFrameId_ = currentTimeLineFrameId_;
}

// Runs one event in a fixed order: sound, hook, stop or wait, end, jump. True means that the
// screen is closing or the time line has jumped, so the caller must not go on with its old
// position. A null event only cancels a pending wait.
bool SubFormEx::UpdateEvent(const MyFrameEvent* event) {
    waitFrameCounter_ = -1;
    if (!event) return false;
    if (event->sound != -1)
        (event->jingle ? MyFormEditor::Sound::PlayJingle : MyFormEditor::Sound::PlaySe)(event->sound);
    if (event->id != -1) OnTimeLineEvent(event->id);
    if (event->stop || event->wait > 0) isPlayTimeLine_ = false;
    if (event->wait > 0) waitFrameCounter_ = event->wait;
    if (event->end) return Pop(false), true;
    const MyFrameEvent* target = FindEvent(event->jump);
    // JumpTo runs the target's event at once, which may jump again. Events in a table must
    // therefore not jump round in a ring.
    if (target) JumpTo(*target);
    return target != nullptr;
}

void SubFormEx::GotoTimeLineFrame(int eventId) {
    const MyFrameEvent* event = FindEvent(eventId);
    if (!event) return;
    // Whoever turns pages looks for the next one, and goes on pressing the same arrow.
    if (event->frame != currentTimeLineFrameId_ && !isTurningPage_ && !isModule_ && IsTop())
        canvas_().OnNewPage();
    JumpTo(*event);
}

void SubFormEx::JumpTo(const MyFrameEvent& event) {
    // Setting the old frame as well keeps AdvanceTimeLine from running this event again.
    MoveTimeLineTo(oldCurrentTimeLineFrameId_ = event.frame);
    UpdateEvent(&event);
}

void SubFormEx::SetCurrentTimeLineFrame(int frame, bool isPlay) {
    // GetTimeLineFrame gives -1 for an event that the table doesn't have, so its result can be
    // passed on unchecked.
    if (frame == -1) return;
    MoveTimeLineTo(oldCurrentTimeLineFrameId_ = frame);
    if (const MyFrameEvent* event = FindEventAt(frame)) {
        UpdateEvent(event);
        if (event->id != -1) OnTimeLineEvent(event->id);
    }
    if (isPlay) PlayTimeLine();
}

// --- Closing -----------------------------------------------------------------------------------------------

bool SubFormEx::SkipOrClose(int endEventId) {
    const bool closes = IsOnTimeLineFrame(endEventId);
    if (closes)
        AppData::PlaySe(SoundDefine::CloseSubForm);
    else
        GotoTimeLineFrame(endEventId);
    return closes;
}

bool SubFormEx::Final(bool immediately) {
    if (IsClosing()) return isFinished_;
    keyFocus_.ResetFocus();
    // Gives back the labels found in Init. This happens before Pop, which may take the form off
    // the stack at once.
    FormBase::SetSoftLabel(oldSoftLabelLeft_, oldSoftLabelRight_);
    return Pop(immediately);
}

bool SubFormEx::Pop(bool /*immediately*/) {
    // The END event goes out before the fade, not after it. Its flag makes further calls harmless.
    OnEndEvent();
    return Finishing(false);
}

// Closes in two steps if there is a fade: the unforced call only sets FADE_OUT and returns false,
// then UpdateState calls with true after the last frame. Without a fade the first call does
// everything. True means finished.
bool SubFormEx::Finishing(bool isForcedFinish) {
    if (isFinished_) return true;
    if (!isForcedFinish && isUseScreenFadeOut_) {
        if (!IsClosing()) subFormState_.Set(STATE::FADE_OUT);
        keyFocus_.IsVisible = false;
        finishFrame_ = isUseFinishProduction_ ? 0 : -1;
        return false;
    }
    isFinished_ = true;  // first, as a hook may close it once more
    OnFinish();
    // The general hook runs first, then the one for the key that closed the screen. A custom key
    // only counts if there is no ordinary one.
    if (keyId_ != Key::MAX) {
        OnFinish(keyId_);
    } else if (customKeyId_ != CUSTOM_KEY_ID::MAX) {
        OnFinish(customKeyId_);
    }
    if (std::exchange(finishFrame_, -1) != -1) OnEndEvent();
    // A screen that no manager holds isn't on a stack, so there is nothing to take it off.
    if (formManager_) FormBase::Pop();
    return true;
}

void SubFormEx::OnEndEvent() {
    if (onEvent_ && !std::exchange(isEndEventEnd_, true)) onEvent_(subFormName_, *this, EVENT_ID::END);
}

// --- Its elements ------------------------------------------------------------------------------------------

const layout::Element& SubFormEx::GetElement(int uid) const {
    return elements_->GetElement(uid);
}

Rect SubFormEx::GetRect(int uid) const {
    const MyFormEditor::Rect area = elements_->GetRect(uid);
    return {area.x, area.y, area.width, area.height};
}

ScrollList& SubFormEx::GetList(int uid) {
    return elements_->GetList(uid);
}

void SubFormEx::InitScrollList(int uid, int dispXNum, int dispYNum) {
    elements_->InitLists(uid, dispXNum, dispYNum);
}

void SubFormEx::UpdatePage() {
    elements_->DropListFocus();
}

MyFormEditor::MyTextLayout& SubFormEx::GetText(int uid) {
    return elements_->GetText(uid);
}

MyFormEditor::MyBalloon& SubFormEx::GetBalloon(int uid) {
    return elements_->GetBalloon(uid);
}

const Ref<SubFormEx>& SubFormEx::GetModule(int uid) {
    return elements_->GetModule(uid);
}

// --- Helpers -----------------------------------------------------------------------------------------------

Text SubFormEx::ExchangePlusValue(std::int64_t value) {
    return value > 0 ? Concat(u"+", value) : ToText(value);
}

Text SubFormEx::ExchangePlusAndComma(std::int64_t value) {
    return value > 0 ? Concat(u"+", Comma(value)) : Comma(value);
}

}  // namespace game
