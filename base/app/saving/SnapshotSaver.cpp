/*
 * Packs a game in memory on the UI thread and hands the bytes to a worker that writes them, so
 * that the forms stop only for the packing. Start registers Step with the application, and Step
 * runs after each update until it may pack or has to give up. Two flags carry the state: waiting_
 * belongs to the UI thread and means that Step is registered, while the atomic writing_ is set
 * before the worker starts and cleared as its last act. SaveNow, Cancel and the destructor wait
 * for a running worker first, because it still refers to the saver.
 */
#include "base/app/saving/SnapshotSaver.h"

#include "base/app/IApplication.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/port/Log.h"
#include "base/port/UiThread.h"
#include "base/text/Language.h"
#include "host/Clock.h"
#include "host/Dialogs.h"
#include "host/Program.h"

#include <algorithm>
#include <memory>
#include <utility>

namespace tarvex {

SnapshotSaver::~SnapshotSaver() {
    Cancel();
}

// Keeps the serial numbers of the living forms, not references, so a waiting save keeps no form
// alive. Replacing routines_ while a worker writes is harmless, since the worker has its own copy.
void SnapshotSaver::Start(Routines routines) {
    forms_.clear();
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    for (int i = 0; forms && i < forms->GetFormsNum(); ++i) {
        if (forms->GetForm(i)->IsAlive()) forms_.push_back(forms->GetForm(i)->serial_);
    }
    routines_ = std::move(routines);
    waiting_ = true;
    port::Checked(IApplication::GetCurrentApp()).AddUpdated(this, [this] { Step(); });
}

// False as well when there is no form manager or no top form.
bool SnapshotSaver::CheckSaveForm() const {
    const FormManagerBase* forms = FormManagerBase::GetInstance();
    const Ref<FormBase> top = forms ? forms->GetTopForm() : nullptr;
    return top && std::ranges::find(forms_, top->serial_) != forms_.end();
}

/// After each update of the forms, until it could be packed.
void SnapshotSaver::Step() {
    if (writing_) return;
    const bool covered = !CheckSaveForm();
    // A covering form may still close and uncover the right one, as long as there are at least two
    // forms. If form 5 was noted and form 8 lies on it, the count is 2 and the save waits; once
    // only 8 is left, the count is 1 and the save fails below.
    if (covered && port::Checked(FormManagerBase::GetInstance()).GetFormsNum() >= 2) return;
    waiting_ = false;
    port::Checked(IApplication::GetCurrentApp()).RemoveUpdated(this);
    try {
        if (covered) throw port::InvalidOperationException(u"serialize failure (changed form)");
        const std::int64_t start = host::clock::MonotonicMs();
        // The closure is const when it runs, so bytes captured by value could only be copied in
        // it. Through the shared pointer they can be moved on to the writer.
        const auto data = std::make_shared<Bytes>(routines_.pack());
        const std::int64_t packed = host::clock::MonotonicMs();
        writing_ = true;
        JThread([this, data, routines = routines_, start, packed] {
            Write(std::move(*data), routines, start, packed);
        }).Start();
    } catch (const std::exception& e) {
        // If the noted form is still on top, the player has to hear of the failure. Otherwise it
        // is logged, and shown only when the routines ask for log output.
        if (!covered) return TellFailure(e);
        // The game that it was meant for is over.
        Log::Error(u"The game wasn't saved", e);
        if (routines_.log) TarvexPlugin::ShowToast(port::Describe(e));
    }
}

// Runs on the worker and works from its parameters, since a new Start may replace the members
// meanwhile.
void SnapshotSaver::Write(Bytes data, const Routines& routines, std::int64_t start, std::int64_t packed) {
    // The last step: from here on the saver may be gone.
    const Finally done([this] { writing_ = false; });
    try {
        routines.write(std::move(data));
        if (!routines.log) return;
        // With start 1000, packed 1040 and now 1300, the toast shows 40 ms for packing and 300 ms
        // in total.
        const std::int64_t now = host::clock::MonotonicMs();
        TarvexPlugin::ShowToast(
            Concat(u"try : 1\npack : ", packed - start, u" ms\ntotal : ", now - start, u" ms"));
    } catch (const std::exception& e) {
        TellFailure(e);
    }
}

void SnapshotSaver::TellFailure(const std::exception& error) {
    Log::Error(u"The game wasn't saved", error);
    const auto* known = dynamic_cast<const Exception*>(&error);
    const Text reason = known ? known->Message() : port::Describe(error);
    RunOnUiThread([&] {
        const Text message = Concat(Language::LT(u"セーブに失敗しました"), u"\n", reason);
        if (!host::program::IsQuitting()) return TarvexPlugin::ShowToast(message, 1);
        host::program::NoteFailure();
        host::dialogs::ShowLast(message.ToUtf8());
    });
}

// Cancelling first lets an older write end before this one begins. Exceptions from pack or write
// reach the caller, unlike those in Step.
void SnapshotSaver::SaveNow(const Routines& routines) {
    Cancel();
    routines.write(routines.pack());
}

void SnapshotSaver::Cancel() {
    IApplication* app = IApplication::GetCurrentApp();
    // The exchange makes a second call harmless: the callback is removed only if a save was
    // waiting.
    if (std::exchange(waiting_, false) && app) app->RemoveUpdated(this);
    WaitForWriter();
}

// Step does nothing while writing_ is set, hence the wait before it. The write that it starts may
// still run on return, which IsWriting tells.
void SnapshotSaver::Finish() {
    WaitForWriter();
    if (IsSaving()) Step();
}

void SnapshotSaver::WaitForWriter() {
    IApplication* app = IApplication::GetCurrentApp();
    while (writing_) {
        if (app) {
            app->Wait([this] { return !writing_; }, 1);
        } else {
            JThread::Yield();
        }
    }
}

}  // namespace tarvex
