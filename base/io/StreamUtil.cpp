/*
 * Implements the parts of the record encoding that need no templates: texts, byte blocks, counts
 * and version stamps. A length or count of -1 marks something absent, as distinct from 0 for
 * something empty. Actions that must wait for the end of a load collect in one shared list, and a
 * load within a load has to enclose its work in a Push and a Pop.
 */
#include "base/io/StreamUtil.h"

#include "base/port/Config.h"
#include "base/port/strings/StringUtil.h"
#include "base/types/FixedFloat.h"
#include "base/types/Vector3D.h"

#include <algorithm>

namespace tarvex {

void Codec<Text>::Write(OutputStream& stream, const Text& text) {
    if (!text) {
        stream.WriteNumber<std::int32_t>(-1);
        return;
    }
    // This only registers the text for translation. The stream gets it unchanged, and Read looks
    // the translation up.
    if (Config::SAVEDATA_LOCALIZE) StreamUtil::WriteTranslate(text);
    // The stored length counts UTF-8 bytes, not characters: "é" is written as 00 00 00 02 C3 A9.
    const std::string bytes = text.ToUtf8();
    StreamUtil::WriteBytes(stream,
                           ByteView(reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()));
}

Text Codec<Text>::Read(InputStream& stream) {
    const std::int32_t length = stream.ReadNumber<std::int32_t>();
    if (length == -1) return nullptr;
    const ByteView bytes = stream.Take(length);
    const Text text = StringUtil::GetString(bytes);
    return Config::SAVEDATA_LOCALIZE ? StreamUtil::ReadTranslate(text) : text;
}

void Codec<FixedFloat>::Write(OutputStream& stream, const FixedFloat& value) {
    value.Serialize(stream);
}

FixedFloat Codec<FixedFloat>::Read(InputStream& stream) {
    FixedFloat value;
    value.Deserialize(stream);
    return value;
}

int ReadCount(InputStream& stream, int leastBytesEach) {
    const std::int32_t count = stream.ReadNumber<std::int32_t>();
    RequireCount(stream, count, leastBytesEach);
    return count;
}

void RequireCount(const InputStream& stream, int count, int leastBytesEach) {
    if (count < -1) throw port::OverflowException(Concat(u"negative count ", count));
    // The product needs 64 bits: 1000000000 elements of 4 bytes would overflow an int. A count of
    // -1 gives a negative product and passes, so callers must handle it as an absent list.
    if (std::int64_t{count} * leastBytesEach > stream.Available())
        throw EOFException(
            Concat(u"request[", std::int64_t{count} * leastBytesEach, u"] read[", stream.Available(), u"]"));
}

namespace StreamUtil {
namespace {

constexpr std::uint8_t kVersionCodeMark[] = {'V', 'E', 'R'};
constexpr std::uint32_t kNewestVersion = 1000;

std::vector<FinalDeserialize> finalDeserializers;
std::vector<std::vector<FinalDeserialize>> finalDeserializeStack;

}  // namespace

std::optional<Bytes> Read(InputStream& stream, int size) {
    if (size == -1) return std::nullopt;
    const ByteView bytes = stream.Take(size);
    return Bytes(bytes.begin(), bytes.end());
}

void Read(InputStream& stream, std::span<std::uint8_t> buffer) {
    std::ranges::copy(stream.Take(std::ssize(buffer)), buffer.begin());
}

void WriteBytes(OutputStream& stream, ByteView bytes) {
    WriteInt(stream, static_cast<std::int32_t>(bytes.size()));
    stream.Write(bytes);
}

void WriteBytes(OutputStream& stream, const std::optional<Bytes>& bytes) {
    if (bytes)
        WriteBytes(stream, ByteView(*bytes));
    else
        WriteInt(stream, -1);
}

std::optional<Bytes> ReadBytes(InputStream& stream) {
    return Read(stream, ReadInt(stream));
}

Vector3D ReadVector3D_iOS_OLD(InputStream& stream) {
    // Declarators are evaluated from left to right, which keeps the reads in the order x, y, z.
    const float x = ReadFloat_iOS_OLD(stream), y = ReadFloat_iOS_OLD(stream), z = ReadFloat_iOS_OLD(stream);
    return {x, y, z};
}

void WriteCount(OutputStream& stream, std::int64_t count, int lengthBytes) {
    const std::int64_t limit = lengthBytes == 1   ? std::numeric_limits<std::int8_t>::max()
                               : lengthBytes == 2 ? std::numeric_limits<std::int16_t>::max()
                               : lengthBytes == 8 ? std::numeric_limits<std::int64_t>::max()
                                                  : std::numeric_limits<std::int32_t>::max();
    // The largest value is refused too, so one byte holds counts up to 126 and two bytes up to
    // 32766. -1 passes in each width. The check precedes the first write, so a refused count
    // leaves the stream untouched.
    if (count >= limit)
        throw port::ArgumentException(
            Concat(u"StreamUtil.WriteArray : out of range ", count, u" >= ", limit));
    switch (lengthBytes) {
        case 1:
            return stream.Write(static_cast<int>(count));
        case 2:
            return stream.WriteNumber(static_cast<std::int16_t>(count));
        case 8:
            return stream.WriteNumber(count);
        default:
            return stream.WriteNumber(static_cast<std::int32_t>(count));
    }
}

void WriteDoubleIntArray(OutputStream& stream, const std::optional<std::vector<std::vector<int>>>& rows) {
    // True stands for absent here, the reverse of the presence byte in WriteObject.
    WriteBoolean(stream, !rows);
    if (rows) WriteArray(stream, *rows);
}

void AddFinalDeserialize(FinalDeserialize method) {
    finalDeserializers.push_back(std::move(method));
}

void ExecuteFinalDeserialize() {
    // An action may add others and so move the vector's elements, which would invalidate
    // iterators. The index stays valid, and the size is asked anew each round.
    for (std::size_t i = 0; i < finalDeserializers.size(); ++i) {
        const FinalDeserialize method = finalDeserializers[i];  // a copy: it may add others
        method();
    }
    finalDeserializers.clear();
}

void ClearFinalDeserialize() {
    finalDeserializers.clear();
}

void PushFinalDeserialize() {
    finalDeserializeStack.push_back(std::exchange(finalDeserializers, {}));
}

void PopFinalDeserialize() {
    if (finalDeserializeStack.empty()) return;
    // The inner actions must run before the outer list returns, since the assignment below
    // replaces them. Without a matching Push nothing runs at all.
    ExecuteFinalDeserialize();
    finalDeserializers = std::move(finalDeserializeStack.back());
    finalDeserializeStack.pop_back();
}

void WriteVersion(OutputStream& stream, int code) {
    stream.Write(ByteView(kVersionCodeMark));
    WriteInt(stream, code);
}

VersionObject ReadVersion(InputStream& stream) {
    int version = 0;
    // A stamp takes 7 bytes, 3 for the mark and 4 for the code. "VER" with 00 00 00 05 gives
    // version 5; with a code of 1001 the bytes count as data, and Reset returns to the first of
    // them.
    if (stream.Available() >= 7) {
        stream.Mark();
        const bool marked = std::ranges::equal(stream.Take(3), kVersionCodeMark);
        const std::uint32_t code = ReadUnsignedInt(stream);
        if (marked && code <= kNewestVersion)
            version = static_cast<int>(code);
        else
            stream.Reset();
    }
    // Version 0 is pushed as well, so the destructor's PopVersion always has its counterpart.
    return VersionObject(stream, version);
}

}  // namespace StreamUtil
}  // namespace tarvex
