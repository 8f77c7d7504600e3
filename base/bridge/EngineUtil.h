#pragma once

#include "base/port/Core.h"

#include <cstdint>

/// Nothing in this game uses it.
namespace tarvex::EngineUtil {

/// Whether the host is at least of that version. Only as many parts are compared as both have.
bool CheckEngineVersion(const Text& version);
// Bytes of a collected heap, which this host has not.
constexpr std::int64_t GetManagedHeapSize() {
    return 0;
}
constexpr std::int64_t GetManagedUsedSize() {
    return 0;
}

}  // namespace tarvex::EngineUtil
