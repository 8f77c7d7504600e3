/*
 * Derives the area and the radius of a door from its line and stores them with it, so a loaded
 * door needs no Measure. Its building is saved as an index, which FindBuilding turns back into a
 * pointer.
 */
#include "framework/map/Door.h"

#include "base/io/StreamUtil.h"
#include "base/types/FastMath.h"
#include "framework/map/Fields.h"
#include "framework/map/TfMap.h"

namespace tarvex::framework {
namespace {

// Writing and reading share this list, which keeps the order of the fields the same for both.
void VisitDoor(auto& door, const auto& visit) {
    visit(door.id_, door.p1_, door.p2_, door.arg_, door.range_, door.center_, door.radius_, door.IsDispose);
    for (auto& corner : door.area_)
        visit(corner);
}

}  // namespace

void Door::Measure() {
    const PointF way = p2_ - p1_;
    const float length = way.Length();
    center_ = p1_ + way / 2;
    // A door 40 long with a range of 10 gets a radius of 60; a tiny one still gets 10.
    radius_ = std::max(std::max(length, range_) * 1.5f, 10.0f);
    // Square to the door on the ground, which is seen from above at an angle
    const PointF normal = length > 0 ? PointF(-way.Y / length * 2, way.X / length * 0.5f) : PointF();
    // With a range of 10, a door that runs across reaches 5 up and down, one that runs upright 20
    // to each side. Without length the area shrinks to a point.
    const PointF reach = normal * range_;
    area_ = {p1_ - reach, p1_ + reach, p2_ + reach, p2_ - reach};
}

void Door::Serialize(OutputStream& stream) const {
    VisitDoor(*this, MapWriter(stream));
    StreamUtil::WriteInt(stream, map_->IndexOf(build_));
}

void Door::Deserialize(InputStream& stream) {
    VisitDoor(*this, MapReader(stream));
    savedBuild_ = StreamUtil::ReadInt(stream);
}

void Door::FindBuilding() {
    build_ = map_->GetBuildingAt(savedBuild_);
}

}  // namespace tarvex::framework
