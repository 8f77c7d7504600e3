/*
 * Announces new residents of the town and shows them walking side by side on a street corner. The
 * window first eases into place; when the time line stops, Update marks the notice as fixed, and
 * Notice handles the rest, including the close key.
 */
#include "game/screens/dream/SubFormTownNewCustomer.h"

#include "game/screens/base/Screen.h"
#include "game/screens/dream/Figure.h"

namespace game::layout::town_new_customer {

using S = SubFormTownNewCustomer;

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 220, 105}, Ev::TOWN_CORNER, u"街角の様子").OwnSize(),
    Group(4, {3, LT, 0, -1, 220, 106}).Clip().Button(Key::USER1, {50, 50, 50, 50}),
      Panel(8, {4, CT, 0, 22, 209, 44}, Win::NINE_SLICE_07).Mode(Fade).Alpha(150),
      TextBox(7, {4, CT, 1, 22, 204, 34}, u"評判が高まり\n街に新しい住民が出現").Space(2),
      Hook(10, {4, CM, 0, 36, 2, 2}, Call<&S::OnDrawCustomer>),
};
// clang-format on
constexpr KeyFrame kKeys[] = {Hold(3, 0).At(0, 5), Ease(3, 1, 14).At(0, 0)};
// Frame 14 is where the window's ease from y 5 to 0 ends, and also the last of the 15 frames; the
// three numbers belong together.
constexpr MyFrameEvent kEvents[] = {{14}};
constexpr Layout kLayout = For<S>({.name = u"SubFormTownNewCustomer",
                                   .elements = kElements,
                                   .jingle = {SoundDefine::JingleTownNewCustomer},
                                   .keys = kKeys,
                                   .events = kEvents,
                                   .frames = 15,
                                   .rootKey = Key::USER1});

}  // namespace game::layout::town_new_customer

namespace game {

SubFormTownNewCustomer::SubFormTownNewCustomer() : SubFormEx(layout::town_new_customer::kLayout) {}

SubFormTownNewCustomerSub::SubFormTownNewCustomerSub(std::vector<int> customerIds)
    : Notice({.fixedAt = TOTAL_SPAN, .closeKey = Key::USER1}), customerId_l_(std::move(customerIds)) {}

bool SubFormTownNewCustomerSub::Update() {
    // Set before Notice::Update so that it takes effect in the same call.
    if (!isPlayTimeLine_) isFixed_ = true;
    return Notice::Update();
}

void SubFormTownNewCustomerSub::OnDrawCustomer(const OnDrawData& data) {
    constexpr int kPitch = 25;
    // Centres the row on the hook: three figures stand at x - 25, x and x + 25, two at x - 12 and
    // x + 13, as the division drops the half. The cast matters because size() is unsigned and 1 -
    // size() would wrap round for two or more.
    int x = data.x_ + kPitch * (1 - static_cast<int>(customerId_l_.size())) / 2;
    for (const int id : customerId_l_) {
        DrawCustomerFigure(data.g_, x, data.y_, id, R::Body::WALK_D, frame_);
        x += kPitch;
    }
}

}  // namespace game
