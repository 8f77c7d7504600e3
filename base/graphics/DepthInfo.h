#pragma once

#include "base/port/Core.h"
#include "base/types/Point.h"
#include "base/types/Rect.h"

#include <vector>

namespace tarvex {

class Seb;

/// Lines of a sheet's frame that are drawn at one depth: that of a point, of lines on the ground, or the
/// default one.
struct DepthInfo {
    struct Line {
        int x1, y1, x2, y2;
    };

    const Seb* seb_ = nullptr;
    int depth = 0;     // times the scale
    int x = 0, y = 0;  // the point, from the sheet's origin
    int scale = 1;
    int start = 0, length = 0;  // of the frame's lines
    bool isDefaultDepth = false;
    Rect bound;                    // without the sheet's mirrors
    std::vector<Line> depthLines;  // one or two

    /// With the sheet's mirrors, moved to (x, y).
    Rect GetBoundingRect(int dx, int dy) const;
    int GetLast() const noexcept { return start + length - 1; }
};

}  // namespace tarvex
