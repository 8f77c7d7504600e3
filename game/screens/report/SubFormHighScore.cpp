/*
 * Shows the best annual score with two customers cheering beside it. The constructor reads the
 * score and picks the customers, so both stay the same while the screen is open. Update only moves
 * the ball, and the two draw hooks share DrawCustomer, which animates by the running frame.
 */
#include "game/screens/report/SubFormHighScore.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/shell/Util.h"
#include "game/store/AppDraw.h"
#include "game/store/people/BodySet.h"

namespace game::layout::high_score {

using S = SubFormHighScore;

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 180}, Kit::WINDOW_BASE, u"年間スコア"),
    TextBox(10, {3, CM, 0, 78, 220, 14}, u"エンディングまでのハイスコアが保存されます", {10, kInk}),
    Image(5, {3, CT, 0, 62, 218, 96}, Ev::BACKGROUND02),
      Sprite(24, {5, CT, -1, 1, 30, 59}, EvSeb::SCRAP_BALL).Frame(Var<&S::ballFrame_>),
      Sprite(23, {5, LT, 99, 64, 21, 27}, ComSeb::CHARA_SECRETARY3).Every(7),
      Hook(29, {5, CM, -41, 37}, Call<&S::OnDrawCustomerLeft>),
      Hook(30, {5, CM, 35, 38}, Call<&S::OnDrawCustomerRight>),
    Panel(11, {3, CT, 0, 27, 229, 43}, Win::NINE_SLICE_03),
      Image(13, {11, LT, 192, 4, 50, 32}, Com::PROMOTION_ICON1),
      TextBox(14, {11, LT, 34, 11, 158, 18}, u"<0>", {13, kWhite}).Args(Var<&S::highScore_>).Outline(kInk),
      Image(35, {11, LT, -13, 4, 50, 32}, Com::PROMOTION_ICON1),
      Sprite(25, {11, LT, 42, 2, 36, 14}, ComSeb::NEW_RECORD).Every(15).If(Var<&S::showNewRecord_>),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormHighScore", .elements = kElements, .rootKey = Key::_0});

}  // namespace game::layout::high_score

namespace game {

SubFormHighScore::SubFormHighScore() : SubFormEx(layout::high_score::kLayout) {}

SubFormHighScoreSub::SubFormHighScoreSub() {
    const std::int64_t best = AppData::GetHighScore();
    // A best of 0 means that there is no record yet, and a sentence takes the place of the figure.
    highScore_ = best > 0 ? Points(best) : LT(u"まだ記録がありません。");
    showNewRecord_ = S::Score < best;

    std::vector<int> found;
    for (const CustomerData& customer : Data::customerData) {
        if (PlayerData::GetInstance().customer_find.at(customer.id_)) found.push_back(customer.id_);
    }
    // Shuffled before the copy, so that the pair varies among the customers found so far. With
    // just one found, the second id stays -1.
    MyExtensions::Shuffle(found);
    std::copy_n(found.begin(), std::min(found.size(), customerIds_.size()), customerIds_.begin());
}

bool SubFormHighScoreSub::Update() {
    // Frames 0 to 45 are mapped to pictures 0 to 4.
    ballFrame_ = Util::RateConvert(frame_, 0, 45, 0, 4, true);
    return SubFormHighScore::Update();
}

bool SubFormHighScoreSub::OnClick(Key::ID keyId) {
    // The screen is popped here, and the result stays false even then.
    if (IsTapOrSelect(keyId)) Pop(false);
    return false;
}

void SubFormHighScoreSub::OnDrawCustomerLeft(const OnDrawData& data) {
    DrawCustomer(data, customerIds_[0], R::Body::HAPPY_D_U);
}

void SubFormHighScoreSub::OnDrawCustomerRight(const OnDrawData& data) {
    DrawCustomer(data, customerIds_[1], R::Body::HAPPY_L);
}

void SubFormHighScoreSub::DrawCustomer(const OnDrawData& data, int customerId, int sebId) const {
    if (customerId == -1) return;
    // The same sebId goes to both calls, since the frame number is only valid for the animation it
    // was computed from.
    AppDraw::DrawCharacter(data.g_, AppDraw::CUSTOMER, data.x_, data.y_, customerId, sebId,
                           BodySet::GetFrame(sebId, frame_, true));
}

}  // namespace game
