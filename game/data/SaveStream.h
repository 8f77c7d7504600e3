#pragma once

#include "base/io/StreamUtil.h"
#include "game/Prelude.h"

#include <array>
#include <span>
#include <tuple>
#include <vector>

namespace game {

/// The arrays of a saved game: a count, then the elements. Readers take every stored value, so that an array
/// of another length than expected never puts the stream out of step; what it lacks is zero.
struct SaveStream {
    static void WriteIntArray(OutputStream& stream, std::span<const int> array);
    static std::vector<int> ReadIntArray(InputStream& stream, int length);
    static void WriteIntArray2D(OutputStream& stream, const std::vector<std::vector<int>>& array);
    static std::vector<std::vector<int>> ReadIntArray2D(InputStream& stream, int length1, int length2);
    static void WriteBooleanArray(OutputStream& stream, const std::vector<bool>& array);
    static std::vector<bool> ReadBooleanArray(InputStream& stream, int length);

    /// Throws for a negative count, and for more elements than the bytes that are left can hold.
    static int ReadLength(InputStream& stream, int leastBytesEach = 1);

    /// A value in the form of its type; arrays and vectors, also nested ones, as above.
    template <class T>
    static void Write(OutputStream& stream, const T& value) {
        if constexpr (kIsList<T>) {
            StreamUtil::WriteInt(stream, static_cast<int>(std::size(value)));
            for (const auto& element : value)
                Write(stream, element);
        } else {
            tarvex::Codec<T>::Write(stream, value);
        }
    }
    /// A vector takes the stored length, an array keeps its own, and so does a PerRow, whose further rows
    /// keep their first value.
    template <class T>
    static void Read(InputStream& stream, T& value) {
        if constexpr (!kIsList<T>) {
            value = tarvex::Codec<T>::Read(stream);
        } else if constexpr (requires { T::kKeepsLength; }) {
            const int count = ReadLength(stream);
            for (int row = 0; row < count; row++) {
                typename T::value_type element{};
                Read(stream, element);
                if (row < std::ssize(value)) value[row] = std::move(element);
            }
        } else if constexpr (requires { value.clear(); }) {
            value.clear();
            for (int count = ReadLength(stream); count > 0; count--) {
                typename T::value_type element{};
                Read(stream, element);
                value.push_back(std::move(element));
            }
        } else {
            int count = ReadLength(stream);
            for (auto& element : value) {
                if (count-- > 0)
                    Read(stream, element);
                else
                    Clear(element);
            }
            for (std::remove_reference_t<decltype(value[0])> dropped{}; count > 0; count--)
                Read(stream, dropped);
        }
    }

  private:
    template <class T>
    static constexpr bool kIsList = requires(const T& list) {
        std::size(list);
    };

    template <class T>
    static void Clear(T& value) {
        if constexpr (std::is_array_v<T>) {
            for (auto& element : value)
                Clear(element);
        } else {
            value = T{};
        }
    }
};

template <class... Values>
void WriteValues(OutputStream& stream, const Values&... values) {
    (SaveStream::Write(stream, values), ...);
}
template <class... Values>
void ReadValues(InputStream& stream, Values&... values) {
    (SaveStream::Read(stream, values), ...);
}

/// The elements of an array of fixed length, without a count.
template <class T, std::size_t N>
void WriteEach(OutputStream& stream, const std::array<T, N>& values) {
    for (const T& value : values)
        SaveStream::Write(stream, value);
}
template <class T, std::size_t N>
void ReadEach(InputStream& stream, std::array<T, N>& values) {
    for (T& value : values)
        SaveStream::Read(stream, value);
}

/// For one list of fields that serves both ways: `static auto Saved(auto& s) { return std::tie(s.a, s.b); }`
template <class... Values>
void WriteValues(OutputStream& stream, std::tuple<Values&...>&& values) {
    std::apply([&](const auto&... each) { WriteValues(stream, each...); }, values);
}
/// From a stream of their own: fields that were added since it was written are at its end, and stay as they
/// are.
template <class... Values>
void ReadValues(InputStream& stream, std::tuple<Values&...>&& values) {
    const auto read = [&](auto& value) {
        if (stream.Available() > 0) SaveStream::Read(stream, value);
    };
    std::apply([&](auto&... each) { (read(each), ...); }, values);
}

}  // namespace game
