#pragma once

#include "host/Fonts.h"
#include "tools/pack/paint/Mark.h"

namespace pack {

/// text WORDS COLOUR[/OUTLINE] [font:NAME] [bare]: in a font of grids, the upper half a tone lighter.
Picture WriteText(const Script& script, const Mark& mark);

/// pen WORD SIDE BAND…: strokes of a round pen, in bands of colour from top to bottom, with a side 3 deep.
/// A word that isn't in Latin letters has those of the game's font.
Picture WriteWithPen(const Script& script, const Mark& mark);

/// In the game's font. Any thread may call it.
host::Bitmap RenderWords(const host::fonts::Style& style, const std::string& words);

}  // namespace pack
