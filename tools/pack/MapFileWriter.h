/*
 * Turns the settings, models, merges and cells of a map into the bytes of four kinds of file.
 * Callers fill plain structs; one Write function for each kind opens a stream through
 * ToolVersions::MapEditor, writes field after field and hands back the bytes. No names or tags go
 * between the fields, so their order and width are the format, and a change here needs the same
 * change in whatever reads it. WriteStructures goes deepest, as it passes each frame set of a
 * model on to detail::WriteFrameSet.
 */
#pragma once

#include "base/io/StreamUtil.h"
#include "framework/core/ToolVersions.h"
#include "framework/map/MapSetting.h"
#include "framework/map/models/ChipStructure.h"
#include "framework/map/models/MergeChipSet.h"

#include <utility>
#include <vector>

/// The files of a map folder, as the game reads them.
namespace tarvex::framework::MapFiles {

struct Setting {
    ViewMode::Modes view = ViewMode::Modes::Isometric;
    DepthModes depthMode = DepthModes::Delux;
    Size chipSize{64, 32};
    int chipPadding = 0;
    int ignoreDepth = -999;
    int straightQueue = 4, meanderingQueue = 4;
};

struct FrameSetSource {
    // A new set covers the frames 0 to 999 until its range is replaced.
    std::vector<FrameSet::Range> ranges{{0, 999}};
    // Absent tables are written as zeros.
    Grid<FrameSet::Costs> route = {};
    Grid<int> height = {};
    Grid<std::vector<int>> groups = {};
    Grid<bool> obstacle = {};
    Grid<FrameSet::Walls> borders = {};
    std::vector<ChipStructure::ChipNode> nodes = {};
    std::vector<ChipStructure::QueueData> queues = {};
    std::vector<ChipObject> objects = {};
};

struct Structure {
    int modelId = 0;
    Size size{1, 1};
    ChipStructure::RouteType type = ChipStructure::RouteType::Stop;  // decides the routes, but for Custom
    bool passing = false, inPriority = false;
    int usageCapacity = -1;
    ChipStructure::BlindStyles blindStyle = ChipStructure::BlindStyles::None;
    Rect blind = {};
    // One default set from the start: ReadModel fills frames[0] and ReadDetail works on
    // frames.back(), so the list must not become empty.
    std::vector<FrameSetSource> frames{1};
};

/// Model and frame, the top one first.
using Layers = std::vector<std::pair<int, int>>;

namespace detail {

// The order in the braces is the order in the file. Braces allow no narrowing, so sizes and enums
// need a cast to int at the call.
inline void Write(OutputStream& out, std::initializer_list<int> values) {
    for (const int value : values)
        StreamUtil::WriteInt(out, value);
}

// The size isn't written here, so a reader has to know it already. A grid that is present must
// have at least width by height cells.
template <class T, class Fn>
void WriteGrid(const Grid<T>& grid, int width, int height, const T& missing, Fn write) {
    ForCells({0, 0, width, height}, [&](int x, int y) {
        if (grid)
            write(grid.At(x, y));
        else
            write(missing);
    });
}

// All the grids follow from the size of the model. For 2 by 1 cells they are 4 by 3 for the route,
// which has a ring of cells around the model, 2 by 1 for heights and groups, 6 by 3 for obstacles
// and 3 by 2 for borders.
inline void WriteFrameSet(OutputStream& out, const FrameSetSource& set, const Size& size) {
    const auto [w, h] = std::pair(size.Width, size.Height);
    Write(out, {static_cast<int>(set.ranges.size())});
    for (const auto& range : set.ranges)
        Write(out, {range.From, range.To});
    WriteGrid(set.route, w + 2, h + 2, {}, [&](const FrameSet::Costs& costs) {
        for (const ChipStructure::Cost cost : costs)
            Write(out, {static_cast<int>(cost)});
    });
    WriteGrid(set.height, w, h, 0, [&](int height) { Write(out, {height}); });
    WriteGrid(set.groups, w, h, {}, [&](const std::vector<int>& groups) {
        Write(out, {static_cast<int>(groups.size())});
        for (const int group : groups)
            Write(out, {group});
    });
    WriteGrid(set.obstacle, w * 3, h * 3, false, [&](bool blocked) { out.Write(blocked); });
    // A cell holds just its left and its top wall, so the right and bottom edges of the model need
    // one more column and row.
    WriteGrid(set.borders, w + 1, h + 1, {}, [&](const FrameSet::Walls& walls) {
        out.Write(walls.Left);
        out.Write(walls.Top);
    });
    Write(out, {static_cast<int>(set.nodes.size())});
    for (const auto& node : set.nodes)
        Write(out, {static_cast<int>(node.Type), node.Group, node.Id, node.Pos.X, node.Pos.Y, node.Pos.H,
                    node.Dir, node.Chara});
    Write(out, {static_cast<int>(set.queues.size())});
    for (const auto& queue : set.queues)
        Write(out, {queue.Group, static_cast<int>(queue.Point), static_cast<int>(queue.Logic), queue.Interval,
                    queue.PriorityDir});
    Write(out, {static_cast<int>(set.objects.size())});
    for (const ChipObject& object : set.objects) {
        Write(out, {object.Id, object.Seb, object.Frame});
        // These go through out.Write and not WriteInt, unlike the numbers around them.
        for (const int byte : {int{object.Show}, int{object.Play}, static_cast<int>(object.Layer)})
            out.Write(byte);
        Write(out, {object.PlayEnd, object.PlayWait});
    }
}

}  // namespace detail

/// "setting.sys"
inline Bytes WriteSetting(const Setting& setting) {
    OutputStream out = ToolVersions::MapEditor.OpenWrite();
    detail::Write(out, {static_cast<int>(setting.view), static_cast<int>(setting.depthMode),
                        setting.chipSize.Width, setting.chipSize.Height, setting.chipPadding,
                        setting.ignoreDepth, setting.straightQueue, setting.meanderingQueue});
    return std::move(out).ToByteArray();
}

/// "chip.sys"
inline Bytes WriteStructures(const std::vector<Structure>& structures) {
    OutputStream out = ToolVersions::MapEditor.OpenWrite();
    detail::Write(out, {static_cast<int>(structures.size())});
    for (const Structure& s : structures) {
        detail::Write(out, {s.modelId, static_cast<int>(s.type)});
        out.Write(s.passing);
        out.Write(s.inPriority);
        detail::Write(out, {s.usageCapacity, static_cast<int>(s.blindStyle), s.blind.X, s.blind.Y,
                            s.blind.Width, s.blind.Height, s.size.Width, s.size.Height, s.size.Width + 2,
                            s.size.Height + 2, static_cast<int>(s.frames.size())});
        // Each set is copied, because the source is const and the route of any type but Custom is
        // made here, in place of whatever the set had.
        for (FrameSetSource set : s.frames) {
            if (s.type != ChipStructure::RouteType::Custom) set.route = FrameSet::MakeRoute(s.type, s.size);
            detail::WriteFrameSet(out, set, s.size);
        }
    }
    return std::move(out).ToByteArray();
}

/// "merge.sys"
inline Bytes WriteMerges(const std::vector<MergeChipSet>& sets) {
    OutputStream out = ToolVersions::MapEditor.OpenWrite();
    detail::Write(out, {static_cast<int>(sets.size())});
    for (const MergeChipSet& set : sets) {
        detail::Write(out, {set.id_});
        Codec<Text>::Write(out, set.name_);
        ArrayCodec<std::vector<int>>::Write(out, set.modelIds_);
        detail::Write(out, {MergeChipSet::PATTERNS});
        // The frames are stored by the id of a pattern, and its key is written beside each, so a
        // reader can match neighbours by the key.
        for (int i = 0; i < MergeChipSet::PATTERNS; ++i)
            detail::Write(out, {MergeChipSet::GetKeyFromId(i), set.frames_[static_cast<std::size_t>(i)]});
    }
    return std::move(out).ToByteArray();
}

/// A map.
inline Bytes WriteMap(const Grid<Layers>& cells) {
    // Models and frames are shorts in this file, which is why kMost in MapModels.cpp ends their
    // range at 32767.
    OutputStream out = ToolVersions::MapEditor.OpenWrite();
    detail::Write(out, {cells.Width(), cells.Height()});
    out.Write(0);  // stages
    for (const Layers& layers : cells) {
        out.Write(static_cast<int>(layers.size()));
        for (const auto& [modelId, frame] : layers) {
            StreamUtil::WriteShort(out, modelId);
            StreamUtil::WriteShort(out, frame);
        }
    }
    return std::move(out).ToByteArray();
}

}  // namespace tarvex::framework::MapFiles
