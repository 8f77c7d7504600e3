#include "game/turn/News.h"

#include "game/data/AreaData.h"
#include "game/events/Lull.h"
#include "game/events/ScriptEvent.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Screens.h"
#include "game/state/S.h"
#include "game/store/Shorthand.h"
#include "game/store/StoreRank.h"
#include "game/store/business/AllianceManager.h"
#include "game/store/goals/AnnualSalesManager.h"
#include "game/store/people/CustomerNews.h"
#include "game/turn/PlayerTime.h"
#include "game/turn/TutorialManager.h"

namespace game {
namespace {

constexpr int kOften = 30;

template <class Manager, void (Manager::*Tell)()>
constexpr void (*kOf)() = [] { (Manager::GetInstance().*Tell)(); };

void RunEvents() {
    if (!MainScreen::Current() || screens::Push(ScriptEvent::ExecEvent(true))) return;
    if (MainScreen::TakeEventCheck()) screens::Push(ScriptEvent::ExecEvent());
}

void JudgeArea() {
    Player().CurrentArea().Ch_Goal(S::CurrentMapId);
}

/// The most pressing first.
constexpr struct {
    void (*tell)();
    int every = 1;  // steps
} kNews[] = {
    {RunEvents},
    {kOf<TutorialManager, &TutorialManager::Ch_Tutorial>},
    {StoreRank::ShowRankUp},
    {PlayerTime::RewardCarriedOverRegulars},
    {JudgeArea, kOften},
    {kOf<AnnualSalesManager, &AnnualSalesManager::UpdateHour>, kOften},
    {kOf<AllianceManager, &AllianceManager::FindPartner>},
    {CustomerNews::Update, kOften},
};

}  // namespace

void News::Tell() {
    ScriptEvent::UpdateDelayEvents();
    if (ScriptEvent::IsInTheMiddle()) return;
    if (Lull::IsSequel()) TutorialManager::GetInstance().Ch_Tutorial();  // what was said leads to it
    for (const auto& [tell, every] : kNews) {
        if (!Lull::IsNow()) return;
        if (S::ElapsedTime() % every == 0) tell();
    }
}

}  // namespace game
