#pragma once

#include "base/port/Core.h"
#include "base/types/FlagSet.h"
#include "game/data/BaseData.h"
#include "game/state/JumpObj.h"

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

namespace game {

class AreaData;
class CustomerData;
class ProductData;

/// A store for each area. A town that is added brings both.
inline int CountStores() {
    return static_cast<int>(TableOf<AreaData>().Records().size());
}
/// By map id, or by area.
template <class T>
using PerStore = PerRow<AreaData, T>;

inline constexpr int kMonths = 4;
template <class T>
using PerMonth = std::array<T, kMonths>;

/// What a playthrough consists of beside the saved numbers of S and the maps. PlayerData has the operations.
///
/// Vectors that are named after a table have one entry for each of its rows from the start. Queues have no
/// counter beside them: their count is their size.
struct PlayerState {
    /// The tables must be loaded.
    PlayerState();

    /// An entry for each row, all at their first value.
    template <class Table, class... Lists>
    static void SizeByTable(const Table& table, Lists&... lists) {
        (lists.assign(table.Size(), {}), ...);
    }

    static constexpr int NEWMARK_ITEM = 1, NEWMARK_CLERK = 2, NEWMARK_ACTION = 4;

    // --- Layouts and stores ------------------------------------------------------------------------------

    std::vector<bool> layout_find_, uniform_find_;
    int alt_layout_ = -1, alt_layout_cnt_ = 0;  // shown in all stores for so many frames
    PerStore<bool> map_find_;
    PerStore<int> map_owed_areaId_;  // -1: closed
    PerStore<int> map_layout_, map_uniformType_;
    PerStore<int> map_maxAppearCustomer_;  // at once, in this time zone; -1: not drawn yet

    // --- Topics, and what waits to be shown --------------------------------------------------------------

    struct TOPICTYPE {
        static constexpr int START = 0, BUILDING_TOPIC = 1, BUILDING_CHARM = 2, ALLIANCE = 3, OTHER = 4,
                             MAX = 5;
    };
    struct MapTopic {
        int mapId = 0, type = 0, offset = 0;
    };
    struct DreamPopup {
        int customerId = 0, dreamIndex = 0, productId = 0;
    };
    struct GarbagePopup {
        int rewardType = 0, itemId = 0, rewardValue = 0;
    };

    PerStore<std::array<int, TOPICTYPE::MAX>> map_topic_;
    std::vector<MapTopic> offset_topic_l_;
    // These count only once the status bar has shown and booked them.
    std::vector<std::int64_t> offset_money_l_;
    std::vector<int> offset_idea_l_, offset_kPoint_l_;
    std::vector<DreamPopup> dream_popup_l_;
    std::vector<GarbagePopup> garbage_popup_l_;
    int offset_topic_anim_frame_ = 0, offset_money_anim_frame_ = 0, offset_idea_anim_frame_ = 0,
        offset_kPoint_anim_frame_ = 0, dream_popup_anim_frame_ = 0, garbage_popup_anim_frame_ = 0;

    // --- Areas and customers -----------------------------------------------------------------------------

    struct IncomeLogInfo {
        int areaId_ = 0, customerId_ = 0, income_ = 0;
        int productId_ = 0;    // -1: a facility was used
        int chipModelId_ = 0;  // -1: a purchase
        int logId_ = 0;        // the remark, or -1
    };
    /// The entry of the income log that the bottom bar shows.
    struct BottomBarCustomerLog {
        int IndexInCustomerLogInfo = 0;
        int Frame = 60;

        void Update() noexcept { Frame -= Frame > 0; }
        bool IsFinished() const noexcept { return Frame < 1; }
    };

    std::vector<bool> area_find, area_bought_;
    std::vector<int> area_expand_lv_, area_expand_maxLv_;
    std::vector<bool> residence_find, customer_find;
    PerStore<int> customerInStore_;
    int customerEnterStoreRateOffset_ = 0, customerEnterStoreRateOffsetTime_ = 0;  // for so many hours
    std::vector<int> customer_regularBonus_queue_l_;
    std::vector<IncomeLogInfo> customer_logInfo_;  // the oldest first

    // --- Clerks and competitions -------------------------------------------------------------------------

    struct COMPE_CLERK {
        static constexpr int ID = 0, MAPID = 1, SCORE = 2, MAX = 3;
    };
    struct COMPE_SHELF {
        static constexpr int CHIPID = 0, UID = 1, SCORE = 2, MAX = 3;
    };
    struct REWARD_TYPE {
        static constexpr int GOOD = 0, EXCELLENCE = 1, GRANDPRIX = 2, MAX = 3;
    };

    std::vector<bool> clerk_find;
    int clerk_paramUp_num_ = 0, clerk_lvup_month_count_ = 0;
    std::array<int, COMPE_CLERK::MAX> competition_clerkInfo_{-1, -1, -1};
    std::array<std::int64_t, COMPE_SHELF::MAX> competition_shelfInfo_{-1, -1, -1};
    int competition_month_count_ = 0, competition_current_id_ = -1, competition_current_reward_id_ = -1;
    int competition_win_num_ = 0, competition_lose_num_ = 0, competition_player_score_offset_ = 0;

    bool now_hiring = false;
    int hire_mapId_ = -1, hire_areaId_ = -1, hire_task_ = -1, hire_company_ = -1, hire_cnt_ = -1;

    // --- Finds and possessions ---------------------------------------------------------------------------

    static constexpr int kProductParams = 5;  // charm, quality, stock, price, purchase price

    std::vector<bool> menu_find;
    int flg_newMark = 0;               // a bit for each entry of the menu
    std::vector<int> chipModel_stock;  // -2: unlimited
    std::vector<bool> chipModel_find, chipModel_store;
    std::vector<bool> shelfType_find;  // by product type: may be set on shelves
    std::vector<int> chipModel_reappear_hour, peddlerChipModel_buyNum_;
    std::vector<int> pedderItem_reappear_hour, peddlerItem_maxStock;
    std::vector<bool> product_find;
    PerMonth<std::array<int, kProductParams>> product_monthly_param_upgrade_{};
    std::array<int, kProductParams> product_overall_param_upgrade_{};
    std::vector<int> product_hitName_l_;
    int product_hitName_win_cnt_ = 0;
    std::vector<bool> regi_equip_find;
    PerStore<std::vector<int>> regi_equip_process;  // units held

    std::vector<bool> spRack_find, spRack_exist, spRack_buildable, spRack_store, spRack_isBuilt;
    std::vector<int> spRack_numActivate;
    std::vector<bool> alliance_nego_find;
    int alliance_nego_num = 0;
    std::vector<bool> item_find, item_store;
    std::vector<int> item_procession;
    int item_use_cnt_ = 0;
    std::vector<bool> type_find_, customerGroup_find_, regularReward_find_, pr_find_;
    int current_annualSalesId_ = -1;

    // --- Fever -------------------------------------------------------------------------------------------

    static constexpr int FEVER_MAX_FRAME = 30 * 144, FEVER_CUTIN_FRAME = 45, FEVER_ADD_POINT_FRAME = 30;
    static constexpr int FEVERID_REGULAR = 0, FEVERID_SELLPRODUCT = 1, FEVERID_IDEAGET = 2,
                         FEVERID_KPOINTGET = 3, FEVERID_KNOWLEDGE = 4, FEVERID_NEWSTORE = 5,
                         FEVERID_CLOSESTORE = 6, FEVERID_DESTROYSHELF = 7, FEVERID_RIVAL_APPEAR = 8,
                         FEVERID_EVENT = 9, FEVERID_BUILD_SHELF = 10, FEVERID_SLOT = 11;

    bool flg_fever = false;
    int fever_value_ = 0, fever_frame_ = 0, total_fever_ = 0;
    bool fever_showAddPoint_ = false;
    int fever_addPoint_ = 0, fever_addPoint_frame_ = 0;
    int fever_current_value_ = 0;  // the points gathered

    // --- Books and records -------------------------------------------------------------------------------

    static constexpr int REPORTYEAR_CURRENT = 0, REPORTYEAR_PREVIOUS = 1, REPORTYEAR_TWO_YEARS_AGO = 2,
                         REPORTYEAR_END = 3;
    static constexpr int REPORTTYPE_PR = 0, REPORTTYPE_BUILDING = 1, REPORTTYPE_PRODUCT = 2,
                         REPORTTYPE_PRODUCT_INIT = 3, REPORTTYPE_CLERK = 4, REPORTTYPE_CLERK_HIRE = 5,
                         REPORTTYPE_ELSE = 6, REPORTTYPE_BENEFIT = 7, REPORTTYPE_END = 8;
    static constexpr int REPORT_PLUS = 0, REPORT_MINUS = 1, REPORT_END = 2;
    struct ANNUAL_CATEGOTY {
        static constexpr int SALES = 0, SHARESALES = 1, RANK = 2, ACHEIVEMENT = 3, REGULAR = 4, MAX = 5;
    };

    /// [category][month][side]
    using YearBook = std::array<PerMonth<std::array<std::int64_t, REPORT_END>>, REPORTTYPE_END>;
    /// [store][month], of this year
    using MonthlyCounter = PerStore<PerMonth<int>>;

    PerStore<std::array<YearBook, REPORTYEAR_END>> player_income_;
    int player_best_profit = 0, three_years_best_profit_ = 0, three_years_worst_profits_ = 0;
    int player_best_regi_sales_ = 0, player_best_monthly_sales_ = 0, player_best_monthly_customerCome_ = 0;
    std::vector<int> annual_sales_;  // by area, of the last whole year
    MonthlyCounter monthly_ideaGet_, monthly_kPpointGet_, monthly_customerCome_, monthly_allProduct_sell_num_,
        monthly_allProduct_sales_;
    PerStore<std::int64_t> overall_allProduct_sell_num_, overall_allProduct_sales_;
    PerStore<int> currentRankUpSales_;
    std::int64_t annualHighScore_ = 0;

    // --- Flags and settings ------------------------------------------------------------------------------

    /// What has happened once.
    enum EventAct : int {
        EVENT_ACT_ENDING = 1,
        EVENT_ACT_INIT_REGULAR_UP = 1 << 1,
        EVENT_ACT_INIT_NONROUTE_GROUND = 1 << 2,
        EVENT_ACT_INIT_RIVAL_APPEAR = 1 << 3,
        EVENT_ACT_INIT_RIVAL0_BATTLE = 1 << 4,
        EVENT_ACT_INIT_RIVAL1_BATTLE = 1 << 5,
        EVENT_ACT_INIT_RIVAL2_BATTLE = 1 << 6,
        EVENT_ACT_INIT_COMPETITION = 1 << 7,
        EVENT_ACT_INIT_SPRACK = 1 << 8,
        EVENT_ACT_INIT_CAN_NOT_PAY = 1 << 9,
        EVENT_ACT_INIT_FEVER = 1 << 10,
        EVENT_ACT_INIT_CLAIM = 1 << 11,
        EVENT_ACT_INIT_ALLIANCE_SUCCESS = 1 << 12,
        EVENT_ACT_INIT_ALLIANCE_FAIL = 1 << 13,
        EVENT_ACT_INIT_CLERK_LVUP = 1 << 14,
        EVENT_ACT_INIT_MONEY_MINUS = 1 << 15,
        EVENT_ACT_INIT_NEW_PRODUCT_DEVELOP = 1 << 16,
        EVENT_ACT_INIT_HITNAMING = 1 << 17,
        EVENT_ACT_INIT_RIVAL_LOSE = 1 << 18,
        EVENT_ACT_INIT_HITNAMING_NEWS = 1 << 19,
        EVENT_ACT_INIT_PEDDLER = 1 << 20,
        EVENT_ACT_INIT_DELIVERY = 1 << 21,
        EVENT_ACT_INIT_SLOT = 1 << 22,
        EVENT_ACT_INIT_PURCHASE_OUT = 1 << 23,
        EVENT_ACT_INIT_RARE_CUSTOMER = 1 << 24,
        EVENT_ACT_INIT_CUSTOMER_DREAM_ITEM_BOUGHT = 1 << 25
    };
    enum GameFlag : int {
        GAME_RANK_TOP = 1 << 1,
        GAME_SHOW_BEST_PROFIT = 1 << 3,
        GAME_COMPLETE_ALL_TUTORIAL = 1 << 4,
        GAME_SHOW_MIDDLE_WINDOW = 1 << 5,
        GAME_SHOW_RIVAL_BATTLE = 1 << 6,
        GAME_SHOW_AVAILABLE_REGI_EQUIP = 1 << 7,
        GAME_COMPLETE_MAIN_COMPETITION = 1 << 8,
        GAME_SHOW_WEEKLY_HITNAMING = 1 << 9,
        GAME_IS_COMPETING = 1 << 10,
        GAME_CAN_COMPETITION = 1 << 11,
        GAME_CAN_NEGOTIATE_ALLIANCE = 1 << 12,
        GAME_TUTORIAL = 1 << 13,
        GAME_MONTHLY_DELIVERED = 1 << 14,
        GAME_PEDDLER_SHOP = 1 << 15,
        GAME_ALL_TYPEDATA_LV_MAX = 1 << 16,
        GAME_SHOW_MONTHLY_PURCHASE = 1 << 17,
        GAME_ALL_PEDDLER_ITEM_BOUGHT = 1 << 18,
        GAME_IN_REPLACE_STATE = 1 << 19,
        GAME_ANNUAL_SALES_REGISTERED = 1 << 20,
        GAME_MONTHLY_COMPETITION_PATICIPATE_REWARD_GET = 1 << 21,
        GAME_MONTHLY_CLERK_SALARY_PAID = 1 << 22,
        GAME_MINIGAME_ENABLE = 1 << 23
    };
    static constexpr int MIDDLEWINDOW_MODE_REPORT = 0, MIDDLEWINDOW_MODE_SALE = 1;
    /// The last is how many frames before a month's end the interim window opens.
    static constexpr std::array<int, 7> middleWindow_animeTime{20, 60, 120, 121, 240, 241, 360};
    /// When they are due: week * 100 + percent of that week.
    static constexpr int ANNUALREPORT = 370, ANNUALSALES = 300, SEASONRANKING = 400;
    struct MARZEL_BUYMODE {
        static constexpr int SINGLE = 0, MULTIPLE = 1, MAX = 2;
    };

    FlagSet<EventAct> flg_eventAct;
    FlagSet<GameFlag> flg_game;
    int sky_frame_cnt = 0;  // 0 day to 540 night
    int cnt_middleWindow = 0;
    // Done already in this period
    bool flg_initMiddleWindow = false, flg_initAnnualReport = false, flg_initSeasonRanking = false,
         flg_initAnnualSales = false, flg_initClerkShiftStart = false, flg_initClerkSalary = false,
         flg_initAreaShare = false;
    int sort_customerList = 0, sort_allianceList = 0, sort_marzelList = 0, sort_productList = 0,
        sort_clerkList = 0, sort_developList = 0, sort_hireClerkTask = 0, sort_hireClerkConpany = 0;
    int marzelBuyMode = 0, achievement_finish_num_ = 0;
    std::array<bool, 4> flg_rup_{};
    JumpObj tBonus_jump{0, 30000, 5, 60};  // all icons over the map bounce with it
    int tBonus_jumpCnt = 0;

    // --- Economy and weather -----------------------------------------------------------------------------

    static constexpr int BUSINESS_LOW = 0, BUSINESS_NORMAL = 1, BUSINESS_HIGH = 2, BUSINESS_BUBBLE = 3;
    static constexpr int WEATHER_SUNNY = 0, WEATHER_CLOUD = 1, WEATHER_RAIN = 2, WEATHER_SNOW = 3;
    static constexpr std::array<int, 3> NOWWEATHER_RATE{70, 20, 10};
    static const std::array<Text, 4> WEATHER;

    int businessValue_ = 0, businessGoalValue_ = 0;  // 0 to 100
    int businessWeek_ = 0, businessAdd_ = 0;         // weeks to the next goal, and the step of each
    int businessValueMiddleWindow_ = 0;              // the forecast
    int businessNotNormalCnt_ = 0;
    int nowWeather_ = 0, nextWeather_ = 0;
    std::array<int, 3> nowWeather_point_{2500, 100, 50};  // weights of sun, cloud and rain

    // --- The rest that is saved --------------------------------------------------------------------------

    int saleRanking_lv_ = 0;
    std::array<int, 3> saleRanking_opponentId_{}, saleRanking_oppenent_score_{};
    int purchaseAnim_frame_ = 0;  // left of the popups of a delivery
    std::array<int, 3> negotiation_id_{};
    int reserveInt_ = 0;
    std::int64_t reserveLong_ = 0;
    bool reserveBool_ = false;

    // --- Not saved ---------------------------------------------------------------------------------------

    struct ALLIANCE_INFO {
        static constexpr int ALLIANCEID = 0, MAPID = 1, XI = 2, YI = 3, MAX = 4;
    };

    int business_revise = 0;              // corrects the next draw of the economy's goal
    int tmp_count_ = 0;                   // frames left of the hint about register equipment
    std::array<bool, 4> showDebugInfo{};  // of the screen, the customers, the clerks, the buildings
    PerStore<std::vector<ProductData*>> sellProduct_;  // one entry for each slot
    PerStore<int> sellProductMaxQuality_, shelfTotalCharm_, clerkTotalWill_;
    std::vector<CustomerData*> carryOverRegularCustomer_l;
    std::vector<int> template_productId_l;
    std::optional<BottomBarCustomerLog> CurrentBottomBarCustomerLog;
};

}  // namespace game
