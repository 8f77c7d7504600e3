/*
 * Draws up the rivals' sales for a season, finds the player's own entry and rewards the place it
 * took. seasonRanking_l holds rivals only; the player's entry is returned apart from it, and the
 * rank is passed in to Conclude by the caller. The player's entry is built from
 * season_sell_count_, which UpdateMonth sets to 0, so it has to be taken before that.
 */
#include "game/store/business/SeasonRankingManager.h"

#include "base/text/Language.h"
#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/map/MapManager.h"

namespace game {

SeasonRankingManager& SeasonRankingManager::GetInstance() {
    static SeasonRankingManager instance;
    return instance;
}

// The date isn't checked here: each call starts a new count.
void SeasonRankingManager::UpdateMonth() {
    Trace(u"SEASON CHANGE");
    for (ProductData& product : Data::productData)
        product.season_sell_count_ = 0;
    PlayerData::GetInstance().flg_initSeasonRanking = false;
}

void SeasonRankingManager::ClearHitNamingBonus() {
    const std::vector<ProductData*> hits = RecordsOf(Data::productData, [](const ProductData& product) {
        return PlayerData::GetInstance().product_find[product.id_] && product.IsHitNaming();
    });
    for (ProductData* product : hits) {
        product->SetFlag2(ProductData::FLAG2_IS_HITNAMING, false);
        product->hitNamingBonusParam_ = {};
    }
    // The buildings need an update only if some product has lost its bonus.
    if (!hits.empty()) MapManager::GetInstance().UpdateMapBuildingParameter(-1);
}

std::vector<int> SeasonRankingManager::GetRivalSellCountList(const std::vector<SeasonRankingData*>& rows) {
    constexpr int kMostFailures = 1000;
    std::vector<int> counts;
    int failures = 0;
    // A count that is already in the list is drawn again for the same row. The limit of 1000
    // failures is shared by all rows and ends the loop when no new number can be found: if two
    // rows can only give 50, the result stops before the second. The list can therefore be shorter
    // than the rows.
    while (counts.size() < std::min<std::size_t>(LIST_SIZE, rows.size()) && failures < kMostFailures) {
        const SeasonRankingData& row = *rows[counts.size()];
        const int low = port::At(row.saleNum_, 0), high = port::At(row.saleNum_, 1);
        // The bonus counts only in the row's own season.
        const int count = low + Util::Random(high - low) +
                          (row.season_id_ == CElapsedTime::GetSeasonId() ? row.salesbonus_ : 0);
        if (Contains(counts, count))
            failures++;
        else
            counts.push_back(count);
    }
    Trace(counts.size(), u" failed ", failures);
    return counts;
}

const std::vector<SeasonRankingManager::SeasonProduct>& SeasonRankingManager::CreateSeasonRankingList() {
    Trace(u"> CREATE SEASON RANKING");
    std::vector<SeasonRankingData*> rows =
        RecordsOf(Data::seasonRankingData, [](const SeasonRankingData&) { return true; });
    // Since the counts are drawn for the first rows, the shuffle decides which products take part.
    MyExtensions::Shuffle(rows);
    seasonRanking_l.clear();
    // Count i was drawn from rows[i], so the size of the list so far picks the matching row. The
    // entries aren't sorted here.
    for (const int count : GetRivalSellCountList(rows))
        seasonRanking_l.push_back(
            {rows[seasonRanking_l.size()]->id_, count, Util::Random(Data::opponentData.Size())});
    return seasonRanking_l;
}

/// The best seller stands for all that the stores have sold.
std::optional<SeasonRankingManager::SeasonProduct> SeasonRankingManager::GetPlayerBestSeasonProduct() const {
    const ProductData* best = nullptr;
    int total = 0;
    for (const ProductData& product : Data::productData) {
        if (!PlayerData::GetInstance().product_find[product.id_] || product.season_sell_count_ < 1) continue;
        Accumulate(total, product.season_sell_count_);
        // On a tie the earlier product stays. Sales of 30, 50 and 50 give the second product with
        // a total of 130.
        if (!best || product.season_sell_count_ > best->season_sell_count_) best = &product;
    }
    if (!best) return std::nullopt;
    Trace(u">> Player best sell num product ", best->name_, u" sell num ", total);
    return SeasonProduct{best->id_, total, -1};
}

int SeasonRankingManager::GetRewardNum(int rank) {
    const auto& rewards = Define::SEASON_RANKING_REWARD_NUMS;
    if (rank < 1 || rank > LIST_SIZE) return rewards.back();
    // Place 1 has its own reward, places 2 to 10 use index 1, 11 to 20 index 2, and so on. Places
    // 91 to 100 would reach index 10 and are held at 9, which they share with 81 to 90.
    return rewards[rank == 1 ? 0 : std::min((rank - 1) / 10 + 1, 9)];
}

void SeasonRankingManager::Conclude(const std::optional<SeasonProduct>& entry, int rank) const {
    if (!entry) ScriptEvent::ExecEvent(EventData::SEASON_NO_RANKING);
    // An entry that missed the list ends here without any event.
    if (!entry || rank == -1) return;
    PlayerData& player = PlayerData::GetInstance();
    const Text product = Language::LT(Data::productData[entry->productId_].name_);
    const Text units = Language::LT(u"<0>個", AppData::CommaSeparate(entry->sell_cnt_));
    ScriptEvent::ExecEvent(EventData::SEASON_RANKING, Concat(product, u"\t", units));
    if (player.FirstTime(PlayerData::EVENT_ACT_INIT_HITNAMING))
        ScriptEvent::ExecEvent(EventData::INIT_HIT_NAMING);
    if (rank <= 3 && player.FirstTime(PlayerData::EVENT_ACT_INIT_HITNAMING_NEWS))
        ScriptEvent::ExecEvent(EventData::INIT_HIT_NAMING_NEWS, Concat(S::strName(), u"\t", product));
    // Only a first place raises the count of wins. The first win gives event 355 and the tenth
    // 346; from the eleventh on WIN_EVENT returns -1 and no event runs.
    const int victory = rank == 1 ? WIN_EVENT(++player.product_hitName_win_cnt_) : -1;
    if (victory != -1) ScriptEvent::ExecEvent(victory, product);

    // A smaller rank is better, and -1 means that there is none yet: a best of 12 becomes 5 after
    // a fifth place.
    if (S::BestSeasonRank == -1 || S::BestSeasonRank > rank) S::BestSeasonRank = rank;
    if (const int points = GetRewardNum(rank); points > 0) AppData::AddKPoint(points, true);
}

}  // namespace game
