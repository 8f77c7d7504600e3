#pragma once

#include "base/port/Core.h"
#include "framework/core/FormEngine.h"

#include <atomic>
#include <functional>
#include <vector>

namespace tarvex {
class ResourceManager;
}

namespace tarvex::framework {

/// Loads the game step by step on a worker while the boot form shows how far it is. The form adds the steps
/// in its Init.
class TfBootFormEngine : public FormEngine {
  public:
    using TaskMethod = std::function<void(const Text& name)>;
    enum class SystemLoadings { TarvexService = 1 };

    struct LoadTask {
        TaskMethod Method;
        Text Name = nullptr;  // handed to it
        int Order = 0;
        int Weight = 1;                 // share of the progress
        bool UseSystemLoading = false;  // it starts the online services
    };

    /// Steps of a lower order run first, those of the same in the order of their adding. On the worker.
    void AddLoading(LoadTask task);
    void AddLoading(TaskMethod method, Text name, int order);
    /// A resource package into its slot: from a record of the resource store, or a folder of packaged files.
    void AddLoading(Ref<ResourceManager>& slot, int resRecord, int order);
    void AddLoading(Ref<ResourceManager>& slot, const Text& resDirectory, int order);
    /// In place of the one that is there.
    void AddLoading(SystemLoadings system, int order);
    void RemoveLoading(SystemLoadings system);
    bool ContainsLoading(SystemLoadings system) const;

    int LoadingProgress() const;  // percent
    int AfterLoadWait = 0;        // frames between the end of the last step and the handler
    /// On the UI thread, when all steps are done and the screen has shown it.
    std::function<void()> OnLoadComplete;

    void PreInit() override;
    void PostInit() override;
    bool PreUpdate() override;
    void PostDraw(Graphics& g) override;

  private:
    void Loading();
    /// On the worker, and not because of the network.
    bool IsReadingFiles() const;

    std::vector<LoadTask> task_;      // by order
    std::atomic<int> taskIndex_ = 0;  // the step that runs
    enum : int { Idle, Loaded, Shown };
    std::atomic<int> callLoadComplete_ = Idle;
    std::atomic<bool> isLoading_ = false;
    int afterLoadCount_ = 0;
    bool started_ = false;
};

}  // namespace tarvex::framework
