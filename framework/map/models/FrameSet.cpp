/*
 * Builds the tables of a frame set, reads them from a stream and makes mirrored or turned copies.
 * Deserialize reads the grids in the file's order, keeps them only if they fit the model, and
 * leaves the nodes to ReadNodes. Clone, MakeFlip and MakeRotate share a private constructor for
 * the parts that are copied alike, then fill the grids by plain copies, Transpose or Rotate. Nodes
 * and queues are read and written through one visiting function each, which holds their order and
 * ranges.
 */
#include "base/io/StreamUtil.h"
#include "framework/map/Fields.h"
#include "framework/map/MapSetting.h"
#include "framework/map/Reading.h"
#include "framework/map/models/ChipStructure.h"
#include "framework/map/models/ModelCore.h"

namespace tarvex::framework {
namespace {

// ReadNodes sizes its lists by the group and id of a node, so this bounds how far one record can
// make them grow.
constexpr int kMaxNodes = 4096;

/// The grid with its axes exchanged.
template <class T, class Change>
Grid<T> Transpose(const Grid<T>& from, Change change) {
    // A grid 3 wide and 2 high becomes 2 wide and 3 high, and the cell at x 2, y 0 goes to x 0, y
    // 2.
    Grid<T> to(from.Height(), from.Width());
    ForCells({0, 0, from.Width(), from.Height()}, [&](int x, int y) { to[x][y] = change(from[y][x]); });
    return to;
}

/// The grid turned clockwise by a number of quarters.
template <class T, class Change>
Grid<T> Rotate(const Grid<T>& from, int rot, Change change) {
    // An odd number of quarters exchanges width and height, a half turn keeps them.
    const bool odd = rot % 2 != 0;
    Grid<T> to(odd ? from.Height() : from.Width(), odd ? from.Width() : from.Height());
    ForCells({0, 0, from.Width(), from.Height()}, [&](int x, int y) {
        const Location cell = ChipStructure::GetRotateLocation(rot, {x, y}, from.Width(), from.Height());
        to[cell.Yi][cell.Xi] = change(from[y][x]);
    });
    return to;
}

constexpr auto kSame = [](const auto& value) { return value; };

void VisitNode(auto& node, const auto& visit) {
    visit.Between(node.Type, ChipStructure::NodeType::Usage, ChipStructure::NodeType::Queue);
    visit.Between(node.Group, 0, kMaxNodes - 1);
    visit.Between(node.Id, 0, kMaxNodes - 1);
    visit(node.Pos, node.Dir, node.Chara);
}

void VisitQueue(auto& data, const auto& visit) {
    visit(data.Group);
    visit.Between(data.Point, ChipStructure::QueuePoints::Outside, ChipStructure::QueuePoints::Node);
    visit.Between(data.Logic, ChipStructure::QueueLogics::Auto, ChipStructure::QueueLogics::Straight);
    visit(data.Interval);
    visit.Between(data.PriorityDir, -1, Dir::END - 1);
}

void ForNodes(FrameSet& set, const auto& change) {
    for (auto& groups : set.Nodes) {
        for (auto& nodes : groups)
            std::ranges::for_each(nodes, change);
    }
}

}  // namespace

void ChipStructure::ChipNode::Serialize(OutputStream& stream) const {
    VisitNode(*this, MapWriter(stream));
}

void ChipStructure::ChipNode::Deserialize(InputStream& stream) {
    VisitNode(*this, MapReader(stream));
}

void ChipStructure::QueueData::Serialize(OutputStream& stream) const {
    VisitQueue(*this, MapWriter(stream));
}

void ChipStructure::QueueData::Deserialize(InputStream& stream) {
    VisitQueue(*this, MapReader(stream));
}

ChipStructure::FrameSet::FrameSet(ChipStructure& parent) : Parent(&parent), Frame{{0, 999}} {
    // Without a model there is no size to go by, and the grids stay empty.
    if (!parent.Model) return;
    const Size size = parent.Model->GetSize(0);
    Route = Grid<Costs>(size.Width + 2, size.Height + 2);  // all Stop
    Height = Grid<int>(size.Width, size.Height);
    Groups = Grid<PassGroups>(size.Width, size.Height);
    Obstacle = Grid<bool>(size.Width * 3, size.Height * 3);
    Borders = Grid<Walls>(size.Width + 1, size.Height + 1);
}

// The grids and objects are left to the caller, as each kind of copy treats them in its own way.
// flip_ and rotates_ start empty.
ChipStructure::FrameSet::FrameSet(const FrameSet& source, Copy)
    : Parent(source.Parent), Frame(source.Frame), Nodes(source.Nodes), Queue(source.Queue) {
    ForNodes(*this, [](ChipNode& node) { node.Chara = -1; });
}

/// On the screen, whichever way the model is turned.
void ChipStructure::FrameSet::MirrorNodes() {
    ForNodes(*this, [this](ChipNode& node) {
        // With an XStep.X of 20, an X of 5 becomes 35, and a second mirroring gives 5 again. With
        // four directions, 0 and 3 change places, as do 1 and 2.
        node.Pos.X = 2 * Parent->Setting->ViewMode.XStep.X - node.Pos.X;
        node.Dir = Dir::END - 1 - node.Dir;
    });
}

void ChipStructure::FrameSet::CloneObjects(const FrameSet& source) {
    for (const ChipObject& object : source.Objects)
        Objects.push_back(object.Clone());
}

std::unique_ptr<FrameSet> ChipStructure::FrameSet::Clone() const {
    std::unique_ptr<FrameSet> copy(new FrameSet(*this, Copy()));
    copy->Route = Route;
    copy->Height = Height;
    copy->Groups = Groups;
    copy->Obstacle = Obstacle;
    copy->Borders = Borders;
    copy->CloneObjects(*this);
    return copy;
}

std::unique_ptr<FrameSet> ChipStructure::FrameSet::MakeFlip() const {
    std::unique_ptr<FrameSet> flip(new FrameSet(*this, Copy()));
    flip->Route = Transpose(Route, [](Costs costs) {
        // Exchanging the axes turns direction d into END - 1 - d, as in MirrorNodes, so the costs
        // run backwards.
        std::reverse(costs.begin(), costs.end());
        return costs;
    });
    flip->Height = Transpose(Height, kSame);
    flip->Groups = Transpose(Groups, kSame);
    flip->Obstacle = Transpose(Obstacle, kSame);
    flip->Borders = Transpose(Borders, [](Walls walls) { return Walls{walls.Top, walls.Left}; });
    flip->MirrorNodes();
    flip->CloneObjects(*this);
    return flip;
}

std::unique_ptr<FrameSet> ChipStructure::FrameSet::MakeRotate(int rot) const {
    std::unique_ptr<FrameSet> turned(new FrameSet(*this, Copy()));
    turned->Route = Rotate(Route, rot, [&](Costs costs) {
        // Each cost moves on by rot places: for one quarter, the costs a, b, c, d become d, a, b,
        // c.
        std::rotate(costs.begin(), costs.end() - (rot + Dir::END) % Dir::END, costs.end());
        return costs;
    });
    turned->Height = Rotate(Height, rot, kSame);
    turned->Borders = Rotate(Borders, rot, kSame);
    turned->Groups = Rotate(Groups, rot, kSame);
    turned->Obstacle = Rotate(Obstacle, rot, kSame);
    turned->MirrorNodes();
    return turned;
}

void ChipStructure::FrameSet::Deserialize(InputStream& stream, const Size& size, const Size& routeSize) {
    Frame.clear();
    for (int count = ReadLength(stream); count > 0; --count) {
        const int from = StreamUtil::ReadInt(stream);
        Frame.push_back({from, StreamUtil::ReadInt(stream)});
    }
    const auto readBool = [&] { return StreamUtil::ReadBoolean(stream); };
    // The grids go into locals first, because the stream has to get past them even when they are
    // then dropped.
    auto route = ReadGrid<Costs>(stream, routeSize.Width, routeSize.Height, 16, [&] {
        Costs costs;
        for (Cost& cost : costs)
            cost = ReadEnum(stream, Cost::Weak);
        return costs;
    });
    auto height =
        ReadGrid<int>(stream, size.Width, size.Height, 4, [&] { return StreamUtil::ReadInt(stream); });
    auto groups = ReadGrid<PassGroups>(stream, size.Width, size.Height, 4, [&] {
        std::vector<int> list(static_cast<std::size_t>(ReadLength(stream, sizeof(std::int32_t))));
        for (int& group : list)
            group = StreamUtil::ReadInt(stream);
        return PassGroups(list);
    });
    auto obstacle = ReadGrid<bool>(stream, size.Width * 3, size.Height * 3, 1, readBool);
    auto borders = ReadGrid<Walls>(stream, size.Width + 1, size.Height + 1, 2, [&] {
        const bool left = readBool();
        return Walls{left, readBool()};
    });

    // A model that has another size by now keeps the tables made for it.
    const bool fits =
        Parent->Model && Parent->Model->size_ == size && route.IsSize(size.Width + 2, size.Height + 2);
    // The route has a size of its own in the file, so it is compared apart from the others. Either
    // all five grids are taken or none.
    if (fits) {
        Route = std::move(route);
        Height = std::move(height);
        Groups = std::move(groups);
        // A grid without a single obstacle is dropped, so an empty Obstacle stands for none at
        // all.
        const bool any = std::find(obstacle.begin(), obstacle.end(), true) != obstacle.end();
        Obstacle = any ? std::move(obstacle) : Grid<bool>();
        Borders = std::move(borders);
    }

    // Nodes, queue and objects are taken from the file even when the grids were not.
    ReadNodes(stream);
    Queue.clear();
    for (int count = ReadLength(stream); count > 0; --count)
        Queue.emplace_back().Deserialize(stream);
    Objects.clear();
    for (int count = ReadLength(stream); count > 0; --count)
        Objects.emplace_back().Load(stream);
}

void ChipStructure::FrameSet::ReadNodes(InputStream& stream) {
    for (auto& groups : Nodes)
        groups.clear();
    for (int count = ReadLength(stream); count > 0; --count) {
        ChipNode node;
        node.Deserialize(stream);
        auto& groups = Nodes[static_cast<std::size_t>(node.Type)];
        const auto group = static_cast<std::size_t>(node.Group), id = static_cast<std::size_t>(node.Id);
        // The lists grow to the index: a first node of group 2 and id 1 makes three groups and, in
        // the last, two nodes, of which id 0 is a default node until its own record comes. A
        // second record with the same type, group and id replaces the first.
        if (groups.size() <= group) groups.resize(group + 1);
        if (groups[group].size() <= id) groups[group].resize(id + 1);
        groups[group][id] = node;
    }
}

}  // namespace tarvex::framework
