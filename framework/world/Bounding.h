#pragma once

#include "base/io/ISerializable.h"
#include "base/port/Core.h"
#include "base/types/Circle.h"
#include "base/types/Hit.h"
#include "base/types/Point.h"

#include <vector>

namespace tarvex::framework {

class WorldObject;
class BoundingCylinder;
class BoundingLine;

/// A collision shape of a world object. It has the object's place and speed as of the last UpdateBoundings.
class BoundingBase : public ISerializable {
  public:
    explicit BoundingBase(int id = -1) noexcept : id_(id) {}

    int Id() const noexcept { return id_; }
    /// The owner, which holds the shape.
    WorldObject* Object() const noexcept { return object_; }
    const PointF& Position() const noexcept { return position_; }
    const PointF& Vector() const noexcept { return vector_; }

    /// Whether the two meet in the time of `deltaTime` updates. DeltaTime of the result: 0 when they touch
    /// already, else the part of the way.
    virtual Hit IsHit(const BoundingBase& target, float deltaTime) const = 0;
    /// The other way round, for shapes of each kind.
    virtual Hit IsHitBy(const BoundingCylinder& from, float deltaTime) const = 0;
    virtual Hit IsHitBy(const BoundingLine& from, float deltaTime) const = 0;

    void Serialize(OutputStream& stream) const override;
    void Deserialize(InputStream& stream) override;

  private:
    friend class WorldObject;

    /// How the kind is saved: 0 cylinder, 1 line.
    virtual int Kind() const = 0;
    /// Widens the rectangle from min to max until the shape is in it.
    virtual void Widen(PointF& min, PointF& max) const = 0;

    WorldObject* object_ = nullptr;
    int id_;
    PointF position_, vector_;
    float rotate_ = 0;
    PointF scale_{1, 1, 1};
};

/// Stands on its owner's position.
class BoundingCylinder : public BoundingBase {
  public:
    using BoundingBase::BoundingBase;
    explicit BoundingCylinder(const CylinderF& cylinder) noexcept : cylinder_(cylinder) {}

    float X() const noexcept { return cylinder_.Circle.Position.X; }
    float Y() const noexcept { return cylinder_.Circle.Position.Y; }
    float H() const noexcept { return cylinder_.Circle.Position.H; }
    float Radius() const noexcept { return cylinder_.Circle.Radius; }
    float Height() const noexcept { return cylinder_.Height; }

    Hit IsHit(const BoundingBase& target, float deltaTime) const override;
    Hit IsHitBy(const BoundingCylinder& from, float deltaTime) const override;
    Hit IsHitBy(const BoundingLine& from, float deltaTime) const override;
    void Serialize(OutputStream& stream) const override;
    void Deserialize(InputStream& stream) override;

  private:
    int Kind() const override { return 0; }
    void Widen(PointF& min, PointF& max) const override;

    CylinderF cylinder_;
};

/// Segments from point to point, relative to the owner's position.
class BoundingLine : public BoundingBase {
  public:
    using BoundingBase::BoundingBase;
    explicit BoundingLine(std::vector<PointF> points) noexcept : lines_(std::move(points)) {}

    const std::vector<PointF>& Lines() const noexcept { return lines_; }

    Hit IsHit(const BoundingBase& target, float deltaTime) const override;
    Hit IsHitBy(const BoundingCylinder& from, float deltaTime) const override;
    Hit IsHitBy(const BoundingLine& from, float deltaTime) const override;
    void Serialize(OutputStream& stream) const override;
    void Deserialize(InputStream& stream) override;

  private:
    int Kind() const override { return 1; }
    void Widen(PointF& min, PointF& max) const override;

    std::vector<PointF> lines_;
};

/// One hit between two shapes.
struct Collision {
    tarvex::Hit Hit;
    const BoundingBase* From;
    const BoundingBase* To;

    WorldObject* FromObject() const noexcept { return From->Object(); }
    WorldObject* ToObject() const noexcept { return To->Object(); }
};

/// How something rebounds. Worlds leave that to whoever asks for the collisions, so it has no contents.
struct Bounce {};

/// The tests of each pair of kinds.
namespace BoundingMath {
Hit IsHit(const BoundingCylinder& from, const BoundingCylinder& to, float deltaTime);
Hit IsHit(const BoundingCylinder& from, const BoundingLine& to, float deltaTime);
Hit IsHit(const BoundingLine& from, const BoundingLine& to, float deltaTime);
}  // namespace BoundingMath

}  // namespace tarvex::framework
