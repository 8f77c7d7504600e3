#pragma once

#include "game/formkit/lists/ScrollList.h"

namespace MyFormEditor {

/// A slider for a number: its knob snaps to one of MaxNum slots.
/// Nothing in this game uses it.
class ScrollBar {
  public:
    ScrollBar(ScrollList::OrientationId orientation, int width, int height, int maxNum,
              const ScrollList::BarColors& colors = ScrollList::kDefaultBar)
        : Orientation(orientation),
          Width(width),
          Height(height),
          MaxNum(maxNum),
          Colors(colors),
          scrollValue_(-Slot()) {}

    /// -1 before the first update.
    int SelectingNum() const { return selectingNum_; }
    void SetSelectingNum(int num) { selectingNum_ = num, scrollValue_ = num * Slot(); }

    /// True when the number has changed.
    bool Update();
    void OnTouchEvent(const TouchEvent& e);
    /// It can be touched `padding` around it.
    void Draw(Graphics& g, int x, int y, int padding = 0);

    ScrollList::OrientationId Orientation;
    int Width, Height, MaxNum;
    ScrollList::BarColors Colors;

  private:
    bool IsHorizontal() const { return Orientation == ScrollList::Horizontal; }
    int Length() const { return IsHorizontal() ? Width : Height; }
    int Slot() const { return std::max(Length() / std::max(MaxNum, 1), 1); }
    int KeptOnTrack(int place) const { return std::max(std::min(place, Length() - Slot() - 2), 0); }

    int scrollValue_;  // of the knob
    int selectingNum_ = -1;
    Rect touchRectBar_;
    bool isDragged_ = false;
};

}  // namespace MyFormEditor
