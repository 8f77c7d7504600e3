/*
 * Reads and writes texts behind a 16-bit byte count, and fills whole buffers, on top of a stream
 * that the caller owns.
 */
#include "base/io/DataStreams.h"

#include "base/io/StreamUtil.h"
#include "base/port/Config.h"

namespace port {

Text DataInputStream::ReadUTF() {
    const ByteView bytes = stream_.Take(ReadUnsignedShort());
    const Text text = Text::FromUtf8({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    return tarvex::Config::SAVEDATA_LOCALIZE ? tarvex::StreamUtil::ReadTranslate(text) : text;
}

void DataInputStream::ReadFully(std::span<std::uint8_t> buffer) {
    tarvex::StreamUtil::Read(stream_, buffer);
}

void DataOutputStream::WriteUTF(const Text& text) {
    if (!text) throw ArgumentException(u"no text");
    if (tarvex::Config::SAVEDATA_LOCALIZE) tarvex::StreamUtil::WriteTranslate(text);
    const std::string bytes = text.ToUtf8();
    // The limit counts UTF-8 bytes, not characters: 30000 characters of three bytes each are too
    // many. Unchecked, 65536 would be stored as 0.
    if (bytes.size() > 0xFFFF)
        throw ArgumentException(Concat(u"text of ", bytes.size(), u" bytes is too long"));
    WriteUnsignedShort(static_cast<int>(bytes.size()));
    stream_.Write(ByteView(reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()));
}

}  // namespace port
