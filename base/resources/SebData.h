#pragma once

#include "base/port/InputStream.h"
#include "base/resources/Sprite.h"
#include "base/types/Rect.h"

#include <vector>

namespace tarvex {

/// What a sheet's file says. Each line has keys at some frames; between two of them it moves from one to the
/// other, outside them it shows nothing.
struct SebData {
    SebData() = default;
    /// Reads all that is left. Throws EOFException for data that ends early, IllegalFileException for other
    /// damage.
    explicit SebData(InputStream& stream);

    int GetLayersNum() const noexcept { return static_cast<int>(heads.size()) - 1; }
    /// Nothing outside the frames and lines, too. Mirrored about the point the sheet is drawn at.
    Sprite GetSprite(int frame, int line, bool flipU, bool flipV) const;

    int frames = 0;
    std::vector<Sprite> keys;      // by line and frame
    std::vector<int> heads{0};     // where each line's keys begin, and where the last one's end
    std::vector<Rect> rects;       // around each frame
    Rect rect;                     // around all of them
    std::vector<Rect> pixelRects;  // the same for the visible pixels, where the file tells
    Rect pixelRect;

  private:
    void ReadLines(InputStream& stream);
    void ReadChunks(InputStream& stream);
    void MakeRects();
};

/// Where something begins once it is mirrored about 0. An odd size leaves it half a pixel off.
constexpr int MirroredStart(int start, int size) noexcept {
    return -2 * (size / 2) - start;
}
/// Grows to hold the other one, too; an empty one becomes the other.
void Unite(Rect& all, const Rect& other) noexcept;

}  // namespace tarvex
