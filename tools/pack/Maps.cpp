#include "tools/pack/Maps.h"

#include "host/Files.h"
#include "tools/pack/MapFileWriter.h"
#include "tools/pack/Source.h"

#include <algorithm>
#include <filesystem>
#include <functional>

namespace pack {
namespace {

using namespace tarvex;             // NOLINT: a source of a tool
using namespace tarvex::framework;  // NOLINT

constexpr int kMost = 32767;  // what the files hold for models and frames

template <std::size_t N>
int Choice(const Line& line, const std::string& word, const char* const (&names)[N]) {
    const auto found = std::find(std::begin(names), std::end(names), word);
    if (found == std::end(names)) {
        std::string list;
        for (const char* name : names)
            list += list.empty() ? name : std::string(", ") + name;
        line.Fail("\"" + word + "\" is none of " + list);
    }
    return static_cast<int>(found - std::begin(names));
}

constexpr const char* kDirs[] = {"up", "right", "down", "left"};

std::vector<int> Numbers(const Line& line, std::string_view word, char divider, std::size_t count = 0) {
    std::vector<int> numbers;
    for (const std::string& part : Split(word, divider))
        numbers.push_back(line.Number(part, -kMost, kMost));
    if (count != 0 && numbers.size() != count) line.Fail(std::to_string(count) + " numbers belong here");
    return numbers;
}

Size ReadSize(const Line& line, const std::string& word) {
    const std::vector<int> size = Numbers(line, word, 'x', 2);
    if (size[0] < 1 || size[1] < 1) line.Fail("\"" + word + "\" is no size");
    return {size[0], size[1]};
}

// --- models.txt ----------------------------------------------------------------------------------

struct Models {
    MapFiles::Setting setting;
    std::vector<MapFiles::Structure> structures;
    std::vector<MergeChipSet> merges;
    std::map<std::string, std::size_t> names;  // their structures

    const MapFiles::Structure& Find(const Line& line, const std::string& name) const {
        const auto found = names.find(name);
        if (found == names.end()) line.Fail("there is no model " + name + " in models.txt");
        return structures[found->second];
    }
};

/// A model that is entered from some sides only.
Grid<FrameSet::Costs> Entrances(const Line& line, const std::string& sides, const Size& size) {
    auto route = FrameSet::MakeRoute(ChipStructure::RouteType::Move, size);
    std::vector<int> open;
    for (const std::string& side : Split(sides, ','))
        open.push_back(Choice(line, side, kDirs));
    const auto isInside = [&](int x, int y) { return x > 0 && y > 0 && x <= size.Width && y <= size.Height; };
    ForCells({0, 0, route.Width(), route.Height()}, [&](int x, int y) {
        for (int dir = 0; dir < Dir::END; ++dir) {
            const bool to = isInside(x + Dir::CELL_OFFSET[dir][0], y + Dir::CELL_OFFSET[dir][1]);
            if (isInside(x, y) && to) continue;
            const int side = to ? (dir + 2) % Dir::END : dir;
            if (std::find(open.begin(), open.end(), side) == open.end())
                route[y][x][static_cast<std::size_t>(dir)] = ChipStructure::Cost::Stop;
        }
    });
    return route;
}

MapFiles::Structure ReadModel(const Line& line) {
    MapFiles::Structure model;
    model.modelId = line.Number(line.Word(1, "the number"), 0, kMost);
    model.size = ReadSize(line, line.Word(3, "the size"));
    const std::string& route = line.Word(4, "how people walk over it");
    if (route.starts_with("enter:")) {
        model.type = ChipStructure::RouteType::Custom;
        model.frames[0].route = Entrances(line, route.substr(6), model.size);
    } else {
        constexpr const char* kTypes[] = {"move", "stop", "none"};
        model.type = static_cast<ChipStructure::RouteType>(Choice(line, route, kTypes) + 1);
    }
    for (std::size_t i = 5; i < line.words.size(); i++) {
        const std::string& word = line.words[i];
        if (word.starts_with("capacity:")) {
            model.usageCapacity = line.Number(word.substr(9), 1, kMost);
            continue;
        }
        constexpr const char* kMarks[] = {"passing", "priority"};
        (Choice(line, word, kMarks) == 0 ? model.passing : model.inPriority) = true;
    }
    return model;
}

/// A place where people stand: X,Y[,H] DIRECTION [GROUP]
void AddNode(const Line& line, MapFiles::FrameSetSource& set, ChipStructure::NodeType type) {
    std::vector<int> place = Numbers(line, line.Word(1, "the place"), ',');
    place.resize(3);
    ChipStructure::ChipNode node;
    node.Type = type;
    node.Pos = {place[0], place[1], place[2]};
    node.Dir = Choice(line, line.Word(2, "the direction"), kDirs);
    node.Group = line.words.size() > 3 ? line.Number(line.words[3], 0, 99) : 0;
    node.Id = static_cast<int>(std::count_if(set.nodes.begin(), set.nodes.end(), [&](const auto& other) {
        return other.Type == node.Type && other.Group == node.Group;
    }));
    set.nodes.push_back(node);
}

/// What is said of a model in the lines below it.
void ReadDetail(const Line& line, MapFiles::Structure& model) {
    MapFiles::FrameSetSource& set = model.frames.back();
    const auto [w, h] = std::pair(model.size.Width, model.size.Height);
    const std::string& word = line.words[0];
    const std::string& value = line.Word(1, "what belongs to " + word);
    if (word == "use") {
        AddNode(line, set, ChipStructure::NodeType::Usage);
    } else if (word == "wait") {
        AddNode(line, set, ChipStructure::NodeType::Queue);
    } else if (word == "line") {
        constexpr const char* kPoints[] = {"outside", "node"};
        constexpr const char* kLogics[] = {"auto", "meandering", "straight"};
        ChipStructure::QueueData queue;
        queue.Group = static_cast<int>(set.queues.size());
        queue.Point = static_cast<ChipStructure::QueuePoints>(Choice(line, value, kPoints));
        queue.Logic = static_cast<ChipStructure::QueueLogics>(Choice(line, line.Word(2, "its way"), kLogics));
        queue.Interval = line.Number(line.Word(3, "the distance"), 0, 999);
        if (line.words.size() > 4) queue.PriorityDir = Choice(line, line.words[4], kDirs);
        set.queues.push_back(queue);
    } else if (word == "height") {
        set.height = Grid<int>(w, h, line.Number(value, -999, 999));
    } else if (word == "groups") {
        set.groups = Grid<std::vector<int>>(w, h, Numbers(line, value, ','));
    } else if (word == "blocked") {
        set.obstacle = Grid<bool>(3 * w, 3 * h);
        const std::vector<std::string> rows = Split(value, '/');
        if (std::ssize(rows) != 3 * h) line.Fail(std::to_string(3 * h) + " rows belong here");
        for (int y = 0; y < 3 * h; y++) {
            const std::string& row = rows[static_cast<std::size_t>(y)];
            if (std::ssize(row) != 3 * w) line.Fail("a row has " + std::to_string(3 * w) + " parts");
            for (int x = 0; x < 3 * w; x++)
                set.obstacle[y][x] = row[static_cast<std::size_t>(x)] == '1';
        }
    } else if (word == "walls") {
        set.borders = Grid<FrameSet::Walls>(w + 1, h + 1);
        for (const std::string& side : Split(value, ',')) {
            const int dir = Choice(line, side, kDirs);
            for (int i = 0; i < (dir % 2 == 0 ? w : h); i++) {
                if (dir % 2 == 0)
                    set.borders[dir == Dir::UP ? 0 : h][i].Top = true;
                else
                    set.borders[i][dir == Dir::LEFT ? 0 : w].Left = true;
            }
        }
    } else if (word == "object") {
        const std::vector<int> sheet = Numbers(line, value, ':', 2);
        ChipObject& object = set.objects.emplace_back();
        object.Id = static_cast<int>(set.objects.size()) - 1;
        object.Seb = sheet[0];
        object.Frame = sheet[1];
        constexpr const char* kLayers[] = {"normal", "back", "front"};
        if (line.words.size() > 2)
            object.Layer = static_cast<ChipObject::Layers>(Choice(line, line.words[2], kLayers));
    } else if (word == "frames") {
        const std::vector<int> range = Numbers(line, value, '-', 2);
        MapFiles::FrameSetSource next;
        next.ranges = {{range[0], range[1]}};
        next.route = model.frames[0].route;
        model.frames.push_back(next);
    } else {
        line.Fail("nothing is known of \"" + word + "\"");
    }
}

/// Which neighbours a piece has, 010/011/000 say, and the frame that it shows then.
void ReadPattern(const Line& line, MergeChipSet& set) {
    int key = 0, bit = 0;
    for (const std::string& row : Split(line.words[0], '/')) {
        for (std::size_t column = 0; column < row.size() && column < 3; column++)
            key |= (row[column] == '1') << (bit + static_cast<int>(column));
        bit += 5;
    }
    const int pattern = bit == 15 ? MergeChipSet::GetIdFromKey(key) : -1;
    if (pattern == -1) line.Fail("\"" + line.words[0] + "\" is no pattern of neighbours");
    set.frames_[static_cast<std::size_t>(pattern)] = line.Number(line.Word(1, "the frame"), 0, kMost);
}

Models ReadModels(const std::string& path, const std::string& name) {
    Models models;
    std::function<void(const Line&)> detail;
    for (const Line& line : ReadLines(path, name)) {
        const std::string& word = line.words[0];
        if (line.indented) {
            if (!detail) line.Fail("this belongs to no line above it");
            detail(line);
        } else if (word == "view") {
            constexpr const char* kViews[] = {"isometric", "diagonal", "top"};
            constexpr const char* kDepths[] = {"plain", "delux"};
            models.setting.view =
                static_cast<ViewMode::Modes>(Choice(line, line.Word(1, "the view"), kViews));
            models.setting.chipSize = ReadSize(line, line.Word(2, "the size of a chip"));
            models.setting.depthMode =
                static_cast<DepthModes>(Choice(line, line.Word(3, "the depths"), kDepths));
        } else if (word == "model") {
            if (!models.names.emplace(line.Word(2, "the name"), models.structures.size()).second)
                line.Fail("there is a model " + line.words[2] + " already");
            models.structures.push_back(ReadModel(line));
            detail = [&models](const Line& below) { ReadDetail(below, models.structures.back()); };
        } else if (word == "merge") {
            MergeChipSet& set = models.merges.emplace_back();
            set.id_ = static_cast<int>(models.merges.size()) - 1;
            for (std::size_t i = 1; i < line.words.size(); i++)
                set.modelIds_.push_back(models.Find(line, line.words[i]).modelId);
            detail = [&models](const Line& below) { ReadPattern(below, models.merges.back()); };
        } else {
            line.Fail("expected a view, a model or a merge, not \"" + word + "\"");
        }
    }
    return models;
}

// --- Maps ----------------------------------------------------------------------------------------

/// Reads "key C MODEL[:FRAME]…" lines and the grids below them, each of which lies on the one before it.
class MapText {
  public:
    MapText(const Models& models, std::string path, std::string name)
        : models_(models), path_(std::move(path)), name_(std::move(name)) {}

    port::Bytes Pack() {
        const auto bytes = host::files::Read(path_);
        if (!bytes) throw std::runtime_error("no such file: " + path_);
        const std::string_view text(reinterpret_cast<const char*>(bytes->data()), bytes->size());
        bool inGrid = false;
        for (std::string row : Split(text, '\n')) {
            number_++;
            row.erase(row.find_last_not_of(" \t\r") + 1);
            if (inGrid && !row.empty()) {
                ReadRow(row);
                continue;
            }
            if (inGrid) EndGrid();
            inGrid = row == "grid";
            y_ = 0;
            if (!inGrid) ReadKey(row);
        }
        if (inGrid) EndGrid();
        if (rows_.empty()) Fail(0, "there is no grid");

        Grid<MapFiles::Layers> cells(std::ssize(rows_[0]), std::ssize(rows_));
        ForCells({0, 0, cells.Width(), cells.Height()}, [&](int x, int y) {
            cells[y][x] = rows_[static_cast<std::size_t>(y)][static_cast<std::size_t>(x)];
        });
        return MapFiles::WriteMap(cells);
    }

  private:
    struct Key {
        MapFiles::Layers layers;
        Size size{1, 1};  // of the top one
    };

    [[noreturn]] void Fail(std::size_t column, const std::string& message) const {
        throw std::runtime_error(name_ + ":" + std::to_string(number_) +
                                 (column > 0 ? ":" + std::to_string(column) : "") + ": " + message);
    }

    void ReadKey(const std::string& row) {
        const Line line = ParseLine(name_, number_, row);
        if (line.words.empty()) return;
        if (line.words[0] != "key") line.Fail("expected a key or a grid, not \"" + line.words[0] + "\"");
        const std::string& letter = line.Word(1, "the character");
        if (letter.size() != 1 || letter == ".") line.Fail("\"" + letter + "\" can't be a key");
        Key key;
        line.Word(2, "the model");
        for (std::size_t i = 2; i < line.words.size(); i++) {
            const std::vector<std::string> parts = Split(line.words[i], ':');
            const MapFiles::Structure& model = models_.Find(line, parts[0]);
            if (i == 2) key.size = model.size;
            key.layers.emplace_back(model.modelId, parts.size() > 1 ? line.Number(parts[1], 0, kMost) : 0);
        }
        if (!keys_.emplace(letter[0], std::move(key)).second)
            line.Fail("there is a key " + letter + " already");
    }

    void ReadRow(const std::string& row) {
        if (!rows_.empty() && row.size() != rows_[0].size())
            Fail(std::min(row.size(), rows_[0].size()) + 1, "the row has " + std::to_string(row.size()) +
                                                                " cells, not " +
                                                                std::to_string(rows_[0].size()));
        if (first_) rows_.emplace_back(row.size());
        if (y_ >= rows_.size()) Fail(1, "the grid has more rows than the one before it");
        for (std::size_t x = 0; x < row.size(); x++) {
            if (row[x] == '.') continue;
            const auto key = keys_.find(row[x]);
            if (key == keys_.end()) Fail(x + 1, std::string("there is no key ") + row[x]);
            if (key->second.size.Width > static_cast<int>(x) + 1 ||
                key->second.size.Height > static_cast<int>(y_) + 1)
                Fail(x + 1, "the model lies partly off the map: it stands on its lowest cell on the right");
            MapFiles::Layers& cell = rows_[y_][x];
            cell.insert(cell.begin(), key->second.layers.begin(), key->second.layers.end());
        }
        y_++;
    }

    void EndGrid() {
        if (y_ != rows_.size()) Fail(0, "the grid has fewer rows than the one before it");
        first_ = false;
    }

    const Models& models_;
    std::string path_, name_;
    int number_ = 0;
    std::map<char, Key> keys_;
    std::vector<std::vector<MapFiles::Layers>> rows_;
    bool first_ = true;
    std::size_t y_ = 0;
};

}  // namespace

std::map<std::string, port::Bytes> MakeMaps(const std::string& folder, const std::string& name) {
    const Models models = ReadModels(folder + "/models.txt", name + "/models.txt");
    std::map<std::string, port::Bytes> files{{"setting.sys", MapFiles::WriteSetting(models.setting)},
                                             {"chip.sys", MapFiles::WriteStructures(models.structures)},
                                             {"merge.sys", MapFiles::WriteMerges(models.merges)}};
    for (const std::string& file : host::files::List(folder)) {
        if (file == "models.txt" || !file.ends_with(".txt")) continue;
        files[std::filesystem::path(file).stem()] =
            MapText(models, folder + "/" + file, name + "/" + file).Pack();
    }
    return files;
}

}  // namespace pack
