#pragma once

#include <string>

namespace pack {

/// Makes all that the game loads from the folder of its sources. What was in the target is lost.
void MakeContent(const std::string& source, const std::string& target);

/// The pictures as they are before anybody has drawn them, and one of each package that shows them all.
void WritePlaceholders(const std::string& source, const std::string& target);

}  // namespace pack
