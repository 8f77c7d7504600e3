#pragma once

#include "base/port/OutputStream.h"

namespace tarvex {

/// An output stream that also gives a part of its bytes.
class ByteListOutputStream : public OutputStream {
  public:
    using OutputStream::OutputStream;
    using OutputStream::ToByteArray;
    /// `length` bytes, with zeros for those that weren't written.
    Bytes ToByteArray(int index, int length) const;
};

/// Collects single bits; they fill each byte from its lowest bit up.
class BitArrayOutputStream {
  public:
    /// Appends the lowest bit.
    void Write(int bit);
    /// A byte that was begun is completed by zeros, and the next bit begins another.
    Bytes ToByteArray();
    Bytes ToByteArray(int index, int length);
    std::int64_t BitCount() const noexcept { return bytes_.Size() * 8 + count_; }
    /// The number of complete bytes.
    int Size() const noexcept { return static_cast<int>(bytes_.Size()); }
    /// Drops the complete bytes; the bits of the byte that was begun stay.
    void Reset() noexcept { bytes_.Reset(); }

  private:
    void CompleteByte();

    ByteListOutputStream bytes_;
    int pending_ = 0;
    int count_ = 0;
};

/// Reads them back.
class BitArrayInputStream {
  public:
    explicit BitArrayInputStream(Bytes bytes, int offset = 0)
        : bytes_(std::move(bytes)), next_(std::int64_t{offset} * 8) {}

    /// The next bit, or -1 at the end.
    int Read() noexcept;
    /// Returns how many bits were skipped.
    std::int64_t Skip(std::int64_t count) noexcept;

  private:
    std::int64_t Left() const noexcept { return static_cast<std::int64_t>(bytes_.size()) * 8 - next_; }

    Bytes bytes_;
    std::int64_t next_;
};

}  // namespace tarvex
