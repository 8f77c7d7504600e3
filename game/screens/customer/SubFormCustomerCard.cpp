/*
 * Shows a customer on a card with two sides, from which the player reaches the samples, purchases,
 * dreams and mini game. The layout reads the fields of SubFormCustomerCard, and
 * SubFormCustomerCardSub fills them. InitCustomerData picks the customer at pageNum_ and refills
 * the card for a new page; a child that closes on the same page causes a smaller refresh.
 * UpdateCustomerInfo computes chances_ before UpdateGroup and UpdateStoreRating run, and the gauge
 * draws from the same chances_. Page indexes travel between the card and its children through
 * result_.
 */
#include "game/screens/customer/SubFormCustomerCard.h"

#include "framework/widgets/TfUtil.h"
#include "game/data/Data.h"
#include "game/data/Define.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/customer/AppearGauge.h"
#include "game/screens/customer/SubFormCustomerCard2.h"
#include "game/screens/customer/SubFormCustomerDreamList.h"
#include "game/screens/customer/SubFormCustomerItemList.h"
#include "game/screens/dream/Figure.h"
#include "game/screens/dream/Nickname.h"
#include "game/shell/Screens.h"
#include "game/state/Helpers.h"
#include "game/store/business/MiniGameRules.h"
#include "game/store/business/SampleRules.h"
#include "game/store/people/Customer.h"
#include "game/store/people/HumanManager.h"
#include "resid/moji.h"

namespace game::layout::customer_card {

using S = SubFormCustomerCard;
// The buttons of the layout send these keys and OnClick compares against them, so both sides must
// use the same names.
constexpr Key::ID kPurchases = Key::USER1, kTurn = Key::USER2, kMiniGame = Key::USER3;
using R = S::Slot;
constexpr Seb kGrades = Res::RESMOJI_SEB::RANK_2X;
constexpr Color kTitle{244, 244, 77}, kPale{243, 255, 213};
constexpr Pen kHead{10, kHeadline, LM}, kRate{10, kWhite, LM}, kScore{9, kWhite, RM}, kTab{10, kWhite};
constexpr Edges kTabReach{5, 0, 5, 20};
// The four columns match the four entries of slots_, and the column number is the id that
// OnSelectedScrollList receives. Four cells of 56 take 224 of the panel's 228.
constexpr ListStyle kSlots{.columns = 4,
                           .cellW = 56,
                           .cellH = 59,
                           .items = Rows<&S::slots_>,
                           .horizontal = true,
                           .oneTouch = true,
                           .clip = false,
                           .selected = Color(52, 178, 66)};

// clang-format off
template <int I>
constexpr auto Rating(Source name) {
  return Join(
    TextBox(460 + I, {454, LT, 4, 14 + 12 * I, 53, 10}, name, {9, Color(205, 242, 255), LM}),
    TextBox(470 + I, {454, RT, -27, 14 + 12 * I, 33, 10}, u"<0>", kScore).Args(Var<&S::conditionPoint_, I>),
    TextBox(480 + I, {454, RT, -4, 14 + 12 * I, 21, 10}, u"<0>", kScore).Args(Var<&S::conditionBonus_, I>));
}
template <short Uid, int I>
constexpr auto Condition() {
  // Uses the ids from Uid to Uid + 3, so two conditions need bases at least 4 apart. The boxes are
  // 26 high but 25 apart, which lets neighbouring borders share a line. The current value is held
  // back until the customer is found, while the condition itself then reads as unknown.
  return Join(
    Box(Uid, {54, LT, 2, 13 + 25 * I, 223, 26}, kNone).Lines(Color(210, 228, 123)).If(!Var<&S::showRegular_>),
      Sprite(Uid + 1, {Uid, LT, 2, 3 - I, 14, 12}, IconSeb::ICON_HEART).Frame(Var<&S::iconFrame_, I>),
      TextBox(Uid + 2, {Uid, LT, 18, 1, 204, 14}, u"<0>", {10, kDark, LM}).Fill(Color(243, 255, 212 + I)).Args(Var<&S::condition_, I>),
      TextBox(Uid + 3, {Uid, LT, 146, 16, 74, 8}, u"<0>", {8, kHeadline, LM}).Args(Var<&S::current_, I>).If(Var<&S::isFound_>));
}
template <short Uid>
constexpr auto Level(Anchor at, short dx, Source name, const Int& frame) {
  // The grade and the question marks exclude each other through isFound_, so a frame left over
  // from an earlier customer does not show for a stranger.
  return Join(
    Group(Uid, {204, at, dx, 18, 108, 13}),
      TextBox(Uid + 1, {Uid, LM, 1, 0, 41, 10}, name, kHead),
      Sprite(Uid + 2, {Uid, CM, 2, -1, 16, 16}, kGrades).Frame(frame).If(Var<&S::isFound_>),
      TextBox(Uid + 3, {Uid, RM, 0, 0, 55, 10}, u"???", kRate).Outline(kBlack).If(!Var<&S::isFound_>));
}

// The first entry in the braces is the id of the parent that an element is placed against. Groups
// 328 and 334 are the two sides and lie on the same spot; kKeys hides one of them in each frame.
// The window, the character and the tabs hang on 3 instead, so they are not hidden along with a
// side.
constexpr auto kElements = Join(
  Window(3, {2, LT, -1, -3, 236, 232}, Win::WINDOW_NINE_SLICE_01, u"<0>").Title(10, 1).Args(Var<&S::customerName_>),
    Arrows(3, 88, 12),
    Group(328, {3, CT, 0, 0, 236, 215}),
      Sprite(189, {328, CT, 114, 104, 224, 80}, EvSeb::ROOM_00).Frame(Var<&S::roomFrameId_>),
        Box(454, {189, LT, -14, -34, 124, 74}, kBlack).Alpha(99).If(Var<&S::showRegular_>),
          TextBox(459, {454, LT, 3, 2, 42, 9}, u"店の評価", {9, kTitle, LT}),
          TextBox(457, {454, RT, -5, 2, 66, 10}, u"基礎入店<0>", kScore).Args(Var<&S::conditionBonusSum_>),
          Rating<0>(u"好きな商品"), Rating<1>(u"評判"), Rating<2>(u"魅力"), Rating<3>(u"接客"), Rating<4>(u"汚れ"),
      Panel(92, {328, LT, 6, 25, 226, 45}, Win::NINE_SLICE_00),
        Sprite(94, {92, RT, -153, 42, 14, 14}, WinSeb::WINDOW_TALK_01),
        TextBox(424, {92, CM, 2, 0, 208, 38}, u"<0>", {10}).Space(2).Typed(3000).Args(Var<&S::comment_>).If(!Var<&S::showNotComeYet_>),
        TextBox(216, {92, CM, 1, -1, 185, 20}, u"来店したことがありません", {12, kWhite}).Outline(kBlack).If(Var<&S::showNotComeYet_>),
      Panel(54, {328, CT, 1, 144, 228, 66}, Win::NINE_SLICE_00),
        Condition<510, 0>(), Condition<520, 1>(),
        Label(427, {54, CT, 0, 7}, u"こだわり条件", {10}).If(!Var<&S::showRegular_>),
        Sprite(114, {54, LT, 45, 4, 15, 15}, IconSeb::JOB_ICON).Frame(6).If(Var<&S::showRegular_>),
          TextBox(428, {114, LM, 17, 0, 107, 11}, u"こだわり達成済み", {10}).Fill(Color(224, 255, 150)),
          Sprite(430, {114, LT, 126, 0, 15, 15}, IconSeb::JOB_ICON).Frame(6),
        TextBox(502, {54, CT, 0, 20, 211, 38}, u"効果1: 他の街に出現するようになりました。\n効果2: 集団で出現するようになりました。\n効果3: 入店率+<0>%。", {9})
            .Space(3).Fill(kPale).Args(Var<&S::regularEnterStoreBonus_>).If(Var<&S::showGroup_>),
        TextBox(504, {54, CT, 0, 20, 211, 38}, u"効果1: 他の街に出現するようになりました。\n効果2: 入店率+<0>%。", {9})
            .Space(3).Fill(kPale).Args(Var<&S::regularEnterStoreBonus_>).If(Var<&S::showStar_>),
    Group(334, {3, CT, 0, 0, 236, 215}),
      Sprite(336, {334, CT, 114, 77, 224, 80}, EvSeb::ROOM_00).Frame(Var<&S::roomFrameId_>),
        AppearGauge<S, 600>({336, LT, 16, -16, 90, 32}, 206),
      Panel(360, {334, LT, 6, 25, 226, 34}, Win::NINE_SLICE_00).If(!Var<&S::showNotComeYet_>),
        TextBox(374, {360, CM, 1, 0, 211, 24}, u"<0>頃 <1>の確率で集団出現するかも", {10}).Args(Var<&S::groupTimeText_>, Var<&S::groupAppearRateText_>).If(Var<&S::showRegular_>),
        TextBox(426, {360, CM, 0, 0, 208, 24}, u"おすすめの試供品を渡して\n来店しやすくしましょう", {10}).Space(2).If(!Var<&S::showRegular_>),
      Panel(204, {334, CT, 1, 113, 230, 34}, Win::ARCHITECTURE_WINDOW),
        Group(217, {204, LT, 5, 4, 108, 13}),
          TextBox(207, {217, LM, 1, 0, 49, 10}, u"出現率", kHead),
          TextBox(218, {217, RM, 0, 0, 55, 10}, u"<0>", kRate).Outline(kBlack).Args(Var<&S::appearRate_>),
        Group(220, {204, RT, -6, 4, 108, 13}),
          TextBox(222, {220, LM, 1, 0, 48, 10}, u"入店率", kHead),
          TextBox(224, {220, RM, 0, 0, 55, 10}, u"<0>", kRate).Outline(kBlack).Args(Var<&S::enterRate_>),
          Sprite(452, {220, RB, 0, 0, 24, 15}, ProductSeb::SMALL).Frame(Var<&S::enterRateProductImg_>).If(Var<&S::showEnterRateProduct_>),
          Balloon(494, {220, CT, 15, 0}, u"ﾚｼﾞ行列", {7, kBlue, CB}).Y(Var<&S::queueBalloonY_>).If(Var<&S::showQueueBalloon_>),
            Sprite(495, {494, LT, -30, -20, 18, 17}, IconSeb::ICON_BUSINESS03),
        Level<226>(LT, 5, u"購買欲", Var<&S::assetLvFrame_>),
        Level<232>(RT, -6, u"移動速度", Var<&S::speedLvFrame_>),
      Panel(378, {334, CT, 1, 146, 228, 64}, Win::NINE_SLICE_00),
        List(124, {378, CT, 0, 2}, kSlots).If(!Var<&S::showNotComeYet_>),
          Sprite(200, {124, LT, 4, 0, 46, 34}, ComSeb::WINDOW_PRODUCT_06),
          Sprite(121, {124, LT, 7, 3, 38, 24}, ProductSeb::PRODUCTIMG).Frame(Var<&R::itemSebFrame_>).Pic(Var<&R::itemImgId_>, 0),
            Box(248, {121, CT, 0, -1, 40, 29}, kBlack).Alpha(64).If(Var<&R::showDreamLock_>),
              Image(247, {248, CM, 0, 0, 14, 14}, Com::LOCK),
          TextBox(201, {124, CT, 0, 47, 50, 12}, u"<0>", {9}).Args(Var<&R::itemParamValue_>),
          TextBox(203, {124, CT, 0, 34, 51, 12}, u"<0>", {8}).Space(1).Shadow(kWhite).Args(Var<&R::itemParamName_>),
          Balloon(425, {124, LT, 26, 15}, u"設定可能").If(Var<&R::showDreamBalloon_>),
        Box(394, {378, CM, 0, 0, 198, 17}, kWhite).Lines(Color(207, 223, 223)).If(Var<&S::showNotComeYet_>),
          TextBox(396, {394, CM, 0, 0, 169, 12}, u"来店したことがありません"),
    Hook(181, {3, CM, -68, -2, 13, 3}, Call<&S::OnDrawCharacter>),
      Image(503, {181, LT, -14, -58, 30, 30}, Icon::ICON_MINI).Button(kMiniGame, {10, 10, 10, 10}).HideFocus().If(Var<&S::showMiniGame_>),
        TextBox(497, {503, CM, 0, 0, 30, 8}, u"<0>", {7, kWhite}).Fill(Color(48, 126, 195)).Blink(40).Args(Var<&S::miniGameName_>),
    Panel(191, {3, LB, 14, -3, 95, 18}, Win::NINE_SLICE_06).Button(kPurchases, kTabReach),
      TextBox(196, {191, CM, 0, 0, 85, 11}, u"購入ランキング", kTab).Outline(kDark),
    Panel(330, {3, LB, 124, -3, 95, 18}, Win::NINE_SLICE_06).Button(kTurn, kTabReach).HideFocus(),
      TextBox(332, {330, CM, 0, 0, 85, 13}, u"試供品", kTab).Outline(kDark)
);
// Frame 0 is the first side and frame 1 the second, in step with Page1 and Page2. The character
// stands 27 lower on the first side, at 25 instead of -2. On the second side the purchases tab
// goes away, and the other tab moves to 73 and takes the name of the side it leads back to.
constexpr KeyFrame kKeys[] = {
  Hide(334, 0), Hold(181, 0).At(-68, 25),
  Hide(328, 1), Hide(191, 1), Hold(330, 1).At(73, -3), Hold(332, 1).Say(u"こだわり情報"),
};
// clang-format on
constexpr MyFrameEvent kEvents[] = {{0, S::Page1}, {1, S::Page2}};
// The soft key RENAME is handled in Update and not in OnClick. The number of frames has to cover
// the indexes used in kKeys and kEvents.
constexpr Layout kLayout = For<S>({.name = u"SubFormCustomerCard",
                                   .elements = kElements,
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = 2,
                                   .left = SoftLabel::RENAME,
                                   .pageLeft = Key::_8,
                                   .pageRight = Key::_9,
                                   .hidesWhenCovered = true});

}  // namespace game::layout::customer_card

namespace game {
namespace {

constexpr Text kUnknown = u"???";
// Frames of the heart icon, for a condition that is met and for one still open.
constexpr int kHeartMet = 1, kHeartOpen = 2;

/// What the customer said on the first visit is as likely as each of the others.
Text PickComment(const CustomerData& customer) {
    const auto comments = RecordsOf(
        Data::commentData, [&](const CommentData& row) { return row.group_ == customer.commentGroup_; });
    // One number more than there are comments is drawn, and the extra one stands for the first
    // visit. With three comments the lot is 0 to 3, and 3 falls past the list. A group without
    // comments leaves just the text of the first visit, so the list is not indexed when empty.
    const int count = static_cast<int>(comments.size()), lot = TfUtil::Random(count + 1);
    return lot < count ? comments[lot]->text_ : customer.firstVisitComment_;
}

// The colour is a tag inside the text, so a coloured piece can be joined with plain ones in a
// single text box.
Text InYellow(const Text& text) {
    return Concat(u"<co=fff030>", text, u"</co>");
}

}  // namespace

SubFormCustomerCard::SubFormCustomerCard() : SubFormEx(layout::customer_card::kLayout) {}

// The person is held weakly, because somebody in the store may be gone while the card is still
// open. The record goes into the list separately, so the card keeps working without the person. A
// null person or one without a record leaves the list empty, which Init handles.
SubFormCustomerCardSub::SubFormCustomerCardSub(const Ref<Customer>& human) : human_(human) {
    if (human && human->c_data_) customer_l_.push_back(human->c_data_);
}

// The list holds a pointer to the row in the table, not a copy, so changes made through the card
// reach the customer's record.
SubFormCustomerCardSub::SubFormCustomerCardSub(int customerId)
    : customer_l_{&Data::customerData[customerId]} {}

// The index must belong to the list that comes with it, since InitCustomerData looks it up there.
// human_ stays empty here, so the chances are worked out for the store that is shown.
SubFormCustomerCardSub::SubFormCustomerCardSub(int selectIndex, CustomerList customer_l)
    : customer_l_(std::move(customer_l)), firstSide_(Page2) {
    pageNum_ = selectIndex;
    maxPage_ = static_cast<int>(customer_l_.size());
}

bool SubFormCustomerCardSub::Init() {
    // With an empty list customer_ stays null and the form asks to be closed, yet the base class
    // is still initialised. Drawing can therefore happen without a customer, which OnDrawCharacter
    // checks for.
    if (customer_l_.empty()) {
        RequestEnd();
    } else {
        InitCustomerData();
    }
    SubFormCustomerCard::Init();
    GotoTimeLineFrame(firstSide_);
    return true;
}

bool SubFormCustomerCardSub::Update() {
    // customerName_ is a copy of the nickname, so it has to be fetched again once the player has
    // answered, or the title would keep the old name.
    if (IsPushSoftLabel(SoftLabel::RENAME))
        AskNickname(*this, *customer_, u"あだ名", [this] { customerName_ = customer_->nickName_; });
    // Division and remainder keep the minus sign, so the balloon steps through 0, -1 and -2, four
    // frames each, and starts again after twelve. Frame 9 gives -9 / 4 = -2 and then -2 % 3 = -2.
    queueBalloonY_ = -frame_ / 4 % 3;
    return SubFormCustomerCard::Update();
}

// For children that can page through the same customers: their result is taken as an index into
// customer_l_. The mini game is pushed directly because its result is no such index.
void SubFormCustomerCardSub::Open(const Ref<TfFormBase>& child) {
    Push(child, [this](TfFormBase& closed) { OnChildClosed(closed.result_); });
}

void SubFormCustomerCardSub::OnChildClosed(int page) {
    // A result of -1 means that the child did not page. Another index makes the card follow to
    // that customer, and UpdatePage then refills everything, so the refresh below is not needed.
    if (page != -1 && page != pageNum_) {
        pageNum_ = page;
        return UpdatePage();
    }
    // The child may have changed a sample. The item bonuses must be updated before
    // UpdateCustomerInfo, which reads itemBonus_ for the two grades.
    UpdateItemList();
    customer_->UpdateItemBonus();
    UpdateCustomerInfo();
}

void SubFormCustomerCardSub::UpdatePage() {
    AppData::PlaySe(SoundDefine::ChangePage);
    Trace(u"Update page ", pageNum_);
    // Whoever opened the card reads this when it closes. It is written just on paging, so a card
    // that never turned a page does not send its opener anywhere.
    result_ = pageNum_;
    InitCustomerData();
    SubFormCustomerCard::UpdatePage();
}

// --- What it shows -----------------------------------------------------------------------------------------

void SubFormCustomerCardSub::InitCustomerData() {
    customer_ = port::At(customer_l_, pageNum_);
    // A customer can be found without having visited yet: this flag decides between the real card
    // and the stranger's, while FLAG2_FIRST_VISIT below decides on the notice about the missing
    // visit.
    isFound_ = PlayerData::GetInstance().customer_find.at(customer_->id_);
    if (isFound_) {
        // Both calls come before the fields are filled, since IsRegular and the item bonuses are
        // read further down.
        customer_->CheckRegular();
        customer_->UpdateItemBonus();
        customerName_ = customer_->nickName_;
        comment_ = PickComment(*customer_);
        showRegular_ = customer_->IsRegular();
        showNotComeYet_ = !customer_->Check2(CustomerData::FLAG2_FIRST_VISIT);
        roomFrameId_ = GetRoomFrame(*customer_);
        // Locked once for the whole loop, so the person cannot vanish between two conditions. It
        // is null when the card was opened without a person or the person has gone.
        const auto person = human_.lock();
        for (int i = 0; i < CustomerData::TOTAL_CONDITION; ++i) {
            iconFrame_[i] = customer_->condition_complete_[i] ? kHeartMet : kHeartOpen;
            condition_[i] = customer_->GetConditionText(i, person.get());
            // A purchase condition counts up over time, so its value is worded as a total so far;
            // the other kinds show the highest value reached in the store.
            const bool isPurchase = customer_->GetCondition(i).kind == CustomerData::CONDITION_PRODUCT;
            current_[i] = LT(isPurchase ? Text(u"これまで <0>個") : Text(u"店内最高 <0>"),
                             Comma(customer_->GetConditionCurrentValue(i, person.get())));
        }
    } else {
        ShowStranger();
    }
    UpdateCustomerInfo();
    UpdateItemList();
    InitScrollList();
}

// Paging reuses the same fields, so what the previous customer left must be overwritten here.
// Fields that the layout shows just for found customers or regulars can keep old values. Empty
// chances_ matter because the gauge draws from them without asking isFound_.
void SubFormCustomerCardSub::ShowStranger() {
    customerName_ = comment_ = appearRate_ = enterRate_ = kUnknown;
    condition_.fill(kUnknown);
    timeAppearRate_.fill(kUnknown);
    iconFrame_.fill(kHeartOpen);
    showRegular_ = showGroup_ = showStar_ = showNotComeYet_ = showEnterRateProduct_ = showQueueBalloon_ =
        false;
    roomFrameId_ = 0;
    chances_ = {};
}

void SubFormCustomerCardSub::UpdateCustomerInfo() {
    miniGameName_ = Define::MINIGAME_NAMES[0];
    // Set before the early return, because ShowStranger does not touch this flag and a stranger
    // would otherwise inherit it from the page before.
    showMiniGame_ = MiniGameRules::CanPlay(*customer_);
    if (!isFound_) return;
    // Has to come before the lines below and before UpdateStoreRating, which read the result. The
    // temporary lock keeps the person alive until this statement ends.
    chances_ = {*customer_, CustomerChances::GetStore(human_.lock().get())};
    appearRate_ = Comma(chances_.appear) + u"%";
    enterRate_ = Comma(chances_.enter) + u"%";
    // The entry rate leaves the queue out, so the balloon is what tells the player that the
    // registers are crowded.
    showQueueBalloon_ = chances_.crowded;
    enterRateProductImg_ = chances_.likedProductImg;
    showEnterRateProduct_ = enterRateProductImg_ != -1;
    std::ranges::transform(chances_.byTimeZone, timeAppearRate_.begin(), Comma);
    assetLvFrame_ = GetLevelFrame(customer_->itemBonus_[ItemData::ASSETLV]);
    speedLvFrame_ = GetLevelFrame(customer_->itemBonus_[ItemData::SPEEDLV]);
    UpdateGroup();
    UpdateStoreRating();
}

/// A partner's group is found with the alliance, perhaps long after its leader has become a regular.
void SubFormCustomerCardSub::UpdateGroup() {
    // Counts groups led by this customer that are enabled and already found. Looking them up on
    // each refresh lets a group found later replace the star text with the group text.
    const auto groups = RecordsOf(Data::customerGroupData, [this](const CustomerGroupData& group) -> bool {
        return group.customer_ == customer_->id_ && Check(group.flag_, CustomerGroupData::FLG_ENABLE) &&
               PlayerData::GetInstance().customerGroup_find_.at(group.id_);
    });
    // At most one of the two is true, and neither for a customer who is not yet a regular, so the
    // two effect texts in the same place cannot overlap.
    showGroup_ = showRegular_ && !groups.empty();
    showStar_ = showRegular_ && groups.empty();
    // With several groups the first one found in the table supplies both the hour and the rate, so
    // the two belong together.
    groupTimeText_ = groups.empty() ? kUnknown : LT(u"<0>時", groups[0]->appearHour_);
    groupAppearRateText_ = groups.empty() ? kUnknown : Comma(groups[0]->GetGroupAppearRate()) + u"%";
}

void SubFormCustomerCardSub::UpdateStoreRating() {
    int sum = 0;
    for (int i = 0; i < CONDITION_BONUS_NUM; ++i) {
        // A negative number marks a condition that does not count for this customer and becomes
        // dashes, while 0 is a real score and is printed. A bonus of 0 leaves its column blank.
        conditionPoint_[i] = chances_.points[i] < 0 ? Text(u"--") : LT(u"<0>点", chances_.points[i]);
        conditionBonus_[i] = chances_.bonus[i] == 0 ? Text(u"") : InYellow(LT(u"(+<0>)", chances_.bonus[i]));
        sum += chances_.bonus[i];
    }
    // With a base rate of 30 and bonuses of 5, 0, 10, 0 and 0 the text reads 30+15, the +15 in
    // yellow. A sum of 0 leaves the base rate alone.
    conditionBonusSum_ =
        Concat(u" ", customer_->baseEnterRate_, sum > 0 ? InYellow(Concat(u"+", sum)) : Text(u""));
}

void SubFormCustomerCardSub::UpdateItemList() {
    const bool hasVisited = customer_->Check2(CustomerData::FLAG2_FIRST_VISIT);
    for (int i = 0; i < std::ssize(slots_); ++i) {
        // The slot is emptied first, so no lock, balloon or picture of the previous customer or
        // sample survives.
        Slot& slot = slots_[i] = {};
        // Slots open one by one with the dream products bought. After two of them, slots 0 and 1
        // can hold a sample while 2 and 3 show the lock. Before the first visit no slot is locked
        // here, and the layout covers the list with a notice for a customer already found.
        if (hasVisited && i >= customer_->GetDreamProductBoughtNum()) {
            slot.showDreamLock_ = true;
            slot.itemParamName_ = u"未解放";
        } else if (const ItemData* item = SampleRules::GetItemInSlot(*customer_, i)) {
            const SamplePicture picture(item);
            const CoutomerBonusInfo bonus = item->GetCustomerBonusInfo();
            // Replaces the whole slot, so both flags fall back to false and neither lock nor
            // balloon covers the sample.
            slot = {picture.img, picture.frame, bonus.text_, item->GetCustomerBonusParamText(bonus.type_)};
        } else {
            slot.showDreamBalloon_ = true;
        }
    }
}

void SubFormCustomerCardSub::OnDrawCharacter(const OnDrawData& d) {
    // The hook can run without a customer when the list was empty and the form is about to close.
    if (!customer_) return;
    const int light = isFound_ ? 255 : 0;  // a stranger is a silhouette
    // The two numbers always add up to 255: 255 and 0 for a found customer, 0 and 255 for a
    // stranger. The mode must be popped again, or it would apply to what is drawn after the
    // figure.
    d.g_.PushRenderMode(Graphics::OP_REPL, light, 255 - light);
    DrawCustomerFigure(d.g_, d.x_, d.y_, customer_->id_, Res::RESBODY_SEB::STAND_D_U, frame_);
    d.g_.PopRenderMode();
}

void SubFormCustomerCardSub::OnDrawAppearGauge(const OnDrawData& d) {
    DrawAppearGauge(d.g_, d.x_, d.y_, d.width_, d.height_, chances_.byTimeZone);
}

// --- What it opens -----------------------------------------------------------------------------------------

bool SubFormCustomerCardSub::OnClick(Key::ID keyId) {
    namespace keys = layout::customer_card;
    SubFormCustomerCard::OnClick(keyId);
    // Keys that arrive while a child lies on top are dropped, so a second child cannot be opened
    // over the first.
    if (!IsTop()) return false;
    if (keyId == keys::kPurchases) {
        AppData::PlaySe(SoundDefine::ClickButton);
        Open(Make<SubFormCustomerCard2Sub>(pageNum_, customer_l_));
    } else if (keyId == keys::kTurn) {
        AppData::PlaySe(SoundDefine::ChangeTab);
        // The tab button is shared by both sides, so the target depends on the frame that is
        // showing.
        GotoTimeLineFrame(IsOnTimeLineFrame(Page1) ? Page2 : Page1);
    } else if (keyId == keys::kMiniGame && showMiniGame_) {
        AppData::PlaySe(SoundDefine::ClickAndOpen);
        // The index is of no use to the mini game, so it gets the customer's id. Afterwards the
        // card asks again whether the game can be played and refreshes the chances.
        Push(screens::Create(screens::MiniGame{customer_->id_}),
             [this](TfFormBase&) { UpdateCustomerInfo(); });
    }
    return false;
}

bool SubFormCustomerCardSub::OnSelectedScrollList(int id) {
    if (!IsTop()) return false;
    AppData::PlaySe(SoundDefine::ClickAndOpen);
    // The same limit as in UpdateItemList: an open slot leads to the choice of a sample, a locked
    // one to the dreams, where the player sees what is still to be fulfilled. With two dream
    // products bought, slot 1 opens the samples and slot 2 the dreams.
    if (id < customer_->GetDreamProductBoughtNum()) {
        Open(Make<SubFormCustomerItemListSub>(id, human_.lock().get(), *customer_));
    } else {
        Open(Make<SubFormCustomerDreamListSub>(pageNum_, customer_l_));
    }
    return false;
}

}  // namespace game
