#pragma once

#include "base/types/FlagSet.h"
#include "framework/route/MapObject.h"
#include "game/Prelude.h"
#include "game/store/people/HumanParts.h"
#include "game/store/people/HumanTask.h"

#include <array>
#include <span>
#include <vector>

namespace game {

class Building;
class ClerkData;
class CustomerData;
class GameMap;
class MapChip;
class RivalClerkData;

/// Everybody who moves on a store map: clerks, customers, a rival's clerks and the vehicles of the street.
///
/// What takes longer than a frame is a task in `task_`. Its handler runs once a frame and answers whether it
/// is finished; it keeps its progress in `mpoint_index` and `cnt_anime_`.
class Human : public MapObject, public CustomerPart, public ClerkPart, public RivalClerkPart {
  public:
    static constexpr int TYPE_CLERK = 0, TYPE_CUSTOMER = 1, TYPE_RIVALCLERK = 2, TYPE_ALIIANCECLERK = 3,
                         TYPE_EVENTCUSTOMER = 4, TYPE_VEHICLE = 5;
    static constexpr int WIDTH = 36, HEIGHT = 45;
    static constexpr int STATE_NORMAL = 0, STATE_HIDE = 1;
    static constexpr int DIR_UP = 0, DIR_RIGHT = 1, DIR_DOWN = 2, DIR_LEFT = 3;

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

    enum Flag : int {
        FLAG_IN_CONVENIENCE = 1,
        FLAG_HAS_MONEY = 4,
        FLAG_MOVE_DISTANCE = 8,
        FLAG_BOUGHT_FAVORITE_FOOD = 16,
        FLAG_IN_TOILET = 32,
        FLAG_RIVAL = 64,
        FLAG_RIVAL_BOUGHT_PRODUCT = 128,
        FLAG_ENTER_PLAYER_STORE = 256,
        FLAG_INVISIBLE = 512,
        FLAG_GROUP_APPEAR = 1024,
        FLAG_HAS_BASKET = 2048,
        FLAG_NO_PRODUCT_SHELF = 4096
    };
    enum MoveFlag : int {
        FLAG_MOVE_TO_ENTRANCE = 1,
        FLAG_MOVE_IMPOSSIBLE = 4,
        FLAG_MOVE_BAG = 8,
        FLAG_MOVE_BASKET = 16,
        FLAG_MOVE_IMPOSSIBLE_PAYMENT = 128,
        FLAG_MOVE_TO_BREAK = 256,
        FLAG_MOVE_UMBRELLA = 512,
        FLAG_MOVE_DRINKABLE = 1024,
        FLAG_MOVE_EATABLE = 2048,
        FLAG_MOVE_TO_TOILET = 4096,
        FLAG_MOVE_RETURN = 8192
    };
    enum EffectFlag : int {
        FLAG_EFFECT_STAMINA_GAUGE = 1,
        FLAG_EFFECT_PRESENT_GAUGE = 2,
        FLAG_EFFECT_PRESENT_NUM = 4,
        FLAG_EFFECT_REGULAR_ICON = 8,
        FLAG_EFFECT_NO_ENTER_ICON = 16,
        FLAG_EFFECT_ENTER_ICON = 32,
        FLAG_EFFECT_AURA = 64,
        FLAG_EFFECT_HEART_GAUGE_CONDITION1 = 128,
        FLAG_EFFECT_HEART_GAUGE_CONDITION2 = 256
    };
    enum FaceFlag : int {
        FLAG_FACE_HAPPY = 1,
        FLAG_FACE_SURPRISE = 2,
        FLAG_FACE_SAD = 4,
        FLAG_FACE_SLEEP = 8,
        FLAG_FACE_WAKEUP = 16
    };
    enum class BASKET_SIZE { NONE = -1, SMALL, MEDIUM, LARGE };
    enum class STORE_TYPE { PLAYERONLY, RIVALONLY, BOTH };

    /// For a saved one, which gets its map when it is read.
    Human();
    /// `dataId` is a row of the kind's table. The caller adds it to the world.
    Human(GameMap& map, int type, int dataId);
    /// Once at the start, so that saved people can be read.
    static void RegisterClass();
    Text ClassName() const override { return u"Human"; }
    Text ToString() const override;

    HumanTask* const task_;
    int id_ = 0;  // unique among the people of all maps
    int mapId_ = 0;
    int type_ = TYPE_CLERK;
    Vector3D old_pos, v_, a_;  // v_.x is its speed
    int frame_ = 0, moveFrame_ = 0, effectFrame_ = 0;
    FlagSet<Flag> flag_;
    FlagSet<MoveFlag> flag_move_;
    FlagSet<EffectFlag> flag_effect_;
    FlagSet<FaceFlag> flag_face_;
    int mpoint_index = 0;  // the step of the running handler
    int motionId_ = 0, cnt_anime_ = 0;
    int state_ = STATE_NORMAL;
    int vehicleType_ = 0;  // a VehicleManager::VEHICLE_TYPE
    Weak<Building> spawnPoint_;
    int alpha = 255;
    bool anim_loop_ = true;
    int lastRenderSeb_ = 0, lastRenderFrame_ = 0;

    GameMap& map_() const noexcept;
    /// `targetBuild_`; null without one.
    Building* Target() const noexcept;
    void SetTarget(Building* building);

    bool IsInStore() const noexcept { return flag_.Has(FLAG_IN_CONVENIENCE); }
    bool isRival() const noexcept { return flag_.Has(FLAG_RIVAL); }
    void SetRival(bool on) noexcept { flag_.Put(FLAG_RIVAL, on); }
    bool isRivalBoughtProduct() const noexcept { return flag_.Has(FLAG_RIVAL_BOUGHT_PRODUCT); }
    void SetRivalBoughtProduct(bool on) noexcept { flag_.Put(FLAG_RIVAL_BOUGHT_PRODUCT, on); }
    /// Hidden and frozen.
    bool isInvisible() const noexcept { return flag_.Has(FLAG_INVISIBLE); }
    /// Its visibility in the world follows.
    void SetInvisible(bool on);
    bool hasBasket() const noexcept { return flag_.Has(FLAG_HAS_BASKET); }
    void SetHasBasket(bool on) noexcept { flag_.Put(FLAG_HAS_BASKET, on); }
    bool HasAura() const noexcept { return flag_effect_.Has(FLAG_EFFECT_AURA); }
    /// Its row in the table of its kind.
    int GetCharaId() const noexcept;

    float GetMoveSpeed() const override { return v_.x; }
    PointF GetFukidashiPosition() const override;
    /// A remark of the table; `arg` fills its placeholder. False when the quality setting leaves it out.
    bool SetFukidashi2(int id, int length = 30, int delay = 0, const Text& arg = nullptr);
    void PlaceAt(const Point& pos) noexcept;

    // --- Coming and going --------------------------------------------------------------------------------

    /// Empties the list and forgets how far the running handler had come.
    void ClearTask();
    /// Gives back its place in a queue, its use point, and its entry among those who walk to a building.
    void LeaveProcession();
    /// Off the map; a clerk under contract only hides.
    void ReturnExit(bool clearTask);
    /// Asks for the way out of the store, or to a register, and else waits for one at that cell.
    bool WalkOut(int xi, int yi);
    bool WalkToPay(int xi, int yi);
    /// Drops all that it was about: a customer pays or leaves, a clerk takes up its next work.
    void Interrupt();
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
    int GetMotionMaxFrame() const;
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

    // Shared by the handlers
    /// True once the motion has run for its length and `extra` frames.
    bool PlayMotion(int motionId, int extra = 0);
    void BeginStep(int step) noexcept;
    /// Back to standing, with no handler under way. Returns true.
    bool EndSteps() noexcept;
    void FaceFront(int rotation) noexcept;
    void RouteTo(const Point& pos) { task_->AddRoute(pos, true); }
    bool WalkOut(Task& task) { return WalkOut(task[0], task[1]); }
    bool WalkToPay(Task& task) { return WalkToPay(task[0], task[1]); }
    void PayOrLeave(int xi, int yi);
    void WaitForWay(int xi, int yi);
    void WaitForRegister(int xi, int yi);
    void WalkOffMap(Building* exit);
    bool LeaveIfOffLot();
    void StepOutOfRoom();
    bool HasToPay() const noexcept { return inChip_buyIndex > 0 || isRivalBoughtProduct(); }
    void SayFromSet(int fukidashiSetId);

    // A customer's visit
    void Task_Move();
    bool Task_State(Task& task);
    bool Task_Fukidashi(Task& task);
    bool Task_Idle(Task& task);
    bool Task_MoveToGoalPos(Task& task);
    bool Task_MoveToChip(Task& task);
    bool Task_Return(Task& task);
    bool Task_MoveEntranceIn(Task& task);
    bool Task_MoveEntranceOut(Task& task);
    bool Task_BuyItem(Task& task);
    bool Task_BuildingLinePri(Task& task);
    bool Task_BuildingLine(Task& task);
    bool Task_MoveImpossibleGround(Task& task);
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
    bool Task_Invisible(Task& task);
    bool Task_FlagMoveOn(Task& task);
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
