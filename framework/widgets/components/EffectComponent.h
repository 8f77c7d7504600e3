#pragma once

#include "base/graphics/RenderContents.h"
#include "base/port/Core.h"
#include "framework/world/surfaces/ComponentBase.h"

#include <cstdint>
#include <optional>

namespace tarvex::framework {

/// A picture that lights up, grows a little, fades and removes itself.
/// Nothing in this game uses it.
class EffectComponent : public ComponentBase {
  public:
    enum class EffectTypes { Diffusion };

    explicit EffectComponent(Text name);
    /// Around a point, for 400 ms. The caller adds it to a form as a floating component.
    static Ref<EffectComponent> MakeDiffusion(Text name, const PointF& pos, const RenderContents& image,
                                              float scale = 1, int layer = 10);

    /// The space that a scaled image takes, and drawing one with its middle at a point.
    static SizeF SizeOf(const RenderContents& image, float scale);
    static void DrawCentered(Graphics& g, const RenderContents& image, float x, float y);

    Text ClassName() const override { return u"EffectComponent"; }

    EffectTypes Type = EffectTypes::Diffusion;
    std::int64_t Length = 0;  // ms

    // The size follows both.
    float Scale() const noexcept { return scale_; }
    void SetScale(float scale);
    const std::optional<RenderContents>& Image() const noexcept { return image_; }
    void SetImage(std::optional<RenderContents> image);
    void UpdateSize();

  protected:
    void OnDraw(Graphics& g, float x, float y, float width, float height) override;
    void OnUpdate() override;

  private:
    std::optional<RenderContents> image_;
    float scale_ = 1;
    StepClock clock_;
    std::int64_t time_ = 0;
};

}  // namespace tarvex::framework
