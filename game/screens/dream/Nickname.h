#pragma once

#include "game/Prelude.h"

namespace game {

class CustomerData;
class SubFormEx;

/// Opens the text panel. Whenever it answers with a new name, that becomes the customer's nickname.
void AskNickname(SubFormEx& screen, CustomerData& customer, const Text& caption = u"名付ける");
/// With the panel's answer. False when the player went back or changed nothing.
bool ChangeNickname(CustomerData& customer, const Text& typed);

}  // namespace game
