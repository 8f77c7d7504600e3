#pragma once

#include "game/formkit/Kit.h"

#include <cstdint>
#include <span>

namespace MyFormEditor {

/// How digits are set: `{.anchor = 36, .imageId = Res::RESNUM_IMG::NUM_8X10_Y}`
struct NumLook {
    int padding = 0;  // between the cells
    int anchor = 17;
    float scale = 1;
    int w = -1, h = -1;  // of a cell; -1: as the sheet's first frame
    int lineNo = 0;      // the layer; -1: all
    int imageId = -1;    // the digits in another colour
    // For each character; those beyond stand still and are seen.
    std::span<const int> plusYs{};
    std::span<const bool> isVisibleChars{};
    int decimalPoint = 14;  // its frame
};

/// Numbers from a sheet with a frame for each character.
namespace NumImage {

/// Returns how many cells it takes. A character of the header or the footer shows the frame of its distance
/// from '0'.
int Draw(Graphics& g, const ResourceManager& rm, int seb, const Text& header, std::int64_t value,
         const Text& footer, int x, int y, const NumLook& look = {});
inline int Draw(Graphics& g, const ResourceManager& rm, int seb, std::int64_t value, int x, int y,
                const NumLook& look = {}) {
    return Draw(g, rm, seb, nullptr, value, nullptr, x, y, look);
}
/// Digits, blanks and , . - / : + %. A comma takes no cell. Returns the width.
int Draw(Graphics& g, const ResourceManager& rm, int seb, const Text& value, int x, int y,
         const NumLook& look = {});
/// The same from an image of splitNum columns.
int DrawImage(Graphics& g, const ResourceManager& rm, int imageId, const Text& value, int x, int y,
              int splitNum, const NumLook& look = {});

}  // namespace NumImage
}  // namespace MyFormEditor
