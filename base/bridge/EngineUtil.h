#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "host/Gpu.h"

#include <cstdint>

/// Nothing in this game uses it.
namespace tarvex::EngineUtil {

/// Whether the host is at least of that version. Only as many parts are compared as both have.
bool CheckEngineVersion(const Text& version);

/// As a PNG file. UI thread.
Bytes EncodeToPNG(host::gpu::TextureId texture);
/// Gives a texture the picture and the size of a PNG or JPEG file. False, and nothing changes, when it is
/// neither. UI thread.
bool LoadImage(host::gpu::TextureId texture, ByteView data);
/// Writes the screen into a PNG file, as the frame leaves it.
void CaptureScreenshot(const Text& path);

// Bytes of a collected heap, which this host has not.
constexpr std::int64_t GetManagedHeapSize() {
    return 0;
}
constexpr std::int64_t GetManagedUsedSize() {
    return 0;
}

}  // namespace tarvex::EngineUtil
