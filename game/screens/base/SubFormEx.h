#pragma once

#include "base/types/Color.h"
#include "base/types/Rect.h"
#include "base/types/Size.h"
#include "game/formkit/SoftLabel.h"
#include "game/formkit/State.h"
#include "game/formkit/effects/TouchEffect.h"
#include "game/formkit/lists/KeyFocus.h"
#include "game/formkit/lists/ScrollList.h"
#include "game/screens/base/SubForm.h"

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

namespace MyFormEditor {
class MyBalloon;
class MySprite;
class MyTextLayout;
struct MyFrameEvent;
}  // namespace MyFormEditor

namespace game {

namespace layout {
struct Element;
struct Layout;
class View;
}  // namespace layout

using MyFormEditor::Key;
using MyFormEditor::KeyFocus;
using MyFormEditor::KeyFocusRect;
using MyFormEditor::ScrollList;
using MyFormEditor::SoftLabel;

/// What a hook is to draw on: its element as it was drawn.
struct OnDrawData {
    Graphics& g_;
    int x_, y_, width_, height_;
    int id_ = -1;    // the row, in a list
    int SebId = -1;  // of a sprite
    int alpha_ = 255;
    int RefId = -1;  // for the hook
};

/// A screen that is drawn from a table (Layout.h). Its layout class holds the variables that the table
/// reads; the logic class derived from that fills them and overrides the hooks below.
///
/// A press reaches OnClick. If that says true, the button swells and OnTouch follows six frames later, else
/// at once. A handler that returns true closes the screen.
class SubFormEx : public SubForm, public MyFormEditor::KeyFocusOwner {
  public:
    using EffectData = MyFormEditor::EffectData;
    using MyFrameEvent = MyFormEditor::MyFrameEvent;
    enum class STATE { HIDE, FADE_IN, STAY, FADE_OUT };
    enum class EVENT_ID { START, OPENED, END };
    enum class PLATFORM_ID { ANDROID, IOS, SWITCH, PS4 };

    static constexpr int START_SCREEN_EFFECT_FRAME = 30, FINISH_SCREEN_EFFECT_FRAME = 30,
                         WAIT_SELECT_FRAME = 6;
    static constexpr int VALUE_KEY_SCROLL_LIST = Key::VALUE_KEY_SCROLL_LIST,
                         VALUE_KEY_CUSTOM = Key::VALUE_KEY_CUSTOM;

    explicit SubFormEx(const layout::Layout& layout);
    ~SubFormEx() override;

    Text ClassName() const override { return subFormName_; }
    /// Makes the lists from the rows: fill these first.
    bool Init() override;
    bool Update() override;
    /// Once a frame: texts are typed and patterns drift as they are drawn.
    void Draw(Graphics& g) override;
    void Draw(Graphics& g, float x, float y);
    virtual void SetPos(int dx, int dy) { leftX_ = dx, topY_ = dy; }
    virtual void SetFormAlpha(int alpha) { formAlpha_ = alpha; }

    // --- Hooks: keys and touches -------------------------------------------------------------------------

    /// The base gives the key to the lists, and says whether its button swells.
    virtual bool OnClick(Key::ID keyId);
    virtual bool OnClick(CUSTOM_KEY_ID keyId);
    virtual bool OnClickForModule(Key::ID keyId) { return OnClick(keyId); }
    virtual bool OnTouch(Key::ID keyId);
    virtual bool OnTouch(CUSTOM_KEY_ID keyId);
    /// Before all else that a key does.
    virtual void OnTouchTextInput(Key::ID /*keyId*/) {}
    virtual void OnHold(Key::ID /*keyId*/) {}
    virtual void OnHold(CUSTOM_KEY_ID /*keyId*/) {}
    virtual void OnHold(int /*row*/) {}
    /// The base plays the layout's sound for going back.
    virtual void PlaySe(Key::ID keyId);
    virtual void PlaySe(CUSTOM_KEY_ID /*keyId*/) {}
    virtual void PlaySeScrollList() {}
    /// False keeps the screen open when the player goes back.
    virtual bool OnSelectBack() { return true; }
    bool OnTouchEvent(TouchEvent& e) override;
    /// Where no soft key leads back and there is nothing to choose, the back key goes on like the select key.
    bool ProcessBackKey() override;

    // --- Hooks: lists and pages. A row comes with its list's firstTouchId added. ---------------------------

    virtual void OnCreateScrollList(ScrollList& /*list*/, int /*scrollListId*/) {}
    virtual void OnChangeSelectScrollList(int /*id*/) {}
    virtual bool OnSelectedScrollList(int /*id*/) { return true; }
    /// These come first, and call the two above.
    virtual void OnChangeSelectScrollList(int id, int /*scrollListId*/) { OnChangeSelectScrollList(id); }
    virtual bool OnSelectedScrollList(int id, int /*scrollListId*/) { return OnSelectedScrollList(id); }
    virtual void OnChangedNumByScrollBar(int /*num*/, int /*scrollBarId*/) {}
    /// After a turn of the page. The base takes the key focus from the lists.
    virtual void UpdatePage();
    /// After that, and at the start.
    virtual void OnChangedPage(int /*pageNum*/) {}

    // --- Hooks: life -------------------------------------------------------------------------------------

    virtual void OnStart() {}
    virtual void OnTimeLineEvent(int /*eventId*/) {}
    /// From the first draw on.
    virtual void OnChangedScreenSize() {}
    virtual void DrawBefore(Graphics& /*g*/) {}
    virtual void DrawAfter(Graphics& /*g*/) {}
    /// Once, as it closes; then the one for the key that closed it. The window may close at any moment, and
    /// saves the game right after this: what is begun, such as a purchase that is still shown, ends here.
    virtual void OnFinish() {}
    virtual void OnFinish(Key::ID /*keyId*/) {}
    virtual void OnFinish(CUSTOM_KEY_ID /*keyId*/) {}

    // --- Its elements. An unknown uid throws. --------------------------------------------------------------

    const layout::Layout& GetLayout() const { return layout_; }
    const layout::Element& GetElement(int uid) const;
    /// On the screen, as it was last drawn.
    Rect GetRect(int uid) const;
    /// Always the same object, with as many items as there are rows now.
    ScrollList& GetList(int uid);
    /// Makes that list, or with -1 all, anew: unscrolled, unselected, and perhaps in another shape.
    void InitScrollList(int uid = -1, int dispXNum = -1, int dispYNum = -1);
    /// Of a typed text: IsEnd, Flush.
    MyFormEditor::MyTextLayout& GetText(int uid);
    MyFormEditor::MyBalloon& GetBalloon(int uid);
    const Ref<SubFormEx>& GetModule(int uid);

    // --- Opening and closing -----------------------------------------------------------------------------

    using SubForm::Pop;
    using SubForm::Push;
    /// Says whether this screen hides under the new one.
    bool Push(const Ref<FormBase>& form, std::same_as<bool> auto isHideWhenNotTopForm) {
        isHideWhenNotTopForm_ = isHideWhenNotTopForm;
        return Push(form);
    }
    /// Closes it, perhaps after fading out. True when it has gone.
    virtual bool Pop(bool immediately);
    /// The same, and gives the soft labels back.
    virtual bool Final(bool immediately = false);
    bool Finishing(bool isForcedFinish);
    void Leave() override { Finishing(true); }
    /// It closes in its next update.
    void RequestEnd() { bEnd_ = true; }
    bool IsFinished() const { return isFinished_; }
    STATE GetState() const { return subFormState_.Get(); }
    /// The buttons haven't settled yet.
    bool IsOpenEffect() const { return loopCounterEx_ < 9; }

    // --- For those that are closed by a tap ---------------------------------------------------------------

    /// Where a touch anywhere is key 0.
    static constexpr bool IsTapOrSelect(Key::ID keyId) { return keyId == Key::_0 || keyId == Key::SELECT; }
    /// For a tap on a screen with a time line: the first skips to the event, and there the next one says
    /// true.
    bool SkipOrClose(int endEventId);

    // --- The time line -----------------------------------------------------------------------------------

    virtual void PlayTimeLine() { isPlayTimeLine_ = true; }
    /// To the frame of that event, which happens: for the player, another page.
    void GotoTimeLineFrame(int eventId);
    void GotoTimeLineFrame(int eventId, bool isPlay) { GotoTimeLineFrame(eventId), isPlayTimeLine_ = isPlay; }
    /// An event on that frame happens and is reported a second time. Frame -1 does nothing.
    virtual void SetCurrentTimeLineFrame(int frame, bool isPlay);
    void AddCurrentTimeLineFrame(int addFrame, bool isPlay) {
        SetCurrentTimeLineFrame(currentTimeLineFrameId_ + addFrame, isPlay);
    }
    /// -1 when there is no such event, or none on this frame.
    int GetTimeLineFrame(int eventId) const;
    int GetCurrentFrameEvent() const;
    bool IsOnTimeLineFrame(int eventId) const { return GetTimeLineFrame(eventId) == currentTimeLineFrameId_; }
    /// Null only ends a wait. True when it closed the screen or jumped.
    virtual bool UpdateEvent(const MyFrameEvent* frameEvent);

    // --- Input -------------------------------------------------------------------------------------------

    /// As if the key was pressed. True when that closed the screen.
    bool InputKey(Key::ID keyId, bool isHideAfterSelect = false, bool isPlaySe = true);
    bool InputCustomKey(CUSTOM_KEY_ID keyId, bool isHideAfterSelect = false);
    /// Turns the page, if it is a key for that.
    bool InputKeyIdForPage(Key::ID keyId);
    /// Hands the waiting keys to OnTouch; true when one of them is to close the screen.
    bool SetOnTouch();
    Key::ID GetTouchId() const { return touchedKeyId_; }
    int GetTouchScrollListId() const { return touchedScrollListId_; }
    /// Its area of the last draw, or null.
    static Ref<TouchComponent> GetTouchComponent(Key::ID keyId) { return FindArea(keyId); }
    static Ref<TouchComponent> GetTouchComponent(CUSTOM_KEY_ID keyId) {
        return FindArea(TouchValueOf(keyId));
    }
    static constexpr int TouchValueOf(CUSTOM_KEY_ID keyId) {
        return VALUE_KEY_CUSTOM | static_cast<int>(keyId);
    }
    /// The key's button swells.
    void UpdateEffect(Key::ID keyId);
    void UpdateEffect(CUSTOM_KEY_ID keyId);
    void SetTouchValue(int type, int value) override;

    /// For this frame; each update sets the default ones. None shows while the screen opens.
    void SetSoftLabel(SoftLabel::SOFT soft1, SoftLabel::SOFT soft2);
    /// In this frame. The press stays for others to see.
    static bool IsPushSoftLabel(SoftLabel::SOFT softlabel);

    // --- Helpers -----------------------------------------------------------------------------------------

    static int GetGameWidth();
    /// One more than the view's.
    static int GetGameHeight();
    static bool IsScreenTate();
    static bool IsOpenSpaceLeftRight() { return IsScreenTate(); }
    static constexpr bool IsSystemLanguage() { return true; }
    /// In percent: how much of a window's usual size the view has room for.
    static int GetWindowScale(bool isExistWindow);
    int GetWindowScale() const { return GetWindowScale(isExistWindow_); }
    /// With a + before positive numbers.
    static Text ExchangePlusValue(std::int64_t value);
    static Text ExchangePlusValue(std::floating_point auto value) {
        return value > 0 ? u"+" + ToText(value) : ToText(value);
    }
    static Text ExchangePlusAndComma(std::int64_t value);
    /// False, and nothing is pushed, for a scale near 0.
    static bool PushMatrix(Graphics& g, float scaleX, float scaleY);
    static void PopMatrix(Graphics& g);
    /// They set an effect for its frame.
    static void WindowEffectOpen(EffectData& effect);
    static void WindowEffectClose(EffectData& effect);
    static void ButtonEffectOpen(EffectData& effect);
    static void ScrollListEffectOpen(std::span<EffectData> effects);
    static void ImageEffectOpen(EffectData& effect);
    /// In a developer's build: two arrows that press USER2 and USER1.
    void ShowDebugButton(const Text& subFormName, bool bShowButtons);

    // --- State -------------------------------------------------------------------------------------------

    Text subFormName_;
    KeyFocus keyFocus_{this};
    /// Updates while it stays, -1 after the first. The window opens at 0 to 4, the buttons settle until 8.
    int loopCounterEx_;
    int leftX_ = 0, topY_ = 0, formAlpha_ = 255;
    int bgmId_;  // 0 or more: the next update starts it
    bool IsVisibleEx = true;
    bool IsChangedScreenSize = false;  // since the update before
    bool isHideWhenNotTopForm_ = true;
    bool isUseScreenFadeIn_, isUseScreenFadeOut_, isUseFinishProduction_, isUseBlur_, isSubForm_;
    bool isExistWindow_;
    bool isNotEffectStartOrEnd_ = false;  // its window stands open
    bool bScrollListStay_ = false;        // its lists are at rest

    SoftLabel::SOFT defaultSoftId1_, defaultSoftId2_;
    SoftLabel::SOFT softId1_ = SoftLabel::NONE, softId2_ = SoftLabel::NONE;  // as shown
    bool IsCloseBySoftKeyModoru = true;
    bool isSelectBack_ = false;              // the player went back
    bool isIncludeKeyInputOnTouch_ = false;  // the arrows and the select key reach OnTouch too
    bool isSelectSoftKey_ = true;            // with nothing to choose, the select key is the right soft key
    bool isTouchEnableByLayoutText_ = true;  // no text that is being typed holds the input back
    int waitSelectCounter_ = 0;              // frames until the key that was pressed acts
    Key::ID keyId_ = Key::MAX;               // that key
    CUSTOM_KEY_ID customKeyId_ = CUSTOM_KEY_ID::MAX;

    int pageNum_ = 0, maxPage_ = 0;
    Key::ID keyIdPageLeft_, keyIdPageRight_;
    bool isDispPageNumber_ = true, isDispPageButton_ = true;

    bool isPlayTimeLine_;
    float TimeLineFramePlusValue = 1;  // frames an update
    int currentTimeLineFrameId_ = -1;
    float fCurrentTimeLineFrameId_ = -1;

    bool isModule_ = false;
    const TfFormBase* host_ = nullptr;  // the form that shows it, if it isn't on the stack itself

    /// Hears of each screen's start, opening and end. True at the opening skips a frame.
    static inline std::function<bool(const Text& name, SubFormEx& screen, EVENT_ID event)> onEvent_;
    static inline PLATFORM_ID PlatformId = PLATFORM_ID::ANDROID;
    static inline bool IsSpeedPriority = false;  // covered screens hide at once
    static inline bool IsClearCustomKeyBuffer = true, IsEnableBackKeyByAnySoftLabel = false;
    static inline bool IsShowKeyForcusAtFirst = false;       // before the first key
    static inline Text LastOpenedSubFormNameForDebug = u"";  // that the screen showed for developers

  protected:
    void OnUpdateSoftLabel(int& softL, int& softR, int& softM) override;
    /// A step of the tutorial that has been done may close it. Not while another screen waits for its answer.
    virtual bool MayEndTutorial() const;

  private:
    friend class layout::View;

    bool IsClosing() const { return isFinished_ || GetState() == STATE::FADE_OUT; }
    bool IsFront() const { return host_ ? host_->IsTop() : IsTop(); }
    /// It takes keys of its own: it was pushed, and isn't only drawn by another screen.
    bool IsStandalone() const { return isDoneInit && !isModule_; }
    void UpdateState();
    void Stay();
    void AdvanceTimeLine();
    void MoveTimeLineTo(int frame);
    void JumpTo(const MyFrameEvent& event);
    const MyFrameEvent* FindEvent(int eventId) const;
    const MyFrameEvent* FindEventAt(int frame) const;
    void UpdateButtonEffect();
    void OnEndEvent();

    void UpdateInput();
    bool RunDelayedKey();
    bool GoBack();
    void ReadKeys();
    void ReadKey(Key::ID keyId);
    void InputFocusKey(Key::ID keyId);
    void UpdateKeyFocus();
    void Choose(const KeyFocusRect& rect);
    void TurnPage(int step);
    void ChooseRow(int id);
    static Ref<TouchComponent> FindArea(int value);

    bool IsCovered() const;
    /// False while it opens or closes.
    bool DrawWindow(Graphics& g, const Ref<Image>& image, const MyFormEditor::Rect& area, bool stretched);
    void DrawCancelButton(Graphics& g, const MyFormEditor::Rect& window) const;
    void DrawOverlays(Graphics& g);
    void DrawVeil(Graphics& g) const;
    void DrawDebugAids(Graphics& g);
    void UpdateScreenSize();

    const layout::Layout& layout_;
    std::unique_ptr<layout::View> elements_;
    MyFormEditor::State<STATE> subFormState_;
    bool isDoneInit = false, bEnd_ = false, isFinished_ = false;
    bool isStartSent_ = false, isEndEventEnd_ = false;
    bool isTouchEnableEx_ = true;  // as the last draw found
    int finishFrame_ = -1;         // 0 or more: the window closes
    Size updatedSize_{-1, -1}, drawnSize_{0, 0};
    Text oldSoftLabelLeft_ = u"", oldSoftLabelRight_ = u"";
    std::optional<EffectData> buttonEffect_;
    MyFormEditor::TouchEffectControler touchEffectManager_;
    bool debug_ = false;

    int oldCurrentTimeLineFrameId_ = -1;  // whose event has happened
    int waitFrameCounter_ = -1;
    bool isTurningPage_ = false;

    std::vector<Key::ID> listKeyIds_;  // that wait for OnTouch
    // What was touched since the last update
    int clickedRow_ = -1;
    std::optional<CUSTOM_KEY_ID> clickedCustomKey_;
    Key::ID touchedKeyId_ = Key::MAX;
    int touchedScrollListId_ = -1;
};

}  // namespace game
