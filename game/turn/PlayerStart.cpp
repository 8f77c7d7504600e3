#include "game/player/PlayerData.h"

#include "base/text/Language.h"
#include "game/data/Data.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/Finds.h"
#include "game/store/Topics.h"
#include "game/store/business/AllianceManager.h"
#include "game/store/business/CompetitionManager.h"
#include "game/store/business/DemandManager.h"
#include "game/store/business/PRManager.h"
#include "game/store/business/PeddlerManager.h"
#include "game/store/business/RivalManager.h"
#include "game/store/business/SaleRankingManager.h"
#include "game/store/business/TypeDevelopManager.h"
#include "game/store/goals/AnnualSalesManager.h"
#include "game/store/goals/RegularRewardManager.h"
#include "game/store/map/MapManager.h"

namespace game {
namespace {

/// discover(id) for the rows that a game begins with.
template <class Row, class Discover>
void ForInitialRows(const TableView<Row>& table, Discover discover) {
    for (const Row& row : table) {
        if (row.Check(Row::FLAG_INIT)) discover(row.id_);
    }
}

void DevelopStartLevels() {
    TypeDevelopManager& developer = TypeDevelopManager::GetInstance();
    for (const TypeData& type : Data::typeData) {
        for (int level = type.lv_; level < type.start_lv_ && !developer.IsMaxLv(type.id_); level++)
            developer.TypeLevelUp(type.id_);
    }
}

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

void PlayerData::Reset() {
    static_cast<PlayerState&>(*this) = PlayerState();
}

void PlayerData::NewGame() {
    Trace(u"=-=-=-=-=-=-=-=-= NEW GAME -=-=-=-=-=-=-=-=");
    ForInitialRows(Data::layoutData, [&](int id) { Finds::DiscoverLayout(id); });
    ForInitialRows(Data::clerkUniformData, [&](int id) { uniform_find_[id] = true; });
    for (int mapId = 0; mapId < CountStores(); mapId++)
        InitStore(mapId);
    area_bought_[0] = true;
    map_maxAppearCustomer_[0] = Data::areaData[0].GetRandomAppearNum();
    ForInitialRows(Data::residenceData, [&](int id) { Finds::DiscoverResidence(id); });
    InitClerk();
    ForInitialRows(Data::menuData, [&](int id) { Finds::DiscoverMenu(id, false, true); });
    ForInitialRows(Data::chipModel, [&](int id) { Finds::DiscoverChipModel(id); });
    InitProduct();
    ForInitialRows(Data::regiEquipmentData, [&](int id) { Finds::DiscoverRegiEquipment(id); });
    InitSpRack();
    InitItem();
    ForInitialRows(Data::typeData, [&](int id) { Finds::DiscoverType(id); });
    ForInitialRows(Data::customerGroupData, [&](int id) { Finds::DiscoverCustomerGroup(id); });
    ForInitialRows(Data::promoteData, [&](int id) { Finds::DiscoverPromote(id); });

    businessValue_ = 25;
    nextWeather_ = WEATHER_SUNNY;
    SetNowWeather();
    hire_mapId_ = S::CurrentMapId;
    hire_areaId_ = GetAreaId(hire_mapId_);
    InitSaleRankingOpponentId();
    InitSaleRankingOppnentScore();
    DevelopStartLevels();
    negotiation_id_.fill(-1);
    StartManagers();
    for (int mapId = 0; mapId < CountStores(); mapId++) {
        MapManager::InitBuildingParameter(mapId);
        Topics::InitMapTopic(mapId);
    }
    flg_game.Set(GAME_TUTORIAL);
    reserveBool_ = true;  // no old books
}

void PlayerData::InitStore(int mapId) {
    const AreaData& area = Data::areaData[mapId];
    map_find_[mapId] = true;
    map_owed_areaId_[mapId] = area.id_;
    map_maxAppearCustomer_[mapId] = -1;
    if (area.Check(AreaData::FLAG_INIT)) Finds::DiscoverArea(area.id_);
    area_expand_maxLv_[area.id_] = area.GetMaxStoreExpandLv();
}

void PlayerData::InitClerk() {
    SizeByTable(Data::clerkData, clerk_find);
    ForInitialRows(Data::clerkData, [&](int id) { Finds::DiscoverClerk(id); });
    for (ClerkData& clerk : Data::clerkData) {
        if (clerk.Check(ClerkData::FLAG_INIT_IN_CONTRACT)) clerk.SetFlag2(ClerkData::FLAG2_INCONTRACT);
        clerk.InitPreLevelUpParameter(true, false);
    }
}

void PlayerData::InitProduct() {
    SizeByTable(Data::productData, product_find);
    ForInitialRows(Data::productData, [&](int id) { Finds::DiscoverProduct(id); });
    for (ProductData& product : Data::productData)
        product.sell_name_ = Language::LT(product.name_);
}

void PlayerData::InitSpRack() {
    SizeByTable(Data::spRackData, spRack_find, spRack_exist, spRack_buildable, spRack_store, spRack_isBuilt,
                spRack_numActivate);
    ForInitialRows(Data::spRackData, [&](int id) { Finds::DiscoverSpRack(id); });
}

void PlayerData::InitItem() {
    SizeByTable(Data::itemData, item_find, item_store, item_procession);
    ForInitialRows(Data::itemData, [&](int id) { Finds::DiscoverItem(id); });
    for (ItemData& item : Data::itemData)
        item.Init();
}

void PlayerData::InitSaleRankingOpponentId() {
    std::vector<int> ids;
    for (const OpponentData& opponent : Data::opponentData)
        ids.push_back(opponent.id_);
    MyExtensions::Shuffle(ids);
    for (int i = 0; i < std::ssize(saleRanking_opponentId_); i++)
        saleRanking_opponentId_[i] = port::At(ids, i);
    const auto& chosen = saleRanking_opponentId_;
    Trace(u"SaleRanking opponent id ", chosen[0], u" , ", chosen[1], u" , ", chosen[2]);
}

void PlayerData::InitSaleRankingOppnentScore() {
    for (int i = 0; i < std::ssize(saleRanking_oppenent_score_); i++) {
        const SpecialRewardData& prize = Data::specialRewardData[SpecialRewardData::GOOD + i];
        saleRanking_oppenent_score_[i] =
            prize.ConditionValue() + prize.rivalMin_ + Util::Random(prize.rivalMax_ - prize.rivalMin_);
    }
    const auto& scores = saleRanking_oppenent_score_;
    Trace(u"SaleRanking score offset ", scores[0], u" , ", scores[1], u" , ", scores[2]);
}

}  // namespace game
