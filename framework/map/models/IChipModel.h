#pragma once

#include "base/port/Core.h"
#include "framework/data/BaseData.h"

#include <memory>

namespace tarvex {
class Graphics;
class ResourceManager;
}  // namespace tarvex

namespace tarvex::framework {

class ModelCore;
class TfMap;

/// A record of a table that is a model of the tile map, beside being TableData. Its id is the id of the
/// model.
class IChipModel {
  public:
    virtual ~IChipModel();

    /// The record itself.
    virtual BaseData& Record() noexcept = 0;
    /// Asked once, when the tables are loaded.
    virtual std::unique_ptr<ModelCore> MakeCore() = 0;
    /// The package with that sheet of the model, in which it has the number `seb % 1000`.
    virtual ResourceManager* GetResource(int seb) = 0;

    /// A picture of it by itself, and one on the map.
    virtual void Draw(Graphics& g, float x, float y, float h, int frame, TfMap& map, int anchor,
                      IChipModel* ground) = 0;
    virtual void Render(Graphics& g, float x, float y, float h, int frame, TfMap& map) = 0;

    ModelCore* Core = nullptr;  // that it made
};

}  // namespace tarvex::framework
