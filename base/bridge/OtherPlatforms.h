// What only other platforms have: the answers here are fixed.
#pragma once

#include "base/port/Bytes.h"
#include "base/port/Core.h"

#include <array>
#include <cstdint>
#include <span>

namespace tarvex {
class Image;
}

namespace tarvex::TarvexPlugin {

// clang-format off

// --- The device

inline constexpr Text REGION_NAMES[] = {u"jp", u"us", u"eu", u"asia", u"hk", u"ko", u"tw"};
constexpr int GetRegionIndex() { return 0; }
inline Text GetRegionName() { return REGION_NAMES[GetRegionIndex()]; }
/// A console's language and country; the player's are those of JLocale.
inline std::array<Text, 2> GetLanguageCode(bool /*reCheck*/ = false) { return {u"ja", u"JP"}; }
constexpr float Get_iOSVersionF() { return 0; }
inline Text Get_iOSVersionS() { return u"Unknown"; }
constexpr bool IsWeakDrawDevice(std::span<const Text> /*devNG*/ = {}) { return false; }
constexpr int IsPB() { return 0; }
constexpr int GetServerResponseTime() { return 0; }
constexpr bool IsTapjoyRestriction() { return false; }

// --- Its own screens

inline void StartArcadeSplash() {}
constexpr bool IsEndArcadeSplash() { return true; }
inline void startInputPanel(const Text& /*title*/, const Text& /*text*/, int /*maxLength*/) {}
constexpr bool isEndInputPanel() { return true; }
inline Text getResultInputPanel() { return nullptr; }
constexpr bool CheckNotification() { return true; }
inline void StartNotificationEnableDialog() {}
inline void jumpNotificationSettings() {}
inline void QuestionDialog_PushNotify() {}
inline void jumpStore(const Text& /*storeId*/) {}
inline void JumpStore(std::int64_t /*appId*/) {}
inline void jumpStoreTarvexsoft() {}
inline void Share(const Text& /*text*/, const Text& /*link*/, const Text& /*picture*/) {}

// --- Copies of the saves

inline void BackupCreate() {}
constexpr bool BackupExists() { return false; }
constexpr bool BackupRestore() { return false; }
inline int CopySaveDirectory(const Text& /*src*/, const Text& /*dst*/) { return 0; }
inline void iCloudLoadStart(const Text& /*key*/) {}
constexpr int iCloudLoadingCount() { return 0; }
inline void iCloudLoadEnded() {}
inline void iCloudSave(const Text& /*key*/, ByteView /*data*/) {}
constexpr bool iCloudCheckUpdateSync() { return false; }

// --- Players, scores and trophies: nobody is ever signed in, and a ranking never arrives.

inline void AuthenticateNativeUser() {}
constexpr bool IsAuthenticateNativeUser() { return false; }
inline Text GetAuthenticateNativeUserName() { return nullptr; }
inline Ref<Image> GetAuthenticateNativeUserImage() { return nullptr; }
inline void ShowScores() {}
inline void SendScore(const Text& /*scoreId*/, std::int64_t /*score*/) {}
inline void StartRankingLoad(const Text& /*scoreIds*/) {}
constexpr int IsEndRankingLoad() { return -1; }
inline Text GetResultRankingLoad() { return u""; }
inline void AchievementShow() {}
inline void AchievementLoad() {}
inline void AchievementSend(const Text& /*achievementId*/, int /*progress*/) {}
void AchievementResetAll();
inline void TrophyInitialise() {}
inline void TrophyTerminate() {}
inline void TrophyUnlock(int /*trophyId*/) {}
constexpr bool TrophyIsUnlock(int /*trophyId*/) { return false; }

// clang-format on

}  // namespace tarvex::TarvexPlugin
