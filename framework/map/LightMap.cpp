/*
 * Light is gathered in two grids of the map's size, one by cell for surfaces and one by corner
 * point, and reaches the chips at the end. BeginUpdate resets both grids in the area and a ring of
 * one cell around it, and drops the border lines. Walls have to be added before the lights they
 * are to stop, because AddPointLight tests the lines that are in the list at that moment.
 * EndUpdate mixes both grids into the colours of the chips in the area.
 */
#include "framework/map/LightMap.h"

#include "base/types/Graph.h"
#include "base/types/TarvexMath.h"
#include "framework/map/TfMap.h"

namespace tarvex::framework {
namespace {

constexpr int kFall = 40;  // how light fades: more in the middle of its way than near the lamp

}  // namespace

Text LightMap::ColorElement::ToString() const {
    return Concat(u"ARGB(", a, u",", r, u",", g, u",", b, u")");
}

void LightMap::BeginUpdate(int defaultSurfaceColor) {
    BeginUpdate(map_.WholeMap(), defaultSurfaceColor);
}

void LightMap::BeginUpdate(const Rect& area, int defaultSurfaceColor) {
    // Both grids are made together, so the size of one tells for both. Without a change of size,
    // cells outside the area keep what earlier updates left there.
    if (!surfaceBuffer_.IsSize(map_.Width(), map_.Height()))
        surfaceBuffer_ = pointBuffer_ = Grid<ColorElement>(map_.Width(), map_.Height());
    defaultColor_ = defaultSurfaceColor;
    // The colours at the edge of the area depend on the cells beside it.
    ForCells(Intersect(Grow(area, 1), map_.WholeMap()), [&](int xi, int yi) {
        surfaceBuffer_[yi][xi].Set(defaultColor_.R(), defaultColor_.G(), defaultColor_.B());
        // Points start black, since EndUpdate adds the default colour to them itself.
        pointBuffer_[yi][xi].Set(0, 0, 0);
    });
    borderLines_.clear();
    // Kept without the ring: the cells around it are reset and lit, but their chips are not
    // written.
    updateArea_ = Intersect(area, map_.WholeMap());
    beginUpdate_ = true;
}

Grid<LightMap::ColorElement>& LightMap::Updating(Grid<ColorElement>& buffer) const {
    if (!beginUpdate_) throw port::InvalidOperationException(u"BeginUpdate を呼び出してください");
    return buffer;
}

void LightMap::SetSurfaceColor(int xi, int yi, Color color) {
    UpdatingSurfaceColor().At(xi, yi).Set(color.R(), color.G(), color.B());
}

void LightMap::SetPointColor(int xi, int yi, Color color) {
    Grid<ColorElement>& points = UpdatingPointColor();
    // Cell (3,5) sets the points (3,5), (4,5), (3,6) and (4,6), the same four that EndUpdate
    // averages for that cell. At the right and lower edge the points beyond the grid fall away.
    ForCells(Intersect({xi, yi, 2, 2}, map_.WholeMap()),
             [&](int x, int y) { points[y][x].Set(color.R(), color.G(), color.B()); });
}

void LightMap::AddBorderLines(std::span<const int> models) {
    const auto isWall = [&](const TfMapChip* chip) {
        return chip && std::find(models.begin(), models.end(), chip->ModelId()) != models.end();
    };
    // Walls that follow one another become one line. A run goes along one axis of the map.
    const Rect cells = Intersect(Grow(updateArea_, 1), map_.WholeMap());
    const Point& step = map_.GetViewMode().XStep;
    const auto addRuns = [&](int dir, int lines, int length, auto cellOf) {
        // The line runs 2 to the left or right of the point from which AddPointLight measures a
        // cell, and 1 above it.
        const int shift = dir == Dir::LEFT ? step.X - 2 : step.X + 2;
        const auto pointOf = [&](const Location& cell) {
            return map_.GetCellPosition(cell) + Point(shift, -1);
        };
        for (int line = 0; line < lines; ++line) {
            Point begin = Point::Null;
            // One step past the end counts as no wall, which closes a run that reaches the edge.
            // With a length of 4 and walls at 1 to 3, the line goes from cell 1 to cell 4.
            for (int i = 0; i <= length; ++i) {
                const Location cell = cellOf(line, i);
                const TfMapChip* chip = i < length ? map_.GetChipFromLocation(cell) : nullptr;
                const Location beside = cell + Location(Dir::CELL_OFFSET[dir][0], Dir::CELL_OFFSET[dir][1]);
                // The wall may stand on either side of the border, so the chip beyond it is asked
                // too.
                const bool wall = chip && chip->GetBorder(dir) &&
                                  (isWall(chip) || isWall(map_.GetChipFromLocation(beside)));
                if (wall == bool(begin)) continue;
                if (!wall) AddBorderLine(begin, pointOf(cell));
                begin = wall ? pointOf(cell) : Point::Null;
            }
        }
    };
    addRuns(Dir::LEFT, cells.Width, cells.Height,
            [&](int line, int i) { return Location(cells.X + line, cells.Y + i); });
    addRuns(Dir::UP, cells.Height, cells.Width,
            [&](int line, int i) { return Location(cells.X + i, cells.Y + line); });
}

void LightMap::AddPointLight(const Point& pos, Color color, int radius) {
    Grid<ColorElement>& points = UpdatingPointColor();
    const ViewMode& view = map_.GetViewMode();
    const auto x = static_cast<float>(pos.X);
    // The cells straight above and below the light on the screen are the opposite corners of the
    // range to search.
    const int reach = radius + 3 * view.YStep.Y;
    const Location first = view.GetCellLocation(x, static_cast<float>(pos.Y - reach));
    const Location last = view.GetCellLocation(x, static_cast<float>(pos.Y + reach));
    const Rect range(first.Xi, first.Yi, last.Xi - first.Xi + 1, last.Yi - first.Yi + 1);
    const int half = view.XStep.X / 2;  // full strength within that distance

    ForCells(Intersect(range, Intersect(Grow(updateArea_, 1), map_.WholeMap())), [&](int xi, int yi) {
        const Point cell = map_.GetCellPosition(xi, yi) + Point(view.XStep.X, 0);
        const Point way = cell - pos;
        // In 64 bits, as the square of 50000 is already too much for an int.
        const std::int64_t distance2 = std::int64_t{way.X} * way.X + std::int64_t{way.Y} * way.Y;
        if (distance2 >= std::int64_t{radius} * radius) return;
        const auto stops = [&](const std::pair<Point, Point>& line) {
            return TarvexMath::CheckHitLine(PointF(cell), PointF(pos), PointF(line.first),
                                            PointF(line.second))
                .IsHit();
        };
        if (std::any_of(borderLines_.begin(), borderLines_.end(), stops)) return;
        const float distance = FastMath::Sqrt(static_cast<float>(distance2));
        // With a radius of 100 and a half of 20, a point at distance 60 is 40 along a fading way
        // of 80.
        const int strength =
            ToInt(Graph::Easing(100, 0, radius - half, distance - static_cast<float>(half), kFall));
        // Multiplied first: 37 percent of 200 is 7400 / 100 = 74, whereas 37 / 100 would be 0.
        points[yi][xi].Add(strength * color.R() / 100, strength * color.G() / 100,
                           strength * color.B() / 100);
    });
}

void LightMap::EndUpdate() {
    // A second call does nothing; it would otherwise add the light to the surfaces again.
    if (!std::exchange(beginUpdate_, false)) return;
    map_.ForChips(updateArea_, [&](TfMapChip& chip) {
        ColorElement sum;
        int count = 0;
        ForCells(Intersect({chip.Xi(), chip.Yi(), 2, 2}, map_.WholeMap()), [&](int x, int y) {
            const ColorElement& point = pointBuffer_[y][x];
            sum.Add(point.r, point.g, point.b);
            // Chips at the right or lower edge have two points and the last corner has one, so the
            // average needs a real count. It is at least 1, for the chip's own point.
            ++count;
        });
        ColorElement& surface = surfaceBuffer_[chip.Yi()][chip.Xi()];
        surface.Add(sum.r / count, sum.g / count, sum.b / count);
        chip.SurfaceColor = surface.GetArgbColor();

        // A copy, so the default colour does not get into the buffer, unlike the surface above,
        // which keeps its sum.
        ColorElement point = pointBuffer_[chip.Yi()][chip.Xi()];
        point.Add(defaultColor_.R(), defaultColor_.G(), defaultColor_.B());
        chip.PointColor = point.GetArgbColor();
    });
}

}  // namespace tarvex::framework
