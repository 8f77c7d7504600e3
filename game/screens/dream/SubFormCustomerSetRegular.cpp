/*
 * Lets the player tick which earlier regulars to carry over, then shows them once more for
 * confirmation. Both steps share one window and a time line of two frames: page1 holds the list,
 * page2 the summary. Toggle is the one place that adds to or removes from chosen_ while the form
 * is in use, and it keeps the row's tick and the number of places left in step with it. OnFinish
 * hands chosen_ to SecondGameManager and, after a confirmation, opens the map selection.
 */
#include "game/screens/dream/SubFormCustomerSetRegular.h"

#include "game/data/Data.h"
#include "game/screens/area/SubFormMapSelect.h"
#include "game/screens/base/Screen.h"
#include "game/screens/dream/Figure.h"
#include "game/state/Helpers.h"
#include "game/turn/SecondGameManager.h"

namespace game::layout::set_regular {

using S = SubFormCustomerSetRegular;
using R = S::Row;
constexpr Color kEdge{233, 233, 233};
// The frame and the cell lines share kEdge so that the grid looks like one piece; change both
// together.
constexpr ListStyle kCandidates{.columns = 3,
                                .rows = 4,
                                .cellW = 71,
                                .cellH = 39,
                                .items = Rows<&S::rows_>,
                                .oneTouch = true,
                                .frame = kEdge,
                                .cell = kWhite,
                                .selected = {255, 247, 200},
                                .cellLine = kEdge};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 236}, Kit::WINDOW_BASE),
    Panel(16, {3, CT, -5, 43, 219, 162}, Win::NINE_SLICE_00),
      List(6, {16, LT, 2, 2}, kCandidates),
        Box(19, {6, LT, 0, 0, 71, 39}, {171, 247, 113}).If(Var<&R::showSelect_>),
        Box(17, {6, LT, 0, 0, 71, 39}, kNone).Lines({228, 222, 151}, {255, 238, 205}),
        Box(20, {6, LT, 0, 0, 71, 39}, {141, 141, 141}).Alpha(200).If(Var<&R::showLock_>),
        Hook(11, {6, CM, 0, -4, 30, 29}, Call<&S::OnDrawCustomer>).Clip(),
        TextBox(9, {6, LT, 3, 29, 67, 9}, u"<0>", {8}).Args(Var<&R::customerName_>),
        Image(10, {6, LT, 4, 4, 12, 12}, Win::NINE_SLICE_18).If(!Var<&R::showLock_>),
          Image(12, {10, LT, 1, 1, 9, 8}, Icon::TICK_SMALL).If(Var<&R::showSelect_>),
        Image(21, {6, LT, 3, 2, 14, 14}, Com::LOCK).If(Var<&R::showLock_>),
        TextBox(22, {6, CM, 0, 3, 67, 10}, u"提携が必要です", {7, kWhite}).Fill(kDark).If(Var<&R::showLock_>),
    TextBox(4, {3, CT, 0, 29, 128, 13}, u"満足したお客 <0>", {10}).Args(Var<&S::regularNum_>),
    TextBox(5, {3, CT, -1, 4, 224, 20}, u"お客さん <0> 引き継げます", {12, kWhite}).Args(Var<&S::carryOverNumLeft_>).Outline(kBlack),
    Panel(7, {3, CB, 0, -2, 109, 28}, Win::BUTTON_03).Button(Key::USER1, {40, 0, 40, 20}),
      TextBox(8, {7, CM, 0, -1, 87, 14}, u"次へ"),
    Image(13, {3, CM, 0, -21, 226, 96}, Ev::NEW_CUSTOMER).Hidden().Clip(),
      Hook(14, {13, CM, 0, 30, 1, 1}, Call<&S::OnDrawCustomer2>),
    TextBox(15, {3, CM, 0, 56, 216, 40}, u"満足した状態から<br>ゲームを開始します").Space(2).Hidden(),
};
// Frame 1 turns the list page into the confirmation: the list panel and the count go away, the
// title and button get new words and sizes, and image 13 and text 15, hidden on frame 0, appear.
// The button keeps its key, so OnClick has to ask which page is showing.
constexpr KeyFrame kSecondPage[] = {
  Hide(16, 1), Hide(4, 1), Hold(5, 1).At(0, 5).Size(217, 18).Say(u"確認"), Hold(8, 1).At(0, 0).Size(60, 12).Say(u"決定"), Hold(13, 1), Hold(15, 1),
};
// clang-format on
constexpr MyFrameEvent kEvents[] = {{0, S::page1}, {1, S::page2}};
constexpr Layout kLayout = For<S>({.name = u"SubFormCustomerSetRegular",
                                   .elements = kElements,
                                   .keys = kSecondPage,
                                   .events = kEvents,
                                   .frames = 2});

}  // namespace game::layout::set_regular

namespace game {

SubFormCustomerSetRegular::SubFormCustomerSetRegular() : SubFormEx(layout::set_regular::kLayout) {}

// Every row starts unticked and is toggled once, which ticks the regulars in list order until the
// places run out. With 3 places and 5 unlocked regulars, the first three start ticked. A locked
// row is refused and uses up no place.
bool SubFormCustomerSetRegularSub::Init() {
    for (CustomerData* customer : SecondGameManager::GetPreviousRegulars()) {
        rows_.push_back({customer, customer->nickName_, false,
                         !customer->Check(CustomerData::FLAG_CAN_TRANSFER_SECOND_GAME)});
        Toggle(rows_.back());
    }
    regularNum_ = LT(u"<0>人", std::ssize(rows_));
    // Toggle writes this text only when it succeeds, so it's set here too, for an empty list or
    // one where no row could be ticked.
    carryOverNumLeft_ = LT(u"<0>人", PlacesLeft());
    return SubFormCustomerSetRegular::Init();
}

// Derived from chosen_ on each call instead of being counted separately: a bonus of 5 with 2
// chosen leaves 3.
int SubFormCustomerSetRegularSub::PlacesLeft() const {
    return SecondGameManager::GetInstance().carryOverBonus_[SecondGameBonusData::CUSTOMER_REGULAR_NUM] -
           static_cast<int>(chosen_.size());
}

// Unticking is tested first, so a ticked row can be released even when no place is left. A refusal
// changes neither the row nor chosen_.
bool SubFormCustomerSetRegularSub::Toggle(Row& row) {
    if (row.showSelect_) {
        std::erase(chosen_, row.customer);
    } else if (!row.showLock_ && PlacesLeft() > 0) {
        chosen_.push_back(row.customer);
    } else {
        return false;
    }
    row.showSelect_ = !row.showSelect_;
    carryOverNumLeft_ = LT(u"<0>人", PlacesLeft());
    return true;
}

// On the confirmation page, back just returns to the list with the ticks kept, and false reports
// that the step was dealt with here. On the list page it returns true without doing anything
// itself.
bool SubFormCustomerSetRegularSub::OnSelectBack() {
    if (!IsOnTimeLineFrame(page2)) return true;
    AppData::PlaySe(SoundDefine::CloseSubForm);
    GotoTimeLineFrame(page1);
    return false;
}

bool SubFormCustomerSetRegularSub::OnSelectedScrollList(int id) {
    Trace(u"On selected ", id);
    Row& row = port::At(rows_, id);
    // The tick has already flipped by now, so showSelect_ tells whether the customer was just
    // added or removed. A refused row makes no sound.
    if (Toggle(row)) AppData::PlaySe(row.showSelect_ ? SoundDefine::PutItem : SoundDefine::RemoveItem);
    canvas_().ClearKeyBuffer();
    return false;
}

bool SubFormCustomerSetRegularSub::OnClick(Key::ID keyId) {
    // USER1 is the button of both pages: it leads from the list to the confirmation, and from
    // there it closes the form. Other keys go to the base class.
    if (keyId != Key::USER1) {
        SubFormCustomerSetRegular::OnClick(keyId);
    } else if (IsOnTimeLineFrame(page2)) {
        AppData::PlaySe(SoundDefine::Decide);
        Pop(false);
    } else {
        AppData::PlaySe(SoundDefine::ClickButton);
        GotoTimeLineFrame(page2);
    }
    return false;
}

void SubFormCustomerSetRegularSub::OnFinish() {
    Trace(u"----");
    // Leaving by back means that nobody comes along. The empty list is still handed over, but the
    // map selection doesn't follow.
    if (isSelectBack_) chosen_.clear();
    SecondGameManager::CarryOverRegulars(chosen_);
    if (!isSelectBack_) Push(Make<SubFormMapSelectSub>());
}

void SubFormCustomerSetRegularSub::OnDrawCustomer(const OnDrawData& data) {
    // The list passes the row index as id_, so the customer is looked up through the row; the
    // index isn't a customer id.
    DrawCustomerFigure(data.g_, data.x_ + 15, data.y_ + 29, port::At(rows_, data.id_).customer->id_,
                       R::Body::STAND_D, frame_);
}

// Draws the chosen in lines of ten, each centred on the hook. With 13 chosen, the first line runs
// from x - 90 to x + 90 in steps of 20, and the other three stand at x - 20, x and x + 20, 15
// lower. inLine is the number in the current line, here 10 and then 3, so a short last line is
// centred by itself.
void SubFormCustomerSetRegularSub::OnDrawCustomer2(const OnDrawData& data) {
    constexpr int kPerLine = 10, kPitchX = 20, kPitchY = 15;
    const int count = static_cast<int>(chosen_.size());
    for (int i = 0; i < count; ++i) {
        const int line = i / kPerLine, inLine = std::min(count - line * kPerLine, kPerLine);
        DrawCustomerFigure(data.g_, data.x_ + kPitchX * (i % kPerLine) - kPitchX * (inLine - 1) / 2,
                           data.y_ + kPitchY * line, chosen_[i]->id_, R::Body::HAPPY_D, frame_);
    }
}

}  // namespace game
