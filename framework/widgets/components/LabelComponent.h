#pragma once

#include "base/port/Core.h"
#include "base/types/Rect.h"
#include "framework/world/surfaces/ComponentBase.h"

namespace tarvex::framework {

/// A line of text at its position, or a text in a box when it has a width.
/// Nothing in this game uses it.
class LabelComponent : public ComponentBase {
  public:
    LabelComponent(tarvex::Text name, tarvex::Text text);

    tarvex::Text ClassName() const override { return u"LabelComponent"; }

    tarvex::Text Text;
    int Anchor = 0;  // Graphics::ANCHOR_*
    int FontSize = 12;
    bool IsBold = false, IsShadow = false;
    int BoldColor = 0;
    RectF BackMargin{-1, -1, 2, 2};  // of the background, which is drawn when it has a colour

  protected:
    void OnDraw(Graphics& g, float x, float y, float width, float height) override;
};

}  // namespace tarvex::framework
