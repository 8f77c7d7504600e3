#pragma once

#include "game/store/people/Human.h"

namespace game {

/// A vehicle of the street. The truck delivers on its way.
class Vehicle final : public Human {
  public:
    Vehicle() : Human(TYPE_VEHICLE) {}
    /// `type` is a VehicleManager::VEHICLE_TYPE. The caller adds it to the world.
    Vehicle(GameMap& map, int type, int motionId, int riderId);

    int vehicleType_ = 0;
    int c_data_id = -1;   // who rides it
    int cl_data_id = -1;  // who drives the truck; -1 in others

    Looks GetLooks() const override;

  private:
    bool RunTask(Task& task) override;
    void UpdateMoveSpeed() override;
    bool Link() override;
    float GetBodyDepth(const MapChip& chip) const override;

    bool Task_Delivery(Task& task);
};

}  // namespace game
