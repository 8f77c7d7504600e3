#pragma once

#include "base/port/Core.h"
#include "base/resources/Seb.h"

#include <cstdint>

namespace tarvex::framework {

/// Numbers from sheets of digits, gradients and the shine that runs over a picture. The game derives its own
/// class.
/// Nothing in this game uses it.
class GraphicsUtil {
  public:
    // A sheet has the digits in frames 0 to 9, the letters a to z in 10 to 35 and perhaps a minus in 45.
    // Anchors are those of Graphics. commaFrame -1: without commas.

    static void DrawNumImage(Graphics& g, const Ref<Seb>& seb, std::int64_t value, float x, float y,
                             float padding = 0, int anchor = 0) {
        DrawNumImage(g, seb, u"", value, u"", x, y, padding, -1, anchor);
    }
    static void DrawNumImage(Graphics& g, const Ref<Seb>& seb, std::int64_t value, float x, float y,
                             float padding, int commaFrame, int anchor) {
        DrawNumImage(g, seb, u"", value, u"", x, y, padding, commaFrame, anchor);
    }
    static void DrawNumImage(Graphics& g, const Ref<Seb>& seb, const Text& header, std::int64_t value,
                             const Text& footer, float x, float y, float padding = 0, int anchor = 0) {
        DrawNumImage(g, seb, header, value, footer, x, y, padding, -1, anchor);
    }
    static void DrawNumImage(Graphics& g, const Ref<Seb>& seb, const Text& header, std::int64_t value,
                             const Text& footer, float x, float y, float padding, int commaFrame, int anchor);
    /// Returns the width.
    static int DrawNumImage(Graphics& g, const Ref<Seb>& seb, const Text& value, float x, float y,
                            float padding = 0, int anchor = 0);
    static float GetNumWidth(const Graphics& g, const Ref<Seb>& seb, const Text& header, std::int64_t value,
                             const Text& footer, float padding = 0, int commaFrame = -1);

    /// Colours of the corners, from the top left on.
    static void FillGradientRect(Graphics& g, int x, int y, int w, int h, int colLT, int colRT, int colRB,
                                 int colLB);

    /// shineFrame -1 counts by itself. Only the lines whose bit is set shine.
    static void DrawShine(Graphics& g, float x, float y, const Ref<Seb>& seb, int frame, float shineScale = 1,
                          int interval = 40, float rapid = 1, int shineFrame = -1,
                          int shineLayerBits = 65535);
};

}  // namespace tarvex::framework
