#pragma once

#include "game/Prelude.h"

#include <functional>

namespace game {

class CustomerData;
class SubFormEx;

/// Opens the text panel. Whenever it answers with a new name, that becomes the customer's nickname, and the
/// screen hears of it if it is still there.
void AskNickname(SubFormEx& screen, CustomerData& customer, const Text& caption,
                 std::function<void()> onRenamed);
/// With the panel's answer. False when the player went back or changed nothing.
bool ChangeNickname(CustomerData& customer, const Text& typed);

}  // namespace game
