#pragma once

#include "game/formkit/Rect.h"

#include <cstdint>
#include <deque>
#include <optional>

namespace MyFormEditor {

/// What swells: a part of an image, or a plain colour.
struct MyEffectArg {
    Ref<Image> Img;
    float Width = 0, Height = 0;
    float U = 0, V = 0, SWidth = 0, SHeight = 0;
    int FlipMode = 0;
    int Color = 0;  // without an image
};

/// The answer to a press: a copy of the button swells and fades within 400 ms.
struct ButtonEffect {
    enum EFFECT_VECTOR { LEFT_OR_UP, RIGHT_OR_DOWN, BOTH, NONE };
    /// Only the first kind draws anything.
    enum : int { ID_BUTTON, ID_BUILDTAB, ID_HUMAN, ID_MAPCHIP, ID_RES_SCALE, ID_TAB, ID_GRADATION_BOX };

    /// True when it has ended.
    bool Frame() const;
    void Draw(Graphics& g) const;

    /// Each sprite of a frame in that size; -1 is its own.
    static void DrawSebScale(Graphics& g, float x, float y, const Seb& seb, int frame, int width, int height);
    /// Two outlines and a filling.
    static void FillRect3(Graphics& g, float x, float y, float width, float height, int color1, int color2,
                          int color3);

    SurfaceBase* surface_ = nullptr;
    int id_ = ID_BUTTON;
    float x_ = 0, y_ = 0;
    std::int64_t key_ = 0;  // of the touch area
    std::optional<MyEffectArg> arg_;
    EFFECT_VECTOR effectVectorX_ = BOTH, effectVectorY_ = BOTH;
    std::int64_t time_ = 0;  // when it began
};

class ButtonEffectManager {
  public:
    static ButtonEffectManager& GetInstance();

    /// It begins now. The reference holds until effects are removed.
    ButtonEffect& Add(ButtonEffect effect);
    void Frame();
    void Draw(Graphics& g) const;

    void Clear() { effects.clear(); }
    void RemoveEffect(int index);
    void RemoveEffect(const ButtonEffect& effect);
    void RemoveSurface(const SurfaceBase* surface);
    void RemoveId(int id);
    void RemoveComponentId(const SurfaceBase* surface, int componentId);
    void RemoveComponentKey(const SurfaceBase* surface, std::int64_t componentKey);

    std::deque<ButtonEffect> effects;  // the oldest first
};

/// Starts effects on the game view. Places count from its corner.
namespace MyEffect {

ButtonEffect& AddEffect(int id, float x, float y, const TouchComponent* c = nullptr);
/// A part of an image, drawn over `area`.
ButtonEffect& AddButtonEffect(const Rect& area, const Ref<Image>& img, const Rect& part, int flipMode = 0);
/// A sprite of a sheet that is drawn at `at`, scaled in percent; null when it has no picture.
ButtonEffect* AddButtonEffect(Pos at, const Seb& seb, int frame, int layer, int scale, int flipMode,
                              int imgId);
ButtonEffect& AddButtonEffect(const Rect& area, int color);
/// A panel of nine pieces, whose rim moves outwards.
void AddPanelEffect(const Rect& area, const Ref<Image>& img, const Rect& part);

}  // namespace MyEffect
}  // namespace MyFormEditor
