#pragma once

#include "base/port/Core.h"

#include <utility>
#include <vector>

/// Times named stretches of the frame and shows their average over each second as a table over the game. Main
/// thread. Costs next to nothing while it is off.
namespace tarvex::Profiler {

enum class Modes {
    Normal,  // a sample's time includes the samples inside it
    Unit,    // its own time only
    Flat,    // own time only, and one row for all samples of a name
};

/// Closes its sample at the end of the scope.
class [[nodiscard]] Controller {
  public:
    explicit Controller(bool enabled) noexcept : enabled_(enabled) {}
    Controller(Controller&& other) noexcept : enabled_(std::exchange(other.enabled_, false)) {}
    Controller& operator=(Controller&&) = delete;
    ~Controller() { Dispose(); }
    void Dispose() noexcept;

  private:
    bool enabled_;
};

/// While it lives nothing is measured, so that the table doesn't measure its own drawing.
class [[nodiscard]] Pause {
  public:
    Pause();
    Pause(const Pause&) = delete;
    Pause& operator=(const Pause&) = delete;
    ~Pause();

  private:
    bool enabled_, running_;
};

/// `const auto sample = Profiler::BeginSample(u"Paint");`
Controller BeginSample(const Text& name);

bool Visible();
void SetVisible(bool visible);
bool Enabled();
void SetEnabled(bool enabled);
Modes Mode();
void SetMode(Modes mode);
/// One step on: hidden, then each mode running and stopped.
void ChangePattern();

/// Called at each frame's end and about once a second.
void FrameUpdate();
void SecondUpdate();

struct Row {
    Text name;
    int depth;
    Text label;  // indented, with the average calls a frame
    Text time;   // average milliseconds a frame
};
const std::vector<Row>& Logs();
/// Milliseconds a frame in the last table, for all rows of the name.
double GetSampleTime(const Text& name);

}  // namespace tarvex::Profiler
