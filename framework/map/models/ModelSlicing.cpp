// Pictures of models that cover several cells are cut into upright strips, one for each diagonal of the
// footprint, so that people can stand before one part of a shelf and behind another.

#include "base/port/Log.h"
#include "base/resources/Seb.h"
#include "framework/map/TfMap.h"
#include "framework/map/models/ModelCore.h"

namespace tarvex::framework {
namespace {

using Flags = ModelCore::Flags;

/// The outer strips take all that sticks out of the footprint.
constexpr int kOutside = 1000;
// Added to the default depth of an Underlayer model: 20 becomes -80.
constexpr int kUnderlayer = -100;

// The sides are counted from the anchor's position, and right - left becomes the width of the
// clip.
struct Strip {
    int left, right;
    int depth;
};

/// Along the back edges of the footprint, from its left corner to the right one, or along the front ones.
template <class Fn>
void ForStrips(const TfMap& map, const Size& size, bool front, Fn&& fn) {
    // There are Width + Height - 1 strips. For 3 by 2 cells the front way visits (-2, 0), (-1, 0),
    // (0, 0) and (0, -1), and the back way (-2, 0), (-2, -1), (-1, -1) and (0, -1). Both turn at
    // the cell with the index turn.
    const ViewMode& view = map.GetViewMode();
    const int turn = (front ? size.Width : size.Height) - 1, last = size.Width + size.Height - 2;
    Location cell(1 - size.Width, 0);
    for (int i = 0; i <= last; ++i) {
        const Point position = map.GetCellPosition(cell);
        // Before the turn a cell gives its left half and after it its right half, while the corner
        // cell at the turn gives both. With a step of 32, strips are 32 wide and the one at the
        // turn 64.
        Strip strip{position.X + (i > turn ? view.XStep.X : 0),
                    position.X + (i < turn ? view.XStep.X : 2 * view.XStep.X),
                    map.DepthMode() == DepthModes::Delux ? (cell.Xi + cell.Yi) * TfMap::DEPTH_BAND
                                                         : position.Y + view.YStep.Y / 2};
        if (i == 0) strip.left -= kOutside;
        if (i == last) strip.right += kOutside;
        fn(strip);
        if ((i < turn) == front)
            ++cell.Xi;
        else
            --cell.Yi;
    }
}

/// Of what isn't cut.
int GetDefaultDepth(const TfMap& map, const ModelCore& core, const Size& size) {
    // The Diagonal view returns early, so kUnderlayer has no part in it. In Plain mode, with top
    // at -32 and bottom at 32, a Lowest model gets -32, a Closed one 31 and any other 0.
    const ViewMode& view = map.GetViewMode();
    const int top = map.GetCellPosition(1 - size.Width, 1 - size.Height).Y;
    if (view.Mode == ViewMode::Modes::Diagonal) return core.Check(Flags::Lowest) ? top : view.ChipSize.Height;

    int depth = 0;
    if (map.DepthMode() == DepthModes::Plain) {
        const int bottom = 2 * view.YStep.Y;
        if (core.Check(Flags::Lowest))
            depth = top;
        else
            depth = core.Check(Flags::Closed) ? bottom - 1 : top + (bottom - top) / 2;
    }
    return core.Check(Flags::Underlayer) ? depth + kUnderlayer : depth;
}

}  // namespace

// Slices are made at the first request and then kept in slices_, which owns them. The result is
// null only when there is no sheet.
const ModelCore::Slices* ModelCore::GetSlices(const TfMap& map, int frame, bool front) {
    Seb* seb = GetSeb();
    if (!seb) return nullptr;
    const bool swapped = IsSwapped(frame);
    const int frames = seb->GetMaxFrame(), bare = Seb::GetRemoveFlipFrame(frame);
    if (slices_.empty()) slices_.resize(static_cast<std::size_t>(4 * frames));
    try {
        // The slots are laid out by side, then by swap, then by frame without its flip: with 8
        // frames, front, not swapped and frame 3 give 2 * 8 + 3 = 19. A frame out of range becomes
        // -1, so that it can't land in the slot of another side.
        auto& slices =
            port::At(slices_, bare >= 0 && bare < frames ? (2 * front + swapped) * frames + bare : -1);
        if (!slices) slices = MakeSlices(map, *seb, bare, swapped, front);
        return slices.get();
    } catch (const std::exception& e) {
        Log::Info(Concat(u"[ERROR] ", Name(), u" : seb=", seb_, u" , frame=", frame, u"/", frames), e);
        throw;
    }
}

std::unique_ptr<ModelCore::Slices> ModelCore::MakeSlices(const TfMap& map, Seb& seb, int frame, bool swapped,
                                                         bool front) const {
    // A swapped frame shows the model turned, so its footprint has width and height exchanged.
    const Size size = swapped ? Size(size_.Height, size_.Width) : size_;
    auto slices = std::make_unique<Slices>();
    slices->depths = Grid<HalfDepths>(size.Width, size.Height);
    const ViewMode& view = map.GetViewMode();
    // In the Top view there are no elements, so Render finds nothing of the model's own to draw.
    if (view.Mode == ViewMode::Modes::Top) return slices;

    const int depth = GetDefaultDepth(map, *this, size);
    const std::span<const DepthInfo> groups = seb.GetDepthInfo(frame, 1, depth, map.Setting.IgnoreDepth);
    const auto add = [&](const DepthInfo& group, const Strip& strip) {
        slices->contents.Elements.push_back({.ClipX = strip.left,
                                             .ClipW = strip.right - strip.left,
                                             .Depth = strip.depth,
                                             .Start = group.start,
                                             .Length = group.length,
                                             .IsDefaultDepth = group.isDefaultDepth,
                                             .Position = {group.x, group.y}});
    };
    // The sheet keeps the default depth of the first model that asked.
    const auto addWhole = [&](const DepthInfo& group) {
        // Left and right both 0 mark the element as not cut. A default group takes the depth
        // worked out above and not the one in the group.
        add(group, {0, 0, group.isDefaultDepth ? depth : group.depth});
    };

    // Nothing is cut here, and both halves of each cell get the same depth.
    if (view.Mode == ViewMode::Modes::Diagonal || size.Width * size.Height == 1) {
        std::for_each(groups.begin(), groups.end(), addWhole);
        slices->depths.Fill({depth, depth});
        return slices;
    }
    ForStrips(map, size, front, [&](const Strip& strip) {
        ForCells({0, 0, size.Width, size.Height}, [&](int x, int y) {
            // Finds the strip over the middle of each half of the cell. With a step of 32 and the
            // centre at 0, the points are -16 and 16: a strip from 0 to 32 sets only Right, while
            // one from -32 to 32 sets both.
            const int center = map.GetCellCenter(x + 1 - size.Width, y + 1 - size.Height).X;
            const int left = center - view.XStep.X / 2, right = left + view.XStep.X;
            HalfDepths& halves = slices->depths[y][x];
            if (strip.left < left && left < strip.right) halves.Left = strip.depth;
            if (strip.left < right && right < strip.right) halves.Right = strip.depth;
        });
        // Each default group is repeated for each strip, so 2 groups on 3 by 2 cells make 8
        // elements.
        for (const DepthInfo& group : groups) {
            if (group.isDefaultDepth) add(group, strip);
        }
    });
    // Groups with a depth of their own come once, after all the strips.
    for (const DepthInfo& group : groups) {
        if (!group.isDefaultDepth) addWhole(group);
    }
    return slices;
}

const RenderContents* ModelCore::GetRenderContents(const TfMap& map, int frame, bool front) {
    const Slices* slices = GetSlices(map, frame, front);
    return slices ? &slices->contents : nullptr;
}

const Grid<ModelCore::HalfDepths>* ModelCore::GetRenderDepth(const TfMap& map, int frame, bool front) {
    const Slices* slices = GetSlices(map, frame, front);
    return slices ? &slices->depths : nullptr;
}

}  // namespace tarvex::framework
