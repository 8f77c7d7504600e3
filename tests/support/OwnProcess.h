#pragma once

namespace support {

/// Set before main by helpers that can run only once in a process. A program that is asked for several tests
/// then starts itself anew for each, as ctest does.
inline bool needsOwnProcess = false;

}  // namespace support
