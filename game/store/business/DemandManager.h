#pragma once

#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "game/Prelude.h"

#include <array>

namespace game {

class Building;
class Customer;

/// What the customers of each shift are after this month, which grows out of last month's promotion.
class DemandManager {
  public:
    static constexpr int DEMAND_NONE = -1;

    static DemandManager& GetInstance();
    void Reset() { *this = {}; }
    bool Init() { return true; }
    void NewGame() { Reset(); }
    /// In the first week of a month, after the promotion's.
    void UpdateWeek();
    void UpdateHour();

    /// Shift -1: the present one.
    int GetCurrentDemandId(int shift = -1) const;
    int GetNextMonthDemandOccureRate(int productIndex) const;
    /// -1: all stores.
    void UpdateMapShelfDemand(int mapId);
    void UpdateShelfDemandFlag(Building& shelf);
    /// Pays an idea for a product in demand; returns how many.
    int GetDemandReward(int productId);
    /// The same for what the customer has bought, from the first product in demand on.
    void GetDemandReward(const Customer& human);

    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);

    std::array<int, 4> demandId_{DEMAND_NONE, DEMAND_NONE, DEMAND_NONE, DEMAND_NONE};  // by shift

  private:
    DemandManager() = default;
    /// -1: none.
    int DemandedSubType() const;
    bool PaysIdeas() const;
};

}  // namespace game
