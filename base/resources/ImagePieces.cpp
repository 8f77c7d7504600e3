/*
 * Parses an option file into an ImagePieces table that can be shared read-only. The first byte
 * picks the layout, a list of areas or a grid of blocks; each entry's pieces are collected in a
 * vector of their own and at last flattened into one table with `pass` slots per entry. The bytes
 * are read strictly in sequence, so the order of the read calls is the file format.
 */
#include "base/resources/ImagePieces.h"

#include "base/io/StreamUtil.h"
#include "base/port/InputStream.h"
#include "base/port/TarvexException.h"

#include <algorithm>

namespace tarvex {

std::shared_ptr<const ImagePieces> ImagePieces::Read(ByteView data, std::span<const Ref<Image>> images) {
    InputStream stream(data);
    const auto readByte = [&stream] { return int{StreamUtil::ReadUnsignedByte(stream)}; };
    const auto readCount = [&readByte] {
        const int count = readByte();
        if (count > 127) throw IllegalFileException(Concat(u"option file with a count of ", count));
        return count;
    };
    // Signed, because -1 marks a piece that lies in the image itself.
    const auto readShort = [&stream] { return int{StreamUtil::ReadShort(stream)}; };

    // The number of pieces differs; the table has room for the most.
    std::vector<std::vector<Piece>> entries;
    const auto readPieces = [&](int count) {
        constexpr int kSize = 7 * 2;
        if (stream.Available() < count * kSize) throw port::EOFException(u"option file");
        auto& pieces = entries.emplace_back(static_cast<std::size_t>(count));
        for (Piece& piece : pieces) {
            const int ref = readShort();
            piece.index = ref;
            piece.own = ref == -1;
            // The range test also skips -1. An index past the end leaves the image null but is
            // kept in `index`.
            if (ref >= 0 && ref < std::ssize(images)) piece.image = images[static_cast<std::size_t>(ref)];
            for (int* field :
                 {&piece.X, &piece.Y, &piece.SrcX, &piece.SrcY, &piece.SrcWidth, &piece.SrcHeight})
                *field = readShort();
        }
    };

    constexpr int kByAreas = 0xFF;
    auto optimized = std::make_shared<ImagePieces>();
    const int first = readByte();
    if (first == kByAreas) {
        const int count = readCount();
        for (int i = 0; i < count; ++i) {
            const int pieces = readCount();
            Area& area = optimized->areas.emplace_back();
            for (int* field : {&area.u, &area.v, &area.w, &area.h})
                *field = readByte();
            // The piece count stands before the area's four bytes and the pieces after them, which
            // is why it is read early and used late.
            readPieces(pieces);
        }
        if (count == 0) return nullptr;
    } else {
        optimized->blockWidth = first;
        optimized->blockHeight = readByte();
        optimized->widthNum = readCount();
        optimized->heightNum = readCount();
        for (int i = 0; i < optimized->widthNum * optimized->heightNum; ++i)
            readPieces(readCount());
    }

    // Starts from 1, so even entries without pieces get one slot each.
    for (const auto& pieces : entries)
        optimized->pass = std::max(optimized->pass, static_cast<int>(pieces.size()));
    constexpr std::size_t kMostPieces = 1 << 18;
    const std::size_t count = entries.size() * static_cast<std::size_t>(optimized->pass);
    if (count > kMostPieces) throw IllegalFileException(Concat(u"option file with room for ", count));
    optimized->pieces.resize(count);
    auto next = optimized->pieces.begin();
    for (auto& pieces : entries) {
        std::ranges::move(pieces, next);
        // Entries with 1 and 3 pieces give pass 3: the second starts at slot 3, and slots 1 and 2
        // keep their defaults (index -1, no image, not own).
        next += optimized->pass;
    }
    return optimized;
}

}  // namespace tarvex
