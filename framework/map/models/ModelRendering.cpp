// Models among all the rest on a map, sorted by depth.

#include "base/graphics/Graphics.h"
#include "base/port/Profiler.h"
#include "base/resources/Seb.h"
#include "framework/map/TfMap.h"

namespace tarvex::framework {
namespace {

/// As far as clips reach upward and downward, or to an open side.
constexpr float kFar = 1000;

/// Outside the camera's view.
bool IsHidden(const Graphics& g, const Seb& seb, int frame, float x, float y) {
    // Nothing counts as hidden without a culling rectangle or while CheckLocalMatrix() holds. The
    // comparisons are strict, so a picture that just touches an edge of the view is still drawn.
    const RectF& view = g.GetCulling();
    if (!view || g.CheckLocalMatrix()) return false;
    const RectF rect(seb.GetBRect(frame));
    return x + rect.Right() < view.X || x + rect.X > view.Right() || y + rect.Bottom() < view.Y ||
           y + rect.Y > view.Bottom();
}

/// The depth of what stands at (x, y) on the map by itself.
float GetBaseDepth(const TfMap& map, float x, float y, DepthLayer layer) {
    // Plain mode needs no lookup, since y itself is the depth. In the other modes half a map cell
    // is added first, so that the lookup hits the middle of the cell and not its corner.
    if (map.DepthMode() == DepthModes::Plain) return y;
    const Point half(map.SIZE_W() / 2, map.SIZE_H() / 2);
    return map.GetDepthLocation(
        map.GetCellLocation(x + static_cast<float>(half.X), y + static_cast<float>(half.Y), false), layer);
}

/// While it lives, only an element's strip is drawn.
class [[nodiscard]] StripClip {
  public:
    // Only the width limits the drawing: with y at 200 the clip runs from -800 to 1200. Whether a
    // clip was pushed is kept in clipped_, so that the destructor pops exactly what was pushed
    // here.
    StripClip(Graphics& g, const RenderContents::Element& element, float x, float y)
        : g_(g), clipped_(element.IsClipped()) {
        if (clipped_)
            g.PushImageClip(x + static_cast<float>(element.ClipX), y - kFar,
                            static_cast<float>(element.ClipW), 2 * kFar);
    }
    // A copy would pop the same clip a second time.
    StripClip(const StripClip&) = delete;
    StripClip& operator=(const StripClip&) = delete;
    ~StripClip() {
        if (clipped_) g_.PopImageClip();
    }

  private:
    Graphics& g_;
    const bool clipped_;
};

}  // namespace

// The order of the tests settles models with several flags: Underlayer wins over Closed, and
// Closed over Lowest.
DepthLayer ModelCore::GetDepthLayer() const noexcept {
    return Check(Flags::Underlayer) ? DepthLayer::Under
           : Check(Flags::Closed)   ? DepthLayer::Top
           : Check(Flags::Lowest)   ? DepthLayer::Back
                                    : DepthLayer::Normal;
}

void ModelCore::RenderShading(Graphics& g, const TfMapChip& mc, float h, int frame, ShadeStyles shadeStyle,
                              int emissiveColor, const Point& offset, bool renderObjects) {
    const auto sample = Profiler::BeginSample(u"ModelCore.Render");
    const bool lit = PushLight(g, mc, shadeStyle, emissiveColor);
    // Pops the light however the function is left, also when drawing throws, so that it doesn't
    // stay on for what is drawn next.
    const Finally pop([&] {
        if (lit) g.PopBlendMode();
    });
    // Halves matter only to a model of a single cell on a chip with depths of its own. A larger
    // model has its own strips and goes through Render, as does everything on a chip without such
    // depths.
    if (mc.Depth.IsEmpty() || size_.Width * size_.Height > 1)
        Render(g, static_cast<float>(mc.X()), static_cast<float>(mc.Y()), h, frame, *mc.Map,
               {&mc, shadeStyle}, offset, renderObjects);
    else
        RenderHalves(g, mc, h, frame, shadeStyle, offset, renderObjects);
}

/// On a chip under a building of several cells, whose halves may lie at different depths.
void ModelCore::RenderHalves(Graphics& g, const TfMapChip& mc, float h, int frame, ShadeStyles shadeStyle,
                             const Point& offset, bool renderObjects) {
    const TfMap& map = *mc.Map;
    const PointF pos(static_cast<float>(offset.X + mc.X()), static_cast<float>(offset.Y + mc.Y()), h);
    const Seb* seb = GetSeb();
    const float flip = Seb::IsFlipFrame(frame) ? static_cast<float>(map.SIZE_W()) : 0;
    // With objects to draw, the test is left out: they may reach into the view while the model's
    // own picture lies outside it.
    if (!seb || (!renderObjects && IsHidden(g, *seb, frame, pos.X + flip, pos.Y - h))) return;

    // The layer counts as its distance from Normal, so a Normal model adds nothing here. Each
    // DepthShift adds a tenth, so a shift of 3 gives 0.3 and stays below one whole step of depth.
    const float shift =
        static_cast<float>(map.GetDepthOffset(GetDepthLayer()) - map.GetDepthOffset(DepthLayer::Normal)) +
        static_cast<float>(mc.Depth.DepthShift) * 0.1f;
    const auto draw = [&](int depth, bool left, bool right) {
        g.SetDepth(static_cast<float>(depth) + shift);
        Draw(g, pos, frame, map, 0, nullptr, renderObjects, {&mc, shadeStyle, left, right});
    };
    const auto drawClipped = [&](int depth, float x, float width, bool left) {
        g.PushImageClip(x, static_cast<float>(mc.Y()) - kFar, width, 2 * kFar);
        const Finally pop([&] { g.PopImageClip(); });
        draw(depth, left, !left);
    };
    // With equal depths one pass will do, and no clip is needed.
    if (mc.Depth.Left == mc.Depth.Right) {
        draw(mc.Depth.Left, true, true);
    } else if (shadeStyle == ShadeStyles::Point) {
        // No clip here: the Point style can build each half as a triangle of its own, chosen by
        // the left and right flags.
        draw(mc.Depth.Left, true, false);
        draw(mc.Depth.Right, false, true);
    } else {
        // The two clips meet at the middle of the chip, so that no pixel is drawn twice. With
        // pos.X at 100 and a step of 32, the left one covers -900 to 132 and the right one 132 to
        // 1132.
        const auto half = static_cast<float>(map.GetViewMode().XStep.X);
        drawClipped(mc.Depth.Left, pos.X - kFar, half + kFar, true);
        drawClipped(mc.Depth.Right, pos.X + half, kFar, false);
    }
}

// Draws the model's own strips first and then the objects of its frame set. The objects are still
// drawn when the model's own picture is hidden, but not when it has no sheet.
void ModelCore::Render(Graphics& g, float x, float y, float h, int frame, const TfMap& map,
                       const Shading& shading, const Point& offset, bool renderObjects) {
    Seb* seb = GetSeb();
    if (!seb) return;
    const float left = x + static_cast<float>(offset.X), top = y + static_cast<float>(offset.Y) - h;
    const float flip = Seb::IsFlipFrame(frame) ? static_cast<float>(map.SIZE_W()) : 0;
    if (!IsHidden(g, *seb, frame, left + flip, top)) {
        const float base = GetBaseDepth(map, x + flip, y, GetDepthLayer());
        const bool deluxe = map.DepthMode() == DepthModes::Delux;
        for (const RenderContents::Element& element : GetRenderContents(map, frame, false)->Elements) {
            // Strips are measured from the anchor, so the clip starts at left without the flip,
            // although the picture itself is drawn from left + flip.
            const StripClip clip(g, element, left, top);
            const PointF place(element.Position);
            // In Delux mode a group with its own depth is sorted by the place where it stands.
            // Otherwise the element's depth is relative: a base of 340 and a Depth of -16 give
            // 324.
            g.SetDepth(deluxe && !element.IsDefaultDepth
                           ? map.GetDepthPosition({place.X + x + flip, place.Y + y})
                           : base + static_cast<float>(element.Depth));
            DrawLines(g, *seb, left + flip, top, frame, element.Start, element.Length, shading);
        }
    }
    const FrameSet* set = renderObjects ? GetFrameSet(frame) : nullptr;
    if (!set) return;
    for (const ChipObject& object : set->Objects) {
        Seb* sheet = object.Show ? GetSeb(object.Seb) : nullptr;
        if (!sheet) continue;
        const PointF at(offset + object.Offset);
        // Offsets and heights add up, and the model's frame goes along because the object may have
        // to be mirrored and cut with the model.
        RenderSeb(g, x + at.X, y + at.Y, h + at.H, frame, *sheet, object.Frame, map, object.GetDepthLayer(),
                  object.GetDepthOffset());
    }
}

void ModelCore::RenderSeb(Graphics& g, float x, float y, float h, int modelFrame, Seb& seb, int frame,
                          const TfMap& map, DepthLayer depthLayer, float depthOffset) {
    const ChipStructure* structure = RenderObject ? Structure() : nullptr;
    const bool flipped =
        RenderObject ? structure && structure->IsFlip(modelFrame) : Seb::IsFlipFrame(modelFrame);
    float left = x;
    // A frame that is already flipped is left as it is. Otherwise the mirrored picture starts one
    // map cell further right: an x of 100 and a width of 64 give 164.
    if (flipped && !Seb::IsFlipFrame(frame)) {
        frame = Seb::GetFlipFrame(frame, true);
        left += static_cast<float>(map.SIZE_W());
    }
    if (IsHidden(g, seb, frame, left, y - h)) return;

    const std::span<const DepthInfo> groups =
        seb.GetDepthInfo(frame, 1, Seb::kNoDepth, map.Setting.IgnoreDepth);
    bool sliced = false;
    // Groups with their own depth are drawn at once. The others only set the flag here and wait
    // for the model's strips below.
    for (const DepthInfo& group : groups) {
        if (group.isDefaultDepth)
            sliced = true;
        else
            seb.Render(g, {left, y, h}, y, frame, group);
    }
    // The object is cut by the strips of the model that carries it, so that both are sorted alike.
    // On the Top layer these are the strips along the front edges.
    const RenderContents* contents =
        sliced ? GetRenderContents(map, modelFrame, depthLayer == DepthLayer::Top) : nullptr;
    if (!contents) return;
    constexpr float kInFront = 0.1f;  // of the model
    const float base = GetBaseDepth(map, left, y, depthLayer) + kInFront + depthOffset;
    for (const RenderContents::Element& element : contents->Elements) {
        if (!element.IsDefaultDepth) continue;
        // The clip uses x and not left, as the strips don't move when the object is flipped.
        const StripClip clip(g, element, x, y - h);
        g.SetDepth(base + static_cast<float>(element.Depth));
        for (const DepthInfo& group : groups) {
            if (group.isDefaultDepth) DrawLines(g, seb, left, y - h, frame, group.start, group.length, {});
        }
    }
}

}  // namespace tarvex::framework
