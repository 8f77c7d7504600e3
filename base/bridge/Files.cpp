// Preferences, files and pictures.

#include "host/Files.h"
#include "base/bridge/TarvexPlugin.h"
#include "base/port/Config.h"
#include "base/port/Log.h"
#include "base/text/Language.h"
#include "host/Clock.h"

#include <cstdio>
#include <string>
#include <system_error>

namespace tarvex {
namespace {

// Puts the root folder before a key, so programs with different roots keep their preferences apart
// in one store.
Text KeyOf(const Text& key) {
    return Concat(Config::ROOT_FOLDER, key);
}

std::string CaptureFolder() {
    return host::files::TempFolder() + "/capture";
}

// A name without a dot is taken as an extension: "png" becomes "{date}.png", and then a name
// ending in "-070809.png" at 7:08:09 local time. A name with a dot stays, and any "{date}" in it
// is filled in too.
Text NameOf(const Text& file) {
    const host::clock::LocalTime t = host::clock::Local();
    char date[32];
    std::snprintf(date, sizeof date, "%04d%02d%02d-%02d%02d%02d", t.year, t.month, t.day, t.hour, t.minute,
                  t.second);
    const Text name = file.Contains(u".") ? file : Concat(u"{date}.", file);
    // It must not lead out of its folder.
    const Text last = name.Substring(std::max(name.LastIndexOf(u'/'), name.LastIndexOf(u'\\')) + 1);
    // The cut before this takes what follows the last separator of either kind: "a/b\c.png" leaves
    // "c.png". With no separator both searches give -1, so the cut starts at 0 and keeps the whole
    // name.
    return last.Replace(u"{date}", Text::FromUtf8(date));
}

// Returns the full path, or null after a system error, which is logged. Other exceptions pass
// through.
Text Write(const std::string& folder, const Text& name, ByteView data) {
    const Text path = Concat(Text::FromUtf8(folder), u"/", name);
    try {
        host::files::Write(path.ToUtf8(), data);
        return Log::Info(path);
    } catch (const std::system_error& error) {
        Log::Info(path, error);
        return nullptr;
    }
}

}  // namespace

void TarvexPlugin::PutPreference(const Text& key, ByteView data) {
    // The bridge's value type owns its bytes, so the view is copied.
    Utility(u"putPreference", {KeyOf(key), Bytes(data.begin(), data.end())});
}

std::optional<Bytes> TarvexPlugin::GetPreference(const Text& key) {
    // Asking first keeps a missing key, which gives no value, apart from one whose stored value is
    // empty.
    if (!Utility<bool>(u"existPreference", {KeyOf(key)})) return std::nullopt;
    return Utility<std::optional<Bytes>>(u"getPreference", {KeyOf(key)});
}

void TarvexPlugin::RemovePreference(const Text& key) {
    Utility(u"removePreference", {KeyOf(key)});
}

std::vector<Text> TarvexPlugin::GetPreferenceKeys() {
    auto keys = Utility<std::vector<Text>>(u"getPreferenceKeys");
    std::erase_if(keys, [&root = Config::ROOT_FOLDER](const Text& key) {
        // With the root "game/", "game/score" stays and "score" goes; with an empty root it is the
        // other way round, as a slash marks a key of some other root. The keys that are returned
        // still carry their root.
        return !key || (root.IsEmpty() ? key.Contains(u"/") : !key.StartsWith(root));
    });
    return keys;
}

bool TarvexPlugin::FileExists(const Text& path) {
    return AndroidPlugin::GetInstance() ? Utility<bool>(u"fileExists", {path})
                                        : host::files::IsFile(path.ToUtf8());
}

std::optional<Bytes> TarvexPlugin::ReadFile(const Text& path) {
    if (!FileExists(path)) return std::nullopt;
    if (AndroidPlugin::GetInstance()) return Utility<std::optional<Bytes>>(u"readFile", {path});
    return host::files::Read(path.ToUtf8());
}

// Replaces dst as a whole instead of merging into it. If src is no folder, dst stays as it was.
void TarvexPlugin::CopyDirectory(const Text& src, const Text& dst) {
    namespace files = host::files;
    if (!files::IsFolder(src.ToUtf8())) return;
    RunOnUiThread([&] {
        // By way of a third place, since one of the two may lie in the other.
        const std::string copy = files::TempFolder() + "/copy", target = dst.ToUtf8();
        // Clears what an interrupted earlier run may have left, so that it can't get into the
        // target. The target is removed only after the first copy has succeeded.
        files::RemoveTree(copy);
        files::Copy(src.ToUtf8(), copy);
        files::RemoveTree(target);
        files::Copy(copy, target);
        files::RemoveTree(copy);
    });
}

bool TarvexPlugin::ExistsSaveDirectory(const Text& dirName) {
    return host::files::IsFolder(host::files::DataFolder() + "/" + dirName.ToUtf8());
}

// Gives the bare name on Android but the full path elsewhere, and null when it fails. Off Android,
// each language except Japanese gets a subfolder named by its code.
Text TarvexPlugin::SaveToSd(const Text& file, ByteView data) {
    const Text name = NameOf(file);
    if (AndroidPlugin::GetInstance())
        return Utility<bool>(u"saveToSd", {name, Bytes(data.begin(), data.end())}) ? name : nullptr;
    const std::string folder = host::files::DataFolder() + "/sd";
    return Write(
        Language::Get() == Language::JAPANESE ? folder : folder + "/" + Language::GetLanguageCode().ToUtf8(),
        name, data);
}

Text TarvexPlugin::SaveToTmpCaptureDirectory(const Text& file, ByteView data) {
    // On Android nothing is written and the answer is null.
    return AndroidPlugin::GetInstance() ? nullptr : Write(CaptureFolder(), NameOf(file), data);
}

void TarvexPlugin::DeleteTmpCaptureDirectory() {
    // Removes the folder with everything in it, so paths from SaveToTmpCaptureDirectory are no
    // longer valid afterwards.
    host::files::RemoveTree(CaptureFolder());
}

}  // namespace tarvex
