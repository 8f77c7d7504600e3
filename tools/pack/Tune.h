#pragma once

#include "base/port/Bytes.h"
#include "tools/pack/Source.h"

#include <vector>

namespace pack {

/// A sound file of voices that play together, each a line of a wave (square, triangle, sine, noise) and
/// notes:
/// - `c d e f g a b`: a note; + or - after it makes it half a tone higher or lower. `r` is a rest.
/// - `4`, `8.`, `16` after a note: its length; `8.` is three sixteenths. `l8`: that of the notes without one.
/// - `o4 < >`: the octave, one down, one up.
/// - `t120`: quarters a minute; `v9`: the volume, 0 to 15.
/// - `q5`: how fast notes fade, 0 not at all; `s12`: they slide so many half tones up (`s-12` down).
/// - `[ ]4`: what is between is played four times.
/// What comes after the end of the longest voice is cut, so that a tune can be repeated without a gap.
tarvex::Bytes MakeTune(const std::vector<Line>& voices);

}  // namespace pack
