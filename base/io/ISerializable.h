#pragma once

#include "base/port/Core.h"

namespace port {
class InputStream;
class OutputStream;
}  // namespace port

namespace tarvex {

/// A class that writes its own fields and reads them back in the same order. Value types have the same two
/// members without this base.
class ISerializable {
  public:
    virtual ~ISerializable() = default;
    virtual void Serialize(port::OutputStream& stream) const = 0;
    virtual void Deserialize(port::InputStream& stream) = 0;
};

template <class T>
concept Serializable = requires(T& object, const T& constant, port::OutputStream& out,
                                port::InputStream& in) {
    constant.Serialize(out);
    object.Deserialize(in);
};

}  // namespace tarvex
