#pragma once

#include "base/port/Core.h"

namespace tarvex::EngineUtil {

/// Whether the host is at least of that version. Only as many parts are compared as both have.
bool CheckEngineVersion(const Text& version);

}  // namespace tarvex::EngineUtil
