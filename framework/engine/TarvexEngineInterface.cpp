/*
 * Ties named settings to the variables and calls that carry them out. Each Add in the constructors
 * joins a name, a field of the interface and a setter, which takes a value from the field's side
 * to the engine. Refresh goes the other way and copies the engine's present values into the
 * fields. A setting that is added or converted differently has to be changed on both sides, or the
 * field will show something other than what was set.
 */
#include "framework/engine/TarvexEngineInterface.h"

#include "base/app/IApplication.h"
#include "base/graphics/Graphics.h"
#include "base/input/Canvas.h"
#include "base/port/Config.h"
#include "base/resources/Seb.h"
#include "base/resources/SoundPlayer.h"
#include "framework/core/FormManager.h"
#include "framework/core/GameScreen.h"
#include "framework/core/TfSoftLabel.h"
#include "framework/data/TfSaveManager.h"

namespace tarvex::framework {
namespace {

// The volume of one level. The setters multiply by it and Refresh divides by it, so level 3 goes
// out as 3 * kVolumeOfLevel and comes back as 3.
constexpr int kVolumeOfLevel = SoundPlayer::MAX_VOLUME / 5;

/// A setter for a setting that is a plain variable.
template <class T>
std::function<void(const T&)> To(T& variable) {
    // Holds a reference, so the variable must live as long as the function does. Those passed here
    // are static settings.
    return [&variable](const T& value) { variable = value; };
}

// A setter that gives way to GetConfigValue: when that has a value for the name, the new one is
// ignored. It asks at each call, not when the setter is made. Only the view of the name is kept,
// which is enough for the literals used here.
template <class T>
std::function<void(const T&)> ToConfig(std::string_view name, T& setting) {
    return [name, &setting](const T& value) {
        if (!TarvexEngineInterface::GetConfigValue(name)) setting = value;
    };
}

std::function<void(const int&)> Volume(int type) {
    return [type](int level) { SoundPlayer::GetInstance().SetVolume(type, level * kVolumeOfLevel); };
}
std::function<void(const bool&)> Mute(int type) {
    return [type](bool mute) { SoundPlayer::GetInstance().SetMute(type, mute); };
}

// Landscape brings fullscreen with it and fills in an AD_SIZE of 0 with 4; another size, say 2,
// stays. Turning landscape off changes only the flag.
void SetLandscape(bool landscape) {
    Config::LANDSCAPE_GAME = landscape;
    if (!landscape) return;
    if (Config::AD_SIZE == 0) Config::AD_SIZE = 4;
    Config::FULLSCREEN = true;
}

void RegistBackLabels(const Text& labels) {
    // Empty pieces are skipped: "a,,b" registers a and b, and an empty text registers nothing.
    for (const Text& label : labels.Split(u",")) {
        if (!label.IsEmpty()) Canvas::GetInstance().RegistBackSoftLabel(label);
    }
}

}  // namespace

TarvexEngineInterface::TarvexEngineInterface() : InterfaceBase(u"TarvexEngineInterface") {
    // Looks the application up whenever a setter runs, so the setters reach the one that is
    // current then, not one remembered from construction.
    const auto app = []() -> IApplication& { return Checked(IApplication::GetCurrentApp()); };
    Add(u"pid", pid, ToConfig("PID", Config::PID));
    Add(u"appliName", appliName, ToConfig("APPLI_NAME", Config::APPLI_NAME));
    Add(u"appliTitle", appliTitle, ToConfig("APPLI_TITLE", Config::APPLI_TITLE));
    Add(u"version", version, ToConfig("APPLI_VERSION", Config::APPLI_VERSION));
    Add(u"debug", debug, ToConfig("DEBUG", Config::DEBUG));
    Add(u"lowDepthTest", lowDepthTest, ToConfig("LOWDEPTH_TEST", Config::LOWDEPTH_TEST));
    // Only the size counts; the position is dropped, and Refresh reports it as 0, 0.
    Add<RectF>(u"viewport", viewport,
               [app](const RectF& area) { app().SetViewport(ToInt(area.Width), ToInt(area.Height)); });
    Add<float>(u"resolutionScale", resolutionScale,
               [app](float percent) { app().SetResolutionScaleRatio(percent); });
    Add<bool>(u"landscapeGame", landscapeGame, SetLandscape);
    Add(u"rotation", rotation, To(Config::SCREEN_ROTATION));
    Add(u"statusBar", statusBar, To(GameScreen::StatusBar));
    Add<int>(u"outlineQuality", outlineQuality, Graphics::SetOutlineQuality);
    Add<float>(u"outlineWidth", outlineWidth, Graphics::SetOutlineWidth);
    Add<Text>(u"backLabels", backLabels, RegistBackLabels, false);
    Add<ColorF>(u"labelColor", labelColor, [](const ColorF& c) { TfSoftLabel::LabelColor = Color(c); });
    Add(u"SebAutoAnimation", SebAutoAnimation, To(Seb::AutoAnimation));
    Add(u"bgmVolume", bgmVolume, Volume(SoundPlayer::TYPE_BGM), false);
    Add(u"bgmMute", bgmMute, Mute(SoundPlayer::TYPE_BGM), false);
    Add(u"seVolume", seVolume, Volume(SoundPlayer::TYPE_SE), false);
    Add(u"seMute", seMute, Mute(SoundPlayer::TYPE_SE), false);
    Add(u"logCompress", logCompress, To(Config::LOG_COMPRESS));
    Add(u"logNetwork", logNetwork, To(Config::TRACE_URL));
    Add(u"logTapjoy", logTapjoy, To(Config::LOG_TAPJOY));
    Add(u"logStore", logStore, To(Config::LOG_STORE));
}

// Reads the identity back from Config. After ToConfig has ignored a value, this makes the field
// show the one that really holds.
void TarvexEngineInterface::RefreshIdentity() {
    pid = Config::PID;
    appliName = Config::APPLI_NAME;
    appliTitle = Config::APPLI_TITLE;
    version = Config::APPLI_VERSION;
    debug = Config::DEBUG;
    lowDepthTest = Config::LOWDEPTH_TEST;
}

void TarvexEngineInterface::Refresh() {
    RefreshIdentity();
    const IApplication& app = Checked(IApplication::GetCurrentApp());
    viewport = RectF(Rect(0, 0, app.GetViewport().Width, app.GetViewport().Height));
    resolutionScale = app.GetResolutionScaleRatio();
    landscapeGame = Config::LANDSCAPE_GAME;
    rotation = Config::SCREEN_ROTATION;
    statusBar = GameScreen::StatusBar;
    outlineQuality = Graphics::GetOutlineQuality();
    outlineWidth = Graphics::GetOutlineWidth();
    labelColor = Color(TfSoftLabel::LabelColor);
    SebAutoAnimation = Seb::AutoAnimation;
    const SoundPlayer& sound = SoundPlayer::GetInstance();
    bgmVolume = sound.GetVolume(SoundPlayer::TYPE_BGM) / kVolumeOfLevel;
    seVolume = sound.GetVolume(SoundPlayer::TYPE_SE) / kVolumeOfLevel;
    bgmMute = sound.IsMute(SoundPlayer::TYPE_BGM);
    seMute = sound.IsMute(SoundPlayer::TYPE_SE);
    logCompress = Config::LOG_COMPRESS;
    logNetwork = Config::TRACE_URL;
    logTapjoy = Config::LOG_TAPJOY;
    logStore = Config::LOG_STORE;
}

TarvexGameInterface::TarvexGameInterface() : InterfaceBase(u"TarvexGameInterface") {
    // The form manager is fetched when the setter runs, so constructing the interface doesn't call
    // for it.
    Add<int>(u"frameRate", frameRate, [](int fps) { FormManager::GetInstance().FrameRate = fps; });
    Add(u"fullPad", fullPad, To(GameScreen::FullPad));
    Add(u"density", density, To(GameScreen::DefaultDensity));
    // Goes straight to the static switch, so it needs no save manager to exist yet.
    Add(u"backup", backup, To(TfSaveManager::UseBackup));
}

void TarvexGameInterface::Refresh() {
    frameRate = FormManager::GetInstance().FrameRate;
    fullPad = GameScreen::FullPad;
    density = GameScreen::DefaultDensity;
    backup = TfSaveManager::UseBackup;
}

}  // namespace tarvex::framework
