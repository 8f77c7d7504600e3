#pragma once

#include "base/port/Core.h"

/// Lets a test see what is drawn and what goes wrong meanwhile. All are null in the game.
namespace tarvex::DrawingWatch {

/// Each line or run of letters, as the player reads it.
inline void (*OnText)(const Text& text) = nullptr;
/// A text that is broken into blocks and placed, which a steady screen has no need of.
inline void (*OnLayout)(const Text& text) = nullptr;
/// A missing picture, or a push without its pop.
inline void (*OnFault)(const Text& what) = nullptr;

}  // namespace tarvex::DrawingWatch
