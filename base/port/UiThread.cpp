#include "base/port/UiThread.h"

namespace tarvex {
namespace {

std::function<void(const Job&, bool)>& Runner() {
    static auto& runner = *new std::function<void(const Job&, bool)>;
    return runner;
}

}  // namespace

void RunOnUiThread(const Job& job, bool wait) {
    if (Runner())
        Runner()(job, wait);
    else
        job();
}

void SetUiThreadRunner(std::function<void(const Job&, bool)> runner) {
    Runner() = std::move(runner);
}

}  // namespace tarvex
