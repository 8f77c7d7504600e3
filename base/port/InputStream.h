#pragma once

#include "base/port/Bytes.h"
#include "base/port/Exception.h"

#include <bit>
#include <cstring>
#include <type_traits>

namespace port {

PORT_EXCEPTION(EOFException, EndOfStreamException);

/// Reads bytes in memory, which it either owns or borrows. Numbers are big-endian unless a name ends in LE.
/// Nothing is taken, nor allocated, unless the bytes are there: running out throws EOFException.
class InputStream {
  public:
    explicit InputStream(ByteView data) noexcept : data_(data) {}
    explicit InputStream(Bytes&& data) noexcept : owned_(std::move(data)), data_(owned_) {}
    InputStream(InputStream&&) noexcept = default;
    InputStream& operator=(InputStream&&) noexcept = default;

    int Available() const noexcept { return static_cast<int>(data_.size() - position_); }
    void Close() noexcept { *this = InputStream(ByteView()); }

    /// The next byte, or -1 at the end.
    int Read() noexcept { return position_ < data_.size() ? data_[position_++] : -1; }
    /// Fills as much of the buffer as there are bytes and returns their count, or -1 when there are none.
    int Read(std::span<std::uint8_t> buffer) noexcept;
    /// Exactly the next `size` bytes, valid as long as the stream's data.
    ByteView Take(std::int64_t size);
    /// All the bytes that are left.
    ByteView TakeRest() noexcept { return Take(Available()); }
    /// Returns how many bytes were skipped.
    std::int64_t Skip(std::int64_t count) noexcept;

    template <class T>
    requires std::is_arithmetic_v<T> T ReadNumber() {
        return Decode<T, std::endian::big>(Take(sizeof(T)).data());
    }
    template <class T>
    requires std::is_arithmetic_v<T> T ReadNumberLE() {
        return Decode<T, std::endian::little>(Take(sizeof(T)).data());
    }

    void Mark() noexcept { mark_ = position_; }
    void Reset() noexcept { position_ = mark_; }
    static constexpr bool MarkSupported() noexcept { return true; }
    static constexpr bool CanSeek() noexcept { return true; }
    std::int64_t Position() const noexcept { return static_cast<std::int64_t>(position_); }
    /// Throws ArgumentOutOfRangeException outside the data.
    void SetPosition(std::int64_t position);

    /// The version of the data being read: that of the innermost stamp, 0 outside every stamp. One that is
    /// set holds until a stamp begins or ends.
    int Version() const noexcept { return version_; }
    void SetVersion(int version) noexcept { version_ = version; }
    void PushVersion(int version) {
        versions_.push_back(version);
        version_ = version;
    }
    void PopVersion() noexcept {
        if (versions_.empty()) return;
        versions_.pop_back();
        version_ = versions_.empty() ? 0 : versions_.back();
    }

  private:
    template <class T, std::endian Order>
    static T Decode(const std::uint8_t* bytes) noexcept {
        std::uint8_t ordered[sizeof(T)];
        for (std::size_t i = 0; i < sizeof(T); ++i)
            ordered[Order == std::endian::native ? i : sizeof(T) - 1 - i] = bytes[i];
        T value;
        std::memcpy(&value, ordered, sizeof(T));
        return value;
    }

    Bytes owned_;
    ByteView data_;
    std::size_t position_ = 0;
    std::size_t mark_ = 0;
    int version_ = 0;
    std::vector<int> versions_;
};

class ByteArrayInputStream : public InputStream {
  public:
    using InputStream::InputStream;
};

}  // namespace port

namespace tarvex {
using port::ByteArrayInputStream;
using port::EOFException;
using port::InputStream;
}  // namespace tarvex
