/*
 * Holds requests back in connectTaskList_ and sends them once a connection is possible.
 * ConnectAsync stores the finished url, so user id and version are those of the moment of queuing.
 * Connected, which Connect runs after its own request, flushes the list through
 * ExecuteConnectTask.
 */
#include "base/bridge/TarvexPlugin.h"
#include "online/hub/NotifyManager.h"
#include "online/hub/TarvexBase.h"

namespace tarvex {

void TarvexBase::ConnectAsync(const Text& cgi, const Body& send, int count, int day) {
    TarvexBase& hub = GetInstance();
    hub.connectTaskList_.Add(hub.MakeUrl(cgi, send), send, count, day);
}

void TarvexBase::ExecuteConnectTask() {
    if (!login_ || offlineMode_) return;
    connectTaskList_.SendAll(
        GetUserId(), [this](const Text& url, const Body& send) { HttpConnect(url, send, {.check = true}); });
}

void TarvexBase::ExecuteAsyncConnects() {
    const ConnectObject quietly;
    Wire::Try(u"queued requests", [this] { ExecuteConnectTask(); });
}

int TarvexBase::GetAsyncConnectNum() {
    return connectTaskList_.Size();
}

void TarvexBase::Connected(const Text& /*cgi*/, const Body& /*send*/, bool /*split*/) {
    Wire::Try(u"push token", [this] {
        const NotifyManager* notify = NotifyManager::GetInstance();
        if (!notify || !notify->IsPushEnable()) return;
        const Text token = TarvexPlugin::GetGCMRegistrationId();
        // The lock guards gcmId_ but is let go during the request. The token is stored only
        // afterwards, so an exception leaves the old one and the next Connected tries again.
        std::unique_lock lock(lock_);
        if (token.IsEmpty() || token == gcmId_) return;
        lock.unlock();
        ConnectNotificationRegist(token);
        lock.lock();
        gcmId_ = token;
    });
    Wire::Try(u"counters", [this] { ConnectAccessCounter(); });
    Wire::Try(u"queued requests", [this] { ExecuteConnectTask(); });
}

}  // namespace tarvex
