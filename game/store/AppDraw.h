#pragma once

#include "game/Prelude.h"

namespace tarvex {
class Graphics;
class Image;
}  // namespace tarvex

namespace game {

class Building;
class ChipModel;
class GameMap;
class Human;

/// Figures and goods as the map and the screens draw them. Defined beside what they draw, in people/ and
/// map/.
struct AppDraw {
    /// The table that a character is a row of.
    enum : int { CLERK, CUSTOMER, RIVAL_CLERK, ALLIANCE, EVENT_CUSTOMER };

    /// Standing at (x, y), from a frame of a sheet of the body package. A person gives the face and what is
    /// held.
    static void DrawCharacter(Graphics& g, int type, int x, int y, int charaId, int sebId, int frame,
                              int forceBodyId = -1, const Human* human = nullptr, int forceFlagFace = -1);
    /// A clerk wears the uniform of the store.
    static void DrawHuman(Graphics& g, int x, int y, int sebId, int frame, const Human& human, bool showName);

    /// The body image of the clerks of a store.
    static int UniformOf(int mapId);
    /// Images of the body package that show at night only, and are no part of a figure.
    static constexpr bool IsLight(int imageId) noexcept { return imageId >= 90 && imageId <= 99; }
    /// The upper half of the image is the empty gauge, the lower half the full one.
    static void DrawGauge(Graphics& g, const Ref<Image>& gauge, float centerX, float y, int value, int max);
    /// The rows of goods over a shelf that faces `dir`: those that are set and in stock, or all with
    /// forceShow. The building and the map may be null then.
    static void DrawShelfProduct(Graphics& g, int x, int y, int h, ChipModel& chip, int dir,
                                 Building* building, GameMap* map, bool forceShow);
};

}  // namespace game
