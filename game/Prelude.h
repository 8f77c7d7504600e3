// Lets the game call the engine's classes by their short names.
#pragma once

#include "base/port/Core.h"

namespace tarvex::framework {}

namespace game {
using namespace tarvex;             // NOLINT
using namespace tarvex::framework;  // NOLINT
}  // namespace game
