/*
 * Puts passing traffic and the delivery truck on the road of a map. An entry point is picked
 * first, then a vehicle is made there but kept out of the world while an exit in the entry's row
 * is looked for. Once the way is known, its moves are queued, ending with its removal, and it
 * joins the world. If a point is missing, the vehicle is dropped and the caller gets null. Nothing
 * is stored here: the points belong to the map, and vehicles on the road are found through
 * HumanManager.
 */
#include "game/store/business/VehicleManager.h"

#include "game/data/Data.h"
#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/store/map/MapManager.h"
#include "game/store/people/HumanManager.h"
#include "game/store/people/Vehicle.h"

namespace game {
namespace {

using VehicleType = VehicleManager::VEHICLE_TYPE;

// One kind of traffic. With needsLicence the rider must be an adult or an elder.
struct PassingVehicle {
    int type, motion;
    float speed;
    bool needsLicence;
};
// Every car colour has a row of its own, so four of the seven rows are cars. The delivery truck
// has none and so is never drawn as passing traffic.
constexpr PassingVehicle kPassingVehicles[] = {
    {VehicleType::BICYCLE, MotionData::BICYCLE, Define::MOVE_SPEED_BICYCLE, false},
    {VehicleType::BIKE, MotionData::MOTORBIKE, Define::MOVE_SPEED_BIKE, true},
    {VehicleType::CAR_RED, MotionData::RED_CAR, Define::MOVE_SPEED_CAR, true},
    {VehicleType::CAR_BLUE, MotionData::BLUE_CAR, Define::MOVE_SPEED_CAR, true},
    {VehicleType::CAR_YELLOW, MotionData::YELLOW_CAR, Define::MOVE_SPEED_CAR, true},
    {VehicleType::CAR_GREEN, MotionData::GREEN_CAR, Define::MOVE_SPEED_CAR, true},
    {VehicleType::BUS, MotionData::BUS, Define::MOVE_SPEED_BUS, false},
};

// The first in the list's order, not the nearest. Null when no point lies in row yi.
Building* FirstInRow(const std::vector<Building*>& points, int yi) {
    const auto found = std::ranges::find(points, yi, &Building::yi_);
    return found == points.end() ? nullptr : *found;
}

/// Not yet in the world.
Ref<Vehicle> MakeVehicle(Building& entry, int type, int motion, int riderId) {
    const auto vehicle = Make<Vehicle>(*entry.map_(), type, motion, riderId);
    vehicle->spawnPoint_ = Self(&entry);
    vehicle->PlaceAt(entry.Mapchip()->GetCenter());
    return vehicle;
}

void DriveTo(Vehicle& vehicle, const Point& to) {
    vehicle.task_->AddMove(static_cast<float>(to.X), static_cast<float>(to.Y));
}

// The way out is queued behind whatever the caller has already given the vehicle, so the truck
// makes its stop first. Adding it to the world comes last, when its tasks are complete.
Ref<Vehicle> SendOff(const Ref<Vehicle>& vehicle, const Building& exit) {
    DriveTo(*vehicle, exit.GetCenter());
    vehicle->task_->AddRemove();
    MapManager::GetInstance().world_->Add(vehicle)->Update();
    return vehicle;
}

Ref<Vehicle> NoRoad() {
    Trace(u"NO POINT TO EXIT");
    return nullptr;
}

}  // namespace

VehicleManager& VehicleManager::GetInstance() {
    static VehicleManager instance;
    return instance;
}

void VehicleManager::Init() {
    Trace(u"VehicleManager INIT");
}

Ref<Vehicle> VehicleManager::VehicleAppear(int mapId) {
    // Drawn before the rider, who has to suit the kind.
    const PassingVehicle kind = IListExtension::Random(kPassingVehicles);
    const std::vector<CustomerData*> riders =
        RecordsOf(Data::customerData, [&](const CustomerData& customer) {
            return !kind.needsLicence || customer.age_ == CustomerData::AGE_ADULT ||
                   customer.age_ == CustomerData::AGE_ELDER;
        });
    Building* entry = GetVehiclePointIn(mapId);
    // Must come before the draw from riders below, which needs at least one.
    if (!entry || riders.empty()) return NoRoad();
    const Ref<Vehicle> vehicle =
        MakeVehicle(*entry, kind.type, kind.motion, IListExtension::Random(riders)->id_);
    // The search starts from the vehicle, so it has to be made and placed by now. Without an exit
    // it never enters the world.
    const Building* exit = GetVehiclePointOut(*vehicle, entry);
    return exit ? SendOff(vehicle, *exit) : NoRoad();
}

Ref<Vehicle> VehicleManager::DeliveryAppear(int mapId) {
    // Entry, stop and exit all come to lie in one row: the entry is taken from the row of the
    // map's first stop, the stop from the truck's row, and the exit from the entry's.
    Building* entry = GetTruckPointIn(mapId);
    if (!entry) return NoRoad();
    const Ref<Vehicle> truck =
        MakeVehicle(*entry, VehicleType::DELIVERY_TRUCK, MotionData::TRUCK, CustomerData::TRUCK_RIDER);
    truck->v_.x = Define::MOVE_SPEED_DELIVERY_TRUCK;

    Building* stop = GetTruckPointStop(mapId, *truck);
    const Building* exit = GetVehiclePointOut(*truck, entry);
    if (!stop || !exit) return NoRoad();
    truck->SetTarget(stop);
    truck->dir_ = entry->xi_ < stop->xi_ ? Human::DIR_RIGHT : Human::DIR_LEFT;
    // It brakes over three cells, and takes as many to get going again. Through the middle of the cells, or
    // it would leave its lane.
    const int run = truck->dir_ == Human::DIR_RIGHT ? 3 : -3;
    // For a stop in column 10, a truck driving right brakes from column 7 and is at speed again in
    // column 13. Driving left, run is -3 and the two change places.
    const Point from = stop->Map->GetCellCenter(stop->xi_ - run, stop->yi_),
                to = stop->Map->GetCellCenter(stop->xi_ + run, stop->yi_);
    DriveTo(*truck, from);
    truck->task_->AddDelivery(from.X, from.Y, to.X, to.Y);
    return SendOff(truck, *exit);
}

std::vector<Ref<Vehicle>> VehicleManager::GetVehicleList(int vehicleType, int mapId) const {
    std::vector<Ref<Vehicle>> vehicles;
    for (const Ref<Vehicle>& vehicle : HumanManager::Everybody<Vehicle>()) {
        if (vehicle->vehicleType_ == vehicleType && (mapId == -1 || vehicle->mapId_ == mapId))
            vehicles.push_back(vehicle);
    }
    return vehicles;
}

// A type without a row in the table, such as the delivery truck, gets the default speed.
float VehicleManager::getVehicleMoveSpeed(const Vehicle& vehicle) const noexcept {
    const auto* kind = std::ranges::find(kPassingVehicles, vehicle.vehicleType_, &PassingVehicle::type);
    return kind == std::end(kPassingVehicles) ? Define::MOVE_SPEED_DEFAULT : kind->speed;
}

// --- The road --------------------------------------------------------------------------------------------

Building* VehicleManager::GetVehiclePointIn(int mapId) const {
    const std::vector<Building*>& entries = MapManager::GetInstance().GetMap(mapId).vehicleIn_;
    return entries.empty() ? nullptr : IListExtension::Random(entries);
}

Building* VehicleManager::GetTruckPointIn(int mapId) const {
    const GameMap& map = MapManager::GetInstance().GetMap(mapId);
    // A map without a stop has no entry for the truck, even if other traffic can enter it.
    return map.vehicleStop_.empty() ? nullptr : FirstInRow(map.vehicleIn_, map.vehicleStop_.front()->yi_);
}

Building* VehicleManager::GetTruckPointStop(int mapId, const Vehicle& vehicle) const {
    // Goes by where the vehicle stands, so it must have been placed first.
    return FirstInRow(MapManager::GetInstance().GetMap(mapId).vehicleStop_, vehicle.GetLocation().Yi);
}

Building* VehicleManager::GetVehiclePointOut(const Vehicle& vehicle, const Building* entry) const {
    if (!entry) return nullptr;
    // A copy, as the map's own list must keep the exits that are struck out here.
    std::vector<Building*> exits = vehicle.map_().vehicleOut_;
    // An exit in the entry's own cell would end the drive where it began. For an entry at column
    // 0, row 4, an exit at column 20, row 4 stays, while those at column 0, row 4 and column 20,
    // row 5 go.
    std::erase_if(exits,
                  [&](const Building* exit) { return exit->yi_ != entry->yi_ || exit->xi_ == entry->xi_; });
    exits = vehicle.GetReachable(exits);
    return exits.empty() ? nullptr : IListExtension::Random(exits);
}

}  // namespace game
