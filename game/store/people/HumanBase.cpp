// What people of all kinds have in common.
#include "game/store/people/HumanBase.h"

#include "base/text/Language.h"
#include "base/types/Dir.h"
#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/map/GameMap.h"
#include "game/store/map/Overhead.h"
#include "game/store/people/BreakRoom.h"
#include "game/store/people/Entrance.h"
#include "game/store/people/HumanManager.h"

namespace game {

// The list is made by the base and stays its own; task_ only spares the handlers a cast each time
// they add a task of this game.
HumanBase::HumanBase()
    : MapObject(nullptr, &Tasks<HumanTask>), task_(static_cast<HumanTask*>(MapObject::task_.get())) {}

GameMap& HumanBase::map_() const noexcept {
    return static_cast<GameMap&>(*Map);
}

Building* HumanBase::Target() const noexcept {
    return static_cast<Building*>(targetBuild_.Get());
}

void HumanBase::SetTarget(Building* building) {
    // The link is a handle and not a plain pointer, so Target() has to be asked anew, and its
    // answer checked for null, whenever a building may have gone in the meantime.
    targetBuild_ = building ? Self(building) : nullptr;
}

void HumanBase::SetInvisible(bool on) {
    flag_.Put(FLAG_INVISIBLE, on);
    SetVisible(!on);
}

void HumanBase::PlaceAt(const Point& pos) noexcept {
    Position = PointF(pos);
}

// --- Remarks ---------------------------------------------------------------------------------------------

PointF HumanBase::GetFukidashiPosition() const {
    PointF pos = MapObject::GetFukidashiPosition();
    pos.H += 25;
    return pos;
}

// Answers false only when the quality setting drops the remark. On a map that isn't shown, or when
// no room is found for the balloon, it still answers true.
bool HumanBase::SetFukidashi2(int id, int length, int delay, const Text& arg) {
    const FukidashiData& remark = Data::fukidashiData[id];
    if (AppData::IsPriorityPerformance() && !remark.Check(FukidashiData::FLAG_ALWAYS)) return false;
    if (mapId_ != S::CurrentMapId) return true;
    const bool speaks = arg ? SetFukidashi(Point(), Language::LT(remark.text, arg), length, delay,
                                           remark.color, static_cast<BalloonStyles>(remark.style))
                            : SetFukidashi(Point(), id, length, delay);
    // A new balloon has to find room among the others overhead, and is taken back at once if it
    // doesn't. Remarks marked as shown at all times pass that mark on, so that MakeRoom can tell
    // them apart.
    if (speaks && fukidashi_ && !overhead::MakeRoom(*fukidashi_, remark.Check(FukidashiData::FLAG_ALWAYS)))
        RemoveFukidashi();
    return true;
}

void HumanBase::SayFromSet(int fukidashiSetId) {
    if (fukidashiSetId == -1) return;
    const int id = Data::fukidashiSetData[fukidashiSetId].GetRandomFukidashiId();
    if (id != -1) SetFukidashi2(id);
}

// --- Everybody's tasks -----------------------------------------------------------------------------------

bool HumanBase::RunTask(Task& task) {
    using T = HumanTask;
    // Links each task id to its handler. A kind with tasks of its own overrides RunTask and can
    // hand the rest to this table.
    static constexpr TaskHandlers<HumanBase> kHandlers{
        {T::ID_STATE, &HumanBase::Task_State},
        {T::ID_FUKIDASHI, &HumanBase::Task_Fukidashi},
        {T::ID_IDLE, &HumanBase::Task_Idle},
        {T::ID_MOVE_TO_GOAL_POS, &HumanBase::Task_MoveToGoalPos},
        {T::ID_MOVE_TO_CHIP, &HumanBase::Task_MoveToChip},
        {T::ID_RETURN, &HumanBase::Task_Return},
        {T::ID_MOVE_IMPOSSIBLE_GROUND, &HumanBase::Task_MoveImpossibleGround},
        {T::ID_INVISIBLE, &HumanBase::Task_Invisible},
        {T::ID_FLAG_MOVE_ON, &HumanBase::Task_FlagMoveOn},
    };
    const auto handler = kHandlers[task.Id];
    // An id without a handler counts as finished; otherwise it would stay at the head of the list
    // and block all that follows.
    return !handler || (this->*handler)(task);
}

// All three counters start again, so that the new state begins its animation at the first frame.
bool HumanBase::Task_State(Task& task) {
    state_ = task[0];
    cnt_anime_ = frame_ = moveFrame_ = 0;
    return true;
}

bool HumanBase::Task_Fukidashi(Task& task) {
    SetFukidashi2(task[0], task[1], task[2]);
    return true;
}

bool HumanBase::Task_Idle(Task& task) {
    return task.Frame >= task[0];
}

// Finished as soon as the walk is in the list: the walk is a task of its own, and what should
// happen on arrival has to be added after it.
bool HumanBase::Task_MoveToGoalPos(Task& task) {
    RouteTo(Map->GetCellCenter(task[0], task[1]));
    return true;
}

// A negative model id means that there is nowhere to go, and the task is simply over. Otherwise
// one of the reachable buildings of that model is picked by chance, not the nearest, and if there
// is none the person makes for the way out.
bool HumanBase::Task_MoveToChip(Task& task) {
    if (task[0] < 0) return true;
    const auto ways = GetPassableBuildings(map_().GetModelMapChips(task[0]), HumanManager::kAll);
    if (ways.empty()) {
        Trace(u"NO CHIP FOUND, GO TO EXIT SPAWN POINT");
        WalkOut(task);
        return true;
    }
    SetTarget(static_cast<Building*>(IListExtension::Random(ways).Building));
    RouteTo(targetBuild_->GetCenter());
    return true;
}

bool HumanBase::Task_Return(Task& /*task*/) {
    // Indoors only the wish to leave is noted and no walk is added here; outdoors the list is
    // replaced by the way off the map.
    if (IsInStore())
        flag_move_.Set(FLAG_MOVE_TO_ENTRANCE);
    else
        ReturnExit(true);
    return true;
}

bool HumanBase::Task_MoveImpossibleGround(Task& task) {
    // A search for a way is costly, so somebody who is shut in tries only when frame_ is a
    // multiple of 100: at 0, 100, 200 and so on.
    if (frame_ % 100 != 0) return false;
    task_->Clear();
    if (LeaveIfOffLot()) return true;
    // Must come before the search, which starts from where the person stands: from inside a room
    // or a register it would fail again.
    StepOutOfRoom();
    if (WalkOut(task)) {
        Trace(u"Can go back now");
    } else if (isRival() || type_ == TYPE_CLERK) {
        // The failed WalkOut has just added another wait. It is dropped here, and rivals and
        // clerks walk off without a proper exit.
        task_->Clear();
        WalkOffMap(nullptr);
    } else {
        // Others stay and keep the wait that WalkOut added, so they try again later. The player is
        // told about it only the first time.
        SetFukidashi2(FukidashiData::CANT_MOVE);
        if (PlayerData::GetInstance().FirstTime(PlayerData::EVENT_ACT_INIT_NONROUTE_GROUND))
            ScriptEvent::Tell(EventData::INIT_NONROUTE);
    }
    return true;
}

bool HumanBase::Task_Invisible(Task& /*task*/) {
    SetInvisible(true);
    return true;
}

bool HumanBase::Task_FlagMoveOn(Task& task) {
    flag_move_.Set(static_cast<MoveFlag>(task[0].Value()));
    return true;
}

void HumanBase::Task_Move() {
    if (!flag_move_.Has(FLAG_MOVE_TO_ENTRANCE, FLAG_MOVE_TO_BREAK, FLAG_MOVE_TO_TOILET) || !targetBuild_)
        return;
    Building& target = *Target();
    const PointF way = PointF(target.GetCenter()) - Position;
    // Distance along both axes added up, not the straight line. A target 30 to the right and 15
    // below is 45 away: near enough to open an entrance, but not yet for the icon at 35 nor for a
    // room's door at 40.
    const float distance = std::abs(way.X) + std::abs(way.Y);
    const int type = target.Type();
    if (target.entrance_) {
        if (distance < 50) target.entrance_->OpenCommand();
        if (distance < 35 && flag_.Has(FLAG_ENTER_PLAYER_STORE) && !IsInStore())
            flag_effect_.Set(FLAG_EFFECT_ENTER_ICON);
    } else if (distance < 40 && (type == ChipModel::TYPE_BREAK_ROOM || type == ChipModel::TYPE_TOILET)) {
        // Written again on each call while the person is near, so the door is held at this frame
        // until it has passed or the flag is cleared.
        target.entrance_frame_ = BreakRoom::DOOR_OPEN_FRAME;
    }
}

// --- The steps of a handler ------------------------------------------------------------------------------

void HumanBase::ClearTask() {
    task_->Clear();
    // It went with them. A clerk who seems to be on the way there would neither rest nor serve.
    flag_move_.Clear(FLAG_MOVE_TO_BREAK);
    EndSteps();
}

// Counts its own calls, so call it once a frame and begin each motion with BeginStep, which resets
// the count. With a length of 12 and one extra frame it turns true on the 13th call.
bool HumanBase::PlayMotion(int motionId, int extra) {
    motionId_ = motionId;
    return ++cnt_anime_ >= GetMotionMaxFrame() + extra;
}

void HumanBase::BeginStep(int step) noexcept {
    mpoint_index = step;
    cnt_anime_ = frame_ = 0;
}

// Answers true so that a handler can finish with it in one expression. Without the return to step
// 0, the next handler would start in the middle of its own steps.
bool HumanBase::EndSteps() noexcept {
    BeginStep(0);
    motionId_ = MotionData::STAND;
    return true;
}

void HumanBase::FaceFront(int rotation) noexcept {
    // Turns it half round, to look at something that faces it: with four directions, a rotation of
    // 3 gives 5 % 4 = 1. A rotation out of range leaves it as it was.
    if (rotation >= 0 && rotation < Dir::END) dir_ = (rotation + 2) % Dir::END;
}

bool HumanBase::ServeAtRegister() {
    enum { kBegin, kScan, kBow };
    // Scanning starts in the same call. With a scan of 20 frames and a bow of 10, the thanks come
    // on the 20th call and the end on the 30th.
    if (mpoint_index == kBegin) BeginStep(kScan);
    if (mpoint_index == kBow) return PlayMotion(MotionData::BOW) && EndSteps();
    if (!PlayMotion(MotionData::SCAN)) return false;
    BeginStep(kBow);
    // Set already here, since the bow's own PlayMotion runs only on the next call and the scan
    // would show until then.
    motionId_ = MotionData::BOW;
    SetFukidashi2(FukidashiData::THANKS);
    return false;
}

// --- Ways out --------------------------------------------------------------------------------------------

void HumanBase::ReturnExit(bool clearTask) {
    // Without clearing, the way out is added behind the tasks that are still waiting, and the
    // running handler keeps its step.
    if (clearTask) {
        task_->Clear();
        mpoint_index = 0;
        if (type_ != TYPE_VEHICLE) motionId_ = MotionData::STAND;
    }
    flag_move_.Set(FLAG_MOVE_RETURN);
    // Its places in line are given up before it goes, so that those behind it don't wait for
    // somebody who has left.
    if (type_ == TYPE_CUSTOMER) AsHuman().LeaveProcession();
    ClearQueue();
    task_->AddState(STATE_NORMAL);

    Building* exit = map_().GetSpawnPointOut(AsHuman(), Lock(spawnPoint_).Get(), false);
    if (!exit) {
        Trace(u"[EntranceOut] NO POINT TO EXIT");
        // The first search starts from the point where it came in, which may be gone; the second
        // does without that.
        exit = map_().GetSpawnPointOut(AsHuman(), nullptr, false);
    }
    WalkOffMap(exit);
}

// The walk has to be added before Vanish(), whose tasks belong at its end. With null it vanishes
// from where it stands.
void HumanBase::WalkOffMap(Building* exit) {
    if (exit) RouteTo(exit->GetCenter());
    Vanish();
}

bool HumanBase::WalkOut(int xi, int yi) {
    const bool inside = IsInStore();
    if (!inside) ReturnExit(true);
    // Outdoors the way out is taken for granted; only indoors can the search fail. Then a wait
    // that carries the cell is added and the answer is false.
    if (inside && !HumanManager::GetInstance().SetMoveRoute(AsHuman(), HumanManager::ROUTE_MODE_RETURN)) {
        WaitForWay(xi, yi);
        return false;
    }
    flag_move_.Clear(FLAG_MOVE_IMPOSSIBLE, FLAG_MOVE_IMPOSSIBLE_PAYMENT);
    return true;
}

void HumanBase::WaitForWay(int xi, int yi) {
    flag_move_.Set(FLAG_MOVE_IMPOSSIBLE);
    task_->AddMoveImpossibleGround(xi, yi);
}

/// The store may have moved away from under somebody who waits in it.
bool HumanBase::LeaveIfOffLot() {
    const Location at = GetLocation();
    if (!IsInStore() || isRival() || Map->CheckLot(at.Xi, at.Yi)) return false;
    flag_move_.Clear(FLAG_MOVE_IMPOSSIBLE, FLAG_MOVE_IMPOSSIBLE_PAYMENT);
    // Counts as outdoors from here on, so it leaves straight over the map instead of searching for
    // an entrance.
    flag_.Clear(FLAG_IN_CONVENIENCE);
    ReturnExit(true);
    return true;
}

/// A room or a register may have been put where somebody stood. From its back part no way leads out, and from
/// its front none if something stands there.
void HumanBase::StepOutOfRoom() {
    const Location at = GetLocation();
    const Building* around = map_().GetBuildingFromLocation(at.Xi, at.Yi);
    if (!around) return;
    // From a back part it goes to the building's main chip first. If that is shut in as well, the
    // next try finds it there and goes on to the floor beside it.
    if (around->Mapchip() != GetMapchip()) return PlaceAt(around->Mapchip()->GetCenter());
    std::vector<Point> beside;
    // The footprint grown by one on each side: two by one chips become four by three. Only free
    // floor that isn't kept for clerks will do; if there is none, the person stays put.
    map_().ForMapChips(Grow(around->Footprint(), 1), [&](const MapChip& chip) {
        if (chip.Type() == ChipModel::TYPE_FLOOR && !chip.GetBuilding() &&
            !chip.Check(ChipModel::FLAG_CLERK_ONLY))
            beside.push_back(chip.GetCenter());
    });
    if (!beside.empty()) PlaceAt(IListExtension::Random(beside));
}

}  // namespace game
