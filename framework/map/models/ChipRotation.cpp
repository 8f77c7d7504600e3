/*
 * Turns the four frames and the priority into Base64 text for a table cell and back, with the same
 * order both ways.
 */
#include "framework/map/models/ChipRotation.h"

#include "base/io/StreamUtil.h"
#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "base/port/strings/Encoding.h"

namespace tarvex::framework {

Text ChipRotation::Pack() const {
    OutputStream stream;
    for (int frame : Frames)
        StreamUtil::WriteShort(stream, frame);
    stream.Write(Priority);
    stream.Write(0);  // so that the text ends in "==", as those of tables do
    return Base64::Encode(stream.View());
}

void ChipRotation::UnPack(const Text& source) {
    const auto bytes = Base64::Decode(source);
    // Four shorts and the priority take 9 bytes, so the closing zero of Pack may be absent.
    if (!bytes || bytes->size() < 9) throw port::FormatException(Concat(u"no rotation: ", source));
    InputStream stream{ByteView(*bytes)};
    for (int& frame : Frames)
        frame = StreamUtil::ReadShort(stream);
    Priority = StreamUtil::ReadByte(stream);
}

}  // namespace tarvex::framework
