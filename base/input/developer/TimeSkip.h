#pragma once

#include <cstdint>
#include <optional>

namespace tarvex {

class FormBase;
class Graphics;
class SurfaceBase;

/// A quick click and a second press that is held: the game's clock runs ahead, faster and faster.
class TimeSkip {
  public:
    /// Once a step of the forms. Another form on top ends it.
    void Update(const FormBase* top);
    void Press(const FormBase* top);
    void Release();
    bool IsRunning() const noexcept { return running_; }
    /// How far it has run, in the middle of the surface.
    void Draw(Graphics& g, const SurfaceBase& surface) const;

  private:
    std::optional<std::int64_t> pressed_, released_;  // the first click
    bool running_ = false;
    int steps_ = 0;
    std::int64_t form_ = 0;       // the serial of the top form when it began
    std::int64_t beginTime_ = 0;  // by the game's clock
};

}  // namespace tarvex
