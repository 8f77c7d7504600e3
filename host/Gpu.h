// Drawing on the GPU: textures, render targets and triangles.
//
// Everything here counts from the bottom-left corner with y upwards: positions (pixels of the current
// target), rectangles, rows of pixels (row 0 is the bottom one) and texture coordinates ((0,0) is the
// bottom-left corner of the picture, (1,1) the top-right one). Colours are not premultiplied.
//
// Main thread only. Draws are queued, and neighbours with the same state and matrix go out as one call, so
// drawing one quad at a time is fine. Whatever reads or changes a picture sends out the queue before it.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <variant>
#include <vector>

#include "host/Bitmap.h"

namespace host::gpu {

struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    friend bool operator==(const Color&, const Color&) = default;
};

struct Rect {
    int x = 0, y = 0, width = 0, height = 0;

    friend bool operator==(const Rect&, const Rect&) = default;
};

struct Vertex {
    float x = 0, y = 0, z = 0;
    float u = 0, v = 0;
    Color color{};
};

// Rows of a 4x4 matrix; the translation is the fourth column. A * B applies B first.
struct Matrix {
    std::array<float, 16> m{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static Matrix Translation(float x, float y, float z);
    static Matrix Scaling(float x, float y, float z);

    float& At(int row, int column) { return m[row * 4 + column]; }
    float At(int row, int column) const { return m[row * 4 + column]; }
    // The point through the matrix, divided by w.
    std::array<float, 3> Apply(float x, float y, float z) const;

    friend Matrix operator*(const Matrix& a, const Matrix& b);
    friend bool operator==(const Matrix&, const Matrix&) = default;
};

// --- Textures and render targets -------------------------------------------------------------------------

// A texture or a render target; None stands for "no texture" in a draw and for the screen as a target. The
// id of something destroyed stays invalid for ever: drawing with it draws plain white.
enum class TextureId : std::uint32_t { None = 0 };
constexpr TextureId kScreen = TextureId::None;

// The numbers are stored with pictures. Inside, every picture has 8 bits a channel; the formats without
// alpha read as opaque.
enum class Format { Argb4444 = 2, Rgb24 = 3, Argb32 = 5, Rgb565 = 7 };
enum class Filter { Point = 0, Bilinear = 1, Trilinear = 2 };
enum class Wrap { Clamp, Repeat };

// A picture whose pixels can be read and written. Transparent black at first. Throws Error when a side is
// below 1 or above MaxSide(). Memory may run out here or when it is first used (std::bad_alloc).
TextureId CreateTexture(int width, int height, Format format = Format::Argb32,
                        Filter filter = Filter::Bilinear);
TextureId CreateTexture(const Bitmap& bitmap, Filter filter = Filter::Bilinear);

// A picture to draw into, with 24 bits of depth and 8 of stencil. Transparent black at first, depth clear.
TextureId CreateTarget(int width, int height, Format format = Format::Argb32,
                       Filter filter = Filter::Bilinear);

void Destroy(TextureId texture);
bool IsAlive(TextureId texture);
bool IsTarget(TextureId texture);  // the screen is one
int Width(TextureId texture);      // 0 when destroyed
int Height(TextureId texture);
Format GetFormat(TextureId texture);
Filter GetFilter(TextureId texture);
void SetFilter(TextureId texture, Filter filter);
void SetWrap(TextureId texture, Wrap wrap);
int MaxSide();

// Another number after each change of what the texture shows; never 0 for one that is alive.
std::uint64_t ContentOf(TextureId texture);

// A new size for a texture (no target); the content becomes transparent black.
void Resize(TextureId texture, int width, int height);

// The pixels in memory of a texture (no target), free to read and write. What was written is seen by draws
// after Apply(). Valid until the next frame begins, or the texture is resized or destroyed; empty for a
// target or a dead id. Pixels that nobody asks for stay on the GPU alone, and the next to ask waits for them.
std::span<Pixel> Pixels(TextureId texture);
void Apply(TextureId texture);
void Apply(TextureId texture, const Rect& changed);

// Leaves the texture to the GPU alone before its first draw: a large one then goes up piece by piece as it is
// written, not all at once, and takes no memory beside. Without a GPU it waits for the draw.
void Prepare(TextureId texture);
// A part of a texture (no target), wherever its pixels are. What is written is seen at once. The area has to
// lie inside the picture.
std::vector<Pixel> ReadPart(TextureId texture, const Rect& area);
void WritePart(TextureId texture, const Rect& area, std::span<const Pixel> pixels);

// Pixels as colours. One outside the texture is taken from the nearest edge.
Color GetPixel(TextureId texture, int x, int y);
void SetPixel(TextureId texture, int x, int y, const Color& color);
// The picture at u * width, v * height without a shift by half a pixel, edges clamped: so sampling a
// picture at its own size gives the same picture.
Color SampleBilinear(TextureId texture, float u, float v);

Pixel ToPixel(const Color& color);
Color ToColor(Pixel pixel);

// A part of a render target, or of the screen as drawn so far. What lies outside is transparent black.
Bitmap ReadPixels(TextureId target, const Rect& area);

// --- Drawing -----------------------------------------------------------------------------------------------

// Where draws go from now on, all of it as the viewport.
void SetTarget(TextureId target);
TextureId GetTarget();
// The part of the target that anybody will look at: draws may leave out the rest. Another target has none.
void SetWindow(const Rect& window);
// A part of the target that a later picture will cover wholly: until the next call, or the next frame, draws
// may leave it out. Another target has none.
void SetCover(const Rect& cover);

// Whole buffers of the current target, whatever scissor or stencil the draws use.
struct Buffers {
    bool depth = false, color = false, stencil = false;
};
void Clear(Buffers buffers, const Color& color = {0, 0, 0, 1});

enum class Primitive { Triangles, Quads, Lines };

// a is the alpha of what is drawn. The target's own alpha becomes a + target * (1 - a), except where noted.
enum class Blend {
    Off,          // source, alpha too
    Normal,       // source * a + target * (1 - a)
    Add,          // target + source * a, alpha too
    Subtract,     // target - source * a
    ScaleTarget,  // target * (1 - a)
};

enum class AlphaTest {
    Off,
    Visible,  // a >= 0.01
    Solid,    // a >  0.99
    Sheer,    // a <= 0.99
};

enum class Stencil {
    Off,
    Inside,  // draw only where a figure is
    Add,     // add to the figure; colour and depth stay
    Cut,     // cut out of the figure; colour and depth stay
    Erase,   // draw, and take away the figure there
};

enum class DepthTest { Off, LessEqual };

// Which z is nearest and which is farthest; what lies beyond is drawn at the limit, not dropped.
struct DepthRange {
    float front = 1, back = -100;

    friend bool operator==(const DepthRange&, const DepthRange&) = default;
};
constexpr DepthRange kScreenDepth{1, -100};
constexpr DepthRange kLayerDepth{0, 1500000};

// A fragment shader in place of the built-in one, in GLSL ES 3.00. It may use `in vec2 uv`, `in vec4 shade`
// (the vertex colour) and `uniform sampler2D picture`; tint, grey and the alpha test are its own business. A
// draw with one that doesn't compile throws Error.
struct Shading {
    struct Parameter {
        std::string name;  // of a uniform; one that the shader lacks is ignored
        std::variant<int, float, Color, Matrix, TextureId> value;
    };
    std::string code;
    std::vector<Parameter> parameters;
};

struct State {
    TextureId texture = TextureId::None;  // None: the vertex colours alone
    Blend blend = Blend::Normal;
    AlphaTest alphaTest = AlphaTest::Off;
    Stencil stencil = Stencil::Off;
    DepthTest depthTest = DepthTest::Off;
    bool depthWrite = false;
    bool vertexColors = true;  // false: the texture as it is
    bool gray = false;         // the texture's (r + g + b) / 3
    // The texture's colour is mixed with this one, as much as its alpha says, before the vertex colour.
    Color tint{0, 0, 0, 0};
    std::optional<Rect> scissor{};
    DepthRange depth = kScreenDepth;
    std::shared_ptr<const Shading> shading{};

    friend bool operator==(const State&, const State&) = default;
};

// Without indices the vertices are taken in order. Indices are corners of triangles or ends of lines; one
// beyond the vertices throws std::out_of_range. Never clipped by winding.
void Draw(const State& state, Primitive primitive, std::span<const Vertex> vertices,
          std::span<const std::uint32_t> indices = {}, const Matrix& matrix = {});

// A rectangle of the current target, filled with all of the texture or with the part `uv` of it.
struct RectF {
    float x = 0, y = 0, width = 1, height = 1;
};
void DrawRect(const State& state, const RectF& rect, const Color& color = {}, const RectF& uv = {});

// All of `source` stretched over all of `target`, replacing it. With taps, each pixel is the mean of the
// source at these offsets, counted in its pixels.
struct Tap {
    float x = 0, y = 0;
};
void Blit(TextureId source, TextureId target, std::span<const Tap> taps = {});

// Render targets for a moment, from a pool: their content is undefined.
TextureId BorrowTarget(int width, int height);
void ReturnTarget(TextureId target);

// While this is off, Draw and Clear are checked and recorded but change no pixels: for long runs that
// nobody watches. A whole frame has to be painted with it on before a picture is taken.
void SetRasterizing(bool on);
bool IsRasterizing();

// --- Watching ----------------------------------------------------------------------------------------------

// One entry for each Draw, Clear and Blit while recording, before neighbours are joined.
struct Record {
    enum class Kind { Draw, Clear, Blit } kind = Kind::Draw;
    TextureId target = kScreen;
    State state{};
    Primitive primitive = Primitive::Triangles;
    Matrix matrix{};
    std::vector<Vertex> vertices{};
    std::vector<std::uint32_t> indices{};
    Buffers cleared{};
    Color color{};
};
// Starts an empty list and records into it until the next call; null stops.
void SetRecorder(std::vector<Record>* records);

// Calls that reached the GPU since the frame began.
int DrawCalls();

}  // namespace host::gpu
