/*
 * Writes a sheet as a binary file: the version, the counts of lines and frames, then the keys line
 * by line, and a chunk of rects if there are some. Which fields a key has depends on its kind, so
 * a reader must apply the same conditions to stay in step.
 */
#pragma once

#include "base/io/StreamUtil.h"
#include "base/resources/Sprite.h"

#include <string_view>
#include <vector>

namespace tarvex {

/// The keys of each line of a sheet, by ascending frame. Colours are stored only where they are used.
using SebLines = std::vector<std::vector<Sprite>>;

/// A sheet's file.
inline Bytes WriteSeb(int frames, const SebLines& lines, const std::vector<Rect>& pixelRects = {}) {
    OutputStream out;
    const auto write = [](OutputStream& stream, std::initializer_list<int> values) {
        for (const int value : values)
            StreamUtil::WriteShort(stream, value);
    };
    out.Write(-1);  // the version
    write(out, {static_cast<int>(lines.size()), frames});
    for (const auto& keys : lines) {
        write(out, {static_cast<int>(keys.size())});
        for (const Sprite& key : keys) {
            const bool image = key.IsImage();
            write(out, {key.FrameNo, key.TexId, key.TransX, key.TransY});
            out.Write(key.Blend);
            // An image stores its colour when Blend isn't 0, another key when its TexId lies from
            // -6 to TEXID_FRECT.
            if (image ? key.Blend != 0 : key.TexId <= Sprite::TEXID_FRECT && key.TexId >= -6)
                StreamUtil::WriteInt(out, key.Color);
            if (image || key.TexId == Sprite::TEXID_HIDELINE) write(out, {key.U, key.V});
            write(out, {key.W, key.H});
            // U is bit 0 and V bit 1, so both reversed give 3.
            if (image) out.Write((key.ReverseU ? 1 : 0) | (key.ReverseV ? 2 : 0));
        }
    }
    if (!pixelRects.empty()) {
        OutputStream chunk;
        for (const char c : std::string_view("RECT"))
            chunk.Write(c);
        write(chunk, {static_cast<int>(pixelRects.size())});
        for (const Rect& r : pixelRects)
            write(chunk, {r.X, r.Y, r.Width, r.Height});
        // The length comes before the chunk and includes its tag and count, so the chunk is built
        // on its own first.
        StreamUtil::WriteInt(out, static_cast<int>(chunk.Size()));
        out.Write(chunk.View());
    }
    return std::move(out).ToByteArray();
}

}  // namespace tarvex
