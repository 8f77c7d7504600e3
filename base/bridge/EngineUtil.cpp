/*
 * Compares engine versions, turns textures into PNG files and back, and has the host save the
 * screen. The picture functions work between the host's image coder and its textures and keep no
 * state.
 */
#include "base/bridge/EngineUtil.h"

#include "base/port/Log.h"
#include "base/port/strings/JNumber.h"
#include "host/Device.h"
#include "host/Images.h"
#include "host/Program.h"

#include <algorithm>

namespace tarvex {

using host::gpu::TextureId;

namespace {

/// "2018.4.2f1": 2018, 4 and 2.
std::vector<int> Parts(const Text& version) {
    const Text text = version.Trim();
    // The text ends at the first character that is neither a digit nor a dot, so a suffix such as
    // "f1" never reaches the number parser.
    const auto end = std::find_if_not(text.begin(), text.end(),
                                      [](char16_t c) { return (c >= u'0' && c <= u'9') || c == u'.'; });
    std::vector<int> parts;
    for (const Text& part : text.Substring(0, static_cast<int>(end - text.begin())).Split(u".")) {
        parts.push_back(Parse<std::int32_t>(part));
    }
    return parts;
}

}  // namespace

bool EngineUtil::CheckEngineVersion(const Text& version) {
    std::vector<int> running = Parts(Text::FromUtf8(host::device::kEngineVersion)), given = Parts(version);
    // Vectors compare part by part from the left. A host of 2018.4.2 passes "2018.4", as both are
    // cut to 2018 and 4, but fails "2019", where 2018 stands against 2019.
    const std::size_t common = std::min(running.size(), given.size());
    running.resize(common);
    given.resize(common);
    return running >= given;
}

Bytes EngineUtil::EncodeToPNG(TextureId texture) {
    const int width = host::gpu::Width(texture), height = host::gpu::Height(texture);
    return host::images::EncodePng({width, height, host::gpu::ReadPart(texture, {0, 0, width, height})});
}

bool EngineUtil::LoadImage(TextureId texture, ByteView data) {
    // Decoding comes first, so unreadable data leaves the texture untouched. The resize must then
    // precede the write, whose rectangle has the picture's size.
    const std::optional<host::Bitmap> picture = host::images::Decode(data);
    if (!picture) return false;
    host::gpu::Resize(texture, picture->width, picture->height);
    host::gpu::WritePart(texture, {0, 0, picture->width, picture->height}, picture->pixels);
    return true;
}

void EngineUtil::CaptureScreenshot(const Text& path) {
    Log::Info(Concat(u"[EngineUtil.CaptureScreenshot] host::program::SaveScreenshot ", path));
    host::program::SaveScreenshot(path.ToUtf8());
}

}  // namespace tarvex
