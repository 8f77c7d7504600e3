/*
 * Lets the player put a sample into one slot of a customer, swap it or take it out, on three pages
 * tracked by shownPage_. Page1 lists the samples and previews the selected one, Page2 shows the
 * sample given, and Page3 asks which holder should lose it. item_l_ is the source of rows_, index
 * for index, with a null entry for the row that empties the slot. Selecting a row refreshes the
 * present figures and then adds the preview; choosing a sample leads through ChooseItem to Give,
 * directly or by way of Page3.
 */
#include "game/screens/customer/SubFormCustomerItemList.h"

#include "framework/widgets/components/ToastComponent.h"
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/customer/AppearGauge.h"
#include "game/screens/dream/Figure.h"
#include "game/state/Helpers.h"
#include "game/store/business/SampleRules.h"
#include "resid/moji.h"

namespace game::layout::customer_samples {

using S = SubFormCustomerItemList;
using R = S::Row;
constexpr Seb kGrades = Res::RESMOJI_SEB::RANK_2X;
constexpr Color kBeige{250, 235, 201}, kBlueGrey{172, 194, 216}, kGrey{199, 199, 199};
constexpr ListStyle kSamples{.columns = 2,
                             .rows = 4,
                             .cellW = 110,
                             .cellH = 37,
                             .items = Rows<&S::rows_>,
                             .keysFrom = 1,
                             .frame = kBlueGrey,
                             .cell = Color(240, 240, 240),
                             .selected = Color(204, 255, 196),
                             .cellLine = kBlueGrey,
                             .barGap = 2};
constexpr ListStyle kHolders{.id = 1,
                             .columns = 2,
                             .cellW = 66,
                             .cellH = 62,
                             .items = Rows<&S::holders_>,
                             .frame = kGrey,
                             .cell = kWhite,
                             .selected = Color(255, 241, 191),
                             .cellLine = kGrey};

// clang-format off
template <short Uid, short Parent>
constexpr auto Field(short x, short y, Source name) {
  // Takes the ids Uid and Uid + 1. Rate and Level hang their elements on the box Uid and start at
  // Uid + 2, so they need a Field with the same Uid.
  return Join(
    Box(Uid, {Parent, CB, x, y, 100, 16}, kBeige),
      TextBox(Uid + 1, {Uid, LM, 2, 0, 41, 12}, name, {10, kHeadline, LM}));
}
template <short Uid>
constexpr Element Rate(const Arg& rate) {
  return TextBox(Uid + 2, {Uid, RM, 0, 0, 56, 12}, u"<0>", {10, kWhite, LM}).Outline(kBlack).Args(rate);
}
/// Before and after the sample.
template <short Uid, short Distance>
constexpr auto Level(const Int& before, const Int& after, const Flag& rises) {
  return Join(
      Sprite(Uid + 2, {Uid, LM, 46, 0, 16, 16}, kGrades).Frame(before),
      Sprite(Uid + 3, {Uid, LM, 46 + Distance, 0, 16, 16}, kGrades).Frame(after).If(rises),
        Sprite(Uid + 4, {Uid + 3, LM, -12, 0, 10, 14}, ComSeb::SCROLLARW).Frame(1));
}
// Four fields, ten ids apart, reach from Uid to Uid + 34, so the blocks at 200 and 300 don't
// collide. Both read the same members of S.
template <short Uid, short Parent>
constexpr auto Figures() {
  return Join(
    Field<Uid, Parent>(-55, -19, u"出現率"), Rate<Uid>(Var<&S::appearRate_>),
    Field<Uid + 10, Parent>(55, -19, u"入店率"),
      Sprite(Uid + 13, {Uid + 10, RB, 0, 0, 24, 15}, ProductSeb::SMALL).Frame(Var<&S::enterBonusImgId_>).If(Var<&S::showEnterBonus_>),
      Rate<Uid + 10>(Var<&S::enterRate_>),
    Field<Uid + 20, Parent>(-55, -2, u"購買欲"), Level<Uid + 20, 29>(Var<&S::assetLv_, 0>, Var<&S::assetLv_, 1>, Var<&S::showLv_, 0>),
    Field<Uid + 30, Parent>(55, -2, u"移動速度"), Level<Uid + 30, 28>(Var<&S::speedLv_, 0>, Var<&S::speedLv_, 1>, Var<&S::showLv_, 1>));
}

constexpr auto kElements = Join(
  Window(3, {2, LT, 0, 0, 240, 236}, Kit::WINDOW_BASE, u"<0>に商品をアピール").Args(Var<&S::customerName_>),
    Panel(41, {3, CB, 0, -2, 230, 56}, Win::NINE_SLICE_02),
      Box(45, {41, CM, 0, 0, 224, 52}, kWhite),
        TextBox(33, {45, CT, 0, 1, 218, 15}, u"<0>").Args(Var<&S::explain_>),
        Figures<200, 45>(),
    List(S::kSampleList, {3, CM, -3, -16}, kSamples).If(Var<&S::HasItems>),
      Sprite(7, {6, LM, 0, 0, 46, 34}, ComSeb::WINDOW_PRODUCT_06).Alpha(70),
        Sprite(8, {7, CM, 0, 0, 38, 24}, ProductSeb::PRODUCTIMG).Frame(Var<&R::itemSebFrame_>).Pic(Var<&R::itemImgId_>, 0),
      TextBox(9, {6, LT, 48, 4, 61, 14}, u"<0>", {9, kHeadline, LT}).Space(1).Args(Var<&R::itemParamText_>),
      TextBox(10, {6, RM, -3, 2, 58, 13}, u"<0>", {12, kGold, RM}).Outline(kBlack).Args(Var<&R::itemParamValue_>),
      TextBox(96, {6, RB, -4, -2, 59, 9}, u"<0>", {8, Color(122, 122, 122), RM}).Args(Var<&R::itemName_>),
      Box(34, {6, LT, 0, 0, 110, 37}, kBlack).Alpha(64).If(Var<&R::showInUse_>),
        Box(36, {34, CM, 0, 2, 30, 11}, kTeal),
        TextBox(35, {34, CM, 0, 2, 44, 11}, u"利用中", {9, kWhite}).Outline(kBlack),
      Hook(40, {6, LT, 3, 7, 43, 19}, Call<&S::OnDrawInUseCustomer>).Clip(),
      Number(39, {6, LM, 42, 6}, NumSeb::NUM_6X8_B, RT, Var<&R::procession_>).Prefix(u"p").If(Var<&R::showProcession_>),
    Image(42, {3, CT, 0, 53, 218, 96}, Ev::RESEARCH_BG).Clip().If(!Var<&S::HasItems>),
      Panel(44, {42, LT, 9, 9, 200, 54}, Win::NINE_SLICE_00),
        TextBox(32, {42, CM, 0, -15, 190, 38}, u"オススメできるものがありません。\n商品を多く販売すると入手できるかも", {10}).Space(2),
      Sprite(47, {42, LT, 164, 40}, ComSeb::CHARA_SECRETARY2).Frame(6).Scale(200),

  Panel(49, {2, CM, 0, 0, 230, 136}, Win::NINE_SLICE_00).Button(Key::_0, {60, 60, 60, 60}).NoPress(),
    Group(88, {49, CT, 0, 4, 220, 108}).Clip(),
      Image(90, {88, CB, 0, -38, 218, 96}, Ev::YOUBOU_BG),
        Hook(91, {90, CB, -1, -18}, Call<&S::OnDrawCustomer>),
    TextBox(50, {49, CB, 0, -4, 218, 14}, u"<0>", {10}).Space(2).Args(Var<&S::explain2_>),
    TextBox(53, {49, CT, 0, 5, 210, 14}, u"<0>", {12, kWhite}).Outline(kBlack).Args(Var<&S::customerName_>),
    Box(61, {49, CM, 0, 21, 224, 55}, kWhite).Alpha(184),
      TextBox(89, {61, CT, 0, 5, 218, 12}, u"<0>をおすすめした！", {10}).Args(Var<&S::selectItemName_>),
      Figures<300, 61>(),
      AppearGauge<S, 400>({61, LT, 135, -28, 90, 32}, 225),

  Panel(152, {2, CM, 0, 0, 176, 117}, Win::NINE_SLICE_02),
    List(S::kHolderList, {152, CM, 0, -1}, kHolders),
      Hook(157, {153, CB, -1, -2}, Call<&S::OnDrawItemEquippedCustomer>),
      TextBox(158, {153, CT, 0, 2, 60, 11}, u"<0>", {10}).Args(Var<&S::Holder::name_>),
    TextBox(154, {152, CT, 0, 6, 124, 19}, u"<0>").Args(Var<&S::swapItemName_>),
    TextBox(156, {152, CB, 0, -6, 150, 15}, u"どちらを外しますか")
);
// clang-format on
constexpr KeyFrame kKeys[] = {Hide(3, 1, 2), Hide(49, 0), Hide(49, 2), Hide(152, 0, 2)};
// The page values 0, 1 and 2 equal their frame numbers. The Hide keys above, these events and the
// enum have to agree, since TurnTo passes the page to GotoTimeLineFrame.
constexpr MyFrameEvent kEvents[] = {{0, S::Page1}, {1, S::Page2}, {2, S::Page3}};
constexpr Layout kLayout = For<S>({.name = u"SubFormCustomerItemList",
                                   .elements = kElements,
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = 3,
                                   .left = SoftLabel::KIRIKAE});

}  // namespace game::layout::customer_samples

namespace game {
namespace {

/// What it adds of that kind; 0 without a sample.
int BonusOf(const ItemData* item, int kind) {
    // A sample reports a single kind and value, so asking it for another kind yields 0. Preview
    // relies on this to compare two samples of unlike kinds.
    const CoutomerBonusInfo bonus = item ? item->GetCustomerBonusInfo() : CoutomerBonusInfo{};
    return bonus.type_ == kind ? bonus.value_ : 0;
}

// Comma supplies the minus sign, the plus is added here: 5 becomes +5 in green, -3 stays -3 in
// red. Zero would come out as +0, so showRate skips it.
Text ColoredChange(int change) {
    return Concat(change < 0 ? Text(u"<co=255,0,0>") : Text(u"<co=204,255,196>+"), MyFormBase::Comma(change),
                  u"</co>");
}

}  // namespace

SubFormCustomerItemList::SubFormCustomerItemList() : SubFormEx(layout::customer_samples::kLayout) {}

// human serves just to find the map and isn't kept; customer is held by reference and must outlive
// the form. Starting at ItemData::MAX filters out no kind.
SubFormCustomerItemListSub::SubFormCustomerItemListSub(int itemIndex, const Customer* human,
                                                       CustomerData& customer)
    : customer_(customer),
      itemIndex_(itemIndex),
      mapId_(CustomerChances::GetStore(human)),
      currentBonusType_(ItemData::MAX) {}

bool SubFormCustomerItemListSub::Init() {
    SubFormCustomerItemList::Init();
    customerName_ = customer_.nickName_;
    CreateItemList();
    return true;
}

bool SubFormCustomerItemListSub::Update() {
    defaultSoftId1_ = HasItems() ? SoftLabel::KIRIKAE : SoftLabel::NONE;
    return SubFormCustomerItemList::Update();
}

// --- The list ----------------------------------------------------------------------------------------------

std::vector<ItemData*> SubFormCustomerItemListSub::EnumerateItems() const {
    std::vector<ItemData*> items = SampleRules::GetFoundItemList();
    std::erase_if(items, [this](const ItemData* item) {
        return currentBonusType_ != ItemData::MAX && item->GetCustomerBonusType() != currentBonusType_;
    });
    // Free samples come before those in use, then prior ones, then by kind, then the stronger
    // effect. Two free samples of one kind, neither prior, with the values 5 and -8 get the last
    // keys -5 and -8, so the -8 comes first.
    std::ranges::stable_sort(items, {}, [](const ItemData* item) {
        const CoutomerBonusInfo bonus = item->GetCustomerBonusInfo();
        return std::tuple(SampleRules::IsItemInUse(*item), !Contains(priorItemIds_, item->id_), bonus.type_,
                          -std::abs(bonus.value_));
    });
    return items;
}

void SubFormCustomerItemListSub::CreateItemList() {
    item_l_ = EnumerateItems();
    // The removing row is added only beside real samples. Without them the list stays empty,
    // HasItems() is false and the layout shows its notice instead.
    if (!item_l_.empty()) item_l_.insert(item_l_.begin() + REMOVE_INDEX, nullptr);
    UpdateItemList();
    InitScrollList(kSampleList);
    ScrollList& list = GetList(kSampleList);
    // Index 1 is the first sample. It exists whenever HasItems() holds, since the null row never
    // stands alone.
    if (HasItems() && Contains(priorItemIds_, item_l_[1]->id_)) list.SetSelectId(1);
    OnChangeSelectScrollList(list.GetSelectId(), 0);
}

void SubFormCustomerItemListSub::UpdateItemList() {
    rows_.clear();
    for (const ItemData* item : item_l_) {
        if (!item) {
            constexpr Text kChinese = u"移除";  // Not translated: Chinese
            rows_.push_back({-1, 0, Zh() ? kChinese : Text(u"外す"), u"", u""});
            continue;
        }
        const SamplePicture picture(item);
        const CoutomerBonusInfo bonus = item->GetCustomerBonusInfo();
        // Fills Row by position, so the order has to follow its members. The literal true turns on
        // the procession number, which stays off in the removing row.
        rows_.push_back({picture.img, picture.frame, bonus.text_,
                         item->GetCustomerBonusParamText(bonus.type_),
                         Data::productData[item->product_].name_, SampleRules::IsItemInUse(*item), true,
                         port::At(PlayerData::GetInstance().item_procession, item->id_),
                         item->GetRegisteredCustomerIds()});
    }
}

/// To the next kind of bonus that a sample has; after the last, to all of them.
void SubFormCustomerItemListSub::SwitchKind() {
    // MAX is a step of its own, hence MAX + 1: were MAX 4, the kinds would run 3, 4, 0. Kinds
    // without a sample are skipped, and stopping at MAX ends the loop even when no sample has been
    // found at all.
    do {
        currentBonusType_ = (currentBonusType_ + 1) % (ItemData::MAX + 1);
    } while (currentBonusType_ != ItemData::MAX && EnumerateItems().empty());
    CreateItemList();
    // The loop stops at a kind other than MAX only if it has samples, so item_l_[1] is then a
    // sample of that kind.
    const Text kind = currentBonusType_ == ItemData::MAX ? Text(u"全て") : item_l_[1]->parameterText_;
    ToastComponent::Clear();
    ToastComponent::Add(Concat(LT(u"種類:"), u" ", LT(kind)));
}

// --- What a choice would change ----------------------------------------------------------------------------

void SubFormCustomerItemListSub::OnChangeSelectScrollList(int id, int scrollListId) {
    // On Page2 and Page3 the figures must stay as last previewed, so selection changes there are
    // ignored.
    if (shownPage_ != Page1 || scrollListId != 0) return;
    const bool isRow = id >= 0 && id < std::ssize(item_l_);
    // Resets the texts to the present figures. Preview appends to them, so without this the
    // changes of row after row would pile up.
    UpdateCustomerInfo();
    if (isRow) Preview(item_l_[id]);
    UpdateExplain(isRow ? item_l_[id] : nullptr);
}

void SubFormCustomerItemListSub::UpdateCustomerInfo() {
    UpdateTimeZones();
    appearRate_ = Comma(chances_.appear) + u"%";
    enterRate_ = Comma(chances_.enter) + u"%";
    enterBonusImgId_ = chances_.likedProductImg;
    showEnterBonus_ = enterBonusImgId_ != -1;
    assetLv_.fill(GetLevelFrame(customer_.itemBonus_[ItemData::ASSETLV]));
    speedLv_.fill(GetLevelFrame(customer_.itemBonus_[ItemData::SPEEDLV]));
    showLv_.fill(false);
}

void SubFormCustomerItemListSub::UpdateTimeZones() {
    chances_ = {customer_, mapId_};
    std::ranges::transform(chances_.byTimeZone, timeAppearRate_.begin(), Comma);
}

/// Null: the slot is emptied.
void SubFormCustomerItemListSub::Preview(const ItemData* candidate) {
    // What counts is the difference from the sample now in the slot. With 40% shown, a held +5 and
    // a candidate +8 of the same kind, the change is 3 and the text reads 40% +3; a candidate of
    // another kind, or null, makes it -5. For an empty slot the space is left out.
    const ItemData* held = SampleRules::GetItemInSlot(customer_, itemIndex_);
    const auto change = [&](int kind) { return BonusOf(candidate, kind) - BonusOf(held, kind); };
    const auto showRate = [&](Text& rate, int kind) {
        if (change(kind) != 0)
            rate = Concat(rate, held ? Text(u" ") : Text(u""), ColoredChange(change(kind)));
    };
    // Levels above the highest count when one is taken away.
    const auto showLevel = [&](std::array<int, 2>& frames, int kind) {
        // The first frame comes from itemBonus_, this one from the sum without a limit. Suppose
        // the top level were 5 and the sum 7: taking away 1 leaves 6, still the top. Equal frames
        // keep the arrow hidden.
        frames[1] = GetLevelFrame(customer_.GetUnlimitedItemBonus()[kind] + change(kind));
        return change(kind) != 0 && frames[0] != frames[1];
    };
    showRate(appearRate_, ItemData::APPEAR_RATE);
    showRate(enterRate_, ItemData::ENTER_RATE);
    // showLevel also writes the second frame, so it has to run for both kinds even when nothing
    // changes.
    showLv_ = {showLevel(assetLv_, ItemData::ASSETLV), showLevel(speedLv_, ItemData::SPEEDLV)};
}

void SubFormCustomerItemListSub::UpdateExplain(const ItemData* candidate) {
    explain_ = u"";
    if (!candidate) return;
    const int kind = candidate->GetCustomerBonusType();
    // For a level kind the held sample's share is taken off below, as the candidate would replace
    // it: level 3 with a held +1 passes 2.
    const int level = ItemData::IsLevelParam(kind) ? customer_.itemBonus_[kind] : 0;
    explain_ = candidate->GetItemExplainForCustomer(
        kind, level - BonusOf(SampleRules::GetItemInSlot(customer_, itemIndex_), kind));
}

// --- Choosing ----------------------------------------------------------------------------------------------

bool SubFormCustomerItemListSub::OnSelectedScrollList(int id, int /*scrollListId*/) {
    // The sample is given only if the holder's removal succeeded. Of all the branches, just the
    // one that empties the slot returns true.
    if (shownPage_ == Page3 && id >= 0 && id < std::ssize(holders_)) {
        if (SampleRules::RemoveItemFromCustomer(Data::customerData[holders_[id].customerId_], *swapItem_))
            Give(*swapItem_);
    } else if (shownPage_ == Page1 && id == REMOVE_INDEX) {
        SampleRules::RemoveItemFromCustomer(customer_, itemIndex_);
        AppData::PlaySe(SoundDefine::RemoveItem);
        return true;
    } else if (shownPage_ == Page1 && id > 0 && id < std::ssize(item_l_)) {
        ChooseItem(*item_l_[id]);
    }
    return false;
}

// Tried in order: give the sample if this customer can use it; if it is in use, but not by this
// customer, ask who should lose it; otherwise leave no more than a trace line.
void SubFormCustomerItemListSub::ChooseItem(ItemData& item) {
    if (item.Ch_canUse(customer_.id_)) return Give(item);
    if (SampleRules::IsItemInUse(item) && !Contains(item.inUseCustomerId_, customer_.id_))
        return AskWhomToTakeFrom(item);
    Trace(u"Can not use!");
}

void SubFormCustomerItemListSub::AskWhomToTakeFrom(ItemData& item) {
    swapItem_ = &item;
    swapItemName_ = item.name_;
    holders_.clear();
    for (const int id : item.GetRegisteredCustomerIds())
        holders_.push_back({id, Data::customerData[id].name_});
    TurnTo(Page3);
    AppData::PlaySe(SoundDefine::Warn);
    InitScrollList(kHolderList);
    GetList(kHolderList).SetSelectId(0);
}

// When the sample can't be added, nothing below runs and the page stays as it is.
void SubFormCustomerItemListSub::Give(ItemData& item) {
    if (!SampleRules::AddItemToCustomer(customer_, itemIndex_, item)) return;
    // Rebuilds the rows but not item_l_, so the order holds and the selected row still means the
    // same sample.
    UpdateItemList();
    selectItemName_ = item.name_;
    explain2_ = item.explain2_;
    // Saved before UpdateTimeZones overwrites chances_, so that the gauge gets both old and new
    // values. The rate and level figures aren't refreshed, so Page2 keeps showing the preview from
    // Page1.
    timeAppearPrevValue_ = chances_.byTimeZone;
    UpdateTimeZones();
    TurnTo(Page2);
    AppData::PlaySe(SoundDefine::GiveItem);
}

void SubFormCustomerItemListSub::TurnTo(TimeLineEventId page) {
    // shownPage_ is set before the jump, so a handler called during it already sees the new page.
    // Focus is taken from both lists, as one of them may now be hidden.
    GotoTimeLineFrame(shownPage_ = page);
    GetList(kSampleList).SetIsKeyFocus(false);
    GetList(kHolderList).SetIsKeyFocus(false);
    keyFocus_.ResetFocus();
}

bool SubFormCustomerItemListSub::OnSelectBack() {
    if (shownPage_ != Page3) return true;
    // Has to come first: the selection handler does nothing unless shownPage_ is Page1.
    TurnTo(Page1);
    OnChangeSelectScrollList(GetList(kSampleList).GetSelectId(), 0);  // the kind may have been switched
    return false;
}

bool SubFormCustomerItemListSub::OnClick(Key::ID keyId) {
    if (keyId == Key::SOFT1) SwitchKind();
    // Key 0 is the button of panel 49, which makes up Page2. It ends the form without passing the
    // key to the base class.
    if (keyId == Key::_0 && shownPage_ == Page2) {
        AppData::PlaySe(SoundDefine::CloseSubForm);
        Final();
        return false;
    }
    return SubFormCustomerItemList::OnClick(keyId);
}

// --- Figures -----------------------------------------------------------------------------------------------

void SubFormCustomerItemListSub::OnDrawInUseCustomer(const OnDrawData& d) {
    // Holders are placed from right to left, 20 apart: three of them stand at 30, 10 and -10. Hook
    // 40 is 43 wide and clips what sticks out.
    int x = d.x_ + 30;
    for (const int id : rows_[d.id_].holderIds_) {
        DrawCustomerFigure(d.g_, x, d.y_ + 25, id, Res::RESBODY_SEB::WALK_D_U, frame_);
        x -= 20;
    }
}

void SubFormCustomerItemListSub::OnDrawItemEquippedCustomer(const OnDrawData& d) {
    DrawCustomerFigure(d.g_, d.x_, d.y_, holders_[d.id_].customerId_, Res::RESBODY_SEB::STAND_D_U, frame_);
}

void SubFormCustomerItemListSub::OnDrawCustomer(const OnDrawData& d) {
    DrawCustomerFigure(d.g_, d.x_, d.y_, customer_.id_, Res::RESBODY_SEB::HAPPY_D, frame_);
}

// The gauge belongs to panel 49, and Give stores the previous values before it turns to that page,
// so both sets are filled by then.
void SubFormCustomerItemListSub::OnDrawAppearGauge(const OnDrawData& d) {
    DrawAppearGauge(d.g_, d.x_, d.y_, d.width_, d.height_, chances_.byTimeZone, &timeAppearPrevValue_,
                    frame_);
}

}  // namespace game
