#pragma once

#include "framework/world/WorldComponent.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/Customer.h"
#include "game/store/people/RivalClerk.h"
#include "game/store/people/Vehicle.h"

#include <array>
#include <limits>
#include <vector>

namespace game {

/// Puts people on the store maps, sends them on their ways, runs the clerks' working life, and answers every
/// question about them. Lists are in the world's order; a map id of -1 means every map.
class HumanManager {
  public:
    // A customer's
    static constexpr int ROUTE_MODE_HASHIGO = 0, ROUTE_MODE_RETURN = 1, ROUTE_MODE_PAYMENT = 2,
                         ROUTE_MODE_RANDOM_FLOOR = 3, ROUTE_MODE_TOILET = 4;
    // A clerk's
    static constexpr int ROUTE_MODE_CLEANING = 100, ROUTE_MODE_STOCK_1 = 101, ROUTE_MODE_STOCK_2 = 102,
                         ROUTE_MODE_REGISTER = 103, ROUTE_MODE_QUEUEING_REGISTER = 104,
                         ROUTE_MODE_BREAK_IN = 105, ROUTE_MODE_BREAK_OUT = 106,
                         ROUTE_MODE_RANDOM_CLERK_FLOOR = 107, ROUTE_MODE_PRESENT = 108,
                         ROUTE_MODE_HATAKI = 109, ROUTE_MODE_CHECK = 110, ROUTE_MODE_ORGANIZE = 111,
                         ROUTE_MODE_SHELF_SEE = 112;

    enum class RouteType { Both, IndoorOnly, OutdoorOnly };
    struct Offset {
        static constexpr int STOCK_UP = 0, STOCK_RIGHT = 1, STOCK_DOWN = 2, STOCK_LEFT = 3, CLEAN = 4,
                             MOVE = 5;
    };
    enum class LOCATION { FLOOR, REGISTER, SHELF, FACILITY };
    struct ReasonsForNotEnterStore {
        static constexpr int None = 0, Dirty = 1, NoProduct = 2, Crowded = 4;
    };
    enum class NextShelfBasis { Unknown = -1, Charm, Near, Random };
    /// From the centre of what a clerk works on to where it stands, by Offset.
    static constexpr Point OFFSET_CLERKPOS[] = {{-10, -4}, {10, -4}, {-10, -4}, {10, -4}, {0, 6}, {0, 6}};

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

    static constexpr int kAll = std::numeric_limits<int>::max();
    using HumanList = std::vector<Ref<Human>>;
    using ClerkList = std::vector<Ref<Clerk>>;
    using CustomerList = std::vector<Ref<Customer>>;
    using BuildingList = std::vector<Building*>;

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
    void AddWorryBehavior(Customer& customer, const Building& entrance);
    void AddFukidashiReasonsForNotEnterStore(Customer& customer, int reason);
    /// True when it has made one its target.
    bool DecideToUseOutdoorBuilding(Customer& customer);

    void Customer_comeConvenience(Customer& h);
    void Proc_customerVisit(Customer& h);
    void Clerk_comeConvenience(Clerk& h);
    void Customer_comeRivalConvenience(Customer& h);
    void Clerk_comeRivalConvenience(RivalClerk& h);

    // --- Who is there ------------------------------------------------------------------------------------

    /// Of all maps and all kinds, or of one. Costs nothing, and stays as it is while it is walked.
    template <class Kind = Human>
    static WorldList<Kind> Everybody();
    /// Those under contract.
    ClerkList GetClerkList(int mapId, bool onlyNotBreak = false, bool onlyVisible = false,
                           bool onlyUniqueClerkId = false, bool onlyShiftIn = false) const;
    std::vector<ClerkData*> GetClerkDataList(int mapId, bool onlyNotBreak = false) const;
    /// Of the clerks whose shift runs; one who was taken off it has gone home for the day.
    bool IsAnyoneOnDuty(int mapId) const;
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
    bool Ch_canChangeTask(const Clerk& clerk) const;

    // --- Chances, in percent -----------------------------------------------------------------------------

    int GetAppearRate(int customerId) const;
    int GetTimeZoneAppearRate(int customerId, int timezone) const;
    int GetAppearRate(int mapId, int customerId, bool hasMoney) const;
    float GetAppearAverage(int mapId, int customerId) const;
    int GetEnterStoreRate(int mapId, int customerId, int& reason) const;
    int GetEnterStoreRate(int mapId, int customerId) const;
    EnterStoreRateInfo GetEnterStoreRateInfo(int mapId, int customerId) const;
    static int GetWorryRate(const CustomerData& customerData, int enterStoreRate);
    static bool DecideToWorryOrNot(const CustomerData& customerData, int enterStoreRate);
    /// The roll is one of 0 to 99.
    static bool BringsMoney(const CustomerData& customerData, int roll);
    int GetSeasonFukidashiId() const;

    // --- The clock ---------------------------------------------------------------------------------------

    void UpdateHour();
    void UpdateMonth();
    void UpdateYear();
    void Ch_newComer();

    // --- The clerks' working life ------------------------------------------------------------------------

    /// Shift -1: the next one.
    void UpdateClerkStartShift(int mapId, int shift);
    /// The clerk walks in from wherever it is.
    void StartShiftOutside(Clerk& clerk);
    void UpdateClerkShiftEnd();
    void EndClekShift(Clerk& h);
    std::vector<ClerkData*> GetHirabelClerk() const;
    void DissmissClerk(Clerk& clerk);
    void UpdateClerkLv(bool showLevelUpForm);
    void InitClerkLvUp();
    int GetClerkMonthlySalary() const;
    void ClerkSalaryPayment();

    // --- Ways --------------------------------------------------------------------------------------------

    /// Picks where somebody in a store goes next and queues the walk. False: there is nowhere to go.
    bool SetMoveRoute(Customer& customer, int route_mode);
    bool SetMoveRoute(Clerk& clerk, int route_mode);
    bool RouteToExit(Human& human);
    /// The buildings that qualify, the best first. Each one that is wanted costs a search for its way.
    BuildingList GetGoingBuildingNew(int route_mode, Customer& customer, int wanted = kAll);
    BuildingList GetGoingBuildingNew(int route_mode, Clerk& clerk, int wanted = kAll);
    BuildingList GetChipDistantOrder(const BuildingList& candidates, Human& human, RouteType type,
                                     int wanted = kAll);
    BuildingList GetTargetLocationDistantOrder(const BuildingList& candidates, Human& human, RouteType type,
                                               int wanted = kAll);
    BuildingList GetChipCharmOrder(const BuildingList& candidates, Customer& customer, RouteType type,
                                   int wanted = kAll);
    /// Null when it can walk to none.
    MapChip* GetTargetRandomLocation(std::vector<MapChip*> mapChip_l, Human& human);

  private:
    HumanManager() = default;

    /// One that it can reach, by chance; null without any.
    static Building* PickEntrance(Human& human, bool rival);
    /// It is to be paid for this month.
    static void ClockIn(Clerk& clerk, int shift);
    template <class Kind>
    static Ref<Kind> AddPerson(int mapId, int dataId);
    void HeadForStore(Customer& customer, int rate);
    void HeadForRival(Customer& customer, int rate, int reason);
    void HesitateOutside(Customer& customer, int rate, int reason);
    void StartShiftInside(Clerk& clerk);

    BuildingList ChooseNextStop(Customer& customer, int wanted);
    /// Null when there is none.
    Building* BestBuilding(int route_mode, auto& person);
    bool RouteToNextStop(Customer& customer);
    bool RouteToPayment(Customer& customer);
    bool RouteToToilet(Customer& customer);
    bool RouteToStroll(Clerk& clerk);
    bool RouteToLitter(Clerk& clerk, bool present);
    bool RouteToChore(Clerk& clerk, int route_mode, const Text& name);
    bool RouteToRegister(Clerk& clerk);
};

}  // namespace game
