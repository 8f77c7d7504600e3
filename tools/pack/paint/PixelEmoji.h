#pragma once

#include "tools/pack/art/Picture.h"

namespace pack {

/// An emoji as pixel art in at most that many colours of the palette, as large as fits, without an outline.
Tones ShrinkEmoji(const Line& line, std::string_view emoji, int width, int height, int colours);

/// The same of any picture, which must not be empty.
Tones Shrink(const Picture& picture, int width, int height, int colours);

/// The colour of the palette that looks most like it.
Ink NearestInk(host::Pixel pixel);
/// From 0 to 1, as the eye sees it.
float Lightness(Ink ink);

}  // namespace pack
