#pragma once

#include "framework/world/WorldComponent.h"
#include "game/store/people/Human.h"

#include <array>
#include <cstdint>
#include <vector>

namespace game {

class Clerk;
class ClerkData;
class Customer;
class CustomerData;
class RivalClerk;

/// Puts people on the store maps, knows who is there, and does what concerns all clerks or customers
/// together. Lists are in the world's order; a map id of -1 means every map.
class HumanManager {
  public:
    struct ReasonsForNotEnterStore {
        static constexpr int None = 0, Dirty = 1, NoProduct = 2, Crowded = 4;
    };

    /// What makes up a customer's chance to come in. The conditions: a liked product, the store's topic, its
    /// shelves' charm, its clerks' will, its cleanliness.
    struct EnterStoreRateInfo {
        int rate_ = 0;
        int originalRate_ = 0;  // before empty shelves and long queues count
        CustomerData* customer_;
        int reason_ = ReasonsForNotEnterStore::None;
        std::array<int, 5> points_{};  // percent of each condition; -1: it has no such condition
        std::array<int, 5> bonus_{};

        explicit EnterStoreRateInfo(CustomerData& customer) noexcept : customer_(&customer) {}
        void SetPoint(int index, int norma, int current);
        void SetPoint100(int index);
    };

    using HumanList = std::vector<Ref<Human>>;
    using ClerkList = std::vector<Ref<Clerk>>;
    using CustomerList = std::vector<Ref<Customer>>;

    static HumanManager& GetInstance();
    void NewGame();
    /// Only the first customers are known again. Dreams and nicknames that were carried over stay.
    static void ResetCustomerFinds();

    // --- Who comes ---------------------------------------------------------------------------------------

    void InitClerkNewMap(int mapId);
    void InitRivalClerkNewMap(int mapId);
    /// For the fee of the contract, without a shift at first. False when the player can't pay that.
    bool HireClerk(int mapId, ClerkData& clerk);
    /// Shift -1: none.
    Ref<Clerk> CreateClerk(int mapId, const ClerkData& clerkData, int shift);
    /// Without a spawn point it comes by any.
    Ref<Customer> CreateCustomer(int mapId, CustomerData& customerData, bool hasMoney,
                                 Building* spawnPoint = nullptr, bool forceVisit = false);

    // --- Who is there ------------------------------------------------------------------------------------

    /// Of all maps and all kinds, or of one. Costs nothing, and stays as it is while it is walked.
    template <class Kind = Human>
    static WorldList<Kind> Everybody();
    /// Those under contract.
    ClerkList GetClerkList(int mapId, bool onlyNotBreak = false, bool onlyVisible = false,
                           bool onlyUniqueClerkId = false, bool onlyShiftIn = false) const;
    std::vector<ClerkData*> GetClerkDataList(int mapId, bool onlyNotBreak = false) const;
    /// On the current map; null when there is none.
    Ref<Clerk> GetClerk(int clerkId) const;
    Ref<RivalClerk> GetRivalClerk(int rivalClerkId) const;
    std::vector<Ref<RivalClerk>> GetRivalClerkList(int mapId) const;
    /// (-1, -1): in any room.
    ClerkList GetClerkInBreakList(int mapId, int xi, int yi) const;
    CustomerList GetCustomerList(int mapId, Human::STORE_TYPE storeType, bool indoorOnly) const;
    /// How many of that record are there and not yet leaving.
    int GetCustomerInMap(int mapId, int customerId) const;
    /// Without vehicles.
    HumanList GetHumanInMap(int mapId) const;
    HumanList GetAllHumanInMap(int mapId) const;
    Ref<Human> GetHumanFromId(int mapId, int id) const;
    static void RemoveHuman(Human& human);

    int GetClerkInContractNum() const;
    int GetTotalRegularCustomer() const;
    std::int64_t GetTotalCustomerCome() const;
    int GetTotalCustomerTypeVisited() const;
    int GetHiredClerkMaxStamina() const;
    int GetHiredClerkMaxWill() const;
    int GetHiredClerkMaxDevelop() const;
    int GetClerkTotalStamina(int mapId) const;
    int GetClerkTotalWill(int mapId) const;
    int GetClerkTotalDevelop(int mapId) const;
    int GetClerkTotalLv() const;
    int GetClerkMaxLevel() const;
    Text GetClerkTaskBonusText(int clerkId) const;

    // --- Chances, in percent -----------------------------------------------------------------------------

    int GetAppearRate(int customerId) const;
    int GetTimeZoneAppearRate(int customerId, int timezone) const;
    int GetAppearRate(int mapId, int customerId, bool hasMoney) const;
    float GetAppearAverage(int mapId, int customerId) const;
    int GetEnterStoreRate(int mapId, int customerId, int& reason) const;
    int GetEnterStoreRate(int mapId, int customerId) const;
    EnterStoreRateInfo GetEnterStoreRateInfo(int mapId, int customerId) const;
    /// The roll is one of 0 to 99.
    static bool BringsMoney(const CustomerData& customerData, int roll);

    // --- The clock ---------------------------------------------------------------------------------------

    void UpdateHour();
    void UpdateMonth();
    void UpdateYear();
    void Ch_newComer();

    // --- The clerks' working life ------------------------------------------------------------------------

    /// Shift -1: the next one.
    void UpdateClerkStartShift(int mapId, int shift);
    void UpdateClerkShiftEnd();
    std::vector<ClerkData*> GetHirabelClerk() const;
    void UpdateClerkLv(bool showLevelUpForm);
    void InitClerkLvUp();
    int GetClerkMonthlySalary() const;
    void ClerkSalaryPayment();

  private:
    HumanManager() = default;
};

}  // namespace game
