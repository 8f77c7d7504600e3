#pragma once

#include "base/text/TypedText.h"
#include "game/Prelude.h"

namespace game {

/// The answer of a name panel, ready to be kept and shown as it was typed. Null when the player went back,
/// changed nothing or left nothing.
inline Text GetChangedName(const Text& typed) {
    if (!typed || !typed.Contains(u"\b")) return nullptr;
    const Text name = AsTyped(typed);
    return name.IsEmpty() ? Text() : name;
}

/// Earlier versions kept a typed name of a store with only a mark at its end.
inline Text GetStoreName(const Text& kept) {
    return kept.EndsWith(u"\b") ? AsTyped(kept) : kept;
}

}  // namespace game
