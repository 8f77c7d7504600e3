#pragma once

#include <functional>
#include <string_view>

/// The program's log: lines of UTF-8, written to standard error from any thread.
namespace host::log {

void Line(std::string_view text);

/// Sends the lines elsewhere; an empty function = standard error again.
void SetSink(std::function<void(std::string_view)> sink);

}  // namespace host::log
