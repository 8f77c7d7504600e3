#pragma once

#include "base/port/Core.h"

#include <concepts>
#include <map>
#include <string_view>

namespace tarvex {

enum class Platforms { Android, iOS, NSwitch, PS4, x86 };

// Each setting once: type, name, default. The defaults are those of a developer's build in the editor; what
// derives from DEBUG and PTW is written out.
#define CONFIG_FIELDS(F)                                                \
    /* What is built */                                                 \
    F(int, APPLI_TYPE, APPLITYPE_ANDROID)                               \
    F(int, BUILD_TYPE, BUILDTYPE_NORMAL)                                \
    F(int, APPLI_VERSION, 100)                                          \
    F(int, PID, 25)                                                     \
    F(Text, PID_NAME, u"cGlk")                                          \
    F(Text, APPLI_NAME, u"tarvex")                                      \
    F(Text, APPLI_TITLE, u"")                                           \
    F(Text, OUTPUT_CSV_NAME, u"output")                                 \
    F(Text, BUILD_TIMESTAMP, u"")                                       \
    F(Text, OLD_SAVENAME, u"")                                          \
    F(Text, ROOT_FOLDER, u"")                                           \
    F(Text, CGI_COMMON_QUERY, nullptr)                                  \
    F(Text, APP_ID, nullptr)                                            \
    /* For developers */                                                \
    F(bool, DEBUG, true)                                                \
    F(bool, PTW, false)                                                 \
    F(bool, COUNT_ENABLE, true)                                         \
    F(bool, PRINT, true)                                                \
    F(bool, USE_UNUSE_CHECK, true)                                      \
    F(bool, NUMPADCONTROL, false)                                       \
    F(bool, DEBUG_CMD, true)                                            \
    F(bool, DEBUG_SEND_SC, false)                                       \
    F(bool, DEBUG_CMD_DEV, true)                                        \
    F(bool, SHOW_DEBUG, true)                                           \
    F(bool, SHOW_FPS, true)                                             \
    F(bool, SHOW_MEM, false)                                            \
    F(bool, MUTE_SE, true)                                              \
    F(bool, FPS_UNLIMITED, false)                                       \
    F(bool, SHOW_GUIDEPOINT, true)                                      \
    F(bool, DEBUG_SLOW, true)                                           \
    F(bool, DEBUG_FAST, true)                                           \
    F(bool, DEBUG_MONEYUP, true)                                        \
    F(bool, DEBUG_UID, true)                                            \
    F(Text, UID, u"")                                                   \
    F(bool, LOG_COMPRESS, true)                                         \
    F(bool, LOG_TAPJOY, true)                                           \
    F(bool, LOG_STORE, true)                                            \
    F(bool, TRACE_URL, false)                                           \
    F(bool, ENGINE_EDITOR, true)                                        \
    /* At run time */                                                   \
    F(bool, POST_MARK, true)                                            \
    F(bool, USE_HEAP_STORAGE, true)                                     \
    F(bool, USE_MEMORY, true)                                           \
    F(bool, USE_MEXA_UNIT1, true)                                       \
    F(bool, FAST_BRIGHTNESS, true)                                      \
    F(int, LANGUAGE, -1) /* -1 = the player's, 0 Japanese, 1 English */ \
    F(bool, TRANSLATE, true)                                            \
    F(bool, FULLSCREEN, false)                                          \
    F(bool, ICLOUD, false)                                              \
    F(bool, ICLOUD_V2, false)                                           \
    F(bool, LOCALIZE_FONT_SCALE, true)                                  \
    F(bool, LOWDEPTH_TEST, false)                                       \
    F(bool, LANDSCAPE_GAME, false)                                      \
    F(bool, MULTI_USER_ENABLE, false)                                   \
    F(bool, SAVEDATA_LOCALIZE, false)                                   \
    F(bool, MULTIPLE_PACKAGE, false)                                    \
    F(bool, FRAMEWORK, false)                                           \
    F(bool, MU_VC_APPEND_JA, false)                                     \
    F(bool, FAST_LOADER, false)                                         \
    F(bool, HTTPS, true)                                                \
    F(bool, SCREEN_ROTATION, false)                                     \
    F(bool, ASIA_FONT_SCALE, false)                                     \
    F(bool, USE_STEAM, false)                                           \
    F(bool, USE_FORMEDITOR, false)                                      \
    F(bool, USE_ADVERTISING_ID, false)                                  \
    F(int, TOUCH_EFFECT_FPS, 0)                                         \
    F(int, SAFEAREA_TYPE_BOTTOM, SAFEAREA_B_NONE)                       \
    F(bool, ADMOB_ENABLE, false)                                        \
    F(int, AD_SIZE, 0)                                                  \
    F(int, AD_LOCATION, 1)                                              \
    F(Text, AD_UNIT_ID, u"")                                            \
    F(bool, INTERNET, true)                                             \
    F(bool, GUI_INPUTPANEL, false)                                      \
    F(bool, GUI_DIALOG, false)                                          \
    F(bool, FORM_LANGUAGESELECT, false)                                 \
    /* Languages on offer */                                            \
    CONFIG_LANGUAGES(F)                                                 \
    /* Where the services are: scheme, host and port */                 \
    F(Text, SERVER, u"https://localhost")

#define CONFIG_LANGUAGES(F)       \
    F(bool, LANG_EN_ENABLE, true) \
    F(bool, LANG_CN_ENABLE, true) \
    F(bool, LANG_TW_ENABLE, true) \
    F(bool, LANG_KR_ENABLE, true) \
    F(bool, LANG_TH_ENABLE, true) \
    F(bool, LANG_FR_ENABLE, true) \
    F(bool, LANG_DE_ENABLE, true) \
    F(bool, LANG_IT_ENABLE, true) \
    F(bool, LANG_ES_ENABLE, true) \
    F(bool, LANG_PT_ENABLE, true) \
    F(bool, LANG_RU_ENABLE, true) \
    F(bool, LANG_AR_ENABLE, true) \
    F(bool, LANG_HI_ENABLE, true) \
    F(bool, LANG_TR_ENABLE, true)

/// The settings of the whole program. A game derives a class with static fields of the same names and hands
/// it to Create. Written on the UI thread before other threads start, later only field by field.
class Config {
  public:
    static constexpr int APPLITYPE_DOCOMO = 0;
    static constexpr int APPLITYPE_SOFTBANK = 1;
    static constexpr int APPLITYPE_ANDROID = 2;
    static constexpr int APPLITYPE_IPHONE = 3;
    static constexpr int APPLITYPE_STEAM = 4;

    static constexpr int BUILDTYPE_NORMAL = 0;
    static constexpr int BUILDTYPE_AMAZON = 1;
    static constexpr int BUILDTYPE_AU = 2;
    static constexpr int BUILDTYPE_SUGO = 3;
    static constexpr int BUILDTYPE_HATCH = 4;
    static constexpr int BUILDTYPE_ARCADE = 5;

    static constexpr int SAFEAREA_B_NONE = 0;
    static constexpr int SAFEAREA_B_PORTRAIT = 1;
    static constexpr int SAFEAREA_B_LANDSCAPE = 2;
    static constexpr int SAFEAREA_B_ALL = 3;

#define CONFIG_DECLARE(Type, Name, Default) static inline Type Name = Default;
    CONFIG_FIELDS(CONFIG_DECLARE)
#undef CONFIG_DECLARE

    // Service addresses, made by Init.
    static inline Text TARVEX_ACOUNT_SERVER, NUMB_SERVER, TARVEX_NOTIFICATION_SERVER;
    static inline Text URL_REGIST_SCORE, URL_GET_SCORE, URL_RANKING, URL_DATA, URL_SITE, URL_VERSIONUP,
        URL_SP, URL_PACKAGE, URL_PHP;

    // What the current frame drew, for developers; counted while COUNT_ENABLE is on.
    static inline int drawImageCount_, drawStringCount_, drawShapeCount_;
    static inline int drawImageArea_, drawSourceImageArea_, createImageArea_;
    static inline int checkCount_;  // the frame's number

    /// Takes over what the game's configuration declares. A package started by another game keeps that game's
    /// developer settings.
    template <std::derived_from<Config> GameConfig>
    static void Create(bool rootApplication = true) {
        USE_FORMEDITOR = true;
        const int appliType = APPLI_TYPE;
        declared_.clear();
#define CONFIG_COPY(Type, Name, Default)                                                \
    if (!IsSame(&GameConfig::Name, &Name)) declared_[#Name] = Concat(GameConfig::Name); \
    if (rootApplication || !BelongsToRoot(#Name)) Name = GameConfig::Name;
        CONFIG_FIELDS(CONFIG_COPY)
#undef CONFIG_COPY
        APPLI_TYPE = appliType;
        if (ENGINE_EDITOR) {
            EmulateBuild();
            APPLI_TYPE = GameConfig::APPLI_TYPE;
        }
        if (DEBUG) EnableAllLanguages();
    }

    /// The value that the game's configuration has in a field of that name, as text, or null.
    static Text GetDeclared(std::string_view name);

    /// Builds the service addresses. Development services are used by debug builds and while input is being
    /// recorded or replayed. The old handsets' addresses lie beside the one that the application came from.
    static void Init(bool replaying = false, const Text& sourceUrl = nullptr);
    static void Init(const char16_t* sourceUrl) = delete;

    static constexpr Platforms Platform() {
        return Platforms::Android;
    }
    static constexpr bool CheckVRAM() {
        return false;
    }
    static Text GetPlatform();
    /// Names of files as the old handsets had them: elsewhere ".gif" is ".png" and ".mld" is ".ogg".
    static Text ConvertExtension(const Text& file);
    /// The word that "config.inf" in the data folder gives for a key ("key = word"), or null.
    static Text GetConfigValue(const Text& key);

  private:
    static bool BelongsToRoot(std::string_view name);
    static void EmulateBuild();
    static void EnableAllLanguages();
    static bool IsSame(const void* a, const void* b) noexcept {
        return a == b;
    }

    static inline std::map<std::string_view, Text> declared_;
};

}  // namespace tarvex
