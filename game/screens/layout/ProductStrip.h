// The slots of a shelf in one line of small pictures.
#pragma once

#include "game/Prelude.h"

namespace tarvex {
class Graphics;
}  // namespace tarvex

namespace game::ProductStrip {

inline constexpr float kPitch = 17.8f;

constexpr float SlotX(int left, int slot) {
    return static_cast<float>(left + 1) + kPitch * static_cast<float>(slot);
}
/// -1: an empty slot.
void DrawProduct(Graphics& g, int productId, float x, float y);

}  // namespace game::ProductStrip
