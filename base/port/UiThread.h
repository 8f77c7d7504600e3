#pragma once

#include <concepts>
#include <functional>
#include <optional>
#include <type_traits>

namespace tarvex {

using Job = std::function<void()>;

/// Runs the job on the thread that owns all objects: at once when this is it, else at its next frame. With
/// wait, returns after the job and throws what the job threw.
void RunOnUiThread(const Job& job, bool wait = true);

/// For a job with a result: always waits.
template <std::invocable F>
requires(!std::is_void_v<std::invoke_result_t<F>>) auto RunOnUiThread(F&& job) {
    std::optional<std::decay_t<std::invoke_result_t<F>>> result;
    RunOnUiThread(Job([&] { result.emplace(job()); }), true);
    return std::move(*result);
}

/// False before there is an application.
bool IsUiThread();

/// The application tells how, on that thread; until then every job runs at once.
void SetUiThreadRunner(std::function<void(const Job& job, bool wait)> runner);

}  // namespace tarvex
