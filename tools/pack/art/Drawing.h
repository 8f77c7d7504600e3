#pragma once

#include "tools/pack/SebWriter.h"
#include "tools/pack/art/Picture.h"

namespace pack {

/// What a generator gives: an image, and for a sheet what is cut from it.
struct Drawing {
    /// A sprite's TexId for this image, whatever number it gets. Any other TexId is stored as it is.
    static constexpr int kOwnImage = 1 << 20;

    Picture image;  // may be empty when all sprites name other images
    int frames = 0;
    tarvex::SebLines layers = {};
};

/// Places for pictures in one image, a pixel apart so that nothing bleeds when they are scaled.
std::vector<Area> Arrange(const std::vector<Picture>& pieces);
/// The image in which each piece lies at its place.
Picture Assemble(std::vector<Picture> pieces, const std::vector<Area>& places);

/// Makes a sheet of single pictures. Each is cut to its bounds and stored once, also where it comes again
/// mirrored.
class SheetBuilder {
  public:
    /// The picture's point becomes the sheet's. A clear one gives a sprite without an image. The sprite may
    /// be changed until the next call.
    tarvex::Sprite& Add(int frame, int layer, const Picture& picture);
    /// The same with the picture's own bounds, where the game reads them.
    tarvex::Sprite& AddWhole(int frame, int layer, const Picture& picture);
    /// A part of another image, or a mark.
    tarvex::Sprite& Add(int frame, int layer, tarvex::Sprite sprite);

    Drawing Finish() &&;

  private:
    std::vector<Picture> pieces_;  // until Finish, U of a sprite is its place here
    Drawing drawing_;
};

}  // namespace pack
