// The pictures: their ids, and their side on the GPU.
#include "host/gpu/Device.h"

#include <algorithm>
#include <new>
#include <stdexcept>
#include <utility>

#include "host/Error.h"
#include "host/QuadParts.h"

namespace host::gpu {
namespace {

// An id is the place in the list and how often that place was given away before.
constexpr std::uint32_t kSlotBits = 18, kSlotMask = (1u << kSlotBits) - 1;

// Takes the place that has been free for longest, so that its generations come round again as late
// as possible. Place 5 at generation 2 gives the id 2 * 262144 + 5 = 524293.
TextureId Add(Texture texture) {
    Textures& list = List();
    std::uint32_t slot;
    if (list.free.empty()) {
        slot = static_cast<std::uint32_t>(list.slots.size());
        // The place has 18 bits in an id, so there are 262144 at most.
        if (slot > kSlotMask) throw std::bad_alloc();
        list.slots.emplace_back();
    } else {
        slot = list.free.front();
        list.free.pop_front();
    }
    texture.alive = true;
    // Taken from the place before the new texture overwrites it; otherwise old ids could become
    // valid again.
    texture.generation = list.slots[slot].generation;
    list.slots[slot] = std::move(texture);
    return static_cast<TextureId>(list.slots[slot].generation << kSlotBits | slot);
}

// Acts on the texture that is bound, so the caller binds it first. There are no mipmaps, hence the
// same filter for both directions.
void SetSampling(const Texture& texture) {
    const GLint filter = texture.filter == Filter::Point ? GL_NEAREST : GL_LINEAR;
    const GLint wrap = texture.wrap == Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

// Empties the whole queue of errors, since GL may hold several; those that aren't about memory are
// dropped.
void CheckMemory() {
    for (GLenum error = glGetError(); error != GL_NO_ERROR; error = glGetError()) {
        if (error == GL_OUT_OF_MEMORY) throw std::bad_alloc();
    }
}

void CheckSize(int width, int height) {
    // Every device can do 2048, so small pictures need none.
    if (width < 1 || height < 1 || (std::max(width, height) > 2048 && std::max(width, height) > MaxSide())) {
        throw Error("A picture of " + std::to_string(width) + " x " + std::to_string(height) +
                    " pixels can't be made here.");
    }
}

}  // namespace

Textures& List() {
    // Never destroyed: pictures held by static objects are given back after main.
    static Textures& list = *new Textures;
    return list;
}

// Place 0 belongs to the screen. Destroy refuses it, so it is never given to another picture.
Texture& Screen() {
    return List().slots[0];
}

// Null for a place beyond the list, a free one, or one given away again since: once place 5 has
// moved on to generation 3, the id 524293 with its 2 finds nothing.
Texture* Find(TextureId id) {
    const auto number = static_cast<std::uint32_t>(id);
    auto& slots = List().slots;
    const std::uint32_t slot = number & kSlotMask;
    if (slot >= slots.size()) return nullptr;
    Texture& texture = slots[slot];
    return texture.alive && texture.generation == number >> kSlotBits ? &texture : nullptr;
}

Texture& Get(TextureId id) {
    Texture* texture = Find(id);
    if (!texture) throw std::invalid_argument("a destroyed texture was used");
    return *texture;
}

bool HasAlpha(Format format) {
    return format == Format::Argb32 || format == Format::Argb4444;
}

std::size_t IndexOf(const Texture& texture, int x, int y) {
    // Widened before the product, which could otherwise overflow an int.
    return static_cast<std::size_t>(y) * texture.width + x;
}

void Upload(const Texture& texture, const Rect& area, const Pixel* pixels, int rowLength) {
    glBindTexture(GL_TEXTURE_2D, texture.name);
    // The distance between rows in pixels, so that a part can be taken out of a larger picture. It
    // is state of the context, and goes back to 0 for other uploads.
    glPixelStorei(GL_UNPACK_ROW_LENGTH, rowLength);
    glTexSubImage2D(GL_TEXTURE_2D, 0, area.x, area.y, area.width, area.height, GL_RGBA, GL_UNSIGNED_BYTE,
                    pixels);
    glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
}

void Upload(const Texture& texture, const Rect& area) {
    // In a picture 100 wide, an area at (3, 2) begins at pixel 203, and its rows lie 100 apart.
    Upload(texture, area, texture.pixels.data() + IndexOf(texture, area.x, area.y), texture.width);
}

// Makes the GPU's side when it is first needed; a name other than 0 means that this has been done.
// Pictures with pixels are uploaded, others are cleared, as new storage has undefined content.
void Ready(Texture& texture) {
    if (texture.name) return;
    glGenTextures(1, &texture.name);
    glBindTexture(GL_TEXTURE_2D, texture.name);
    // Such storage can't change its size, which is why Resize releases the texture and leaves the
    // rest to this method.
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, texture.width, texture.height);
    SetSampling(texture);
    // The storage has an alpha all the same; this makes shaders read 1 whatever is in it.
    if (!HasAlpha(texture.format)) glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_ONE);
    if (!texture.pixels.empty()) {
        if (HasAlpha(texture.format)) {
            texture.filled = FindFilledParts(texture.pixels, texture.width, texture.height);
            texture.greatestAlpha = ToColor(std::ranges::max(texture.pixels, {}, &Pixel::a)).a;
        }
        Upload(texture, {0, 0, texture.width, texture.height});
        CheckMemory();
        return;
    }
    // Clearing needs a framebuffer of its own, and this may happen while another is being drawn
    // to. So that one is bound again afterwards.
    const GLuint before = Gpu().boundFrame;
    glGenFramebuffers(1, &texture.frame);
    BindFrame(texture.frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture.name, 0);
    // Only targets get depth and stencil, and keep their framebuffer.
    if (texture.target) {
        glGenRenderbuffers(1, &texture.depth);
        glBindRenderbuffer(GL_RENDERBUFFER, texture.depth);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, texture.width, texture.height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER,
                                  texture.depth);
    }
    // glClear obeys the scissor and the write masks, so they must let everything through.
    glDisable(GL_SCISSOR_TEST);
    glColorMask(true, true, true, true);
    glDepthMask(true);
    glStencilMask(0xff);
    glClearColor(0, 0, 0, HasAlpha(texture.format) ? 0 : 1);
    glClearDepthf(1);
    glClearStencil(0);
    CheckMemory();
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    BindFrame(before);
    if (texture.target) return;
    // Here it served just for clearing. It goes after the other is bound, since deleting a bound
    // framebuffer would bind 0.
    glDeleteFramebuffers(1, &texture.frame);
    texture.frame = 0;
}

// Drops the GPU's side but keeps the pixels, so that Ready can build it again from them. Without a
// started GPU the names are only forgotten.
void Release(Texture& texture) {
    if (Gpu().started) {
        if (texture.frame) glDeleteFramebuffers(1, &texture.frame);
        if (texture.depth) glDeleteRenderbuffers(1, &texture.depth);
        if (texture.name) glDeleteTextures(1, &texture.name);
    }
    texture.frame = texture.depth = texture.name = 0;
    texture.filled.clear();
}

// To be called before the content changes: FlushUseOf comes while the old content is there,
// ContentOf gives another number from now on, and the filled parts no longer hold.
void BeginChange(TextureId id, Texture& texture) {
    texture.changes++;
    FlushUseOf(id);
    texture.filled.clear();
}

// --- Textures and render targets ---------------------------------------------------------------------------

TextureId CreateTexture(int width, int height, Format format, Filter filter) {
    CheckSize(width, height);
    Texture texture;
    texture.width = width;
    texture.height = height;
    texture.format = format;
    texture.filter = filter;
    return Add(std::move(texture));
}

TextureId CreateTexture(const Bitmap& bitmap, Filter filter) {
    CheckSize(bitmap.width, bitmap.height);
    // Upload reads width * height pixels without asking how many there are.
    if (bitmap.pixels.size() != static_cast<std::size_t>(bitmap.width) * bitmap.height) {
        throw std::invalid_argument("a bitmap's size and its pixels differ");
    }
    Texture texture;
    texture.width = bitmap.width;
    texture.height = bitmap.height;
    texture.filter = filter;
    texture.pixels = bitmap.pixels;
    return Add(std::move(texture));
}

TextureId CreateTarget(int width, int height, Format format, Filter filter) {
    CheckSize(width, height);
    Texture texture;
    texture.target = true;
    texture.width = width;
    texture.height = height;
    texture.format = format;
    texture.filter = filter;
    return Add(std::move(texture));
}

// An id that is dead already, or the screen's, is ignored. Uses are flushed and the target is
// changed while the texture still exists.
void Destroy(TextureId id) {
    Texture* texture = Find(id);
    if (!texture || texture == &Screen()) return;
    FlushUseOf(id);
    if (Gpu().target == id) SetTarget(kScreen);
    Release(*texture);
    // Counted up so that ids still held elsewhere find nothing.
    const std::uint32_t generation = texture->generation + 1;
    *texture = {};
    // An id has 32 - 18 = 14 bits for it, so 16383 is followed by 0. A greater number would never
    // match in Find.
    texture->generation = generation & ((1u << (32 - kSlotBits)) - 1);
    List().free.push_back(static_cast<std::uint32_t>(id) & kSlotMask);
}

bool IsAlive(TextureId texture) {
    return Find(texture) != nullptr;
}

bool IsTarget(TextureId id) {
    if (id == kScreen) return true;
    const Texture* texture = Find(id);
    return texture && texture->target;
}

// 0 for a destroyed picture, where GetFormat and GetFilter throw.
int Width(TextureId id) {
    if (id == kScreen) Started();
    const Texture* texture = Find(id);
    return texture ? texture->width : 0;
}

int Height(TextureId id) {
    if (id == kScreen) Started();
    const Texture* texture = Find(id);
    return texture ? texture->height : 0;
}

Format GetFormat(TextureId texture) {
    return Get(texture).format;
}

Filter GetFilter(TextureId texture) {
    return Get(texture).filter;
}

void SetFilter(TextureId id, Filter filter) {
    Texture& texture = Get(id);
    if (texture.filter == filter) return;
    // Comes before the new filter is set, so that earlier uses keep the old one.
    FlushUseOf(id);
    texture.filter = filter;
    // Before Ready there is nothing to set; it applies the filter noted here.
    if (!texture.name) return;
    glBindTexture(GL_TEXTURE_2D, texture.name);
    SetSampling(texture);
}

void SetWrap(TextureId id, Wrap wrap) {
    Texture& texture = Get(id);
    if (texture.wrap == wrap) return;
    FlushUseOf(id);
    texture.wrap = wrap;
    if (!texture.name) return;
    glBindTexture(GL_TEXTURE_2D, texture.name);
    SetSampling(texture);
}

// A number that differs when the content or the picture does, for those who keep something made
// from it. The changes are in the upper 32 bits: 3 of them with the id 524293 give 12885426181.
std::uint64_t ContentOf(TextureId id) {
    const Texture* texture = Find(id);
    return texture ? std::uint64_t{texture->changes} << 32 | static_cast<std::uint32_t>(id) : 0;
}

int MaxSide() {
    return Started().maxSide;
}

// The id stays valid, the content is lost: Ready clears the new storage. What can throw comes
// first, so that a refused size changes nothing.
void Resize(TextureId id, int width, int height) {
    Texture& texture = Get(id);
    if (texture.target) throw std::invalid_argument("a render target keeps its size");
    CheckSize(width, height);
    FlushUseOf(id);
    Release(texture);
    texture.changes++;
    texture.width = width;
    texture.height = height;
    // Assigning a new vector gives the memory back, which clear() would not.
    texture.pixels = std::vector<Pixel>();
}

}  // namespace host::gpu
