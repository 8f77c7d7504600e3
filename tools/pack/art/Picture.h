#pragma once

#include "host/Bitmap.h"
#include "tools/pack/art/Palette.h"
#include "tools/pack/art/Raster.h"

namespace pack {

/// A picture while it is drawn: it can still be shaded and outlined.
using Tones = Raster<Ink>;
/// A finished one, which may be translucent.
using Picture = Raster<host::Pixel>;

/// Paints a colour over a pixel, over a part of it.
void Blend(host::Pixel& target, host::Pixel colour, float cover = 1);
host::Pixel Mix(host::Pixel from, host::Pixel to, float part);

/// Lays the source over the target, with its point at (x, y).
void Put(Tones& target, const Tones& source, int x = 0, int y = 0);
void Put(Picture& target, const Picture& source, int x = 0, int y = 0, float opacity = 1);

enum class Outline {
    Dark,  // tone 0 all round
    Lit,   // tone 1 above and to the left, but for white and cream, which would fade into the floor
};
/// A pixel larger on each side: what is clear beside something takes that one's ramp.
Tones Outlined(const Tones& tones, Outline kind = Outline::Dark);
/// A tone lighter along the top, a tone darker along the bottom.
Tones WithRims(const Tones& tones);

Picture ToPicture(const Tones& tones);
Picture ToPicture(const host::Bitmap& bitmap);
host::Bitmap ToBitmap(const Picture& picture);

}  // namespace pack
