#pragma once

#include "framework/data/TfDataPack.h"
#include "game/Prelude.h"

namespace tarvex {
class Graphics;
}

namespace game {

/// A record of the game's tables as the framework's windows show it.
class DataPack : public TfDataPack {
  public:
    /// A person, standing, or a product; the anchor places its box at the point. Other things draw nothing.
    void Draw(Graphics& g, float x, float y, Directions direction, int anchor) const;
};

using DataList = TfDataList;

}  // namespace game
