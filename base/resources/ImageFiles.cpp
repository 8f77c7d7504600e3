/*
 * Reads the format, size, transparency and colour table of GIF, PNG and JPEG data straight from
 * their bytes without decoding pixels, and rewrites GIF colour tables in place. The queries match
 * the magic bytes first, then read fixed offsets or walk blocks, checking offsets against the
 * length. OverwritePaletteData relies on GetPaletteInfo to locate the table. LoadOptimize is a
 * separate half: it parses an option file into a table of pieces and sets optimized_ as its last
 * step, so an exception on the way leaves the earlier value in place.
 */
#include "base/port/Config.h"
#include "base/port/InputStream.h"
#include "base/port/Log.h"
#include "base/port/TarvexException.h"
#include "base/resources/Image.h"

#include <algorithm>
#include <array>

namespace tarvex {
namespace {

// The length test has to come first, since std::equal is bounded by the magic alone and would run
// past shorter data.
template <std::size_t N>
bool StartsWith(ByteView data, const std::array<std::uint8_t, N>& magic) {
    return data.size() >= N && std::equal(magic.begin(), magic.end(), data.begin());
}

constexpr std::array<std::uint8_t, 3> kGif{'G', 'I', 'F'};
constexpr std::array<std::uint8_t, 8> kPng{137, 'P', 'N', 'G', 13, 10, 26, 10};
constexpr std::array<std::uint8_t, 2> kJpg{0xFF, 0xD8};

/// Big-endian; 0 beyond the end.
int BigEndian(ByteView data, std::size_t offset, std::size_t size) {
    // Written as a subtraction so that a huge offset can't wrap around; the first test keeps the
    // subtraction from going below zero.
    if (offset > data.size() || size > data.size() - offset) return 0;
    // Unsigned, so four bytes can be shifted in whole. With the top bit set the result turns
    // negative, which GetAreaSize rejects.
    std::uint32_t value = 0;
    for (const std::uint8_t byte : data.subspan(offset, size))
        value = value << 8 | byte;
    return static_cast<int>(value);
}

// Walks the segments from just behind the two-byte start marker. A frame segment holds its marker,
// length and precision in 5 bytes, then the height and the width, 2 bytes each; hence the 9 bytes
// that the loop asks for.
Image::AreaSize GetJpgSize(ByteView data) {
    constexpr int kBaselineFrame = 0xFFC0;
    std::size_t at = 2;
    while (at + 9 <= data.size()) {
        if (BigEndian(data, at, 2) == kBaselineFrame)
            return {BigEndian(data, at + 7, 2), BigEndian(data, at + 5, 2)};
        // The stored length counts its own two bytes but not the marker's, hence the 2. It also
        // makes each step move forward when the length is 0, so the loop ends.
        at += static_cast<std::size_t>(BigEndian(data, at + 2, 2)) + 2;
    }
    return {};
}

// The low three bits n stand for 2^(n+1) colours: 0 gives 2, 7 gives 256.
int ColorsOf(std::uint8_t flags) {
    return 2 << (flags & 7);
}

}  // namespace

Text Image::GetFileFormat(ByteView data) {
    if (StartsWith(data, kGif)) return u"gif";
    if (StartsWith(data, kPng)) return u"png";
    if (StartsWith(data, kJpg)) return u"jpg";
    return nullptr;
}

Image::AreaSize Image::GetAreaSize(ByteView data) {
    if (StartsWith(data, kGif)) {
        if (data.size() < 10) return {};
        // GIF stores its numbers little-endian, unlike PNG and JPEG, so BigEndian is of no use
        // here.
        return {data[6] | data[7] << 8, data[8] | data[9] << 8};
    }
    if (StartsWith(data, kPng)) {
        const AreaSize size{BigEndian(data, 16, 4), BigEndian(data, 20, 4)};
        // A file cut off before byte 24 reads as 0 in at least one side and ends up as 0 x 0, like
        // a negative size.
        return size.width > 0 && size.height > 0 ? size : AreaSize{};
    }
    return StartsWith(data, kJpg) ? GetJpgSize(data) : AreaSize{};
}

int Image::GetAlphaType(ByteView data) {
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
            // The remaining kinds include those with an alpha channel, where only the decoded
            // pixels can tell; Image::GetAlphaType() counts them.
            return -1;
    }
}

std::optional<Image::PaletteInfo> Image::GetPaletteInfo(ByteView data) {
    if (StartsWith(data, kPng)) {
        if (Config::DEBUG) Log::Info(u"getPaletteInfo:PNGは対応していません");
        return std::nullopt;
    }
    constexpr int kHeader = 13;
    constexpr std::uint8_t kExtension = 0x21, kPicture = 0x2C, kHasTable = 0x80;
    if (!StartsWith(data, kGif) || data.size() <= kHeader) return std::nullopt;
    // The table for the whole file comes right after the 13 header bytes and wins over one that
    // belongs to the first picture.
    if (data[10] & kHasTable) return PaletteInfo{kHeader, ColorsOf(data[10])};

    std::size_t at = kHeader;
    while (at + 2 < data.size() && data[at] == kExtension) {
        // Steps over introducer, label, size byte and that many data bytes, then the closing 0. A
        // graphic control block, 21 F9 04 with 4 bytes and 00, takes 3 + 4 + 1 = 8.
        at += 3u + data[at + 2];
        if (at < data.size() && data[at] == 0) ++at;
    }
    if (at + 9 >= data.size() || data[at] != kPicture || !(data[at + 9] & kHasTable)) return std::nullopt;
    // The picture descriptor is 10 bytes long with its flags in the last one, so its table starts
    // at at + 10. Whether the table is there in full isn't checked here.
    return PaletteInfo{static_cast<int>(at) + 10, ColorsOf(data[at + 9])};
}

void Image::OverwritePaletteData(Bytes& image, ByteView palette, int imageOffset, int paletteOffset,
                                 int colors) {
    const std::optional<PaletteInfo> table = GetPaletteInfo(image);
    if (!table || imageOffset < 0 || paletteOffset < 0) return;
    // Colours that really fit between the table's start and the end of the data; a truncated file
    // may hold fewer than its flags promise.
    const int stored = (static_cast<int>(image.size()) - table->offset) / 3;
    // With 16 colours in the table, imageOffset 4, a palette of 30 bytes and paletteOffset 2, this
    // is min(10 - 2, 16 - 4) = 8 colours, or 24 bytes. An offset past either end makes it zero or
    // negative, and nothing is copied.
    colors = std::min({colors, static_cast<int>(palette.size() / 3) - paletteOffset,
                       std::min(table->colors, stored) - imageOffset});
    if (colors > 0)
        std::copy_n(palette.begin() + paletteOffset * 3, colors * 3,
                    image.begin() + table->offset + imageOffset * 3);
}

// --- Option files: pictures in pieces ----------------------------------------------------------------------

Text Image::GetOptionFile(const Text& file) {
    if (!file) return nullptr;
    // The name ends at the first comma, so "title.gif,2" gives "title.opt" just as "title.gif"
    // does.
    const int comma = file.IndexOf(u',');
    const Text name = comma < 0 ? file : file.Substring(0, comma);
    const int dot = name.LastIndexOf(u'.');
    return dot < 0 ? nullptr : Concat(name.Substring(0, dot), u".opt");
}

void Image::LoadOptimize(ByteView data, std::span<const Ref<Image>> images) {
    if (GetFileFormat(data)) return;  // packaged files answer to other extensions as well
    InputStream stream(data);
    const auto readByte = [&stream] { return int{stream.ReadNumber<std::uint8_t>()}; };
    const auto readCount = [&readByte] {
        const int count = readByte();
        if (count > 127) throw IllegalFileException(Concat(u"option file with a count of ", count));
        return count;
    };
    const auto readShort = [&stream] { return int{stream.ReadNumber<std::int16_t>()}; };

    // The number of pieces differs; the table has room for the most.
    std::vector<std::vector<Optimized::Piece>> entries;
    const auto readPieces = [&](int count) {
        constexpr int kSize = 7 * 2;
        // Checked before the vector is made, so a truncated file fails here and not halfway
        // through a piece. Each piece is seven shorts, 14 bytes.
        if (stream.Available() < count * kSize) throw port::EOFException(u"option file");
        auto& pieces = entries.emplace_back(static_cast<std::size_t>(count));
        for (Optimized::Piece& piece : pieces) {
            const int ref = readShort();
            piece.index = ref;
            piece.own = ref == -1;
            // An index outside `images` isn't an error: the piece keeps the number in `index` and
            // its image is left unset.
            if (ref >= 0 && ref < std::ssize(images)) piece.image = images[static_cast<std::size_t>(ref)];
            for (int* field :
                 {&piece.X, &piece.Y, &piece.SrcX, &piece.SrcY, &piece.SrcWidth, &piece.SrcHeight})
                *field = readShort();
        }
    };

    constexpr int kByAreas = 0xFF;
    auto optimized = std::make_shared<Optimized>();
    const int first = readByte();
    if (first == kByAreas) {
        const int count = readCount();
        for (int i = 0; i < count; ++i) {
            const int pieces = readCount();
            Optimized::Area& area = optimized->areas.emplace_back();
            for (int* field : {&area.u, &area.v, &area.w, &area.h})
                *field = readByte();
            readPieces(pieces);
        }
        if (count == 0) return;
    } else {
        // The first byte doubles as the block width, so a grid can't have blocks 255 wide.
        optimized->blockWidth = first;
        optimized->blockHeight = readByte();
        optimized->widthNum = readCount();
        optimized->heightNum = readCount();
        for (int i = 0; i < optimized->widthNum * optimized->heightNum; ++i)
            readPieces(readCount());
    }

    for (const auto& pieces : entries)
        optimized->pass = std::max(optimized->pass, static_cast<int>(pieces.size()));
    constexpr std::size_t kMostPieces = 1 << 18;
    const std::size_t count = entries.size() * static_cast<std::size_t>(optimized->pass);
    // The counts alone would allow 127 x 127 blocks of 127 pieces, about two million; the limit is
    // 262144.
    if (count > kMostPieces) throw IllegalFileException(Concat(u"option file with room for ", count));
    optimized->pieces.resize(count);
    auto next = optimized->pieces.begin();
    for (auto& pieces : entries) {
        std::ranges::move(pieces, next);
        // Advances by the full `pass`, not by the pieces moved, so entry i starts at i * pass and
        // shorter entries are followed by default pieces.
        next += optimized->pass;
    }
    optimized_ = std::move(optimized);
}

}  // namespace tarvex
