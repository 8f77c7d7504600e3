// What the parts of the GPU share: the pictures, the device and what waits to be drawn.
#pragma once

#include <GLES3/gl3.h>

#include <deque>
#include <string>
#include <unordered_map>

#include "host/Gpu.h"

namespace host::gpu {

// --- Textures ----------------------------------------------------------------------------------------------

struct Texture {
    std::uint32_t generation = 0;
    bool alive = false;
    bool target = false;
    int width = 0, height = 0;
    Format format = Format::Argb32;
    Filter filter = Filter::Bilinear;
    Wrap wrap = Wrap::Clamp;
    // Empty as well while the GPU alone has them, or the picture is blank and nobody has asked for it.
    std::vector<Pixel> pixels;
    int lastAsked = 0;  // the frame in which somebody wanted the pixels
    std::uint32_t changes = 0;
    std::vector<Rect> filled;  // the parts worth drawing, if they are known and much less than all
    float greatestAlpha = 1;   // in them
    // Made at the first use, so that pictures can be worked on in memory without a GPU.
    GLuint name = 0, frame = 0, depth = 0;
    // Whether a target's depth or stencil holds anything since it was cleared.
    bool used = false;
};

struct Textures {
    std::vector<Texture> slots{1};   // the first is the screen
    std::deque<std::uint32_t> free;  // the longest free one is taken first
};
Textures& List();
Texture& Screen();
// Null for what was destroyed.
Texture* Find(TextureId id);
Texture& Get(TextureId id);

bool HasAlpha(Format format);
std::size_t IndexOf(const Texture& texture, int x, int y);
// The texture's GPU side, made when it is missing.
void Ready(Texture& texture);
void Release(Texture& texture);
void Upload(const Texture& texture, const Rect& area);
// `rowLength` pixels lie between the beginnings of two rows.
void Upload(const Texture& texture, const Rect& area, const Pixel* pixels, int rowLength);
// Before a change of what the GPU has.
void BeginChange(TextureId id, Texture& texture);

// Fetched from the GPU when it alone has them.
Texture& WithPixels(Texture& texture);
// Most pictures are only drawn once they are on the GPU, and one copy is enough.
void GiveUpIdlePixels();

// --- Programs ----------------------------------------------------------------------------------------------

struct Program {
    GLuint name = 0;
    GLint Uniform(const char* uniform) const { return glGetUniformLocation(name, uniform); }
};

// One for Draw, with the places of its uniforms.
struct DrawProgram : Program {
    GLint matrix = -1, size = -1, depth = -1, tint = -1, alpha = -1, modes = -1;
};

// What a draw needs of its program. A software driver pays for each step of each pixel, and tests the depth
// before it only where nothing is discarded; so most draws, which need neither tones nor the test, go without
// them, and plain shapes without a picture.
enum Need { Shape, Plain, Tested, Toned };

// How a colour gets from corner to corner: most shapes have a single one, which needn't be worked out for
// each pixel.
enum Between { Flat, Smooth };

// Most drivers read every picture with high precision. A software driver may take low at its word, and
// spends time on rounding that shows only where the colour is changed.
enum Precision { Low, High };

struct Device;
// The built-in one that does no more than the state asks for.
const DrawProgram& ProgramFor(Device& device, const State& state);
// A program keeps the values that it was given, so only shadings that set the same ones share it.
const DrawProgram& ProgramOf(Device& device, const Shading& shading);
constexpr std::size_t kMaxTaps = 16;  // as in the shader that LinkBlit makes
Program LinkBlit();

// --- The device --------------------------------------------------------------------------------------------

struct Device {
    bool started = false, isSoftware = false;
    int maxSide = 0;
    GLuint vertexArray = 0, vertexBuffer = 0, indexBuffer = 0, emptyArray = 0, white = 0;
    std::array<std::array<std::array<DrawProgram, 4>, 2>, 2> draw;  // by Between, Precision and Need
    std::unordered_map<std::string, DrawProgram> shaders;           // by code and names of parameters
    Program blit;
    GLint taps = -1, tapCount = -1, sourceSize = -1;
    TextureId target = kScreen;
    std::optional<Rect> window;  // of the target
    Rect cover;                  // of the target
    GLuint boundFrame = 0;
    int drawCalls = 0, frames = 0;
    std::vector<Record>* records = nullptr;
    std::vector<TextureId> pool;

    // Draws that wait to go out together.
    State state;
    const DrawProgram* shader = nullptr;  // of the state, if it has its own
    Matrix transform;
    bool lines = false, hasGradients = false, hasColors = false;
    std::vector<Vertex> vertices;
    std::vector<std::uint32_t> indices;
};
Device& Gpu();
// Programs open the display themselves; tests and tools get a headless one at the first use.
Device& Started();

void BindFrame(GLuint frame);
Texture& BindTarget(Device& device);
void BindTexture(TextureId id);

// Sends out the draws that wait.
void Flush();
void FlushUseOf(TextureId texture);
void Watch(Record record);

}  // namespace host::gpu
