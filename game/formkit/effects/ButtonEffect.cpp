/*
 * Shows short flashes that swell over a button or panel and fade. The functions of MyEffect build
 * a ButtonEffect and add it to the one ButtonEffectManager, which stamps the time and keeps it in
 * its list. Drawing derives size and strength from the age alone, so skipped frames don't slow a
 * flash, and the manager's Frame removes those that are over. The references returned point into
 * that list, so an effect should be set up fully before others are added or removed.
 */
#include "game/formkit/effects/ButtonEffect.h"

#include "base/graphics/Graphics.h"
#include "base/port/Log.h"
#include "base/resources/Seb.h"
#include "framework/world/surfaces/TfGameView.h"
#include "game/formkit/Shape.h"
#include "host/Clock.h"

namespace MyFormEditor {
namespace {

// This gives steps 0 to 7, over which the swelling in Draw grows to 17.5 pixels and the strength
// falls from 160 to 34.
constexpr int kEffectMs = 400, kEffectStepMs = 50;

// How far the area's start moves, and what is added to its size.
struct Swelling {
    float shift, growth;
};
Swelling Swell(ButtonEffect::EFFECT_VECTOR vector, float grow, bool isFlipped) {
    // For a grow of 10 without a flip, BOTH gives -5 and 10, which widens the area about its
    // middle. LEFT_OR_UP gives -5 and 5, so the far edge stays; RIGHT_OR_DOWN gives 0 and 5, so
    // the near edge stays.
    const float shift = isFlipped ? grow / 2 : -grow / 2;
    switch (vector) {
        case ButtonEffect::BOTH:
            return {shift, grow};
        case ButtonEffect::LEFT_OR_UP:
            return {shift, grow / 2};
        case ButtonEffect::RIGHT_OR_DOWN:
            return {0, grow / 2};
        default:
            return {0, 0};
    }
}

}  // namespace

// True means that the effect is over: Draw then shows nothing, and the manager erases it.
bool ButtonEffect::Frame() const {
    return host::clock::MonotonicMs() - time_ >= kEffectMs;
}

void ButtonEffect::Draw(Graphics& g) const {
    // An effect without arg_ stays in the list for its time but isn't drawn.
    if (id_ != ID_BUTTON || !arg_ || Frame()) return;
    // The clock is read again after Frame, so step can just reach 8; the strength is then still
    // 160 - 144 = 16.
    const int step = static_cast<int>(host::clock::MonotonicMs() - time_) / kEffectStepMs;
    const Swelling h = Swell(effectVectorX_, 2.5f * step, arg_->FlipMode & 1),
                   v = Swell(effectVectorY_, 2.5f * step, arg_->FlipMode & 2);
    const tarvex::RectF area(x_ + h.shift, y_ + v.shift, arg_->Width + h.growth, arg_->Height + v.growth);
    g.SetFlipMode(arg_->FlipMode);
    g.SetRenderMode(Graphics::OP_ADD, 160 - 18 * step);
    // Both modes are state of the shared Graphics and would otherwise carry over to whatever is
    // drawn next.
    const Finally reset([&] {
        g.SetRenderMode();
        g.SetFlipMode(Graphics::FLIP_NONE);
    });
    if (!arg_->Img) return g.FillRect(area.X, area.Y, area.Width, area.Height, arg_->Color);
    // Adding 0.5 takes the nearest pixel of the picture: 11.9999 becomes 12, not 11.
    Shape::DrawImageForNineSlice(g, arg_->Img, area.X, area.Y, area.Width, area.Height, ToInt(arg_->U + 0.5f),
                                 ToInt(arg_->V + 0.5f), ToInt(arg_->SWidth + 0.5f),
                                 ToInt(arg_->SHeight + 0.5f));
}

void ButtonEffect::DrawSebScale(Graphics& g, float x, float y, const Seb& seb, int frame, int width,
                                int height) {
    const Finally reset([&] { g.SetFlipMode(Graphics::FLIP_NONE); });
    for (const tarvex::Sprite sprite : seb.GetSprites(frame)) {
        if (!sprite.IsImage()) continue;
        // Bit 1 is horizontal and bit 2 vertical, the same layout that Draw reads from FlipMode.
        g.SetFlipMode(sprite.ReverseU + 2 * sprite.ReverseV);
        // A given width or height replaces that of each sprite, but the offsets stay unscaled.
        g.DrawScaledImage(seb.GetImage(sprite.TexId), x + sprite.TransX, y + sprite.TransY,
                          width == -1 ? sprite.W : width, height == -1 ? sprite.H : height, sprite.U,
                          sprite.V, sprite.W, sprite.H);
    }
}

void ButtonEffect::FillRect3(Graphics& g, float x, float y, float width, float height, int color1, int color2,
                             int color3) {
    Shape::DrawBox(g, x, y, width, height, {color1, color2, color3});
}

// --- The running effects -----------------------------------------------------------------------------------

ButtonEffectManager& ButtonEffectManager::GetInstance() {
    static auto& manager = *new ButtonEffectManager;  // its images mustn't outlive the GPU in a destructor
    return manager;
}

ButtonEffect& ButtonEffectManager::Add(ButtonEffect effect) {
    // The time counts from here, not from when the effect was built.
    effect.time_ = host::clock::MonotonicMs();
    return effects.emplace_back(std::move(effect));
}

void ButtonEffectManager::Frame() {
    std::erase_if(effects, [](const ButtonEffect& effect) { return effect.Frame(); });
}

void ButtonEffectManager::Draw(Graphics& g) const {
    for (const ButtonEffect& effect : effects) {
        // An effect that throws is logged, and those after it are still drawn.
        try {
            effect.Draw(g);
        } catch (const Exception& error) {
            tarvex::Log::Info(error);
        }
    }
}

void ButtonEffectManager::RemoveEffect(int index) {
    if (index >= 0 && index < std::ssize(effects)) effects.erase(effects.begin() + index);
}

void ButtonEffectManager::RemoveEffect(const ButtonEffect& effect) {
    // Compared by address, so the argument must be the reference that Add returned; a copy removes
    // nothing.
    std::erase_if(effects, [&](const ButtonEffect& running) { return &running == &effect; });
}

void ButtonEffectManager::RemoveSurface(const SurfaceBase* surface) {
    std::erase_if(effects, [&](const ButtonEffect& effect) { return effect.surface_ == surface; });
}

void ButtonEffectManager::RemoveId(int id) {
    std::erase_if(effects, [&](const ButtonEffect& effect) { return effect.id_ == id; });
}

void ButtonEffectManager::RemoveComponentId(const SurfaceBase* surface, int componentId) {
    std::erase_if(effects, [&](const ButtonEffect& effect) {
        // The id is taken out of the key, so this also removes effects whose keys differ but hold
        // the same id.
        return effect.surface_ == surface && TouchComponent::GetId(effect.key_) == componentId;
    });
}

void ButtonEffectManager::RemoveComponentKey(const SurfaceBase* surface, std::int64_t componentKey) {
    std::erase_if(effects, [&](const ButtonEffect& effect) {
        return effect.surface_ == surface && effect.key_ == componentKey;
    });
}

// --- Starting them -----------------------------------------------------------------------------------------

ButtonEffect& MyEffect::AddEffect(int id, float x, float y, const TouchComponent* c) {
    // The surface is the game view, by which the manager's Remove functions later find the effect.
    // Without a component the key is 0.
    return ButtonEffectManager::GetInstance().Add(
        {tarvex::framework::TfGameView::GetInstance(), id, x, y, c ? c->GetKey() : 0, {}});
}

ButtonEffect& MyEffect::AddButtonEffect(const Rect& area, const Ref<Image>& img, const Rect& part,
                                        int flipMode) {
    const tarvex::RectF to(area.x, area.y, area.width, area.height),
        from(part.x, part.y, part.width, part.height);
    ButtonEffect& effect = AddEffect(ButtonEffect::ID_BUTTON, to.X, to.Y);
    effect.arg_ = {img, to.Width, to.Height, from.X, from.Y, from.Width, from.Height, flipMode};
    return effect;
}

ButtonEffect* MyEffect::AddButtonEffect(Pos at, const Seb& seb, int frame, int layer, int scale, int flipMode,
                                        int imgId) {
    const tarvex::Sprite s = seb.GetSprite(frame, layer);
    const Ref<Image> image = s.IsImage() ? seb.GetImage(imgId == -1 ? s.TexId : imgId) : nullptr;
    if (!image) return nullptr;
    // Mirrored about the base point: TransX 4 and W 10 cover 4 to 14, which becomes -14 to -4.
    const int left = flipMode == Graphics::FLIP_HORIZONTAL ? -s.TransX - s.W : s.TransX;
    const Rect area{at.x + left * scale / 100, at.y + s.TransY * scale / 100, s.W * scale / 100,
                    s.H * scale / 100};
    // A horizontal flip and a reversed sprite cancel each other out.
    return &AddButtonEffect(area, image, {s.U, s.V, s.W, s.H}, flipMode ^ s.ReverseU);
}

ButtonEffect& MyEffect::AddButtonEffect(const Rect& area, int color) {
    ButtonEffect& effect = AddButtonEffect(area, nullptr, {});
    // arg_ can be used without a test, as AddButtonEffect has just filled it.
    effect.arg_->Color = color | Graphics::BLACK;
    return effect;
}

void MyEffect::AddPanelEffect(const Rect& area, const Ref<Image>& img, const Rect& part) {
    using enum ButtonEffect::EFFECT_VECTOR;
    // Outer pieces grow outwards and the middle ones keep their size along that axis, so that
    // neighbours don't swell over each other.
    constexpr ButtonEffect::EFFECT_VECTOR kVectors[] = {LEFT_OR_UP, NONE, RIGHT_OR_DOWN};
    const int cellW = part.width / 3, cellH = part.height / 3;
    // At most half the area, so that opposite rims don't overlap: width 15 with a cell of 10 gives
    // a rim of 7 and the borders 0, 7, 8 and 15. The source cell stays whole, so such a rim is
    // squeezed.
    const int rimW = std::min(cellW, area.width / 2), rimH = std::min(cellH, area.height / 2);
    const int xs[] = {0, rimW, area.width - rimW, area.width},
              ys[] = {0, rimH, area.height - rimH, area.height};
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            const Rect piece{xs[column], ys[row], xs[column + 1] - xs[column], ys[row + 1] - ys[row]};
            ButtonEffect& effect =
                AddButtonEffect(piece.Moved(area.x, area.y), img,
                                {part.x + column * cellW, part.y + row * cellH, cellW, cellH});
            // Set before the next piece is added, while the reference into the manager's list
            // still holds.
            effect.effectVectorX_ = kVectors[column];
            effect.effectVectorY_ = kVectors[row];
        }
    }
}

}  // namespace MyFormEditor
