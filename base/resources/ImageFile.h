#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"

#include <limits>
#include <optional>

namespace tarvex {

/// What an encoded picture tells without being decoded. Image has these as its own.
struct ImageFile {
    static constexpr int ALPHATYPE_OPAQUE = 0;
    static constexpr int ALPHATYPE_ALPHATEST = 1;    // pixels are fully clear or fully opaque
    static constexpr int ALPHATYPE_TRANSPARENT = 2;  // no opaque pixel
    static constexpr int ALPHATYPE_OPATRANS = 3;     // opaque and partly clear pixels

    struct AreaSize {
        int width = 0, height = 0;
    };
    /// "gif", "png", "jpg" or null.
    static Text GetFileFormat(ByteView data);
    /// From the header; 0 x 0 for an unknown or damaged file.
    static AreaSize GetAreaSize(ByteView data);
    /// From the header; -1 when the pixels have to tell.
    static int GetAlphaType(ByteView data);
    struct PaletteInfo {
        int offset, colors;
    };
    /// Where the colour table of a GIF lies.
    static std::optional<PaletteInfo> GetPaletteInfo(ByteView data);
    /// Copies colours of a palette file (3 bytes each) over the table, as many as both have.
    static void OverwritePaletteData(Bytes& image, ByteView palette, int imageOffset = 0,
                                     int paletteOffset = 0, int colors = std::numeric_limits<int>::max());

    /// The option file that belongs to an image file: "title.opt"; null when the name has no extension.
    static Text GetOptionFile(const Text& file);
};

}  // namespace tarvex
