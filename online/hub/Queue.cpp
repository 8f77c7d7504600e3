#include "base/bridge/TarvexPlugin.h"
#include "base/port/time/ClockTime.h"
#include "online/hub/NotifyManager.h"
#include "online/hub/TarvexBase.h"

namespace tarvex {

void TarvexBase::ConnectAsync(const Text& cgi, const Body& send, int count, int day) {
    constexpr int kMost = 100;  // both are saved as a byte
    TarvexBase& hub = GetInstance();
    const auto task = std::make_shared<ConnectTask>(ConnectTask{.url_ = hub.MakeUrl(cgi, send),
                                                                .send_ = Wire::Copy(send),
                                                                .time_ = ClockTime::GetTime(),
                                                                .dayMax_ = std::min(day, kMost),
                                                                .countMax_ = std::min(count, kMost)});
    const std::lock_guard lock(hub.lock_);
    hub.connectTaskList_.push_back(task);
}

void TarvexBase::ExecuteConnectTask() {
    if (!login_ || offlineMode_ || sendingTasks_.exchange(true)) return;
    const Finally end([this] { sendingTasks_ = false; });
    while (SendFirstTask()) {
    }
}

/// It stays in the queue while it is under way, so that a save meanwhile keeps it.
bool TarvexBase::SendFirstTask() {
    constexpr std::int64_t kDayMs = 86'400'000;
    std::unique_lock lock(lock_);
    if (connectTaskList_.empty()) return false;
    const std::shared_ptr<ConnectTask> task = connectTaskList_.front();
    Text url = task->url_;
    if (!url.Contains(u"&userid=")) url = Concat(url, u"&userid=", Wire::Escape(userId_));
    lock.unlock();

    bool sent = false, inMaintenance = false;
    try {
        HttpConnect(url, task->send_, {.check = true});
        sent = true;
    } catch (const std::exception& error) {
        const auto* reply = dynamic_cast<const ErrorReplyException*>(&error);
        inMaintenance = reply && reply->Code == ErrorCode::ERROR_MAINTENANCE;
    }

    lock.lock();
    if (std::erase(connectTaskList_, task) == 0 || sent) return sent;
    if (!inMaintenance) task->count_++;
    const bool hasTime = task->dayMax_ == -1 || (ClockTime::GetTime() - task->time_) / kDayMs < task->dayMax_;
    const bool hasTries = task->countMax_ == -1 || task->count_ < task->countMax_;
    if (inMaintenance || (hasTime && hasTries)) connectTaskList_.push_back(task);
    return false;
}

void TarvexBase::ExecuteAsyncConnects() {
    const ConnectObject quietly;
    Wire::Try(u"queued requests", [this] { ExecuteConnectTask(); });
}

int TarvexBase::GetAsyncConnectNum() {
    const std::lock_guard lock(lock_);
    return static_cast<int>(connectTaskList_.size());
}

void TarvexBase::Connected(const Text& /*cgi*/, const Body& /*send*/, bool /*split*/) {
    Wire::Try(u"push token", [this] {
        const NotifyManager* notify = NotifyManager::GetInstance();
        if (!notify || !notify->IsPushEnable()) return;
        const Text token = TarvexPlugin::GetGCMRegistrationId();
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
