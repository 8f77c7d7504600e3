/*
 * Carries out a purchase as a state machine held in phase_. A single purchase starts in the first
 * Update and closes the screen when it is over, while the window goes back to Choosing after each
 * one. TryToBuy only starts the popup; the trade itself happens in BuyItem once the popup has run
 * its time, or in OnFinish if the screen closes earlier. Until then the item and buyNum_ must stay
 * as they are, so paging and the count keys are blocked.
 */
#include "game/screens/reward/SubFormMarzelItemConfirm.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/boot/SubFormStatusBar.h"
#include "game/screens/reward/SubFormMarzelItem.h"
#include "game/shell/Util.h"
#include "game/store/business/ItemShop.h"

namespace game::layout::marzel_confirm {

using S = SubFormMarzelItemConfirm;
// Besides naming layout elements, these are the two places of the focus: TryToBuy moves it to the
// popup and BuyItem brings it back to the button.
constexpr int kBuyButton = 90, kPopup = 49;
// These keys join the buttons in the table to OnClick, which obeys kHurry only while the popup
// shows and the other three only while it doesn't.
constexpr Key::ID kMore = Key::_0, kFewer = Key::_1, kBuy = Key::USER1, kHurry = Key::USER2;
constexpr Edges kArrowMargins{40, 10, 40, 10};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 234, 180}, Win::WINDOW_NINE_SLICE_00, u"まとめて購入").If(Var<&S::showMain_>),
    Arrows(3, 82, 13, {40, 40, 40, 10}),
    Panel(33, {3, LT, 8, 29, 219, 119}, Win::NINE_SLICE_00),
      Panel(79, {33, LT, 102, 27, 82, 29}, Win::NINE_SLICE_09),
        TextBox(57, {79, LM, 4, 1, 74, 13}, u"<0>", {13, kHeadline, CT}).Args(Var<&S::getNumText_>),
      TextBox(20, {33, CT, 33, 5, 84, 18}, u"購入数", {12, kSky}),
      Panel(35, {33, CT, 0, 91, 206, 26}, Win::NINE_SLICE_03),
        TextBox(17, {35, LM, 64, 0, 38, 15}, u"費用", {12, {244, 244, 244}, LM}).Outline(kDark),
        TextBox(18, {35, LM, 109, 0, 53, 18}, u"<0>", {12, kWhite, RM}).Outline(kDark).Args(Var<&S::totalPrizeText_>).Tint(Var<&S::totalPrizeColor_>),
        Sprite(69, {35, LT, 47, 5, 14, 14}, IconSeb::ICON_PITOGRAPH).Frame(Var<&S::prizeSebFrame_>),
      Panel(5, {33, LT, 7, 2, 63, 58}, Win::NINE_SLICE_02B),
        TextBox(16, {5, LT, 1, 47, 61, 11}, u"<0>", {9, kDark}).Args(Var<&S::itemName_>),
        Sprite(63, {5, CM, 0, -2, 28, 28}, IconSeb::ITEM_LARGE).Frame(Var<&S::itemSebFrame_>),
        TextBox(41, {5, CT, 0, 1, 71, 12}, u"所持 <0>", {9, kWhite}).Outline(kBlack).Fill(kTeal).Args(Var<&S::processNumText_>),
      TextBox(66, {33, LM, 10, 16, 200, 27}, u"<0>", {10}).Space(2).Args(Var<&S::explain_>),
      Box(73, {33, CT, 0, 61, 210, 1}, {212, 215, 229}),
      Sprite(77, {33, LT, 209, 42, 14, 27}, ComSeb::ARW_BASE_R).Every(1).Button(kMore, kArrowMargins, Key::KEYENTER).If(Var<&S::canBuy_>),
      Sprite(76, {33, LT, 90, 43, 14, 27}, ComSeb::ARW_BASE_L).Every(1).Button(kFewer, kArrowMargins, Key::KEYENTER).If(Var<&S::canBuy_>),
    Panel(kBuyButton, {3, CB, 4, -3, 118, 28}, Win::NINE_SLICE_08).Button(kBuy, {30, 30, 30, 30}).If(Var<&S::showButton_>),
      TextBox(12, {kBuyButton, CM, 0, 0, 75, 12}, u"購入", {12, {62, 62, 62}}),
    Panel(92, {3, CB, 0, -4, 206, 24}, Win::NINE_SLICE_03).If(!Var<&S::canBuy_>),
      TextBox(91, {92, CB, 0, 0, 214, 23}, u"これ以上、購入できません", {12, {165, 165, 165}}),
  Panel(kPopup, {2, CM, 0, 0, 182, 86}, Win::NINE_SLICE_20).If(Var<&S::ShowsPopup>).Button(kHurry, {60, 60, 60, 60})
      .Y(Var<&S::popupPosY_>).Mode(Fade).Alpha(Var<&S::popupAlpha_>),
    Box(83, {kPopup, CT, 0, 26, 140, 1}, {222, 222, 222}).AlphaOf(kPopup),
    TextBox(53, {kPopup, CT, 19, 50, 105, 15}, u"<0>", {10, kDark}).Args(Var<&S::popupProcess_>).AlphaOf(kPopup),
    Label(54, {kPopup, CT, -1, 19}, u"購入完了", {12, kHeadline}).AlphaOf(kPopup),
    Sprite(64, {kPopup, CM, -22, -2, 14, 14}, IconSeb::ITEM_ICON).Frame(Var<&S::itemSebFrame_>).AlphaOf(kPopup),
    Group(84, {kPopup, LT, 17, 28, 40, 40}).Clip(),
      Image(50, {84, LT, -2, 11, 40, 40}, Com::CL_MARZEL).Mode(Fade).AlphaOf(kPopup),
        Balloon(52, {50, LT, 22, 14}, u"まいど").Font(Var<&S::bubbleFontSize_>).AlphaOf(kPopup),
    TextBox(85, {kPopup, LT, 80, 35, 70, 12}, u"<0>", {12, kBlack, LM}).Args(Var<&S::itemName_>).AlphaOf(kPopup),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormMarzelItemConfirm",
                                   .elements = kElements,
                                   .right = SoftLabel::NONE,
                                   .pageLeft = Key::_8,
                                   .pageRight = Key::_9,
                                   .firstFocus = kBuyButton});

// The popup, in updates: it rises, then counts, and rests until its end.
constexpr int MOVEUP = 15, COUNTER = 30, END = 45, kHurriedTo = END - 5, kRise = 50;

}  // namespace game::layout::marzel_confirm

namespace game {
namespace {

namespace purchase = layout::marzel_confirm;

// Money is written as a yen amount, anything else as a number of pieces. Callers decide by item
// type for what is gained and by price type for what is paid.
Text AmountText(std::int64_t amount, bool isMoney) {
    return isMoney ? SubFormEx::YEN(amount) : SubFormEx::LT(u"<0>個", SubFormEx::YEN(u"", amount));
}

}  // namespace

SubFormMarzelItemConfirm::SubFormMarzelItemConfirm() : SubFormEx(purchase::kLayout) {}

SubFormMarzelItemConfirmSub::SubFormMarzelItemConfirmSub(std::vector<ItemData*> item_l, int index)
    : item_l_(std::move(item_l)), itemIndex_(index) {
    // The page and the item index must start out equal, since UpdatePage later copies one into the
    // other.
    pageNum_ = index;
    showMain_ = PlayerData::GetInstance().marzelBuyMode != 0;
    phase_ = showMain_ ? Phase::Choosing : Phase::Single;
    // The size is read from the member, as the parameter has been moved from. A single purchase
    // has one page, so there is nothing to turn to.
    maxPage_ = showMain_ ? static_cast<int>(item_l_.size()) : 1;
    if (Korea()) bubbleFontSize_ = 6;
    InitItem();
}

// Loads all that is shown of the current item. It runs at construction, after a page turn and
// after a purchase, so it must work from itemIndex_ and buyNum_ alone.
void SubFormMarzelItemConfirmSub::InitItem() {
    const ItemData& item = Item();
    itemName_ = item.name_;
    itemSebFrame_ = item.iconFrame_;
    explain_ = item.GetItemExplainForProduct();
    prizeSebFrame_ = item.store_price_type_;
    // Forces ShowHeld to write its text even if the new item is held in the same number as the
    // last one, because the unit may differ.
    held_ = -1;
    ShowHeld();
    canBuy_ = ItemShop::GetMaxCount(item) > 0;
    // The count is kept from item to item within the new limit, but 0 is raised to 1 first. A
    // count of 5 becomes 3 where at most 3 can be bought, 0 where none can, and 1 again on the
    // next item that can be bought.
    SetCount(std::max(buyNum_, 1));
}

/// Income goes on being counted up meanwhile.
void SubFormMarzelItemConfirmSub::ShowHeld() {
    const std::int64_t held = ItemShop::GetHeld(Item());
    // Runs in each update, so the text is only rebuilt when the number has changed.
    if (held == held_) return;
    held_ = held;
    processNumText_ = AmountText(held, Item().itemType_ == ItemData::ITEMTYPE::MONEY);
}

// Sets the count and everything that depends on it, so buyNum_ must not be changed elsewhere.
// GetMaxCount must not be negative, or std::clamp has no valid range.
void SubFormMarzelItemConfirmSub::SetCount(int count) {
    const ItemData& item = Item();
    buyNum_ = std::clamp(count, 0, ItemShop::GetMaxCount(item));
    // Going down from 1 gives 0, which is allowed and merely hides the buy button.
    showButton_ = buyNum_ > 0;
    // The number shown is what GetGain returns for the count, not the count itself.
    getNumText_ = AmountText(ItemShop::GetGain(item, buyNum_), item.itemType_ == ItemData::ITEMTYPE::MONEY);
    totalPrizeText_ =
        AmountText(ItemShop::GetCost(item, buyNum_), item.store_price_type_ == ItemData::PRICE_TYPE_MONEY);
    totalPrizeColor_ = ItemShop::CanPay(item, buyNum_) ? layout::kWhite : SubFormMarzelItem::kTooDear;
}

bool SubFormMarzelItemConfirmSub::Update() {
    if (IsFinished()) return true;
    // Happens once: TryToBuy leaves this phase for Rising, or for Over if the purchase is refused.
    if (phase_ == Phase::Single) {
        TryToBuy();
    } else if (ShowsPopup()) {
        UpdatePopup();
    }
    // Tested after the steps above, so that a refused or finished single purchase closes in the
    // same update.
    if (phase_ == Phase::Over) return Pop(false), true;
    ShowHeld();
    // The back label goes while the popup shows, in step with OnSelectBack, which refuses to go
    // back then.
    defaultSoftId2_ = ShowsPopup() ? SoftLabel::NONE : SoftLabel::MODORU;
    return SubFormMarzelItemConfirm::Update();
}

bool SubFormMarzelItemConfirmSub::OnClick(Key::ID keyId) {
    if (ShowsPopup()) {
        // Jumps to frame 40 of the current phase, but never backwards. While the popup rises, this
        // ends the rise at the next update and counting starts from 0. While it counts, say at
        // frame 12, the full gain appears at once and the purchase follows six updates later, when
        // the frame reaches 46.
        if (keyId == purchase::kHurry) popupFrame_ = std::max(popupFrame_, purchase::kHurriedTo);
    } else if (keyId == purchase::kMore || keyId == purchase::kFewer) {
        const int before = buyNum_;
        // The sum stops at the limits of int, and SetCount then brings it into the item's range.
        SetCount(port::SaturatingAdd(buyNum_, keyId == purchase::kMore ? 1 : -1));
        // At either end of the range the count stays the same and the key is silent.
        if (buyNum_ != before) AppData::PlaySe(SoundDefine::Plus);
    } else if (keyId == purchase::kBuy && buyNum_ > 0) {
        TryToBuy();
    }
    SubFormMarzelItemConfirm::OnClick(keyId);
    return false;
}

void SubFormMarzelItemConfirmSub::OnFinish() {
    // BuyItem has not run yet if the popup still shows. After it has run, EndPurchase has left the
    // popup's phases, so nothing is bought twice.
    if (ShowsPopup()) ItemShop::Buy(Item(), buyNum_);  // the player has been told so
    result_ = itemIndex_;
}

void SubFormMarzelItemConfirmSub::UpdatePage() {
    if (ShowsPopup()) {
        // The page number is put back, because Item() must go on naming the item that the popup is
        // about.
        pageNum_ = itemIndex_;
        return;
    }
    AppData::PlaySe(SoundDefine::ChangePage);
    itemIndex_ = pageNum_;
    InitItem();
}

void SubFormMarzelItemConfirmSub::TryToBuy() {
    // A refusal of -1 means that the purchase may go ahead.
    if (const int refusal = ItemShop::GetRefusal(Item(), buyNum_); refusal != -1) {
        // Returns a window to Choosing and sends a single purchase to Over, so that it isn't tried
        // again in the next update.
        EndPurchase();
        return AppData::Refuse(refusal);
    }
    AppData::PlaySe(SoundDefine::Pay);
    phase_ = Phase::Rising;
    popupFrame_ = popupAlpha_ = 0;
    popupPosY_ = purchase::kRise;
    // The line stays blank while the popup rises; UpdatePopup fills it once the counting begins.
    popupProcess_ = u" ";
    keyFocus_.ResetFocus(purchase::kPopup);
}

void SubFormMarzelItemConfirmSub::UpdatePopup() {
    ++popupFrame_;
    if (phase_ == Phase::Rising) {
        // Over 15 updates the popup fades in from 0 to 255 and its offset goes from 50 to 0.
        popupAlpha_ = Util::RateConvert(popupFrame_, 0, purchase::MOVEUP, 0, 255, true);
        popupPosY_ = Util::RateConvert(popupFrame_, 0, purchase::MOVEUP, purchase::kRise, 0, true);
        if (popupFrame_ < purchase::MOVEUP) return;
        phase_ = Phase::Counting;
        // Frames belong to their phase, so counting starts again from 0 at the next update.
        popupFrame_ = 0;
        return;
    }
    // All in 64 bits, as gains can be amounts of money and the conversion takes arguments of one
    // type.
    const std::int64_t gain = ItemShop::GetGain(Item(), buyNum_), now = popupFrame_;
    const std::int64_t counted =
        Util::RateConvert(now, std::int64_t{0}, std::int64_t{purchase::COUNTER}, std::int64_t{0}, gain, true);
    // The purchase has not been made yet, so GetHeld still gives the old number. With 20 held and
    // a gain of 10, frame 15 of 30 shows 25 and a green + 5. From frame 30 on it shows 30 alone.
    popupProcess_ = LT(u"所持: <0>", YEN(u"", ItemShop::GetHeld(Item()) + counted));
    if (counted < gain) popupProcess_ = Concat(popupProcess_, u"<co=14,209,69> + ", gain - counted, u"</co>");
    if (popupFrame_ > purchase::END) BuyItem();
}

void SubFormMarzelItemConfirmSub::BuyItem() {
    // Must come before InitItem, which reads the new held count and the new limit, and may lower
    // the count for the next purchase.
    ItemShop::Buy(Item(), buyNum_);
    SubFormStatusBarSub::RequestUpdate();
    InitItem();
    keyFocus_.ResetFocus(purchase::kBuyButton);
    EndPurchase();
}

// Ends both refused and completed purchases. Only a single purchase reaches Over, which Update
// turns into closing the screen.
void SubFormMarzelItemConfirmSub::EndPurchase() {
    phase_ = showMain_ ? Phase::Choosing : Phase::Over;
}

}  // namespace game
