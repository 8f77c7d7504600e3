/*
 * Shows a short swelling ripple at each noticed mouse press. Update polls the button and adds a
 * ripple in the view's own coordinates, while Draw ages the ripples, drops the ended ones and
 * paints the rest. The two are tied by isDrawed_, which Draw sets and Update takes back.
 */
#include "game/formkit/effects/TouchEffect.h"

#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "framework/world/surfaces/TfGameView.h"
#include "game/formkit/MyMath.h"
#include "game/resid/Res.h"
#include "host/Input.h"
#include "resid/form_editor.h"

namespace MyFormEditor {

void TouchEffect::Draw(Graphics& g, const Ref<Image>& image) const {
    const float scale = MyMath::GetPosByCos(MAX_FRAME, frame_, 1.0f, 1.5f);
    const int width = ToInt(image->GetWidth() * scale), height = ToInt(image->GetHeight() * scale);
    g.SetRenderMode(Graphics::OP_ADD, MyMath::GetPosByCos(MAX_FRAME, frame_, 255, 0));
    g.DrawScaledImage(image, TouchX - width / 2, TouchY - height / 2, width, height, 0, 0, image->GetWidth(),
                      image->GetHeight());
    g.SetRenderMode();
}

void TouchEffectControler::Update() {
    // The flag is cleared even without a press, so a second Update before the next draw adds
    // nothing.
    if (std::exchange(isDrawed_, false) && host::input::IsMousePressed(0)) AddTouchEffect();
}

void TouchEffectControler::AddTouchEffect() {
    const SurfaceBase* view = tarvex::framework::TfGameView::GetInstance();
    if (!view) return;
    const host::input::Position pointer = host::input::Mouse();
    // The pointer's height is turned round to count from the top. With the view at x 50 and a
    // ratio of 200, a pointer at x 250 gives 100.
    const float fromTop = tarvex::Canvas::GetInstance().GetHeight() - pointer.y;
    listTouchEffects_.push_back({ToInt((pointer.x - view->GetX()) * 100 / view->GetScaleRatio()),
                                 ToInt((fromTop - view->GetY()) * 100 / view->GetScaleRatio())});
}

void TouchEffectControler::Draw(Graphics& g) {
    isDrawed_ = true;
    // Ageing comes before the early return, so ripples end even without an image. One is painted
    // at frames 1 to 14.
    for (TouchEffect& ripple : listTouchEffects_)
        ripple.Update();
    std::erase_if(listTouchEffects_, [](const TouchEffect& r) { return r.frame_ >= TouchEffect::MAX_FRAME; });
    const Ref<Image>& image = Res::GetImage(Res::RESFORMEDITOR_IMG::TOUCH_EFFECT);
    if (!image || listTouchEffects_.empty()) return;
    g.PushOrigin(0, 0, false);
    const Finally pop([&] { g.PopOrigin(); });
    for (const TouchEffect& ripple : listTouchEffects_)
        ripple.Draw(g, image);
}

}  // namespace MyFormEditor
