#pragma once

#include "base/port/Core.h"
#include "base/types/Point.h"
#include "framework/world/surfaces/ComponentBase.h"

#include <algorithm>

namespace tarvex::framework {

/// A position in a range, moved by the game view's scroll bar or by dragging. It draws nothing itself.
class ScrollComponent : public ComponentBase {
  public:
    enum class ScrollStyles { Swipe, ScrollBar };
    enum class Orientations { Vertical, Horizontal };

    explicit ScrollComponent(Text name = nullptr, Orientations orientation = Orientations::Vertical,
                             ScrollStyles style = ScrollStyles::Swipe, int minimum = 0, int maximum = 100,
                             int largeChange = 10);

    Text ClassName() const override { return u"ScrollComponent"; }

    Orientations Orientation;
    ScrollStyles Style;
    bool AutoSelection = true;  // the scroll bar moves the selected row, too
    bool IsScrolling = false;   // a finger drags it

    int Minimum;
    int LargeChange;  // what is seen at once
    /// At least one page.
    int Maximum() const noexcept { return std::max(maximum_, Minimum + LargeChange); }
    void SetMaximum(int maximum) noexcept { maximum_ = maximum; }

    int Value() const noexcept { return ToInt(AdjustScroll(scroll_)); }
    void SetValue(int value) noexcept { scroll_ = static_cast<float>(value); }
    float AdjustScroll(float value) const noexcept;
    /// To the beginning, at rest.
    void Reset() noexcept;

  protected:
    void OnDraw(Graphics& g, float x, float y, float width, float height) override;
    void OnUpdate() override;
    bool OnTouchEvent(TouchEvent& e) override;
    TouchValue GetTouchValue(int type, int index) override;
    bool SetTouchValue(int type, int value) override;

  private:
    void Drag(const TouchEvent& e);

    int maximum_;
    float scroll_;
    float scrollFriction_ = 0;  // the step of the next update
    bool scrollLock_ = false;   // until the finger has moved
    Point scrollOnDown_;
};

}  // namespace tarvex::framework
