/*
 * Cuts a sprite with vertical lines into pieces, so that what reaches over a neighbouring cell or
 * a wall gets its own depth. The cells under the left end, the position and the right end decide
 * the cuts, first on the left and then on the right. What has no piece yet lies between begin and
 * end, and this rest gets the depth of the object. The other two overloads only supply a rectangle
 * relative to Position.
 */
#include "framework/route/RenderPartition.h"

#include "base/resources/Seb.h"
#include "framework/route/MapObject.h"

namespace tarvex::framework {
namespace {

constexpr float kMargin = 100;  // more than sheets reach beyond what they say

bool IsAt(const TfMapChip& chip, const TfMapChip& from, int dx, int dy) noexcept {
    return chip.Xi() == from.Xi() + dx && chip.Yi() == from.Yi() + dy;
}

/// A wall on that side of a chip, or the side of something that can't be entered from there.
bool IsClosed(const TfMapChip& from, const TfMapChip& next, int dir) {
    return from.GetBorder(dir) || (next.GetBuilding() && !from.CheckRoute(dir));
}

}  // namespace

RenderPartitions MapObject::GetRenderPartition(const RectF& rc) const {
    const float left = Position.X + rc.Left(), right = Position.X + rc.Right();
    // The height lifts the sprite on the screen, while the cells below are looked up at Position.Y
    // without it.
    const float top = Position.Y - Position.H - static_cast<float>(GetFloorHeight()) + rc.Y - kMargin;
    const float bottom = top + rc.Height + 2 * kMargin;
    float begin = left - kMargin, end = right + kMargin;  // what isn't in a piece yet

    RenderPartitions pieces;
    const auto addRest = [&](float depth) { pieces.Add({depth, begin, top, end, bottom}); };
    const auto chipAt = [&](float x) {
        return Map->GetChipFromLocation(Map->GetCellLocation(x, Position.Y, false));
    };
    const TfMapChip *l = chipAt(left), *c = chipAt(Position.X), *r = chipAt(right);
    // Without all three cells the neighbours can't be compared, so the sprite stays whole.
    if (!l || !c || !r) {
        addRest(GetDepth());
        return pieces;
    }
    const float behind = c->GetDepth(DepthLayer::Normal) - 1;
    const auto center = static_cast<float>(Map->GetCellCenter(c->GetLocation()).X);
    const bool aroundCenter = left <= center && center <= right;
    const auto depthAt = [&](float x) { return Map->GetDepthPosition({x, Position.Y, Position.H}); };

    // Within one building there is no cut on this side.
    if (!c->GetBuilding() || c->GetBuilding() != l->GetBuilding()) {
        const bool wall = (IsAt(*l, *c, -1, 0) && !c->GetBorder(Dir::LEFT) && l->GetBorder(Dir::DOWN)) ||
                          (IsAt(*l, *c, -1, 1) && l->GetBorder(Dir::UP));
        if (wall) {
            const auto edge = static_cast<float>(c->X());
            pieces.Add({behind, begin, top, edge, bottom});
            begin = edge;
        } else if (IsAt(*l, *c, 0, 1) && !IsClosed(*c, *l, Dir::DOWN)) {
            // A sprite on both sides of the cell's centre is cut there; otherwise the depth of its
            // left end holds for all of it.
            const float edge = aroundCenter ? center : end;
            pieces.Add({depthAt(left), begin, top, edge, bottom});
            begin = edge;
        }
        if (begin >= end) return pieces;
    }
    if (!c->GetBuilding() || c->GetBuilding() != r->GetBuilding()) {
        const bool wall = (IsAt(*r, *c, 0, -1) && !c->GetBorder(Dir::UP) && r->GetBorder(Dir::RIGHT)) ||
                          (IsAt(*r, *c, 1, -1) && r->GetBorder(Dir::LEFT));
        if (wall) {
            const auto edge = static_cast<float>(Map->GetCellPosition(c->Xi() + 1, c->Yi() - 1).X);
            pieces.Add({behind, edge, top, end, bottom});
            end = edge;
        } else if (IsAt(*r, *c, 1, 0) && !IsClosed(*c, *r, Dir::RIGHT)) {
            const float edge = aroundCenter ? center : begin;
            pieces.Add({depthAt(right), edge, top, end, bottom});
            end = edge;
        }
    }
    // The cuts can meet: with begin -10, end 210 and the centre at 95, pieces from -10 to 95 and
    // from 95 to 210 leave no rest. Each side adds at most one piece, so with the rest they fit
    // the three places of RenderPartitions.
    if (begin < end) addRest(GetDepth());
    return pieces;
}

RenderPartitions MapObject::GetRenderPartition(int radius) const {
    const auto reach = static_cast<float>(radius);
    // The box reaches from 50 above the position down to it; a radius of 20 makes it go from -20
    // to 20.
    return GetRenderPartition(RectF(-reach, -50, 2 * reach, 50));
}

RenderPartitions MapObject::GetRenderPartition(const Seb& seb, int frame) const {
    return GetRenderPartition(RectF(seb.GetPixelRect(frame)));
}

}  // namespace tarvex::framework
