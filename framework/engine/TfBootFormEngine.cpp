/*
 * Runs the boot steps one after another on a worker thread and calls OnLoadComplete on the UI
 * thread afterwards. PreInit clears the state of an earlier boot, the form then adds its steps,
 * and PostInit weighs them and starts the worker. From there the threads share task_, which has no
 * lock and so must stay unchanged while the worker runs, and a few atomics. The worker sets
 * Loaded, PostDraw turns that into Shown, and PreUpdate waits AfterLoadWait frames before the
 * handler. An exception in a step ends the run: the player sees a message and the program
 * terminates.
 */
#include "framework/engine/TfBootFormEngine.h"

#include "base/app/IApplication.h"
#include "base/app/dialogs/Dialog.h"
#include "base/io/RecordStore.h"
#include "base/port/Config.h"
#include "base/port/JThread.h"
#include "base/port/Log.h"
#include "base/port/TarvexException.h"
#include "base/port/UiThread.h"
#include "base/resources/ResourceManager.h"
#include "base/text/Language.h"
#include "framework/core/ServiceHub.h"
#include "framework/core/TfAppData.h"
#include "framework/core/TfFormBase.h"
#include "framework/data/TfSaveManager.h"
#include "host/Clock.h"
#include "host/Program.h"

#include <algorithm>
#include <utility>

namespace tarvex::framework {
namespace {

constexpr int kResourceStore = 1;
// A step of order 0 runs before the service, while one of order 1 that is added later runs after
// it.
constexpr int kServiceOrder = 1;

/// Loads on this thread and hands the package over when it is whole.
template <class Load>
void LoadPackage(Ref<ResourceManager>& slot, Load load) {
    // The slot changes only after the load has succeeded; if it throws, the slot keeps what it
    // had. The lambda borrows the local package by reference, so it has to run before this
    // function returns.
    auto package = Make<ResourceManager>();
    load(*package);
    RunOnUiThread([&] { slot = std::move(package); });
}

/// Tells at once when saves can't be written. Those that are there can still be played.
void SaveSystemOrExplain() {
    // Only an IOException ends here, and the boot then completes as usual. Anything else goes on
    // to Loading and counts as a failed step.
    try {
        TfAppData::SaveSystem();
    } catch (const port::IOException& error) {
        Log::Error(u"The first save", error);
        const Text message = Concat(Language::LT(u"セーブに失敗しました"), u"<br>", error.Message());
        RunOnUiThread([message] { Dialog::Ask(Dialog::DIALOG_INFO, u"エラー", message); });
    }
}

// Rethrows the stored exception to learn its type: a TarvexException brings its own text for the
// player, any other std::exception leaves the general one.
void Fail(const std::exception_ptr& error) {
    host::program::NoteFailure();
    Text message = u"エラーが発生しました。";
    try {
        std::rethrow_exception(error);
    } catch (const TarvexException& e) {
        message = e.DisplayMessage();
    } catch (const std::exception&) {
    }
    Dialog::Ask(Dialog::DIALOG_INFO, u"エラー", message);
    TfFormBase::app_().Terminate();
}

}  // namespace

// --- Steps -------------------------------------------------------------------------------------------------

void TfBootFormEngine::AddLoading(LoadTask task) {
    // The upper bound puts a step behind those of equal order: with 1, 5, 5 in the list, a new 5
    // becomes the last and a 3 goes between 1 and 5. The search relies on task_ being sorted, so
    // steps must enter through here.
    const auto place = std::ranges::upper_bound(task_, task.Order, {}, &LoadTask::Order);
    task_.insert(place, std::move(task));
}

void TfBootFormEngine::AddLoading(TaskMethod method, Text name, int order) {
    AddLoading(LoadTask{std::move(method), std::move(name), order});
}

void TfBootFormEngine::AddLoading(Ref<ResourceManager>& slot, int resRecord, int order) {
    // Holds the slot by reference, so whoever owns the slot must outlive the load.
    const auto load = [&slot, resRecord](const Text& file) {
        LoadPackage(slot, [&](ResourceManager& package) {
            Bytes archive = RecordStore::ReadRecord(kResourceStore, resRecord);
            // Without a record the package is loaded by its file name instead. If images, seb and
            // sound are all empty after that, nothing was found, and the throw makes the step fail
            // rather than hand over an empty package.
            if (archive.empty()) {
                package.Load(RecordStore::GetResourceFile(resRecord));
                if (package.img.empty() && package.seb.empty() && package.sound.empty())
                    throw port::IOException(u"neither the file nor its folder is there");
                return;
            }
            package.SetFolderName(file);
            package.Load(std::move(archive));
        });
    };
    AddLoading(load, RecordStore::GetFileName(kResourceStore, resRecord), order);
}

void TfBootFormEngine::AddLoading(Ref<ResourceManager>& slot, const Text& resDirectory, int order) {
    const auto load = [&slot](const Text& name) {
        LoadPackage(slot, [&](ResourceManager& package) { package.Load(name); });
    };
    AddLoading(load, resDirectory, order);
}

void TfBootFormEngine::AddLoading(SystemLoadings system, int order) {
    // Removing first keeps it to one service step, so a form can call this again to move the step
    // to another order. The weight of 1 is provisional, as PostInit sets the real one.
    RemoveLoading(system);
    AddLoading(
        LoadTask{[](const Text&) { ServiceHub::GetInstance().Start(); }, u"TarvexService", order, 1, true});
}

void TfBootFormEngine::RemoveLoading(SystemLoadings /*system*/) {
    std::erase_if(task_, [](const LoadTask& task) { return task.UseSystemLoading; });
}

bool TfBootFormEngine::ContainsLoading(SystemLoadings /*system*/) const {
    return std::ranges::any_of(task_, &LoadTask::UseSystemLoading);
}

// Counts finished steps by weight, and the service step also by its own percentage. With the
// service first at weight 3, half started, and three files of weight 1, done is 3 * 50 / 100 = 1
// and the result 100 / 6 = 16. A total of 0 gives 100 instead of a division by zero.
int TfBootFormEngine::LoadingProgress() const {
    const int index = taskIndex_;
    int total = 0, done = 0;
    for (int i = 0; i < static_cast<int>(task_.size()); i++) {
        const LoadTask& task = task_[static_cast<std::size_t>(i)];
        total += task.Weight;
        if (i < index) done += task.Weight;
        if (i == index && task.UseSystemLoading)
            done += task.Weight * ServiceHub::GetInstance().GetStartProgress() / 100;
    }
    return total < 1 ? 100 : done * 100 / total;
}

// --- The boot form's steps ---------------------------------------------------------------------------------

void TfBootFormEngine::PreInit() {
    // The game boots again: the form adds its steps anew.
    if (std::exchange(started_, false)) task_.clear();
    callLoadComplete_ = Idle;
    afterLoadCount_ = 0;

    TfSystemData& system = *Checked(TfSaveManager::GetInstance()).System();
    ServiceHub& service = ServiceHub::GetInstance();
    service.Init(Config::APPLI_VERSION, port::At(system.sysBins, TfSystemData::SYSBIN_TARVEX_SERVICE));
    // The stored version only rises: 100 becomes 120 under program version 120, but 130 stays.
    if (system.Version < Config::APPLI_VERSION) system.Version = Config::APPLI_VERSION;
    if (service.AutoConnect() && !ContainsLoading(SystemLoadings::TarvexService))
        AddLoading(SystemLoadings::TarvexService, kServiceOrder);
}

void TfBootFormEngine::PostInit() {
    // The service takes as much of the progress as everything else together.
    int weight = 0;
    // Files of weight 1, 1 and 2 give the service 4 of 8, which is half. Offline it counts 1 of 5.
    for (const LoadTask& task : task_)
        weight += task.UseSystemLoading ? 0 : task.Weight;
    for (LoadTask& task : task_) {
        if (task.UseSystemLoading) task.Weight = ServiceHub::GetInstance().OfflineMode() ? 1 : weight;
    }
    // Without steps no worker starts, and OnLoadComplete is not called.
    if (task_.empty()) return;
    taskIndex_ = 0;
    started_ = isLoading_ = true;
    // The worker's own reference keeps the engine alive while it loads. At the end that reference
    // moves into a job for the UI thread, so that the worker is not the one to drop it.
    const JThread thread([this, hold = shared_from_this()]() mutable {
        Loading();
        isLoading_ = false;
        RunOnUiThread([hold = std::exchange(hold, nullptr)] {}, false);
    });
    thread.Start();
}

void TfBootFormEngine::Loading() {
    try {
        for (; taskIndex_ < static_cast<int>(task_.size()); ++taskIndex_) {
            const LoadTask& task = task_[static_cast<std::size_t>(taskIndex_)];
            task.Method(task.Name);
        }
        SaveSystemOrExplain();
        callLoadComplete_ = Loaded;
    } catch (const std::exception& e) {
        // The index stays at the step that threw, which gives the log its name. If the save after
        // the last step threw, the index equals the size and the general name is used.
        const auto step = static_cast<std::size_t>(taskIndex_);
        Log::Error(step < task_.size() ? task_[step].Name : Text(u"Loading"), e);
        RunOnUiThread([error = std::current_exception()] { Fail(error); }, false);
    }
}

bool TfBootFormEngine::IsReadingFiles() const {
    const auto index = static_cast<std::size_t>(taskIndex_.load());
    // Past the last step the worker is still saving, which counts as reading files too.
    return isLoading_ && (index >= task_.size() || !task_[index].UseSystemLoading);
}

void TfBootFormEngine::PostDraw(Graphics& /*g*/) {
    if (callLoadComplete_ == Loaded) callLoadComplete_ = Shown;
}

bool TfBootFormEngine::PreUpdate() {
    // A run that has to repeat itself takes the same number of frames however long the files take.
    if (host::clock::IsVirtual()) TfFormBase::app_().Wait([this] { return !IsReadingFiles(); }, 1);
    if (callLoadComplete_ != Shown) return true;
    // With AfterLoadWait at 2, two updates pass and the third calls the handler.
    if (afterLoadCount_ < AfterLoadWait) {
        afterLoadCount_++;
        return true;
    }
    // Reset before the call, so that the handler runs once for each load.
    callLoadComplete_ = Idle;
    if (OnLoadComplete) OnLoadComplete();
    // The handler may have gone on to another form.
    return Form && Form->IsTop();
}

}  // namespace tarvex::framework
