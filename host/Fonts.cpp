/*
 * Measures and draws text with FreeType and keeps the letters' pictures on texture pages. The text
 * is read letter by letter with Next, and Find measures a letter once for each style. For Draw,
 * Ready puts the picture on a page, where FindRoom may empty an old one, and quads go out page by
 * page; Render blends the same pictures into a Bitmap without textures. Letters are made in raster
 * pixels, at sizes up to 256, and Stretch leads from there to the text's size. One Library is
 * shared without a lock, so calls must not overlap.
 */
#include "host/Fonts.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include <locale.h>
#include <wchar.h>

#include <algorithm>
#include <cmath>
#include <unordered_map>
#include <vector>

#include "host/Assets.h"
#include "host/Error.h"

namespace host::fonts {
namespace {

// The host's own fonts, the first that has a letter draws it.
constexpr const char* kSystemFonts[] = {
    "/usr/share/fonts/truetype/vlgothic/VL-PGothic-Regular.ttf",
    "/usr/share/fonts/opentype/ipafont-gothic/ipagp.ttf",
    "/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc",
    "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf",
    "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc",
    "/usr/share/fonts/truetype/tlwg/Loma.ttf",
};

// Larger letters are drawn at this size and stretched.
constexpr int kMaxSize = 256;
constexpr int kPageSide = 1024;
// When no page has room and this many exist, the one drawn from longest ago is emptied.
constexpr std::size_t kMostPages = 4;

// An open font. FreeType keeps one current size for a face, and `size` remembers it for SetSize; 0
// is none yet.
struct Face {
    std::string path, name;
    std::vector<std::uint8_t> file;  // of the content: FreeType reads from it as long as the face lives
    FT_Face face = nullptr;
    int size = 0;
};

// A letter in one style. The picture comes at the first drawing.
struct Glyph {
    float advance = 0;
    // Null for characters with neither picture nor width, such as control characters; CanDraw
    // doesn't count these as lacking.
    Face* face = nullptr;
    FT_UInt index = 0;
    // -1 means that the picture has to be made, for the first time or again after its page was
    // emptied.
    int page = -1;
    int x = 0, y = 0, width = 0, height = 0;  // in the page
    int left = 0, top = 0;                    // of the picture, from the pen at the foot of the line
};

// A letter's picture before it is on a page. `left` runs from the pen to the first column, `top`
// from the foot of the line up to the upper edge.
struct Raster {
    int width = 0, height = 0, left = 0, top = 0;
    std::vector<std::uint8_t> coverage;  // top row first
};

// A texture of letters, filled in shelves of similar height.
struct Page {
    // A row of letters: `y` is where it starts in the page, `used` the width taken so far.
    struct Shelf {
        int y, height, used;
    };
    gpu::TextureId texture = gpu::TextureId::None;
    std::vector<Shelf> shelves{};
    int used = 0;
    std::uint64_t lastUse = 0;
};

struct Library {
    FT_Library freetype = nullptr;
    FT_Stroker stroker = nullptr;
    locale_t unicode = nullptr;
    std::vector<std::unique_ptr<Face>> system;
    std::vector<std::unique_ptr<Face>> loaded;  // FontId 1 is the first
    // Entries stay for the whole run and keep their address when the map grows, so a Glyph&
    // outlasts later insertions.
    std::unordered_map<std::uint64_t, Glyph> glyphs;
    std::vector<Page> pages;
    // Counts drawn letters and serves as the clock for Page::lastUse.
    std::uint64_t uses = 0;
};

// Without `file` FreeType opens the path, and reads only the letters that are used: the system's fonts are
// large.
std::unique_ptr<Face> OpenFace(FT_Library freetype, std::string_view path,
                               std::optional<std::vector<std::uint8_t>> file = std::nullopt) {
    auto face = std::make_unique<Face>();
    face->path = path;
    if (file) face->file = std::move(*file);
    // After the move `file` still holds a value, an emptied vector, so it still tells the two
    // cases apart.
    const FT_Error error = file ? FT_New_Memory_Face(freetype, face->file.data(),
                                                     static_cast<FT_Long>(face->file.size()), 0, &face->face)
                                : FT_New_Face(freetype, face->path.c_str(), 0, &face->face);
    if (error || !FT_IS_SCALABLE(face->face)) return nullptr;
    if (face->face->family_name) face->name = face->face->family_name;
    return face;
}

Library& Fonts() {
    // Never destroyed: letters may be drawn by whatever still runs at the end.
    static Library& library = *[] {
        auto made = std::make_unique<Library>();
        if (FT_Init_FreeType(&made->freetype) || FT_Stroker_New(made->freetype, &made->stroker)) {
            throw Error("FreeType can't be started; install libfreetype6 again.");
        }
        made->unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
        for (const char* path : kSystemFonts) {
            // Fonts that can't be opened are passed over. At least one must remain, because FaceOf
            // falls back on system[0].
            if (auto face = OpenFace(made->freetype, path)) made->system.push_back(std::move(face));
        }
        if (made->system.empty()) {
            throw Error(std::string("No font can be read. Install the packages fonts-vlgothic and "
                                    "fonts-dejavu-core, so that there is ") +
                        kSystemFonts[0] + ".");
        }
        return made.release();
    }();
    return library;
}

Face& FaceOf(FontId font) {
    Library& library = Fonts();
    const auto number = static_cast<std::uint32_t>(font);
    // None and unknown numbers get the first system font; FontId 1 is loaded[0].
    if (number == 0 || number > library.loaded.size()) return *library.system[0];
    return *library.loaded[number - 1];
}

// Size 512 is rasterised at 256 and has a Stretch of 2. Sizes below 1 are rasterised at 1 and have
// a Stretch of 0.
int RasterSize(const Style& style) {
    return std::clamp(style.size, 1, kMaxSize);
}

// From a raster pixel to a pixel of the text.
float Stretch(const Style& style) {
    return static_cast<float>(std::max(style.size, 0)) / static_cast<float>(RasterSize(style));
}

// In 64ths of a raster pixel.
int OutlineOf(const Style& style) {
    // An outline of 2 at size 20 gives 128; at size 512 it is one raster pixel, so 64. The cap of
    // 63 pixels gives at most 4032, which fits the 12 bits in KeyOf.
    return style.outline > 0
               ? static_cast<int>(std::lround(std::min(style.outline / Stretch(style), 63.0f) * 64))
               : 0;
}

// Styles of different sizes share a face, so this has to come before each FT_Load_Glyph.
void SetSize(Face& face, int size) {
    if (face.size == size) return;
    FT_Set_Pixel_Sizes(face.face, 0, static_cast<FT_UInt>(size));
    face.size = size;
}

// In 64ths of a pixel: one pixel at size 24. Measure widens the advance by the same amount that
// Rasterise adds to the strokes.
FT_Pos BoldStrength(int size) {
    return size * 64 / 24;
}

// Measuring and rasterising must load alike, or the advances wouldn't fit the pictures. Embedded
// bitmaps are left out because Rasterise works on outlines.
constexpr FT_Int32 kLoad = FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT;

bool IsCombining(char32_t letter) {
    if (letter < 0x300) return false;
    // wcwidth goes by the thread's locale, and the plain C locale knows no widths for these
    // letters. The UTF-8 one is put in for this call alone.
    const locale_t before = uselocale(Fonts().unicode);
    const int columns = wcwidth(static_cast<wchar_t>(letter));
    uselocale(before);
    return columns == 0;
}

Glyph Measure(const Style& style, char32_t letter) {
    Glyph glyph;
    constexpr char32_t kWordJoiner = 0x2060;  // some fonts have a sign for it
    if (letter < 32 || letter == kWordJoiner) return glyph;
    Library& library = Fonts();
    glyph.face = &FaceOf(style.font);
    glyph.index = FT_Get_Char_Index(glyph.face->face, letter);
    // The style's own font was asked first; now the system's follow in order. When none has the
    // letter, the style's font stays with index 0 and draws its sign for missing letters.
    for (std::size_t i = 0; glyph.index == 0 && i < library.system.size(); i++) {
        glyph.index = FT_Get_Char_Index(library.system[i]->face, letter);
        if (glyph.index) glyph.face = library.system[i].get();
    }
    const int size = RasterSize(style);
    SetSize(*glyph.face, size);
    if (IsCombining(letter) || FT_Load_Glyph(glyph.face->face, glyph.index, kLoad)) return glyph;
    // FreeType counts in 64ths of a pixel: an advance of 650 ends as (650 + 32) / 64 = 10 pixels.
    FT_Pos advance = glyph.face->face->glyph->advance.x;
    if (style.bold && advance > 0) advance += BoldStrength(size);
    // Whole pixels, so that every letter is as sharp as the next.
    glyph.advance = static_cast<float>((advance + 32) / 64);
    return glyph;
}

Raster Rasterise(const Style& style, const Glyph& glyph) {
    Raster raster;
    if (!glyph.face) return raster;
    const int size = RasterSize(style);
    SetSize(*glyph.face, size);
    if (FT_Load_Glyph(glyph.face->face, glyph.index, kLoad)) return raster;
    FT_GlyphSlot slot = glyph.face->face->glyph;
    if (slot->format != FT_GLYPH_FORMAT_OUTLINE) return raster;
    // The fonts' strokes are thin beside pixel art. More so across than upwards, where kanji have no room.
    FT_Outline_EmboldenXY(&slot->outline, size * 64 / 36, size * 64 / 56);
    if (style.bold) FT_Outline_Embolden(&slot->outline, BoldStrength(size));
    if (style.italic) {
        // In 16.16 fixed point 0x3333 is about 0.2: a point 20 pixels up moves 4 to the right.
        const FT_Matrix slant{0x10000, 0x3333, 0, 0x10000};
        FT_Outline_Transform(&slot->outline, &slant);
    }
    FT_Glyph image = nullptr;
    if (FT_Get_Glyph(slot, &image)) return raster;
    if (const int outline = OutlineOf(style)) {
        FT_Stroker_Set(Fonts().stroker, outline, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        // Takes the outer border, which is the whole letter grown on all sides and not a ring
        // around it.
        FT_Glyph_StrokeBorder(&image, Fonts().stroker, false, true);
    }
    // A success frees the outline and puts the bitmap in `image`; after a failure the outline is
    // still there. FT_Done_Glyph below frees whichever it is.
    if (FT_Glyph_To_Bitmap(&image, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
        const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(image);
        raster.width = static_cast<int>(drawn->bitmap.width);
        raster.height = static_cast<int>(drawn->bitmap.rows);
        raster.left = drawn->left;
        raster.top = drawn->top;
        raster.coverage.resize(static_cast<std::size_t>(raster.width) * raster.height);
        for (int y = 0; y < raster.height; y++) {
            std::copy_n(drawn->bitmap.buffer + static_cast<std::ptrdiff_t>(y) * drawn->bitmap.pitch,
                        raster.width,
                        raster.coverage.begin() + static_cast<std::ptrdiff_t>(y) * raster.width);
        }
    }
    FT_Done_Glyph(image);
    return raster;
}

// Whatever changes a letter's picture or advance has to be in the key, in bits of its own: the
// size reaches 256 and so needs 9 bits from bit 21 on, bold is bit 30 and italic 31. The colour is
// left out, since the vertices bring it.
std::uint64_t KeyOf(const Style& style, char32_t letter) {
    std::uint64_t key = letter;                                  // 21 bits
    key |= static_cast<std::uint64_t>(RasterSize(style)) << 21;  // 9
    key |= static_cast<std::uint64_t>(style.bold) << 30 | static_cast<std::uint64_t>(style.italic) << 31;
    key |= static_cast<std::uint64_t>(OutlineOf(style)) << 32;  // 12
    return key | static_cast<std::uint64_t>(style.font) << 44;
}

Glyph& Find(const Style& style, char32_t letter) {
    auto& glyphs = Fonts().glyphs;
    const std::uint64_t key = KeyOf(style, letter);
    const auto found = glyphs.find(key);
    return found != glyphs.end() ? found->second : glyphs.emplace(key, Measure(style, letter)).first->second;
}

bool Place(Page& page, Glyph& glyph) {
    constexpr int kGap = 1;  // so that a stretched letter takes nothing from its neighbour
    const int width = glyph.width + kGap, height = glyph.height + kGap;
    for (Page::Shelf& shelf : page.shelves) {
        // A shelf may be a little too high but not wastefully so: a height of 21 takes shelves
        // from 21 to 30.
        if (shelf.height < height || shelf.height > height + height / 4 + 4 ||
            shelf.used + width > kPageSide) {
            continue;
        }
        glyph.x = shelf.used;
        glyph.y = shelf.y;
        shelf.used += width;
        return true;
    }
    if (page.used + height > kPageSide || width > kPageSide) return false;
    page.shelves.push_back({page.used, height, width});
    glyph.x = 0;
    glyph.y = page.used;
    page.used += height;
    return true;
}

// A page with room for the letter: one that has it, a new one, or the one that was used least lately,
// emptied.
int FindRoom(Glyph& glyph) {
    Library& library = Fonts();
    std::vector<Page>& pages = library.pages;
    for (std::size_t i = 0; i < pages.size(); i++) {
        if (Place(pages[i], glyph)) return static_cast<int>(i);
    }
    if (pages.size() < kMostPages) {
        pages.push_back({.texture = gpu::CreateTexture(kPageSide, kPageSide)});
        gpu::Prepare(pages.back().texture);
        return Place(pages.back(), glyph) ? static_cast<int>(pages.size()) - 1 : -1;
    }
    const auto oldest = std::ranges::min_element(pages, {}, &Page::lastUse);
    const int number = static_cast<int>(oldest - pages.begin());
    // Letters on the emptied page lose their pictures, and Ready makes them anew at their next
    // use. Quads that still point at the page must have gone out before; Draw sees to that.
    for (auto& [key, other] : library.glyphs) {
        if (other.page == number) other.page = -1;
    }
    oldest->shelves.clear();
    oldest->used = 0;
    gpu::Resize(oldest->texture, kPageSide, kPageSide);  // which empties it
    gpu::Prepare(oldest->texture);
    return Place(*oldest, glyph) ? number : -1;
}

// The letter's picture on a page. False when there is nothing to draw. Other letters may lose their page.
bool Ready(const Style& style, Glyph& glyph) {
    if (glyph.page >= 0) return glyph.width > 0;
    const Raster raster = Rasterise(style, glyph);
    glyph.width = raster.width;
    glyph.height = raster.height;
    glyph.left = raster.left;
    glyph.top = raster.top;
    if (raster.width == 0 || raster.height == 0) {
        glyph.width = 0;
        // A space ends here. Page 0 just marks it as done, and the width of 0 keeps it from being
        // drawn.
        glyph.page = 0;
        return false;
    }
    const int number = FindRoom(glyph);
    if (number < 0) return false;
    glyph.page = number;
    const gpu::TextureId texture = Fonts().pages[static_cast<std::size_t>(number)].texture;
    std::vector<Pixel> picture;
    picture.reserve(raster.coverage.size());
    // The raster starts with its top row, the texture with its bottom row. White lets the colour
    // of the vertices through unchanged.
    for (int row = raster.height; row-- > 0;) {
        for (int x = 0; x < raster.width; x++)
            picture.push_back(
                {255, 255, 255, raster.coverage[static_cast<std::size_t>(row) * raster.width + x]});
    }
    gpu::WritePart(texture, {glyph.x, glyph.y, raster.width, raster.height}, picture);
    return true;
}

// Takes the next letter off the text. Half a surrogate pair counts as U+FFFD.
char32_t Next(std::u16string_view& text) {
    const char16_t first = text[0];
    text.remove_prefix(1);
    if (first < 0xd800 || first > 0xdfff) return first;
    // Just the lone half is taken off; what follows it is read as a letter of its own.
    if (first > 0xdbff || text.empty() || text[0] < 0xdc00 || text[0] > 0xdfff) return 0xfffd;
    // D83D DE00 gives 0x10000 + 0xF400 + 0x200 = 0x1F600.
    const char32_t letter = 0x10000 + ((first - 0xd800u) << 10) + (text[0] - 0xdc00u);
    text.remove_prefix(1);
    return letter;
}

struct Metrics {
    int ascent, height;  // raster pixels
};

// Taken from the style's own font even when letters come from another, so that lines keep their
// distance.
Metrics MetricsOf(const Style& style) {
    const FT_Face face = FaceOf(style.font).face;
    const auto pixels = [&](int units) {
        return static_cast<int>(
            std::lround(static_cast<float>(units * RasterSize(style)) / face->units_per_EM));
    };
    const int ascent = pixels(face->ascender);
    // The descender is negative below the line. With 1000 units to the em, 880 and -120 at size 20
    // give an ascent of 18 and a height of 18 + 2 = 20.
    return {ascent, ascent - pixels(face->descender)};
}

}  // namespace

FontId Load(std::string_view path) {
    Library& library = Fonts();
    for (std::size_t i = 0; i < library.loaded.size(); i++) {
        if (library.loaded[i]->path == path) return static_cast<FontId>(i + 1);
    }
    auto file = assets::Load(path);
    if (!file) return FontId::None;
    auto face = OpenFace(library.freetype, path, std::move(file));
    if (!face) {
        throw Error(
            "The font " + std::string(path) +
            " of the content can't be read. Put a TrueType or OpenType font there, or remove the file.");
    }
    // Glyphs point to their Face; behind the unique_ptr it stays in place when the vector grows.
    library.loaded.push_back(std::move(face));
    return static_cast<FontId>(library.loaded.size());
}

std::string Name(FontId font) {
    return font == FontId::None ? "" : FaceOf(font).name;
}

float Width(const Style& style, std::u16string_view text) {
    if (style.size < 1) return 0;
    float widest = 0, width = 0;
    while (!text.empty()) {
        const char32_t letter = Next(text);
        if (letter == '\n') {
            widest = std::max(widest, width);
            width = 0;
        } else {
            width += Find(style, letter).advance;
        }
    }
    return std::max(widest, width) * Stretch(style);
}

float LineHeight(const Style& style) {
    return static_cast<float>(MetricsOf(style).height) * Stretch(style);
}

bool CanDraw(const Style& style, std::u16string_view text) {
    while (!text.empty()) {
        const Glyph& glyph = Find(style, Next(text));
        if (glyph.face && glyph.index == 0) return false;
    }
    return true;
}

void Draw(const Style& style, std::u16string_view text, float x, float top, const gpu::State& state,
          const gpu::Matrix& matrix, float z) {
    if (style.size < 1) return;
    const float stretch = Stretch(style);
    const Metrics metrics = MetricsOf(style);
    float pen = 0, line = static_cast<float>(metrics.ascent);

    // Letters of one page go out together, and before a new letter could take the place of one of them.
    static std::vector<gpu::Vertex>& quads = *new std::vector<gpu::Vertex>;
    gpu::State pageState = state;
    int page = -1;
    // Quads are added only after `page` is set, so past the first check it is a valid index.
    const auto send = [&] {
        if (quads.empty()) return;
        pageState.texture = Fonts().pages[static_cast<std::size_t>(page)].texture;
        gpu::Draw(pageState, gpu::Primitive::Quads, quads, {}, matrix);
        quads.clear();
    };

    while (!text.empty()) {
        const char32_t letter = Next(text);
        if (letter == '\n') {
            pen = 0;
            line += static_cast<float>(metrics.height);
            continue;
        }
        Glyph& glyph = Find(style, letter);
        // Ready may empty a page for this letter, so the quads that wait go out first.
        if (glyph.page < 0) send();
        if (Ready(style, glyph)) {
            if (glyph.page != page) send();
            page = glyph.page;
            Page& used = Fonts().pages[static_cast<std::size_t>(page)];
            used.lastUse = ++Fonts().uses;
            const float left = x + (pen + static_cast<float>(glyph.left)) * stretch;
            // y runs upwards: with `top` 100, an ascent of 18, a glyph top of 15 and no stretch,
            // the letter's upper edge is 100 - (18 - 15) = 97.
            const float above = top - (line - static_cast<float>(glyph.top)) * stretch;
            const float right = left + static_cast<float>(glyph.width) * stretch;
            const float below = above - static_cast<float>(glyph.height) * stretch;
            constexpr float kTexel = 1.0f / kPageSide;
            const float u = static_cast<float>(glyph.x) * kTexel, v = static_cast<float>(glyph.y) * kTexel;
            const float u2 = u + static_cast<float>(glyph.width) * kTexel;
            const float v2 = v + static_cast<float>(glyph.height) * kTexel;
            quads.push_back({left, below, z, u, v, style.color});
            quads.push_back({right, below, z, u2, v, style.color});
            quads.push_back({right, above, z, u2, v2, style.color});
            quads.push_back({left, above, z, u, v2, style.color});
        }
        pen += glyph.advance;
    }
    send();
}

// The picture is in raster pixels: at size 512 it is half as wide and high as the same text from
// Draw.
Bitmap Render(const Style& style, std::u16string_view text) {
    if (style.size < 1 || text.empty()) return {};
    const Metrics metrics = MetricsOf(style);
    const int border = static_cast<int>(std::ceil(std::max(style.outline, 0.0f) / Stretch(style)));
    const auto lines = static_cast<int>(std::ranges::count(text, u'\n')) + 1;

    // A letter may reach beyond its advance, as slanted ones do.
    struct Placed {
        Raster raster;
        int x, y;  // of the top left corner, y downwards
    };
    std::vector<Placed> letters;
    int pen = 0, foot = metrics.ascent, left = 0;
    // The box starts from the advances and line heights and grows with letters that reach beyond
    // it, to the left and upwards into negative numbers.
    int right = static_cast<int>(std::ceil(Width(style, text) / Stretch(style)));
    int top = 0, bottom = lines * metrics.height;
    while (!text.empty()) {
        const char32_t letter = Next(text);
        if (letter == '\n') {
            pen = 0;
            foot += metrics.height;
            continue;
        }
        const Glyph& glyph = Find(style, letter);
        Raster raster = Rasterise(style, glyph);
        if (raster.width > 0) {
            const int x = pen + raster.left, y = foot - raster.top;
            left = std::min(left, x);
            right = std::max(right, x + raster.width);
            top = std::min(top, y);
            bottom = std::max(bottom, y + raster.height);
            letters.push_back({std::move(raster), x, y});
        }
        pen += static_cast<int>(glyph.advance);
    }
    left = std::min(left, -border);
    top = std::min(top, -border);

    Bitmap bitmap{right - left, bottom - top, {}};
    const Pixel color = gpu::ToPixel(style.color);
    // Clear pixels carry the text's colour too, so that smoothing the picture gives no dark edge.
    bitmap.pixels.assign(static_cast<std::size_t>(bitmap.width) * bitmap.height,
                         Pixel{color.r, color.g, color.b, 0});
    for (const Placed& letter : letters) {
        for (int y = 0; y < letter.raster.height; y++) {
            for (int x = 0; x < letter.raster.width; x++) {
                const int coverage =
                    letter.raster.coverage[static_cast<std::size_t>(y) * letter.raster.width + x];
                std::uint8_t& alpha =
                    bitmap.At(letter.x - left + x, bitmap.height - 1 - (letter.y - top + y)).a;
                // Where letters overlap, the larger alpha counts and not the sum, so half-clear
                // text doesn't grow denser there. Coverage 128 at alpha 128 gives 64.
                alpha = std::max(alpha, static_cast<std::uint8_t>(coverage * color.a / 255));
            }
        }
    }
    return bitmap;
}

}  // namespace host::fonts
