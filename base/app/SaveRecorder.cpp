/*
 * Runs saves at once or reserves them, one flag for manual and one for automatic saves. SaveNow
 * holds the lock around the derived class's hooks; Save then either starts the saver or has it
 * write directly. Reserved saves run on a forced Unlock and in Finish.
 */
#include "base/app/SaveRecorder.h"

#include "base/app/IApplication.h"
#include "base/app/OnlineServices.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/port/Log.h"
#include "base/port/UiThread.h"

#include <utility>

namespace tarvex {

void SaveRecorder::Lock() {
    const JThread self = JThread::CurrentThread();
    std::unique_lock lock(mutex_);
    // The owning thread passes straight through and raises the count, so Lock may be nested; other
    // threads wait until the count is 0.
    free_.wait(lock, [&] { return lockThreadCount_ == 0 || lockThread_ == self; });
    lockThread_ = self;
    ++lockThreadCount_;
}

void SaveRecorder::Unlock(bool forced) {
    {
        const std::lock_guard lock(mutex_);
        // A forced call drops all nested levels at once, whatever the count.
        if (--lockThreadCount_ < 1 || forced) {
            lockThread_ = {};
            lockThreadCount_ = 0;
            free_.notify_all();
        }
    }
    // Outside the block because SaveNow locks mutex_ again, which would deadlock while it is held.
    if (forced) RunReservedSaves();
}

void SaveRecorder::Finish() {
    // Comes first, since a reserved save may still use the saver.
    RunReservedSaves();
    saver_.Finish();
}

void SaveRecorder::RunReservedSaves() {
    for (const bool automatic : {false, true}) {
        // Cleared before saving, so a failed save isn't repeated. Several requests of one kind
        // before this point become a single save.
        if (!std::exchange(saveReserve_[automatic], false)) continue;
        try {
            SaveNow(automatic);
        } catch (const std::exception& e) {
            Log::Error(u"The game wasn't saved", e);
            if (!automatic) TarvexPlugin::ShowToast(port::Describe(e));
        }
    }
}

void SaveRecorder::SaveGame(bool automatic, bool immediate) {
    RunOnUiThread([&] {
        const IApplication* app = IApplication::GetCurrentApp();
        if (immediate || (app && app->IsTermination())) {
            SaveNow(automatic);
        } else {
            // Once the application is ending, a save is no longer put off.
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
        // Releases the lock even if one of the hooks throws.
        const Finally unlock([&] { Unlock(false); });
        if (!automatic) CancelAutoSave();
        OnlineServices& service = OnlineServices::GetInstance();
        service.OnSaveGameBegin();
        PreSaveGame();
        OnSaveGame(automatic);
        PostSaveGame();
        service.OnSaveGameEnd();
    }
    if (IApplication* app = IApplication::GetCurrentApp()) app->StartAsyncConnectThread();
}

void SaveRecorder::Save(bool automatic, SnapshotSaver::Routines routines) {
    const IApplication* app = IApplication::GetCurrentApp();
    // An automatic save runs through Start only while the application goes on; during termination
    // it is written directly.
    if (automatic && app && !app->IsTermination()) {
        saver_.Start(std::move(routines));
    } else {
        saver_.SaveNow(routines);
    }
}

}  // namespace tarvex
