#pragma once

#include "tools/pack/art/Studio.h"

namespace pack {

/// WIDTHxHEIGHT =reduced PACKAGE [WIDEST] [from:NUMBER]: that package's images by their numbers, redrawn for
/// the size. All keep their places and their sizes to each other, but for those that would be too wide; a
/// thumbnail's model fills the cell.
Drawing DrawReduced(Studio& studio, const Request& request);

}  // namespace pack
