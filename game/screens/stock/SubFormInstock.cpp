/*
 * Offers an emergency delivery for a shelf without stock, or the way to that shelf's settings.
 * Init works out the price once and keeps it in totalPurchasePrice_, so the amount shown is also
 * the one that Restock asks for. Both ways on go through ReplaceWith, which puts the next form in
 * place of this one.
 */
#include "game/screens/stock/SubFormInstock.h"

#include "game/screens/base/Screen.h"
#include "game/screens/stock/Quantities.h"
#include "game/screens/stock/SubFormInstockConfirm.h"
#include "game/shell/Screens.h"
#include "game/store/map/Purchasing.h"
#include "resid/sound.h"

namespace game::layout::instock {

using S = SubFormInstock;
// The panels and OnClick share these keys, which is what ties each button to its branch.
constexpr Key::ID kRestock = Key::_0, kDetails = Key::_1;

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 226, 170}, Kit::WINDOW_BASE, u"<0>").Args(Var<&S::shelfName_>),
    Panel(16, {3, CB, 0, -5, 201, 30}, Win::NINE_SLICE_00),
      Sprite(17, {16, LT, 182, 4, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(6),
      TextBox(11, {16, CM, 0, 0, 176, 17}, u"現在在庫が切れています"),
    Panel(4, {3, CT, 0, 81, 194, 46}, Win::NINE_SLICE_10).Button(kDetails, {20, 0, 20, 40}),
      TextBox(9, {4, LM, 48, 0, 128, 20}, u"棚の詳細を見る", {12, kBlack, LM}),
      Sprite(19, {4, LT, 9, 7, 30, 30}, IconSeb::BUILD_LARGE).Frame(2),
    Panel(6, {3, CT, 0, 29, 194, 46}, Win::NINE_SLICE_10).Button(kRestock, {20, 40, 20, 0}),
      TextBox(7, {6, RT, -14, 25, 80, 12}, u"<0>", {12, kBlack, RT}).Args(Var<&S::purchasePrice_>),
      TextBox(13, {6, LT, 47, 9, 134, 12}, u"商品を緊急入荷する", {12, kBlack, LT}),
      TextBox(15, {6, LT, 49, 25, 44, 12}, u"x<0>", {12, kBlack, LT}).Args(Var<&S::purchaseNum_>),
      Sprite(18, {6, LT, 9, 9, 32, 32}, IconSeb::ICO32X32_A).Frame(3),
        Label(22, {18, LT, 5, 23}, u"割増", {10, kWhite, LT}).Outline(kBlack),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormInstock", .elements = kElements});

}  // namespace game::layout::instock

namespace game {

SubFormInstock::SubFormInstock() : SubFormEx(layout::instock::kLayout) {}

bool SubFormInstockSub::Init() {
    if (building_) {
        shelfName_ = quantities::NameOf(*building_);
        purchaseNum_ = quantities::CountText(EmergencyPurchase::kUnits);
        totalPurchasePrice_ = EmergencyPurchase::GetPrice(*building_);
        purchasePrice_ = YEN(totalPurchasePrice_);
    } else {
        RequestEnd();
    }
    return SubFormInstock::Init();
}

bool SubFormInstockSub::OnClick(Key::ID keyId) {
    // Both branches below use building_, which is null when Init has asked for the end.
    if (IsFinished()) return false;
    if (keyId == layout::instock::kRestock) {
        Restock();
    } else if (keyId == layout::instock::kDetails) {
        AppData::PlaySe(SoundDefine::ClickButton);
        // The next form is built as an argument, so it exists before ReplaceWith pops this one.
        ReplaceWith(
            screens::Create(screens::ChipProductSetting{building_->GetMapChip(), building_->equipmentId_}));
    }
    SubFormInstock::OnClick(keyId);
    return false;
}

void SubFormInstockSub::Restock() {
    // Tested before the money, so a shelf that has the flag never gets as far as the payment. The
    // dialog opens on top and this window stays.
    if (building_->flag_.Has(Building::FLAG_MONTHLY_EMERGENCY_PURCHASE)) {
        AppData::PlaySe(SoundDefine::Warn);
        Push(SubFormDialogOKSub::MakeOKDialog(u"入荷できません"));
    } else if (AppData::DemandMoney(totalPurchasePrice_)) {
        EmergencyPurchase::Buy(*building_);
        AppData::PlaySe(R::Sound::SE_MONEY_SHUKKIN);
        // The same kUnits as in the offer, so the two windows agree on the number. If DemandMoney
        // returns false, nothing is bought and the offer stays open.
        ReplaceWith(Make<SubFormInstockConfirmSub>(EmergencyPurchase::kUnits));
    }
}

// Pop has to come first, or it would meet the new form on top instead of this one. A null next
// just closes the window.
void SubFormInstockSub::ReplaceWith(const Ref<FormBase>& next) {
    Pop(false);
    if (next) Push(next);
}

}  // namespace game
