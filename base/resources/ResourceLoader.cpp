/*
 * Collects jobs and runs the incomplete ones in order on one worker, which the calling thread
 * waits for. The overloads for packages wrap LoadPackage in a job that fills the caller's
 * variable, so that variable must live until the job has run. A failed job doesn't stop the next
 * ones and stays incomplete, so another StartLoading tries it again.
 */
#include "base/resources/ResourceLoader.h"

#include "base/io/RecordStore.h"
#include "base/port/JThread.h"
#include "base/port/UiThread.h"
#include "base/resources/ResourceManager.h"

#include <algorithm>

namespace tarvex {
namespace {

constexpr int kPackagedFiles = 1;  // the store whose records they are

Ref<ResourceManager> LoadPackage(const Ref<ResourceManager>& given, const auto& source) {
    const Ref<ResourceManager> package = given ? given : Make<ResourceManager>();
    package->Load(source);
    return package;
}

}  // namespace

void ResourceLoader::Add(Ref<ResourceManager>& field, int record, const Ref<ResourceManager>& package) {
    Add(field, [=] { return LoadPackage(package, RecordStore::ReadRecord(kPackagedFiles, record)); });
}

void ResourceLoader::Add(Ref<ResourceManager>& field, const Text& folder,
                         const Ref<ResourceManager>& package) {
    Add(field, [=] { return LoadPackage(package, folder); });
}

void ResourceLoader::Add(Task task) {
    // Named jobs are matched by name, the others by the address of the variable they fill.
    const auto equal = std::ranges::find_if(tasks_, [&](const Task& other) {
        return task.name ? other.name == task.name : other.field == task.field;
    });
    if (equal == tasks_.end()) {
        tasks_.push_back(std::move(task));
        return;
    }
    // The new job hasn't run yet, so a finished one it replaces no longer counts as progress.
    if (equal->isComplete) --completed_;
    *equal = std::move(task);
}

void ResourceLoader::StartLoading() {
    // A job may need it, as the log does.
    if (IsUiThread()) throw port::InvalidOperationException(u"the thread of the screen can't wait for this");
    const JThread worker([this] {
        for (Task& task : tasks_) {
            if (task.isComplete) continue;
            task.error = nullptr;
            try {
                task.job();
                task.isComplete = true;
                ++completed_;
            } catch (const std::exception&) {
                task.error = std::current_exception();
            }
        }
    });
    worker.Start();
    worker.Join();
    // The first error in list order wins. A job with neither an error nor the complete mark means
    // that the worker left the loop early.
    for (const Task& task : tasks_) {
        if (task.error) std::rethrow_exception(task.error);
        if (!task.isComplete) throw InterruptedException(u"the program is ending");
    }
}

int ResourceLoader::Progress() const noexcept {
    // Two of three jobs give 66; an empty list counts as done.
    return tasks_.empty() ? 100 : completed_ * 100 / static_cast<int>(tasks_.size());
}

}  // namespace tarvex
