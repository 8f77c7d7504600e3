#pragma once

#include "base/types/Color.h"
#include "game/formkit/Kit.h"

#include <initializer_list>
#include <span>

namespace MyFormEditor::Shape {

/// By how much a stretched picture is swollen where it is clipped to its place.
inline constexpr float ExpandNineSlice = 0.9173f;

/// Outlines from the outside inwards; the last colour is the filling.
void DrawBox(Graphics& g, float x, float y, float w, float h, bool isFillRect, std::span<const Color> colors);
inline void DrawBox(Graphics& g, float x, float y, float w, float h, std::initializer_list<Color> colors) {
    DrawBox(g, x, y, w, h, true, colors);
}
/// An outline for each colour.
void DrawRect(Graphics& g, float x, float y, float w, float h, std::span<const Color> colors);

/// A picture in thirds: the corners keep their size, the rest is stretched. A swidth of -1: all of it.
void DrawNineSlice(Graphics& g, const Ref<Image>& image, float x, float y, float width, float height,
                   int u = 0, int v = 0, int swidth = -1, int sheight = -1);
/// One such piece, which joins its neighbours without gap or overlap.
void DrawImageForNineSlice(Graphics& g, const Ref<Image>& image, float dx, float dy, float width,
                           float height, int sx, int sy, int swidth, int sheight);
inline void DrawImageForNineSlice(Graphics& g, const Ref<Image>& image, float x, float y, int u, int v,
                                  int width, int height) {
    DrawImageForNineSlice(g, image, x, y, width, height, u, v, width, height);
}

/// In opaque bands of `step` pixels, from the top or from the left.
void FillGradationRectV(Graphics& g, int x, int y, int w, int h, Color startColor, Color endColor, int step);
void FillGradationRectH(Graphics& g, int x, int y, int w, int h, Color startColor, Color endColor, int step);

/// Opaque.
constexpr int ExchangeColor(const tarvex::ColorF& color) {
    return Color(ToInt(color.r * 255), ToInt(color.g * 255), ToInt(color.b * 255));
}

}  // namespace MyFormEditor::Shape
