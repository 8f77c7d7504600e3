#include "game/turn/OldBooks.h"

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/map/MapManager.h"

namespace game {
namespace {

using Books = decltype(PlayerState::player_income_);
using YearBook = PlayerState::YearBook;

/// Only one store sells at a time.
bool HasSales(const YearBook& year) {
    return std::ranges::any_of(year[PlayerState::REPORTTYPE_BENEFIT],
                               [](const auto& month) { return month[PlayerState::REPORT_PLUS] > 0; });
}

/// The one that is shown, then by their newest buildings.
PerStore<int> LatestFirst() {
    PerStore<int> stores{};
    PerStore<std::int64_t> newest{};
    for (int mapId = 0; mapId < CountStores(); mapId++) {
        stores[mapId] = mapId;
        for (const Building* building : MapManager::GetInstance().GetMap(mapId).Buildings())
            newest[mapId] = std::max(newest[mapId], building->uId_);
    }
    newest[S::CurrentMapId()] = std::numeric_limits<std::int64_t>::max();
    std::ranges::sort(stores, std::greater(), [&](int mapId) { return newest[mapId]; });
    return stores;
}

/// Of those that are over.
int BestMonthlyProfit(Books books) {
    books[S::CurrentMapId()][PlayerState::REPORTYEAR_CURRENT][PlayerState::REPORTTYPE_BENEFIT][S::Month()] =
        {};
    std::int64_t best = 0;
    for (const auto& years : books) {
        for (const YearBook& year : years) {
            for (const auto& month : year[PlayerState::REPORTTYPE_BENEFIT])
                best = std::max(best, month[PlayerState::REPORT_PLUS] - month[PlayerState::REPORT_MINUS]);
        }
    }
    return SaturatedInt(best);
}

}  // namespace

/// A store that was left has kept its last two years where they were, and each later year added them to its
/// own. They go to where they belong. Of the years before those, no month is known that could hold the
/// record.
void SortOldBooks() {
    PlayerData& player = PlayerData::GetInstance();
    Books& books = player.player_income_;
    // Once: after a move two stores have sold in the same year, and that is right.
    if (std::exchange(player.reserveBool_, true)) return;
    const auto soldLastYear = [](const auto& years) {
        return HasSales(years[PlayerState::REPORTYEAR_PREVIOUS]);
    };
    if (std::ranges::count_if(books, soldLastYear) < 2) return;

    player.player_best_profit = std::min(player.player_best_profit, BestMonthlyProfit(books));
    // The next report finds these anew.
    player.three_years_best_profit_ = player.three_years_worst_profits_ = 0;
    // It was won by such a sum, and hasn't been given yet.
    SpecialRewardData& award = Data::specialRewardData[SpecialRewardData::SALES_OVER];
    if (!award.isFinish() && player.player_best_monthly_sales_ < award.condition_) award.SetCompleted(false);

    const Books old = std::exchange(books, {});
    const int shown = S::CurrentMapId;
    books[shown][PlayerState::REPORTYEAR_CURRENT] = old[shown][PlayerState::REPORTYEAR_CURRENT];
    int year = PlayerState::REPORTYEAR_PREVIOUS;
    for (const int mapId : LatestFirst()) {
        for (const int own : {PlayerState::REPORTYEAR_PREVIOUS, PlayerState::REPORTYEAR_TWO_YEARS_AGO}) {
            if (year < PlayerState::REPORTYEAR_END && HasSales(old[mapId][own]))
                books[mapId][year++] = old[mapId][own];
        }
    }
}

}  // namespace game
