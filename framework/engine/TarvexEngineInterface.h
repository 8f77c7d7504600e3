#pragma once

#include "base/app/InterfaceBase.h"
#include "base/port/Config.h"
#include "base/port/Core.h"
#include "base/types/Color.h"
#include "base/types/Rect.h"

#include <string_view>

namespace tarvex::framework {

/// Start values that the game's authors give for the whole program. What the game's own Config
/// declares wins over them.
class TarvexEngineInterface : public InterfaceBase {
  public:
    TarvexEngineInterface();

    /// Reads into the fields what holds now, in the running game.
    void Refresh();
    /// Only what identifies the game. Before the settings are read, so that they change just what they name.
    void RefreshIdentity();

    /// What the game's own Config declares for a setting ("PID"), as text, or null.
    static Text GetConfigValue(std::string_view name) { return GetMyConfig(name); }
    static Text GetMyConfig(std::string_view name) { return Config::GetDeclared(name); }
    // A running game has no source of its Config to read or to write: what holds now counts.
    static int GetConfigInt(std::string_view /*name*/, int /*otherwise*/, int now) { return now; }
    static Text GetConfigString(std::string_view /*name*/, const Text& /*otherwise*/, const Text& now) {
        return now;
    }
    static bool GetConfigBool(std::string_view /*name*/, bool /*otherwise*/, bool now) { return now; }
    /// Whether the source has the value now.
    static bool SetConfigValue(std::string_view /*name*/, const Text& /*value*/) { return false; }
    static void UpdateAutorotate() {}

    int pid = 1, version = 100;
    Text appliName = u"", appliTitle = u"";
    bool debug = true, lowDepthTest = true;
    RectF viewport{0, 0, 240, 240};
    float resolutionScale = 100;  // percent
    bool landscapeGame = false, rotation = false, statusBar = true;
    int outlineQuality = 0;  // to 3
    float outlineWidth = 0.5f;
    Text backLabels = u"戻る,";
    ColorF labelColor{1, 1, 1, 1};
    bool SebAutoAnimation = true;
    int bgmVolume = 3, seVolume = 3;  // to 5
    bool bgmMute = false, seMute = false;
    bool logCompress = true, logTapjoy = true, logStore = true;
    bool logNetwork = false;  // addresses hold support codes and accounts
};

/// Those for the game itself.
class TarvexGameInterface : public InterfaceBase {
  public:
    TarvexGameInterface();

    /// Reads into the fields what holds now, in the running game.
    void Refresh();

    int frameRate = 20;
    bool fullPad = true;
    int density = 1;
    bool backup = true;
};

}  // namespace tarvex::framework
