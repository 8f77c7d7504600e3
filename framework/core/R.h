#pragma once

#include "base/port/Core.h"
#include "base/resources/Seb.h"
#include "resid/component.h"
#include "resid/system.h"

namespace tarvex {
class Graphics;
class ResourceManager;
}  // namespace tarvex

/// The pictures of the framework's own windows, keys and marks, in two packages; content/manifest tells what
/// their frames and lines are. What is missing gives sheets without frames, which draw nothing.
namespace R::Framework {

/// Loads both, or logs why not.
void Load();
void Dispose();

namespace Component {

tarvex::ResourceManager* GetResource() noexcept;
const tarvex::Ref<tarvex::Seb>& Get(int sheet);
/// The colour in the middle of a line of a frame, opaque; of its left edge when `edge` is set.
int GetColor(int sheet, int frame, int line, bool edge = false);

/// The hand nudges in its direction.
void DrawFinger(tarvex::Graphics& g, float x, float y, int dir);

}  // namespace Component

namespace System {

tarvex::ResourceManager* GetResource() noexcept;
const tarvex::Ref<tarvex::Seb>& Get(int sheet);

/// Centred; an animated one moves in its direction.
void DrawArrow(tarvex::Graphics& g, float cx, float cy, int dir, bool animation);

}  // namespace System

}  // namespace R::Framework
