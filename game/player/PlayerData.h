#pragma once

#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "game/state/PlayerState.h"

namespace game {

class AreaData;
class Building;
class ChipModel;
class Human;
class LayoutData;

/// The player's side of a playthrough: finds, stores, economy, weather, books. Not to be touched before the
/// tables are loaded.
///
/// A store is given by its map id. Where a store or a month may be -1, that means all of them.
class PlayerData : public PlayerState {
  public:
    static PlayerData& GetInstance();
    PlayerData(const PlayerData&) = delete;
    PlayerData& operator=(const PlayerData&) = delete;

    /// Found, and in an area. False for anything that is no store.
    bool IsOpen(int mapId) const noexcept {
        return GetAreaId(mapId) != -1 && map_find_[static_cast<std::size_t>(mapId)];
    }
    /// -1 for a closed store and for anything that is none.
    int GetAreaId(int mapId) const noexcept {
        return mapId >= 0 && mapId < std::ssize(map_owed_areaId_)
                   ? map_owed_areaId_[static_cast<std::size_t>(mapId)]
                   : -1;
    }
    /// Of the store that is shown.
    AreaData& CurrentArea() const;
    /// The one in force there.
    LayoutData& GetLayout(int mapId) const;
    /// Sets a bit of flg_eventAct; true when it wasn't set.
    bool FirstTime(EventAct eventAct) noexcept {
        const bool first = !flg_eventAct.Has(eventAct);
        flg_eventAct.Set(eventAct);
        return first;
    }

    // --- A new game (PlayerStart.cpp) --------------------------------------------------------------------

    /// As if it were constructed anew, books and counters included.
    void Reset();
    void Init() {}
    /// After the maps and the people.
    void NewGame();
    /// Opens the slot for the store that begins in the area of the same number.
    void InitStore(int mapId);
    void InitClerk();
    void InitProduct();
    void InitSpRack();
    void InitItem();
    void InitSaleRankingOpponentId();
    void InitSaleRankingOppnentScore();
    static void InitBuildingParameter(int mapId);

    // --- Time (PlayerTime.cpp) ---------------------------------------------------------------------------

    /// Each step of the simulation.
    void Update(int add = 0);
    /// Once the store of a second game has been set up: until then the tutorial has the word. All their gifts
    /// come together.
    void RewardCarriedOverRegulars();
    // When one begins (Calendar.cpp); where several do: week, hour, year, month.
    void Update_hour();
    void Update_week();
    void Update_month();
    void Update_year();
    /// Shortly before a month ends.
    void Update_priMiddleWindow();

    // Whether it is due
    static bool ChAnnualReport();
    static bool Ch_AnnualSales();
    static bool Ch_seasonRanking();
    static bool Ch_ClerkShiftStart();
    static bool Ch_ClerkSalary();
    static bool Ch_AreaShareMoney();

    void ChangeMapAltLayout(int layoutId, int duration);
    void ResetMapAltLayOut();

    // --- Economy, weather and fever (PlayerClimate.cpp) --------------------------------------------------

    void Update_business();
    int GetBusinessGrade() const;
    /// To the top of that grade.
    void ChangeBusiness(int business);
    void SetBusinessValue_middleWindow();
    bool IsWet() const noexcept { return nowWeather_ == WEATHER_RAIN || nowWeather_ == WEATHER_SNOW; }
    /// Draws tomorrow's.
    void ChangeWeather();
    void SetNowWeather();

    void UpdateFever();
    void StartFever();
    int GetMaxFeverValue() const;
    /// For a FEVERID_*. Returns the points that it makes.
    int AddFeverPoint(int id, int value);

    // --- Topics, caches and the income log (PlayerStores.cpp) --------------------------------------------

    int GetMapTopic(int mapId, int topicType = -1) const;
    void SetMapTopic(int mapId, int type, int value);
    void ResetMapTopic(int mapId);
    /// An animated rise counts when its flash has run.
    void AddMapTopic(int mapId, int type, int offset, bool flg_animate);
    void UpdateMapTopic(int mapId, int type, bool flg_animate);
    void UpdateMapTopicAnimation();
    void InitMapTopic(int mapId);

    void UpdateMapSellingProduct(int mapId);
    void UpdateMapShelfTotalCharm(int mapId);
    void UpdateClerkTotalWill();
    void UpdateMapParameter();
    static void InitPurchase(int mapId);

    void RegistCustomerLog(const Human& human, int income, int productId, int chipModelId);
    /// The same for a customer of a store.
    void RegistCustomerLog(int mapId, int customerId, int income, int productId, int chipModelId);
    void UpdateBottomBarCustomerLog();
    void AddCustomerDreamPopup(int customerId, int dreamIndex, int productId);
    void AddPlayerGarbagePopup(int rewardType, int itemId, int rewardValue);

    // --- Finds and possessions (PlayerDiscovery.cpp) -----------------------------------------------------

    // With `notice` some of them put up an information bar.
    void DiscoverItem(int id, bool notice = false);
    void DiscoverArea(int id, bool notice = false);
    void DiscoverResidence(int id, bool notice = false);
    void DiscoverLayout(int id, bool notice = false);
    void DiscoverPromote(int id, bool notice = false);
    void DiscoverType(int id, bool notice = false);
    void DiscoverCustomerGroup(int id, bool notice = false);
    void DiscoverClerk(int clerkId, bool notice = false);
    void DiscoverSpRack(int id, bool notice = false);
    void DiscoverCustomer(int customerId);
    void DiscoverRegularReward(int id, bool notice = false);
    void DiscoverProduct(int productId, int startCount = 0, bool notice = false);
    void DiscoverMenu(int id, bool notice = false, bool newGame = false);
    /// Amount -1: the model's starting number.
    void DiscoverChipModel(int chipId, bool notice = false, int amount = -1);
    void DiscoverRegiEquipment(int equipId, bool notice = false);

    /// As many as one can hold.
    void ReceiveItem(int itemId, int count);
    void SetFlgItemStore(int itemId);
    /// Offers what the rank allows.
    void Ch_NewMarzelItem();
    void SetFlgSpRack(int spRackId);
    int GetMarzelMoneyTrade() const;
    int GetMarzelIdeaTrade() const;
    /// Held of one item; for -1 of those that fit the building; without one of a kind of items.
    int GetTotalItemNum(int itemId, int itemType = -1, const Building* building = nullptr) const;
    bool IsCanAddChipMaxStock(int chipId) const;
    int GetMaxChipModelStock(int chipId) const;
    void AddChipModelMaxStock(int chipId, int amount = -1);
    static bool ChChipExist(int chipId);
    void AddPeddlerItemMaxStock(int itemId, int amount);
    static bool IsCleanMiniGameReleased();
    static void ReleaseCleanMiniGame();
    void EndHireClerk();

    /// Found, and its type may be sold.
    bool Ch_ProductUnlock(int productId) const;
    static int GetTotalProductType();
    /// By name, filtered by sort_productList.
    std::vector<ProductData*> GetProductList(bool caller = false) const;
    int GetSellableProductNum(int mapId, const ChipModel& model, bool excludeNowSelling) const;
    int GetNewAvailableProductNum(const ChipModel& model) const;

    // --- Books, counters and records (PlayerBooks.cpp); sums saturate ------------------------------------

    /// Into this month under a REPORTTYPE_*; with `benefit` into the profit as well.
    void AddReportMonthPlus(int mapId, std::int64_t value, int category, bool benefit);
    void AddReportMonthMinus(int mapId, std::int64_t value, int category, bool benefit);
    /// Pays for what isn't a running cost: it is booked beside the profit.
    void Invest(std::int64_t price, int category = REPORTTYPE_ELSE);
    /// Of this year's month, in all stores.
    std::int64_t GetInvestments(int month) const;
    std::int64_t GetMonthlyReportInfo(int category, int side, int month, int mapId) const;
    /// Of this year, or of the four months that end with `startMonth`.
    std::int64_t GetAnnualSales(int mapId, int startMonth = -1) const;
    std::int64_t GetLastYearAnnualSales(int mapId) const;
    /// Raises the records of profit.
    void CalculateMonthlyProfit();
    /// For a game of an earlier version (OldBooks.cpp).
    void SortOldBooks();

    void RegistIdeaGet(int mapId, int num);
    void RegistKPointGet(int mapId, int num);
    void RegistCustomerCome(int mapId);
    void RegistSellProductNum(int mapId, int num);
    void RegistProductSales(int mapId, int sales);
    int GetIdeaGet(int month, int mapId) const;
    int GetKPointGet(int month, int mapId) const;
    int GetCustomerComeNum(int month, int mapId) const;
    int GetSellProductNum(int month, int mapId) const;
    int GetProductSales(int month, int mapId) const;
    std::int64_t GetOverallSellProductNum(int mapId) const;
    std::int64_t GetOverallProductSales(int mapId) const;

    void AddProductMonthlyParamUpgrade(int param, int value);
    void AddProductOverallParamUpgrade(int param, int value);
    int GetProductMonthlyParamUpgrade(int param) const;
    int GetProductAnnualParamUpgrade(int param) const;
    int GetProductOverallParamUpgrade(int param) const;

    void IncreaseEnterStoreRate(int duration, int rate);

    void UpdateBestSales(int income);
    void UpdateBestMonthlySales();
    void UpdateBestMonthlyCustomerCome(int mapId);

    // --- Counts over what has been found (PlayerCounts.cpp) ----------------------------------------------

    int GetTotalStoreUnlock() const;
    int GetTotalStoreOwned() const;
    int GetTotalAreaGoalPassed() const;
    int GetAreaGoalCompltedNum() const;
    int GetTotalRegularCustomer() const;
    int GetTotalProductFind() const;
    int GetTotalProductDevelop() const;
    int GetMaxProductQuality() const;
    int GetMaxProductCharm() const;
    int GetMaxSellingProductQuality(int mapId) const;
    int GetTotalProductChangedName() const;
    /// Comparer 0 to 5: >, >=, <=, <, ==, !=
    static int GetTotalQualifyProductByPopularity(int value, int comparer);
    static int GetTotalQualifyProductBySubject(int value, int comparer);
    static int GetTotalSoldOut();

    // --- Rank (PlayerRank.cpp) ---------------------------------------------------------------------------

    void RegistRankUpSales(int mapId, int sales);
    /// Starts the countdown when the sales suffice.
    void Ch_RankUp(int mapId, bool force) const;
    void UpdateRankUp();
    /// Once it has counted to the end.
    void ShowRankUp();
    void RankUp();
    int GetCurrentRankUpSales(int mapId) const;
    std::array<double, ANNUAL_CATEGOTY::MAX> GetAnnualScore() const;

    // --- Saving (PlayerSave.cpp) -------------------------------------------------------------------------

    /// The block SAVEB_PLAYERDATA. Reading throws for damaged data.
    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);
    /// The block SAVEB_RECORD: books, records and counters. What was read before an error stays.
    void SerializeRecord(OutputStream& stream) const;
    void DeserializeRecord(InputStream& stream);

  private:
    PlayerData() = default;

    void CheckLoaded() const;
};

}  // namespace game
