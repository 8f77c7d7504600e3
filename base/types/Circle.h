/*
 * Circles and upright cylinders as plain values, for whole numbers and for floats. A cylinder
 * holds a circle and adds a height, and builds its field list from that of the circle. Both take
 * their empty state from ValueType, and it is kept apart from the fields: a conversion has to
 * carry it over, and ToString asks for it first.
 */
#pragma once

#include "base/types/Point.h"

namespace tarvex {

/// A centre with its height, and a radius. The flag inside Position is carried along but never looked at.
template <class T>
struct BasicCircle : ValueType<BasicCircle<T>> {
    Vec3<T> Position;
    T Radius = 0;

    // Only declared here, as the type is still incomplete inside its own body; the constexpr
    // definition follows below.
    static const BasicCircle Null;

    constexpr BasicCircle() noexcept = default;
    constexpr BasicCircle(T x, T y, T h, T radius) noexcept : Position(x, y, h), Radius(radius) {}
    constexpr BasicCircle(const Vec3<T>& position, T radius) noexcept : Position(position), Radius(radius) {}
    // Converts between component types. From float to int it has to be written out, as it may lose
    // something; from int to float it happens implicitly.
    template <class U>
    requires(!std::same_as<T, U>) constexpr explicit(std::integral<T>)
        BasicCircle(const BasicCircle<U>& other) noexcept
        : BasicCircle(ConvertComponent<T>(other.Position.X), ConvertComponent<T>(other.Position.Y),
                      ConvertComponent<T>(other.Position.H), ConvertComponent<T>(other.Radius)) {
        // The constructor called above sees only the four numbers, so the empty state has to be
        // copied separately.
        this->empty_ = other.IsEmpty();
    }

    constexpr void Set(T x, T y, T h, T radius) noexcept { Set({x, y, h}, radius); }
    constexpr void Set(const Vec3<T>& position, T radius) noexcept { Position = position, Radius = radius; }
    // References to the fields, not copies. WriteFields and ReadFields go through such a tuple
    // from left to right, so a new order here would change a form stored that way.
    constexpr auto Fields() const noexcept { return std::tie(Position.X, Position.Y, Position.H, Radius); }
    // The tuple of a changeable circle can be written through, as ReadFields does.
    constexpr auto Fields() noexcept { return std::tie(Position.X, Position.Y, Position.H, Radius); }

    Text ToString() const {
        return this->IsEmpty() ? Text(u"null")
                               : Concat(u"( X:", Position.X, u" Y:", Position.Y, u" H:", Position.H,
                                        u" Radius:", Radius, u" )");
    }
};

/// A circle with an extent upward.
template <class T>
struct BasicCylinder : ValueType<BasicCylinder<T>> {
    BasicCircle<T> Circle;
    T Height = 0;

    static const BasicCylinder Null;

    constexpr BasicCylinder() noexcept = default;
    constexpr BasicCylinder(T x, T y, T h, T radius, T height) noexcept
        : Circle(x, y, h, radius), Height(height) {}
    constexpr BasicCylinder(const BasicCircle<T>& circle, T height) noexcept
        : Circle(circle), Height(height) {}
    template <class U>
    requires(!std::same_as<T, U>) constexpr explicit(std::integral<T>)
        BasicCylinder(const BasicCylinder<U>& other) noexcept
        : BasicCylinder(ConvertComponent<T>(other.Circle.Position.X),
                        ConvertComponent<T>(other.Circle.Position.Y),
                        ConvertComponent<T>(other.Circle.Position.H),
                        ConvertComponent<T>(other.Circle.Radius), ConvertComponent<T>(other.Height)) {
        // As with the circle: the numbers alone would lose the empty state.
        this->empty_ = other.IsEmpty();
    }

    // The inner braces make a BasicCircle, which leads to the overload below.
    constexpr void Set(T x, T y, T h, T radius, T height) noexcept { Set({x, y, h, radius}, height); }
    constexpr void Set(const BasicCircle<T>& circle, T height) noexcept { Circle = circle, Height = height; }
    // tuple_cat keeps the references, so this also gives the real fields: X, Y, H, Radius, then
    // Height. ToString prints Height before Radius instead.
    constexpr auto Fields() const noexcept { return std::tuple_cat(Circle.Fields(), std::tie(Height)); }
    constexpr auto Fields() noexcept { return std::tuple_cat(Circle.Fields(), std::tie(Height)); }

    Text ToString() const {
        return this->IsEmpty()
                   ? Text(u"null")
                   : Concat(u"( X:", Circle.Position.X, u" Y:", Circle.Position.Y, u" H:", Circle.Position.H,
                            u" Height:", Height, u" Radius:", Circle.Radius, u" )");
    }
};

// Out here the type is complete, so its empty value can be a compile-time constant; `inline` lets
// each file that includes the header share one object.
template <class T>
inline constexpr BasicCircle<T> BasicCircle<T>::Null = BasicCircle<T>::EmptyValue();
template <class T>
inline constexpr BasicCylinder<T> BasicCylinder<T>::Null = BasicCylinder<T>::EmptyValue();

using Circle = BasicCircle<int>;
using CircleF = BasicCircle<float>;
using Cylinder = BasicCylinder<int>;
using CylinderF = BasicCylinder<float>;

}  // namespace tarvex
