#pragma once

#include "base/port/Bytes.h"

#include <map>
#include <string>

namespace pack {

/// The files of a map folder, by name, from the texts of a folder: models.txt says how people walk over each
/// chip model, every other text is a map. `name` is how errors call the folder.
std::map<std::string, port::Bytes> MakeMaps(const std::string& folder, const std::string& name);

}  // namespace pack
