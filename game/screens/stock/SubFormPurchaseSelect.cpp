/*
 * Chooses between automatic and manual restocking and sets how many units automatic restocking
 * adds to the day's sales. The mode is stored as soon as it is chosen, while the addition is
 * edited in autoAdditionNum_ and stored on choosing automatic or on going back. Choosing automatic
 * finishes the form; choosing manual opens the list of shelves over it.
 */
#include "game/screens/stock/SubFormPurchaseSelect.h"

#include "game/screens/base/Screen.h"
#include "game/screens/stock/Quantities.h"
#include "game/screens/stock/SubFormPurchaseList.h"
#include "game/store/map/Purchasing.h"

namespace game::layout::purchase_select {

using S = SubFormPurchaseSelect;
constexpr Key::ID kAuto = Key::_0, kManual = Key::_1, kLess = Key::_2, kMore = Key::_3;
// The mode is used as the index here, while CheckMark fills the array in the order automatic,
// manual, so the two modes have to be 0 and 1. The same flags darken the choice that isn't active.
constexpr Flag kIsAuto = Var<&S::checkmarkVisibles_, PurchaseMode::Auto>,
               kIsManual = Var<&S::checkmarkVisibles_, PurchaseMode::Manual>;
constexpr Pen kNote{10, {128, 128, 128}}, kMark{8, kWhite, CT};
constexpr Edges kAround{10, 10, 10, 10};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 220, 216}, Kit::WINDOW_BASE, u"仕入れ設定"),
    Panel(5, {3, CT, 0, 29, 204, 163}, Win::NINE_SLICE_02),
      Panel(4, {5, CB, 0, -6, 190, 47}, Win::NINE_SLICE_08).Button(kManual, {10, 0, 10, 20}).Opening(),
        Box(30, {4, CM, 0, 0, 184, 41}, kBlack).Alpha(64).If(!kIsManual),
        Label(12, {4, CM}, u"手動で設定する"),
        Image(15, {4, LM, 5, -14, 16, 16}, Icon::CHECK_01).If(kIsManual),
          TextBox(18, {15, CT, 0, 19, 16, 8}, u"現在", kMark).Outline(kBlack),
      Panel(7, {5, CT, 0, 5, 190, 101}, Win::NINE_SLICE_08).Button(kAuto, {10, 10, 10, 0}).Opening(),
        Panel(29, {7, CT, 0, 30, 176, 65}, Win::NINE_SLICE_00),
        Label(10, {7, CM, 0, 33}, u"入荷する", kNote),
        Sprite(25, {7, LT, 19, 46, 30, 30}, UiSeb::BUTTON_LARGE).Button(kLess, kAround, Key::KEYENTER),
        Sprite(27, {7, LT, 142, 46, 30, 30}, UiSeb::BUTTON_LARGE).Frame(1).Button(kMore, kAround, Key::KEYENTER),
        TextBox(20, {7, CM, 0, 10, 60, 16}, u"<0>個", {12, kWhite}).Outline(kBlack).Fill(kTeal).Args(Var<&S::autoAdditionText_>),
        Box(32, {7, CM, 0, -1, 184, 93}, kBlack).Alpha(64).If(!kIsAuto),
        Image(13, {7, LM, 6, -41, 16, 16}, Icon::CHECK_01).If(kIsAuto),
          TextBox(16, {13, CT, 0, 19, 16, 8}, u"現在", kMark).Outline(kBlack),
        Label(22, {7, CM, 0, -9}, u"当日販売数の", kNote),
        Label(24, {7, CM, 0, -33}, u"おまかせ入荷"),
    TextBox(8, {3, CB, 0, -3, 164, 20}, u"0時に入荷されます"),
    Sprite(28, {3, LT, 205, 215, 36, 45}, ComSeb::FIGURE_CLERK),
      Balloon(33, {28, LT, 0, -26}, u"廃棄率 <0>%", {9, kBlue, RB}).Args(Var<&S::disposalRate_>),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormPurchaseSelect", .elements = kElements});

}  // namespace game::layout::purchase_select

namespace game {

SubFormPurchaseSelect::SubFormPurchaseSelect() : SubFormEx(layout::purchase_select::kLayout) {}

bool SubFormPurchaseSelectSub::Init() {
    // A working copy: the arrows change it without touching the stored addition.
    autoAdditionNum_ = S::AutoPurchaseAdditionNum;
    ShowAddition();
    CheckMark(S::CurrentPurchaseMode);
    disposalRate_ = Building::GetStockDisposalRate();
    return SubFormPurchaseSelect::Init();
}

void SubFormPurchaseSelectSub::ShowAddition() {
    // A negative number brings its own sign, and the others get a plus: 5 shows as +5, 0 as +0.
    autoAdditionText_ =
        autoAdditionNum_ < 0 ? Comma(autoAdditionNum_) : Concat(u"+", Comma(autoAdditionNum_));
}

void SubFormPurchaseSelectSub::CheckMark(int mode) {
    // For a mode that is neither of the two, the marks stay as they were.
    if (mode == PurchaseMode::Auto || mode == PurchaseMode::Manual)
        checkmarkVisibles_ = {mode == PurchaseMode::Auto, mode == PurchaseMode::Manual};
}

void SubFormPurchaseSelectSub::ChangePurchaseMode(int mode) {
    // Stored mode and mark change together, so the mark can't show a choice that isn't in force.
    S::CurrentPurchaseMode = mode;
    CheckMark(mode);
}

bool SubFormPurchaseSelectSub::OnTouch(Key::ID keyId) {
    namespace keys = layout::purchase_select;
    if (keyId == keys::kAuto) {
        ChangePurchaseMode(PurchaseMode::Auto);
        // The edited addition is stored together with the mode, so both take effect at once.
        S::AutoPurchaseAdditionNum = autoAdditionNum_;
        AppData::PlaySe(SoundDefine::Decide);
        return true;
    }
    // While the list lies on top, IsTop is false, so a repeated touch doesn't push a second one.
    if (keyId == keys::kManual && IsTop()) {
        ChangePurchaseMode(PurchaseMode::Manual);
        AppData::PlaySe(SoundDefine::ClickAndOpen);
        Push(Make<SubFormPurchaseListSub>());
    } else if (keyId == keys::kLess || keyId == keys::kMore) {
        // The limit of -100 lets the addition go below zero, to order fewer units than were sold.
        quantities::Step(autoAdditionNum_, keyId == keys::kMore, kMinAddition);
        ShowAddition();
    }
    return false;
}

bool SubFormPurchaseSelectSub::OnSelectBack() {
    // Going back keeps the edited addition as well, even in manual mode; it is not a cancel.
    S::AutoPurchaseAdditionNum = autoAdditionNum_;
    return true;
}

}  // namespace game
