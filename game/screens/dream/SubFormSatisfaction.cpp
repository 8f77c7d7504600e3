/*
 * Tells the player that enough customers are satisfied for a bonus, and leads to the choice of a
 * reward. The figures come straight from the player's queue of waiting customers, which this code
 * reads but doesn't change. The button creates the choice form, hands it to RegularRewardManager
 * and puts it in place of this notice.
 */
#include "game/screens/dream/SubFormSatisfaction.h"

#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/dream/Figure.h"
#include "game/screens/dream/SubFormCustomerRegularBonus.h"
#include "game/store/goals/RegularRewardManager.h"

namespace game::layout::satisfaction {

using S = SubFormSatisfaction;
// Used for both the columns and the number of cells, so the list is a single row with one cell for
// each customer a bonus takes. The heading below has its 3 written out and doesn't follow this
// constant.
constexpr int kCount = RegularRewardManager::CUSTOMERS_PER_BONUS;
constexpr ListStyle kCustomers{
    .columns = kCount, .cellW = 65, .cellH = 83, .count = kCount, .input = false, .clip = false};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 217}, Kit::WINDOW_BASE, u"イベント"),
    Panel(14, {3, CB, 0, -5, 155, 40}, Win::NINE_SLICE_26).Button(Key::USER1, {10, 10, 10, 20}).Opening(),
      TextBox(15, {14, CM, -6, 0, 116, 14}, u"ボーナスを受け取る"),
      Sprite(22, {14, LT, 140, 37}, ComSeb::CHARA_SECRETARY3B).Every(2),
    Panel(24, {3, CT, 0, 30, 220, 140}, Win::NINE_SLICE_15B),
      TextBox(16, {24, CT, 0, 7, 204, 14}, u"3人のお客さんが満足しました"),
      Panel(25, {24, CT, 0, 26, 208, 108}, Win::NINE_SLICE_03B),
        List(18, {25, CM}, kCustomers),
          Hook(19, {18, CB, 0, -10, 1, 1}, Call<&S::OnDrawCustomer>),
          Sprite(20, {18, CM, 16, -9, 30, 20}, IconSeb::ICON_HEART_FRAME).Frame(2),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormSatisfaction",
                                   .elements = kElements,
                                   .jingle = {SoundDefine::JingleSatisfaction, 10},
                                   .right = SoftLabel::NONE});

}  // namespace game::layout::satisfaction

namespace game {

SubFormSatisfaction::SubFormSatisfaction() : SubFormEx(layout::satisfaction::kLayout) {}

bool SubFormSatisfactionSub::OnClick(Key::ID keyId) {
    // The button is the one way on: any other key is swallowed here and doesn't reach the base
    // class.
    if (keyId != Key::USER1) return false;
    AppData::PlaySe(SoundDefine::Decide);
    const auto choice = Make<SubFormCustomerRegularBonusSub>();
    choice->opensByItself_ = true;  // who ends the game here finds the notice again, as if he hadn't pressed
    // The manager gets the same object that is pushed next, with opensByItself_ already set.
    RegularRewardManager::GetInstance().HandOver(choice);
    Push(choice);
    Pop(false);
    return false;
}

void SubFormSatisfactionSub::OnDrawCustomer(const OnDrawData& data) {
    const std::vector<int>& queue = PlayerData::GetInstance().customer_regularBonus_queue_l_;
    // Cell 0 shows the head of the queue. The cells are fixed in number but the queue isn't, so
    // with two waiting customers the third cell gets no figure.
    if (data.id_ < std::ssize(queue))
        DrawCustomerFigure(data.g_, data.x_, data.y_, queue[data.id_], R::Body::STAND_D, frame_, 2);
}

}  // namespace game
