/*
 * Connects the kinds of touch values to the stored system settings. Settings::Get and
 * Settings::Set look up a kind in kSettings and call the getter or setter of its row. A setter
 * stores the value first and, except for the game speed, then passes it on to what depends on it,
 * such as the sound or the forms. An unknown kind does nothing in Set.
 */
#include "game/player/Settings.h"

#include "base/app/IApplication.h"
#include "base/port/Config.h"
#include "base/resources/SoundPlayer.h"
#include "framework/core/FormManager.h"
#include "framework/core/TfFormBase.h"
#include "framework/world/surfaces/SurfaceManager.h"
#include "framework/world/surfaces/TfGameView.h"
#include "game/data/SoundDefine.h"
#include "game/player/AppData.h"
#include "game/state/S.h"

namespace game {
namespace {

void SetQuality(int value) {
    S::System::Quality = value;
    AppData::UpdateResolutionScaleRatio();
}

void SetSoundLevel(int type, int level) {
    SoundPlayer& player = SoundPlayer::GetInstance();
    player.SetVolume(type, level * AppData::kFullVolumn);
    // Level 0 mutes the type as well. Both calls have to come before ReflectVolumeAndMute, which
    // applies them.
    player.SetMute(type, level == 0);
    player.ReflectVolumeAndMute();
}

void SetMusicLevel(int value) {
    S::System::BgmLevel = value;
    SetSoundLevel(SoundPlayer::TYPE_BGM, value);
}

/// Lets the player hear it.
void SetEffectsLevel(int value) {
    S::System::SeLevel = value;
    SetSoundLevel(SoundPlayer::TYPE_SE, value);
    // Comes last, so that the click is played at the new level.
    AppData::PlaySe(SoundDefine::ClickButton);
}

void SetCurrency(int value) {
    S::System::Currency = value;
    FormManager::GetInstance().DrawAllForms();
}

/// -1 follows the device, anything else keeps the screen as it is now, also at the next start.
void SetOrientation(int value) {
    if (Config::ADMOB_ENABLE) return;
    IApplication& app = TfFormBase::app_();
    // The given number counts only as -1 or not: what is stored is the orientation that the app
    // reports now.
    if (value != -1) value = app.GetOrientation();
    S::System::ScreenOrientation = value;
    SurfaceManager::SetAutoRotation(value == -1);
    app.SetOrientation(value);
    FormManager::GetInstance().DrawAllForms();
    SurfaceManager::CheckScreenRotation(true);
}

const struct Setting {
    int kind;
    int (*get)();
    void (*set)(int value);
} kSettings[] = {
    {TfGameView::VALUE_QUALITY, [] { return S::System::Quality(); }, SetQuality},
    {TfGameView::VALUE_GAMESPEED, [] { return S::System::GameSpeed(); },
     [](int value) { S::System::GameSpeed = value; }},
    {TfGameView::VALUE_BGM_VOLUME, [] { return S::System::BgmLevel(); }, SetMusicLevel},
    {TfGameView::VALUE_SE_VOLUME, [] { return S::System::SeLevel(); }, SetEffectsLevel},
    {TfGameView::VALUE_CURRENCY, [] { return S::System::Currency(); }, SetCurrency},
    {TfGameView::VALUE_ORIENTATION, [] { return S::System::ScreenOrientation(); }, SetOrientation},
};

const Setting* Find(int kind) {
    const auto found = std::ranges::find(kSettings, kind, &Setting::kind);
    return found == std::end(kSettings) ? nullptr : found;
}

}  // namespace

bool Settings::IsSetting(int kind) {
    return Find(kind) != nullptr;
}

int Settings::Get(int kind) {
    const Setting* setting = Find(kind);
    return setting ? setting->get() : 0;
}

void Settings::Set(int kind, int value) {
    // An equal value is dropped here, so that picking the same level again neither redraws nor
    // clicks.
    if (const Setting* setting = Find(kind); setting && setting->get() != value) setting->set(value);
}

}  // namespace game
