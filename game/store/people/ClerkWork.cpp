// How a clerk chooses its work, does it, and rests.
#include "game/store/people/Clerk.h"

#include "base/resources/Seb.h"
#include "base/types/Dir.h"
#include "game/data/Data.h"
#include "game/data/SoundDefine.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/resid/Res.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/Sums.h"
#include "game/store/business/GarbageManager.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/BreakRoom.h"
#include "game/store/people/Customer.h"
#include "game/store/people/HumanManager.h"
#include "resid/chip.h"

namespace game {
namespace {

using Work = ClerkTaskData::ID;

/// Work that is done where a route leads.
struct Chore {
    int work, routeMode, task;
};
// Different work can share a task and differ in the route alone: both kinds of stocking end in
// Task_Stock, and a present is picked up by Task_Clean, which tells it from litter by the chip.
// Register, service, slacking and break are missing here because DispatchClerkTask handles them
// itself.
constexpr Chore kChores[] = {
    {Work::PRESENT, Clerk::ROUTE_MODE_PRESENT, HumanTask::ID_CLEAN},
    {Work::STOCK_EMPTY, Clerk::ROUTE_MODE_STOCK_1, HumanTask::ID_STOCK},
    {Work::STOCK, Clerk::ROUTE_MODE_STOCK_2, HumanTask::ID_STOCK},
    {Work::CLEAN, Clerk::ROUTE_MODE_CLEANING, HumanTask::ID_CLEAN},
    {Work::HATAKI, Clerk::ROUTE_MODE_HATAKI, HumanTask::ID_HATAKI},
    {Work::CHECK, Clerk::ROUTE_MODE_CHECK, HumanTask::ID_CHECk},
    {Work::ORGANIZE, Clerk::ROUTE_MODE_ORGANIZE, HumanTask::ID_ORGANIZE},
    {Work::SHELF_SEE, Clerk::ROUTE_MODE_SHELF_SEE, HumanTask::ID_SHELFSEE},
};

/// The work that each entry of a clerk type's `exp_` rewards.
constexpr int kRewardedWork[] = {ClerkTaskData::TASK_COMPETITION,
                                 ClerkTaskData::TASK_BREAK,
                                 Work::CLEAN,
                                 Work::SERVICE,
                                 Work::REGISTER,
                                 Work::STOCK,
                                 Work::HATAKI,
                                 Work::CHECK,
                                 Work::ORGANIZE,
                                 Work::SHELF_SEE};

// Service passes over customers who are in the toilet, paying or standing in line.
bool CanBeServed(const Customer& customer) {
    const int task = customer.task_->Current();
    return !customer.flag_.Has(Human::FLAG_IN_TOILET) && task != HumanTask::ID_PAYMENT &&
           task != HumanTask::ID_BUILDING_LINE;
}

}  // namespace

// --- Choosing --------------------------------------------------------------------------------------------

void Clerk::UpdateClerkTask() {
    // Nothing is chosen while a task is still queued. After that the order counts: a contest comes
    // before everything, exhaustion before the delay, and ordinary work last.
    if (!task_->Empty()) return;
    const bool competes = cl_data_->flag2_ & ClerkData::FLAG2_COMPETITION;
    if (competes && !flag_cl_.Has(FLAG_CL_IN_BREAK)) {
        Trace(u"**-----Not In break yet-----**");
        ChangeClerkTask(ClerkTaskData::TASK_COMPETITION);
        // The wait is a queued task, so this block doesn't run again on the next step.
        // Task_MoveImpossibleClerk later finds the way to the break room and sends the clerk to
        // the contest.
        WaitAsClerk();
    }
    if (competes || !IsInStore() || cl_task_ == ClerkTaskData::TASK_NONE || !Visible()) return;

    // A tired clerk doesn't wait for taskDelay_ to run out. The two flags keep one that is resting
    // or already on its way from being sent again.
    if (current_stamina_ <= 0 && !flag_cl_.Has(FLAG_CL_IN_BREAK) && !flag_move_.Has(FLAG_MOVE_TO_BREAK)) {
        ChangeClerkTask(ClerkTaskData::TASK_BREAK);
        DispatchBreak();
        // DispatchBreak may have failed and shown a balloon of its own, so this one is for a clerk
        // that is really on its way.
        if (flag_move_.Has(FLAG_MOVE_TO_BREAK)) SetFukidashi2(FukidashiData::TIRED);
        return SetNextTaskDelay();
    }
    if (taskDelay_ > 0) {
        taskDelay_--;
        return;
    }
    DispatchClerkTask();
    // The delay depends on the work just chosen. For a clerk that slacks it is also the length of
    // the nap, since Task_SlackOff counts it down.
    SetNextTaskDelay();
}

void Clerk::DispatchClerkTask() {
    const bool canServe =
        current_stamina_ > 0 && !flag_move_.Has(FLAG_MOVE_TO_BREAK) && !flag_cl_.Has(FLAG_CL_IN_BREAK);
    // A waiting queue goes before whatever work is due, as long as the clerk has stamina and isn't
    // busy with a break. When no such register can be reached, the work in cl_task_ goes on below.
    if (canServe && SetMoveRoute(ROUTE_MODE_QUEUEING_REGISTER)) {
        // Tells InitChangeClerkTask that the rotation was interrupted, so that the work pushed
        // aside gets its turn afterwards.
        flag_cl_.Set(FLAG_CL_PRIORITY_QUEUEING_REGISTER);
        ChangeClerkTask(Work::REGISTER);
        // The change gives up what it held, which may be this very register.
        Target()->inChargeClerkId_ = cl_data_id;
        RouteTo(RegisterSpot(*Target()));
        task_->AddMoveInRegister();
    } else if (cl_task_ == Work::REGISTER) {
        DispatchRegister();
    } else if (cl_task_ == Work::SERVICE) {
        task_->AddService();
    } else if (cl_task_ == ClerkTaskData::TASK_SLACKING) {
        task_->AddSlackoff();
    } else if (cl_task_ == ClerkTaskData::TASK_BREAK) {
        DispatchBreak();
    } else {
        DispatchChore();
    }
}

// Sends the clerk to a register, or decides whether it stays at the one it has. It stays while the
// register is still its own and customers are there or coming; each other dispatch counts as idle
// until the limit is reached.
void Clerk::DispatchRegister() {
    const bool stationed = inChargedBuildingUid_ != -1;
    if (!stationed && SetMoveRoute(ROUTE_MODE_REGISTER)) return task_->AddMoveInRegister();
    if (stationed) {
        const Building* post = MapManager::GetInstance().GetBuildingByUid(inChargedBuildingUid_, mapId_);
        const bool isOwn = post && post->inChargeClerkId_ == cl_data_id;
        if (isOwn && (post->GetTotalCustomerInChip() > 0 || post->GetMovingCustomersNum() != 0)) return;
    }
    // With a limit of 3, two idle dispatches are let pass and the third gives the post up.
    // Customers in between don't reset the count; ChangeClerkTask does.
    if (++noTaskCnt_ < Define::CLERK_MAX_NO_TASK_NUM) return;
    // Leads the clerk away from the counter before the change of work frees the post.
    if (stationed) SetMoveRoute(ROUTE_MODE_RANDOM_FLOOR);
    InitChangeClerkTask();
}

void Clerk::DispatchChore() {
    const auto* chore = std::ranges::find(kChores, cl_task_, &Chore::work);
    if (chore == std::end(kChores)) return;
    if (SetMoveRoute(chore->routeMode)) return task_->Queue(chore->task);
    // The count is tested before it is raised, so with a limit of 3 three failures are borne and
    // the fourth moves on to other work. Until then the clerk now and then wanders off, which may
    // open a way.
    if (noTaskCnt_ >= Define::CLERK_MAX_NO_TASK_NUM)
        InitChangeClerkTask();
    else if (Util::Hits(Define::CLERK_FAIL_TASK_RANDOM_MOVE_RATE))
        SetMoveRoute(ROUTE_MODE_RANDOM_FLOOR);
    else
        Trace(u"[ ", cl_task_, u"]Add no task count, but don't move to random floor");
    noTaskCnt_++;
}

void Clerk::DispatchBreak() {
    const Location at = GetLocation();
    const BreakRoom* room = map_().GetBreakRoom(at.Xi, at.Yi);
    // It already stands in a room where it has a place, so no route is needed.
    if (room && room->IsClerkInPanel(cl_data_id)) return task_->AddBreak();
    if (SetMoveRoute(ROUTE_MODE_BREAK_IN)) {
        flag_move_.Set(FLAG_MOVE_TO_BREAK);
        flag_move_.Clear(FLAG_MOVE_IMPOSSIBLE);
        task_->AddMoveBreakIn(targetBuild_->xi_, targetBuild_->yi_);
    } else if (flag_cl_.Has(FLAG_CL_SHIFT_TO_BREAK) && !map_().GetBreakRoomList().empty()) {
        InitChangeClerkTask();
    } else {
        flag_move_.Clear(FLAG_MOVE_TO_BREAK);
        // cl_task_ stays on the break, so Task_MoveImpossibleClerk comes back here for another
        // try.
        WaitAsClerk();
        SetFukidashi2(FukidashiData::CANT_REACH_BREAK_ROOM);
    }
}

void Clerk::InitChangeClerkTask() {
    // Goes on to the next entry of the rotation, and from the last back to 0. After an
    // interruption for a queue the index stays, so the entry that was put off isn't lost.
    if (flag_cl_.Has(FLAG_CL_PRIORITY_QUEUEING_REGISTER))
        flag_cl_.Clear(FLAG_CL_PRIORITY_QUEUEING_REGISTER);
    else
        current_task_index_ = (current_task_index_ + 1) % kRotationLength;
    // A clerk whose shift has ended is sent off and still gets its next work below. It keeps that
    // work through the absence and takes it up when its shift starts again.
    if (flag_cl_.Has(FLAG_CL_SHIFT_TO_BREAK)) GoOffShift();
    ChangeClerkTask(GetNextTask());
}

// FLAG_CL_SHIFT_TO_BREAK stays set on the walk, because Task_MoveBreakIn tells by it that the
// clerk comes to stay and not to rest. With neither a route nor a room nothing happens, and the
// flag brings the next change of work here again.
void Clerk::GoOffShift() {
    if (SetMoveRoute(ROUTE_MODE_BREAK_IN)) {
        flag_move_.Set(FLAG_MOVE_TO_BREAK);
        task_->AddMoveBreakIn(targetBuild_->xi_, targetBuild_->yi_);
        taskDelay_ = 0;
        SetFukidashi2(FukidashiData::SHIFT_END);
    } else if (const auto rooms = map_().GetBreakRoomList(); !rooms.empty()) {
        // The old tasks must go first, or the clerk would carry on with them from inside the room.
        task_->Clear();
        PlaceAt(rooms.front()->Mapchip()->GetCenter());
        HideInBreakRoom(rooms.front()->xi_, rooms.front()->yi_);
    }
}

// Keeps the clerk out of sight until its next shift, or removes it if the contract is over. It
// takes no place in the room's panel. FLAG_CL_SHIFT_IN_BREAK is what later tells Task_MoveBreakOut
// that a shift begins and not merely that a rest has ended.
void Clerk::HideInBreakRoom(int xi, int yi) {
    breakXi_ = xi;
    breakYi_ = yi;
    flag_move_.Clear(FLAG_MOVE_TO_BREAK, FLAG_MOVE_IMPOSSIBLE);
    flag_cl_.Set(FLAG_CL_IN_BREAK, FLAG_CL_SHIFT_IN_BREAK);
    flag_cl_.Clear(FLAG_CL_SHIFT_TO_BREAK);
    if (cl_data_->IsInContract())
        task_->AddInvisible();
    else
        task_->AddRemove();
}

int Clerk::GetNextTask() const {
    const ClerkData& clerk = Checked(cl_data_);
    // Slacking replaces the entry for the moment without moving the index, so the same entry is
    // due when the nap ends.
    return Util::Hits(clerk.GetSlackingRate()) ? ClerkTaskData::TASK_SLACKING
                                               : port::At(clerk.task_priority_ary_, current_task_index_);
}

// Every change of work passes through here, and it gives up what the old work held. It frees
// dstBuilding from another clerk but doesn't enter this one there; that is left to the caller.
void Clerk::ChangeClerkTask(int taskId, Building* dstBuilding) {
    if (!cl_data_) return;
    if (inChargedBuildingUid_ != -1) {
        Building* held = MapManager::GetInstance().GetBuildingByUid(inChargedBuildingUid_, mapId_);
        // Someone else may have taken the building over meanwhile, and that claim must stay.
        if (held && held->inChargeClerkId_ == cl_data_id) held->inChargeClerkId_ = -1;
        inChargedBuildingUid_ = -1;
    }
    if (dstBuilding && dstBuilding->inChargeClerkId_ != -1 && dstBuilding->inChargeClerkId_ != cl_data_id) {
        // The clerk that is driven out gets TASK_NONE, with which UpdateClerkTask leaves it alone
        // until it is given work again.
        if (const Ref<Clerk> other = HumanManager::GetInstance().GetClerk(dstBuilding->inChargeClerkId_))
            other->ChangeClerkTask(ClerkTaskData::TASK_NONE);
        dstBuilding->inChargeClerkId_ = -1;
    }
    // Task_Clean turns away from a marked chip, so a mark left behind by a broken-off job would
    // keep the spot dirty.
    if (auto* chip = static_cast<MapChip*>(GetMapchip())) chip->flag_.Clear(MapChip::FLAG_CLEAN_ON_PROCESS);
    cl_task_ = taskId;
    noTaskCnt_ = mpoint_index = 0;
    flag_face_ = {};
}

void Clerk::SetNextTaskDelay() {
    int spread = Define::CLERK_NEXT_TASK_DELAY_MAX_OFFSET;
    // The reduction applies to the random part and not to the base delay. Multiplying before
    // dividing keeps the whole numbers exact: 30 at 50 percent gives 30 * 50 / 100 = 15, where 50
    // / 100 would already be 0.
    if (flag_cl_.Has(FLAG_CL_REDUCE_TASK_DELAY))
        spread = spread * Define::CLERK_REDUCE_TASK_DELAY_PERCENT / 100;
    const bool slacks = cl_task_ == ClerkTaskData::TASK_SLACKING;
    taskDelay_ =
        (slacks ? Define::CLERK_SLACK_TASK_DELAY : Define::CLERK_NEXT_TASK_DELAY) + Util::Random(spread);
}

void Clerk::WaitAsClerk() {
    flag_move_.Set(FLAG_MOVE_IMPOSSIBLE);
    task_->AddMoveImpossibleClerk(GetLocation().Xi, GetLocation().Yi);
}

bool Clerk::Task_MoveImpossibleClerk(Task& /*task*/) {
    // Looking for a way is tried only on frames that divide by 100, not at every step.
    if (frame_ % 100 != 0) return false;
    // The waiting task is cleared before anything else, because the branches below queue new tasks
    // that a later clearing would take away too.
    task_->Clear();
    flag_move_.Clear(FLAG_MOVE_IMPOSSIBLE);
    if (cl_task_ == ClerkTaskData::TASK_BREAK) {
        DispatchBreak();
        return true;
    }
    const bool serves = cl_task_ == Work::REGISTER, competes = cl_task_ == ClerkTaskData::TASK_COMPETITION;
    // A cashier looks for a register and a contestant for the break room. For the rest any free
    // floor will do, as it shows that the clerk can move again.
    if (!SetMoveRoute(serves     ? ROUTE_MODE_REGISTER
                      : competes ? ROUTE_MODE_BREAK_IN
                                 : ROUTE_MODE_RANDOM_FLOOR)) {
        // Still shut in, so it queues the same wait for the next try.
        WaitAsClerk();
        SetFukidashi2(serves ? FukidashiData::CANT_GET_IN_REGI : FukidashiData::CANT_MOVE);
        return true;
    }
    Trace(u"Clerk ID ", cl_data_id, u" can move now");
    if (competes) {
        flag_move_.Set(FLAG_MOVE_TO_BREAK);
        mpoint_index = taskDelay_ = 0;
        task_->AddMoveBreakIn(targetBuild_->xi_, targetBuild_->yi_);
        SetFukidashi2(FukidashiData::OFF_TO_CONTEST);
    }
    return true;
}

// --- What work costs and brings --------------------------------------------------------------------------

void Clerk::AddCurrentStamina(int amount) {
    current_stamina_ = std::min(current_stamina_ + amount, Checked(cl_data_).GetMaxStamina());
}

void Clerk::SubCurrentStamina(int value) {
    // Each kind of work has its own chance of tiring the clerk, so a finished job doesn't always
    // cost stamina. A negative work id has no record in the table and must not be used as an
    // index.
    if (value > 0 && cl_task_ >= 0 && Util::Hits(Data::clerkTaskData[cl_task_].staminaReduce_rate_))
        current_stamina_ = std::max(current_stamina_ - value, 0);
    else
        Trace(u"Clerk ID ", id_, u" don't reduce stamina.");
}

// A value of -1 stands for what the current work is worth, so such a call has to come before the
// work is changed. The experience is only collected here; the levels follow in
// HumanManager::UpdateClerkLv.
void Clerk::AddExp(int value) {
    if (!cl_data_ || cl_data_->lv_ >= Define::CLERK_MAX_LV) return;
    if (value == -1) value = GetAddExpValue();
    Accumulate(cl_data_->cl_exp_, value);
    Accumulate(cl_data_->cl_totalExp_, value);
    Accumulate(cl_data_->routineAddExp_, value);
    Trace(u"[AddExp] ", cl_data_->name_, u" add ", value, u" exp.");
}

int Clerk::GetAddExpValue() const {
    const auto* slot = std::ranges::find(kRewardedWork, cl_task_);
    if (slot == std::end(kRewardedWork)) return 0;
    // The position in kRewardedWork is the index into exp_: cleaning stands third and so reads
    // entry 2. The two orders must stay alike. Work that isn't listed brings 0.
    return port::At(Data::clerkTypeData[cl_data_->type_].exp_, slot - kRewardedWork);
}

// The change of work comes last, since both the chance of losing stamina and the experience are
// looked up by cl_task_.
void Clerk::FinishJob() {
    SubCurrentStamina(1);
    AddExp(-1);
    InitChangeClerkTask();
}

// --- At the register -------------------------------------------------------------------------------------

Point Clerk::RegisterSpot(const Building& cashRegister) {
    const Sprite mark = Res::GetSeb(Res::RESCHIP_SEB::CASH_REGISTER)->GetSprite(cashRegister.frame_, 1);
    const TfMapChip& chip = *cashRegister.Mapchip();
    // The clerk's place is marked in the register's picture by the offset of a sprite. With
    // rotation 2 the x offset is a full cell width instead.
    return {chip.X() + (cashRegister.GetRotation() == 2 ? cashRegister.Map->SIZE_W() : mark.TransX),
            chip.Y() + mark.TransY};
}

// From here on the clerk counts as stationed: DispatchRegister goes by the uid, and
// ChangeClerkTask frees the register through it. A rotation below 0 is taken as direction 0.
bool Clerk::Task_MoveInRegister(Task& /*task*/) {
    mpoint_index = 0;
    if (const Building* post = Target()) {
        inChargedBuildingUid_ = post->uId_;
        dir_ = std::max(post->GetRotation(), 0);
    }
    return true;
}

bool Clerk::Task_Cashier(Task& /*task*/) {
    // Stamina and sound belong to the first step alone, while this handler runs again until the
    // customer has been served.
    if (mpoint_index == 0) {
        SubCurrentStamina(1);
        AppData::PlaySe(SoundDefine::Cashier, true);
    }
    if (!ServeAtRegister()) return false;
    AddExp(-1);
    // The clerk otherwise stays at the register for the next customer, and DispatchRegister
    // decides when it leaves.
    if (flag_cl_.Has(FLAG_CL_SHIFT_TO_BREAK)) InitChangeClerkTask();
    return true;
}

// --- At a shelf ------------------------------------------------------------------------------------------

bool Clerk::WorkAtShelf(int motionId) {
    // The shelf may have changed or gone to another clerk during the walk. The job then ends
    // without experience or loss of stamina. IsShelfCanTask has to be asked first, because the
    // target is used right after it.
    if (!IsShelfCanTask() || Target()->inChargeClerkId_ != cl_data_id) {
        EndSteps();
        InitChangeClerkTask();
        return true;
    }
    Building& shelf = *Target();
    const bool stocks = motionId == MotionData::STOCK;
    if (mpoint_index == 0) {
        BeginStep(1);
        // A register is worked from behind.
        const bool behind = shelf.Type() == ChipModel::TYPE_REGISTER;
        // Two quarter turns face the other way: with four directions, 3 becomes (3 + 2) % 4 = 1.
        FaceFront(behind ? (shelf.GetRotation() + 2) % Dir::END : shelf.GetRotation());
        if (stocks && Util::Hits(Define::STOCK_FUKIDASHISET_RATE)) SayFromSet(shelf.Model()->fukidashiSet_);
    }
    if (!PlayMotion(motionId)) return false;
    // The goods arrive after the motion has played to its end, so work broken off earlier leaves
    // the shelf as it was.
    if (stocks) shelf.RestockProduct();
    // The shelf is freed by hand, because ChangeClerkTask would look for it through
    // inChargedBuildingUid_, which this job doesn't set.
    shelf.inChargeClerkId_ = -1;
    inChargedBuildingUid_ = -1;
    EndSteps();
    FinishJob();
    return true;
}

bool Clerk::Task_Stock(Task& /*task*/) {
    return WorkAtShelf(MotionData::STOCK);
}

bool Clerk::Task_Hataki(Task& /*task*/) {
    return WorkAtShelf(MotionData::DUST);
}

bool Clerk::Task_Check(Task& /*task*/) {
    return WorkAtShelf(MotionData::CHECK);
}

bool Clerk::Task_Organize(Task& /*task*/) {
    return WorkAtShelf(MotionData::TIDY);
}

bool Clerk::Task_ShelfSee(Task& /*task*/) {
    return WorkAtShelf(MotionData::LOOK_OVER);
}

// --- On the floor ----------------------------------------------------------------------------------------

int Clerk::GetCleaningMotionId() {
    const auto& bought = PlayerData::GetInstance().peddlerItem_maxStock;
    // The best tool that was bought is used: the polisher before the mop, and sweeping when there
    // is neither.
    if (port::At(bought, PeddlerData::POLISHER) > 0) return MotionData::POLISH;
    return port::At(bought, PeddlerData::MOP) > 0 ? MotionData::MOP : MotionData::SWEEP;
}

// Litter takes one motion and a present two, the second for joy. The steps are separate ifs, so a
// step that ends can pass straight into the next within one call.
bool Clerk::Task_Clean(Task& /*task*/) {
    enum { kBegin, kSweep, kRejoice };
    auto* chip = static_cast<MapChip*>(GetMapchip());
    if (!chip) return EndSteps();
    GarbageManager& litter = *map_().garbageManager_;
    if (mpoint_index == kBegin) {
        // Another clerk is already at this chip. The mark set below is taken off again by
        // ChangeClerkTask when the job is finished.
        if (chip->flag_.Has(MapChip::FLAG_CLEAN_ON_PROCESS)) return EndSteps();
        chip->flag_.Set(MapChip::FLAG_CLEAN_ON_PROCESS);
        BeginStep(kSweep);
    }
    if (mpoint_index == kSweep) {
        const bool isPresent = GarbageManager::IsPresent(chip->garbageType_);
        if (isPresent) {
            if (cnt_anime_ == 0) SetFukidashi2(FukidashiData::FOUND_PRESENT);
            flag_face_.Set(FLAG_FACE_SURPRISE);
            // The present's picture moves with the clerk's own motion counter.
            chip->anim_frame_ = cnt_anime_;
        }
        if (!PlayMotion(GetCleaningMotionId())) return false;
        flag_face_.Clear(FLAG_FACE_SURPRISE);
        if (isPresent) BeginStep(kRejoice);
        if (GarbageManager::IsGarbage(chip->garbageType_)) litter.GetIdea(*chip, false, false);
    }
    if (mpoint_index == kRejoice) {
        if (!PlayMotion(MotionData::HAPPY)) return false;
        litter.GetPresent(*chip, this, false);
    }
    EndSteps();
    // The chip is emptied last, because its garbageType_ decides above whether there is an idea or
    // a present to be had.
    litter.RemoveGarbage(chip);
    FinishJob();
    return true;
}

bool Clerk::Task_Service(Task& /*task*/) {
    if (mpoint_index == 0) {
        BeginStep(1);
        flag_face_.Set(FLAG_FACE_HAPPY);
        SetFukidashi2(FukidashiData::SERVICE);
    }
    if (!PlayMotion(MotionData::SERVE)) return false;
    EndSteps();
    // FinishJob isn't used here, as service costs no stamina. The experience must still be added
    // before the work changes.
    AddExp(-1);

    // A clerk with more stamina gives more, and fever doubles it: a maximum of 40 adds 80 to each
    // gauge.
    const int gain = cl_data_->GetMaxStamina() * (PlayerData::GetInstance().flg_fever ? 2 : 1);
    Trace(u"[TASK_SERVICE] Add ", gain, u" to customer's present gauge");
    std::vector<int> served;
    for (const Ref<Customer>& customer :
         HumanManager::GetInstance().GetCustomerList(mapId_, Human::STORE_TYPE::PLAYERONLY, true)) {
        // The list can hold several people with the same c_data_id; each id is served once.
        if (!CanBeServed(*customer) || Contains(served, customer->c_data_id)) continue;
        served.push_back(customer->c_data_id);
        customer->Regist_getPresentGuage(gain);
    }
    InitChangeClerkTask();
    return true;
}

bool Clerk::Task_SlackOff(Task& /*task*/) {
    constexpr int kWaking = 14;
    if (mpoint_index == 0) {
        Trace(u"<><><><>SLACK frame ", taskDelay_);
        mpoint_index = 1;
        cnt_anime_ = taskDelay_;
        motionId_ = MotionData::STAND;
        SetFukidashi2(FukidashiData::SLACKING);
    }
    // The counter starts at the delay that UpdateClerkTask has set. With 100 the clerk sleeps
    // while the count falls from 99 to 15, wakes from 14 on, and goes back to work at 0.
    flag_face_ = --cnt_anime_ > kWaking ? FLAG_FACE_SLEEP : FLAG_FACE_WAKEUP;
    if (cnt_anime_ > 0) return false;
    ChangeClerkTask(GetNextTask());
    return EndSteps();
}

// --- In the break room -----------------------------------------------------------------------------------

bool Clerk::Task_MoveBreakIn(Task& task) {
    const int xi = task[0], yi = task[1];
    RouteTo(Map->GetCellCenter(xi, yi));
    flag_move_.Clear(FLAG_MOVE_TO_BREAK);
    mpoint_index = 0;
    BreakRoom* room = map_().GetBreakRoom(xi, yi);
    // A contestant is just marked as in break. It takes no place in the panel and queues no rest.
    if (cl_task_ == ClerkTaskData::TASK_COMPETITION) {
        flag_cl_.Set(FLAG_CL_IN_BREAK);
    } else if (room && flag_cl_.Has(FLAG_CL_SHIFT_TO_BREAK)) {
        Trace(u"Not in shift time, stay in break room");
        HideInBreakRoom(xi, yi);
    } else if (room && (room->IsClerkInPanel(cl_data_id) || room->isBreakRoomAvailable())) {
        breakXi_ = xi;
        breakYi_ = yi;
        if (!room->IsClerkInPanel(cl_data_id)) room->AddClerkInBreak(cl_data_id);
        flag_cl_.Set(FLAG_CL_IN_BREAK);
        task_->AddBreak();
    } else {
        WaitAsClerk();
    }
    return true;
}

bool Clerk::Task_Break(Task& /*task*/) {
    if (mpoint_index == 0) BeginStep(1);
    if (++cnt_anime_ <= cl_data_->GetStaminaRecoveryTime()) return false;
    // Stamina comes back in one go at the end of the rest. Adding the maximum fills it from any
    // level, since AddCurrentStamina cuts off what is over.
    AddCurrentStamina(cl_data_->GetMaxStamina());
    // When the room is gone it steps out where it stands.
    SetMoveRoute(ROUTE_MODE_BREAK_OUT);
    // The flag also covers the way out, so the clerk isn't called to a queue before it has left
    // the room.
    flag_move_.Set(FLAG_MOVE_TO_BREAK);
    task_->AddMoveBreakOut(breakXi_, breakYi_);
    return EndSteps();
}

bool Clerk::Task_MoveBreakOut(Task& /*task*/) {
    flag_move_.Clear(FLAG_MOVE_TO_BREAK);
    BreakRoom* room = map_().GetBreakRoom(breakXi_, breakYi_);
    if (room && room->parentBuilding_) room->parentBuilding_->entrance_frame_ = BreakRoom::DOOR_OPEN_FRAME;
    breakXi_ = breakYi_ = -1;

    // Read before both flags are cleared. A clerk that begins its shift keeps the work it was
    // given on leaving, while one that has rested gets new work below.
    const bool beginsShift = flag_cl_.Has(FLAG_CL_SHIFT_IN_BREAK);
    flag_cl_.Clear(FLAG_CL_IN_BREAK, FLAG_CL_SHIFT_IN_BREAK);
    if (beginsShift) {
        flag_cl_.Clear(FLAG_CL_SHIFT_TO_BREAK);
        SetFukidashi2(HasAura() ? FukidashiData::AURA_0 : FukidashiData::SHIFT_START);
        return EndSteps();
    }
    if (room) AppData::PlaySe(SoundDefine::BreakRoomEnd, 50);
    // The room may have been moved meanwhile.
    for (const Building* building : map_().GetBreakRoomList()) {
        if (BreakRoom* any = map_().GetBreakRoom(building->xi_, building->yi_))
            any->RemoveClerkInBreak(cl_data_id);
    }
    // The reward is for a break taken as work, and has to be added while cl_task_ still says so.
    if (cl_task_ == ClerkTaskData::TASK_BREAK) AddExp(-1);
    ChangeClerkTask(GetNextTask());
    // A rested clerk starts its new work without the usual delay.
    taskDelay_ = 0;
    return EndSteps();
}

}  // namespace game
