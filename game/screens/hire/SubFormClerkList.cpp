/*
 * Builds a table of contracted clerks and leads from a row to that clerk's card. InitClerkList
 * copies what the layout shows from Data::clerkData into rows_, so the rows are snapshots and have
 * to be rebuilt after the clerks change. A chosen row and the detail button both end in
 * OpenClerkCard, and when the card closes, ReturnFromCard rebuilds the rows and restores the
 * selection. Both pages show the same rows and differ only in their right part, which ShowsParam
 * switches.
 */
#include "game/screens/hire/SubFormClerkList.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/shell/Screens.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/store/AppDraw.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"
#include "game/turn/TutorialManager.h"

namespace game::layout::clerk_list {

using S = SubFormClerkList;
using R = S::Row;
constexpr Pen kRight{10, kBlack, RM};
// Five rows of 33 take 165. Placed 2 below the top of the box, which is 168 high, they leave 1
// free, so a change of the row height needs a change of the box too.
constexpr ListStyle kClerks{.rows = 5,
                            .cellW = 204,
                            .cellH = 33,
                            .items = Rows<&S::rows_>,
                            .firstRow = 0,
                            .wrapAll = true,
                            .effectSize = 1,
                            .selected = Color(223, 250, 105),
                            .bar = kGreenBar};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 232}, Kit::WINDOW_BASE, u"契約済みスタッフ").Paged().Cancel(),
    Arrows(3, 72, 14),
    Box(6, {3, LT, 11, 28, 208, 168}, kWhite).Lines(Color(74, 144, 199)).Alpha(230),
      List(S::kList, {6, LT, 2, 2}, kClerks).If(Var<&S::HasClerks>),
        Group(62, {5, RM, 0, 0, 76, 29}).If(Var<&S::ShowsParam>),
          Sprite(63, {62, LT, 4, 1, 14, 14}, IconSeb::ST_ICON4).Frame(0),
            Number(66, {63, CB, 0, 7}, NumSeb::NUM_8X10_W, CM, Var<&R::param_, 0>).Gap(-1),
          Sprite(64, {62, LT, 29, 1, 14, 14}, IconSeb::ST_ICON4).Frame(1),
            Number(67, {64, CB, 0, 7}, NumSeb::NUM_8X10_W, CM, Var<&R::param_, 1>).Gap(-1),
          Sprite(65, {62, LT, 54, 1, 14, 14}, IconSeb::ST_ICON4).Frame(2),
            Number(68, {65, CB, 0, 7}, NumSeb::NUM_8X10_W, CM, Var<&R::param_, 2>).Gap(-1),
        Group(69, {5, RM, 0, 0, 93, 36}).If(!Var<&S::ShowsParam>),
          TextBox(28, {69, RT, -3, 2, 86, 15}, u"<0>", kRight).Args(Var<&R::shiftText_>),
          Box(90, {69, LB, 2, -4, 28, 13}, {48, 52, 78}),
          TextBox(26, {69, LB, 4, -3, 26, 15}, u"給与", {10, kSky, LM}),
          TextBox(35, {69, RB, -3, -3, 58, 15}, u"<0>", kRight).Args(Var<&R::salary_>),
        Box(55, {5, CB, 0, 0, 202, 1}, Color(208, 208, 208)),
        Panel(8, {5, LT, 2, 2, 30, 30}, Win::NINE_SLICE_11),
          Hook(34, {8, LT, 15, 28}, Call<&S::OnDrawClerk>),
          Image(58, {8, LB, 0, 0, 10, 10}, Icon::STAFF_TOROFY_00).If(Var<&R::showTrophy_>),
        TextBox(25, {5, LT, 35, 1, 76, 16}, u"<0>", {12, kBlack, LM}).Args(Var<&R::clerkName_>),
        Gauge(40, {5, LT, 69, 20, 42, 9}, Bar::GAUGE_13, Var<&R::expGauge_>).Margin(1),
        Number(41, {5, LT, 59, 24}, NumSeb::NUM_8X10, CM, Var<&R::clerkLv_>).Pic(Num::NUM_8X10_Y),
        Sprite(70, {5, LT, 35, 20, 14, 9}, ComSeb::LV).Scale(Var<&S::lvSebScale_>),
      TextBox(57, {6, CM, 0, 0, 200, 14}, u"契約している店員がいません。", {10}).If(!Var<&S::HasClerks>),
    Panel(11, {3, CT, 0, 197, 215, 33}, Win::NINE_SLICE_13),
      Panel(14, {11, LM, 111, 0, 93, 27}, Win::BUTTON_02).Mode(Fade).Alpha(Var<&S::buttonAlpha_>).Button(Key::USER1, {20, 0, 20, 40}).If(Var<&S::showDetailButton_>),
        Image(24, {14, CT, 0, 2, 12, 12}, Icon::COMMENT_ICON).Mode(Fade).AlphaOf(14),
        TextBox(17, {14, CB, 0, -2, 80, 11}, u"詳細", {9}).AlphaOf(14).Outline(kWhite),
      Panel(59, {11, LM, 9, 0, 54, 17}, Win::NINE_SLICE_12),
        Number(60, {59, LM, 30, 0}, NumSeb::NUM_8X10, RM, Var<&S::GetClerkNum>).Pic(Num::NUM_8X10_Y),
        TextBox(61, {59, LM, 32, 0, 20, 12}, u"名", {10, Color(39, 55, 72), LM}),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormClerkList",
                                   .elements = kElements,
                                   .pageLeft = Key::_8,
                                   .pageRight = Key::_9,
                                   .firstFocus = S::kList,
                                   .hidesWhenCovered = true});

}  // namespace game::layout::clerk_list

namespace game {

SubFormClerkList::SubFormClerkList() : SubFormEx(layout::clerk_list::kLayout) {
    // ShowsParam is true on page 1 only. A third page would just repeat the shift and the salary.
    maxPage_ = 2;
}

bool SubFormClerkListSub::Init() {
    InitClerkList();
    lvSebScale_ = Zh_CN() ? 75 : 100;
    // Half transparent, because OnTouch ignores the button during the tutorial. Update sets 255
    // again.
    if (showTutorial_) buttonAlpha_ = 128;
    return SubFormClerkList::Init();
}

void SubFormClerkListSub::InitClerkList() {
    rows_.clear();
    // The rows stay empty then, HasClerks is false, and the layout shows its line of text in place
    // of the list.
    if (shift_ != -1) return;
    for (const ClerkData& clerk : Data::clerkData) {
        // Both are needed: the mark in the player's clerk_find and a contract that is still
        // running.
        if (port::At(PlayerData::GetInstance().clerk_find, clerk.id_) && clerk.IsInContract())
            rows_.push_back(MakeRow(clerk));
    }
    // Stable, so clerks of the same level keep their order from Data::clerkData and don't swap
    // places between rebuilds. Levels 3, 7, 3 become 7, 3, 3, with the earlier 3 still ahead.
    std::ranges::stable_sort(rows_, std::greater{}, &Row::clerkLv_);
    Trace(u"=== clerk num : ", rows_.size());
}

// Levels are stored from 0 and shown from 1. The gauge is the clerk's experience as a share of
// what the level requires, so 30 of 120 gives 0.25.
SubFormClerkList::Row SubFormClerkListSub::MakeRow(const ClerkData& clerk) {
    // Empty when HumanManager has no person for this clerk. The row then says that the clerk isn't
    // placed instead of naming a shift.
    const Ref<Clerk> person = HumanManager::GetInstance().GetClerk(clerk.id_);
    return {
        .clerkId = clerk.id_,
        .clerkName_ = clerk.nickName_,
        .salary_ = YEN(clerk.GetSalary()),
        .shiftText_ = person ? LT(u"ｼﾌﾄ <0>", CElapsedTime::GetShiftText2(person->shift_)) : Text(u"未配置"),
        .clerkLv_ = clerk.lv_ + 1,
        .expGauge_ = Util::RateConvert(static_cast<float>(clerk.cl_exp_), 0.0f,
                                       static_cast<float>(clerk.GetRequireExp()), 0.0f, 1.0f, true),
        .showTrophy_ = clerk.Check2(ClerkData::FLAG2_WIN_COMPETITION),
        .param_ = {clerk.GetMaxStamina(), clerk.GetWill(), clerk.GetDevelop()}};
}

bool SubFormClerkListSub::Update() {
    // Happens once: as soon as no tutorial runs, the flag is dropped for good, and a later
    // tutorial doesn't dim the button again.
    if (showTutorial_ && !TutorialManager::IsRunning()) {
        showTutorial_ = false;
        buttonAlpha_ = 255;
    }
    // The selection can change at any time, so this is worked out on each update. Without a
    // selection the button is hidden.
    showDetailButton_ = GetList(kList).GetSelectId() != -1;
    return SubFormClerkList::Update();
}

// The index counts in the order of the ids that the card was given, which is the order of rows_
// before the rebuild. If the card ends on index 2 and that clerk has meanwhile risen to the top,
// the selection goes to row 0.
void SubFormClerkListSub::ReturnFromCard(int index) {
    if (index != -1) Trace(u"Change index to ", index);
    if (index == -1) index = GetList(kList).GetSelectId();
    // The id has to be read before InitClerkList, which may reorder the rows or drop some. An
    // index outside the rows gives -1, and the search below finds nobody.
    const int clerkId = Lib::CheckLength(rows_, index) ? rows_[index].clerkId : -1;
    InitClerkList();
    const auto row = std::ranges::find(rows_, clerkId, &Row::clerkId);
    // The clerk may no longer be under contract after the card. Then no row is selected from here.
    if (row == rows_.end()) return;
    GetList(kList).GotoScrollStart();
    GetList(kList).SetSelectId(static_cast<int>(row - rows_.begin()));
}

void SubFormClerkListSub::UpdatePage() {
    AppData::PlaySe(SoundDefine::ChangePage);
    SubFormClerkList::UpdatePage();
}

// The id is only traced. OpenClerkCard reads the selection from the list itself, so the row has to
// be selected by now.
bool SubFormClerkListSub::OnSelectedScrollList(int id) {
    Trace(u">> ", id);
    OpenClerkCard();
    return false;
}

bool SubFormClerkListSub::OnTouch(Key::ID keyId) {
    if (keyId == Key::USER1 && !showTutorial_) OpenClerkCard();
    return false;
}

void SubFormClerkListSub::OpenClerkCard() {
    screens::ClerkCard card{.human = nullptr, .index = GetList(kList).GetSelectId()};
    if (card.index == -1) return;
    AppData::PlaySe(SoundDefine::ClickButton);
    // The card gets the ids in row order, so the index it returns fits rows_, which isn't rebuilt
    // until the card has closed.
    for (const Row& row : rows_)
        card.clerkIds.push_back(row.clerkId);
    // The callback holds this, so the list has to be alive when the card closes.
    Push(screens::Create(card), [this](TfFormBase& closed) { ReturnFromCard(closed.result_); });
}

// Runs for a row of the list, and data.id_ is the index of that row in rows_.
void SubFormClerkListSub::OnDrawClerk(const OnDrawData& data) {
    AppDraw::DrawCharacter(data.g_, AppDraw::CLERK, data.x_, data.y_, port::At(rows_, data.id_).clerkId,
                           Res::RESBODY_SEB::STAND_D, 0, AppDraw::UniformOf(S::CurrentMapId));
}

}  // namespace game
