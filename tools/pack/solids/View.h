#pragma once

#include "tools/pack/solids/Model.h"

namespace pack::solids {

enum class Light {
    Day,
    Night,  // darker, but for what shines
    Lamps,  // only what shines, to be laid over a picture that the game has darkened
};

/// How a model is looked at.
struct View {
    int turn = 0;           // quarter turns; unturned, it faces down left
    bool mirrored = false;  // after the turns
    int onlyRow = -1;       // of the goods: 0 none, -1 all
    Light light = Light::Day;
    bool snow = false;

    /// Directions 0 to 3 are up right, down right, down left, up left. Two views and their mirror images
    /// give all four, and fronts stay lit.
    void Face(int direction) {
        turn = direction == 1 || direction == 2 ? 0 : 2, mirrored = direction % 2 == 1;
    }
};

/// One ray a pixel and no anti-aliasing. The picture's point is the top left corner of the box of the
/// model's lowest cell, from where the map draws it.
Picture Render(const Model& model, const View& view);

}  // namespace pack::solids
