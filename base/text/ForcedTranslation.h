#pragma once

#include "base/port/Core.h"

#include <regex>

namespace tarvex::Language {

/// A developer's rule: what matches the pattern is replaced in every text.
struct ForcedTranslation {
    std::wregex pattern;
    Text replacement;
};

}  // namespace tarvex::Language
