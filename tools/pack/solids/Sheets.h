#pragma once

#include "tools/pack/art/Studio.h"

/// The generators that draw solid models; content/art/solids/README.md tells their words.
namespace pack::solids {

/// =solids: a sheet of models.
Drawing DrawSheet(Studio& studio, const Request& request);
/// =cut: one of several images that are cut alike, or a sheet that is cut from them.
Drawing DrawCut(Studio& studio, const Request& request);
/// =scene: models and people on the cells of a map.
Drawing DrawScene(Studio& studio, const Request& request);
/// =thumbnail: one model on four cells of ground.
Drawing DrawThumbnail(Studio& studio, const Request& request);

}  // namespace pack::solids
