#pragma once

#include "tools/pack/music/Score.h"

namespace pack::music {

/// Plays a score as loud as its kind is and it asks for, and never up to the limit of a sample. What rings on
/// after the end of music is heard at its beginning, so that it goes round without a seam.
Channels Mix(const Score& score);

/// As BS.1770 does, in LUFS: the whole, or its loudest 0.4 seconds.
double MeasureLoudness(const Channels& channels, bool whole);

}  // namespace pack::music
