/*
 * Handles permission requests and answers questions about the start, the files and the battery. A
 * request that needs the player's decision is queued in requestPermissionTable_ and passed to the
 * plugin; OnPermit or OnNotPermit later takes it out by name and calls its method. Requests that
 * can be answered at once skip the queue. The remaining methods mostly read from the plugin, the
 * configuration or the stored settings, and the launch arguments are kept after the first reading.
 */
#include "base/app/LaunchFacts.h"

#include "base/app/IApplication.h"
#include "base/app/dialogs/Dialog.h"
#include "base/app/forms/FormManagerBase.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/port/Config.h"
#include "base/port/JSystem.h"
#include "base/port/UiThread.h"
#include "base/resources/Tarvexlib.h"
#include "host/Files.h"
#include "host/Settings.h"

#include <algorithm>
#include <utility>

namespace tarvex {
namespace {

void Tell(const Text& title, const Text& message) {
    const auto dialog = Make<Dialog>(Dialog::DIALOG_INFO, title);
    dialog->SetText(message);
    dialog->Show();
}

/// How often the permission has been asked for, this time included.
int CountRequest(const Text& permissionName) {
    // The key ends in what follows the last dot: "android.permission.WRITE_EXTERNAL_STORAGE" is
    // counted under "REQUEST_WRITE_EXTERNAL_STORAGE".
    const std::string key =
        Concat(u"REQUEST_", permissionName.Substring(permissionName.LastIndexOf(u'.') + 1)).ToUtf8();
    // What is stored is the number of the next request, so the first call returns 1 and leaves 2
    // behind. It is saved at once and goes on counting in later runs.
    const int count = host::settings::GetInt(key, 1);
    host::settings::SetInt(key, count + 1);
    host::settings::Save();
    return count;
}

bool IsSwitchedOn(std::string_view key, std::string_view fallback) {
    return host::settings::GetText(key, fallback) == "on";
}

void EndApplication() {
    IApplication& app = port::Checked(IApplication::GetCurrentApp());
    FormManagerBase* forms = app.GetFormManager();
    if (forms) forms->RemoveAllForms();
    // Forms that are still there after the removal keep the application running.
    if (!forms || forms->GetFormsNum() == 0) app.Terminate();
}

}  // namespace

// --- Permissions -------------------------------------------------------------------------------------------

Text LaunchFacts::GetPermissionName(Permissions p) {
    return p == Permissions::WRITE_EXTERNAL_STORAGE ? Text(u"android.permission.WRITE_EXTERNAL_STORAGE")
                                                    : Text(u"");
}

void LaunchFacts::RequestPermission(Permissions permission, const Text& message, bool reboot,
                                    OnRequestPermissionResult method) {
    RequestPermission(GetPermissionName(permission), message, reboot, std::move(method));
}

void LaunchFacts::RequestPermission(const Text& permissionName, const Text& message, bool reboot,
                                    OnRequestPermissionResult method) {
    // Calls the method on the UI thread and passes on its result; without a method the result is
    // false, so no error is shown.
    const auto answer = [&](bool granted) {
        return method && RunOnUiThread([&] { return method(granted); });
    };
    if (TarvexPlugin::HasPermission(permissionName)) {
        answer(true);
        return;
    }
    // The order of the conditions matters: CountRequest also raises the stored count, and the
    // plugin is consulted from the second request on. If it confirms, the request counts as
    // refused and the player isn't asked again.
    if (!permissionName.IsEmpty() && CountRequest(permissionName) > 1 &&
        TarvexPlugin::CheckPermissionConfirmAfter(permissionName)) {
        if (answer(false)) ShowPermissionError(message);
        return;
    }
    if (message) Tell(u"確認", message);
    // Queued before the plugin is called, so that an answer arriving during that call already
    // finds its record.
    requestPermissionTable_.push_back({permissionName, reboot, std::move(method)});
    TarvexPlugin::RequestPermission2(permissionName);
}

std::optional<LaunchFacts::RequestPermissionRecord> LaunchFacts::TakeRequest(const Text& permissionName) {
    const auto found =
        std::ranges::find(requestPermissionTable_, permissionName, &RequestPermissionRecord::name_);
    // An answer may come without a waiting request; the callers then have just remembered the
    // permission's name.
    if (found == requestPermissionTable_.end()) return std::nullopt;
    // Taken out of the table before its method runs, so the method may request the same permission
    // again without meeting its old record. With equal names the oldest goes first.
    RequestPermissionRecord request = std::move(*found);
    requestPermissionTable_.erase(found);
    return request;
}

void LaunchFacts::OnPermit(const Text& permissionName) {
    lastPermitPermissionName_ = permissionName;
    const auto request = TakeRequest(permissionName);
    if (!request) return;
    // The result matters after a refusal only; here it is ignored.
    if (request->method_) request->method_(true);
    if (!request->reboot_) return;
    const auto dialog = Make<Dialog>(Dialog::DIALOG_INFO, u"確認");
    dialog->SetText(u"アプリを再起動してください。");
    dialog->Show([](int) { EndApplication(); });
}

void LaunchFacts::OnNotPermit(const Text& permissionName) {
    lastNotPermitPermissionName_ = permissionName;
    const auto request = TakeRequest(permissionName);
    // The null message selects the general notice, which does not open the settings page.
    if (request && request->method_ && request->method_(false)) ShowPermissionError(nullptr);
}

void LaunchFacts::ShowPermissionError(const Text& message) {
    if (!message) {
        Tell(u"ｴﾗｰ", u"アプリ情報>権限から権限を許可して頂く必要があります。");
        return;
    }
    // A message of the caller's own is followed by the details settings, where the permission can
    // be changed.
    Tell(u"確認", message);
    TarvexPlugin::ShowDetailsSettings();
}

// --- Facts -------------------------------------------------------------------------------------------------

const std::vector<Text>& LaunchFacts::GetLaunchArguments() {
    // The optional tells "not read yet" from "no arguments", so an empty list is not read again
    // either.
    if (!launchArguments_) launchArguments_ = SplitArguments(TarvexPlugin::GetLaunchArguments());
    return *launchArguments_;
}

std::vector<Text> LaunchFacts::SplitArguments(const Text& line) {
    std::vector<Text> arguments;
    std::u16string token;
    bool quoted = false;
    // Blank text between arguments is dropped, but a closing quote passes true and so keeps an
    // empty argument. The line `a "b c" ""` gives three: a, b c and an empty one.
    const auto end = [&](bool evenEmpty) {
        const Text argument(token);
        if (!evenEmpty && argument.Trim().IsEmpty()) return;
        arguments.push_back(argument);
        token.clear();
    };
    for (const char16_t c : line) {
        if (c == u'"') {
            // A quote ends the current argument even without a blank before it: `a"b"` becomes a
            // and b.
            end(quoted);
            quoted = !quoted;
        } else if (!quoted && (c == u' ' || c == u'\u3000')) {
            end(false);
        } else {
            token += c;
        }
    }
    // The last argument has no delimiter after it. Text after an unclosed quote is kept too,
    // unless it is blank.
    end(false);
    return arguments;
}

Text LaunchFacts::GetProperty(const Text& key) {
    return JSystem::GetProperty(key);
}

Text LaunchFacts::GetPackageName() {
    return TarvexPlugin::GetPackageName();
}

Text LaunchFacts::GetSourceURL() {
    return Config::URL_PACKAGE;
}

Bytes LaunchFacts::LoadBytes(const Text& path) {
    auto content = host::files::Read(path.ToUtf8());
    // A failed read becomes an exception, so callers never get empty bytes in place of a missing
    // file.
    if (!content) throw port::IOException(Concat(u"no file ", path));
    return std::move(*content);
}

void LaunchFacts::CopyDirectory(const Text& src, const Text& dst) {
    namespace files = host::files;
    const std::string from = src.ToUtf8(), to = dst.ToUtf8();
    // A source that is no folder is passed over silently.
    if (!files::IsFolder(from)) return;
    // Without a target folder the whole source is copied in one step; otherwise its entries are
    // copied into the existing folder one by one.
    if (!files::IsFolder(to)) return files::Copy(from, to);
    for (const std::string& name : files::List(from)) {
        files::Copy(from + "/" + name, to + "/" + name);
    }
}

ResourceManager* LaunchFacts::GetResource() {
    return Tarvexlib::GetResource();
}

bool LaunchFacts::HasBattery() const {
    // Status 0 stands for no battery. The three battery methods ask the plugin anew at each call,
    // so their answers may belong to different moments.
    return TarvexPlugin::GetBatteryInfo().status != 0;
}

int LaunchFacts::GetBattery() const {
    return TarvexPlugin::GetBatteryInfo().level;
}

bool LaunchFacts::IsBatteryCharging() const {
    return TarvexPlugin::GetBatteryInfo().status == 2;
}

// --- Developers' switches ----------------------------------------------------------------------------------

bool LaunchFacts::IsPaintModeEnable() {
    // Outside the editor the stored setting isn't even read, and the answer is false.
    return Config::ENGINE_EDITOR && IsSwitchedOn("DEVCMD_PAINTMODE", "off");
}

bool LaunchFacts::IsMetaKeyEnable() {
    // The reverse of the other two switches: outside the editor it is always on.
    return !Config::ENGINE_EDITOR || IsSwitchedOn("DEVCMD_METAKEY", "on");
}

bool LaunchFacts::IsTimeSkipEnable() {
    return Config::ENGINE_EDITOR && IsSwitchedOn("DEVCMD_TIMESKIP", "on");
}

}  // namespace tarvex
