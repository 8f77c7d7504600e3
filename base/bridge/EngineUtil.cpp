#include "base/bridge/EngineUtil.h"

#include "base/port/strings/JNumber.h"
#include "host/Device.h"

#include <algorithm>

namespace tarvex {
namespace {

/// "2018.4.2f1": 2018, 4 and 2.
std::vector<int> Parts(const Text& version) {
    const Text text = version.Trim();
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
    const std::size_t common = std::min(running.size(), given.size());
    running.resize(common);
    given.resize(common);
    return running >= given;
}

}  // namespace tarvex
