#pragma once

#include "base/types/Location.h"
#include "base/types/Point.h"

namespace tarvex::framework {

class TfMap;

/// Where the player points on a map.
class Cursor {
  public:
    explicit Cursor(const TfMap& map) noexcept : map_(map) {}

    Point GetPoint() const;
    Location GetLocation() const;
    /// It is on the map.
    bool IsValid() const;

  private:
    const TfMap& map_;
};

}  // namespace tarvex::framework
