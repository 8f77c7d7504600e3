/*
 * Builds the tasks of a person's list and judges whether a task holds enough values for its
 * handler. The simple Add methods go through Queue, while AddFukidashi makes its own task because
 * it hands it back. The counts in IsSound must follow what the handlers read.
 */
#include "game/store/people/HumanTask.h"

#include "base/types/Dir.h"
#include "framework/map/TfBuilding.h"
#include "game/data/Data.h"

namespace game {

int HumanTask::Current() const noexcept {
    return First() ? First()->Id.Value : -1;
}

bool HumanTask::IsSound(const Task& task) const {
    static constexpr auto kNumbers = [] {
        std::array<int, ID_END> count{};
        for (const int id : {ID_STATE, ID_IDLE, ID_FLAG_MOVE_ON})
            count[id] = 1;
        for (const int id :
             {ID_MOVE_TO_CHIP, ID_MOVE_ENTRANCE_IN, ID_MOVE_ENTRANCE_OUT, ID_BUILDING_LINE_PRI,
              ID_BUILDING_LINE, ID_MOVE_IMPOSSIBLE_GROUND, ID_BUILDING_USE_TERMINAL, ID_BUILDING_USE,
              ID_PAYMENT, ID_MOVE_IMPOSSIBLE_PAYMENT, ID_EAT, ID_MOVE_TOILET_IN, ID_MOVE_TOILET_OUT,
              ID_RIVAL_MOVE_ENTRANCE_IN, ID_RIVAL_MOVE_ENTRANCE_OUT, ID_MOVE_BREAK_IN, ID_MOVE_BREAK_OUT,
              ID_MOVE_IMPOSSIBLE_CLERK})
            count[id] = 2;
        for (const int id : {ID_FUKIDASHI, ID_MOVE_TO_GOAL_POS, ID_BUY_ITEM})
            count[id] = 3;
        count[ID_DELIVERY] = 4;
        return count;
    }();
    const int id = task.Id;
    // Must come before the table is indexed; other numbers are left to the base class.
    if (id < 0 || id >= ID_END) return MapTaskController::IsSound(task);
    // Surplus values pass. A number without an entry has count 0 and needs none.
    if (task.Length() < kNumbers[id]) return false;
    if (id == ID_FUKIDASHI) return Data::fukidashiData.Find(task.I[0]) != nullptr;
    return id != ID_MOVE_TO_CHIP || task.I[0] < Data::chipModel.Size();
}

void HumanTask::Queue(int id, std::vector<XInt> items) {
    Add(Make<Task>(Id(id, u"ID", u"game.HumanTask"), std::move(items)));
}

Ref<Task> HumanTask::AddFukidashi(int id, int length, int delay) {
    return Add(Make<Task>(Id(ID_FUKIDASHI, u"ID", u"game.HumanTask"), std::vector<XInt>{id, length, delay}));
}

void HumanTask::AddDir(int dir, const TfBuilding& building) {
    // Mirroring swaps the ends: Dir::LEFT becomes 0 and 0 becomes Dir::LEFT.
    AddDir(building.GetRotation() == building.GetRotationBase() ? dir : Dir::LEFT - dir);
}

}  // namespace game
