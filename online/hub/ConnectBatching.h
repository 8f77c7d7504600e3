#pragma once

#include "online/http/Wire.h"

#include <functional>
#include <memory>
#include <mutex>
#include <vector>

namespace tarvex {

/// The routine requests of a run are recorded, and fetched at once in the next one. Safe on every thread.
class ConnectBatching {
  public:
    /// `fetch` asks for all that was recorded last time.
    void Start(const std::vector<Text>& extCgiList, const std::function<Wire::Parts(ByteView)>& fetch);
    void End();
    /// Records it, and gives the reply that is held for it, once.
    std::optional<Wire::Parts> Regist(const Text& url, const Wire::Body& send, bool check, bool split);

  private:
    struct Run;

    std::mutex lock_;
    std::shared_ptr<Run> run_;  // while it is on
    Text log_ = u"";            // of all that was on
};

}  // namespace tarvex
