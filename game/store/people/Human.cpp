// How a person comes to be, and what it does each step.
#include "game/store/people/Human.h"

#include "framework/world/WorldClasses.h"
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/HumanManager.h"

namespace game {
namespace {

/// Whoever has had nothing to do for so long is taken in hand.
constexpr int kIdleLimit = 60;

int TakeHumanId() {
    const int id = S::HumanCount;
    const auto people = HumanManager::Everybody();
    int next = id;
    do
        Tick(next);
    while (std::ranges::any_of(people, [&](const Ref<Human>& other) { return other->id_ == next; }));
    S::HumanCount = next;
    return id;
}

bool IsLit(const GameMap& map, const Location& at) {
    bool lit = false;
    map.ForChips({at.Xi - 1, at.Yi - 1, 3, 3}, [&](const TfMapChip& chip) {
        lit = lit || chip.Check(ChipModel::FLAG_LIGHT) || chip.ModelId() == ChipModel::ID_STREETLIGHT2;
    });
    return lit;
}

}  // namespace

Human::Human(GameMap& map, int type, int dataId) {
    Map = &map;
    _init(type, dataId, map.MapId());
}

void Human::RegisterClass() {
    WorldClasses().Add(port::ClassInfo<WorldObject>::Of<Human>(u"Human"));
}

void Human::_init(int type, int dataId, int mapId) {
    mapId_ = mapId;
    type_ = type;
    InitUsedChipIds();
    if (type == TYPE_CLERK) {
        cl_data_id = dataId;
        cl_data_ = &Data::clerkData[dataId];
        cl_data_->Init();
        SetNextTaskDelay();
        cl_task_ = port::At(cl_data_->task_priority_ary_, 0);
        AddCurrentStamina(cl_data_->GetMaxStamina());
    } else if (type == TYPE_CUSTOMER || type == TYPE_VEHICLE) {
        c_data_id = dataId;
        c_data_ = &Data::customerData[dataId];
        if (type == TYPE_CUSTOMER) outDoorUseNumleft_ = c_data_->outsideChipUseNum_;
    } else if (type == TYPE_RIVALCLERK) {
        rv_data_id = dataId;
        rv_data_ = &Data::rivalClerkData[dataId];
        SetRival(true);
    }
    id_ = TakeHumanId();
}

Text Human::ToString() const {
    return Concat(MapObject::ToString(), u", type = ", type_);
}

int Human::GetCharaId() const noexcept {
    return type_ == TYPE_CLERK ? cl_data_id : type_ == TYPE_RIVALCLERK ? rv_data_id : c_data_id;
}

// --- Each step -------------------------------------------------------------------------------------------

/// People have queues of their own, so the framework's watch over those is left out.
void Human::PreUpdate() {}

void Human::OnUpdate() {
    if (isInvisible() || mapId_ != S::CurrentMapId || !CElapsedTime::IsPassing) return;
    Tick(frame_);
    Tick(effectFrame_);
    if (targetBuild_ && targetBuild_->IsDisposed) Interrupt();
    UpdateMoveSpeed();
    UpdateAlpha();
    if (task_->Empty()) {
        UpdateIdle();
    } else {
        idleTimeCnt_ = 0;
        task_->Update();
    }
    if (IsDisposed()) return;
    flag_.Put(FLAG_MOVE_DISTANCE, MoveDistance > 0);
    if (MoveDistance > 0)
        Tick(moveFrame_);
    else
        moveFrame_ = 0;

    if (type_ == TYPE_RIVALCLERK) UpdateRivalClerk();
    if (type_ == TYPE_CLERK) {
        UpdateClerkTask();
        UpdateAura();
    }
    if (type_ == TYPE_CUSTOMER) {
        Update_getPresentGauge();
        Update_regularIcon();
    }
}

void Human::UpdateIdle() {
    // In the store a clerk's rotation finds it work.
    if (type_ != TYPE_CUSTOMER && (type_ != TYPE_CLERK || IsInStore())) return;
    Tick(idleTimeCnt_);
    if (idleTimeCnt_ >= kIdleLimit) Interrupt();
}

void Human::UpdateMoveSpeed() {
    if (type_ == TYPE_CLERK) ClerkPart::UpdateMoveSpeed();
    if (type_ == TYPE_CUSTOMER) CustomerPart::UpdateMoveSpeed();
    if (type_ == TYPE_VEHICLE) VehiclePart::UpdateMoveSpeed();
}

void Human::UpdateAlpha() {
    alpha = 255;
    if (IsInStore() || !GameMap::IsNight() || AppData::IsPriorityPerformance()) return;
    alpha = IsLit(map_(), GetLocation()) ? 220 : 160;
}

// --- Its tasks -------------------------------------------------------------------------------------------

bool Human::DoTask(TaskController& controller, Task& task, bool& finish) {
    finish = false;
    const int id = task.Id;
    if (id == HumanTask::ID_MOVE) Task_Move();
    if (id < 0 || id >= HumanTask::ID_END) return false;
    const bool done = RunTask(task);
    // When the handler has begun a new list, finishing would drop the first task of that.
    finish = done && controller.First().Get() == &task;
    return true;
}

bool Human::RunTask(Task& task) {
    switch (type_) {
        case TYPE_CLERK:
            return ClerkPart::RunTask(task);
        case TYPE_CUSTOMER:
            return CustomerPart::RunTask(task);
        case TYPE_RIVALCLERK:
            return RivalClerkPart::RunTask(task);
        case TYPE_VEHICLE:
            return VehiclePart::RunTask(task);
        default:
            return HumanBase::RunTask(task);
    }
}

// --- Coming and going ------------------------------------------------------------------------------------

void Human::OnDispose() {
    // Its map may have gone before it.
    if (!World || World->GetObject<GameMap>(mapId_).Get() != Map) return;
    if (type_ == TYPE_CUSTOMER) LeaveProcession();
    if (type_ == TYPE_CLERK) ReleaseWork();
}

void Human::Vanish() {
    if (type_ == TYPE_CLERK) return GoHome();
    if (type_ != TYPE_RIVALCLERK) task_->AddRemove();
}

void Human::Interrupt() {
    SetTarget(nullptr);
    if (type_ == TYPE_CUSTOMER) CustomerPart::GiveUp();
    if (type_ == TYPE_CLERK) ClerkPart::GiveUp();
}

bool Human::IsShelfCanTask() const {
    const Building* shelf = Target();
    return shelf && !shelf->IsNowProductSetting() &&
           (type_ != TYPE_CLERK || shelf->inChargeClerkId_ == cl_data_id);
}

}  // namespace game
