/*
 * Packs pictures into one image and records the sprites that cut them out again. While a sheet is
 * built, each different picture is kept once and a sprite's U holds its index among them. Finish
 * lays the pictures out, draws them into the image and replaces each index by the real place, so U
 * and V mean nothing before that.
 */
#include "tools/pack/art/Drawing.h"

#include <cmath>
#include <numeric>

namespace pack {

/// In rows, the tallest first.
std::vector<Area> Arrange(const std::vector<Picture>& pieces) {
    int widest = 0, pixels = 0;
    for (const Picture& piece : pieces) {
        widest = std::max(widest, piece.Width());
        pixels += (piece.Width() + 1) * (piece.Height() + 1);
    }
    std::vector<std::size_t> order(pieces.size());
    std::iota(order.begin(), order.end(), 0);
    // Stable, so pictures of equal height keep their order and the same input gives the same
    // sheet.
    std::ranges::stable_sort(order, std::greater(), [&](std::size_t i) { return pieces[i].Height(); });

    std::vector<Area> best;
    int leastPixels = 0;
    // Tries row widths from about a square up to twice that and keeps the smallest image; on a tie
    // the narrower limit stays. The limit is never below the widest piece, so each fits into a
    // row.
    const int square = std::max(widest, static_cast<int>(std::sqrt(pixels)));
    for (int limit = square; limit <= 2 * square; limit += 4) {
        std::vector<Area> areas(pieces.size());
        int x = 0, y = 0, right = 0, bottom = 0;
        for (const std::size_t i : order) {
            // The new row begins a clear pixel below everything placed so far.
            if (x + pieces[i].Width() > limit) x = 0, y = bottom + 1;
            areas[i] = {x, y, pieces[i].Width(), pieces[i].Height()};
            right = std::max(right, x + areas[i].w), bottom = std::max(bottom, y + areas[i].h);
            x += areas[i].w + 1;
        }
        if (best.empty() || right * bottom < leastPixels)
            best = std::move(areas), leastPixels = right * bottom;
    }
    return best;
}

Picture Assemble(std::vector<Picture> pieces, const std::vector<Area>& places) {
    int width = 0, height = 0;
    for (const Area& place : places)
        width = std::max(width, place.x + place.w), height = std::max(height, place.y + place.h);
    Picture image(width, height);
    for (std::size_t i = 0; i < pieces.size(); i++) {
        pieces[i].MoveTo(places[i].x, places[i].y);
        Put(image, pieces[i]);
    }
    return image;
}

// A picture with nothing in it is trimmed to an empty one, which AddWhole turns into a plain
// sprite.
tarvex::Sprite& SheetBuilder::Add(int frame, int layer, const Picture& picture) {
    return AddWhole(frame, layer, picture.Trimmed());
}

tarvex::Sprite& SheetBuilder::AddWhole(int frame, int layer, const Picture& picture) {
    if (picture.IsEmpty()) return Add(frame, layer, tarvex::Sprite{});
    const Area& bounds = picture.Bounds();
    tarvex::Sprite sprite{
        .TexId = Drawing::kOwnImage, .W = bounds.w, .H = bounds.h, .TransX = bounds.x, .TransY = bounds.y};
    const auto find = [this](const Picture& wanted) {
        return std::ranges::find_if(pieces_,
                                    [&](const Picture& piece) { return piece.HasSameCells(wanted); });
    };
    // Only size and cells are compared, not the position, which the sprite keeps in TransX and
    // TransY. The mirrored form is tried only if the picture itself isn't there.
    auto found = find(picture);
    if (found == pieces_.end()) {
        found = find(picture.Mirrored());
        sprite.ReverseU = found != pieces_.end();
    }
    // For a new picture this is the index that it gets from the push_back below, so it has to be
    // taken first.
    sprite.U = static_cast<int>(found - pieces_.begin());
    if (found == pieces_.end()) pieces_.push_back(picture);
    return Add(frame, layer, sprite);
}

tarvex::Sprite& SheetBuilder::Add(int frame, int layer, tarvex::Sprite sprite) {
    sprite.FrameNo = frame;
    drawing_.frames = std::max(drawing_.frames, frame + 1);
    if (std::ssize(drawing_.layers) <= layer) drawing_.layers.resize(static_cast<std::size_t>(layer) + 1);
    return drawing_.layers[static_cast<std::size_t>(layer)].emplace_back(sprite);
}

Drawing SheetBuilder::Finish() && {
    const std::vector<Area> areas = Arrange(pieces_);
    // Empties pieces_, so the places must have been worked out before.
    drawing_.image = Assemble(std::move(pieces_), areas);
    for (std::vector<tarvex::Sprite>& layer : drawing_.layers) {
        for (tarvex::Sprite& sprite : layer) {
            // Sprites of other images keep the U and V they were added with.
            if (sprite.TexId != Drawing::kOwnImage) continue;
            const Area& area = areas[static_cast<std::size_t>(sprite.U)];
            sprite.U = area.x, sprite.V = area.y;
        }
    }
    return std::move(drawing_);
}

}  // namespace pack
