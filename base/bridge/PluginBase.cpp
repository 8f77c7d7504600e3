/*
 * Turns a worker object into a blocking call by polling it until it stops; a null worker skips the
 * loop and yields null.
 */
#include "base/bridge/PluginBase.h"

#include "base/port/JThread.h"

namespace tarvex {

Text AsyncThread::CallStatic(std::u16string_view type, std::u16string_view method, PlatformValues arguments) {
    const auto worker = PluginBase::CallStatic<Ref<PlatformObject>>(type, method, arguments);
    while (PluginBase::Call<bool>(worker, u"isRunning")) {
        JThread::Sleep(1);
    }
    return PluginBase::Call<Text>(worker, u"getResult");
}

}  // namespace tarvex
