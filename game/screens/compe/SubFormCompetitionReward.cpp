#include "game/screens/compe/SubFormCompetitionReward.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/screens/base/Screen.h"
#include "game/screens/compe/Exhibits.h"
#include "resid/chip.h"
#include "resid/thumbnail.h"

namespace game::layout::competition_reward {

using S = SubFormCompetitionReward;
constexpr Pen kLeft{12, kBlack, LM};

// clang-format off
constexpr Element kElements[] = {
  Window(3, {2, LT, 0, 0, 240, 217}, Kit::WINDOW_BASE, u"賞品"),
    Panel(74, {3, CT, 0, 45, 220, 135}, Win::NINE_SLICE_00),
      Group(97, {74, LT, 2, 2, 216, 96}).Clip(),
        Image(96, {97, CB, 0, 5, 240, 146}, Ev::FACILITY_EV),
        Sprite(87, {97, CM, 0, -2, 120, 85}, Res::RESTHUMBNAIL_SEB::THUMB).Pic(Var<&S::winnerChipThumbImgId_>).If(Var<&S::showWinnerChipThumb_>),
        Sprite(20, {97, CM, 0, 4, 21, 19}, Res::RESCHIP_SEB::REGISTER_EQUIP).Scale(200).Frame(Var<&S::winnerRegiEquipSebFrame_>).If(Var<&S::showWinnerRegiEquip_>),
      Image(9, {74, LM, 8, -56, 26, 25}, Com::STAR_002).Scale(50).Part({0, 0, 26}),
        TextBox(15, {9, LM, 15, 0, 143, 22}, u"優勝賞品", kLeft).Outline(kWhite),
      Image(13, {74, LM, 8, 40, 26, 25}, Com::STAR_002).Scale(50).Part({27, 0, 26}),
        TextBox(93, {13, LM, 15, 0, 100, 20}, u"参加賞", kLeft).Outline(kWhite),
      Sprite(62, {74, LT, 8, 20, 14, 14}, IconSeb::ICON_PITOGRAPH).Frame(Var<&S::winnerLoopSebFrame_>),
        TextBox(99, {62, LM, 16, 0, 93, 12}, u"<0>", kLeft).Args(Var<&S::winRewardMoney_>).Outline(kWhite),
      Sprite(100, {74, LT, 8, 35, 14, 14}, IconSeb::ICON_PITOGRAPH).Frame(2),
        TextBox(102, {100, LM, 16, 0, 50, 12}, u"<0>", kLeft).Args(Var<&S::winRewardPoint_>).Outline(kWhite),
      Sprite(90, {74, LT, 195, 69, 21, 27}, ComSeb::CHARA_SECRETARY3),
      Sprite(91, {74, LT, 202, 149}, ComSeb::CHARA_CLERK),
      Sprite(39, {74, RM, -115, 54, 14, 14}, IconSeb::ICON_PITOGRAPH).Frame(Var<&S::paticipateSebFrame_>).If(!Var<&S::showNoPaticipateReward_>),
        TextBox(19, {39, LM, 20, 0, 79, 20}, u"<0>", kLeft).Args(Var<&S::paticipateReward_>).Outline(kWhite),
      TextBox(95, {74, CM, 0, 20, 160, 15}, u"<0>").Args(Var<&S::winnerReward_>).Outline(kWhite),
      Box(77, {74, LT, 2, 97, 215, 1}, kLine),
      TextBox(98, {74, CM, 0, 56, 145, 12}, u"なし(次の季節まで)").If(Var<&S::showNoPaticipateReward_>),
    TextBox(36, {3, CT, 2, 29, 203, 14}, u"優勝を目指そう").Shadow(Tone("white-1")),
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
    if (!reward) return;

    const auto main = CompetitionPrize::Main(*reward);
    winnerReward_ = exhibits::Describe(main);
    winnerLoopSebFrame_ = exhibits::Pictograph(main);
    showWinnerChipThumb_ = main.model;
    showWinnerRegiEquip_ = main.equipment;
    if (main.model) winnerChipThumbImgId_ = main.model->thumbnail_;
    if (main.equipment) winnerRegiEquipSebFrame_ = main.equipment->equipFrame_;
    winRewardMoney_ =
        exhibits::Describe(CompetitionPrize::ForWinning(*reward, CompeRewardData::REWARD_TYPE_MONEY));
    winRewardPoint_ =
        exhibits::Describe(CompetitionPrize::ForWinning(*reward, CompeRewardData::REWARD_TYPE_KPOINT));

    const auto token = CompetitionPrize::ForTakingPart(*reward, reward->paticipateReward_type_);
    paticipateReward_ = exhibits::Describe(token);
    paticipateSebFrame_ = exhibits::Pictograph(token);
    showNoPaticipateReward_ = player.flg_game.Has(PlayerData::GAME_MONTHLY_COMPETITION_PATICIPATE_REWARD_GET);
}

}  // namespace game
