#pragma once

#include "base/types/Point.h"

#include <vector>

namespace tarvex::framework {

/// How a frame of a chip model is drawn on the map: groups of lines, those without a depth of their own cut
/// into upright strips, one for each diagonal of the footprint.
struct RenderContents {
    struct Element {
        int ClipX = 0, ClipW = 0;      // from the anchor's position; both 0: not cut
        int Depth = 0;                 // relative to the anchor
        int Start = 0, Length = 0;     // of the frame's lines
        bool IsDefaultDepth = true;    // the sheet says no other for the group
        Point Position = Point::Null;  // of a group with its own depth, from the sheet's point

        bool IsClipped() const noexcept { return ClipX != 0 || ClipW != 0; }
    };
    std::vector<Element> Elements;
};

}  // namespace tarvex::framework
