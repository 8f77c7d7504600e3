/*
 * Steers a delivery truck frame by frame, from braking at the store to stocking its shelves and
 * driving off. RunTask hands the delivery to Task_Delivery, which keeps its place between calls in
 * mpoint_index and its frame count in cnt_anime_; a change to either from elsewhere would break
 * the sequence. AnnounceDelivery runs once the truck has halted, and Unload thirty frames later.
 */
#include "game/store/people/VehiclePart.h"

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/PlayerData.h"
#include "game/shell/Easing.h"
#include "game/shell/MainScreen.h"
#include "game/store/business/VehicleManager.h"
#include "game/store/map/MapManager.h"

namespace game {
namespace {

void AnnounceDelivery(int mapId) {
    const auto shelves = MapManager::GetInstance().GetShelfList(mapId, true);
    // An empty list passes this test too, so a store without shelves gets no notice either.
    if (std::ranges::all_of(shelves, [](const Building* shelf) { return shelf->isNoProductSetShelf(); }))
        return;  // a store without goods gets none
    PlayerData& player = PlayerData::GetInstance();
    if (!player.flg_game.Has(PlayerData::GAME_MONTHLY_DELIVERED)) {
        if (MainScreen* screen = MainScreen::Current())
            screen->AddNotice(PopupData::NOTICE_DELIVERY, mapId, HumanBase::TYPE_CLERK,
                              ClerkData::TRUCK_DRIVER, -1, u"");
        // Set even when there was no main screen to show the notice, so it isn't made up for
        // later.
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

bool VehiclePart::RunTask(Task& task) {
    static constexpr TaskHandlers<VehiclePart> kHandlers{
        {HumanTask::ID_DELIVERY, &VehiclePart::Task_Delivery}};
    const auto handler = kHandlers[task.Id];
    return handler ? (this->*handler)(task) : HumanBase::RunTask(task);
}

void VehiclePart::UpdateMoveSpeed() {
    // The truck's follows from its delivery.
    if (vehicleType_ != VehicleManager::VEHICLE_TYPE::DELIVERY_TRUCK)
        v_.x = VehicleManager::GetInstance().getVehicleMoveSpeed(AsHuman());
}

bool VehiclePart::Task_Delivery(Task& task) {
    enum { kBegin, kBrake, kUnload, kDriveOff };
    constexpr int kEasing = 45, kStay = 30;
    const Point stop = targetBuild_ ? targetBuild_->GetCenter() : Point(Position);
    // Restarts the frame count with each change of step, so that every step measures its time from
    // zero.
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
            PlaceAt({Easing::OutQuad(cnt_anime_, kEasing, stop.X, task[0]),
                     Easing::OutQuad(cnt_anime_, kEasing, stop.Y, task[1])});
            if (cnt_anime_ < kEasing) return false;
            next(0);
            AnnounceDelivery(mapId_);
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
        // Reached one call after the last frame of driving off. Begun at index 0, the whole
        // delivery takes 1 + 45 + 30 + 45 + 1 = 122 calls.
        default:
            next(Define::MOVE_SPEED_DELIVERY_TRUCK);
            // Has to follow next(), which raises the index; the next delivery then starts at
            // kBegin.
            mpoint_index = 0;
            return true;
    }
}

}  // namespace game
