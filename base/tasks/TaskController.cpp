/*
 * Advances a chain of tasks on each Update, leaving the work itself to a handler. Tasks are linked
 * by Next, and each entry of Childs heads a further chain, so the same stepping recurses down the
 * tree. The stepping and the building methods share pointer_: Run sets it to the task it steps,
 * and Add and BeginChilds build from there. A handler can thus extend or clear the chain while it
 * runs, which is why first_ and Childs are looked at afresh after a step.
 */
#include "base/tasks/TaskController.h"

#include "base/io/StreamUtil.h"
#include "base/port/Log.h"
#include "base/port/TarvexException.h"

namespace tarvex {
namespace {

/// Calls `found` for each task with the identifier until it answers true.
template <class Found>
bool Find(Ref<Task> task, int id, Found& found) {
    // Next is followed by the loop and only children by recursion, so the depth grows with the
    // nesting, not with the length of a chain.
    for (; task; task = task->Next) {
        if (task->Id == id && found(task)) return true;
        for (const Ref<Task>& child : task->Childs) {
            if (Find(child, id, found)) return true;
        }
    }
    return false;
}

}  // namespace

void TaskController::Update() {
    if (!first_) return;
    OnBeginTask();
    // The copied reference keeps the task alive when its handler calls Clear. first_ is empty
    // then, hence the second test before moving on.
    while (first_ && Update(Ref<Task>(first_))) {
        if (first_) first_ = Ref<Task>(first_->Next);
    }
    OnEndTask();
}

/// Tells whether the task and all its children are done.
bool TaskController::Update(const Ref<Task>& task) {
    for (;;) {
        // Only an unfinished child moves the index on. A finished one gives its slot to its
        // successor: in a chain A, B, once A is done, B runs from the same slot in this frame.
        for (std::size_t i = 0; i < task->Childs.size();) {
            const Ref<Task> child = task->Childs[i];
            if (!Update(child))
                i++;
            else if (i >= task->Childs.size())
                break;
            else if (child->Next)
                task->Childs[i] = child->Next;
            else
                task->Childs.erase(task->Childs.begin() + static_cast<std::ptrdiff_t>(i));
        }
        if (task->IsFinished()) return task->Childs.empty();
        // Noted before the handler runs. If it adds the first children, the loop goes round: they
        // are stepped, and this task runs once more after them unless it has ended.
        const bool hadChilds = !task->Childs.empty();
        const bool finish = Run(task);
        // Children that it has just got make their first move in this frame.
        if (finish || hadChilds || task->Childs.empty()) return task->IsFinished() && task->Childs.empty();
    }
}

/// Tells whether the task ended by this run.
bool TaskController::Run(const Ref<Task>& task) {
    pointer_ = task;
    // This holds for an exception too; otherwise a later Add from outside a step would go behind
    // this task instead of to the end.
    const port::Finally clear([this] { pointer_.Reset(); });
    task->Frame++;
    task->Count++;
    if (task->Paint && task->Paint->AutoReset) task->Paint->Reset();
    task->FrameChecker.Init(*task);
    // Without a handler a task ends at its first run.
    bool finish = !DoTask;
    try {
        if (DoTask) DoTask(*this, *task, finish);
    } catch (const std::exception& error) {
        Log::Info(Concat(u"タスクの実行に失敗しました:", *task, u" : ", port::Describe(error)));
        throw;
    }
    // The task is only marked here. The callers unlink it, once its children are gone.
    if (finish) Remove(*task);
    return finish;
}

// As pointer_ moves to the new task, the order of the calls is kept: while A runs in front of B,
// adding C and then D gives A, C, D, B. BeginInsert holds for one task; the next ones follow
// behind that one.
Ref<Task> TaskController::Add(Ref<Task> task) {
    if (beginInsert_) {
        beginInsert_ = false;
        if (first_) task->Next = first_;
        first_ = task;
    } else if (!first_) {
        first_ = task;
    } else if (pointer_) {
        task->Next = pointer_->Next;
        pointer_->Next = task;
    } else {
        Last()->Next = task;
    }
    pointer_ = task;
    return task;
}

void TaskController::BeginChilds() {
    if (!first_) Add(Make<Task>());
    if (!pointer_) pointer_ = first_;
    stack_.push_back(pointer_);
    // A blank task heads the new chain, so that Add has something to link behind. The parent waits
    // on the stack, which lets these calls nest.
    pointer_ = pointer_->Childs.emplace_back(Make<Task>());
}

void TaskController::EndChilds() {
    if (stack_.empty()) return;
    pointer_ = stack_.back();
    stack_.pop_back();
}

void TaskController::Clear() {
    first_.Reset();
    pointer_.Reset();
}

Ref<Task> TaskController::Last() const {
    Ref<Task> task = first_;
    while (task && task->Next)
        task = Ref<Task>(task->Next);
    return task;
}

int TaskController::GetTotal() const noexcept {
    int total = 0;
    for (const Task* task = first_.Get(); task; task = task->Next.Get())
        total++;
    return total;
}

Ref<Task> TaskController::Search(int id) const {
    Ref<Task> result;
    const auto found = [&](const Ref<Task>& task) {
        result = task;
        return true;
    };
    Find(first_, id, found);
    return result;
}

std::vector<Ref<Task>> TaskController::SearchAll(int id) const {
    std::vector<Ref<Task>> all;
    const auto found = [&](const Ref<Task>& task) {
        all.push_back(task);
        // Answering false makes Find go on, where Search stops at the first match.
        return false;
    };
    Find(first_, id, found);
    return all;
}

void TaskController::Serialize(OutputStream& stream) const {
    StreamUtil::WriteBoolean(stream, !Empty());
    if (first_) first_->Serialize(stream);
}

void TaskController::Deserialize(InputStream& stream) {
    if (!StreamUtil::ReadBoolean(stream)) return;
    // Both may refer to the old chain, and tasks added behind those would not be part of the new
    // one.
    pointer_.Reset();
    stack_.clear();
    first_ = Make<Task>();
    first_->Deserialize(stream);
    CheckChain(first_.Get());
}

void TaskController::CheckChain(const Task* task) const {
    for (; task; task = task->Next.Get()) {
        // A finished task isn't given to the handler again, so only its children are checked.
        if (!task->IsFinished() && !IsSound(*task)) throw IllegalFileException(Concat(u"the task ", *task));
        for (const Ref<Task>& child : task->Childs)
            CheckChain(child.Get());
    }
}

Text TaskController::ToString() const {
    port::TextBuilder lines;
    int index = 0;
    for (const Task* task = first_.Get(); task; task = task->Next.Get()) {
        if (index > 0) lines.Add(u'\n');
        lines.Add(u"[").Add(index++).Add(u"] ").Add(*task);
    }
    return lines.Build();
}

}  // namespace tarvex
