// The order of a customer's visit: where it goes after each thing that it does. Who comes by, and what for,
// is chosen by HumanManager::CreateCustomer; CustomerStops.cpp and CustomerPayment.cpp tell what happens at a
// stop.
#include "game/store/people/Customer.h"

#include "game/data/Data.h"
#include "game/events/Lull.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Screens.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/business/RivalManager.h"
#include "game/store/map/GameMap.h"
#include "game/store/people/HumanManager.h"

namespace game {
namespace {

enum ExitStep { kAtDoor, kNewRegular, kOutward };

/// Whether somebody of that record is at the door, about to become a regular.
bool IsRejoicing(const CustomerData& customer) {
    return std::ranges::any_of(HumanManager::Everybody<Customer>(), [&](const Ref<Customer>& human) {
        return human->c_data_ == &customer && human->task_->Current() == HumanTask::ID_MOVE_ENTRANCE_OUT &&
               human->mpoint_index == kNewRegular;
    });
}

}  // namespace

bool Customer::RunTask(Task& task) {
    using T = HumanTask;
    static constexpr TaskHandlers<Customer> kHandlers{
        // Before the door when it is wet, and in
        {T::ID_CLOSE_UMBRELLA, &Customer::Task_CloseUmbrella},
        {T::ID_MOVE_ENTRANCE_IN, &Customer::Task_MoveEntranceIn},
        // To the toilet first, by chance
        {T::ID_MOVE_TOILET_IN, &Customer::Task_MoveToiletIn},
        {T::ID_TOILET, &Customer::Task_Toilet},
        {T::ID_MOVE_TOILET_OUT, &Customer::Task_MoveToiletOut},
        // At each stop, and at last at a register: to the end of the queue, in it, and to what is free
        {T::ID_BUILDING_LINE_PRI, &Customer::Task_BuildingLinePri},
        {T::ID_BUILDING_LINE, &Customer::Task_BuildingLine},
        {T::ID_BUILDING_USE_TERMINAL, &Customer::Task_BuildingTerminal},
        // What the stop is for
        {T::ID_BUY_ITEM, &Customer::Task_BuyItem},
        {T::ID_BUILDING_USE, &Customer::Task_BuildingUse},
        {T::ID_PAYMENT, &Customer::Task_Payment},
        {T::ID_EAT, &Customer::Task_Eat},
        // Out, and home or to a stop in front of the store
        {T::ID_MOVE_ENTRANCE_OUT, &Customer::Task_MoveEntranceOut},
        {T::ID_OPEN_UMBRELLA, &Customer::Task_OpenUmbrella},
        // Without a visit: past the store, or to the rival's
        {T::ID_WALKPASS, &Customer::Task_WalkPass},
        {T::ID_RIVAL_MOVE_ENTRANCE_IN, &Customer::Task_MoveRivalEntranceIn},
        {T::ID_RIVAL_MOVE_ENTRANCE_OUT, &Customer::Task_MoveRivalEntranceOut},
        // As long as no way leads to a register
        {T::ID_MOVE_IMPOSSIBLE_PAYMENT, &Customer::Task_MoveImpossiblePayment},
    };
    const auto handler = kHandlers[task.Id];
    return handler ? (this->*handler)(task) : Human::RunTask(task);
}

// --- Into the store --------------------------------------------------------------------------------------

bool Customer::Task_MoveEntranceIn(Task& /*task*/) {
    flag_move_.Clear(FLAG_MOVE_TO_ENTRANCE);
    HumanManager::GetInstance().Customer_comeConvenience(*this);
    return true;
}

void HumanManager::Customer_comeConvenience(Customer& h) {
    Trace(u"ID :", h.id_, u" Customer_comeConvenience");
    h.flag_.Set(Human::FLAG_IN_CONVENIENCE);
    h.flag_effect_.Clear(Human::FLAG_EFFECT_ENTER_ICON);
    h.SetTarget(nullptr);
    const CustomerData& customer = Checked(h.c_data_);
    if (h.map_().garbageManager_->getMapCleanPercent() < customer.enterCondition_dirtiness_ &&
        customer.itemBonus_[ItemData::NOT_CARE_GARBAGE] == 0) {
        h.SetFukidashi2(FukidashiData::DIRTY_1 + Util::Random(2));
        h.flag_move_.Set(Human::FLAG_MOVE_RETURN);
        h.task_->Clear();
    } else if ((Util::Hits(Define::TOILET_USE_RATE) && SetMoveRoute(h, ROUTE_MODE_TOILET)) ||
               SetMoveRoute(h, ROUTE_MODE_HASHIGO)) {
        return Proc_customerVisit(h);
    }
    h.WalkOut();
}

void HumanManager::Proc_customerVisit(Customer& h) {
    AppData::PlaySe(SoundDefine::Enter, 20);
    CustomerData& customer = Checked(h.c_data_);
    if (!customer.Check2(CustomerData::FLAG2_FIRST_VISIT)) {
        customer.SetFlag2(CustomerData::FLAG2_FIRST_VISIT | CustomerData::FLAG2_TELLS_VISIT);
    }
    Accumulate(customer.num_comeStore_, 1);
    Accumulate(port::At(customer.monthly_enterStore_, S::Month()), 1);
    PlayerData::GetInstance().RegistCustomerCome(h.mapId_);
    h.map_().garbageManager_->UpdateCustomerNum();
}

// --- From stop to stop, and to a register ----------------------------------------------------------------

void Customer::GetDecideAfterUse() {
    int chance = 100;
    if (forceHashigoNum_ > 0 && usedChipNum_ < MAX_USED_CHIP && GetBuyNumLeft() > 0) {
        forceHashigoNum_--;
    } else {
        chance = Define::HASHIGO_RATE[flag_.Has(FLAG_HAS_MONEY) ? 0 : 1] - 4 * usedChipNum_ +
                 port::At(Define::BUSINESS_HASHIGO_BONUS, PlayerData::GetInstance().GetBusinessGrade()) +
                 (Checked(c_data_).isBoost() ? 10 : 0) - (flag_.Has(FLAG_NO_PRODUCT_SHELF) ? 50 : 0);
    }
    if (Util::Random(100) <= chance && GetBuyNumLeft() > 0 && usedChipNum_ < map_().maxHashigo_) {
        flag_.Clear(FLAG_NO_PRODUCT_SHELF);
        if (HumanManager::GetInstance().SetMoveRoute(*this, HumanManager::ROUTE_MODE_HASHIGO)) return;
    }
    PayOrLeave();
}

void Customer::PayOrLeave() {
    if (HasToPay())
        WalkToPay();
    else
        WalkOut();
}

bool Customer::WalkToPay() {
    if (HumanManager::GetInstance().SetMoveRoute(*this, HumanManager::ROUTE_MODE_PAYMENT)) {
        flag_move_.Clear(FLAG_MOVE_IMPOSSIBLE, FLAG_MOVE_IMPOSSIBLE_PAYMENT);
        return true;
    }
    // The player can't help those in the rival's store.
    if (isRival() || !IsInStore()) return WalkOut();
    WaitForRegister();
    return false;
}

void Customer::WaitForRegister() {
    flag_move_.Set(FLAG_MOVE_IMPOSSIBLE_PAYMENT);
    task_->AddMoveImpossiblePayment(GetLocation().Xi, GetLocation().Yi);
}

bool Customer::Task_MoveImpossiblePayment(Task& /*task*/) {
    if (frame_ % 100 != 0) return false;
    task_->Clear();
    if (LeaveIfOffLot()) return true;
    StepOutOfRoom();
    if (WalkToPay()) {
        Trace(u"Can pay now");
    } else {
        SetFukidashi2(FukidashiData::CANT_PAY);
        if (PlayerData::GetInstance().FirstTime(PlayerData::EVENT_ACT_INIT_CAN_NOT_PAY))
            ScriptEvent::Tell(EventData::INIT_CAN_NOT_PAY);
    }
    return true;
}

void Customer::LeaveRegister() {
    if (!isRival()) {
        if (Lull::IsNow() && PlayerData::GetInstance().FirstTime(PlayerData::EVENT_ACT_INIT_CLAIM)) {
            screens::Open(screens::Talk{
                .talkId = TalkData::TALK_004, .charaType = TalkData::TYPE_CUSTOMER, .charaId = c_data_id});
            ScriptEvent::ExecEvent(EventData::CLAIM_1);
        }
        if (GoToEat(true)) return;
    }
    WalkOut();
}

// --- Out again -------------------------------------------------------------------------------------------

bool Customer::Task_MoveEntranceOut(Task& /*task*/) {
    if (mpoint_index == kAtDoor) {
        SetHasBasket(false);
        if (BecomesRegular()) BeginStep(kNewRegular);
    }
    if (mpoint_index == kNewRegular) {
        if (!PlayMotion(MotionData::HAPPY, 1)) return false;
        motionId_ = MotionData::STAND;
        mpoint_index = kOutward;
        flag_effect_.Set(FLAG_EFFECT_REGULAR_ICON);
        c_data_->Set_RegularUp();
        return false;
    }
    mpoint_index = cnt_anime_ = 0;
    if (!Ch_useUmbrella()) return StepOutside();
    task_->AddOpenUmbrella();
    return true;
}

bool Customer::BecomesRegular() {
    // The mark outlasts somebody who was sent away in the middle of it.
    const bool underWay = c_data_->Check2(CustomerData::FLAG2_PRE_REGULAR_UP) && IsRejoicing(*c_data_);
    if (underWay || c_data_->IsRegular() || !c_data_->CheckRegular(this)) return false;
    c_data_->flag2_ |= CustomerData::FLAG2_PRE_REGULAR_UP;
    if (MainScreen* screen = MainScreen::Current())
        screen->AddNotice(PopupData::NOTICE_REGULAR, mapId_, TYPE_CUSTOMER, c_data_id, -1, u"");
    return true;
}

bool Customer::StepOutside() {
    flag_.Clear(FLAG_IN_CONVENIENCE);
    if (!c_data_->IsRegular()) flag_effect_.Set(FLAG_EFFECT_REGULAR_ICON);
    return (!PlayerData::GetInstance().IsWet() && GoToEat(false)) || GoOnOutdoors();
}

/// True when it is off to the nearest free seat with what it has bought.
bool Customer::GoToEat(bool indoors) {
    if (!Util::Hits(80) || !flag_move_.Has(FLAG_MOVE_DRINKABLE, FLAG_MOVE_EATABLE)) return false;
    using Where = HumanManager::RouteType;
    const auto ways = GetPassableBuildings(
        map_().GetAvailableEatBuilding(indoors ? Where::IndoorOnly : Where::OutdoorOnly), HumanManager::kAll);
    if (ways.empty()) return false;
    SetTarget(static_cast<Building*>(ways.front().Building));
    task_->AddBuildingUseTerminal(targetBuild_->xi_, targetBuild_->yi_);
    return true;
}

/// Out of a store: to something in front of it, or home. Returns true.
bool Customer::GoOnOutdoors() {
    flag_.Clear(FLAG_IN_CONVENIENCE);
    SetTarget(nullptr);
    if (HumanManager::GetInstance().DecideToUseOutdoorBuilding(*this))
        task_->AddBuildingLinePri(targetBuild_->xi_, targetBuild_->yi_);
    else
        ReturnExit(true);
    return true;
}

bool Customer::Task_WalkPass(Task& /*task*/) {
    flag_move_.Set(FLAG_MOVE_RETURN);
    Building* exit = map_().GetSpawnPointOut(*this, Lock(spawnPoint_).Get(), true);
    if (!exit) {
        Trace(u"[WalkPass] NO POINT TO EXIT");
        exit = map_().GetSpawnPointOut(*this, nullptr, false);
    }
    WalkOffMap(exit);
    return true;
}

void Customer::ReturnExit(bool clearTask) {
    LeaveProcession();
    Human::ReturnExit(clearTask);
}

// --- The rival's store -----------------------------------------------------------------------------------

bool Customer::Task_MoveRivalEntranceIn(Task& /*task*/) {
    flag_move_.Clear(FLAG_MOVE_TO_ENTRANCE);
    HumanManager::GetInstance().Customer_comeRivalConvenience(*this);
    return true;
}

void HumanManager::Customer_comeRivalConvenience(Customer& h) {
    Trace(u"ID :", h.id_, u" Customer_comeRivalConvenience");
    h.flag_.Set(Human::FLAG_IN_CONVENIENCE, Human::FLAG_RIVAL);
    h.SetTarget(nullptr);
    if (SetMoveRoute(h, ROUTE_MODE_HASHIGO))
        RivalManager::GetInstance().RegistRivalCustomerCome(h.mapId_);
    else
        h.WalkOut();
}

bool Customer::Task_MoveRivalEntranceOut(Task& /*task*/) {
    mpoint_index = cnt_anime_ = 0;
    if (!Ch_useUmbrella()) return GoOnOutdoors();
    task_->AddOpenUmbrella();
    return true;
}

// --- When something comes between ------------------------------------------------------------------------

void Customer::GiveUp() {
    ClearTask();
    LeaveProcession();
    flag_.Clear(FLAG_IN_TOILET);
    flag_move_.Clear(FLAG_MOVE_TO_TOILET, FLAG_MOVE_TO_ENTRANCE);
    flag_effect_.Clear(FLAG_EFFECT_ENTER_ICON, FLAG_EFFECT_HEART_GAUGE_CONDITION1,
                       FLAG_EFFECT_HEART_GAUGE_CONDITION2);
    PayOrLeave();
}

bool Customer::ChBuildingExist(int xi, int yi) {
    const Building* building = map_().GetBuildingFromLocation(xi, yi);
    if (building && building == Target()) return true;
    Interrupt();
    return false;
}

void Customer::BeLockedIn() {
    if (isRival()) return Human::BeLockedIn();
    SetFukidashi2(FukidashiData::CANT_MOVE);
    if (PlayerData::GetInstance().FirstTime(PlayerData::EVENT_ACT_INIT_NONROUTE_GROUND))
        ScriptEvent::Tell(EventData::INIT_NONROUTE);
}

}  // namespace game
