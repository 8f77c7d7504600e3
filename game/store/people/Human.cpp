// How a person comes to be, and what it does each step.
#include "game/store/people/Human.h"

#include "base/text/Language.h"
#include "base/types/Dir.h"
#include "framework/world/WorldClasses.h"
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/business/VehicleManager.h"
#include "game/store/map/MapManager.h"
#include "game/store/map/Overhead.h"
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
    if (type_ == TYPE_RIVALCLERK) UpdateRivalClerk();
    if (type_ == TYPE_CLERK) UpdateClerkTask();

    flag_.Put(FLAG_MOVE_DISTANCE, MoveDistance > 0);
    if (MoveDistance > 0)
        Tick(moveFrame_);
    else
        moveFrame_ = 0;
    if (type_ == TYPE_CUSTOMER) {
        Update_getPresentGauge();
        Update_regularIcon();
    }
    UpdateAura();
}

void Human::UpdateIdle() {
    // In the store a clerk's rotation finds it work.
    if (type_ != TYPE_CUSTOMER && (type_ != TYPE_CLERK || IsInStore())) return;
    Tick(idleTimeCnt_);
    if (idleTimeCnt_ >= kIdleLimit) Interrupt();
}

void Human::UpdateMoveSpeed() {
    if (type_ == TYPE_CLERK) {
        v_.x = Util::RateConvert(static_cast<float>(cl_data_->GetDevelop()), 0.f, 999.f, 1.5f, 12.f, true);
    } else if (type_ == TYPE_CUSTOMER) {
        CustomerPart::UpdateMoveSpeed();
    } else if (type_ == TYPE_VEHICLE) {
        VehiclePart::UpdateMoveSpeed();
    }
}

void Human::UpdateAlpha() {
    alpha = 255;
    if (IsInStore() || !GameMap::IsNight() || AppData::IsPriorityPerformance()) return;
    alpha = IsLit(map_(), GetLocation()) ? 220 : 160;
}

void Human::UpdateRivalClerk() {
    const auto* building = static_cast<const Building*>(GetBuilding());
    if (rv_data_ && building && building->IsCashRegister()) rv_data_->inChargedBuildingUid_ = building->uId_;
}

void Human::UpdateAura() {
    if (type_ != TYPE_CLERK) return;
    const bool inspired = cl_data_->CanAura() && IsInShift();
    if (inspired && !HasAura()) AuraStart(AURA_TYPE::RAINBOW);
    if (!inspired && HasAura()) AuraStop();
}

void Human::AuraStart(AURA_TYPE type) {
    flag_effect_.Set(FLAG_EFFECT_AURA);
    auraType_ = type;
    auraDuration_ = 3240;
    auragauge_ = 0;
    Checked(cl_data_).SetParamData(true);
    SetFukidashi2(FukidashiData::AURA_0);
}

void Human::AuraStop() {
    flag_effect_.Clear(FLAG_EFFECT_AURA);
    auraType_ = AURA_TYPE::NONE;
    auraDuration_ = auragauge_ = 0;
    Tick(auraActivatedNum_);
    Checked(cl_data_).SetParamData(false);
}

// --- Its tasks -------------------------------------------------------------------------------------------

namespace {

/// Only a damaged save gives a clerk's work to a customer, or the other way round.
bool IsTaskOf(const Human& person, int id) {
    using T = HumanTask;
    if (id == T::ID_CASHIER || id == T::ID_MOVE_IN_REGISTER) return person.cl_data_ || person.rv_data_;
    if (id > T::ID_CASHIER && id <= T::ID_END_DISMISS) return person.cl_data_;
    return true;
}

}  // namespace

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
    if (type_ == TYPE_CUSTOMER) return CustomerPart::RunTask(task);
    if (type_ == TYPE_VEHICLE) return VehiclePart::RunTask(task);
    using T = HumanTask;
    static constexpr TaskHandlers<Human> kHandlers{
        {T::ID_MOVE_ENTRANCE_IN, &Human::Task_MoveEntranceIn},
        {T::ID_MOVE_ENTRANCE_OUT, &Human::Task_MoveEntranceOut},
        {T::ID_CASHIER, &Human::Task_Cashier},
        {T::ID_STOCK, &Human::Task_Stock},
        {T::ID_CLEAN, &Human::Task_Clean},
        {T::ID_MOVE_IN_REGISTER, &Human::Task_MoveInRegister},
        {T::ID_BREAK, &Human::Task_Break},
        {T::ID_MOVE_BREAK_IN, &Human::Task_MoveBreakIn},
        {T::ID_MOVE_BREAK_OUT, &Human::Task_MoveBreakOut},
        {T::ID_SLACK_OFF, &Human::Task_SlackOff},
        {T::ID_SERVICE, &Human::Task_Service},
        {T::ID_MOVE_IMPOSSIBLE_CLERK, &Human::Task_MoveImpossibleClerk},
        {T::ID_HATAKI, &Human::Task_Hataki},
        {T::ID_CHECk, &Human::Task_Check},
        {T::ID_ORGANIZE, &Human::Task_Organize},
        {T::ID_SHELFSEE, &Human::Task_ShelfSee},
        {T::ID_END_DISMISS, &Human::Task_EndDismiss},
    };
    const auto handler = kHandlers[task.Id];
    return handler && IsTaskOf(*this, task.Id) ? (this->*handler)(task) : HumanBase::RunTask(task);
}

// --- Coming and going ------------------------------------------------------------------------------------

void Human::OnDispose() {
    // Its map may have gone before it.
    if (!World || World->GetObject<GameMap>(mapId_).Get() != Map) return;
    if (type_ == TYPE_CUSTOMER) LeaveProcession();
    ReleaseWork();
}

void Human::Vanish() {
    if (c_data_) {
        task_->AddRemove();
    } else if (cl_data_ && cl_data_->IsInContract()) {
        task_->AddInvisible();
    } else if (cl_data_) {
        task_->AddEndDismiss();
        task_->AddRemove();
    }
}

void Human::Interrupt() {
    SetTarget(nullptr);
    if (type_ == TYPE_CUSTOMER) return GiveUp();
    if (type_ != TYPE_CLERK) return;
    const Location at = GetLocation();
    // One who rests, or hides until its shift, has nothing more to do with its target.
    if (isInvisible() || (flag_cl_.Has(FLAG_CL_IN_BREAK) && !task_->Empty())) return;
    ClearTask();
    ReleaseWork();
    flag_move_.Clear(FLAG_MOVE_TO_BREAK, FLAG_MOVE_TO_ENTRANCE);
    if (!cl_data_->IsInContract() || (flag_move_.Has(FLAG_MOVE_RETURN) && !IsInStore()))
        WalkOut(at.Xi, at.Yi);
    else if (!IsInStore())
        HumanManager::GetInstance().StartShiftOutside(*this);
    else if (!flag_cl_.Has(FLAG_CL_IN_BREAK))
        InitChangeClerkTask();
}

}  // namespace game
