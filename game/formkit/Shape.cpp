/*
 * Draws the building blocks of panels: nested outlines, nine-slice pictures and colour gradients.
 * For a nine-slice picture CutInThree cuts both axes, and each pair of a row and a column becomes
 * one call of DrawImageForNineSlice. The two gradients share ForBands and give it a function that
 * fills one band along their axis.
 */
#include "game/formkit/Shape.h"

#include "base/graphics/Graphics.h"
#include "base/resources/Image.h"

#include <algorithm>
#include <array>

namespace MyFormEditor::Shape {
namespace {

// One third along an axis: at and size on the target, source and sourceSize in the picture.
struct Slice {
    float at, size;
    int source, sourceSize;
};

/// Along one axis. Where the ends don't fit, each keeps its outer half of the room.
std::array<Slice, 3> CutInThree(float at, float size, int source, int cell, int extra) {
    // With cell 10 and size 15, first is 7 and last is 8. The ends then meet, and the middle gets
    // size 0, which DrawImageForNineSlice skips.
    const int first = std::min(cell, ToInt(size) / 2), last = std::min(cell, ToInt(size) - first);
    // The last slice is measured back from the end of the third cell, so a shortened one keeps its
    // outer edge. Its extra is added on both sides, target and source, and so isn't stretched.
    return {{{at, static_cast<float>(first), source, first},
             {at + first, size - first - last, source + cell, cell},
             {at + size - last, static_cast<float>(last + extra), source + 3 * cell - last, last + extra}}};
}

/// Calls fill(offset, size, colour) for each band.
void ForBands(int length, Color start, Color end, int step, auto fill) {
    // A step of 0 would keep the loop from advancing.
    step = std::max(step, 1);
    int offset = 0;
    // Stops early so that the closing fill takes the remainder in exactly the end colour: length
    // 10 and step 4 give bands at 0 and 4, then one of 2 pixels at 8.
    for (; offset < length - step; offset += step) {
        // Mixed in whole percent: from 100 to 200, offset 4 of 10 is 40 percent and gives 140.
        const auto mix = [&](int a, int b) { return a + (b - a) * (offset * 100 / length) / 100; };
        fill(offset, step, Color(mix(start.R(), end.R()), mix(start.G(), end.G()), mix(start.B(), end.B())));
    }
    fill(offset, length - offset, Color(end.R(), end.G(), end.B()));
}

}  // namespace

void DrawBox(Graphics& g, float x, float y, float w, float h, bool isFillRect,
             std::span<const Color> colors) {
    if (colors.empty()) return;
    const std::size_t lines = colors.size() - 1;
    DrawRect(g, x, y, w, h, colors.first(lines));
    // A filling with an alpha below 3 is skipped. Otherwise it starts inside the outlines: two of
    // them move it in by 2 and take 4 from its size.
    if (isFillRect && colors.back().A() >= 3)
        g.FillRect(x + lines, y + lines, w - 2 * lines, h - 2 * lines, colors.back());
}

void DrawRect(Graphics& g, float x, float y, float w, float h, std::span<const Color> colors) {
    for (std::size_t i = 0; i < colors.size(); ++i)
        g.DrawRect2(x + i, y + i, w - 2 * i, h - 2 * i, colors[i]);
}

void DrawNineSlice(Graphics& g, const Ref<Image>& image, float x, float y, float width, float height, int u,
                   int v, int swidth, int sheight) {
    if (!image) return g.DrawImage(image, x, y);  // which reports it
    // A swidth of -1 replaces sheight as well, whatever was passed for it.
    if (swidth == -1) swidth = image->GetWidth() - u, sheight = image->GetHeight() - v;
    // A column beyond the thirds, such as a shadow, is drawn beyond the panel.
    const auto columns = CutInThree(x, width, u, swidth / 3, std::min(swidth % 3, 1));
    for (const Slice& row : CutInThree(y, height, v, sheight / 3, 0)) {
        for (const Slice& column : columns) {
            DrawImageForNineSlice(g, image, column.at, row.at, column.size, row.size, column.source,
                                  row.source, column.sourceSize, row.sourceSize);
        }
    }
}

void DrawImageForNineSlice(Graphics& g, const Ref<Image>& image, float dx, float dy, float width,
                           float height, int sx, int sy, int swidth, int sheight) {
    if (width <= 0 || height <= 0) return;
    // Exact edges need no clip, so that all pieces are one call to the GPU.
    g.PushImageExpand(0);
    const Finally pop([&] { g.PopImageExpand(); });
    g.DrawScaledImage(image, dx, dy, width, height, sx, sy, swidth, sheight);
}

void FillGradationRectV(Graphics& g, int x, int y, int w, int h, Color startColor, Color endColor, int step) {
    // ForBands would hand a length below 1 on to its closing fill as an empty or negative size.
    if (w < 1 || h < 1) return;
    ForBands(h, startColor, endColor, step,
             [&](int offset, int size, Color color) { g.FillRect(x, y + offset, w, size, color); });
}

void FillGradationRectH(Graphics& g, int x, int y, int w, int h, Color startColor, Color endColor, int step) {
    if (w < 1 || h < 1) return;
    ForBands(w, startColor, endColor, step,
             [&](int offset, int size, Color color) { g.FillRect(x + offset, y, size, h, color); });
}

}  // namespace MyFormEditor::Shape
