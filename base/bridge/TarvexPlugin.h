#pragma once

#include "base/bridge/OtherPlatforms.h"
#include "base/bridge/PluginBase.h"
#include "base/port/Bytes.h"
#include "base/port/Core.h"
#include "base/types/Padding.h"
#include "base/types/Size.h"

#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <utility>
#include <variant>
#include <vector>

namespace tarvex {
class Bundle;
class Image;
}  // namespace tarvex

/// The platform under the game: its screen, its dialogs and what a phone offers besides. From any thread; a
/// caller elsewhere waits for the UI thread. What only Android has does nothing on a desktop, which answers
/// as a phone without it.
namespace tarvex::TarvexPlugin {

/// Of the game's own class on the side of Android.
template <class T = PlatformValue>
T Utility(std::u16string_view method, PlatformValues arguments = {}, T elsewhere = {}) {
    return PluginBase::CallStatic<T>(u"tarvex.android.plugin.Utility", method, arguments,
                                     std::move(elsewhere));
}

void Init(int language, bool log);
void Finish();
void LogAndroidOnly(const Text& text);

// --- Device

int GetSDK();
Text GetRelease();
/// Its digits and dots; "7.0" when it has none.
Text GetReleaseNumber();
/// Its digits as one number: 2018.4.2 is 201842.
int GetEngineVarsion();
Text GetPackageName();
Text GetModel();
bool IsTablet();
struct BatteryInfo {
    int status, level;  // status 2: charging, 0: there is none
};
BatteryInfo GetBatteryInfo();
/// Milliseconds: wait, vibrate, wait and so on.
void Vibrator(std::span<const std::int64_t> pattern);
bool SupportsDepth24();
/// Milliseconds. Android keeps the server's time running beside the device's clock; false when it isn't
/// there.
bool SetClockTime(std::int64_t time, int precision);
std::int64_t GetClockTime();
/// Of the device's present user; its owner has 0.
std::int64_t GetSerialNumberForUser();
inline bool IsOwner() {
    return GetSerialNumberForUser() == 0;
}

// --- Screen. Pixels; all sizes stay as they were while a text panel is open.

int GetWidth();
int GetHeight();
/// What the application may use.
int GetAppWidth();
int GetAppHeight();
/// Before each use of the sizes in a frame: follows a turn of the device.
void UpdateAppSize();
/// Asks Android anew.
void ResetAppSize();
/// The resolution has changed.
void ResetResolution();
/// Percent at which the base size fits.
float GetScaleRatio(int width, int height);
/// The part of the screen that a desktop game takes: from 4:3 to, with the screen limit, 5:2.
Size GetSteamScreenSize();
int GetSystemBarHeight();
int GetStatusBarHeight();
int GetStatusBarPosition();
bool IsFullscreen();
void Fullscreen(bool enable);

/// Screens with a cut-out.
bool IsBezelless();
std::optional<Padding> GetSafeArea(bool asymmetrical = false);
Alignment GetSensorHousing();
/// Where the editor imitates it on a screen that lies.
inline Alignment sensorHousingAlignment_ = Alignment::Left;

// --- Dialogs and text

/// Waits for the answer: the code of the pressed button, see Dialog. -1 while dialogs are drawn by the game.
int ShowDialog(int type, const Text& title, const Text& msg, const Text& buttons);
/// With a duration the notice stays until it is touched.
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
/// Once: the index of the choice, or null; then the location of an own pack, or null.
std::array<Text, 2> GetLanguagePanelResult();

// --- Preferences: bytes by name, which Android keeps. Each contained game has its own.

void PutPreference(const Text& key, ByteView data);
std::optional<Bytes> GetPreference(const Text& key);
void RemovePreference(const Text& key);
/// As they are kept, with the game's folder before them.
std::vector<Text> GetPreferenceKeys();

// --- Files, by their whole paths

bool FileExists(const Text& path);
std::optional<Bytes> ReadFile(const Text& path);
/// In place of what is there. Nothing happens without the source.
void CopyDirectory(const Text& src, const Text& dst);
/// Of that name, among the player's data.
bool ExistsSaveDirectory(const Text& dirName);

// --- Texts as pictures, in Android's own typeface. Null, or an empty size, without it.

Ref<Image> MakeFontTexture(const Text& text, int color, int size);
Ref<Image> MakeFontTextureBold(const Text& text, int color, int size, int outlineWidth, int outlineQuality);
/// From width, height and ARGB pixels in rows from the top, as Android sends them.
Ref<Image> MakeFontTexture(ByteView data);
SizeF GetFontTextureSize(const Text& text, int size);

// --- Pictures

/// Among the player's pictures. "{date}" in the name becomes the date and time; a name without a dot is only
/// the extension. Where the picture is, or null when it couldn't be saved.
Text SaveToSd(const Text& file, ByteView data);
/// The same for a picture that is only handed on.
Text SaveToTmpCaptureDirectory(const Text& file, ByteView data);
void DeleteTmpCaptureDirectory();

// --- Notifications

/// After so many milliseconds. Option: pairs such as "@id 1 @level 0".
void SendNotification(std::int64_t delay, const Text& text, const Text& option);
/// Those on the screen and those still to come.
inline void CancelNotifications(bool notify, bool alarm) {
    if (notify || alarm) Utility(u"cancelNotifications", {notify, alarm});
}
inline void ClearNotifications(bool notify, bool alarm) {
    CancelNotifications(notify, alarm);
}
/// What the notifications that opened the game brought with them.
inline std::vector<Text> GetNotificationData() {
    return Utility<std::vector<Text>>(u"getNotificationData");
}
inline std::vector<Text> GetNotificationDataDirect() {
    return GetNotificationData();
}
inline void RemoveNotificationData() {
    Utility(u"removeNotificationData");
}
inline void SetNotificationFilter(int level) {
    Utility(u"setNotificationFilter", {level});
}
inline int GetNotificationFilter() {
    return Utility<int>(u"getNotificationFilter");
}
inline void SetNotificationBackground(bool background) {
    Utility(u"setNotificationBackground", {background});
}
/// The address for pushed messages, or null.
inline Text GetGCMRegistrationId() {
    return Utility<Text>(u"getGCMRegistrationId");
}
inline void SetGCMRegistrationId(const Text& token) {
    Utility(u"setGCMRegistrationId", {token});
}
inline bool CheckPlayServices() {
    return Utility<bool>(u"checkPlayServices");
}

// --- Permissions. No name: none is needed.

inline bool HasPermission(const Text& name) {
    return name.IsEmpty() || Utility<bool>(u"hasPermission", {name}, true);
}
/// Refused for good.
inline bool CheckPermissionConfirmAfter(const Text& name) {
    return !name.IsEmpty() && Utility<bool>(u"checkPermissionConfirmAfter", {name});
}
/// With `reboot` the player is asked to start again once it is granted.
void RequestPermission(const Text& name, bool reboot);
/// Asks the player; see LaunchFacts::RequestPermission, which also tells the answer.
inline void RequestPermission2(const Text& name) {
    if (!name.IsEmpty()) Utility(u"requestPermission", {name});
}
inline void LaunchSetting() {
    Utility(u"launchSetting");
}
inline void ShowDetailsSettings() {
    Utility(u"showDetailsSettings");
}

// --- Other applications

inline bool IsInstalledApplication(const Text& package) {
    return Utility<bool>(u"isInstalledApplication", {package});
}
inline Text InstalledApplicationList() {
    return Utility<Text>(u"installedApplicationList");
}
/// Whether it was started; if not, its page in the store may be opened.
bool LaunchApplication(const Text& package, const Text& arguments, bool openStore);
inline Text GetLaunchArguments() {
    return Utility<Text>(u"getLaunchArguments", {}, u"");
}

/// The maker's application for members. The online services know its names.
struct ClubApplication {
    Text package = u"", chatClass = u"";         // the class of its chat screen
    Text chatAction = u"", rankingAction = u"";  // what that screen is asked for
    Text versionKey = u"version", dataKey = u"data";
    std::function<Text()> guidePage;  // for players without it
    Text server = u"https://localhost";
};
inline ClubApplication Club;
inline bool IsInstalledTarvexClub() {
    return IsInstalledApplication(Club.package);
}
/// When the game was opened from there.
inline bool CloseTarvexClub() {
    return Utility<bool>(u"closeTarvexClub");
}
/// The chat (type 0) or the ranking (1) of its members.
void LaunchLobi(const Text& data, int type, int number);
/// What Android opens them by; null elsewhere.
Ref<PlatformObject> CreateLobiIntent(const Text& data, int type, int number);

// --- The intent that started the game

inline bool HasIntent() {
    return Utility<bool>(u"hasIntent");
}
inline Text GetIntentAction() {
    return HasIntent() ? Utility<Text>(u"getIntentAction") : nullptr;
}
inline Text GetIntentPackage() {
    return HasIntent() ? Utility<Text>(u"getIntentPackage") : nullptr;
}
inline Text GetIntentScheme() {
    return HasIntent() ? Utility<Text>(u"getIntentScheme") : nullptr;
}
std::optional<Bundle> GetIntentExtras();
inline void setEmptyIntent() {
    Utility(u"setEmptyIntent");
}
/// The answer to whoever started the game: names and values.
void SetResult(int code, std::span<const std::pair<Text, Text>> extras);

// --- Sharing, adverts

/// Each of the three may be missing.
void ShowShareChooser(const Text& text, const Text& link, const Text& picture);
/// What the store was told when the game was installed: all of it (null), or the value of a key, or null.
Text GetInstallReferrer(const Text& key);

inline void StartAdvertisingId() {
    Utility(u"startAdvertisingId");
}
/// 0 and 1: it is there.
inline int CheckAdvertisingId() {
    return Utility<int>(u"checkAdvertisingId");
}
inline Text GetAdvertisingId() {
    return Utility<Text>(u"getAdvertisingId", {}, u"");
}

// --- Records and parameters that Android keeps

using RecordValue = std::variant<std::monostate, std::int32_t, Text, Bytes>;
/// Columns in the order they are written.
using RecordMap = std::vector<std::pair<Text, RecordValue>>;
Bytes PackRecords(const RecordMap& record);

// `where` goes to the database as it is: a constant, with a ? for each argument.
void InsertSQL(const Text& table, const RecordMap& record);
void UpdateSQL(const Text& table, const RecordMap& record, const Text& where,
               const std::vector<Text>& arguments);
void DeleteSQL(const Text& table, const Text& where, const std::vector<Text>& arguments);
/// With a condition, which begins with the column and "=", or without (null).
bool ExistsSQL(const Text& table, const Text& where = nullptr);
/// None when there is no such table.
std::optional<std::vector<RecordMap>> SelectSQL(const Text& table, const Text& columns = nullptr,
                                                const Text& where = nullptr);

inline void SetParam(const Text& name, const Text& value) {
    Utility(u"setParam", {name, value});
}
inline Text GetParam(const Text& name) {
    return Utility<Text>(u"getParam", {name}, u"");
}

/// Of the member who plays, or null.
Text GetAccount();
/// What the member's account keeps on the server. These wait for the reply, so not on the UI thread.
std::optional<Bytes> GetCloudData();
void SetCloudData(ByteView data);

}  // namespace tarvex::TarvexPlugin
