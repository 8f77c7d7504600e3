/*
 * XORs bytes with a repeating key and keeps the key that is used when a call gives none. The
 * current key, the pushed ones and the backup are shared under one mutex. Keys are checked before
 * they are stored, so the current key is never empty.
 */
#include "base/io/Encrypter.h"

#include "base/port/Core.h"

#include <algorithm>
#include <charconv>
#include <mutex>

namespace tarvex::Encrypter {
namespace {

std::mutex mutex;
Bytes current = {0x5A};
Bytes stored;
std::vector<Bytes> stack;

void RequireKey(ByteView key) {
    if (key.empty()) throw port::ArgumentException(u"empty key");
}

}  // namespace

void SetEncryptionKey(Bytes key) {
    RequireKey(key);
    const std::lock_guard lock(mutex);
    current = std::move(key);
    // Keys pushed earlier are forgotten, so a later pop can't bring them back over the new key.
    stack.clear();
}

void PushEncryptionKey(Bytes key) {
    RequireKey(key);
    const std::lock_guard lock(mutex);
    stack.push_back(std::exchange(current, std::move(key)));
}

void PopEncryptionKey() {
    const std::lock_guard lock(mutex);
    if (stack.empty()) return;
    current = std::move(stack.back());
    stack.pop_back();
}

Bytes GetEncryptionKey() {
    const std::lock_guard lock(mutex);
    return current;
}

void BackupKey() {
    const std::lock_guard lock(mutex);
    stored = current;
}

void RestoreKey() {
    const std::lock_guard lock(mutex);
    if (!stored.empty()) current = stored;
}

void Encode(std::span<std::uint8_t> bytes) {
    // Works on a copy of the key, so the mutex isn't held during the XOR.
    Encode(bytes, GetEncryptionKey());
}

// Each call starts at the key's first byte, so data encoded in pieces matches only if the pieces
// before the last are multiples of the key's length.
void Encode(std::span<std::uint8_t> bytes, ByteView key) {
    if (bytes.empty()) return;
    RequireKey(key);
    while (!bytes.empty()) {
        const std::size_t count = std::min(bytes.size(), key.size());
        for (std::size_t i = 0; i < count; ++i)
            bytes[i] ^= key[i];
        bytes = bytes.subspan(count);
    }
}

Bytes ParseKey(const Text& text) {
    Bytes key;
    for (const Text& part : text.Split(u",")) {
        std::string digits = part.Trim().ToUtf8();
        if (digits.starts_with("0x")) digits.erase(0, 2);
        std::uint32_t number = 0;
        const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number, 16);
        if (error != std::errc() || end != digits.data() + digits.size())
            throw port::FormatException(Concat(u"no hexadecimal number: ", part));
        // "0x11223344" gives the bytes 44 33 22 11.
        for (int shift = 0; shift < 32; shift += 8)
            key.push_back(static_cast<std::uint8_t>(number >> shift));
    }
    return key;
}

}  // namespace tarvex::Encrypter
