/*
 * Lets a queue of tasks steer one world object. The Add methods pack their arguments into the
 * number and text lists of a task, and DoTask takes them out by the same positions, so both must
 * change together, as must the counts in IsSound. A method given by the owner sees a task before
 * the built-in handling does.
 */
#include "framework/world/WorldTaskController.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace tarvex::framework {

// The object is kept by reference and must outlive the controller.
WorldTaskController::WorldTaskController(WorldObject& object, DoTaskDelegate method) : obj_(object) {
    Init(std::move(method));
}

void WorldTaskController::Init(DoTaskDelegate method) {
    doTask_ = std::move(method);
    // The function holds this, so the controller has to stay at its address.
    SetDoTaskMethod([this](TaskController& controller, Task& task, bool& finish) {
        return DoTask(controller, task, finish);
    });
}

Ref<Task> WorldTaskController::AddMove(float x, float y, float speed) {
    return Add(Make<Task>(ID_MOVE, std::vector<XInt>(), std::vector<XLong>(), std::vector{x, y, speed}));
}

Ref<Task> WorldTaskController::AddRemove() {
    return Add(Make<Task>(ID_REMOVE));
}

Ref<Task> WorldTaskController::AddWait(int wait) {
    return Add(Make<Task>(ID_WAIT, std::vector<XInt>{wait}));
}

// The id goes where -1 marks a balloon with a text of its own, so -1 can't be used as an id here.
Ref<Task> WorldTaskController::AddFukidashi(int id, int length, int delay) {
    return Add(Make<Task>(ID_FUKIDASHI, std::vector<XInt>{id, length, delay}));
}

Ref<Task> WorldTaskController::AddFukidashi(const Text& text, int length, int delay, int color,
                                            BalloonStyles style) {
    return Add(Make<Task>(ID_FUKIDASHI, std::vector<XInt>{-1, length, delay, color, static_cast<int>(style)},
                          std::vector<XLong>(), std::vector<float>(), std::vector{text}));
}

bool WorldTaskController::DoTask(TaskController& controller, Task& task, bool& finish) {
    // What comes after its removal doesn't happen.
    if (obj_.IsDisposed()) return true;
    if (doTask_ && doTask_(controller, task, finish)) return true;
    // The owner's method may have set it before it declined the task.
    finish = false;
    switch (task.Id) {
        case ID_MOVE: {
            if (deltaTime_ <= 0) return true;
            // The speed is a percentage, less what the object has already gone in this update: a
            // move speed of 4 at 150 allows 6, and after a distance of 2 there remain 4.
            const float step = obj_.GetMoveSpeed() * port::At(task.F, 2) / 100 - obj_.MoveDistance;
            // Move takes a negative reach as a jump to the target, so a used-up step must not get
            // there. The task then stays unfinished and goes on later.
            if (step > 0) finish = obj_.Move(port::At(task.F, 0), port::At(task.F, 1), step);
            return true;
        }
        case ID_REMOVE:
            obj_.Dispose();
            finish = true;
            return true;
        case ID_WAIT:
            finish = task.Frame >= task[0];
            return true;
        case ID_FUKIDASHI:
            if (task[0] == -1) {
                obj_.SetFukidashi(Point(), port::At(task.S, 0), task[1], task[2], task[3],
                                  static_cast<BalloonStyles>(static_cast<int>(task[4])));
            } else {
                obj_.SetFukidashi(Point(), task[0], task[1], task[2]);
            }
            finish = true;
            return true;
        default:
            return false;
    }
}

bool WorldTaskController::IsSound(const Task& task) const {
    switch (task.Id) {
        case ID_MOVE:
            // A speed that is NaN would never give a step above 0, and the move would never end.
            return task.F.size() >= 3 &&
                   std::ranges::all_of(task.F, [](float f) { return std::isfinite(f); });
        case ID_WAIT:
            return task.Length() >= 1;
        case ID_FUKIDASHI:
            // A balloon by id needs three numbers; one with a text needs the color and style too,
            // and the text itself. The length is tested before the first number is read.
            return task.Length() >= 3 && (task.I[0] != -1 || (task.Length() >= 5 && !task.S.empty()));
        default:
            return true;
    }
}

void WorldTaskController::OnEndTask() {
    if (moveMidPoints_.empty()) return;
    // Puts the object at the last middle point without Move, so MoveDistance doesn't grow. The
    // list is emptied so that the end of a later task doesn't bring it back here.
    obj_.Position.X = moveMidPoints_.back().X;
    obj_.Position.Y = moveMidPoints_.back().Y;
    moveMidPoints_.clear();
}

}  // namespace tarvex::framework
