#pragma once

// The types that everything is written with, under the names of each layer.

#include "base/port/ClassInfo.h"
#include "base/port/Exception.h"
#include "base/port/Numbers.h"
#include "base/port/Ref.h"
#include "base/port/Scope.h"
#include "base/port/Text.h"

#define USE_CORE_TYPES       \
    using port::As;          \
    using port::Checked;     \
    using port::Concat;      \
    using port::Exception;   \
    using port::Finally;     \
    using port::Lock;        \
    using port::Make;        \
    using port::Ref;         \
    using port::Self;        \
    using port::Temporarily; \
    using port::Text;        \
    using port::TextBuilder; \
    using port::ToInt;       \
    using port::ToLong;      \
    using port::ToText;      \
    using port::Weak

namespace tarvex {
USE_CORE_TYPES;
}
namespace game {
USE_CORE_TYPES;
}
namespace MyFormEditor {
USE_CORE_TYPES;
}

#undef USE_CORE_TYPES
