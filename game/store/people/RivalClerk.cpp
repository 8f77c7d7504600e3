/*
 * Runs a rival's clerk: it comes into the rival's store, remembers the register it stands at and
 * serves there. RunTask handles those two tasks and leaves the rest to Human. The methods use the
 * data row without a test, so the constructor or Link must have set rv_data_ first.
 */
#include "game/store/people/RivalClerk.h"

#include "game/data/Data.h"
#include "game/state/Helpers.h"
#include "game/store/AppDraw.h"
#include "game/store/map/Building.h"

namespace game {

RivalClerk::RivalClerk(GameMap& map, int dataId) : RivalClerk() {
    Enter(map);
    rv_data_id = dataId;
    rv_data_ = &Data::rivalClerkData[dataId];
    SetRival(true);
}

bool RivalClerk::Link() {
    // The pointer is found again from the number; false means that no such row exists.
    rv_data_ = Data::rivalClerkData.Find(rv_data_id);
    return rv_data_ != nullptr;
}

Human::Looks RivalClerk::GetLooks() const {
    return {.type = AppDraw::RIVAL_CLERK, .charaId = rv_data_id};
}

bool RivalClerk::IsPostedAt(const Building& cashRegister) const noexcept {
    return rv_data_->inChargedBuildingUid_ == cashRegister.uId_;
}

bool RivalClerk::RunTask(Task& task) {
    using T = HumanTask;
    static constexpr TaskHandlers<RivalClerk> kHandlers{
        {T::ID_RIVAL_MOVE_ENTRANCE_IN, &RivalClerk::Task_MoveRivalEntranceIn},
        {T::ID_CASHIER, &RivalClerk::Task_Cashier},
    };
    const auto handler = kHandlers[task.Id];
    // The own table goes first, so its rows take precedence over Human's.
    return handler ? (this->*handler)(task) : Human::RunTask(task);
}

void RivalClerk::UpdateKind() {
    const auto* building = static_cast<const Building*>(GetBuilding());
    // Away from a register the last uid stays, so IsPostedAt still answers for that one.
    if (building && building->IsCashRegister()) rv_data_->inChargedBuildingUid_ = building->uId_;
}

bool RivalClerk::Task_MoveRivalEntranceIn(Task& /*task*/) {
    flag_move_.Clear(FLAG_MOVE_TO_ENTRANCE);
    Clerk_comeRivalConvenience();
    return true;
}

void RivalClerk::Clerk_comeRivalConvenience() {
    Trace(u"Clerk_comeConvenience");
    flag_.Set(FLAG_IN_CONVENIENCE, FLAG_RIVAL);
    SetTarget(nullptr);
}

bool RivalClerk::Task_Cashier(Task& /*task*/) {
    return ServeAtRegister();
}

}  // namespace game
