#pragma once

#include "base/types/Location.h"
#include "game/Prelude.h"

#include <vector>

namespace tarvex {
class Graphics;
}

namespace game {

class Building;
class ChipModel;
class MapChip;

/// The charm that some shelves and facilities give to those in a square, a plus or an X around them.
class PatternManager {
  public:
    struct BonusInfo {
        int patternId_;
        Building* building_;  // that gets it
        int oldBonusPatternCharm_;
    };

    static PatternManager& GetInstance();
    void Reset() { cells_.clear(); }
    bool Init() { return true; }

    std::vector<MapChip*> GetMapChipsInPattern(int patternId, int mapId, int centerXi, int centerYi,
                                               bool includeSelf) const;
    /// Once for each of its cells.
    std::vector<Building*> GetBuildingInPattern(int patternId, int mapId, int centerXi, int centerYi,
                                                bool includeSelf) const;
    bool IsAddablePatternBonusChip(const ChipModel& baseCm, const MapChip* baseMc,
                                   const MapChip& InPatternChip) const;
    std::vector<MapChip*> GetAddablePatternBonusChip(const Building& b) const;
    /// Those around the building, if there is one, show what they have gained.
    void UpdateMapPatternBonus(int mapid, const Building* constuctingBuilding);
    /// While a model is being placed; `mc` is where it comes from when it is moved.
    void DrawPatternBonus(Graphics& g, int mapId, const Location& loc, const ChipModel& cm, const MapChip* mc,
                          bool isUpdateLoc);

  private:
    PatternManager() = default;

    std::vector<Location> cells_;  // of the pattern that is drawn
};

}  // namespace game
