// Measuring and drawing plain text. Main thread only.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "host/Gpu.h"

namespace host::fonts {

// None is the host's own font; it has Latin and Japanese letters.
enum class FontId : std::uint32_t { None = 0 };

// A font of the content by its path without the extension, such as "Fonts/default". None when there is no
// such file; throws Error when there is one that is no font. The same path gives the same id.
FontId Load(std::string_view path);
// The font's family; "" for None.
std::string Name(FontId font);

struct Style {
    FontId font = FontId::None;
    int size = 16;  // pixels; below 1 draws nothing
    bool bold = false;
    bool italic = false;
    gpu::Color color{};
    float outline = 0;  // pixels by which each letter is swollen on all sides; adds nothing to the width

    friend bool operator==(const Style&, const Style&) = default;
};

// The plain sum of the letters' advances: no kerning, combining marks count 0. With line feeds, the widest
// line. A letter that the font lacks is taken from the host's other fonts.
float Width(const Style& style, std::u16string_view text);
float LineHeight(const Style& style);
// False when no font has one of the letters: a box is drawn for it.
bool CanDraw(const Style& style, std::u16string_view text);

// Draws into the current target, left-aligned, with the top-left corner of the first line at (x, top); y
// counts upwards as everywhere in gpu. Line feeds break lines, nothing else does. Of the state everything
// but the texture is used, so text can be clipped, blended and put in depth like any picture.
void Draw(const Style& style, std::u16string_view text, float x, float top, const gpu::State& state = {},
          const gpu::Matrix& matrix = {}, float z = 0);

// The text as a picture of its own, just large enough, outline included.
Bitmap Render(const Style& style, std::u16string_view text);

}  // namespace host::fonts
