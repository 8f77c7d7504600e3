/*
 * Reads the description of the models of a map into the structs that MapFileWriter.h writes, and
 * answers how a map names them. The constructor goes through the lines in order: an unindented
 * line opens a view, a model or a merge, and the indented lines below it go to ReadDetail or
 * ReadPattern. Names are entered as their lines are read, so a model has to stand above the lines
 * that refer to it. Afterwards Find and Read turn words of a map into a model, a frame and the
 * cells it covers. Mistakes end in Line::Fail, and the code after such a call counts on it not
 * coming back.
 */
#include "tools/pack/MapModels.h"

#include "tools/pack/art/Script.h"

#include <functional>

namespace pack {
namespace {

using namespace tarvex;             // NOLINT: a source of a tool
using namespace tarvex::framework;  // NOLINT

constexpr int kMost = 32767;  // what the files hold for models and frames

// Gives the position of the word in the list. Callers cast it to an enum or use it as a direction,
// so each list must keep the order of the values that it stands for.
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

// In the order of Dir, as the positions are compared with Dir::UP and Dir::LEFT and serve as
// indices of sides and turns.
constexpr const char* kDirs[] = {"up", "right", "down", "left"};

// A count of 0 accepts any length. "2x3" with the divider 'x' gives 2 and 3.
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

/// How a model is entered, side by side.
struct Ways {
    // By direction. A side that is never named keeps the cost whose value is 0.
    std::array<ChipStructure::Cost, Dir::END> sides{};
    bool split = false;  // nobody walks from one of its cells to another

    // A later call wins: ReadModel first sets the sides of "enter:" and then those of "slow", so a
    // side named in both ends up slow.
    void Set(const Line& line, const std::string& names, ChipStructure::Cost cost) {
        for (const std::string& side : Split(names, ','))
            sides[static_cast<std::size_t>(Choice(line, side, kDirs))] = cost;
    }

    // The grid has a ring of cells around the model, so the model itself starts at 1,1. Only steps
    // that cross its edge, and with split those between its own cells, are changed; the others
    // stay as the Move route has them. The quarters say how far the model is turned from the way
    // it is described.
    Grid<FrameSet::Costs> MakeRoute(const Size& size, int quarters = 0) const {
        auto route = FrameSet::MakeRoute(ChipStructure::RouteType::Move, size);
        const auto isInside = [&](int x, int y) {
            return x > 0 && y > 0 && x <= size.Width && y <= size.Height;
        };
        ForCells({0, 0, route.Width(), route.Height()}, [&](int x, int y) {
            for (int dir = 0; dir < Dir::END; ++dir) {
                const bool from = isInside(x, y),
                           to = isInside(x + Dir::CELL_OFFSET[dir][0], y + Dir::CELL_OFFSET[dir][1]);
                ChipStructure::Cost& cost = route[y][x][static_cast<std::size_t>(dir)];
                if (from != to)
                    cost = sides[static_cast<std::size_t>((dir + (to ? 2 : 0) - quarters + Dir::END) %
                                                          Dir::END)];
                else if (from && split)
                    cost = ChipStructure::Cost::Stop;
            }
        });
        return route;
    }
};

/// The game turns and mirrors routes by itself, but not both at once, as the back of a shelf would need.
void AddTurns(MapModel& model, const Ways& ways) {
    // The routes are made with model.size as it stands, and that still fits after a quarter turn
    // only if width and height are equal.
    if (model.size.Width != model.size.Height) return;
    for (int dir = 0; dir < Dir::END; dir++) {
        const int frame = model.turns[static_cast<std::size_t>(dir)];
        // The set applies to this one frame. Models are described as they face right, so right
        // itself needs 0 quarters, down 1, left 2 and up -1.
        if (frame >= 0)
            model.frames.push_back({{{frame, frame}}, ways.MakeRoute(model.size, dir - Dir::RIGHT)});
    }
}

// Words 1 and 2 are the number and the name; then come either "like" and another model, or a size,
// a route and options. A copy takes over everything that the other model has at this point, with
// its details, and differs in the number alone. Its further words are not read.
MapModel ReadModel(const Line& line, const MapModels& others) {
    const bool isCopy = line.Word(3, "the size") == "like";
    MapModel model = isCopy ? others.Find(line, line.Word(4, "the other model")) : MapModel();
    model.modelId = line.Number(line.words[1], 0, kMost);
    if (isCopy) return model;

    model.size = ReadSize(line, line.words[3]);
    const std::string& route = line.Word(4, "how people walk over it");
    Ways ways;
    model.type = ChipStructure::RouteType::Custom;
    if (route.starts_with("enter:")) {
        ways.Set(line, route.substr(6), ChipStructure::Cost::Move);
    } else if (route == "slow") {
        ways.sides.fill(ChipStructure::Cost::Harf);
    } else {
        constexpr const char* kTypes[] = {"move", "stop", "none"};
        // The list starts at the value 1 of the enum: "stop" is at position 1 and becomes 2.
        model.type = static_cast<ChipStructure::RouteType>(Choice(line, route, kTypes) + 1);
    }
    const Options options(line, 5, {"passing", "priority", "capacity", "slow", "split", "turns", "frame"});
    model.passing = options.Has("passing"), model.inPriority = options.Has("priority");
    if (options.Has("capacity")) model.usageCapacity = line.Number(options.Get("capacity"), 1, kMost);
    if (options.Has("slow")) ways.Set(line, options.Get("slow"), ChipStructure::Cost::Harf);
    ways.split = options.Has("split");
    // Exactly four frames in the order of kDirs. With -1 the model has no frame for that
    // direction, and Read refuses it.
    std::ranges::copy(Numbers(line, options.Get("turns", "-1,-1,-1,-1"), ',', Dir::END), model.turns.begin());
    model.frame = line.Number(options.Get("frame", "0"), 0, kMost);
    // The other types get their route in WriteStructures, so the ways matter just here.
    if (model.type == ChipStructure::RouteType::Custom) {
        model.frames[0].route = ways.MakeRoute(model.size);
        AddTurns(model, ways);
    }
    return model;
}

/// A place where people stand: X,Y[,H] DIRECTION [GROUP]
void AddNode(const Line& line, MapFiles::FrameSetSource& set, ChipStructure::NodeType type) {
    std::vector<int> place = Numbers(line, line.Word(1, "the place"), ',');
    // The height may be left out: "2,1" becomes 2, 1, 0.
    place.resize(3);
    ChipStructure::ChipNode node;
    node.Type = type;
    node.Pos = {place[0], place[1], place[2]};
    node.Dir = Choice(line, line.Word(2, "the direction"), kDirs);
    node.Group = line.words.size() > 3 ? line.Number(line.words[3], 0, 99) : 0;
    // Counted before the node is added, so ids start at 0 for each type and group: the third "use"
    // of a group gets 2.
    node.Id = static_cast<int>(std::count_if(set.nodes.begin(), set.nodes.end(), [&](const auto& other) {
        return other.Type == node.Type && other.Group == node.Group;
    }));
    set.nodes.push_back(node);
}

/// What is said of a model in the lines below it.
void ReadDetail(const Line& line, MapFiles::Structure& model) {
    // Details belong to the set that was added last, so after a "frames" line they describe those
    // frames.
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
        // Lines are numbered as they come, so their order in the source decides their groups.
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
        // Nine parts for each cell, three by three, with '/' between the rows. For a model of one
        // cell "000/010/000" blocks just the middle; any character but '1' leaves a part free.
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
            // The lower edge is the top of row h and the right edge is the left of column w, as a
            // cell holds no other walls. With 2 by 1 cells, "down" sets Top at 0 and 1 of row 1.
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
        // The object is in the list already, hence the 1: ids are positions and start at 0.
        object.Id = static_cast<int>(set.objects.size()) - 1;
        object.Seb = sheet[0];
        object.Frame = sheet[1];
        constexpr const char* kLayers[] = {"normal", "back", "front"};
        if (line.words.size() > 2)
            object.Layer = static_cast<ChipObject::Layers>(Choice(line, line.words[2], kLayers));
    } else if (word == "frames") {
        // "5-9" opens a set for the frames 5 to 9. It takes over the route of the first set, but
        // heights, nodes, queues and objects start empty. Adding it may move the sets in memory,
        // so `set` must not be used after the push_back.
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
    // Each row takes five bits of the key, of which three are used. "010/011/000" sets bit 1 in
    // the first row and bits 6 and 7 in the second, 2 + 64 + 128 = 194. Exactly three rows bring
    // bit to 15; columns beyond the third are ignored and absent ones count as 0.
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

}  // namespace

MapModels::MapModels(const std::string& path, const std::string& name) {
    std::function<void(const Line&)> detail;
    for (const Line& line : ReadLines(path, name)) {
        const std::string& word = line.words[0];
        if (line.indented) {
            if (!detail) line.Fail("this belongs to no line above it");
            detail(line);
        } else if (word == "view") {
            constexpr const char* kViews[] = {"isometric", "diagonal", "top"};
            constexpr const char* kDepths[] = {"plain", "delux"};
            setting.view = static_cast<ViewMode::Modes>(Choice(line, line.Word(1, "the view"), kViews));
            setting.chipSize = ReadSize(line, line.Word(2, "the size of a chip"));
            setting.depthMode = static_cast<DepthModes>(Choice(line, line.Word(3, "the depths"), kDepths));
        } else if (word == "model") {
            models.push_back(ReadModel(line, *this));
            if (!names_.emplace(line.words[2], models.size() - 1).second)
                line.Fail("there is a model " + line.words[2] + " already");
            // The model is looked up anew for each line, because a reference kept from here would
            // dangle once the vector grows.
            detail = [this](const Line& below) { ReadDetail(below, models.back()); };
        } else if (word == "merge") {
            MergeChipSet& set = merges.emplace_back();
            set.id_ = static_cast<int>(merges.size()) - 1;
            // A merge keeps the numbers of the models and not their positions in the list.
            for (std::size_t i = 1; i < line.words.size(); i++)
                set.modelIds_.push_back(Find(line, line.words[i]).modelId);
            detail = [this](const Line& below) { ReadPattern(below, merges.back()); };
        } else {
            line.Fail("expected a view, a model or a merge, not \"" + word + "\"");
        }
    }
}

// The result points into models, so it holds only until another model is added.
const MapModel& MapModels::Find(const Line& line, const std::string& name) const {
    const auto found = names_.find(name);
    if (found == names_.end()) line.Fail("there is no model " + name + " in models.txt");
    return models[found->second];
}

// For a model whose turns are -1,0,3,-1, "NAME:down" gives frame 3, "NAME:up" is a mistake,
// "NAME:7" gives 7 and the bare name gives the model's own frame.
Placed MapModels::Read(const Line& line, const std::string& word) const {
    const std::vector<std::string> parts = Split(word, ':');
    const MapModel& model = Find(line, parts[0]);
    int frame = model.frame;
    // std::isalpha is undefined for negative values, which a plain char may have, hence the cast.
    if (parts.size() > 1 && std::isalpha(static_cast<unsigned char>(parts[1][0]))) {
        frame = model.turns[static_cast<std::size_t>(Choice(line, parts[1], kDirs))];
        if (frame < 0) line.Fail(parts[0] + " can't face that way");
    } else if (parts.size() > 1) {
        frame = line.Number(parts[1], 0, kMost);
    }
    // From this frame on width and height change places: a model of 2 by 1 cells covers 1 by 2
    // with frame 10003.
    constexpr int kMirrored = 10000;
    return {model.modelId, frame,
            frame >= kMirrored ? Size(model.size.Height, model.size.Width) : model.size};
}

}  // namespace pack
