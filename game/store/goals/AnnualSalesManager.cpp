/*
 * Checks every hour whether the current map's sales for the year have reached the present target.
 * A target that is reached is marked as completed and the next one chosen, then its screen is
 * opened and its script run. The present target's id lives in PlayerData, where -1 means there is
 * none.
 */
#include "game/store/goals/AnnualSalesManager.h"

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/shell/Screens.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/Shorthand.h"

namespace game {

AnnualSalesManager& AnnualSalesManager::GetInstance() {
    static AnnualSalesManager instance;
    return instance;
}

void AnnualSalesManager::NewGame() {
    for (const AnnualSalesData& target : Data::annualSalesData) {
        // If several targets carry the flag, the last one wins.
        if (target.Check(AnnualSalesData::FLAG_INIT)) Player().current_annualSalesId_ = target.id_;
    }
}

void AnnualSalesManager::UpdateHour() {
    Ch_CompleteSales();
    Player().flg_initAnnualSales = false;
}

void AnnualSalesManager::UpdateYear() {
    Player().flg_initAnnualSales = false;
}

void AnnualSalesManager::Ch_CompleteSales() {
    const int id = Player().current_annualSalesId_;
    if (id == -1 || Player().GetAnnualSales(S::CurrentMapId, -1) < Data::annualSalesData[id].requireSales_)
        return;
    Trace(u"[AnnualSalesManager] ID ", id, u"is completed, execute script");
    Data::annualSalesData[id].CompleteEvent();
    // Chosen before the script runs, so its terms are checked without the script's effects. The
    // local id still names the completed target for the screen and the script.
    SetNextAnnualSalesId();
    screens::Open(screens::AnnualSales{id});
    ExecuteScript(id);
}

// Takes the first open target in the data's order whose terms hold.
void AnnualSalesManager::SetNextAnnualSalesId() {
    const auto next = std::ranges::find_if(Data::annualSalesData, [](const AnnualSalesData& target) {
        return !target.isCompleted_ && ScriptEvent::CheckTerm(target.termsScript_);
    });
    Player().current_annualSalesId_ = next == Data::annualSalesData.end() ? -1 : next->id_;
    Trace(u"[AnnualSalesManager] Next Id = ", Player().current_annualSalesId_);
}

void AnnualSalesManager::ExecuteScript(int id) {
    ScriptEvent::ExecuteScript(Data::annualSalesData[id].execScript_);
}

}  // namespace game
