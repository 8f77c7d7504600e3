#pragma once

#include <string>
#include <vector>

namespace english {

/// What would show a player of the English game something wrong, each with its file and line: Japanese texts
/// in the code of `game/` without a translation, and translations that contradict each other, stay
/// Japanese or ask for an argument that their source doesn't get. Sets the language to English. The texts of
/// the tables are checked with their columns (tools/check_content).
std::vector<std::string> Check(const std::string& root);

}  // namespace english
