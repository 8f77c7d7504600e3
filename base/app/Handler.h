#pragma once

#include "base/port/UiThread.h"

#include <cstdint>
#include <mutex>
#include <vector>

namespace tarvex {

/// Runs jobs on the UI thread at a later time. From any thread.
class Handler {
  public:
    Handler() = default;
    Handler(const Handler&) = delete;
    Handler& operator=(const Handler&) = delete;

    bool Post(const Job& job);
    /// At a time of the device's clock, in milliseconds since 1970.
    bool PostAtTime(Job job, std::int64_t uptimeMillis);
    bool PostDelayed(Job job, std::int64_t delayMillis);

    /// Hands over what is due. The application does it in every frame, and while it waits.
    void Run();

  private:
    struct PostData {
        Job start;
        std::int64_t time;
        bool monotonic;  // a delay, which doesn't follow the player's clock
    };

    std::mutex lock_;
    std::vector<PostData> postQueue_;
};

}  // namespace tarvex
