#pragma once

#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "game/state/PlayerState.h"

namespace game {

class AreaData;
class ChipModel;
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

    /// As if it were constructed anew, books and counters included.
    void Reset();
    void Init() {}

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
    /// For so many steps, in all stores.
    void ChangeMapAltLayout(int layoutId, int duration);
    void ResetMapAltLayOut();
    /// Sets a bit of flg_eventAct; true when it wasn't set.
    bool FirstTime(EventAct eventAct) noexcept {
        const bool first = !flg_eventAct.Has(eventAct);
        flg_eventAct.Set(eventAct);
        return first;
    }
    void EndHireClerk();
    static bool IsCleanMiniGameReleased();
    static void ReleaseCleanMiniGame();

    // --- Economy, weather and fever (PlayerClimate.cpp) --------------------------------------------------

    void Update_business();
    int GetBusinessGrade() const;
    /// To the top of that grade.
    void ChangeBusiness(int business);
    void SetBusinessValue_middleWindow();
    // What the exchanges give at its grade
    int GetMarzelMoneyTrade() const;
    int GetMarzelIdeaTrade() const;
    bool IsWet() const noexcept { return nowWeather_ == WEATHER_RAIN || nowWeather_ == WEATHER_SNOW; }
    /// Draws tomorrow's.
    void ChangeWeather();
    void SetNowWeather();

    void UpdateFever();
    void StartFever();
    int GetMaxFeverValue() const;
    /// For a FEVERID_*. Returns the points that it makes.
    int AddFeverPoint(int id, int value);

    // --- The income log and the popups (PlayerLog.cpp) ---------------------------------------------------

    /// Of a customer of a store.
    void RegistCustomerLog(int mapId, int customerId, int income, int productId, int chipModelId);
    void UpdateBottomBarCustomerLog();
    /// The entry that the bottom bar shows. False, with an entry of zeros, when the log doesn't have it.
    bool TryGetLog(IncomeLogInfo& log) const;
    void AddCustomerDreamPopup(int customerId, int dreamIndex, int productId);
    void AddPlayerGarbagePopup(int rewardType, int itemId, int rewardValue);

    // --- Books, counters and records (PlayerBooks.cpp); sums saturate ------------------------------------

    /// Into this month under a REPORTTYPE_*; with `benefit` into the profit as well.
    void AddReportMonthPlus(int mapId, std::int64_t value, int category, bool benefit);
    void AddReportMonthMinus(int mapId, std::int64_t value, int category, bool benefit);
    /// Pays for what isn't a running cost: it is booked beside the profit.
    void Invest(std::int64_t price, int category);
    std::int64_t GetMonthlyReportInfo(int category, int side, int month, int mapId) const;
    /// Of this year, or of the four months that end with `startMonth`.
    std::int64_t GetAnnualSales(int mapId, int startMonth = -1) const;
    std::int64_t GetLastYearAnnualSales(int mapId) const;
    /// Raises the records of profit.
    void CalculateMonthlyProfit();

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

    // --- What has been found (PlayerCounts.cpp) ----------------------------------------------------------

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

    /// Found, and its type may be sold.
    bool Ch_ProductUnlock(int productId) const;
    static int GetTotalProductType();
    /// By name, filtered by sort_productList.
    std::vector<ProductData*> GetProductList(bool caller = false) const;
    int GetSellableProductNum(int mapId, const ChipModel& model, bool excludeNowSelling) const;
    int GetNewAvailableProductNum(const ChipModel& model) const;
    bool IsCanAddChipMaxStock(int chipId) const;
    int GetMaxChipModelStock(int chipId) const;

    // --- Saving (PlayerSave.cpp) -------------------------------------------------------------------------

    /// The block SAVEB_PLAYERDATA. Reading throws for damaged data.
    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);
    /// The block SAVEB_RECORD: books, records and counters. What was read before an error stays.
    void SerializeRecord(OutputStream& stream) const;
    void DeserializeRecord(InputStream& stream);
    /// Since the first saves. Only then their lists need a count.
    static bool HaveTablesGrown();

  private:
    PlayerData() = default;

    void CheckLoaded() const;
};

}  // namespace game
