// The clerks' shifts, levels and salaries.
#include "game/store/people/HumanManager.h"

#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/Screens.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/StoreFigures.h"
#include "game/store/map/GameMap.h"
#include "game/store/people/BreakRoom.h"

namespace game {

bool HumanManager::HireClerk(int mapId, ClerkData& clerk) {
    const int fee = clerk.GetContract();
    if (!AppData::CheckMoney(fee)) return false;
    PlayerData::GetInstance().Invest(fee, PlayerData::REPORTTYPE_CLERK_HIRE);
    clerk.SetFlag2(ClerkData::FLAG2_INCONTRACT);
    if (!GetClerk(clerk.id_)) CreateClerk(mapId, clerk, -1);
    clerk.HiredEvent(mapId);
    return true;
}

// --- Shifts ----------------------------------------------------------------------------------------------

void HumanManager::UpdateClerkStartShift(int mapId, int shift) {
    if (shift == -1) shift = CElapsedTime::GetShift() + 1;
    for (const Ref<Clerk>& clerk : GetClerkList(mapId)) {
        if (clerk->shift_ != shift % CElapsedTime::SHIFT::MAX) continue;
        if (clerk->IsInStore())
            StartShiftInside(*clerk);
        else
            StartShiftOutside(*clerk);
    }
}

void HumanManager::StartShiftInside(Clerk& clerk) {
    ClockIn(clerk, clerk.shift_);
    clerk.flag_cl_.Clear(Clerk::FLAG_CL_SHIFT_TO_BREAK);
    // One who is at work already goes on with it.
    if (!clerk.flag_cl_.Has(Clerk::FLAG_CL_IN_BREAK) && !clerk.isInvisible()) return;

    // Its room may have been moved while it waited there.
    const GameMap& map = clerk.map_();
    if (const auto rooms = map.GetBreakRoomList();
        !rooms.empty() && !map.GetBreakRoom(clerk.breakXi_, clerk.breakYi_)) {
        clerk.breakXi_ = rooms.front()->xi_;
        clerk.breakYi_ = rooms.front()->yi_;
    }
    if (map.GetBreakRoom(clerk.breakXi_, clerk.breakYi_))
        clerk.PlaceAt(map.GetCellCenter(clerk.breakXi_, clerk.breakYi_));
    clerk.ClearTask();
    clerk.flag_move_.Set(Human::FLAG_MOVE_TO_BREAK);
    clerk.task_->AddMoveBreakOut(clerk.breakXi_, clerk.breakYi_);
    clerk.SetInvisible(false);
}

void HumanManager::UpdateClerkShiftEnd() {
    for (const Ref<Clerk>& clerk : GetClerkList(-1)) {
        if (!clerk->IsInShift()) EndClekShift(*clerk);
    }
}

void HumanManager::EndClekShift(Clerk& h) {
    if (!h.IsInStore()) {
        // One that is hidden is at home already, and one on its way there needs no telling.
        if (h.isInvisible() || h.flag_move_.Has(Human::FLAG_MOVE_RETURN)) return;
        h.ClearTask();
        h.ReturnExit(true);
    } else if (!h.flag_cl_.Has(Clerk::FLAG_CL_IN_BREAK)) {
        h.flag_cl_.Set(Clerk::FLAG_CL_SHIFT_TO_BREAK);
    } else {
        h.flag_cl_.Set(Clerk::FLAG_CL_SHIFT_IN_BREAK);
        h.flag_cl_.Clear(Clerk::FLAG_CL_SHIFT_TO_BREAK);
        h.InitChangeClerkTask();
        h.ClearTask();
        if (BreakRoom* room = h.map_().GetBreakRoom(h.breakXi_, h.breakYi_))
            room->RemoveClerkInBreak(h.cl_data_id);
        Trace(u"Already in break room, just stay");
        if (Checked(h.cl_data_).IsInContract())
            h.task_->AddInvisible();
        else
            h.Dispose();
    }
}

// --- Hiring and dismissal --------------------------------------------------------------------------------

std::vector<ClerkData*> HumanManager::GetHirabelClerk() const {
    const PlayerData& player = PlayerData::GetInstance();
    const std::vector<ClerkData*> clerks = RecordsOf(Data::clerkData, [&](const ClerkData& clerk) {
        return player.clerk_find[clerk.id_] && !clerk.IsInContract() && clerk.appear_lv_ <= S::Rank &&
               (clerk.hire_task_ == -1 || clerk.hire_task_ == player.hire_task_) &&
               (clerk.company_ == -1 || clerk.company_ == player.hire_company_);
    });
    Trace(u"Hirable clerk List count ", clerks.size());
    return clerks;
}

void HumanManager::DissmissClerk(Clerk& clerk) {
    if (!clerk.cl_data_) return;
    clerk.cl_data_->DismissClerk();
    clerk.flag_cl_.Clear(Clerk::FLAG_CL_SHIFT_TO_BREAK);
    clerk.InitChangeClerkTask();
    clerk.ClearTask();
    clerk.ReleaseWork();

    bool walksAway = !clerk.isInvisible() && !clerk.flag_cl_.Has(Clerk::FLAG_CL_IN_BREAK);
    if (walksAway) walksAway = clerk.IsInStore() ? SetMoveRoute(clerk, ROUTE_MODE_RETURN) : clerk.IsInShift();
    if (!walksAway) {
        clerk.cl_data_->SetFlag2(ClerkData::FLAG2_IS_DISMISSING, false);
        clerk.Dispose();
    } else if (!clerk.IsInStore()) {
        clerk.task_->AddReturn();
    }
    StoreFigures::UpdateClerkTotalWill();
}

// --- Levels ----------------------------------------------------------------------------------------------

void HumanManager::UpdateClerkLv(bool showLevelUpForm) {
    for (const Ref<Clerk>& clerk : GetClerkList(-1)) {
        ClerkData& record = *clerk->cl_data_;
        while (record.Ch_levelUp())
            record.LevelUp(false, clerk->HasAura());
        Trace(u"[UpdateClerkLv] Clerk  Id ", record.id_, u" hase raise ", record.routineAddlv_, u" level ");
    }
    if (showLevelUpForm) screens::Open(screens::LevelUp{});
}

void HumanManager::InitClerkLvUp() {
    for (ClerkData& clerk : Data::clerkData)
        clerk.routineAddlv_ = clerk.routineAddExp_ = 0;
}

void HumanManager::UpdateMonth() {
    PlayerData& player = PlayerData::GetInstance();
    for (CustomerData& customer : Data::customerData) {
        if (customer.Check2(CustomerData::FLAG2_MONTHLY_DROP_PRESENT))
            Trace(u"Customer ID ", customer.id_, u" : SET MONTHLY DROP PRESENT FLAG OFF ");
        customer.SetFlag2(CustomerData::FLAG2_MONTHLY_DROP_PRESENT | CustomerData::FLAG2_MONTHLY_APPEARED,
                          false);
    }
    for (const Ref<Clerk>& clerk : GetClerkList(S::CurrentMapId)) {
        if (clerk->workMonth_ < Define::CLERK_REDUCE_TASK_DELAY_REQUIRE_MONTH ||
            clerk->flag_cl_.Has(Clerk::FLAG_CL_REDUCE_TASK_DELAY))
            continue;
        clerk->flag_cl_.Set(Clerk::FLAG_CL_REDUCE_TASK_DELAY);
        Trace(u" Clerk id : ", clerk->cl_data_id, u" reduce task delay flag ON");
    }
    Tick(player.clerk_lvup_month_count_);
    if (player.clerk_lvup_month_count_ >= Define::CLERK_ROUTINE_CHECK_LEVELUP_MONTH) {
        UpdateClerkLv(true);
        player.clerk_lvup_month_count_ = 0;
    }
    player.flg_game.Clear(PlayerData::GAME_MONTHLY_CLERK_SALARY_PAID);
}

void HumanManager::UpdateYear() {
    for (CustomerData& customer : Data::customerData)
        customer.monthly_buy_ = customer.monthly_enterStore_ = {};
}

// --- Salaries --------------------------------------------------------------------------------------------

int HumanManager::GetClerkMonthlySalary() const {
    const PlayerData& player = PlayerData::GetInstance();
    int bill = 0;
    if (player.flg_game.Has(PlayerData::GAME_MONTHLY_CLERK_SALARY_PAID)) {
        bill = SaturatedInt(player.GetMonthlyReportInfo(PlayerData::REPORTTYPE_CLERK,
                                                        PlayerData::REPORT_MINUS, S::Month, S::CurrentMapId));
    } else {
        for (const Ref<Clerk>& clerk : GetClerkList(S::CurrentMapId)) {
            if (!clerk->flag_cl_.Has(Clerk::FLAG_CL_WORK_THIS_MONTH)) continue;
            const bool atNight = clerk->flag_cl_.Has(Clerk::FLAG_CL_WORK_ON_NIGHT_SHIFT);
            const int salary = clerk->cl_data_->GetSalary() + (atNight ? Define::CLERK_NIGHT_SHIFT_BONUS : 0);
            Trace(u"Monthly salary payment ID ", clerk->cl_data_id, u" salary ", salary);
            Accumulate(bill, salary);
        }
    }
    Trace(u"Total salary payment ", bill);
    return bill;
}

void HumanManager::ClerkSalaryPayment() {
    PlayerData& player = PlayerData::GetInstance();
    const int bill = GetClerkMonthlySalary();
    player.flg_game.Set(PlayerData::GAME_MONTHLY_CLERK_SALARY_PAID);
    AppData::SubMoney(bill);
    player.AddReportMonthMinus(S::CurrentMapId, bill, PlayerData::REPORTTYPE_CLERK, true);
    Trace(u"　This month total salary payment ", bill);
    for (const Ref<Clerk>& clerk : GetClerkList(S::CurrentMapId)) {
        if (clerk->flag_cl_.Has(Clerk::FLAG_CL_WORK_THIS_MONTH)) Accumulate(clerk->workMonth_, 1);
        clerk->flag_cl_.Clear(Clerk::FLAG_CL_WORK_THIS_MONTH, Clerk::FLAG_CL_WORK_ON_NIGHT_SHIFT);
    }
}

}  // namespace game
