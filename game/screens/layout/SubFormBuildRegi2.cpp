/*
 * Shows the window of one register and leads on from it, either to the choice of its products or
 * to the schedule of the registers. Init fills the fields that the layout table reads through Var,
 * and OnClick answers the two user keys that the table gives to its buttons. UpdateRegisterInfo
 * runs at opening and again from the callback of the schedule window, because that window can open
 * or close this very register.
 */
#include "game/screens/layout/SubFormBuildRegi2.h"

#include "game/screens/base/Screen.h"
#include "game/screens/layout/SubFormRegiEqiupSetting.h"
#include "game/shell/Screens.h"
#include "game/store/map/MapManager.h"
#include "resid/chip.h"

namespace game::layout::build_regi {

using S = SubFormBuildRegi2;
constexpr Seb kRegister = Res::RESCHIP_SEB::REJI;

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 217}, Kit::WINDOW_BASE, u"レジ情報").Cancel(),
    Group(91, {3, LT, 10, 53, 220, 91}).Clip(),
      Image(44, {91, CM, 0, -4, 223, 83}, Bg::PRODUCT_DEV).Part({7, 0, 223, 83}).Mode(Fade).Alpha(136),
      Sprite(120, {91, CT, 6, 78}, kRegister).Layer(0).Frame(Var<&S::regiSebFrame_>),
        Sprite(121, {120}, kRegister).Layer(1).Frame(Var<&S::regiSebFrame_>),
        Sprite(125, {120}, kRegister).Layer(2).Frame(Var<&S::regiSebFrame_>).If(Var<&S::showIsClose_>),
      Image(119, {91, CM, -3, -14, 32, 32}, Icon::ICO32X32_Q).If(Var<&S::showIsClose_>),
    Panel(10, {3, CT, 0, 28, 225, 24}, Win::NINE_SLICE_03),
      TextBox(11, {10, CM, 0, 0, 78, 12}, u"<0>", {12, kWhite}).Args(Var<&S::regiName_>),
    Panel(106, {3, CB, 0, -42, 147, 36}, Win::NINE_SLICE_08).Button(Key::USER1, {20, 40, 20, 0}),
      TextBox(80, {106, CM, 4, 0, 95, 17}, u"商品を設定する", {10, kBlack, LM}),
      Sprite(126, {106, LT, 7, 10, 15, 15}, IconSeb::JOB_ICON).Frame(10),
    Panel(115, {3, CB, 0, -5, 148, 36}, Win::NINE_SLICE_08).Mode(Fade).Alpha(Var<&S::buttonAlpha_>).Button(Key::USER2, {20, 0, 20, 20}),
      TextBox(117, {115, CM, 4, 0, 97, 18}, u"稼働時間の設定", {10, kBlack, LM}).AlphaOf(115),
      Sprite(124, {115, LT, 8, 10, 15, 15}, IconSeb::JOB_ICON).Frame(0).AlphaOf(115),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormBuildRegi2", .elements = kElements});

}  // namespace game::layout::build_regi

namespace game {

SubFormBuildRegi2::SubFormBuildRegi2() : SubFormEx(layout::build_regi::kLayout) {}

SubFormBuildRegi2Sub::SubFormBuildRegi2Sub(Building& building, int tutorialId)
    : building_(building), showTutorial_(tutorialId != -1) {}

bool SubFormBuildRegi2Sub::Init() {
    regiName_ = building_.GetBuildingName();
    // The schedule refuses to close the last open register of a shift, so with a single open one
    // it would have nothing to offer.
    canSchedule_ = MapManager::GetInstance().GetCashRegisterList(S::CurrentMapId).size() > 1;
    // Half alpha only makes the button look disabled. The key is still assigned to it, so OnClick
    // tests canSchedule_ again.
    buttonAlpha_ = canSchedule_ ? 255 : 128;
    if (showTutorial_) defaultSoftId2_ = SoftLabel::NONE;
    UpdateRegisterInfo();
    return SubFormBuildRegi2::Init();
}

void SubFormBuildRegi2Sub::UpdateRegisterInfo() {
    showIsClose_ = building_.IsClosedNow();
    // A negative altFrame_ is shown as frame 0, so -1 gives 0 and 2 stays 2.
    regiSebFrame_ = std::max(building_.altFrame_, 0);
}

bool SubFormBuildRegi2Sub::OnClick(Key::ID keyId) {
    // Without a schedule to open, this key makes no sound here and just goes on to the base class.
    if (keyId == Key::USER2 && canSchedule_) {
        AppData::PlaySe(SoundDefine::ClickButton);
        Push(Make<SubFormRegiEqiupSettingSub>(), [this](TfFormBase&) { UpdateRegisterInfo(); });
    } else if (keyId == Key::USER1) {
        AppData::PlaySe(SoundDefine::ClickButton);
        // This window is popped before the product screen opens, so that it isn't left lying
        // beneath it.
        Pop(false);
        screens::OpenOnTop(screens::ChipProductSetting{building_.GetMapChip()});
    }
    return SubFormBuildRegi2::OnClick(keyId);
}

}  // namespace game
