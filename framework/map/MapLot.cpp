/*
 * Keeps a flag for each cell of the map and the rectangle around all cells that Set has touched,
 * and writes and reads both. Until something is set, the range is the whole map. Clear gives the
 * flags the map's present size, and has to follow a change of that size.
 */
#include "framework/map/MapLot.h"

#include "base/io/BitStreams.h"
#include "base/io/StreamUtil.h"
#include "framework/map/Reading.h"
#include "framework/map/TfMap.h"

namespace tarvex::framework {
namespace {

/// Widens a stretch until the place is in it.
void Include(int place, int& start, int& length) noexcept {
    // With a start of 5 and a length of 3, place 2 gives start 2 and length 6, place 9 gives
    // length 5, and place 6 changes nothing.
    if (length == 0) {
        start = place;
        length = 1;
    } else if (place < start) {
        length += start - place;
        start = place;
    } else {
        length = std::max(length, place - start + 1);
    }
}

}  // namespace

void MapLot::Set(int xi, int yi, bool value) noexcept {
    if (!lot_.Contains(xi, yi)) return;
    // Setting false counts as well: the range grows and doesn't shrink until Clear.
    empty_ = false;
    lot_[yi][xi] = value;
    Include(xi, range_.X, range_.Width);
    Include(yi, range_.Y, range_.Height);
}

Rect MapLot::Range() const noexcept {
    return empty_ ? map_.WholeMap() : range_;
}

void MapLot::Clear() {
    lot_ = Grid<bool>(map_.Width(), map_.Height());
    range_ = {};
    empty_ = true;
}

void MapLot::Serialize(OutputStream& stream) const {
    StreamUtil::WriteValue<Size>(stream, {lot_.Width(), lot_.Height()});
    StreamUtil::WriteObject(stream, range_);
    StreamUtil::WriteBoolean(stream, empty_);

    // First come the bits of the first column, which is all that older saves have.
    BitArrayOutputStream column, all;
    for (int y = 0; y < lot_.Height(); ++y)
        column.Write(lot_[y][0]);
    for (const std::uint8_t cell : lot_)
        all.Write(cell);
    // Both parts are turned into bytes on their own, so the second begins at a whole byte, where
    // Deserialize looks for it.
    Bytes bits = column.ToByteArray();
    const Bytes rest = all.ToByteArray();
    bits.insert(bits.end(), rest.begin(), rest.end());
    StreamUtil::WriteBytes(stream, bits);
}

void MapLot::Deserialize(InputStream& stream, const Size& mapSize) {
    const Size size = StreamUtil::ReadValue<Size>(stream);
    const Rect range = StreamUtil::ReadObject<Rect>(stream);
    range_ = range ? range : Rect();
    empty_ = StreamUtil::ReadBoolean(stream);
    if (size != mapSize) throw IllegalFileException(u"a lot of another map");
    if (!empty_) {
        // With a width of 40 and X at 30, the range may be 1 to 10 wide.
        Within(range_.Width, 1, size.Width - Within(range_.X, 0, size.Width));
        Within(range_.Height, 1, size.Height - Within(range_.Y, 0, size.Height));
    }
    lot_ = Grid<bool>(size.Width, size.Height);

    const Bytes bits = StreamUtil::ReadBytes(stream).value_or(Bytes());
    // A column that is stored alone may end with an empty byte.
    if (bits.size() > static_cast<std::size_t>(size.Height) / 8 + 1) {
        // With a height of 20, up to 3 bytes are a column alone; otherwise the cells begin after
        // the first 3 bytes.
        BitArrayInputStream all(bits, (size.Height + 7) / 8);
        for (auto& cell : lot_)
            cell = all.Read() == 1;
    } else if (size.Width > 0) {
        // The other columns stay false, as the new grid has them.
        BitArrayInputStream first(bits);
        for (int y = 0; y < size.Height; ++y)
            lot_[y][0] = first.Read() == 1;
    }
}

}  // namespace tarvex::framework
