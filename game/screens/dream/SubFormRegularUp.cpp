/*
 * Celebrates a customer who has become a regular, with a picture, a random word of praise and the
 * two conditions that belong to the customer. The constructor does the real work: it checks the
 * customer, fills the texts and gives the player fever points. After that the form just draws the
 * figure and waits for taps to skip or close it.
 */
#include "game/screens/dream/SubFormRegularUp.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Notice.h"
#include "game/screens/base/Screen.h"
#include "game/screens/dream/Figure.h"

namespace game::layout::regular_up {

using S = SubFormRegularUp;
constexpr Pen kCondition{8, kWhite, LM};

// clang-format off
constexpr Source kPraise[] = {
  u"すごく快適です", u"お気に入りです", u"イイネ！", u"すばらしい", u"ひとりじめしたい", u"すてきなお店ですね", u"最高！",
  u"毎日来てる", u"全国展開してほしい", u"ワクワク♪", u"いいカンジ", u"ハマってしまった…", u"オススメです",
};
// The balloon is set up with the first praise and picks from the whole of kPraise, so a new line
// needs only an entry in that array. The two condition boxes read entries 0 and 1 of
// conditionText_, which has exactly two.
constexpr Element kElements[] = {
  Pattern(4, kScreen, Win::TILE_BG00).Early(),
  Window(3, {2, LT, 0, 32, 218, 54}, Win::NINE_SLICE_00),
    Box(65, {3, CM, 0, -1, 200, 42}, {146, 208, 80}),
      TextBox(11, {65, CM, 0, 0, 200, 35}, u"<0>さん\n大満足しました!").Args(Var<&S::charaName_>),
    Image(5, {3, LM, 0, -78, 218, 96}, Ev::BACKGROUND00),
      Sprite(52, {5, LT, 169, 62}, EvSeb::EV_CAT2).Every(6),
      Sprite(17, {5, LT, 111, 67}, FxSeb::KIRAKIRA).Every(2),
      Hook(34, {5, CM, 2, 43}, Call<&S::OnDrawCustomer>),
      Balloon(15, {5, LT, 111, 55}, kPraise[0]).Pick(kPraise),
    Panel(53, {3, LT, -1, 56, 220, 45}, Win::NINE_SLICE_13),
      Sprite(56, {53, LT, 9, 9}, IconSeb::ICON_HEART).Frame(1),
        TextBox(63, {56, LT, 17, -2, 183, 14}, u"<0>", kCondition).Args(Var<&S::conditionText_, 0>),
      Sprite(58, {53, LT, 9, 26}, IconSeb::ICON_HEART).Frame(1),
        TextBox(64, {58, LT, 17, -2, 183, 13}, u"<0>", kCondition).Args(Var<&S::conditionText_, 1>),
};
// clang-format on
constexpr MyFrameEvent kEvents[] = {{0, S::START}, {21, S::END}};
// The time line has frames 0 to 21, so the END event on 21 sits on the last one. A change to the
// length has to move that event as well.
constexpr Layout kLayout = For<S>({.name = u"SubFormRegularUp",
                                   .elements = kElements,
                                   .jingle = {SoundDefine::JingleRegularUp},
                                   .events = kEvents,
                                   .frames = 22,
                                   .right = SoftLabel::NEXT,
                                   .rootKey = Key::_0,
                                   .counter = 5,
                                   .hidesWhenCovered = true,
                                   .finishStep = false});

}  // namespace game::layout::regular_up

namespace game {

SubFormRegularUp::SubFormRegularUp() : SubFormEx(layout::regular_up::kLayout) {}

SubFormRegularUpSub::SubFormRegularUpSub(int customerId) {
    PlayerData& player = PlayerData::GetInstance();
    const CustomerData* customer = Data::customerData.Find(customerId);
    // The null test comes first, so an id that isn't in the table, such as the default -1, is
    // never used as an index into customer_find. Returning here leaves the texts at their defaults
    // and gives no points.
    if (!customer || !port::At(player.customer_find, customerId)) return;
    customerId_ = customerId;
    charaName_ = customer->nickName_;
    conditionText_ = {customer->GetConditionText(0), customer->GetConditionText(1)};
    // The points are given on construction and not on closing, so the form should be created once
    // for each new regular.
    player.AddFeverPoint(PlayerData::FEVERID_REGULAR, Define::FEVER_ADD_REGULAR);
}

bool SubFormRegularUpSub::OnClick(Key::ID keyId) {
    // Other keys are sorted out first, so they can't skip the animation. SkipOrClose is told where
    // the animation ends, and the form closes only when it returns true.
    if (IsTapOrSoftKey(*this, keyId) && SkipOrClose(END)) Pop(false);
    return false;
}

void SubFormRegularUpSub::OnDrawCustomer(const OnDrawData& data) {
    DrawCustomerFigure(data.g_, data.x_, data.y_, customerId_, R::Body::HAPPY_D, frame_);
}

}  // namespace game
