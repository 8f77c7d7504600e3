// The clerks' hiring, shifts, levels and salaries.
#include "game/store/people/HumanManager.h"

#include "base/text/Language.h"
#include "game/data/Data.h"
#include "game/player/AppData.h"
#include "game/player/PlayerData.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Screens.h"
#include "game/state/CElapsedTime.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/state/Sums.h"
#include "game/store/StoreFigures.h"
#include "game/store/people/Clerk.h"

namespace game {

// --- Hiring ----------------------------------------------------------------------------------------------

std::vector<ClerkData*> HumanManager::GetHirabelClerk() const {
    const PlayerData& player = PlayerData::GetInstance();
    const std::vector<ClerkData*> clerks = RecordsOf(Data::clerkData, [&](const ClerkData& clerk) {
        // A hire_task_ or company_ of -1 sets no condition. Any other value must match the hiring
        // campaign or company that the player has now.
        return player.clerk_find[clerk.id_] && !clerk.IsInContract() && clerk.appear_lv_ <= S::Rank &&
               (clerk.hire_task_ == -1 || clerk.hire_task_ == player.hire_task_) &&
               (clerk.company_ == -1 || clerk.company_ == player.hire_company_);
    });
    Trace(u"Hirable clerk List count ", clerks.size());
    return clerks;
}

// Returns false before anything has changed when the fee can't be paid. Otherwise the fee is
// booked, the contract is marked on the record, and the clerk is put on the map if he isn't there.
bool HumanManager::HireClerk(int mapId, ClerkData& clerk) {
    const int fee = clerk.GetContract();
    if (!AppData::CheckMoney(fee)) return false;
    PlayerData::GetInstance().Invest(fee, PlayerData::REPORTTYPE_CLERK_HIRE);
    clerk.SetFlag2(ClerkData::FLAG2_INCONTRACT);
    // A dismissed clerk exists until he has walked out, so creating him again would put him there
    // twice. The contract flag set above is enough to keep him.
    if (!GetClerk(clerk.id_))
        CreateClerk(mapId, clerk, -1);
    else
        StoreFigures::UpdateClerkTotalWill();  // he was on the way out
    if (MainScreen* screen = MainScreen::Current())
        screen->DeleteInfoBar(PopupData::NEW_CLERK, Language::LT(clerk.nickName_));  // no applicant any more
    clerk.HiredEvent(mapId);
    return true;
}

// --- Shifts ----------------------------------------------------------------------------------------------

void HumanManager::UpdateClerkStartShift(int mapId, int shift) {
    // A shift of -1 stands for the one after the current. After the last shift of the day the sum
    // equals MAX, and the remainder below turns it into 0.
    if (shift == -1) shift = CElapsedTime::GetShift() + 1;
    for (const Ref<Clerk>& clerk : GetClerkList(mapId)) {
        if (clerk->shift_ == shift % CElapsedTime::SHIFT::MAX) clerk->StartShift();
    }
}

void HumanManager::UpdateClerkShiftEnd() {
    for (const Ref<Clerk>& clerk : GetClerkList(-1)) {
        if (!clerk->IsInShift()) clerk->EndClekShift();
    }
}

// --- Levels ----------------------------------------------------------------------------------------------

void HumanManager::UpdateClerkLv(bool showLevelUpForm) {
    for (const Ref<Clerk>& clerk : GetClerkList(-1)) {
        ClerkData& record = *clerk->cl_data_;
        // One gain of experience can be enough for several levels, so this repeats until the
        // record has no further level due. It relies on LevelUp bringing the record nearer to that
        // point each time.
        while (record.Ch_levelUp())
            record.LevelUp(false, clerk->HasAura());
        Trace(u"[UpdateClerkLv] Clerk  Id ", record.id_, u" hase raise ", record.routineAddlv_, u" level ");
    }
    // The form depends on the argument alone and opens even if nobody has risen.
    if (showLevelUpForm) screens::Open(screens::LevelUp{});
}

// Sets the counts of levels and experience gained back to zero for every record, hired or not.
// UpdateClerkLv and AddExp add to them from there.
void HumanManager::InitClerkLvUp() {
    for (ClerkData& clerk : Data::clerkData)
        clerk.routineAddlv_ = clerk.routineAddExp_ = 0;
}

// --- Salaries --------------------------------------------------------------------------------------------

int HumanManager::GetClerkMonthlySalary() const {
    const PlayerData& player = PlayerData::GetInstance();
    int bill = 0;
    // After the payment the working flags are cleared and a new sum would come to nothing, so the
    // amount is then read from the month's report.
    if (player.flg_game.Has(PlayerData::GAME_MONTHLY_CLERK_SALARY_PAID)) {
        bill = SaturatedInt(player.GetMonthlyReportInfo(PlayerData::REPORTTYPE_CLERK,
                                                        PlayerData::REPORT_MINUS, S::Month, S::CurrentMapId));
    } else {
        for (const Ref<Clerk>& clerk : GetClerkList(S::CurrentMapId)) {
            // A clerk who hasn't worked this month costs nothing.
            if (!clerk->flag_cl_.Has(Clerk::FLAG_CL_WORK_THIS_MONTH)) continue;
            const bool atNight = clerk->flag_cl_.Has(Clerk::FLAG_CL_WORK_ON_NIGHT_SHIFT);
            // The bonus hangs on a flag and not on a count, so it is added once a month however
            // many nights were worked.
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
    // The bill has to be taken before the paid flag is set. With the flag set,
    // GetClerkMonthlySalary would look in the report, where this payment is entered only further
    // down.
    const int bill = GetClerkMonthlySalary();
    player.flg_game.Set(PlayerData::GAME_MONTHLY_CLERK_SALARY_PAID);
    AppData::SubMoney(bill);
    player.AddReportMonthMinus(S::CurrentMapId, bill, PlayerData::REPORTTYPE_CLERK, true);
    Trace(u"　This month total salary payment ", bill);
    // The flags may go only now that the bill has been summed from them. Clearing them lets the
    // next month start with nobody having worked, and workMonth_ keeps the number of months that
    // were.
    for (const Ref<Clerk>& clerk : GetClerkList(S::CurrentMapId)) {
        if (clerk->flag_cl_.Has(Clerk::FLAG_CL_WORK_THIS_MONTH)) Accumulate(clerk->workMonth_, 1);
        clerk->flag_cl_.Clear(Clerk::FLAG_CL_WORK_THIS_MONTH, Clerk::FLAG_CL_WORK_ON_NIGHT_SHIFT);
    }
}

}  // namespace game
