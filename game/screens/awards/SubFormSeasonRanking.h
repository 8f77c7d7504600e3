/*
 * Splits the ranking screen in two: a base class with the plain values that the layout table
 * reads, and a subclass that computes them, animates the list and reacts to input.
 */
#pragma once

#include "game/screens/base/SubFormEx.h"
#include "game/store/business/SeasonRankingManager.h"

namespace game {

class SubFormSeasonRanking : public SubFormEx {
  public:
    // Also the uid that the elements of a row name as their parent in the layout table, so both
    // have to change together.
    static constexpr int kList = 4;
    struct Row {
        Text rankText_, productName_, sellCount_;
        int productImgId_ = 0;
        bool isPlayer_ = false;
    };

    SubFormSeasonRanking();

    std::vector<Row> rows_;
    Text playerRankText_ = u"0", playerSellCount_ = u"0";
    bool showPlayerRank_ = false, rewardTextVisible_ = false;
    int rewardNum_ = 0, effectFrame_ = 0;
};

/// Ranks the day's units among the nation's stores. The reward is paid as it closes.
class SubFormSeasonRankingSub : public SubFormSeasonRanking {
  public:
    static constexpr int LIST_ANIM = 120;

    bool Init() override;
    bool Update() override;
    bool OnClick(Key::ID keyId) override;
    bool OnSelectedScrollList(int /*id*/) override { return false; }
    void OnFinish() override;

    int playerRank = -1;  // from 1

  private:
    using SeasonProduct = SeasonRankingManager::SeasonProduct;

    void InitSeasonRankingList();
    Row MakeRow(const SeasonProduct& entry, int place) const;
    void ClimbToPlayer();

    // Empty when the player has no entry; the panel then says so instead of giving a rank.
    std::optional<SeasonProduct> playerSeasonProduct_;
    int effectCount_ = 0;
};

}  // namespace game
