#pragma once

#include "base/io/Codec.h"
#include "base/io/StreamUtil.h"
#include "base/port/EnumArray.h"
#include "base/types/Fields.h"

#include <atomic>
#include <functional>
#include <limits>

namespace tarvex {
struct Vector3D;
}

/// The encoding of every saved record: its fields one after the other, big-endian, without tags or padding.
/// Only templates, whose type is the caller's, ask the stream itself for numbers.
namespace tarvex::StreamUtil {

inline void WriteByte(OutputStream& stream, int value) {
    stream.Write(value);
}
inline void WriteBoolean(OutputStream& stream, bool value) {
    Codec<bool>::Write(stream, value);
}
inline void WriteShort(OutputStream& stream, int value) {
    stream.WriteNumber(static_cast<std::int16_t>(value));
}
inline void WriteInt(OutputStream& stream, std::int32_t value) {
    stream.WriteNumber(value);
}
inline void WriteLong(OutputStream& stream, std::int64_t value) {
    stream.WriteNumber(value);
}
inline void WriteFloat(OutputStream& stream, float value) {
    stream.WriteNumber(value);
}
inline void WriteDouble(OutputStream& stream, double value) {
    stream.WriteNumber(value);
}

inline std::int8_t ReadByte(InputStream& stream) {
    return stream.ReadNumber<std::int8_t>();
}
inline std::uint8_t ReadUnsignedByte(InputStream& stream) {
    return stream.ReadNumber<std::uint8_t>();
}
inline bool ReadBoolean(InputStream& stream) {
    return Codec<bool>::Read(stream);
}
inline std::int16_t ReadShort(InputStream& stream) {
    return stream.ReadNumber<std::int16_t>();
}
inline std::uint16_t ReadUnsignedShort(InputStream& stream) {
    return stream.ReadNumber<std::uint16_t>();
}
inline std::int32_t ReadInt(InputStream& stream) {
    return stream.ReadNumber<std::int32_t>();
}
inline std::uint32_t ReadUnsignedInt(InputStream& stream) {
    return stream.ReadNumber<std::uint32_t>();
}
inline std::int64_t ReadLong(InputStream& stream) {
    return stream.ReadNumber<std::int64_t>();
}
inline std::uint64_t ReadUnsignedLong(InputStream& stream) {
    return stream.ReadNumber<std::uint64_t>();
}
inline float ReadFloat(InputStream& stream) {
    return stream.ReadNumber<float>();
}
inline double ReadDouble(InputStream& stream) {
    return stream.ReadNumber<double>();
}

inline std::int16_t ReadShortLE(InputStream& stream) {
    return stream.ReadNumberLE<std::int16_t>();
}
inline std::int32_t ReadIntLE(InputStream& stream) {
    return stream.ReadNumberLE<std::int32_t>();
}
inline std::int64_t ReadLongLE(InputStream& stream) {
    return stream.ReadNumberLE<std::int64_t>();
}
/// An older form: the number times 10000 as an integer.
inline float ReadFloat_iOS_OLD(InputStream& stream) {
    return static_cast<float>(ReadInt(stream)) / 10000;
}

/// Exactly `size` bytes; none for the size -1.
std::optional<Bytes> Read(InputStream& stream, int size);
/// As many as the buffer holds.
void Read(InputStream& stream, std::span<std::uint8_t> buffer);
/// Everything up to the end.
inline Bytes Read(InputStream& stream) {
    const ByteView rest = stream.TakeRest();
    return Bytes(rest.begin(), rest.end());
}
inline void Write(OutputStream& stream, ByteView bytes) {
    stream.Write(bytes);
}

/// Bytes after their count in 32 bits, -1 for none.
void WriteBytes(OutputStream& stream, ByteView bytes);
void WriteBytes(OutputStream& stream, const std::optional<Bytes>& bytes);
inline void WriteBytes(OutputStream& stream, const Bytes& bytes) {
    WriteBytes(stream, ByteView(bytes));
}
std::optional<Bytes> ReadBytes(InputStream& stream);

/// With `size` as ReadBytes and WriteBytes, without it the bare bytes.
std::optional<Bytes> Read(InputStream& stream, std::same_as<bool> auto size) {
    return size ? ReadBytes(stream) : Read(stream);
}
void Write(OutputStream& stream, ByteView bytes, std::same_as<bool> auto size) {
    if (size) return WriteBytes(stream, bytes);
    Write(stream, bytes);
}
void Write(OutputStream& stream, const std::same_as<std::optional<Bytes>> auto& bytes,
           std::same_as<bool> auto size) {
    if (size) return WriteBytes(stream, bytes);
    if (!bytes) port::ThrowNullReference();
    Write(stream, *bytes);
}

inline void WriteString(OutputStream& stream, const Text& text) {
    Codec<Text>::Write(stream, text);
}
inline Text ReadString(InputStream& stream) {
    return Codec<Text>::Read(stream);
}

/// The value's name, or its number if it has none.
template <EnumArray::Enumeration E>
void WriteEnum(OutputStream& stream, E data) {
    const auto value = static_cast<std::int64_t>(data);
    const bool isNamed = value >= 0 && value < EnumArray::GetLength<E>();
    const auto name = isNamed ? EnumArray::kNames<E>[static_cast<std::size_t>(value)] : std::string_view();
    WriteString(stream, name.empty() ? ToText(value) : Text::FromUtf8(name));
}

/// Points, rectangles and the other value types as their bare fields; whether a value was empty isn't stored.
/// The type decides the form, so it is always named: `WriteValue<PointF>(stream, position)`.
template <Serializable T>
void WriteValue(OutputStream& stream, const std::type_identity_t<T>& value) {
    if constexpr (requires { T::Null; })
        WriteFields(stream, value.Fields());
    else
        value.Serialize(stream);
}
template <Serializable T>
T ReadValue(InputStream& stream) {
    T value;
    value.Deserialize(stream);
    return value;
}
/// See ReadFloat_iOS_OLD.
Vector3D ReadVector3D_iOS_OLD(InputStream& stream);

/// Any storable type in the form that its type decides.
template <Storable T>
void WriteObject(OutputStream& stream, const T& value) {
    Codec<T>::Write(stream, value);
}
/// `ReadObject<int>`, `ReadObject<Point>`, `ReadObject<Ref<Task>>`
template <Storable T>
T ReadObject(InputStream& stream) {
    return Codec<T>::Read(stream);
}
/// An object that the caller holds: a presence byte before the object's own form.
inline void WriteObject(OutputStream& stream, const ISerializable* object) {
    stream.Write(object ? 1 : 0);
    if (object) object->Serialize(stream);
}
/// False when null was stored. At the end of the data the object stays as it is.
inline bool ReadObject(InputStream& stream, ISerializable& object) {
    if (stream.Available() <= 0) return true;
    if (!ReadBoolean(stream)) return false;
    object.Deserialize(stream);
    return true;
}

/// The stored form of a type that is known only at run time.
struct StoredForm {
    void (*write)(OutputStream& stream, const void* value);  // null for a type that can't be stored
    void (*read)(InputStream& stream, void* value);
};
template <class T>
constexpr StoredForm FormOf() {
    if constexpr (Storable<T>)
        return {[](OutputStream& stream, const void* value) {
                    Codec<T>::Write(stream, *static_cast<const T*>(value));
                },
                [](InputStream& stream, void* value) { *static_cast<T*>(value) = Codec<T>::Read(stream); }};
    else
        return {};
}

/// The elements after their count in 32 bits. Absent lists (-1) are told apart by
/// `std::optional<std::vector<T>>`.
template <class T>
void WriteArray(OutputStream& stream, const std::vector<T>& list) {
    ArrayCodec<std::vector<T>>::Write(stream, list);
}
template <class T>
void WriteArray(OutputStream& stream, const std::optional<std::vector<T>>& list) {
    ArrayCodec<std::optional<std::vector<T>>>::Write(stream, list);
}
/// With the count in 1, 2, 4 or 8 bytes. Throws ArgumentException, with nothing written, when it doesn't fit.
template <class T>
void WriteArray(OutputStream& stream, const std::vector<T>& list, int lengthBytes);
void WriteCount(OutputStream& stream, std::int64_t count, int lengthBytes);
template <class T>
void WriteArray(OutputStream& stream, const std::optional<std::vector<T>>& list, int lengthBytes) {
    if (list) return WriteArray(stream, *list, lengthBytes);
    WriteCount(stream, -1, lengthBytes);
}
/// A form that nothing reads back: its first byte is 1 for none and 0 before the rows.
void WriteDoubleIntArray(OutputStream& stream, const std::optional<std::vector<std::vector<int>>>& rows);

/// `ReadArray<int>` gives the ints; an absent list, and the end of the data, give none.
template <class T>
std::optional<std::vector<T>> ReadOptionalArray(InputStream& stream) {
    if (stream.Available() <= 0) return std::nullopt;
    return ArrayCodec<std::optional<std::vector<T>>>::Read(stream);
}
template <class T>
std::vector<T> ReadArray(InputStream& stream) {
    return ReadOptionalArray<T>(stream).value_or(std::vector<T>());
}
/// Into a list of fixed length: elements beyond it are dropped, and elements that aren't stored stay as they
/// are. False when the list was stored as absent.
template <class T>
bool ReadArray(InputStream& stream, std::span<T> target) {
    if (stream.Available() <= 0) return true;
    auto list = ArrayCodec<std::optional<std::vector<T>>>::Read(stream);
    if (!list) return false;
    const std::size_t count = std::min(list->size(), target.size());
    std::move(list->begin(), list->begin() + static_cast<std::ptrdiff_t>(count), target.begin());
    return true;
}

template <class T>
void WriteArray(OutputStream& stream, const std::vector<T>& list, int lengthBytes) {
    WriteCount(stream, static_cast<std::int64_t>(list.size()), lengthBytes);
    for (const auto& element : list) {
        if constexpr (requires { WriteArray(stream, element, lengthBytes); })
            WriteArray(stream, element, lengthBytes);
        else
            ElementCodec<T>::Write(stream, element);
    }
}

/// Actions that wait until a whole load has been read, such as resolving references between objects.
using FinalDeserialize = std::function<void()>;
void AddFinalDeserialize(FinalDeserialize method);
/// Runs the actions in the order they were added, those added meanwhile included, and empties the list.
void ExecuteFinalDeserialize();
void ClearFinalDeserialize();
/// Sets the list aside for a load within a load; Pop runs the inner list and brings the outer one back.
void PushFinalDeserialize();
void PopFinalDeserialize();

/// The version of the record being read holds until this ends.
class [[nodiscard]] VersionObject {
  public:
    VersionObject(InputStream& stream, int version) : stream_(stream) { stream_.PushVersion(version); }
    VersionObject(const VersionObject&) = delete;
    VersionObject& operator=(const VersionObject&) = delete;
    ~VersionObject() { stream_.PopVersion(); }

  private:
    InputStream& stream_;
};

/// A record may begin with "VER" and its version, from 0 to 1000.
void WriteVersion(OutputStream& stream, int code);
/// `const auto version = StreamUtil::ReadVersion(stream);`, then ask `stream.Version()`. 0 for data without a
/// stamp.
VersionObject ReadVersion(InputStream& stream);

/// The translation of a saved text, or the text itself; reading asks for it while Config::SAVEDATA_LOCALIZE
/// is on.
Text ReadTranslate(const Text& text);
/// In the editor, adds a text that the table doesn't know yet to the translators' file.
void WriteTranslate(const Text& text);
inline std::atomic<bool> TranslateEnable = true;

}  // namespace tarvex::StreamUtil
