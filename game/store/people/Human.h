#pragma once

#include "game/store/people/HumanBase.h"
#include "game/store/people/HumanParts.h"

#include <array>
#include <span>
#include <vector>

namespace game {

class Building;
class ClerkData;
class CustomerData;
class MapChip;
class RivalClerkData;

/// Everybody who moves on a store map: clerks, customers, a rival's clerks and the vehicles of the street.
class Human : public HumanBase, public CustomerPart, public ClerkPart, public RivalClerkPart {
  public:
    static constexpr int GET_PRESENT_GAUGE_TIME_P1 = 10, GET_PRESENT_GAUGE_TIME_P2 = 12,
                         GET_PRESENT_GAUGE_TIME_P3 = 10, GET_PRESENT_GAUGE_TIME_P4 = 10,
                         GET_PRESENT_GAUGE_END_TIME = 42, GET_PRESENT_GAUGE_WAIT = 5;
    static constexpr int GET_PRESENT_END_TIME = 30, GET_PRESENT_IDEA_STOP = 2, GET_PRESENT_AFTER = 1,
                         GET_PRESENT_WAIT = 10;

    static constexpr float DEPTH_OFFSET_REGISTER = -0.15f, DEPTH_OFFSET_VEHICLE = 3,
                           DEPTH_OFFSET_OUTDOOR = -0.1f, DEPTH_OFFSET_PRESENT = 7, DEPTH_OFFSET_ALLIANCE = 30,
                           DEPTH_OFFSET_STAMINA_GAUGE = 7, DEPTH_OFFSET_BACK_OUTSIDE_WALL = -2,
                           DEPTH_OFFSET_EAT_OUT = -0.1f, DEPTH_OFFSET_EAT_IN = 3.4f,
                           DEPTH_OFFSET_VEHICLE_LIGHT = 28, DEPTH_OFFSET_LIGHT = 13.5f,
                           DEPTH_OFFSET_HEART_GAUGE = 20;

    /// By direction: from one place of a queue to the next, and from a register's centre to where one pays.
    static constexpr Point QUEUE_OFFSET[] = {{-6, 3}, {-6, -2}, {6, -2}, {6, 3}};
    static constexpr Point REGISTER_OFFSET[] = {{11, -6}, {-6, 3}, {6, 3}, {-11, -6}};

    enum class BASKET_SIZE { NONE = -1, SMALL, MEDIUM, LARGE };
    enum class STORE_TYPE { PLAYERONLY, RIVALONLY, BOTH };

    /// For a saved one, which gets its map when it is read.
    Human() = default;
    /// `dataId` is a row of the kind's table. The caller adds it to the world.
    Human(GameMap& map, int type, int dataId);
    /// Once at the start, so that saved people can be read.
    static void RegisterClass();
    Text ClassName() const override { return u"Human"; }
    Text ToString() const override;

    int vehicleType_ = 0;  // a VehicleManager::VEHICLE_TYPE
    int alpha = 255;
    bool anim_loop_ = true;
    int lastRenderSeb_ = 0, lastRenderFrame_ = 0;

    bool isRivalBoughtProduct() const noexcept { return flag_.Has(FLAG_RIVAL_BOUGHT_PRODUCT); }
    void SetRivalBoughtProduct(bool on) noexcept { flag_.Put(FLAG_RIVAL_BOUGHT_PRODUCT, on); }
    bool hasBasket() const noexcept { return flag_.Has(FLAG_HAS_BASKET); }
    void SetHasBasket(bool on) noexcept { flag_.Put(FLAG_HAS_BASKET, on); }
    bool HasAura() const noexcept { return flag_effect_.Has(FLAG_EFFECT_AURA); }
    /// Its row in the table of its kind.
    int GetCharaId() const noexcept;

    // --- Coming and going --------------------------------------------------------------------------------

    /// Gives back its place in a queue, its use point, and its entry among those who walk to a building.
    void LeaveProcession();
    /// Asks for the way to a register, and else waits for one at that cell.
    bool WalkToPay(int xi, int yi);
    void Interrupt() override;
    /// When no building stands there any more, it gives up and leaves.
    bool ChBuildingExist(int xi, int yi);
    static void Proc_goProcession(MapChip& chip);
    void Proc_afterUseSpace(Building& building);
    void Prepare_inChip(const Building& building);
    bool Ch_useUmbrella() const;

    // --- Shopping ----------------------------------------------------------------------------------------

    void InitBuyList();
    void InitUsedChipIds();
    void GetBuyProduct(Building& building);
    BuyProductInfo GetDesireProduct(Building& building, std::span<const BuyProductInfo> list) const;
    int GetBuyProductNum(Building& building, const BuyProductInfo& chosen) const;
    bool IsAlreadyBoughtProduct(int productId) const noexcept;
    std::vector<int> GetUniqueBoughtProductList() const;
    void Ch_getDreamProduct(int productId);
    bool Ch_favoriteFood(int productId) const;
    void GetDecideAfterUse(Task& task);
    void ResgistUsedChipId(const Building& building);
    int GetSatisfactoryPoint() const;
    int GetBuyRegiRate(std::span<Building* const> equipments) const;
    int GetBuyNumLeft() const noexcept { return MAX_BUY_NUM - 1 - inChip_buyIndex; }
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

    // --- A clerk's work ----------------------------------------------------------------------------------

    /// Moves on in its rotation, or to the break room once its shift is over.
    void InitChangeClerkTask();
    void ChangeClerkTask(int taskId, Building* dstBuilding = nullptr);
    /// Gives up all that it has reserved.
    void ReleaseWork();
    int GetNextTask() const;
    void SetNextTaskDelay();
    bool IsShelfCanTask() const;
    int GetCurrentStamina() const noexcept { return current_stamina_; }
    void AddCurrentStamina(int amount);
    void SubCurrentStamina(int value);
    /// -1: what its present work brings.
    void AddExp(int value);
    int GetAddExpValue() const;
    bool IsInShift() const;
    void SetShift(int shift) noexcept { shift_ = shift; }
    /// -1: the first that its record allows.
    void SetInitShift(int shift);
    void AuraStart(AURA_TYPE type);
    void AuraStop();
    void AuraAddGauge() {}
    static int GetCleaningMotionId();
    /// Where a clerk stands at a register.
    static Point RegisterSpot(const Building& cashRegister);

    // --- Drawing -----------------------------------------------------------------------------------------

    /// The body as it was last drawn on the map.
    void DrawHuman(Graphics& g, float x, float y);
    int GetMotionSebId();
    int GetMotionMaxFrame() const override;
    void DrawStaminaGuage(Graphics& g, float depth) const;
    void DrawPresentGauge(Graphics& g, float depth) const;
    void DrawRegularHeartGauge(Graphics& g, float depth) const;
    void DrawRegularIcon(Graphics& g) const;
    void DrawEnterIcon(Graphics& g) const;
    void DrawNoEnterIcon(Graphics& g) const;
    void DrawRareIcon(Graphics& g) const;
    void DrawLight(Graphics& g, float x, float y, float depth, int seb, int frame) const;
    void DrawAura(Graphics& g, float depth) const;

  protected:
    Human& AsHuman() noexcept override { return *this; }
    void Vanish() override;
    void PreUpdate() override;
    void OnUpdate() override;
    bool DoTask(TaskController& controller, Task& task, bool& finish) override;
    void OnDynamicRender(Graphics& g) override;
    void OnDispose() override;
    void OnSerialize(OutputStream& stream) const override;
    void OnDeserialize(InputStream& stream) override;

  private:
    void _init(int type, int dataId, int mapId);
    bool LinkRecords();

    // Each step
    void UpdateMoveSpeed();
    void UpdateAlpha();
    void UpdateIdle();
    void UpdateRivalClerk();
    bool Update_getPresentGauge();
    bool Update_regularIcon();
    void UpdateAura();

    bool WalkToPay(Task& task) { return WalkToPay(task[0], task[1]); }
    void PayOrLeave(int xi, int yi);
    void WaitForRegister(int xi, int yi);
    bool HasToPay() const noexcept { return inChip_buyIndex > 0 || isRivalBoughtProduct(); }

    // A customer's visit
    bool Task_MoveEntranceIn(Task& task);
    bool Task_MoveEntranceOut(Task& task);
    bool Task_BuyItem(Task& task);
    bool Task_BuildingLinePri(Task& task);
    bool Task_BuildingLine(Task& task);
    bool Task_BuildingTerminal(Task& task);
    bool Task_BuildingUse(Task& task);
    bool BecomesRegular();
    bool StepOutside();
    bool GoToEat(bool indoors);
    void TurnAwayFromQueue(Task& task, const Building& building);
    void ChooseAtShelf(Building& shelf);
    void TakeSeat(Task& task, Building& place);
    void CountUse(Building& facility);
    void FinishUse(Building& facility);

    // Paying
    bool Task_Payment(Task& task);
    bool Task_MoveImpossiblePayment(Task& task);
    Ref<Human> ClerkOf(const Building& cashRegister) const;
    void WaitToBeServed(Task& task, Building& cashRegister);
    void Pay(Building& cashRegister);
    void Thank(Building& cashRegister);
    void BookVisit(Building& cashRegister);
    void BookUnit(const BuyProductInfo& unit, Building* shelf);
    void LeaveRegister(Task& task);

    // Errands
    bool Task_OpenUmbrella(Task& task);
    bool Task_CloseUmbrella(Task& task);
    bool Task_Eat(Task& task);
    bool Task_MoveToiletIn(Task& task);
    bool Task_Toilet(Task& task);
    bool Task_MoveToiletOut(Task& task);
    bool Task_WalkPass(Task& task);
    bool Task_MoveRivalEntranceIn(Task& task);
    bool Task_MoveRivalEntranceOut(Task& task);
    bool Task_Delivery(Task& task);
    bool GoOnOutdoors();

    // A clerk's work
    void UpdateClerkTask();
    void DispatchClerkTask();
    void DispatchRegister();
    void DispatchBreak();
    void GoOffShift();
    void HideInBreakRoom(int xi, int yi);
    void WaitAsClerk(int xi, int yi);
    bool WorkAtShelf(int motionId);
    void FinishJob();
    void DispatchChore();
    bool Task_Cashier(Task& task);
    bool Task_MoveInRegister(Task& task);
    bool Task_Stock(Task& task);
    bool Task_Clean(Task& task);
    bool Task_Hataki(Task& task);
    bool Task_Check(Task& task);
    bool Task_Organize(Task& task);
    bool Task_ShelfSee(Task& task);
    bool Task_Service(Task& task);
    bool Task_SlackOff(Task& task);
    bool Task_MoveBreakIn(Task& task);
    bool Task_Break(Task& task);
    bool Task_MoveBreakOut(Task& task);
    bool Task_MoveImpossibleClerk(Task& task);
    bool Task_EndDismiss(Task& task);

    // Drawing
    /// Not a number where the place doesn't decide it.
    float GetBodyDepth(const MapChip* chip) const;
    float GetIndoorDepth(const MapChip& chip) const;
    float GetOutdoorDepth(const MapChip& chip) const;
};

}  // namespace game
