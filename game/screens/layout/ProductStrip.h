// The slots of a shelf in one line of small pictures.
#pragma once

#include "game/Prelude.h"

namespace tarvex {
class Graphics;
class Image;
}  // namespace tarvex

namespace game::ProductStrip {

inline constexpr float kPitch = 17.8f, kScale = 0.5f;

constexpr float SlotX(int left, int slot) {
    return static_cast<float>(left + 1) + kPitch * static_cast<float>(slot);
}
void DrawSmall(Graphics& g, const Ref<Image>& image, float x, float y);
/// -1: an empty slot.
void DrawProduct(Graphics& g, int productId, float x, float y);

}  // namespace game::ProductStrip
