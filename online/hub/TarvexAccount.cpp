/*
 * Lets the player link this installation to an account by way of a browser page. OpenLoginPage
 * fetches a token, has the page opened and blocks its worker until IsOpendLoginPage falls. That
 * happens after a failure, or when UpdateUserObjectId has its reply, which ResumeWithFocus
 * requests once the window has the focus again. Settings and the error text are touched on the UI
 * thread.
 */
#include "online/hub/TarvexAccount.h"

#include "base/app/IApplication.h"
#include "base/input/Canvas.h"
#include "base/io/SettingsStore.h"
#include "base/port/Config.h"
#include "base/port/UiThread.h"
#include "base/port/strings/Encoding.h"
#include "base/text/Language.h"
#include "online/http/Servers.h"
#include "online/http/Wire.h"
#include "online/platform/Routine.h"

namespace tarvex::TarvexAccount {
namespace {

/// On the UI thread; the reply is empty after a failure.
void AskAccountServer(const Text& script, const std::vector<Text>& keys,
                      std::function<void(const Text&)> then) {
    StartRoutine([poll = UiJobs::DoProcOnSrv(Config::NUMB_SERVER + script, keys), then] {
        Text reply;
        // False keeps the routine alive for another round until the reply is there.
        if (!poll(reply)) return false;
        then(reply);
        return true;
    });
}

/// A window isn't sent to the background by the browser: it only loses the focus.
void ResumeWithFocus() {
    StartRoutine([wasAway = false]() mutable {
        const bool isHere = Checked(IApplication::GetCurrentApp()).HasWindowFocus();
        if (!IsOpendLoginPage) return true;
        // Passes only when the window was away in the last round and is here now. As long as the
        // focus was never lost, the routine goes on waiting.
        if (!std::exchange(wasAway, !isHere) || !isHere) return false;
        Resume();
        return true;
    });
}

/// What went wrong, or null.
Text ShowPage(const Text& token) {
    if (token.IsEmpty())
        return Concat(Language::LT(u"サーバーエラーが発生しました。"), u"\n(", ENC_PID_ERR_01, u")");
    if (!Canvas::OpenBrowser(Concat(Config::NUMB_SERVER, u"html/login.html?keyword1=",
                                    URLEncoder::Encode(token), u"&keyword2=", Key())))
        return Language::LT(u"ブラウザの起動に失敗しました。");
    ResumeWithFocus();
    return nullptr;
}

}  // namespace

Text Key() {
    return RunOnUiThread([] {
        if (SettingsStore::GetString(PREF_KEY).IsEmpty()) {
            // Made once and then kept: the first twelve characters of a GUID without its dashes.
            SettingsStore::SetString(PREF_KEY, Wire::MakeGuid().Replace(u"-", u"").Substring(0, 12));
            SettingsStore::Save();  // an account may be linked to it before anything else is saved
        }
        return SettingsStore::GetString(PREF_KEY);
    });
}

Text UserObjectId() {
    return RunOnUiThread([] { return SettingsStore::GetString(PREF_USROBJID); });
}

bool OpenLoginPage() {
    // The wait below would block the very thread on which the reply and the focus are handled, and
    // so never end.
    if (Checked(IApplication::GetCurrentApp()).CheckUiThread())
        throw Exception(u"UIスレッドからは開けません");
    Servers::Require();
    const auto error = std::make_shared<Text>();
    // Set before the request, since the routine that watches the focus stops as soon as it finds
    // this false.
    IsOpendLoginPage = true;
    RunOnUiThread([&] {
        AskAccountServer(u"getEncKeyOpenSSL.php", {ToText(Config::PID), ENC_KEY_0},
                         [error](const Text& token) {
                             // Null means that the page is open and the wait goes on. An error is
                             // stored before the flag falls, so the worker finds it when it wakes.
                             if ((*error = ShowPage(token))) IsOpendLoginPage = false;
                         });
    });
    while (IsOpendLoginPage)
        JThread::Sleep(100);
    if (const Text failure = RunOnUiThread([&] { return *error; })) throw Exception(failure);
    return IsLogined();
}

void UpdateUserObjectId() {
    if (!Servers::Exist()) return;
    RunOnUiThread([] {
        AskAccountServer(u"getUsrObjId.php", {Key()}, [](const Text& id) {
            // Runs on each way out, also after an empty reply, which leaves the old id in place.
            // As it comes last, a waiting OpenLoginPage already sees the new id.
            const Finally end([] { IsOpendLoginPage = false; });
            if (id.IsEmpty()) return;
            SettingsStore::SetString(PREF_USROBJID, id);
            SettingsStore::Save();
        });
    });
}

}  // namespace tarvex::TarvexAccount
