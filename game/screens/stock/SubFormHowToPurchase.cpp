/*
 * Shows one of two help texts, about stocking or about advertising, in the same window. Init picks
 * title and text by helpType_ and then moves the timeline to the matching frame, where the key
 * frame gives the line at the bottom another wording for PR.
 */
#include "game/screens/stock/SubFormHowToPurchase.h"

#include "game/screens/base/Screen.h"

namespace game::layout::how_to_purchase {

using S = SubFormHowToPurchase;

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 217}, Kit::WINDOW_BASE, u"<0>").Args(Var<&S::title_>),
    Panel(9, {3, LT, 6, 188, 229, 25}, Win::NINE_SLICE_12),
    Panel(5, {3, CM, 0, 0, 218, 156}, Win::NINE_SLICE_02),
      TextBox(4, {5, CM, 0, 0, 208, 147}, u"<0>", {10, kBlack, CT}).Space(3).Args(Var<&S::helpText_>),
    Sprite(6, {3, LT, 207, 184, 30, 30}, ComSeb::CHARA_SECRETARY2).Frame(22),
    TextBox(7, {3, LT, 15, 191, 192, 19}, u"売り切れのない店を目指しましょう", {12, kSky}),
};
// clang-format on
constexpr KeyFrame kKeys[] = {Hold(7, S::PR).Say(u"商品をPRしましょう")};
// These labels must agree with the frame in the Hold key above, since Init jumps by the same enum
// values.
constexpr MyFrameEvent kEvents[] = {{0, S::Purchase}, {1, S::PR}};
constexpr Layout kLayout = For<S>(
    {.name = u"SubFormHowToPurchase", .elements = kElements, .keys = kKeys, .events = kEvents, .frames = 2});

}  // namespace game::layout::how_to_purchase

namespace game {

SubFormHowToPurchase::SubFormHowToPurchase() : SubFormEx(layout::how_to_purchase::kLayout) {}

bool SubFormHowToPurchaseSub::Init() {
    // clang-format off
    if (helpType_ == Type::Purchase) {
        title_ = u"仕入れについて";
        helpText_ = u"毎日0時に商品を入荷します。<br>日々売り切れない入荷設定をしましょう。<br><br>棚のサイズごとに陳列数が存在します。<br><br>在庫はバックヤードにしまわれており<br>陳列が減ったものを在庫から補充します。<br>陳列と在庫が0になると売り切れとなります。<br><br>売れ残った商品は入荷前に廃棄されます。<br>手動設定では棚ごとに数を設定できます。";
    } else {
        title_ = u"宣伝活動について";
        // Four slots of six hours each fill the day. The limit of four is written into the text,
        // so it has to be kept in step with the list in SubFormProductList.
        helpText_ = u"宣伝する商品を4つまで選べます。<br>0時に費用が支払われ1日効果があります。<br><br>-効果1-<br>宣伝枠の上から順に6時間ごとに<br>需要UPの発生の可能性があります<br><br>-効果2-<br>宣伝した商品のﾚﾍﾞﾙがｱｯﾌﾟします。<br><br>-効果3-<br>集客UPイベントが起きることも。<br>";
    }
    // clang-format on
    GotoTimeLineFrame(helpType_ == Type::Purchase ? Purchase : PR);
    return SubFormHowToPurchase::Init();
}

}  // namespace game
