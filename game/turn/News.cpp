/*
 * Starts what comes up by itself at the end of a step: lessons, customer news, the area's goal and
 * events. Tell takes them in a fixed order and checks before each one that the store is still in
 * front and no script is due, so once something opens, the others wait for a later step.
 */
#include "game/turn/News.h"

#include "game/data/AreaData.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Screens.h"
#include "game/state/S.h"
#include "game/store/Shorthand.h"
#include "game/store/people/CustomerNews.h"
#include "game/turn/TutorialManager.h"

namespace game {
namespace {

/// The store is shown and its clock runs.
bool IsStoreOpen() {
    MainScreen* main = MainScreen::Current();
    // Without a main screen the store counts as open, so the two steps that run events check for
    // the screen themselves.
    return !main || (AppData::IsTopForm(&main->Form()) && main->IsState(MainScreen::STATE_MAIN));
}

void BeginLesson() {
    TutorialManager::GetInstance().Ch_Tutorial();
}

void JudgeArea() {
    Player().CurrentArea().Ch_Goal(S::CurrentMapId);
}

void RunEvents() {
    if (MainScreen::Current()) screens::Push(ScriptEvent::ExecEvent(true));
}

void RunRequestedEvents() {
    if (MainScreen::Current() && MainScreen::TakeEventCheck()) screens::Push(ScriptEvent::ExecEvent());
}

/// A lesson comes right after the talk that leads to it.
constexpr void (*kNews[])() = {
    BeginLesson, CustomerNews::Tell, JudgeArea, RunEvents, RunRequestedEvents,
};

}  // namespace

void News::Tell() {
    for (const auto tell : kNews) {
        if (!IsStoreOpen() || ScriptEvent::IsNextDue()) return;
        tell();
    }
}

}  // namespace game
