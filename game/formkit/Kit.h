// The engine's classes that the widget kit works with. The kit has a Rect, a Random and a Sound of its own,
// so it doesn't open the engine's namespace.
#pragma once

#include "base/port/Core.h"

namespace tarvex {
class Color;
class Graphics;
class Image;
class ResourceManager;
class Seb;
class SurfaceBase;
struct TouchComponent;
struct TouchEvent;
}  // namespace tarvex

namespace MyFormEditor {
using tarvex::Color;
using tarvex::Graphics;
using tarvex::Image;
using tarvex::ResourceManager;
using tarvex::Seb;
using tarvex::SurfaceBase;
using tarvex::TouchComponent;
using tarvex::TouchEvent;
}  // namespace MyFormEditor
