/*
 * Finds the region in which a balloon may be drawn, from an optional clip and a list of masks.
 * Find converts both to the balloon's units, cuts a generous area to the clip and lets the masks
 * narrow it in turn; an empty result means that the balloon isn't drawn. For a balloon on an
 * image, MapToTarget first replaces the stored rectangles with mapped ones, so it may run only
 * once.
 */
#include "base/graphics/BalloonArea.h"

#include "base/graphics/Graphics.h"

#include <algorithm>

namespace tarvex {

namespace {

/// How far tails, shadows and decorations may reach beyond the box.
constexpr float kMargin = 200;

bool Touches(const RectangleF& a, const RectangleF& b) {
    return a.left <= b.right && a.right >= b.left && a.top <= b.bottom && a.bottom >= b.top;
}

}  // namespace

void BalloonArea::MapToTarget(const Graphics& g) {
    const auto map = [&](RectangleF& r) { r = g.GetTransRect(r.left, r.top, r.Width(), r.Height()); };
    if (clip_) map(*clip_);
    std::ranges::for_each(masks_, map);
}

std::optional<RectangleF> BalloonArea::Find(RectangleF box, const PointF& anchor, float scale,
                                            const host::gpu::Matrix& m) const {
    // Only two opposite corners are transformed, which suits a matrix that moves and scales but
    // doesn't turn. With the anchor at 100 and a scale of 2, 140 becomes 20.
    const auto toUnits = [&](const RectangleF& r) {
        const auto first = m.Apply(r.left, r.top, 0), last = m.Apply(r.right, r.bottom, 0);
        return RectangleF((first[0] - anchor.X) / scale, (first[1] - anchor.Y) / scale,
                          (last[0] - anchor.X) / scale, (last[1] - anchor.Y) / scale);
    };
    RectangleF area(box.left - kMargin, box.top - kMargin, box.right + kMargin, box.bottom + kMargin);
    if (clip_) {
        const RectangleF clip = toUnits(*clip_);
        area.right = std::min(area.right, clip.right);
        area.bottom = std::min(area.bottom, clip.bottom);
        // Right and bottom are settled first and then cap left and top, so a clip far from the
        // balloon gives an area of size 0, not a negative one.
        area.left = std::min(std::max(area.left, clip.left), area.right);
        area.top = std::min(std::max(area.top, clip.top), area.bottom);
        box = {std::max(box.left, area.left), std::max(box.top, area.top), std::min(box.right, area.right),
               std::min(box.bottom, area.bottom)};
    }

    for (const RectangleF& given : masks_) {
        const RectangleF mask = toUnits(given);
        if (Touches(box, mask)) {
            const auto inWidth = [&](float x) { return mask.left <= x && x <= mask.right; };
            const auto inHeight = [&](float y) { return mask.top <= y && y <= mask.bottom; };
            const bool left = inWidth(box.left), right = inWidth(box.right);
            const bool top = inHeight(box.top), bottom = inHeight(box.bottom);
            // Only one that covers a whole side leaves a useful rest.
            if (left + right + top + bottom != 3) return {};
            // Just one side is uncovered here, and the rest lies towards it. For a box from -20 to
            // 20, a mask from -30 to 5 over its full height leaves only the right side free, so
            // both rectangles now begin at 5. Later masks meet the smaller box.
            if (!bottom) box.top = area.top = mask.bottom;
            if (!top) box.bottom = area.bottom = mask.top;
            if (!left) box.right = area.right = mask.left;
            if (!right) box.left = area.left = mask.right;
            continue;
        }
        const bool isLeft = mask.right < box.left, isRight = box.right < mask.left;
        const bool isAbove = mask.bottom < box.top, isBelow = box.bottom < mask.top;
        // A mask clear of the box trims only the margin, and only when it lies straight to one
        // side. One that is both left and above counts 2 and changes nothing.
        if (isLeft + isRight + isAbove + isBelow != 1) continue;
        if (isLeft) area.left = std::max(area.left, mask.right);
        if (isRight) area.right = std::min(area.right, mask.left);
        if (isAbove) area.top = std::max(area.top, mask.bottom);
        if (isBelow) area.bottom = std::min(area.bottom, mask.top);
    }
    return area;
}

}  // namespace tarvex
