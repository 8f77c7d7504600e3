// What a clerk does each step beside its work, and how it comes and goes.
#include "game/store/people/ClerkPart.h"

#include "base/graphics/Graphics.h"
#include "base/resources/Seb.h"
#include "game/data/Data.h"
#include "game/resid/Res.h"
#include "game/shell/Util.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/store/AppDraw.h"
#include "game/store/map/GameMap.h"
#include "game/store/people/HumanManager.h"
#include "resid/effect.h"
#include "resid/gauge.h"

namespace game {

// The table is built once and maps a task's Id to a member handler; an Id that isn't in it goes on
// to HumanBase::RunTask. A handler returns false while its work is still going on, as Task_Break
// does until the rest is over, and true when it is done. A new clerk task needs its line here, or
// the clerk's handler isn't reached.
bool ClerkPart::RunTask(Task& task) {
    using T = HumanTask;
    static constexpr TaskHandlers<ClerkPart> kHandlers{
        {T::ID_MOVE_ENTRANCE_IN, &ClerkPart::Task_MoveEntranceIn},
        {T::ID_MOVE_ENTRANCE_OUT, &ClerkPart::Task_MoveEntranceOut},
        {T::ID_CASHIER, &ClerkPart::Task_Cashier},
        {T::ID_STOCK, &ClerkPart::Task_Stock},
        {T::ID_CLEAN, &ClerkPart::Task_Clean},
        {T::ID_MOVE_IN_REGISTER, &ClerkPart::Task_MoveInRegister},
        {T::ID_BREAK, &ClerkPart::Task_Break},
        {T::ID_MOVE_BREAK_IN, &ClerkPart::Task_MoveBreakIn},
        {T::ID_MOVE_BREAK_OUT, &ClerkPart::Task_MoveBreakOut},
        {T::ID_SLACK_OFF, &ClerkPart::Task_SlackOff},
        {T::ID_SERVICE, &ClerkPart::Task_Service},
        {T::ID_MOVE_IMPOSSIBLE_CLERK, &ClerkPart::Task_MoveImpossibleClerk},
        {T::ID_HATAKI, &ClerkPart::Task_Hataki},
        {T::ID_CHECk, &ClerkPart::Task_Check},
        {T::ID_ORGANIZE, &ClerkPart::Task_Organize},
        {T::ID_SHELFSEE, &ClerkPart::Task_ShelfSee},
        {T::ID_END_DISMISS, &ClerkPart::Task_EndDismiss},
    };
    const auto handler = kHandlers[task.Id];
    return handler ? (this->*handler)(task) : HumanBase::RunTask(task);
}

void ClerkPart::UpdateMoveSpeed() {
    // The speed grows with the clerk's develop value: 0 gives 1.5 and 999 gives 12.
    v_.x = Util::RateConvert(static_cast<float>(cl_data_->GetDevelop()), 0.f, 999.f, 1.5f, 12.f, true);
}

bool ClerkPart::IsInShift() const {
    return shift_ == CElapsedTime::GetShift(-1);
}

// --- Auras -----------------------------------------------------------------------------------------------

void ClerkPart::UpdateAura() {
    // The aura needs both the record's consent and a running shift. Testing HasAura as well makes
    // the two calls below act on a change alone; otherwise each call would set the duration back
    // to 3240 and show the balloon again.
    const bool inspired = cl_data_->CanAura() && IsInShift();
    if (inspired && !HasAura()) AuraStart(AURA_TYPE::RAINBOW);
    if (!inspired && HasAura()) AuraStop();
}

void ClerkPart::AuraStart(AURA_TYPE type) {
    flag_effect_.Set(FLAG_EFFECT_AURA);
    auraType_ = type;
    auraDuration_ = 3240;
    auragauge_ = 0;
    // The record is told that the aura is on, and AuraStop tells it the opposite. The two calls
    // belong together.
    Checked(cl_data_).SetParamData(true);
    SetFukidashi2(FukidashiData::AURA_0);
}

void ClerkPart::AuraStop() {
    flag_effect_.Clear(FLAG_EFFECT_AURA);
    auraType_ = AURA_TYPE::NONE;
    auraDuration_ = auragauge_ = 0;
    Tick(auraActivatedNum_);
    Checked(cl_data_).SetParamData(false);
}

// --- Coming and going ------------------------------------------------------------------------------------

bool ClerkPart::Task_MoveEntranceIn(Task& /*task*/) {
    flag_move_.Clear(FLAG_MOVE_TO_ENTRANCE);
    HumanManager::GetInstance().Clerk_comeConvenience(AsHuman());
    return true;
}

bool ClerkPart::Task_MoveEntranceOut(Task& /*task*/) {
    flag_.Clear(FLAG_IN_CONVENIENCE);
    ReturnExit(true);
    return true;
}

// Drops what the clerk is doing and gives it something that fits where it stands. Without a
// contract, or on its way back and already outside, it walks out. Otherwise it starts its shift
// anew when outside, or takes the next work of its rotation when in the store. One that is still
// marked as in break gets no new work here.
void ClerkPart::GiveUp() {
    const Location at = GetLocation();
    // One who rests, or hides until its shift, has nothing more to do with its target.
    if (isInvisible() || (flag_cl_.Has(FLAG_CL_IN_BREAK) && !task_->Empty())) return;
    ClearTask();
    ReleaseWork();
    // FLAG_MOVE_RETURN is left alone, because the next test still reads it. A leftover
    // FLAG_MOVE_TO_BREAK would keep the clerk from serving a queue or going to rest.
    flag_move_.Clear(FLAG_MOVE_TO_BREAK, FLAG_MOVE_TO_ENTRANCE);
    if (!cl_data_->IsInContract() || (flag_move_.Has(FLAG_MOVE_RETURN) && !IsInStore()))
        WalkOut(at.Xi, at.Yi);
    else if (!IsInStore())
        HumanManager::GetInstance().StartShiftOutside(AsHuman());
    else if (!flag_cl_.Has(FLAG_CL_IN_BREAK))
        InitChangeClerkTask();
}

/// Also the register that it is only on its way to.
void ClerkPart::ReleaseWork() {
    // DispatchClerkTask enters the clerk at a register before it walks there, but
    // inChargedBuildingUid_ is set on arrival. ChangeClerkTask frees by that uid, so a claim made
    // on the way can be found only by going through the buildings.
    for (Building* building : map_().Buildings()) {
        if (building->inChargeClerkId_ == cl_data_id && !building->GetMapChip()->isRival())
            building->inChargeClerkId_ = -1;
    }
    // The work stays the same; the call is made for what it resets: the held building, the
    // counters and the cleaning mark on the chip.
    ChangeClerkTask(cl_task_);
}

void ClerkPart::GoHome() {
    // A clerk under contract is just hidden and can come back. One without it first runs
    // Task_EndDismiss, which takes the dismissing mark off the record, and is then removed.
    if (cl_data_->IsInContract()) return task_->AddInvisible();
    task_->AddEndDismiss();
    task_->AddRemove();
}

bool ClerkPart::Task_EndDismiss(Task& /*task*/) {
    Checked(cl_data_).flag2_ &= ~ClerkData::FLAG2_IS_DISMISSING;
    return EndSteps();
}

// --- Drawing ---------------------------------------------------------------------------------------------

void ClerkPart::DrawStaminaGuage(Graphics& g, float depth) const {
    if (flag_cl_.Has(FLAG_CL_IN_BREAK) || !IsInStore()) return;
    const Point feet(Position);
    g.SetDepth(depth + DEPTH_OFFSET_STAMINA_GAUGE);
    AppDraw::DrawGauge(g, Res::GetImage(Res::RESGAUGE_IMG::GAUGE_STAMINA), feet.X, feet.Y + 1,
                       current_stamina_, cl_data_->GetMaxStamina());
}

void ClerkPart::DrawAura(Graphics& g, float depth) const {
    if (!HasAura() || auraType_ == AURA_TYPE::NONE) return;
    Seb& sheet = *Res::GetSeb(Res::RESEFFECT_SEB::AURA);
    g.SetDepth(depth - 0.1f);
    // Each picture stays for 4 frames: with 5 pictures, frame 22 gives 22 / 4 = 5 and 5 % 5 = 0,
    // the first one again. The max keeps an empty sheet from causing a division by zero.
    sheet.Draw(g, Position.X, Position.Y, effectFrame_ / 4 % std::max(sheet.GetMaxFrame(), 1),
               static_cast<int>(auraType_) - 1);
}

}  // namespace game
