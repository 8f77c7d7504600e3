#pragma once

#include "game/Prelude.h"

#include <cstdint>
#include <vector>

namespace game {

/// The rules of the awards at the end of the year. Their state lives in the records of the special rewards.
class SaleRankingManager {
  public:
    static constexpr int RESULT_RANK = 0, RESULT_PASSEDNUM = 1;
    static constexpr int WINNER_NONE = -1, WINNER_GOOD = 0, WINNER_EXCELLENCE = 1, WINNER_GRANDPRIX = 2,
                         WINNER_SPECIAL = 3;

    static SaleRankingManager& GetInstance();
    void NewGame();
    // The three rivals of the year
    static void InitSaleRankingOpponentId();
    static void InitSaleRankingOppnentScore();
    void UpdateMonth() { UpdateMonthSpecial(); }
    void UpdateMonthSpecial();
    void UpdateYear();

    /// Whether the year's score admits the store.
    bool Ch_canAppear() const;
    /// The prize that it reaches.
    int GetWinnerResult2() const;
    /// Judges how clean the store was, and returns the special awards that are earned and not yet handed out.
    std::vector<int> GetSpecialRewardList();
    /// What the ceremony has awarded: the prize that it reaches, and a special award or -1.
    void HandOver(int winner, int specialId, const Text& storeName) const;
    int GetRewardMoney(int winner) const;
    /// `kind`: SpecialRewardData::OVER or UNDER.
    static bool Compare(std::int64_t a, std::int64_t b, int kind) noexcept;

  private:
    SaleRankingManager() = default;
};

}  // namespace game
