/*
 * Keeps a tree of named records and a stack of the samples now open. BeginSample finds or adds the
 * record, starts its clock and pushes it; the end of the Controller pauses and pops it.
 * FrameUpdate moves each record's time into a total and empties the stack, and SecondUpdate turns
 * the totals into the rows of Logs. A sample has to close before the frame's end and after those
 * opened inside it, because closing pops whatever is innermost.
 */
#include "base/port/Profiler.h"

#include "base/port/Extensions.h"
#include "base/port/strings/JNumber.h"
#include "host/Clock.h"

#include <memory>

namespace tarvex {
namespace {

struct Record {
    Text name;
    int rank = 0;
    std::vector<std::unique_ptr<Record>> childs{};  // in the order of their first use

    std::int64_t elapsed = 0;  // in this frame, without the running stretch
    std::int64_t startedAt = 0;
    bool isRunning = false;

    int call = 0;  // these since the last table
    std::int64_t secondTicks = 0;
    int secondCount = 0;

    void Start() {
        if (isRunning) return;
        startedAt = host::clock::Ticks();
        isRunning = true;
    }
    void Pause() {
        // Elapsed has to be read while isRunning still holds, or the running stretch would be
        // lost.
        elapsed = Elapsed();
        isRunning = false;
    }
    std::int64_t Elapsed() const { return isRunning ? elapsed + host::clock::Ticks() - startedAt : elapsed; }
};

bool visible_ = false;
bool enabled_ = false;
Profiler::Modes mode_ = Profiler::Modes::Normal;
std::vector<std::unique_ptr<Record>> records_;
std::vector<Record*> stacks_;  // the open samples, the innermost last
std::vector<Profiler::Row> logs_;

Record& FindOrAdd(std::vector<std::unique_ptr<Record>>& records, const Text& name, int rank) {
    for (const auto& record : records) {
        if (record->name == name) return *record;
    }
    return *records.emplace_back(new Record{name, rank});
}

void EndFrame(const std::vector<std::unique_ptr<Record>>& records) {
    for (const auto& record : records) {
        record->Pause();
        record->secondTicks += std::exchange(record->elapsed, 0);
        // Frames without a call count too, so the table shows averages over frames, not over
        // calls.
        ++record->secondCount;
        EndFrame(record->childs);
    }
}

void AddRows(const std::vector<std::unique_ptr<Record>>& records) {
    for (const auto& record : records) {
        if (record->call == 0) continue;
        const std::int64_t ticks = std::exchange(record->secondTicks, 0) + record->Elapsed();
        const int frames = std::exchange(record->secondCount, 0);
        const int calls = std::exchange(record->call, 0);
        // Whole division: 150 calls in 60 frames show as 2, and 30 calls as 0, which leaves the
        // row out unless it takes at least 1 ms a frame.
        const int count = frames > 0 ? calls / frames : 0;
        const double time = frames > 0 ? static_cast<double>(ticks / frames) * 1000 /
                                             static_cast<double>(host::clock::kTicksPerSecond)
                                       : 0;
        if (count > 0 || time >= 1) {
            const Text indent(std::u16string(static_cast<std::size_t>(record->rank), u'\u3000'));
            logs_.push_back({record->name, record->rank, Concat(indent, record->name, u" (", count, u")"),
                             Extensions::ToString(time, 3, 2)});
        }
        AddRows(record->childs);
    }
}

void Reset() {
    records_.clear();
    stacks_.clear();
    logs_.clear();
}

void EndSample() {
    if (!enabled_ || stacks_.empty()) return;
    stacks_.back()->Pause();
    stacks_.pop_back();
    // In Unit and Flat the outer sample was stopped meanwhile and goes on now. If it runs 2 ms,
    // then 3 ms inside an inner one and 1 ms more, Normal gives it 6 ms and the others 3.
    if (mode_ != Profiler::Modes::Normal && !stacks_.empty()) stacks_.back()->Start();
}

}  // namespace

void Profiler::Controller::Dispose() noexcept {
    if (std::exchange(enabled_, false)) EndSample();
}

// Samples begun while this lives get a disabled Controller, so their end pops nothing even after
// measuring resumes.
Profiler::Pause::Pause()
    : enabled_(std::exchange(tarvex::enabled_, false)),
      running_(!stacks_.empty() && stacks_.back()->isRunning) {
    if (running_) stacks_.back()->Pause();
}

Profiler::Pause::~Pause() {
    tarvex::enabled_ = enabled_;
    if (running_ && !stacks_.empty()) stacks_.back()->Start();
}

Profiler::Controller Profiler::BeginSample(const Text& name) {
    if (!enabled_) return Controller(false);
    Record* outer = stacks_.empty() ? nullptr : stacks_.back();
    const bool isNested = outer && mode_ != Modes::Flat;
    Record& record =
        isNested ? FindOrAdd(outer->childs, name, outer->rank + 1) : FindOrAdd(records_, name, 0);
    // This comes before Start because in Flat a sample inside one of its own name shares its
    // record: the Start would do nothing on the running record, and the Pause would then stop it.
    if (outer && mode_ != Modes::Normal) outer->Pause();
    record.Start();
    ++record.call;
    stacks_.push_back(&record);
    return Controller(true);
}

bool Profiler::Visible() {
    return visible_;
}

void Profiler::SetVisible(bool visible) {
    visible_ = visible;
    if (visible) Reset();
}

bool Profiler::Enabled() {
    return enabled_;
}

void Profiler::SetEnabled(bool enabled) {
    enabled_ = enabled;
    if (enabled) Reset();
}

Profiler::Modes Profiler::Mode() {
    return mode_;
}

void Profiler::SetMode(Modes mode) {
    mode_ = mode;
    Reset();
}

// The steps are Normal, Unit and Flat, each running and then stopped, and then hidden. Stopping
// doesn't reset, so the last table stays readable.
void Profiler::ChangePattern() {
    if (!visible_) {
        SetVisible(true);
        SetMode(Modes::Normal);
        SetEnabled(true);
    } else if (enabled_) {
        SetEnabled(false);
    } else if (mode_ == Modes::Flat) {
        SetMode(Modes::Normal);
        SetVisible(false);
    } else {
        SetMode(mode_ == Modes::Normal ? Modes::Unit : Modes::Flat);
        SetEnabled(true);
    }
}

void Profiler::FrameUpdate() {
    if (!enabled_) return;
    EndFrame(records_);
    stacks_.clear();
}

void Profiler::SecondUpdate() {
    if (!enabled_) return;
    logs_.clear();
    AddRows(records_);
}

const std::vector<Profiler::Row>& Profiler::Logs() {
    return logs_;
}

double Profiler::GetSampleTime(const Text& name) {
    double time = 0;
    for (const Row& row : logs_) {
        // The printed time is parsed back, so the sum is as coarse as the table.
        if (row.name == name) time += port::Parse<double>(row.time);
    }
    return time;
}

}  // namespace tarvex
