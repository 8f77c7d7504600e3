#include "framework/map/models/ChipRotation.h"

#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "base/port/strings/Encoding.h"

namespace tarvex::framework {

Text ChipRotation::Pack() const {
    OutputStream stream;
    for (int frame : Frames)
        stream.WriteNumber(static_cast<std::int16_t>(frame));
    stream.Write(Priority);
    stream.Write(0);  // so that the text ends in "==", as those of tables do
    return Base64::Encode(stream.View());
}

void ChipRotation::UnPack(const Text& source) {
    const auto bytes = Base64::Decode(source);
    if (!bytes || bytes->size() < 9) throw port::FormatException(Concat(u"no rotation: ", source));
    InputStream stream{ByteView(*bytes)};
    for (int& frame : Frames)
        frame = stream.ReadNumber<std::int16_t>();
    Priority = stream.ReadNumber<std::int8_t>();
}

}  // namespace tarvex::framework
