#pragma once

#include "base/port/Core.h"
#include "base/port/InputStream.h"
#include "base/port/OutputStream.h"

#include <array>
#include <functional>
#include <mutex>
#include <vector>

namespace tarvex {

/// What is counted for the server until it has heard of it. Safe on every thread.
class AccessCounters {
  public:
    enum List { Common, User };

    void Clear();
    void Add(List list, const Text& name, std::int64_t up);
    /// False when there is nothing to tell. The counts, as in "name+1,other-2", stay until `send` has
    /// returned: neither a failure nor a save meanwhile loses one.
    bool Send(List list, const std::function<void(const Text& values)>& send);

    void Write(OutputStream& stream) const;
    void Read(InputStream& stream);

  private:
    struct AccessCount {
        Text name_;
        std::int64_t value_ = 0;
    };

    mutable std::mutex lock_;
    std::array<std::vector<AccessCount>, 2> counters_;
};

}  // namespace tarvex
