/*
 * Turns bytes into Base64 and back, leaving the added zeros in the result.
 */
#include "framework/data/Padded.h"

#include "base/port/strings/Encoding.h"

namespace tarvex::framework {

Text Padded::Encode(Bytes bytes) {
    // Adds two zeros at most: 5 bytes become 7.
    while (bytes.size() % 3 != 1)
        bytes.push_back(0);
    return Base64::Encode(bytes);
}

Bytes Padded::Decode(const Text& text) {
    std::optional<Bytes> bytes = Base64::Decode(text);
    if (!bytes) throw port::FormatException(text);
    return std::move(*bytes);
}

}  // namespace tarvex::framework
