#pragma once

#include "base/port/Core.h"
#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "framework/map/Grid.h"

namespace tarvex::framework {

class TfMap;

/// The cells of a map that belong to the player: all of them until one is set.
class MapLot {
  public:
    explicit MapLot(const TfMap& map) noexcept : map_(map) {}

    /// False outside the map.
    bool Get(int xi, int yi) const noexcept { return lot_.Contains(xi, yi) && (empty_ || lot_[yi][xi]); }
    void Set(int xi, int yi, bool value) noexcept;
    /// Around all cells set so far, or the whole map.
    Rect Range() const noexcept;
    void Clear();

    void Serialize(OutputStream& stream) const;
    /// Of a map of that size.
    void Deserialize(InputStream& stream, const Size& mapSize);

  private:
    const TfMap& map_;
    Grid<bool> lot_;
    Rect range_;
    bool empty_ = true;
};

}  // namespace tarvex::framework
