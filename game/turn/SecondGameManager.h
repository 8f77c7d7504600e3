#pragma once

#include "game/data/ProgressTables.h"

#include <array>
#include <vector>

namespace game {

class CustomerData;

/// What a finished playthrough leaves in the system record, and what of it the next one takes over.
class SecondGameManager {
  public:
    static SecondGameManager& GetInstance();
    void Reset() { isDueAgain_ = false; }

    /// At each year's end from the ending on. It replaces the whole record or nothing.
    void CreateSecondGameParam();
    /// In the next step: what the year's last screens pay until they have closed counts, too.
    bool isDueAgain_ = false;

    /// What the player may spend on bonuses.
    int GetAvailableDataPoint() const;
    void CreatePreviousData();
    std::int64_t GetPreviousMoney() const { return prev_money_; }
    std::int64_t GetPreviousIdea() const { return prev_idea_; }
    std::int64_t GetPreviousPoint() const { return prev_point_; }
    std::int64_t GetPreviousItemForCustomerProcessionSum() const { return prev_itemForCustomerProcession_; }
    /// All regulars of the record, also those who have to stay behind.
    static std::vector<CustomerData*> GetPreviousRegulars();
    /// These start the new game as regulars, in place of any who were chosen before. Their rewards come with
    /// its first step.
    static void CarryOverRegulars(const std::vector<CustomerData*>& customers);
    /// The regulars of the record who may come along, by id.
    std::vector<int> GetCarryOverRegularCustomers() const;
    int GetCarryOverRegularCustomerNum() const {
        return static_cast<int>(GetCarryOverRegularCustomers().size());
    }

    /// Rounded toward zero, and without overflow.
    static std::int64_t PercentOf(std::int64_t value, int percent);
    /// A row may be listed, and chosen, several times.
    void RegistSelectBonus(const std::vector<bool>& isSelect,
                           const std::vector<SecondGameBonusData*>& secondGameBonusList);
    /// To a game that has just been started.
    void ApplySecondGameParam();

    // By SecondGameBonusData::ID
    std::array<bool, SecondGameBonusData::MAX_ID> carryOverSelected_{};
    std::array<int, SecondGameBonusData::MAX_ID> carryOverBonus_{};

  private:
    SecondGameManager() = default;

    std::int64_t prev_money_ = 0, prev_idea_ = 0, prev_point_ = 0, prev_itemForCustomerProcession_ = 0;
};

}  // namespace game
