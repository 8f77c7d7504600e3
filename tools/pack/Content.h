#pragma once

#include <string>
#include <vector>

namespace pack {

/// Makes all that the game loads from the folder of its sources. Packages in the target whose sources are
/// still the same are left alone.
void MakeContent(const std::string& source, const std::string& target);

/// The pictures that the build makes, and one of each package that shows them all. No packages means all.
void WritePictures(const std::string& source, const std::string& target, std::vector<std::string> packages);

/// "PACKAGE NAME" for each picture that still shows one of the shapes.
std::vector<std::string> ListStandIns(const std::string& source);

}  // namespace pack
