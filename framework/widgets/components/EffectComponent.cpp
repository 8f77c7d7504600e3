/*
 * Shows a picture that glows and grows around a point until its time is over. MakeDiffusion
 * prepares it, drawing moves its clock on, and the update disposes of it once the time exceeds
 * Length. The time therefore runs only while it is drawn. Its helpers for size and centring also
 * serve the image buttons.
 */
#include "framework/widgets/components/EffectComponent.h"

#include "base/graphics/Graphics.h"
#include "base/types/Graph.h"

#include <algorithm>
#include <utility>

namespace tarvex::framework {
namespace {

constexpr int kDiffusionMs = 400;
constexpr float kGrowth = 2;  // pixels

}  // namespace

EffectComponent::EffectComponent(Text name) : ComponentBase(std::move(name)) {}

SizeF EffectComponent::SizeOf(const RenderContents& image, float scale) {
    const auto scaled = [&](int length) {
        return static_cast<float>(ToInt(static_cast<float>(length) * scale));
    };
    return {scaled(image.Rectangle.Width), scaled(image.Rectangle.Height)};
}

void EffectComponent::DrawCentered(Graphics& g, const RenderContents& image, float x, float y) {
    const Rect& box = image.Rectangle;
    // The rectangle needn't start at zero, so its corner is taken off too: X = 4 and width 20
    // shift by -14.
    g.PushMatrix(Matrix::Translate(static_cast<float>(-(box.Width / 2) - box.X),
                                   static_cast<float>(-(box.Height / 2) - box.Y)));
    const Finally pop([&] { g.PopMatrix(); });
    image.Draw(g, x, y);
}

Ref<EffectComponent> EffectComponent::MakeDiffusion(Text name, const PointF& pos, const RenderContents& image,
                                                    float scale, int layer) {
    const auto effect = Make<EffectComponent>(std::move(name));
    effect->SetImage(image);
    effect->SetScale(scale);
    effect->Layer = layer;
    // Needed, as the default of 0 would end the effect as soon as its clock has moved.
    effect->Length = kDiffusionMs;
    // The position is the middle of the picture, not its corner: OnDraw centres on it and ignores
    // x and y.
    effect->SetPosition(pos);
    return effect;
}

void EffectComponent::SetScale(float scale) {
    scale_ = scale;
    UpdateSize();
}

void EffectComponent::SetImage(std::optional<RenderContents> image) {
    image_ = std::move(image);
    UpdateSize();
}

void EffectComponent::UpdateSize() {
    if (image_) SetSize(SizeOf(*image_, scale_));
}

void EffectComponent::OnUpdate() {
    if (time_ > Length) Dispose();
}

void EffectComponent::OnDraw(Graphics& g, float /*x*/, float /*y*/, float width, float height) {
    // Comes before the early return, so an effect without a picture ends as well.
    time_ += clock_.Next();
    const float side = std::max(width, height) * scale_;
    if (!image_ || side <= 0) return;
    // At scale 1 a side of 50 grows to 52, a factor of 1.04.
    const float scale = scale_ * Graph::Easing(1.0f, (side + kGrowth) / side, Length, time_);
    // Falls from 160 at the start to 88 after 200 ms and 16 after 400 ms. A late draw at 450 ms
    // would give -2, hence the lower limit.
    const int light = std::max(ToInt(static_cast<float>(time_) / -50 * 18 + 160), 0);
    g.PushMatrix(Matrix::Scale(scale, scale));
    g.PushRenderMode(Graphics::OP_ADD, light, 255 - light);
    const Finally pop([&] {
        g.PopRenderMode();
        g.PopMatrix();
    });
    DrawCentered(g, *image_, Position().X, Position().Y);
}

}  // namespace tarvex::framework
