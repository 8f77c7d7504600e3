/*
 * Draws quads, triangles and lines with OpenGL ES 3 and keeps the pictures they use, whose pixels
 * live in memory, on the GPU or in both. Draw records a call if asked, then puts vertices and
 * indices into one queue; Join sends the queue out through Flush when the state, matrix or kind of
 * primitive changes, and Flush sets the GL state and draws. Whatever changes a picture, a target
 * or the cover must flush first, or waiting draws would come out with the new values. Two shared
 * objects hold everything: the texture list behind List and the device behind Gpu. Textures get
 * their GPU side at first use in Ready, so most work on pictures needs no display. Start and Stop
 * bracket the life of the GL objects, while the texture ids outlive both.
 */
#include "host/Gpu.h"

#include <GLES3/gl3.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <deque>
#include <new>
#include <stdexcept>
#include <unordered_map>
#include <utility>

#include "host/Error.h"
#include "host/QuadParts.h"
#include "host/sdl/Screen.h"

namespace host::gpu {
namespace {

// --- Textures ----------------------------------------------------------------------------------------------

struct Texture {
    // Belongs to the slot more than to the picture: Destroy carries it over, raised by one, so
    // that old ids stop matching.
    std::uint32_t generation = 0;
    bool alive = false;
    // A target keeps its framebuffer and depth buffer and has no pixels in memory; GetPicture
    // refuses it.
    bool target = false;
    int width = 0, height = 0;
    Format format = Format::Argb32;
    Filter filter = Filter::Bilinear;
    Wrap wrap = Wrap::Clamp;
    // Empty as well while the GPU alone has them, or the picture is blank and nobody has asked for it.
    std::vector<Pixel> pixels;
    // Compared with the device's frame count, so it says how long the copy in memory has been
    // idle.
    int lastAsked = 0;  // the frame in which somebody wanted the pixels
    // Raised by BeginChange, by Resize and when a target becomes the current one; ContentOf makes
    // it part of its number.
    std::uint32_t changes = 0;
    std::vector<Rect> filled;  // the parts worth drawing, if they are known and much less than all
    float greatestAlpha = 1;   // in them
    // Made at the first use, so that pictures can be worked on in memory without a GPU.
    GLuint name = 0, frame = 0, depth = 0;
    // Whether a target's depth or stencil holds anything since it was cleared.
    bool used = false;
};

// An id is the place in the list and how often that place was given away before.
constexpr std::uint32_t kSlotBits = 18, kSlotMask = (1u << kSlotBits) - 1;

// Add may let the list grow and move, so no pointer or reference to a Texture may be kept across
// it.
struct Textures {
    // The screen's slot exists from the beginning and Destroy refuses it, so Add can't give it
    // away.
    std::vector<Texture> slots{1};   // the first is the screen
    // Taking turns among the free slots makes a slot's generation, which has only 14 bits, come
    // round as late as possible.
    std::deque<std::uint32_t> free;  // the longest free one is taken first
};
Textures& List() {
    // Never destroyed: pictures held by static objects are given back after main.
    static Textures& list = *new Textures;
    return list;
}

// Splits the id: 524293 is 2 << 18 | 5, so slot 5 must be alive and in its generation 2. An id
// from before a Destroy has another generation and gives null, even when the slot is in use again.
Texture* Find(TextureId id) {
    const auto number = static_cast<std::uint32_t>(id);
    auto& slots = List().slots;
    const std::uint32_t slot = number & kSlotMask;
    if (slot >= slots.size()) return nullptr;
    Texture& texture = slots[slot];
    return texture.alive && texture.generation == number >> kSlotBits ? &texture : nullptr;
}

// For calls where a stale id is a mistake of the caller; those that put up with one use Find.
Texture& Get(TextureId id) {
    Texture* texture = Find(id);
    if (!texture) throw std::invalid_argument("a destroyed texture was used");
    return *texture;
}

// On the GPU the other formats are RGBA8 too. Their alpha byte may hold anything, so whoever reads
// it has to replace it by full alpha.
bool HasAlpha(Format format) {
    return format == Format::Argb32 || format == Format::Argb4444;
}

// The place must be inside the picture; nothing is checked here. The cast comes before the
// product, so that large pictures don't overflow int.
std::size_t IndexOf(const Texture& texture, int x, int y) {
    return static_cast<std::size_t>(y) * texture.width + x;
}

// Does for pixels in memory what the alpha swizzle set in Ready does for shaders.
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

// Gives the picture a slot and its id. The last slot is 262143; beyond it there is no room in the
// id's lower 18 bits, so it throws.
TextureId Add(Texture texture) {
    Textures& list = List();
    std::uint32_t slot;
    if (list.free.empty()) {
        slot = static_cast<std::uint32_t>(list.slots.size());
        if (slot > kSlotMask) throw std::bad_alloc();
        list.slots.emplace_back();
    } else {
        slot = list.free.front();
        list.free.pop_front();
    }
    texture.alive = true;
    // Taken from the slot before the move below overwrites it; otherwise each new picture would
    // start at generation 0 and old ids would match again.
    texture.generation = list.slots[slot].generation;
    list.slots[slot] = std::move(texture);
    return static_cast<TextureId>(list.slots[slot].generation << kSlotBits | slot);
}

// --- The device --------------------------------------------------------------------------------------------

struct Program {
    GLuint name = 0;
    // Gives -1 for a uniform that the program lacks, and GL ignores values set at -1. So the same
    // code can set up programs that have no tint or alpha test.
    GLint Uniform(const char* uniform) const { return glGetUniformLocation(name, uniform); }
};

// One for Draw, with the places of its uniforms.
struct DrawProgram : Program {
    GLint matrix = -1, size = -1, depth = -1, tint = -1, alpha = -1, modes = -1;
};

// Stop puts this back to its defaults, so whatever is added here must be fit to start over with
// another display.
struct Device {
    bool started = false, isSoftware = false;
    int maxSide = 0;
    GLuint vertexArray = 0, vertexBuffer = 0, indexBuffer = 0, emptyArray = 0, white = 0;
    // Linked by ProgramFor when a draw first needs them; name is 0 until then.
    std::array<std::array<std::array<DrawProgram, 4>, 2>, 2> draw;  // by Between, Precision and Need
    // Elements of this map keep their address when others are added, which the pointer `shader`
    // below relies on.
    std::unordered_map<std::string, DrawProgram> shaders;           // by code and names of parameters
    Program blit;
    GLint taps = -1, tapCount = -1, sourceSize = -1;
    TextureId target = kScreen;
    std::optional<Rect> window;  // of the target
    // Flush leaves these pixels out and draws around them. It is empty by default and emptied
    // again by SetTarget and BeginFrame.
    Rect cover;                  // of the target
    // What GL has bound, as far as BindFrame knows. BindTarget skips binding when this matches, so
    // a framebuffer bound past BindFrame would get lost draws.
    GLuint boundFrame = 0;
    int drawCalls = 0, frames = 0;
    // Belongs to whoever called SetRecorder; null when nothing is recorded.
    std::vector<Record>* records = nullptr;
    // Targets that were returned and may be lent again; those on loan aren't in it.
    std::vector<TextureId> pool;

    // Draws that wait to go out together.
    State state;
    // Null for the built-in programs. Those are picked only in Flush, when the colours of the
    // whole queue are known.
    const DrawProgram* shader = nullptr;  // of the state, if it has its own
    Matrix transform;
    // The last two are gathered by Add over everything that waits, and Flush resets them.
    bool lines = false, hasGradients = false, hasColors = false;
    std::vector<Vertex> vertices;
    std::vector<std::uint32_t> indices;
};
// May be used before the start for whatever needs no GL; code that calls GL has to go through
// Started or ask `started`.
Device& Gpu() {
    static Device& device = *new Device;
    return device;
}

// Programs open the display themselves; tests and tools get a headless one at the first use.
Device& Started() {
    Device& device = Gpu();
    if (!device.started) display::Open(540, 960, true);
    return device;
}

// Positions are pixels of the target: with a width of 200, x = 50 becomes 50 / 200 * 2 - 1 = -0.5.
// Depth is clamped, so things outside the range are pressed onto its ends instead of being cut
// away. The text begins with a line break, which ends the last line of the header put before it;
// the headers have none of their own.
constexpr char kDrawVertex[] = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 corner;
layout(location = 2) in vec4 color;
uniform mat4 matrix;
uniform vec2 size;
uniform vec2 depth;  // nearest z, 1 / (farthest - nearest)
uniform vec2 modes;  // use the vertex colour, grey
STRAIGHT out vec2 uv;
BETWEEN out vec4 shade;
void main() {
    vec4 p = matrix * vec4(position, 1.0);
    float z = clamp((p.z / p.w - depth.x) * depth.y, 0.0, 1.0);
    gl_Position = vec4(p.xy / size * 2.0 - p.w, (z * 2.0 - 1.0) * p.w, p.w);
    uv = corner;
    shade = modes.x > 0.5 ? color : vec4(1.0);
})";

// What a draw needs of its program. A software driver pays for each step of each pixel, and tests the depth
// before it only where nothing is discarded; so most draws, which need neither tones nor the test, go without
// them, and plain shapes without a picture.
enum Need { Shape, Plain, Tested, Toned };

// The needs build on one another: NEED 3 has the steps of 2 and 1 as well. Grey comes before the
// tint, so a tint stays coloured, and the vertex colour comes after both. The alpha test is last
// and sees the alpha that would be drawn.
constexpr char kDrawFragment[] = R"(
precision highp float;
STRAIGHT in vec2 uv;
BETWEEN in vec4 shade;
uniform PRECISION sampler2D picture;
uniform vec2 modes;
uniform vec4 tint;
uniform vec2 alpha;  // least and greatest alpha that is drawn
out vec4 result;
void main() {
#if NEED > 0
    vec4 texel = texture(picture, uv);
#else
    const vec4 texel = vec4(1.0);
#endif
#if NEED > 2
    if (modes.y > 0.5) texel.rgb = vec3((texel.r + texel.g + texel.b) / 3.0);
    texel.rgb = mix(texel.rgb, tint.rgb, tint.a);
#endif
    result = texel * shade;
#if NEED > 1
    if (result.a < alpha.x || result.a > alpha.y) discard;
#endif
})";

/// How a colour gets from corner to corner: most shapes have a single one, which needn't be worked out for
/// each pixel.
enum Between { Flat, Smooth };

/// Most drivers read every picture with high precision. A software driver may take low at its word, and
/// spends time on rounding that shows only where the colour is changed.
enum Precision { Low, High };

/// What both shaders of a draw begin with. Nothing is drawn in perspective, so there is nothing to divide by
/// for each pixel.
std::string DrawHeader(Between between, Precision precision, Need need) {
    // The version must be the very first line of a shader. Where the driver lacks the extension,
    // STRAIGHT is empty and the ordinary interpolation is used, which gives the same as long as w
    // is equal at the corners.
    std::string header = R"(#version 300 es
#extension GL_NV_shader_noperspective_interpolation : enable
#ifdef GL_NV_shader_noperspective_interpolation
#define STRAIGHT noperspective
#else
#define STRAIGHT
#endif
)";
    header += between == Flat ? "#define BETWEEN flat\n" : "#define BETWEEN smooth\n";
    header += precision == Low ? "#define PRECISION lowp\n" : "#define PRECISION highp\n";
    return header + "#define NEED " + std::to_string(need);
}
/// Before the vertices of a draw with a fragment shader of its own.
constexpr char kOwnHeader[] = "#version 300 es\n#define STRAIGHT\n#define BETWEEN smooth";

// A single triangle without any vertex buffer: its corners (-1, -1), (3, -1) and (-1, 3) cover the
// whole target, and uv runs from 0 to 1 over the part that is seen.
constexpr char kBlitVertex[] = R"(#version 300 es
out vec2 uv;
void main() {
    uv = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
    gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
})";

// Must match the length of the array `taps` in the shader below; Blit refuses more.
constexpr std::size_t kMaxTaps = 16;
// The mean of several samples, their offsets given in pixels of the source. Places are held half a
// pixel inside the edge, for a width of 4 between 0.125 and 0.875, so that neither filtering nor a
// repeating wrap brings in the opposite side.
constexpr char kBlitFragment[] = R"(#version 300 es
precision highp float;
in vec2 uv;
uniform sampler2D picture;
uniform vec2 taps[16];
uniform int tapCount;
uniform vec2 sourceSize;
out vec4 result;
void main() {
    vec2 edge = 0.5 / sourceSize;
    vec4 sum = vec4(0.0);
    for (int i = 0; i < tapCount; i++)
        sum += texture(picture, clamp(uv + taps[i] / sourceSize, edge, 1.0 - edge));
    result = sum / float(tapCount);
})";

// Throws Error with the driver's log, cut to what fits the buffer, when the source doesn't
// compile.
GLuint Compile(GLenum kind, const char* source) {
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    GLint ok = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &ok);
    if (!ok) {
        char log[1000] = "";
        glGetShaderInfoLog(shader, sizeof log, nullptr, log);
        throw Error(std::string("The graphics driver can't compile a shader; update the driver. ") + log);
    }
    return shader;
}

Program Link(const char* vertex, const char* fragment) {
    Program program{glCreateProgram()};
    for (const GLuint shader : {Compile(GL_VERTEX_SHADER, vertex), Compile(GL_FRAGMENT_SHADER, fragment)}) {
        glAttachShader(program.name, shader);
        // Only marks the shader: GL keeps it as long as it is attached and frees it with the
        // program.
        glDeleteShader(shader);
    }
    glLinkProgram(program.name);
    GLint ok = 0;
    glGetProgramiv(program.name, GL_LINK_STATUS, &ok);
    if (!ok) throw Error("The graphics driver can't link a shader; update the driver.");
    return program;
}

DrawProgram LinkDraw(const std::string& header, const std::string& fragment) {
    const Program program = Link((header + kDrawVertex).c_str(), fragment.c_str());
    // In the order of DrawProgram's fields. They are looked up once here, since Flush needs them
    // for each batch.
    return {program,
            program.Uniform("matrix"),
            program.Uniform("size"),
            program.Uniform("depth"),
            program.Uniform("tint"),
            program.Uniform("alpha"),
            program.Uniform("modes")};
}

// A program keeps the values that it was given, so only shadings that set the same ones share it.
const DrawProgram& ProgramOf(Device& device, const Shading& shading) {
    std::string key = shading.code;
    // The zero byte keeps lists apart that would otherwise run together: the names "ab", "c" and
    // "a", "bc" give different keys.
    for (const Shading::Parameter& parameter : shading.parameters)
        key += '\0' + parameter.name;
    const auto known = device.shaders.find(key);
    if (known != device.shaders.end()) return known->second;
    return device.shaders.emplace(std::move(key), LinkDraw(kOwnHeader, shading.code)).first->second;
}

// --- Textures on the GPU -----------------------------------------------------------------------------------

void SetSampling(const Texture& texture) {
    // Works on the texture bound at the moment, so the caller binds it first. There is a single
    // level, so neither filter may be one that asks for mipmaps.
    const GLint filter = texture.filter == Filter::Point ? GL_NEAREST : GL_LINEAR;
    const GLint wrap = texture.wrap == Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

void CheckMemory() {
    // GL may hold several errors, and asking returns one at a time. Errors other than a lack of
    // memory are dropped here.
    for (GLenum error = glGetError(); error != GL_NO_ERROR; error = glGetError()) {
        if (error == GL_OUT_OF_MEMORY) throw std::bad_alloc();
    }
}

// Every framebuffer for drawing should be bound through here, or boundFrame no longer tells the
// truth.
void BindFrame(GLuint frame) {
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    Gpu().boundFrame = frame;
}

// `rowLength` pixels lie between the beginnings of two rows.
void Upload(const Texture& texture, const Rect& area, const Pixel* pixels, int rowLength) {
    glBindTexture(GL_TEXTURE_2D, texture.name);
    glPixelStorei(GL_UNPACK_ROW_LENGTH, rowLength);
    glTexSubImage2D(GL_TEXTURE_2D, 0, area.x, area.y, area.width, area.height, GL_RGBA, GL_UNSIGNED_BYTE,
                    pixels);
    // Back to the default, because this setting is global and would skew the next upload that
    // doesn't set it.
    glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
}

// Sends a part of the picture's own pixels. They must be there and the area inside the picture;
// the row length lets GL step over what lies beside the area.
void Upload(const Texture& texture, const Rect& area) {
    Upload(texture, area, texture.pixels.data() + IndexOf(texture, area.x, area.y), texture.width);
}

// The texture's GPU side, made when it is missing.
void Ready(Texture& texture) {
    // Everything below happens once for each GPU side, until Release takes it away. It leaves the
    // texture bound and changes masks and the scissor test, so callers set those afterwards.
    if (texture.name) return;
    glGenTextures(1, &texture.name);
    glBindTexture(GL_TEXTURE_2D, texture.name);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, texture.width, texture.height);
    SetSampling(texture);
    // The stored alpha of such pictures may be anything; shaders get 1 instead.
    if (!HasAlpha(texture.format)) glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_ONE);
    if (!texture.pixels.empty()) {
        if (HasAlpha(texture.format)) {
            // Worked out only here. After a change BeginChange empties the list, and the picture
            // is drawn whole from then on.
            texture.filled = FindFilledParts(texture.pixels, texture.width, texture.height);
            texture.greatestAlpha = ToColor(std::ranges::max(texture.pixels, {}, &Pixel::a)).a;
        }
        Upload(texture, {0, 0, texture.width, texture.height});
        CheckMemory();
        return;
    }
    // Storage fresh from GL has undefined contents, so a picture without pixels is cleared through
    // a framebuffer. That can happen in the middle of a draw, hence the old binding is put back at
    // the end.
    const GLuint before = Gpu().boundFrame;
    glGenFramebuffers(1, &texture.frame);
    BindFrame(texture.frame);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture.name, 0);
    if (texture.target) {
        glGenRenderbuffers(1, &texture.depth);
        glBindRenderbuffer(GL_RENDERBUFFER, texture.depth);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, texture.width, texture.height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER,
                                  texture.depth);
    }
    // A clear obeys the scissor and the write masks, so all of them are opened first, or parts
    // would keep garbage.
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
    // A target goes on using its framebuffer; a plain picture needed it only for the clear.
    if (texture.target) return;
    glDeleteFramebuffers(1, &texture.frame);
    texture.frame = 0;
}

// Reads through a framebuffer of its own, so it works for pictures that have none, and waits until
// the GPU is done. The texture must have its GPU side. Alpha comes as it is stored, because the
// swizzle counts only for shaders.
std::vector<Pixel> Fetch(const Texture& texture, const Rect& area) {
    std::vector<Pixel> pixels(static_cast<std::size_t>(area.width) * area.height);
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

// Fetched from the GPU when it alone has them.
Texture& WithPixels(Texture& texture) {
    // Starts the idle time anew. Pixels asked for in frame 100 stay until frame 160, those of
    // frame 101 until 180, as GiveUpIdlePixels looks at every 20th frame. Edits have to go out
    // through Apply before that, since a later fetch brings what the GPU has.
    texture.lastAsked = Gpu().frames;
    // For a target this returns with no pixels at all, which Pixels passes on as an empty span.
    if (!texture.pixels.empty() || texture.target) return texture;
    if (texture.name) {
        texture.pixels = Fetch(texture, {0, 0, texture.width, texture.height});
    } else {
        // The same blank that Ready would clear to, so a picture looks alike whether or not
        // somebody looked at its pixels before it was drawn.
        const Pixel blank{0, 0, 0, static_cast<std::uint8_t>(HasAlpha(texture.format) ? 0 : 255)};
        texture.pixels.assign(static_cast<std::size_t>(texture.width) * texture.height, blank);
    }
    return texture;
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
    // Written with differences, so that huge sizes can't overflow: in a picture 100 wide, an area
    // at x = 90 may be 10 wide. Empty areas pass, even at the very edge.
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
    // Rounded inwards to whole pages, because the first and last page may be shared with other
    // data that must survive. With pages of 4096, bytes 5000 to 20000 give 8192 to 16384.
    const std::uintptr_t first = (start + page - 1) / page * page,
                         end = (start + pixels.size() * sizeof(Pixel)) / page * page;
    if (first < end) madvise(reinterpret_cast<void*>(first), end - first, MADV_DONTNEED);
    // A new vector rather than clear(), which would keep the allocation. The call above has
    // already thrown the contents away, so nothing may read them in between.
    pixels = std::vector<Pixel>();
}

// Most pictures are only drawn once they are on the GPU, and one copy is enough.
void GiveUpIdlePixels() {
    constexpr int kIdleFrames = 60, kPause = 20;
    if (Gpu().frames % kPause != 0) return;
    for (Texture& texture : List().slots) {
        // The name is asked for because without a GPU side the pixels in memory are the only copy.
        if (texture.name && !texture.pixels.empty() && Gpu().frames - texture.lastAsked >= kIdleFrames)
            GiveBack(texture.pixels);
    }
}

// Drops the GPU side only; pixels in memory and the size stay. Draws that still use the texture
// must have been flushed. Without a device the names are merely forgotten.
void Release(Texture& texture) {
    if (Gpu().started) {
        if (texture.frame) glDeleteFramebuffers(1, &texture.frame);
        if (texture.depth) glDeleteRenderbuffers(1, &texture.depth);
        if (texture.name) glDeleteTextures(1, &texture.name);
    }
    texture.frame = texture.depth = texture.name = 0;
    texture.filled.clear();
}

Texture& Screen() {
    return List().slots[0];
}

Texture& BindTarget(Device& device) {
    // A target that no longer exists is replaced by the screen instead of failing.
    Texture* texture = Find(device.target);
    if (!texture || !texture->target) texture = &Screen();
    Ready(*texture);
    if (device.boundFrame != texture->frame) BindFrame(texture->frame);
    glViewport(0, 0, texture->width, texture->height);
    return *texture;
}

void CheckSize(int width, int height) {
    // Every device can do 2048, so small pictures need none.
    if (width < 1 || height < 1 || (std::max(width, height) > 2048 && std::max(width, height) > MaxSide())) {
        throw Error("A picture of " + std::to_string(width) + " x " + std::to_string(height) +
                    " pixels can't be made here.");
    }
}

// --- Draws -------------------------------------------------------------------------------------------------

void SetBlend(Blend blend) {
    if (blend == Blend::Off) {
        glDisable(GL_BLEND);
        return;
    }
    glEnable(GL_BLEND);
    // Only the colour is ever subtracted: it becomes target minus source times alpha, while alpha
    // is still added.
    glBlendEquationSeparate(blend == Blend::Subtract ? GL_FUNC_REVERSE_SUBTRACT : GL_FUNC_ADD, GL_FUNC_ADD);
    // With ScaleTarget the source's colour counts for nothing; the target is multiplied by 1 -
    // alpha.
    const GLenum source = blend == Blend::ScaleTarget ? GL_ZERO : GL_SRC_ALPHA;
    const GLenum target =
        blend == Blend::Normal || blend == Blend::ScaleTarget ? GL_ONE_MINUS_SRC_ALPHA : GL_ONE;
    if (blend == Blend::Add) {
        glBlendFunc(source, target);
    } else {
        // Alpha gathers as coverage here: 0.5 over 0.5 gives 0.5 + 0.5 * (1 - 0.5) = 0.75. With
        // plain factors it would be multiplied by itself and come out as 0.5, leaving holes in
        // targets that are drawn later.
        glBlendFuncSeparate(source, target, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    }
}

void SetStencil(Stencil stencil) {
    if (stencil == Stencil::Off) {
        glDisable(GL_STENCIL_TEST);
        return;
    }
    glEnable(GL_STENCIL_TEST);
    glStencilMask(0xff);
    if (stencil == Stencil::Inside) {
        // Draws where a figure was added before, and leaves the stencil as it is.
        glStencilFunc(GL_NOTEQUAL, 0, 0xff);
        glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
    } else {
        // Add writes 1 and Cut writes 0. Pixels that fail the depth test or are discarded by the
        // alpha test write nothing, so a picture's shape can serve as the figure.
        glStencilFunc(GL_ALWAYS, stencil == Stencil::Add ? 1 : 0, 0xff);
        glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
    }
}

void SetAlphaTest(const DrawProgram& program, AlphaTest test) {
    // Half a step of 8 bits is 0.002, so the small shift only settles which side 0.99 itself is on.
    switch (test) {
        case AlphaTest::Off:
            // Wide enough to let everything through. Solid and Sheer meet at the same value, so
            // drawing with one and then the other covers a picture: alpha 253 of 255 is 0.992 and
            // solid, 252 is 0.988 and sheer.
            glUniform2f(program.alpha, -1, 1000);
            break;
        case AlphaTest::Visible:
            glUniform2f(program.alpha, 0.01f, 1000);
            break;
        case AlphaTest::Solid:
            glUniform2f(program.alpha, 0.99001f, 1000);
            break;
        case AlphaTest::Sheer:
            glUniform2f(program.alpha, -1, 0.99001f);
            break;
    }
}

// No picture, or one destroyed meanwhile, becomes a white pixel, so that the vertex colours show
// unchanged. It binds to the active texture unit.
void BindTexture(TextureId id) {
    Texture* texture = id == TextureId::None ? nullptr : Find(id);
    if (texture) Ready(*texture);
    glBindTexture(GL_TEXTURE_2D, texture ? texture->name : Gpu().white);
}

// Gives one uniform its value.
struct Uniform {
    GLint place;
    // Shared by all parameters of one shading, so each picture gets a unit of its own.
    int& units;  // of textures, taken so far

    void operator()(int value) const { glUniform1i(place, value); }
    void operator()(float value) const { glUniform1f(place, value); }
    void operator()(const Color& c) const { glUniform4f(place, c.r, c.g, c.b, c.a); }
    // GL_TRUE, because Matrix lies row by row while GL expects columns.
    void operator()(const Matrix& matrix) const { glUniformMatrix4fv(place, 1, GL_TRUE, matrix.m.data()); }
    void operator()(TextureId texture) const {
        // The unit is chosen before BindTexture, which may create the texture and bind it on the
        // way. Afterwards unit 0 is active again, as the other code binds without choosing one.
        glActiveTexture(GL_TEXTURE0 + units);
        BindTexture(texture);
        glActiveTexture(GL_TEXTURE0);
        glUniform1i(place, units++);
    }
};

// The program must be in use already. Parameters whose names the shader doesn't have are ignored
// by GL.
void SetParameters(const Program& program, const Shading& shading) {
    int units = 1;  // the first is the draw's picture
    for (const Shading::Parameter& parameter : shading.parameters)
        std::visit(Uniform{program.Uniform(parameter.name.c_str()), units}, parameter.value);
}

void ApplyState(Device& device, const State& state, const DrawProgram& program) {
    // Target and pictures come first: making one in Ready changes masks and the scissor test,
    // which are set further down.
    Texture& target = BindTarget(device);
    glUseProgram(program.name);
    glBindVertexArray(device.vertexArray);
    if (state.shading) SetParameters(program, *state.shading);
    BindTexture(state.texture);

    // Drawing a figure changes the stencil alone, neither colour nor depth.
    const bool figure = state.stencil == Stencil::Add || state.stencil == Stencil::Cut;
    glColorMask(!figure, !figure, !figure, !figure);
    SetBlend(state.blend);
    SetStencil(state.stencil);
    SetAlphaTest(program, state.alphaTest);

    const bool depthWrite = state.depthWrite && !figure;
    // Tells Clear that depth and stencil have something to clear. A draw that forgot this would
    // leave old depths standing.
    target.used = target.used || depthWrite || figure;
    if (state.depthTest == DepthTest::Off && !depthWrite) {
        glDisable(GL_DEPTH_TEST);
    } else {
        glEnable(GL_DEPTH_TEST);
        // GL writes depth only while its test is on, so a draw that writes without testing uses a
        // test that always passes. With LEQUAL, of two draws at the same depth the later one wins.
        glDepthFunc(state.depthTest == DepthTest::Off ? GL_ALWAYS : GL_LEQUAL);
        glDepthMask(depthWrite);
    }
    if (state.scissor) {
        const Rect& r = *state.scissor;
        glEnable(GL_SCISSOR_TEST);
        // A scissor with nothing in common with the window has a negative size, which GL refuses;
        // as 0 it draws nothing.
        glScissor(r.x, r.y, std::max(r.width, 0), std::max(r.height, 0));
    } else {
        glDisable(GL_SCISSOR_TEST);
    }

    // From 100 to 300 the factor is 1 / 200, and z = 150 lands at 0.25. An empty range would
    // divide by zero; with 0 everything lies at the front.
    const float range = state.depth.back - state.depth.front;
    glUniform2f(program.depth, state.depth.front, range != 0 ? 1 / range : 0);
    glUniform2f(program.size, static_cast<float>(Width(device.target)),
                static_cast<float>(Height(device.target)));
    glUniform2f(program.modes, state.vertexColors, state.gray);
    const Color& tint = state.tint;
    // Without a picture the white pixel would take on the tint. ProgramFor leaves the tint out in
    // the same case, but grey shapes still run the toned program.
    glUniform4f(program.tint, tint.r, tint.g, tint.b, state.texture == TextureId::None ? 0 : tint.a);
}

// While it is off, Clear and Draw do no more than record.
bool rasterizing = true;

const DrawProgram& ProgramFor(Device& device, const State& state) {
    const bool hasPicture = state.texture != TextureId::None;
    const bool toned = state.gray || (hasPicture && state.tint.a != 0);
    // The first that applies, from the costliest down, since each program includes the steps of
    // the cheaper ones. A picture with neither tones nor an alpha test takes Plain, a bare shape
    // takes Shape.
    const Need need = toned ? Toned : state.alphaTest != AlphaTest::Off ? Tested : hasPicture ? Plain : Shape;
    const Between between = device.hasGradients ? Smooth : Flat;
    const Precision precision = !toned && (!device.hasColors || state.blend == Blend::Add) ? High : Low;
    DrawProgram& program = device.draw[between][precision][need];
    if (!program.name) {
        const std::string header = DrawHeader(between, precision, need);
        program = LinkDraw(header, header + kDrawFragment);
    }
    return program;
}

bool IsEmpty(const Rect& rect) {
    return rect.width <= 0 || rect.height <= 0;
}

// When the two don't meet, a size is negative: x from 0 to 10 and from 20 to 25 give left 20 and
// width -10. So results need IsEmpty before use.
Rect Common(const Rect& a, const Rect& b) {
    const int left = std::max(a.x, b.x), bottom = std::max(a.y, b.y);
    return {left, bottom, std::min(a.x + a.width, b.x + b.width) - left,
            std::min(a.y + a.height, b.y + b.height) - bottom};
}

Rect SeenPart(const Device& device, const State& state) {
    const Rect target{0, 0, Width(device.target), Height(device.target)};
    return state.scissor ? Common(target, *state.scissor) : target;
}

// What lies around the hole.
std::array<Rect, 4> Around(const Rect& hole, const Rect& whole) {
    // The four parts don't overlap, or blended pixels would be drawn twice. For the hole {2, 3, 4,
    // 5} in {0, 0, 10, 10} they are 10 x 3 below, 10 x 2 above, 2 x 5 left and 4 x 5 right. The
    // hole must lie inside the whole; parts at an edge it touches are empty.
    const int right = hole.x + hole.width, top = hole.y + hole.height;
    return {{{whole.x, whole.y, whole.width, hole.y - whole.y},
             {whole.x, top, whole.width, whole.y + whole.height - top},
             {whole.x, hole.y, hole.x - whole.x, hole.height},
             {right, hole.y, whole.x + whole.width - right, hole.height}}};
}

// Does nothing when no indices wait, so it may be called before there is a device.
void Flush() {
    Device& device = Gpu();
    if (device.indices.empty()) return;
    const DrawProgram& program = device.shader ? *device.shader : ProgramFor(device, device.state);
    ApplyState(device, device.state, program);
    glUniformMatrix4fv(program.matrix, 1, GL_TRUE, device.transform.m.data());
    glBindBuffer(GL_ARRAY_BUFFER, device.vertexBuffer);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(device.vertices.size() * sizeof(Vertex)),
                 device.vertices.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER,
                 static_cast<GLsizeiptr>(device.indices.size() * sizeof(std::uint32_t)),
                 device.indices.data(), GL_STREAM_DRAW);
    // May run up to four times over the same buffers, and each run counts as a draw call.
    const auto send = [&] {
        glDrawElements(device.lines ? GL_LINES : GL_TRIANGLES, static_cast<GLsizei>(device.indices.size()),
                       GL_UNSIGNED_INT, nullptr);
        device.drawCalls++;
    };
    const Rect seen = SeenPart(device, device.state), hidden = Common(device.cover, seen);
    if (IsEmpty(hidden)) {
        send();
    } else {
        // Replaces the scissor set by ApplyState; nothing is lost, as `seen` is already cut to it.
        glEnable(GL_SCISSOR_TEST);
        for (const Rect& part : Around(hidden, seen)) {
            if (IsEmpty(part)) continue;
            glScissor(part.x, part.y, part.width, part.height);
            send();
        }
    }
    // clear() keeps the memory for the next batch.
    device.vertices.clear();
    device.indices.clear();
    device.hasGradients = device.hasColors = false;
}

// Colours are compared only within one call. A flat shade is taken from one corner of each
// triangle, so quads added one by one, each of a single colour, still go out with the cheaper flat
// program. An empty span is fine: its first vertex is never looked at.
void Add(Device& device, std::span<const Vertex> vertices) {
    const auto differs = [&](const Vertex& vertex) { return vertex.color != vertices[0].color; };
    const auto isColored = [](const Vertex& vertex) { return vertex.color != Color(); };
    device.hasGradients = device.hasGradients || std::ranges::any_of(vertices, differs);
    device.hasColors = device.hasColors || std::ranges::any_of(vertices, isColored);
    device.vertices.insert(device.vertices.end(), vertices.begin(), vertices.end());
}

// Corners go round the quad; both triangles share the diagonal from 0 to 2.
constexpr int kQuadCorners[] = {0, 1, 2, 0, 2, 3};

// Sends out what waits, unless so many vertices of this kind can join it.
void Join(Device& device, const State& state, bool lines, const Matrix& matrix, std::size_t vertices) {
    // A limit for joining, not for a draw: a larger one flushes what waits and then goes into the
    // empty queue whole.
    constexpr std::size_t kMostVertices = 1 << 17;
    if (device.lines == lines && device.vertices.size() + vertices <= kMostVertices &&
        device.transform == matrix && device.state == state)
        return;
    Flush();
    // After Flush, which still needs the old shader for the draws that waited.
    device.shader = state.shading ? &ProgramOf(device, *state.shading) : nullptr;
    device.lines = lines;
    device.transform = matrix;
    device.state = state;
    // Now, not when the queue goes out: the pixels in memory may change until then.
    if (Texture* texture = state.texture == TextureId::None ? nullptr : Find(state.texture)) Ready(*texture);
}

void Queue(Device& device, const State& state, Primitive primitive, std::span<const Vertex> vertices,
           std::span<const std::uint32_t> indices, const Matrix& matrix) {
    const bool lines = primitive == Primitive::Lines;
    Join(device, state, lines, matrix, vertices.size());
    // A draw's indices count from its own first vertex, so they are shifted by what is already in
    // the queue.
    const auto first = static_cast<std::uint32_t>(device.vertices.size());
    Add(device, vertices);
    const std::size_t count = indices.empty() ? vertices.size() : indices.size();
    const auto at = [&](std::size_t i) {
        return first + (indices.empty() ? static_cast<std::uint32_t>(i) : indices[i]);
    };
    if (primitive == Primitive::Quads) {
        // Corners left over are dropped: 10 vertices make two quads and 12 indices. The other
        // primitives do the same below.
        for (std::size_t i = 0; i + 4 <= count; i += 4) {
            for (const int corner : kQuadCorners)
                device.indices.push_back(at(i + corner));
        }
    } else {
        const std::size_t corners = lines ? 2 : 3;
        for (std::size_t i = 0; i < count - count % corners; i++)
            device.indices.push_back(at(i));
    }
}

// Compares with the translation made from the last column, so any turn, scale or perspective makes
// it false.
bool IsTranslation(const Matrix& matrix) {
    return matrix == Matrix::Translation(matrix.At(0, 3), matrix.At(1, 3), matrix.At(2, 3));
}

// The caller must have called Join for the state before.
void AddQuad(Device& device, std::span<const Vertex, 4> corners) {
    const auto first = static_cast<std::uint32_t>(device.vertices.size());
    Add(device, corners);
    for (const int corner : kQuadCorners)
        device.indices.push_back(first + corner);
}

// The state's picture, if it is mostly clear and its clear pixels change nothing.
const Texture* PartedTexture(const State& state) {
    const Texture* texture = state.texture == TextureId::None ? nullptr : Find(state.texture);
    if (!texture || texture->filled.empty() || texture->wrap == Wrap::Repeat) return nullptr;
    // Clear pixels can be left out only where drawing them would do nothing. Without blending they
    // would overwrite, with depth or a figure they would leave a mark, and a shader of its own may
    // make them visible.
    const bool keepsClear = state.blend != Blend::Off && !state.depthWrite && !state.shading &&
                            (state.stencil == Stencil::Off || state.stencil == Stencil::Inside);
    return keepsClear ? texture : nullptr;
}

// Each pixel costs a software driver as much as some vertices, so large pictures are drawn in parts.
bool IsWorthParting(std::span<const Vertex, 4> quad) {
    constexpr float kLeastArea = 100 * 100;
    const Vertex &a = quad[0], &b = quad[1], &d = quad[3];
    const auto [least, greatest] = std::minmax({a.u, b.u, a.v, d.v});  // beyond the picture its edge goes on
    // Equal texture coordinates would make AddParts divide by zero. The cross product of two edges
    // gives the area for turned quads too: 128 x 64 is 8192 and stays whole, 128 x 128 is 16384
    // and is parted.
    return IsEven(quad) && a.u != b.u && a.v != d.v && least >= 0 && greatest <= 1 &&
           std::abs((b.x - a.x) * (d.y - a.y) - (b.y - a.y) * (d.x - a.x)) >= kLeastArea;
}

void AddParts(Device& device, std::span<const Vertex, 4> quad, const Texture& texture) {
    constexpr float kHalfStep = 0.5f / 255;
    if (quad[0].color.a * texture.greatestAlpha < kHalfStep) return;  // too faint to change any pixel
    // What of an edge from one texture coordinate to another shows these texels.
    const auto stretch = [](float first, float last, int from, int to, int size) {
        // Solves for the place on the edge where a texel begins. If u runs from 0.25 to 0.75 over
        // a picture 200 wide, texels 80 to 120 lie from (0.4 - 0.25) / 0.5 = 0.3 to 0.7. A
        // mirrored edge gives them in reverse, so they are sorted below.
        const auto at = [&](int texel) {
            return std::clamp((static_cast<float>(texel) / static_cast<float>(size) - first) / (last - first),
                              0.0f, 1.0f);
        };
        const auto [low, high] = std::minmax({at(from), at(to)});
        return Stretch{low, high};
    };
    for (const Rect& part : texture.filled) {
        const Stretch across = stretch(quad[0].u, quad[1].u, part.x, part.x + part.width, texture.width);
        const Stretch along = stretch(quad[0].v, quad[3].v, part.y, part.y + part.height, texture.height);
        // A part outside the shown section is clamped to a single point and falls out here.
        if (across.from < across.to && along.from < along.to) AddQuad(device, PartOf(quad, across, along));
    }
}

// A map is much larger than its view, and its layers take turns, each with a translation of its own. So the
// quads are moved here, where they can join those of other layers, and those beside the target are left out.
void QueueVisibleQuads(Device& device, const State& state, std::span<const Vertex> vertices,
                       const Matrix& translation) {
    const float dx = translation.At(0, 3), dy = translation.At(1, 3), dz = translation.At(2, 3);
    const Rect seen = SeenPart(device, state);
    const auto leftmost = static_cast<float>(seen.x), rightmost = static_cast<float>(seen.x + seen.width),
               lowest = static_cast<float>(seen.y), highest = static_cast<float>(seen.y + seen.height);
    const Texture* parted = PartedTexture(state);
    bool joined = false;
    for (std::size_t i = 0; i + 4 <= vertices.size(); i += 4) {
        const auto quad = vertices.subspan(i).first<4>();
        const auto [left, right] = std::minmax({quad[0].x, quad[1].x, quad[2].x, quad[3].x});
        const auto [bottom, top] = std::minmax({quad[0].y, quad[1].y, quad[2].y, quad[3].y});
        // Everything is compared in the target's pixels, after the move. Quads that just touch the
        // edge are kept.
        if (right + dx < leftmost || left + dx > rightmost || top + dy < lowest || bottom + dy > highest)
            continue;
        // Joins at the first quad that is seen, so a layer wholly out of view neither flushes nor
        // changes the state. The vertices are moved already, hence the default matrix, which is
        // the same for all layers.
        if (!std::exchange(joined, true)) Join(device, state, false, {}, vertices.size() - i);
        std::array<Vertex, 4> moved;
        std::ranges::transform(quad, moved.begin(), [&](const Vertex& v) {
            return Vertex{v.x + dx, v.y + dy, v.z + dz, v.u, v.v, v.color};
        });
        if (parted && IsWorthParting(moved))
            AddParts(device, moved, *parted);
        else
            AddQuad(device, moved);
    }
}

// To be called before a picture's contents, sampling or GPU side change: draws that wait would
// otherwise be made with what comes after them.
void FlushUseOf(TextureId texture) {
    Device& device = Gpu();
    // A shader of its own may read any picture.
    if (device.state.texture == texture || device.target == texture || device.shader) Flush();
}

// Of what the GPU has.
void BeginChange(TextureId id, Texture& texture) {
    texture.changes++;
    FlushUseOf(id);
    // The old parts may miss what the new pixels fill.
    texture.filled.clear();
}

void Watch(Record record) {
    Device& device = Gpu();
    // The target is added here for all kinds of record. The call is noted as it came, before
    // window, batching or leaving out quads.
    record.target = device.target;
    device.records->push_back(std::move(record));
}

}  // namespace

// --- Matrix ------------------------------------------------------------------------------------------------

Matrix Matrix::Translation(float x, float y, float z) {
    // Row by row, with the shift in the last column.
    return {{1, 0, 0, x, 0, 1, 0, y, 0, 0, 1, z, 0, 0, 0, 1}};
}

Matrix Matrix::Scaling(float x, float y, float z) {
    return {{x, 0, 0, 0, 0, y, 0, 0, 0, 0, z, 0, 0, 0, 0, 1}};
}

std::array<float, 3> Matrix::Apply(float x, float y, float z) const {
    const float w = m[12] * x + m[13] * y + m[14] * z + m[15];
    return {(m[0] * x + m[1] * y + m[2] * z + m[3]) / w, (m[4] * x + m[5] * y + m[6] * z + m[7]) / w,
            (m[8] * x + m[9] * y + m[10] * z + m[11]) / w};
}

// The product applies b first: Translation(10, 0, 0) * Scaling(2, 2, 1) takes x = 3 to 16.
Matrix operator*(const Matrix& a, const Matrix& b) {
    Matrix product;
    for (int row = 0; row < 4; row++) {
        for (int column = 0; column < 4; column++) {
            float sum = 0;
            for (int i = 0; i < 4; i++)
                sum += a.At(row, i) * b.At(i, column);
            product.At(row, column) = sum;
        }
    }
    return product;
}

// --- Textures and render targets ---------------------------------------------------------------------------

TextureId CreateTexture(int width, int height, Format format, Filter filter) {
    // Needs no GL: the picture counts as blank until it gets pixels or is first drawn.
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
    // Upload trusts the size and would read beyond a shorter vector.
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

void Destroy(TextureId id) {
    Texture* texture = Find(id);
    // A second Destroy finds nothing and is harmless, and the screen can't be destroyed.
    if (!texture || texture == &Screen()) return;
    FlushUseOf(id);
    // The current target must not be left pointing at a slot that may soon hold another picture.
    if (Gpu().target == id) SetTarget(kScreen);
    Release(*texture);
    const std::uint32_t generation = texture->generation + 1;
    *texture = {};
    // Kept to the 14 bits that fit above the slot. After 16384 reuses of one slot an old id would
    // match again.
    texture->generation = generation & ((1u << (32 - kSlotBits)) - 1);
    List().free.push_back(static_cast<std::uint32_t>(id) & kSlotMask);
}

bool IsAlive(TextureId texture) {
    return Find(texture) != nullptr;
}

bool IsTarget(TextureId id) {
    // The screen counts even before Start has made it alive.
    if (id == kScreen) return true;
    const Texture* texture = Find(id);
    return texture && texture->target;
}

int Width(TextureId id) {
    // The screen has no size before the start, so asking for it starts the device. Destroyed
    // textures give 0.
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
    // Filter and wrap belong to the GL texture, not to a draw, so waiting draws go out with the
    // old ones. Without a GPU side, Ready sets them later.
    FlushUseOf(id);
    texture.filter = filter;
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

std::uint64_t ContentOf(TextureId id) {
    const Texture* texture = Find(id);
    // Changes above, id below, so the number differs after a change as well as for another
    // picture. Writing to memory alone doesn't alter it, and a target's rises when it becomes
    // current, not with each draw.
    return texture ? std::uint64_t{texture->changes} << 32 | static_cast<std::uint32_t>(id) : 0;
}

int MaxSide() {
    return Started().maxSide;
}

void Resize(TextureId id, int width, int height) {
    Texture& texture = Get(id);
    if (texture.target) throw std::invalid_argument("a render target keeps its size");
    CheckSize(width, height);
    FlushUseOf(id);
    // Storage made by glTexStorage2D can't change its size, so the GPU side is dropped and made
    // anew at the next use. The old contents are lost.
    Release(texture);
    texture.changes++;
    texture.width = width;
    texture.height = height;
    texture.pixels = std::vector<Pixel>();
}

// The span holds until the pixels are given back, resized or destroyed. What is written shows only
// after Apply if the picture is on the GPU already.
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
    // Cut to the picture: {-5, 0, 20, 10} becomes x from 0 to 15. Clamping the far edges from left
    // and bottom on keeps the sizes from going negative.
    const int left = std::clamp(changed.x, 0, texture.width),
              bottom = std::clamp(changed.y, 0, texture.height);
    const int right = std::clamp(changed.x + changed.width, left, texture.width);
    const int top = std::clamp(changed.y + changed.height, bottom, texture.height);
    // Without a GPU side there is nothing to bring up to date, as Ready sends the whole picture
    // later; without pixels in memory the GPU has the only copy.
    if (left == right || bottom == top || !texture.name || texture.pixels.empty()) return;
    BeginChange(id, texture);
    Upload(texture, {left, bottom, right - left, top - bottom});
}

// Sends the picture out ahead of its first draw and drops the copy in memory at once instead of
// after the idle time. Without a device the pixels stay where they are.
void Prepare(TextureId id) {
    if (!Gpu().started) return;
    Texture& texture = GetPicture(id);
    Ready(texture);
    GiveBack(texture.pixels);
}

std::vector<Pixel> ReadPart(TextureId id, const Rect& area) {
    Texture& texture = GetAround(id, area);
    if (area.width == 0 || area.height == 0) return {};
    // Only the area is fetched, and the copy in memory isn't brought back for it.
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
    // Off the GPU, memory is the only place to write to, so blank pixels are made if there are
    // none.
    if (!texture.name) WithPixels(texture);
    // Keeps a copy in memory equal to the GPU's, and is skipped when there is none.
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
        // NaN fails the comparison and becomes 0; clamp alone would let it through. Rounds to the
        // nearest step: 0.5 gives 127.5 and so 128.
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
    // When the GPU alone has the picture, each call waits for a fetch of one pixel; for many,
    // Pixels is cheaper.
    return ColorOf(texture, ReadPart(id, place).front());
}

// Changes memory only, so that many pixels can be set before a single Apply.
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
        const float at = part * static_cast<float>(size);
        return at > 0 ? std::min(at, static_cast<float>(size)) : 0;
    };
    // Pixel n sits at n, not at n + 0.5 as in GL's own filter. In a picture 4 wide, u = 0.375
    // gives x = 1.5, halfway between pixels 1 and 2. At the far edge PixelAt holds the column
    // inside.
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
    // What waits may be meant for this target and has to be in it before it is read.
    Flush();
    Texture& texture = Get(id);
    if (!texture.target) throw std::invalid_argument("only render targets are read back");
    Bitmap bitmap{std::max(area.width, 0), std::max(area.height, 0), {}};
    bitmap.pixels.resize(static_cast<std::size_t>(bitmap.width) * bitmap.height);
    // The area may reach beyond the target. Only the common part is read; the rest of the bitmap
    // stays as resize made it.
    const int left = std::max(area.x, 0), right = std::min(area.x + bitmap.width, texture.width);
    const int bottom = std::max(area.y, 0), top = std::min(area.y + bitmap.height, texture.height);
    if (left >= right || bottom >= top) return bitmap;

    Ready(texture);
    // Stays bound; BindTarget sees from boundFrame that it has to switch back.
    BindFrame(texture.frame);
    // The rows read may be shorter than the bitmap's, and GL must step over the remainder.
    glPixelStorei(GL_PACK_ROW_LENGTH, bitmap.width);
    glReadPixels(left, bottom, right - left, top - bottom, GL_RGBA, GL_UNSIGNED_BYTE,
                 &bitmap.At(left - area.x, bottom - area.y));
    glPixelStorei(GL_PACK_ROW_LENGTH, 0);
    if (!HasAlpha(texture.format)) {
        for (int y = bottom; y < top; y++) {
            for (int x = left; x < right; x++)
                bitmap.At(x - area.x, y - area.y).a = 255;
        }
    }
    return bitmap;
}

// --- Drawing -----------------------------------------------------------------------------------------------

void SetTarget(TextureId target) {
    Device& device = Gpu();
    if (device.target == target) return;
    if (!IsTarget(target)) throw std::invalid_argument("only a render target can be drawn into");
    // Flush draws into device.target, so it comes before the switch. Window and cover are in the
    // old target's pixels and end with it; setting the same target again keeps them.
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
    // Needs no flush, unlike the cover: Draw puts the window into each state's scissor, so draws
    // that wait carry their own.
    Gpu().window = window;
}

void SetCover(const Rect& cover) {
    Flush();
    Gpu().cover = cover;
}

void Clear(Buffers buffers, const Color& color) {
    Device& device = Started();
    if (device.records) Watch({.kind = Record::Kind::Clear, .cleared = buffers, .color = color});
    if (!rasterizing) return;
    // Draws made before a clear have to be done before it, as it may clear only some of the
    // buffers.
    Flush();
    Texture& target = BindTarget(device);
    // Clearing large targets is slow, and whoever paints one clears what may be clean already.
    if (!target.used) buffers.depth = buffers.stencil = false;
    // Only when both go is the target clean; after one of them the other may still hold something.
    if (buffers.depth && buffers.stencil) target.used = false;
    // A clear covers the whole target, whatever window, cover or scissor the last draw had.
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

void Draw(const State& state, Primitive primitive, std::span<const Vertex> vertices,
          std::span<const std::uint32_t> indices, const Matrix& matrix) {
    Device& device = Started();
    // Checked before anything is recorded or queued, so a bad draw leaves no trace.
    for (const std::uint32_t index : indices) {
        if (index >= vertices.size()) throw std::out_of_range("an index beyond the vertices of a draw");
    }
    if (device.records) {
        Watch({.state = state,
               .primitive = primitive,
               .matrix = matrix,
               .vertices = {vertices.begin(), vertices.end()},
               .indices = {indices.begin(), indices.end()}});
    }
    if (!rasterizing) return;

    std::optional<State> windowed;
    if (device.window) {
        windowed = state;
        // The window narrows a draw's own scissor and never widens it.
        windowed->scissor = state.scissor ? Common(*state.scissor, *device.window) : *device.window;
    }
    const State& drawn = windowed ? *windowed : state;
    // Only unindexed quads that are merely shifted can be moved and left out one by one;
    // everything else goes to Queue with its matrix.
    if (primitive == Primitive::Quads && indices.empty() && IsTranslation(matrix))
        QueueVisibleQuads(device, drawn, vertices, matrix);
    else
        Queue(device, drawn, primitive, vertices, indices, matrix);
}

void DrawRect(const State& state, const RectF& rect, const Color& color, const RectF& uv) {
    const float right = rect.x + rect.width, top = rect.y + rect.height;
    // Round from the bottom left: IsWorthParting and AddParts take corner 1 as the end across and
    // corner 3 as the end along.
    const Vertex corners[] = {{rect.x, rect.y, 0, uv.x, uv.y, color},
                              {right, rect.y, 0, uv.x + uv.width, uv.y, color},
                              {right, top, 0, uv.x + uv.width, uv.y + uv.height, color},
                              {rect.x, top, 0, uv.x, uv.y + uv.height, color}};
    Draw(state, Primitive::Quads, corners);
}

void Blit(TextureId source, TextureId target, std::span<const Tap> taps) {
    if (source == target) throw std::invalid_argument("a picture can't be copied onto itself");
    if (taps.size() > kMaxTaps) throw std::invalid_argument("too many taps");
    Device& device = Started();
    Texture& from = Get(source);
    const TextureId before = device.target;
    // Also sends out draws into the old target, which may be the source. If the target does
    // change, window and cover are gone after the Blit and have to be set again.
    SetTarget(target);
    if (device.records) Watch({.kind = Record::Kind::Blit, .state = {.texture = source}});
    Flush();

    BindTarget(device);
    // Before the state below, since making the source's GPU side alters masks and the bound
    // texture.
    Ready(from);
    glUseProgram(device.blit.name);
    glBindVertexArray(device.emptyArray);
    glBindTexture(GL_TEXTURE_2D, from.name);
    glColorMask(true, true, true, true);
    for (const GLenum test : {GL_BLEND, GL_STENCIL_TEST, GL_DEPTH_TEST, GL_SCISSOR_TEST})
        glDisable(test);
    constexpr Tap kCopy[1] = {};
    // One tap without an offset is a plain copy.
    if (taps.empty()) taps = kCopy;
    // Passes the taps as pairs of floats straight from memory, so a Tap must consist of just its
    // two offsets.
    glUniform2fv(device.taps, static_cast<GLsizei>(taps.size()), &taps[0].x);
    glUniform1i(device.tapCount, static_cast<GLint>(taps.size()));
    glUniform2f(device.sourceSize, static_cast<float>(from.width), static_cast<float>(from.height));
    glDrawArrays(GL_TRIANGLES, 0, 3);
    device.drawCalls++;
    SetTarget(before);
}

void SetRasterizing(bool on) {
    rasterizing = on;
}

bool IsRasterizing() {
    return rasterizing;
}

// Looks for a kept target of exactly this size and takes it out of the pool, so it can't be lent
// twice. It still holds what was last drawn into it; only a new one is blank.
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

void ReturnTarget(TextureId target) {
    std::vector<TextureId>& pool = Gpu().pool;
    // Screens, dead targets and those returned already are ignored, which keeps each id in the
    // pool at most once.
    if (!IsAlive(target) || target == kScreen || std::ranges::count(pool, target)) return;
    constexpr std::size_t kMostKept = 4;
    // The one returned longest ago makes room, so sizes no longer in use disappear.
    if (pool.size() == kMostKept) {
        Destroy(pool.front());
        pool.erase(pool.begin());
    }
    pool.push_back(target);
}

void SetRecorder(std::vector<Record>* records) {
    // The list isn't copied and must live until another, or null, is set.
    Gpu().records = records;
    if (records) records->clear();
}

int DrawCalls() {
    return Gpu().drawCalls;
}

// --- For the frame loop ------------------------------------------------------------------------------------

void Start(int width, int height) {
    Device& device = Gpu();
    device.blit = Link(kBlitVertex, kBlitFragment);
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
    glBindVertexArray(device.vertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, device.vertexBuffer);
    // The vertex array remembers this binding, but not that of GL_ARRAY_BUFFER; so Flush binds
    // only the vertex buffer again.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, device.indexBuffer);
    const auto attribute = [](GLuint location, GLint floats, std::size_t offset) {
        glEnableVertexAttribArray(location);
        glVertexAttribPointer(location, floats, GL_FLOAT, false, sizeof(Vertex),
                              reinterpret_cast<const void*>(offset));
    };
    // Places and numbers of floats must agree with the inputs of kDrawVertex and the fields of
    // Vertex.
    attribute(0, 3, offsetof(Vertex, x));
    attribute(1, 2, offsetof(Vertex, u));
    attribute(2, 4, offsetof(Vertex, color));

    const auto* name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    device.isSoftware = name && std::string_view(name).find("pipe") != std::string_view::npos;  // llvmpipe

    const std::uint32_t white = 0xffffffff;
    glGenTextures(1, &device.white);
    glBindTexture(GL_TEXTURE_2D, device.white);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &white);
    // The default filter asks for mipmaps, and without them the texture would count as incomplete
    // and read as black.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);

    Texture& screen = Screen();
    // The screen doesn't come through Add, so it is brought to life here.
    screen.alive = screen.target = true;
    screen.format = Format::Rgb24;
    // Before ResizeScreen and after all GL objects, as from now on Started no longer opens a
    // display.
    device.started = true;
    ResizeScreen(width, height);
}

void Stop() {
    Device& device = Gpu();
    if (!device.started) return;
    for (Texture& texture : List().slots) {
        // Comes before Release, which deletes the GPU's copy. Targets have no pixels in memory, so
        // their contents are lost and they come back cleared. The GL context must still be there.
        if (texture.name) WithPixels(texture);  // it may be used again on another display
        Release(texture);
    }
    std::vector<Record>* records = device.records;
    device = {};
    // The recorder belongs to the caller and goes on over a change of display.
    device.records = records;
}

void ResizeScreen(int width, int height) {
    Texture& screen = Screen();
    if (screen.width == width && screen.height == height) return;
    // What waits belongs to the old screen. The new one is made, cleared, when it is next drawn
    // into.
    Flush();
    Release(screen);
    screen.width = width;
    screen.height = height;
}

void BeginFrame() {
    // Set to 0 before SetCover flushes, so draws left waiting count for the new frame.
    Gpu().drawCalls = 0;
    Gpu().frames++;
    SetCover({});
    GiveUpIdlePixels();
}

void CopyToWindow(int width, int height) {
    Flush();
    Texture& screen = Screen();
    Ready(screen);
    // Reading and drawing sides differ here, which BindFrame can't express; its call below makes
    // boundFrame true again.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, screen.frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    // The copy obeys the scissor test, which the last draw may have left on.
    glDisable(GL_SCISSOR_TEST);
    glColorMask(true, true, true, true);
    const bool same = width == screen.width && height == screen.height;
    glBlitFramebuffer(0, 0, screen.width, screen.height, 0, 0, width, height, GL_COLOR_BUFFER_BIT,
                      same ? GL_NEAREST : GL_LINEAR);
    BindFrame(0);
    if (Gpu().isSoftware) glFinish();
}

}  // namespace host::gpu
