/*
 * Reads facts about GIF, PNG and JPG data straight from the bytes, without decoding the picture.
 * The first bytes decide on the format, not the file name. Data that is too short or unknown gives
 * an empty size, -1 or no value instead of an exception. OverwritePaletteData builds on
 * GetPaletteInfo to change a GIF's colours in place.
 */
#include "base/resources/ImageFile.h"

#include "base/port/Config.h"
#include "base/port/Log.h"

#include <algorithm>
#include <array>

namespace tarvex {
namespace {

template <std::size_t N>
bool StartsWith(ByteView data, const std::array<std::uint8_t, N>& magic) {
    return data.size() >= N && std::equal(magic.begin(), magic.end(), data.begin());
}

constexpr std::array<std::uint8_t, 3> kGif{'G', 'I', 'F'};
constexpr std::array<std::uint8_t, 8> kPng{137, 'P', 'N', 'G', 13, 10, 26, 10};
constexpr std::array<std::uint8_t, 2> kJpg{0xFF, 0xD8};

/// Big-endian; 0 beyond the end.
int BigEndian(ByteView data, std::size_t offset, std::size_t size) {
    // Compared by subtraction, because offset + size could wrap around.
    if (offset > data.size() || size > data.size() - offset) return 0;
    std::uint32_t value = 0;
    for (const std::uint8_t byte : data.subspan(offset, size))
        value = value << 8 | byte;
    // Four bytes with the top bit set come out negative, which GetAreaSize rejects for PNG.
    return static_cast<int>(value);
}

ImageFile::AreaSize GetJpgSize(ByteView data) {
    constexpr int kBaselineFrame = 0xFFC0;
    // Behind the two bytes of kJpg.
    std::size_t at = 2;
    while (at + 9 <= data.size()) {
        // In a frame segment the height comes before the width.
        if (BigEndian(data, at, 2) == kBaselineFrame)
            return {BigEndian(data, at + 7, 2), BigEndian(data, at + 5, 2)};
        // The length counts its own two bytes but not the marker's: a segment at 2 with length 16
        // leads to 20. Even a length of 0 moves on by 2, so the loop ends.
        at += static_cast<std::size_t>(BigEndian(data, at + 2, 2)) + 2;
    }
    return {};
}

int ColorsOf(std::uint8_t flags) {
    // 0 gives 2 colours, 7 gives 256.
    return 2 << (flags & 7);
}

}  // namespace

Text ImageFile::GetFileFormat(ByteView data) {
    if (StartsWith(data, kGif)) return u"gif";
    if (StartsWith(data, kPng)) return u"png";
    if (StartsWith(data, kJpg)) return u"jpg";
    return nullptr;
}

ImageFile::AreaSize ImageFile::GetAreaSize(ByteView data) {
    if (StartsWith(data, kGif)) {
        if (data.size() < 10) return {};
        // GIF stores the low byte first: 0x40, 0x01 is 320.
        return {data[6] | data[7] << 8, data[8] | data[9] << 8};
    }
    if (StartsWith(data, kPng)) {
        const AreaSize size{BigEndian(data, 16, 4), BigEndian(data, 20, 4)};
        return size.width > 0 && size.height > 0 ? size : AreaSize{};
    }
    return StartsWith(data, kJpg) ? GetJpgSize(data) : AreaSize{};
}

int ImageFile::GetAlphaType(ByteView data) {
    if (StartsWith(data, kGif)) return ALPHATYPE_ALPHATEST;
    if (StartsWith(data, kJpg)) return ALPHATYPE_OPAQUE;
    if (!StartsWith(data, kPng) || data.size() <= 25) return -1;
    switch (data[25]) {  // the kind of its colours
        case 0:
        case 2:
            return ALPHATYPE_OPAQUE;
        case 3:
            return ALPHATYPE_ALPHATEST;
        default:
            // The header alone doesn't settle it, for instance when the colours have an alpha
            // channel.
            return -1;
    }
}

std::optional<ImageFile::PaletteInfo> ImageFile::GetPaletteInfo(ByteView data) {
    if (StartsWith(data, kPng)) {
        if (Config::DEBUG) Log::Info(u"getPaletteInfo:PNGは対応していません");
        return std::nullopt;
    }
    constexpr int kHeader = 13;
    constexpr std::uint8_t kExtension = 0x21, kPicture = 0x2C, kHasTable = 0x80;
    if (!StartsWith(data, kGif) || data.size() <= kHeader) return std::nullopt;
    // A table for the whole file follows the header directly; without one, the first picture's own
    // table is looked for.
    if (data[10] & kHasTable) return PaletteInfo{kHeader, ColorsOf(data[10])};

    std::size_t at = kHeader;
    while (at + 2 < data.size() && data[at] == kExtension) {
        // Marker, label and length are three bytes, then come the data and a closing 0. With a
        // length of 4, an extension at 13 leads to 20 and, past the 0, to 21.
        at += 3u + data[at + 2];
        if (at < data.size() && data[at] == 0) ++at;
    }
    if (at + 9 >= data.size() || data[at] != kPicture || !(data[at + 9] & kHasTable)) return std::nullopt;
    return PaletteInfo{static_cast<int>(at) + 10, ColorsOf(data[at + 9])};
}

void ImageFile::OverwritePaletteData(Bytes& image, ByteView palette, int imageOffset, int paletteOffset,
                                     int colors) {
    const std::optional<PaletteInfo> table = GetPaletteInfo(image);
    if (!table || imageOffset < 0 || paletteOffset < 0) return;
    // Whole colours that the data really holds, which is fewer than the table claims when the file
    // is cut off.
    const int stored = (static_cast<int>(image.size()) - table->offset) / 3;
    // Offsets count colours, not bytes. With 256 colours and imageOffset 250, a request for 16 is
    // cut to 6; an offset beyond either end gives 0 or less, and nothing is copied.
    colors = std::min({colors, static_cast<int>(palette.size() / 3) - paletteOffset,
                       std::min(table->colors, stored) - imageOffset});
    if (colors > 0)
        std::copy_n(palette.begin() + paletteOffset * 3, colors * 3,
                    image.begin() + table->offset + imageOffset * 3);
}

Text ImageFile::GetOptionFile(const Text& file) {
    if (!file) return nullptr;
    const int comma = file.IndexOf(u',');
    // Cut at the comma first, so a dot behind it doesn't count: "hero.png,1.5" becomes "hero.opt".
    const Text name = comma < 0 ? file : file.Substring(0, comma);
    const int dot = name.LastIndexOf(u'.');
    return dot < 0 ? nullptr : Concat(name.Substring(0, dot), u".opt");
}

}  // namespace tarvex
