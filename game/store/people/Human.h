#pragma once

#include "base/types/FlagSet.h"
#include "framework/route/MapObject.h"
#include "game/Prelude.h"
#include "game/store/people/HumanTask.h"

#include <limits>
#include <vector>

namespace game {

class Building;
class GameMap;
class MapChip;

/// Where a way may lead.
enum class RouteType { Both, IndoorOnly, OutdoorOnly };

/// Everybody who moves on a store map: a Customer, Clerk, RivalClerk or Vehicle. Each of these classes has
/// what only its kind carries and does; here is what they share, and the steps that their handlers are made
/// of.
///
/// What takes longer than a frame is a task in `task_`. Its handler runs once a frame and answers whether it
/// is finished; it keeps its progress in `mpoint_index` and `cnt_anime_`.
class Human : public MapObject {
  public:
    static constexpr int TYPE_CLERK = 0, TYPE_CUSTOMER = 1, TYPE_RIVALCLERK = 2, TYPE_ALIIANCECLERK = 3,
                         TYPE_EVENTCUSTOMER = 4, TYPE_VEHICLE = 5;
    static constexpr int WIDTH = 36, HEIGHT = 45;
    static constexpr int STATE_NORMAL = 0, STATE_HIDE = 1;
    static constexpr int DIR_UP = 0, DIR_RIGHT = 1, DIR_DOWN = 2, DIR_LEFT = 3;

    static constexpr float DEPTH_OFFSET_REGISTER = -0.15f, DEPTH_OFFSET_VEHICLE = 3,
                           DEPTH_OFFSET_OUTDOOR = -0.1f, DEPTH_OFFSET_PRESENT = 7, DEPTH_OFFSET_ALLIANCE = 30,
                           DEPTH_OFFSET_STAMINA_GAUGE = 7, DEPTH_OFFSET_BACK_OUTSIDE_WALL = -2,
                           DEPTH_OFFSET_EAT_OUT = -0.1f, DEPTH_OFFSET_EAT_IN = 3.4f,
                           DEPTH_OFFSET_VEHICLE_LIGHT = 28, DEPTH_OFFSET_LIGHT = 13.5f,
                           DEPTH_OFFSET_HEART_GAUGE = 20;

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

    enum class STORE_TYPE { PLAYERONLY, RIVALONLY, BOTH };

    /// To an entrance and out. Customers and clerks have route modes of their own, too.
    static constexpr int ROUTE_MODE_RETURN = 1;
    static constexpr int kAll = std::numeric_limits<int>::max();
    using BuildingList = std::vector<Building*>;

    HumanTask* const task_;
    const int type_;  // of its class; saved
    int id_ = 0;      // unique among the people of all maps
    int mapId_ = 0;
    Vector3D old_pos, v_, a_;  // v_.x is its speed
    int frame_ = 0, moveFrame_ = 0, effectFrame_ = 0;
    FlagSet<Flag> flag_;
    FlagSet<MoveFlag> flag_move_;
    FlagSet<EffectFlag> flag_effect_;
    FlagSet<FaceFlag> flag_face_;
    int mpoint_index = 0;  // the step of the running handler
    int motionId_ = 0, cnt_anime_ = 0;
    int state_ = STATE_NORMAL;
    int idleTimeCnt_ = 0;
    Weak<Building> spawnPoint_;

    int alpha = 255;
    int lastRenderSeb_ = 0, lastRenderFrame_ = 0;

    /// Once at the start, so that saved people can be read.
    static void RegisterClass();
    /// Saves know people of all kinds by this one.
    Text ClassName() const final { return u"Human"; }
    Text ToString() const override;

    GameMap& map_() const noexcept;
    /// `targetBuild_`; null without one.
    Building* Target() const noexcept;
    void SetTarget(Building* building);
    /// Whether its target may be used as a shelf.
    bool IsShelfCanTask() const;

    bool IsInStore() const noexcept { return flag_.Has(FLAG_IN_CONVENIENCE); }
    bool isRival() const noexcept { return flag_.Has(FLAG_RIVAL); }
    void SetRival(bool on) noexcept { flag_.Put(FLAG_RIVAL, on); }
    /// Hidden and frozen.
    bool isInvisible() const noexcept { return flag_.Has(FLAG_INVISIBLE); }
    /// Its visibility in the world follows.
    void SetInvisible(bool on);

    float GetMoveSpeed() const override { return v_.x; }
    PointF GetFukidashiPosition() const override;
    /// A remark of the table; `arg` fills its placeholder. False when the quality setting leaves it out.
    bool SetFukidashi2(int id, int length = 30, int delay = 0, const Text& arg = nullptr);
    void PlaceAt(const Point& pos) noexcept;

    /// Empties the list and forgets how far the running handler had come.
    void ClearTask();
    /// Drops all that it was about: a customer pays or leaves, a clerk takes up its next work.
    void Interrupt();
    /// Off the map; a clerk under contract only hides.
    virtual void ReturnExit(bool clearTask);
    /// Asks for the way out of the store, and else waits for one.
    bool WalkOut();

    /// Those of the buildings that it can walk to, the nearest first.
    BuildingList GetReachable(const BuildingList& buildings) const;
    /// The same for walks of one type. Each one that is wanted costs a search for its way.
    BuildingList GetChipDistantOrder(const BuildingList& candidates, RouteType type, int wanted = kAll) const;

    /// The body as it was last drawn on the map.
    void DrawHuman(Graphics& g, float x, float y);

    // --- What each kind does in its own way --------------------------------------------------------------

    /// What it wears: `type` is AppDraw::CLERK or another table.
    struct Looks {
        int type, charaId;
        int uniform = -1, umbrella = -1;
    };
    virtual Looks GetLooks() const = 0;
    /// Whether the player can tap it, to see its card.
    virtual bool HasCard() const noexcept { return false; }
    /// In a toilet or a break room.
    virtual bool IsBehindDoor() const noexcept { return false; }
    /// It heads for the building, uses it or works there.
    virtual bool IsBusyWith(const Building& building) const noexcept { return Target() == &building; }
    /// In charge of the register.
    virtual bool IsPostedAt(const Building& /*cashRegister*/) const noexcept { return false; }
    virtual bool IsExhausted() const noexcept { return false; }
    virtual int GetMotionSebId() const;
    virtual int GetMotionMaxFrame() const;

  protected:
    /// For a saved one, which gets its map when it is read.
    explicit Human(int type);
    /// A new one, which the caller adds to the world.
    void Enter(GameMap& map);

    /// Its handler for the task; what no kind knows is finished: only a damaged save has it.
    virtual bool RunTask(Task& task);
    virtual void UpdateMoveSpeed() {}
    /// After its tasks have run.
    virtual void UpdateKind() {}
    /// One that has had nothing to do for a while is interrupted.
    virtual bool MayIdle() const { return true; }
    virtual void GiveUp() {}
    /// Leaves to others what it has reserved.
    virtual void Release() {}
    /// No way leads out of the store.
    virtual void BeLockedIn();
    /// Its last tasks, at the edge of the map.
    virtual void Vanish();

    /// Finds its table's row again. False when that isn't there, or something else in its record can't be.
    virtual bool Link() = 0;

    /// Whether it stands behind registers.
    virtual bool IsStaff() const noexcept { return false; }
    /// Not a number where the place doesn't decide it.
    virtual float GetBodyDepth(const MapChip& chip) const;
    /// What is shown around it.
    virtual void DrawMarks(Graphics& /*g*/, float /*depth*/) const {}

    // --- The steps of a handler --------------------------------------------------------------------------

    /// True once the motion has run for its length and `extra` frames.
    bool PlayMotion(int motionId, int extra = 0);
    void BeginStep(int step) noexcept;
    /// Back to standing, with no handler under way. Returns true.
    bool EndSteps() noexcept;
    void FaceFront(int rotation) noexcept;
    void RouteTo(const Point& pos) { task_->AddRoute(pos, true); }
    /// To the nearest entrance and out. False: no way leads there.
    bool RouteToExit();
    /// One that it can reach, by chance; null without any.
    Building* PickEntrance(bool rival) const;
    static Point BehindDoor(const Building& entrance);
    /// Without an exit it goes from where it stands.
    void WalkOffMap(Building* exit);
    bool LeaveIfOffLot();
    void StepOutOfRoom();
    void SayFromSet(int fukidashiSetId);
    /// Scans a customer's goods and bows. True at the end.
    bool ServeAtRegister();

    void PreUpdate() override;
    void OnUpdate() override;
    bool DoTask(TaskController& controller, Task& task, bool& finish) override;
    void OnDynamicRender(Graphics& g) override;
    void OnDispose() override;
    void OnSerialize(OutputStream& stream) const override;
    void OnDeserialize(InputStream& stream) override;

  private:
    void UpdateAlpha();
    void UpdateIdle();

    bool Task_State(Task& task);
    bool Task_Fukidashi(Task& task);
    bool Task_Idle(Task& task);
    bool Task_MoveToGoalPos(Task& task);
    bool Task_MoveToChip(Task& task);
    bool Task_Return(Task& task);
    bool Task_MoveImpossibleGround(Task& task);
    bool Task_Invisible(Task& task);
    bool Task_FlagMoveOn(Task& task);
    /// Doors open as it comes near.
    void Task_Move();

    float GetIndoorDepth(const MapChip& chip) const;
    float GetOutdoorDepth(const MapChip& chip) const;
    void DrawLight(Graphics& g, float x, float y, float depth, int seb, int frame) const;
};

}  // namespace game
