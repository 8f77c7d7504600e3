// Draws wait here until neighbours with the same state have joined them.
#include "host/gpu/Device.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>

#include "host/QuadParts.h"

namespace host::gpu {
namespace {

// Gathers successive draws in the device's vertex and index lists, so that OpenGL gets them in few
// calls. Draw checks and records a draw, then copies pixels outright, moves and culls translated
// quads, or queues the vertices as they are. Join lets a draw into the waiting batch or calls
// Flush first, and Flush sets the GL state and sends the lists. The target and the cover are read
// only in Flush, so a change of either needs a flush before it. While `rasterizing` is off, Draw
// still checks and records but queues nothing.
bool rasterizing = true;

void SetBlend(Blend blend) {
    if (blend == Blend::Off) {
        glDisable(GL_BLEND);
        return;
    }
    glEnable(GL_BLEND);
    glBlendEquationSeparate(blend == Blend::Subtract ? GL_FUNC_REVERSE_SUBTRACT : GL_FUNC_ADD, GL_FUNC_ADD);
    const GLenum source = blend == Blend::ScaleTarget ? GL_ZERO : GL_SRC_ALPHA;
    const GLenum target =
        blend == Blend::Normal || blend == Blend::ScaleTarget ? GL_ONE_MINUS_SRC_ALPHA : GL_ONE;
    if (blend == Blend::Add) {
        glBlendFunc(source, target);
    } else {
        // The alpha channel has factors of its own, so that coverage builds up as a + d * (1 - a),
        // even with Subtract. Two layers of 0.5 give 0.75.
        glBlendFuncSeparate(source, target, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    }
}

// The stencil holds 0 or 1, not a depth of nesting: Add writes 1 and Cut writes 0, so one Cut
// clears a pixel however many figures were added there. Inside draws where the value isn't 0 and
// leaves it alone.
void SetStencil(Stencil stencil) {
    if (stencil == Stencil::Off) {
        glDisable(GL_STENCIL_TEST);
        return;
    }
    glEnable(GL_STENCIL_TEST);
    glStencilMask(0xff);
    if (stencil == Stencil::Inside) {
        glStencilFunc(GL_NOTEQUAL, 0, 0xff);
        glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
    } else {
        glStencilFunc(GL_ALWAYS, stencil == Stencil::Add ? 1 : 0, 0xff);
        // Replaces the value only where the depth test passes as well.
        glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
    }
}

// Sets a lower and an upper limit for alpha; -1 and 1000 lie outside 0..1 and so limit nothing.
// Solid and Sheer share one number, which falls between the 8-bit values 252 (0.988) and 253
// (0.992), so both must change together.
void SetAlphaTest(const DrawProgram& program, AlphaTest test) {
    // Half a step of 8 bits is 0.002, so the small shift only settles which side 0.99 itself is on.
    switch (test) {
        case AlphaTest::Off:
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

// Gives one uniform its value.
struct Uniform {
    GLint place;
    // A reference, as SetParameters makes a new Uniform for each parameter and the count has to go
    // on across them.
    int& units;  // of textures, taken so far

    void operator()(int value) const { glUniform1i(place, value); }
    void operator()(float value) const { glUniform1f(place, value); }
    void operator()(const Color& c) const { glUniform4f(place, c.r, c.g, c.b, c.a); }
    // GL_TRUE transposes, since the matrix is stored row by row and OpenGL expects columns.
    void operator()(const Matrix& matrix) const { glUniformMatrix4fv(place, 1, GL_TRUE, matrix.m.data()); }
    void operator()(TextureId texture) const {
        glActiveTexture(GL_TEXTURE0 + units);
        BindTexture(texture);
        // Back to the first unit, because ApplyState binds the draw's picture to whichever unit is
        // active.
        glActiveTexture(GL_TEXTURE0);
        glUniform1i(place, units++);
    }
};

// The program must already be in use, as glUniform calls go to the current one.
void SetParameters(const Program& program, const Shading& shading) {
    int units = 1;  // the first is the draw's picture
    for (const Shading::Parameter& parameter : shading.parameters)
        std::visit(Uniform{program.Uniform(parameter.name.c_str()), units}, parameter.value);
}

void ApplyState(Device& device, const State& state, const DrawProgram& program) {
    Texture& target = BindTarget(device);
    glUseProgram(program.name);
    glBindVertexArray(device.vertexArray);
    if (state.shading) SetParameters(program, *state.shading);
    BindTexture(state.texture);

    // Add and Cut shape the stencil alone: color and depth writes are turned off for them.
    const bool figure = state.stencil == Stencil::Add || state.stencil == Stencil::Cut;
    glColorMask(!figure, !figure, !figure, !figure);
    SetBlend(state.blend);
    SetStencil(state.stencil);
    SetAlphaTest(program, state.alphaTest);

    const bool depthWrite = state.depthWrite && !figure;
    target.used = target.used || depthWrite || figure;
    // OpenGL writes no depth while the test is disabled. Writing without testing therefore keeps
    // it enabled with GL_ALWAYS.
    if (state.depthTest == DepthTest::Off && !depthWrite) {
        glDisable(GL_DEPTH_TEST);
    } else {
        glEnable(GL_DEPTH_TEST);
        glDepthFunc(state.depthTest == DepthTest::Off ? GL_ALWAYS : GL_LEQUAL);
        glDepthMask(depthWrite);
    }
    if (state.scissor) {
        const Rect& r = *state.scissor;
        glEnable(GL_SCISSOR_TEST);
        // Common returns negative sizes for rectangles that don't meet, and glScissor rejects
        // those with an error.
        glScissor(r.x, r.y, std::max(r.width, 0), std::max(r.height, 0));
    } else {
        glDisable(GL_SCISSOR_TEST);
    }

    const float range = state.depth.back - state.depth.front;
    // Front 0 and back 200 send 0 and 0.005. An empty range sends 0 instead of dividing by zero.
    glUniform2f(program.depth, state.depth.front, range != 0 ? 1 / range : 0);
    glUniform2f(program.size, static_cast<float>(Width(device.target)),
                static_cast<float>(Height(device.target)));
    glUniform2f(program.modes, state.vertexColors, state.gray);
    const Color& tint = state.tint;
    glUniform4f(program.tint, tint.r, tint.g, tint.b, state.texture == TextureId::None ? 0 : tint.a);
}

bool IsEmpty(const Rect& rect) {
    return rect.width <= 0 || rect.height <= 0;
}

// The overlap. Rectangles apart from each other give a width or height of zero or less, which
// IsEmpty recognizes: x 0..10 and x 20..25 give a width of 10 - 20 = -10.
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
    const int right = hole.x + hole.width, top = hole.y + hole.height;
    return {{{whole.x, whole.y, whole.width, hole.y - whole.y},
             {whole.x, top, whole.width, whole.y + whole.height - top},
             {whole.x, hole.y, hole.x - whole.x, hole.height},
             {right, hole.y, whole.x + whole.width - right, hole.height}}};
}

// Both flags gather over the batch until Flush resets them. Gradients are looked for within one
// call only: two quads of one color each, added separately, don't set the flag even if their
// colors differ.
void Add(Device& device, std::span<const Vertex> vertices) {
    const auto differs = [&](const Vertex& vertex) { return vertex.color != vertices[0].color; };
    const auto isColored = [](const Vertex& vertex) { return vertex.color != Color(); };
    device.hasGradients = device.hasGradients || std::ranges::any_of(vertices, differs);
    device.hasColors = device.hasColors || std::ranges::any_of(vertices, isColored);
    device.vertices.insert(device.vertices.end(), vertices.begin(), vertices.end());
}

// Two triangles that share the diagonal from corner 0 to corner 2, so the corners must go around
// the quad.
constexpr int kQuadCorners[] = {0, 1, 2, 0, 2, 3};

// Sends out what waits, unless so many vertices of this kind can join it.
void Join(Device& device, const State& state, bool lines, const Matrix& matrix, std::size_t vertices) {
    // Keeps the batch from growing without end. It doesn't split a draw: one with more vertices
    // than this still goes in whole after the flush.
    constexpr std::size_t kMostVertices = 1 << 17;
    if (device.lines == lines && device.vertices.size() + vertices <= kMostVertices &&
        device.transform == matrix && device.state == state)
        return;
    // Must come before the assignments below, since it draws what waits with the old state, matrix
    // and shader.
    Flush();
    device.shader = state.shading ? &ProgramOf(device, *state.shading) : nullptr;
    device.lines = lines;
    device.transform = matrix;
    device.state = state;
    // Now, not when the queue goes out: the pixels in memory may change until then.
    if (Texture* texture = state.texture == TextureId::None ? nullptr : Find(state.texture)) Ready(*texture);
}

// Indices count from the draw's own first vertex and are shifted by what already waits: a quad
// that joins 4 vertices becomes 4, 5, 6, 4, 6, 7. Corners that don't complete a shape are dropped,
// so 7 corners make 2 triangles.
void Queue(Device& device, const State& state, Primitive primitive, std::span<const Vertex> vertices,
           std::span<const std::uint32_t> indices, const Matrix& matrix) {
    const bool lines = primitive == Primitive::Lines;
    Join(device, state, lines, matrix, vertices.size());
    const auto first = static_cast<std::uint32_t>(device.vertices.size());
    Add(device, vertices);
    const std::size_t count = indices.empty() ? vertices.size() : indices.size();
    const auto at = [&](std::size_t i) {
        return first + (indices.empty() ? static_cast<std::uint32_t>(i) : indices[i]);
    };
    if (primitive == Primitive::Quads) {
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

// Rebuilds a translation from the last column and compares exactly, so a matrix with the least
// rotation or scale in it fails.
bool IsTranslation(const Matrix& matrix) {
    return matrix == Matrix::Translation(matrix.At(0, 3), matrix.At(1, 3), matrix.At(2, 3));
}

void AddQuad(Device& device, std::span<const Vertex, 4> corners) {
    // Read before Add, which lengthens the list.
    const auto first = static_cast<std::uint32_t>(device.vertices.size());
    Add(device, corners);
    for (const int corner : kQuadCorners)
        device.indices.push_back(first + corner);
}

// The state's picture, if it is mostly clear and its clear pixels change nothing.
const Texture* PartedTexture(const State& state) {
    const Texture* texture = state.texture == TextureId::None ? nullptr : Find(state.texture);
    // The filled rectangles describe one copy of the picture, so a repeating one can't be parted
    // by them.
    if (!texture || texture->filled.empty() || texture->wrap == Wrap::Repeat) return nullptr;
    // A clear pixel still leaves a mark when it overwrites without blending, writes depth or
    // changes the stencil, and a shading of its own may give it a color.
    const bool keepsClear = state.blend != Blend::Off && !state.depthWrite && !state.shading &&
                            (state.stencil == Stencil::Off || state.stencil == Stencil::Inside);
    return keepsClear ? texture : nullptr;
}

// Each pixel costs a software driver as much as some vertices, so large pictures are drawn in parts.
bool IsWorthParting(std::span<const Vertex, 4> quad) {
    constexpr float kLeastArea = 100 * 100;
    const Vertex &a = quad[0], &b = quad[1], &d = quad[3];
    const auto [least, greatest] = std::minmax({a.u, b.u, a.v, d.v});  // beyond the picture its edge goes on
    // AddParts divides by the differences in u and v, so neither may be zero. The cross product is
    // the area in pixels, negative for a mirrored quad: 200 by 50 is just enough.
    return IsEven(quad) && a.u != b.u && a.v != d.v && least >= 0 && greatest <= 1 &&
           std::abs((b.x - a.x) * (d.y - a.y) - (b.y - a.y) * (d.x - a.x)) >= kLeastArea;
}

// Adds one smaller quad for each filled rectangle of the picture. The rectangles must not overlap,
// or blending would apply twice where they do.
void AddParts(Device& device, std::span<const Vertex, 4> quad, const Texture& texture) {
    constexpr float kHalfStep = 0.5f / 255;
    if (quad[0].color.a * texture.greatestAlpha < kHalfStep) return;  // too faint to change any pixel
    // What of an edge from one texture coordinate to another shows these texels.
    const auto stretch = [](float first, float last, int from, int to, int size) {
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
        // Texels outside the shown part are clamped to the same end twice, which leaves nothing to
        // draw.
        if (across.from < across.to && along.from < along.to) AddQuad(device, PartOf(quad, across, along));
    }
}

std::array<Vertex, 4> Moved(std::span<const Vertex, 4> quad, const Matrix& translation) {
    const float dx = translation.At(0, 3), dy = translation.At(1, 3), dz = translation.At(2, 3);
    std::array<Vertex, 4> moved;
    std::ranges::transform(quad, moved.begin(), [&](const Vertex& v) {
        return Vertex{v.x + dx, v.y + dy, v.z + dz, v.u, v.v, v.color};
    });
    return moved;
}

// A map is much larger than its view, and its layers take turns, each with a translation of its own. So the
// quads are moved here, where they can join those of other layers, and those beside the target are left out.
void QueueVisibleQuads(Device& device, const State& state, std::span<const Vertex> vertices,
                       const Matrix& translation) {
    const float dx = translation.At(0, 3), dy = translation.At(1, 3);
    const Rect seen = SeenPart(device, state);
    const auto leftmost = static_cast<float>(seen.x), rightmost = static_cast<float>(seen.x + seen.width),
               lowest = static_cast<float>(seen.y), highest = static_cast<float>(seen.y + seen.height);
    const Texture* parted = PartedTexture(state);
    bool joined = false;
    for (std::size_t i = 0; i + 4 <= vertices.size(); i += 4) {
        const auto quad = vertices.subspan(i).first<4>();
        const auto [left, right] = std::minmax({quad[0].x, quad[1].x, quad[2].x, quad[3].x});
        const auto [bottom, top] = std::minmax({quad[0].y, quad[1].y, quad[2].y, quad[3].y});
        // Tests the bounding box, so a turned quad near a corner of the target may be kept though
        // it shows nothing.
        if (right + dx < leftmost || left + dx > rightmost || top + dy < lowest || bottom + dy > highest)
            continue;
        // Joins once, at the first visible quad, so a layer wholly out of view doesn't break up
        // the batch. The matrix is the same for every layer, because the quads are already moved.
        // The count leaves out what parting adds.
        if (!std::exchange(joined, true)) Join(device, state, false, {}, vertices.size() - i);
        const std::array<Vertex, 4> moved = Moved(quad, translation);
        if (parted && IsWorthParting(moved))
            AddParts(device, moved, *parted);
        else
            AddQuad(device, moved);
    }
}

// Copies a target's pixels where the quad does no more than that: a software driver takes many times as long
// to draw them. False if it has to be drawn.
bool CopyPixels(Device& device, const State& state, std::span<const Vertex> quad, const Matrix& translation) {
    if (state.blend != Blend::Off || state.texture == TextureId::None || quad.size() != 4) return false;
    // Holds the fields that don't hinder a copy or are dealt with separately. A difference in
    // another field, such as the alpha test or the tint, means the quad has to be drawn.
    const State plain{.texture = state.texture,
                      .blend = Blend::Off,
                      .vertexColors = state.vertexColors,
                      .scissor = state.scissor,
                      .depth = state.depth};
    const Texture* source = Find(state.texture);
    if (state != plain || !source || !source->frame || source->filter != Filter::Point ||
        !HasAlpha(source->format) || (state.vertexColors && quad[0].color != Color()))
        return false;
    const Rect texels{0, 0, source->width, source->height};
    const auto cutout = CutoutOf(Moved(quad.first<4>(), translation), texels.width, texels.height);
    if (!cutout) return false;
    // The cutout's offsets lead from target pixels to texels: with dx = 5, pixel 10 takes texel
    // 15. Clipping happens on the target side first, and the matching texels must then all lie
    // within the source.
    const Rect to = Common(cutout->pixels, SeenPart(device, state));
    const Rect from{to.x + cutout->dx, to.y + cutout->dy, to.width, to.height};
    if (IsEmpty(to) || Common(from, texels) != from) return false;

    // What waits was drawn earlier and must land before the copy.
    Flush();
    const Texture& target = BindTarget(device);
    // A blit obeys the scissor left by an earlier draw; `to` is already clipped.
    glDisable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, source->frame);
    glBlitFramebuffer(from.x, from.y, from.x + from.width, from.y + from.height, to.x, to.y, to.x + to.width,
                      to.y + to.height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    // The read binding was pointed at the source, so the target's frame is bound again.
    BindFrame(target.frame);
    device.drawCalls++;
    return true;
}

}  // namespace

void Flush() {
    Device& device = Gpu();
    if (device.indices.empty()) return;
    const DrawProgram& program = device.shader ? *device.shader : ProgramFor(device, device.state);
    ApplyState(device, device.state, program);
    glUniformMatrix4fv(program.matrix, 1, GL_TRUE, device.transform.m.data());
    glBindBuffer(GL_ARRAY_BUFFER, device.vertexBuffer);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(device.vertices.size() * sizeof(Vertex)),
                 device.vertices.data(), GL_STREAM_DRAW);
    // This binding belongs to the vertex array that ApplyState bound, so the buffer needn't be
    // bound here.
    glBufferData(GL_ELEMENT_ARRAY_BUFFER,
                 static_cast<GLsizeiptr>(device.indices.size() * sizeof(std::uint32_t)),
                 device.indices.data(), GL_STREAM_DRAW);
    const auto send = [&] {
        glDrawElements(device.lines ? GL_LINES : GL_TRIANGLES, static_cast<GLsizei>(device.indices.size()),
                       GL_UNSIGNED_INT, nullptr);
        device.drawCalls++;
    };
    // Pixels under the cover are left out by drawing the whole batch up to four times, each time
    // scissored to a strip around it. If the cover hides everything, all strips are empty and
    // nothing is sent.
    const Rect seen = SeenPart(device, device.state), hidden = Common(device.cover, seen);
    if (IsEmpty(hidden)) {
        send();
    } else {
        // The strips lie within the state's own scissor, because SeenPart has already applied it,
        // so they can replace it.
        glEnable(GL_SCISSOR_TEST);
        for (const Rect& part : Around(hidden, seen)) {
            if (IsEmpty(part)) continue;
            glScissor(part.x, part.y, part.width, part.height);
            send();
        }
    }
    // State, matrix and shader stay, so a following draw that matches them joins without another
    // flush.
    device.vertices.clear();
    device.indices.clear();
    device.hasGradients = device.hasColors = false;
}

// For use before a texture changes: waiting draws may read it as their picture, or be meant for it
// as the target.
void FlushUseOf(TextureId texture) {
    Device& device = Gpu();
    // A shader of its own may read any picture.
    if (device.state.texture == texture || device.target == texture || device.shader) Flush();
}

// Needs `device.records`, which Draw tests first. The target is added here because a draw's state
// doesn't hold it.
void Watch(Record record) {
    Device& device = Gpu();
    record.target = device.target;
    device.records->push_back(std::move(record));
}

void Draw(const State& state, Primitive primitive, std::span<const Vertex> vertices,
          std::span<const std::uint32_t> indices, const Matrix& matrix) {
    Device& device = Started();
    // Comes before anything is recorded or queued, so a throw leaves both untouched. Since Queue
    // shifts indices, one that is too large would reach into the vertices of another draw.
    for (const std::uint32_t index : indices) {
        if (index >= vertices.size()) throw std::out_of_range("an index beyond the vertices of a draw");
    }
    if (device.records) {
        // Records the state as it was given, before the window narrows its scissor, and does so
        // even when not rasterizing.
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
        windowed->scissor = state.scissor ? Common(*state.scissor, *device.window) : *device.window;
    }
    const State& drawn = windowed ? *windowed : state;
    const bool areMovedQuads = primitive == Primitive::Quads && indices.empty() && IsTranslation(matrix);
    // The copy comes first, being the cheapest way. When it declines, nothing has been flushed or
    // queued yet.
    if (areMovedQuads && CopyPixels(device, drawn, vertices, matrix)) return;
    if (areMovedQuads)
        QueueVisibleQuads(device, drawn, vertices, matrix);
    else
        Queue(device, drawn, primitive, vertices, indices, matrix);
}

void DrawRect(const State& state, const RectF& rect, const Color& color, const RectF& uv) {
    const float right = rect.x + rect.width, top = rect.y + rect.height;
    // Runs around from the corner at x, y, as kQuadCorners requires. Corner 1 lies along u and
    // corner 3 along v, which parting relies on.
    const Vertex corners[] = {{rect.x, rect.y, 0, uv.x, uv.y, color},
                              {right, rect.y, 0, uv.x + uv.width, uv.y, color},
                              {right, top, 0, uv.x + uv.width, uv.y + uv.height, color},
                              {rect.x, top, 0, uv.x, uv.y + uv.height, color}};
    Draw(state, Primitive::Quads, corners);
}

// Affects later draws only: those already waiting still go out with the next flush.
void SetRasterizing(bool on) {
    rasterizing = on;
}

bool IsRasterizing() {
    return rasterizing;
}

}  // namespace host::gpu
