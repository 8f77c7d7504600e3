/*
 * Draws one character from the system's colour emoji font with FreeType and returns it with
 * straight alpha, bottom row first. The font opens at the first call and stays open. The mutex
 * covers the whole call, because the picture lies in the face's single glyph slot, which the next
 * load overwrites.
 */
#include "host/Emoji.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <mutex>
#include <stdexcept>
#include <string>

namespace host::emoji {
namespace {

constexpr const char* kEmojiFont = "/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf";

class EmojiFont {
  public:
    EmojiFont() {
        if (FT_Init_FreeType(&library_) != 0) throw std::runtime_error("FreeType doesn't start");
        // The emoji are bitmaps of fixed sizes, so the face takes its first one instead of a
        // wished size.
        if (FT_New_Face(library_, kEmojiFont, 0, &face) == 0 && FT_Select_Size(face, 0) == 0) return;
        FT_Done_FreeType(library_);
        throw std::runtime_error(std::string(kEmojiFont) + " is missing: install fonts-noto-color-emoji");
    }
    EmojiFont(const EmojiFont&) = delete;
    ~EmojiFont() { FT_Done_FreeType(library_); }

    FT_Face face = nullptr;

  private:
    FT_Library library_ = nullptr;
};

}  // namespace

std::optional<Bitmap> Render(char32_t character) {
    static std::mutex mutex;
    const std::lock_guard lock(mutex);
    static const EmojiFont font;
    const FT_UInt index = FT_Get_Char_Index(font.face, character);
    if (index == 0 || FT_Load_Glyph(font.face, index, FT_LOAD_COLOR) != 0) return std::nullopt;
    const FT_Bitmap& glyph = font.face->glyph->bitmap;
    if (glyph.pixel_mode != FT_PIXEL_MODE_BGRA) return std::nullopt;

    Bitmap bitmap{static_cast<int>(glyph.width), static_cast<int>(glyph.rows), {}};
    for (int y = bitmap.height - 1; y >= 0; y--) {
        const std::uint8_t* bgra = glyph.buffer + y * glyph.pitch;
        for (int x = 0; x < bitmap.width; x++, bgra += 4) {
            const auto straight = [&](int i) {
                // FreeType's colours are multiplied by alpha: 64 at alpha 128 becomes 64 * 255 /
                // 128 = 127. Alpha 0 would divide by zero.
                return static_cast<std::uint8_t>(bgra[3] ? bgra[i] * 255 / bgra[3] : 0);
            };
            bitmap.pixels.push_back({straight(2), straight(1), straight(0), bgra[3]});
        }
    }
    return bitmap;
}

}  // namespace host::emoji
