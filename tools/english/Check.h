#pragma once

#include <string>
#include <vector>

namespace english {

/// What would show a player of the English game something wrong, each with its file and line: Japanese texts
/// in the code of `game/` without a translation, and translations that contradict each other, stay
/// Japanese, ask for an argument that their source doesn't get, or stand in the file of a folder that doesn't
/// show them. Sets the language to English. The texts of the tables are checked with their columns
/// (tools/check_content).
std::vector<std::string> Check(const std::string& root);

}  // namespace english
