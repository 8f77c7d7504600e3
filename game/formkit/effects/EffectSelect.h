#pragma once

#include "game/formkit/Rect.h"

namespace MyFormEditor {

/// A frame that grows out of its rectangle and fades, again and again.
class EffectSelect : public Rect {
  public:
    static constexpr int DEFAULT_MAX_SIZE = 6, MARGIN = 4;

    /// The image is one of the kit's package.
    explicit EffectSelect(int imgId, bool isUseAnim = true, int maxSize = DEFAULT_MAX_SIZE)
        : imgId_(imgId), isUseAnim_(isUseAnim), maxSize_(maxSize) {}

    void Init() { counter_ = 0; }
    void SetPos(const Rect& area) { static_cast<Rect&>(*this) = area; }
    /// Under another screen it fades once and stays away.
    void Update(bool isTopForm);
    void Draw(Graphics& g) const;

    bool isVisible = true;

  protected:
    int imgId_;
    bool isUseAnim_;
    int maxSize_;
    int counter_ = 0;
    int alpha_ = 0;     // how far it has faded
    int plusSize_ = 0;  // how far it stands out
};

/// The frame of the key focus, which breathes and never fades.
class EffectSelectKeyFocus : public EffectSelect {
  public:
    static constexpr int LINE = 2;  // its width

    using EffectSelect::EffectSelect;
    void Update();
    /// How far it stands out now.
    int LineDistance() const { return plusSize_ + MARGIN - LINE; }
};

/// How something is drawn while it comes in.
struct EffectData {
    int alpha_ = 255, scale_ = 100;
    int addX_ = 0, addY_ = 0;
    int frame_ = 0;
    int width_ = 0, height_ = 0;
};

}  // namespace MyFormEditor
