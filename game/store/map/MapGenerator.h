#pragma once

#include <vector>

/// What a generator of terrain has to offer. The stores' maps come from files.
/// Nothing in this game uses it.
namespace tarvex::core::map {

struct Map {
    std::vector<std::vector<std::vector<int>>> chips;
    std::vector<std::vector<int>> heights;
};

class IMapGenerator {
  public:
    virtual ~IMapGenerator() = default;
    virtual Map Generate(int width, int height) = 0;
};

class BaseMapGenerator : public IMapGenerator {
  public:
    static constexpr int TYPE_WATER = 0, TYPE_GROUND = 1, TYPE_GRASS = 2, TYPE_SAND = 3, TYPE_ROCK = 4,
                         TYPE_VOLCANO = 5, TYPE_SNOW = 6, TYPE_SWAMP = 7, TYPE_SNOW_SOIL = 8,
                         TYPE_DESERT_SOIL = 9, TYPE_VOLCANO_SOIL = 10, TYPE_ROCKY_SOIL = 11,
                         TYPE_SWAMP_SOIL = 12, TYPE_GRASSLAND_SOIL = 13, TYPE_END = 14;
    /// The neighbours (dx, dy) clockwise: the straight ones from up, then the diagonal ones.
    static constexpr int DIRECT[8][2] = {{0, -1}, {1, 0}, {0, 1},  {-1, 0},
                                         {1, -1}, {1, 1}, {-1, 1}, {-1, -1}};
    /// By type of terrain.
    static inline std::vector<std::vector<std::vector<int>>> TEXTURES;
};

}  // namespace tarvex::core::map
