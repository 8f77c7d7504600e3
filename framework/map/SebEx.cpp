/*
 * Draws pictures for a building at a point raised by its height. Both ways of drawing pass through
 * Rotate, which changes only their copies of the position and frame.
 */
#include "framework/map/SebEx.h"

#include "framework/map/TfMap.h"

namespace tarvex::framework {

void SebEx::Rotate(const TfBuilding& b, float& x, int& frame) {
    if (b.GetRotation() == b.GetRotationBase()) return;
    frame = Seb::GetFlipFrame(frame, !Seb::IsFlipFrame(frame));
    // The flipped picture extends the other way, so it starts one chip's width further right.
    x += static_cast<float>(Checked(b.Map).GetViewMode().ChipSize.Width);
}

void SebEx::Render(Seb& seb, Graphics& g, const PointF& pos, float depth, int frame, const TfBuilding& b,
                   int layer) {
    PointF at(pos.X, pos.Y - pos.H);
    Rotate(b, at.X, frame);
    seb.RenderLayer(g, at, depth, frame, layer);
}

void SebEx::Draw(Seb& seb, Graphics& g, const PointF& pos, int frame, const TfBuilding& b, int layer) {
    PointF at(pos.X, pos.Y - pos.H);
    Rotate(b, at.X, frame);
    seb.Draw(g, at, frame, layer);
}

}  // namespace tarvex::framework
