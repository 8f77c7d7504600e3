#pragma once

#include "base/io/ISerializable.h"
#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"

#include <optional>

namespace tarvex {

class FixedFloat;

/// The stored form of a type, the same for a field of a record and for an element of an array. A type without
/// one can't be stored.
///   kLeast                the fewest bytes that a value takes
///   Write(stream, value)
///   Read(stream)          the value that was written
template <class T>
struct Codec;

template <class T>
concept Storable = requires(InputStream& stream) {
    Codec<T>::Read(stream);
};

/// Numbers in their own width, big-endian. Characters have no stored form.
template <class T>
requires(std::is_arithmetic_v<T> && !std::same_as<T, char16_t>) struct Codec<T> {
    static constexpr int kLeast = sizeof(T);
    static void Write(OutputStream& stream, T value) { stream.WriteNumber(value); }
    static T Read(InputStream& stream) { return stream.ReadNumber<T>(); }
};

/// True for the byte 1 only.
template <>
struct Codec<bool> {
    static constexpr int kLeast = 1;
    static void Write(OutputStream& stream, bool value) { stream.Write(value ? 1 : 0); }
    static bool Read(InputStream& stream) { return stream.ReadNumber<std::uint8_t>() == 1; }
};

template <class T>
requires std::is_enum_v<T>
struct Codec<T> {
    static constexpr int kLeast = 4;
    static void Write(OutputStream& stream, T value) { stream.WriteNumber(static_cast<std::int32_t>(value)); }
    static T Read(InputStream& stream) { return static_cast<T>(stream.ReadNumber<std::int32_t>()); }
};

/// The byte count in 32 bits, -1 for null, and the text in UTF-8.
template <>
struct Codec<Text> {
    static constexpr int kLeast = 4;
    static void Write(OutputStream& stream, const Text& value);
    static Text Read(InputStream& stream);
};

/// Its count of hundredths in 64 bits.
template <>
struct Codec<FixedFloat> {
    static constexpr int kLeast = 8;
    static void Write(OutputStream& stream, const FixedFloat& value);
    static FixedFloat Read(InputStream& stream);
};

/// Masked integers (they name their plain type `Plain`) as the plain number.
template <class T>
requires std::integral<typename T::Plain> && Storable<typename T::Plain>
struct Codec<T> {
    using Plain = typename T::Plain;
    static constexpr int kLeast = sizeof(Plain);
    static void Write(OutputStream& stream, const T& value) {
        Codec<Plain>::Write(stream, static_cast<Plain>(value));
    }
    static T Read(InputStream& stream) { return T(Codec<Plain>::Read(stream)); }
};

/// Masked texts (their `Plain` is Text) as the plain text.
template <class T>
requires std::same_as<typename T::Plain, Text>
struct Codec<T> {
    static constexpr int kLeast = 4;
    static void Write(OutputStream& stream, const T& value) {
        Codec<Text>::Write(stream, static_cast<Text>(value));
    }
    static T Read(InputStream& stream) { return T(Codec<Text>::Read(stream)); }
};

/// Value types that save themselves: a presence byte, 0 for an empty value, and their own form.
template <Serializable T>
requires(!std::is_polymorphic_v<T> && !requires { typename T::Plain; }) struct Codec<T> {
    static constexpr int kLeast = 1;
    static void Write(OutputStream& stream, const T& value) {
        bool present = true;
        if constexpr (requires { T::Null; }) present = !value.IsEmpty();
        stream.Write(present ? 1 : 0);
        if (present) value.Serialize(stream);
    }
    static T Read(InputStream& stream) {
        if constexpr (requires { T::Null; }) {
            if (!Codec<bool>::Read(stream)) return T::Null;
        } else if (!Codec<bool>::Read(stream)) {
            return {};
        }
        T value{};
        value.Deserialize(stream);
        return value;
    }
};

/// Objects that save themselves: a presence byte, 0 for null, and their own form.
template <Serializable T>
struct Codec<Ref<T>> {
    static constexpr int kLeast = 1;
    static void Write(OutputStream& stream, const Ref<T>& object) {
        stream.Write(object ? 1 : 0);
        if (object) object->Serialize(stream);
    }
    static Ref<T> Read(InputStream& stream) {
        if (!Codec<bool>::Read(stream)) return nullptr;
        Ref<T> object = Make<T>();
        object->Deserialize(stream);
        return object;
    }
};

/// The element count, -1 for an absent list, and the elements. Inner lists have the same form.
template <class List>
struct ArrayCodec;

/// What stands in a list: its own form, or for a list in a list the list's form.
template <class T>
struct ElementCodec : Codec<T> {};
template <class T>
struct ElementCodec<std::vector<T>> : ArrayCodec<std::vector<T>> {};
template <class T>
struct ElementCodec<std::optional<std::vector<T>>> : ArrayCodec<std::optional<std::vector<T>>> {};

/// The count of a list, -1 for none, checked against the bytes that are left.
int ReadCount(InputStream& stream, int leastBytesEach);
/// The same for a count that was read before.
void RequireCount(const InputStream& stream, int count, int leastBytesEach);

template <class T>
struct ArrayCodec<std::optional<std::vector<T>>> {
    static constexpr int kLeast = 4;
    static void Write(OutputStream& stream, const std::optional<std::vector<T>>& list) {
        if (list)
            ArrayCodec<std::vector<T>>::Write(stream, *list);
        else
            stream.WriteNumber<std::int32_t>(-1);
    }
    static std::optional<std::vector<T>> Read(InputStream& stream) {
        const int count = ReadCount(stream, ElementCodec<T>::kLeast);
        if (count < 0) return std::nullopt;
        std::vector<T> list;
        list.reserve(static_cast<std::size_t>(count));
        for (int i = 0; i < count; ++i)
            list.push_back(ElementCodec<T>::Read(stream));
        return list;
    }
};

template <class T>
struct ArrayCodec<std::vector<T>> {
    static constexpr int kLeast = 4;
    static void Write(OutputStream& stream, const std::vector<T>& list) {
        stream.WriteNumber(static_cast<std::int32_t>(list.size()));
        for (const auto& element : list)
            ElementCodec<T>::Write(stream, element);
    }
    static std::vector<T> Read(InputStream& stream) {
        return ArrayCodec<std::optional<std::vector<T>>>::Read(stream).value_or(std::vector<T>());
    }
};

/// A list as a field of a record: a presence byte before the list's form.
template <class T>
struct Codec<std::optional<std::vector<T>>> {
    static constexpr int kLeast = 1;
    static void Write(OutputStream& stream, const std::optional<std::vector<T>>& list) {
        stream.Write(list ? 1 : 0);
        if (list) ArrayCodec<std::vector<T>>::Write(stream, *list);
    }
    static std::optional<std::vector<T>> Read(InputStream& stream) {
        if (!Codec<bool>::Read(stream)) return std::nullopt;
        return ArrayCodec<std::optional<std::vector<T>>>::Read(stream);
    }
};

template <class T>
struct Codec<std::vector<T>> {
    static constexpr int kLeast = 1;
    static void Write(OutputStream& stream, const std::vector<T>& list) {
        stream.Write(1);
        ArrayCodec<std::vector<T>>::Write(stream, list);
    }
    static std::vector<T> Read(InputStream& stream) {
        return Codec<std::optional<std::vector<T>>>::Read(stream).value_or(std::vector<T>());
    }
};

}  // namespace tarvex
