#pragma once

#include "base/io/VersionCode.h"

namespace tarvex::framework::ToolVersions {

/// Of the files that the map editor writes.
inline VersionCode MapEditor{3};

}  // namespace tarvex::framework::ToolVersions
