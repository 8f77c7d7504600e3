#pragma once

#include "base/graphics/Rectangle.h"

namespace tarvex {

class Graphics;

/// Where letters and digits have been drawn on the screen, for what has to find a place beside them. Noted
/// only after Begin, until the paint ends.
namespace TextPlaces {

void Begin();
void End();
bool AreNoted();
/// In drawing coordinates.
void Note(const Graphics& g, float x, float y, float width, float height);
bool Touch(const Graphics& g, float x, float y, float width, float height);

}  // namespace TextPlaces
}  // namespace tarvex
