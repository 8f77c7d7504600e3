#pragma once

#include "game/shell/Prelude.h"

namespace tarvex {
class Graphics;
}

namespace game {

class Building;
class ChipModel;
class GameMap;
class Human;

/// Figures and goods as the map and the screens draw them. Defined beside what they draw, in game/people and
/// game/map.
struct AppDraw {
    /// The table that a character is a row of.
    enum : int { CLERK, CUSTOMER, RIVAL_CLERK, ALLIANCE, EVENT_CUSTOMER };

    /// Standing at (x, y), from a frame of a sheet of the body package. A person gives the face and what is
    /// held.
    static void DrawCharacter(Graphics& g, int type, int x, int y, int charaId, int sebId, int frame,
                              int forceBodyId = -1, const Human* human = nullptr, int forceFlagFace = -1);
    /// A clerk wears the uniform of the store.
    static void DrawHuman(Graphics& g, int x, int y, int sebId, int frame, const Human& human, bool showName);

    /// The rows of goods over a shelf that faces `dir`: those that are set and in stock, or all with
    /// forceShow. The building and the map may be null then.
    static void DrawShelfProduct(Graphics& g, int x, int y, int h, ChipModel& chip, int dir,
                                 Building* building, GameMap* map, bool forceShow);
};

}  // namespace game
