#pragma once

#include "host/Bitmap.h"

#include <vector>

namespace tarvex {

class Image;
class ImageAtlas;

/// The place of one image in an atlas, or a space that an image left.
struct AtlasRegion {
    ImageAtlas* Atlas = nullptr;  // null for a space
    tarvex::Image* Image = nullptr;
    int X = 0, Y = 0, Width = 0, Height = 0;
    std::vector<host::Pixel> Pixels;  // held while all images are moved
    bool Valid = false;               // the atlas holds the pixels
    bool Hint = false;                // placed by a prepared layout
    int AlphaType = 0;                // as the layout says

    bool IsValid() const noexcept { return Valid; }
};

}  // namespace tarvex
