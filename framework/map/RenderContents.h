#pragma once

#include "base/graphics/DepthInfo.h"

#include <vector>

namespace tarvex::framework {

/// How a frame of a chip model is drawn on the map: groups of lines, those without a depth of their own cut
/// into upright strips, one for each diagonal of the footprint.
struct RenderContents {
    struct Element {
        int ClipX = 0, ClipW = 0;                      // from the anchor's position; both 0: not cut
        int Depth = 0;                                 // relative to the anchor
        int Start = 0, Length = 0;                     // of the frame's lines
        const tarvex::DepthInfo* DepthInfo = nullptr;  // the group, unless it is cut

        bool IsClipped() const noexcept { return ClipX != 0 || ClipW != 0; }
        bool IsDefaultDepth() const noexcept { return !DepthInfo || DepthInfo->isDefaultDepth; }
    };
    std::vector<Element> Elements;
};

}  // namespace tarvex::framework
