#include "base/port/Config.h"

#include "base/port/JSystem.h"
#include "base/port/strings/Localisation.h"
#include "host/Clock.h"
#include "host/Files.h"
#include "host/Settings.h"

#include <cstdio>

namespace tarvex {

Text Config::GetPlatform() {
    return JSystem::GetProperty(u"microedition.platform");
}

Text Config::ConvertExtension(const Text& file) {
    return file.Replace(u".gif", u".png").Replace(u".mld", u".ogg");
}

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

void Config::EmulateBuild() {
    const std::string build = host::settings::GetText("BUILD_EMULATION");
    if (build == "mu") LANGUAGE = -1;
    if (build == "ja") LANGUAGE = 0;
    if (build == "en") LANGUAGE = 1;

    if (BUILD_TIMESTAMP.IsEmpty()) {
        const host::clock::LocalTime now = host::clock::Local();
        char text[64];
        std::snprintf(text, sizeof text, "%02d/%d/%d %02d:%02d", now.year % 100, now.month, now.day, now.hour,
                      now.minute);
        BUILD_TIMESTAMP = Text::FromUtf8(text);
    }
}

void Config::EnableAllLanguages() {
#define ENABLE(Type, Name, Default) Name = true;
    CONFIG_LANGUAGES(ENABLE)
#undef ENABLE
}

void Config::Init(bool replaying) {
    const Text& query = CGI_COMMON_QUERY;
    const Text product = ToText(PID);
    const Text folder = Concat(SERVER, u"/packages/gm", product, u"/");
    const Text queryWithProduct = Concat(query, u"&pid=", product);
    URL_PACKAGE = Concat(folder, APPLI_NAME, u".jar");
    URL_RANKING = Concat(folder, u"ranking.php?", queryWithProduct);
    URL_REGIST_SCORE = Concat(folder, u"regist_score.php?", queryWithProduct);
    URL_GET_SCORE = Concat(folder, u"get_score.php?", queryWithProduct);
    URL_SP = Concat(folder, u"save.php?", queryWithProduct);
    URL_DATA = folder + u"903/";
    URL_PHP = folder + u"php/";

    if (BUILD_TYPE == BUILDTYPE_SUGO) {
        URL_SITE = Concat(SERVER, DEBUG ? u"/campaign-staging/" : u"/campaign/");
    } else {
        const std::u16string_view store = BUILD_TYPE == BUILDTYPE_AMAZON ? u"amazon/"
                                          : BUILD_TYPE == BUILDTYPE_AU   ? u"au/"
                                                                         : u"";
        const std::u16string_view edition = GetLocalisation().JapanesePackage() ? u"" : u"en/";
        URL_SITE = Concat(SERVER, u"/android/", store, edition, u"?pid=", product, u"&from=on50");
    }

    const Text account = DEBUG || replaying ? SERVER + u"/dev" : SERVER;
    TARVEX_ACOUNT_SERVER = account + u"/web/";
    NUMB_SERVER = account + u"/ncmb/";
    TARVEX_NOTIFICATION_SERVER = Concat(SERVER, DEBUG ? u"/dev" : u"", u"/android/notification/cgi/");

    if (BUILD_TYPE == BUILDTYPE_HATCH) GUI_INPUTPANEL = GUI_DIALOG = FORM_LANGUAGESELECT = true;
}

Text Config::GetConfigValue(const Text& key) {
    const auto file = host::files::Read(host::files::DataFolder() + "/config.inf");
    if (!file) return nullptr;
    const Text content = Text::FromUtf8({reinterpret_cast<const char*>(file->data()), file->size()});
    for (const Text& line : content.Split(u"\n")) {
        const int equals = line.IndexOf(u'=');
        if (equals < 0 || line.Substring(0, equals).Trim() != key) continue;
        const Text word = line.Substring(equals + 1).Trim();
        const auto isLetterOrDigit = [](char16_t unit) {
            return (unit >= u'0' && unit <= u'9') || (unit >= u'a' && unit <= u'z') ||
                   (unit >= u'A' && unit <= u'Z');
        };
        if (!word.IsEmpty() && std::all_of(word.begin(), word.end(), isLetterOrDigit)) return word;
    }
    return nullptr;
}

}  // namespace tarvex
