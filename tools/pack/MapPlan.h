#pragma once

#include "tools/pack/MapModels.h"
#include "tools/pack/art/Raster.h"

namespace pack {

/// The lines by which a town is laid out: size, fill, put, lay, scatter and store (see content/README.md).
class MapPlan {
  public:
    using Layers = tarvex::framework::MapFiles::Layers;

    MapPlan(const MapModels& models, std::vector<std::vector<Layers>>& rows) : models_(models), rows_(rows) {}

    void Read(const Line& line);

  private:
    class Store;

    void SetSize(const Line& line);
    void Fill(const Line& line);
    void Put(const Line& line);
    void Lay(const Line& line);
    void Scatter(const Line& line);
    void AddStore(const Line& line);

    std::vector<Placed> ReadModels(const Line& line) const;
    /// Something has been put on this cell, or just behind it.
    bool WouldHide(int x, int y) const;
    Layers& At(const Line& line, int x, int y);
    /// With its first cell at (x, y).
    void Place(const Line& line, const Placed& placed, int x, int y);

    const MapModels& models_;
    std::vector<std::vector<Layers>>& rows_;
    std::map<std::pair<int, int>, int> taken_;  // the cells that things stand on, and the lines that say so
};

}  // namespace pack
