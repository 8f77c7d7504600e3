#pragma once

#include "base/port/Core.h"

#include <atomic>
#include <functional>
#include <type_traits>
#include <vector>

namespace tarvex {

class ResourceManager;

/// Runs a list of jobs on a worker while the screen goes on, and tells how far it is.
/// Nothing in this game uses it.
class ResourceLoader {
  public:
    /// A job replaces the one of the same name.
    void Add(const Text& name, std::function<void()> job) { Add({name, nullptr, std::move(job)}); }
    /// Fills a variable, unless it holds something already. Replaces the job for the same variable.
    template <class T>
    void Add(Ref<T>& field, std::type_identity_t<std::function<Ref<T>()>> load) {
        Add({nullptr, &field, [&field, load = std::move(load)] {
                 if (!field) field = load();
             }});
    }
    /// The same with a package from a packaged file, by its record, or from a folder. It is loaded into the
    /// given one, else into a new one.
    void Add(Ref<ResourceManager>& field, int record, const Ref<ResourceManager>& package = nullptr);
    void Add(Ref<ResourceManager>& field, const Text& folder, const Ref<ResourceManager>& package = nullptr);

    /// Runs what isn't complete yet, waits for it, and throws the first error. Not on the UI thread.
    void StartLoading();
    /// Percent of the jobs.
    int Progress() const noexcept;

  private:
    struct Task {
        Text name;
        const void* field;
        std::function<void()> job;
        bool isComplete = false;
        std::exception_ptr error = nullptr;
    };
    void Add(Task task);

    std::vector<Task> tasks_;
    std::atomic<int> completed_ = 0;
};

}  // namespace tarvex
