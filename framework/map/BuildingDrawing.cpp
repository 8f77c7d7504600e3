// What belongs to a building beside its model: its objects and its speech balloon. And what it hides.

#include "base/graphics/Graphics.h"
#include "base/resources/Seb.h"
#include "base/types/TarvexMath.h"
#include "framework/map/TfMap.h"

namespace tarvex::framework {

// --- Its objects ---------------------------------------------------------------------------------

void TfBuilding::RenderObjects(Graphics& g, int h, int frame) {
    TfMapChip& chip = *Mapchip();
    const Point anchor(chip.X(), chip.Y(), h);
    {
        // The flag is set only for the objects. The block ends before the extension renders, so
        // that one does not run under it.
        const Temporarily objects(ModelCore::RenderObject, true);
        for (std::size_t i = 0; i < Objects.size(); ++i)
            DrawObject(g, anchor, Objects[i]);
    }
    if (extension_) extension_->Render(g, chip, anchor, frame);
}

void TfBuilding::DrawObject(Graphics& g, const Point& anchor, ChipObject& object) {
    // An object that is hidden, or whose Seb the core doesn't have, is left out before its frame
    // is asked for.
    tarvex::Seb* seb = object.Show ? port::Checked(core_).GetSeb(object.Seb) : nullptr;
    if (!seb) return;
    const RenderObjectData data{
        this,          anchor.H, seb, object.PlayFrame(), object.GetDepthLayer(), object.GetDepthOffset(),
        object.Offset, &object};
    const bool translucent = object.Alpha != 255;
    // The two weights add up to 255: an Alpha of 64 is paired with 191. At 255 the object is
    // opaque and needs no mode of its own.
    if (translucent) g.PushRenderMode(Graphics::OP_ADD, object.Alpha, 255 - object.Alpha);
    // The guard also covers the early return below; otherwise the mode would stay pushed for
    // whatever is drawn next.
    const Finally pop([&] {
        if (translucent) g.PopRenderMode();
    });
    const Point pos = anchor + object.Offset;
    // The hook can refuse the object by returning false. Then neither the object is drawn nor the
    // extension told of it.
    if (!OnRenderObject(g, pos, *seb, data.Frame, data)) return;
    data.Render(g);
    if (extension_) extension_->OnRenderObject(g, object.Id, pos, *seb, data.Frame);
}

void TfBuilding::RenderSeb(Graphics& g, int h, Seb& seb, int frame, DepthLayer depthLayer, float depthOffset,
                           const Point& offset) {
    const ChipStructure* structure = port::Checked(core_).Structure();
    // In a flipped frame the offset is mirrored with the model: 12 to the right becomes 12 to the
    // left. Y and the height stay the same.
    const int x = structure && structure->IsFlip(frame_) ? -offset.X : offset.X;
    const TfMapChip& chip = *Mapchip();
    core_->RenderSeb(g, static_cast<float>(chip.X() + x), static_cast<float>(chip.Y() + offset.Y),
                     static_cast<float>(h + offset.H), frame_, seb, frame, *Map, depthLayer, depthOffset);
}

void TfBuilding::RenderSeb(Graphics& g, float x, float y, float h, Seb& seb, int frame,
                           DepthLayer depthLayer) {
    // Here the caller gives the final position, so no offset is mirrored and the depth offset is
    // 0.
    port::Checked(core_).RenderSeb(g, x, y, h, frame_, seb, frame, *Map, depthLayer, 0);
}

void TfBuilding::RenderSeb2(Graphics& g, int h, Seb& seb, int frame, DepthLayer depthLayer, float depthOffset,
                            const Point& offset) {
    // Draws like RenderSeb, but with the same flag that RenderObjects sets for the building's own
    // objects.
    const Temporarily object(ModelCore::RenderObject, true);
    RenderSeb(g, h, seb, frame, depthLayer, depthOffset, offset);
}

void TfBuilding::RenderSeb2(Graphics& g, float x, float y, float h, Seb& seb, int frame,
                            DepthLayer depthLayer) {
    const Temporarily object(ModelCore::RenderObject, true);
    RenderSeb(g, x, y, h, seb, frame, depthLayer);
}

PointF TfBuilding::GetRotatePoint(const PointF& pos) const {
    // A point is mirrored within SIZE_W: if that is 60, an X of 10 becomes 50.
    return Seb::IsFlipFrame(frame_) ? PointF(static_cast<float>(Map->SIZE_W()) - pos.X, pos.Y, pos.H) : pos;
}

PointF TfBuilding::GetRotateVector(const PointF& vec) const noexcept {
    // A vector has no place, only a direction, so the sign of X is enough and SIZE_W plays no
    // part.
    return Seb::IsFlipFrame(frame_) ? PointF(-vec.X, vec.Y, vec.H) : vec;
}

// --- What it hides -------------------------------------------------------------------------------

bool TfBuilding::CheckBlindArea(float x, float y) const {
    using Styles = ChipStructure::BlindStyles;
    const ChipStructure* structure = port::Checked(core_).Structure();
    if (!structure || structure->BlindStyle == Styles::None) return false;
    const Rect cells = Footprint();
    // This style goes by whole cells and needs no corners.
    if (structure->BlindStyle == Styles::All) {
        const Location cell = Map->GetCellLocation(x, y, false);
        return cells.Contains(cell.Xi, cell.Yi);
    }

    // The corners of the diamond that the footprint covers on the screen. For one cell at 0, 0 and
    // a step of 30, 15 they are top 30, 0, right 60, 15, bottom 30, 30 and left 0, 15.
    const Point step = Map->GetViewMode().XStep;
    const int lastX = cells.Right() - 1, lastY = cells.Bottom() - 1;
    const Point top = Map->GetCellPosition(cells.X, cells.Y) + Point(step.X, 0);
    const Point right = Map->GetCellPosition(lastX, cells.Y) + Point(2 * step.X, step.Y);
    const Point bottom = Map->GetCellPosition(lastX, lastY) + Point(step.X, 2 * step.Y);
    const Point left = Map->GetCellPosition(cells.X, lastY) + Point(0, step.Y);
    const auto contains = [&](std::initializer_list<PointF> corners) {
        return TarvexMath::IsContainPoint(std::span(corners.begin(), corners.size()), x, y);
    };
    // The triangle above the line from left to right, which is the upper half of the diamond.
    if (structure->BlindStyle == Styles::Half) return contains({PointF(top), PointF(right), PointF(left)});

    // Both helpers go the same percentage from a to b, but whole numbers round differently: half
    // of 0 to 33 is 16 with this one and 17 with `before`. The start of an area rounds toward a
    // and its end toward b, so the area doesn't shrink by rounding.
    const auto after = [](const Point& a, const Point& b, int percent) {
        return a + (b - a) * percent / 100;
    };
    const auto before = [](const Point& a, const Point& b, int percent) {
        return b - (b - a) * (100 - percent) / 100;
    };
    // BlindW and BlindH are used as end positions in percent, not as sizes: BlindX 25 with BlindW
    // 75 covers the middle half. X runs from top to right, Y from top to left.
    const Point a1 = after(top, right, structure->BlindX), a2 = after(left, bottom, structure->BlindX);
    const Point b1 = before(top, right, structure->BlindW), b2 = before(left, bottom, structure->BlindW);
    return contains({PointF(after(a1, a2, structure->BlindY)), PointF(after(b1, b2, structure->BlindY)),
                     PointF(before(b1, b2, structure->BlindH)), PointF(before(a1, a2, structure->BlindH))});
}

// --- Its speech balloon --------------------------------------------------------------------------

WorldComponent* TfBuilding::GetFukidashiWorld() const {
    return Map ? Map->World : nullptr;
}

bool TfBuilding::TryFukidashi(const std::function<bool()>& show) {
    // `show` runs only when the building has a map and the map doesn't ignore balloons; its own
    // answer is then the result.
    return Map && !Map->IgnoreFukidashi && show();
}

PointF TfBuilding::GetFukidashiPosition() const {
    const PointF center(GetCenter());
    // The height is that of the floor below the centre. Map must be set, which TryFukidashi checks
    // before it calls `show`.
    return {center.X, center.Y, static_cast<float>(Map->GetFloorHeight(center.X, center.Y))};
}

}  // namespace tarvex::framework
