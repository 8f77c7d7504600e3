/*
 * Takes saves from the request to the written record. SaveGame goes straight to SaveNow or sets a
 * flag for RunReservedSaves. SaveNow packs and stores a manual save on the spot, but files an
 * automatic one in request_, which a callback registered with the application later hands to
 * StartAutoSave and its worker. packed_ keeps the newest record, so that SaveForEnd has something
 * to write when the game can't be packed any more. writing_ is set while a worker stores, and
 * whoever packs or cancels has to wait for it.
 */
#include "base/app/saving/SaveRecorder.h"

#include "base/app/IApplication.h"
#include "base/app/OnlineServices.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/port/TarvexException.h"
#include "base/port/UiThread.h"
#include "base/text/Language.h"
#include "host/Clock.h"
#include "host/Dialogs.h"
#include "host/Program.h"

#include <algorithm>
#include <memory>
#include <utility>

namespace tarvex {
namespace {

/// The services hear of the end of every save that has begun.
void TellEnd() {
    RunOnUiThread([] { OnlineServices::GetInstance().OnSaveGameEnd(); });
}

/// Developers see how long an automatic save took.
bool ShowsTimes() {
    return Config::DEBUG && !Config::PTW;
}

}  // namespace

// --- The steps of every save -------------------------------------------------------------------------------

std::shared_ptr<SaveRecorder::Record> SaveRecorder::Pack() {
    OnlineServices::GetInstance().OnSaveGameBegin();
    try {
        OnPreSaveGame();
        // packed_ changes only once PackGame has returned; if it throws, the earlier record stays
        // for SaveForEnd.
        packed_ = std::make_shared<Record>(PackGame());
        return packed_;
    } catch (const std::exception&) {
        // No Store follows a failed pack, so the end is told here.
        TellEnd();
        throw;
    }
}

Text SaveRecorder::Store(int slot, Record& record) {
    Text message;
    try {
        message = WriteSaveGame(slot, record.bytes);
        RunOnUiThread([&] {
            const Temporarily target(Slot, slot);
            OnPostSaveGame();
        });
    } catch (const std::exception&) {
        TellEnd();
        throw;
    }
    // Outside the try, so that a later exception can't tell the end twice.
    TellEnd();
    SaveSystem();
    // SaveForEnd reads this to avoid writing the same record again.
    record.isStored = true;
    return message;
}

void SaveRecorder::TellFailure(const std::exception& error) {
    Log::Error(u"The game wasn't saved", error);
    if (host::program::IsQuitting()) host::program::NoteFailure();
    Tell(Concat(Language::LT(u"セーブに失敗しました"), u"\n", ReasonOf(error)), u"ｴﾗｰ");
}

void SaveRecorder::Tell(const Text& message, const Text& title) {
    RunOnUiThread([&] {
        if (!host::program::IsQuitting()) return TarvexPlugin::ShowToast(message, 1);
        host::dialogs::ShowLast(Language::LT(title).ToUtf8(), message.ToUtf8());
    });
}

/// To the player, unless the caller takes it.
void SaveRecorder::PassOn(const Text& told, Text* message) {
    if (message)
        *message = told;
    else if (told)
        Tell(told);
}

// --- Asking for one ----------------------------------------------------------------------------------------

void SaveRecorder::RunReservedSaves() {
    // Manual first: its CancelAutoSave would drop an automatic request filed before it. Each flag
    // is cleared before its save, so a failed one isn't repeated by itself.
    for (const bool automatic : {false, true}) {
        if (!std::exchange(saveReserve_[automatic], false)) continue;
        try {
            SaveNow(automatic);
        } catch (const std::exception& e) {
            TellFailure(e);
        }
    }
}

void SaveRecorder::SaveGame(bool automatic, bool immediate, Text* message) {
    RunOnUiThread([&] {
        const IApplication* app = IApplication::GetCurrentApp();
        if (immediate || (app && app->IsTermination())) {
            SaveNow(automatic, message);
        } else {
            // Several requests before the next run become one save. The caller's message stays
            // untouched on this way.
            saveReserve_[automatic] = true;
        }
    });
}

void SaveRecorder::SaveSystem() {
    Bytes record;
    int number = 0;
    RunOnUiThread([&] {
        record = PackSystem();
        // Numbered along with the packing, on the UI thread, so a higher number is a newer record.
        // If one thread packs 5 and another packs 6 and writes first, the first finds 5 < 6 below
        // and leaves the file alone.
        number = ++packedSystems_;
    });
    const std::lock_guard lock(systemMutex_);
    if (number < writtenSystem_) return;  // the game went on, and has saved a newer one
    WriteSystem(record);
    writtenSystem_ = number;
}

void SaveRecorder::SaveNow(bool automatic, Text* message) {
    IApplication* app = IApplication::GetCurrentApp();
    Text told;
    {
        Lock();
        const Finally unlock([&] { Unlock(false); });
        // While the application terminates, an automatic save is packed and stored at once like a
        // manual one, but still goes to its own slot.
        if (automatic && app && !app->IsTermination()) {
            RequestAutoSave(GetSaveSlot(true));
        } else {
            // Must come before Pack, because it clears packed_.
            CancelAutoSave();
            const int slot = GetSaveSlot(automatic);
            told = Store(slot, *Pack());
        }
    }
    PassOn(told, message);
    if (app) app->StartAsyncConnectThread();
}

void SaveRecorder::Finish() {
    // A reserved automatic save becomes a request here and can then be packed below without
    // waiting for another update. Its worker may still be writing when this returns.
    RunReservedSaves();
    WaitForWriter();
    if (IsAutoSaving()) StartAutoSave();
}

// --- At the end --------------------------------------------------------------------------------------------

namespace {

/// What the player did there is whole once they have closed. If one can't, there is still what was packed
/// before.
void LeaveScreens() {
    try {
        if (FormManagerBase* forms = FormManagerBase::GetInstance()) forms->LeaveScreens();
    } catch (const std::exception& e) {
        Log::Error(u"A screen doesn't close", e);
    }
}

}  // namespace

SaveRecorderBase::AtEnd SaveRecorder::SaveForEnd(Text* message) {
    if (GetGameState() == GameState::None) return AtEnd::NoGame;
    try {
        WaitForWriter();
        LeaveScreens();
        // Asked only after the screens have closed, since that can turn Covered into Ready.
        const GameState state = GetGameState();
        if (state == GameState::Ready) Pack();
        if (IsOnlySeen()) return AtEnd::Saved;  // its record is there
        if (state == GameState::Ready) DropRequest();
        if (!packed_) return AtEnd::NotSaved;
        // If the game is covered and the last packed record has already been stored, nothing is
        // written and the answer is still Saved.
        PassOn(packed_->isStored ? nullptr : Store(GetSaveSlot(true), *packed_), message);
        return AtEnd::Saved;
    } catch (const std::exception& e) {
        // A caller that gives a message gets the reason in it, and the player is told nothing from
        // here.
        if (!message) {
            TellFailure(e);
        } else {
            Log::Error(u"The game wasn't saved", e);
            *message = ReasonOf(e);
        }
        return AtEnd::NotSaved;
    }
}

void SaveRecorder::PackForEnd() {
    // While a worker writes, packed_ is the record in its hands and stays so.
    if (writing_ || GetGameState() != GameState::Ready) return;
    try {
        Pack();
    } catch (const std::exception& e) {
        Log::Error(u"The game can't be packed", e);
    }
}

// --- While the game goes on --------------------------------------------------------------------------------

void SaveRecorder::RequestAutoSave(int slot) {
    // Replaces a request that still waits; its forms are noted afresh.
    request_ = {slot, {}};
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    for (int i = 0; forms && i < forms->GetFormsNum(); ++i) {
        if (forms->GetForm(i)->IsAlive()) request_->forms.push_back(forms->GetForm(i)->serial_);
    }
    // Runs again until the request is dropped. Say it noted form 7: with 9 above 7 there are two
    // forms, and it waits; with 9 alone it is given up.
    port::Checked(IApplication::GetCurrentApp()).AddUpdated(this, [this] {
        if (writing_) return;
        if (IsAutoSaving()) return StartAutoSave();
        // Something covers it, or it isn't ready.
        if (CheckSaveForm() || port::Checked(FormManagerBase::GetInstance()).GetFormsNum() >= 2) return;
        // The game that it was meant for is over.
        DropRequest();
        const port::InvalidOperationException error(u"serialize failure (changed form)");
        Log::Error(u"The game wasn't saved", error);
        if (ShowsTimes()) TarvexPlugin::ShowToast(port::Describe(error));
    });
}

void SaveRecorder::DropRequest() {
    IApplication* app = IApplication::GetCurrentApp();
    // The exchange empties request_ and tells whether there was one, so the callback is removed
    // only if a request had been filed.
    if (std::exchange(request_, std::nullopt) && app) app->RemoveUpdated(this);
}

// request_ must be set; IsAutoSaving tests that first.
bool SaveRecorder::CheckSaveForm() const {
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    const Ref<FormBase> top = forms ? forms->GetTopForm() : nullptr;
    return top && std::ranges::count(request_->forms, top->serial_) > 0;
}

void SaveRecorder::StartAutoSave() {
    // Copied before DropRequest empties request_. Dropping comes before packing, so a failed pack
    // isn't tried again after the next update.
    const int slot = request_->slot;
    DropRequest();
    const std::int64_t start = host::clock::MonotonicMs();
    std::shared_ptr<Record> record;
    try {
        record = Pack();
    } catch (const std::exception& e) {
        return TellFailure(e);
    }
    // Set before the worker exists, so that no other save can slip in between.
    writing_ = true;
    // The worker shares ownership of the record. The packing time is fixed here, before it starts:
    // begun at 1000, here at 1040 and stored at 1100 gives pack 40 and total 100.
    JThread([this, slot, record, start, packing = host::clock::MonotonicMs() - start] {
        // The last step: from here on the recorder may be gone.
        const Finally done([this] { writing_ = false; });
        try {
            PassOn(Store(slot, *record), nullptr);
        } catch (const std::exception& e) {
            return TellFailure(e);
        }
        const std::int64_t total = host::clock::MonotonicMs() - start;
        if (ShowsTimes())
            TarvexPlugin::ShowToast(Concat(u"try : 1\npack : ", packing, u" ms\ntotal : ", total, u" ms"));
    }).StartOrRun();
}

void SaveRecorder::CancelAutoSave() {
    DropRequest();
    WaitForWriter();
    // SaveForEnd then has no older record to fall back on.
    packed_ = nullptr;
}

void SaveRecorder::WaitForWriter() {
    IApplication* app = IApplication::GetCurrentApp();
    // Polled, because the worker clears the flag without signalling anyone.
    while (writing_) {
        if (app) {
            app->Wait([this] { return !writing_; }, 1);
        } else {
            JThread::Yield();
        }
    }
}

// --- The lock ----------------------------------------------------------------------------------------------

void SaveRecorder::Lock() {
    const JThread self = JThread::CurrentThread();
    std::unique_lock lock(mutex_);
    // The owner passes at once and goes a level deeper, so two Locks need two Unlocks: 2 to 1
    // keeps it, 1 to 0 frees it.
    free_.wait(lock, [&] { return lockThreadCount_ == 0 || lockThread_ == self; });
    lockThread_ = self;
    ++lockThreadCount_;
}

void SaveRecorder::Unlock(bool forced) {
    {
        const std::lock_guard lock(mutex_);
        // Forced gives up all levels at once, whatever the depth.
        if (--lockThreadCount_ < 1 || forced) {
            lockThread_ = {};
            lockThreadCount_ = 0;
            free_.notify_all();
        }
    }
    // Only after mutex_ is released: SaveNow calls Lock, which takes it again, and a std::mutex
    // can't be taken twice by one thread.
    if (forced) RunReservedSaves();
}

}  // namespace tarvex
