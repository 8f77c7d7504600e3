#pragma once

#include "host/Bitmap.h"

#include <optional>

namespace host::emoji {

/// The picture of a character in the machine's colour emoji font, about 136 pixels wide; none when the font
/// lacks it. Throws when there is no such font. Any thread may call.
std::optional<Bitmap> Render(char32_t character);

}  // namespace host::emoji
