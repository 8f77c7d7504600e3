#include "online/hub/BackupSchedule.h"

#include "base/io/SettingsStore.h"
#include "base/port/JThread.h"
#include "base/port/UiThread.h"
#include "base/port/time/ClockTime.h"
#include "online/http/Wire.h"

#include <algorithm>

namespace tarvex {
namespace {

// Times and intervals are stored in seconds.
constexpr Text BACKUP_AUTO_PREF = u"BACKUP_AUTO", BACKUP_RESERVE_PREF = u"BACKUP_RESERVE";
constexpr Text BACKUP_INTERVAL_PREF = u"BACKUP_INTERVAL", BACKUP_LASTTIME_PREF = u"BACKUP_LASTTIME";
constexpr Text BACKUP_LASTDATE_PREF = u"BACKUP_LASTDATE";

int ServerSeconds() {
    return static_cast<int>(ClockTime::GetTime() / 1000);
}

void StoreSetting(const Text& key, int value) {
    RunOnUiThread([&] {
        SettingsStore::SetInt(key, value);
        SettingsStore::Save();
    });
}

}  // namespace

void BackupSchedule::SetMethod(Delegate method, std::int64_t interval) {
    RunOnUiThread([&] {
        if (interval > 0 && !SettingsStore::HasKey(BACKUP_INTERVAL_PREF))
            StoreSetting(BACKUP_INTERVAL_PREF, static_cast<int>(interval / 1000));
        const std::lock_guard lock(lock_);
        backupMethod_ = std::move(method);
        autoBackupInterval_ = interval;
    });
}

std::optional<Bytes> BackupSchedule::GetData() const {
    std::unique_lock lock(lock_);
    const Delegate method = backupMethod_;
    lock.unlock();
    std::optional<Bytes> data;
    if (method) Wire::Try(u"backup data", [&] { data = method(); });
    return data;
}

bool BackupSchedule::Update() {
    if (backingUp_.IsTaken() || !backupMethod_) return false;
    if (IsAuto() && autoBackupInterval_ > 0) Reserve();
    return SettingsStore::GetInt(BACKUP_RESERVE_PREF) == 1;
}

void BackupSchedule::Reserve() const {
    const int now = ServerSeconds();
    const int elapsed = now - SettingsStore::GetInt(BACKUP_LASTTIME_PREF, now);
    const bool isDue =
        elapsed > SettingsStore::GetInt(BACKUP_INTERVAL_PREF, static_cast<int>(autoBackupInterval_ / 1000));
    if (isDue) {
        SettingsStore::SetInt(BACKUP_RESERVE_PREF, 1);
        SettingsStore::DeleteKey(BACKUP_INTERVAL_PREF);
    }
    if (isDue || elapsed < 0 || !SettingsStore::HasKey(BACKUP_LASTTIME_PREF))
        StoreSetting(BACKUP_LASTTIME_PREF, now);
}

void BackupSchedule::Start(std::function<bool()> upload) {
    const auto pass = std::make_shared<Gate::Pass>(backingUp_.TryEnter());
    if (!*pass) return;
    JThread([this, upload = std::move(upload), pass] {
        const Finally end([&] { pass->Leave(); });
        Attempt(upload);
    }).Start();
}

void BackupSchedule::Attempt(const std::function<bool()>& upload) {
    constexpr int kMinutesAfterFailure[] = {5, 10, 30, 60};
    bool uploaded = false;
    int seconds = 0;
    if (Wire::Try(u"backup", [&] { uploaded = upload(); })) {
        if (uploaded) failedBackupCount_ = 0;
        seconds = uploaded ? 180 : 30;
    } else {
        seconds = 60 * kMinutesAfterFailure[std::min(failedBackupCount_++, 3)];
    }
    JThread::Sleep(seconds * 1000);
}

bool BackupSchedule::IsAuto() {
    return RunOnUiThread([] { return SettingsStore::GetInt(BACKUP_AUTO_PREF, 1) == 1; });
}

void BackupSchedule::SetAuto(bool on) {
    StoreSetting(BACKUP_AUTO_PREF, on);
}

void BackupSchedule::ReserveNow() {
    StoreSetting(BACKUP_RESERVE_PREF, 1);
}

std::int64_t BackupSchedule::GetLastTime() {
    const int seconds = RunOnUiThread([] { return SettingsStore::GetInt(BACKUP_LASTDATE_PREF); });
    return std::int64_t{static_cast<std::uint32_t>(seconds)} * 1000;
}

void BackupSchedule::NoteUpload() {
    RunOnUiThread([] {
        SettingsStore::DeleteKey(BACKUP_RESERVE_PREF);
        SettingsStore::SetInt(BACKUP_LASTDATE_PREF, ServerSeconds());
        StoreSetting(BACKUP_LASTTIME_PREF, ServerSeconds());
    });
}

}  // namespace tarvex
