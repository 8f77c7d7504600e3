#pragma once

#include "tools/pack/music/Score.h"

namespace pack::music {

/// Plays a score as loud as all others of its kind, and never up to the limit of a sample. What rings on
/// after the end of music is heard at its beginning, so that it goes round without a seam.
Samples Mix(const Score& score);

}  // namespace pack::music
