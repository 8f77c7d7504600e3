#include "base/app/saving/SaveRecorder.h"

#include "base/app/IApplication.h"
#include "base/app/OnlineServices.h"
#include "base/port/UiThread.h"

#include <utility>

namespace tarvex {
namespace {

/// The services hear of the end of every save that has begun.
template <class Step>
auto EndSaveOnError(Step step) {
    try {
        return step();
    } catch (const std::exception&) {
        RunOnUiThread([] { OnlineServices::GetInstance().OnSaveGameEnd(); });
        throw;
    }
}

}  // namespace

void SaveRecorder::Lock() {
    const JThread self = JThread::CurrentThread();
    std::unique_lock lock(mutex_);
    free_.wait(lock, [&] { return lockThreadCount_ == 0 || lockThread_ == self; });
    lockThread_ = self;
    ++lockThreadCount_;
}

void SaveRecorder::Unlock(bool forced) {
    {
        const std::lock_guard lock(mutex_);
        if (--lockThreadCount_ < 1 || forced) {
            lockThread_ = {};
            lockThreadCount_ = 0;
            free_.notify_all();
        }
    }
    if (forced) RunReservedSaves();
}

void SaveRecorder::Finish() {
    RunReservedSaves();
    saver_.Finish();
}

void SaveRecorder::RunReservedSaves() {
    for (const bool automatic : {false, true}) {
        if (!std::exchange(saveReserve_[automatic], false)) continue;
        try {
            SaveNow(automatic);
        } catch (const std::exception& e) {
            SnapshotSaver::TellFailure(e);
        }
    }
}

void SaveRecorder::SaveGame(bool automatic, bool immediate) {
    RunOnUiThread([&] {
        const IApplication* app = IApplication::GetCurrentApp();
        if (immediate || (app && app->IsTermination())) {
            SaveNow(automatic);
        } else {
            saveReserve_[automatic] = true;
        }
    });
}

void SaveRecorder::SaveSystem() {
    RunOnUiThread([&] { OnSaveSystem(); });
}

void SaveRecorder::SaveNow(bool automatic) {
    {
        Lock();
        const Finally unlock([&] { Unlock(false); });
        if (!automatic) CancelAutoSave();
        OnSaveGame(automatic);
    }
    if (IApplication* app = IApplication::GetCurrentApp()) app->StartAsyncConnectThread();
}

void SaveRecorder::Save(bool automatic, SnapshotSaver::Routines routines, std::function<void()> written,
                        std::function<void()> ended) {
    routines.pack = [this, pack = std::move(routines.pack)] {
        OnlineServices::GetInstance().OnSaveGameBegin();
        return EndSaveOnError([&] {
            PreSaveGame();
            return pack();
        });
    };
    routines.write = [=, this, write = std::move(routines.write)](Bytes record) {
        EndSaveOnError([&] { write(std::move(record)); });
        RunOnUiThread([&] {
            EndSaveOnError([&] {
                if (written) written();
                PostSaveGame();
            });
            OnlineServices::GetInstance().OnSaveGameEnd();
            if (ended) ended();
        });
    };
    const IApplication* app = IApplication::GetCurrentApp();
    if (automatic && app && !app->IsTermination()) {
        saver_.Start(std::move(routines));
    } else {
        saver_.SaveNow(routines);
    }
}

}  // namespace tarvex
