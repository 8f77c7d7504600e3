// Prizes and shelves as the screens of the contests show them.
#pragma once

#include "game/store/business/CompetitionPrize.h"

namespace tarvex {
class Graphics;
}

namespace game {

class Building;

namespace exhibits {

/// The name of a thing, or an amount with its unit. Translated.
Text Describe(const CompetitionPrize& prize);
/// The frame of an amount's pictograph.
int Pictograph(const CompetitionPrize& prize);
/// With the goods that the building holds; without one, full.
void DrawShelf(Graphics& g, int x, int y, ChipModel& model, int frame, int dir, Building* building);

}  // namespace exhibits
}  // namespace game
