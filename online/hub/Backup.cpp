#include "base/app/LaunchFacts.h"
#include "base/io/Compressor.h"
#include "base/io/SettingsStore.h"
#include "base/port/Config.h"
#include "base/port/JRandom.h"
#include "base/port/JThread.h"
#include "base/port/UiThread.h"
#include "base/port/strings/JString.h"
#include "base/port/time/ClockTime.h"
#include "online/http/Servers.h"
#include "online/hub/TarvexBase.h"

namespace tarvex {
namespace {

// Times and intervals are stored in seconds.
constexpr Text BACKUP_AUTO_PREF = u"BACKUP_AUTO", BACKUP_RESERVE_PREF = u"BACKUP_RESERVE";
constexpr Text BACKUP_INTERVAL_PREF = u"BACKUP_INTERVAL", BACKUP_LASTTIME_PREF = u"BACKUP_LASTTIME";
constexpr Text BACKUP_LASTDATE_PREF = u"BACKUP_LASTDATE";
constexpr std::string_view kZipMark = "ZIP";

int ServerSeconds() {
    return static_cast<int>(ClockTime::GetTime() / 1000);
}

void StoreSetting(const Text& key, int value) {
    RunOnUiThread([&] {
        SettingsStore::SetInt(key, value);
        SettingsStore::Save();
    });
}

Text SAVE_PUB() {
    return Config::SERVER + u"/save/";
}

/// The server's reply decides where the save goes, so it may be nothing but a host and a port.
bool IsHostName(const Text& text) {
    return !text.IsEmpty() && std::ranges::all_of(text, [](char16_t unit) {
        return unit < 128 && (std::isalnum(unit) || unit == u'.' || unit == u'-' || unit == u':');
    });
}

}  // namespace

void TarvexBase::SetBackupMethod(BackupDelegate method) {
    constexpr int kDay = 86'400'000;
    SetBackupMethod(std::move(method), 3 * kDay + JRandom().NextInt() % (4 * kDay));
}

void TarvexBase::SetBackupMethod(BackupDelegate method, std::int64_t autoBackupInterval) {
    RunOnUiThread([&] {
        if (autoBackupInterval > 0 && !SettingsStore::HasKey(BACKUP_INTERVAL_PREF))
            StoreSetting(BACKUP_INTERVAL_PREF, static_cast<int>(autoBackupInterval / 1000));
        const std::lock_guard lock(lock_);
        backupMethod_ = std::move(method);
        autoBackupInterval_ = autoBackupInterval;
    });
}

bool TarvexBase::IsAutoBackup() {
    return RunOnUiThread([] { return SettingsStore::GetInt(BACKUP_AUTO_PREF, 1) == 1; });
}

void TarvexBase::SetAutoBackup(bool on) {
    StoreSetting(BACKUP_AUTO_PREF, on);
}

void TarvexBase::BackupUploadReserve() {
    StoreSetting(BACKUP_RESERVE_PREF, 1);
}

std::int64_t TarvexBase::GetLastBackupTime() {
    const int seconds = RunOnUiThread([] { return SettingsStore::GetInt(BACKUP_LASTDATE_PREF); });
    return std::int64_t{static_cast<std::uint32_t>(seconds)} * 1000;
}

void TarvexBase::UpdateBackupReserve() {
    if (backingUp_ || !start_ || offlineMode_ || !backupMethod_) return;
    if (IsAutoBackup() && autoBackupInterval_ > 0) ScheduleBackup();
    if (SettingsStore::GetInt(BACKUP_RESERVE_PREF) != 1) return;
    backingUp_ = true;
    JThread([this, hold = weak_from_this().lock()] {
        const Finally end([this] { backingUp_ = false; });
        AttemptBackup();
    }).Start();
}

void TarvexBase::ScheduleBackup() const {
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

/// The reservation stands until an upload has succeeded. The pause keeps the next attempt away.
void TarvexBase::AttemptBackup() {
    constexpr int kMinutesAfterFailure[] = {5, 10, 30, 60};
    bool uploaded = false;
    int seconds = 0;
    if (Wire::Try(u"backup", [&] { uploaded = BackupUpload(); })) {
        if (uploaded) failedBackupCount_ = 0;
        seconds = uploaded ? 180 : 30;
    } else {
        seconds = 60 * kMinutesAfterFailure[std::min(failedBackupCount_++, 3)];
    }
    JThread::Sleep(seconds * 1000);
}

bool TarvexBase::BackupUpload() {
    std::unique_lock lock(lock_);
    const BackupDelegate method = backupMethod_;
    lock.unlock();
    std::optional<Bytes> data;
    if (method && !offlineMode_) Wire::Try(u"backup data", [&] { data = method(); });
    if (!data) return false;
    ConnectSaveSet(*data);
    RunOnUiThread([] {
        SettingsStore::DeleteKey(BACKUP_RESERVE_PREF);
        SettingsStore::SetInt(BACKUP_LASTDATE_PREF, ServerSeconds());
        StoreSetting(BACKUP_LASTTIME_PREF, ServerSeconds());
    });
    Save();
    return true;
}

Text TarvexBase::ConnectSaveServer() {
    return JString::New(Connect(MakeScript(SAVE_PUB() + u"cgi/server.php",
                                           {{u"pid", ToText(Config::PID)}, {u"userid", GetUserId()}})));
}

void TarvexBase::ConnectSaveSet(ByteView data) {
    const Text host = ConnectSaveServer().Trim();
    const Text base = IsHostName(host) ? Concat(u"https://", host, u"/") : SAVE_PUB();
    Connect(
        MakeScript(base + u"cgi/savedata.php",
                   {{u"mode", u"set"}, {u"pkg", LaunchFacts::GetPackageName()}, {u"userid", GetUserId()}}),
        Compress(data, 1));
}

Bytes TarvexBase::Compress(ByteView data, int verify) {
    Bytes result(data.begin(), data.end());
    Wire::Try(u"compress", [&] {
        Bytes packed = Compressor::Compress(data);
        if (packed.size() >= data.size() || (verify == 1 && Compressor::Expand(packed) != result)) return;
        packed.insert(packed.begin(), kZipMark.begin(), kZipMark.end());
        result = std::move(packed);
    });
    return result;
}

Bytes TarvexBase::Expand(ByteView data) {
    if (data.size() <= kZipMark.size() || !Wire::StartsWith(data, kZipMark))
        return {data.begin(), data.end()};
    return Compressor::Expand(data.subspan(kZipMark.size()));
}

}  // namespace tarvex
