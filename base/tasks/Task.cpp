/*
 * Saves and restores tasks with their successors, children, options and paint values. Write and
 * Read go along a chain in a loop and call themselves only for children, so chains may be long
 * while nesting is limited. Both must handle the fields in the same order, since nothing in the
 * stream names them. Class names of options are stored as TextTable numbers, so the user texts
 * must be saved after the tasks and loaded before them.
 */
#include "base/tasks/Task.h"

#include "base/io/StreamUtil.h"
#include "base/port/TarvexException.h"
#include "base/resources/TextTable.h"

namespace tarvex {
namespace {

// Depths 0 to 200 are accepted. The limit keeps damaged data from using up the stack, and Write
// has it too, so that it stores nothing that Read would refuse for its depth.
constexpr int kDeepest = 200;

/// Tasks without arguments of a kind store none.
template <class T>
void WriteArguments(OutputStream& stream, const std::vector<T>& list) {
    if (list.empty())
        StreamUtil::WriteInt(stream, -1);
    else
        StreamUtil::WriteArray(stream, list);
}

void WriteOption(OutputStream& stream, const Ref<TaskOption>& option) {
    // An option of another kind is stored like none, and the task comes back without it.
    const Ref<StoredTaskOption> stored = As<StoredTaskOption>(option);
    StreamUtil::WriteBoolean(stream, static_cast<bool>(stored));
    if (!stored) return;
    StreamUtil::WriteInt(stream, TextTable::Regist(stored->ClassName()));
    StreamUtil::WriteObject(stream, stored.Get());
}

Ref<TaskOption> ReadOption(InputStream& stream) {
    if (!StreamUtil::ReadBoolean(stream)) return nullptr;
    const Text name = TextTable::Get(StreamUtil::ReadInt(stream));
    const auto& classes = StoredTaskOption::Classes();
    // Checked before Create, so that an unknown name is reported as damaged data.
    if (!classes.Find(name)) throw IllegalFileException(Concat(u"task with an unknown option ", name));
    // WriteObject's own flag for a null object. It is read by hand because the object is created
    // by its name here.
    if (!StreamUtil::ReadBoolean(stream)) return nullptr;
    const Ref<StoredTaskOption> option = classes.Create(name);
    option->Deserialize(stream);
    return option;
}

}  // namespace

port::ClassRegistry<StoredTaskOption>& StoredTaskOption::Classes() {
    // Built at the first call, so classes can be entered while other static objects are still
    // being set up.
    static port::ClassRegistry<StoredTaskOption> classes;
    return classes;
}

void Task::PaintInfo::Reset() noexcept {
    Pos = PointF();
    Seb = Frame = Dir = State = -1;
}

void Task::PaintInfo::Serialize(OutputStream& stream) const {
    StreamUtil::WriteValue<PointF>(stream, Pos);
    for (const int number : {Seb, Frame, Dir, State})
        StreamUtil::WriteInt(stream, number);
    WriteArguments(stream, Args);
    StreamUtil::WriteBoolean(stream, AutoReset);
}

void Task::PaintInfo::Deserialize(InputStream& stream) {
    Pos = StreamUtil::ReadValue<PointF>(stream);
    for (int* number : {&Seb, &Frame, &Dir, &State})
        *number = StreamUtil::ReadInt(stream);
    Args = StreamUtil::ReadArray<int>(stream);
    AutoReset = StreamUtil::ReadBoolean(stream);
}

/// One after the other: a long chain must not end in as many nested destructors.
Task::~Task() {
    Ref<Task> next = std::move(Next);
    // Takes the successor out before the task goes, so that task's destructor finds no chain to
    // follow. The walk stops at a task that someone else still holds, which keeps the rest of the
    // chain alive.
    while (next && next.Shared().use_count() == 1)
        next = Ref<Task>(std::move(next->Next));
}

Text Task::ToString() const {
    return Concat(u"[", Id, u",Frame=", Frame, u"] ");
}

// A task is stored as its values, its whole successor, its children and what it paints. So the values of a
// chain come first, and then the rest of each task, the last one's first.

void Task::Write(OutputStream& stream, int depth) const {
    if (depth > kDeepest) throw port::InvalidOperationException(u"tasks nested too deeply");
    std::vector<const Task*> chain;
    for (const Task* task = this; task; task = task->Next.Get()) {
        chain.push_back(task);
        StreamUtil::WriteObject(stream, task->Id);
        StreamUtil::WriteInt(stream, task->Frame);
        StreamUtil::WriteInt(stream, task->Count);
        WriteArguments(stream, task->I);
        WriteArguments(stream, task->L);
        WriteArguments(stream, task->F);
        WriteArguments(stream, task->S);
        WriteOption(stream, task->Opt);
        StreamUtil::WriteBoolean(stream, static_cast<bool>(task->Next));
    }
    // For a chain A, B, C the stream holds the values of A, B and C, then the children and paint
    // of C, B and A. Read keeps the same kind of list to match them up.
    for (; !chain.empty(); chain.pop_back()) {
        const Task& task = *chain.back();
        StreamUtil::WriteInt(stream, static_cast<int>(task.Childs.size()));
        for (const Ref<Task>& child : task.Childs)
            child->Write(stream, depth + 1);
        StreamUtil::WriteBoolean(stream, task.Paint.has_value());
        if (task.Paint) task.Paint->Serialize(stream);
    }
}

// Fills the task in place, so an exception leaves it partly read. FrameChecker isn't in the stream
// and needs a new Init.
void Task::Read(InputStream& stream, int depth) {
    if (depth > kDeepest) throw IllegalFileException(u"tasks nested too deeply");
    std::vector<Task*> chain;
    for (Task* task = this; task; task = task->Next.Get()) {
        chain.push_back(task);
        task->Id = StreamUtil::ReadObject<tarvex::Id>(stream);
        task->Frame = StreamUtil::ReadInt(stream);
        task->Count = StreamUtil::ReadInt(stream);
        task->I = StreamUtil::ReadArray<XInt>(stream);
        task->L = StreamUtil::ReadArray<XLong>(stream);
        task->F = StreamUtil::ReadArray<float>(stream);
        task->S = StreamUtil::ReadArray<Text>(stream);
        task->Opt = ReadOption(stream);
        // The new empty task is what the next turn of the loop fills; without a successor the loop
        // ends.
        task->Next = StreamUtil::ReadBoolean(stream) ? Make<Task>() : nullptr;
    }
    for (; !chain.empty(); chain.pop_back()) {
        Task& task = *chain.back();
        const int count = ReadCount(stream, 1);
        // Clears what a reused task still holds, as the loop below only adds children and the
        // paint is only set when the stream has one.
        task.Childs.clear();
        for (int i = 0; i < count; i++)
            task.Childs.emplace_back(Make<Task>())->Read(stream, depth + 1);
        task.Paint.reset();
        if (StreamUtil::ReadBoolean(stream)) task.Paint.emplace().Deserialize(stream);
    }
}

}  // namespace tarvex
