#pragma once

#include "base/port/Core.h"
#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"

namespace tarvex {

/// A named number: the kind of a task, the type of a form, the item of a menu. Declared as a constant,
/// `inline constexpr Id ID_WAIT{10002, u"ID_WAIT", u"tarvex.framework.WorldTaskController"}`, and compared
/// by its value.
class Id {
  public:
    int Value = -1;
    Text Type = u"";         // the full name of the class that declares it
    Text Name = u"Unknown";  // of the constant

    static const Id Empty;

    constexpr Id() noexcept = default;
    constexpr explicit Id(int value, Text name = u"Unknown", Text type = u"") noexcept
        : Value(value), Type(std::move(type)), Name(std::move(name)) {}

    constexpr operator int() const noexcept { return Value; }

    /// The class's name, "." and the value; empty for the value -1.
    Text Key() const;
    /// "Class.NAME(value)"
    Text ToString() const;

    void Serialize(OutputStream& stream) const;
    void Deserialize(InputStream& stream);
};

inline constexpr Id Id::Empty{};

}  // namespace tarvex
