/*
 * Moves the vehicles on the map and plays the truck's delivery. The truck brakes to its stop,
 * announces the delivery, restocks the shelves and drives off, all within one task that is called
 * each frame. The step is kept in mpoint_index and its frames in cnt_anime_, so nothing else may
 * change these while the task runs. Other tasks go to Human.
 */
#include "game/store/people/Vehicle.h"

#include "game/data/Data.h"
#include "game/events/ScriptEvent.h"
#include "game/player/PlayerData.h"
#include "game/shell/Easing.h"
#include "game/shell/MainScreen.h"
#include "game/store/AppDraw.h"
#include "game/store/business/VehicleManager.h"
#include "game/store/map/MapManager.h"

namespace game {
namespace {

using Type = VehicleManager::VEHICLE_TYPE;

void AnnounceDelivery(int mapId) {
    const auto shelves = MapManager::GetInstance().GetShelfList(mapId, true);
    // An empty list satisfies all_of too, so a store without shelves gets no notice either.
    if (std::ranges::all_of(shelves, [](const Building* shelf) { return shelf->isNoProductSetShelf(); }))
        return;  // a store without goods gets none
    PlayerData& player = PlayerData::GetInstance();
    if (!player.flg_game.Has(PlayerData::GAME_MONTHLY_DELIVERED)) {
        if (MainScreen* screen = MainScreen::Current())
            screen->AddNotice(PopupData::NOTICE_DELIVERY, mapId, Human::TYPE_CLERK, ClerkData::TRUCK_DRIVER,
                              -1, u"");
        // Set even when there was no screen to show the notice, so later deliveries stay silent
        // until the flag is cleared.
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

Vehicle::Vehicle(GameMap& map, int type, int motionId, int riderId) : Vehicle() {
    Enter(map);
    vehicleType_ = type;
    motionId_ = motionId;
    c_data_id = riderId;
    // The driver's number makes GetLooks show a clerk; with -1 it shows the customer given by
    // c_data_id.
    if (type == Type::DELIVERY_TRUCK) cl_data_id = ClerkData::TRUCK_DRIVER;
}

bool Vehicle::Link() {
    return Data::customerData.Find(c_data_id) != nullptr;
}

Human::Looks Vehicle::GetLooks() const {
    if (cl_data_id != -1) return {.type = AppDraw::CLERK, .charaId = cl_data_id};
    return {.type = AppDraw::CUSTOMER, .charaId = c_data_id};
}

float Vehicle::GetBodyDepth(const MapChip& chip) const {
    const float depth = chip.GetDepth(DepthLayer::Top) + DEPTH_OFFSET_VEHICLE;
    // Small vehicles lie 1 above the base depth. Truck and bus get no such step, but facing right
    // they are raised past the fence.
    if (vehicleType_ != Type::DELIVERY_TRUCK && vehicleType_ != Type::BUS) return depth + 1;
    return depth + (dir_ == DIR_RIGHT ? GameMap::DEPTH_OFFSET_FENCE + 15 : 0);
}

bool Vehicle::RunTask(Task& task) {
    static constexpr TaskHandlers<Vehicle> kHandlers{{HumanTask::ID_DELIVERY, &Vehicle::Task_Delivery}};
    const auto handler = kHandlers[task.Id];
    return handler ? (this->*handler)(task) : Human::RunTask(task);
}

void Vehicle::UpdateMoveSpeed() {
    // The truck's follows from its delivery.
    if (vehicleType_ != Type::DELIVERY_TRUCK) v_.x = VehicleManager::GetInstance().getVehicleMoveSpeed(*this);
}

// From step 0 a delivery takes 122 calls: 1 to begin, 45 to brake, 30 to stand, 45 to drive off
// and 1 to finish.
bool Vehicle::Task_Delivery(Task& task) {
    enum { kBegin, kBrake, kUnload, kDriveOff };
    constexpr int kEasing = 45, kStay = 30;
    const Point stop = targetBuild_ ? targetBuild_->GetCenter() : Point(Position);
    // Goes to the next step with its count at 0; the increment before the switch makes the first
    // frame of a step number 1.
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
            // Eases from the start in task[0] and task[1] to the stop, reached at frame 45.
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
            // Leads past the last named step into the default branch, which ends the task on the
            // next call.
            if (cnt_anime_ >= kEasing) next(0);
            return false;
        default:
            next(Define::MOVE_SPEED_DELIVERY_TRUCK);
            // Back to 0, so that the next delivery starts from kBegin.
            mpoint_index = 0;
            return true;
    }
}

}  // namespace game
