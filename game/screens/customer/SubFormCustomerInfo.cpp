/*
 * Shows the customers who have visited, one page per opened area, and lets the player sort them,
 * hand out samples and open a customer's card or dreams. A page change rebuilds customer_l, sorts
 * it, derives rows_ from it and then sets up the scroll list. customer_l and rows_ run in the same
 * order, so a row number indexes both and is also what the child forms receive and return. The
 * layout reads rows_ and the flags directly, so a change to a customer's slots shows once
 * UpdateCustomerList has run.
 */
#include "game/screens/customer/SubFormCustomerInfo.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/customer/SubFormCustomerCard.h"
#include "game/screens/customer/SubFormCustomerDreamList.h"
#include "game/screens/customer/SubFormCustomerItemList.h"
#include "game/screens/dream/Figure.h"
#include "game/state/Helpers.h"
#include "game/store/business/MenuState.h"
#include "game/store/business/MiniGameRules.h"
#include "game/store/business/SampleRules.h"

namespace game::layout::customer_info {

using S = SubFormCustomerInfo;
using R = S::Row;
constexpr Edges kReach{10, 0, 10, 20};
constexpr Color kGrey{182, 182, 182};
// The cell size of 208 by 35 is repeated in elements 7 and 22, so the three have to change
// together. Five rows take 5 * 35 = 175 of the 184 that panel 6 is high.
constexpr ListStyle kCustomers{.rows = 5,
                               .cellW = 208,
                               .cellH = 35,
                               .items = Rows<&S::rows_>,
                               .firstRow = 0,
                               .frame = kGrey,
                               .back = kWhite,
                               .cellLine = kGrey,
                               .barGap = 5};

// clang-format off
constexpr auto kElements = Join(
  Window(3, {2, LT, 0, 0, 236, 236}, Win::WINDOW_NINE_SLICE_01).Cancel(),
    Arrows(3, 72, 14),
    Panel(6, {3, CT, 0, 27, 214, 184}, Win::NINE_SLICE_00),
      List(S::kList, {6, CM}, kCustomers).If(Var<&S::HasCustomers>),
        Group(7, {5, LT, 0, 0, 208, 35}).Clip(),
          Sprite(4, {7, LT, 100, -1}, EvSeb::ROOM_00).Frame(Var<&R::roomsebFrame_>),
          Image(30, {7, LT, 2, -1, 208, 38}, Win::CUSTOMER_ROW),
          Hook(13, {7, LT, 24, 36}, Call<&S::OnDrawCustomer>),
          Sprite(21, {7, LT, 163, 4, 15, 15}, IconSeb::JOB_ICON).Frame(11).If(Var<&R::showstar_>),
          Sprite(17, {7, LT, 191, 21}, IconSeb::ICON_HEART_FRAME).Frame(Var<&R::heartFrameNum_>),
        Repeat<4>([]<int I>() {
          return Sprite(25 + I, {5, LT, 51 + 21 * I, 8, 28, 18}, ProductSeb::MEDIUM)
              .Frame(Var<&R::itemImgId_, I>).If(Var<&R::showItem_, I>);
        }),
        Repeat<4>([]<int I>() {  // over the next picture, which reaches into this one
          return Image(50 + I, {5, LT, 55 + 21 * I, 8, 24, 15}, Product::SMALL_UP).If(Var<&R::isItemMaxLv_, I>);
        }),
        Box(22, {5, LT, 0, 0, 208, 35}, kNone).Lines(Color(144, 144, 144), Color(206, 206, 206)),
          Box(24, {22, CM, 0, 0, 204, 31}, kNone).Lines(kWhite),
        TextBox(10, {5, LT, 132, 21, 74, 12}, u"<0>", {8, kBlack, RM}).Args(Var<&R::customerName_>),
        Sprite(32, {5, LT, 1, 1, 24, 12}, GameSeb::NEWMARK00).Every(1).If(Var<&R::showNewMark_>),
        Image(34, {5, LT, 36, 2, 16, 20}, Icon::ICON_MINI_SMALL).If(Var<&R::showMinigame_>),
      TextBox(15, {6, CM, 0, 0, 200, 28}, u"お店を充実させていきましょう").If(!Var<&S::HasCustomers>),
    TextBox(31, {3, CT, 0, 10, 160, 12}, u"<0>").Args(Var<&S::areaName_>),
    Panel(35, {3, LB, 20, -3, 80, 20}, Win::NINE_SLICE_08).Button(Key::USER2, kReach).If(Var<&S::showItemButton_>),
      Sprite(38, {35, LM, 4, 0, 16, 16}, WinSeb::LEARNING_SMALL),
      TextBox(36, {35, RM, -3, 0, 57, 11}, u"おまかせ配布", {9}),
    Panel(41, {3, RB, -16, -3, 90, 20}, Win::NINE_SLICE_08).Button(Key::USER1, kReach).If(Var<&S::showDreamButton_>),
      Sprite(46, {41, LM, 4, 0, 15, 15}, IconSeb::JOB_ICON).Frame(11),
      TextBox(48, {41, RM, -3, 0, 67, 12}, u"夢：あと<0>人", {10}).Args(Var<&S::unfinishDreamNum_>),
  Label(11, {2, LB, 3, -17}, u"ｿｰﾄ: <0>", {10, kWhite, LB}).Outline(kBlack).Lying(3, -50).OnTop().Args(Var<&S::sortText_>)
);
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormCustomerInfo",
                                   .elements = kElements,
                                   .left = SoftLabel::SORT,
                                   .pageLeft = Key::_8,
                                   .pageRight = Key::_9,
                                   .hidesWhenCovered = true});

}  // namespace game::layout::customer_info

namespace game {
namespace {

int CurrentAreaId() {
    return port::At(PlayerData::GetInstance().map_owed_areaId_, S::CurrentMapId());
}

// The braces fill Row by position, so this list has to keep the order of the members in the
// header. The three arrays start at false and 0 and are filled in the loop.
SubFormCustomerInfo::Row MakeCustomerRow(const CustomerData& customer) {
    SubFormCustomerInfo::Row row{customer.id_,
                                 customer.nickName_,
                                 GetRoomFrame(customer),
                                 customer.GetConditionCompletedNum(),
                                 customer.isFinishDreamEvent(),
                                 customer.isNew(),
                                 MiniGameRules::CanPlay(customer)};
    // Slots beyond the number of dream products bought stay hidden. Row's arrays hold four
    // entries, so that number must not go above 4.
    for (int slot = 0; slot < customer.GetDreamProductBoughtNum(); ++slot) {
        const SamplePicture picture(SampleRules::GetItemInSlot(customer, slot));
        row.showItem_[slot] = true;
        row.itemImgId_[slot] = picture.img;
        row.isItemMaxLv_[slot] = picture.frame == 1;
    }
    return row;
}

}  // namespace

SubFormCustomerInfo::SubFormCustomerInfo() : SubFormEx(layout::customer_info::kLayout) {}

// Opens on the page of the current area; if that area isn't among the pages, pageNum_ keeps its
// initial value. Without an area maxPage_ is 0, and later methods test area_l.empty() before they
// index it.
SubFormCustomerInfoSub::SubFormCustomerInfoSub(int sortType) {
    PlayerData& player = PlayerData::GetInstance();
    area_l = RecordsOf(Data::areaData, [&](const AreaData& area) -> bool {
        return player.area_find.at(area.id_) && area.isOpenHereBefore();
    });
    maxPage_ = static_cast<int>(area_l.size());
    for (int page = 0; page < maxPage_; ++page) {
        if (area_l[page]->id_ == CurrentAreaId()) pageNum_ = page;
    }
    // The player's sort is backed up only when another was passed in. OnFinish reads -1 in the
    // backup as nothing to restore.
    if (sortType != -1) sortTypeBackup_ = std::exchange(player.sort_customerList, sortType);
}

// DeleteNew covers the page still showing, as OnChangedPage did for the pages left before. The
// prior ids are static and would otherwise carry over to the next form that lists samples.
void SubFormCustomerInfoSub::OnFinish() {
    DeleteNew();
    SubFormCustomerItemListSub::ClearPriorItemIds();
    if (sortTypeBackup_ != -1) PlayerData::GetInstance().sort_customerList = sortTypeBackup_;
}

bool SubFormCustomerInfoSub::Update() {
    showDreamButton_ = GetList(kList).GetSelectId() >= 0;
    return SubFormCustomerInfo::Update();
}

// Runs when a card or a dream list closes. A result of -1, or the row already selected, leaves the
// selection alone, but the rows are rebuilt in either case to show what changed meanwhile.
void SubFormCustomerInfoSub::FollowChild(int row) {
    if (ScrollList& list = GetList(kList); row != -1 && row != list.GetSelectId()) {
        Trace(u"Change index from ", list.GetSelectId(), u" to ", row);
        list.GotoScrollStart();
        list.SetSelectId(row);
        keyFocus_.ResetFocus();
        list.SetKeyFocusId(row);
    }
    UpdateCustomerList();
}

// --- The page ----------------------------------------------------------------------------------------------

void SubFormCustomerInfoSub::OnChangedPage(int /*pageNum*/) {
    // Has to run before CrateCustomerList replaces customer_l, or the customers of the page being
    // left would keep their new mark. Sort fills rows_ through UpdateCustomerList, so the scroll
    // list is set up last, on the finished rows.
    DeleteNew();
    AppData::PlaySe(SoundDefine::ChangePage);
    areaName_ = GetAreaName();
    CrateCustomerList();
    Sort();
    InitScrollList();
}

Text SubFormCustomerInfoSub::GetAreaName() const {
    if (area_l.empty()) return u"";
    const AreaData& area = *area_l[pageNum_];
    const Text name = LT(area.name_);
    return Concat(area.id_ == CurrentAreaId() ? LT(u"現在 <0>", name) : name,
                  maxPage_ > 1 ? Concat(u" ", pageNum_ + 1, u"/", maxPage_) : Text(u""));
}

/// Regulars, and those without a home, are on every page.
void SubFormCustomerInfoSub::CrateCustomerList() {
    // With -1 the test on c.area_ lets through just the customers without a home and the regulars.
    const int areaId = area_l.empty() ? -1 : area_l[pageNum_]->id_;
    customer_l = RecordsOf(Data::customerData, [&](const CustomerData& c) {
        return MenuState::HasVisited(c) && (c.area_ == -1 || c.area_ == areaId || c.IsRegular());
    });
}

// Keys sort in ascending order, so what should come first is negated: !IsRegular() is false for
// regulars, and false sorts before true.
void SubFormCustomerInfoSub::Sort() {
    static constexpr std::array<Text, SortNum> kNames{u"ID", u"常連", u"提供"};
    // A stored value outside the enum is brought into range, as it indexes kNames below.
    const int sort = std::clamp(PlayerData::GetInstance().sort_customerList, 0, SortNum - 1);
    const auto by = [this](auto key) { std::ranges::stable_sort(customer_l, {}, key); };
    if (sort == SortByRegular) {
        by([](const CustomerData* c) { return std::pair(!c->IsRegular(), std::u16string_view(c->name_)); });
    } else if (sort == SortByOffer) {
        by([](const CustomerData* c) {
            // Two vacant slots and one product bought give (-2, -1, id), which stands before one
            // vacant and three bought, (-1, -3, id). The id settles ties.
            return std::tuple(-c->GetVacantItemSlotNum(), -c->GetDreamProductBoughtNum(), c->id_);
        });
    } else {
        by([](const CustomerData* c) { return c->id_; });
    }
    sortText_ = kNames[sort];
    UpdateCustomerList();
}

void SubFormCustomerInfoSub::UpdateCustomerList() {
    rows_.clear();
    unfinishDreamNum_ = 0;
    bool hasRoom = false;
    for (const CustomerData* customer : customer_l) {
        rows_.push_back(MakeCustomerRow(*customer));
        unfinishDreamNum_ += !customer->isFinishDreamEvent();
        hasRoom = hasRoom || customer->GetVacantItemSlotNum() > 0;
    }
    showItemButton_ = hasRoom && !SampleRules::GetAvailableItemList().empty();
}

// Before the first page is built customer_l is empty and the loop does nothing.
void SubFormCustomerInfoSub::DeleteNew() {
    for (CustomerData* customer : customer_l)
        customer->SetFlag2(CustomerData::FLAG2_NEW, false);
}

void SubFormCustomerInfoSub::OnDrawCustomer(const OnDrawData& d) {
    DrawCustomerFigure(d.g_, d.x_, d.y_, rows_[d.id_].customerId_, Res::RESBODY_SEB::STAND_D_U, frame_);
}

// --- Input -------------------------------------------------------------------------------------------------

bool SubFormCustomerInfoSub::OnClick(Key::ID keyId) {
    if (!IsTop()) return false;
    const int row = GetList(kList).GetSelectId();
    if (keyId == Key::USER2 && showItemButton_) {
        AppData::PlaySe(SoundDefine::ClickButton);
        Push(SubFormDialogSub::MakeDialog(u"手持ちの試供品を<br>この地域のお客さんに<br>配っておきます。"),
             [this](TfFormBase& answer) {
                 if (answer.result_ != AppData::Yes) return;
                 // Hands out to customer_l, so regulars and homeless customers listed on this page
                 // are served too, whatever their area.
                 SampleRules::DeliverItems(customer_l);
                 UpdateCustomerList();
             });
    } else if (keyId == Key::USER1 && row >= 0) {
        AppData::PlaySe(SoundDefine::ClickButton);
        Push(Make<SubFormCustomerDreamListSub>(row, customer_l),
             [this](TfFormBase& child) { FollowChild(child.result_); });
    } else if (keyId == Key::SOFT1) {
        AppData::PlaySe(SoundDefine::Switch);
        int& sort = PlayerData::GetInstance().sort_customerList;
        // Steps 0, 1, 2 and back to 0; a stored 7 counts as 2 and so gives 0. This writes the
        // player's own setting, which outlasts the screen unless the constructor made a backup.
        sort = (std::clamp(sort, 0, SortNum - 1) + 1) % SortNum;
        Sort();
    }
    return SubFormCustomerInfo::OnClick(keyId);
}

bool SubFormCustomerInfoSub::OnSelectedScrollList(int id) {
    if (!IsTop()) return false;
    AppData::PlaySe(SoundDefine::ClickAndOpen);
    Push(Make<SubFormCustomerCardSub>(id, customer_l),
         [this](TfFormBase& child) { FollowChild(child.result_); });
    return false;
}

}  // namespace game
