/*
 * Reads a sheet's file into keys and rectangles, and works out the sprite of a line at a given
 * frame. The keys of all lines stand in one list, with heads marking where each line's keys end
 * and the next line's begin. The constructor's order matters: the rectangles are computed from the
 * keys, and the chunks after them start from a copy of those rectangles. GetSprite finds the keys
 * around a frame by binary search and tweens between them, which relies on the ascending order
 * that ReadLines enforces.
 */
#include "base/resources/SebData.h"

#include "base/io/StreamUtil.h"
#include "base/port/TarvexException.h"
#include "base/types/Color.h"

#include <algorithm>

namespace tarvex {

namespace {

int ReadShort(InputStream& stream) {
    return StreamUtil::ReadShort(stream);
}
int ReadByte(InputStream& stream) {
    return StreamUtil::ReadUnsignedByte(stream);
}
int ReadCount(InputStream& stream) {
    const int count = ReadShort(stream);
    if (count < 0) throw IllegalFileException(Concat(u"count ", count));
    return count;
}
Rect ReadRect(InputStream& stream) {
    // Declarators are evaluated from left to right, which keeps the reads in the file's order.
    const int x = ReadShort(stream), y = ReadShort(stream), width = ReadShort(stream);
    return {x, y, width, ReadShort(stream)};
}

/// The older form. What isn't a picture keeps its blend and colour in the numbers that tell of mirrors.
void ReadKey0(InputStream& stream, Sprite& key) {
    for (int* field : {&key.FrameNo, &key.TexId, &key.U, &key.V, &key.W, &key.H, &key.TransX, &key.TransY})
        *field = ReadShort(stream);
    const int u = ReadShort(stream), v = ReadShort(stream);
    key.ReverseU = (u & 1) != 0;
    key.ReverseV = (v & 1) != 0;
    // The key still holds the values of the one before, so both are reset before pictures return.
    key.Blend = 0;
    key.Color = -1;
    if (key.IsImage()) return;
    // With u 0x4010 and v 0x2030 the high byte 0x40 gives blend 2, and the colour is made of 0x10,
    // 0x20, 0x30 and 128. The masks also drop the sign bits of negative shorts.
    const int blend = u >> 8 & 0xFF;
    key.Blend = blend == 0x80 ? 3 : blend == 0x40 ? 2 : blend == 0x20 ? 1 : 0;
    key.Color = Color(u & 0xFF, v >> 8 & 0xFF, v & 0xFF, key.Blend == 0 ? 255 : 128);
}

/// Fields that the file leaves out keep the value of the key before.
void ReadKey1(InputStream& stream, Sprite& key) {
    for (int* field : {&key.FrameNo, &key.TexId, &key.TransX, &key.TransY})
        *field = ReadShort(stream);
    key.Blend = ReadByte(stream) & 0xF;
    // Whether the colour is in the file depends on the kind of key and its blend. This test, and
    // those for U, V and the flags below, must match the format exactly, or all later reads are
    // out of step.
    if (key.IsImage() ? key.Blend != 0 : key.TexId <= Sprite::TEXID_FRECT && key.TexId >= -6)
        key.Color = StreamUtil::ReadInt(stream);
    if (key.IsImage() || key.TexId == Sprite::TEXID_HIDELINE) {
        key.U = ReadShort(stream);
        key.V = ReadShort(stream);
    }
    key.W = ReadShort(stream);
    key.H = ReadShort(stream);
    const int flags = key.IsImage() ? ReadByte(stream) : 0;
    key.ReverseU = (flags & 1) != 0;
    key.ReverseV = (flags & 2) != 0;
}

// Flipping toggles the reverse flag and moves the start, while U, V and the size stay. A
// TEXID_HIDELINE changes the sign of its numbers instead: TransX 10, U 4, W -6 become -10, -4, 6.
Sprite Mirrored(Sprite sprite, bool flipU, bool flipV) noexcept {
    const auto mirror = [&](bool& reverse, int& start, int& first, int& size) {
        reverse = !reverse;
        if (sprite.TexId == Sprite::TEXID_HIDELINE) {
            start = -start;
            first = -first;
            size = -size;
        } else {
            start = MirroredStart(start, size);
        }
    };
    if (flipU) mirror(sprite.ReverseU, sprite.TransX, sprite.U, sprite.W);
    if (flipV) mirror(sprite.ReverseV, sprite.TransY, sprite.V, sprite.H);
    return sprite;
}

/// In steps of 1/4096, each rounded toward zero.
Sprite Tween(const Sprite& from, const Sprite& to, int frame) noexcept {
    const int length = to.FrameNo - from.FrameNo, passed = frame - from.FrameNo;
    Sprite sprite = from;
    sprite.FrameNo = frame;
    const auto tween = [&](int Sprite::*field) {
        sprite.*field += passed * ((to.*field - from.*field) * 4096 / length) / 4096;
    };
    tween(&Sprite::TransX);
    tween(&Sprite::TransY);
    // A picture keeps the part and size of the earlier key and only moves; other kinds change
    // their shape too.
    if (!from.IsImage()) {
        for (const auto field : {&Sprite::U, &Sprite::V, &Sprite::W, &Sprite::H})
            tween(field);
    }
    return sprite;
}

}  // namespace

void Unite(Rect& all, const Rect& other) noexcept {
    if (!all) {
        all = other;
        return;
    }
    // The far edges are taken before X and Y move, since they are measured from these.
    const int right = std::max(all.Right(), other.Right()), bottom = std::max(all.Bottom(), other.Bottom());
    all.X = std::min(all.X, other.X);
    all.Y = std::min(all.Y, other.Y);
    all.SetRight(right);
    all.SetBottom(bottom);
}

SebData::SebData(InputStream& stream) {
    ReadLines(stream);
    MakeRects();
    ReadChunks(stream);
}

void SebData::ReadLines(InputStream& stream) {
    const int first = StreamUtil::ReadByte(stream);
    // The first byte tells the forms apart: -1 means the newer one, with the line count after it.
    // From 0 up it is itself the count's high byte, so 0 and then 12 mean 12 lines.
    const bool old = first >= 0;
    if (first < -1) throw IllegalFileException(Concat(u"version ", -first));
    const int lines = old ? first << 8 | ReadByte(stream) : ReadCount(stream);
    frames = ReadCount(stream);

    // Lives across keys and lines, as ReadKey1 leaves fields that the file omits untouched.
    Sprite key;
    for (int line = 0; line < lines; line++) {
        const int count = ReadCount(stream);
        if (old) stream.Take(2);
        for (int i = 0; i < count; i++) {
            const int before = key.FrameNo;
            old ? ReadKey0(stream, key) : ReadKey1(stream, key);
            // A line's first key may go back to an earlier frame than the line before ended on.
            // Equal numbers pass.
            if (i > 0 && key.FrameNo < before) throw IllegalFileException(u"unordered frames");
            if (key.Blend == 1 && Color(key.Color).A() == 255) key.Blend = 0;
            keys.push_back(key);
        }
        // Lines of 3 and 2 keys add 3 and 5; a line without keys repeats the number before.
        heads.push_back(static_cast<int>(keys.size()));
    }
}

void SebData::MakeRects() {
    rects.assign(static_cast<std::size_t>(frames), Rect::Null);
    for (int line = 0; line < GetLayersNum(); line++) {
        // Without this, the last key looked up below would belong to another line.
        if (heads[line] == heads[line + 1]) continue;
        // Keys may name frames outside the sheet, so the range is cut to those that have a
        // rectangle.
        const int last = std::min(keys[heads[line + 1] - 1].FrameNo, frames - 1);
        for (int frame = std::max(keys[heads[line]].FrameNo, 0); frame <= last; frame++) {
            // Unmirrored, because Seb mirrors the stored rectangles itself.
            const Sprite sprite = GetSprite(frame, line, false, false);
            if (sprite.TexId != Sprite::TEXID_NONE && !sprite.IsMark()) Unite(rects[frame], sprite.GetRect());
        }
    }
    Rect all = Rect::Null;
    for (Rect& frame : rects) {
        if (!frame) frame = Rect();
        Unite(all, frame);
    }
    if (all) rect = all;
}

void SebData::ReadChunks(InputStream& stream) {
    while (stream.Available() > 0) {
        // Takes the whole chunk off the stream, so other kinds and surplus bytes are skipped. The
        // length includes the name: a RECT with two rectangles has 4 + 2 + 16 = 22 bytes.
        InputStream chunk(stream.Take(StreamUtil::ReadInt(stream)));
        if (!std::ranges::equal(chunk.Take(4), std::string_view("RECT"))) continue;
        // Frames that the chunk doesn't list keep their bounding rectangle.
        pixelRects = rects;
        const int count = std::min(ReadShort(chunk), frames);
        for (int frame = 0; frame < count; frame++)
            pixelRects[frame] = ReadRect(chunk);
        Rect all = Rect::Null;
        for (const Rect& frame : pixelRects)
            Unite(all, frame);
        if (all) pixelRect = all;
    }
}

Sprite SebData::GetSprite(int frame, int line, bool flipU, bool flipV) const {
    if (frame < 0 || line < 0 || line >= GetLayersNum()) return {};
    const auto begin = keys.begin() + heads[line], end = keys.begin() + heads[line + 1];
    // The first key not before the frame. With keys at 5 and 9, frame 5 is taken as it is, 7 is
    // tweened halfway, and 3 and 10 show nothing.
    const auto key = std::ranges::lower_bound(begin, end, frame, {}, &Sprite::FrameNo);
    if (key == end) return {};
    if (key->FrameNo == frame) return Mirrored(*key, flipU, flipV);
    if (key == begin) return {};
    // Mirrored before the tween, so that each key's place is worked out with its own size.
    return Tween(Mirrored(key[-1], flipU, flipV), Mirrored(*key, flipU, flipV), frame);
}

}  // namespace tarvex
