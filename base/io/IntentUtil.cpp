/*
 * Chains compression, a seal, an XOR with a fixed key and Base64 to make a text of bytes, and
 * undoes them in the reverse order. Both directions build the same key from kKey.
 */
#include "base/io/IntentUtil.h"

#include "base/io/Compressor.h"
#include "base/io/Encrypter.h"
#include "base/io/Sealed.h"
#include "base/port/strings/Encoding.h"

namespace tarvex::IntentUtil {
namespace {

// Both applications have it. It hides the data and proves nothing.
constexpr std::uint32_t kKey[] = {0x71C3A90E, 0x2F58D6B4, 0x9A07E31D, 0x46BC5F82, 0xD3196EA7, 0x085F92CB,
                                  0xBE640D39, 0x5D82F7A1, 0x1CEB4690, 0xE73A0B5C, 0x60D9C42F};

Bytes Key() {
    Bytes key;
    for (const std::uint32_t part : kKey) {
        // Lowest byte first, as Encrypter::ParseKey does it; the 11 numbers make 44 bytes.
        for (int shift = 0; shift < 32; shift += 8)
            key.push_back(static_cast<std::uint8_t>(part >> shift));
    }
    return key;
}

}  // namespace

XString PackSendData(ByteView data) {
    // The sealed bytes need a variable of their own, because EncodeSendData changes them in place.
    Bytes sealed = Seal(Compressor::Compress(data));
    return EncodeSendData(sealed);
}

Bytes UnpackReceivedData(const Text& text) {
    return Compressor::Expand(Unseal(DecodeReceivedData(text)));
}

XString EncodeSendData(std::span<std::uint8_t> bytes) {
    Encrypter::Encode(bytes, Key());
    return XString(Base64::Encode(bytes));
}

Bytes DecodeReceivedData(const Text& text) {
    std::optional<Bytes> bytes = Base64::Decode(text);
    if (!bytes) throw port::FormatException(u"no Base64 text");
    Encrypter::Decode(*bytes, Key());
    return *std::move(bytes);
}

}  // namespace tarvex::IntentUtil
