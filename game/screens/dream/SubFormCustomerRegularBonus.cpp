/*
 * Lists the rewards available at the moment and lets the player pick one. Init turns each reward
 * into a row, and the list then reports rows by their index, which both list handlers translate
 * into a reward id through rows_. Moving the selection just swaps the explanation text, while a
 * pick closes the form and passes the id to RegularRewardManager.
 */
#include "game/screens/dream/SubFormCustomerRegularBonus.h"

#include "game/data/Data.h"
#include "game/screens/base/Screen.h"
#include "game/state/Helpers.h"
#include "game/store/goals/RegularRewardManager.h"

namespace game::layout::regular_bonus {

using S = SubFormCustomerRegularBonus;
using R = S::Row;
constexpr ListStyle kRewards{.columns = 2, .rows = 3, .cellW = 108, .cellH = 57, .items = Rows<&S::rows_>};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 234, 238}, Win::NINE_SLICE_25),
    Panel(17, {3, CT, 0, 209, 220, 25}, Win::NINE_SLICE_10),
      TextBox(18, {17, CM, 0, 0, 197, 16}, u"<0>", {12, {122, 22, 0}}).Args(Var<&S::explain_>),
    Panel(9, {3, LT, 3, 30, 223, 178}, Win::NINE_SLICE_03),
      List(4, {9, LT, 4, 4}, kRewards),
        Panel(6, {4, LT, 0, 0, 108, 57}, Win::NINE_SLICE_26),
          TextBox(7, {6, CT, 0, 34, 95, 20}, u"<0>", {12, {127, 76, 0}}).Args(Var<&R::rewardText_>),
        Sprite(21, {4, LT, 4, 2, 100, 32}, IconSeb::BONUS_ICON_2).Frame(Var<&R::rewardSubFrame_>),
    Sprite(11, {3, LT, 210, 209, 21, 27}, ComSeb::CHARA_SECRETARY3).Every(5),
    Panel(15, {3, CT, 0, 4, 200, 26}, Win::NINE_SLICE_03B),
      TextBox(16, {15, CM, 0, 0, 135, 16}, u"満足ボーナス", {12, {255, 244, 208}}),
      Sprite(10, {15, RM, -6, 0, 14, 14}, IconSeb::ICON_HEART).Frame(1),
      Sprite(20, {15, LM, 7, 0, 14, 14}, IconSeb::ICON_HEART).Frame(1),
};
// clang-format on
constexpr Layout kLayout =
    For<S>({.name = u"SubFormCustomerRegularBonus", .elements = kElements, .right = SoftLabel::NONE});

}  // namespace game::layout::regular_bonus

namespace game {

SubFormCustomerRegularBonus::SubFormCustomerRegularBonus() : SubFormEx(layout::regular_bonus::kLayout) {}

Text SubFormCustomerRegularBonusSub::GetExplainText(int rewardId) {
    // -1 isn't a table index, so it has to be answered before the lookup below.
    if (rewardId == -1) return LT(u"欲しいものを選んでね");
    const RegularRewardData& reward = Data::regularRewardData[rewardId];
    // The reward's text carries the mark <r>, which is filled with its altWord_ after both have
    // gone through LT.
    return LT(reward.explain_).Replace(u"<r>", LT(reward.altWord_));
}

bool SubFormCustomerRegularBonusSub::Init() {
    rows_.clear();
    for (const RegularRewardData* reward : RegularRewardManager::GetAvailableRewards())
        rows_.push_back({reward->id_, LT(reward->name_) + reward->number_, reward->iconFrame_});
    // With no rows there is nothing to pick, so the soft key is set as a way out. Otherwise it
    // keeps the layout's setting and a pick is needed.
    if (rows_.empty()) defaultSoftId2_ = SoftLabel::MODORU;
    explain_ = GetExplainText(-1);
    return SubFormCustomerRegularBonus::Init();
}

void SubFormCustomerRegularBonusSub::OnChangeSelectScrollList(int id) {
    Trace(u"Scroll  changed Id ", id);
    explain_ = GetExplainText(port::At(rows_, id).rewardId);
}

bool SubFormCustomerRegularBonusSub::OnSelectedScrollList(int id) {
    // A selection that still arrives after the form has finished must not choose a second reward.
    if (IsFinished()) return false;
    Trace(u"Scroll selected Id ", id);
    const int rewardId = port::At(rows_, id).rewardId;
    AppData::PlaySe(SoundDefine::Decide);
    Pop(false);
    RegularRewardManager::GetInstance().Choose(rewardId);
    return false;
}

}  // namespace game
