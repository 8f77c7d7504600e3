#pragma once

#include "base/port/Bytes.h"
#include "base/port/Text.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <type_traits>

namespace port {

/// Collects bytes in memory; numbers are written big-endian.
class OutputStream {
  public:
    OutputStream() = default;
    explicit OutputStream(int capacity) {
        bytes_.reserve(capacity > 0 ? static_cast<std::size_t>(capacity) : 0);
    }

    /// Writes the low 8 bits.
    void Write(int byte) { bytes_.push_back(static_cast<std::uint8_t>(byte)); }
    void Write(ByteView bytes) { bytes_.insert(bytes_.end(), bytes.begin(), bytes.end()); }

    /// A save is millions of small numbers: byte by byte they go in several times as fast as by `insert`.
    template <class T>
    requires std::is_arithmetic_v<T>
    void WriteNumber(T value) {
        std::uint8_t bytes[sizeof(T)];
        std::memcpy(bytes, &value, sizeof(T));
        if constexpr (std::endian::native == std::endian::little) std::reverse(bytes, bytes + sizeof(T));
        for (const std::uint8_t byte : bytes)
            bytes_.push_back(byte);
    }

    std::int64_t Size() const noexcept { return static_cast<std::int64_t>(bytes_.size()); }
    /// All the bytes written so far, valid until the next write.
    ByteView View() const noexcept { return bytes_; }
    Bytes ToByteArray() const& { return bytes_; }
    Bytes ToByteArray() && { return std::move(bytes_); }
    /// The bytes decoded as UTF-8.
    Text ToString() const;
    /// Drops everything written.
    void Reset() noexcept { bytes_.clear(); }
    /// Nothing waits to be written, and the bytes stay readable after closing.
    void Flush() noexcept {}
    void Close() noexcept {}

  private:
    Bytes bytes_;
};

class ByteArrayOutputStream : public OutputStream {
  public:
    using OutputStream::OutputStream;
};

}  // namespace port

namespace tarvex {
using port::ByteArrayOutputStream;
using port::OutputStream;
}  // namespace tarvex
