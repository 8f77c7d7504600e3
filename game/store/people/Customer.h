#pragma once

#include "game/store/people/Human.h"

#include <array>
#include <cstdint>
#include <span>
#include <vector>

namespace game {

class CustomerData;
class MapChip;

/// A customer: it shops, pays and has its errands. CustomerVisit.cpp tells in which order.
class Customer final : public Human {
  public:
    static constexpr int MAX_BUY_NUM = 1980, MAX_USED_CHIP = 20;
    static constexpr int GET_PRESENT_GAUGE_TIME_P1 = 10, GET_PRESENT_GAUGE_TIME_P2 = 12,
                         GET_PRESENT_GAUGE_TIME_P3 = 10, GET_PRESENT_GAUGE_TIME_P4 = 10,
                         GET_PRESENT_GAUGE_END_TIME = 42, GET_PRESENT_GAUGE_WAIT = 5;
    static constexpr int GET_PRESENT_END_TIME = 30, GET_PRESENT_IDEA_STOP = 2, GET_PRESENT_AFTER = 1,
                         GET_PRESENT_WAIT = 10;

    /// By direction: from one place of a queue to the next, and from a register's centre to where one pays.
    static constexpr Point QUEUE_OFFSET[] = {{-6, 3}, {-6, -2}, {6, -2}, {6, 3}};
    static constexpr Point REGISTER_OFFSET[] = {{11, -6}, {-6, 3}, {6, 3}, {-11, -6}};

    enum class BASKET_SIZE { NONE = -1, SMALL, MEDIUM, LARGE };
    /// One unit in the basket.
    struct BuyProductInfo {
        std::int64_t buildingUId = -1;
        int productId = -1;
        int income = 0;
        int sellIndex = 0;
    };
    struct SumBuyList {
        int productId, buyNum;
    };
    enum class NextShelfBasis { Unknown = -1, Charm, Near, Random };
    static constexpr int ROUTE_MODE_HASHIGO = 0, ROUTE_MODE_PAYMENT = 2, ROUTE_MODE_TOILET = 4;

    Customer();
    /// `dataId` is its row in Data::customerData. The caller adds it to the world.
    Customer(GameMap& map, int dataId);

    int c_data_id = -1;
    CustomerData* c_data_ = nullptr;
    int moneyTextIndex_ = -1, buyProductIndex_ = 0;
    int inChip_loopNum = 0;  // purchases still to make at this shelf
    std::vector<BuyProductInfo> inChip_buyList;
    int totalIncome_ = 0, uniqueProductIdBoughtNum_ = 0;
    int usedChipNum_ = 0;
    std::array<int, MAX_USED_CHIP> usedChipIds_{};
    int forceHashigoNum_ = 0;  // shelves that it still has to visit
    int umbrellaId_ = -1;
    int outDoorUseNumleft_ = 0;
    int getPresentGauge_ = 0, cnt_getPresentGauge_ = 0;
    int disp_presentEfNum_ = 0, cnt_getPresentNum_ = 0, present_getNum_ = 0;
    bool present_overLine_ = false;
    std::array<int, 2> present_screenPos_{};
    int regular_frame_ = 0;
    Weak<Human> interactHuman_;  // who serves it
    std::array<int, 2> tmp_regular_totalCharm_{}, tmp_regular_totalQuality_{};

    /// How many units it has.
    int inChip_buyIndex() const noexcept { return static_cast<int>(inChip_buyList.size()); }
    bool isRivalBoughtProduct() const noexcept { return flag_.Has(FLAG_RIVAL_BOUGHT_PRODUCT); }
    void SetRivalBoughtProduct(bool on) noexcept { flag_.Put(FLAG_RIVAL_BOUGHT_PRODUCT, on); }
    bool hasBasket() const noexcept { return flag_.Has(FLAG_HAS_BASKET); }
    void SetHasBasket(bool on) noexcept { flag_.Put(FLAG_HAS_BASKET, on); }

    // --- Its visit ---------------------------------------------------------------------------------------

    /// It has just come onto the map: for the player's store, the rival's, or to pass by.
    void SetOut(bool forceVisit);
    void AddWorryBehavior(const Building& entrance);
    /// `reason` is one of HumanManager::ReasonsForNotEnterStore, or several.
    void AddFukidashiReasonsForNotEnterStore(int reason);
    static int GetSeasonFukidashiId();
    int GetWorryRate(int enterStoreRate) const;
    bool DecideToWorryOrNot(int enterStoreRate) const;
    /// True when it has made one its target.
    bool DecideToUseOutdoorBuilding();
    void Customer_comeConvenience();
    void Proc_customerVisit();
    void Customer_comeRivalConvenience();

    // --- Its way -----------------------------------------------------------------------------------------

    /// In a store: picks where it goes next and queues the walk. False: there is nowhere to go.
    bool SetMoveRoute(int route_mode);
    /// The buildings that qualify, the best first.
    BuildingList GetGoingBuildingNew(int route_mode, int wanted = kAll) const;
    BuildingList GetChipCharmOrder(const BuildingList& candidates, RouteType type, int wanted = kAll) const;
    /// Gives back its place in a queue, its use point, and its entry among those who walk to a building.
    void LeaveProcession();
    /// Asks for the way to a register, and else waits for one.
    bool WalkToPay();
    /// When no building stands there any more, it gives up and leaves.
    bool ChBuildingExist(int xi, int yi);
    static void Proc_goProcession(MapChip& chip);
    void Proc_afterUseSpace(Building& building);
    void Prepare_inChip(const Building& building);
    bool Ch_useUmbrella() const;

    // --- Shopping ----------------------------------------------------------------------------------------

    void InitBuyList();
    void InitUsedChipIds();
    /// Takes a product off the shelf, or complains that there is none.
    void GetBuyProduct(Building& building);
    BuyProductInfo GetDesireProduct(Building& building, std::span<const BuyProductInfo> list) const;
    int GetBuyProductNum(Building& building, const BuyProductInfo& chosen) const;
    bool IsAlreadyBoughtProduct(int productId) const noexcept;
    std::vector<int> GetUniqueBoughtProductList() const;
    void Ch_getDreamProduct(int productId);
    bool Ch_favoriteFood(int productId) const;
    /// Goes on to another shelf, to a register or out.
    void GetDecideAfterUse();
    void ResgistUsedChipId(const Building& building);
    int GetSatisfactoryPoint() const;
    int GetBuyRegiRate(std::span<Building* const> equipments) const;
    int GetBuyNumLeft() const noexcept { return MAX_BUY_NUM - 1 - inChip_buyIndex(); }
    float GetBuyListPercent() const;
    BASKET_SIZE GetBasketSize() const;
    void SetMoneyTextIndex();
    Text GetMoneyText() const;
    int GetHeartChargeValue() const;
    int GetHeartRequireValue() const;

    /// Books the basket with the shelves, the products, the player and the customer's own record.
    void RegistBuyProduct();
    int GetSumIncome() const noexcept;
    void Regist_getPresentGuage(int amount);

    // --- Drawing -----------------------------------------------------------------------------------------

    void DrawPresentGauge(Graphics& g, float depth) const;
    void DrawRegularHeartGauge(Graphics& g, float depth) const;
    void DrawRegularIcon(Graphics& g) const;
    void DrawEnterIcon(Graphics& g) const;
    void DrawNoEnterIcon(Graphics& g) const;
    void DrawRareIcon(Graphics& g) const;

    // --- As each kind does it in its own way -------------------------------------------------------------

    void ReturnExit(bool clearTask) override;
    Looks GetLooks() const override;
    bool HasCard() const noexcept override { return true; }
    bool IsBehindDoor() const noexcept override { return flag_.Has(FLAG_IN_TOILET); }
    int GetMotionSebId() const override;

  private:
    bool RunTask(Task& task) override;
    void UpdateMoveSpeed() override;
    void UpdateKind() override;
    bool MayIdle() const override { return false; }
    /// Pays or leaves.
    void GiveUp() override;
    void Release() override { LeaveProcession(); }
    /// In the player's store it complains.
    void BeLockedIn() override;
    bool Link() override;
    void DrawMarks(Graphics& g, float depth) const override;

    bool Update_getPresentGauge();
    bool Update_regularIcon();

    // The order of a visit
    void HeadForStore(int rate);
    void HeadForRival(int rate, int reason);
    void HesitateOutside(int rate, int reason);
    void CloseUmbrellaAt(const Building& entrance);
    bool Task_MoveEntranceIn(Task& task);
    void PayOrLeave();
    bool HasToPay() const noexcept { return !inChip_buyList.empty() || isRivalBoughtProduct(); }
    void WaitForRegister();
    bool Task_MoveImpossiblePayment(Task& task);
    void LeaveRegister();
    bool Task_MoveEntranceOut(Task& task);
    bool BecomesRegular();
    bool StepOutside();
    bool GoToEat(bool indoors);
    bool GoOnOutdoors();
    bool Task_WalkPass(Task& task);
    bool Task_MoveRivalEntranceIn(Task& task);
    bool Task_MoveRivalEntranceOut(Task& task);

    // From stop to stop
    BuildingList ChooseNextStop(int wanted) const;
    bool RouteToNextStop();
    bool RouteToPayment();
    bool RouteToToilet();

    // At a stop
    bool Task_BuildingLinePri(Task& task);
    bool Task_BuildingLine(Task& task);
    void TurnAwayFromQueue(const Building& building);
    bool Task_BuildingTerminal(Task& task);
    bool Task_BuyItem(Task& task);
    void ChooseAtShelf(Building& shelf);
    bool Task_BuildingUse(Task& task);
    void CountUse(Building& facility);
    void FinishUse(Building& facility);
    void TakeSeat(Building& place);
    bool Task_Eat(Task& task);
    bool Task_MoveToiletIn(Task& task);
    bool Task_Toilet(Task& task);
    bool Task_MoveToiletOut(Task& task);
    bool Task_OpenUmbrella(Task& task);
    bool Task_CloseUmbrella(Task& task);

    // At a register
    bool Task_Payment(Task& task);
    Ref<Human> ClerkOf(const Building& cashRegister) const;
    void WaitToBeServed(Building& cashRegister);
    void Pay(Building& cashRegister);
    void Thank(Building& cashRegister);
    void BookVisit(Building& cashRegister);
    void BookUnit(const BuyProductInfo& unit, Building* shelf);
};

}  // namespace game
