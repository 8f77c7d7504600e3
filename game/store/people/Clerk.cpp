// What a clerk does each step beside its work, and how it comes and goes.
#include "game/store/people/Clerk.h"

#include "base/graphics/Graphics.h"
#include "base/resources/Seb.h"
#include "game/data/Data.h"
#include "game/resid/Res.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/store/AppDraw.h"
#include "game/store/StoreFigures.h"
#include "game/store/map/GameMap.h"
#include "game/store/people/BreakRoom.h"
#include "resid/effect.h"
#include "resid/gauge.h"

namespace game {

// The record is initialised before its task priorities and its maximum stamina are read. Stamina
// starts at 0, so adding the maximum fills it. cl_data_ points into Data::clerkData and is not
// owned here.
Clerk::Clerk(GameMap& map, int dataId) : Clerk() {
    Enter(map);
    cl_data_id = dataId;
    cl_data_ = &Data::clerkData[dataId];
    cl_data_->Init();
    SetNextTaskDelay();
    cl_task_ = port::At(cl_data_->task_priority_ary_, 0);
    AddCurrentStamina(cl_data_->GetMaxStamina());
}

// Finds the record again from cl_data_id, since the pointer itself can't be stored, and checks the
// other stored values. The result is false when the record is missing or a value is out of range;
// current_task_index_, for one, must lie between 0 and 9. SHIFT::NONE is accepted.
bool Clerk::Link() {
    cl_data_ = Data::clerkData.Find(cl_data_id);
    return cl_data_ && cl_task_ >= ClerkTaskData::TASK_COMPETITION && cl_task_ < ClerkTaskData::MAX_ID &&
           shift_ >= CElapsedTime::SHIFT::NONE && shift_ < CElapsedTime::SHIFT::MAX &&
           auraType_ >= AURA_TYPE::NONE && auraType_ <= AURA_TYPE::RAINBOW && current_task_index_ >= 0 &&
           current_task_index_ < kRotationLength;
}

bool Clerk::RunTask(Task& task) {
    using T = HumanTask;
    static constexpr TaskHandlers<Clerk> kHandlers{
        {T::ID_MOVE_ENTRANCE_IN, &Clerk::Task_MoveEntranceIn},
        {T::ID_MOVE_ENTRANCE_OUT, &Clerk::Task_MoveEntranceOut},
        {T::ID_CASHIER, &Clerk::Task_Cashier},
        {T::ID_STOCK, &Clerk::Task_Stock},
        {T::ID_CLEAN, &Clerk::Task_Clean},
        {T::ID_MOVE_IN_REGISTER, &Clerk::Task_MoveInRegister},
        {T::ID_BREAK, &Clerk::Task_Break},
        {T::ID_MOVE_BREAK_IN, &Clerk::Task_MoveBreakIn},
        {T::ID_MOVE_BREAK_OUT, &Clerk::Task_MoveBreakOut},
        {T::ID_SLACK_OFF, &Clerk::Task_SlackOff},
        {T::ID_SERVICE, &Clerk::Task_Service},
        {T::ID_MOVE_IMPOSSIBLE_CLERK, &Clerk::Task_MoveImpossibleClerk},
        {T::ID_HATAKI, &Clerk::Task_Hataki},
        {T::ID_CHECk, &Clerk::Task_Check},
        {T::ID_ORGANIZE, &Clerk::Task_Organize},
        {T::ID_SHELFSEE, &Clerk::Task_ShelfSee},
        {T::ID_END_DISMISS, &Clerk::Task_EndDismiss},
    };
    // A task id without an entry in the table falls through to the handling that all humans share,
    // so only what a clerk does differently needs a line above.
    const auto handler = kHandlers[task.Id];
    return handler ? (this->*handler)(task) : Human::RunTask(task);
}

void Clerk::UpdateKind() {
    UpdateClerkTask();
    UpdateAura();
}

void Clerk::UpdateMoveSpeed() {
    // A develop value of 0 gives a speed of 1.5 and 999 gives 12.
    v_.x = Util::RateConvert(static_cast<float>(cl_data_->GetDevelop()), 0.f, 999.f, 1.5f, 12.f, true);
}

// --- Auras -----------------------------------------------------------------------------------------------

void Clerk::UpdateAura() {
    // Acts only when the wish and the present state differ, so a running aura isn't started afresh
    // on each update. The end of the shift stops it even if CanAura still holds.
    const bool inspired = cl_data_->CanAura() && IsInShift();
    if (inspired && !HasAura()) AuraStart(AURA_TYPE::RAINBOW);
    if (!inspired && HasAura()) AuraStop();
}

void Clerk::AuraStart(AURA_TYPE type) {
    flag_effect_.Set(FLAG_EFFECT_AURA);
    auraType_ = type;
    auraDuration_ = 3240;
    auragauge_ = 0;
    // The record is switched before the store's total is updated, so that the total can take in
    // the change. AuraStop keeps the same order.
    Checked(cl_data_).SetParamData(true);
    StoreFigures::UpdateClerkTotalWill();
    SetFukidashi2(FukidashiData::AURA_0);
}

void Clerk::AuraStop() {
    flag_effect_.Clear(FLAG_EFFECT_AURA);
    auraType_ = AURA_TYPE::NONE;
    auraDuration_ = auragauge_ = 0;
    Tick(auraActivatedNum_);
    Checked(cl_data_).SetParamData(false);
    StoreFigures::UpdateClerkTotalWill();
}

// --- Its shift -------------------------------------------------------------------------------------------

bool Clerk::IsInShift() const {
    return shift_ == CElapsedTime::GetShift(-1);
}

void Clerk::SetInitShift(int shift) {
    if (shift != -1) return SetShift(shift);
    // Shift 0 is tested with FLAG_SHIFT_NIGHT itself, shift 1 with the bit one place higher, and
    // so on, so the flags must follow the order of the shifts. If no bit is set, shift_ stays as
    // it was. A shift given by the caller is not checked against the record.
    for (int i = 0; i < CElapsedTime::SHIFT::MAX; ++i) {
        if (Checked(cl_data_).Check(ClerkData::FLAG_SHIFT_NIGHT << i)) return SetShift(i);
    }
}

void Clerk::StartShift() {
    if (IsInStore()) return StartShiftInside();
    StartShiftOutside();
    // The flag is set only when StartShiftOutside found an entrance, so a clerk who has to turn
    // back shows no balloon.
    if (flag_move_.Has(FLAG_MOVE_TO_ENTRANCE))
        SetFukidashi2(HasAura() ? FukidashiData::AURA_0 : FukidashiData::SHIFT_START);
}

void Clerk::StartShiftOutside() {
    cl_task_ = port::At(Checked(cl_data_).task_priority_ary_, 0);
    ClearTask();
    Building* entrance = PickEntrance(false);
    if (!entrance) {
        Trace(u"NO ENTRANCE FOUND, GO TO EXIT SPAWN POINT");
        return task_->AddReturn();
    }
    SetInvisible(false);
    flag_move_.Set(FLAG_MOVE_TO_ENTRANCE);
    // One who was walking home turns round here; with the flag left set, GiveUp would send it out
    // again instead of back to the entrance.
    flag_move_.Clear(FLAG_MOVE_RETURN);
    SetTarget(entrance);
    // The walk is queued ahead of the entrance task, so Task_MoveEntranceIn runs on arrival and
    // only then is the clerk counted as in the store and clocked in.
    RouteTo(BehindDoor(*entrance));
    task_->AddMoveEntranceIn(entrance->xi_, entrance->yi_);
}

bool Clerk::Task_MoveEntranceIn(Task& /*task*/) {
    flag_move_.Clear(FLAG_MOVE_TO_ENTRANCE);
    Clerk_comeConvenience();
    return true;
}

void Clerk::Clerk_comeConvenience() {
    Trace(u"Clerk_comeConvenience");
    flag_.Set(FLAG_IN_CONVENIENCE);
    SetTarget(nullptr);
    ClockIn();
}

void Clerk::ClockIn() {
    flag_cl_.Set(FLAG_CL_WORK_THIS_MONTH);
    // Goes by the clerk's own shift, not by the clock.
    if (shift_ == CElapsedTime::SHIFT::NIGHT) flag_cl_.Set(FLAG_CL_WORK_ON_NIGHT_SHIFT);
}

void Clerk::StartShiftInside() {
    ClockIn();
    // A clerk still at work when its shift comes round again would otherwise go on break because
    // of the end of the last one.
    flag_cl_.Clear(FLAG_CL_SHIFT_TO_BREAK);
    // One who is at work already goes on with it.
    if (!flag_cl_.Has(FLAG_CL_IN_BREAK) && !isInvisible()) return;

    // Its room may have been moved while it waited there.
    if (map_().GetBreakRoom(breakXi_, breakYi_))
        MoveToBreakRoom({breakXi_, breakYi_});
    else if (const auto rooms = map_().GetBreakRoomList(); !rooms.empty())
        MoveToBreakRoom({rooms.front()->xi_, rooms.front()->yi_});
    // What was queued during the rest is dropped before the way out is queued. The break cell had
    // to be brought up to date first, because AddMoveBreakOut takes it from breakXi_ and breakYi_.
    ClearTask();
    flag_move_.Set(FLAG_MOVE_TO_BREAK);
    task_->AddMoveBreakOut(breakXi_, breakYi_);
    SetInvisible(false);
}

void Clerk::EndClekShift() {
    if (!IsInStore()) {
        // One that is hidden is at home already, and one on its way there needs no telling.
        if (isInvisible() || flag_move_.Has(FLAG_MOVE_RETURN)) return;
        ClearTask();
        ReturnExit(true);
    } else if (!flag_cl_.Has(FLAG_CL_IN_BREAK)) {
        // One who is working is not interrupted: the flag only notes that the shift is over, and
        // the change of task acts on it later.
        flag_cl_.Set(FLAG_CL_SHIFT_TO_BREAK);
    } else {
        flag_cl_.Set(FLAG_CL_SHIFT_IN_BREAK);
        flag_cl_.Clear(FLAG_CL_SHIFT_TO_BREAK);
        InitChangeClerkTask();
        ClearTask();
        // Gives up its place so that another clerk can rest. The room is looked up by its cell and
        // may no longer be there, hence the test.
        if (BreakRoom* room = map_().GetBreakRoom(breakXi_, breakYi_)) room->RemoveClerkInBreak(cl_data_id);
        Trace(u"Already in break room, just stay");
        if (Checked(cl_data_).IsInContract())
            task_->AddInvisible();
        else
            Dispose();
    }
}

void Clerk::MoveToBreakRoom(const Location& room) {
    // The cell is kept along with the position because later lookups, such as those in
    // EndClekShift and StartShiftInside, find the room by it.
    breakXi_ = room.Xi;
    breakYi_ = room.Yi;
    PlaceAt(Map->GetCellCenter(room));
}

void Clerk::SendToBreakRoom() {
    InitChangeClerkTask();
    // Comes after InitChangeClerkTask so that anything queued by it is dropped too.
    ClearTask();
    // Every room is cleared of this clerk, not just the one at breakXi_, breakYi_, so it can't
    // stay listed in a room it no longer uses.
    for (const Ref<BreakRoom>& room : map_().breakRoom_) {
        room->RemoveClerkInBreak(cl_data_id);
        room->UpdateMapChange();
    }
    const std::vector<Building*> rooms = map_().GetBreakRoomList();
    // Without a break room the clerk is left where it is, still visible and with no tasks.
    if (rooms.empty()) return;
    MoveToBreakRoom({rooms.front()->xi_, rooms.front()->yi_});
    flag_.Set(FLAG_IN_CONVENIENCE);
    flag_cl_.Set(FLAG_CL_IN_BREAK, FLAG_CL_SHIFT_IN_BREAK);
    SetInvisible(true);
}

// --- Leaving ---------------------------------------------------------------------------------------------

void Clerk::DissmissClerk() {
    if (!cl_data_) return;
    cl_data_->DismissClerk();
    flag_cl_.Clear(FLAG_CL_SHIFT_TO_BREAK);
    InitChangeClerkTask();
    ClearTask();
    ReleaseWork();

    bool walksAway = !isInvisible() && !flag_cl_.Has(FLAG_CL_IN_BREAK);
    // In the store SetMoveRoute also queues the walk, so it must come after ClearTask; false means
    // that there is no way out. Outside, only a clerk whose shift is on walks off.
    if (walksAway) walksAway = IsInStore() ? SetMoveRoute(ROUTE_MODE_RETURN) : IsInShift();
    if (!walksAway) {
        // Task_EndDismiss clears this flag at the end of a walk. Here there is no walk, so it has
        // to be done at once.
        cl_data_->SetFlag2(ClerkData::FLAG2_IS_DISMISSING, false);
        Dispose();
    } else if (!IsInStore()) {
        task_->AddReturn();
    }
    StoreFigures::UpdateClerkTotalWill();
}

bool Clerk::Task_MoveEntranceOut(Task& /*task*/) {
    flag_.Clear(FLAG_IN_CONVENIENCE);
    ReturnExit(true);
    return true;
}

void Clerk::GiveUp() {
    // One who rests, or hides until its shift, has nothing more to do with its target.
    if (isInvisible() || (flag_cl_.Has(FLAG_CL_IN_BREAK) && !task_->Empty())) return;
    ClearTask();
    ReleaseWork();
    // FLAG_MOVE_RETURN is left alone because the next test needs it to tell one going home from
    // one coming in. StartShiftOutside sets FLAG_MOVE_TO_ENTRANCE again if it finds an entrance.
    flag_move_.Clear(FLAG_MOVE_TO_BREAK, FLAG_MOVE_TO_ENTRANCE);
    if (!cl_data_->IsInContract() || (flag_move_.Has(FLAG_MOVE_RETURN) && !IsInStore()))
        WalkOut();
    else if (!IsInStore())
        StartShiftOutside();
    else if (!flag_cl_.Has(FLAG_CL_IN_BREAK))
        InitChangeClerkTask();
}

/// Also the register that it is only on its way to.
void Clerk::ReleaseWork() {
    // Searches all buildings instead of trusting inChargedBuildingUid_, which need not cover a
    // register that is merely reserved. Buildings of the rival's are left alone even when the
    // number matches.
    for (Building* building : map_().Buildings()) {
        if (building->inChargeClerkId_ == cl_data_id && !building->GetMapChip()->isRival())
            building->inChargeClerkId_ = -1;
    }
    ChangeClerkTask(cl_task_);
}

void Clerk::Vanish() {
    if (cl_data_->IsInContract()) return task_->AddInvisible();
    // The order matters: the dismissing flag on the record is cleared before the clerk is removed.
    task_->AddEndDismiss();
    task_->AddRemove();
}

bool Clerk::Task_EndDismiss(Task& /*task*/) {
    Checked(cl_data_).flag2_ &= ~ClerkData::FLAG2_IS_DISMISSING;
    return EndSteps();
}

bool Clerk::Ch_canChangeTask() const {
    // Tasks numbered up to and including TASK_BREAK can't be swapped for another, so the order of
    // the task ids carries meaning.
    return cl_data_ && cl_task_ > ClerkTaskData::TASK_BREAK;
}

bool Clerk::IsBusyWith(const Building& building) const noexcept {
    return Human::IsBusyWith(building) ||
           (inChargedBuildingUid_ != -1 && inChargedBuildingUid_ == building.uId_);
}

bool Clerk::IsPostedAt(const Building& cashRegister) const noexcept {
    return inChargedBuildingUid_ == cashRegister.uId_;
}

// --- Drawing ---------------------------------------------------------------------------------------------

Human::Looks Clerk::GetLooks() const {
    return {.type = AppDraw::CLERK, .charaId = cl_data_id, .uniform = AppDraw::UniformOf(mapId_)};
}

int Clerk::GetMotionSebId() const {
    return flag_.Has(FLAG_MOVE_DISTANCE) ? Data::motionData[MotionData::WALK].baseSeb_ + dir_
                                         : Human::GetMotionSebId();
}

/// The better it is at its work, the faster.
int Clerk::GetMotionMaxFrame() const {
    if (motionId_ != MotionData::SCAN && motionId_ != MotionData::STOCK) return Human::GetMotionMaxFrame();
    const std::vector<int>& length = Data::motionData[motionId_].animFrame_;
    // The second length applies at a develop value of 0 and the first at 999, so the first entry
    // is the short one. Other motions keep the common length.
    return Util::RateConvert(cl_data_->GetDevelop(), 0, 999, port::At(length, 1), port::At(length, 0), true);
}

void Clerk::DrawMarks(Graphics& g, float depth) const {
    DrawStaminaGuage(g, depth);
    DrawAura(g, depth);
}

void Clerk::DrawStaminaGuage(Graphics& g, float depth) const {
    if (flag_cl_.Has(FLAG_CL_IN_BREAK) || !IsInStore()) return;
    const Point feet(Position);
    g.SetDepth(depth + DEPTH_OFFSET_STAMINA_GAUGE);
    AppDraw::DrawGauge(g, Res::GetImage(Res::RESGAUGE_IMG::GAUGE_STAMINA), feet.X, feet.Y + 1,
                       current_stamina_, cl_data_->GetMaxStamina());
}

void Clerk::DrawAura(Graphics& g, float depth) const {
    if (!HasAura() || auraType_ == AURA_TYPE::NONE) return;
    Seb& sheet = *Res::GetSeb(Res::RESEFFECT_SEB::AURA);
    g.SetDepth(depth - 0.1f);
    // Each picture lasts 4 counts: with 8 pictures, effectFrame_ 35 gives 35 / 4 = 8, and 8 % 8 =
    // 0. The lower bound of 1 avoids a division by zero on an empty sheet. The aura types start at
    // BLUE = 1, so BLUE is passed as 0 and RAINBOW as 3; NONE would give -1 and is turned away
    // above.
    sheet.Draw(g, Position.X, Position.Y, effectFrame_ / 4 % std::max(sheet.GetMaxFrame(), 1),
               static_cast<int>(auraType_) - 1);
}

}  // namespace game
