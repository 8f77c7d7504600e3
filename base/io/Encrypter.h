#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"

/// Hides record files and packaged data from a casual look by a repeating key. It protects nothing. Any
/// thread.
namespace tarvex::Encrypter {

/// The current key, which the application sets at start-up. An empty key throws ArgumentException.
void SetEncryptionKey(Bytes key);
void PushEncryptionKey(Bytes key);
/// Without a push before it, the key stays.
void PopEncryptionKey();
Bytes GetEncryptionKey();

/// Remembers the current key, and makes the remembered one current again.
void BackupKey();
void RestoreKey();

/// In place, by the current key or a given one. Decoding is the same operation.
void Encode(std::span<std::uint8_t> bytes);
void Encode(std::span<std::uint8_t> bytes, ByteView key);
inline void Decode(std::span<std::uint8_t> bytes) {
    Encode(bytes);
}
inline void Decode(std::span<std::uint8_t> bytes, ByteView key) {
    Encode(bytes, key);
}

/// A key as key files have it: hexadecimal 32-bit numbers between commas, each of them four bytes, lowest
/// first.
Bytes ParseKey(const Text& text);

}  // namespace tarvex::Encrypter
