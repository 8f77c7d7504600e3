/*
 * Shows one clerk with the contract fee, the salary and three abilities, and signs the clerk on
 * when the button is pressed. The layout table binds its texts and numbers to the fields of
 * SubFormClerkHire, and Init fills them once from the clerk before the base class's Init. A press
 * runs from OnTouch to Hire, which demands the fee, hires through HumanManager and closes the
 * form.
 */
#include "game/screens/hire/SubFormClerkHire.h"

#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "game/store/AppDraw.h"
#include "game/store/people/BodySet.h"
#include "game/store/people/HumanManager.h"

namespace game::layout::clerk_hire {

using S = SubFormClerkHire;
constexpr Pen kLeft{12, kBlack, LM}, kRight{12, kBlack, RM};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 217}, Kit::WINDOW_BASE, u"店員と契約").Cancel(),
    Image(5, {3, CT, 0, 30, 218, 96}, Ev::YOUBOU_BG),
      Balloon(9, {5, LT, 110, 51}, u"いかがでしょう"),
      Hook(13, {5, LT, 107, 79, 4, 4}, Call<&S::OnDrawClerk>),
    Panel(6, {3, CB, 0, -4, 114, 26}, Win::NINE_SLICE_08).Button(Key::USER1, {40, 40, 40, 20}),
      TextBox(7, {6, CM, 0, -1, 100, 14}, u"雇用する"),
    Panel(8, {3, CB, 0, -32, 224, 55}, Win::NINE_SLICE_02),
      TextBox(12, {8, CT, 0, 3, 212, 14}, u"<0>さんと契約").Args(Var<&S::clerkName_>),
      Group(14, {8, RB, -4, -4, 76, 29}),
        Sprite(21, {14, LT, 6, 1, 14, 14}, IconSeb::ST_ICON4).Frame(0),
          Number(30, {21, CB, 0, 8}, NumSeb::NUM_8X10_W, CM, Var<&S::params_, 0>).Gap(-1),
        Sprite(22, {14, LT, 31, 1, 14, 14}, IconSeb::ST_ICON4).Frame(1),
          Number(32, {22, CB, 0, 8}, NumSeb::NUM_8X10_W, CM, Var<&S::params_, 1>).Gap(-1),
        Sprite(23, {14, LT, 56, 1, 14, 14}, IconSeb::ST_ICON4).Frame(2),
          Number(34, {23, CB, 0, 8}, NumSeb::NUM_8X10_W, CM, Var<&S::params_, 2>).Gap(-1),
      Box(35, {8, LT, 6, 18, 112, 16}, kWhite),
        TextBox(10, {35, LM, 3, 0, 39, 14}, u"契約金", kLeft),
        TextBox(39, {35, RM, -2, 0, 67, 14}, u"<0>", kRight).Args(Var<&S::contractText_>).Tint(Var<&S::contractColor_>),
      Box(37, {8, LT, 6, 35, 112, 16}, kWhite),
        Sprite(26, {37, LM, 2, 0, 14, 14}, IconSeb::ST_ICON4).Frame(4),
        TextBox(27, {37, LM, 18, 0, 29, 14}, u"給与", {12, kDark, LM}),
        TextBox(40, {37, RM, -3, 0, 62, 14}, u"<0>", kRight).Args(Var<&S::salaryText_>),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormClerkHire", .elements = kElements});

}  // namespace game::layout::clerk_hire

namespace game {

SubFormClerkHire::SubFormClerkHire() : SubFormEx(layout::clerk_hire::kLayout) {}

bool SubFormClerkHireSub::Init() {
    clerkName_ = clerk_.nickName_;
    contractText_ = YEN(clerk_.GetContract());
    // Only the colour warns that the fee is too high. The button stays active, and Hire asks for
    // the money again.
    if (!AppData::CheckMoney(clerk_.GetContract())) contractColor_ = layout::kRed;
    salaryText_ = YEN(clerk_.GetSalary(clerk_.lv_));
    // The order has to match the indices 0 to 2 that the layout's three numbers read.
    params_ = {clerk_.GetMaxStamina(), clerk_.GetWill(), clerk_.GetDevelop()};
    return SubFormClerkHire::Init();
}

bool SubFormClerkHireSub::OnTouch(Key::ID keyId) {
    // A finished form ignores further presses, so that one offer can't demand the fee twice.
    if (keyId == Key::USER1 && !IsFinished()) Hire();
    return false;
}

void SubFormClerkHireSub::Hire() {
    // When the money is refused, nobody is hired and the form stays open with result_ as it was.
    if (!AppData::DemandMoney(clerk_.GetContract())) return;
    AppData::PlaySe(SoundDefine::Hire);
    HumanManager::GetInstance().HireClerk(S::CurrentMapId, clerk_);
    // Set before Pop, so that whoever handles the closing already finds the 0.
    result_ = 0;
    Pop(false);
}

// The frame follows loopCounterEx_, so the figure is animated here, while the clerk list draws a
// fixed frame.
void SubFormClerkHireSub::OnDrawClerk(const OnDrawData& data) {
    constexpr int kStanding = Res::RESBODY_SEB::STAND_D;
    AppDraw::DrawCharacter(data.g_, AppDraw::CLERK, data.x_, data.y_, clerk_.id_, kStanding,
                           BodySet::GetFrame(kStanding, loopCounterEx_, true),
                           AppDraw::UniformOf(S::CurrentMapId));
}

}  // namespace game
