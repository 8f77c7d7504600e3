/*
 * Gives a new playthrough its per-row lists, sized by the loaded tables and filled with false or
 * 0, and holds the weather names.
 */
#include "game/state/PlayerState.h"

#include "game/data/Data.h"

namespace game {

// The order follows WEATHER_SUNNY = 0 to WEATHER_SNOW = 3.
constinit const std::array<Text, 4> PlayerState::WEATHER{u"晴れ", u"曇り", u"雨", u"雪"};

PlayerState::PlayerState() {
    SizeByTable(Data::layoutData, layout_find_);
    SizeByTable(Data::clerkUniformData, uniform_find_);
    SizeByTable(Data::areaData, area_find, area_bought_, area_expand_lv_, area_expand_maxLv_, annual_sales_);
    SizeByTable(Data::residenceData, residence_find);
    SizeByTable(Data::customerData, customer_find);
    SizeByTable(Data::clerkData, clerk_find);
    SizeByTable(Data::menuData, menu_find);
    // peddlerChipModel_buyNum_ has an entry for each chip model, not for each row of peddlerData,
    // which sizes the two lists after it.
    SizeByTable(Data::chipModel, chipModel_stock, chipModel_find, chipModel_store, chipModel_reappear_hour,
                peddlerChipModel_buyNum_);
    SizeByTable(Data::peddlerData, pedderItem_reappear_hour, peddlerItem_maxStock);
    SizeByTable(Data::productData, product_find);
    SizeByTable(Data::regiEquipmentData, regi_equip_find);
    // Must come after regi_equip_find is sized, or each store would get an empty vector; with 8
    // rows each store gets 8 zeros.
    regi_equip_process.fill(std::vector<int>(regi_equip_find.size()));
    SizeByTable(Data::spRackData, spRack_find, spRack_exist, spRack_buildable, spRack_store, spRack_isBuilt,
                spRack_numActivate);
    SizeByTable(Data::allianceNegotiationData, alliance_nego_find);
    SizeByTable(Data::itemData, item_find, item_store, item_procession);
    SizeByTable(Data::typeData, shelfType_find, type_find_);
    SizeByTable(Data::customerGroupData, customerGroup_find_);
    SizeByTable(Data::regularRewardData, regularReward_find_);
    SizeByTable(Data::promoteData, pr_find_);
}

}  // namespace game
