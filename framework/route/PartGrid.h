#pragma once

#include "base/types/PassFinder.h"
#include "framework/map/TfMap.h"

#include <span>
#include <vector>

namespace tarvex::framework {

/// The 3 by 3 parts of some cells of a map, for a search around what stands in them. Parts are counted from
/// the corner of the rectangle around the cells; those of the other cells in it are walls.
class PartGrid {
  public:
    static constexpr int kParts = 3;  // of a cell in each direction

    /// There is at least one cell.
    PartGrid(const TfMap& map, std::span<const Location> cells);

    Location PartOf(const Location& cell, const Location& in) const noexcept {
        return (cell - corner_) * kParts + in;
    }
    /// On the screen.
    PointF CenterOf(const Location& part) const noexcept {
        return map_.GetGridCenter(part / kParts + corner_, {part.Xi % kParts, part.Yi % kParts});
    }
    /// Whatever stands there.
    void Free(const Location& part) { At(part) = kFree; }
    /// Hands the parts over.
    void GiveTo(PassFinder& finder) { finder.Init(std::move(costs_)); }

    /// Leaves out what lies between the ends of a straight stretch.
    static std::vector<Location> GetCorners(std::span<const Location> path);

  private:
    static constexpr int kFree = 1, kObstacle = 100, kWall = -1;

    int& At(const Location& part) { return port::At(port::At(costs_, part.Yi), part.Xi); }

    const TfMap& map_;
    Location corner_;
    PassFinder::Grid costs_;
};

}  // namespace tarvex::framework
