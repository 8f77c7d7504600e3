#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "base/types/Padding.h"

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

/// The platform under the game: its screen, its dialogs and what a phone offers besides. From any thread; a
/// caller elsewhere waits for the UI thread.
namespace tarvex::TarvexPlugin {

void Init(int language, bool log);
void Finish();

// --- Device
// --------------------------------------------------------------------------------------------------

int GetSDK();
/// Its digits as one number: 2018.4.2 is 201842.
int GetEngineVarsion();
Text GetPackageName();
Text GetModel();
Text GetLaunchArguments();
bool IsTablet();
struct BatteryInfo {
    int status, level;  // status 2: charging
};
BatteryInfo GetBatteryInfo();
void Vibrator(std::span<const std::int64_t> pattern);

// --- Screen. Pixels; all sizes stay as they were while a text panel is open.
// --------------------------------

int GetWidth();
int GetHeight();
/// What the application may use.
int GetAppWidth();
int GetAppHeight();
/// Percent at which the base size fits.
float GetScaleRatio(int width, int height);
int GetSystemBarHeight();
int GetStatusBarHeight();
int GetStatusBarPosition();
bool IsFullscreen();
void Fullscreen(bool enable);
/// Dots per inch and density of the display.
float GetDpi();
float GetDensity();

/// Screens with a cut-out.
bool IsBezelless();
std::optional<Padding> GetSafeArea(bool asymmetrical = false);
Alignment GetSensorHousing();

// --- Dialogs and text
// ----------------------------------------------------------------------------------------

/// Waits for the answer: the code of the pressed button, see Dialog. -1 while dialogs are drawn by the game.
int ShowDialog(int type, const Text& title, const Text& msg, const Text& buttons);
void ShowToast(const Text& text, int duration = 0);

/// A null confirmation: the player cancelled.
struct PanelResult {
    Text confirmed, text;
};
/// Throws NotSupportedException while the panel is drawn by the game.
PanelResult ShowFepPanel(const Text& title, const Text& text, int mode, const Text& positive,
                         const Text& negative, int maxLength);
void StartFepPanel(const Text& title, const Text& text, int mode, const Text& positive, const Text& negative,
                   int maxLength);
bool IsFepPanelFinish();
PanelResult GetFepPanelResult();
Text ImeOnBlock(const Text& text, int displayMode, int inputMode);

void StartLanguagePanel(const std::vector<Text>& languages, int index, const Text& customPackLocation,
                        int mode);
bool IsLanguagePanelFinish();
/// The index of the choice, or null; then the location of an own pack, or null.
std::array<Text, 2> GetLanguagePanelResult();

// --- Permissions and notifications
// -------------------------------------------------------------------------------

bool HasPermission(const Text& name);
/// Refused for good.
bool CheckPermissionConfirmAfter(const Text& name);
void RequestPermission2(const Text& name);
void ShowDetailsSettings();
void CancelNotifications(bool notify, bool alarm);
void SetNotificationBackground(bool background);

// --- Files
// -------------------------------------------------------------------------------------------------------

/// "{date}" in the name becomes the date and time. The path, or null when it couldn't be saved.
Text SaveToSd(const Text& file, ByteView data);
Text SaveToTmpCaptureDirectory(const Text& file, ByteView data);

// --- What other platforms have
// -----------------------------------------------------------------------------------

bool IsEndArcadeSplash();
bool iCloudCheckUpdateSync();

}  // namespace tarvex::TarvexPlugin
