#pragma once

#include "tools/pack/paint/Mark.h"

/// The marks that are geometry. They have hard edges and fill their box.
namespace pack::figures {

Picture Box(const Mark& mark);
Picture Oval(const Mark& mark);
Picture Ball(const Mark& mark);
Picture Polygon(const Mark& mark);
Picture Lines(const Mark& mark);
Picture Star(const Mark& mark);
Picture Rays(const Mark& mark);
Picture Fade(const Mark& mark);
Picture Glow(const Mark& mark);
Picture Haze(const Mark& mark);

struct Place {
    float x = 0, y = 0;
};
float DistanceToSegment(Place p, Place from, Place to);

}  // namespace pack::figures
