#pragma once

#include "base/port/Text.h"

#include <ostream>

namespace port {

/// For the messages of failed expectations.
inline void PrintTo(const Text& text, std::ostream* out) {
    *out << (text ? '"' + text.ToUtf8() + '"' : "null");
}

}  // namespace port
