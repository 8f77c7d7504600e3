/*
 * Leads the player through the steps of the tutorial table, one at a time. Ch_Tutorial looks for a
 * step whose start terms hold, StartTutorial puts the main screen into its tutorial state, and
 * Update watches the running step until EndTutorial completes it or its start terms fail. The
 * step's own state, the main screen's tutorialId_ (-1 for none) and the player's GAME_TUTORIAL
 * flag describe the same thing and have to change together.
 */
#include "game/events/TutorialManager.h"

#include "base/app/forms/FormManagerBase.h"
#include "base/port/Log.h"
#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/events/Shorthand.h"
#include "game/save/S.h"
#include "game/shell/GameView.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Screens.h"

#include <set>

namespace game {
namespace {

/// The store to show for the training of a clerk: another than the present one if there is one with a clerk
/// who has points to spend. None when nobody has.
std::optional<int> FindTrainingStore() {
    std::set<int> stores;
    for (const Ref<Human>& clerk : People().GetClerkList(-1)) {
        if (clerk->cl_data_->bonusPoint_ > 0) stores.insert(clerk->mapId_);
    }
    // Has to be asked before the present store is erased, or points in that store alone would look
    // like none at all.
    if (stores.empty()) return std::nullopt;
    stores.erase(S::CurrentMapId);
    // The set is ordered, so the lowest map id wins. With points in stores 0, 2 and 3 and the
    // player in 0, this gives 2; with points only in 0, it gives 0.
    return stores.empty() ? S::CurrentMapId() : *stores.begin();
}

void CloseFormsAbove(const TfFormBase& main) {
    FormManagerBase& forms = Checked(FormManagerBase::GetInstance());
    // Pops from the top down, so the remaining indices stay valid. The form at index 0 is never
    // popped, even if the main form isn't found.
    for (int i = forms.GetFormsNum() - 1; i > 0 && forms.GetForm(i).Get() != &main; i--)
        forms.Pop(forms.GetForm(i));
}

void LeaveTutorial(bool backToGameForm) {
    // Cleared before the screen is looked up, so that the flag goes off even when there is no main
    // screen.
    Player().flg_game &= ~PlayerData::GAME_TUTORIAL;
    MainScreen* main = MainScreen::Current();
    if (!main) return;
    TfFormBase& form = main->Form();
    if (backToGameForm) CloseFormsAbove(form);
    main->tutorialId_ = -1;
    main->tutorialChip_ = nullptr;
    main->tmp_targetPos.clear();
    form.ChangeState(MainScreen::STATE_MAIN);
}

}  // namespace

TutorialManager& TutorialManager::GetInstance() {
    static TutorialManager instance;
    return instance;
}

void TutorialManager::Init() {
    totalTutorial_ = CountRows(
        Data::tutorialData, [](const TutorialData& step) { return step.Check(TutorialData::FLAG_ENABLE); });
    Log::Info(Concat(u"TOTAL TUTORIAL : ", totalTutorial_));
    if ((Player().flg_game & PlayerData::GAME_TUTORIAL) != 0) Log::Info(u"Flag off on init TutorialManager");
    Player().flg_game &= ~PlayerData::GAME_TUTORIAL;
    AbandonSteps();
}

void TutorialManager::AbandonSteps() {
    for (TutorialData& step : Data::tutorialData) {
        // An interrupted step goes back to the beginning and can be started again; completed ones
        // keep their state.
        if (step.tutorialState_ == TutorialData::EXCUTING) step.tutorialState_ = TutorialData::NOT_EXECUTE;
    }
    if (MainScreen* main = MainScreen::Current()) {
        main->tutorialId_ = -1;
        main->tutorialChip_ = nullptr;
    }
}

void TutorialManager::Ch_Tutorial() {
    MainScreen* main = MainScreen::Current();
    if (!main || main->tutorialId_ != -1 || (Player().flg_game & PlayerData::GAME_COMPLETE_ALL_TUTORIAL) != 0)
        return;
    bool allComplete = true;
    for (const TutorialData& step : Data::tutorialData) {
        if (!step.Check(TutorialData::FLAG_ENABLE) || step.tutorialState_ == TutorialData::COMPLETE) continue;
        // A step that merely waits for its terms also counts as open, which keeps the flag for the
        // whole tutorial from being set below.
        allComplete = false;
        if (!ScriptEvent::CheckTerm(step.startScript_)) continue;
        StartTutorial(step.id_);
        // StartTutorial resets this, so it must be set afterwards. The ids are compared because
        // the step may already have ended inside the call.
        needsStartTerms_ = main->tutorialId_ == step.id_;
        // A step still at NOT_EXECUTE was refused, as when no clerk has points to spend, and the
        // search goes on with the next one.
        if (step.tutorialState_ != TutorialData::NOT_EXECUTE) return MainScreen::EventCheck();
    }
    if (!allComplete) return;
    Log::Info(u"ALL TUTORIAL COMPLETED!!");
    Player().flg_game |= PlayerData::GAME_COMPLETE_ALL_TUTORIAL;
}

void TutorialManager::StartTutorial(int tutorialId) {
    MainScreen* main = MainScreen::Current();
    TutorialData& step = Data::tutorialData[tutorialId];
    // Time stands still in a step, and the menu is closed: one with nothing to do would never end.
    const bool isTraining = tutorialId == TutorialData::TUTORIAL_CLERK_PARAM_UP;
    const std::optional<int> store = isTraining ? FindTrainingStore() : S::CurrentMapId();
    // Returns before anything is changed, so a refused step leaves the running one alone.
    if (!main || !store) return;

    Log::Info(Concat(u">>> -----------> Start tutorial ", tutorialId));
    // Must come before the new step is marked, or it would be put back as well.
    AbandonSteps();
    needsStartTerms_ = false;
    // The screen aims its camera on entering the state, also when one step follows another.
    if (main->IsState(MainScreen::STATE_TUTORIAL)) main->Form().ChangeState(MainScreen::STATE_MAIN);
    step.tutorialState_ = TutorialData::EXCUTING;
    main->tutorialId_ = tutorialId;
    main->onTouchChip_ = nullptr;
    Player().flg_game |= PlayerData::GAME_TUTORIAL;
    main->Form().ChangeState(MainScreen::STATE_TUTORIAL);

    // The map changes before the menu opens, so that the menu comes up on the store with the clerk
    // to train.
    if (isTraining && *store != S::CurrentMapId) Maps().ChangeMap(*store, false, false);
    if (isTraining || tutorialId == TutorialData::TUTORIAL_BUILD_SHELF ||
        tutorialId == TutorialData::TUTORIAL_HIRE_CLERK)
        screens::Open(screens::GameMenu{tutorialId});
    else if (tutorialId == TutorialData::TUTORIAL_REGI)
        PointAtRegister(*main);
    else if (step.chipId_ != -1 && !main->tutorialChip_)
        EndTutorial(tutorialId, true);  // what it would point at has been taken away
}

void TutorialManager::PointAtRegister(MainScreen& main) {
    const auto counters = Maps().FindBuildings(
        S::CurrentMapId, [](const Building& b) { return b.IsRegister() && b.equipmentId_ == -1; });
    // Without a register that still lacks equipment there is nothing to point at, and the step
    // counts as completed.
    if (counters.empty()) return EndTutorial(TutorialData::TUTORIAL_REGI, true);
    main.tutorialChip_ = counters.front()->GetMapChip();

    const Point center = main.tutorialChip_->GetCenter();
    const int shift = counters.front()->GetRotation() < 2 ? -GameMap::SIZE_W / 4 : GameMap::SIZE_W / 4;
    const auto corner = [zoom = Maps().world_->Camera.Zoom()](int middle, int view) {
        // Turns a centre into the upper left corner of the view. At zoom 200 a view of 640 covers
        // 320 units, so the corner lies 160 before the middle.
        return ToInt(middle - view / 2 * 100.0 / zoom);
    };
    const Point target(corner(center.X + shift, GameView::GetGameWidth()),
                       corner(center.Y, GameView::GetGameHeight()));
    main.tmp_targetPos.push_back(target);
    Log::Info(Concat(target.X, u" : ", target.Y, u" : ", GameView::GetGameWidth()));
}

void TutorialManager::EndTutorial(int tutorialId, bool backToGameForm) {
    Log::Info(Concat(u">> Tutotial ID ", tutorialId, u" Completed"));
    TutorialData& step = Data::tutorialData[tutorialId];
    // Set before the script runs, so that a search for the next step passes over this one.
    step.tutorialState_ = TutorialData::COMPLETE;
    LeaveTutorial(backToGameForm);
    // Last, since it may start the next step or another state.
    ScriptEvent::ExecuteScript(step.execScript_);
}

bool TutorialManager::Update() {
    MainScreen* main = MainScreen::Current();
    if (!main || main->tutorialId_ == -1 || (Player().flg_game & PlayerData::GAME_TUTORIAL) == 0)
        return false;
    // Goes back to 0 after INT32_MAX - 1, so the addition can't overflow.
    frame_ = (frame_ + 1) % INT32_MAX;
    OpenTouchedTarget(*main);
    TutorialData& step = Data::tutorialData[main->tutorialId_];
    // The end is tested before the start terms: a step whose purpose is to spend something is
    // completed by that, not put off.
    if (ScriptEvent::CheckTerm(step.endScript_)) {
        EndTutorial(step.id_, true);
        return true;
    }
    // Applies only to steps that Ch_Tutorial started; one started directly runs on whatever its
    // start terms say.
    if (!needsStartTerms_ || ScriptEvent::CheckTerm(step.startScript_)) return false;
    // The player has spent what the step needs, and can't earn it while time stands still. It comes again.
    step.tutorialState_ = TutorialData::NOT_EXECUTE;
    LeaveTutorial(true);
    return true;
}

void TutorialManager::OpenTouchedTarget(MainScreen& main) {
    MapChip *target = main.tutorialChip_, *touched = main.onTouchChip_;
    Building* building = target ? target->GetBuilding() : nullptr;
    // A touch on another chip of the same building counts as well.
    if (!building || !touched || (touched != target && touched->GetBuilding() != building)) return;
    if (building->IsRegister())
        screens::Open(screens::BuildRegi2{building, main.tutorialId_});
    else if (building->IsShelf())
        screens::Open(screens::ChipProductSetting{.mapChip = target, .tutorialId = main.tutorialId_});
    else
        return;
    // The touch is used up here, or the next update would open the screen again.
    main.onTouchChip_ = nullptr;
}

}  // namespace game
