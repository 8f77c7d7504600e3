#include "framework/map/Door.h"

#include "base/io/StreamUtil.h"
#include "base/types/FastMath.h"
#include "framework/map/TfMap.h"

namespace tarvex::framework {

void Door::Measure() {
    const PointF way = p2_ - p1_;
    const float length = way.Length();
    center_ = p1_ + way / 2;
    radius_ = std::max(std::max(length, range_) * 1.5f, 10.0f);
    // Square to the door on the ground, which is seen from above at an angle
    const PointF normal = length > 0 ? PointF(-way.Y / length * 2, way.X / length * 0.5f) : PointF();
    const PointF reach = normal * range_;
    area_ = {p1_ - reach, p1_ + reach, p2_ + reach, p2_ - reach};
}

void Door::Serialize(OutputStream& stream) const {
    StreamUtil::WriteLong(stream, id_);
    StreamUtil::WriteValue<PointF>(stream, p1_);
    StreamUtil::WriteValue<PointF>(stream, p2_);
    StreamUtil::WriteString(stream, arg_);
    StreamUtil::WriteFloat(stream, range_);
    StreamUtil::WriteValue<PointF>(stream, center_);
    StreamUtil::WriteFloat(stream, radius_);
    StreamUtil::WriteBoolean(stream, IsDispose);
    for (const PointF& corner : area_)
        StreamUtil::WriteValue<PointF>(stream, corner);
    StreamUtil::WriteInt(stream, map_->IndexOf(build_));
}

int Door::Deserialize(InputStream& stream) {
    id_ = StreamUtil::ReadLong(stream);
    p1_ = StreamUtil::ReadValue<PointF>(stream);
    p2_ = StreamUtil::ReadValue<PointF>(stream);
    arg_ = StreamUtil::ReadString(stream);
    range_ = StreamUtil::ReadFloat(stream);
    center_ = StreamUtil::ReadValue<PointF>(stream);
    radius_ = StreamUtil::ReadFloat(stream);
    IsDispose = StreamUtil::ReadBoolean(stream);
    for (PointF& corner : area_)
        corner = StreamUtil::ReadValue<PointF>(stream);
    return StreamUtil::ReadInt(stream);
}

}  // namespace tarvex::framework
