#pragma once

#include "base/tasks/Task.h"

#include <functional>

namespace tarvex {

/// Runs a chain of tasks, a step a frame: the first task until its handler reports it finished, then the next
/// one, in the same frame. The child chains of a task run before it.
class TaskController : public ISerializable {
  public:
    /// Does one step of a task; sets `finish` to end it. The controller ignores the result.
    using DoTaskDelegate = std::function<bool(TaskController& controller, Task& task, bool& finish)>;

    explicit TaskController(DoTaskDelegate method = nullptr) : DoTask(std::move(method)) {}

    void SetDoTaskMethod(DoTaskDelegate method) { DoTask = std::move(method); }

    void Update();

    /// Behind the running task and what was added in this step, or else at the end.
    virtual Ref<Task> Add(Ref<Task> task);
    /// The next task added goes to the front.
    void BeginInsert() noexcept { beginInsert_ = true; }
    /// What is added from here to EndChilds becomes a child chain of the running task, or of the one added
    /// last.
    void BeginChilds();
    void EndChilds();
    /// It isn't run again and leaves when its children are done.
    static void Remove(Task& task) { task.Id = Id::Empty; }
    virtual void Clear();

    const Ref<Task>& First() const noexcept { return first_; }
    Id FirstId() const { return first_ ? first_->Id : Id::Empty; }
    Ref<Task> Last() const;
    bool Empty() const noexcept { return !first_; }
    /// Without children.
    int GetTotal() const noexcept;
    /// By the value of the identifier: a task, then its children, then what follows it.
    Ref<Task> Search(int id) const;
    std::vector<Ref<Task>> SearchAll(int id) const;

    void Serialize(OutputStream& stream) const override;
    void Deserialize(InputStream& stream) override;
    Text ToString() const;

  protected:
    /// Around each step of a controller that has tasks.
    virtual void OnBeginTask() {}
    virtual void OnEndTask() {}
    /// Whether a task that was read has all that its handler will ask of it. If one hasn't, the data is
    /// damaged.
    virtual bool IsSound(const Task& /*task*/) const { return true; }

  private:
    bool Update(const Ref<Task>& task);
    bool Run(const Ref<Task>& task);
    void CheckChain(const Task* task) const;

    Ref<Task> first_;
    Ref<Task> pointer_;  // new tasks go behind it
    std::vector<Ref<Task>> stack_;
    bool beginInsert_ = false;
    DoTaskDelegate DoTask;
};

}  // namespace tarvex
