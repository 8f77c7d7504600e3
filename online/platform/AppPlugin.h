#pragma once

#include "base/port/Core.h"
#include "base/port/Log.h"

// The framework's hooks for a native plug-in. There is none on this platform.

namespace tarvex::framework::AppPlugin {

inline void Init(int /*language*/, bool /*log*/) {}
inline void Finish() {}
inline void LaunchMailer(const Text& /*subject*/, const Text& /*text*/) {
    Log::Info(u"LaunchMailer[Platform Unknown]");
}

}  // namespace tarvex::framework::AppPlugin

namespace tarvex::framework::native::WebBoxPlugin {

inline bool Create() {
    return false;
}
inline void SetViewRect(int /*x*/, int /*y*/, int /*width*/, int /*height*/) {}
inline void LoadUrl(const Text& /*url*/) {}
inline void Dispose() {}
inline bool Visible() {
    return false;
}
inline void SetVisible(bool /*visible*/) {}

}  // namespace tarvex::framework::native::WebBoxPlugin
