#pragma once

#include "base/port/OutputStream.h"
#include "base/types/Point.h"
#include "framework/map/Reading.h"

namespace tarvex::framework {

// A record lists its fields once, in a function that is given one of these two:
// `visit(node.Pos, node.Dir); visit.Between(node.Id, 0, 9);`

class MapWriter {
  public:
    static constexpr bool kReads = false;

    explicit MapWriter(OutputStream& stream) noexcept : stream_(stream) {}

    void operator()(const auto&... fields) const { (Write(fields), ...); }
    template <class Stored = std::int32_t, class T>
    void Between(const T& field, T /*first*/, T /*last*/) const {
        Write(static_cast<Stored>(field));
    }
    void Count(int count, int /*most*/, int /*leastBytes*/) const { Write(count); }
    void Record(const auto& record, const auto&... /*facts*/) const { record.Serialize(stream_); }
    void Records(const auto& list, const auto& /*owner*/, const auto& /*make*/) const {
        Write(static_cast<int>(list.size()));
        for (const auto& record : list)
            Record(*record);
    }
    void Indexes(const auto& list, const auto& map) const {
        Write(static_cast<int>(list.size()));
        for (const auto& building : list)
            Write(map.IndexOf(building.Get()));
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

class MapReader {
  public:
    static constexpr bool kReads = true;

    explicit MapReader(InputStream& stream) noexcept : stream_(stream) {}

    void operator()(auto&... fields) const { (Read(fields), ...); }
    /// A number or an enumerator; throws IllegalFileException for one outside the range.
    template <class Stored = std::int32_t, class T>
    void Between(T& field, T first, T last) const {
        field = static_cast<T>(
            Within(Codec<Stored>::Read(stream_), static_cast<int>(first), static_cast<int>(last)));
    }
    /// Of things that follow and take so many bytes each: one at least.
    void Count(int& count, int most, int leastBytes) const {
        Read(count);
        Within(count, 1, std::min(most, stream_.Available() / leastBytes));
    }
    /// One with a list of its own; `facts` are what it needs to know for reading.
    void Record(auto& record, const auto&... facts) const { record.Deserialize(stream_, facts...); }
    /// Appended to the list; `make(owner)` gives a blank one.
    void Records(auto& list, auto& owner, const auto& make) const {
        for (int count = ReadLength(stream_); count > 0; --count) {
            const auto record = make(owner);
            Record(*record);
            list.push_back(record);
        }
    }
    /// Buildings of a map. Those that were no longer on it are left out.
    void Indexes(auto& list, const auto& map) const {
        for (int count = ReadLength(stream_); count > 0; --count) {
            if (auto* building = map.GetBuildingAt(Codec<int>::Read(stream_))) list.push_back(Self(building));
        }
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
