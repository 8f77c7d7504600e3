#pragma once

#include "host/Gpu.h"

#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace host::dialogs {

/// For so long something new hasn't been seen: what is pressed meanwhile was meant for what was there before.
inline constexpr std::int64_t kUnseenMs = 400;

inline bool Holds(const gpu::RectF& area, float x, float y) {
    return x >= area.x && x < area.x + area.width && y >= area.y && y < area.y + area.height;
}

/// Follows the finger that went down on one of several areas. It presses that one when it is lifted there: a
/// finger that comes from elsewhere, or that was down already, presses none.
class Press {
  public:
    /// The index of the area that is pressed in this frame, or -1.
    int Poll(std::span<const gpu::RectF> areas);
    /// The one that looks pressed, or -1.
    int Held() const noexcept { return isOver_ ? held_ : -1; }

  private:
    int finger_ = -1, held_ = -1;
    bool isOver_ = false;
};

/// A message with buttons that lies over the whole game: what it says, and what the player does on it.
/// Whoever draws it tells where its parts lie, in pixels of the screen from the bottom left corner.
class MessageBox {
  public:
    /// The last button is the one that changes nothing: the focus begins there, and Escape presses it.
    MessageBox(std::u16string title, std::u16string message, std::vector<std::u16string> buttons);

    const std::u16string& Title() const noexcept { return title_; }
    const std::u16string& Message() const noexcept { return message_; }
    const std::vector<std::u16string>& Buttons() const noexcept { return buttons_; }

    /// The button that is pressed in this frame, or -1. Once a frame.
    int Poll();

    int Focus() const noexcept { return focus_; }
    /// The player uses the keys, so the focus is to be seen.
    bool ShowsFocus() const;
    int Held() const noexcept { return press_.Held(); }
    /// By how many pixels the message is moved up.
    float Scroll() const noexcept { return scroll_; }

    void Place(std::size_t button, const gpu::RectF& area) { areas_.at(button) = area; }
    /// Pixels of the message that find no room, and the height of a line.
    void PlaceMessage(float hidden, float lineHeight);

  private:
    int PollKeys();
    void ScrollMessage();

    std::u16string title_, message_;
    std::vector<std::u16string> buttons_;
    std::vector<gpu::RectF> areas_;
    Press press_;
    int focus_;
    float scroll_ = 0, hidden_ = 0, lineHeight_ = 0;
    std::int64_t rests_;  // until then it can't be pressed
};

}  // namespace host::dialogs
