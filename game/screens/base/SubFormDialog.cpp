/*
 * One table draws the question, the notice and the saving message; it reads the text, captions and
 * button count from the dialog's members each through Var. InitDialog fills those members, and
 * OnTouch turns the pressed key into result_. The saving dialog has no buttons: it saves from its
 * own Update, pushes a notice with the outcome and then closes.
 */
#include "game/screens/base/SubFormDialog.h"

#include "base/port/Log.h"
#include "base/port/TarvexException.h"
#include "game/screens/base/Screen.h"
#include "game/turn/SaveManager.h"

namespace game::layout::dialog {

using S = SubFormDialog;
constexpr Pen kCaption{12, kDark};
constexpr Color kCaptionShadow{200, 153, 84};
constexpr Edges kReach{10, 30, 10, 30};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 232, 160}, Win::WINDOW_NINE_SLICE_00, u"メッセージ"),
    Panel(9, {3, CM, 0, -4, 212, 90}, Win::NINE_SLICE_00),
      TextBox(13, {9, CM, 0, 0, 194, 72}, u"<0>").Args(Var<&S::msg_>).Space(2),
    Panel(S::kYesButton, {3, LB, 18, -6, 88, 30}, Win::NINE_SLICE_10).If(Var<&S::HasLeftButton>).X(Var<&S::GetLeftButtonX>).Button(Key::_0, kReach).Opening().NoPress(),
      Label(10, {S::kYesButton, CM}, u"<0>", kCaption).Args(Var<&S::leftBtn_>).Shadow(kCaptionShadow),
      Image(15, {S::kYesButton, LT, 3, 6, 16, 16}, Icon::CHECK_01),
    Panel(S::kNoButton, {3, CB, 50, -6, 88, 30}, Win::NINE_SLICE_10).If(Var<&S::HasRightButton>).Button(Key::_1, kReach).Opening().NoPress(),
      Label(12, {S::kNoButton, CM}, u"<0>", kCaption).Args(Var<&S::rightBtn_>).Shadow(kCaptionShadow),
};
// clang-format on
// The keys begin at the answer that changes nothing.
constexpr Layout kLayout =
    For<S>({.name = u"SubFormDialog", .elements = kElements, .firstFocus = S::kNoButton});

}  // namespace game::layout::dialog

namespace game {

SubFormDialog::SubFormDialog(Text msg) : SubFormEx(layout::dialog::kLayout), msg_(std::move(msg)) {}

// --- The question ------------------------------------------------------------------------------------------

SubFormDialogSub::SubFormDialogSub(const Text& msg, Buttons button) {
    InitDialog(msg, button);
}

Ref<SubFormDialogSub> SubFormDialogSub::MakeDialog(const Text& text, Buttons button) {
    return Make<SubFormDialogSub>(text, button);
}

Ref<SubFormDialogSub> SubFormDialogSub::MakeEndDialog() {
    return MakeDialog(u"ゲームを終了します");
}

// The button texts are picked by the enum's value, so their order must match None, YesNo, OK, Yes.
// YesNo splits into two captions and sets buttons_ to 2; OK gives one caption, which front() puts
// on the left button.
void SubFormDialogSub::InitDialog(const Text& text, Buttons button) {
    static constexpr Text kButtonData[] = {u"", u"はい\tいいえ", u"了解", u"はい"};
    select_ = 0;
    // Remains if the player goes back, which is how the opener tells that from yes and no.
    result_ = -1;
    msg_ = text_ = text;
    selectButtons_ = kButtonData[button].Split(u"\t");
    // Must be set before rightBtn_, as HasRightButton reads it. None is given 0 outright instead
    // of the number of split parts.
    buttons_ = button == None ? 0 : static_cast<int>(selectButtons_.size());
    leftBtn_ = selectButtons_.front();
    rightBtn_ = HasRightButton() ? selectButtons_.back() : Text(u"");
}

bool SubFormDialogSub::Update() {
    // Looked at before the base class runs, so that going back closes the dialog without handling
    // a button in the same frame. result_ is left as it was.
    if (!IsPushSoftLabel(SoftLabel::MODORU)) return SubFormDialog::Update();
    AppData::PlaySe(SoundDefine::CloseSubForm);
    return Pop(false);
}

bool SubFormDialogSub::OnTouch(Key::ID keyId) {
    // Keys beyond the shown buttons are turned away: with one button only the first key counts,
    // with none no key does.
    if (keyId >= buttons_) return false;
    AppData::PlaySe(keyId == Key::_0 ? SoundDefine::ClickButton : SoundDefine::CloseSubForm);
    result_ = keyId;
    return true;
}

void SubFormDialogSub::Leave() {
    // In FADE_OUT the dialog is already closing, and its result stands. In the other states the
    // question is still open and counts as yes.
    if (isYesAtEnd_ && GetState() != STATE::FADE_OUT) result_ = AppData::YES;
    SubFormDialog::Leave();
}

// --- The notice --------------------------------------------------------------------------------------------

SubFormDialogOKSub::SubFormDialogOKSub(const Text& msg, Buttons button) : SubFormDialogSub(msg, button) {
    subFormName_ = u"SubFormDialogOK";
    // Set after the base constructor, whose InitDialog counts the captions. So even with YesNo
    // only the left button is shown and accepted.
    buttons_ = 1;
}

Ref<SubFormDialogOKSub> SubFormDialogOKSub::MakeOKDialog(const Text& text) {
    return Make<SubFormDialogOKSub>(text);
}

// Only the failure text is translated here; the reason is added behind a line break as ReasonOf
// gives it.
Text SubFormDialogOKSub::Explain(const Text& failure, const std::exception& error) {
    Log::Error(error);
    return Concat(LT(failure), u"<br>", ReasonOf(error));
}

bool SubFormDialogOKSub::OnTouch(Key::ID keyId) {
    if (keyId == Key::_0) AppData::PlaySe(SoundDefine::CloseSubForm);
    return SubFormDialogSub::OnTouch(keyId);
}

// --- Saving ------------------------------------------------------------------------------------------------

SubFormDialogSaveSub::SubFormDialogSaveSub(const Text& msg) : SubFormDialogSub(msg, None) {
    subFormName_ = u"SubFormDialogSave";
    defaultSoftId2_ = SoftLabel::NONE;
}

Ref<SubFormDialogSaveSub> SubFormDialogSaveSub::MakeSaveDialog() {
    return Make<SubFormDialogSaveSub>();
}

bool SubFormDialogSaveSub::Update() {
    // The first update after Save closes the dialog, whether saving worked or not.
    if (isSaved_) return Pop(true);
    if (isNotEffectStartOrEnd_) Save();  // its message has been seen
    return SubFormDialogSub::Update();
}

void SubFormDialogSaveSub::Save() {
    // Set before the attempt, so that a failure is reported once and not tried again in the next
    // frame.
    isSaved_ = true;
    try {
        // The slot must be chosen before SaveGame writes.
        SaveManager::ChangeSlot(AppData::CurrentSaveSlot());
        Text more;
        Checked(SaveManager::GetInstance()).SaveGame(false, &more);
        AppData::PlaySe(SoundDefine::ClickAndOpen);
        const Text done = u"ゲームセーブ完了";
        // If SaveGame has filled in a remark, it follows the translated message on a line of its
        // own.
        Push(SubFormDialogOKSub::MakeOKDialog(more ? Concat(LT(done), u"<br>", more) : done));
    } catch (const std::exception& error) {
        AppData::PlaySe(SoundDefine::Warn);
        Push(SubFormDialogOKSub::MakeOKDialog(SubFormDialogOKSub::Explain(u"セーブに失敗しました", error)));
    }
}

}  // namespace game
