#pragma once

#include "host/Input.h"

#include <cstdint>
#include <span>
#include <vector>

namespace tarvex {

class FormBase;

/// Which presses count. Whoever presses something has seen it a moment ago, so that a press which comes right
/// after the screen has changed was meant for what was there before:
///
/// - Nothing is pressed on a form that hasn't been painted on top.
/// - A form that opened by itself takes no press during its first kPauseMs.
/// - Neither does any new page for the finger or the key whose press brought it, so that a double click
///   doesn't choose on a page that nobody has seen.
///
/// A press that doesn't count is ignored until it ends.
class PressGate {
  public:
    static constexpr std::int64_t kPauseMs = 400;

    /// After each paint, with the form on top.
    void OnPainted(const FormBase* top);
    /// The form on top shows another page, with other buttons.
    void OnNewPage();

    /// Those of the frame's fingers that count.
    std::span<const host::input::Touch> Hear(std::span<const host::input::Touch> touches);
    /// Whether a key that goes down now counts.
    bool HearKey(int code);

    /// How long a finger at a place has to wait until it counts, or any press at all; in milliseconds.
    std::int64_t GetPause(float x, float y) const { return GetPause(before_.IsRepeatedAt(x, y)); }
    std::int64_t GetLongestPause() const { return GetPause(true); }

  private:
    /// The last press of a finger or a key.
    struct Press {
        float x = 0, y = 0;
        int code = kNone;

        bool IsRepeatedAt(float atX, float atY) const;
    };
    static constexpr int kNone = -1, kFinger = -2;

    std::int64_t GetPause(bool isRepeated) const;

    std::int64_t shownForm_ = -1;  // its serial
    bool openedByItself_ = false;
    std::int64_t openedAt_ = 0, changedAt_ = 0;
    Press last_, before_;       // before_: as it was when the page changed
    std::vector<int> unheard_;  // fingers, until they are lifted
    std::vector<host::input::Touch> heard_;
};

}  // namespace tarvex
