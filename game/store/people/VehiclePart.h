#pragma once

#include "game/store/people/HumanBase.h"

namespace game {

/// What a vehicle does: it drives along the street, and the truck delivers on its way.
class VehiclePart : public virtual HumanBase {
  public:
    int vehicleType_ = 0;  // a VehicleManager::VEHICLE_TYPE

  protected:
    bool RunTask(Task& task);
    void UpdateMoveSpeed();

  private:
    bool Task_Delivery(Task& task);
};

}  // namespace game
