#pragma once

#include "base/io/ISerializable.h"
#include "base/resources/Id.h"
#include "base/types/Masked.h"
#include "base/types/Point.h"

#include <optional>
#include <vector>

namespace tarvex {

class Task;

/// Splits a task's run into segments of frames that follow one another: each call of Check or End declares
/// the next one.
class TaskFrameChecker {
  public:
    int Frame = 0;   // counted from the start of the segment declared last
    int Length = 0;  // of all segments declared in this run

    void Init(const Task& task) noexcept;
    /// True while the task is in the segment; a segment of length 0 is its one frame.
    bool Check(int length) noexcept {
        Next(length);
        return length != 0 ? 0 <= Frame && Frame < length : Frame == 0;
    }
    /// True once the task has reached the segment.
    bool End(int length) noexcept {
        Next(length);
        return length != 0 ? Frame >= 0 : Frame == 0;
    }
    /// True when all segments are over.
    bool IsFinished() const noexcept { return *taskFrame_ >= Length; }
    operator int() const noexcept { return Frame; }

  private:
    void Next(int length) noexcept {
        Frame = left_;
        left_ -= length;
        Length += length;
    }

    static constexpr int kNoTask = 0;
    const int* taskFrame_ = &kNoTask;  // a handler may set it back
    int left_ = 0;                     // of the frame that the run began with, behind the segments so far
};

/// Whatever else a handler needs for a task. It isn't saved with the task.
class TaskOption {
  public:
    virtual ~TaskOption() = default;
};

/// An option that is saved. Its class is entered in Classes() under its ClassName().
class StoredTaskOption : public TaskOption, public ISerializable {
  public:
    virtual Text ClassName() const = 0;
    static port::ClassRegistry<StoredTaskOption>& Classes();
};

/// One step of a scripted behaviour, such as walking to a point or waiting.
class Task : public ISerializable {
  public:
    /// What the owner draws for the task.
    struct PaintInfo {
        PointF Pos;
        int Seb = -1;
        int Frame = -1;
        int Dir = -1;
        int State = -1;
        std::vector<int> Args;
        bool AutoReset = true;  // before each run of the task

        PaintInfo() noexcept {}  // not defaulted: clang wouldn't see it in time for the optional below
        /// Args and AutoReset stay.
        void Reset() noexcept;
        void SetSeb(int seb, int frame) noexcept { Seb = seb, Frame = frame; }
        PaintInfo& SetArgs(std::vector<int> args) noexcept {
            Args = std::move(args);
            return *this;
        }
        void Serialize(OutputStream& stream) const;
        void Deserialize(InputStream& stream);
    };

    tarvex::Id Id = tarvex::Id::Empty;  // the empty one marks a task that is finished or was removed
    int Frame = -1;                     // 0 in the first run; a handler may set it back
    int Count = -1;                     // the same, never set back
    std::vector<XInt> I;
    std::vector<XLong> L;
    std::vector<float> F;
    std::vector<Text> S;
    Ref<TaskOption> Opt;
    Ref<Task> Next;
    std::vector<Ref<Task>> Childs;  // the first tasks of the chains that run before it
    std::optional<PaintInfo> Paint;
    TaskFrameChecker FrameChecker;

    Task() = default;
    explicit Task(tarvex::Id id, std::vector<XInt> i = {}, std::vector<XLong> l = {},
                  std::vector<float> f = {}, std::vector<Text> s = {}, Ref<TaskOption> opt = nullptr)
        : Id(std::move(id)),
          I(std::move(i)),
          L(std::move(l)),
          F(std::move(f)),
          S(std::move(s)),
          Opt(std::move(opt)) {}
    ~Task() override;

    XInt& operator[](int index) { return port::At(I, index); }
    int Length() const noexcept { return static_cast<int>(I.size()); }
    bool IsFinished() const noexcept { return Id == tarvex::Id::Empty; }

    /// With everything that follows it. Deserialize throws IllegalFileException for damaged data.
    void Serialize(OutputStream& stream) const override { Write(stream, 0); }
    void Deserialize(InputStream& stream) override { Read(stream, 0); }
    Text ToString() const;

  private:
    void Write(OutputStream& stream, int depth) const;
    void Read(InputStream& stream, int depth);
};

inline void TaskFrameChecker::Init(const Task& task) noexcept {
    taskFrame_ = &task.Frame;
    Frame = left_ = task.Frame;
    Length = 0;
}

}  // namespace tarvex
