/*
 * Chooses between the base class's typed or scrolled drawing and drawing the whole text at once,
 * with a shadow beneath it if wanted.
 */
#include "game/formkit/MyTextLayout.h"

namespace MyFormEditor {

void MyTextLayout::Draw(Graphics& g, float dx, float dy, int boldColor, int scrollV) {
    if (scrollV != -1) return TextLayout::Draw(g, dx, dy, scrollV);
    if (boldColor != -1 ? !isShadow : isOneCharacterAtATime) return TextLayout::Draw(g, dx, dy);
    const auto drawWhole = [&](float y) {
        TextLayout::Draw(g, GetText(), dx, y, GetRenderingWidthF(), GetRenderingHeightF(), GetColor(),
                         GetLineSpace(), GetAnchor());
    };
    if (boldColor != -1) {
        // The block ends the silhouette before the text itself is drawn.
        const Silhouette shadow(boldColor);
        drawWhole(dy + 0.5f);
    }
    drawWhole(dy);
}

}  // namespace MyFormEditor
