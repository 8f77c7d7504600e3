#pragma once

#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"
#include "base/types/XString.h"
#include "online/http/Wire.h"
#include "online/hub/Gate.h"

#include <deque>
#include <functional>
#include <memory>
#include <mutex>

namespace tarvex {

/// The requests that wait for the server, also for that of a later run. Safe on every thread.
class ConnectQueue {
  public:
    /// To be tried so many times within so many days; -1: without that limit.
    void Add(const Text& url, const Wire::Body& send, int count, int day);
    /// One after the other up to the first failure, unless that is going on. `send` throws when it fails.
    void SendAll(const Text& userId, const std::function<void(const Text& url, const Wire::Body&)>& send);
    int Size() const;

    void Write(OutputStream& stream) const;
    void Read(InputStream& stream);

  private:
    struct ConnectTask {
        XString url_;
        std::optional<Bytes> send_;
        std::int64_t time_ = 0;
        int count_ = 0, dayMax_ = 0, countMax_ = 0;

        bool MayBeTriedAgain() const;
    };

    std::shared_ptr<ConnectTask> First() const;

    mutable std::mutex lock_;
    std::deque<std::shared_ptr<ConnectTask>> tasks_;
    Gate sending_;
};

}  // namespace tarvex
