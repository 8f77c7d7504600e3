#pragma once

#include "base/graphics/Balloon.h"
#include "base/port/Core.h"
#include "base/tasks/TaskController.h"
#include "base/types/Point.h"
#include "framework/world/WorldObject.h"

#include <vector>

namespace tarvex::framework {

/// The tasks of a world object: it walks, waits, speaks and goes away. The owner's handler is asked first.
class WorldTaskController : public TaskController {
  public:
    static constexpr Id ID_MOVE{10000, u"ID_MOVE", u"tarvex.framework.WorldTaskController"};
    static constexpr Id ID_REMOVE{10001, u"ID_REMOVE", u"tarvex.framework.WorldTaskController"};
    static constexpr Id ID_WAIT{10002, u"ID_WAIT", u"tarvex.framework.WorldTaskController"};
    static constexpr Id ID_FUKIDASHI{10003, u"ID_FUKIDASHI", u"tarvex.framework.WorldTaskController"};

    /// The object owns it.
    explicit WorldTaskController(WorldObject& object, DoTaskDelegate method = nullptr);
    /// A derived class puts its own handler in front.
    void Init(DoTaskDelegate method);

    /// At that percentage of the object's speed; moves share the way of an update.
    virtual Ref<Task> AddMove(float x, float y, float speed = 100);
    virtual Ref<Task> AddRemove();
    virtual Ref<Task> AddWait(int wait);
    virtual Ref<Task> AddFukidashi(int id, int length, int delay = 0);
    virtual Ref<Task> AddFukidashi(const Text& text, int length, int delay = 0, int color = Balloon::Blue,
                                   BalloonStyles style = BalloonStyles::Normal);

    /// One step of a task; true when it knows the task.
    bool DoTask(TaskController& controller, Task& task, bool& finish);

  protected:
    void OnBeginTask() override { deltaTime_ = 1; }
    void OnEndTask() override;
    bool IsSound(const Task& task) const override;

    WorldObject& obj_;
    float deltaTime_ = 1;                // moves wait while it is 0
    std::vector<PointF> moveMidPoints_;  // the object ends the step at the last one

  private:
    DoTaskDelegate doTask_;
};

}  // namespace tarvex::framework
