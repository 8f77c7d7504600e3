/*
 * Shows one page for each slot with two rows, the automatic save and the save by hand, and starts
 * what the player picks. OnChangedPage fills the rows from SaveSummary, and OnSelectedScrollList
 * either continues the automatic save or opens the slot's menu. ContinueGame may first ask about a
 * newer save, then Load runs behind a transition. If loading fails, Recover puts a fresh screen in
 * place, whose Update tells of the failure.
 */
#include "game/screens/boot/SubFormSaveSlot.h"

#include "game/screens/boot/BootPictures.h"
#include "game/screens/boot/SubFormSlotSelect.h"
#include "game/screens/boot/SubFormTitle.h"
#include "game/screens/boot/TitleForm.h"
#include "game/shell/TransitionSystem.h"
#include "game/state/Helpers.h"
#include "game/store/map/MapManager.h"
#include "game/turn/SaveSummary.h"

namespace game::layout::save_slot {

using S = SubFormSaveSlot;
using R = S::Row;
constexpr Pen kAdvice{10, {0, 90, 154}};
constexpr ListStyle kSaves{.rows = 2, .cellW = 194, .cellH = 66, .items = Rows<&S::rows_>, .oneTouch = true};

// clang-format off
constexpr Element kElements[] = {
  Pattern(9, kScreen, Win::TILE_BG00).Early(),
  Sprite(24, {2, RB, 2, 0, 36, 32}, WinSeb::TARVEXKEN_TAIKI0).Early().Every(3).Scale(200).Lying(0, -46),
  Window(3, {2, LT, 0, 0, 240, 217}, Kit::WINDOW_BASE, u"セーブスロット <0> / 2").Args(Var<&S::GetNowPage>),
    Arrows(3, 70, 12, {40, 40, 40, 20}),
    Panel(4, {3, LT, 10, 33, 220, 176}, Win::NINE_SLICE_09),
      List(S::kList, {4, LT, 13, 23}, kSaves),
        Panel(7, {6, LT, 0, 0, 194, 62}, Win::NINE_SLICE_00),
          TextBox(5, {7, LT, 46, 12, 129, 15}, u"<0>").Args(Var<&R::playTime_>),
          Label(11, {7, LT, 99, 31}, u"<0>").Args(Var<&R::nodataText_>),
          TextBox(13, {7, LT, 91, 33, 98, 17}, u"<0>", {10, kBlack, RM}).Args(Var<&R::money_>),
          Sprite(14, {7, LT, 5, 7}, BootSeb::SAVELOAD).Frame(Var<&R::saveIconFrame_>),
          TextBox(8, {7, LT, 6, 34, 84, 15}, u"<0>", {10, kBlack, LM}).Args(Var<&R::playerName_>),
          Box(23, {7, LT, 2, 2, 190, 58}, kBlack).Alpha(84).If(Var<&R::isDarkButtons_>),
      TextBox(12, {4, CB, 0, -2, 183, 18}, u"ステキなコンビニをつくりましょう", kAdvice),
      Sprite(15, {4, LT, 189, 145}, BootSeb::TITLE_C005).Every(3),
      TextBox(22, {4, CT, 0, 4, 183, 18}, u"スロットを選んでください", kAdvice),
};
constexpr Layout kLayout = For<S>({.name = u"SubFormSaveSlot", .elements = kElements, .pageLeft = Key::_8, .pageRight = Key::_9});
// clang-format on

}  // namespace game::layout::save_slot

namespace game {

SubFormSaveSlot::SubFormSaveSlot() : SubFormEx(layout::save_slot::kLayout) {}

SubFormSaveSlotSub::SubFormSaveSlotSub(Text failure) : failure_(std::move(failure)) {
    maxPage_ = SaveSummary::kSlots;
    // Opens at the slot last loaded. Whatever isn't 1 counts as page 0, so an odd value can't lead
    // to a page that doesn't exist.
    pageNum_ = S::System::CurrentSave == 1 ? 1 : 0;
}

int SubFormSaveSlotSub::GetFile(int row) const {
    // The automatic files follow those saved by hand: with two slots, page 1 has file 1 by hand
    // and file 1 + 2 = 3 as its automatic one.
    return pageNum_ + (row == SAVETYPE_AUTO ? SaveSummary::kSlots : 0);
}

void SubFormSaveSlotSub::OnChangedPage(int /*pageNum*/) {
    for (const int type : {SAVETYPE_AUTO, SAVETYPE_NORMAL}) {
        // The whole row is replaced, so no text or flag of the previous page is left in it. The
        // type serves as the icon's frame as well.
        Row& row = rows_[type] = {.saveIconFrame_ = type};
        if (const std::optional<SaveSummary> save = SaveSummary::Read(GetFile(type))) {
            row.isNoData_ = false;
            row.save_ = *save;
            row.playTime_ = save->GetDay();
            // A save that exists but isn't known shows only its day; name and money stay empty,
            // and the row can still be chosen.
            if (!save->IsKnown()) continue;
            row.playerName_ = save->storeName;
            row.money_ = YEN(save->money);
        } else {
            // Only a missing automatic save is darkened, which also bars it from being chosen. An
            // empty slot stays open, since its row leads to the slot's menu.
            row.isDarkButtons_ = type == SAVETYPE_AUTO;
            row.nodataText_ = type == SAVETYPE_AUTO ? Text(u"中断データなし") : Text(u"空きスロット");
        }
    }
    // Comes after the loop, because the choice of the first row compares the saves just read.
    OnCreateScrollList(GetList(kList), 0);
}

/// The keys begin at the newer save of each page.
void SubFormSaveSlotSub::OnCreateScrollList(ScrollList& list, int /*scrollListId*/) {
    const bool isAutoNewer = rows_[SAVETYPE_AUTO].save_.IsNewerThan(rows_[SAVETYPE_NORMAL].save_);
    list.SelectedId = -1;  // else they would stay in the last page's row
    list.SetKeyFocusId(isAutoNewer ? SAVETYPE_AUTO : SAVETYPE_NORMAL);
}

void SubFormSaveSlotSub::UpdatePage() {
    AppData::PlaySe(SoundDefine::ChangePage);
    SubFormSaveSlot::UpdatePage();
}

bool SubFormSaveSlotSub::Update() {
    // Waits until the opening effect is over. The exchange empties failure_, so the dialog comes
    // up once.
    if (failure_ && isNotEffectStartOrEnd_) {
        AppData::PlaySe(SoundDefine::Warn);
        return Push(SubFormDialogOKSub::MakeOKDialog(std::exchange(failure_, nullptr)));
    }
    return SubFormSaveSlot::Update();
}

bool SubFormSaveSlotSub::OnClick(Key::ID keyId) {
    Trace(u"Click ", keyId);
    return SubFormSaveSlot::OnClick(keyId);
}

bool SubFormSaveSlotSub::OnSelectedScrollList(int id) {
    // The test for -1 must come first, as the id is then used as an index into rows_.
    if (id == -1 || port::At(rows_, id).isDarkButtons_ || !IsTop()) return false;
    AppData::PlaySe(SoundDefine::Start);
    Trace(u"selectSave_ ", pageNum_, u" : selectSaveType_ ", id);
    if (id == SAVETYPE_AUTO) {
        Trace(u"Continue game");
        ContinueGame(*this, GetFile(id));
    } else {
        // This screen goes before the menu comes, so the menu takes its place and doesn't lie on
        // top of it.
        Pop(true);
        Push(Make<SubFormSlotSelectSub>(pageNum_));
    }
    return false;
}

void SubFormSaveSlotSub::OnFinish() {
    // The flag tells going back from other ways of closing, such as the change to the slot's menu,
    // which must not restart the title.
    if (isSelectBack_) FormManager::GetInstance().ChangeCurrentForm(apdat_->frmTitle_ = Make<TitleForm>());
}

void SubFormSaveSlotSub::ContinueGame(SubFormEx& from, int file) {
    const std::optional<SaveSummary> chosen = SaveSummary::Read(file);
    // Of one that can't be read, the loading tells more.
    const auto newer = chosen && chosen->WasRead() ? SaveManager::FindNewer(file, *chosen) : std::nullopt;
    if (!newer) return Load(from, file);
    AppData::PlaySe(SoundDefine::Warn);
    const auto question = SubFormDialogSub::MakeDialog(
        Concat(LT(newer->isNewer), u"<br>", newer->summary.GetDay(), u"<br>", LT(u"そちらから続けますか？")));
    question->keyFocus_.FirstFocusUid = SubFormDialog::kYesButton;
    // The newer save is captured by value, as the answer comes after this function has returned.
    // An answer that is neither Yes nor No loads nothing and leaves the player where he was.
    from.Push(question, [&from, file, newer](TfFormBase& answer) {
        if (answer.result_ == AppData::Yes) return Load(from, newer->file, newer->isKept);
        if (answer.result_ == AppData::No) Load(from, file);
    });
}

void SubFormSaveSlotSub::Load(SubFormEx& from, int file, bool isKept) {
    if (dynamic_cast<const SubFormSlotSelect*>(&from)) AppData::StopBgm();
    // The callback holds on to the screen through Self, since it may run after this call has
    // returned and needs the screen if loading fails.
    const auto load = [screen = Self(&from), file, isKept] {
        try {
            // The kept save has to be put back before LoadGame reads the file. Both stand in one
            // try, so a failure of either ends in Recover.
            if (isKept) Checked(SaveManager::GetInstance()).GoBackToKept(file);
            AppData::LoadGame(file);
        } catch (const std::exception& error) {
            return Recover(*screen, SubFormDialogOKSub::Explain(u"ロードに失敗しました", error));
        }
        // Reached only after a successful load. Files 1 and 3 both give slot 1 (3 % 2), so the
        // next visit opens at that slot's page.
        S::System::CurrentSave = file % SaveSummary::kSlots;
        FormManager::GetInstance().ChangeCurrentForm(AppData::GetInstance().gameForm_);
    };
    TransitionSystem::MakeTransition(TransitionSystem::DIAGONAL, load, true, Graphics::BLACK);
}

void SubFormSaveSlotSub::Recover(SubFormEx& from, const Text& failure) {
    // Loading may have broken off midway, so the map is reset before a screen is shown again.
    MapManager::GetInstance().Reset();
    const Ref<SubFormSaveSlotSub> slots = Make<SubFormSaveSlotSub>(failure);
    // Load may have stopped the music, so the new screen is given that of the title.
    slots->bgmId_ = SubFormTitle::kMusic;
    // Overrides the page chosen by the constructor, so the player returns to the slot that failed:
    // the menu knows it as slotNum_, other screens by their page.
    if (const auto* menu = dynamic_cast<const SubFormSlotSelect*>(&from)) {
        slots->pageNum_ = menu->slotNum_;
    } else {
        slots->pageNum_ = from.pageNum_;
    }
    from.Pop(true);
    from.Push(slots);
}

}  // namespace game
