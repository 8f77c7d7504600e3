#include "online/hub/ConnectQueue.h"

#include "base/io/StreamUtil.h"
#include "base/port/time/ClockTime.h"
#include "online/http/Http.h"

#include <algorithm>

namespace tarvex {

bool ConnectQueue::ConnectTask::MayBeTriedAgain() const {
    constexpr std::int64_t kDayMs = 86'400'000;
    return (dayMax_ == -1 || (ClockTime::GetTime() - time_) / kDayMs < dayMax_) &&
           (countMax_ == -1 || count_ < countMax_);
}

void ConnectQueue::Add(const Text& url, const Wire::Body& send, int count, int day) {
    constexpr int kMost = 100;  // both are saved as a byte
    const auto task = std::make_shared<ConnectTask>(ConnectTask{.url_ = url,
                                                                .send_ = Wire::Copy(send),
                                                                .time_ = ClockTime::GetTime(),
                                                                .dayMax_ = std::min(day, kMost),
                                                                .countMax_ = std::min(count, kMost)});
    const std::lock_guard lock(lock_);
    tasks_.push_back(task);
}

std::shared_ptr<ConnectQueue::ConnectTask> ConnectQueue::First() const {
    const std::lock_guard lock(lock_);
    return tasks_.empty() ? nullptr : tasks_.front();
}

void ConnectQueue::SendAll(const Text& userId,
                           const std::function<void(const Text& url, const Wire::Body&)>& send) {
    const Gate::Pass pass = sending_.TryEnter();
    if (!pass) return;
    // One that is under way stays in the queue, so that a save meanwhile keeps it.
    while (const std::shared_ptr<ConnectTask> task = First()) {
        Text url = task->url_;
        if (!url.Contains(u"&userid=")) url = Concat(url, u"&userid=", Wire::Escape(userId));
        bool sent = false, inMaintenance = false;
        try {
            send(url, task->send_);
            sent = true;
        } catch (const std::exception& error) {
            const auto* reply = dynamic_cast<const ErrorReplyException*>(&error);
            inMaintenance = reply && reply->Code == ErrorCode::ERROR_MAINTENANCE;
        }

        const std::lock_guard lock(lock_);
        const bool wasQueued = std::erase(tasks_, task) > 0;
        if (sent) continue;
        if (!inMaintenance) task->count_++;
        if (wasQueued && (inMaintenance || task->MayBeTriedAgain())) tasks_.push_back(task);
        return;
    }
}

int ConnectQueue::Size() const {
    const std::lock_guard lock(lock_);
    return static_cast<int>(tasks_.size());
}

void ConnectQueue::Write(OutputStream& stream) const {
    using namespace StreamUtil;
    const std::lock_guard lock(lock_);
    WriteInt(stream, static_cast<int>(tasks_.size()));
    for (const auto& task : tasks_) {
        WriteString(stream, task->url_);
        WriteBoolean(stream, task->send_.has_value());
        if (task->send_) WriteBytes(stream, *task->send_);
        WriteLong(stream, task->time_);
        for (const int number : {task->count_, task->dayMax_, task->countMax_})
            WriteByte(stream, std::clamp(number, INT8_MIN, INT8_MAX));
    }
}

void ConnectQueue::Read(InputStream& stream) {
    using namespace StreamUtil;
    const std::lock_guard lock(lock_);
    tasks_.clear();
    for (int left = ReadInt(stream); left > 0; left--) {
        const auto task = std::make_shared<ConnectTask>();
        task->url_ = ReadString(stream);
        if (ReadBoolean(stream)) task->send_ = ReadBytes(stream);
        task->time_ = ReadLong(stream);
        for (int* number : {&task->count_, &task->dayMax_, &task->countMax_})
            *number = ReadByte(stream);
        tasks_.push_back(task);
    }
}

}  // namespace tarvex
