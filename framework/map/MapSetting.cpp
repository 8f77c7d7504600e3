/*
 * Reads how a map looks from the setting.sys of its folder, and writes and reads the part of it
 * that a save keeps. The file names a type of view with a size and a padding, from which a
 * ViewMode is built, while a save holds the finished ViewMode. Both ways of reading turn an
 * IgnoreDepth of -1000 into -999.
 */
#include "framework/map/MapSetting.h"

#include "base/io/StreamUtil.h"
#include "base/io/VersionCode.h"
#include "framework/core/ToolVersions.h"
#include "framework/map/Fields.h"

namespace tarvex::framework {
namespace {

// One list of fields serves writing and reading, so the order can't differ between them. The queue
// distances aren't in it and keep their values when a save is read.
void VisitSetting(auto& setting, const auto& visit) {
    visit.Between(setting.DepthMode, DepthModes{}, DepthModes::Delux);
    visit.Record(setting.ViewMode);
    visit(setting.IgnoreDepth);
}

}  // namespace

void MapSetting::Load(const JarInflater& archive) {
    const auto stream = ToolVersions::MapEditor.OpenRead(archive, u"setting.sys");
    if (!stream) throw IllegalFileException(u"a map folder without setting.sys");
    Load(*stream);
}

void MapSetting::Load(InputStream& stream) {
    const int type = StreamUtil::ReadInt(stream);
    DepthMode = ReadEnum(stream, DepthModes::Delux);
    const Size size = StreamUtil::ReadValue<Size>(stream);
    const int padding = StreamUtil::ReadInt(stream);
    IgnoreDepth = StreamUtil::ReadInt(stream);
    // The two queue distances are optional but come as a pair. Without them the members keep what
    // they had, 4 in a new setting.
    if (stream.Available() > 0) {
        QStriahgt = StreamUtil::ReadInt(stream);
        QMeandering = StreamUtil::ReadInt(stream);
    }

    // The type comes first in the file but is used only once the size and padding are known. By
    // the time an unknown type throws, the other members have already been overwritten.
    switch (type) {
        case 0:
            ViewMode = framework::ViewMode::MakeIsometricView(size, padding);
            break;
        case 1:  // without a slant
            ViewMode = framework::ViewMode::MakeDiagonalView(size, 0, size.Width);
            break;
        case 2:
            ViewMode = framework::ViewMode::MakeTopView(size);
            break;
        default:
            throw IllegalFileException(
                Concat(u"setting.sys names the view ", type, u", which doesn't exist"));
    }
    if (IgnoreDepth == -1000) IgnoreDepth = -999;
}

void MapSetting::Serialize(OutputStream& stream) const {
    VisitSetting(*this, MapWriter(stream));
}

void MapSetting::Deserialize(InputStream& stream) {
    VisitSetting(*this, MapReader(stream));
    if (IgnoreDepth == -1000) IgnoreDepth = -999;
}

}  // namespace tarvex::framework
