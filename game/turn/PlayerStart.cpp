/*
 * Brings the player, the tables and the managers into the state in which a new game begins.
 * NewGame sets up the stores first, then clerks, products, racks and items, whose lists must have
 * their length before anything is discovered, and then lets FindInitialRows go through the tables
 * for whatever is still unmarked. Start levels, managers, buildings and topics build on these
 * finds and follow in that order. FindFirst does the discovering throughout and passes over rows
 * already found, so a table may be visited twice.
 */
#include "game/turn/PlayerStart.h"

#include "base/text/Language.h"
#include "game/data/Data.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/Finds.h"
#include "game/store/Shorthand.h"
#include "game/store/Topics.h"
#include "game/store/business/AllianceManager.h"
#include "game/store/business/CompetitionManager.h"
#include "game/store/business/DemandManager.h"
#include "game/store/business/PRManager.h"
#include "game/store/business/PeddlerManager.h"
#include "game/store/business/SaleRankingManager.h"
#include "game/store/business/TypeDevelopManager.h"
#include "game/store/goals/AnnualSalesManager.h"
#include "game/store/goals/RegularRewardManager.h"

namespace game {
namespace {

// The list is indexed by id, so it must be as long as the table. It is looked at anew for each
// row, so a row that an earlier discovery has marked meanwhile is skipped. Setting the mark is
// left to discover.
template <class Row, class Discover>
void FindFirst(const TableView<Row>& table, const std::vector<bool>& found, Discover discover) {
    for (const Row& row : table) {
        if (row.Check(Row::FLAG_INIT) && !found[row.id_]) discover(row.id_);
    }
}

// A type at level 1 that starts at 3 is raised twice, for levels 1 and 2; one already at its start
// level isn't raised. The loop ends early when the type has reached its highest level.
void DevelopStartLevels() {
    TypeDevelopManager& developer = TypeDevelopManager::GetInstance();
    for (const TypeData& type : Data::typeData) {
        for (int level = type.lv_; level < type.start_lv_ && !developer.IsMaxLv(type.id_); level++)
            developer.TypeLevelUp(type.id_);
    }
}

// Called after the finds, the weather and the start levels, so each manager begins with these in
// place.
void StartManagers() {
    AllianceManager::GetInstance().NewGame();
    RivalManager::GetInstance().NewGame();
    SaleRankingManager::GetInstance().NewGame();
    PeddlerManager::GetInstance().NewGame();
    AnnualSalesManager::GetInstance().NewGame();
    RegularRewardManager::GetInstance().NewGame();
    PRManager::GetInstance().NewGame();
    DemandManager::GetInstance().NewGame();
    CompetitionManager::GetInstance().NewGame();
}

}  // namespace

void PlayerStart::NewGame() {
    PlayerData& player = Player();
    Trace(u"=-=-=-=-=-=-=-=-= NEW GAME -=-=-=-=-=-=-=-=");
    for (int mapId = 0; mapId < CountStores(); mapId++)
        InitStore(mapId);
    // Only the first store starts with a bought area and a drawn limit. This has to follow the
    // loop, because InitStore would set the limit back to -1.
    player.area_bought_[0] = true;
    player.map_maxAppearCustomer_[0] = Data::areaData[0].GetRandomAppearNum();
    InitClerk();
    // Discovers the menu with other arguments than FindInitialRows does; the later pass skips what
    // is marked by then.
    FindFirst(Data::menuData, player.menu_find, [](int id) { Finds::DiscoverMenu(id, false, true); });
    InitProduct();
    InitSpRack();
    InitItem();
    FindInitialRows();

    player.businessValue_ = 25;
    // Set before SetNowWeather, the same step that opens each month.
    player.nextWeather_ = PlayerData::WEATHER_SUNNY;
    player.SetNowWeather();
    player.hire_mapId_ = S::CurrentMapId;
    // InitStore must have given the stores their areas by now.
    player.hire_areaId_ = player.GetAreaId(player.hire_mapId_);
    SaleRankingManager::InitSaleRankingOpponentId();
    SaleRankingManager::InitSaleRankingOppnentScore();
    DevelopStartLevels();
    // Ids begin at 0, so an empty place is marked with -1.
    player.negotiation_id_.fill(-1);
    StartManagers();
    // Within each store the buildings get their parameters before the topics are set up.
    for (int mapId = 0; mapId < CountStores(); mapId++) {
        MapManager::InitBuildingParameter(mapId);
        Topics::InitMapTopic(mapId);
    }
    player.flg_game.Set(PlayerData::GAME_TUTORIAL);
    // SortOldBooks returns at once when it finds this set.
    player.reserveBool_ = true;  // no old books
}

// Clerks, products, racks and items have been through their own setup in NewGame, so here only
// rows still unmarked are discovered. Calling it again adds nothing that is already found.
void PlayerStart::FindInitialRows() {
    PlayerData& player = Player();
    FindFirst(Data::layoutData, player.layout_find_, [](int id) { Finds::DiscoverLayout(id); });
    // Uniforms have no discovery step, so the mark is set directly.
    FindFirst(Data::clerkUniformData, player.uniform_find_, [&](int id) { player.uniform_find_[id] = true; });
    FindFirst(Data::residenceData, player.residence_find, [](int id) { Finds::DiscoverResidence(id); });
    FindFirst(Data::clerkData, player.clerk_find, [](int id) { Finds::DiscoverClerk(id); });
    FindFirst(Data::menuData, player.menu_find, [](int id) { Finds::DiscoverMenu(id); });
    FindFirst(Data::chipModel, player.chipModel_find, [](int id) { Finds::DiscoverChipModel(id); });
    FindFirst(Data::productData, player.product_find, [](int id) { Finds::DiscoverProduct(id); });
    FindFirst(Data::regiEquipmentData, player.regi_equip_find,
              [](int id) { Finds::DiscoverRegiEquipment(id); });
    FindFirst(Data::spRackData, player.spRack_find, [](int id) { Finds::DiscoverSpRack(id); });
    FindFirst(Data::itemData, player.item_find, [](int id) { Finds::DiscoverItem(id); });
    FindFirst(Data::typeData, player.type_find_, [](int id) { Finds::DiscoverType(id); });
    FindFirst(Data::customerGroupData, player.customerGroup_find_,
              [](int id) { Finds::DiscoverCustomerGroup(id); });
    FindFirst(Data::promoteData, player.pr_find_, [](int id) { Finds::DiscoverPromote(id); });
    // The initial flag alone isn't enough for a customer: a row that isn't enabled stays unfound.
    // The same goes for the regular rewards below.
    FindFirst(Data::customerData, player.customer_find, [](int id) {
        if (Data::customerData[id].Check(CustomerData::FLAG_ENABLE)) Finds::DiscoverCustomer(id);
    });
    FindFirst(Data::regularRewardData, player.regularReward_find_, [](int id) {
        if (Data::regularRewardData[id].Check(RegularRewardData::FLAG_ENABLE))
            Finds::DiscoverRegularReward(id);
    });
}

// The store's number is also the row of its first area, so the area table needs at least as many
// rows as there are stores.
void PlayerStart::InitStore(int mapId) {
    PlayerData& player = Player();
    const AreaData& area = Data::areaData[mapId];
    player.map_find_[mapId] = true;
    player.map_owed_areaId_[mapId] = area.id_;
    // Stays -1 until a number is drawn, by NewGame for store 0 and by the calendar's DrawCrowds
    // for the others.
    player.map_maxAppearCustomer_[mapId] = -1;
    // Every store is marked as found, but its area only if it has the initial flag.
    if (area.Check(AreaData::FLAG_INIT)) Finds::DiscoverArea(area.id_);
    player.area_expand_maxLv_[area.id_] = area.GetMaxStoreExpandLv();
}

void PlayerStart::InitClerk() {
    // Without its length the list couldn't be asked about the first id.
    PlayerState::SizeByTable(Data::clerkData, Player().clerk_find);
    FindFirst(Data::clerkData, Player().clerk_find, [](int id) { Finds::DiscoverClerk(id); });
    for (ClerkData& clerk : Data::clerkData) {
        // Being found and being under contract are separate: a clerk may start with one and not
        // the other.
        if (clerk.Check(ClerkData::FLAG_INIT_IN_CONTRACT)) clerk.SetFlag2(ClerkData::FLAG2_INCONTRACT);
        clerk.InitPreLevelUpParameter(true, false);
    }
}

void PlayerStart::InitProduct() {
    PlayerState::SizeByTable(Data::productData, Player().product_find);
    FindFirst(Data::productData, Player().product_find, [](int id) { Finds::DiscoverProduct(id); });
    for (ProductData& product : Data::productData)
        product.sell_name_ = Language::LT(product.name_);
}

void PlayerStart::InitSpRack() {
    PlayerData& player = Player();
    // All lists of the racks get their length together, before the first discovery, so none is
    // still short when a rack is found.
    PlayerState::SizeByTable(Data::spRackData, player.spRack_find, player.spRack_exist,
                             player.spRack_buildable, player.spRack_store, player.spRack_isBuilt,
                             player.spRack_numActivate);
    FindFirst(Data::spRackData, player.spRack_find, [](int id) { Finds::DiscoverSpRack(id); });
}

void PlayerStart::InitItem() {
    PlayerData& player = Player();
    PlayerState::SizeByTable(Data::itemData, player.item_find, player.item_store, player.item_procession);
    FindFirst(Data::itemData, player.item_find, [](int id) { Finds::DiscoverItem(id); });
    // Every item is initialised, whether it was found or not.
    for (ItemData& item : Data::itemData)
        item.Init();
}

}  // namespace game
