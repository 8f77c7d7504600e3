#include "base/port/JSystem.h"

#include "base/port/JavaPlugin.h"
#include "host/Clock.h"
#include "host/Device.h"

#include <cstdlib>

namespace port {

std::int64_t JSystem::CurrentTimeMillis() {
    return host::clock::NowMs();
}

Text JSystem::GetProperty(const Text& key) {
    return key == u"microedition.platform" || key == u"Platform" ? Text::FromUtf8(host::device::kModel)
                                                                 : nullptr;
}

void JSystem::Exit(int status) {
    std::exit(status);
}

std::int64_t JRuntime::FreeMemory() {
    return JavaPlugin::GetInstance().FreeMemory();
}

std::int64_t JRuntime::TotalMemory() {
    return JavaPlugin::GetInstance().TotalMemory();
}

}  // namespace port
