/*
 * Announces a customer's first visit with a comment and either the area and a visitor count or,
 * for a regular, a line that replaces both. The constructor gathers the texts and counts once;
 * after that, Update refreshes just the name. The buttons lead to the customer's dreams and to a
 * nickname prompt, while closing is left to Notice.
 */
#include "game/screens/dream/SubFormFirstVisit.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/dream/Figure.h"
#include "game/screens/dream/Nickname.h"
#include "game/shell/Screens.h"

namespace game::layout::first_visit {

using S = SubFormFirstVisit;
// kClose is the arrow's button, the layout's root key and the close key given to Notice, so all
// three have to go on using the same constant.
constexpr Key::ID kClose = Key::USER1, kRename = Key::USER2, kDreams = Key::USER3;
constexpr int kGoOn = 15;  // where the keys begin, as most players only want to go on

// clang-format off
constexpr Element kElements[] = {
  Image(23, {2, CM, 0, 0, 230, 160}, Win::WINDOW_NEW_CUSTOMER00),
    Hook(14, {23, LB, 115, -73, 16, 5}, Call<&S::OnDrawCustomer>),
    TextBox(5, {23, CT, 0, 3, 137, 16}, u"<0>が初来店", {12, kWhite}).Args(Var<&S::customerName_>),
    Balloon(18, {23, CT, -1, 52}, u"<0>").Args(Var<&S::comment_>).Typed(600, false),
    Panel(11, {23, LB, 8, -8, 102, 40}, Win::NINE_SLICE_NEW_CUSTOMER00).Mode(Fade).Button(kDreams, {20, 40, 5, 20}).Opening(),
      TextBox(12, {11, CM, 0, 0, 98, 15}, u"夢を聞く"),
    Panel(20, {23, RB, -8, -8, 102, 40}, Win::NINE_SLICE_NEW_CUSTOMER00).Mode(Fade).Button(kRename, {5, 40, 20, 20}).Opening(),
      TextBox(22, {20, CM, 0, 0, 90, 16}, u"名付ける"),
    TextBox(25, {23, LT, 11, 94, 107, 15}, u"<0>", {12, kBlack, LM}).Args(Var<&S::areaName_>).If(!Var<&S::isRegular_>),
    TextBox(27, {23, RT, -10, 94, 96, 15}, u"<0>人目 / 全 <1>人", {12, kBlack, RM}).If(!Var<&S::isRegular_>)
        .Args(Var<&S::visitedCustomerNum_>, Var<&S::maxAppearableCustomerNum_>),
    TextBox(28, {23, CT, 0, 94, 181, 15}, u"こだわり達成済み", {10, {128, 128, 128}}).If(Var<&S::isRegular_>),
    Group(kGoOn, {23, LT, 206, 72, 20, 20}).Button(kClose),
      Image(13, {kGoOn, LT, 4, 4, 12, 12}, Kit::LABEL_ARROW).Blink(40),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormFirstVisit",
                                   .elements = kElements,
                                   .jingle = {SoundDefine::FirstVisit},
                                   .rootKey = kClose,
                                   .firstFocus = kGoOn});

}  // namespace game::layout::first_visit

namespace game {

SubFormFirstVisit::SubFormFirstVisit() : SubFormEx(layout::first_visit::kLayout) {}

// customer_ refers to the entry in the data table and isn't a copy, which is how a nickname given
// later reaches this form.
SubFormFirstVisitSub::SubFormFirstVisitSub(int customerId)
    : Notice({.closeKey = layout::first_visit::kClose}), customer_(Data::customerData[customerId]) {
    const int here = PlayerData::GetInstance().GetAreaId(S::CurrentMapId);
    for (const CustomerData& other : Data::customerData) {
        // An area of -1 belongs to every area. With the store in area 2, enabled customers of area
        // -1 or 2 count and those of area 3 don't.
        if (!other.Check(CustomerData::FLAG_ENABLE) || (other.area_ != -1 && other.area_ != here)) continue;
        ++maxAppearableCustomerNum_;
        const bool isKnown = !other.Check2(CustomerData::FLAG2_TELLS_VISIT);  // else its own notice counts it
        // Counted after the filter above and from the same customers, so the visited number can't
        // exceed the total shown beside it.
        if (other.Check2(CustomerData::FLAG2_FIRST_VISIT) && isKnown) ++visitedCustomerNum_;
    }
    // A customer without an area of their own gets the name of the store's area. Find may come
    // back with nothing, and then the name stays empty.
    const AreaData* home = Data::areaData.Find(customer_.area_ == -1 ? here : customer_.area_);
    areaName_ = home ? home->name_ : Text(u"");
    customerName_ = customer_.nickName_;
    comment_ = customer_.firstVisitComment_;
    isRegular_ = customer_.IsRegular();
}

bool SubFormFirstVisitSub::Update() {
    customerName_ = customer_.nickName_;  // the panel answers when it will
    return Notice::Update();
}

// The rename key is answered here and not in OnClick. AskNickname gets the customer itself, and
// Update shows the new name once it's there.
void SubFormFirstVisitSub::OnTouchTextInput(Key::ID keyId) {
    if (keyId == layout::first_visit::kRename)
        AskNickname(*this, customer_, u"名付ける", [] { AppData::PlaySe(SoundDefine::NameInput); });
}

bool SubFormFirstVisitSub::OnClick(Key::ID keyId) {
    if (keyId == layout::first_visit::kDreams) {
        AppData::PlaySe(SoundDefine::ClickAndOpen);
        screens::OpenOnTop(screens::CustomerDreamList{customer_.id_});
    }
    // Every key goes on to Notice, the dreams key included, after the dream list has been opened
    // on top.
    Notice::OnClick(keyId);
    return false;
}

void SubFormFirstVisitSub::OnDrawCustomer(const OnDrawData& data) {
    DrawCustomerFigure(data.g_, data.x_, data.y_, customer_.id_, R::Body::STAND_D_U, frame_);
}

}  // namespace game
