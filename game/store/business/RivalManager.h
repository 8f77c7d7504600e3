#pragma once

#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "game/state/PlayerState.h"

#include <array>
#include <vector>

namespace game {

class RivalData;

/// The rival store of each area, and the battle of monthly sales against the one next door.
class RivalManager {
  public:
    static constexpr int NONE = -1, WIN = 0, LOSE = 1;
    static constexpr int REQUIRE_WIN = 3;
    enum Flag : int { FLAG_ANNUAL_BATTLE_END = 1 };
    /// The slots of an area's record.
    struct RIVAL {
        static constexpr int ID = 0, STORE_NUM = 1, EXPAND_LV = 2, EXPAND_MAXLV = 3, MAX = 4;
    };
    using Record = std::array<int, RIVAL::MAX>;
    using MonthlyTable = PerStore<PerMonth<int>>;

    static RivalManager& GetInstance();
    void Reset() { *this = {}; }
    void NewGame();

    /// Closes the map's rival store, and opens that of its area's own rival.
    void Init(int mapId);
    void Appear(int mapId, int rivalId, bool showAnimation);
    void ReOpenRivalStore(int mapId, bool sound);
    void CloseRivalStore(int mapId);

    void Update(int /*frames*/) {}
    void UpdateMonth();
    void UpdateYear();

    void StartBattle();
    void CancelBattle();
    /// By this month's sales. Returns whether the player won.
    bool JudgeMonth();
    void RegistBattleResult(bool playerWon);
    void UpdateBattleResult();
    void EndBattle(bool playerWon);
    int GetAnnualWinCount() const;
    int GetAnnualLoseCount() const;

    void RegistRivalCustomerCome(int mapId);
    int GetRivalRandomSales(int mapId) const;
    void RegisterRivalSales(int mapId, int amount);
    /// -1: all months, all maps.
    int GetRivalCustomerComeNum(int month, int mapId) const;
    int GetRivalSales(int month, int mapId) const;

    /// -1 without a rival.
    int GetMapRivalId(int mapId) const;
    /// Of the area that owns the map.
    bool IsOpenOnMap(int mapId) const;
    int GetRivalStoreNum(const RivalData& rival) const;
    std::vector<RivalData*> GatAppearRivalList() const;
    /// Gives it an area without a store of the player's; returns that, or -1.
    int SetRivalInfo(const RivalData& rival);
    std::vector<int> GetBattlingRivalId() const;
    std::vector<std::vector<int>> GetBattlingRivalClerkId() const;

    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);

    int rival_appear_num_ = 0;
    // By area
    PerStore<int> rival_win_num_;
    PerStore<bool> isOpen_;
    PerStore<Record> rivals_ = NoRivals();
    // By map and month
    MonthlyTable monthly_rival_customerCome_, monthly_rival_sales_;

    bool isBattle_ = false;
    int battleMonth_ = 0;  // results that have been judged
    PerMonth<int> winLose_{NONE, NONE, NONE, NONE};
    bool isRegistResult_ = false;  // one waits to be judged
    FlagSet<Flag> flag_;

  private:
    RivalManager() = default;
    static PerStore<Record> NoRivals() {
        PerStore<Record> records;
        records.fill({-1, -1, 0, 0});
        return records;
    }
    void ResetRecord(int areaId);
    void ClearResults();
    void StopBattle();
};

}  // namespace game
