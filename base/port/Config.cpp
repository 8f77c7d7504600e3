/*
 * Derives the service addresses from the settings and answers questions about them. Create in the
 * header copies the game's fields first and calls the helpers here for editor and debug builds.
 * Init then combines server, product and build type into the static URL fields, so a later change
 * to those settings doesn't reach the addresses until Init runs again.
 */
#include "base/port/Config.h"

#include "base/port/JSystem.h"
#include "base/port/strings/JCharacter.h"
#include "base/port/strings/Localisation.h"
#include "host/Clock.h"
#include "host/Files.h"
#include "host/Settings.h"

#include <algorithm>
#include <cstdio>

namespace tarvex {
namespace {

// True for every type outside the range from APPLITYPE_ANDROID to APPLITYPE_STEAM, so the order of
// those constants matters.
bool IsOldHandset() {
    return Config::APPLI_TYPE < Config::APPLITYPE_ANDROID || Config::APPLI_TYPE > Config::APPLITYPE_STEAM;
}

/// The maker's page for this build. The old handsets have it at the root of the package's host.
Text SiteAddress(const Text& folder) {
    const Text& server = Config::SERVER;
    const Text edition = GetLocalisation().JapanesePackage() ? Text(u"") : u"en/";
    const Text product = Concat(u"?pid=", Config::PID);
    switch (Config::APPLI_TYPE) {
        case Config::APPLITYPE_ANDROID: {
            // Tested before the stores, because this address has neither edition nor product in
            // it.
            if (Config::BUILD_TYPE == Config::BUILDTYPE_SUGO)
                return Concat(server, Config::DEBUG ? u"/campaign-staging/" : u"/campaign/");
            const std::u16string_view store = Config::BUILD_TYPE == Config::BUILDTYPE_AMAZON ? u"amazon/"
                                              : Config::BUILD_TYPE == Config::BUILDTYPE_AU   ? u"au/"
                                                                                             : u"";
            return Concat(server, u"/android/", store, edition, product, u"&from=on50");
        }
        case Config::APPLITYPE_IPHONE:
            return Concat(server, u"/iphone/", edition, product, u"&from=on50");
        case Config::APPLITYPE_STEAM:
            return Concat(server, Config::DEBUG ? u"/dev" : u"", u"/steam/", product);
        default: {
            const int scheme = folder.IndexOf(u"://");
            const int hostEnd = folder.IndexOf(u'/', scheme < 0 ? 0 : scheme + 3);
            return Concat(folder.Substring(0, hostEnd + 1), u"?", Config::CGI_COMMON_QUERY, u"&from=gm",
                          Config::PID);
        }
    }
}

}  // namespace

Text Config::GetPlatform() {
    return JSystem::GetProperty(u"microedition.platform");
}

Text Config::ConvertExtension(const Text& file) {
    return IsOldHandset() ? file : file.Replace(u".gif", u".png").Replace(u".mld", u".ogg");
}

// Names the settings that Create leaves alone when the package was not started as the root
// application. The names must be spelled as in CONFIG_FIELDS, since Create compares the field's
// name as text.
bool Config::BelongsToRoot(std::string_view name) {
    static constexpr std::string_view kNames[] = {
        "DEBUG",           "PTW",           "COUNT_ENABLE",  "PRINT",
        "USE_UNUSE_CHECK", "NUMPADCONTROL", "ENGINE_EDITOR", "AD_UNIT_ID",
        "DEBUG_CMD",       "DEBUG_SEND_SC", "DEBUG_CMD_DEV", "SHOW_DEBUG",
        "SHOW_FPS",        "SHOW_MEM",      "MUTE_SE",       "FPS_UNLIMITED",
        "SHOW_GUIDEPOINT", "DEBUG_SLOW",    "DEBUG_FAST",    "DEBUG_MONEYUP",
        "MU_VC_APPEND_JA",
    };
    return std::find(std::begin(kNames), std::end(kNames), name) != std::end(kNames);
}

// Create records a field only if the game's class has its own static of that name, even one with
// an equal value. Inherited fields therefore give null here.
Text Config::GetDeclared(std::string_view name) {
    const auto found = declared_.find(name);
    return found == declared_.end() ? Text() : found->second;
}

void Config::EmulateBuild() {
    // Any other text leaves LANGUAGE as the game's configuration set it.
    const std::string build = host::settings::GetText("BUILD_EMULATION");
    if (build == "mu") LANGUAGE = -1;
    if (build == "ja") LANGUAGE = 0;
    if (build == "en") LANGUAGE = 1;

    // A timestamp from the game's configuration is kept. Month and day are not padded with zeros,
    // unlike year, hour and minute.
    if (BUILD_TIMESTAMP.IsEmpty()) {
        const host::clock::LocalTime now = host::clock::Local();
        char text[64];
        std::snprintf(text, sizeof text, "%02d/%d/%d %02d:%02d", now.year % 100, now.month, now.day, now.hour,
                      now.minute);
        BUILD_TIMESTAMP = Text::FromUtf8(text);
    }
}

// Runs after Create has copied the fields, so in a debug build it overrides languages the game
// turned off. A language added to CONFIG_LANGUAGES is included without a change here.
void Config::EnableAllLanguages() {
#define ENABLE(Type, Name, Default) Name = true;
    CONFIG_LANGUAGES(ENABLE)
#undef ENABLE
}

void Config::Init(bool replaying, const Text& sourceUrl) {
    URL_PACKAGE =
        IsOldHandset() ? Concat(sourceUrl) : Concat(SERVER, u"/packages/gm", PID, u"/", APPLI_NAME, u".jar");
    // Keeps the slash at the end, which the names appended below rely on.
    const Text folder = URL_PACKAGE.Substring(0, URL_PACKAGE.LastIndexOf(u'/') + 1);
    // On Android the scripts lie beside the package, elsewhere in a cgi folder two levels up.
    const Text scripts = APPLI_TYPE == APPLITYPE_ANDROID ? folder : folder + u"../../cgi/";
    const Text query = Concat(CGI_COMMON_QUERY, u"&pid=", PID);
    URL_RANKING = Concat(scripts, u"ranking.php?", query);
    URL_REGIST_SCORE = Concat(scripts, u"regist_score.php?", query);
    URL_GET_SCORE = Concat(scripts, u"get_score.php?", query);
    URL_SP = Concat(folder, u"save.php?", query);
    URL_DATA = folder + u"903/";
    URL_PHP = folder + u"php/";
    URL_SITE = SiteAddress(folder);

    // Replaying moves only the account and ranking addresses built from this to the development
    // side; the notification server below follows DEBUG alone.
    const Text account = DEBUG || replaying ? SERVER + u"/dev" : SERVER;
    TARVEX_ACOUNT_SERVER = account + u"/web/";
    NUMB_SERVER = account + u"/ncmb/";
    TARVEX_NOTIFICATION_SERVER = Concat(SERVER, DEBUG ? u"/dev" : u"", u"/android/notification/cgi/");

    // Only ever turns these on; other builds keep what the configuration says.
    if (BUILD_TYPE == BUILDTYPE_HATCH) GUI_INPUTPANEL = GUI_DIALOG = FORM_LANGUAGESELECT = true;
}

// Reads the file anew on each call, so an edit takes effect without a restart.
Text Config::GetConfigValue(const Text& key) {
    const auto file = host::files::Read(host::files::DataFolder() + "/config.inf");
    if (!file) return nullptr;
    const Text content = Text::FromUtf8({reinterpret_cast<const char*>(file->data()), file->size()});
    for (const Text& line : content.Split(u"\n")) {
        const int equals = line.IndexOf(u'=');
        // The first equals sign divides the line; lines without one are skipped.
        if (equals < 0 || line.Substring(0, equals).Trim() != key) continue;
        const Text word = line.Substring(equals + 1).Trim();
        // A value that is empty or has anything but ASCII letters and digits doesn't count, and
        // the search goes on to a later line with the same key. "key = ab1" gives "ab1", while
        // "key = a-b" is passed over.
        if (!word.IsEmpty() && std::all_of(word.begin(), word.end(), JCharacter::IsAsciiLetterOrDigit))
            return word;
    }
    return nullptr;
}

}  // namespace tarvex
