#pragma once

#include "game/store/people/CustomerPart.h"
#include "game/store/people/HumanParts.h"
#include "game/store/people/VehiclePart.h"

namespace game {

/// Everybody who moves on a store map: clerks, customers, a rival's clerks and the vehicles of the street.
class Human final : public CustomerPart, public ClerkPart, public RivalClerkPart, public VehiclePart {
  public:
    static constexpr float DEPTH_OFFSET_REGISTER = -0.15f, DEPTH_OFFSET_VEHICLE = 3,
                           DEPTH_OFFSET_OUTDOOR = -0.1f, DEPTH_OFFSET_PRESENT = 7, DEPTH_OFFSET_ALLIANCE = 30,
                           DEPTH_OFFSET_STAMINA_GAUGE = 7, DEPTH_OFFSET_BACK_OUTSIDE_WALL = -2,
                           DEPTH_OFFSET_EAT_OUT = -0.1f, DEPTH_OFFSET_EAT_IN = 3.4f,
                           DEPTH_OFFSET_VEHICLE_LIGHT = 28, DEPTH_OFFSET_LIGHT = 13.5f,
                           DEPTH_OFFSET_HEART_GAUGE = 20;

    enum class STORE_TYPE { PLAYERONLY, RIVALONLY, BOTH };

    /// For a saved one, which gets its map when it is read.
    Human() = default;
    /// `dataId` is a row of the kind's table. The caller adds it to the world.
    Human(GameMap& map, int type, int dataId);
    /// Once at the start, so that saved people can be read.
    static void RegisterClass();
    Text ClassName() const override { return u"Human"; }
    Text ToString() const override;

    int alpha = 255;
    bool anim_loop_ = true;
    int lastRenderSeb_ = 0, lastRenderFrame_ = 0;

    bool HasAura() const noexcept { return flag_effect_.Has(FLAG_EFFECT_AURA); }
    /// Its row in the table of its kind.
    int GetCharaId() const noexcept;

    void Interrupt() override;
    bool IsShelfCanTask() const override;

    // --- A clerk's work ----------------------------------------------------------------------------------

    /// Moves on in its rotation, or to the break room once its shift is over.
    void InitChangeClerkTask();
    void ChangeClerkTask(int taskId, Building* dstBuilding = nullptr);
    /// Gives up all that it has reserved.
    void ReleaseWork();
    int GetNextTask() const;
    void SetNextTaskDelay();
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
    bool RunTask(Task& task);

    // Each step
    void UpdateMoveSpeed();
    void UpdateAlpha();
    void UpdateIdle();
    void UpdateRivalClerk();
    void UpdateAura();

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

    // Drawing
    /// Not a number where the place doesn't decide it.
    float GetBodyDepth(const MapChip* chip) const;
    float GetIndoorDepth(const MapChip& chip) const;
    float GetOutdoorDepth(const MapChip& chip) const;
};

}  // namespace game
