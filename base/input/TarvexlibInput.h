#pragma once

#include "base/resources/Tarvexlib.h"

/// The library's marks that depend on the player's device.
namespace tarvex::Tarvexlib {

/// A button of a game controller. With autoKeyReverse, 0 and 1 are the keys that confirm and cancel.
void DrawButtons(Graphics& g, float x, float y, int frame, int layer, bool autoKeyReverse = false);
/// The ripple where a finger went down, in pixels of the screen.
void DrawTouchEffect(Graphics& g, float x, float y, int frame, int maxFrame);

}  // namespace tarvex::Tarvexlib
