/*
 * Handles one chosen save slot: continue it, start over in it, or delete it. A used slot shows a
 * window whose buttons lead through confirmation dialogs, while an empty one goes straight from
 * its first update towards a new game. Both ways to a new game meet in AskForCarryOver, which may
 * ask about the data of an earlier playthrough and then calls StartNewGame. The answers come back
 * through callbacks given to Push. Leaving for another screen is done by popping this one and
 * pushing its successor.
 */
#include "game/screens/boot/SubFormSlotSelect.h"

#include "base/port/strings/StringUtil.h"
#include "game/screens/base/Screen.h"
#include "game/screens/boot/SubFormSaveSlot.h"
#include "game/screens/boot/SubFormSecondGameSelect.h"
#include "game/screens/menu/SubFormNewGame.h"
#include "game/turn/SaveManager.h"

namespace game::layout::slot_select {

using S = SubFormSlotSelect;
constexpr Pen kCaption{12, {66, 133, 225}};

// clang-format off
constexpr Element kElements[] = {
  Pattern(17, kScreen, Win::TILE_BG00).Early(),
  Box(4, kScreen, kDark).Early().Alpha(50),
  Sprite(21, {2, RB, 3, 0, 36, 32}, WinSeb::TARVEXKEN_TAIKI1).Early().Every(3).Scale(200).Lying(0, -46),
  Window(3, {2, LT, 0, 0, 178, 151}, Win::WINDOW_SLOT_MENU, u"スロット<0>").Args(Var<&S::GetSlotNumber>).If(Var<&S::showWindow_>),
    Panel(5, {3, LT, 10, 30, 158, 63}, Win::NINE_SLICE_00).Button(Key::_0, {20, 40, 20, 0}),
      Label(10, {5, CM}, u"つづきから", kCaption),
      Sprite(18, {5, LT, 130, 16}, IconSeb::ICO32X32).Pic(Icon::ICO32X32_STAR_A).Blink(40),
      Sprite(20, {5, LT, -2, 16}, IconSeb::ICO32X32).Pic(Icon::ICO32X32_STAR_A).Blink(40),
    Panel(7, {3, LB, 10, -6, 74, 45}, Win::NINE_SLICE_00).Button(Key::_1, {20, 0, 0, 20}),
      TextBox(12, {7, CM, 0, 0, 66, 14}, u"はじめから", kCaption),
    Panel(9, {3, RB, -10, -7, 74, 43}, Win::NINE_SLICE_00).Button(Key::_2),
      Label(14, {9, CM}, u"削除", kCaption),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormSlotSelect", .elements = kElements});

}  // namespace game::layout::slot_select

namespace game {

SubFormSlotSelect::SubFormSlotSelect() : SubFormEx(layout::slot_select::kLayout) {}

// The slot number counts from 0, and GetSlotNumber adds 1 for the title. Whether the slot holds
// data is read once here and decides the screen's course from then on.
SubFormSlotSelectSub::SubFormSlotSelectSub(int slotNum) : isDataExist_(SaveSummary::Read(slotNum)) {
    slotNum_ = slotNum;
    showWindow_ = isDataExist_;
}

bool SubFormSlotSelectSub::Update() {
    // The exchange stands first so that the flag is set on the first update whatever the slot
    // holds. The questions for an empty slot are thus asked once, and later updates go to the base
    // class.
    if (std::exchange(isStarted_, true) || isDataExist_) return SubFormSlotSelect::Update();
    // Automatic saves are numbered after the ordinary ones, so that of slot n is file n + kSlots.
    if (!SaveSummary::Read(slotNum_ + SaveSummary::kSlots)) {
        AskForCarryOver();
    } else {  // the new game would soon take the automatic save's place
        AppData::PlaySe(SoundDefine::Warn);
        Push(SubFormDialogSub::MakeDialog(GetOverwriteQuestion()), [this](TfFormBase& answer) {
            if (answer.result_ == AppData::Yes) return AskForCarryOver();
            // An empty slot has no window to return to, so any answer but yes leads back to the
            // list.
            BackToSlots();
        });
    }
    return true;
}

bool SubFormSlotSelectSub::OnTouch(Key::ID keyId) {
    // Touches count only while the window is shown and no dialog lies over it.
    if (!showWindow_ || !IsTop()) return false;
    if (keyId == Key::_0) {
        AppData::PlaySe(SoundDefine::Start);
        SubFormSaveSlotSub::ContinueGame(*this, slotNum_);
    } else if (keyId == Key::_1) {
        Confirm(GetOverwriteQuestion(), &SubFormSlotSelectSub::AskForCarryOver);
    } else if (keyId == Key::_2) {
        Confirm(u"このセーブデータを<br>削除しますか？", &SubFormSlotSelectSub::Delete);
    }
    return false;
}

void SubFormSlotSelectSub::OnFinish() {
    if (isSelectBack_) BackToSlots();
}

/// It names all that the new game will replace, sooner or later: the save that the player has chosen may be
/// the least of it.
Text SubFormSlotSelectSub::GetOverwriteQuestion() const {
    std::vector<Text> lines{LT(u"今のセーブデータに<br>上書きされます")};
    for (const int file : {slotNum_ + SaveSummary::kSlots, slotNum_}) {
        for (const auto& save : {SaveSummary::Read(file), SaveSummary::ReadKept(file)}) {
            // Files are told apart by their day text alone, so two saves of the same day take one
            // line. The automatic save comes first, then the slot's own, each followed by its kept
            // copy.
            if (save && std::ranges::count(lines, save->GetDay()) == 0) lines.push_back(save->GetDay());
        }
    }
    return StringUtil::Join(u"<br>", lines);
}

void SubFormSlotSelectSub::Confirm(const Text& question, void (SubFormSlotSelectSub::*onYes)()) {
    AppData::PlaySe(SoundDefine::Warn);
    Push(SubFormDialogSub::MakeDialog(question), [this, onYes](TfFormBase& answer) {
        if (answer.result_ == AppData::Yes) (this->*onYes)();
    });
}

void SubFormSlotSelectSub::Delete() {
    try {
        SaveManager::GetInstance()->DeleteGame(slotNum_);
    } catch (const std::exception& error) {
        return BackToSlots(SubFormDialogOKSub::Explain(u"セーブに失敗しました", error));
    }
    BackToSlots();
}

void SubFormSlotSelectSub::AskForCarryOver() {
    showWindow_ = false;
    // Without data to carry over there is nothing to ask.
    if (!SaveManager::IsSecondDataExist()) return StartNewGame(false);
    const auto question = SubFormDialogSub::MakeDialog(u"周回用のデータを<br>引き継ぎますか？");
    question->keyFocus_.FirstFocusUid = SubFormDialog::kYesButton;  // here it is No that gives something up
    Push(question, [this](TfFormBase& answer) {
        // A result of -1 is neither yes nor no but a retreat: the window comes back if the slot
        // has data, otherwise the list does.
        if (answer.result_ != -1) return StartNewGame(answer.result_ == AppData::Yes);
        showWindow_ = isDataExist_;
        if (!isDataExist_) BackToSlots();
    });
}

void SubFormSlotSelectSub::StartNewGame(bool useSecondData) {
    try {
        AppData::NewGame(slotNum_, useSecondData);
    } catch (const std::exception& error) {
        return SubFormSaveSlotSub::Recover(
            *this, SubFormDialogOKSub::Explain(u"ゲームを開始できませんでした", error));
    }
    // The slot becomes the current one only after NewGame has succeeded. If it throws, the return
    // above leaves the current slot as it was.
    S::System::CurrentSave = slotNum_;
    Pop(true);
    if (useSecondData) {
        Push(Make<SubFormSecondGameSelectSub>());
    } else {
        Push(Make<SubFormNewGameSub>());
    }
}

void SubFormSlotSelectSub::BackToSlots(const Text& failure) {
    // The pop comes first, so that the list takes this screen's place and does not lie on top of
    // it. A failure text is handed on for the list to show.
    Pop(true);
    Push(Make<SubFormSaveSlotSub>(failure));
}

}  // namespace game
