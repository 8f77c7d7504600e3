#pragma once

#include "framework/map/ViewMode.h"

namespace tarvex {
class JarInflater;
}

namespace tarvex::framework {

/// What depths on a map follow: the y on the screen, or the diagonals of cells, each a band of its own.
enum class DepthModes { Plain, Delux };

/// Where something lies within its cell.
enum class DepthLayer { Under, Back, Normal, Top };

/// How the maps of a resource folder look; from its "setting.sys".
struct MapSetting {
    DepthModes DepthMode = DepthModes::Plain;
    framework::ViewMode ViewMode;
    int IgnoreDepth = 0;  // the depth in sheets that means none
    int QStriahgt = 4;    // from place to place in queues that don't say it themselves
    int QMeandering = 4;

    /// Throws IllegalFileException when it names no view that there is.
    void Load(const JarInflater& archive);
    void Load(InputStream& stream);

    /// A save keeps all but the queues.
    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);
};

}  // namespace tarvex::framework
