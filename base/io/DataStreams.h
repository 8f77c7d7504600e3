#pragma once

#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"

namespace port {

/// Big-endian numbers and short texts out of another stream.
/// Nothing in this game uses it.
class DataInputStream {
  public:
    explicit DataInputStream(InputStream& stream) noexcept : stream_(stream) {}

    /// True for every byte but 0.
    bool ReadBoolean() { return stream_.ReadNumber<std::uint8_t>() != 0; }
    std::int8_t ReadByte() { return stream_.ReadNumber<std::int8_t>(); }
    std::uint8_t ReadUnsignedByte() { return stream_.ReadNumber<std::uint8_t>(); }
    char16_t ReadChar() { return stream_.ReadNumber<char16_t>(); }
    std::int16_t ReadShort() { return stream_.ReadNumber<std::int16_t>(); }
    std::uint16_t ReadUnsignedShort() { return stream_.ReadNumber<std::uint16_t>(); }
    std::int32_t ReadInt() { return stream_.ReadNumber<std::int32_t>(); }
    std::int32_t ReadIntLE() { return stream_.ReadNumberLE<std::int32_t>(); }
    std::int64_t ReadLong() { return stream_.ReadNumber<std::int64_t>(); }
    float ReadFloat() { return stream_.ReadNumber<float>(); }
    double ReadDouble() { return stream_.ReadNumber<double>(); }
    /// A text after its byte count in 16 bits.
    Text ReadUTF();
    void ReadFully(std::span<std::uint8_t> buffer);

    int Available() const noexcept { return stream_.Available(); }
    int Read() noexcept { return stream_.Read(); }
    int Read(std::span<std::uint8_t> buffer) noexcept { return stream_.Read(buffer); }
    int SkipBytes(int count) noexcept { return static_cast<int>(stream_.Skip(count)); }
    void Mark() noexcept { stream_.Mark(); }
    void Reset() noexcept { stream_.Reset(); }
    void Close() noexcept { stream_.Close(); }

  private:
    InputStream& stream_;
};

/// Nothing in this game uses it.
class DataOutputStream {
  public:
    explicit DataOutputStream(OutputStream& stream) noexcept : stream_(stream) {}

    void Write(ByteView bytes) { stream_.Write(bytes); }
    void WriteBoolean(bool value) { stream_.Write(value ? 1 : 0); }
    void WriteByte(int value) { stream_.Write(value); }
    void WriteChar(int value) { WriteShort(value); }
    void WriteShort(int value) { stream_.WriteNumber(static_cast<std::int16_t>(value)); }
    void WriteUnsignedShort(int value) { WriteShort(value); }
    void WriteInt(std::int32_t value) { stream_.WriteNumber(value); }
    void WriteLong(std::int64_t value) { stream_.WriteNumber(value); }
    void WriteFloat(float value) { stream_.WriteNumber(value); }
    void WriteDouble(double value) { stream_.WriteNumber(value); }
    /// Throws ArgumentException, before anything is written, for a null text and for one of more than 65535
    /// bytes.
    void WriteUTF(const Text& text);
    void Flush() noexcept { stream_.Flush(); }
    void Close() noexcept { stream_.Close(); }

  private:
    OutputStream& stream_;
};

}  // namespace port

namespace tarvex {
using port::DataInputStream;
using port::DataOutputStream;
}  // namespace tarvex
