#pragma once

#include "game/Prelude.h"

#include <array>
#include <optional>
#include <vector>

namespace game {

class SeasonRankingData;

/// The nation's hundred best-selling products of a season.
class SeasonRankingManager {
  public:
    static constexpr int LIST_SIZE = 100;
    /// The event of the n-th first place; -1: none.
    static constexpr int WIN_EVENT(int n) noexcept { return n >= 1 && n <= 10 ? 356 - n : -1; }

    struct SeasonProduct {
        int productId_;  // of a rival's entry, a row of the ranking table
        int sell_cnt_;
        int convenienceId_;  // an opponent; -1: the player
    };

    static SeasonRankingManager& GetInstance();
    void Reset() { *this = {}; }
    void UpdateMonth();
    void ClearHitNamingBonus();
    const std::vector<SeasonProduct>& CreateSeasonRankingList();
    std::optional<SeasonProduct> GetPlayerBestSeasonProduct() const;
    /// In points, for a place from 1; 0 outside the list.
    static int GetRewardNum(int rank);
    /// Celebrates, notes and pays for the place that the player's product has reached; -1: none.
    void Conclude(const std::optional<SeasonProduct>& entry, int rank) const;
    /// All different; one for each of the first rows.
    static std::vector<int> GetRivalSellCountList(const std::vector<SeasonRankingData*>& rows);

    std::vector<SeasonProduct> seasonRanking_l;

  private:
    SeasonRankingManager() = default;
};

}  // namespace game
