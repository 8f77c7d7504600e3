#pragma once

#include "game/store/people/Human.h"

#include <cstdint>

namespace game {

class ClerkData;

/// A clerk of the player's: it takes turns at its work, and rests.
class Clerk final : public Human {
  public:
    enum ClerkFlag : int {
        FLAG_CL_PRIORITY_QUEUEING_REGISTER = 1,
        FLAG_CL_REDUCE_TASK_DELAY = 2,
        FLAG_CL_WORK_THIS_MONTH = 4,
        FLAG_CL_SHIFT_IN_BREAK = 8,
        FLAG_CL_SHIFT_TO_BREAK = 16,
        FLAG_CL_IN_BREAK = 32,
        FLAG_CL_WORK_ON_NIGHT_SHIFT = 64
    };
    enum class AURA_TYPE { NONE, BLUE, GREEN, ORANGE, RAINBOW };

    static constexpr int ROUTE_MODE_RANDOM_FLOOR = 3, ROUTE_MODE_CLEANING = 100, ROUTE_MODE_STOCK_1 = 101,
                         ROUTE_MODE_STOCK_2 = 102, ROUTE_MODE_REGISTER = 103,
                         ROUTE_MODE_QUEUEING_REGISTER = 104, ROUTE_MODE_BREAK_IN = 105,
                         ROUTE_MODE_BREAK_OUT = 106, ROUTE_MODE_RANDOM_CLERK_FLOOR = 107,
                         ROUTE_MODE_PRESENT = 108, ROUTE_MODE_HATAKI = 109, ROUTE_MODE_CHECK = 110,
                         ROUTE_MODE_ORGANIZE = 111, ROUTE_MODE_SHELF_SEE = 112;
    enum class LOCATION { FLOOR, REGISTER, SHELF, FACILITY };
    struct Offset {
        static constexpr int STOCK_UP = 0, STOCK_RIGHT = 1, STOCK_DOWN = 2, STOCK_LEFT = 3, CLEAN = 4,
                             MOVE = 5;
    };
    /// From the centre of what it works on to where it stands, by Offset.
    static constexpr Point OFFSET_CLERKPOS[] = {{-10, -4}, {10, -4}, {-10, -4}, {10, -4}, {0, 6}, {0, 6}};

    Clerk() : Human(TYPE_CLERK) {}
    /// `dataId` is its row in Data::clerkData. The caller adds it to the world.
    Clerk(GameMap& map, int dataId);

    int cl_data_id = -1;
    ClerkData* cl_data_ = nullptr;
    int cl_task_ = -1;
    int taskDelay_ = 0, noTaskCnt_ = 0, current_task_index_ = 0;
    std::int64_t inChargedBuildingUid_ = -1;
    int workMonth_ = 0, shift_ = -1, current_stamina_ = 0;
    int breakXi_ = -1, breakYi_ = -1;
    FlagSet<ClerkFlag> flag_cl_;
    AURA_TYPE auraType_ = AURA_TYPE::NONE;
    int auraDuration_ = 0, auragauge_ = 0, auraActivatedNum_ = 0;

    /// Moves on in its rotation, or to the break room once its shift is over.
    void InitChangeClerkTask();
    void ChangeClerkTask(int taskId, Building* dstBuilding = nullptr);
    /// Gives up all that it has reserved.
    void ReleaseWork();
    int GetNextTask() const;
    bool Ch_canChangeTask() const;
    void SetNextTaskDelay();
    int GetCurrentStamina() const noexcept { return current_stamina_; }
    void AddCurrentStamina(int amount);
    void SubCurrentStamina(int value);
    /// -1: what its present work brings.
    void AddExp(int value);
    int GetAddExpValue() const;

    // --- Its shift ---------------------------------------------------------------------------------------

    bool IsInShift() const;
    void SetShift(int shift) noexcept { shift_ = shift; }
    /// -1: the first that its record allows.
    void SetInitShift(int shift);
    /// Walks in from wherever it is, or out of the break room.
    void StartShift();
    void StartShiftOutside();
    void EndClekShift();
    void Clerk_comeConvenience();
    /// It is to be paid for this month.
    void ClockIn();
    /// It rests there from now on.
    void MoveToBreakRoom(const Location& room);
    /// Whatever it is about, it waits there from now on, out of sight, for its next shift.
    void SendToBreakRoom();
    void DissmissClerk();

    // --- Its way -----------------------------------------------------------------------------------------

    /// In the store: picks where it goes next and queues the walk. False: there is nowhere to go.
    bool SetMoveRoute(int route_mode);
    /// The buildings that qualify, the nearest first.
    BuildingList GetGoingBuildingNew(int route_mode, int wanted = kAll) const;
    BuildingList GetTargetLocationDistantOrder(const BuildingList& candidates, RouteType type,
                                               int wanted = kAll) const;
    /// Null when it can walk to none.
    MapChip* GetTargetRandomLocation(std::vector<MapChip*> mapChip_l) const;
    /// Where a clerk stands at a register.
    static Point RegisterSpot(const Building& cashRegister);

    // --- Its aura and what is shown ----------------------------------------------------------------------

    bool HasAura() const noexcept { return flag_effect_.Has(FLAG_EFFECT_AURA); }
    void AuraStart(AURA_TYPE type);
    void AuraStop();
    void AuraAddGauge() {}
    static int GetCleaningMotionId();
    void DrawStaminaGuage(Graphics& g, float depth) const;
    void DrawAura(Graphics& g, float depth) const;

    // --- As each kind does it in its own way -------------------------------------------------------------

    Looks GetLooks() const override;
    bool HasCard() const noexcept override { return true; }
    bool IsBehindDoor() const noexcept override { return flag_cl_.Has(FLAG_CL_IN_BREAK); }
    bool IsBusyWith(const Building& building) const noexcept override;
    bool IsPostedAt(const Building& cashRegister) const noexcept override;
    bool IsExhausted() const noexcept override { return current_stamina_ < 1; }
    int GetMotionSebId() const override;
    int GetMotionMaxFrame() const override;

  private:
    static constexpr int kRotationLength = 10;

    bool RunTask(Task& task) override;
    void UpdateMoveSpeed() override;
    void UpdateKind() override;
    /// In the store its rotation finds it work.
    bool MayIdle() const override { return IsInStore(); }
    /// Takes up its next work.
    void GiveUp() override;
    void Release() override { ReleaseWork(); }
    /// Out of sight until its next shift, or off the map for good.
    void Vanish() override;
    bool Link() override;
    bool IsStaff() const noexcept override { return true; }
    void DrawMarks(Graphics& g, float depth) const override;

    void UpdateClerkTask();
    void UpdateAura();
    void DispatchClerkTask();
    void DispatchRegister();
    void DispatchBreak();
    void DispatchChore();
    void GoOffShift();
    void StartShiftInside();
    bool RouteToStroll();
    bool RouteToLitter(bool present);
    bool RouteToChore(int route_mode, const Text& name);
    bool RouteToRegister();
    void HideInBreakRoom(int xi, int yi);
    void WaitAsClerk();
    bool WorkAtShelf(int motionId);
    void FinishJob();
    bool Task_MoveEntranceIn(Task& task);
    bool Task_MoveEntranceOut(Task& task);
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
};

}  // namespace game
