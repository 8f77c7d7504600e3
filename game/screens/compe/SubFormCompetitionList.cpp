/*
 * Lets the player pair a clerk with a shelf and enter both in a contest. Init makes the contest
 * current and then builds two sorted lists; clerkListIndex_ and shelfListIndex_ mark the choice in
 * each. Whenever an index moves, SetClerkData or SetShelfData must run, since the layout reads
 * their copies and not the lists. Entering goes from OnClick through AskToEnter and a question to
 * Enter, which starts the contest and reports yes to the screen below.
 */
#include "game/screens/compe/SubFormCompetitionList.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/compe/Exhibits.h"
#include "game/screens/compe/SubFormCompetitionReward.h"
#include "game/screens/layout/SubFormShelfList.h"
#include "game/shell/Screens.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/store/AppDraw.h"
#include "game/store/business/CompetitionManager.h"
#include "game/store/map/Building.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/BodySet.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/HumanManager.h"

namespace game::layout::competition_list {

using S = SubFormCompetitionList;
using R = S::Slot;
constexpr Pen kName{10, kWhite}, kLeft{10, kWhite, LM}, kRight{10, kWhite, RM};
constexpr Edges kArrow{40, 20, 40, 10};
// The grid is for show: it takes no input, so that pressing the goods can count for the shelf
// button behind them. SetShelfData replaces the 4 by 3 with the shelf's own shape.
constexpr ListStyle kGoods{.columns = 4,
                           .rows = 3,
                           .cellW = 25,
                           .cellH = 15,
                           .items = Rows<&S::slots_>,
                           .input = false,
                           .clip = false,
                           .drawEffect = false};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 224}, Kit::WINDOW_BASE, u"お題 ｢<0>｣").Args(Var<&S::themeName_>),
    Panel(88, {3, CT, 0, 29, 226, 155}, Win::NINE_SLICE_00),
      TextBox(11, {88, CT, 0, 2, 218, 20}, u"出場する店員と棚を選びましょう", {12, kDark}),
      Image(169, {88, CT, 0, 23, 220, 64}, Win::CONPE_BG00).Clip(),
        Group(180, {169, LT, 0, 0, 220, 65}).If(!Var<&S::showNoClerk_>),
          Image(118, {180, CM, 0, -1, 54, 82}, Com::REGISTER_BG_01).Scale(80).Mode(Fade).Alpha(116),
          Panel(104, {180, CT, 0, 1, 72, 16}, Win::NINE_SLICE_00).If(Var<&S::canJoin_>),
            Sprite(108, {104, CT, 9, 12, 14, 14}, WinSeb::WINDOW_TALK_01).Frame(2),
            TextBox(84, {104, LT, 2, 2, 67, 10}, u"<0>", {10}).Args(Var<&S::compatibleText_>).Tint(Var<&S::compatitbleColor_>),
          TextBox(179, {180, CT, 4, 6, 83, 11}, u"優勝済み(参加不可)", {8, kWhite}).If(!Var<&S::canJoin_>),
          Image(178, {180, CM, -45, -21, 10, 10}, Icon::STAFF_TOROFY_00).Scale(200).If(!Var<&S::canJoin_>),
          Hook(44, {180, CT, -1, 52}, Call<&S::OnDrawClerk>),
          Sprite(163, {180, LM, 51, 16, 14, 27}, ComSeb::ARW_BASE_L).Every(1).PressFrame(6).Button(S::PREVIOUS_CLERK, kArrow, Key::KEYENTER),
          Sprite(164, {180, RM, -25, 16, 14, 27}, ComSeb::ARW_BASE_R).Every(1).PressFrame(6).Button(S::NEXT_CLERK, kArrow, Key::KEYENTER),
          TextBox(5, {180, CM, -56, 25, 95, 12}, u"<0>", kName).Args(Var<&S::clerkName_>).Shadow(kBlack),
          Group(52, {180, RB, 0, -1, 100, 16}),
            Sprite(97, {52, LM, -3, -1, 23, 12}, IconSeb::ST_ICON4).Frame(1),
            TextBox(111, {52, LT, 16, 2, 46, 12}, u"接客", {10, kWhite, LT}).Tint(Var<&S::willColor_>).Shadow(kDark),
            TextBox(56, {52, RM, -5, 0, 34, 12}, u"<0>", kRight).Args(Var<&S::will_>).Tint(Var<&S::willColor_>).Shadow(kInk),
        Box(174, {169, LT, 0, 0, 220, 65}, kWhite).Mode(Fade).Alpha(91).If(Var<&S::showNoClerk_>),
          TextBox(175, {174, CM, 0, 0, 180, 12}, u"参加できる店員がいません", {12, kWhite}),
        TextBox(176, {169, RT, -3, 3, 45, 12}, u"<0>/<1>", {12, kWhite, RM}).Args(Var<&S::clerkIndex_>, Var<&S::totalClerk_>),
      Image(171, {88, CB, 0, -3, 220, 64}, Win::CONPE_BG00),
        Group(121, {171, LM, 0, 0, 220, 64}).Clip().Button(S::CHOOSE_SHELF),
          Hook(162, {121, CB, -55, -15, 1, 1}, Call<&S::OnDrawDrawChip>).If(!Var<&S::showNoChip_>),
          Box(167, {121, LT, 0, 0, 220, 64}, kWhite).Mode(Fade).Alpha(91).If(Var<&S::showNoChip_>),
            TextBox(168, {167, CM, 0, -4, 180, 12}, u"棚がありません", {12, kWhite}),
          TextBox(161, {121, CB, -57, -2, 93, 12}, u"<0>", kName).Args(Var<&S::chipName_>).Shadow(kBlack),
          Group(143, {121, RB, -2, 0, 100, 16}),
            TextBox(149, {143, LM, 19, 0, 44, 12}, u"合計品質", kLeft).Shadow(kDark),
            TextBox(145, {143, RM, -5, 0, 34, 12}, u"<0>", kRight).Args(Var<&S::quality_>).Shadow(kInk),
          Balloon(177, {121, LT, 55, 26}, u"選択可能").If(!Var<&S::showNoChip_>),
        List(S::kSlots, {171, LT, 115, 3}, kGoods).If(!Var<&S::showNoChip_>),
          Sprite(173, {172, LT, 0, 0, 24, 15}, ProductSeb::SMALL).Frame(Var<&R::productImgId_>),
          Image(373, {172, LT, 0, 0, 24, 15}, Product::SMALL_UP).If(Var<&R::isMaxLv_>),
          Image(181, {172, LT, 2, 0, 9, 8}, Icon::TICK_SMALL).If(Var<&R::showCheckMark_>),
          Sprite(182, {172, LT, 3, 0, 8, 10}, NumSeb::NUM_8X10).Frame(15).Pic(Num::NUM_8X10_R).If(Var<&R::showCrossMark_>),
    Panel(103, {3, RB, -14, -3, 101, 35}, Win::NINE_SLICE_14).Button(S::REWARDS, {0, 0, 10, 20}),
      TextBox(116, {103, CM, 0, 0, 75, 20}, u"報酬一覧"),
    Panel(117, {3, LB, 14, -3, 102, 35}, Win::NINE_SLICE_08).Button(S::ENTER, {10, 0, 0, 20}),
      TextBox(25, {117, CM, 0, 0, 71, 18}, u"出場する"),
    // Only for the keyboard, whose digits press nothing but buttons
    Group(190, {3}).Button(S::PREVIOUS_SHELF).NoFocus(),
    Group(191, {3}).Button(S::NEXT_SHELF).NoFocus(),
};
// clang-format on
constexpr Layout kLayout = For<S>(
    {.name = u"SubFormCompetitionList", .elements = kElements, .firstFocus = 117, .hidesWhenCovered = true});

}  // namespace game::layout::competition_list

namespace game {
namespace {

// The first three are looked up by a clerk's compatibility; kJudged marks the will when the
// contest judges by it.
constexpr Color kConfidenceColors[] = {{0, 162, 232}, {34, 177, 76}, {237, 28, 36}}, kJudged{91, 255, 8};

bool MeetsTheme(int theme, int value) {
    // A theme of -1 sets no condition, so every value meets it.
    return theme == -1 || theme == value;
}

bool HasWonContest(const Clerk& clerk) {
    return clerk.cl_data_->Check2(ClerkData::FLAG2_WIN_COMPETITION);
}

/// False when there is nothing to step to.
bool StepEntrant(int& index, int step, std::size_t size) {
    const int count = static_cast<int>(size);
    if (count < 2) return false;
    // Adding count keeps the sum from going negative: with 3 entries, stepping back from 0 gives
    // (0 + 3 - 1) % 3 = 2, and stepping on from 2 gives (2 + 3 + 1) % 3 = 0.
    index = (index + count + step) % count;
    AppData::PlaySe(SoundDefine::ChangePage);
    return true;
}

}  // namespace

SubFormCompetitionList::SubFormCompetitionList() : SubFormEx(layout::competition_list::kLayout) {}

SubFormCompetitionListSub::SubFormCompetitionListSub()
    : SubFormCompetitionListSub(PlayerData::GetInstance().competition_current_id_) {
    // Set in the body, because a constructor that delegates can't initialise members itself. Init
    // reads it later, when it lists the clerks.
    listsClerksOnce_ = false;
}

// An unknown id leaves compe_ null, which Init has to catch.
SubFormCompetitionListSub::SubFormCompetitionListSub(int compeId) : compe_(Data::compeData.Find(compeId)) {}

bool SubFormCompetitionListSub::Init() {
    // Without a contest the lists must not be built, since their methods use compe_ unchecked. The
    // base is still initialised while the screen asks to end.
    if (!compe_) {
        Trace(u"NO competition to challenge");
        RequestEnd();
        return SubFormCompetitionList::Init();
    }
    // Comes before ListClerks, because SetClerkData asks the manager for a compatibility and names
    // just the clerk, not the contest.
    CompetitionManager::GetInstance().SetCurrentCompetition(*compe_);
    themeName_ = LT(compe_->name_);
    ListClerks();
    ListShelves();
    return SubFormCompetitionList::Init();
}

// --- What can be entered ---------------------------------------------------------------------------------

void SubFormCompetitionListSub::ListClerks() {
    clerkList_ = HumanManager::GetInstance().GetClerkList(-1, false, false, listsClerksOnce_);
    // False sorts before true, so earlier winners go last, and the negated will puts the highest
    // first. Clerks with a will of 60 and 80 and a winner with 95 come out as 80, 60, 95.
    std::ranges::stable_sort(clerkList_, {}, [](const Ref<Clerk>& clerk) {
        return std::pair(HasWonContest(*clerk), -clerk->cl_data_->GetWill());
    });
    totalClerk_ = static_cast<int>(clerkList_.size());
    showNoClerk_ = clerkList_.empty();
    // SetClerkData takes an entry without a check, so an empty list must not get that far.
    if (!showNoClerk_) SetClerkData();
}

void SubFormCompetitionListSub::ListShelves() {
    shelf_l_ = MapManager::GetInstance().GetShelfListSorted(S::CurrentMapId);
    // The highest value comes first. The sort is stable, so shelves of equal value keep the order
    // in which the map manager gave them.
    std::ranges::stable_sort(shelf_l_, std::greater(),
                             [&](const Building* shelf) { return GetShelfSortValue(*shelf); });
    showNoChip_ = shelf_l_.empty();
    if (!showNoChip_) SetShelfData();
}

int SubFormCompetitionListSub::GetShelfSortValue(const Building& shelf) const {
    int value = 0;
    for (const int product : shelf.sellProductId) {
        const Slot slot = MakeSlot(product);
        // A tick counts 1000, an unmarked product 1 and a cross nothing, so ticks decide and the
        // rest merely breaks ties. Two ticks, one unmarked product and one cross give 2001, which
        // beats one tick with three unmarked at 1003.
        value += slot.showCheckMark_ ? 1000 : slot.showCrossMark_ ? 0 : 1;
    }
    return value;
}

// Gives a product its tick or cross for this contest. The tick needs the sub type of the theme;
// the cross needs both the sub type and the wider type to miss. With a contest of type 2 and sub
// type 5, a product of 2 and 5 gets a tick, one of 2 and 7 no mark, and one of 3 and 7 a cross.
SubFormCompetitionList::Slot SubFormCompetitionListSub::MakeSlot(int productId) const {
    const ProductData* product = Data::productData.Find(productId);
    // An id without a product still gives a slot, so the goods after it keep their places in the
    // grid.
    if (!product) return {};
    const bool onTheme = MeetsTheme(compe_->subType_, product->subType_);
    return {product->img_, product->isMaxLv(), onTheme,
            !onTheme && !MeetsTheme(compe_->type_, product->type_)};
}

// Copies the chosen clerk into the fields that the layout reads. The list must not be empty and
// the index must lie within it.
void SubFormCompetitionListSub::SetClerkData() {
    const Clerk& human = *clerkList_[clerkListIndex_];
    const ClerkData& clerk = *human.cl_data_;
    // Counted from 1 for the display, as in 1/5 for the first of five.
    clerkIndex_ = clerkListIndex_ + 1;
    clerkName_ = LT(clerk.nickName_);
    // An earlier winner can be looked at but not entered; AskToEnter relies on this flag.
    canJoin_ = !HasWonContest(human);

    will_ = Comma(clerk.GetWill());
    willColor_ = compe_->clerkParameter_compe == ClerkData::PARAM_WILL ? kJudged : layout::kWhite;

    // Used as an index for both the text and the colour, so it must stay within 0 to 2.
    const int confidence = CompetitionManager::GetInstance().GetClerkCompatibility(clerk.id_);
    compatibleText_ = LT(CompetitionManager::COMPATIBILITY[confidence]);
    compatitbleColor_ = kConfidenceColors[confidence];
}

void SubFormCompetitionListSub::SetShelfData() {
    const Building& shelf = *shelf_l_[shelfListIndex_];
    chipName_ = shelf.GetBuildingName();
    quality_ = Comma(shelf.GetQuality());
    // Emptied first, or the goods of the shelf shown before would stay in the grid.
    slots_.clear();
    for (const int product : shelf.sellProductId)
        slots_.push_back(MakeSlot(product));
    // A shelf that reports no columns or rows still gets a grid of at least 1 by 1.
    InitScrollList(kSlots, std::max(shelf.GetSellProductColumn(), 1), std::max(shelf.GetSellProductRow(), 1));
}

// --- Input -----------------------------------------------------------------------------------------------

bool SubFormCompetitionListSub::OnClick(Key::ID keyId) {
    SubFormCompetitionList::OnClick(keyId);
    // While a dialog or another screen lies on top, a press must not change the choice beneath it.
    if (!IsTop()) return false;
    if (keyId == ENTER) {
        AskToEnter();
    } else if (keyId == REWARDS) {
        AppData::PlaySe(SoundDefine::ClickAndOpen);
        Push(Make<SubFormCompetitionRewardSub>());
    } else if (keyId == PREVIOUS_CLERK || keyId == NEXT_CLERK) {
        // The data is read again just when the index has moved; with fewer than two clerks the
        // press has no effect and no sound.
        if (StepEntrant(clerkListIndex_, keyId == NEXT_CLERK ? 1 : -1, clerkList_.size())) SetClerkData();
    } else if (keyId == PREVIOUS_SHELF || keyId == NEXT_SHELF) {
        if (StepEntrant(shelfListIndex_, keyId == NEXT_SHELF ? 1 : -1, shelf_l_.size())) SetShelfData();
    } else if (keyId == CHOOSE_SHELF && !showNoChip_) {
        AppData::PlaySe(SoundDefine::ClickAndOpen);
        // The list gets the shelves in the order used here, so the index that it returns fits
        // shelf_l_. The result is shifted by SHELF_INDEX_OFFSET, which the callback takes off
        // again.
        Push(screens::Create(screens::ShelfList{false, shelf_l_, shelfListIndex_}),
             [this](TfFormBase& list) { TakeShelf(list.result_ - SubFormShelfList::SHELF_INDEX_OFFSET); });
    }
    return false;
}

void SubFormCompetitionListSub::AskToEnter() {
    // A missing clerk or shelf and a clerk who has already won are refused with different
    // messages; isComplete tells the two apart.
    const bool isComplete = !showNoClerk_ && !showNoChip_;
    if (!isComplete || !canJoin_) {
        AppData::PlaySe(SoundDefine::Warn);
        Push(SubFormDialogOKSub::MakeOKDialog(isComplete ? Text(u"出場可能な店員が必要です。")
                                                         : Text(u"出場には棚と店員が必要です。")));
        return;
    }
    AppData::PlaySe(SoundDefine::ClickButton);
    // The two names travel as one argument, parted by a tab, to fill <0> and <1>.
    const Text question = LT(u"<co=00B0F0><0></co><br><co=00B0F0><1></co>さん<br>出場します",
                             Concat(chipName_, u"\t", clerkName_));
    // Any answer but yes returns to this screen with the choice as it was.
    Push(SubFormDialogSub::MakeDialog(question), [this](TfFormBase& answer) {
        if (answer.result_ == AppData::Yes) Enter();
    });
}

// Relies on the checks in AskToEnter: both lists have entries, and the clerk may take part.
void SubFormCompetitionListSub::Enter() {
    CompetitionManager::GetInstance().StartCompetition(*shelf_l_[shelfListIndex_],
                                                       *clerkList_[clerkListIndex_]);
    // Must be set before the screen closes, because the contest list reads it then to decide
    // whether to close as well.
    result_ = AppData::Yes;
    Pop(false);
}

void SubFormCompetitionListSub::TakeShelf(int index) {
    // A result that doesn't point into the list leaves the present shelf chosen.
    if (!Lib::CheckLength(shelf_l_, index)) return;
    shelfListIndex_ = index;
    SetShelfData();
}

// --- Drawing ---------------------------------------------------------------------------------------------

void SubFormCompetitionListSub::OnDrawClerk(const OnDrawData& data) {
    constexpr int kSheet = Res::RESBODY_SEB::STAND_D;
    // No check for an empty list is needed: the layout hides the group around this hook while
    // showNoClerk_ is set.
    const Clerk& clerk = *clerkList_[clerkListIndex_];
    AppDraw::DrawCharacter(data.g_, AppDraw::CLERK, data.x_, data.y_, clerk.cl_data_id, kSheet,
                           BodySet::GetFrame(kSheet, frame_, true), AppDraw::UniformOf(clerk.mapId_));
}

void SubFormCompetitionListSub::OnDrawDrawChip(const OnDrawData& data) {
    // The layout leaves this hook out while showNoChip_ is set, so the list has an entry here.
    Building& shelf = *shelf_l_[shelfListIndex_];
    // Passing the building draws the goods that it really holds. The frame stays at 0, unlike that
    // of the clerk, which follows frame_.
    exhibits::DrawShelf(data.g_, data.x_ - 20, data.y_ - 18, *shelf.Model(), 0, Dir::RIGHT, &shelf);
}

}  // namespace game
