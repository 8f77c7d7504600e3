#pragma once

#include "game/state/PlayerState.h"

/// The rank that the stores' sales have brought, and the year's score.
namespace game::StoreRank {

void RegistRankUpSales(int mapId, int sales);
/// Starts the countdown when the sales suffice.
void Ch_RankUp(int mapId, bool force);
void UpdateRankUp();
void RankUp();
int GetCurrentRankUpSales(int mapId);
std::array<double, PlayerState::ANNUAL_CATEGOTY::MAX> GetAnnualScore();

}  // namespace game::StoreRank
