#pragma once

#include "base/port/Core.h"
#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "base/types/Point.h"

#include <array>

namespace tarvex::framework {

class TfBuilding;
class TfMap;

/// A line on the map that people walk through. Made by TfMap::AddDoor; who remembers it asks IsDispose.
class Door {
  public:
    explicit Door(TfMap& map) noexcept : map_(&map) {}

    TfMap* map_;
    std::int64_t id_ = 0;
    PointF p1_, p2_;
    Text arg_;
    TfBuilding* build_ = nullptr;  // null for a door by itself; a building takes its doors with it
    float range_ = 0;              // how far the area reaches on each side
    PointF center_;
    float radius_ = 0;  // around the centre, within which people notice the door
    std::array<PointF, 4> area_;
    bool IsDispose = false;

    /// Works out the centre, the radius and the area.
    void Measure();

    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);
    /// Once the map has read its buildings, which come after the doors.
    void FindBuilding();

  private:
    int savedBuild_ = -1;
};

}  // namespace tarvex::framework
