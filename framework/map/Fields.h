#pragma once

#include "base/port/OutputStream.h"
#include "base/types/Point.h"
#include "framework/map/Reading.h"

namespace tarvex::framework {

// A record lists its fields once, in a function that is given one of these two:
// `visit(node.Pos, node.Dir); visit.Between(node.Id, 0, 9);`

class FieldWriter {
  public:
    explicit FieldWriter(OutputStream& stream) noexcept : stream_(stream) {}

    void operator()(const auto&... fields) const { (Write(fields), ...); }
    template <class Stored = std::int32_t, class T>
    void Between(const T& field, T /*first*/, T /*last*/) const {
        Write(static_cast<Stored>(field));
    }

  private:
    template <class T>
    void Write(const T& field) const {
        Codec<T>::Write(stream_, field);
    }
    template <class T>
    void Write(const Vec3<T>& point) const {
        (*this)(point.X, point.Y, point.H);
    }

    OutputStream& stream_;
};

class FieldReader {
  public:
    explicit FieldReader(InputStream& stream) noexcept : stream_(stream) {}

    void operator()(auto&... fields) const { (Read(fields), ...); }
    /// A number or an enumerator; throws IllegalFileException for one outside the range.
    template <class Stored = std::int32_t, class T>
    void Between(T& field, T first, T last) const {
        field = static_cast<T>(
            Within(Codec<Stored>::Read(stream_), static_cast<int>(first), static_cast<int>(last)));
    }

  private:
    template <class T>
    void Read(T& field) const {
        field = Codec<T>::Read(stream_);
    }
    template <class T>
    void Read(Vec3<T>& point) const {
        point = {};
        (*this)(point.X, point.Y, point.H);
    }

    InputStream& stream_;
};

}  // namespace tarvex::framework
