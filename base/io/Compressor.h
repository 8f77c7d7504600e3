#pragma once

#include "base/port/Bytes.h"

/// A static Huffman code that carries its tree. Any thread.
namespace tarvex::Compressor {

/// Nothing stays nothing.
Bytes Compress(ByteView data);
/// Throws ArgumentException for fewer than 4 bytes and IndexOutOfRangeException for damaged data.
Bytes Expand(ByteView data);

}  // namespace tarvex::Compressor
