#pragma once

#include "base/port/Core.h"
#include "base/port/Everywhere.h"

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>

namespace port {

class JRunnable {
  public:
    virtual ~JRunnable() = default;
    virtual void Run() = 0;
};

/// Thrown by the sleep of a thread that somebody interrupts.
PORT_EXCEPTION(InterruptedException, Exception);

/// A handle to a thread; copies mean the same one. The thread runs on when its handles are gone, and ends
/// when its body returns or, once the program is ending, in its next Sleep.
class JThread {
  public:
    static constexpr int NORM_PRIORITY = 0;
    static constexpr int MAX_PRIORITY = 1;
    static constexpr int MIN_PRIORITY = 2;

    /// Without a thread: Start and Interrupt do nothing.
    JThread() noexcept = default;
    explicit JThread(std::function<void()> body);
    explicit JThread(const Ref<JRunnable>& target);

    /// Throws InvalidOperationException the second time.
    void Start() const;
    /// Where the system has no thread left, the body runs here and now: for what is short and mustn't fail.
    void StartOrRun() const;
    /// Wakes it from its sleep, or from the next one, by an InterruptedException.
    void Interrupt() const;
    /// Waits until it has ended.
    void Join() const;

    int GetPriority() const noexcept;
    /// Kept for whoever asks; the system gives all threads the same.
    void SetPriority(int priority);

    explicit operator bool() const noexcept { return state_ != nullptr; }
    friend bool operator==(const JThread&, const JThread&) noexcept = default;

    static JThread CurrentThread();
    static bool IsCurrentThread(const JThread& thread) { return thread && thread == CurrentThread(); }
    static void Sleep(std::int64_t millis);
    static void Yield();

    /// The application is ending: wakes the sleepers and stops every thread started here in its next Sleep,
    /// also those that are still to start. Returns whether all of them ended within the time.
    static bool StopAll(std::int64_t millis);
    /// Another application begins: new threads run. What was told to stop stops all the same.
    static void AllowAll() noexcept { abort_ = false; }
    /// Whether this thread is to stop.
    static bool IsStopping() noexcept;

  private:
    struct State;
    explicit JThread(std::shared_ptr<State> state) noexcept : state_(std::move(state)) {}

    static inline std::atomic<bool> abort_ = false;
    std::shared_ptr<State> state_;
};

}  // namespace port

EVERYWHERE(using port::InterruptedException);
EVERYWHERE(using port::JRunnable);
EVERYWHERE(using port::JThread);
