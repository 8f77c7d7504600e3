#include "host/sdl/Signals.h"

#include <atomic>
#include <csignal>
#include <initializer_list>

#include <unistd.h>

namespace host::signals {
namespace {

constexpr unsigned kSecondsToEnd = 30;       // as long as a slow disk may need
constexpr unsigned kSecondsWhenPressed = 3;  // a save that is being written can be completed

std::atomic<int> sent = 0, taken = 0;
std::atomic<bool> ending = false;
static_assert(std::atomic<int>::is_always_lock_free && std::atomic<bool>::is_always_lock_free);

void OnSignal(int) {
    if (sent++ > 0 || ending) alarm(kSecondsWhenPressed);
}

void OnAlarm(int) {
    constexpr char kMessage[] = "The game took too long to end and was stopped.\n";
    [[maybe_unused]] const auto written = write(STDERR_FILENO, kMessage, sizeof kMessage - 1);
    _exit(1);
}

void Handle(int signal, void (*handler)(int)) {
    struct sigaction action {};
    sigaction(signal, nullptr, &action);
    if (action.sa_handler == SIG_IGN) return;  // started by nohup
    action = {};
    action.sa_handler = handler;
    action.sa_flags = SA_RESTART;
    sigaction(signal, &action, nullptr);
}

}  // namespace

void Catch() {
    sent = taken = 0;
    ending = false;
    for (const int signal : {SIGTERM, SIGINT, SIGHUP})
        Handle(signal, OnSignal);
    Handle(SIGALRM, OnAlarm);
    // The call that fails tells of it.
    Handle(SIGPIPE, [](int) {});  // the log's reader has left
    Handle(SIGXFSZ, [](int) {});  // a file grows beyond what the user allows
}

bool Take() {
    return taken.exchange(sent) != sent;
}

void WatchTheEnd() {
    ending = true;
    alarm(kSecondsToEnd);
}

void StopWatching() {
    alarm(0);
}

}  // namespace host::signals
