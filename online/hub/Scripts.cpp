/*
 * Wraps the server's scripts for scores, the move to another device, pushed messages and language
 * packs. Each method builds its query with MakeScript and turns the reply into a plain result.
 * Scores and migration go through ConnectUnlessOffline and the two notification methods return
 * early, so these do nothing in offline mode; the language pack methods make no such check and
 * address the common server.
 */
#include "base/port/strings/JLocale.h"
#include "base/port/strings/JNumber.h"
#include "base/port/strings/JString.h"
#include "online/http/Servers.h"
#include "online/hub/NotifyManager.h"
#include "online/hub/TarvexBase.h"

namespace tarvex {
namespace {

constexpr Text kLangPackScript = u"com/cgi/langpack.php";

Text MigrationScript(const Text& mode, const Text& pw) {
    // MakeQuery drops empty values, so a mode that needs no pw sends none.
    return TarvexBase::MakeScript(u"migration.php", {{u"mode", mode}, {u"pw", pw}});
}

Text LangPackScript(const Text& mode, const Text& file, int ver, int hash) {
    return TarvexBase::MakeScript(
        kLangPackScript, {{u"mode", mode}, {u"file", file}, {u"ver", ToText(ver)}, {u"hash", ToText(hash)}});
}

}  // namespace

// --- Scores ------------------------------------------------------------------------------------------------

std::optional<Bytes> TarvexBase::ConnectRegistScore(const Text& m, const Text& s, const Text& r,
                                                    const Text& all) {
    // For the same reason an empty argument doesn't reach the server at all, not even as a bare
    // name.
    return ConnectUnlessOffline(
        MakeScript(u"regist_score.php", {{u"m", m}, {u"s", s}, {u"r", r}, {u"all", all}}));
}

std::optional<Bytes> TarvexBase::ConnectGetScore(const Text& m) {
    return ConnectUnlessOffline(MakeScript(u"get_score.php", {{u"m", m}}));
}

std::optional<Bytes> TarvexBase::ConnectRanking(const Text& m, const Text& r, const Text& p) {
    return ConnectUnlessOffline(MakeScript(u"ranking.php", {{u"m", m}, {u"r", r}, {u"p", p}}));
}

// --- The move to another device ----------------------------------------------------------------------------

Text TarvexBase::ConnectMigrationStart(ByteView data) {
    const std::optional<Bytes> reply = ConnectUnlessOffline(MigrationScript(u"start", nullptr), data);
    // Null means offline mode, while an empty reply gives an empty text.
    return reply ? JString::New(*reply) : Text();
}

std::optional<Bytes> TarvexBase::ConnectMigrationRead(const Text& pw) {
    const std::optional<Bytes> reply = ConnectUnlessOffline(MigrationScript(u"read", pw));
    // Only a real reply is expanded; the nullopt of offline mode is passed on as it is.
    return reply ? Expand(*reply) : reply;
}

int TarvexBase::AskMigration(const Text& mode, const Text& pw) {
    const std::optional<Bytes> reply = ConnectUnlessOffline(MigrationScript(mode, pw));
    // MIGRATION_NONE also stands for offline mode, so callers can't tell the two apart.
    return reply ? Parse<int>(JString::New(*reply)) : MIGRATION_NONE;
}

std::int64_t TarvexBase::ConnectMigrationCheck(const Text& pw, int backUserid) {
    const auto reply =
        ConnectUnlessOffline(MigrationScript(u"check", pw) + MakeQuery(u"back_userid", backUserid));
    // Offline mode and a reply that isn't a number both count as 0, and the next line turns 0 and
    // everything below into -1. So "15" gives 15, while "0", "-3" and "abc" give -1.
    const std::int64_t id = reply ? Wire::TryParse<std::int64_t>(JString::New(*reply)).value_or(0) : 0;
    return id > 0 ? id : -1;
}

// --- Pushed messages ---------------------------------------------------------------------------------------

void TarvexBase::ConnectNotificationRegist(const Text& gcmId) {
    // Connected calls this when the device's token differs from the last one it registered.
    if (offlineMode_) return;
    AskPlainly(MakeScript(u"notification.php",
                          {{u"friendid", GetFriendId()}, {u"mode", u"regist"}, {u"gcmid", gcmId}}));
}

void TarvexBase::ConnectNotificationSend(const Text& friendId, const Text& text, const Text& key) {
    if (offlineMode_) return;
    // Only a manager whose push is disabled stops the message; without any manager it is sent.
    if (const NotifyManager* notify = NotifyManager::GetInstance(); notify && !notify->IsPushEnable()) {
        Log::Info(u"プッシュ通知が無効になっています。TarvexBase.SetPushNotification で有効にしてください。");
        return;
    }
    // The text travels as the body, so MakeUrl adds its digest to the address; the key stays in
    // the query.
    Connect(
        MakeScript(
            u"notification.php",
            {{u"friendid", GetFriendId()}, {u"mode", u"send"}, {u"to_friendid", friendId}, {u"key", key}}),
        StringEx::GetBytes(text));
}

// --- Language packs ----------------------------------------------------------------------------------------

bool TarvexBase::ConnectLangPackCheck(const Text& file, int ver, int hash) {
    // The reply must be a number, and only 1 counts as yes.
    return Parse<int>(JString::New(Connect(GetCommonServer() + LangPackScript(u"check", file, ver, hash)))) ==
           1;
}

void TarvexBase::ConnectLangPackSet(const Text& file, int ver, int hash, const Text& data) {
    Connect(GetCommonServer() + LangPackScript(u"set", file, ver, hash), StringEx::GetBytes(data));
}

Wire::Parts TarvexBase::ConnectLangPackLib(const Text& fromLang, const Text& toLang) {
    // Without a target language the device's own locale is asked for.
    const Text lang = toLang ? toLang : JLocale::GetDefault().ToString();
    return Connect(MakeScript(GetCommonServer() + kLangPackScript,
                              {{u"mode", u"lib"}, {u"from", fromLang}, {u"lang", lang}}),
                   true);
}

void TarvexBase::ConnectLangPackWeb(const Text& file, const Text& copyFile) {
    const auto pair = [](const Text& name, const Text& value) {
        // A null value gives no pair at all. Ordinary and full-width spaces are removed before the
        // escaping, so "a b" becomes "ab".
        return value ? name + Wire::Escape(value.Replace(u" ", u"").Replace(u"\u3000", u"")) : Text();
    };
    // This address is opened as a page, so it is put together here without the completed and
    // scrambled query of MakeUrl.
    Servers::OpenPage(
        Concat(GetCommonServer(), kLangPackScript, pair(u"?file=", file), pair(u"&file2=", copyFile)));
}

}  // namespace tarvex
