// The package of the loading screen and the title, by the short names of the tables.
#pragma once

#include "game/screens/base/Screen.h"
#include "resid/boot.h"

namespace game::layout {

using Boot = Res::RESBOOT_IMG;
using BootSeb = Res::RESBOOT_SEB;

}  // namespace game::layout
