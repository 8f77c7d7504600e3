// What customers do beside shopping.
#include "game/store/people/Customer.h"

#include "base/types/Dir.h"
#include "game/data/Data.h"
#include "game/player/PlayerData.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/HumanManager.h"

namespace game {

// --- Umbrellas -------------------------------------------------------------------------------------------

bool Customer::Task_OpenUmbrella(Task& /*task*/) {
    // The first call puts the bag away, and the later ones play the motion until it is over.
    if (mpoint_index == 0) {
        flag_move_.Clear(FLAG_MOVE_BAG);
        BeginStep(1);
        return false;
    }
    if (!PlayMotion(MotionData::OPEN_UMBRELLA)) return false;
    // Set only after the motion, because GetMotionSebId looks at this flag first and would show
    // the open umbrella instead of its opening.
    flag_move_.Set(FLAG_MOVE_UMBRELLA);
    EndSteps();
    return GoOnOutdoors();
}

bool Customer::Task_CloseUmbrella(Task& /*task*/) {
    if (mpoint_index != 0) return PlayMotion(MotionData::CLOSE_UMBRELLA) && EndSteps();
    // Cleared before the motion for the same reason as it is set late in Task_OpenUmbrella: while
    // it is on, the closing motion would not be seen.
    flag_move_.Clear(FLAG_MOVE_UMBRELLA);
    BeginStep(1);
    return false;
}

/// Out of a store: to something in front of it, or home. Returns true.
bool Customer::GoOnOutdoors() {
    // The old target is dropped before a new one is looked for. When the decision is yes it has
    // set targetBuild_, which the next line relies on.
    flag_.Clear(FLAG_IN_CONVENIENCE);
    SetTarget(nullptr);
    if (HumanManager::GetInstance().DecideToUseOutdoorBuilding(*this))
        task_->AddBuildingLinePri(targetBuild_->xi_, targetBuild_->yi_);
    else
        ReturnExit(true);
    return true;
}

// --- Eating and the toilet -------------------------------------------------------------------------------

bool Customer::Task_Eat(Task& task) {
    // Has to come first: the building may have been removed since the last step, and everything
    // below uses it.
    if (!ChBuildingExist(task[0], task[1])) return true;
    Building& place = *Target();
    if (mpoint_index == 0) {
        BeginStep(1);
        // Indoors the customer faces as the building does. Outdoors it is turned two directions
        // further, and the modulo wraps it round: with four directions, 3 becomes 1.
        FaceFront(IsInStore() ? place.GetRotation() : (place.GetRotation() + 2) % Dir::END);
        if (flag_.Has(FLAG_BOUGHT_FAVORITE_FOOD)) SetFukidashi2(FukidashiData::FAVOURITE_FOOD, 30, 10);
        if (Util::Hits(40)) SetFukidashi2(FukidashiData::EATING_1 + Util::Random(2), 30, 10);
        // Stands in the first step so that the use is counted once per meal and not on each frame
        // of the motion.
        if (place.Model()->HasUseReward()) CountUse(place);
        return false;
    }
    // With both food and drink only the eating motion is played. Both flags are cleared
    // afterwards, so one sitting settles both.
    if (!PlayMotion(flag_move_.Has(FLAG_MOVE_EATABLE) ? MotionData::EAT : MotionData::DRINK)) return false;
    EndSteps();
    flag_move_.Clear(FLAG_MOVE_DRINKABLE, FLAG_MOVE_EATABLE);
    FinishUse(place);
    WalkOut(task);
    return true;
}

bool Customer::Task_MoveToiletIn(Task& task) {
    SetFukidashi2(FukidashiData::TOILET);
    const auto* chip = static_cast<const MapChip*>(GetMapchip());
    // Seen from a side entrance the goal lies 2 cells lower in x, and from a front entrance 2
    // cells lower in y: cell (10, 7) becomes (8, 7) or (10, 5). On another chip, or on none, the
    // cell is taken as it is.
    const int under = chip ? chip->Type() : -1;
    RouteTo(Map->GetCellCenter(task[0] - (under == ChipModel::TYPE_ENTRANCE_SIDE ? 2 : 0),
                               task[1] - (under == ChipModel::TYPE_ENTRANCE_FRONT ? 2 : 0)));
    flag_move_.Clear(FLAG_MOVE_TO_TOILET);
    // From here until Task_MoveToiletOut clears it, IsBehindDoor answers true.
    flag_.Set(FLAG_IN_TOILET);
    mpoint_index = 0;
    task_->AddToilet();
    return true;
}

bool Customer::Task_Toilet(Task& /*task*/) {
    if (mpoint_index == 0) {
        BeginStep(1);
        return false;
    }
    if (!PlayMotion(MotionData::TOILET, 1)) return false;
    // The building can vanish while the customer is inside. There is then no chip to walk back to,
    // so the visit is broken off.
    if (!targetBuild_) {
        Interrupt();
        return true;
    }
    flag_move_.Set(FLAG_MOVE_TO_TOILET);
    RouteTo(targetBuild_->Mapchip()->GetCenter());
    task_->AddMoveToiletOut(targetBuild_->xi_, targetBuild_->yi_);
    return EndSteps();
}

bool Customer::Task_MoveToiletOut(Task& task) {
    if (mpoint_index == 0) {
        flag_move_.Clear(FLAG_MOVE_TO_TOILET);
        flag_.Clear(FLAG_IN_TOILET);
        mpoint_index = 1;
        return false;
    }
    EndSteps();
    // The place is given back before the next stop is chosen, while the toilet is still the
    // target.
    LeaveProcession();
    GetDecideAfterUse(task);
    return true;
}

// --- Past the store, or to the rival's -------------------------------------------------------------------

bool Customer::Task_WalkPass(Task& /*task*/) {
    // Looks for an exit with regard to the point it came from, and if there is none, asks again
    // without that point.
    flag_move_.Set(FLAG_MOVE_RETURN);
    Building* exit = map_().GetSpawnPointOut(*this, Lock(spawnPoint_).Get(), true);
    if (!exit) {
        Trace(u"[WalkPass] NO POINT TO EXIT");
        exit = map_().GetSpawnPointOut(*this, nullptr, false);
    }
    WalkOffMap(exit);
    return true;
}

bool Customer::Task_MoveRivalEntranceIn(Task& /*task*/) {
    flag_move_.Clear(FLAG_MOVE_TO_ENTRANCE);
    HumanManager::GetInstance().Customer_comeRivalConvenience(*this);
    return true;
}

bool Customer::Task_MoveRivalEntranceOut(Task& /*task*/) {
    // Task_OpenUmbrella starts at step 0, so the counters are reset first. With an umbrella to
    // open, GoOnOutdoors follows at the end of that task instead of here.
    mpoint_index = cnt_anime_ = 0;
    if (!Ch_useUmbrella()) return GoOnOutdoors();
    task_->AddOpenUmbrella();
    return true;
}

}  // namespace game
