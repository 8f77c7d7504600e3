/*
 * Shows the share prompt, a banner with a caption and one button whose height comes from
 * buttonPosY_, and handles its two ways out. The MODORU soft key brings up the game menu and takes
 * this form away, while the button puts the main screen into its capture state.
 */
#include "game/screens/menu/SubFormShare.h"

#include "game/screens/base/Screen.h"
#include "game/screens/menu/SubFormGameMenu.h"
#include "game/shell/MainScreen.h"

namespace game::layout::share {

using S = SubFormShare;

// clang-format off
constexpr Element kElements[] = {
  Image(7, {2, CT, 0, 44, 228, 64}, Com::SHARE).Early(),
    TextBox(6, {7, CT, 2, 5, 150, 24}, u"コンビニを撮影して\nSNSでシェアしよう!", {12, kWhite, CT}).Outline({102, 102, 102}),
  Panel(4, {2, CB, 0, 0, 94, 24}, Win::BUTTON_00).Y(Var<&S::buttonPosY_>).Button(Key::_0).Early(),
    Label(5, {4, CM, 0, -1}, u"撮影", {12, kWhite}).Outline({127, 127, 127}),
};
// clang-format on
constexpr Layout kLayout =
    For<S>({.name = u"SubFormShare", .elements = kElements, .blur = false, .subForm = false});

}  // namespace game::layout::share

namespace game {

SubFormShare::SubFormShare() : SubFormEx(layout::share::kLayout) {}

bool SubFormShareSub::Update() {
    if (!IsPushSoftLabel(SoftLabel::MODORU)) return SubFormShare::Update();
    Push(Make<SubFormGameMenuSub>());
    Pop(false);
    return true;
}

bool SubFormShareSub::OnTouch(Key::ID keyId) {
    // The layout gives Key::_0 to panel 4, its one button.
    if (keyId != Key::_0) return false;
    AppData::frmGame_->Form().ChangeState(MainScreen::STATE_CAPTURE);
    return true;
}

}  // namespace game
