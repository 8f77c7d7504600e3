#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"

#include <memory>

namespace tarvex {

class Image;

/// A picture that is stored in pieces of others, by blocks of a grid or by areas of a sheet.
struct ImagePieces {
    struct Piece {
        int index = -1;    // of its picture in the package
        Ref<Image> image;  // null: it came later, or there is none
        bool own = false;  // lies in this image itself
        int X = 0, Y = 0;  // where it starts inside its block or area
        int SrcX = 0, SrcY = 0, SrcWidth = 0, SrcHeight = 0;
    };
    struct Area {
        int u, v, w, h;
    };
    int pass = 1;  // pieces for each block or area
    int widthNum = 0, heightNum = 0, blockWidth = 0, blockHeight = 0;
    std::vector<Area> areas;    // empty for a grid
    std::vector<Piece> pieces;  // `pass` of them for each block, row by row, or area

    /// From an option file; null when it names no area. The pieces name their pictures by their index in
    /// `images`.
    static std::shared_ptr<const ImagePieces> Read(ByteView data, std::span<const Ref<Image>> images);
};

}  // namespace tarvex
