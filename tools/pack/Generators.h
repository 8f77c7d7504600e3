#pragma once

#include "tools/pack/art/Studio.h"

namespace pack {

/// An unknown name is a mistake of the line.
Generator NeedGenerator(const Line& line, std::string_view name);

}  // namespace pack
