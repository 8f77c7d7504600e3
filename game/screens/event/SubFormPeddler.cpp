/*
 * Runs the peddler's shop: lists his offer, switches between money and points, and sells after a
 * question. item_l_ holds the goods and rows_ their display form, in the same order, so that one
 * list index fits both. Choosing a row opens a dialog, whose answer leads to BuyItem; that sells,
 * asks the screen to end and opens a notice on top. Whenever the offer or the payment mode
 * changes, UpdateItemData has to run again, since prices and colours are stored in the rows.
 */
#include "game/screens/event/SubFormPeddler.h"

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/shell/Screens.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "resid/thumbnail.h"

namespace game::layout::peddler {

using S = SubFormPeddler;
using R = S::Row;
constexpr Color kPayable{40, 40, 40}, kEdge{210, 224, 226};
// Four rows of 35 make 140, which just fits the panel of 142 behind the list.
constexpr ListStyle kGoods{.rows = 4,
                           .cellW = 216,
                           .cellH = 35,
                           .items = Rows<&S::rows_>,
                           .wrapAll = true,
                           .drawEffect = false,
                           .frame = kEdge,
                           .cell = kWhite,
                           .selected = {201, 244, 180},
                           .cellLine = kEdge,
                           .bar = kGreenBar};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 217}, Kit::WINDOW_BASE, u"移動販売店").OwnSize(),
    Panel(68, {3, CT, -3, 42, 220, 142}, Win::NINE_SLICE_02),
    List(6, {3, CM, -3, 5}, kGoods).If(Var<&S::HasItems>),
      Panel(15, {6, LT, 2, 3, 34, 31}, Win::NINE_SLICE_02),
        Group(63, {15, CM, 1, -1, 33, 27}).Clip(),
          Sprite(62, {63, CM, 0, 1, 30, 21}, Res::RESTHUMBNAIL_SEB::SMALL).Frame(Var<&R::itemImgId_>).If(Var<&R::showIconImg_>),
          Sprite(65, {63, CM, 0, 0, 28, 28}, IconSeb::ICON_PEDDLER).Frame(Var<&R::itemSebFrame_>).If(!Var<&R::showIconImg_>),
      TextBox(18, {6, LM, 39, -7, 82, 15}, u"<0>", {12, kBlack, LM}).Args(Var<&R::itemName_>),
      TextBox(28, {6, LM, 40, 8, 57, 12}, u"所持 <0>", {10, {128, 128, 128}, LM}).Args(Var<&R::procession_>),
      Sprite(31, {6, LT, 1, 1, 24, 12}, GameSeb::NEWMARK00).Every(1).If(Var<&R::showNewMark_>),
      TextBox(21, {6, LM, 120, 0, 93, 20}, u"<0>", {11, kBlack, RM}).Args(Var<&R::price_>).Tint(Var<&R::priceColor_>).Outline({216, 216, 216}),
    Image(8, {3, LT, 8, 28, 222, 14}, Com::FRAME01),
      TextBox(9, {8, CT, 0, 1, 159, 12}, u"いらっしゃいませ", {12, kWhite}),
    Panel(55, {3, LT, 7, 185, 224, 28}, Win::NINE_SLICE_00),
      TextBox(59, {55, CM, 1, 0, 208, 23}, u"何にいたしますだでか？", {10}).If(Var<&S::HasItems>),
      Image(66, {55, LT, 200, 0, 40, 30}, Com::CL_GYOUSYOU).Part({.h = 30}).Flip(),
      Label(67, {55, CM}, u"またお会いしましょう").If(!Var<&S::HasItems>),
    TextBox(64, {3, CM, 2, 1, 200, 19}, u"販売できるものがありません").If(!Var<&S::HasItems>),
};
// clang-format on
constexpr Layout kLayout =
    For<S>({.name = u"SubFormPeddler", .elements = kElements, .left = SoftLabel::KIRIKAE});

}  // namespace game::layout::peddler

namespace game {

SubFormPeddler::SubFormPeddler() : SubFormEx(layout::peddler::kLayout) {}

// The rows come before HasItems, which looks at them, and before the base Init, so that it starts
// with a filled list. Without goods there is nothing to switch, so the left soft label goes.
bool SubFormPeddlerSub::Init() {
    item_l_ = PeddlerManager::GetOffer();
    UpdateItemData();
    if (!HasItems()) defaultSoftId1_ = SoftLabel::NONE;
    return SubFormPeddler::Init();
}

void SubFormPeddlerSub::UpdateItemData() {
    rows_.clear();
    for (const PeddlerItem& item : item_l_)
        rows_.push_back(MakeRow(item));
}

SubFormPeddler::Row SubFormPeddlerSub::MakeRow(const PeddlerItem& item) const {
    const PlayerData& player = PlayerData::GetInstance();
    const std::int64_t price = item.CalcPrice(paymentMode_);
    Row row;
    row.price_ = paymentMode_ == PaymentMode::Money ? YEN(price) : Concat(u"<pic=kPoint>", Comma(price));
    // Red is only a hint: the row can still be chosen, and the answer to the dialog checks the
    // payment again.
    row.priceColor_ = item.CanPay(paymentMode_) ? layout::peddler::kPayable : layout::kRed;
    row.showNewMark_ = item.isNew_;
    row.showIconImg_ = item.type_ == PeddlerManager::TYPE::CHIPMODEL;
    // The type decides which table id_ points into. Chip models show a thumbnail and their stock,
    // other goods an icon and the count in peddlerItem_maxStock.
    if (row.showIconImg_) {
        const ChipModel& model = Data::chipModel[item.id_];
        row.itemImgId_ = model.thumbnail_;
        row.itemName_ = model.name_;
        row.procession_ = Comma(port::At(player.chipModel_stock, item.id_));
    } else {
        const PeddlerData& tool = Data::peddlerData[item.id_];
        row.itemSebFrame_ = tool.iconFrame_;
        row.itemName_ = tool.name_;
        row.procession_ = Comma(port::At(player.peddlerItem_maxStock, item.id_));
    }
    return row;
}

bool SubFormPeddlerSub::Update() {
    constexpr int kMusicAt = 10;
    if (frame_ == kMusicAt) AppData::PlayBgm(SoundDefine::BgmPeddler);
    return SubFormPeddler::Update();
}

bool SubFormPeddlerSub::OnTouch(Key::ID keyId) {
    // Returns false in every case, so no key handled here closes the shop. With an empty offer the
    // switch does nothing, in line with the hidden label.
    if (keyId != Key::SOFT1 || !HasItems()) return false;
    paymentMode_ = paymentMode_ == PaymentMode::Money ? PaymentMode::Point : PaymentMode::Money;
    AppData::PlaySe(SoundDefine::Switch);
    UpdateItemData();
    return false;
}

void SubFormPeddlerSub::OnCreateScrollList(ScrollList& /*list*/, int scrollListId) {
    Trace(u"OnCreateScrollList ", scrollListId);
}

void SubFormPeddlerSub::OnChangeSelectScrollList(int id) {
    Trace(id);
}

bool SubFormPeddlerSub::OnSelectedScrollList(int id) {
    // A choice counts only while the shop is the top screen, so none gets through behind the
    // dialog, and only if its index has a row.
    if (!IsTop() || !Lib::CheckLength(rows_, id)) return false;
    AppData::PlaySe(SoundDefine::ClickAndOpen);
    // The question uses the row's finished price text, so it already names the right currency. The
    // item is captured by value: the answer comes later and must not depend on an index into
    // item_l_, which BuyItem replaces.
    Push(SubFormDialogSub::MakeDialog(LT(u"<0>で<br>購入しますか？", rows_[id].price_)),
         [this, item = item_l_[id]](TfFormBase& answer) {
             if (answer.result_ != AppData::YES) return;
             if (item.CanPay(paymentMode_)) return BuyItem(item);
             AppData::Refuse(paymentMode_ == PaymentMode::Money ? EventData::NOT_ENOUGH_MONEY
                                                                : EventData::NOT_ENOUGH_POINT);
         });
    return false;
}

void SubFormPeddlerSub::BuyItem(const PeddlerItem& item) {
    // Sold first, so that the offer read again below reflects the purchase.
    PeddlerManager::GetInstance().Sell(item, paymentMode_);
    RequestEnd();
    keyFocus_.ResetFocus();
    // For a chip model the notice completes the handover, so giving it here as well would count it
    // twice.
    if (item.type_ == PeddlerManager::TYPE::CHIPMODEL)
        screens::OpenOnTop(screens::NewChipModel{item.id_, 1});  // which hands it over
    else
        screens::OpenOnTop(screens::CleanUp{item.id_});
    // The shop stays visible under the notice. The list is set up last because it takes its items
    // from the new rows.
    item_l_ = PeddlerManager::GetOffer();
    UpdateItemData();
    InitScrollList();
}

void SubFormPeddlerSub::OnFinish() {
    // Runs at the end of every visit, whether something was bought or not.
    ScriptEvent::ExecEvent(EventData::PEDDLER_03);
}

}  // namespace game
