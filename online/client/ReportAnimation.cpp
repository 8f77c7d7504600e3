/*
 * Works out everything shown from a frame count that the caller keeps and advances, so there is no
 * state here and a drawing depends on its arguments alone.
 */
#include "online/client/ReportAnimation.h"

#include "base/graphics/Graphics.h"
#include "base/graphics/text/TextLayout.h"
#include "base/input/Canvas.h"
#include "base/types/Graph.h"
#include "framework/world/surfaces/TfGameView.h"

namespace tarvex::framework::ReportAnimation {

bool Confirm(int& frame) {
    if (!Canvas::GetInstance().CheckKeyPulse(Canvas::KEY_SELECT)) return false;
    // A press at frame 30 only moves the count to 50; the next press finds 50 or more and
    // confirms.
    if (frame >= MAKET_ITEM_GET_END_FRAME2) return true;
    frame = MAKET_ITEM_GET_END_FRAME2;
    return false;
}

int SparkFrame(int frame) {
    // Each picture lasts four frames: 4 to 7 give 0, and 16 to 19 give 3.
    return frame >= kFirstSparkFrame && frame < kFirstJumpFrame ? (frame - kFirstSparkFrame) / 4 : -1;
}

void DrawName(Graphics& g, const Text& name, const Rect& box, int frame) {
    g.PushClip(box.X, box.Y, box.Width, box.Height);
    const Finally pop([&] { g.PopClip(); });
    g.SetColor(0, 128, 255);
    g.DrawText(name, box.X + Graph::Easing(-80, 0, 10, frame, -80), box.Y, box.Width,
               Graphics::ANCHOR_CENTER);
}

void DrawMessage(Graphics& g, const Text& message, const Rect& box, int frame) {
    if (frame <= MAKET_ITEM_GET_END_FRAME) return;
    const Size view = TfGameView::GameSize();
    // The clip grows by one row a frame, from one row at frame 26 to 25 rows at frame 50.
    g.PushClip(-g.GetOriginFX(), box.Y, view.Width, std::min(frame - MAKET_ITEM_GET_END_FRAME, view.Height));
    const Finally pop([&] { g.PopClip(); });
    TextLayout::Draw(g, message, box.X, box.Y, box.Width, box.Height, Graphics::GetColorOfRGB(55, 55, 55), 4,
                     Graphics::ANCHOR_LEFT);
}

}  // namespace tarvex::framework::ReportAnimation
