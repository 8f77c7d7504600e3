#pragma once

#include "base/types/Dir.h"
#include "framework/map/Grid.h"
#include "framework/map/PassGroups.h"
#include "framework/map/models/ChipObject.h"

#include <array>
#include <memory>
#include <vector>

namespace tarvex::framework {

class ModelCore;
struct MapSetting;

/// A place in a queue.
/// Nothing in this game uses it.
struct QueueNode {
    int group_ = 0, x_ = 0, y_ = 0, dir_ = 0, index_ = 0;
};

/// How people walk over a chip model, stand at it and queue for it. From the folder's "chip.sys"; a model
/// that isn't in there can't be walked on.
class ChipStructure {
  public:
    enum class RouteType { Custom, Move, Stop, None };
    /// Of a step. None leaves it to the layers below.
    enum class Cost { Stop, Move, Harf, None, Weak };
    enum class QueuePoints { Outside, Node };
    enum class QueueLogics { Auto, Meandering, Straight };
    enum class NodeType { Usage, Queue };
    enum class BlindStyles { None, Half, All, Custom };

    /// A place where somebody uses the model or waits for it.
    struct ChipNode {
        NodeType Type = NodeType::Usage;
        int Group = 0;
        int Id = 0;
        Point Pos = {};  // from the position of the building's anchor
        int Dir = 0;
        int Chara = 0;

        void Serialize(OutputStream& stream) const;
        /// Throws IllegalFileException for a number that is out of range.
        void Deserialize(InputStream& stream);
    };

    /// How the queue of a node group goes on behind its nodes.
    struct QueueData {
        int Group = 0;
        QueuePoints Point = QueuePoints::Outside;
        QueueLogics Logic = QueueLogics::Meandering;
        int Interval = 6;  // less than 1: the map's
        int PriorityDir = -1;

        void Serialize(OutputStream& stream) const;
        /// Throws IllegalFileException for a number that is out of range.
        void Deserialize(InputStream& stream);
    };

    /// The structure for some of the model's frames. W and H are the footprint in cells.
    class FrameSet {
      public:
        using Costs = std::array<Cost, Dir::END>;
        struct Walls {
            bool Left = false, Top = false;
            friend bool operator==(const Walls&, const Walls&) = default;
        };
        struct Range {
            int From, To;
        };

        /// The default one, with tables as large as the model.
        explicit FrameSet(ChipStructure& parent);
        FrameSet(const FrameSet&) = delete;
        FrameSet& operator=(const FrameSet&) = delete;

        ChipStructure* Parent;
        std::vector<Range> Frame;
        Grid<Costs> Route;        // H+2 rows of W+2 cells: the footprint and a ring around it
        Grid<int> Height;         // of the floor, in pixels
        Grid<PassGroups> Groups;  // of the steps from each cell
        Grid<bool> Obstacle;      // 3 by 3 for each cell, or absent
        Grid<Walls> Borders;      // one row and column more, for the far sides
        std::array<std::vector<std::vector<ChipNode>>, 2> Nodes;  // by type, group and id
        std::vector<QueueData> Queue;
        std::vector<ChipObject> Objects;

        /// What each type but Custom means for a model of some size.
        static Grid<Costs> MakeRoute(RouteType type, const Size& size);

        const auto& UsageNodes() const noexcept { return Nodes[0]; }
        const auto& QueueNodes() const noexcept { return Nodes[1]; }

        /// All but the nodes' Chara.
        std::unique_ptr<FrameSet> Clone() const;
        /// With the two axes of the map exchanged.
        std::unique_ptr<FrameSet> MakeFlip() const;
        /// Turned clockwise by a number of quarters, without the objects.
        std::unique_ptr<FrameSet> MakeRotate(int rot) const;

        void Deserialize(InputStream& stream, const Size& size, const Size& routeSize);

      private:
        friend class ChipStructure;
        struct Copy {};
        FrameSet(const FrameSet& source, Copy);
        void MirrorNodes();
        void CloneObjects(const FrameSet& source);
        void ReadNodes(InputStream& stream);

        // Made when they are first asked for
        std::unique_ptr<FrameSet> flip_;
        std::array<std::unique_ptr<FrameSet>, Dir::END> rotates_;
    };

    /// Without a model: for a record that is read and dropped.
    ChipStructure(ModelCore* model, const MapSetting& setting);

    ModelCore* Model;
    const MapSetting* Setting;
    bool Passing = false;     // may be walked over
    bool InPriority = false;  // people like to go to it over itself
    int UsageCapacity = -1;   // of all nodes together; -1: one for each
    BlindStyles BlindStyle = BlindStyles::None;
    int BlindX = 0, BlindY = 0, BlindW = 0, BlindH = 0;  // in percent

    RouteType GetType() const noexcept { return type_; }
    /// Makes the routes anew, except for Custom.
    void SetType(RouteType type);

    /// In the order of the file.
    const std::vector<std::unique_ptr<FrameSet>>& Frames() const noexcept { return frames_; }
    /// Null for a structure that has none.
    const FrameSet* GetFrameSet(int frame);
    /// Whether the model is mirrored in that frame, by the frame's mark or because it is turned by a quarter.
    bool IsFlip(int frame) const;

    /// Where a cell of a grid goes when the grid is turned clockwise.
    static Location GetRotateLocation(int rot, const Location& loc, int width, int height) noexcept;

    void Deserialize(InputStream& stream);

  private:
    RouteType type_ = RouteType::Stop;
    std::vector<std::unique_ptr<FrameSet>> frames_;  // the first one is for all frames that no other has
};

using FrameSet = ChipStructure::FrameSet;

inline Grid<FrameSet::Costs> ChipStructure::FrameSet::MakeRoute(RouteType type, const Size& size) {
    Grid<Costs> route(size.Width + 2, size.Height + 2);
    const auto isInside = [&](int x, int y) { return x > 0 && y > 0 && x <= size.Width && y <= size.Height; };
    ForCells({0, 0, route.Width(), route.Height()}, [&](int x, int y) {
        for (int dir = 0; dir < Dir::END; ++dir) {
            const bool from = isInside(x, y);
            const bool to = isInside(x + Dir::CELL_OFFSET[dir][0], y + Dir::CELL_OFFSET[dir][1]);
            Cost cost = Cost::Stop;  // between cells around the model
            if (type == RouteType::Move)
                cost = from || to ? Cost::Move : Cost::Stop;
            else if (type == RouteType::Stop && from)
                cost = to ? Cost::Harf : Cost::Move;
            else if (from || to)
                cost = Cost::None;
            route[y][x][static_cast<std::size_t>(dir)] = cost;
        }
    });
    return route;
}

}  // namespace tarvex::framework
