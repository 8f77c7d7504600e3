/*
 * Makes tasks from an id and a list of numbers and adds them to the queue, whose first task is the
 * current one.
 */
#include "game/people/HumanTask.h"

#include "base/types/Dir.h"

namespace game {

int HumanTask::Current() const noexcept {
    return First() ? First()->Id.Value : -1;
}

void HumanTask::Queue(int id, std::vector<XInt> items) {
    Add(Make<Task>(Id(id, u"ID", u"HumanTask"), std::move(items)));
}

Ref<Task> HumanTask::AddFukidashi(int id, int length, int delay) {
    return Add(Make<Task>(Id(ID_FUKIDASHI, u"ID", u"HumanTask"), std::vector<XInt>{id, length, delay}));
}

// In a building turned from its base, 0 and Dir::LEFT change places.
void HumanTask::AddDir(int dir, const TfBuilding& building) {
    AddDir(building.GetRotation() == building.GetRotationBase() ? dir : Dir::LEFT - dir);
}

}  // namespace game
