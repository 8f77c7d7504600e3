// The order of a customer's visit: what it comes for, and where it goes after each thing that it does.
// CustomerStops.cpp and CustomerPayment.cpp tell what happens at a stop.
#include "game/store/people/Customer.h"

#include "base/types/Dir.h"
#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Screens.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/Finds.h"
#include "game/store/business/RivalManager.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/HumanManager.h"

namespace game {
namespace {

constexpr Text kNoEntrance = u"NO ENTRANCE FOUND, GO TO EXIT SPAWN POINT";

// Values of mpoint_index while Task_MoveEntranceOut runs. The numbers matter: a task begins at 0,
// so kAtDoor has to stay the first.
enum ExitStep { kAtDoor, kNewRegular, kOutward };

/// Whether somebody of that record is at the door, about to become a regular.
bool IsRejoicing(const CustomerData& customer) {
    // Records are compared by address, so this finds another figure that shares the record. Being
    // in the task is not enough: mpoint_index must also stand at kNewRegular, the step in which
    // the joy is played.
    return std::ranges::any_of(HumanManager::Everybody<Customer>(), [&](const Ref<Customer>& human) {
        return human->c_data_ == &customer && human->task_->Current() == HumanTask::ID_MOVE_ENTRANCE_OUT &&
               human->mpoint_index == kNewRegular;
    });
}

}  // namespace

// A handler returns false to be called again and true once its task is over.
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
    // An id without an entry above goes to Human::RunTask, so a new task kind of the customer's
    // own needs its line in the table.
    const auto handler = kHandlers[task.Id];
    return handler ? (this->*handler)(task) : Human::RunTask(task);
}

// --- To the player's store, to the rival's or past them --------------------------------------------------

void Customer::SetOut(bool forceVisit) {
    // Fills the task list for the whole way. The choices are tried in a fixed order: the player's
    // store, then an open rival on the same map, then something outdoors, and at last just walking
    // past. Tasks are carried out in the order in which they are added, so whatever happens on the
    // way has to be added before the goal.
    if (c_data_->Ch_useUmbrella()) {
        flag_move_.Set(FLAG_MOVE_UMBRELLA);
        umbrellaId_ = UmbrellaData::DefaultUmbrellaId;
    }
    if (const int remark = GetSeasonFukidashiId(); Util::Hits(30)) task_->AddFukidashi(remark, 15, 60);

    int reason = 0;
    // Asked even for a forced visit. It also yields the reason bits which HesitateOutside turns
    // into a remark when the customer stays out.
    const int ownRate = HumanManager::GetInstance().GetEnterStoreRate(mapId_, c_data_id, reason);
    const int rate = forceVisit ? 100 : ownRate;
    if (Util::Hits(rate)) return HeadForStore(rate);
    // The rival's chance is 50 less the customer's bonus: a bonus of 20 leaves 30 in 100. It is
    // drawn only after the player's store has missed.
    if (RivalManager::GetInstance().IsOpenOnMap(mapId_) &&
        Util::Hits(50 - c_data_->itemBonus_[ItemData::RIVAL_ENTER_MINUS_RATE]))
        return HeadForRival(rate, reason);
    HesitateOutside(rate, reason);
    if (DecideToUseOutdoorBuilding())
        task_->AddBuildingLinePri(targetBuild_->xi_, targetBuild_->yi_);
    else
        task_->AddWalkPass();
}

int Customer::GetSeasonFukidashiId() {
    // Each season has a block of remarks as long as spring's, one block after the other. Were a
    // block 5 long, season 2 would draw from SPRING_0 + 10 to SPRING_0 + 14.
    constexpr int kEachSeason = FukidashiData::SUMMER_0 - FukidashiData::SPRING_0;
    return FukidashiData::SPRING_0 + CElapsedTime::GetSeasonId() * kEachSeason + Util::Random(kEachSeason);
}

// Both branches end just behind the door, where the shared last task takes over. They differ in
// whether the customer first stops to think at the door.
void Customer::HeadForStore(int rate) {
    Building* entrance = PickEntrance(false);
    if (!entrance) {
        Trace(kNoEntrance);
        return task_->AddReturn();
    }
    flag_.Set(FLAG_ENTER_PLAYER_STORE);
    SetTarget(entrance);
    const Point inside = BehindDoor(*entrance);
    if (DecideToWorryOrNot(rate)) {
        AddWorryBehavior(*entrance);
        // AddWorryBehavior has already led to the middle of the door, so the umbrella is closed on
        // the spot; CloseUmbrellaAt would add that way a second time.
        if (flag_move_.Has(FLAG_MOVE_UMBRELLA)) task_->AddCloseUmbrella();
        // Turned on by a task and not at once, so that the flag does not hold yet while the
        // customer is still worrying. Without a worry it can be set directly.
        task_->AddFlagMoveOn(FLAG_MOVE_TO_ENTRANCE);
        task_->AddMove(static_cast<float>(inside.X), static_cast<float>(inside.Y), 50);
    } else {
        flag_move_.Set(FLAG_MOVE_TO_ENTRANCE);
        CloseUmbrellaAt(*entrance);
        RouteTo(inside);
    }
    task_->AddMoveEntranceIn(entrance->xi_, entrance->yi_);
}

void Customer::HeadForRival(int rate, int reason) {
    Building* entrance = PickEntrance(true);
    if (!entrance) {
        Trace(kNoEntrance);
        // Without a door of the rival's the customer strolls past, before any flag or target for
        // the rival is set.
        return task_->AddWalkPass();
    }
    flag_move_.Set(FLAG_MOVE_TO_ENTRANCE);
    SetRival(true);
    SetTarget(entrance);
    // The hesitation takes place at the player's door, not at the rival's: HesitateOutside picks
    // its entrance with false. Only then does the way lead on to the rival's door.
    HesitateOutside(rate, reason);
    CloseUmbrellaAt(*entrance);
    RouteTo(BehindDoor(*entrance));
    task_->AddRivalMoveEntranceIn(entrance->xi_, entrance->yi_);
}

void Customer::CloseUmbrellaAt(const Building& entrance) {
    // Without an umbrella there is no need to go by the middle of the door, and the caller's own
    // route is enough.
    if (!flag_move_.Has(FLAG_MOVE_UMBRELLA)) return;
    RouteTo(entrance.Mapchip()->GetCenter());
    task_->AddCloseUmbrella();
}

/// One who stays out may first stop at the player's door and say why.
void Customer::HesitateOutside(int rate, int reason) {
    // The entrance is looked for only when the worry comes up. No worry and no entrance end alike,
    // with nothing added.
    const Building* entrance = DecideToWorryOrNot(rate) ? PickEntrance(false) : nullptr;
    if (!entrance) return;
    AddWorryBehavior(*entrance);
    AddFukidashiReasonsForNotEnterStore(reason);
}

// Chance in 100 of stopping to think. From the threshold upwards it is 0. Below it a rare customer
// is sure to worry, while the others do so at their entering rate, raised to MIN_WORRY_RATE if it
// is lower.
int Customer::GetWorryRate(int enterStoreRate) const {
    if (enterStoreRate >= Define::MIN_RATE_TO_ENTER_STORE_WITHOUT_WORRY) return 0;
    return Checked(c_data_).Check(CustomerData::FLAG_RARE) ? 100
                                                           : std::max(enterStoreRate, Define::MIN_WORRY_RATE);
}

bool Customer::DecideToWorryOrNot(int enterStoreRate) const {
    return Util::Hits(GetWorryRate(enterStoreRate));
}

void Customer::AddWorryBehavior(const Building& entrance) {
    // Both ends of the range count, hence the + 1; Random then gives an offset from 0 to kWorries
    // - 1.
    constexpr int kWorries = FukidashiData::WORRY_6 - FukidashiData::WORRY + 1;
    RouteTo(entrance.Mapchip()->GetCenter());
    // Turns the figure to face the door. A target that isn't an entrance leaves its direction
    // alone.
    if (entrance.IsEntrance())
        task_->AddDir(entrance.Type() == ChipModel::TYPE_ENTRANCE_FRONT ? Dir::UP : Dir::LEFT);
    if (Util::Hits(30)) task_->AddFukidashi(FukidashiData::WORRY + Util::Random(kWorries), 15, 10);
    task_->AddWait(40);
}

void Customer::AddFukidashiReasonsForNotEnterStore(int reason) {
    using Reason = HumanManager::ReasonsForNotEnterStore;
    // MAX_ID stands for no remark. Each later reason overwrites an earlier one: if dirt and
    // missing goods both come up, the goods are named, and a crowd beats both, as it is not left
    // to chance.
    int remark = FukidashiData::MAX_ID;
    if (reason & Reason::Dirty && Util::Hits(30)) remark = FukidashiData::DIRTY_1;
    if (reason & Reason::NoProduct && Util::Hits(30)) remark = FukidashiData::NO_PRODUCT;
    if (reason & Reason::Crowded) remark = FukidashiData::CROWDED;
    if (remark != FukidashiData::MAX_ID) task_->AddFukidashi(remark, 15, 0);
}

// --- Into the store --------------------------------------------------------------------------------------

bool Customer::Task_MoveEntranceIn(Task& /*task*/) {
    flag_move_.Clear(FLAG_MOVE_TO_ENTRANCE);
    Customer_comeConvenience();
    return true;
}

// Decides at the door whether the visit takes place at all. A customer who minds the dirt, or for
// whom no route is found, goes straight to WalkOut and is not counted by Proc_customerVisit.
void Customer::Customer_comeConvenience() {
    Trace(u"ID :", id_, u" Customer_comeConvenience");
    flag_.Set(FLAG_IN_CONVENIENCE);
    flag_effect_.Clear(FLAG_EFFECT_ENTER_ICON);
    SetTarget(nullptr);
    const CustomerData& customer = Checked(c_data_);
    // The limit itself is still good enough: with a limit of 60, a map that is 59 percent clean
    // sends the customer away and one at 60 doesn't. Any NOT_CARE_GARBAGE bonus switches the check
    // off.
    if (map_().garbageManager_->getMapCleanPercent() < customer.enterCondition_dirtiness_ &&
        customer.itemBonus_[ItemData::NOT_CARE_GARBAGE] == 0) {
        SetFukidashi2(FukidashiData::DIRTY_1 + Util::Random(2));
        flag_move_.Set(FLAG_MOVE_RETURN);
        // Clears what is still planned before WalkOut below adds the way back.
        task_->Clear();
    } else if ((Util::Hits(Define::TOILET_USE_RATE) && SetMoveRoute(ROUTE_MODE_TOILET)) ||
               SetMoveRoute(ROUTE_MODE_HASHIGO)) {
        // Reached with a route already set. The toilet is tried first, by chance; if the chance
        // fails or no toilet can be reached, the first stop is tried instead.
        return Proc_customerVisit();
    }
    WalkOut();
}

void Customer::Proc_customerVisit() {
    AppData::PlaySe(SoundDefine::Enter, 20);
    CustomerData& customer = Checked(c_data_);
    // A group may bring somebody who hasn't been found.
    if (!port::At(PlayerData::GetInstance().customer_find, customer.id_))
        Finds::DiscoverCustomer(customer.id_);
    // Both flags are set together and only once, so later visits of the same record leave
    // FLAG2_TELLS_VISIT as it is.
    if (!customer.Check2(CustomerData::FLAG2_FIRST_VISIT)) {
        customer.SetFlag2(CustomerData::FLAG2_FIRST_VISIT | CustomerData::FLAG2_TELLS_VISIT);
    }
    Accumulate(customer.num_comeStore_, 1);
    Accumulate(port::At(customer.monthly_enterStore_, S::Month()), 1);
    PlayerData::GetInstance().RegistCustomerCome(mapId_);
    map_().garbageManager_->UpdateCustomerNum();
}

// --- From stop to stop, and to a register ----------------------------------------------------------------

void Customer::GetDecideAfterUse() {
    // Chooses between another stop and the end of the visit. Whatever keeps it from a further
    // stop, be it chance, no buys left, the map's limit or no route, ends in PayOrLeave.
    int chance = 100;
    if (forceHashigoNum_ > 0 && usedChipNum_ < MAX_USED_CHIP && GetBuyNumLeft() > 0) {
        // A forced stop leaves the chance at 100, which every draw passes. The limits below still
        // hold for it, and the count goes down even if one of them then stops the customer.
        forceHashigoNum_--;
    } else {
        // Each stop already made takes off 4. With a base rate of 60, three stops, no bonus and an
        // empty shelf, it is 60 - 12 - 50 = -2, which no draw passes.
        chance = Define::HASHIGO_RATE[flag_.Has(FLAG_HAS_MONEY) ? 0 : 1] - 4 * usedChipNum_ +
                 port::At(Define::BUSINESS_HASHIGO_BONUS, PlayerData::GetInstance().GetBusinessGrade()) +
                 (Checked(c_data_).isBoost() ? 10 : 0) - (flag_.Has(FLAG_NO_PRODUCT_SHELF) ? 50 : 0);
    }
    if (Util::Random(100) <= chance && GetBuyNumLeft() > 0 && usedChipNum_ < map_().maxHashigo_) {
        // The missing product weighs on one decision only; left set, it would take 50 off after
        // the next stop too.
        flag_.Clear(FLAG_NO_PRODUCT_SHELF);
        if (SetMoveRoute(ROUTE_MODE_HASHIGO)) return;
    }
    PayOrLeave();
}

void Customer::PayOrLeave() {
    if (HasToPay())
        WalkToPay();
    else
        WalkOut();
}

// False means that the customer now waits for a way to a register, which
// Task_MoveImpossiblePayment relies on to tell success from failure.
bool Customer::WalkToPay() {
    if (SetMoveRoute(ROUTE_MODE_PAYMENT)) {
        // Takes back the marks of an earlier wait, now that a way has been found.
        flag_move_.Clear(FLAG_MOVE_IMPOSSIBLE, FLAG_MOVE_IMPOSSIBLE_PAYMENT);
        return true;
    }
    // The player can't help those in the rival's store.
    if (isRival() || !IsInStore()) return WalkOut();
    WaitForRegister();
    return false;
}

void Customer::WaitForRegister() {
    // The flag marks the state, and the task at the customer's own place is what retries;
    // WalkToPay clears the flag again.
    flag_move_.Set(FLAG_MOVE_IMPOSSIBLE_PAYMENT);
    task_->AddMoveImpossiblePayment(GetLocation().Xi, GetLocation().Yi);
}

bool Customer::Task_MoveImpossiblePayment(Task& /*task*/) {
    // Looks for a way only on every hundredth frame, so that waiting customers don't search for a
    // route all the time.
    if (frame_ % 100 != 0) return false;
    // Must come before the retry. WalkToPay adds either a route or this same waiting task anew,
    // and would otherwise add it behind the old one.
    task_->Clear();
    if (LeaveIfOffLot()) return true;
    StepOutOfRoom();
    if (WalkToPay()) {
        Trace(u"Can pay now");
    } else {
        // The remark comes back with each failed try, the explaining event only once per player.
        SetFukidashi2(FukidashiData::CANT_PAY);
        if (PlayerData::GetInstance().FirstTime(PlayerData::EVENT_ACT_INIT_CAN_NOT_PAY))
            ScriptEvent::Tell(EventData::INIT_CAN_NOT_PAY);
    }
    return true;
}

void Customer::LeaveRegister() {
    if (!isRival()) {
        if (PlayerData::GetInstance().FirstTime(PlayerData::EVENT_ACT_INIT_CLAIM)) {
            screens::Open(screens::Talk{
                .talkId = TalkData::TALK_004, .charaType = TalkData::TYPE_CUSTOMER, .charaId = c_data_id});
            ScriptEvent::ExecEvent(EventData::CLAIM_1);
        }
        // Only the player's own store offers a seat indoors after paying; from the rival's the
        // customer goes straight out.
        if (GoToEat(true)) return;
    }
    WalkOut();
}

// --- Out again -------------------------------------------------------------------------------------------

bool Customer::Task_MoveEntranceOut(Task& /*task*/) {
    // Runs over several calls, with mpoint_index as the step. One who doesn't become a regular
    // passes both steps and leaves within the first call.
    if (mpoint_index == kAtDoor) {
        SetHasBasket(false);
        if (BecomesRegular()) BeginStep(kNewRegular);
    }
    if (mpoint_index == kNewRegular) {
        // Holds the task in this step until the motion has played to its end. Only then does the
        // record rise to regular.
        if (!PlayMotion(MotionData::HAPPY, 1)) return false;
        motionId_ = MotionData::STAND;
        mpoint_index = kOutward;
        flag_effect_.Set(FLAG_EFFECT_REGULAR_ICON);
        c_data_->Set_RegularUp();
        return false;
    }
    // The counters are shared between tasks, so they go back to 0 before the next one starts.
    mpoint_index = cnt_anime_ = 0;
    if (!Ch_useUmbrella()) return StepOutside();
    task_->AddOpenUmbrella();
    return true;
}

bool Customer::BecomesRegular() {
    // The mark outlasts somebody who was sent away in the middle of it.
    const bool underWay = c_data_->Check2(CustomerData::FLAG2_PRE_REGULAR_UP) && IsRejoicing(*c_data_);
    // The mark alone would bar a record for good if its figure vanished midway, so somebody must
    // also be rejoicing right now. This customer is still at kAtDoor and doesn't find itself.
    if (underWay || c_data_->IsRegular() || !c_data_->CheckRegular(this)) return false;
    // Set before the joy begins, so that a second figure of the same record at the door doesn't
    // rejoice as well.
    c_data_->flag2_ |= CustomerData::FLAG2_PRE_REGULAR_UP;
    if (MainScreen* screen = MainScreen::Current())
        screen->AddNotice(PopupData::NOTICE_REGULAR, mapId_, TYPE_CUSTOMER, c_data_id, -1, u"");
    return true;
}

bool Customer::StepOutside() {
    flag_.Clear(FLAG_IN_CONVENIENCE);
    if (!c_data_->IsRegular()) flag_effect_.Set(FLAG_EFFECT_REGULAR_ICON);
    // Eating outside is tried only in dry weather. If it comes to nothing, GoOnOutdoors takes
    // over, so the result is true either way.
    return (!PlayerData::GetInstance().IsWet() && GoToEat(false)) || GoOnOutdoors();
}

/// True when it is off to the nearest free seat with what it has bought.
bool Customer::GoToEat(bool indoors) {
    if (!Util::Hits(80) || !flag_move_.Has(FLAG_MOVE_DRINKABLE, FLAG_MOVE_EATABLE)) return false;
    const BuildingList places = GetReachable(
        map_().GetAvailableEatBuilding(indoors ? RouteType::IndoorOnly : RouteType::OutdoorOnly));
    if (places.empty()) return false;
    SetTarget(places.front());
    task_->AddBuildingUseTerminal(targetBuild_->xi_, targetBuild_->yi_);
    return true;
}

// Sets the target and uses up one outdoor stop when it returns true. On false both stay as they
// were, and the caller has to find another goal.
bool Customer::DecideToUseOutdoorBuilding() {
    if (outDoorUseNumleft_ < 1) return false;
    BuildingList buildings = MapManager::GetInstance().GetUseableOutDoorBuildingList(mapId_, false);
    const int draw = Util::Random(100);
    // One draw serves all buildings: a draw of 40 drops those with rates 30 and 40 and keeps 41
    // and 70. What is left has equal chances.
    std::erase_if(buildings,
                  [&](const Building* building) { return building->Model()->outdoorUseRate_ <= draw; });
    if (buildings.empty()) return false;
    SetTarget(IListExtension::Random(buildings));
    outDoorUseNumleft_--;
    return true;
}

/// Out of a store: to something in front of it, or home. Returns true.
bool Customer::GoOnOutdoors() {
    flag_.Clear(FLAG_IN_CONVENIENCE);
    // The old target goes first; DecideToUseOutdoorBuilding sets a new one only if it finds
    // something.
    SetTarget(nullptr);
    if (DecideToUseOutdoorBuilding())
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
        // Second try without the customer's own spawn point, for when the first search finds no
        // exit.
        exit = map_().GetSpawnPointOut(*this, nullptr, false);
    }
    WalkOffMap(exit);
    return true;
}

void Customer::ReturnExit(bool clearTask) {
    // Anybody who goes home must leave the procession first, whichever way ReturnExit was reached.
    LeaveProcession();
    Human::ReturnExit(clearTask);
}

// --- The rival's store -----------------------------------------------------------------------------------

bool Customer::Task_MoveRivalEntranceIn(Task& /*task*/) {
    flag_move_.Clear(FLAG_MOVE_TO_ENTRANCE);
    Customer_comeRivalConvenience();
    return true;
}

void Customer::Customer_comeRivalConvenience() {
    Trace(u"ID :", id_, u" Customer_comeRivalConvenience");
    flag_.Set(FLAG_IN_CONVENIENCE, FLAG_RIVAL);
    SetTarget(nullptr);
    // As in the player's store, a visit counts only once a first stop has been found.
    if (SetMoveRoute(ROUTE_MODE_HASHIGO))
        RivalManager::GetInstance().RegistRivalCustomerCome(mapId_);
    else
        WalkOut();
}

bool Customer::Task_MoveRivalEntranceOut(Task& /*task*/) {
    // Unlike the player's door, this one knows no new regulars and no meal outside; at most an
    // umbrella is opened.
    mpoint_index = cnt_anime_ = 0;
    if (!Ch_useUmbrella()) return GoOnOutdoors();
    task_->AddOpenUmbrella();
    return true;
}

// --- When something comes between ------------------------------------------------------------------------

void Customer::GiveUp() {
    // Everything that belongs to the broken-off plan is undone before PayOrLeave makes a new one.
    // What was already taken must still be paid for.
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
    // The building must be the very one the customer set out for. A gap or another building in its
    // place interrupts the customer, and the caller must stop on false.
    if (building && building == Target()) return true;
    Interrupt();
    return false;
}

void Customer::BeLockedIn() {
    // The remark and the event are for the player's store; in the rival's only the general
    // behaviour applies.
    if (isRival()) return Human::BeLockedIn();
    SetFukidashi2(FukidashiData::CANT_MOVE);
    if (PlayerData::GetInstance().FirstTime(PlayerData::EVENT_ACT_INIT_NONROUTE_GROUND))
        ScriptEvent::Tell(EventData::INIT_NONROUTE);
}

}  // namespace game
