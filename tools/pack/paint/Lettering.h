#pragma once

#include "tools/pack/paint/Mark.h"

namespace pack {

/// text WORDS COLOUR[/OUTLINE] [font:NAME] [bare]: in a font of grids, the upper half a tone lighter.
Picture WriteText(const Script& script, const Mark& mark);

/// pen WORD SIDE BAND…: strokes of a round pen, in bands of colour from top to bottom, with a side 3 deep.
Picture WriteWithPen(const Script& script, const Mark& mark);

}  // namespace pack
