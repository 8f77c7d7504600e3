#pragma once

#include <string>
#include <vector>

namespace english {

/// What would show a player of the English game something wrong, each with its file and line: Japanese texts
/// of `content/tables` and `game/` without a translation, and translations that contradict each other, stay
/// Japanese or ask for an argument that their source doesn't get. Sets the language to English.
std::vector<std::string> Check(const std::string& root);

}  // namespace english
