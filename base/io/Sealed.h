#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"

namespace tarvex {

using port::IOException;

/// Stored data is damaged.
PORT_EXCEPTION(IllegalFileException, IOException);

/// The data after its checksum.
Bytes Seal(ByteView data);
/// The data back; throws IllegalFileException when the checksum doesn't fit.
Bytes Unseal(ByteView sealed);

}  // namespace tarvex
