/*
 * Turns contest reward data into a prize value and later pays that prize into the player's state.
 * The factories only choose a kind, an amount and, for chip prizes, a pointer to what is won;
 * nothing changes until Grant runs. Grant tests the fields one after another and leaves models and
 * equipment to two helpers, which treat a first find differently from a further one.
 */
#include "game/store/business/CompetitionPrize.h"

#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/state/Helpers.h"
#include "game/store/Finds.h"

namespace game {
namespace {

void GrantPrizeModel(int id, int amount) {
    PlayerData& player = PlayerData::GetInstance();
    if (!player.chipModel_find[id])
        Finds::DiscoverChipModel(id, false, amount);
    else if (player.IsCanAddChipMaxStock(id))
        Finds::AddChipModelMaxStock(id, amount);
    else
        Trace(u"Can not add anymore stock ");
}

void GrantPrizeEquipment(const RegiEquipmentData& equipment, int amount) {
    PlayerData& player = PlayerData::GetInstance();
    if (!player.regi_equip_find[equipment.id_]) {
        Finds::DiscoverRegiEquipment(equipment.id_, true);
    } else {
        // Each list in regi_equip_process is raised and capped at maxProcess_: 3 held plus 2 won
        // with a maximum of 4 leaves 4.
        for (std::vector<int>& held : player.regi_equip_process)
            held[equipment.id_] = std::min(held[equipment.id_] + amount, equipment.maxProcess_);
    }
    player.flg_game.Set(PlayerData::GAME_SHOW_AVAILABLE_REGI_EQUIP);
}

}  // namespace

CompetitionPrize CompetitionPrize::ForWinning(const CompeRewardData& reward, int kind) {
    if (kind == CompeRewardData::REWARD_TYPE_MONEY) return {kind, reward.winRewardMoney_};
    if (kind == CompeRewardData::REWARD_TYPE_KPOINT) return {kind, reward.winRewardPoint_};
    if (kind != CompeRewardData::REWARD_TYPE_CHIP) return {kind, reward.winReward_value_};
    // Equipment is looked up only when no model has the chip id, so Grant can never hand out both.
    const ChipModel* model = Data::chipModel.Find(reward.winReward_ChipId_);
    return {kind, reward.winReward_value_, model,
            model ? nullptr : Data::regiEquipmentData.Find(reward.winReward_RegiId_)};
}

CompetitionPrize CompetitionPrize::ForTakingPart(const CompeRewardData& reward, int kind) {
    return {.kind = kind, .amount = reward.paticipateReward_value_, .isForTakingPart = true};
}

CompetitionPrize CompetitionPrize::Main(const CompeRewardData& reward) {
    CompetitionPrize prize = ForWinning(reward, reward.winReward_type_);
    // ForWinning takes money and points from fields of their own; here winReward_value_ replaces
    // that amount whatever the type.
    prize.amount = reward.winReward_value_;
    return prize;
}

void CompetitionPrize::Grant() const {
    if (model) GrantPrizeModel(model->id_, amount);
    if (equipment) GrantPrizeEquipment(*equipment, amount);
    if (kind == CompeRewardData::REWARD_TYPE_MONEY) AppData::AddMoney(amount, true);
    if (kind == CompeRewardData::REWARD_TYPE_IDEA) AppData::AddIdea(amount, true);
    if (kind == CompeRewardData::REWARD_TYPE_KPOINT) AppData::AddKPoint(amount, true);
    if (isForTakingPart)
        PlayerData::GetInstance().flg_game.Set(PlayerData::GAME_MONTHLY_COMPETITION_PATICIPATE_REWARD_GET);
}

}  // namespace game
