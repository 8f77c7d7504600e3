#pragma once

#include "base/port/Core.h"

/// The maker's application for members.
namespace tarvex::TarvexClub {

inline constexpr Text APP_NAME = u"Tarvex Club", PACKAGE_NAME = u"net.tarvexsoft.club";
inline constexpr Text CLASS_NAME = u"net.tarvexsoft.club.Main",
                      LOBI_CLASS_NAME = u"net.tarvexsoft.club.LobiMain";

/// Its guide, in the player's language.
Text SITE_URL();
/// Tells the platform bridge these names.
void Install();
/// Closes the game when it was opened from there; true when it has.
bool FinishActivity();

}  // namespace tarvex::TarvexClub
