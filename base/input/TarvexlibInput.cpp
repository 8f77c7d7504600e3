/*
 * Draws button pictures, the first two of them following the canvas's joystick keys on request,
 * and a ripple that grows and fades around a touched point.
 */
#include "base/input/TarvexlibInput.h"

#include "base/app/IApplication.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/resources/Image.h"
#include "base/types/Graph.h"

#include <algorithm>

namespace tarvex {

void Tarvexlib::DrawButtons(Graphics& g, float x, float y, int frame, int layer, bool autoKeyReverse) {
    const Canvas& canvas = Canvas::GetInstance();
    if (autoKeyReverse && frame == 0)
        frame = canvas.GetJoystickKeyOK();
    else if (autoKeyReverse && frame == 1)
        frame = canvas.GetJoystickKeyCancel();
    DrawSeb(g, x, y, BUTTONS, frame, layer);
}

void Tarvexlib::DrawTouchEffect(Graphics& g, float x, float y, int frame, int maxFrame) {
    const Ref<Image> ripple = GetImage(TOUCH_EFFECT);
    // The lower bound of 1 keeps the easing from running over no frames at all.
    const int alpha = Graph::Easing(255, 0, std::max(maxFrame, 1), frame);
    if (!ripple || alpha <= 0) return;
    const IApplication* app = IApplication::GetCurrentApp();
    const float growth = static_cast<float>(Graph::Easing(100, 150, std::max(maxFrame, 1), frame)) / 100;
    // At scale 100 the side grows from 80 to 120, centred on x and y; with no current app the
    // ratio counts as 100.
    const float size = 80 * growth * (app ? app->GetScaleRatio() : 100) / 100;
    g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
    const Finally pop([&] { g.PopRenderMode(); });
    g.DrawScaledImage(ripple, x - size / 2, y - size / 2, size, size, 0, 0, ripple->GetWidth(),
                      ripple->GetHeight());
}

}  // namespace tarvex
