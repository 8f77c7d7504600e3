#pragma once

#include <stdexcept>

namespace host {

// What the machine refused. The text is one line for the player: what is wrong and what to do about it.
struct Error : std::runtime_error {
    using std::runtime_error::runtime_error;
};

}  // namespace host
