/*
 * Converts between cells and screen points by means of two steps, one for each cell axis. The
 * factories derive the steps from the chip size, cell positions are sums of them, and the lookups
 * solve those sums backwards. An isometric lookup keeps its fractions until the end, while a
 * diagonal one yields whole cells at once.
 */
#include "framework/map/ViewMode.h"

#include "framework/map/Fields.h"

namespace tarvex::framework {

ViewMode ViewMode::MakeIsometricView(const Size& chipSize, int chipPadding) {
    // Padding widens a step by 2 across for every 1 down: a 40 by 20 chip with padding 1 gives 22
    // and 11.
    const int half = chipPadding * 2 + chipSize.Width / 2;
    const int rise = chipPadding + (chipSize.Height + 1) / 2;
    ViewMode view;
    view.ChipSize = chipSize;
    view.XStep = {half, rise};
    view.YStep = {-half, rise};
    return view;
}

ViewMode ViewMode::MakeDiagonalView(const Size& chipSize, int upperSideX, int upperSideWidth) {
    ViewMode view;
    view.Mode = Modes::Diagonal;
    view.ChipSize = chipSize;
    view.XStep = {upperSideWidth, 0};
    view.YStep = {upperSideX != 0 ? -upperSideX : chipSize.Width - upperSideWidth, chipSize.Height};
    // The upper side then starts inside the picture, so points move left before the lookup: with
    // upperSideX 8, x 8 counts as 0.
    if (view.YStep.X < 0) view.offset_ = {view.YStep.X, 0};
    return view;
}

ViewMode ViewMode::MakeTopView(const Size& chipSize) {
    // Equal widths leave YStep.X at 0.
    return MakeDiagonalView(chipSize, 0, chipSize.Width);
}

Point ViewMode::GetCellCenter(int xi, int yi) const noexcept {
    const Point position = GetCellPosition(xi, yi);
    switch (Mode) {
        case Modes::Isometric:
            return position + XStep;
        case Modes::Diagonal:
            return position + Point(ChipSize.Width / 2, ChipSize.Height / 2);
        default:
            return position;
    }
}

PointF ViewMode::CountSteps(float x, float y, const PointF& xs, const PointF& ys) noexcept {
    // Taking off xs.X and adding ys.Y puts a cell's middle at .5: steps (20, 10) and (-20, 10)
    // turn the point (20, 10) into 50.5 and 50.5.
    const float px = x - y * ys.X / ys.Y - xs.X + xs.X * (2 * kShift);
    const float py = y - x * xs.Y / xs.X + ys.Y + ys.Y * (2 * kShift);
    return {px / xs.X * 0.5f, py / ys.Y * 0.5f};
}

PointF ViewMode::CountSteps(float x, float y) const noexcept {
    const PointF at = PointF(x, y) + PointF(offset_);
    return CountSteps(at.X + 1, at.Y + 1, XStep, YStep);
}

PointF ViewMode::GetCellLocationF(float x, float y) const noexcept {
    if (Mode == Modes::Isometric) return CountSteps(x, y) - PointF(kShift, kShift);
    if (Mode == Modes::Diagonal) {
        // The shift by 100 steps makes the truncation a floor.
        const PointF xs(XStep), ys(YStep);
        x += static_cast<float>(offset_.X);
        y += static_cast<float>(offset_.Y);
        const float px = x - y * ys.X / ys.Y;
        const float py = y - x * xs.Y / xs.X;
        // With an XStep of 40 across, a px of -10 gives 99.75, which is cut to 99, hence cell -1.
        return {static_cast<float>(ToInt((px + xs.X * 100) / xs.X) - 100),
                static_cast<float>(ToInt((py + ys.Y * 100) / ys.Y) - 100)};
    }
    return {};
}

Location ViewMode::GetCellLocation(float x, float y) const noexcept {
    if (Mode != Modes::Isometric) {
        const PointF cell = GetCellLocationF(x, y);
        return {ToInt(cell.X), ToInt(cell.Y)};
    }
    const PointF steps = CountSteps(x, y);
    return {ToInt(steps.X) - kShift, ToInt(steps.Y) - kShift};
}

template <class View, class Visit>
void ViewMode::VisitFields(View& view, const Visit& visit) {
    // One list serves both writing and reading, so reordering it changes the saved layout.
    visit.Between(view.Mode, Modes::Isometric, Modes::Top);
    visit(view.ChipSize.Width, view.ChipSize.Height, view.upperSideX_, view.upperSideWidth_, view.offset_,
          view.XStep, view.YStep);
}

void ViewMode::Serialize(OutputStream& stream) const {
    VisitFields(*this, MapWriter(stream));
}

void ViewMode::Deserialize(InputStream& stream) {
    VisitFields(*this, MapReader(stream));
}

}  // namespace tarvex::framework
