// Pixels in memory: read, written and given up again.
#include "host/gpu/Device.h"

#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace host::gpu {
namespace {

// Reads and writes pixels through a copy in memory that may be missing. An empty copy means that
// the GPU alone has the pixels or, without a GPU side, that the picture is blank. WithPixels fills
// the copy, and GiveUpIdlePixels or Prepare drops it again. SetPixel and the span from Pixels
// change only the copy, so Apply must follow to send it to the GPU; WritePart sees to both. Render
// targets keep no copy and are read by ReadPixels.
Color ColorOf(const Texture& texture, Pixel pixel) {
    Color color = ToColor(pixel);
    if (!HasAlpha(texture.format)) color.a = 1;
    return color;
}

// The nearest pixel in memory.
Color PixelAt(const Texture& texture, int x, int y) {
    x = std::clamp(x, 0, texture.width - 1);
    y = std::clamp(y, 0, texture.height - 1);
    return ColorOf(texture, texture.pixels[IndexOf(texture, x, y)]);
}

std::vector<Pixel> Fetch(const Texture& texture, const Rect& area) {
    std::vector<Pixel> pixels(static_cast<std::size_t>(area.width) * area.height);
    // BindTarget relies on boundFrame, so the earlier frame is bound again before the temporary
    // one is deleted.
    const GLuint before = Gpu().boundFrame;
    GLuint frame = 0;
    glGenFramebuffers(1, &frame);
    BindFrame(frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture.name, 0);
    glReadPixels(area.x, area.y, area.width, area.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    BindFrame(before);
    glDeleteFramebuffers(1, &frame);
    return pixels;
}

Texture& GetPicture(TextureId id) {
    Texture& texture = Get(id);
    if (texture.target) throw std::invalid_argument("a render target has no pixels in memory");
    return texture;
}

Texture& GetInMemory(TextureId id) {
    return WithPixels(GetPicture(id));
}

Texture& GetAround(TextureId id, const Rect& area) {
    Texture& texture = GetPicture(id);
    // Comparing with what is left of the picture avoids an overflow in x + width. In a picture 10
    // wide, x = 8 allows a width of 2 but not 3.
    if (area.x < 0 || area.y < 0 || area.width < 0 || area.height < 0 ||
        area.width > texture.width - area.x || area.height > texture.height - area.y)
        throw std::out_of_range("an area beyond its picture");
    return texture;
}

// Their memory goes back to the system. Without this it would be kept for others, who rarely want that much
// at once; and taking it from all that is free would make whoever allocates next wait for each page.
void GiveBack(std::vector<Pixel>& pixels) {
    static const auto page = static_cast<std::uintptr_t>(sysconf(_SC_PAGESIZE));
    const auto start = reinterpret_cast<std::uintptr_t>(pixels.data());
    // Only whole pages inside the block may go, as those at its ends can hold other data. With
    // pages of 4096 bytes, 10000 bytes from address 5000 on give up 8192 to 12288.
    const std::uintptr_t first = (start + page - 1) / page * page,
                         end = (start + pixels.size() * sizeof(Pixel)) / page * page;
    if (first < end) madvise(reinterpret_cast<void*>(first), end - first, MADV_DONTNEED);
    pixels = std::vector<Pixel>();
}

}  // namespace

Texture& WithPixels(Texture& texture) {
    texture.lastAsked = Gpu().frames;
    if (!texture.pixels.empty() || texture.target) return texture;
    if (texture.name) {
        texture.pixels = Fetch(texture, {0, 0, texture.width, texture.height});
    } else {
        const Pixel blank{0, 0, 0, static_cast<std::uint8_t>(HasAlpha(texture.format) ? 0 : 255)};
        texture.pixels.assign(static_cast<std::size_t>(texture.width) * texture.height, blank);
    }
    return texture;
}

void GiveUpIdlePixels() {
    constexpr int kIdleFrames = 60, kPause = 20;
    // Looking only every 20 frames drops a copy 60 to 79 frames after it was last asked for: one
    // from frame 5 survives frame 60 and goes at 80. Without a GPU side the copy is the only one
    // and stays. Edits not yet applied are lost with it.
    if (Gpu().frames % kPause != 0) return;
    for (Texture& texture : List().slots) {
        if (texture.name && !texture.pixels.empty() && Gpu().frames - texture.lastAsked >= kIdleFrames)
            GiveBack(texture.pixels);
    }
}

std::span<Pixel> Pixels(TextureId id) {
    Texture* texture = Find(id);
    return texture ? std::span<Pixel>(WithPixels(*texture).pixels) : std::span<Pixel>();
}

void Apply(TextureId id) {
    const Texture& texture = Get(id);
    Apply(id, {0, 0, texture.width, texture.height});
}

void Apply(TextureId id, const Rect& changed) {
    Texture& texture = Get(id);
    if (texture.target) return;
    const int left = std::clamp(changed.x, 0, texture.width),
              bottom = std::clamp(changed.y, 0, texture.height);
    // The lower limit is left, so a negative width gives an empty area. A change from -5 with a
    // width of 20 becomes 0 to 15 in a large enough picture.
    const int right = std::clamp(changed.x + changed.width, left, texture.width);
    const int top = std::clamp(changed.y + changed.height, bottom, texture.height);
    if (left == right || bottom == top || !texture.name || texture.pixels.empty()) return;
    BeginChange(id, texture);
    Upload(texture, {left, bottom, right - left, top - bottom});
}

void Prepare(TextureId id) {
    if (!Gpu().started) return;
    Texture& texture = GetPicture(id);
    Ready(texture);
    GiveBack(texture.pixels);
}

std::vector<Pixel> ReadPart(TextureId id, const Rect& area) {
    Texture& texture = GetAround(id, area);
    if (area.width == 0 || area.height == 0) return {};
    // Reads just the part and leaves the copy missing, so a single pixel doesn't cost the whole
    // picture.
    if (texture.name && texture.pixels.empty()) return Fetch(texture, area);
    WithPixels(texture);
    std::vector<Pixel> part;
    part.reserve(static_cast<std::size_t>(area.width) * area.height);
    for (int y = 0; y < area.height; y++) {
        const Pixel* row = &texture.pixels[IndexOf(texture, area.x, area.y + y)];
        part.insert(part.end(), row, row + area.width);
    }
    return part;
}

void WritePart(TextureId id, const Rect& area, std::span<const Pixel> pixels) {
    Texture& texture = GetAround(id, area);
    if (pixels.size() < static_cast<std::size_t>(area.width) * area.height)
        throw std::out_of_range("too few pixels for their area");
    if (area.width == 0 || area.height == 0) return;
    // Without a GPU side the copy is the only place to write, so it is made, blank if need be.
    // With one, a missing copy stays missing and only the upload happens.
    if (!texture.name) WithPixels(texture);
    for (int y = 0; y < area.height && !texture.pixels.empty(); y++) {
        std::copy_n(&pixels[static_cast<std::size_t>(y) * area.width], area.width,
                    &texture.pixels[IndexOf(texture, area.x, area.y + y)]);
    }
    if (!texture.name) return;
    BeginChange(id, texture);
    Upload(texture, area, pixels.data(), area.width);
}

Pixel ToPixel(const Color& color) {
    const auto channel = [](float value) {
        // NaN fails value > 0 and becomes 0; clamp alone would let it through. 0.5 gives 127.5,
        // which rounds up to 128.
        return static_cast<std::uint8_t>(std::lround(std::clamp(value > 0 ? value : 0, 0.0f, 1.0f) * 255));
    };
    return {channel(color.r), channel(color.g), channel(color.b), channel(color.a)};
}

Color ToColor(Pixel pixel) {
    return {pixel.r / 255.0f, pixel.g / 255.0f, pixel.b / 255.0f, pixel.a / 255.0f};
}

Color GetPixel(TextureId id, int x, int y) {
    const Texture& texture = GetPicture(id);
    const Rect place{std::clamp(x, 0, texture.width - 1), std::clamp(y, 0, texture.height - 1), 1, 1};
    return ColorOf(texture, ReadPart(id, place).front());
}

void SetPixel(TextureId id, int x, int y, const Color& color) {
    Texture& texture = GetInMemory(id);
    x = std::clamp(x, 0, texture.width - 1);
    y = std::clamp(y, 0, texture.height - 1);
    texture.pixels[IndexOf(texture, x, y)] = ToPixel(color);
}

Color SampleBilinear(TextureId id, float u, float v) {
    const Texture& texture = GetInMemory(id);
    // Beyond an edge every place is as good as the next; NaN counts as the left or bottom edge.
    const auto place = [](float part, int size) {
        // A width of 4 and a u of 0.625 give 2.5, halfway between columns 2 and 3. At u = 1 the
        // column is 4, which PixelAt takes back to 3. The limits also keep the later cast to int
        // in range.
        const float at = part * static_cast<float>(size);
        return at > 0 ? std::min(at, static_cast<float>(size)) : 0;
    };
    const float x = place(u, texture.width), y = place(v, texture.height);
    const int column = static_cast<int>(x), row = static_cast<int>(y);
    const float dx = x - static_cast<float>(column), dy = y - static_cast<float>(row);
    const auto mix = [](const Color& a, const Color& b, float part) {
        const auto one = [part](float from, float to) { return from + (to - from) * part; };
        return Color{one(a.r, b.r), one(a.g, b.g), one(a.b, b.b), one(a.a, b.a)};
    };
    return mix(mix(PixelAt(texture, column, row), PixelAt(texture, column + 1, row), dx),
               mix(PixelAt(texture, column, row + 1), PixelAt(texture, column + 1, row + 1), dx), dy);
}

Bitmap ReadPixels(TextureId id, const Rect& area) {
    Started();
    Flush();
    Texture& texture = Get(id);
    if (!texture.target) throw std::invalid_argument("only render targets are read back");
    // The bitmap has the size asked for even where the area sticks out of the target; those pixels
    // keep their initial value.
    Bitmap bitmap{std::max(area.width, 0), std::max(area.height, 0), {}};
    bitmap.pixels.resize(static_cast<std::size_t>(bitmap.width) * bitmap.height);
    const int left = std::max(area.x, 0), right = std::min(area.x + bitmap.width, texture.width);
    const int bottom = std::max(area.y, 0), top = std::min(area.y + bitmap.height, texture.height);
    if (left >= right || bottom >= top) return bitmap;

    Ready(texture);
    BindFrame(texture.frame);
    // Clipped rows still have to land a whole bitmap row apart. With x = -2 and a width of 10, up
    // to 8 pixels go in from column 2 on, and the next row starts 10 further. Fetch counts on
    // tight rows, so the length goes back to 0.
    glPixelStorei(GL_PACK_ROW_LENGTH, bitmap.width);
    glReadPixels(left, bottom, right - left, top - bottom, GL_RGBA, GL_UNSIGNED_BYTE,
                 &bitmap.At(left - area.x, bottom - area.y));
    glPixelStorei(GL_PACK_ROW_LENGTH, 0);
    // Whatever alpha the GPU returns means nothing in a format without it, so callers get opaque
    // pixels.
    if (!HasAlpha(texture.format)) {
        for (int y = bottom; y < top; y++) {
            for (int x = left; x < right; x++)
                bitmap.At(x - area.x, y - area.y).a = 255;
        }
    }
    return bitmap;
}

}  // namespace host::gpu
