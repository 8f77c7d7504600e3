/*
 * Packs single bits into bytes and takes them out again, lowest bit first on both sides. The
 * writer gathers bits in pending_ and hands each full byte to bytes_; asking it for its bytes pads
 * a begun one, which moves where later bits go.
 */
#include "base/io/BitStreams.h"

#include "base/port/Core.h"

#include <algorithm>

namespace tarvex {

Bytes ByteListOutputStream::ToByteArray(int index, int length) const {
    if (index < 0 || length < 0) throw port::ArgumentOutOfRangeException(Concat(index, u", ", length));
    const ByteView written = View();
    // With 3 bytes written, index 2 and length 4 give one written byte and three zeros.
    const ByteView part = written.subspan(std::min<std::size_t>(index, written.size()));
    Bytes bytes(part.begin(), part.begin() + std::min<std::ptrdiff_t>(length, std::ssize(part)));
    bytes.resize(length);
    return bytes;
}

void BitArrayOutputStream::Write(int bit) {
    pending_ |= (bit & 1) << count_;
    if (++count_ == 8) CompleteByte();
}

void BitArrayOutputStream::CompleteByte() {
    if (count_ > 0) bytes_.Write(pending_);
    pending_ = count_ = 0;
}

Bytes BitArrayOutputStream::ToByteArray() {
    CompleteByte();
    return bytes_.ToByteArray();
}

Bytes BitArrayOutputStream::ToByteArray(int index, int length) {
    CompleteByte();
    return bytes_.ToByteArray(index, length);
}

int BitArrayInputStream::Read() noexcept {
    if (Left() <= 0) return -1;
    const int bit = bytes_[static_cast<std::size_t>(next_ / 8)] >> (next_ % 8) & 1;
    ++next_;
    return bit;
}

std::int64_t BitArrayInputStream::Skip(std::int64_t count) noexcept {
    // An offset beyond the end makes Left() negative, and clamp needs an upper bound that isn't
    // below 0.
    const std::int64_t skipped = std::clamp<std::int64_t>(count, 0, std::max<std::int64_t>(Left(), 0));
    next_ += skipped;
    return skipped;
}

}  // namespace tarvex
