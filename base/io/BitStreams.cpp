#include "base/io/BitStreams.h"

#include <algorithm>

namespace tarvex {

void BitArrayOutputStream::Write(int bit) {
    pending_ |= (bit & 1) << count_;
    if (++count_ == 8) {
        bytes_.Write(pending_);
        pending_ = count_ = 0;
    }
}

Bytes BitArrayOutputStream::ToByteArray() {
    if (count_ > 0) {
        bytes_.Write(pending_);
        pending_ = count_ = 0;
    }
    return bytes_.ToByteArray();
}

int BitArrayInputStream::Read() noexcept {
    if (Left() <= 0) return -1;
    const int bit = bytes_[static_cast<std::size_t>(next_ / 8)] >> (next_ % 8) & 1;
    ++next_;
    return bit;
}

std::int64_t BitArrayInputStream::Skip(std::int64_t count) noexcept {
    const std::int64_t skipped = std::clamp<std::int64_t>(count, 0, std::max<std::int64_t>(Left(), 0));
    next_ += skipped;
    return skipped;
}

}  // namespace tarvex
