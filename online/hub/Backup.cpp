#include "base/app/LaunchFacts.h"
#include "base/io/Compressor.h"
#include "base/port/Config.h"
#include "base/port/JRandom.h"
#include "base/port/strings/JString.h"
#include "online/http/Servers.h"
#include "online/hub/TarvexBase.h"

namespace tarvex {
namespace {

constexpr std::string_view kZipMark = "ZIP";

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

void TarvexBase::UpdateBackupReserve() {
    if (!start_ || offlineMode_ || !backup_.Update()) return;
    backup_.Start([this, hold = weak_from_this().lock()] { return BackupUpload(); });
}

bool TarvexBase::BackupUpload() {
    const std::optional<Bytes> data = offlineMode_ ? std::nullopt : backup_.GetData();
    if (!data) return false;
    ConnectSaveSet(*data);
    BackupSchedule::NoteUpload();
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
