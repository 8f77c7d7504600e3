#pragma once

#include "base/port/Bytes.h"
#include "tools/pack/music/Instrument.h"

namespace pack::music {

/// For what has to begin at once.
port::Bytes EncodeWav(const Samples& samples);
/// For what is long: the game keeps it small and decodes it while it plays.
port::Bytes EncodeOgg(const Samples& samples);

}  // namespace pack::music
