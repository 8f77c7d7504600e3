/*
 * Lays out a map by carrying out one line after another on the rows of cells that the caller owns.
 * Each cell holds a stack of layers with the top one first, so whatever comes on top is inserted
 * at the front. The size has to come first, then whatever replaces cells (fill and store), then
 * whatever adds to them (put, lay and scatter). Cells go through At, which checks the edges of the
 * map, and taken_ remembers which cells put has used, so that things don't overlap and scatter
 * keeps clear of them.
 */
#include "tools/pack/MapPlan.h"

#include "tools/pack/art/Script.h"

#include <random>

namespace pack {
namespace {

constexpr int kMostCells = 255;

int ReadCells(const Line& line, std::size_t word, int least = 0) {
    return line.Number(line.Word(word, "a number of cells"), least, kMostCells);
}

/// X Y WIDTH HEIGHT
Area ReadCellArea(const Line& line, std::size_t word) {
    return {ReadCells(line, word), ReadCells(line, word + 1), ReadCells(line, word + 2, 1),
            ReadCells(line, word + 3, 1)};
}

template <class Visit>
void ForArea(const Area& area, Visit visit) {
    tarvex::framework::ForCells({area.x, area.y, area.w, area.h}, visit);
}

/// Depends on the cell alone, so that a change in one corner of a map leaves the rest as it was.
std::mt19937 ChanceAt(int x, int y) {
    // The seed differs for each cell as long as x stays below 256: cell 3,2 gets 2 * 256 + 3 =
    // 515. The standard fixes the numbers of mt19937, so a map comes out the same on every
    // platform.
    return std::mt19937(static_cast<std::uint32_t>(y * (kMostCells + 1) + x));
}

}  // namespace

/// A store's floor, the strips by which it grows, and the ring of walls around them. The game shows only the
/// walls next to the floor of the day, so every strip carries the wall that it is until its level is reached.
class MapPlan::Store {
  public:
    // The members are set in the order of their declaration, and the later ones read options_, so
    // it must stay declared before them. The door keeps one cell from either end for its two
    // windows: a floor at x 10 that is 8 wide allows 11 to 16.
    Store(const MapModels& models, const Line& line)
        : models_(models),
          line_(line),
          floor_(ReadCellArea(line, 1)),
          options_(line, 5, {"door", "left", "right", "back", "rival"}),
          owner_(options_.Has("rival") ? "RIVAL_" : ""),
          door_(line.Number(options_.Get("door"), floor_.x + 1, floor_.x + floor_.w - 2)),
          left_(ReadLevels("left")),
          right_(ReadLevels("right")),
          back_(ReadLevels("back")) {}

    // The lists include the ring, and the front has just its row of walls. A floor of 10 5 8 6
    // with "1,2" on the left, "3" at the back and nothing on the right gives 7 3 12 9.
    Area Whole() const {
        const auto left = static_cast<int>(left_.size()), back = static_cast<int>(back_.size());
        return {floor_.x - left, floor_.y - back, floor_.w + left + static_cast<int>(right_.size()),
                floor_.h + back + 1};
    }

    // Row and column each have a level: 0 on the floor, 1 to 4 on a strip, kRing on the outermost
    // cells. The higher one decides which wall stands here, and equal levels, as in a corner, get
    // none. For a floor at 10,5 with "1,2" on the left, cell 8,6 is in the second strip: a left
    // wall, UNBUILT, EXPANSION_2 and FLOOR, from top to bottom.
    Layers LayersAt(int x, int y) const {
        const int right = floor_.x + floor_.w, front = floor_.y + floor_.h;
        const int column = x < floor_.x ? Level(left_, floor_.x - 1 - x) : Level(right_, x - right);
        const int row = y == front ? kRing : Level(back_, floor_.y - 1 - y), level = std::max(column, row);
        Layers layers;
        const auto add = [&](const std::string& name) {
            const Placed placed = models_.Read(line_, name);
            layers.emplace_back(placed.modelId, placed.frame);
        };
        if (row > column) add(y == front ? FrontWall(x) : kBackWalls[x % std::ssize(kBackWalls)]);
        if (column > row) add(x >= right ? "WALL_SIDE" : kLeftWalls[y % std::ssize(kLeftWalls)]);
        if (level > 0 && level < kRing) {
            add("UNBUILT");
            add(owner_ + "EXPANSION_" + std::to_string(level));
        }
        add(level == kRing ? owner_ + "APRON" : "FLOOR");
        return layers;
    }

  private:
    // The ring lies above every level, so that std::max always prefers it.
    static constexpr int kMostLevel = 4, kRing = kMostLevel + 1;
    static constexpr const char* kBackWalls[] = {"WALL_BACK", "WALL_BACK_POSTERS", "WALL_BACK",
                                                 "WALL_BACK_CLOCK", "WALL_BACK"};
    static constexpr const char* kLeftWalls[] = {"WALL_LEFT", "WALL_LEFT_POSTERS", "WALL_LEFT",
                                                 "WALL_LEFT_WINDOW"};

    /// From the floor outwards, the ring last.
    std::vector<int> ReadLevels(std::string_view side) const {
        std::vector<int> levels;
        if (options_.Has(side)) {
            // Levels may not fall on the way outwards, so each one is the least for the next:
            // "1,1,3" is fine, "2,1" is not. A side without strips has only the ring, right beside
            // the floor.
            for (const std::string& word : Split(options_.Get(side), ','))
                levels.push_back(line_.Number(word, levels.empty() ? 1 : levels.back(), kMostLevel));
        }
        levels.push_back(kRing);
        return levels;
    }

    // A negative strip means that the cell is not beyond this side. There is no check at the other
    // end, so cells must come from Whole().
    static int Level(const std::vector<int>& levels, int strip) {
        return strip < 0 ? 0 : levels[static_cast<std::size_t>(strip)];
    }

    std::string FrontWall(int x) const {
        if (x == door_) return owner_ + "ENTRANCE";
        return x == door_ - 1 ? "WINDOW_LEFT" : x == door_ + 1 ? "WINDOW_RIGHT" : "WALL_FRONT";
    }

    // Both references must outlive the store, which AddStore makes and drops within one line.
    const MapModels& models_;
    const Line& line_;
    const Area floor_;
    const Options options_;
    const std::string owner_;
    const int door_;
    const std::vector<int> left_, right_, back_;
};

void MapPlan::Read(const Line& line) {
    static constexpr std::pair<std::string_view, void (MapPlan::*)(const Line&)> kReaders[] = {
        {"size", &MapPlan::SetSize}, {"fill", &MapPlan::Fill},       {"put", &MapPlan::Put},
        {"lay", &MapPlan::Lay},      {"scatter", &MapPlan::Scatter}, {"store", &MapPlan::AddStore}};
    for (const auto& [word, read] : kReaders) {
        if (word == line.words[0]) return (this->*read)(line);
    }
    line.Fail("nothing is known of \"" + line.words[0] + "\"");
}

void MapPlan::SetSize(const Line& line) {
    if (!rows_.empty()) line.Fail("the map has its size already");
    // The line gives the width first, but the outer vector holds the rows, so the second number is
    // used first.
    rows_.assign(static_cast<std::size_t>(ReadCells(line, 2, 1)),
                 std::vector<Layers>(static_cast<std::size_t>(ReadCells(line, 1, 1))));
}

void MapPlan::Fill(const Line& line) {
    const std::vector<Placed> grounds = ReadModels(line);
    ForArea(ReadCellArea(line, 2), [&](int x, int y) {
        const Placed& ground = grounds[ChanceAt(x, y)() % grounds.size()];
        // This replaces all that the cell had, so a fill belongs before the lines that add
        // something there.
        At(line, x, y) = {{ground.modelId, ground.frame}};
    });
}

void MapPlan::Put(const Line& line) {
    const std::vector<Placed> things = ReadModels(line);
    const int x = ReadCells(line, 2), y = ReadCells(line, 3);
    const Options options(line, 4, {"n"});
    // How many, and the step in x and y from one to the next. With 3,2,0 at 4,5 the things go to x
    // 4, 6 and 8 in row 5, and two models alternate as first, second, first.
    const std::vector<int> repeat = ReadInts(line, options.Get("n", "1,0,0"), 3);
    for (int i = 0; i < repeat[0]; i++) {
        const int left = x + i * repeat[1], top = y + i * repeat[2];
        Place(line, things[static_cast<std::size_t>(i) % things.size()], left, top);
    }
}

void MapPlan::Lay(const Line& line) {
    const Placed mark = models_.Read(line, line.Word(1, "the model"));
    Layers& layers = At(line, ReadCells(line, 2), ReadCells(line, 3));
    // This covers one cell whatever the size of the model, and leaves taken_ alone, so it may lie
    // where something has been put.
    layers.emplace(layers.begin(), mark.modelId, mark.frame);
}

void MapPlan::Scatter(const Line& line) {
    const std::vector<Placed> things = ReadModels(line);
    const auto percent = static_cast<std::uint32_t>(line.Number(line.Word(6, "the percentage"), 1, 100));
    const int ground = models_.Find(line, line.Word(7, "the ground")).modelId;
    ForArea(ReadCellArea(line, 2), [&](int x, int y) {
        Layers& layers = At(line, x, y);
        std::mt19937 chance = ChanceAt(x, y);
        // Without this, the number that picked the ground in Fill would decide here as well, and
        // the things would follow the pattern of the ground.
        chance.discard(1);  // which has chosen the ground
        // Only bare ground of the given model qualifies, in any of its frames. With 100 percent
        // every such cell that hides nothing gets a thing.
        if (layers.size() != 1 || layers[0].first != ground || WouldHide(x, y) || chance() % 100 >= percent)
            return;
        const Placed& thing = things[chance() % things.size()];
        if (thing.size != tarvex::Size(1, 1)) line.Fail("only things of one cell can be scattered");
        layers.emplace(layers.begin(), thing.modelId, thing.frame);
    });
}

void MapPlan::AddStore(const Line& line) {
    const Store store(models_, line);
    // The ring and the strips are replaced along with the floor, so the ground below a store
    // doesn't matter.
    ForArea(store.Whole(), [&](int x, int y) { At(line, x, y) = store.LayersAt(x, y); });
}

std::vector<Placed> MapPlan::ReadModels(const Line& line) const {
    std::vector<Placed> all;
    for (const std::string& word : Split(line.Word(1, "the model"), ','))
        all.push_back(models_.Read(line, word));
    return all;
}

bool MapPlan::WouldHide(int x, int y) const {
    // What is subtracted from the cell: for 5,5 it looks at 5,5, 4,5, 5,4, 4,4 and 3,3.
    constexpr std::pair<int, int> kBehind[] = {{0, 0}, {1, 0}, {0, 1}, {1, 1}, {2, 2}};
    return std::ranges::any_of(kBehind, [&](const auto& by) {
        return taken_.contains({x - by.first, y - by.second});
    });
}

MapPlan::Layers& MapPlan::At(const Line& line, int x, int y) {
    // Before the size is known there are no rows, so the test of y is already true and rows_[0] is
    // never reached.
    if (x < 0 || y < 0 || y >= std::ssize(rows_) || x >= std::ssize(rows_[0]))
        line.Fail("this reaches beyond the map");
    return rows_[static_cast<std::size_t>(y)][static_cast<std::size_t>(x)];
}

void MapPlan::Place(const Line& line, const Placed& placed, int x, int y) {
    ForArea({x, y, placed.size.Width, placed.size.Height}, [&](int u, int v) {
        // Called for its check alone, so that a thing that sticks out fails before its cell is
        // taken.
        At(line, u, v);
        const auto [other, isFree] = taken_.try_emplace({u, v}, line.number);
        if (!isFree)
            line.Fail("line " + std::to_string(other->second) + " has put something on " + std::to_string(u) +
                      "," + std::to_string(v));
    });
    // A thing takes all its cells but is entered once, in the last of them: 2 by 3 cells at 4,5
    // take 4,5 to 5,7, and the layer goes to 5,7.
    Layers& last = At(line, x + placed.size.Width - 1, y + placed.size.Height - 1);
    last.emplace(last.begin(), placed.modelId, placed.frame);
}

}  // namespace pack
