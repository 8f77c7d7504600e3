#pragma once

#include "game/Prelude.h"

namespace tarvex {
class Graphics;
}

namespace game {

class GameForm;

/// Lets the player tap the signs that float over the map: those of shelves, of litter, and the trainer's
/// bicycle.
void AddMapButtons(Graphics& g, GameForm& form);

}  // namespace game
