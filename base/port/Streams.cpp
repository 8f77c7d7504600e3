/*
 * Reads from a view of bytes by a position, and decodes what an OutputStream has collected. The
 * methods here keep the position from passing the end, so that subtracting it from the size can't
 * wrap.
 */
#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"

#include <algorithm>

namespace port {

int InputStream::Read(std::span<std::uint8_t> buffer) noexcept {
    const std::size_t count = std::min(buffer.size(), data_.size() - position_);
    // An empty buffer gives -1 too, just like the end of the data.
    if (count == 0) return -1;
    std::copy_n(data_.begin() + static_cast<std::ptrdiff_t>(position_), count, buffer.begin());
    position_ += count;
    return static_cast<int>(count);
}

ByteView InputStream::Take(std::int64_t size) {
    const std::size_t left = data_.size() - position_;
    if (size < 0) throw OverflowException(Concat(u"negative length ", size));
    if (static_cast<std::uint64_t>(size) > left) {
        // A request that is too long uses up the rest: Take(8) with 5 left throws, and the next
        // Read finds the end.
        position_ = data_.size();
        throw EOFException(Concat(u"request[", size, u"] read[", left, u"]"));
    }
    const ByteView taken = data_.subspan(position_, static_cast<std::size_t>(size));
    position_ += taken.size();
    return taken;
}

std::int64_t InputStream::Skip(std::int64_t count) noexcept {
    // A negative count skips nothing, and too large a one is cut to Available().
    const std::int64_t skipped = std::clamp<std::int64_t>(count, 0, Available());
    position_ += static_cast<std::size_t>(skipped);
    return skipped;
}

void InputStream::SetPosition(std::int64_t position) {
    if (position < 0 || static_cast<std::uint64_t>(position) > data_.size())
        throw ArgumentOutOfRangeException(Concat(u"position ", position, u" of ", data_.size()));
    position_ = static_cast<std::size_t>(position);
}

Text OutputStream::ToString() const {
    return Text::FromUtf8({reinterpret_cast<const char*>(bytes_.data()), bytes_.size()});
}

}  // namespace port
