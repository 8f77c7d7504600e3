#pragma once

#include "base/graphics/Graphics.h"
#include "base/port/Profiler.h"

namespace tarvex::Profiler {

/// The table over the rectangle; scale is that of the screen, 1 for one pixel a unit.
void Draw(Graphics& g, float x, float y, float width, float height, float scale);

}  // namespace tarvex::Profiler
