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

// --- Remarks ---------------------------------------------------------------------------------------------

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
    Update_getPresentGauge();
    Update_regularIcon();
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
        const int level = c_data_->itemBonus_[ItemData::SPEEDLV];
        v_.x = Util::RateConvert(static_cast<float>(level), 0.f, 5.f, 2.f, 3.5f, true);
    } else if (type_ == TYPE_VEHICLE && vehicleType_ != VehicleManager::VEHICLE_TYPE::DELIVERY_TRUCK) {
        v_.x = VehicleManager::GetInstance().getVehicleMoveSpeed(*this);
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

bool Human::Update_getPresentGauge() {
    if (!flag_effect_.Has(FLAG_EFFECT_PRESENT_GAUGE) || !c_data_) return false;
    if (cnt_getPresentGauge_ < 0) {
        cnt_getPresentGauge_++;
        return false;
    }
    const int framesLeft = GET_PRESENT_GAUGE_END_TIME - GET_PRESENT_GAUGE_TIME_P4 - cnt_getPresentGauge_;
    if (framesLeft > 0) {
        const int share = getPresentGauge_ / framesLeft;
        c_data_->presentGauge_ += share;
        getPresentGauge_ -= share;
        if (c_data_->presentGauge_ >= c_data_->GetPresentGaugeMax()) {
            c_data_->presentGauge_ -= c_data_->GetPresentGaugeMax();
            c_data_->presentGaugeGetNum_++;
            present_overLine_ = true;
            present_getNum_++;
        }
    }
    if (++cnt_getPresentGauge_ < GET_PRESENT_GAUGE_END_TIME) return true;

    flag_effect_.Clear(FLAG_EFFECT_PRESENT_GAUGE);
    cnt_getPresentGauge_ = 0;
    if (present_overLine_) {
        map_().garbageManager_->CreatePresent(*this, -1);
        c_data_->flag2_ |= CustomerData::FLAG2_MONTHLY_DROP_PRESENT;
    }
    return true;
}

bool Human::Update_regularIcon() {
    if (!flag_effect_.Has(FLAG_EFFECT_REGULAR_ICON)) return false;
    Tick(regular_frame_);
    return true;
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
    const bool isShopping = id == T::ID_BUY_ITEM ||
                            (id >= T::ID_PAYMENT && id <= T::ID_MOVE_IMPOSSIBLE_PAYMENT) ||
                            (id >= T::ID_EAT && id <= T::ID_MOVE_TOILET_OUT);
    return !isShopping || person.c_data_;
}

}  // namespace

bool Human::DoTask(TaskController& controller, Task& task, bool& finish) {
    using T = HumanTask;
    static constexpr TaskHandlers<Human> kHandlers{
        {T::ID_MOVE_ENTRANCE_IN, &Human::Task_MoveEntranceIn},
        {T::ID_MOVE_ENTRANCE_OUT, &Human::Task_MoveEntranceOut},
        {T::ID_BUY_ITEM, &Human::Task_BuyItem},
        {T::ID_BUILDING_LINE_PRI, &Human::Task_BuildingLinePri},
        {T::ID_BUILDING_LINE, &Human::Task_BuildingLine},
        {T::ID_BUILDING_USE_TERMINAL, &Human::Task_BuildingTerminal},
        {T::ID_BUILDING_USE, &Human::Task_BuildingUse},
        {T::ID_PAYMENT, &Human::Task_Payment},
        {T::ID_MOVE_IMPOSSIBLE_PAYMENT, &Human::Task_MoveImpossiblePayment},
        {T::ID_OPEN_UMBRELLA, &Human::Task_OpenUmbrella},
        {T::ID_CLOSE_UMBRELLA, &Human::Task_CloseUmbrella},
        {T::ID_EAT, &Human::Task_Eat},
        {T::ID_TOILET, &Human::Task_Toilet},
        {T::ID_MOVE_TOILET_IN, &Human::Task_MoveToiletIn},
        {T::ID_MOVE_TOILET_OUT, &Human::Task_MoveToiletOut},
        {T::ID_WALKPASS, &Human::Task_WalkPass},
        {T::ID_RIVAL_MOVE_ENTRANCE_IN, &Human::Task_MoveRivalEntranceIn},
        {T::ID_RIVAL_MOVE_ENTRANCE_OUT, &Human::Task_MoveRivalEntranceOut},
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
        {T::ID_DELIVERY, &Human::Task_Delivery},
    };

    finish = false;
    const int id = task.Id;
    if (id == T::ID_MOVE) Task_Move();
    if (id < 0 || id >= T::ID_END) return false;
    const auto handler = kHandlers[id];
    const bool done = !handler ? RunTask(task) : !IsTaskOf(*this, id) || (this->*handler)(task);
    // When the handler has begun a new list, finishing would drop the first task of that.
    finish = done && controller.First().Get() == &task;
    return true;
}

// --- Coming and going ------------------------------------------------------------------------------------

void Human::OnDispose() {
    // Its map may have gone before it.
    if (!World || World->GetObject<GameMap>(mapId_).Get() != Map) return;
    LeaveProcession();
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

void Human::LeaveProcession() {
    if (type_ != TYPE_CUSTOMER) return;
    for (Building* building : map_().Buildings()) {
        if (!building->Model() || building->Model()->proc_id_ == ChipModel::CHIP_USESPACE_NONE) continue;
        Proc_afterUseSpace(*building);
        auto& queue = building->GetMapChip()->procession_;
        std::fill(std::remove(queue.begin(), queue.end(), id_), queue.end(), -1);
    }
}

void Human::Proc_goProcession(MapChip& chip) {
    std::shift_left(chip.procession_.begin(), chip.procession_.end(), 1);
    chip.procession_.back() = -1;
}

void Human::Proc_afterUseSpace(Building& building) {
    std::ranges::replace(building.userSpace, id_, -1);
    building.RemoveMovingCustomer(this);
}

void Human::Prepare_inChip(const Building& building) {
    inChip_loopNum = 0;
    for (int chance = 100; Util::Hits(chance); chance -= 25)
        inChip_loopNum++;
    Trace(u"[", building.GetBuildingName(), u"] LOOP NUM : ", inChip_loopNum);
}

void Human::WaitForRegister(int xi, int yi) {
    flag_move_.Set(FLAG_MOVE_IMPOSSIBLE_PAYMENT);
    task_->AddMoveImpossiblePayment(xi, yi);
}

bool Human::WalkToPay(int xi, int yi) {
    if (HumanManager::GetInstance().SetMoveRoute(*this, HumanManager::ROUTE_MODE_PAYMENT)) {
        flag_move_.Clear(FLAG_MOVE_IMPOSSIBLE, FLAG_MOVE_IMPOSSIBLE_PAYMENT);
        return true;
    }
    // The player can't help those in the rival's store.
    if (isRival() || !IsInStore()) return WalkOut(xi, yi);
    WaitForRegister(xi, yi);
    return false;
}

void Human::PayOrLeave(int xi, int yi) {
    if (HasToPay())
        WalkToPay(xi, yi);
    else
        WalkOut(xi, yi);
}

void Human::Interrupt() {
    SetTarget(nullptr);
    if (type_ != TYPE_CUSTOMER && type_ != TYPE_CLERK) return;
    const Location at = GetLocation();
    if (type_ == TYPE_CUSTOMER) {
        ClearTask();
        LeaveProcession();
        flag_.Clear(FLAG_IN_TOILET);
        flag_move_.Clear(FLAG_MOVE_TO_TOILET, FLAG_MOVE_TO_ENTRANCE);
        flag_effect_.Clear(FLAG_EFFECT_ENTER_ICON, FLAG_EFFECT_HEART_GAUGE_CONDITION1,
                           FLAG_EFFECT_HEART_GAUGE_CONDITION2);
        PayOrLeave(at.Xi, at.Yi);
        return;
    }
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

bool Human::ChBuildingExist(int xi, int yi) {
    const Building* building = map_().GetBuildingFromLocation(xi, yi);
    if (building && building == Target()) return true;
    Interrupt();
    return false;
}

bool Human::Ch_useUmbrella() const {
    return umbrellaId_ != -1 && PlayerData::GetInstance().IsWet();
}

}  // namespace game
