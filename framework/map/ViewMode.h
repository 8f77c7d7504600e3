#pragma once

#include "base/port/Core.h"
#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "base/types/Location.h"
#include "base/types/Point.h"
#include "base/types/Size.h"

namespace tarvex::framework {

/// How the cells of a map lie on the screen: the size of a chip's picture and the way from one cell to the
/// next.
class ViewMode {
  public:
    enum class Modes { Isometric, Diagonal, Top };

    static ViewMode MakeIsometricView(const Size& chipSize, int chipPadding);
    static ViewMode MakeDiagonalView(const Size& chipSize, int upperSideX, int upperSideWidth);
    /// Its mode is Diagonal: a view from the top is one whose steps are straight.
    static ViewMode MakeTopView(const Size& chipSize);

    Modes Mode = Modes::Isometric;
    Size ChipSize;
    Point XStep, YStep;

    Point GetCellPosition(int xi, int yi) const noexcept {
        return {xi * XStep.X + yi * YStep.X, xi * XStep.Y + yi * YStep.Y};
    }
    Point GetCellCenter(int xi, int yi) const noexcept;
    /// The cell under a point, in fractions of a cell where the view can tell.
    PointF GetCellLocationF(float x, float y) const noexcept;
    /// The cell under a point. Exact down to -49 in both directions, which is as far as anybody asks.
    Location GetCellLocation(float x, float y) const noexcept;
    /// In how many steps of an isometric grid a point lies, each with kShift more, so that cutting off the
    /// fraction rounds down.
    static PointF CountSteps(float x, float y, const PointF& xStep, const PointF& yStep) noexcept;
    static constexpr int kShift = 50;

    void Serialize(OutputStream& stream) const;
    /// Throws IllegalFileException for an unknown mode.
    void Deserialize(InputStream& stream);

  private:
    template <class View, class Visit>
    static void VisitFields(View& view, const Visit& visit);
    PointF CountSteps(float x, float y) const noexcept;

    int upperSideX_ = 0, upperSideWidth_ = 0;  // only saved
    Point offset_;                             // added to a point before its cell is looked for
};

}  // namespace tarvex::framework
