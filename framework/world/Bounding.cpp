/*
 * Saves and loads collision shapes and widens rectangles around them. Each shape writes the common
 * part first and its own data after it, and reading must keep exactly that order. Neither the
 * owner nor the kind is written here, so a reader must have made an object of the right class
 * beforehand.
 */
#include "framework/world/Bounding.h"

#include "base/io/StreamUtil.h"

#include <algorithm>

namespace tarvex::framework {

void BoundingBase::Serialize(OutputStream& stream) const {
    StreamUtil::WriteInt(stream, id_);
    StreamUtil::WriteValue<PointF>(stream, position_);
    StreamUtil::WriteValue<PointF>(stream, vector_);
    StreamUtil::WriteFloat(stream, rotate_);
    StreamUtil::WriteValue<PointF>(stream, scale_);
}

void BoundingBase::Deserialize(InputStream& stream) {
    id_ = StreamUtil::ReadInt(stream);
    position_ = StreamUtil::ReadValue<PointF>(stream);
    vector_ = StreamUtil::ReadValue<PointF>(stream);
    rotate_ = StreamUtil::ReadFloat(stream);
    scale_ = StreamUtil::ReadValue<PointF>(stream);
}

void BoundingCylinder::Serialize(OutputStream& stream) const {
    BoundingBase::Serialize(stream);
    StreamUtil::WriteValue<CylinderF>(stream, cylinder_);
}

void BoundingCylinder::Deserialize(InputStream& stream) {
    BoundingBase::Deserialize(stream);
    cylinder_ = StreamUtil::ReadValue<CylinderF>(stream);
}

void BoundingCylinder::Widen(PointF& min, PointF& max) const {
    // The rectangle only grows: a radius of 5 around X 10 lowers a min.X of 8 to 5 and leaves one
    // of 2. The height takes no part.
    min = {std::min(min.X, X() - Radius()), std::min(min.Y, Y() - Radius())};
    max = {std::max(max.X, X() + Radius()), std::max(max.Y, Y() + Radius())};
}

void BoundingLine::Serialize(OutputStream& stream) const {
    BoundingBase::Serialize(stream);
    // The count goes before the points, as Deserialize needs it to know where they end.
    StreamUtil::WriteInt(stream, static_cast<int>(lines_.size()));
    for (const PointF& point : lines_) {
        StreamUtil::WriteValue<PointF>(stream, point);
    }
}

void BoundingLine::Deserialize(InputStream& stream) {
    BoundingBase::Deserialize(stream);
    // Points from before would otherwise stay in front of the loaded ones. A count of 0 leaves the
    // line empty.
    lines_.clear();
    const int count = StreamUtil::ReadInt(stream);
    for (int i = 0; i < count; i++) {
        lines_.push_back(StreamUtil::ReadValue<PointF>(stream));
    }
}

void BoundingLine::Widen(PointF& min, PointF& max) const {
    // The points are taken as stored, without position_. A line without points leaves the
    // rectangle as it was.
    for (const PointF& point : lines_) {
        min = {std::min(min.X, point.X), std::min(min.Y, point.Y)};
        max = {std::max(max.X, point.X), std::max(max.Y, point.Y)};
    }
}

}  // namespace tarvex::framework
