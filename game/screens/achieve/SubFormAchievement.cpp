/*
 * Shows the achievements still open and those finished, and lets the player collect rewards singly
 * or all together. AchievementManager holds the real lists; Init turns them into the display rows
 * open_ and finished_, which the layout table reads through member pointers. A row number means
 * the same entry in both only while they are in step. Collecting changes the manager first and
 * sets isStale_, and the next Update runs Init again to bring the rows back in line. The methods
 * steer what is visible by setting flags such as showFinish_ and showExplain_, which the table
 * tests.
 */
#include "game/screens/achieve/SubFormAchievement.h"

#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "game/shell/Screens.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/store/goals/AchievementManager.h"

namespace game::layout::achievement {

using S = SubFormAchievement;
using O = S::OpenRow;
using F = S::FinishedRow;
// Five rows of 27 make 135 pixels. Placed at y 58 in a panel 198 high, the list ends at 193, so a
// sixth row or taller cells would run out of the panel.
constexpr ListStyle kOpen{.id = 1,
                          .rows = 5,
                          .cellW = 196,
                          .cellH = 27,
                          .items = Rows<&S::open_>,
                          .oneTouch = true,
                          .barGap = 7,
                          .bar = kGreenBar};
// Seven rows of 18 make 126 pixels, which from y 65 end at 191, inside the same panel height of
// 198.
constexpr ListStyle kFinished{.id = 3,
                              .rows = 7,
                              .cellW = 202,
                              .cellH = 18,
                              .items = Rows<&S::finished_>,
                              .oneTouch = true,
                              .barGap = 6,
                              .bar = kGreenBar};
constexpr EmitterStyle kConfetti{.every = 3, .life = 10};
constexpr Pen kLight{12, kWhite}, kSmallLight{10, kWhite};

// clang-format off
constexpr Element Glitter(short uid, short trophy, short x, short y) {
  return Sprite(uid, {trophy, LT, x, y, 7, 7}, FxSeb::KIRAKIRA).Every(1);
}
constexpr Element Full(short uid, short trophy, short x, short y) {
  return Label(uid, {trophy, CT, x, y}, u"100%", {10, kBlack}).Outline(kWhite);
}
/// Of each just the cup, which the title leaves room for.
template <int Grade>
constexpr Element Trophy(short uid, short pedestal, Img img) {
  // The trophy's opacity follows the completion of its grade, from invisible at 0% to solid at
  // 100%. The celebration panel draws the same pictures in full, up to 38 by 60 for the last
  // grade, so the 38 by 38 cut belongs to this row alone.
  return Image(uid, {pedestal, LT, 1, -31, 38, 38}, img).Part({0, 0, 38, 38}).Mode(Fade).Alpha(Var<&S::trophyAlpha_, Grade>);
}
template <int Grade>
constexpr Element Status(short uid, short trophy, Color outline) {
  // Grade indexes arrays of four, so it must stay within 0 to 3 and match the grade of the trophy
  // that the text hangs on.
  return TextBox(uid, {trophy, CB, 0, 0, 46, 12}, u"<0>", kSmallLight).Args(Var<&S::completeStatusTexts_, Grade>).Outline(outline);
}

// An element's first number is its id, and the one that opens the braces is the element it is
// placed against, so renumbering a parent means changing its children too. Id 224 is also the
// layout's firstFocus, and the two list ids are the constants given to GetList. Panels 61 and 111
// share one place and test showFinish_ in opposite ways, which makes them two pages of one window.
constexpr Element kElements[] = {
  Image(219, kScreen, Win::CURTAIN00).Early(),
  Window(3, {2, LT, 0, 0, 236, 236}, Win::WINDOW_NINE_SLICE_01).Button(Key::_0, {}, Key::KEYPRESS).NoFocus(),
    Panel(61, {3, CT, 0, 7, 208, 198}, Win::NINE_SLICE_03).If(!Var<&S::showFinish_>),
      TextBox(149, {61, CM, 0, 0, 182, 12}, u"ｱﾁｰﾌﾞﾒﾝﾄがありません", kLight).If(!Var<&S::HasOpen>),
      List(S::kOpenList, {61, LT, 8, 58}, kOpen).If(Var<&S::HasOpen>),
        Panel(133, {S::kOpenList, LT, 0, 1, 192, 25}, Win::NINE_SLICE_00).Pic(Var<&S::GetPlateImageId>),
          TextBox(135, {133, LT, 3, 1, 142, 14}, u"<0>", {9, kBlack, LM}).Args(Var<&O::availableAchievementText_>),
          Box(146, {133, LT, 146, 5, 20, 20}, {179, 232, 255}),
            Sprite(160, {146, LT, 18, -5, 24, 24}, WinSeb::LEARNING_DONE).Frame(Var<&O::GetCompleteFrame>),
          Sprite(157, {133, LT, 146, 5, 20, 20}, IconSeb::ACHIEVEMENT_ICON).Frame(Var<&O::availableTrophyFrame_>),
          Gauge(161, {133, CB, -2, -1, 106, 12}, Bar::GAUGE_12, Var<&O::completeGauge_>).Margin(1),
            TextBox(162, {161, RM, 0, 0, 51, 10}, u"<0>", {8, kBlack, LM}).Args(Var<&O::gaugeText_>).Shadow({254, 254, 254}).If(!Var<&O::IsLong>),
            Number(292, {161, RM, -53, 0}, NumSeb::NUM_8X10, RM, Var<&O::amountText_>).Pic(Num::NUM_8X10_Y).If(!Var<&O::IsLong>),
            TextBox(293, {161, CM, 0, 0, 102, 10}, u"<0>", {8, kBlack}).Args(Var<&O::GetWholeText>).Shadow({254, 254, 254}).If(Var<&O::IsLong>),
          TextBox(290, {133, RM, -4, 4, 28, 10}, u"完了", {10, kWhite}).Outline({37, 174, 194}).If(Var<&O::showAchieved_>),
      Panel(282, {61, CB, 0, 26, 221, 24}, Win::NINE_SLICE_00).If(Var<&S::showExplain_>),
        TextBox(283, {282, LM, 7, 0, 200, 16}, u"<0>", {12, kBlack, LM}).Args(Var<&S::explainText_>),
    Panel(111, {3, CT, 0, 7, 208, 198}, Win::NINE_SLICE_03).If(Var<&S::showFinish_>),
      TextBox(150, {111, CM, 0, 28, 186, 12}, u"達成したｱﾁｰﾌﾞﾒﾝﾄがありません", kLight).If(!Var<&S::HasFinished>),
      List(S::kFinishedList, {111, CT, 0, 65}, kFinished).If(Var<&S::HasFinished>),
        Panel(125, {S::kFinishedList, LT, 5, 0, 192, 18}, Win::NINE_SLICE_00),
          TextBox(126, {125, LM, 21, -1, 122, 16}, u"<0>", {9}).Args(Var<&F::finishedAchievementText_>),
          TextBox(142, {125, LM, 145, -1, 44, 16}, u"<0>", {9}).Args(Var<&F::finishDate_>),
          Sprite(159, {125, LM, 2, -2, 20, 20}, IconSeb::ACHIEVEMENT_ICON).Frame(Var<&F::finishTrophyFrame_>),
    Panel(224, {3, LT, 72, 208, 100, 22}, Win::NINE_SLICE_08).Button(Key::USER1, {40, 0, 40, 10}).Opening().If(Var<&S::CanCollect>),
      Label(225, {224, CM}, u"一括でうけとり", {10, kDark}),
    Group(226, {3, CT, 0, 10, 200, 52}).Clip(),
      Image(56, {226, CM, 0, 1, 206, 52}, Bg::TROPHIES_BG).Part({0, 30, 206, 52}),
        Image(21, {56, LT, 16, 43, 40, 8}, Com::K_001),
          Trophy<0>(50, 21, Com::TROPHIES_001), Status<0>(39, 50, kInk),
        Image(27, {56, LT, 60, 43, 40, 8}, Com::K_001),
          Trophy<1>(51, 27, Com::TROPHIES_002), Status<1>(41, 51, kBlack),
        Image(23, {56, LT, 104, 43, 40, 8}, Com::K_001),
          Trophy<2>(52, 23, Com::TROPHIES_003), Status<2>(43, 52, kBlack),
        Image(19, {56, LT, 148, 43, 40, 8}, Com::K_001),
          Trophy<3>(53, 19, Com::TROPHIES_004), Status<3>(31, 53, kInk),
      Sprite(216, {226, LT, 154, 29, 32, 32}, FxSeb::SHINING).Scale(50).Every(2).Alpha(Var<&S::trophyAlpha_, 3>),
      Sprite(217, {226, LT, 183, 8, 32, 32}, FxSeb::SHINING).Scale(50).Every(2).Alpha(Var<&S::trophyAlpha_, 3>),
    Sprite(284, {3, LT, 225, 235, 36, 45}, ComSeb::FIGURE_FOUNDER).If(!Var<&S::showComplete_>),
      Balloon(285, {284, LT, 6, -20}, u"期待してます", {9, kBlue, RB}),
    Panel(229, {3, LT, 0, 0, 236, 235}, Win::NINE_SLICE_04).If(Var<&S::showComplete_>).If(!Var<&S::showFinish_>),
      Panel(230, {229, CM, 0, 0, 220, 220}, Win::NINE_SLICE_03),
        Image(231, {230, CT, 0, 11, 206, 113}, Bg::TROPHIES_STAGE).Alpha(190),
          Group(255, {231, LT, 12, 5, 184, 92}).Clip(),
            Image(254, {255, LT, 128, -2, 54, 82}, Com::REGISTER_BG_01),
            Image(252, {255, LT, 86, -2, 54, 82}, Com::REGISTER_BG_01),
            Image(250, {255, LT, 44, -2, 54, 82}, Com::REGISTER_BG_01),
            Image(248, {255, LT, 2, -2, 54, 82}, Com::REGISTER_BG_01),
            Image(235, {255, LT, 10, 33, 38, 38}, Com::TROPHIES_001),
              Glitter(277, 235, 29, 14), Glitter(279, 235, 10, 38), Full(261, 235, 0, 38),
            Image(236, {255, LT, 53, 26, 38, 45}, Com::TROPHIES_002),
              Glitter(273, 236, 30, 18), Glitter(275, 236, 12, 42), Full(263, 236, 0, 45),
            Image(233, {255, LT, 95, 19, 38, 52}, Com::TROPHIES_003),
              Glitter(269, 233, 31, 18), Glitter(271, 233, 6, 49), Full(265, 233, 0, 51),
            Image(234, {255, LT, 136, 11, 38, 60}, Com::TROPHIES_004),
              Glitter(256, 234, 34, 16), Glitter(258, 234, 6, 58), Full(267, 234, 2, 59),
        Emitter(237, {230, LT, 16, 2, 189, 59}, kConfetti),
          Sprite(243, {237, LT, -6, 14, 8, 6}, FxSeb::PAPER_STORM).Every(1),
        Panel(244, {230, CT, 0, 134, 200, 70}, Win::NINE_SLICE_05),
          Image(260, {244, CT, 0, -19, 153, 81}, Com::RANKUP_WINDOW_01B).Mode(Fade).Alpha(200),
          Label(245, {244, CM, 3, -10}, u"達成おめでとう！", {12, {255, 240, 73}}).Outline({120, 68, 17}),
          Sprite(246, {244, LT, 182, 66, 30, 30}, ComSeb::CHARA_SECRETARY3B).Every(1),
          Sprite(247, {244, LT, 16, 81, 30, 30}, ComSeb::CHARA_CLERK).Every(5).Flip(),
    Panel(280, {3, CT, 0, -1, 171, 23}, Win::NINE_SLICE_25),
      Label(281, {280, CM}, u"経営評価", kLight),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormAchievement",
                                   .elements = kElements,
                                   .left = SoftLabel::HISTORY,
                                   .firstFocus = 224,
                                   .hidesWhenCovered = true});

}  // namespace game::layout::achievement

namespace game {
namespace {

constexpr int kStatusFrames = 60;  // percentages and counts take turns

AchievementManager& Achievements() {
    return AchievementManager::GetInstance();
}

/// Null for a row that isn't there.
const AchievementData* OpenAchievement(int row) {
    // This is the manager's current list, not open_, so the row has to come from a display that
    // was built from the same list.
    const std::vector<AchievementData*>& open = Achievements().available_archievement_l;
    return Lib::CheckLength(open, row) ? open[row] : nullptr;
}

}  // namespace

SubFormAchievement::SubFormAchievement() : SubFormEx(layout::achievement::kLayout) {}

bool SubFormAchievement::CanCollect() const {
    // The button for collecting everything shares the bottom of the window with the explanation,
    // so it appears only on the open page, with no row explained and at least one row completed.
    return !showFinish_ && !showExplain_ && std::ranges::any_of(open_, &OpenRow::showAchieved_);
}

int SubFormAchievement::GetPlateImageId(int row) const {
    // The explained row gets a different plate, which marks it as selected.
    return row == prevSelected_ ? layout::Win::NINE_SLICE_11 : layout::Win::NINE_SLICE_00;
}

SubFormAchievementSub::SubFormAchievementSub() {
    // Completion is checked before the lists are made, so that they are built from up-to-date
    // states. Init only reads the lists and relies on this having been done.
    Achievements().CheckCompleteAchievement(false);
    Achievements().CreateUnFinishAchievementList();
    Achievements().CreateFinishAchievementList();
}

// Also called again from Update after a collection, so each step must start afresh rather than add
// to old contents. The rows are filled before the base class sets up the screen, and the selection
// is read from the list widget only after that.
bool SubFormAchievementSub::Init() {
    InitSummary();
    InitUnFinishList();
    InitFinishList();
    SubFormAchievement::Init();
    UpdateUnfinishList();
    return true;
}

void SubFormAchievementSub::InitSummary() {
    // Starts true and is cleared by the first grade below 100%, so the celebration needs all
    // grades complete.
    showComplete_ = true;
    for (int grade = 0; grade < AchievementData::DIFFICULTY_MAX; ++grade) {
        const int percent = Achievements().GetCompletePercent(grade);
        // Integer arithmetic, multiplied first to keep the precision: 50% gives 12750 / 100 = 127,
        // and 100% gives exactly 255. Dividing first would give 0 for everything below 100%.
        trophyAlpha_[grade] = percent * 255 / 100;
        showComplete_ = showComplete_ && percent > 99;
    }
    UpdateCompleteStatusTexts();
}

void SubFormAchievementSub::UpdateCompleteStatusTexts() {
    // Counter values 0 to 59 give percentages, 60 to 119 counts, and 120 starts over with
    // percentages.
    const bool percent = loopCounterEx_ / kStatusFrames % 2 == 0;
    for (int grade = 0; grade < AchievementData::DIFFICULTY_MAX; ++grade) {
        completeStatusTexts_[grade] = percent ? LT(u"<0>%", Achievements().GetCompletePercent(grade))
                                              : LT(u"<0>個", Achievements().GetTotalFinishAchievement(grade));
    }
}

void SubFormAchievementSub::InitUnFinishList() {
    open_.clear();
    for (const AchievementData* a : Achievements().available_archievement_l) {
        // A goal where lower is better may have no result yet. Its current value is then a marker
        // rather than a score, so a dash is shown instead.
        const bool isUnranked = a->IsLowerBetter() && a->currentValue_ == AchievementData::UNRANKED;
        // Goal and amount are kept apart because the gauge draws them as separate elements when
        // the amount is short. With 30 of 100 they are "/100" and "30", and GetWholeText joins
        // them to "30/100" for long amounts. The rows keep the order of the manager's list, which
        // OpenAchievement depends on.
        open_.push_back({a->getAchievementText(), u"/" + Comma(a->complete_value_),
                         isUnranked ? Text(u"-") : Comma(a->currentValue_), a->difficulty_, a->GetProgress(),
                         a->isCompleted()});
    }
}

void SubFormAchievementSub::InitFinishList() {
    finished_.clear();
    for (const AchievementData* a : Achievements().finish_achievement_l)
        finished_.push_back({a->getExplainText(), a->GetFinishDateText(), a->difficulty_});
}

void SubFormAchievementSub::UpdateUnfinishList() {
    // Remembers the selection so that Update can tell when it changes. With no valid row selected
    // the lookup gives null and the explanation is hidden; its old text stays but isn't shown.
    prevSelected_ = GetList(kOpenList).GetSelectId(true);
    const AchievementData* selected = OpenAchievement(prevSelected_);
    showExplain_ = selected != nullptr;
    if (selected) explainText_ = selected->getExplainText();
}

bool SubFormAchievementSub::Update() {
    // The flag is cleared as it is read, so one collection causes one rebuild. This comes first
    // because the code below compares the selection and must not look up old rows in new lists.
    if (std::exchange(isStale_, false)) Init();
    if (GetList(kOpenList).GetSelectId(true) != prevSelected_) UpdateUnfinishList();
    // On the finished page the back key returns to the open page. Leaving here keeps the base
    // class from handling the same press in this frame.
    if (showFinish_ && SoftLabelControll::IsPushSoftLabel(SoftLabel::MODORU)) {
        showFinish_ = false;
        return false;
    }
    if (IsPushSoftLabel(SoftLabel::HISTORY)) {
        AppData::PlaySe(SoundDefine::ChangeTab);
        showFinish_ = !showFinish_;
    }
    // The texts can change only when the counter reaches a multiple of 60, so the other frames
    // skip the work. A collection refreshes them at once through InitSummary.
    if (loopCounterEx_ % kStatusFrames == 0) UpdateCompleteStatusTexts();
    return SubFormAchievement::Update();
}

bool SubFormAchievementSub::OnSelectedScrollList(int id) {
    Trace(u"Select Scroll ", id);
    // Ids from the finished page index another list, and stale rows no longer match the manager's
    // list, so both are treated as no achievement. Otherwise a tap could collect the wrong entry.
    const AchievementData* a = showFinish_ || isStale_ ? nullptr : OpenAchievement(id);
    if (!a) Trace(u"Index exceed list's size");
    if (!a || !a->isCompleted()) return false;
    Trace(u"GET REWARD");
    // The achievement is marked as collected before AfterCollecting remakes the lists, so that
    // they reflect it. The notice for its reward is pushed last.
    Achievements().UpdateAfterCompleted(a->id_);
    AfterCollecting();
    PushReward(Achievements().GetCompleteReward(a->id_));
    return false;
}

bool SubFormAchievementSub::OnClick(Key::ID keyId) {
    // A second press before the rows are rebuilt is ignored. The base class still gets the key,
    // but its result is dropped and false is returned.
    if (keyId == Key::USER1 && !isStale_) CollectAll();
    SubFormAchievement::OnClick(keyId);
    return false;
}

bool SubFormAchievementSub::OnTouch(Key::ID keyId) {
    // Key 0 belongs to the window itself, so touching it outside the rows deselects. The next
    // Update notices the change and hides the explanation, which lets the collect button return.
    if (keyId == Key::_0) GetList(kOpenList).SetSelectId(-1);
    return false;
}

/// Customers and models get a notice each, then each currency one for its sum.
void SubFormAchievementSub::CollectAll() {
    // One running total for each currency, with the message its notice will use. The totals are 64
    // bits wide, so adding up many rewards doesn't overflow an int.
    struct Sum {
        int rewardType, message;
        std::int64_t amount = 0;
    } sums[] = {{AchievementData::REWARD_TYPE_MONEY, EventMsgData::PLUS_MONEY},
                {AchievementData::REWARD_TYPE_IDEA, EventMsgData::GET_IDEA},
                {AchievementData::REWARD_TYPE_POINT, EventMsgData::GET_POINT}};
    // Loops over a copy of the list, so the loop stays valid even if marking an achievement alters
    // the manager's own list.
    for (const AchievementData* a : std::vector(Achievements().available_archievement_l)) {
        if (!a->isCompleted()) continue;
        Achievements().UpdateAfterCompleted(a->id_);
        // A reward type found in the table is only added up; a type that isn't there gets its own
        // notice. Money rewards of 500 and 300 thus end in a single notice of 800.
        if (Sum* sum = std::ranges::find(sums, a->reward_type_, &Sum::rewardType); sum != std::end(sums)) {
            if (a->reward_type_ == AchievementData::REWARD_TYPE_POINT)
                Trace(u"Point reward value ", a->reward_value_);
            sum->amount += a->reward_value_;
        } else {
            PushReward(Achievements().GetCompleteReward(a->id_));
        }
    }
    for (const Sum& sum : sums) {
        // A currency that no collected achievement paid stays at 0 and gets no notice.
        if (sum.amount > 0) PushReward(screens::Create(screens::Event{sum.message, sum.amount, true}));
    }
    AfterCollecting();
}

void SubFormAchievementSub::PushReward(const Ref<TfFormBase>& notice) {
    // Making a notice can yield null, and then nothing is pushed.
    if (notice) Push(notice);
}

void SubFormAchievementSub::AfterCollecting() {
    // The manager is updated before its lists are remade, and the summary is computed from the
    // result. The rows are left as they are and only marked stale, so until the next Update a row
    // number may point to a different achievement in the manager's list.
    Achievements().Update(false, AchievementManager::TermsCheckMode::CompleteOnly);
    Achievements().CreateUnFinishAchievementList();
    Achievements().CreateFinishAchievementList();
    InitSummary();
    isStale_ = true;
}

}  // namespace game
