/*
 * Converts between bytes and printable text: URL escapes, Base64 and MD5 digests. The URL
 * functions take the UTF-8 bytes of a text from StringEx::GetBytes and rebuild a Text with
 * Text::FromUtf8. Base64 moves 24 bits at a time between three bytes and four characters, and MD5
 * feeds a padded copy of its input block by block through one running state.
 */
#include "base/port/strings/Encoding.h"

#include "base/port/strings/JString.h"

#include <array>
#include <bit>
#include <cmath>
#include <cstring>

namespace port {
namespace {

int HexDigit(int byte) {
    if (byte >= '0' && byte <= '9') return byte - '0';
    const int lower = byte | 0x20;
    return lower >= 'a' && lower <= 'f' ? lower - 'a' + 10 : -1;
}

/// Two digits, or one with a blank beside it.
int HexByte(int first, int second) {
    const int high = HexDigit(first), low = HexDigit(second);
    // A blank gives -1 as a digit, so the other digit has to stand alone: "% 5" is 5. Two blanks
    // still give -1.
    if (first == ' ') return low;
    if (second == ' ') return high;
    return high < 0 || low < 0 ? -1 : high * 16 + low;
}

}  // namespace

Text URLEncoder::Encode(const Text& text, const Text& encoding) {
    std::string encoded;
    for (const std::uint8_t byte : StringEx::GetBytes(text, encoding)) {
        if (byte == ' ') {
            encoded += '+';
        } else if (byte != '\0' && std::strchr("*-._", byte)) {
            encoded += static_cast<char>(byte);
        } else {
            encoded += {'%', "0123456789ABCDEF"[byte >> 4], "0123456789ABCDEF"[byte & 15]};
        }
    }
    return Text::FromUtf8(encoded);
}

Text URLDecoder::Decode(const Text& text, const Text& encoding) {
    const Bytes encoded = StringEx::GetBytes(text, encoding);
    std::string decoded;
    for (std::size_t i = 0; i < encoded.size(); ++i) {
        int byte = encoded[i] == '+' ? ' ' : encoded[i];
        if (byte == '%') {
            // An escape cut off by the end of the text fails like one with wrong digits. The
            // decoded byte isn't looked at again, so "%2B" stays a plus.
            byte = i + 2 < encoded.size() ? HexByte(encoded[i + 1], encoded[i + 2]) : -1;
            if (byte < 0) throw FormatException(Concat(u"incomplete escape in ", text));
            i += 2;
        }
        decoded += static_cast<char>(byte);
    }
    return Text::FromUtf8(decoded);
}

}  // namespace port

namespace tarvex {
namespace {

constexpr std::string_view kBase64 = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

using Md5State = std::array<std::uint32_t, 4>;

/// One block of RFC 1321.
void AddMd5Block(Md5State& state, const std::uint8_t* block) {
    static constexpr int kShifts[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};
    static const auto kSines = [] {
        std::array<std::uint32_t, 64> sines;
        for (int i = 0; i < 64; ++i) {
            sines[i] = static_cast<std::uint32_t>(std::floor(std::fabs(std::sin(i + 1.0)) * 4294967296.0));
        }
        return sines;
    }();

    std::array<std::uint32_t, 16> words;
    for (int i = 0; i < 16; ++i) {
        const std::uint8_t* byte = block + i * 4;
        // Least significant byte first; the cast keeps the top byte out of an int's sign bit.
        words[i] = byte[0] | byte[1] << 8 | byte[2] << 16 | static_cast<std::uint32_t>(byte[3]) << 24;
    }
    // These are copies: state keeps the values from before the block, which are added back at the
    // end.
    auto [a, b, c, d] = state;
    for (int i = 0; i < 64; ++i) {
        const int round = i / 16;
        const std::uint32_t mixed[] = {(b & c) | (~b & d), (d & b) | (~d & c), b ^ c ^ d, c ^ (b | ~d)};
        const int word[] = {i, 5 * i + 1, 3 * i + 5, 7 * i};
        const std::uint32_t sum = a + mixed[round] + kSines[i] + words[word[round] % 16];
        // The order matters: sum holds what is needed of the old a, and c must copy b before b
        // changes.
        a = d;
        d = c;
        c = b;
        b += std::rotl(sum, kShifts[round][i % 4]);
    }
    state = {state[0] + a, state[1] + b, state[2] + c, state[3] + d};
}

}  // namespace

Text Base64::Encode(ByteView bytes) {
    std::string text;
    for (std::size_t i = 0; i < bytes.size(); i += 3) {
        const std::size_t count = std::min<std::size_t>(bytes.size() - i, 3);
        std::uint32_t group = 0;
        for (std::size_t k = 0; k < 3; ++k) {
            group = group << 8 | (k < count ? bytes[i + k] : 0);
        }
        for (std::size_t k = 0; k < 4; ++k) {
            // n bytes fill n + 1 characters and "=" the rest: the single byte 0x4D makes the group
            // 0x4D0000 and the text "TQ==".
            text += k <= count ? kBase64[group >> (18 - 6 * k) & 63] : '=';
        }
    }
    return Text::FromUtf8(text);
}

std::optional<Bytes> Base64::Decode(const Text& text) {
    Bytes bytes;
    std::uint32_t group = 0;
    int count = 0;    // characters of the group
    int padding = 0;  // "=" at its end
    for (const char16_t unit : text) {
        if (unit == u' ' || (unit >= u'\t' && unit <= u'\r')) continue;
        const std::size_t value =
            unit < 0x80 ? kBase64.find(static_cast<char>(unit)) : std::string_view::npos;
        if (unit == u'=') {
            // padding isn't reset with the group, so a padded group has to be the last one: a
            // further "=" fails here, a further letter below.
            if (count < 2) return std::nullopt;
            ++padding;
        } else if (value == std::string_view::npos || padding > 0) {
            return std::nullopt;
        }
        group = group << 6 | (unit == u'=' ? 0 : static_cast<std::uint32_t>(value));
        if (++count < 4) continue;
        // Each "=" drops one byte from the end: "TQ==" has padding 2, so the loop runs for shift
        // 16 alone and gives 0x4D.
        for (int shift = 16; shift >= padding * 8; shift -= 8) {
            bytes.push_back(static_cast<std::uint8_t>(group >> shift));
        }
        group = 0;
        count = 0;
    }
    if (count != 0) return std::nullopt;
    return bytes;
}

Text MD5::GetValue(ByteView bytes) {
    Bytes padded(bytes.begin(), bytes.end());
    padded.push_back(0x80);
    // Leaves room for the 0x80 and eight length bytes, rounded up to whole blocks: 55 input bytes
    // fit into 64, but 56 need 128.
    padded.resize((padded.size() + 8 + 63) / 64 * 64);
    // The length counts bits, lowest byte first: three input bytes give 24, stored as 0x18 and
    // seven zeros.
    for (std::size_t i = 0; i < 8; ++i) {
        padded[padded.size() - 8 + i] =
            static_cast<std::uint8_t>(static_cast<std::uint64_t>(bytes.size()) * 8 >> 8 * i);
    }

    Md5State state{0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476};
    for (std::size_t i = 0; i < padded.size(); i += 64) {
        AddMd5Block(state, padded.data() + i);
    }
    std::string digits;
    for (const std::uint32_t word : state) {
        for (int i = 0; i < 4; ++i) {
            const std::uint32_t byte = word >> 8 * i & 255;
            digits += {"0123456789abcdef"[byte >> 4], "0123456789abcdef"[byte & 15]};
        }
    }
    return Text::FromUtf8(digits);
}

}  // namespace tarvex
