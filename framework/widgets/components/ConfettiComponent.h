#pragma once

#include "base/port/Core.h"
#include "framework/world/surfaces/ComponentBase.h"

#include <vector>

namespace tarvex::framework {

/// Confetti that falls through the component's rectangle.
/// Nothing in this game uses it.
class ConfettiComponent : public ComponentBase {
  public:
    explicit ConfettiComponent(Text name);

    Text ClassName() const override { return u"ConfettiComponent"; }

    bool Fade = true;  // near the lower edge

    void AddConfetti(int x, int y);
    /// A cloud above the rectangle, which falls in.
    void MakeConfettis();

  protected:
    void OnDraw(Graphics& g, float x, float y, float width, float height) override;
    void OnUpdate() override;

  private:
    struct Confetti {
        int X, Y;
        int Color;  // a frame of the sheet
        int Frame;  // 0 to 59: how it sways
        bool Flip;
    };
    std::vector<Confetti> confettis_;
};

}  // namespace tarvex::framework
