// Notifications, other applications, sharing.

#include "base/app/Bundle.h"
#include "base/app/IApplication.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/input/Canvas.h"
#include "base/port/JSystem.h"
#include "base/port/Log.h"

namespace tarvex {
namespace {

constexpr std::u16string_view kIntent = u"android.content.Intent";

void OpenChooser(AndroidPlugin& android, const Text& text, const Text& picture) {
    const Ref<PlatformObject> intent = android.New(kIntent, {}), activity = android.CurrentActivity();
    intent->Call(u"setAction", {u"android.intent.action.SEND"});
    // The type follows the picture, so a text sent along with one goes as an extra of an image/png
    // intent.
    intent->Call(u"setType", {picture.IsEmpty() ? Text(u"text/plain") : Text(u"image/png")});
    if (!text.IsEmpty()) intent->Call(u"putExtra", {u"android.intent.extra.TEXT", text});
    if (!picture.IsEmpty()) {
        const auto context = PluginBase::Call<Ref<PlatformObject>>(activity, u"getApplicationContext");
        // The file is offered through a content address rather than its path. The authority has to
        // equal the one that the provider is declared with in the manifest.
        const auto address = android.CallStatic(u"android.support.v4.content.FileProvider", u"getUriForFile",
                                                {context, TarvexPlugin::GetPackageName() + u".fileprovider",
                                                 android.New(u"java.io.File", {picture})});
        // Without this flag the receiving application may not read the address.
        intent->Call(u"addFlags", {android.GetStatic(kIntent, u"FLAG_GRANT_READ_URI_PERMISSION")});
        intent->Call(u"putExtra", {u"android.intent.extra.STREAM", address});
    }
    activity->Call(u"startActivity", {android.CallStatic(kIntent, u"createChooser", {intent, u""})});
}

}  // namespace

void TarvexPlugin::SendNotification(std::int64_t delay, const Text& text, const Text& option) {
    if (!AndroidPlugin::GetInstance()) return;
    RunOnUiThread([&] {
        // Android gets a point in time, not a delay: 5000 asked for at 1000000 is passed on as
        // 1005000.
        Utility(u"sendNotification", {JSystem::CurrentTimeMillis() + delay, text, option});
    });
}

bool TarvexPlugin::LaunchApplication(const Text& package, const Text& arguments, bool openStore) {
    if (!AndroidPlugin::GetInstance()) return false;
    const bool started = Utility<bool>(u"launchApplication", {package, arguments});
    // The store is opened as a fallback, yet the answer stays false, since the application itself
    // did not start.
    if (!started && openStore) Canvas::OpenBrowser(u"market://details?id=" + package);
    return started;
}

void TarvexPlugin::RequestPermission(const Text& name, bool reboot) {
    port::Checked(IApplication::GetCurrentApp()).RequestPermission(name, nullptr, reboot, nullptr);
}

Ref<PlatformObject> TarvexPlugin::CreateLobiIntent(const Text& data, int type, int /*number*/) {
    AndroidPlugin* android = AndroidPlugin::GetInstance();
    if (!android) return nullptr;
    return RunOnUiThread([&] {
        const auto flag = [](std::u16string_view holder, std::u16string_view name) {
            return PluginBase::GetStatic<int>(holder, name);
        };
        // Types other than 0 and 1 open with the plain main action. The class set below is the
        // same for all of them.
        const Text action = type == 0   ? Club.chatAction
                            : type == 1 ? Club.rankingAction
                                        : PluginBase::GetStatic<Text>(kIntent, u"ACTION_MAIN");
        const Ref<PlatformObject> intent = android->New(kIntent, {});
        intent->Call(u"setAction", {action});
        intent->Call(u"setClassName", {Club.package, Club.chatClass});
        // Android heeds the clear-task flag just together with the new-task one, so both are
        // joined into one number.
        intent->Call(u"setFlags",
                     {flag(kIntent, u"FLAG_ACTIVITY_NEW_TASK") |
                      flag(u"android.support.v4.content.IntentCompat", u"FLAG_ACTIVITY_CLEAR_TASK")});
        intent->Call(u"putExtra", {Club.versionKey, 100});
        intent->Call(u"putExtra", {Club.dataKey, data});
        return intent;
    });
}

void TarvexPlugin::LaunchLobi(const Text& data, int type, int number) {
    RunOnUiThread([&] {
        // The intent is null without Android, and control then falls through to the guide page.
        if (const Ref<PlatformObject> intent = CreateLobiIntent(data, type, number)) {
            const Ref<PlatformObject> activity = AndroidPlugin::GetInstance()->CurrentActivity();
            const auto packages = PluginBase::Call<Ref<PlatformObject>>(activity, u"getPackageManager");
            const auto found =
                PluginBase::Call<Ref<PlatformObject>>(packages, u"queryIntentActivities", {intent, 0});
            // Starting an intent that no activity accepts would throw, so the matches are counted
            // first. A null list counts as 0.
            if (PluginBase::Call<int>(found, u"size") > 0) {
                activity->Call(u"startActivity", {intent});
                return;
            }
        }
        if (Club.guidePage) Canvas::OpenBrowser(Club.guidePage());
    });
}

std::optional<Bundle> TarvexPlugin::GetIntentExtras() {
    if (!HasIntent()) return std::nullopt;
    return Bundle(Utility<Text>(u"getIntentExtras"));
}

void TarvexPlugin::SetResult(int code, std::span<const std::pair<Text, Text>> extras) {
    port::TextBuilder all;
    for (const auto& [key, value] : extras) {
        if (all.Length() > 0) all.Add(u" , ");
        // Backslashes go first; the other way round, those added before quotes would be doubled. A
        // value a"b under the key k ends up as k = "a\"b" with a space after it.
        const Text escaped = value.Replace(u"\\", u"\\\\").Replace(u"\"", u"\\\"");
        all.Add(key).Add(u" = \"").Add(escaped).Add(u"\" ");
    }
    Utility(u"setResult", {code, all.Build()});
}

void TarvexPlugin::ShowShareChooser(const Text& text, const Text& link, const Text& picture) {
    AndroidPlugin* android = AndroidPlugin::GetInstance();
    if (!android) return;
    // A link is put after the text with a tab between; without a link the text goes alone.
    RunOnUiThread([&] { OpenChooser(*android, link.IsEmpty() ? text : Concat(text, u"\t", link), picture); });
}

Text TarvexPlugin::GetInstallReferrer(const Text& key) {
    const Text referrer = Utility<Text>(u"getInstallReferrer");
    // A null key asks for the whole referrer.
    if (!referrer || !key) return referrer;
    for (int position = 0; position < referrer.Length();) {
        const int equals = referrer.IndexOf(u'=', position);
        if (equals < 0) break;
        // With a=1&b=2 and the key b, the first pass compares a and moves position to 4; the
        // second finds no further &, so end is 7 and the result is 2.
        const int next = referrer.IndexOf(u'&', equals), end = next < 0 ? referrer.Length() : next;
        if (referrer.Substring(position, equals).Trim() == key) return referrer.Substring(equals + 1, end);
        position = end + 1;
    }
    return nullptr;
}

void TarvexPlugin::AchievementResetAll() {
    Log::Info(u"AchievementResetAll failed");  // there is no such service to ask
    Log::Info(u"[AchievementResetAll]End");
}

}  // namespace tarvex
