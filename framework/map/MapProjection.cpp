// Cells of the map and points on the screen.

#include "base/types/Graph.h"
#include "base/types/TarvexMath.h"
#include "framework/map/TfMap.h"
#include "framework/world/WorldComponent.h"

namespace tarvex::framework {

// A floor raised by h is drawn h higher, so a point seen on it belongs to the ground h further
// down the screen. With `touch` the lookup is therefore repeated at y + h for three cells in
// front: for a chip of height 12 and a point at y 100, the cell at y 112 is asked for. The first
// answer other than the plain cell wins, whether or not it is `front` itself.
Location TfMap::GetCellLocation(float x, float y, bool touch) const {
    const Location cell = GetViewMode().GetCellLocation(x, y);
    if (!touch) return cell;
    // The raised floor of a cell in front may cover it.
    for (const Location& step : {Location(0, 1), Location(1, 0), Location(1, 1)}) {
        const Location front = cell + step;
        // The lot is asked first, so a cell outside the map or outside the player's land covers
        // nothing.
        const TfMapChip* chip = Lot.Get(front.Xi, front.Yi) ? GetChipFromLocation(front) : nullptr;
        if (!chip) continue;
        const Location seen =
            GetViewMode().GetCellLocation(x, y + static_cast<float>(chip->GetFloorHeight()));
        if (seen != cell) return seen;
    }
    return cell;
}

TfMapChip* TfMap::GetChip(float x, float y) const noexcept {
    return GetChipFromLocation(GetViewMode().GetCellLocation(x, y));
}

// A point without a chip gives 0, the same as a flat floor.
int TfMap::GetFloorHeight(float x, float y) const {
    const TfMapChip* chip = GetChip(x, y);
    return chip ? chip->GetFloorHeight() : 0;
}

int TfMap::GetGroundHeight(float x, float y) const {
    const TfMapChip* chip = GetChip(x, y);
    return chip ? chip->GetGroundHeight() : 0;
}

// Splits a cell into 3 x 3 parts, each a third of a step along either axis, and is the way back
// from GetGridPosition. The first part begins 2 * a.X to the right of the cell's position, so that
// much is taken off before the steps are counted.
TfMap::GridCell TfMap::GetGridLocation(const PointF& pos) const noexcept {
    const Location cell = GetViewMode().GetCellLocation(pos.X, pos.Y);
    const PointF p(GetCellPosition(cell)), a = PointF(GetViewMode().XStep) / 3,
                                           b = PointF(GetViewMode().YStep) / 3;
    const PointF steps = ViewMode::CountSteps((pos.X - p.X) - 2 * a.X, pos.Y - p.Y, a, b);
    // The 0.0001 keeps a count that rounding left just under a whole number out of the part before
    // it. The clamp holds points on the rim within the parts 0 to 2.
    const auto part = [](float count) { return std::clamp(ToInt(count + 0.0001f) - ViewMode::kShift, 0, 2); };
    return {cell, {part(steps.X), part(steps.Y)}};
}

// With an XStep of (30, 15) and a YStep of (-30, 15), a is (10, 5) and b is (-10, 5). Part (0, 0)
// then lies at (20, 0) from the cell's position, part (2, 0) at (40, 10) and part (0, 2) at (0,
// 10). GetGridLocation takes off the same 2 * a.X, so the two must change together.
PointF TfMap::GetGridPosition(const Location& cell, const Location& part) const noexcept {
    const PointF a = PointF(GetViewMode().XStep) / 3, b = PointF(GetViewMode().YStep) / 3;
    const auto x = static_cast<float>(part.Xi), y = static_cast<float>(part.Yi);
    return PointF(GetCellPosition(cell)) + PointF(a.X * x + b.X * y + a.X * 2, a.Y * x + b.Y * y);
}

PointF TfMap::GetGridCenter(const Location& cell, const Location& part) const noexcept {
    return GetGridPosition(cell, part) + PointF(GetViewMode().XStep) / 3;
}

bool TfMap::CheckCellTouch(int xi, int yi, int width, int height, float tx, float ty) const {
    if (width <= 0 || height <= 0) return false;
    // The margin shrinks as the zoom grows: 2000 / 500 gives 4 and 2000 / 1000 gives 2. It needs a
    // World for its camera.
    const int margin = 2000 / port::Checked(World).Camera.Zoom();
    const int w = SIZE_W(), h = SIZE_H();
    bool hit = false;
    ForCells({xi, yi, width, height}, [&](int x, int y) {
        // ForCells runs through to its end, so after a hit the remaining cells are passed over
        // here; otherwise a later miss would overwrite the result.
        if (hit) return;
        const Point p = GetCellPosition(x, y);
        const TfMapChip* chip = GetChipFromLocation(x, y);
        // A missing chip or a sunken floor counts as 0 and keeps the flat outline.
        const int floor = chip ? std::max(chip->GetFloorHeight(), 0) : 0;
        // A raised floor is seen higher up, and its sides below it.
        const PointF outline[] = {PointF(Point(p.X + w / 2, p.Y - margin - floor)),
                                  PointF(Point(p.X + w + margin, p.Y + h / 2 - floor)),
                                  PointF(Point(p.X + w + margin, p.Y + h / 2)),
                                  PointF(Point(p.X + w / 2, p.Y + h + margin)),
                                  PointF(Point(p.X - margin, p.Y + h / 2)),
                                  PointF(Point(p.X - margin, p.Y + h / 2 - floor))};
        // On a flat floor the upper and lower points of the right side coincide, and so do those
        // of the left side. Four of the six corners are then enough.
        const PointF diamond[] = {outline[0], outline[1], outline[3], outline[4]};
        hit = TarvexMath::IsContainPoint(floor > 0 ? std::span<const PointF>(outline) : diamond, tx, ty);
    });
    return hit;
}

// Takes the direction apart into u along the map's x axis and w along its y axis; the larger one
// decides. No movement at all gives -1.
int TfMap::GetDirect(float vx, float vy) const {
    if (vx == 0 && vy == 0) return -1;
    // Along the axes of the map
    const PointF xs(GetViewMode().XStep), ys(GetViewMode().YStep);
    const bool isometric = GetViewMode().Mode == ViewMode::Modes::Isometric;
    // With an isometric XStep of (30, 15), u is 2 * vy + vx and w is vy - vx / 2. A move of (30,
    // 15) gives u 60 and w 0, hence RIGHT; (-30, 15) gives u 0 and w 30, hence DOWN. In the other
    // views only the slant of YStep is taken off vx.
    const float u = isometric ? xs.X * vy / xs.Y + vx : vx - vy * ys.X / ys.Y;
    const float w = isometric ? vy - xs.Y * vx / xs.X : vy;
    if (std::abs(u) > std::abs(w)) return u >= 0 ? Dir::RIGHT : Dir::LEFT;
    return std::abs(u) < std::abs(w) && w >= 0 ? Dir::DOWN : Dir::UP;
}

// The speed is in screen units for each frame and must not be 0. The result becomes a whole number
// only after the multiplication, so fractions add up over the cells: a step of 30 at speed 4 takes
// 7.5 frames, and two cells take 15.
int TfMap::GetMoveFrames(int distance, float speed) const noexcept {
    const Point& step = GetViewMode().XStep;
    return ToInt(step.Length() / speed * static_cast<float>(distance));
}

// Grows the footprint by `range` and clips it to the map. On a map 20 wide, a right side of 20 or
// more becomes 19, which leaves column 19 out; a right side of 19 stays as it is.
Rect TfMap::GetAroundRect(const ModelCore& model, int frame, int xi, int yi, int range) const noexcept {
    const Rect cells = Grow(FootprintOf(xi, yi, model.GetSize(frame)), range);
    const int left = std::max(cells.X, 0), top = std::max(cells.Y, 0);
    // One short at the far sides of the map
    const int right = cells.Right() >= Width() ? Width() - 1 : cells.Right();
    const int bottom = cells.Bottom() >= Height() ? Height() - 1 : cells.Bottom();
    return {left, top, right - left, bottom - top};
}

// --- Depths --------------------------------------------------------------------------------------

int TfMap::GetDepthOffset(DepthLayer layer) const noexcept {
    // With a YStep.Y of 16, plain depths give Normal 16 and Top 31. The next row's Normal is at 16
    // + 16 = 32, so Top stays just below it. Back takes the default of 0 in both modes.
    const bool plain = !IsDeluxDepth();
    const int step = GetViewMode().YStep.Y;
    switch (layer) {
        case DepthLayer::Under:
            return -100;
        case DepthLayer::Normal:
            return plain ? step : DEPTH_CELL_PADDING;
        case DepthLayer::Top:
            return plain ? step * 2 - 1 : DEPTH_CELL_PADDING + DEPTH_CELL;
        default:
            return 0;
    }
}

// In Delux mode cells on the same diagonal, such as (2, 3) and (3, 2), share one band of
// DEPTH_BAND; in plain mode the y of the cell's position takes its place.
float TfMap::GetDepthLocation(int xi, int yi, DepthLayer layer) const noexcept {
    const int cell = IsDeluxDepth() ? (xi + yi) * DEPTH_BAND : GetCellPosition(xi, yi).Y;
    return static_cast<float>(cell + GetDepthOffset(layer));
}

// In Delux mode the way down from the cell's position, out of SIZE_H, is spread over 0 to
// DEPTH_CELL. The result thus runs from the cell's Normal depth to its Top depth.
float TfMap::GetDepthPosition(const PointF& pos) const {
    if (!IsDeluxDepth()) return pos.Y;
    const Location cell = GetCellLocation(pos);
    const float below = pos.Y - static_cast<float>(GetCellPosition(cell).Y);
    return Graph::Easing(0.0f, static_cast<float>(DEPTH_CELL), static_cast<float>(SIZE_H()), below) +
           static_cast<float>(DEPTH_CELL_PADDING + (cell.Xi + cell.Yi) * DEPTH_BAND);
}

// Something with a width may reach over a wall into the next cell. If its left edge lies in
// another cell and its own cell has a DOWN wall, or its right edge does and there is a RIGHT wall,
// it goes 4 below the start of the cell's band, behind the Back, Normal and Top depths there.
// Without a chip there is no wall to go behind.
float TfMap::GetDepthPosition(const PointF& pos, float radius) const {
    if (!IsDeluxDepth()) return pos.Y;
    const Location cell = GetCellLocation(pos);
    const TfMapChip* chip = GetChipFromLocation(cell);
    const auto isBehind = [&](float side, int wall) {
        return GetCellLocation(pos.X + side, pos.Y, false) != cell && chip && chip->GetBorder(wall);
    };
    if (isBehind(-radius, Dir::DOWN) || isBehind(radius, Dir::RIGHT))
        return static_cast<float>((cell.Xi + cell.Yi) * DEPTH_BAND - 4);
    return GetDepthPosition(pos);
}

// Takes buildings that share at least one cell with the area; one that merely touches its edge has
// a common width or height of 0 and is passed over. The loop walks the list itself, so fn must not
// add or remove buildings.
template <class Fn>
void TfMap::ForBuildings(const Rect& area, Fn&& fn) const {
    for (const Ref<TfBuilding>& building : buildings_) {
        const Rect common = Intersect(building->Footprint(), area);
        if (common.Width > 0 && common.Height > 0) fn(*building);
    }
}

/// Gives the chips under a model of several cells the depths of its parts.
void TfMap::StampDepths(const Grid<TfMapChip*>& chips, ModelCore& core, int frame, const Location& anchor,
                        bool constructing) const {
    // A model of one cell needs no parts, and its chip keeps the reset depth.
    if (core.GetSize(frame) == Size(1, 1)) return;
    if (constructing && core.Check(ModelCore::Flags::ShowConstructGround)) return;
    const auto* pattern = core.GetRenderDepth(*this, frame, false);
    if (!pattern) return;
    const int depth = ToInt(GetDepthLocation(anchor, DepthLayer::Normal));
    // The pattern's own size sets the rectangle, which ends at the anchor, its bottom right cell.
    // The indexes into the pattern below are therefore counted from the rectangle's corner.
    const Rect cells = FootprintOf(anchor.Xi, anchor.Yi, {pattern->Width(), pattern->Height()});
    ForCells(cells, [&](int xi, int yi) {
        // A model that reaches beyond the grid is stamped only where there are chips.
        if (!chips.Contains(xi, yi) || !chips[yi][xi]) return;
        const ModelCore::HalfDepths& half = (*pattern)[yi - cells.Y][xi - cells.X];
        // An anchor depth of 100 with halves of -16 and 0 gives 84 and 100.
        chips[yi][xi]->Depth = {depth + half.Left, depth + half.Right, 0};
    });
}

// The reset must come first, since StampDepths leaves some chips alone and would otherwise keep
// the depths of a building that is gone. A building only partly in the area is stamped whole.
void TfMap::UpdateDepthMap(const Rect& area) {
    ForChips(area, [](TfMapChip& chip) { chip.Depth = {}; });
    ForBuildings(area, [&](const TfBuilding& b) {
        StampDepths(*chips_, *b.Core(), b.frame_, b.RightBottom(), b.IsConstructing());
    });
}

// Does the same for a grid of chips apart from the map's own, with each chip that has a model as
// the anchor. Resetting is a loop of its own because a stamp reaches cells visited earlier and
// later; a reset within the walk would wipe some of them.
void TfMap::UpdateDepthMap(const TfMap& map, const Grid<TfMapChip*>& mapchips) {
    for (TfMapChip* chip : mapchips) {
        if (chip) chip->Depth = {};
    }
    ForCells({0, 0, mapchips.Width(), mapchips.Height()}, [&](int xi, int yi) {
        const TfMapChip* chip = mapchips[yi][xi];
        if (chip && chip->Length() > 0 && chip->Core())
            map.StampDepths(mapchips, *chip->Core(), chip->Frame(), {xi, yi}, chip->IsConstructing());
    });
}

// --- Heights and walls ---------------------------------------------------------------------------

void TfMap::UpdateFloorHeight(const Rect& area) {
    // After a change of size the new grid is filled only within `area`, so a full update is needed
    // then, as FloorHeightOf asks for.
    if (!floorHeight_.IsSize(Width(), Height())) floorHeight_ = Grid<int>(Width(), Height());
    ForChips(area, [&](TfMapChip& chip) { floorHeight_[chip.Yi()][chip.Xi()] = chip.GetFloorHeight2(); });
}

int TfMap::FloorHeightOf(const TfMapChip& chip) {
    if (!floorHeight_.IsSize(Width(), Height())) UpdateFloorHeight();
    return floorHeight_.At(chip.Xi(), chip.Yi());
}

// Walls are cleared first and then only added, so the chips around the area, whose models may put
// walls on its edge, can be visited again without harm.
void TfMap::ResetMapchipBorder(const Rect& area) {
    // The walls on the far sides of a cell are kept by the next ones.
    ForChips({area.X, area.Y, area.Width + 1, area.Height + 1},
             [](TfMapChip& chip) { chip.borderLeft_ = chip.borderRight_ = false; });
    const Rect around = Grow(area, 1);
    ForChips(around, [](TfMapChip& chip) {
        chip.ForVisibleLayers([&](const Layer& layer) {
            const FrameSet* set = layer.GetFrameSet();
            // A one-cell model describes its walls by 2 x 2 cells, with just a left and a top wall
            // each. Its DOWN wall is the top wall of the cell below, [1][0], and its RIGHT wall is
            // the left wall of the next cell, [0][1].
            if (!set || !set->Borders.IsSize(2, 2)) return;
            const auto& walls = set->Borders;
            if (walls[0][0].Left) chip.SetBorder(Dir::LEFT, true);
            if (walls[0][0].Top) chip.SetBorder(Dir::UP, true);
            if (walls[1][0].Top) chip.SetBorder(Dir::DOWN, true);
            if (walls[0][1].Left) chip.SetBorder(Dir::RIGHT, true);
        });
    });
    ForBuildings(around, [&](const TfBuilding& building) {
        const FrameSet* set = building.GetFrameSet();
        if (!set) return;
        const Rect cells = building.Footprint();
        const auto& walls = set->Borders;
        // The rectangle has the size of the wall grid, not of the footprint, so that walls kept by
        // cells beyond the footprint are reached too.
        ForChips({cells.X, cells.Y, walls.Width(), walls.Height()}, [&](TfMapChip& chip) {
            const FrameSet::Walls& wall = walls[chip.Yi() - cells.Y][chip.Xi() - cells.X];
            chip.borderLeft_ |= wall.Left;
            // borderRight_ holds the wall at the top of the cell, not one on its right.
            chip.borderRight_ |= wall.Top;
        });
    });
}

// Works on the area and the cells along its sides. Corners of the ring are beside it in both
// directions and are left out: an area of 2 x 1 gives 4 x 3 cells less 4 corners, 8 in all.
void TfMap::UpdateNeighborRouteCost(const Rect& area) {
    ForChips(Grow(area, 1), [&](TfMapChip& chip) {
        const bool besideX = chip.Xi() < area.Left() || chip.Xi() >= area.Right();
        const bool besideY = chip.Yi() < area.Top() || chip.Yi() >= area.Bottom();
        if (!besideX || !besideY) chip.UpdateNeighborCost();
    });
}

}  // namespace tarvex::framework
