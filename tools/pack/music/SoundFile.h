#pragma once

#include "base/port/Bytes.h"
#include "tools/pack/music/Instrument.h"

namespace pack::music {

/// For what has to begin at once.
port::Bytes EncodeWav(const Channels& channels);
/// For what is long: the game keeps it small and decodes it while it plays.
port::Bytes EncodeOgg(const Channels& channels);

}  // namespace pack::music
