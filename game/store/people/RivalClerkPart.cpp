/*
 * Gives a person the work of a rival's clerk: entering the rival's store, which HumanManager
 * carries out, and serving at the register. Other tasks go on to HumanBase. UpdateRivalClerk
 * writes through rv_data_, which must be set by then.
 */
#include "game/store/people/RivalClerkPart.h"

#include "game/data/Data.h"
#include "game/store/map/Building.h"
#include "game/store/people/HumanManager.h"

namespace game {

bool RivalClerkPart::RunTask(Task& task) {
    using T = HumanTask;
    static constexpr TaskHandlers<RivalClerkPart> kHandlers{
        {T::ID_RIVAL_MOVE_ENTRANCE_IN, &RivalClerkPart::Task_MoveRivalEntranceIn},
        {T::ID_CASHIER, &RivalClerkPart::Task_Cashier},
    };
    const auto handler = kHandlers[task.Id];
    return handler ? (this->*handler)(task) : HumanBase::RunTask(task);
}

void RivalClerkPart::UpdateRivalClerk() {
    const auto* building = static_cast<const Building*>(GetBuilding());
    // Only a cash register is noted; anywhere else the last uid is kept.
    if (building && building->IsCashRegister()) rv_data_->inChargedBuildingUid_ = building->uId_;
}

bool RivalClerkPart::Task_MoveRivalEntranceIn(Task& /*task*/) {
    flag_move_.Clear(FLAG_MOVE_TO_ENTRANCE);
    HumanManager::GetInstance().Clerk_comeRivalConvenience(AsHuman());
    return true;
}

bool RivalClerkPart::Task_Cashier(Task& /*task*/) {
    return ServeAtRegister();
}

}  // namespace game
