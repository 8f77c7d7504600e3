// The device: its start and end, the target of what is drawn, and the picture that the window shows.
#include "host/gpu/Device.h"

#include <algorithm>
#include <stdexcept>
#include <string_view>

#include "host/sdl/Screen.h"

namespace host::gpu {

// Brings the one device up and down, picks the target, clears and copies targets, and shows the
// screen texture in the window. Draws wait in a queue, so Flush comes before a change of target,
// cover or screen size. SetTarget only notes the choice, and BindTarget binds it when GL work is
// due. CopyToWindow stretches the screen texture over frame 0. The device is never deleted, so no
// destructor runs on it at exit.
Device& Gpu() {
    static Device& device = *new Device;
    return device;
}

Device& Started() {
    Device& device = Gpu();
    if (!device.started) display::Open(540, 960, true);
    return device;
}

// boundFrame mirrors the GL binding, so that BindTarget can skip a repeated one. Code that binds a
// frame directly has to end with a call to this, as Stretch does.
void BindFrame(GLuint frame) {
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    Gpu().boundFrame = frame;
}

// All of a target over all of a frame of that size.
void Stretch(const Texture& from, GLuint frame, int width, int height) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from.frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frame);
    // Blits obey the scissor test, so a rectangle left on would cut off part of the copy.
    glDisable(GL_SCISSOR_TEST);
    glColorMask(true, true, true, true);
    const bool same = width == from.width && height == from.height;
    glBlitFramebuffer(0, 0, from.width, from.height, 0, 0, width, height, GL_COLOR_BUFFER_BIT,
                      same ? GL_NEAREST : GL_LINEAR);
    BindFrame(0);
}

// A target that was destroyed, or is none, gives way to the screen. Ready comes before the frames
// are compared, as it may make the frame.
Texture& BindTarget(Device& device) {
    Texture* texture = Find(device.target);
    if (!texture || !texture->target) texture = &Screen();
    Ready(*texture);
    if (device.boundFrame != texture->frame) BindFrame(texture->frame);
    glViewport(0, 0, texture->width, texture->height);
    return *texture;
}

void BindTexture(TextureId id) {
    Texture* texture = id == TextureId::None ? nullptr : Find(id);
    if (texture) Ready(*texture);
    glBindTexture(GL_TEXTURE_2D, texture ? texture->name : Gpu().white);
}

// --- Drawing -----------------------------------------------------------------------------------------------

void SetTarget(TextureId target) {
    Device& device = Gpu();
    if (device.target == target) return;
    // The check comes before Flush, so its throw changes nothing. Waiting draws belong to the old
    // target and go out first. The window and cover are measured in the target and don't carry
    // over; choosing the same target again keeps both.
    if (!IsTarget(target)) throw std::invalid_argument("only a render target can be drawn into");
    Flush();
    device.target = target;
    device.window.reset();
    device.cover = {};
    Get(target).changes++;
}

TextureId GetTarget() {
    return Gpu().target;
}

void SetWindow(const Rect& window) {
    Gpu().window = window;
}

void SetCover(const Rect& cover) {
    Flush();
    Gpu().cover = cover;
}

void Clear(Buffers buffers, const Color& color) {
    Device& device = Started();
    if (device.records) Watch({.kind = Record::Kind::Clear, .cleared = buffers, .color = color});
    if (!IsRasterizing()) return;
    Flush();
    Texture& target = BindTarget(device);
    // Clearing large targets is slow, and whoever paints one clears what may be clean already.
    if (!target.used) buffers.depth = buffers.stencil = false;
    // One flag stands for both buffers, so it falls only when both are cleared. After clearing
    // depth alone, stencil may still hold something, and a later clear must not be skipped.
    if (buffers.depth && buffers.stencil) target.used = false;
    // glClear obeys the scissor test and the write masks, so each has to be opened, or parts of
    // the old contents would stay.
    glDisable(GL_SCISSOR_TEST);
    GLbitfield mask = 0;
    if (buffers.color) {
        glColorMask(true, true, true, true);
        glClearColor(color.r, color.g, color.b, color.a);
        mask |= GL_COLOR_BUFFER_BIT;
    }
    if (buffers.depth) {
        glDepthMask(true);
        glClearDepthf(1);
        mask |= GL_DEPTH_BUFFER_BIT;
    }
    if (buffers.stencil) {
        glStencilMask(0xff);
        glClearStencil(0);
        mask |= GL_STENCIL_BUFFER_BIT;
    }
    if (mask) glClear(mask);
}

// Paints the source over the whole target with one triangle, then goes back to the earlier target.
// If that was a different one, its window and cover are gone afterwards and its change count has
// risen.
void Blit(TextureId source, TextureId target, std::span<const Tap> taps) {
    if (source == target) throw std::invalid_argument("a picture can't be copied onto itself");
    if (taps.size() > kMaxTaps) throw std::invalid_argument("too many taps");
    Device& device = Started();
    Texture& from = Get(source);
    const TextureId before = device.target;
    SetTarget(target);
    if (device.records) Watch({.kind = Record::Kind::Blit, .state = {.texture = source}});
    Flush();

    BindTarget(device);
    Ready(from);
    glUseProgram(device.blit.name);
    glBindVertexArray(device.emptyArray);
    glBindTexture(GL_TEXTURE_2D, from.name);
    glColorMask(true, true, true, true);
    for (const GLenum test : {GL_BLEND, GL_STENCIL_TEST, GL_DEPTH_TEST, GL_SCISSOR_TEST})
        glDisable(test);
    constexpr Tap kCopy[1] = {};
    if (taps.empty()) taps = kCopy;
    // The floats are read in pairs straight from the list, so a Tap must stay exactly two floats
    // wide.
    glUniform2fv(device.taps, static_cast<GLsizei>(taps.size()), &taps[0].x);
    glUniform1i(device.tapCount, static_cast<GLint>(taps.size()));
    glUniform2f(device.sourceSize, static_cast<float>(from.width), static_cast<float>(from.height));
    glDrawArrays(GL_TRIANGLES, 0, 3);
    device.drawCalls++;
    SetTarget(before);
}

TextureId BorrowTarget(int width, int height) {
    std::vector<TextureId>& pool = Gpu().pool;
    for (auto i = pool.begin(); i != pool.end(); ++i) {
        if (Width(*i) != width || Height(*i) != height) continue;
        const TextureId target = *i;
        pool.erase(i);
        return target;
    }
    return CreateTarget(width, height);
}

// A target returned twice would be lent to two borrowers, so the second return is ignored, as are
// the screen and what was destroyed. With four kept, a fifth pushes out the one returned longest
// ago.
void ReturnTarget(TextureId target) {
    std::vector<TextureId>& pool = Gpu().pool;
    if (!IsAlive(target) || target == kScreen || std::ranges::count(pool, target)) return;
    constexpr std::size_t kMostKept = 4;
    if (pool.size() == kMostKept) {
        Destroy(pool.front());
        pool.erase(pool.begin());
    }
    pool.push_back(target);
}

void SetRecorder(std::vector<Record>* records) {
    Gpu().records = records;
    if (records) records->clear();
}

int DrawCalls() {
    return Gpu().drawCalls;
}

// --- For the frame loop ------------------------------------------------------------------------------------

void Start(int width, int height) {
    Device& device = Gpu();
    device.blit = LinkBlit();
    device.taps = device.blit.Uniform("taps");
    device.tapCount = device.blit.Uniform("tapCount");
    device.sourceSize = device.blit.Uniform("sourceSize");

    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &device.maxSide);
    glDisable(GL_CULL_FACE);
    glDisable(GL_DITHER);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);

    glGenVertexArrays(1, &device.emptyArray);
    glGenVertexArrays(1, &device.vertexArray);
    glGenBuffers(1, &device.vertexBuffer);
    glGenBuffers(1, &device.indexBuffer);
    // The vertex array remembers the index buffer and, for each attribute, the vertex buffer bound
    // at that moment, so both are bound before the attributes are set.
    glBindVertexArray(device.vertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, device.vertexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, device.indexBuffer);
    const auto attribute = [](GLuint location, GLint floats, std::size_t offset) {
        glEnableVertexAttribArray(location);
        glVertexAttribPointer(location, floats, GL_FLOAT, false, sizeof(Vertex),
                              reinterpret_cast<const void*>(offset));
    };
    attribute(0, 3, offsetof(Vertex, x));
    attribute(1, 2, offsetof(Vertex, u));
    attribute(2, 4, offsetof(Vertex, color));

    const auto* name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    device.isSoftware = name && std::string_view(name).find("pipe") != std::string_view::npos;  // llvmpipe

    const std::uint32_t white = 0xffffffff;
    glGenTextures(1, &device.white);
    glBindTexture(GL_TEXTURE_2D, device.white);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &white);
    // The default filter wants mipmaps, and without them the texture would be incomplete and read
    // as black.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);

    Texture& screen = Screen();
    screen.alive = screen.target = true;
    screen.format = Format::Rgb24;
    device.started = true;
    ResizeScreen(width, height);
}

void Stop() {
    Device& device = Gpu();
    if (!device.started) return;
    // Pixels are fetched before Release takes the GPU side away. WithPixels leaves targets alone,
    // so what was painted into them is not kept.
    for (Texture& texture : List().slots) {
        if (texture.name) WithPixels(texture);  // it may be used again on another display
        Release(texture);
    }
    std::vector<Record>* records = device.records;
    // Handles, queue, target and frame count fall back to their defaults; only the recorder is
    // carried over.
    device = {};
    device.records = records;
}

// What was shown stays, stretched, until something new is painted.
void ResizeScreen(int width, int height) {
    Texture& screen = Screen();
    if (screen.width == width && screen.height == height) return;
    Flush();
    // The copy keeps the old handles while the screen's become 0, which lets Ready make new ones
    // of the new size. The old frame has to live until Stretch has read it.
    Texture old = screen;
    screen.frame = screen.depth = screen.name = 0;
    screen.pixels.clear();
    screen.width = width;
    screen.height = height;
    if (old.frame) {
        Ready(screen);
        Stretch(old, screen.frame, width, height);
    }
    Release(old);
}

void BeginFrame() {
    Gpu().drawCalls = 0;
    Gpu().frames++;
    SetCover({});
    GiveUpIdlePixels();
}

void CopyToWindow(int width, int height) {
    Flush();
    Texture& screen = Screen();
    Ready(screen);
    Stretch(screen, 0, width, height);
    if (Gpu().isSoftware) glFinish();
}

}  // namespace host::gpu
