#pragma once

#include "base/types/Point.h"
#include "game/Prelude.h"

#include <vector>

namespace game {

namespace MiniGameRules {
struct LevelData;
}

/// A grid of tiles. Two of a kind can be removed when a way with at most two turns joins them, through empty
/// cells and the ring around the grid. Cells are numbered row by row.
class PairingBoard {
  public:
    static constexpr int CONNECTED_SPAN = 24;  // frames of a pairing's animation

    struct Tile {
        int id_ = 0;  // its kind
        bool exist_ = true;
        bool hint_ = false;  // it could be paired now
        bool item_ = false;  // a treasure lies under it
        int age_ = 0;        // frames since it was removed
    };
    enum class Click { Nothing, Selected, Cancelled, Paired, Missed };

    PairingBoard(int width, std::vector<Tile> tiles);
    /// Each kind two or four times, and the level's treasures.
    static PairingBoard Deal(const MiniGameRules::LevelData& level);

    const std::vector<Tile>& Tiles() const { return tiles_; }
    Point CellOf(int tileIx) const { return {tileIx % width_, tileIx / width_}; }
    /// -1 outside.
    int IndexOf(const Point& cell) const;
    /// -1 for none.
    int Selected() const { return selectedIx_; }
    int CountLeftTile() const;
    /// Those that were uncovered.
    int CountTreasures() const;
    bool IsHintExist() const;
    /// Of the last pair: every cell from its first tile to its second.
    const std::vector<Point>& LastRoute() const { return connectedRoute_; }
    /// Frames of its animation that have passed; CONNECTED_SPAN when that is over.
    int ConnectedFrames() const;
    /// The shortest in that form; empty when there is none.
    std::vector<Point> GetConnectedRoute(int from, int to) const;

    /// Selects, cancels or pairs. -1 does nothing.
    Click OnClickTile(int tileIx);
    /// Moves all cells, the empty ones too. It may leave nothing to pair.
    void ShuffleProducts();
    /// Once a frame.
    void Step();

  private:
    /// The two corners of a way, which may fall on its ends.
    struct Way {
        Point first, second;
        int length = -1;  // -1: there is none
    };

    Way FindWay(int from, int to) const;
    void UpdateHint();

    int width_, height_;
    std::vector<Tile> tiles_;
    int selectedIx_ = -1;
    std::vector<Point> connectedRoute_;
};

}  // namespace game
