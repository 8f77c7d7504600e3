// What customers do beside shopping, and the truck's stop.
#include "game/store/people/Human.h"

#include "base/types/Dir.h"
#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/PlayerData.h"
#include "game/shell/Easing.h"
#include "game/shell/MainScreen.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/HumanManager.h"

namespace game {
namespace {

void AnnounceDelivery(const Human& truck) {
    const auto shelves = MapManager::GetInstance().GetShelfList(truck.mapId_, true);
    // Holds for an empty list too, so a map without shelves is passed over in the same way.
    if (std::ranges::all_of(shelves, [](const Building* shelf) { return shelf->isNoProductSetShelf(); }))
        return;  // a store without goods gets none
    PlayerData& player = PlayerData::GetInstance();
    // The notice appears once until this flag is cleared elsewhere. The flag is set even when
    // there is no main screen to show it on.
    if (!player.flg_game.Has(PlayerData::GAME_MONTHLY_DELIVERED)) {
        if (MainScreen* screen = MainScreen::Current())
            screen->AddNotice(PopupData::NOTICE_DELIVERY, truck.mapId_, Human::TYPE_CLERK, truck.cl_data_id,
                              -1, u"");
        player.flg_game.Set(PlayerData::GAME_MONTHLY_DELIVERED);
    }
    if (PlayerData::GetInstance().FirstTime(PlayerData::EVENT_ACT_INIT_DELIVERY))
        ScriptEvent::Tell(EventData::INIT_DELIVERY);
}

void Unload(int mapId) {
    PlayerData::GetInstance().purchaseAnim_frame_ = 120;
    for (Building* shelf : MapManager::GetInstance().GetShelfList(mapId, true, false))
        shelf->Proc_productUpkeep();
}

}  // namespace

// --- Umbrellas -------------------------------------------------------------------------------------------

bool Human::Task_OpenUmbrella(Task& /*task*/) {
    // The bag is put away before the motion, and the umbrella counts as open only when the motion
    // has run through. The way outdoors is chosen after that.
    if (mpoint_index == 0) {
        flag_move_.Clear(FLAG_MOVE_BAG);
        BeginStep(1);
        return false;
    }
    if (!PlayMotion(MotionData::OPEN_UMBRELLA)) return false;
    flag_move_.Set(FLAG_MOVE_UMBRELLA);
    EndSteps();
    return GoOnOutdoors();
}

bool Human::Task_CloseUmbrella(Task& /*task*/) {
    // The other way round from opening: the umbrella's flag goes first, and the motion plays
    // without it.
    if (mpoint_index != 0) return PlayMotion(MotionData::CLOSE_UMBRELLA) && EndSteps();
    flag_move_.Clear(FLAG_MOVE_UMBRELLA);
    BeginStep(1);
    return false;
}

/// Out of a store: to something in front of it, or home. Returns true.
bool Human::GoOnOutdoors() {
    flag_.Clear(FLAG_IN_CONVENIENCE);
    SetTarget(nullptr);
    // The old target was dropped just above, so on success targetBuild_ is the building that this
    // call has chosen. Otherwise there is nothing to use and the person goes home.
    if (HumanManager::GetInstance().DecideToUseOutdoorBuilding(*this))
        task_->AddBuildingLinePri(targetBuild_->xi_, targetBuild_->yi_);
    else
        ReturnExit(true);
    return true;
}

// --- Eating and the toilet -------------------------------------------------------------------------------

bool Human::Task_Eat(Task& task) {
    // The place may have been removed while the person was on the way or eating, so this is asked
    // on every call, before Target() is used.
    if (!ChBuildingExist(task[0], task[1])) return true;
    Building& place = *Target();
    if (mpoint_index == 0) {
        BeginStep(1);
        // FaceFront turns by half, and outdoors the rotation is turned by half beforehand, so the
        // two cancel out. With four directions and a rotation of 1, the person looks to 3 indoors
        // and to 1 outdoors.
        FaceFront(IsInStore() ? place.GetRotation() : (place.GetRotation() + 2) % Dir::END);
        if (flag_.Has(FLAG_BOUGHT_FAVORITE_FOOD)) SetFukidashi2(FukidashiData::FAVOURITE_FOOD, 30, 10);
        if (Util::Hits(40)) SetFukidashi2(FukidashiData::EATING_1 + Util::Random(2), 30, 10);
        if (place.Model()->HasUseReward()) CountUse(place);
        return false;
    }
    if (!PlayMotion(flag_move_.Has(FLAG_MOVE_EATABLE) ? MotionData::EAT : MotionData::DRINK)) return false;
    EndSteps();
    // Must wait until the motion is over, since FLAG_MOVE_EATABLE chooses between eating and
    // drinking on each call.
    flag_move_.Clear(FLAG_MOVE_DRINKABLE, FLAG_MOVE_EATABLE);
    FinishUse(place);
    WalkOut(task);
    return true;
}

bool Human::Task_MoveToiletIn(Task& task) {
    SetFukidashi2(FukidashiData::TOILET);
    const auto* chip = static_cast<const MapChip*>(GetMapchip());
    const int under = chip ? chip->Type() : -1;
    // The walk's goal depends on the chip under the person. For the cell (10, 6) it is (8, 6) from
    // an entrance's side, (10, 4) from its front and (10, 6) from anywhere else.
    RouteTo(Map->GetCellCenter(task[0] - (under == ChipModel::TYPE_ENTRANCE_SIDE ? 2 : 0),
                               task[1] - (under == ChipModel::TYPE_ENTRANCE_FRONT ? 2 : 0)));
    flag_move_.Clear(FLAG_MOVE_TO_TOILET);
    // Set while the last steps are still ahead. The stay itself is added behind the walk, so it
    // begins only on arrival.
    flag_.Set(FLAG_IN_TOILET);
    mpoint_index = 0;
    task_->AddToilet();
    return true;
}

bool Human::Task_Toilet(Task& /*task*/) {
    if (mpoint_index == 0) {
        BeginStep(1);
        return false;
    }
    if (!PlayMotion(MotionData::TOILET, 1)) return false;
    // The toilet may have been removed in the meantime; then there is no door to go out by, and
    // the person drops what it was about.
    if (!targetBuild_) {
        Interrupt();
        return true;
    }
    // Set again for the way out, because doors open only for somebody who is marked as heading
    // there. The next task clears it.
    flag_move_.Set(FLAG_MOVE_TO_TOILET);
    RouteTo(targetBuild_->Mapchip()->GetCenter());
    task_->AddMoveToiletOut(targetBuild_->xi_, targetBuild_->yi_);
    return EndSteps();
}

bool Human::Task_MoveToiletOut(Task& task) {
    // The first call only ends the stay, and the second decides what comes next.
    if (mpoint_index == 0) {
        flag_move_.Clear(FLAG_MOVE_TO_TOILET);
        flag_.Clear(FLAG_IN_TOILET);
        mpoint_index = 1;
        return false;
    }
    // Back to step 0 before the decision, which may add tasks whose handlers start from there.
    EndSteps();
    LeaveProcession();
    GetDecideAfterUse(task);
    return true;
}

// --- Past the store, or to the rival's -------------------------------------------------------------------

bool Human::Task_WalkPass(Task& /*task*/) {
    flag_move_.Set(FLAG_MOVE_RETURN);
    Building* exit = map_().GetSpawnPointOut(*this, Lock(spawnPoint_).Get(), true);
    if (!exit) {
        Trace(u"[WalkPass] NO POINT TO EXIT");
        // The second search does without the point where it came in and without the last
        // condition, so it can find an exit where the first had none.
        exit = map_().GetSpawnPointOut(*this, nullptr, false);
    }
    WalkOffMap(exit);
    return true;
}

bool Human::Task_MoveRivalEntranceIn(Task& /*task*/) {
    flag_move_.Clear(FLAG_MOVE_TO_ENTRANCE);
    if (type_ == TYPE_CUSTOMER)
        HumanManager::GetInstance().Customer_comeRivalConvenience(*this);
    else
        HumanManager::GetInstance().Clerk_comeRivalConvenience(*this);
    return true;
}

bool Human::Task_MoveRivalEntranceOut(Task& /*task*/) {
    mpoint_index = cnt_anime_ = 0;
    // With an umbrella to open, going on is left to that task, which calls GoOnOutdoors when it
    // has finished. Calling it here as well would decide twice.
    if (!Ch_useUmbrella()) return GoOnOutdoors();
    task_->AddOpenUmbrella();
    return true;
}

// --- The truck -------------------------------------------------------------------------------------------

bool Human::Task_Delivery(Task& task) {
    // The steps follow each other by mpoint_index, one call a frame. One call begins, 45 brake, 30
    // unload and 45 drive off, so the task ends on the 122nd call.
    enum { kBegin, kBrake, kUnload, kDriveOff };
    constexpr int kEasing = 45, kStay = 30;
    const Point stop = targetBuild_ ? targetBuild_->GetCenter() : Point(Position);
    // Restarts the count for each step, so that every limit below is measured from the step's own
    // start.
    const auto next = [&](float speed) {
        v_.x = v_.y = speed;
        cnt_anime_ = 0;
        mpoint_index++;
    };
    cnt_anime_++;
    switch (mpoint_index) {
        case kBegin:
            a_.x = 0;
            next(Define::MOVE_SPEED_DELIVERY_TRUCK);
            return false;
        case kBrake:
            // Comes from (task[0], task[1]) to the stop, slowing down; the later step goes from
            // the stop to (task[2], task[3]), gaining speed.
            PlaceAt({Easing::OutQuad(cnt_anime_, kEasing, stop.X, task[0]),
                     Easing::OutQuad(cnt_anime_, kEasing, stop.Y, task[1])});
            if (cnt_anime_ < kEasing) return false;
            // The truck stands still from here on: until it has driven off, PlaceAt alone moves
            // it, and a speed would come on top of that.
            next(0);
            AnnounceDelivery(*this);
            return false;
        case kUnload:
            if (cnt_anime_ < kStay) return false;
            next(0);
            Unload(mapId_);
            return false;
        case kDriveOff:
            PlaceAt({Easing::InQuad(cnt_anime_, kEasing, task[2], stop.X),
                     Easing::InQuad(cnt_anime_, kEasing, task[3], stop.Y)});
            if (cnt_anime_ >= kEasing) next(0);
            return false;
        default:
            next(Define::MOVE_SPEED_DELIVERY_TRUCK);
            // Has to follow next(), which counts the step up; the next delivery then begins at
            // kBegin.
            mpoint_index = 0;
            return true;
    }
}

}  // namespace game
