#pragma once

#include "base/port/Core.h"
#include "base/types/Color.h"
#include "base/types/Point.h"
#include "framework/map/Grid.h"

#include <span>
#include <utility>
#include <vector>

namespace tarvex::framework {

class TfMap;

/// Works out how the chips of a map are lit: by an ambient colour and by point lights, which walls may stop.
/// The lights come between BeginUpdate and EndUpdate.
class LightMap {
  public:
    /// Channels go beyond 255 until the colour is read.
    struct ColorElement {
        int a = 0, r = 0, g = 0, b = 0;

        void Set(int red, int green, int blue, int alpha = 255) noexcept {
            a = alpha, r = red, g = green, b = blue;
        }
        void Add(int red, int green, int blue) noexcept { a = 255, r += red, g += green, b += blue; }
        void Add(int red, int green, int blue, int alpha) noexcept {
            a += alpha, r += red, g += green, b += blue;
        }
        int GetArgbColor() const noexcept { return Color(r, g, b, a); }
        Text ToString() const;
    };

    explicit LightMap(TfMap& map) noexcept : map_(map) {}

    /// For the whole map, or for an area of it.
    void BeginUpdate(int defaultSurfaceColor);
    void BeginUpdate(const Rect& area, int defaultSurfaceColor);
    void EndUpdate();

    /// By cell. They throw outside an update.
    Grid<ColorElement>& UpdatingSurfaceColor() { return Updating(surfaceBuffer_); }
    Grid<ColorElement>& UpdatingPointColor() { return Updating(pointBuffer_); }
    void SetSurfaceColor(int xi, int yi, Color color);
    /// At the corner of four cells.
    void SetPointColor(int xi, int yi, Color color);

    /// Lights don't shine through it.
    void AddBorderLine(const Point& p1, const Point& p2) { borderLines_.emplace_back(p1, p2); }
    /// The same for the walls of chips with these models.
    void AddBorderLines(std::span<const int> models);
    /// At a place on the screen, as far as `radius`.
    void AddPointLight(const Point& pos, Color color, int radius);

  private:
    Grid<ColorElement>& Updating(Grid<ColorElement>& buffer) const;

    TfMap& map_;
    bool beginUpdate_ = false;
    Rect updateArea_;
    Grid<ColorElement> surfaceBuffer_, pointBuffer_;
    Color defaultColor_;
    std::vector<std::pair<Point, Point>> borderLines_;
};

}  // namespace tarvex::framework
