/*
 * Keeps a grid of tiles in one vector and decides which two can be removed together. A click
 * selects a tile or, with another of its kind already selected, looks for a way between them; a
 * pair found marks both tiles as gone and keeps the way for the animation. Hints depend on which
 * tiles stand where, so dealing, pairing and shuffling each end in UpdateHint.
 */
#include "game/screens/minigame/PairingBoard.h"

#include "game/shell/Util.h"
#include "game/state/Helpers.h"
#include "game/store/business/MiniGameRules.h"

#include <algorithm>

namespace game {
namespace {

/// Visits the cells after `at` along straight runs to the corners, for as long as visit(cell) says true.
template <class Visit>
bool WalkRuns(Point at, std::initializer_list<Point> corners, Visit visit) {
    for (const Point& corner : corners) {
        while (at != corner) {
            // Each corner must share a row or column with the point before it, or the walk turns
            // diagonal.
            at = {at.X + std::clamp(corner.X - at.X, -1, 1), at.Y + std::clamp(corner.Y - at.Y, -1, 1)};
            if (!visit(at)) return false;
        }
    }
    return true;
}

}  // namespace

// height_ is declared before tiles_, so it reads the size before the move empties the vector.
PairingBoard::PairingBoard(int width, std::vector<Tile> tiles)
    : width_(width), height_(static_cast<int>(tiles.size()) / width), tiles_(std::move(tiles)) {
    UpdateHint();
}

PairingBoard PairingBoard::Deal(const MiniGameRules::LevelData& level) {
    std::vector<Tile> tiles;
    for (int pair = 0, kind = 0; pair < level.TileNum() / 2; ++pair) {
        tiles.insert(tiles.end(), 2, {.id_ = kind});
        // An odd pair always ends its kind, an even one just in the groups that singleFreq_
        // covers. With singleFreq_ 1, pairs 0 and 1 are kinds 0 and 1, then pairs 2 and 3 share
        // kind 2.
        kind += pair % 2 == 1 || pair / 2 % 4 < level.singleFreq_;
    }
    // Shuffled before the treasures are set, so that they don't all fall to the lowest kinds, and
    // again afterwards to scatter them.
    MyExtensions::Shuffle(tiles);
    for (int i = 0; i < level.item_; ++i)
        port::At(tiles, i).item_ = true;
    MyExtensions::Shuffle(tiles);
    return {level.fieldWidth_, std::move(tiles)};
}

int PairingBoard::IndexOf(const Point& cell) const {
    return cell.X >= 0 && cell.X < width_ && cell.Y >= 0 && cell.Y < height_ ? cell.Y * width_ + cell.X : -1;
}

int PairingBoard::CountLeftTile() const {
    return static_cast<int>(std::ranges::count_if(tiles_, &Tile::exist_));
}

int PairingBoard::CountTreasures() const {
    return static_cast<int>(
        std::ranges::count_if(tiles_, [](const Tile& t) { return t.item_ && !t.exist_; }));
}

bool PairingBoard::IsHintExist() const {
    return std::ranges::any_of(tiles_, &Tile::hint_);
}

int PairingBoard::ConnectedFrames() const {
    if (connectedRoute_.empty()) return CONNECTED_SPAN;
    return std::min(port::At(tiles_, IndexOf(connectedRoute_.back())).age_, CONNECTED_SPAN);
}

// --- Ways --------------------------------------------------------------------------------------------------

/// Among equals the first wins: along the row and then the column, the other way round, by any other row, by
/// any other column.
PairingBoard::Way PairingBoard::FindWay(int from, int to) const {
    const Point a = CellOf(from), b = CellOf(to);
    Way best;
    const auto consider = [&](const Point& first, const Point& second) {
        int length = 0;
        // The goal is still occupied and has to count as free, as does the ring, where the index
        // is -1. The start tile blocks a way that doubles back over it.
        const bool free = WalkRuns(a, {first, second, b}, [&](const Point& cell) {
            const int index = IndexOf(cell);
            ++length;
            return index == -1 || index == to || !port::At(tiles_, index).exist_;
        });
        // One that runs over its goal and back loses against the straight one.
        if (free && (best.length == -1 || length < best.length)) best = {first, second, length};
    };
    consider({b.X, a.Y}, b);
    consider({a.X, b.Y}, b);
    for (int y = -1; y <= height_; ++y)
        consider({a.X, y}, {b.X, y});
    for (int x = -1; x <= width_; ++x)
        consider({x, a.Y}, {x, b.Y});
    return best;
}

std::vector<Point> PairingBoard::GetConnectedRoute(int from, int to) const {
    const Way way = FindWay(from, to);
    // Covers -1 for no way and 0 for a tile paired with itself.
    if (way.length < 1) return {};
    std::vector<Point> route{CellOf(from)};
    WalkRuns(CellOf(from), {way.first, way.second, CellOf(to)}, [&](const Point& cell) {
        route.push_back(cell);
        return true;
    });
    return route;
}

void PairingBoard::UpdateHint() {
    for (Tile& tile : tiles_)
        tile.hint_ = false;
    for (int a = 0; a < std::ssize(tiles_); ++a) {
        for (int b = 0; b < a; ++b) {
            Tile &one = port::At(tiles_, a), &other = port::At(tiles_, b);
            if (one.exist_ && other.exist_ && one.id_ == other.id_ && FindWay(a, b).length > 0)
                one.hint_ = other.hint_ = true;
        }
    }
}

// --- Playing -----------------------------------------------------------------------------------------------

PairingBoard::Click PairingBoard::OnClickTile(int tileIx) {
    if (!Lib::CheckLength(tiles_, tileIx)) return Click::Nothing;
    // Cleared first, so a cancelled, missed or completed pair leaves nothing selected; the
    // Selected case sets it again.
    const int before = std::exchange(selectedIx_, -1);
    Tile& tile = port::At(tiles_, tileIx);
    if (tileIx == before || !tile.exist_) return before == -1 ? Click::Nothing : Click::Cancelled;
    if (before == -1 || port::At(tiles_, before).id_ != tile.id_) {
        selectedIx_ = tileIx;
        return Click::Selected;
    }
    std::vector<Point> route = GetConnectedRoute(before, tileIx);
    if (route.empty()) return Click::Missed;
    connectedRoute_ = std::move(route);
    tile.exist_ = port::At(tiles_, before).exist_ = false;
    UpdateHint();
    return Click::Paired;
}

void PairingBoard::ShuffleProducts() {
    selectedIx_ = -1;
    // The old way names cells whose tiles are about to move; once cleared, it makes
    // ConnectedFrames report that nothing runs.
    connectedRoute_.clear();
    MyExtensions::Shuffle(tiles_);
    UpdateHint();
}

void PairingBoard::Step() {
    for (Tile& tile : tiles_) {
        if (!tile.exist_) Tick(tile.age_);
    }
}

}  // namespace game
