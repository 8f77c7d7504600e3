#pragma once

#include "base/graphics/text/TextLayout.h"
#include "game/formkit/Kit.h"

namespace MyFormEditor {

class MyTextLayout : public tarvex::TextLayout {
  public:
    int GetMaxPage() const { return GetRenderingHeight() > 0 ? GetHeight() / GetRenderingHeight() + 1 : 1; }

    /// As much as has been typed, or all of it in the context's font. With a boldColor it may get a shadow.
    void Draw(Graphics& g, float dx, float dy, int boldColor = -1, int scrollV = -1);

    bool isOneCharacterAtATime = false, isShadow = false;
};

}  // namespace MyFormEditor
