/*
 * Writes a record as one run of bytes and reads it back: declared values first, then the system
 * blocks, then what the two pairs of hooks add. Nothing marks where a part begins, so Save and
 * Load must keep the same order, and each hook must read exactly what its counterpart wrote.
 */
#include "framework/data/SaveDataBase.h"

#include "base/io/StreamUtil.h"

#include <algorithm>

namespace tarvex::framework {

Bytes SaveDataBase::Save() const {
    // The blocks are nearly all of it; a stream that grows would copy them again.
    constexpr std::size_t kRoomForTheRest = 1 << 16;
    std::size_t room = kRoomForTheRest;
    for (const auto* blocks : {&property_.bins, &sysBins}) {
        for (const std::optional<Bytes>& block : *blocks)
            room += block ? block->size() : 0;
    }
    ByteArrayOutputStream stream(static_cast<int>(room));
    property_.ToByteArray(stream);
    WriteSysBins(stream);
    OnInnerSerialize(stream);
    OnSerialize(stream);
    return std::move(stream).ToByteArray();
}

void SaveDataBase::Load(ByteView data) {
    InputStream stream(data);
    LoadValues(stream);
    ReadSysBins(stream);
    OnInnerDeserialize(stream);
    OnDeserialize(stream);
}

void SaveDataBase::LoadValues(InputStream& stream) {
    // Read apart from property_, so data that fails to load leaves the present values alone.
    XProperty stored;
    stored.Load(stream);
    OnStored(stored);
    // Copies only the indexes that both sides have: with 10 declared and 8 stored, the last two
    // keep what they held.
    const auto take = [](auto& values, auto& from) {
        std::move(from.begin(), from.begin() + std::min(std::ssize(from), std::ssize(values)),
                  values.begin());
    };
    take(ints, stored.ints);
    take(lngs, stored.lngs);
    take(strs, stored.strs);
    take(bins, stored.bins);
    OnValues();
}

void SaveDataBase::WriteSysBins(OutputStream& stream) const {
    StreamUtil::WriteInt(stream, static_cast<int>(sysBins.size()));
    for (const std::optional<Bytes>& bin : sysBins)
        StreamUtil::WriteBytes(stream, bin);
}

void SaveDataBase::ReadSysBins(InputStream& stream) {
    const int count = StreamUtil::ReadInt(stream);
    for (int i = 0; i < count; i++) {
        // Surplus blocks are read as well, or the hooks after this would start in the middle of
        // them.
        std::optional<Bytes> bin = StreamUtil::ReadBytes(stream);
        if (i < static_cast<int>(sysBins.size())) sysBins[static_cast<std::size_t>(i)] = std::move(bin);
    }
}

}  // namespace tarvex::framework
