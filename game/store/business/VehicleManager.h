#pragma once

#include "game/Prelude.h"

#include <vector>

namespace game {

class Building;
class Vehicle;

/// The traffic in front of the stores, and the daily delivery truck.
class VehicleManager {
  public:
    struct VEHICLE_TYPE {
        static constexpr int NONE = 0, BIKE = 1, BICYCLE = 2, DELIVERY_TRUCK = 3, CAR_RED = 4, CAR_BLUE = 5,
                             CAR_YELLOW = 6, CAR_GREEN = 7, BUS = 8, MAX = 9;
    };

    static VehicleManager& GetInstance();
    void Init();

    /// Null when the map has no road for it.
    Ref<Vehicle> VehicleAppear(int mapId);
    Ref<Vehicle> DeliveryAppear(int mapId);
    /// Map -1: on all.
    std::vector<Ref<Vehicle>> GetVehicleList(int vehicleType, int mapId) const;
    float getVehicleMoveSpeed(const Vehicle& vehicle) const noexcept;

    // Null without one
    Building* GetVehiclePointIn(int mapId) const;
    Building* GetTruckPointIn(int mapId) const;
    Building* GetTruckPointStop(int mapId, const Vehicle& vehicle) const;
    Building* GetVehiclePointOut(const Vehicle& vehicle, const Building* entry) const;

  private:
    VehicleManager() = default;
};

}  // namespace game
