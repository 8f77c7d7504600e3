/*
 * Fills a panel with the prizes of the current contest. The layout binds its texts, sprite frames
 * and visibility conditions to fields of the base form, and the derived constructor sets those
 * fields once from the reward record. The winner's main prize, money and points, and the reward
 * for taking part, are each turned into text by the same helper. Nothing is granted here.
 */
#include "game/screens/compe/SubFormCompetitionReward.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/compe/Exhibits.h"
#include "resid/chip.h"
#include "resid/thumbnail.h"

namespace game::layout::competition_reward {

using S = SubFormCompetitionReward;
constexpr Pen kLeft{12, kBlack, LM}, kAmount{12, kBlack, LT};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 217}, Kit::WINDOW_BASE, u"賞品"),
    Panel(74, {3, CT, 0, 45, 220, 135}, Win::NINE_SLICE_00),
      Group(97, {74, LT, 2, 2, 215, 96}).Clip(),
        Image(96, {97, CB, 0, 5, 240, 146}, Ev::FACILITY_EV),
      Image(9, {74, LM, 15, -56, 26, 25}, Com::STAR_002).Scale(50).Part({0, 0, 26}),
        TextBox(15, {9, CM, 81, 0, 143, 22}, u"優勝賞品", kLeft).Outline(kWhite),
      Image(13, {74, LM, 15, 40, 26, 25}, Com::STAR_002).Scale(50).Part({27, 0, 26}),
        TextBox(93, {13, LM, 15, 0, 48, 20}, u"参加賞", kLeft).Outline(kWhite),
      Group(72, {74, CT, 0, 24, 169, 70}),
        Sprite(87, {72, CM, -2, -6, 120, 85}, Res::RESTHUMBNAIL_SEB::THUMB).Pic(Var<&S::winnerChipThumbImgId_>).If(Var<&S::showWinnerChipThumb_>),
        Sprite(20, {72, CM, 0, 0, 21, 19}, Res::RESCHIP_SEB::REGISTER_EQUIP).Scale(200).Frame(Var<&S::winnerRegiEquipSebFrame_>).If(Var<&S::showWinnerRegiEquip_>),
        Sprite(62, {72, CM, -88, -33, 14, 14}, IconSeb::ICON_PITOGRAPH).Frame(Var<&S::winnerLoopSebFrame_>),
          Sprite(100, {62, CM, 0, 14, 14, 14}, IconSeb::ICON_PITOGRAPH).Frame(2),
        TextBox(99, {72, LT, 6, -4, 93, 12}, u"<0>", kAmount).Args(Var<&S::winRewardMoney_>).Outline(kWhite),
          TextBox(102, {99, LT, 0, 14, 33, 12}, u"<0>", kAmount).Args(Var<&S::winRewardPoint_>).Outline(kWhite),
      Sprite(90, {74, LT, 195, 71, 21, 27}, ComSeb::CHARA_SECRETARY3),
      Sprite(91, {74, LT, 10, 113, 30, 30}, ComSeb::CHARA_CLERK).Flip(),
      Sprite(39, {74, RM, -115, 54, 21, 21}, IconSeb::ITEM_MEDIUM).Frame(Var<&S::paticipateSebFrame_>).If(!Var<&S::showNoPaticipateReward_>),
        TextBox(19, {39, LM, 27, 2, 79, 20}, u"<0>", kLeft).Args(Var<&S::paticipateReward_>).Outline(kWhite),
      TextBox(95, {74, CM, -5, 19, 123, 15}, u"<0>").Args(Var<&S::winnerReward_>).Outline(kWhite),
      Box(77, {74, LT, 2, 97, 215, 1}, {212, 215, 229}),
      TextBox(98, {74, CM, 0, 56, 145, 12}, u"なし(次の季節まで)").If(Var<&S::showNoPaticipateReward_>),
    TextBox(36, {3, CT, 2, 29, 203, 14}, u"優勝を目指そう").Shadow({206, 206, 206}),
    Panel(88, {3, CB, 0, -5, 220, 30}, Win::NINE_SLICE_00),
      TextBox(89, {88, CM, 0, 0, 206, 22}, u"すばらしい棚を作って挑戦しましょう"),
};
// clang-format on
constexpr Layout kLayout = For<S>({.name = u"SubFormCompetitionReward", .elements = kElements});

}  // namespace game::layout::competition_reward

namespace game {

SubFormCompetitionReward::SubFormCompetitionReward() : SubFormEx(layout::competition_reward::kLayout) {}

SubFormCompetitionRewardSub::SubFormCompetitionRewardSub() {
    const PlayerData& player = PlayerData::GetInstance();
    const CompeRewardData* reward = Data::compeRewardData.Find(player.competition_current_reward_id_);
    // With no record for the stored id the fields keep their defaults: the amounts read 0 and both
    // prize pictures stay hidden.
    if (!reward) return;

    const auto main = CompetitionPrize::Main(*reward);
    winnerReward_ = exhibits::Describe(main);
    winnerLoopSebFrame_ = exhibits::Pictograph(main);
    // The pointers double as flags. A prize with a model shows its thumbnail, one with equipment
    // shows the register sprite, and one with neither shows only its text and pictograph.
    showWinnerChipThumb_ = main.model;
    showWinnerRegiEquip_ = main.equipment;
    // The checks are needed because the prize may lack either pointer; the picture number then
    // stays 0 and its sprite is hidden by the flag set above.
    if (main.model) winnerChipThumbImgId_ = main.model->thumbnail_;
    if (main.equipment) winnerRegiEquipSebFrame_ = main.equipment->equipFrame_;
    // Money and points are looked up by fixed type, apart from the main prize, so they have their
    // own lines on the panel whatever the main prize is.
    winRewardMoney_ =
        exhibits::Describe(CompetitionPrize::ForWinning(*reward, CompeRewardData::REWARD_TYPE_MONEY));
    winRewardPoint_ =
        exhibits::Describe(CompetitionPrize::ForWinning(*reward, CompeRewardData::REWARD_TYPE_KPOINT));

    // Unlike the two above, the type comes from the record itself, so text and icon follow
    // whatever kind of reward the contest gives.
    const auto token = CompetitionPrize::ForTakingPart(*reward, reward->paticipateReward_type_);
    paticipateReward_ = exhibits::Describe(token);
    paticipateSebFrame_ = exhibits::Pictograph(token);
    // Once the reward for taking part has been received, its icon gives way to the notice that
    // there is none for now. The layout tests this flag both ways, so one of the two is shown.
    showNoPaticipateReward_ = player.flg_game.Has(PlayerData::GAME_MONTHLY_COMPETITION_PATICIPATE_REWARD_GET);
}

}  // namespace game
