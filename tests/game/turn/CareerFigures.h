/*
 * Boils a loaded career down to a list of named numbers that can be compared with a stored table.
 * ReadPlayerAlone fills the one PlayerData from two blocks of a save, and FiguresOfTheGame then
 * reads it together with S, the tables in Data, the rivals and the current store's buildings. Both
 * work on global state, so a whole game has to be loaded first, and the figures tell of whatever
 * is loaded at that moment. Sum and SumOf turn nested lists and table columns into single numbers.
 */
#pragma once

#include "framework/world/WorldComponent.h"
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/state/S.h"
#include "game/store/business/RivalManager.h"
#include "game/store/map/Building.h"
#include "game/store/map/GameMap.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/HumanManager.h"

#include <string>
#include <utility>
#include <vector>

namespace game {

/// Of all the numbers in a list, or in lists of lists.
std::int64_t Sum(const auto& values) {
    // Whatever has a size is a list and is entered; the rest is a number and is cast. So {{1, 2},
    // {3}} gives 3 + 3 = 6, an empty list gives 0, and a list of flags gives how many are set.
    if constexpr (requires { std::size(values); }) {
        std::int64_t sum = 0;
        for (const auto& value : values)
            sum += Sum(value);
        return sum;
    } else {
        return static_cast<std::int64_t>(values);
    }
}

/// Of one field of a table's rows.
std::int64_t SumOf(const auto& rows, auto field) {
    // The field is a pointer to a member, so the rows must be objects and not pointers to them.
    // The value goes through Sum, so a field that is itself a list is added up too.
    std::int64_t sum = 0;
    for (const auto& row : rows)
        sum += Sum(row.*field);
    return sum;
}

/// The player as he was saved: without what the tables have gained since, which a load finds for him.
inline void ReadPlayerAlone(const SaveData& save) {
    // The singleton still holds the player of the load before, so it is emptied before it is read
    // anew.
    PlayerData& player = PlayerData::GetInstance();
    player.Reset();
    // Readers of saved fields go by this number when they ask whether a field is there, so it is
    // set before the two blocks are read.
    S::SavedataVersion = save.ints[SaveData::SAVEI_SAVEDATA_VERSION].Value();
    // Both blocks must be in the save. The other blocks aren't touched, so the tables, maps and
    // rivals stay as the load left them.
    InputStream state{ByteView(*save.bins[SaveData::SAVEB_PLAYERDATA])},
        records{ByteView(*save.bins[SaveData::SAVEB_RECORD])};
    player.Deserialize(state);
    player.DeserializeRecord(records);
}

using Figure = std::pair<std::string, std::int64_t>;

/// What a stored career is known by (careers/figures.txt). Two fields that had changed places would show.
inline std::vector<Figure> FiguresOfTheGame() {
    // The names and the order of the rows are part of figures.txt. The test also pairs the rows of
    // different careers by their index, so each call has to give the same rows in the same order.
    const PlayerData& p = PlayerData::GetInstance();
    const RivalManager& rivals = RivalManager::GetInstance();
    const int store = S::CurrentMapId;
    // The indexes are the store, the year, the kind of report and the season, of which 0 is the
    // one that the rows below call spring.
    const auto& spring =
        p.player_income_[store][PlayerData::REPORTYEAR_CURRENT][PlayerData::REPORTTYPE_PRODUCT][0];
    const ClerkData& clerk = Data::clerkData[0];
    // Buildings() gives pointers, but SumOf wants rows: hence a copy of the BuildingState of each
    // building in the current store.
    std::vector<BuildingState> buildings;
    for (const Building* building : MapManager::GetInstance().GetMap(store).Buildings())
        buildings.push_back(*building);
    // A sum shows that a total has changed, not which entry holds what: {1, 0} and {0, 1} both
    // give 1. Stamina and will are therefore also taken from a single clerk, the one in row 0.
    return {
        {"game of the slot", S::GameNumber()},
        {"rank", S::Rank()},
        {"money", S::Money()},
        {"ideas", S::Idea()},
        {"shopping points", S::Kpoint()},
        {"knowledge", S::Knowledge()},
        {"cleanliness", S::TotalCleanliness()},

        {"layouts found", Sum(p.layout_find_)},
        {"uniforms found", Sum(p.uniform_find_)},
        {"topics", Sum(p.map_topic_)},
        {"areas found", Sum(p.area_find)},
        {"expansions", Sum(p.area_expand_lv_)},
        {"most expansions", Sum(p.area_expand_maxLv_)},
        {"customers found", Sum(p.customer_find)},
        {"clerks found", Sum(p.clerk_find)},
        {"contests won", p.competition_win_num_},
        {"models to build", Sum(p.chipModel_stock)},
        {"models found", Sum(p.chipModel_find)},
        {"types for shelves", Sum(p.shelfType_find)},
        {"hours until models", Sum(p.chipModel_reappear_hour)},
        {"models of the peddler", Sum(p.peddlerChipModel_buyNum_)},
        {"products found", Sum(p.product_find)},
        {"equipment held", Sum(p.regi_equip_process)},
        {"racks found", Sum(p.spRack_find)},
        {"racks there", Sum(p.spRack_exist)},
        {"talks with partners", p.alliance_nego_num},
        {"items found", Sum(p.item_find)},
        {"items held", Sum(p.item_procession)},
        {"types found", Sum(p.type_find_)},
        {"groups found", Sum(p.customerGroup_find_)},
        {"rewards found", Sum(p.regularReward_find_)},
        {"promotions found", Sum(p.pr_find_)},
        {"fevers", p.total_fever_},
        {"achievements", p.achievement_finish_num_},
        {"economy", p.businessValue_},
        {"its goal", p.businessGoalValue_},

        {"income of spring", spring[PlayerData::REPORT_PLUS]},
        {"expenses of spring", spring[PlayerData::REPORT_MINUS]},
        {"best profit", p.player_best_profit},
        {"best of three years", p.three_years_best_profit_},
        {"worst of three years", p.three_years_worst_profits_},
        {"best sales at a till", p.player_best_regi_sales_},
        {"best sales of a season", p.player_best_monthly_sales_},
        {"best visits of a season", p.player_best_monthly_customerCome_},
        {"sales of last year", Sum(p.annual_sales_)},
        {"ideas of this year", Sum(p.monthly_ideaGet_)},
        {"points of this year", Sum(p.monthly_kPpointGet_)},
        {"visits of this year", Sum(p.monthly_customerCome_)},
        {"units of this year", Sum(p.monthly_allProduct_sell_num_)},
        {"sales of this year", Sum(p.monthly_allProduct_sales_)},
        {"units ever", Sum(p.overall_allProduct_sell_num_)},
        {"sales ever", Sum(p.overall_allProduct_sales_)},
        {"sales since the last rank", Sum(p.currentRankUpSales_)},
        {"high score", p.annualHighScore_},

        {"customers: visits", SumOf(Data::customerData, &CustomerData::num_comeStore_)},
        {"customers: purchases", SumOf(Data::customerData, &CustomerData::num_buyProduct_)},
        {"clerks: levels", SumOf(Data::clerkData, &ClerkData::lv_)},
        {"clerks: experience", SumOf(Data::clerkData, &ClerkData::cl_exp_)},
        {"first clerk: stamina", clerk.cl_stamina_},
        {"first clerk: will", clerk.cl_will_},
        {"products: levels", SumOf(Data::productData, &ProductData::lv_)},
        {"products: units ever", SumOf(Data::productData, &ProductData::overall_sell_count_)},
        {"models: experience", SumOf(Data::chipModel, &ChipModel::exp_)},

        {"shelves: charm", SumOf(buildings, &BuildingState::charm)},
        {"shelves: quality", SumOf(buildings, &BuildingState::quality)},
        {"shelves: prices", SumOf(buildings, &BuildingState::income)},
        {"shelves: costs", SumOf(buildings, &BuildingState::purchase)},
        {"shelves: products", SumOf(buildings, &BuildingState::sellProductId)},
        {"shelves: stock", SumOf(buildings, &BuildingState::stock)},
        {"shelves: most stock", SumOf(buildings, &BuildingState::stock_max)},
        {"shelves: income", SumOf(buildings, &BuildingState::report_month_plus)},
        {"shelves: customers", SumOf(buildings, &BuildingState::report_month_customer)},
        {"shelves: units", SumOf(buildings, &BuildingState::report_month_sellCount)},
        {"people", std::ssize(HumanManager::GetInstance().GetAllHumanInMap(store))},

        {"rivals beaten", Sum(rivals.rival_win_num_)},
        {"rivals: sales", Sum(rivals.monthly_rival_sales_)},
    };
}

}  // namespace game
