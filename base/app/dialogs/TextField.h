#pragma once

#include "base/port/Core.h"
#include "host/Gpu.h"

#include <cstdint>
#include <utility>

namespace tarvex {

class Graphics;

/// One line that the player types, with a cursor and a marked part. It is shown as it is typed: neither
/// translated nor searched for tags.
class TextField {
  public:
    /// With the cursor at the end.
    void SetText(const Text& text);
    const Text& GetText() const noexcept { return text_; }
    /// Where the cursor was drawn, in units from the left.
    float CursorX() const { return WidthTo(cursor_) - scroll_; }
    /// From one index to another.
    std::pair<int, int> Marked() const noexcept { return std::minmax(cursor_, anchor_); }

    /// In place of what is marked. Line feeds become blanks, other invisible characters are left out.
    void Insert(const Text& text);
    /// What is marked, else the letter before the cursor or the one after it.
    void Erase(bool after);
    /// The part between the cursor's old place and the new one may be marked.
    void MoveTo(int index, bool marks);
    void Step(bool forward, bool marks) { MoveTo(forward ? Next(cursor_) : Before(cursor_), marks); }

    /// Once a frame: what is typed, the keys that edit, and the clipboard. True when there was any of it.
    bool TakeKeys();
    /// Within a field that lies there on the screen, at so many pixels a unit. True when a finger went down
    /// on it: it places the cursor, and marks on its way.
    bool TakeFingers(const host::gpu::RectF& onScreen, float scale);
    /// From the top left corner of the field, with a cursor if it has the focus.
    void Draw(Graphics& g, float x, float y, float width, float height, bool focus);

    static constexpr int FONT_SIZE = 20;

  private:
    int Next(int index) const;
    int Before(int index) const;
    bool IsRepeated(int key);
    bool TakeShortcuts();
    float WidthTo(int index) const;
    int IndexAt(float x) const;

    Text text_ = u"";
    int cursor_ = 0, anchor_ = 0;
    float scroll_ = 0;  // units by which the text is moved to the left
    int finger_ = -1;
    int repeatedKey_ = 0;
    std::int64_t nextRepeat_ = 0, blinkStart_ = 0;
};

/// A text without control characters and those that only steer others: nobody can see or erase them. A line
/// feed or a TAB becomes a blank.
Text WithoutInvisible(const Text& text);

}  // namespace tarvex
