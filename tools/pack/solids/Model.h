#pragma once

#include "tools/pack/art/Script.h"
#include "tools/pack/solids/Solid.h"

namespace pack::solids {

/// Which of the things that one model's text can stand for is meant.
struct Choice {
    std::vector<Colour> colours = {};  // in place of the model's first ones
    int variant = 0;                   // picks from a|b|c: a size, a design
    int step = 0;                      // picks from a~b~c: a season, a frame of a motion
};

/// A model of content/art/solids, with its repeats and the models that it uses spelled out.
struct Model {
    std::vector<Solid> solids;
    int columns = 1, rows = 1;  // the cells that it covers
    bool flat = false;          // ground: neither shaded nor outlined
    bool sun = false;           // stands outdoors
    bool shadow = true;
    std::vector<int> joined = {};  // where along x copies of it stand, so that the seams get no outline

    Model(const Script& script, const Line& asker, std::string_view name, const Choice& choice);
};

}  // namespace pack::solids
