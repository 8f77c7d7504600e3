#include "framework/map/ViewMode.h"

#include "base/io/StreamUtil.h"
#include "framework/map/Reading.h"

namespace tarvex::framework {

ViewMode ViewMode::MakeIsometricView(const Size& chipSize, int chipPadding) {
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
    if (view.YStep.X < 0) view.offset_ = {view.YStep.X, 0};
    return view;
}

ViewMode ViewMode::MakeTopView(const Size& chipSize) {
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

PointF ViewMode::GetCellLocationF(float x, float y) const noexcept {
    // The shift by 100 steps makes the truncation a floor.
    const PointF xs(XStep), ys(YStep);
    x += static_cast<float>(offset_.X);
    y += static_cast<float>(offset_.Y);
    if (Mode == Modes::Isometric) {
        const float px = (x + 1) - (y + 1) * ys.X / ys.Y - xs.X + xs.X * 100;
        const float py = (y + 1) - (x + 1) * xs.Y / xs.X + ys.Y + ys.Y * 100;
        return {px / xs.X * 0.5f - 50, py / ys.Y * 0.5f - 50};
    }
    if (Mode == Modes::Diagonal) {
        const float px = x - y * ys.X / ys.Y;
        const float py = y - x * xs.Y / xs.X;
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
    const PointF xs(XStep), ys(YStep);
    x += static_cast<float>(offset_.X);
    y += static_cast<float>(offset_.Y);
    const float px = (x + 1) - (y + 1) * ys.X / ys.Y - xs.X + xs.X * 100;
    const float py = (y + 1) - (x + 1) * xs.Y / xs.X + ys.Y + ys.Y * 100;
    return {ToInt(px / xs.X * 0.5f) - 50, ToInt(py / ys.Y * 0.5f) - 50};
}

void ViewMode::Serialize(OutputStream& stream) const {
    StreamUtil::WriteInt(stream, static_cast<int>(Mode));
    StreamUtil::WriteValue<Size>(stream, ChipSize);
    StreamUtil::WriteInt(stream, upperSideX_);
    StreamUtil::WriteInt(stream, upperSideWidth_);
    for (const Point& point : {offset_, XStep, YStep})
        StreamUtil::WriteValue<Point>(stream, point);
}

void ViewMode::Deserialize(InputStream& stream) {
    Mode = ReadEnum(stream, Modes::Top);
    ChipSize = StreamUtil::ReadValue<Size>(stream);
    upperSideX_ = StreamUtil::ReadInt(stream);
    upperSideWidth_ = StreamUtil::ReadInt(stream);
    for (Point* point : {&offset_, &XStep, &YStep})
        *point = StreamUtil::ReadValue<Point>(stream);
}

}  // namespace tarvex::framework
