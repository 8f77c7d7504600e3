#pragma once

#include "base/port/Core.h"

#include <vector>

namespace tarvex {

enum class AppEventType { Hidden, Sleep, Browser, Exit, Resume };

/// Something that happened to the whole application; the forms are told, the top one first.
struct AppEvent {
    AppEventType Type;
    std::vector<Text> Args;  // Browser: the address
};

}  // namespace tarvex
