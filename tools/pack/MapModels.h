#pragma once

#include "tools/pack/MapFileWriter.h"
#include "tools/pack/Source.h"

#include <map>

namespace pack {

/// A model that turns is described as it faces right.
struct MapModel : tarvex::framework::MapFiles::Structure {
    std::array<int, 4> turns{-1, -1, -1, -1};  // its frame for each direction
    int frame = 0;                             // where a map says nothing
};

/// A model as a map names it.
struct Placed {
    int modelId = 0, frame = 0;
    tarvex::Size size;
};

/// "models.txt" of a folder of maps.
class MapModels {
  public:
    /// `name` is how errors call the file.
    MapModels(const std::string& path, const std::string& name);

    const MapModel& Find(const Line& line, const std::string& name) const;
    /// NAME, NAME:FRAME or NAME:DIRECTION
    Placed Read(const Line& line, const std::string& word) const;

    tarvex::framework::MapFiles::Setting setting;
    std::vector<MapModel> models;
    std::vector<tarvex::framework::MergeChipSet> merges;

  private:
    std::map<std::string, std::size_t> names_;
};

}  // namespace pack
