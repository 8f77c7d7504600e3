#pragma once

#include "game/events/ScriptEvent.h"

namespace game {

/// Whether a line of terms holds (ScriptTerms.cpp).
bool HoldsLine(const ScriptEvent::Line& terms);
/// Does what a line of a script says (ScriptActions.cpp).
Ref<TfFormBase> RunLine(const ScriptEvent::Line& scr, const Text& args, const ScriptEvent::Numbers& argi);

}  // namespace game
