#pragma once

#include "game/Prelude.h"

namespace game {

class ClerkData;
class CustomerData;

// A nickname is what the player has typed, with its mark, or the name of the table, which follows the
// language.

/// With what the player has typed. False when the person has that name.
bool SetNickname(CustomerData& customer, const Text& typed);
bool SetNickname(ClerkData& clerk, const Text& typed);
/// Older games kept the names of the tables as they were translated.
void UpdateNicknames();

}  // namespace game
