/*
 * Draws a package's sheets by index: each sheet is looked up in the package's list and does the
 * drawing itself. Anchored forms turn the anchor into an offset from the frame's bounding
 * rectangle, set it on the sheet for one draw and clear it again. Forms with a depth first set it
 * on the context, once for the whole call or once for each depth group. Both the offset and the
 * depth are shared state, and the depth isn't put back afterwards.
 */
#include "base/graphics/Graphics.h"
#include "base/resources/ResourceManager.h"

namespace tarvex {

void ResourceManager::DrawSeb(Graphics& g, float x, float y, int index) {
    port::At(seb, index)->Draw(g, x, y);
}

void ResourceManager::DrawSeb(Graphics& g, float x, float y, int index, int frame, int layer) {
    port::At(seb, index)->Draw(g, x, y, frame, layer);
}

namespace {

/// Unlike the sheet's own rule, an axis without a flag has the frame's edge at the point too.
PointF AnchorPosition(const Seb& sheet, float x, float y, int frame, int anchor) {
    // Taking off rect.X and rect.Y brings the frame's corner to the point: for x 100 and a rect.X
    // of -20 it passes 120, and 120 - 20 is 100 again.
    const RectF rect(sheet.GetBoundingRect(frame));
    return Graphics::GetAnchorPositionF(x - rect.X, y - rect.Y, rect.Width, rect.Height, anchor);
}

// Frames past the end wrap before they are measured, with the mirror kept: with 8 frames, 10011 is
// measured as 10003. The max avoids a division by zero for a sheet without frames. An offset set
// earlier is replaced and ends up cleared, even if draw throws.
template <class Draw>
void DrawAnchored(Seb& sheet, int frame, int anchor, Draw draw) {
    const int wrapped = Seb::GetRemoveFlipFrame(frame) % std::max(sheet.GetMaxFrame(), 1);
    const PointF offset =
        AnchorPosition(sheet, 0, 0, Seb::GetFlipFrame(wrapped, Seb::IsFlipFrame(frame)), anchor);
    sheet.SetOffset(offset.X, offset.Y);
    const Finally clear([&] { sheet.ClearOffset(); });
    draw();
}

}  // namespace

void ResourceManager::DrawSebAnchor(Graphics& g, float x, float y, int index, int anchor) {
    Seb& sheet = *port::At(seb, index);
    sheet.PushThisFrameRender();  // it may begin anew
    DrawAnchored(sheet, sheet.GetCurFrame(), anchor, [&] { sheet.Draw(g, x, y); });
}

void ResourceManager::DrawSebAnchor(Graphics& g, float x, float y, int index, int frame, int anchor) {
    DrawSebAnchor(g, x, y, index, frame, -1, anchor);
}

void ResourceManager::DrawSebAnchor(Graphics& g, float x, float y, int index, int frame, int layer,
                                    int anchor) {
    Seb& sheet = *port::At(seb, index);
    // The offset comes from the whole frame, whatever the layer, so layers drawn one by one keep
    // their places relative to each other.
    DrawAnchored(sheet, frame, anchor, [&] { sheet.Draw(g, x, y, frame, layer); });
}

namespace {

/// The groups keep their own depths, whatever depth method is in force.
template <class DrawLine>
void RenderGroups(Graphics& g, Seb& seb, float depth, int frame, DrawLine drawLine) {
    for (const DepthInfo& group : seb.GetDepthInfo(frame, 1, 0)) {
        // A group of depth 5 in a call with depth 100 is drawn at 105.
        g.SetDepth(static_cast<float>(group.depth) + depth);
        for (int line = group.start; line <= group.GetLast(); line++)
            drawLine(line);
    }
}

}  // namespace

void ResourceManager::RenderSeb(Graphics& g, float x, float y, float depth, int index) {
    RenderSeb(g, x, y, depth, index, port::At(seb, index)->GetCurFrame());
}

void ResourceManager::RenderSeb(Graphics& g, float x, float y, float depth, int index, int frame) {
    Seb& sheet = *port::At(seb, index);
    RenderGroups(g, sheet, depth, frame, [&](int line) { sheet.Draw(g, x, y, frame, line); });
}

void ResourceManager::RenderSeb(Graphics& g, float x, float y, float depth, int index, int frame, int layer) {
    // Layer -1 puts all lines at this one depth, without the depths of their groups.
    g.SetDepth(depth);
    DrawSeb(g, x, y, index, frame, layer);
}

void ResourceManager::RenderSebAnchor(Graphics& g, float x, float y, float depth, int index, int anchor) {
    RenderSebAnchor(g, x, y, depth, index, port::At(seb, index)->GetCurFrame(), anchor);
}

void ResourceManager::RenderSebAnchor(Graphics& g, float x, float y, float depth, int index, int frame,
                                      int anchor) {
    Seb& sheet = *port::At(seb, index);
    RenderGroups(g, sheet, depth, frame,
                 [&](int line) { DrawSebAnchor(g, x, y, index, frame, line, anchor); });
}

void ResourceManager::RenderSebAnchor(Graphics& g, float x, float y, float depth, int index, int frame,
                                      int layer, int anchor) {
    g.SetDepth(depth);
    DrawSebAnchor(g, x, y, index, frame, layer, anchor);
}

PointF ResourceManager::GetSebAnchorPosition(float x, float y, int index, int frame, int anchor) const {
    // The frame isn't wrapped here, unlike in DrawAnchored: one past the end is measured by a
    // default Rect.
    return AnchorPosition(*port::At(seb, index), x, y, frame, anchor);
}

}  // namespace tarvex
