#pragma once

#include "game/shell/Prelude.h"

#include <string>

namespace game {

/// The answer of a name panel without its end mark and other control characters. Null when the player went
/// back, changed nothing or left nothing.
inline Text GetChangedName(const Text& typed) {
    if (!typed || !typed.Contains(u"\b")) return nullptr;
    std::u16string name{std::u16string_view(typed)};
    std::erase_if(name, [](char16_t c) { return c < u' '; });
    return name.empty() ? Text() : Text(name);
}

/// With the mark that keeps a text from being translated.
inline Text AsTyped(const Text& name) {
    return name + u"\b";
}

}  // namespace game
