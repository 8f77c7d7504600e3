#pragma once

#include "base/port/Bytes.h"
#include "base/port/TarvexException.h"

namespace tarvex {

/// The data after its checksum.
Bytes Seal(ByteView data);
/// The data back; throws IllegalFileException when the checksum doesn't fit.
Bytes Unseal(ByteView sealed);

}  // namespace tarvex
