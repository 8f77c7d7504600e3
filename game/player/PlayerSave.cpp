// The player's two blocks of a save. The order of the fields is their stored form.

#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/shell/Util.h"
#include "game/state/SaveFields.h"

namespace game {
namespace {

// How long the lists are that have no count.
constexpr int kFirstModels = 1004, kFirstProductTypes = 17;

// One list serves both directions: Serialize passes a const player with a FieldWriter, Deserialize
// a mutable one with a FieldReader. So the two can't differ in order, and a field is added for
// both at once.
void StoreFields(auto& p, auto& io) {
    io.Rows(p.layout_find_);
    io(p.alt_layout_, p.alt_layout_cnt_);
    io.Rows(p.uniform_find_);
    // These lists have one entry per store. The number is the length they have in a save that
    // keeps no count for them, so it must not follow the table when that grows.
    io.CountedRows(Define::MAX_MAP, p.map_find_, p.map_owed_areaId_, p.map_layout_, p.map_uniformType_,
                   p.map_maxAppearCustomer_, p.map_topic_);

    io(p.offset_topic_anim_frame_);
    // Queues of structs need a lambda that names the members, and their order there is part of the
    // stored form too.
    io.Queue(p.offset_topic_l_, [&](auto& e) { io(e.mapId, e.type, e.offset); });
    io(p.offset_money_anim_frame_);
    io.Queue(p.offset_money_l_);
    io(p.offset_idea_anim_frame_);
    io.Queue(p.offset_idea_l_);
    io(p.offset_kPoint_anim_frame_);
    io.Queue(p.offset_kPoint_l_);
    io(p.dream_popup_anim_frame_);
    io.Queue(p.dream_popup_l_, [&](auto& e) { io(e.customerId, e.dreamIndex, e.productId); });
    io(p.garbage_popup_anim_frame_);
    io.Queue(p.garbage_popup_l_, [&](auto& e) { io(e.rewardType, e.itemId, e.rewardValue); });
}

void PeopleFields(auto& p, auto& io) {
    io.Rows(p.area_find, p.area_bought_, p.area_expand_lv_, p.area_expand_maxLv_, p.residence_find,
            p.customer_find);
    io.CountedRows(Define::MAX_MAP, p.customerInStore_);
    io(p.customerEnterStoreRateOffset_, p.customerEnterStoreRateOffsetTime_);
    io.Queue(p.customer_regularBonus_queue_l_);
    io.Queue(p.customer_logInfo_, [&](auto& e) {
        io(e.areaId_, e.customerId_, e.income_, e.productId_, e.chipModelId_, e.logId_);
    });
    io.Rows(p.clerk_find);
    io(p.clerk_paramUp_num_, p.clerk_lvup_month_count_, p.competition_clerkInfo_, p.competition_shelfInfo_,
       p.competition_month_count_, p.competition_current_id_, p.competition_current_reward_id_,
       p.competition_win_num_, p.competition_lose_num_, p.competition_player_score_offset_);
}

void PossessionFields(auto& p, auto& io) {
    io.Rows(p.menu_find);
    io(p.flg_newMark);
    io.CountedRows(kFirstModels, p.chipModel_stock, p.chipModel_find, p.chipModel_store);
    // Goes by product type and not by model, hence the other length; HaveTablesGrown compares both
    // with the tables.
    io.CountedRows(kFirstProductTypes, p.shelfType_find);
    io.CountedRows(kFirstModels, p.chipModel_reappear_hour, p.peddlerChipModel_buyNum_);
    io.Rows(p.pedderItem_reappear_hour, p.peddlerItem_maxStock, p.product_find);
    io(p.product_monthly_param_upgrade_, p.product_overall_param_upgrade_);
    io.Queue(p.product_hitName_l_);
    io(p.product_hitName_win_cnt_);
    io.Rows(p.regi_equip_find, p.regi_equip_process, p.spRack_find, p.spRack_exist, p.spRack_buildable,
            p.spRack_store, p.spRack_numActivate, p.spRack_isBuilt, p.alliance_nego_find);
    io(p.alliance_nego_num);
    io.Rows(p.item_find, p.item_procession, p.item_store);
    io(p.item_use_cnt_);
    io.Rows(p.type_find_, p.customerGroup_find_, p.regularReward_find_, p.pr_find_);
}

void ProgressFields(auto& p, auto& io) {
    io(p.current_annualSalesId_, p.flg_fever, p.fever_value_, p.fever_frame_, p.total_fever_,
       p.fever_showAddPoint_, p.fever_addPoint_, p.fever_addPoint_frame_, p.fever_current_value_);
    io(p.flg_eventAct, p.flg_game, p.sky_frame_cnt, p.cnt_middleWindow, p.flg_initMiddleWindow,
       p.flg_initAnnualReport, p.flg_initSeasonRanking, p.flg_initAnnualSales, p.flg_initClerkShiftStart,
       p.flg_initClerkSalary, p.flg_initAreaShare);
    io(p.sort_customerList, p.sort_allianceList, p.sort_marzelList, p.sort_productList, p.sort_clerkList,
       p.sort_developList, p.sort_hireClerkTask, p.sort_hireClerkConpany, p.marzelBuyMode,
       p.achievement_finish_num_, p.flg_rup_);
    io(p.now_hiring, p.hire_mapId_, p.hire_areaId_, p.hire_task_, p.hire_company_, p.hire_cnt_);
    io.Object(p.tBonus_jump);
    io(p.tBonus_jumpCnt, p.businessValue_, p.businessGoalValue_, p.businessWeek_, p.businessAdd_,
       p.businessValueMiddleWindow_, p.businessNotNormalCnt_, p.nowWeather_, p.nextWeather_,
       p.nowWeather_point_);
    io(p.saleRanking_lv_, p.saleRanking_opponentId_, p.saleRanking_oppenent_score_, p.purchaseAnim_frame_,
       p.annualHighScore_);
    io.Rows(p.negotiation_id_);
    io(p.reserveInt_, p.reserveLong_, p.reserveBool_);
}

// Takes io by value because the callers pass a temporary, which auto& couldn't bind. The four
// parts share it by reference, one going on where the other ended, so their order counts as well.
void PlayerFields(auto& p, auto io) {
    StoreFields(p, io);
    PeopleFields(p, io);
    PossessionFields(p, io);
    ProgressFields(p, io);
}

void RecordFields(auto& p, auto io) {
    io.CountedRows(Define::MAX_MAP, p.player_income_);
    io(p.player_best_profit, p.three_years_best_profit_, p.three_years_worst_profits_,
       p.player_best_regi_sales_, p.player_best_monthly_sales_, p.player_best_monthly_customerCome_);
    io.CountedRows(Define::MAX_MAP, p.annual_sales_, p.monthly_ideaGet_, p.monthly_kPpointGet_,
                   p.monthly_customerCome_, p.monthly_allProduct_sell_num_, p.monthly_allProduct_sales_,
                   p.overall_allProduct_sell_num_, p.overall_allProduct_sales_, p.currentRankUpSales_);
}

// For ids that may be missing, with -1 as their stored form. Ids that must name a row are looked
// up with Find directly.
bool IsRowOrNone(const auto& table, int id) {
    return id == -1 || table.Find(id);
}

void CheckPopups(const PlayerData& p) {
    for (const PlayerData::DreamPopup& dream : p.dream_popup_l_) {
        const CustomerData* customer = Data::customerData.Find(dream.customerId);
        // The customer is tested first, since && then stops before dream_ is read through a null
        // pointer. There is no exception for -1 here, unlike for the item below.
        RequireInSave(customer && Lib::CheckLength(customer->dream_, dream.dreamIndex) &&
                          Data::productData.Find(dream.productId),
                      u"dream");
    }
    for (const PlayerData::GarbagePopup& found : p.garbage_popup_l_)
        RequireInSave(IsRowOrNone(Data::itemData, found.itemId), u"found item");
}

void CheckContest(const PlayerData& p) {
    RequireInSave(IsRowOrNone(Data::compeData, p.competition_current_id_) &&
                      IsRowOrNone(Data::compeRewardData, p.competition_current_reward_id_),
                  u"contest");
    const auto& clerk = p.competition_clerkInfo_;
    // Skips the entry when no contest runs and no clerk is entered. With the flag set, a clerk of
    // -1 goes on to the checks; with the flag clear, a clerk of 5 does too.
    if (!p.flg_game.Has(PlayerData::GAME_IS_COMPETING) && clerk[PlayerData::COMPE_CLERK::ID] == -1) return;
    const std::int64_t shelf = p.competition_shelfInfo_[PlayerData::COMPE_SHELF::CHIPID];
    // map_find_ has an entry per store, so its length limits the id of the map.
    RequireInSave(Data::clerkData.Find(clerk[PlayerData::COMPE_CLERK::ID]) &&
                      Lib::CheckLength(p.map_find_, clerk[PlayerData::COMPE_CLERK::MAPID]) &&
                      Data::chipModel.Find(static_cast<int>(shelf)),
                  u"entry for a contest");
}

}  // namespace

void PlayerData::Serialize(OutputStream& stream) const {
    PlayerFields(*this, FieldWriter(stream));
}

void PlayerData::Deserialize(InputStream& stream) {
    // Reads straight into this object, so after an exception it is left partly or wholly
    // overwritten.
    PlayerFields(*this, FieldReader(stream));
    // Brings each inner list to one entry per equipment: missing ones become 0, a surplus is cut.
    // It has to follow the reading, which fills both lists.
    for (std::vector<int>& held : regi_equip_process)
        held.resize(regi_equip_find.size());
    CheckLoaded();
}

void PlayerData::SerializeRecord(OutputStream& stream) const {
    RecordFields(*this, FieldWriter(stream));
}

void PlayerData::DeserializeRecord(InputStream& stream) {
    // No CheckLoaded here: it looks at none of the fields in this block.
    RecordFields(*this, FieldReader(stream));
}

bool PlayerData::HaveTablesGrown() {
    // One difference is enough, and a table that shrank counts as well: 1005 or 1003 chip models
    // instead of 1004 give true.
    return CountStores() != Define::MAX_MAP || Data::chipModel.Size() != kFirstModels ||
           GetTotalProductType() != kFirstProductTypes;
}

/// Whatever is used as an index later.
void PlayerData::CheckLoaded() const {
    RequireInSave(IsRowOrNone(Data::layoutData, alt_layout_), u"layout");
    RequireInSave(IsRowOrNone(Data::annualSalesData, current_annualSalesId_), u"sales target");
    // Relies on the lists that were read being at least CountStores() long.
    for (int mapId = 0; mapId < CountStores(); mapId++) {
        // A closed store has the area -1, but needs a valid layout and uniform all the same.
        RequireInSave(IsRowOrNone(Data::areaData, map_owed_areaId_[mapId]), u"area");
        RequireInSave(Data::layoutData.Find(map_layout_[mapId]), u"layout");
        RequireInSave(Data::clerkUniformData.Find(map_uniformType_[mapId]), u"uniform");
    }
    // The type indexes a store's row of map_topic_; row 0 is measured for all stores.
    for (const MapTopic& rise : offset_topic_l_)
        RequireInSave(Lib::CheckLength(map_topic_, rise.mapId) && Lib::CheckLength(map_topic_[0], rise.type),
                      u"topic");
    for (const int customerId : customer_regularBonus_queue_l_)
        RequireInSave(Data::customerData.Find(customerId), u"regular");
    for (const IncomeLogInfo& entry : customer_logInfo_) {
        // Just the customer must exist. RegistCustomerLog itself writes -1 as the remark when
        // there is no product or none fits, and as the area of a closed store.
        RequireInSave(
            Data::customerData.Find(entry.customerId_) && IsRowOrNone(Data::areaData, entry.areaId_) &&
                IsRowOrNone(Data::productData, entry.productId_) &&
                IsRowOrNone(Data::chipModel, entry.chipModelId_) && IsRowOrNone(Data::logData, entry.logId_),
            u"income log");
    }
    // Both values are positions in WEATHER, so -1 isn't allowed for either.
    RequireInSave(Lib::CheckLength(WEATHER, nowWeather_) && Lib::CheckLength(WEATHER, nextWeather_),
                  u"weather");
    CheckPopups(*this);
    CheckContest(*this);
}

}  // namespace game
