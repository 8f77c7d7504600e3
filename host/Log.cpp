/*
 * Hands each line to one shared sink, or to standard error while none is set.
 */
#include "host/Log.h"

#include <cstdio>
#include <mutex>

namespace host::log {
namespace {

struct Sink {
    std::mutex lock;
    std::function<void(std::string_view)> write;
};

Sink& TheSink() {
    static Sink sink;
    return sink;
}

}  // namespace

void Line(std::string_view text) {
    Sink& sink = TheSink();
    // Held while the sink runs: lines stay apart, and a sink must not call Line itself.
    const std::lock_guard lock(sink.lock);
    if (sink.write)
        sink.write(text);
    else
        std::fprintf(stderr, "%.*s\n", static_cast<int>(text.size()), text.data());
}

void SetSink(std::function<void(std::string_view)> write) {
    Sink& sink = TheSink();
    const std::lock_guard lock(sink.lock);
    sink.write = std::move(write);
}

}  // namespace host::log
