#pragma once

#include "base/port/Core.h"

#include <atomic>

/// Links this installation to an account of the player, who signs in with the browser.
namespace tarvex::TarvexAccount {

inline constexpr Text PREF_KEY = u"KEY", PREF_USROBJID = u"USR_OBJ_ID";
inline constexpr Text ENC_KEY_0 = u"0", ENC_KEY_1 = u"1", ENC_KEY_2 = u"2", ENC_KEY_3 = u"3",
                      ENC_KEY_4 = u"4";
inline constexpr Text ENC_PID_ERR_01 = u"E101", ENC_PID_ERR_02 = u"E102", ENC_USRID_ERR_01 = u"E111";
inline constexpr Text ENC_FRIID_ERR_01 = u"E121", ENC_FRIID_ERR_02 = u"E122";

/// The page is open, and the server hasn't been asked for the outcome yet.
inline std::atomic<bool> IsOpendLoginPage = false;

/// Twelve digits that stand for this installation.
Text Key();
/// "" while it isn't linked.
Text UserObjectId();
inline bool IsLogined() {
    return !UserObjectId().IsEmpty();
}
/// Waits until the player is back from the browser, and tells whether it is linked now. On a worker.
bool OpenLoginPage();
/// Asks the server, over the next frames.
void UpdateUserObjectId();
inline void Resume() {
    UpdateUserObjectId();
}

}  // namespace tarvex::TarvexAccount
