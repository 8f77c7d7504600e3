#pragma once

#include "base/types/Location.h"
#include "framework/world/WorldObject.h"

namespace tarvex::framework {

/// What a world, its camera and its effects ask of the tile map that lies in it. TfMap is one.
class WorldMap : public WorldObject {
  public:
    using WorldObject::WorldObject;

    /// What is drawn at a position covers what has a lower depth.
    virtual float GetDepthPosition(const PointF& position) const = 0;
    /// The depth is more than the position's Y.
    virtual bool IsDeluxDepth() const = 0;
    /// 0 outside the map.
    virtual int GetFloorHeight(float x, float y) const = 0;
    /// The cell under a point, which may lie outside the map. A touch means the floor that is seen there.
    virtual Location GetCellLocation(float x, float y, bool touch) const = 0;
};

}  // namespace tarvex::framework
