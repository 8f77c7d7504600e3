#pragma once

namespace game {

/// Fills the ScreenRegistry from all folders, and with it the factories that the simulation opens screens by.
void RegisterScreens();

}  // namespace game
