#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace english {

struct Literal {
    int line = 0;
    std::string text;  // UTF-8, without escapes; literals that follow each other are one
};

/// The string literals of C++ code that a player may get to see. Those are all but the arguments of `Log::…`,
/// `Trace` and `…Exception`, and those that a comment exempts: "Not translated: why" for its own line or, on
/// a line of its own, for the statement below; "Nothing below is translated: why" for the rest of the file.
std::vector<Literal> FindShownLiterals(std::string_view code);

}  // namespace english
