// The tasks that anybody may have, and the steps that all handlers are made of.
#include "game/store/people/Human.h"

#include "base/types/Dir.h"
#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/map/GameMap.h"
#include "game/store/people/BreakRoom.h"
#include "game/store/people/Entrance.h"

namespace game {

// Looks up the handler by the task's number and passes its answer on: false keeps the task
// running, true means it is done. Subclasses such as RivalClerk and Vehicle look in their own
// table first and come here for the rest.
bool Human::RunTask(Task& task) {
    using T = HumanTask;
    static constexpr TaskHandlers<Human> kHandlers{
        {T::ID_STATE, &Human::Task_State},
        {T::ID_FUKIDASHI, &Human::Task_Fukidashi},
        {T::ID_IDLE, &Human::Task_Idle},
        {T::ID_MOVE_TO_GOAL_POS, &Human::Task_MoveToGoalPos},
        {T::ID_MOVE_TO_CHIP, &Human::Task_MoveToChip},
        {T::ID_RETURN, &Human::Task_Return},
        {T::ID_MOVE_IMPOSSIBLE_GROUND, &Human::Task_MoveImpossibleGround},
        {T::ID_INVISIBLE, &Human::Task_Invisible},
        {T::ID_FLAG_MOVE_ON, &Human::Task_FlagMoveOn},
    };
    const auto handler = kHandlers[task.Id];
    // A number without a row gives a null handler and counts as done at once, so it cannot hold up
    // the tasks behind it.
    return !handler || (this->*handler)(task);
}

bool Human::Task_State(Task& task) {
    state_ = task[0];
    // The counters go back to 0 with the change of state, or the first motion of the new state
    // would start part-way through.
    cnt_anime_ = frame_ = moveFrame_ = 0;
    return true;
}

bool Human::Task_Fukidashi(Task& task) {
    SetFukidashi2(task[0], task[1], task[2]);
    return true;
}

bool Human::Task_Idle(Task& task) {
    // With task[0] = 30 this is false while Frame is 0 to 29 and true from 30 on.
    return task.Frame >= task[0];
}

bool Human::Task_MoveToGoalPos(Task& task) {
    // Done as soon as the route is asked for; the walk itself is not waited for here.
    RouteTo(Map->GetCellCenter(task[0], task[1]));
    return true;
}

bool Human::Task_MoveToChip(Task& task) {
    // IsSound bounds the model number only from above, so a negative one is caught here, before
    // the lookup.
    if (task[0] < 0) return true;
    const BuildingList buildings = GetReachable(map_().GetModelMapChips(task[0]).Copy());
    if (buildings.empty()) {
        Trace(u"NO CHIP FOUND, GO TO EXIT SPAWN POINT");
        WalkOut();
        return true;
    }
    // The target comes first, because the next line takes the goal from targetBuild_.
    SetTarget(IListExtension::Random(buildings));
    RouteTo(targetBuild_->GetCenter());
    return true;
}

bool Human::Task_Return(Task& /*task*/) {
    // Inside the store this only raises the flag for the way to the entrance. Outside, ReturnExit
    // replaces the whole task list by the way off the map.
    if (IsInStore())
        flag_move_.Set(FLAG_MOVE_TO_ENTRANCE);
    else
        ReturnExit(true);
    return true;
}

bool Human::Task_MoveImpossibleGround(Task& /*task*/) {
    // Tries when frame_ is 0, 100, 200 and so on. The false in between keeps the task waiting.
    if (frame_ % 100 != 0) return false;
    task_->Clear();
    // LeaveIfOffLot has then already queued the way off the map, and nothing more may be added to
    // it.
    if (LeaveIfOffLot()) return true;
    // Has to come before WalkOut, which looks for a way from the place where the person stands.
    StepOutOfRoom();
    if (WalkOut()) {
        Trace(u"Can go back now");
    } else {
        BeLockedIn();
    }
    return true;
}

void Human::BeLockedIn() {
    // Also drops the retry that WalkOut queued when it failed. Without an exit to walk to, only
    // Vanish is left to do.
    task_->Clear();
    WalkOffMap(nullptr);
}

bool Human::Task_Invisible(Task& /*task*/) {
    SetInvisible(true);
    return true;
}

bool Human::Task_FlagMoveOn(Task& task) {
    flag_move_.Set(static_cast<MoveFlag>(task[0].Value()));
    return true;
}

void Human::Task_Move() {
    if (!flag_move_.Has(FLAG_MOVE_TO_ENTRANCE, FLAG_MOVE_TO_BREAK, FLAG_MOVE_TO_TOILET) || !targetBuild_)
        return;
    Building& target = *Target();
    const PointF way = PointF(target.GetCenter()) - Position;
    // The sum of both axes, not the straight line: 30 across and 15 down make 45, which opens the
    // door (below 50) but does not yet show the icon (below 35).
    const float distance = std::abs(way.X) + std::abs(way.Y);
    const int type = target.Type();
    if (target.entrance_) {
        if (distance < 50) target.entrance_->OpenCommand();
        if (distance < 35 && flag_.Has(FLAG_ENTER_PLAYER_STORE) && !IsInStore())
            flag_effect_.Set(FLAG_EFFECT_ENTER_ICON);
    } else if (distance < 40 && (type == ChipModel::TYPE_BREAK_ROOM || type == ChipModel::TYPE_TOILET)) {
        // Set anew on each call while the person is near, so the count for the open door starts
        // over until they have gone.
        target.entrance_frame_ = BreakRoom::DOOR_OPEN_FRAME;
    }
}

// --- The steps of a handler ------------------------------------------------------------------------------

void Human::ClearTask() {
    task_->Clear();
    // It went with them. A clerk who seems to be on the way there would neither rest nor serve.
    flag_move_.Clear(FLAG_MOVE_TO_BREAK);
    // Step, counters and motion start afresh, or the next handler would begin in the middle of its
    // steps.
    EndSteps();
}

// Meant to be called once a frame. With a motion of 20 frames and an extra of 5, a count that
// starts at 0 gives false 24 times and true on the 25th call. The count is not reset here; that is
// for BeginStep or EndSteps.
bool Human::PlayMotion(int motionId, int extra) {
    motionId_ = motionId;
    return ++cnt_anime_ >= GetMotionMaxFrame() + extra;
}

void Human::BeginStep(int step) noexcept {
    mpoint_index = step;
    cnt_anime_ = frame_ = 0;
}

// The result is always true, so a handler can end with `PlayMotion(...) && EndSteps()`.
bool Human::EndSteps() noexcept {
    BeginStep(0);
    motionId_ = MotionData::STAND;
    return true;
}

void Human::FaceFront(int rotation) noexcept {
    // Two steps on in the ring of directions, wrapping at Dir::END. A rotation out of range, such
    // as -1, leaves the direction as it is.
    if (rotation >= 0 && rotation < Dir::END) dir_ = (rotation + 2) % Dir::END;
}

// Scans, then bows with a word of thanks, one frame a call. The first call passes from kBegin
// straight into the scan. True comes only when the bow is over, and by then EndSteps has put the
// step back to kBegin for the next customer.
bool Human::ServeAtRegister() {
    enum { kBegin, kScan, kBow };
    if (mpoint_index == kBegin) BeginStep(kScan);
    if (mpoint_index == kBow) return PlayMotion(MotionData::BOW) && EndSteps();
    if (!PlayMotion(MotionData::SCAN)) return false;
    BeginStep(kBow);
    motionId_ = MotionData::BOW;
    SetFukidashi2(FukidashiData::THANKS);
    return false;
}

bool Human::IsShelfCanTask() const {
    const Building* shelf = Target();
    return shelf && !shelf->IsNowProductSetting();
}

// --- Ways in and out -------------------------------------------------------------------------------------

Building* Human::PickEntrance(bool rival) const {
    const GameMap& map = map_();
    const BuildingList entrances = GetReachable(rival ? map.rival_entrances_ : map.entrances_);
    return entrances.empty() ? nullptr : IListExtension::Random(entrances);
}

// One cell back from the door: a side entrance at (5, 3) gives the centre of (4, 3), a front one
// that of (5, 2). Other types give their own cell.
Point Human::BehindDoor(const Building& entrance) {
    return entrance.Map->GetCellCenter(
        entrance.xi_ - (entrance.Type() == ChipModel::TYPE_ENTRANCE_SIDE ? 1 : 0),
        entrance.yi_ - (entrance.Type() == ChipModel::TYPE_ENTRANCE_FRONT ? 1 : 0));
}

void Human::ReturnExit(bool clearTask) {
    // Without clearTask the tasks already listed stay, and the way out is added to them.
    if (clearTask) {
        task_->Clear();
        mpoint_index = 0;
        motionId_ = MotionData::STAND;
    }
    flag_move_.Set(FLAG_MOVE_RETURN);
    ClearQueue();
    task_->AddState(STATE_NORMAL);

    Building* exit = map_().GetSpawnPointOut(*this, Lock(spawnPoint_).Get(), false);
    // Asks first with the person's own spawn point and, if that gives nothing, without one. If the
    // exit is still null, WalkOffMap sets no route and goes straight to Vanish.
    if (!exit) {
        Trace(u"[EntranceOut] NO POINT TO EXIT");
        exit = map_().GetSpawnPointOut(*this, nullptr, false);
    }
    WalkOffMap(exit);
}

void Human::Vanish() {
    // RivalClerk overrides this with an empty body, so for it every way that ends here queues no
    // removal.
    task_->AddRemove();
}

void Human::WalkOffMap(Building* exit) {
    // The route is set before Vanish queues the removal, so that the walk comes first.
    if (exit) RouteTo(exit->GetCenter());
    Vanish();
}

// False only for somebody inside who finds no way to an entrance. The task queued for that case is
// the one that tries again later.
bool Human::WalkOut() {
    const bool inside = IsInStore();
    if (!inside) ReturnExit(true);
    if (inside && !RouteToExit()) {
        flag_move_.Set(FLAG_MOVE_IMPOSSIBLE);
        task_->AddMoveImpossibleGround(GetLocation().Xi, GetLocation().Yi);
        return false;
    }
    flag_move_.Clear(FLAG_MOVE_IMPOSSIBLE, FLAG_MOVE_IMPOSSIBLE_PAYMENT);
    return true;
}

/// The store may have moved away from under somebody who waits in it.
bool Human::LeaveIfOffLot() {
    const Location at = GetLocation();
    // Concerns only those in the player's store whose cell is no longer part of the lot; a rival's
    // people are left alone.
    if (!IsInStore() || isRival() || Map->CheckLot(at.Xi, at.Yi)) return false;
    flag_move_.Clear(FLAG_MOVE_IMPOSSIBLE, FLAG_MOVE_IMPOSSIBLE_PAYMENT);
    flag_.Clear(FLAG_IN_CONVENIENCE);
    ReturnExit(true);
    return true;
}

/// A room or a register may have been put where somebody stood. From its back part no way leads out, and from
/// its front none if something stands there.
void Human::StepOutOfRoom() {
    const Location at = GetLocation();
    const Building* around = map_().GetBuildingFromLocation(at.Xi, at.Yi);
    if (!around) return;
    // A building may cover several cells. Somebody on another of them is put on its main cell;
    // only from the main cell itself is a place beside it looked for.
    if (around->Mapchip() != GetMapchip()) return PlaceAt(around->Mapchip()->GetCenter());
    std::vector<Point> beside;
    // The area is the footprint and a border of one cell. The building's own cells fall out by the
    // test for a building, and with no free indoor floor around, the person stays put.
    map_().ForMapChips(Grow(around->Footprint(), 1), [&](const MapChip& chip) {
        if (chip.Type() == ChipModel::TYPE_FLOOR && chip.Check(ChipModel::FLAG_INDOOR) &&
            !chip.GetBuilding() && !chip.Check(ChipModel::FLAG_CLERK_ONLY))
            beside.push_back(chip.GetCenter());
    });
    if (!beside.empty()) PlaceAt(IListExtension::Random(beside));
}

}  // namespace game
