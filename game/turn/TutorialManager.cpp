/*
 * Starts, watches and ends tutorial steps on top of the main screen. Ch_Tutorial goes through the
 * table and hands a step whose terms hold to StartTutorial; Update then tests the running step
 * against its end script frame by frame, and EndTutorial marks it complete and runs its follow-up
 * script. What is running is recorded in three places, tutorialId_, the GAME_TUTORIAL flag and the
 * row's tutorialState_, so a change to one has to consider the others. The helpers at the top
 * decide whether the player could do a step with what he has now.
 */
#include "game/turn/TutorialManager.h"

#include "base/app/forms/FormManagerBase.h"
#include "base/input/Canvas.h"
#include "framework/core/TfSoftLabel.h"
#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/AppData.h"
#include "game/shell/GameView.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Screens.h"
#include "game/state/Helpers.h"
#include "game/state/S.h"
#include "game/store/Shorthand.h"
#include "game/store/business/AllianceManager.h"
#include "game/store/business/ProductUpgrade.h"
#include "game/store/map/ShelfEdit.h"
#include "game/store/people/Clerk.h"
#include "game/store/people/ClerkTraining.h"
#include "game/turn/SaveManager.h"

#include <set>

namespace game {
namespace {

/// The store to show for the training of a clerk whom the points suffice for: the present one, if it has such
/// a clerk. None when nobody has.
std::optional<int> FindTrainingStore() {
    // The set is sorted, so when the present store has no such clerk the lowest map number wins.
    // With clerks on maps 4, 2 and 4, the result is 4 while map 4 is shown and 2 while map 3 is
    // shown.
    std::set<int> stores;
    for (const Ref<Clerk>& clerk : People().GetClerkList(-1)) {
        const ClerkData& record = *clerk->cl_data_;
        // The cost is that of a single level, and a clerk at MAX_LV doesn't count however many
        // points there are.
        if (record.lv_ < ClerkData::MAX_LV && AppData::CheckKpoint(ClerkTraining::GetCost(record, 1)))
            stores.insert(clerk->mapId_);
    }
    if (stores.empty()) return std::nullopt;
    return stores.contains(S::CurrentMapId) ? S::CurrentMapId() : *stores.begin();
}

// A null house, or one whose alliance has no row, gives false, so a step whose chip can't be found
// counts as one that can't be done.
bool CanNegotiate(const ChipModel* house) {
    const AllianceManager& alliances = AllianceManager::GetInstance();
    const AllianceData* partner = house ? Data::allianceData.Find(alliances.GetAllianceId(*house)) : nullptr;
    return partner && partner->isFound() && partner->CanChallenge() &&
           AppData::CheckMoney(alliances.GetInitAllianceCost(partner->id_));
}

bool CanHire() {
    return CountRows(Data::clerkData, [](const ClerkData& clerk) {
               return Player().clerk_find[clerk.id_] && !clerk.IsInContract() &&
                      AppData::CheckMoney(clerk.GetContract());
           }) > 0;
}

bool CanUpgrade() {
    const auto isOpenTo = [](const Building* shelf) {
        return std::ranges::any_of(ProductUpgrade::GetChoices(*shelf), [&](const ItemData* means) {
            const ProductUpgrade upgrade(*shelf, *means);
            // Money is checked for one level, and just for an upgrade that is paid in money.
            return upgrade.IsAnyProductCanLvUp() &&
                   (!upgrade.IsMoney() || AppData::CheckMoney(upgrade.CalcLevelUpMoney(1)));
        });
    };
    return std::ranges::any_of(Maps().GetProductSellingBuilding(S::CurrentMapId, true), isOpenTo);
}

/// With a full stock of anything that one of the store's shelves takes.
bool CanFillShelf() {
    const auto isOpenTo = [](Building* shelf) {
        const ShelfEdit edit(*shelf);
        return std::ranges::any_of(Data::productData, [&](const ProductData& product) {
            return edit.CanSell(product) && AppData::CheckMoney(edit.GetFullCost(product.id_));
        });
    };
    return std::ranges::any_of(Maps().GetBuildingListByType(ChipModel::TYPE_SHELF, S::CurrentMapId),
                               isOpenTo);
}

/// Time stands still in a step, and the menu is closed: one with nothing to do would never end.
bool CanBeDone(const TutorialData& step) {
    switch (step.id_) {
        case TutorialData::TUTORIAL_SET_PRODUCT:
            return CanFillShelf();
        case TutorialData::TUTORIAL_NEGOTIATION:
            return CanNegotiate(Data::chipModel.Find(step.chipId_));
        case TutorialData::TUTORIAL_USE_ITEM:
            return CanUpgrade();
        case TutorialData::TUTORIAL_CLERK_PARAM_UP:
            return FindTrainingStore().has_value();
        case TutorialData::TUTORIAL_HIRE_CLERK:
            return CanHire();
        default:
            return true;
    }
}

bool IsAtStore(MainScreen& main) {
    return FormManagerBase::GetInstance()->GetTopForm().Get() == &main.Form();
}

// Pops from the top down until `main` is the top form. With [title, main, menu, dialog] the dialog
// goes first, then the menu. Index 0 is left in place even when `main` isn't in the stack.
void CloseFormsAbove(const TfFormBase& main) {
    FormManagerBase& forms = Checked(FormManagerBase::GetInstance());
    for (int i = forms.GetFormsNum() - 1; i > 0 && forms.GetForm(i).Get() != &main; i--)
        forms.Pop(forms.GetForm(i));
}

}  // namespace

TutorialManager& TutorialManager::GetInstance() {
    static TutorialManager instance;
    return instance;
}

void TutorialManager::Init() {
    totalTutorial_ = CountRows(
        Data::tutorialData, [](const TutorialData& step) { return step.Check(TutorialData::FLAG_ENABLE); });
    Trace(u"TOTAL TUTORIAL : ", totalTutorial_);
    if (Player().flg_game.Has(PlayerData::GAME_TUTORIAL)) Trace(u"Flag off on init TutorialManager");
    Player().flg_game.Clear(PlayerData::GAME_TUTORIAL);
    // The tutorialState_ of the rows is left as it is: a step still EXCUTING at this point is how
    // StartTutorial recognises an interrupted one. With explainedId_ at -1, its talk can open
    // again.
    tutorialId_ = explainedId_ = -1;
    tutorialChip_ = nullptr;
}

// Puts running steps back to NOT_EXECUTE, so that at most one row is EXCUTING once StartTutorial
// has marked the new one. Completed rows keep their state.
void TutorialManager::AbandonSteps() {
    for (TutorialData& step : Data::tutorialData) {
        if (step.tutorialState_ == TutorialData::EXCUTING) step.tutorialState_ = TutorialData::NOT_EXECUTE;
    }
    tutorialId_ = -1;
    tutorialChip_ = nullptr;
}

// Ends the running of a step without judging it: the caller sets tutorialState_ first, to COMPLETE
// in EndTutorial and to NOT_EXECUTE in Update. Without a main screen just the flag is cleared.
void TutorialManager::LeaveTutorial(bool backToGameForm) {
    Player().flg_game.Clear(PlayerData::GAME_TUTORIAL);
    MainScreen* main = MainScreen::Current();
    if (!main) return;
    TfFormBase& form = main->Form();
    if (backToGameForm) CloseFormsAbove(form);
    tutorialId_ = -1;
    tutorialChip_ = nullptr;
    main->StopGliding();
    form.ChangeState(MainScreen::STATE_MAIN);
}

void TutorialManager::Ch_Tutorial() {
    MainScreen* main = MainScreen::Current();
    // A running step blocks the search, so a second one can't start before LeaveTutorial or Init
    // has set tutorialId_ back to -1.
    if (!main || tutorialId_ != -1 || Player().flg_game.Has(PlayerData::GAME_COMPLETE_ALL_TUTORIAL)) return;
    bool allComplete = true;
    for (TutorialData& step : Data::tutorialData) {
        if (!step.Check(TutorialData::FLAG_ENABLE) || step.tutorialState_ == TutorialData::COMPLETE) continue;
        // Set before the step is examined, so a step completed further down in this pass still
        // counts as open. The flag for the whole tutorial is therefore set by a later call that
        // finds nothing left.
        allComplete = false;
        if (!ScriptEvent::CheckTerm(step.startScript_)) continue;
        // Limited to the steps that going back may end. The others are started even if their end
        // script already holds, and Update then ends them in the regular way.
        if (CanLeave(step.id_) && ScriptEvent::CheckTerm(step.endScript_)) {
            step.tutorialState_ = TutorialData::COMPLETE;  // the player has found it alone
            continue;
        }
        // A step that can't be done now returns false, and the search goes on with the next row
        // instead of getting stuck.
        if (StartTutorial(step.id_, true)) return MainScreen::EventCheck();
    }
    if (!allComplete) return;
    Trace(u"ALL TUTORIAL COMPLETED!!");
    Player().flg_game.Set(PlayerData::GAME_COMPLETE_ALL_TUTORIAL);
}

bool TutorialManager::StartTutorial(int tutorialId, bool byTerms) {
    MainScreen* main = MainScreen::Current();
    TutorialData& step = Data::tutorialData[tutorialId];
    // A step whose end already holds may start although the player couldn't do it any more,
    // because nothing is left for him to do in it.
    const bool isDone = ScriptEvent::CheckTerm(step.endScript_);
    if (!main || !(isDone || CanBeDone(step))) return false;
    // Has to be read before AbandonSteps, which wipes the EXCUTING state it rests on.
    const bool wasInterrupted = byTerms && !isDone && step.tutorialState_ == TutorialData::EXCUTING;
    // The first call for an interrupted step stores its id, opens the talk and starts nothing.
    // tutorialId_ stays -1, so Ch_Tutorial comes here again; by then explainedId_ equals the id
    // and the step starts.
    if (wasInterrupted && std::exchange(explainedId_, tutorialId) != tutorialId) {
        screens::Open(screens::Talk{.talkId = step.talkId_});  // the step begins when it has closed
        return true;
    }
    const bool isTraining = tutorialId == TutorialData::TUTORIAL_CLERK_PARAM_UP;

    Trace(u">>> -----------> Start tutorial ", tutorialId);
    AbandonSteps();
    needsStartTerms_ = byTerms;
    isOpen_ = false;
    // The screen aims its camera on entering the state, also when one step follows another.
    if (main->IsState(MainScreen::STATE_TUTORIAL)) main->Form().ChangeState(MainScreen::STATE_MAIN);
    // State, id and flag are set before the main screen enters STATE_TUTORIAL, so whatever runs on
    // entering it already finds the new step.
    step.tutorialState_ = TutorialData::EXCUTING;
    tutorialId_ = tutorialId;
    main->ForgetTouch();
    Player().flg_game.Set(PlayerData::GAME_TUTORIAL);
    main->Form().ChangeState(MainScreen::STATE_TUTORIAL);

    // Training may need a clerk of another store, so that store is shown first. For other steps
    // `store` is the present map and nothing changes.
    if (const int store = isTraining ? *FindTrainingStore() : S::CurrentMapId(); store != S::CurrentMapId)
        Maps().ChangeMap(store, false, false);
    if (isTraining || tutorialId == TutorialData::TUTORIAL_BUILD_SHELF ||
        tutorialId == TutorialData::TUTORIAL_HIRE_CLERK) {
        // Whoever ends the program in the menu has been interrupted, too.
        if (SaveManager* saves = SaveManager::GetInstance()) saves->PackForEnd();
        screens::Push(screens::Create(screens::GameMenu{tutorialId}));  // nobody has asked for it
        // The menu counts as the step's first screen, so the step ends as soon as Update finds the
        // main screen on top again.
        isOpen_ = true;
    } else if (tutorialId == TutorialData::TUTORIAL_REGI) {
        PointAtRegister(*main);
    } else if (step.chipId_ != -1 && !tutorialChip_) {
        // AbandonSteps has cleared tutorialChip_, so a target found here was set since then, while
        // the state or the map changed. Without one, a step that names a chip would have nothing
        // to touch.
        EndTutorial(tutorialId, true);  // what it would point at has been taken away
    }
    return true;
}

bool TutorialManager::CanLeave(int tutorialId) {
    return tutorialId == TutorialData::TUTORIAL_NEGOTIATION ||
           tutorialId == TutorialData::TUTORIAL_CLERK_PARAM_UP ||
           tutorialId == TutorialData::TUTORIAL_HIRE_CLERK;
}

void TutorialManager::PointAtRegister(MainScreen& main) {
    const auto counters = Maps().FindBuildings(
        S::CurrentMapId, [](const Building& b) { return b.IsRegister() && b.equipmentId_ == -1; });
    // Without a free register there is nothing to point at, and the step is marked complete
    // instead of waiting for one.
    if (counters.empty()) return EndTutorial(TutorialData::TUTORIAL_REGI, true);
    tutorialChip_ = counters.front()->GetMapChip();

    const Point center = tutorialChip_->GetCenter();
    // Moves the aim a quarter of a tile width to the left for rotations 0 and 1, and to the right
    // for the others.
    const int shift = counters.front()->GetRotation() < 2 ? -GameMap::SIZE_W / 4 : GameMap::SIZE_W / 4;
    // The camera is placed by its corner, so half the view, converted to world units, is taken off
    // the point that shall be in the middle. For a middle of 400 and a half view of 160 world
    // units, the corner is at 240.
    const auto corner = [&camera = Maps().world_->Camera](int middle, int view) {
        return middle - camera.ToWorld(view / 2);
    };
    const Point target(corner(center.X + shift, GameView::GetGameWidth()),
                       corner(center.Y, GameView::GetGameHeight()));
    main.GlideTo(target);
    Trace(target.X, u" : ", target.Y, u" : ", GameView::GetGameWidth());
}

void TutorialManager::EndTutorial(int tutorialId, bool backToGameForm) {
    Trace(u">> Tutotial ID ", tutorialId, u" Completed");
    TutorialData& step = Data::tutorialData[tutorialId];
    // Marked before LeaveTutorial and the script, so that a search started from the script passes
    // this step over.
    step.tutorialState_ = TutorialData::COMPLETE;
    LeaveTutorial(backToGameForm);
    // Last, since it may start the next step or another state.
    ScriptEvent::ExecuteScript(step.execScript_);
}

bool TutorialManager::IsRunning() {
    return MainScreen::Current() && GetInstance().tutorialId_ != -1 &&
           Player().flg_game.Has(PlayerData::GAME_TUTORIAL);
}

bool TutorialManager::Update() {
    if (!IsRunning()) return false;
    MainScreen* main = MainScreen::Current();
    // Wraps to 0 on reaching INT32_MAX, so the addition can't overflow.
    frame_ = (frame_ + 1) % INT32_MAX;
    OpenTouchedTarget(*main);
    TutorialData& step = Data::tutorialData[tutorialId_];
    const bool canLeave = CanLeave(step.id_);
    // Back at the store after a screen was opened means that the player has returned from it.
    // Before that, the back label has to be pushed.
    const bool isLeft = canLeave && IsAtStore(*main) && (isOpen_ || TfSoftLabel::MODORU.IsPush());
    if (isLeft || ScriptEvent::CheckTerm(step.endScript_)) {
        // A step that can be left ends wherever the player is, and its forms stay open. Another
        // one first has its forms closed; tutorialId_ is still set then, so the next Update finds
        // the store on top and ends it.
        if (canLeave || IsAtStore(*main))
            EndTutorial(step.id_, !canLeave);
        else
            CloseFormsAbove(main->Form());  // what was done there is packed before the end opens a page
        return true;
    }
    // Leavable steps skip the test of what the player can afford, since he can get out of them by
    // going back.
    const bool canEnd = canLeave || CanBeDone(step);
    if (canEnd && (!needsStartTerms_ || ScriptEvent::CheckTerm(step.startScript_))) return false;
    // The player has spent what the step needs, and can't earn it while time stands still. It comes again.
    step.tutorialState_ = TutorialData::NOT_EXECUTE;
    LeaveTutorial(true);
    return true;
}

// Opens the screen that belongs to the target's kind of building and hands it the step's id. Works
// just while the store is on top, so a touch can't open a second screen over the first.
void TutorialManager::OpenTouchedTarget(MainScreen& main) {
    if (!IsAtStore(main)) return;
    const bool byKey =
        main.IsState(MainScreen::STATE_TUTORIAL) && Canvas::GetInstance().CheckKeyPulse(Canvas::KEY_SELECT);
    // The select key stands for a touch on the target itself. A touch on another chip counts too
    // if it belongs to the same building, which matters for buildings that cover several chips.
    MapChip *target = tutorialChip_, *touched = byKey ? target : main.TouchedChip();
    Building* building = target ? target->GetBuilding() : nullptr;
    if (!building || !touched || (touched != target && touched->GetBuilding() != building)) return;
    if (building->IsRegister())
        screens::Open(screens::BuildRegi2{building, tutorialId_});
    else if (building->IsShelf())
        screens::Open(screens::ChipProductSetting{.mapChip = target, .tutorialId = tutorialId_});
    else if (building->Type() == ChipModel::TYPE_ALLIANCE)
        screens::Open(
            screens::Alliance{AllianceManager::GetInstance().GetAllianceId(*building->Model()), tutorialId_});
    else
        return;
    isOpen_ = true;
    main.ForgetTouch();
}

}  // namespace game
